/*
 * Checks the settings record that a host sends to its clients: what comes out at the other end,
 * and which altered records are refused. Settings_Make fills one record, and both tests pack it
 * into bytes. The first reads the bytes back for each of the listed modes and compares the result
 * with what should have survived. The second overwrites one number at a time and expects the
 * reader to fail. The offsets count bytes in the packed record, so they have to follow a change of
 * its layout.
 */
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Options.h"
#include "Multiplayer/Tovak_Message_ServerSettings.h"
#include "Support/Test_Bytes.h"

namespace
{
constexpr size_t SETTINGS_SIZE = 500;
constexpr size_t PASSWORD_OFFSET = 52;
constexpr size_t ROTATION_COUNT_OFFSET = 96;
constexpr size_t ROTATION_INDEX_OFFSET = 100;
constexpr size_t MISSION_OFFSET = 152;
constexpr size_t MAX_PLAYERS_OFFSET = 88;
constexpr size_t MODE_OFFSET = 160;

// The values are mostly unlike one another and some lie deep in the record, so that a field lost
// or swapped on the way shows in the comparison.
Tovak_Message_ServerSettings Settings_Make( Tovak_Game_Mode_Type eMode )
{
    Tovak_Message_ServerSettings xSettings = { { 12.5f, TOVAK_MATCH_PLAYING, 2 }, Tovak_Game_Mode_Data( eMode ) };
    Tovak_Game_Mode_Data& xMode = xSettings.m_xMode;
    Mireo_String::Copy( xMode.m_wszGameName, u"The old mill" );
    Mireo_String::Copy( xMode.m_wszPassword, u"secret" );
    xMode.m_bPasswordNeeded = true;
    xMode.m_iMission = 40;
    xMode.m_xRotation.Add( 39 );
    xMode.m_xRotation.Add( 40 );
    xMode.m_xAssassination.m_iAssassinGrenades = 9;
    xMode.m_xManhunt.m_afSpare = { 3.0f, 4.0f };

    Tovak_Mode_Options& xOptions = Tovak_Game_Options::GetModeOptions( xMode );
    xOptions.m_xLimits = { 600, 30, 3, 2, false };
    // Turned over rather than set, so that it differs from its default whatever that is.
    xOptions.m_bUnlimitedLives = !xOptions.m_bUnlimitedLives;
    xOptions.m_xCustomRules.m_fMovementPenalty = 0.25f;
    xOptions.m_xRules.m_xMarkers.m_axRows[3].m_xOpponent = { TOVAK_MARKER_IN_SIGHT, 60.0f };
    return xSettings;
}
}

class ServerSettings : public testing::TestWithParam<Tovak_Game_Mode_Type>
{
};

TEST_P( ServerSettings, ReachAClientWithoutThePassword )
{
    const Tovak_Message_ServerSettings xSent = Settings_Make( GetParam() );
    const std::vector<uint8_t> aucBytes = Test_Pack( xSent );
    ASSERT_EQ( aucBytes.size(), SETTINGS_SIZE );
    EXPECT_EQ( aucBytes[PASSWORD_OFFSET], 0 );

    Tovak_Message_ServerSettings xReceived;
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
    xReader.Field( xReceived );
    ASSERT_FALSE( xReader.HasFailed() );
    EXPECT_EQ( xReceived.m_xState.m_eMatchState, TOVAK_MATCH_PLAYING );

    Tovak_Game_Mode_Data xExpected;
    static_cast<Tovak_Game_Mode_Header&>( xExpected ) = xSent.m_xMode;
    // A client must get no password, so the expected one is blank to its last character, not just
    // at its start.
    std::ranges::fill( xExpected.m_wszPassword, u'\0' );
    // Beyond the header, only the options of the mode in play and then those of the roles are
    // copied. The rest of xExpected keeps its defaults, and xReceived has to match them too.
    Tovak_Game_Options::GetModeOptions( xExpected ) = Tovak_Game_Options::GetModeOptionsConst( xSent.m_xMode );
    xExpected.CopyRoleOptions( xSent.m_xMode );
    EXPECT_TRUE( xReceived.m_xMode == xExpected );
}

INSTANTIATE_TEST_SUITE_P( AllModes, ServerSettings,
                          testing::Values( TOVAK_GAME_MODE_SINGLE_PLAYER, TOVAK_GAME_MODE_DEATHMATCH,
                                           TOVAK_GAME_MODE_TEAM_DEATHMATCH, TOVAK_GAME_MODE_MANHUNT,
                                           TOVAK_GAME_MODE_ASSASSINATION ) );

TEST( ServerSettingsOfAStranger, AreRefusedWhenAClientCouldNotUseThem )
{
    const std::vector<uint8_t> aucGood = Test_Pack( Settings_Make( TOVAK_GAME_MODE_DEATHMATCH ) );
    const std::pair<size_t, int32_t> axBad[] = { { ROTATION_COUNT_OFFSET, 13 },
                                                 { ROTATION_COUNT_OFFSET, -1 },
                                                 { ROTATION_INDEX_OFFSET, 12 },
                                                 { MISSION_OFFSET, 72 },
                                                 { MAX_PLAYERS_OFFSET, 9 },
                                                 { MODE_OFFSET, 0 },
                                                 { MODE_OFFSET, 12 } };
    for ( const auto& [uOffset, iValue] : axBad )
    {
        // A fresh copy for each pair, so that one number is the sole difference. The size stays
        // right, and the failure must come from the value.
        std::vector<uint8_t> aucBytes = aucGood;
        std::memcpy( &aucBytes[uOffset], &iValue, sizeof( iValue ) );
        Tovak_Message_ServerSettings xReceived;
        Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
        xReader.Field( xReceived );
        EXPECT_TRUE( xReader.HasFailed() ) << uOffset << ": " << iValue;
    }
}
