// Listeners, and how a sound with a place reaches them.

#include "Sound/Mireo_Sound_State.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Mireo_Module_System.h"
#include "Sound/Mireo_ModuleReverb_System.h"

namespace
{
// Sound_GetPan divides by the inner range, so it has to stay above zero. Sound_CheckRanges asserts
// this minimum.
constexpr float SOUND_SMALLEST_INNER_RANGE = 0.5f; // metres
// Closer than this the offset is too short to give a dependable direction for the pan.
constexpr float SOUND_AT_LISTENER_DISTANCE = 0.001f;
constexpr float SOUND_OCCLUDED_FACTOR = 0.2f;
// The way between 1.0 and the occluded 0.2 is 0.8, so a full change takes about 0.27 seconds.
constexpr float SOUND_OCCLUSION_CHANGE_PER_SECOND = 3.0f;
constexpr int SOUND_MOST_SILENT_FRAMES = 10; // then its voice is given back

// UpdateListenersFromCameras stores one listener for each active camera without a bounds check, so
// the listener array has to have room for all the cameras.
static_assert( MIREO_MAX_NO_OF_CAMERAS <= MIREO_SOUND_MAX_SPLIT_SCREENS );

// Full inside the inner range, then linear down to zero at the outer one: with 2 and 10, a
// distance of 4 gives 6 / 8 = 0.75. Equal ranges are allowed and make a hard edge, since the
// division is then never reached.
float Sound_GetRangeAttenuation( float fInner, float fOuter, float fDistance )
{
    if ( fDistance < fInner )
        return 1.0f;
    return fDistance < fOuter ? ( fOuter - fDistance ) / ( fOuter - fInner ) : 0.0f;
}

// Treats each axis as a range of its own and keeps the lowest result, so the quietest axis
// decides. With 1.0 on x, 0.75 on y and 0.5 on z the sound is heard at 0.5.
float Sound_GetBoxAttenuation( const Mireo_ActiveSound& xSound, const Mireo_Vector_3& xWorldOffset )
{
    // The extents lie along the axes of the sound, so the world offset is turned into its frame
    // first. Without an orientation the box is aligned with the world.
    const Mireo_Vector_3 xOffset =
        xSound.m_bUseOrientation ? xSound.m_xInverseOrientation.RotateVector( xWorldOffset ) : xWorldOffset;
    float fAttenuation = 1.0f;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        const float fDistance = std::abs( xOffset[iAxis] ), fOuter = xSound.m_xOuterExtents[iAxis];
        if ( fDistance > fOuter )
            return 0.0f;
        fAttenuation = std::min( fAttenuation, Sound_GetRangeAttenuation( xSound.m_xInnerExtents[iAxis], fOuter, fDistance ) );
    }
    return fAttenuation;
}

bool Sound_IsModuleSeenBy( int iModule, int iListener )
{
    // The mask holds one bit per listener: listener 2 asks with 4.
    return Mireo_Module_System::IsModuleVisible( iModule, static_cast<uint8_t>( 1 << iListener ) );
}

// Of those that hold the point the first that a listener sees, else the first.
int Sound_FindOcclusionModule( const Mireo_Vector_3& xPoint )
{
    // One bit for each current listener: two of them give binary 11.
    const auto ucListeners = static_cast<uint8_t>( ( 1 << g_xSoundState.m_iNumSplitScreens ) - 1 );
    int iFound = MIREO_NO_MODULE;
    Mireo_Module_System::QueryModuleTree( Mireo_AABB::FromMinMax( xPoint, xPoint ), [&]( uint16_t usModule ) {
        const bool bSeen = Mireo_Module_System::IsModuleVisible( usModule, ucListeners );
        if ( bSeen || iFound == MIREO_NO_MODULE )
            iFound = usModule;
        // A seen module ends the search, so a later one cannot replace it.
        return !bSeen;
    } );
    return iFound;
}

