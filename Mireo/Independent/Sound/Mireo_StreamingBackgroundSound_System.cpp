/*
 * Plays a level's background streams in two slots, chosen by where the first camera stands.
 * SetSounds installs the sounds of a level, and Update then does the work each frame. Every
 * quarter of a second, or at once when the listener leaves the outer box of a playing local sound,
 * the two best candidates are chosen and matched to the slots by the hash of their file, so a file
 * that stays chosen plays on without a break. Between selections only fades and volumes change.
 * All of it shares one static level state, whose slots own their stream handles and must be closed
 * before it is replaced.
 */
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Timers.h"
#include "Core/Mireo_Types.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Sound/Mireo_PlatformSound.h"

#include <array>

namespace
{
// Both are negative, because an index from zero up means a local sound in the set.
constexpr int iNO_SOUND_INDEX = -1, iGLOBAL_SOUND_INDEX = -2;
constexpr float BACKGROUND_FADE_IN_SECONDS = 0.5f;
constexpr float BACKGROUND_SELECTION_SECONDS = 0.25f;

struct Background_Candidate
{
    bool IsInUse() const { return m_iIndex != iNO_SOUND_INDEX; }
    bool IsLocal() const { return m_iIndex >= 0; }

    int m_iIndex = iNO_SOUND_INDEX;
    uint32_t m_uGroup = 0; // the hash of its file
    float m_fFade = 0.0f;
};
using Background_Candidates = std::array<Background_Candidate, 2>; // the louder first

struct Mireo_StreamingBackgroundSlot : Background_Candidate
{
    void Close()
    {
        // Closing a slot that is not in use does no harm, as the invalid handle is passed over
        // quietly. The reset that follows also restores the full fade-in for the next stream.
        Mireo_Sound_System::DestroyStreamingSound( m_iStream );
        *this = {};
    }

