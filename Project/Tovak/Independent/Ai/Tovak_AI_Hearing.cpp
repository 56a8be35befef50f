/*
 * Each frame ResetCounters copies the listed sounds into a ring of sixteen numbered entries and
 * renews the allowance of reactions. Update then takes an actor from the last number he has met to
 * the newest, drops what is masked, stale, out of earshot or of no interest to him, and hands the
 * rest to Hear. Hear blurs the place by distance and adds a stimulus to his memory; fire from his
 * own side goes through HearComradeFire instead. NoteBullet stands apart from the ring: it starts
 * from an impact and writes to the memory of soldiers near the bullet's way.
 */
#include "Ai/Tovak_AI_Hearing.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_SpeechTable.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include <algorithm>

namespace
{
namespace Tuning = Tovak_AI_Tuning;

constexpr int HEARING_FIRST_PAIN_SOUND = 5001;
constexpr int HEARING_LAST_PAIN_SOUND = 5004;
constexpr float HEARING_LONGEST_DELAY_SECONDS = 1.0f; // who was not awake for it has missed it

// The audible list holds a sound for a few frames only, and doesn't tell one from the next. Here each gets a number, and stays
// until everybody has had his turn to hear it.
struct HearingState
{
    // The newest sound takes the place of the oldest: number 17 goes where number 1 was, and who
    // had not met number 1 by then has lost it.
    static constexpr uint32_t NUM_SOUNDS = 16;

    struct Sound
    {
        Tovak_AudibleSound m_xSound;
        Tovak_AI_Stopwatch m_xSinceMade;
        uint32_t m_uLastListing = 0;
        // Settled once, when the sound is taken up, so that all ears get the same answer and a
        // shot enters the volley count no more than once.
        bool m_bMasked = false;
    };

    // Shots of one man from one place, each soon after the last, while a noise covered them.
    struct Volley
    {
        uint32_t m_uSourceGuid = MIREO_GUID_UNREGISTERED;
        // Where the first shot of the volley was made. Later shots don't move it, so a man who
        // shifts a little each time still leaves the place in the end.
        Mireo_Vector_3 m_xPlace = {};
        int m_iShots = 0;
        Tovak_AI_Stopwatch m_xSinceLast;
    };