// Returns this listener's factor after moving it towards the goal by at most one frame's step.
// Each listener has its own factor, since one may see the module while another does not.
float Sound_UpdateOcclusion( Mireo_ActiveSound& xSound, int iListener )
{
    const float fGoal = Sound_IsModuleSeenBy( xSound.m_iOcclusionModule, iListener ) ? 1.0f : SOUND_OCCLUDED_FACTOR;
    const float fStep = SOUND_OCCLUSION_CHANGE_PER_SECOND * Mireo_Timers::GetFrameTime();
    float& fFactor = xSound.m_afOcclusionFactor[iListener];
    // A factor that is not set up takes the goal at once, so a new sound does not begin with an
    // audible ramp. Otherwise the clamp limits the change: at 0.05 seconds a frame, a factor of
    // 1.0 with goal 0.2 goes to 0.85.
    fFactor = fFactor == Mireo_ActiveSound::OCCLUSION_NOT_SET_UP ? fGoal : std::clamp( fGoal, fFactor - fStep, fFactor + fStep );
    return fFactor;
}

// What is behind is heard as its mirror image in front. Within the inner range it moves towards the centre.
float Sound_GetPan( const Mireo_ActiveSound& xSound, const Mireo_Vector_3& xOffset, float fDistance, float fYaw )
{
    // The remainder brings the difference into half a turn either way, so that crossing the seam
    // of the yaw does not throw the sound to the other side.
    float fAngle = std::remainder( std::atan2( xOffset.x, xOffset.z ) - fYaw, Mireo_Maths::Deg360 );
    // A source at 120 degrees is heard at 60, one at -120 at -60. The side is kept and the result
    // stays within 90 degrees.
    if ( std::abs( fAngle ) > Mireo_Maths::Deg90 )
        fAngle = std::copysign( Mireo_Maths::Deg180, fAngle ) - fAngle;
    // Scaling by the distance avoids a jump from one side to the other when a listener walks
    // through the source. At the edge of the inner range the factor is 1, so the pan is continuous
    // there.
    if ( fDistance <= xSound.m_fInnerRange )
        fAngle *= fDistance / xSound.m_fInnerRange;
    // 90 degrees to the side moves the pan by 0.5 from the centre.
    return Mireo_SoundMix::CENTRE + fAngle / Mireo_Maths::Deg180;
}

// Gives the volume and pan for one listener, before the sound's own volume, which CalculateMix
// applies. It also advances the occlusion factor, so it should run once per listener and frame.
Mireo_SoundMix Sound_HearBy( Mireo_ActiveSound& xSound, int iListener )
{
    const Mireo_SoundListener& xListener = g_xSoundState.m_axListeners[iListener];
    const Mireo_Vector_3 xOffset = xSound.m_xPosition - xListener.m_xPosition;
    const float fDistance = xOffset.Magnitude();
    // Comes before all other tests: at this distance range, listener box and occlusion are not
    // looked at.
    if ( fDistance < SOUND_AT_LISTENER_DISTANCE )
        return { 1.0f };
    if ( xSound.m_bUseListenerBox && !xSound.m_xListenerBox.ContainsPoint( xListener.m_xPosition ) )
        return {};

    Mireo_SoundMix xMix = { xSound.m_bUseBoxRanges
                                ? Sound_GetBoxAttenuation( xSound, xOffset )
                                : Sound_GetRangeAttenuation( xSound.m_fInnerRange, xSound.m_fOuterRange, fDistance ) };
    // Done even when the range has already made the volume zero, so the factor is up to date when
    // the listener comes within range.
    if ( xSound.m_bOcclusion )
        xMix.m_fVolume *= Sound_UpdateOcclusion( xSound, iListener );
    // A silent mix has no weight in the pan that CalculateMix forms, so working out its direction
    // would be wasted.
    if ( xMix.m_fVolume > 0.0f && xSound.m_bPanning && g_xSoundState.m_eSoundOutputType != SoundOutputMono )
        xMix.m_fPan = Sound_GetPan( xSound, xOffset, fDistance, xListener.m_fYaw );
    return xMix;
}

