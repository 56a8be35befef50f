#pragma once

// Records as the bytes that files, saved games and messages hold.

#include "Core/Mireo_RecordCursor.h"

using Test_Bytes = std::vector<uint8_t>;

// What the function writes with the cursor that it is handed.
template <class Function> Test_Bytes Test_Write( const Function& fnWrite )
{
    Test_Bytes aucBytes;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucBytes );
    fnWrite( xWriter );
    return aucBytes;
}

// Fields, one behind the other.
template <class... Fields> Test_Bytes Test_Pack( const Fields&... axFields )
{
    return Test_Write( [&]( Mireo_RecordCursor& xWriter ) { ( xWriter.Write( axFields ), ... ); } );
}

// The record of an entity, or of whatever else is written as one.
template <class Entity> Test_Bytes Test_Save( Entity& xEntity )
{
    return Test_Write( [&]( Mireo_RecordCursor& xWriter ) { xEntity.WriteChunk( xWriter ); } );
}

// Gives the cursor as the record has left it. It points into the bytes.
template <class Entity> Mireo_RecordCursor Test_Load( Entity& xEntity, std::span<const uint8_t> aucRecord )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    xEntity.ReadChunk( xReader );
    return xReader;
}