    Sound m_axSounds[NUM_SOUNDS];
    Volley m_xCovered;
    uint32_t m_uListing = 1; // counts the frames
    int m_iHearersLeft = Tuning::HEARERS_PER_FRAME;
};
HearingState s_xHearing;
uint32_t s_uNewestSound = 0; // runs on from level to level, like the soldiers' own counts

// A shot or two may pass for a part of the noise. Who goes on firing from there is heard.
bool IsOneShotTooMany( const Tovak_AudibleSound& xShot )
{
    // Only one volley is kept. A covered shot by another man, from another place or after too long
    // a pause replaces it, and the count starts over.
    HearingState::Volley& xVolley = s_xHearing.m_xCovered;
    const float fSeconds = xVolley.m_xSinceLast.GetSeconds();
    const bool bGoesOn =
        xShot.m_uSourceGUID == xVolley.m_uSourceGuid && fSeconds < Tuning::COVERED_VOLLEY_SECONDS &&
        xShot.m_xPosition.IsWithinDistanceSquared( xVolley.m_xPlace, Tuning::SAME_PLACE_RANGE * Tuning::SAME_PLACE_RANGE );
    if ( !bGoesOn )
        xVolley = { xShot.m_uSourceGUID, xShot.m_xPosition, 0, {} };
    // An entry that follows within SAME_SHOT_SECONDS is taken for the same shot and not counted
    // again. With an allowance of 2, the first two counted shots stay covered and the third
    // returns true.
    if ( !bGoesOn || fSeconds > Tuning::SAME_SHOT_SECONDS )
        ++xVolley.m_iShots;
    xVolley.m_xSinceLast.Restart();
    return xVolley.m_iShots > Tovak_AI_System::ByDifficulty( Tuning::COVERED_SHOTS );
}

bool IsCovered( const Tovak_AudibleSound& xSound )
{
    // The order matters, because IsOneShotTooMany changes the volley: only a shot that a noise
    // really masks may get as far as being counted.
    return xSound.m_iLoudness < TOVAK_LOUDNESS_BLAST && Tovak_ServerEntity_Event_MaskingSound::IsMasked( xSound.m_xPosition ) &&
           !( xSound.m_iLoudness == TOVAK_LOUDNESS_SHOT && IsOneShotTooMany( xSound ) );
}

void TakeUpAudibleSounds()
{
    for ( const Tovak_AudibleSound& xSound : Tovak_Sound::GetAudibleSounds() )
    {
        // The same sound must have been in this listing or the one before: at listing 7 an entry
        // last seen in 6 still matches, one last seen in 5 does not. The place must be exactly
        // equal, so a source that has moved makes a new sound.
        const auto fnIsSame = [&]( const HearingState::Sound& xKnown ) {
            return xKnown.m_uLastListing + 1 >= s_xHearing.m_uListing && xKnown.m_xSound.m_eSoundID == xSound.m_eSoundID &&
                   xKnown.m_xSound.m_uSourceGUID == xSound.m_uSourceGUID && xKnown.m_xSound.m_xPosition == xSound.m_xPosition;
        };

        HearingState::Sound* pxKnown = std::ranges::find_if( s_xHearing.m_axSounds, fnIsSame );
        if ( pxKnown == std::end( s_xHearing.m_axSounds ) )
        {
            // The number is raised before it is used, so the first sound is number 1 and lies in
            // slot 1. Update finds it there because it reads the slot of the last number met plus
            // one.
            pxKnown = &s_xHearing.m_axSounds[++s_uNewestSound % HearingState::NUM_SOUNDS];
            pxKnown->m_xSound = xSound;
            pxKnown->m_xSinceMade.Restart();
            pxKnown->m_bMasked = IsCovered( xSound );
        }
        pxKnown->m_uLastListing = s_xHearing.m_uListing;
    }
}

bool IsCryForHelp( const Tovak_AudibleSound& xSound )
{
    return ( xSound.m_eSoundID >= HEARING_FIRST_PAIN_SOUND && xSound.m_eSoundID <= HEARING_LAST_PAIN_SOUND ) ||
           Tovak_AI_SpeechTable::IsSoundOf( TOVAK_SPEECH_WOUNDED, xSound.m_eSoundID );
}

float GetHearingRange( const Tovak_AI_System& xSystem, const Tovak_AudibleSound& xSound )
{
    // A comrade's shot has a range of its own. For the rest the loudness is clamped, since it
    // serves as an index into the table.
    const Tovak_ServerEntity_Actor* const pxSource = Tovak_ServerEntity_Actor::FindByGuid( xSound.m_uSourceGUID );
    return xSound.m_iLoudness == TOVAK_LOUDNESS_SHOT && pxSource && xSystem.IsComrade( *pxSource )
               ? Tuning::COMRADES_SHOT_RANGE
               : Tuning::HEARING_RANGE[std::clamp( xSound.m_iLoudness, 0, TOVAK_LOUDNESS_BLAST )];
}

// Of his own side he heeds shots and cries, and not what he makes himself.
bool IsSoundOfInterest( const Tovak_AI_System& xSystem, const Tovak_AudibleSound& xSound )
{
    const Tovak_ServerEntity_Actor* const pxSource = Tovak_ServerEntity_Actor::FindByGuid( xSound.m_uSourceGUID );
    if ( !pxSource )
        return true;
    // While this bit is set, nothing the player causes is heeded, not even a shot or a blast.
    if ( pxSource->IsPlayer() && static_cast<const Tovak_ServerEntity_Player*>( pxSource )->GetStatusBit1() )
        return false;
    if ( pxSource->IsTrain() || pxSource == &xSystem.GetOwner() )
        return false;
    return !xSystem.IsComrade( *pxSource ) || xSound.m_iLoudness >= TOVAK_LOUDNESS_SHOT || IsCryForHelp( xSound );
}

// The sharpest ears help nobody against a noise.
bool IsBesideHim( const Tovak_AI_System& xSystem, const Mireo_Vector_3& xShot )
{
    // Both tests are needed: the first keeps a hearing range above 100 percent from stretching the
    // distance, the second lets a poor one or a wall shorten it.
    return xShot.IsWithinDistanceSquared( xSystem.GetOwner().GetPosition(), Tuning::NEAR_SHOT_RANGE * Tuning::NEAR_SHOT_RANGE ) &&
           Tovak_AI_Hearing::IsInEarshot( xSystem, xShot, Tuning::NEAR_SHOT_RANGE );
}

// Whether a bullet on that way has cracked at his ears; a wall keeps it from them.
bool HasPassed( const Mireo_Vector_3& xMuzzle, const Mireo_Vector_3& xEnd, const Tovak_ServerEntity_BadGuy& xSoldier )
{
    const Mireo_Vector_3 xWay = xEnd - xMuzzle, xHead = xSoldier.GetHeadPosition();
    // The share of the way at which the bullet was nearest to his head. With a way of 40 metres
    // and a head 30 metres along and 1 aside it is 30 * 40 / 1600 = 0.75, and the nearest point is
    // 1 metre off. The lower bound of 1 prevents a division by zero when muzzle and end coincide.
    const float fShare = Mireo_Vector_3::DotProduct( xHead - xMuzzle, xWay ) / std::max( xWay.MagnitudeSquared(), 1.0f );
    const Mireo_Vector_3 xNearest = xMuzzle + xWay * fShare;
    // A share of 0 or less lies behind the muzzle, and one of 1 or more beyond the impact, where
    // no bullet flew. The line of sight comes last, after the plain arithmetic.
    return fShare > 0.0f && fShare < 1.0f &&
           xNearest.IsWithinDistanceSquared( xHead, Tuning::BULLET_PASSING_RANGE * Tuning::BULLET_PASSING_RANGE ) &&
           Tovak_AI_Vision::IsLineClear( xHead, xNearest, xSoldier.GetGuid() );
}
}