    int m_iStream = MIREO_INVALID_HANDLE;
    // Counts down to zero while the stream plays, and begins full for each newly filled slot.
    float m_fFadeInLeft = BACKGROUND_FADE_IN_SECONDS;
};

// Everything that lasts as long as the level's set. Assigning a new set puts the other members
// back to their defaults, so the selection time is zero and the next Update that gets that far
// chooses at once.
struct Background_Level : Mireo_StreamingBackgroundSet
{
    uint32_t m_uGlobalGroup = 0;
    std::array<Mireo_StreamingBackgroundSlot, 2> m_axSlots = {};
    float m_fTimeToSelection = 0.0f;
};
Background_Level s_xBackground;
// Kept outside the level state, so it survives a change of sounds.
float s_fBackgroundVolumeScale = 1.0f;

void Background_AddCandidate( Background_Candidates& axBest, const Background_Candidate& xNew )
{
    // A new sound competes with the second place, unless the first is empty or has the same file;
    // then it competes with that one, so a file never fills both places. With the global sound
    // first at fade 0, a local one of 0.4 goes second and is swapped to the front. Another of 0.7
    // then pushes out the global sound and moves ahead.
    Background_Candidate* pxPlace = &axBest[1];
    if ( !axBest[0].IsInUse() || axBest[0].m_uGroup == xNew.m_uGroup )
        pxPlace = &axBest[0];
    if ( xNew.m_fFade > pxPlace->m_fFade )
        *pxPlace = xNew;
    if ( axBest[1].m_fFade > axBest[0].m_fFade )
        std::swap( axBest[0], axBest[1] );
}

// The global sound is always among them, unless two local ones are heard.
Background_Candidates Background_FindCandidates( const Mireo_Vector_3& xListener )
{
    Background_Candidates axBest;
    // Enters with fade 0, so any local sound that is heard ranks above it.
    if ( !s_xBackground.m_xGlobalFile.empty() )
        axBest[0] = { iGLOBAL_SOUND_INDEX, s_xBackground.m_uGlobalGroup };
    for ( int iSound = 0; iSound < std::ssize( s_xBackground.m_axSounds ); ++iSound )
    {
        const Mireo_StreamingBackgroundSound& xSound = s_xBackground.m_axSounds[iSound];
        if ( const float fFade = xSound.GetBoxFade( xListener ); fFade > 0.0f && !xSound.m_xFile.empty() )
            Background_AddCandidate( axBest, { iSound, Mireo_CalculateHashID( xSound.m_xFile ), fFade } );
    }
    return axBest;
}

void Background_StartOrUpdateSlot( const Background_Candidate& xCandidate )
{
    auto& axSlots = s_xBackground.m_axSlots;
    // A free slot has a group too, namely zero, so a matching group alone does not prove that a
    // stream is there.
    if ( const auto xSame = std::ranges::find( axSlots, xCandidate.m_uGroup, &Background_Candidate::m_uGroup );
         xSame != axSlots.end() && xSame->IsInUse() )
    {
        // The stream goes on and only changes whom it stands for, for instance from the global
        // sound to a local one with the same file. Its volume follows from the new index.
        xSame->m_iIndex = xCandidate.m_iIndex;
    }
    else if ( const auto xFree = std::ranges::find_if_not( axSlots, &Background_Candidate::IsInUse ); xFree != axSlots.end() )
    {
        const std::string xFile = Mireo_PlatformSound::PlatformGetStreamingBackgroundFileName(
            xCandidate.IsLocal() ? s_xBackground.m_axSounds[xCandidate.m_iIndex].m_xFile : s_xBackground.m_xGlobalFile );
        *xFree = { xCandidate, Mireo_Sound_System::CreateStreamingSound( xFile.c_str(), MIREO_SOUND_CATEGORY_MASTER ) };
        Mireo_Sound_System::PlayStreamingSound( xFree->m_iStream, true );
    }
}

void Background_SelectSounds( const Mireo_Vector_3& xListener )
{
    const Background_Candidates axCandidates = Background_FindCandidates( xListener );
    for ( Mireo_StreamingBackgroundSlot& xSlot : s_xBackground.m_axSlots )
    {
        // Slots are cleared before any are filled, or a new candidate might find both taken by
        // sounds that are no longer wanted.
        if ( std::ranges::count( axCandidates, xSlot.m_uGroup, &Background_Candidate::m_uGroup ) == 0 )
            xSlot.Close();
    }
    for ( const Background_Candidate& xCandidate : axCandidates )
    {
        if ( xCandidate.IsInUse() )
            Background_StartOrUpdateSlot( xCandidate );
    }
    s_xBackground.m_fTimeToSelection = BACKGROUND_SELECTION_SECONDS;
}

// The global sound gives way as far as a local one has taken over.
float Background_GetVolume( const Mireo_StreamingBackgroundSlot& xSlot, const Mireo_StreamingBackgroundSlot& xOther )
{
    const float fGlobal = s_fBackgroundVolumeScale * s_xBackground.m_fGlobalVolume;
    // If the other slot holds a local sound with fade 0.25, the global one plays at 0.75 of its
    // volume.
    if ( !xSlot.IsLocal() )
        return ( 1.0f - xOther.m_fFade ) * fGlobal;

    // A local sound with the global file has taken over its stream, and the global sound has no
    // slot of its own. The blend then starts from the global volume: with global 0.8, local 0.4
    // and fade 0.25 the result is 0.7. Starting from zero would make the stream drop out at the
    // edge of the box.
    const bool bStandsForGlobal = xSlot.m_uGroup == s_xBackground.m_uGlobalGroup && !xOther.IsLocal();
    return Mireo_Maths::Lerp( bStandsForGlobal ? fGlobal : 0.0f, s_xBackground.m_axSounds[xSlot.m_iIndex].m_fVolume,
                              xSlot.m_fFade );
}

void Background_UpdateVolume( Mireo_StreamingBackgroundSlot& xSlot, const Mireo_StreamingBackgroundSlot& xOther )
{
    if ( !xSlot.IsInUse() )
        return;
    // Zero in the first update of a stream and 1 after half a second. The time is taken off after
    // the volume is set, so a stream starts from silence.
    const float fFadedIn = 1.0f - xSlot.m_fFadeInLeft / BACKGROUND_FADE_IN_SECONDS;
    Mireo_Sound_System::PlatformSetStreamVolume( xSlot.m_iStream, fFadedIn * Background_GetVolume( xSlot, xOther ) );
    xSlot.m_fFadeInLeft = std::max( xSlot.m_fFadeInLeft - Mireo_Timers::GetFrameTime(), 0.0f );
}
}

