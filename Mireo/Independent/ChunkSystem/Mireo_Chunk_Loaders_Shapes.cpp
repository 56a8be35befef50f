// Shapes, their further data and their sounds.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_RecordCursor.h"
#include "Shapes/Mireo_Shape_System.h"
#include "Sound/Mireo_MaterialSound_System.h"

bool Mireo_Chunk_Loaders::LoadShapeChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& xBody )
{
    // The chunk's size keeps the file in step, whatever the shape makes of its bytes.
    Mireo_RecordCursor xRecord = xBody.SubCursor( xBody.GetBytesLeft() );
    auto pxShape = std::make_unique<Mireo_Shape>( xRecord );
    // A shape that isn't sound is dropped and the answer is still true: its bytes have all been
    // taken by the sub-cursor.
    if ( pxShape->IsSound() )
        Mireo_Shape_System::AddShape( std::move( pxShape ) );
    return true;
}

bool Mireo_Chunk_Loaders::LoadShapeDataChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& xBody )
{
    const auto uHashID = xBody.Read<uint32_t>();
    const auto uFlags = xBody.Read<uint32_t>();
    // The box is in the body only if its flag is set. Without it SetShapeData gets null, not an
    // empty box.
    const bool bHasBox = uFlags & MIREO_SHAPE_DATA_FLAGS_HAS_CUSTOM_BB;
    const Mireo_AABB xBox = bHasBox ? xBody.Read<Mireo_AABB>() : Mireo_AABB{};
    if ( !xBody.HasFailed() )
        Mireo_Shape_System::SetShapeData( uHashID, uFlags, bHasBox ? &xBox : nullptr );
    return true;
}

bool Mireo_Chunk_Loaders::LoadShapeSoundsChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // The first table stays. A later one is skipped without being read, and without a report.
    if ( Mireo_MaterialSound_System::HasTable() )
        return false;
    Mireo_MaterialSound_System::SetTable( xBody.ReadArray<Mireo_MaterialSound>( xHeader.m_auExtra[0] ) );
    return true;
}