void Tovak_AI_Hearing::ResetCounters()
{
    // The sounds are taken up under the present number before it is raised; the comparison in
    // TakeUpAudibleSounds allows for exactly this one step.
    TakeUpAudibleSounds();
    ++s_xHearing.m_uListing;
    s_xHearing.m_iHearersLeft = Tuning::HEARERS_PER_FRAME;
}

void Tovak_AI_Hearing::Reset()
{
    // s_uNewestSound is left alone on purpose: if it fell below an actor's m_uLastSoundMet, his
    // loop in Update would not run until the numbers had caught up.
    s_xHearing = {};
    Mireo_AI_Navigation_System::ClearCorpseMarks();
    Tovak_AI_Navigation::ClearBlockedConnections();
}

void Tovak_AI_Hearing::End()
{
    Reset();
}

void Tovak_AI_Hearing::Update()
{
    // Skips the numbers whose entries are overwritten: with 40 as the newest, 25 is the oldest
    // still held, so he goes on from 24. The inner min keeps the unsigned difference from wrapping
    // while there have been fewer than sixteen sounds.
    m_uLastSoundMet = std::max( m_uLastSoundMet, s_uNewestSound - std::min( s_uNewestSound, HearingState::NUM_SOUNDS ) );

    bool bHasTurn = false;
    for ( ; m_uLastSoundMet < s_uNewestSound; ++m_uLastSoundMet )
    {
        const HearingState::Sound& xEntry = s_xHearing.m_axSounds[( m_uLastSoundMet + 1 ) % HearingState::NUM_SOUNDS];
        const Tovak_AudibleSound& xSound = xEntry.m_xSound;
        const bool bShot = xSound.m_iLoudness == TOVAK_LOUDNESS_SHOT;
        // The mask is common to all, but a shot right beside this one actor breaks through it for
        // him alone.
        const bool bCovered = xEntry.m_bMasked && !( bShot && IsBesideHim( m_xSystem, xSound.m_xPosition ) );
        if ( bCovered && bShot )
            MissShot( xSound );
        // A blast gets a wall share of 1, so walls take nothing from its range.
        if ( bCovered || xEntry.m_xSinceMade.GetSeconds() > HEARING_LONGEST_DELAY_SECONDS ||
             !IsSoundOfInterest( m_xSystem, xSound ) ||
             !IsInEarshot( m_xSystem, xSound.m_xPosition, GetHearingRange( m_xSystem, xSound ),
                           xSound.m_iLoudness >= TOVAK_LOUDNESS_BLAST ? 1.0f : Tuning::THROUGH_WALL_SHARE ) )
            continue;

        // Only the calm do anything dear about a sound.
        const bool bCalm = m_xSystem.GetMind() && m_xSystem.GetMind()->IsCalm();
        // One turn serves for all the sounds of this call, and is taken only at the first that
        // passes the tests above. Without a turn he returns before the count goes up, and so meets
        // the same sound again at his next update.
        if ( bCalm && !std::exchange( bHasTurn, true ) && s_xHearing.m_iHearersLeft-- <= 0 )
            return;
        Hear( xSound );
    }
}