float Mireo_StreamingBackgroundSound::GetBoxFade( const Mireo_Vector_3& xPoint ) const
{
    if ( m_xInnerBox.ContainsPoint( xPoint ) )
        return 1.0f;
    if ( !m_xOuterBox.ContainsPoint( xPoint ) )
        return 0.0f;

    // The shares of the axes are multiplied, so the sound is quieter towards a corner: halfway out
    // on both x and z gives 0.25.
    float fFade = 1.0f;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        // Serves both sides, since below the minimum both differences are negative and the signs
        // cancel. With inner -10 and outer -20, a point at -13 gives -7 / -10 = 0.7. It is used
        // only for a point past the inner face yet within the outer box, so the two faces differ
        // and the divisor is not zero.
        const auto fnShare = [&]( const Mireo_Vector_3& xInner, const Mireo_Vector_3& xOuter ) {
            return ( xOuter[iAxis] - xPoint[iAxis] ) / ( xOuter[iAxis] - xInner[iAxis] );
        };
        if ( xPoint[iAxis] > m_xInnerBox.GetMax()[iAxis] )
            fFade *= fnShare( m_xInnerBox.GetMax(), m_xOuterBox.GetMax() );
        else if ( xPoint[iAxis] < m_xInnerBox.GetMin()[iAxis] )
            fFade *= fnShare( m_xInnerBox.GetMin(), m_xOuterBox.GetMin() );
    }
    return fFade;
}

void Mireo_StreamingBackgroundSound_System::Reset()
{
    // An empty set closes the streams and makes HasSounds false, so Update does nothing until new
    // sounds are set.
    SetSounds( {} );
}

void Mireo_StreamingBackgroundSound_System::Update()
{
    if ( !HasSounds() )
        return;
    // Closing is repeated each frame while this lasts, which costs nothing once the slots are
    // empty. Afterwards a selection opens the streams again, with a new fade-in.
    if ( Mireo_Sound_System::s_bAmbientSoundsSuppressed || Mireo_Cutscene_System::IsPlayingSoundTrack() )
        return CloseSlots();

    Mireo_Camera::SetCurrentCamera( 0 );
    const Mireo_Vector_3& xListener = Mireo_Camera::GetCurrentCamera().m_xPosition;
    auto& axSlots = s_xBackground.m_axSlots;
    // Without this a sound could hold its slot for up to a quarter of a second after its box was
    // left, while its fade is already zero.
    const bool bHasLeftOne = std::ranges::any_of( axSlots, [&]( const Mireo_StreamingBackgroundSlot& xSlot ) {
        return xSlot.IsLocal() && !s_xBackground.m_axSounds[xSlot.m_iIndex].m_xOuterBox.ContainsPoint( xListener );
    } );
    if ( bHasLeftOne || ( s_xBackground.m_fTimeToSelection -= Mireo_Timers::GetFrameTime() ) <= 0.0f )
        Background_SelectSounds( xListener );

    // Both fades are brought up to date before either volume is set, because each volume may
    // depend on the fade of the other slot. A free or global slot gets 0.
    for ( Mireo_StreamingBackgroundSlot& xSlot : axSlots )
        xSlot.m_fFade = xSlot.IsLocal() ? s_xBackground.m_axSounds[xSlot.m_iIndex].GetBoxFade( xListener ) : 0.0f;
    Background_UpdateVolume( axSlots[0], axSlots[1] );
    Background_UpdateVolume( axSlots[1], axSlots[0] );
}

void Mireo_StreamingBackgroundSound_System::SetSounds( Mireo_StreamingBackgroundSet xSet )
{
    // Has to come first: the assignment below overwrites the slots, and their stream handles would
    // be lost with the streams still open. The slots also hold indices into the old list of
    // sounds.
    CloseSlots();
    s_xBackground = { std::move( xSet ) };
    // Worked out once here, as both the candidates and the volumes compare against it.
    s_xBackground.m_uGlobalGroup = Mireo_CalculateHashID( s_xBackground.m_xGlobalFile );
}

bool Mireo_StreamingBackgroundSound_System::HasSounds()
{
    return !s_xBackground.m_xGlobalFile.empty() || !s_xBackground.m_axSounds.empty();
}

void Mireo_StreamingBackgroundSound_System::SetVolumeScale( float fScale )
{
    s_fBackgroundVolumeScale = fScale;
}

void Mireo_StreamingBackgroundSound_System::CloseSlots()
{
    std::ranges::for_each( s_xBackground.m_axSlots, &Mireo_StreamingBackgroundSlot::Close );
}
