/*
 * Fills a game record with defaults and answers questions from the one option block that belongs
 * to its mode. The constructor that takes a mode first runs the default one, so the blocks of all
 * multiplayer types are filled and a later change of mode finds its block ready. The getters look
 * the block up at each call. Changing m_eGameModeType therefore switches their answers at once,
 * but m_iMaxPlayers stays as it was.
 */
#include "Game/Tovak_Game_Mode_Data.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Options.h"

namespace
{
int ModeData_GetMaxPlayers( Tovak_Game_Mode_Type eMode )
{
    switch ( eMode )
    {
    case TOVAK_GAME_MODE_SINGLE_PLAYER: return 1;
    case TOVAK_GAME_MODE_COOP_LOCAL: return TOVAK_MAX_LOCAL_PLAYERS;
    case TOVAK_GAME_MODE_COOP_NETWORK: return 4;
    case TOVAK_GAME_MODE_DEATHMATCH:
    case TOVAK_GAME_MODE_TEAM_DEATHMATCH:
    case TOVAK_GAME_MODE_MANHUNT:
    case TOVAK_GAME_MODE_ASSASSINATION: return Tovak_Game_Mode_Data::MAX_PLAYERS;
    // A mode without a case is reported and leaves room for a single player.
    default: MIREO_FAIL( "Invalid Mode Passed to Tovak_Game_Mode_Data constructor" ); return 1;
    }
}
}

Tovak_Game_Mode_Data::Tovak_Game_Mode_Data()
{
    for ( int iType = 0; iType < TOVAK_NUMBER_OF_MULTIPLAYER_TYPES; ++iType )
        m_axModes[iType] = Tovak_Mode_Options::GetDefaults( Tovak_Multiplayer_Type( iType ) );
}

Tovak_Game_Mode_Data::Tovak_Game_Mode_Data( Tovak_Game_Mode_Type eMode ) : Tovak_Game_Mode_Data()
{
    m_eGameModeType = eMode;
    m_iMaxPlayers = ModeData_GetMaxPlayers( eMode );
}

int Tovak_Game_Mode_Data::GetDifficultyLevel() const
{
    return Tovak_Game_Options::GetModeOptionsConst( *this ).m_iDifficulty;
}

const Tovak_Difficulty_Options& Tovak_Game_Mode_Data::GetDifficultyOptions() const
{
    return Tovak_Game_Options::GetModeOptionsConst( *this ).m_xDifficultyOptions;
}

const Tovak_Player_Marker_Rules& Tovak_Game_Mode_Data::GetMarkerRules() const
{
    return Tovak_Game_Options::GetModeOptionsConst( *this ).m_xRules.m_xMarkers;
}

bool Tovak_Game_Mode_Data::IsBulletCameraAllowed() const
{
    return Tovak_Game_Options::GetModeOptionsConst( *this ).m_bBulletCamera;
}

void Tovak_Game_Mode_Data::CopyRoleOptions( const Tovak_Game_Mode_Data& xFrom )
{
    // Only this record's mode is looked at, so the caller must check that xFrom has the same one,
    // as CopyServerOptions does.
    if ( m_eGameModeType == TOVAK_GAME_MODE_MANHUNT )
        m_xManhunt = xFrom.m_xManhunt;
    else if ( m_eGameModeType == TOVAK_GAME_MODE_ASSASSINATION )
        m_xAssassination = xFrom.m_xAssassination;
}
