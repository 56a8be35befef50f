/*
 * Judges kills and shares out points for the server's statistics, keeping no state of its own.
 * Team scores are looked up in Tovak_Score_System at each call, and the price of a dog tag comes
 * from the running game's strategy.
 */
#include "Scoring/Tovak_Score_Rules.h"

#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Team_Score.h"

Tovak_Kill_Verdict Tovak_Score_Rules::JudgeKill( const Object& xKiller, const Object& xVictim )
{
    // Outside team deathmatch only killing oneself is held against the killer.
    const bool bOwnSide = Tovak_Game_Mode::IsTeamDeathmatch() ? Tovak_Game_Mode::AreTeamMates( xKiller.m_eTeam, xVictim.m_eTeam )
                                                              : &xKiller == &xVictim;
    if ( bOwnSide )
        return { false, -1 };
    // When only dog tags score, the kill still counts but its points are multiplied by 0.
    return { true, Tovak_Game_Mode::GetDogTagMode() == TOVAK_DOG_TAGS_ONLY ? 0 : 1 };
}

void Tovak_Score_Rules::AddTeamFrags( const Object& xPlayer, int iFrags )
{
    // Null where the team keeps no score; the frags are then dropped.
    if ( Tovak_Team_Score* const pxTeam = Tovak_Score_System::GetServerTeamScore( xPlayer.m_eTeam ) )
        pxTeam->AddFrags( iFrags );
}

void Tovak_Score_Rules::AddTeamDeath( const Object& xPlayer )
{
    if ( Tovak_Team_Score* const pxTeam = Tovak_Score_System::GetServerTeamScore( xPlayer.m_eTeam ) )
        pxTeam->AddDeaths( 1 );
}

void Tovak_Score_Rules::ShareDogtagPoints( uint32_t uTaker, const Object& xDogtag,
                                           void ( *pfnCredit )( uint32_t uPlayer, bool bTaker, int iPoints ) )
{
    const Tovak_ServerEntity_Player* const pxTaker = Tovak_ServerEntity_Player::FindByGuid( uTaker );
    if ( !pxTaker || Tovak_Game_Mode::GetDogTagMode() == TOVAK_DOG_TAGS_OFF )
        return;

    Tovak_Game_Mode_Strategy_Server& xStrategy = Tovak_Game_Server::GetStrategy();
    const int iPoints = xStrategy.GetPickupPoints( uTaker, xDogtag );
    const int iTeamPoints = xStrategy.GetPickupTeamPoints( uTaker, xDogtag );
    // The team gets the taker's points once; iTeamPoints go to the mates' own records.
    AddTeamFrags( *pxTaker, iPoints );
    xStrategy.AnnouncePickupPoints( uTaker, iPoints, iTeamPoints );
    // The pickup has been announced even when it is worth nothing; only the crediting is skipped.
    if ( iPoints == 0 && iTeamPoints == 0 )
        return;

    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        if ( xPlayer.m_eTeam == pxTaker->m_eTeam )
            pfnCredit( xPlayer.GetGuid(), &xPlayer == pxTaker, &xPlayer == pxTaker ? iPoints : iTeamPoints );
    } );
}
