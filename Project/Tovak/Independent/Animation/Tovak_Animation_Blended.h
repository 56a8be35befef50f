#pragma once

// Layers over a human's primary animation: aiming, firing, reloading, faces. A layer plays one secondary state in a slot of its
// own and fades it in and out within a fifth of a second; a pair of them cross-fades. Each frame the owner says which state he
// wants, to Play or Request and then to Update. The object must be the same throughout; null does nothing.

#include "Animation/Tovak_AnimStates.h"
#include "Core/Mireo_Types.h"

#include <cstdint>

class Mireo_Animation;
class Tovak_Animation_LayerStack;

class Tovak_Animation_Blended
{
public:
    void Reset() { *this = {}; } // forgets its slot

    // While it holds another state that one fades out, and this one must be asked for again.
    void Play( Mireo_Animation* pxAnimation, int eState, uint32_t uPlayFlags );

    // When another state is wanted it fades out; but one that is held at its end is first played to there.
    void Update( Mireo_Animation* pxAnimation, int iRequestedState );

    void FadeOut() { m_bFadingOut = true; }
    void Stop( Mireo_Animation* pxAnimation );
    bool CrossToState( Mireo_Animation* pxAnimation, int iState ); // at once, if its own state has only just begun to fade
    void ReplayHeld( Mireo_Animation* pxAnimation, int iState );   // from the start, if it is that state and has finished

    bool IsPlaying() const { return m_iHandle != MIREO_INVALID_HANDLE; }
    bool IsBlending() const;
    bool IsHeldAnimFinished() const;
    float GetTime( const Mireo_Animation* pxAnimation ) const;
    uint32_t GetMarkerFlags( const Mireo_Animation* pxAnimation ) const;

    int m_iHandle = MIREO_INVALID_HANDLE;
    float m_fWeight = 0;
    int m_iState = TOVAK_ANIM_NULL;
    bool m_bFadingOut = false;
    bool m_bLooped = false;
    bool m_bHeldAtEnd = false;
    bool m_bFinished = false; // as of the last Update

    // The owner sets these after Play: they go with the state.
    bool m_bHoldStartWhileFadingIn = false;
    bool m_bFadeOutIsBlending = false;

private:
    friend class Tovak_Animation_BlendedPair;

    void TakeSlot( int iHandle, int iState, float fWeight );
    void FollowRequest( Mireo_Animation& xAnimation, int iRequestedState );
    void Restart( Mireo_Animation* pxAnimation, int iState );
};

class Tovak_Animation_BlendedPair
{
public:
    void Reset() { *this = {}; }

    // The active state becomes the old one and fades while the new one comes in. A third has to wait for one of them to end.
    void Request( Mireo_Animation* pxAnimation, int eRequestedState, uint32_t uPlayFlags );
    void Update( Mireo_Animation* pxAnimation, int iRequestedState );
    void StopOld( Mireo_Animation* pxAnimation );

    // The gait that it followed has ended: it goes on at its own pace.
    void FallOutOfStep( Mireo_Animation& xAnimation ) const;

    void AddTo( Tovak_Animation_LayerStack& xStack ) const; // the one that came first below

    static float GetFadeDelay( int iOldState, int iNewState ); // seconds
    static bool IsCutFade( int iOldState, int iNewState );

    struct Old
    {
        int m_iHandle = MIREO_INVALID_HANDLE;
        float m_fWeight = 0;
        int m_iState = TOVAK_ANIM_NULL;
        float m_fDelay = 0;  // seconds until it starts to fade
        bool m_bCut = false; // it goes at once
    };

    Tovak_Animation_Blended m_xActive;
    Old m_xOld;
    bool m_bOldCameLater = false; // the active state is a former old one that was wanted again
};