// To the side of the screen on which that camera's picture is.
float Sound_GetHardPan( int iCamera )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCamera( iCamera );
    MIREO_ASSERT( xCamera.m_bActive, "camera not active" );
    // The room the viewport has to move across the screen. At width 0.5, a picture at x 0 gives
    // pan 0 and one at x 0.5 gives pan 1. A picture of full width leaves no room to divide by and
    // is heard in the centre.
    const float fRoom = 1.0f - xCamera.m_xViewport.m_fWidth;
    return fRoom == 0.0f || g_xSoundState.m_eSoundOutputType == SoundOutputMono ? Mireo_SoundMix::CENTRE
                                                                                : xCamera.m_xViewport.m_fX / fRoom;
}

void Sound_CheckPlaced( const Mireo_ActiveSound& xSound )
{
    // CalculateMix looks at the hard pan only for sounds without a place, so on a placed one it
    // would have no effect.
    MIREO_ASSERT( !xSound.m_bUseHardPan, "can't mix hard pan and 3d volume" );
    MIREO_ASSERT( xSound.m_bUse3dVol, "need to set sound position first" );
}

void Sound_CheckRanges( float fInner, float fOuter )
{
    MIREO_ASSERT( fInner <= fOuter, "invalid parameters" );
    MIREO_ASSERT( fInner >= SOUND_SMALLEST_INNER_RANGE, "inner radius too small" );
}

// Writes one field of the sound through a member pointer. A handle that finds no sound is passed
// over silently, and the setters built on this inherit that.
template <class T> void Sound_Set( int iHandle, T Mireo_ActiveSound::*pxField, const T& xValue )
{
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
        pxSound->*pxField = xValue;
}

// Without a position the sound is a plain one, which CalculateMix plays at its own volume with no
// range or occlusion. With one, occlusion is asked for as well.
int Sound_CreateAt( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange )
{
    return pxPosition ? Mireo_Sound_System::Create3DSound( iSoundID, *pxPosition, fOuterRange, fInnerRange, true )
                      : Mireo_Sound_System::CreateSound( iSoundID );
}
}

// ---- Frame ----

void Mireo_Sound_State::UpdateListenersFromCameras()
{
    // Counted anew each time, and used as the write index. Inactive cameras leave no gap: if only
    // cameras 0 and 2 are active, camera 2 becomes listener 1.
    m_iNumSplitScreens = 0;
    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        // Only the yaw is kept of the orientation, as Sound_GetPan works in the horizontal plane.
        if ( const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera(); xCamera.m_bActive )
            m_axListeners[m_iNumSplitScreens++] = { xCamera.m_xPosition, Mireo_Euler_3::FromMatrix( xCamera.m_xOrientation ).y };
    }
}

void Mireo_Sound_State::UpdateReverbFromModules() const
{
    int iType = 0;
    for ( const Mireo_SoundListener& xListener : GetListeners() )
    {
        // There is one reverb type for all listeners. Zero counts as none here, so a listener
        // without reverb does not cancel another's; if several have one, the last wins.
        if ( const int iHere = Mireo_ModuleReverb_System::GetReverbAtPosition( xListener.m_xPosition ) )
            iType = iHere;
    }
    Mireo_Sound_System::SetReverbType( iType );
}

void Mireo_Sound_State::Update3DSound( Mireo_ActiveSound& xSound )
{
    // Without a voice only a looping sound that is not paused can become audible again. A sound
    // that plays once is not restarted in the middle.
    if ( !xSound.HasVoice() && ( !xSound.m_bLooping || xSound.m_bPaused ) )
        return;

    const Mireo_SoundMix xMix = CalculateMix( xSound );
    if ( !xSound.HasVoice() )
    {
        // A loop gets its voice back as soon as it can be heard. StartVoice is given the mix, so
        // nothing is left to apply this frame.
        if ( xMix.m_fVolume != 0.0f )
            StartVoice( xSound, xMix );
        return;
    }

    // A loop is idle when nobody hears it, a single sound when it has stopped playing. A loop with
    // a minimum volume above zero is therefore never idle and keeps its voice.
    const bool bSilent = xSound.m_bLooping ? xMix.m_fVolume == 0.0f : !xSound.IsPlaying();
    // Any frame that is not idle starts the count again, so a listener moving along the edge of
    // the range does not make the voice come and go. It is released on the eleventh idle frame in
    // a row.
    xSound.m_iSilentFrames = bSilent ? xSound.m_iSilentFrames + 1 : 0;
    if ( xSound.m_iSilentFrames > SOUND_MOST_SILENT_FRAMES )
        ReleaseVoice( xSound );
    else
        ApplyMix( xSound, xMix );
}

