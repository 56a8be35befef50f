/*
 * Starts the music of a mission from a few timers and three looks at the world. Update hands the
 * mission, the frame time and the real senses to Choose, which runs engagement, sneaking and
 * phrase in that order; as PlayRandomTrack refuses while a track plays, the first to start one has
 * the frame. All three share s_xMissionMusic, which Reset must refill when a mission starts, or
 * the cool-downs and the number of battle pieces carry over from the last one. The candidates are
 * the entries of s_axMusicTable that match in kind, mission bit and battle flag.
 */
#include "Sound/Tovak_Music_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_Timers.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Sound/Mireo_Music.h"

#include <ranges>

namespace
{
struct Tovak_MusicTableEntry
{
    uint32_t m_uMissions; // see MissionMusic_GetMissionBit
    Tovak_Music_Kind m_eKind;
    uint32_t m_uTrack;
    bool m_bBattle;
};

constexpr Tovak_MusicTableEntry s_axMusicTable[] = {
#include "Sound/Tovak_Music_Table.inl"
};

// PlayRandomTrack compares with this exact mask to tell a common track from a mission's own.
constexpr uint32_t MISSIONMUSIC_ALL_MISSIONS = 0xFFFFFFFF;
constexpr int s_aeMissionsWithoutEngagementMusic[] = { 3, 4, 6, 8, 15, 20, 27, 31 };
constexpr int s_aeMissionsWithoutPhrases[] = { 3, 4, 15 };
constexpr int MISSIONMUSIC_MISSION_WITH_MORE_PHRASES = 16;
constexpr int MISSIONMUSIC_MOST_BATTLE_PIECES = 2; // in a mission; tension takes their place afterwards

constexpr float MISSIONMUSIC_NO_DANGER = 0.01f, MISSIONMUSIC_TENSION_DANGER = 1.0f, MISSIONMUSIC_BATTLE_DANGER = 1.5f;

// Seconds.
constexpr float MISSIONMUSIC_FADE = 0.5f;
constexpr float MISSIONMUSIC_ENGAGEMENT_TICK = 0.5f, MISSIONMUSIC_ENGAGEMENT_COOL_DOWN = 180.0f;
constexpr float MISSIONMUSIC_RISING_BEFORE_TENSION = 2.4f;
constexpr float MISSIONMUSIC_CALM_BEFORE_BATTLE_ENDS = 5.0f, MISSIONMUSIC_BATTLE_FADE = 5.0f;
constexpr float MISSIONMUSIC_SNEAK_TICK = 0.9f, MISSIONMUSIC_SNEAK_COOL_DOWN = 30.0f;
constexpr float MISSIONMUSIC_PHRASE_TICK = 1.1f, MISSIONMUSIC_PHRASE_INTERVAL = 180.0f,
                MISSIONMUSIC_SHORT_PHRASE_INTERVAL = 120.0f;
constexpr float MISSIONMUSIC_PHRASE_OVERDUE = 360.0f;       // then it plays for one who never rests, too
constexpr float MISSIONMUSIC_EARLIEST_PHRASE_SHARE = 0.25f; // of the interval, for the first

// All count down, but for the last three.
struct MissionMusic_State
{
    float m_fEngagementTick = 0.0f, m_fEngagementCoolDown = 0.0f;
    float m_fSneakTick = 0.0f, m_fSneakCoolDown = 0.0f;
    // The interval goes on falling below zero, and how far it has fallen tells how overdue a
    // phrase is.
    float m_fPhraseTick = 0.0f, m_fPhraseInterval = MISSIONMUSIC_PHRASE_INTERVAL;
    float m_fCalmTime = 0.0f, m_fRisingTime = 0.0f;
    int m_iBattlePieces = 0;
};
MissionMusic_State s_xMissionMusic;

bool MissionMusic_IsPlaying()
{
    return Mireo_Music::GetCurrentTrack() != 0;
}

float MissionMusic_GetPhraseInterval( int eMission )
{
    return eMission == MISSIONMUSIC_MISSION_WITH_MORE_PHRASES ? MISSIONMUSIC_SHORT_PHRASE_INTERVAL : MISSIONMUSIC_PHRASE_INTERVAL;
}

// The last missions use the bits of three that have no music.
uint32_t MissionMusic_GetMissionBit( int eMission )
{
    // Mission 31 gets bit 28, the same as mission 28, and mission 34 gets bit 31. Mission 35 would
    // need bit 32: the check fails and the mask of 0 matches no entry.
    constexpr int LAST_WITH_OWN_BIT = 30, SHIFT = 3;
    const int iBit = eMission > LAST_WITH_OWN_BIT ? eMission - SHIFT : eMission;
    return MIREO_VERIFY( iBit >= 0 && iBit < 32, "Invalid mission index - 32 bit int would overflow" ) ? 1u << iBit : 0;
}

auto MissionMusic_GetAllowedTracks( Tovak_Music_Kind eKind, int eMission, bool bBattle )
{
    const bool bNever = eKind == TOVAK_MUSIC_PHRASE && std::ranges::count( s_aeMissionsWithoutPhrases, eMission ) > 0;
    // A mask of 0 fails the last test for each entry, so a mission without phrases gets an empty
    // view, and callers need no case for it.
    const uint32_t uMission = bNever ? 0 : MissionMusic_GetMissionBit( eMission );
    // The filter is lazy and runs after this function has returned, so it must capture by value.
    return s_axMusicTable | std::views::filter( [=]( const Tovak_MusicTableEntry& xEntry ) {
               return xEntry.m_eKind == eKind && xEntry.m_bBattle == bBattle && ( xEntry.m_uMissions & uMission );
           } );
}

void MissionMusic_EndBattleWhenCalm( int eMission, float fDanger )
{
    // This runs once a tick while music plays. Ten calm ticks make 5.0 seconds, which is not yet
    // more than the limit, so the fade begins at the eleventh; any danger above 0.01 starts the
    // count again.
    s_xMissionMusic.m_fCalmTime =
        fDanger > MISSIONMUSIC_NO_DANGER ? 0.0f : s_xMissionMusic.m_fCalmTime + MISSIONMUSIC_ENGAGEMENT_TICK;
    auto axBattlePieces = MissionMusic_GetAllowedTracks( TOVAK_MUSIC_ENGAGEMENT, eMission, true );
    // Tension, sneaking pieces and phrases are not among the battle pieces, and so play to their
    // end however calm it is.
    if ( s_xMissionMusic.m_fCalmTime > MISSIONMUSIC_CALM_BEFORE_BATTLE_ENDS &&
         std::ranges::count( axBattlePieces, Mireo_Music::GetCurrentTrack(), &Tovak_MusicTableEntry::m_uTrack ) > 0 )
        Mireo_Music::Stop( MISSIONMUSIC_BATTLE_FADE );
}

void MissionMusic_UpdateEngagement( int eMission, float fSeconds, const Tovak_Music_System::Senses& xSenses )
{
    MissionMusic_State& xState = s_xMissionMusic;
    xState.m_fEngagementCoolDown -= fSeconds;
    if ( ( xState.m_fEngagementTick -= fSeconds ) > 0.0f )
        return;
    xState.m_fEngagementTick = MISSIONMUSIC_ENGAGEMENT_TICK;
    if ( MissionMusic_IsPlaying() )
        return MissionMusic_EndBattleWhenCalm( eMission, xSenses.m_pfnGetDangerLevel() );

    // During the cool-down the danger is taken as 0 without a look at the world, so no rising time
    // can be saved up for the moment it ends.
    const float fDanger = xState.m_fEngagementCoolDown > 0.0f ? 0.0f : xSenses.m_pfnGetDangerLevel();
    const bool bBattle = fDanger > MISSIONMUSIC_BATTLE_DANGER;
    xState.m_fCalmTime = 0.0f;
    // Two fighters at 0.55 make 1.1, which must last five ticks (2.5 seconds) to pass 2.4 and
    // bring tension. Three make 1.65 and bring battle at once.
    xState.m_fRisingTime = fDanger > MISSIONMUSIC_TENSION_DANGER ? xState.m_fRisingTime + MISSIONMUSIC_ENGAGEMENT_TICK : 0.0f;
    if ( bBattle || xState.m_fRisingTime > MISSIONMUSIC_RISING_BEFORE_TENSION )
    {
        Tovak_Music_System::PlayRandomTrack( TOVAK_MUSIC_ENGAGEMENT, eMission, bBattle );
        // The cool-down starts even if the mission had no track to play, which also spares the
        // looks at the world until it is over.
        xState.m_fEngagementCoolDown = MISSIONMUSIC_ENGAGEMENT_COOL_DOWN;
    }
}

void MissionMusic_UpdateSneak( int eMission, float fSeconds, const Tovak_Music_System::Senses& xSenses )
{
    MissionMusic_State& xState = s_xMissionMusic;
    xState.m_fSneakTick -= fSeconds;
    xState.m_fSneakCoolDown -= fSeconds;
    // Both timers go on falling while music plays, so a look may come in the first frame after it
    // ends.
    if ( MissionMusic_IsPlaying() || xState.m_fSneakTick > 0.0f || xState.m_fSneakCoolDown > 0.0f )
        return;

    xState.m_fSneakTick = MISSIONMUSIC_SNEAK_TICK;
    if ( xSenses.m_pfnGetSneakOpportunity() )
    {
        Tovak_Music_System::PlayRandomTrack( TOVAK_MUSIC_SNEAK, eMission, false );
        xState.m_fSneakCoolDown = MISSIONMUSIC_SNEAK_COOL_DOWN;
    }
}

bool MissionMusic_ShouldPlayPhrase( const Tovak_Music_System::Senses& xSenses )
{
    if ( xSenses.m_pfnGetSneakOpportunity() || xSenses.m_pfnGetDangerLevel() > 0.0f )
    {
        // Danger or a chance to sneak puts the whole wait back, so a phrase needs a long quiet
        // time and not just a quiet moment.
        s_xMissionMusic.m_fPhraseInterval = MISSIONMUSIC_PHRASE_INTERVAL;
        return false;
    }
    const Tovak_Music_Lull eLull = xSenses.m_pfnGetLull();
    // For players on the move the interval must be below -360: a wait that began at 180 has then
    // run for more than 540 seconds.
    return eLull == TOVAK_LULL_AT_REST ||
           ( eLull == TOVAK_LULL_ON_THE_MOVE && s_xMissionMusic.m_fPhraseInterval < -MISSIONMUSIC_PHRASE_OVERDUE );
}

void MissionMusic_UpdatePhrase( int eMission, float fSeconds, const Tovak_Music_System::Senses& xSenses )
{
    MissionMusic_State& xState = s_xMissionMusic;
    xState.m_fPhraseTick -= fSeconds;
    xState.m_fPhraseInterval -= fSeconds;
    if ( !MissionMusic_IsPlaying() )
    {
        if ( xState.m_fPhraseTick > 0.0f || xState.m_fPhraseInterval > 0.0f )
            return;
        xState.m_fPhraseTick = MISSIONMUSIC_PHRASE_TICK;
        if ( !MissionMusic_ShouldPlayPhrase( xSenses ) )
            return;
        Tovak_Music_System::PlayRandomTrack( TOVAK_MUSIC_PHRASE, eMission, false );
    }
    // Reached after a try and also in each frame in which any music plays, so the wait counts from
    // the end of the last piece, of whatever kind. A try that found no track waits the full
    // interval as well.
    xState.m_fPhraseInterval = MissionMusic_GetPhraseInterval( eMission );
}
}