bool Tovak_AI_Hearing::IsInEarshot( const Tovak_AI_System& xSystem, const Mireo_Vector_3& xPosition, float fRange,
                                    float fThroughWallShare )
{
    const Tovak_ServerEntity_Actor& xOwner = xSystem.GetOwner();
    // The actor's hearing range is a percentage: at 150 a sound of 40 metres carries 60 to him.
    fRange *= static_cast<float>( xOwner.m_iHearingRange ) * 0.01f;

    const float fDistance = ( xPosition - xOwner.GetPosition() ).Magnitude();
    // Within the shortened range walls don't matter. Between that and the full range both must be
    // indoors or both outdoors; two different buildings count as alike.
    return fDistance < fRange * fThroughWallShare ||
           ( fDistance < fRange &&
             Tovak_AI_Navigation::IsIndoors( xPosition ) == Tovak_AI_Navigation::IsIndoors( xOwner.GetPosition() ) );
}

void Tovak_AI_Hearing::Hear( const Tovak_AudibleSound& xSound )
{
    if ( xSound.m_iLoudness >= TOVAK_LOUDNESS_BLAST && m_xSystem.GetMind() &&
         xSound.m_xPosition.IsWithinDistanceSquared( m_xSystem.GetOwner().GetPosition(),
                                                     Tuning::BLAST_STARTLING_RANGE * Tuning::BLAST_STARTLING_RANGE ) )
        m_xSystem.GetMind()->m_xAlerted.OnBlastNearby();

    const Tovak_ServerEntity_Actor* pxSource = Tovak_ServerEntity_Actor::FindByGuid( xSound.m_uSourceGUID );
    // A human who is no longer near the sound, or whose blast went off away from him, is not given
    // away by it. The sound then counts as one without a source, at its own place.
    if ( pxSource && pxSource->IsHuman() &&
         !xSound.m_xPosition.IsWithinDistanceSquared( pxSource->GetPosition(),
                                                      Tuning::OWN_SOUND_RANGE * Tuning::OWN_SOUND_RANGE ) )
        pxSource = nullptr;

    const bool bShot = xSound.m_iLoudness >= TOVAK_LOUDNESS_SHOT;
    if ( bShot && pxSource && m_xSystem.IsComrade( *pxSource ) )
        return HearComradeFire( *pxSource );

    const Mireo_Vector_3& xPlace = pxSource ? pxSource->GetPosition() : xSound.m_xPosition;

    // One shot tells little of where it came from, the next from there a good deal.
    float fErrorPerMetre = Tuning::HEARING_ERROR_PER_METRE;
    Tovak_AI_Memory& xMemory = *m_xSystem.GetMemory();
    if ( bShot && pxSource && m_xSystem.IsEnemy( *pxSource ) )
    {
        // Noted before counting, so that this shot is in the count that picks the error.
        xMemory.NoteShot( pxSource->GetGuid(), xPlace );
        const int iShots = xMemory.CountShotsFromOnePlace( pxSource->GetGuid() ); // none: another man fired at the same moment
        fErrorPerMetre = Tuning::SHOT_ERROR_PER_METRE[std::max( iShots, 1 ) - 1];
    }

    const float fError = ( xPlace - m_xSystem.GetOwner().GetPosition() ).Magnitude() * fErrorPerMetre;
    xMemory.AddStimulus( pxSource ? pxSource->GetGuid() : MIREO_GUID_UNREGISTERED, Tovak_AI_Ground::Scatter( xPlace, fError ),
                         bShot || IsCryForHelp( xSound ) ? TOVAK_AI_RECORD_HEARD_SHOT
                         : pxSource                      ? TOVAK_AI_RECORD_HEARD_MOVEMENT
                                                         : TOVAK_AI_RECORD_NOISE );
}