// As loud as for the listener who hears it best; each has a say in the pan by how well he does.
Mireo_SoundMix Mireo_Sound_State::CalculateMix( Mireo_ActiveSound& xSound ) const
{
    // A sound without a place has no listeners to weigh. Only here does the hard pan count.
    if ( !xSound.m_bUse3dVol )
        return { xSound.m_fVolume, xSound.m_bUseHardPan ? Sound_GetHardPan( xSound.m_iHardPanCamera ) : Mireo_SoundMix::CENTRE };

    // If one listener hears it at 1.0 with pan 0 and another at 0.5 with pan 1, the volume is 1.0,
    // not 1.5, and the pan 0.5 / 1.5 = 0.33.
    float fLoudest = 0.0f, fSum = 0.0f, fPanSum = 0.0f;
    for ( int iListener = 0; iListener < m_iNumSplitScreens; ++iListener )
    {
        const Mireo_SoundMix xHeard = Sound_HearBy( xSound, iListener );
        fLoudest = std::max( fLoudest, xHeard.m_fVolume );
        fSum += xHeard.m_fVolume;
        fPanSum += xHeard.m_fVolume * xHeard.m_fPan;
    }
    // The minimum is applied after the sound's own volume, so it holds even when no listener is in
    // range. In that case the sum is zero and the pan falls back to the centre instead of dividing
    // by it.
    return { std::max( fLoudest * xSound.m_fVolume, xSound.m_fMinimumVolume ),
             fSum > 0.0f ? std::clamp( fPanSum / fSum, 0.0f, 1.0f ) : Mireo_SoundMix::CENTRE };
}

// ---- Sounds with a place ----

int Mireo_Sound_System::Create3DSound( int iSoundID, const Mireo_Vector_3& xPosition, float fOuterRange, float fInnerRange,
                                       bool bOccluded )
{
    const int iHandle = CreateSound( iSoundID );
    if ( iHandle == MIREO_INVALID_HANDLE )
        return iHandle;

    // The position has to come first: SetSoundRanges and SetSoundOcclusion both assert that the
    // sound has a place. Note that the ranges change their order between the two signatures.
    SetSoundPosition( iHandle, xPosition );
    SetSoundRanges( iHandle, fInnerRange, fOuterRange );
    if ( bOccluded )
        SetSoundOcclusion( iHandle, true );
    return iHandle;
}

bool Mireo_Sound_System::PlayOneShot3DSound( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange,
                                             float fVolume, float fPitch )
{
    int iHandle = Sound_CreateAt( iSoundID, pxPosition, fOuterRange, fInnerRange );
    if ( iHandle == MIREO_INVALID_HANDLE )
        return false;

    SetSoundVolume( iHandle, fVolume );
    SetSoundPitch( iHandle, fPitch );
    // The result is kept because the handle is given up next, whether or not playing succeeded.
    // The caller has nothing to destroy.
    const bool bPlaying = PlaySound( iHandle, false );
    FinishedWithSound( iHandle );
    return bPlaying;
}

int Mireo_Sound_System::PlayLooping3DSound( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange )
{
    int iHandle = Sound_CreateAt( iSoundID, pxPosition, fOuterRange, fInnerRange );
    // A loop that does not start is destroyed here, so that it does not go on holding its handle.
    if ( iHandle != MIREO_INVALID_HANDLE && !PlaySound( iHandle, true ) )
        DestroySound( iHandle );
    return iHandle;
}

