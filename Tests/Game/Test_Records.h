#pragma once

// What the tests of the game's records share.

#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Support.h"

// Leaves no profile, mode or mission behind.
class Test_Records : public testing::Test
{
protected:
    ~Test_Records() override
    {
        Tovak_Game_Profile_Manager::Shutdown();
        Tovak_Game_Client::s_aiProfileSlots.reset();
        SetMode( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Tovak_Game_Mode::Shutdown();
        Tovak_Mission_System::SetCurrentMission( TOVAK_MISSION_NULL );
    }

    static void SetMode( Tovak_Game_Mode_Type eMode ) { Tovak_Game_Mode::SetGameModeData( Tovak_Game_Mode_Data( eMode ) ); }

    static Tovak_ProfileData& AddProfile( const Mireo_UnicodeChar* wszName )
    {
        Tovak_ProfileData xProfile;
        xProfile.InitialiseNew();
        xProfile.SetName( wszName );
        return *Tovak_Game_Profile_Manager::GetProfile( Tovak_Game_Profile_Manager::StoreProfile( xProfile ) );
    }
};

inline Test_Bytes Test_Words( const std::vector<uint32_t>& auWords )
{
    return Test_Write( [&]( Mireo_RecordCursor& xRecord ) { xRecord.WriteArray( auWords ); } );
}

inline std::vector<uint32_t> Test_GetWords( const Test_Bytes& aucBytes, size_t uOffset, size_t uCount )
{
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucBytes );
    xRecord.Skip( uOffset );
    return xRecord.ReadArray<uint32_t>( uCount );
}

inline void Test_SetWord( Test_Bytes& aucBytes, size_t uOffset, uint32_t uWord )
{
    std::memcpy( &aucBytes.at( uOffset + 3 ) - 3, &uWord, sizeof( uWord ) );
}

// True when the record is accepted, and is all there is.
template <class Record> bool Test_ReadFields( const Test_Bytes& aucBytes, Record& xRecord )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
    return xRecord.Fields( xReader ) && xReader.GetBytesLeft() == 0;
}
