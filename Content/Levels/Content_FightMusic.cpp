/*
 * Puts the track of a level's fights into the mission's soundscape and lets events start it,
 * choose its state or end it. One helper does the work for all callers: it adds a trigger entity,
 * sets track and state on it and ties it to an event. The triggers know the track only by its
 * hash, so the soundscape must have been given it by the function for fights.
 */
#include "Levels/Content_FightMusic.h"

#include "Core/Mireo_HashID.h"
#include "Entity/Event/Mireo_ServerEntity_MetaMusicTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_PlayerStatusTrigger.h"

namespace
{
using FightMusic_Trigger = Mireo_ServerEntity_MetaMusicTrigger;
constexpr uint32_t FIGHTMUSIC_TRACK = Mireo_CalculateHashID( "fight" );
constexpr float FIGHTMUSIC_SECONDS = 50; // without news; shorter than a piece, or the next would only begin

Mireo_MetaMusicTrack FightMusic_MakeTrack()
{
    Mireo_MetaMusicTrack xTrack = {
        .m_xName = "fight", .m_uTrackHash = FIGHTMUSIC_TRACK, .m_fMaxStableTime = FIGHTMUSIC_SECONDS, .m_fTempo = 96
    };
    const auto fnAdd = [&]( Mireo_MetaMusicState eState, std::initializer_list<const char*> aszPieces, float fLeadOut ) {
        // The list's size before the push is the state's first file, so this has to precede the
        // loop. Tension gets first 0 and count 1, action 1 and 2, outro 3 and 1.
        xTrack.m_axStates[eState] = { int( xTrack.m_axFiles.size() ), int( aszPieces.size() ), 0.4f, fLeadOut };
        for ( const char* const szPiece : aszPieces )
            xTrack.m_axFiles.push_back( { std::string( "sounds\\music\\" ) + szPiece + ".wav" } );
    };
    fnAdd( MireoMetaMusic_Tension, { "tension1" }, 1.5f );
    fnAdd( MireoMetaMusic_Action, { "bat_t1_1", "bat_t1_2" }, 1.5f );
    fnAdd( MireoMetaMusic_Outro, { "phr_s1_1" }, 0 );
    return xTrack;
}

void FightMusic_Call( Content_Mission& x, Content_Mission::Event xWhen, uint32_t uTrack, uint32_t uState )
{
    auto& xTrigger = x.Add<FightMusic_Trigger>( "", true );
    xTrigger.m_uTrackHash = uTrack;
    xTrigger.m_uFlags = FightMusic_Trigger::FLAG_CHANGE_TRACK | uState;
    x.When( xWhen, { x.Trigger( xTrigger ) } );
}
}

Content_Mission::Event Content_AddFightMusic( Content_Mission& x, const std::vector<Content_Mission::Event>& axFights )
{
    x.m_xSoundscape.m_axTracks.push_back( FightMusic_MakeTrack() );
    auto& xStatus = x.Add<Tovak_ServerEntity_PlayerStatusTrigger>( "", true );
    xStatus.m_eTest = Tovak_ServerEntity_PlayerStatusTrigger::IS_UNDER_FIRE;
    // The event returned below is meant for each time, not just the first.
    xStatus.m_bStaysActive = true;
    const Content_Mission::Event xUnderFire = x.Triggered( xStatus );
    FightMusic_Call( x, xUnderFire, FIGHTMUSIC_TRACK, FightMusic_Trigger::FLAG_ACTION );
    for ( const Content_Mission::Event xFight : axFights )
        FightMusic_Call( x, xFight, FIGHTMUSIC_TRACK, FightMusic_Trigger::FLAG_ACTION );
    return xUnderFire;
}

void Content_AddTenseMusic( Content_Mission& x, Content_Mission::Event xWhen )
{
    FightMusic_Call( x, xWhen, FIGHTMUSIC_TRACK, FightMusic_Trigger::FLAG_TENSION );
}

void Content_EndFightMusic( Content_Mission& x, Content_Mission::Event xWhen )
{
    // Track 0 without a state leaves just the change of track.
    FightMusic_Call( x, xWhen, 0, 0 );
}