void Mireo_Sound_System::SetSoundPosition( int iHandle, const Mireo_Vector_3& xPosition )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    if ( !pxSound )
        return;

    // Set before the check, which therefore can only fail here because of a hard pan.
    pxSound->m_bUse3dVol = true;
    pxSound->m_xPosition = xPosition;
    Sound_CheckPlaced( *pxSound );
    // The occlusion module belongs to the old position, so it is looked up again. The factors are
    // reset too and take their new goal at once.
    if ( pxSound->m_bOcclusion )
        SetSoundOcclusion( iHandle, true );
}

void Mireo_Sound_System::SetSoundRanges( int iHandle, float fInnerRange, float fOuterRange )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    if ( !pxSound )
        return;

    const Mireo_LoadedSoundInfo& xInfo = g_xSoundState.GetInfo( *pxSound );
    // Either range may be replaced by the loaded sound's default on its own. The check comes
    // afterwards, so that a given range is compared with the default it is paired with.
    pxSound->m_fInnerRange = fInnerRange == MIREO_SOUND_OWN_RANGE ? xInfo.m_fDefaultInnerRange : fInnerRange;
    pxSound->m_fOuterRange = fOuterRange == MIREO_SOUND_OWN_RANGE ? xInfo.m_fDefaultOuterRange : fOuterRange;
    Sound_CheckRanges( pxSound->m_fInnerRange, pxSound->m_fOuterRange );
    Sound_CheckPlaced( *pxSound );
}

bool Mireo_Sound_System::SetSoundOcclusion( int iHandle, bool bOn )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    if ( !pxSound )
        return false;

    if ( bOn )
    {
        MIREO_ASSERT( pxSound->m_bUse3dVol, "set sound position before occlusion" );
        // Looked up once and kept, so each frame only has to ask for the visibility of one module.
        pxSound->m_iOcclusionModule = Sound_FindOcclusionModule( pxSound->m_xPosition );
        // Marks the factor of every listener as unset, so that Sound_UpdateOcclusion starts from
        // the goal and not from an old value.
        pxSound->m_afOcclusionFactor.fill( Mireo_ActiveSound::OCCLUSION_NOT_SET_UP );
    }
    // With no module around the position there is nothing to test, so occlusion stays off and the
    // caller gets false. Switching it off succeeds for any sound that is found.
    pxSound->m_bOcclusion = bOn && pxSound->m_iOcclusionModule != MIREO_NO_MODULE;
    return pxSound->m_bOcclusion == bOn;
}

void Mireo_Sound_System::SetSoundBoxRanges( int iHandle, const Mireo_Vector_3& xInnerExtents,
                                            const Mireo_Vector_3& xOuterExtents )
{
    // Each axis has to satisfy the same limits as a spherical range, since Sound_GetBoxAttenuation
    // uses the same falloff. Setting the extents does not switch the box on; SetSoundUseBoxRanges
    // does.
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        Sound_CheckRanges( xInnerExtents[iAxis], xOuterExtents[iAxis] );
    Sound_Set( iHandle, &Mireo_ActiveSound::m_xInnerExtents, xInnerExtents );
    Sound_Set( iHandle, &Mireo_ActiveSound::m_xOuterExtents, xOuterExtents );
}

void Mireo_Sound_System::SetSoundUseBoxRanges( int iHandle, bool bOn )
{
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
    {
        Sound_CheckPlaced( *pxSound );
        pxSound->m_bUseBoxRanges = bOn;
    }
}

void Mireo_Sound_System::SetSoundPanning( int iHandle, bool bOn )
{
    Sound_Set( iHandle, &Mireo_ActiveSound::m_bPanning, bOn );
}

void Mireo_Sound_System::SetSoundHardPan( int iHandle, int iCamera )
{
    MIREO_ASSERT( iCamera < MIREO_SOUND_MAX_SPLIT_SCREENS, "sound system can't handle more than 4 split screens" );
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
    {
        MIREO_ASSERT( !pxSound->m_bUse3dVol, "can't mix hard pan and 3d volume" );
        pxSound->m_bUseHardPan = true;
        // The mask keeps the stored index within the limit even where the assertion is not active,
        // provided that limit is a power of two. With four screens, 5 would become 1.
        pxSound->m_iHardPanCamera = iCamera & ( MIREO_SOUND_MAX_SPLIT_SCREENS - 1 );
    }
}