void Tovak_Music_System::Reset()
{
    const float fInterval = MissionMusic_GetPhraseInterval( Tovak_Mission_System::GetCurrentMission() );
    // Fields not named here go back to their defaults. The first phrase may come after 45 to 180
    // seconds, or 30 to 120 in mission 16.
    s_xMissionMusic = { .m_fPhraseInterval =
                            Mireo_Maths::RandomFloatInRange( MISSIONMUSIC_EARLIEST_PHRASE_SHARE * fInterval, fInterval ) };
}

void Tovak_Music_System::Update()
{
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        Choose( Tovak_Mission_System::GetCurrentMission(), Mireo_Timers::GetGameFrameTime(),
                { GetDangerLevel, GetSneakOpportunity, GetLull } );
}

void Tovak_Music_System::Choose( int eMission, float fSeconds, const Senses& xSenses )
{
    if ( HasDynamicMusic( eMission ) )
        MissionMusic_UpdateEngagement( eMission, fSeconds, xSenses );
    MissionMusic_UpdateSneak( eMission, fSeconds, xSenses );
    MissionMusic_UpdatePhrase( eMission, fSeconds, xSenses );
}

bool Tovak_Music_System::HasDynamicMusic( int eMission )
{
    return std::ranges::count( s_aeMissionsWithoutEngagementMusic, eMission ) == 0;
}