// It tells of the enemy at whom the comrade fires.
void Tovak_AI_Hearing::HearComradeFire( const Tovak_ServerEntity_Actor& xComrade )
{
    const Tovak_AI_System* const pxTheirs = xComrade.GetAISystem(); // a player has none
    Tovak_AI_MemoryRecord xEnemy = pxTheirs ? pxTheirs->GetTargetRecord() : Tovak_AI_MemoryRecord();
    if ( pxTheirs && !xEnemy.IsValid() )
        xEnemy = pxTheirs->GetMemory()->GetLastShot(); // the comrade fires at a hide

    // Without a record of an enemy, the guess is a point straight ahead along the comrade's aim.
    const Mireo_Vector_3 xPlace =
        xEnemy.IsValid() ? xEnemy.m_xPosition
                         : xComrade.GetPosition() + xComrade.GetAimOrientation().GetColumn( 2 ) * Tuning::THREAT_GUESS_RANGE;
    const float fError = ( xPlace - m_xSystem.GetOwner().GetPosition() ).Magnitude() * Tuning::HEARING_ERROR_PER_METRE;

    // The next rounds at the same place tell him no more. A new guess at each would turn him to and fro.
    Tovak_AI_Memory& xMemory = *m_xSystem.GetMemory();
    Tovak_AI_MemoryRecord xKnown;
    // With an error of 5 metres, a known place 3 metres from the new one is kept. The stimulus is
    // still added, but at the old place.
    const bool bNothingNew =
        xMemory.GetActorRecord( xEnemy.m_uGuid, xKnown ) && xKnown.m_xPosition.IsWithinDistanceSquared( xPlace, fError * fError );
    xMemory.AddStimulus( xEnemy.m_uGuid, bNothingNew ? xKnown.m_xPosition : Tovak_AI_Ground::Scatter( xPlace, fError ),
                         TOVAK_AI_RECORD_HINT );
}

void Tovak_AI_Hearing::MissShot( const Tovak_AudibleSound& xSound )
{
    const Tovak_ServerEntity_Actor* const pxSource = Tovak_ServerEntity_Actor::FindByGuid( xSound.m_uSourceGUID );
    // He must have the shooter in plain view and within the normal range of a shot; otherwise the
    // covered shot leaves no trace with him.
    if ( pxSource && m_xSystem.IsEnemy( *pxSource ) &&
         IsInEarshot( m_xSystem, xSound.m_xPosition, Tuning::HEARING_RANGE[TOVAK_LOUDNESS_SHOT] ) &&
         Tovak_AI_Vision::IsLineClear( m_xSystem.GetOwner().GetHeadPosition(), pxSource->GetHeadPosition(),
                                       m_xSystem.GetOwner().GetGuid(), pxSource->GetGuid() ) )
        m_xSystem.GetMemory()->NoteUnheardShot( pxSource->GetGuid(), pxSource->GetPosition() );
}

void Tovak_AI_Hearing::NoteBullet( const Tovak_ImpactData& xImpact )
{
    const Tovak_ServerEntity_Actor* const pxShooter = Tovak_ServerEntity_Actor::FindByGuid( xImpact.m_uAttacker );
    if ( !pxShooter || xImpact.HasFlag( TOVAK_IMPACT_QUIET ) )
        return;

    Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( [&]( const Tovak_ServerEntity_BadGuy& xSoldier ) {
        if ( xSoldier.IsDying() || !xSoldier.GetAISystem()->IsEnemy( *pxShooter ) ||
             !( xSoldier.GetPosition().IsWithinDistanceSquared( xImpact.m_xPosition,
                                                                Tuning::BULLET_STRIKE_RANGE * Tuning::BULLET_STRIKE_RANGE ) ||
                HasPassed( pxShooter->GetHeadPosition(), xImpact.m_xPosition, xSoldier ) ) )
            return;
        // This feeds the same count of shots that Hear reads, so bullets that come near him also
        // sharpen his later guesses by ear.
        xSoldier.GetAISystem()->GetMemory()->NoteShot( pxShooter->GetGuid(), pxShooter->GetPosition() );
        // The direction is reversed, so that it points from the impact back towards the shooter.
        xSoldier.GetAISystem()->NoteLineOfFire( -xImpact.m_xDirection );
    } );
}