void Mireo_Sound_System::SetSoundListenerBox( int iHandle, const Mireo_AABB& xBox )
{
    Sound_Set( iHandle, &Mireo_ActiveSound::m_xListenerBox, xBox );
}

void Mireo_Sound_System::SetSoundUseListenerBox( int iHandle, bool bOn )
{
    Sound_Set( iHandle, &Mireo_ActiveSound::m_bUseListenerBox, bOn );
}

void Mireo_Sound_System::SetSoundOrientation( int iHandle, const Mireo_Quat& xOrientation )
{
    // For a unit quaternion the conjugate is the inverse. Storing it spares
    // Sound_GetBoxAttenuation an inversion for each listener and frame.
    Sound_Set( iHandle, &Mireo_ActiveSound::m_xInverseOrientation, xOrientation.Conjugate() );
}

void Mireo_Sound_System::SetSoundUseOrientation( int iHandle, bool bOn )
{
    Sound_Set( iHandle, &Mireo_ActiveSound::m_bUseOrientation, bOn );
}

void Mireo_Sound_System::SetSoundMinimumVolume( int iHandle, float fVolume )
{
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
    {
        // CalculateMix applies the minimum only to placed sounds.
        MIREO_ASSERT( pxSound->m_bUse3dVol, "not a 3d sound" );
        pxSound->m_fMinimumVolume = fVolume;
    }
}

// ---- Listeners ----

static void Sound_CheckListenersAreManual()
{
    // The manual setters write the same listeners and count that UpdateListenersFromCameras fills.
    MIREO_ASSERT( !g_xSoundState.m_bUseAutomaticSoundCentre, "need to call s_bUseAutomaticSoundCentre(false) first" );
}

void Mireo_Sound_System::SetUseAutomaticSoundCentre( bool bOn )
{
    g_xSoundState.m_bUseAutomaticSoundCentre = bOn;
}

void Mireo_Sound_System::SetNumberOfListeners( int iCount )
{
    Sound_CheckListenersAreManual();
    // A count out of range leaves the old one in place. The count has to be set before the
    // listeners, because SetListener asserts its index against it.
    if ( MIREO_VERIFY( iCount >= 0 && iCount <= MIREO_SOUND_MAX_SPLIT_SCREENS, "too many cameras" ) )
        g_xSoundState.m_iNumSplitScreens = iCount;
}

void Mireo_Sound_System::SetListener( int iIndex, const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    Sound_CheckListenersAreManual();
    MIREO_ASSERT( iIndex >= 0 && iIndex < g_xSoundState.m_iNumSplitScreens, "too many cameras" );
    // Tested against the size of the array, not the current count, so the write stays within
    // bounds even if the assertion above does not stop it.
    if ( iIndex >= 0 && iIndex < MIREO_SOUND_MAX_SPLIT_SCREENS )
        g_xSoundState.m_axListeners[iIndex] = { xPosition, Mireo_Euler_3::FromMatrix( xOrientation ).y };
}

float Mireo_Sound_System::GetNearestListenerFactor( const Mireo_Vector_3& xPosition, float fRange )
{
    // With no listeners this stays the nearest distance, so any ordinary range gives 0.
    float fNearest = Mireo_Maths::LargeFloat;
    for ( const Mireo_SoundListener& xListener : g_xSoundState.GetListeners() )
        fNearest = std::min( fNearest, ( xListener.m_xPosition - xPosition ).Magnitude() );
    // Falls from 1 at the listener to 0 at the range: 3 metres away with a range of 12 gives 0.75.
    // A range of zero fails the comparison and never reaches the division.
    return fNearest < fRange ? 1.0f - fNearest / fRange : 0.0f;
}