void Tovak_Music_System::PlayRandomTrack( Tovak_Music_Kind eKind, int eMission, bool bBattle )
{
    constexpr int MOST_ROLLS = 20;
    constexpr float COMMON_TRACK_REFUSAL = 2.0f / 3.0f; // so that a mission's own pieces are heard more often
    if ( MissionMusic_IsPlaying() )
        return;

    // Battle turns into tension when two battle pieces have been played or the mission has none.
    // The count at the end uses the changed flag, so tension does not add to it.
    bBattle = bBattle && s_xMissionMusic.m_iBattlePieces < MISSIONMUSIC_MOST_BATTLE_PIECES &&
              !MissionMusic_GetAllowedTracks( eKind, eMission, true ).empty();
    auto axAllowed = MissionMusic_GetAllowedTracks( eKind, eMission, bBattle );
    const auto iCount = std::ranges::distance( axAllowed );
    for ( int iRoll = 0; iCount > 0 && iRoll < MOST_ROLLS; ++iRoll )
    {
        const Tovak_MusicTableEntry& xEntry = *std::next( axAllowed.begin(), ( Mireo_Random::GetValue() >> 1 ) % iCount );
        // With one own and one common track, a roll takes the own one in 1/2 of the cases and the
        // common one in 1/6, so the own is heard three times as often. If all are common, twenty
        // refusals in a row are possible, and then nothing plays.
        if ( xEntry.m_uMissions == MISSIONMUSIC_ALL_MISSIONS &&
             Mireo_Random::ToUnit( Mireo_Random::GetValue() ) < COMMON_TRACK_REFUSAL )
            continue;

        Mireo_Music::Play( xEntry.m_uTrack, false, MISSIONMUSIC_FADE );
        s_xMissionMusic.m_iBattlePieces += bBattle;
        return;
    }
}
