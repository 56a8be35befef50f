#include "Animation/Tovak_Animation_Blended.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_LayerStack.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"

#include <algorithm>

namespace
{
constexpr float FADE_RATE = 5.0f; // weight a second

// As long as a fade, so that the arms never drop to the primary animation between two ways of carrying a weapon.
constexpr float CARRY_FADE_DELAY = 1.0f / FADE_RATE;

constexpr float NEARLY_FULL_WEIGHT = 0.96f;

float Blended_GetFadeStep()
{
    return FADE_RATE * Mireo_Timers::GetGameFrameTime();
}

bool Blended_IsCarrying( int iState )
{
    return Tovak_Animation_Table::IsMoveWeaponAnim( iState ) || Tovak_Animation_Table::IsSecondaryRestAnim( iState );
}
}

void Tovak_Animation_Blended::Play( Mireo_Animation* pxAnimation, int eState, uint32_t uPlayFlags )
{
    if ( !pxAnimation || eState == TOVAK_ANIM_NULL ||
         !MIREO_VERIFY( eState > TOVAK_ANIM_NULL && eState < TOVAK_NUM_ANIMS, "Invalid anim index" ) )
        return;
    if ( IsPlaying() )
    {
        m_bFadingOut = eState != m_iState;
        return;
    }
    if ( !MIREO_VERIFY( Tovak_Animation_Table::IsSecondaryAnim( eState ), "Blended animation: must be a *secondary* anim" ) )
        return;

    if ( Tovak_Animation_Table::IsAnimLooped( eState ) )
        uPlayFlags |= MireoAnimationFlag_Loop;
    TakeSlot( pxAnimation->AddAnimationWithWeight( Tovak_Animation_Table::GetAnimHash( eState ), 0, uPlayFlags ), eState, 0 );
    if ( !MIREO_VERIFY( IsPlaying(), "Failed to play secondary anim" ) )
        Reset();
}

void Tovak_Animation_Blended::TakeSlot( int iHandle, int iState, float fWeight )
{
    m_iHandle = iHandle;
    m_iState = iState;
    m_fWeight = fWeight;
    m_bLooped = Tovak_Animation_Table::IsAnimLooped( iState );
    m_bHeldAtEnd = Tovak_Animation_Table::IsAnimToPlayHeldAtEnd( iState );
    m_bFadingOut = m_bFinished = false;
}

void Tovak_Animation_Blended::Update( Mireo_Animation* pxAnimation, int iRequestedState )
{
    if ( !pxAnimation || !IsPlaying() )
        return;
    FollowRequest( *pxAnimation, iRequestedState );

    if ( m_bFadingOut )
    {
        m_fWeight -= Blended_GetFadeStep();
        if ( m_fWeight < 0 )
            return Stop( pxAnimation );
    }
    else if ( m_fWeight < 1 )
    {
        m_fWeight = std::min( m_fWeight + Blended_GetFadeStep(), 1.0f );
        if ( m_bHoldStartWhileFadingIn )
            pxAnimation->SetAnimationTime( 0, m_iHandle );
    }
    else
    {
        return;
    }
    pxAnimation->SetWeight( m_iHandle, m_fWeight );
}

void Tovak_Animation_Blended::FollowRequest( Mireo_Animation& xAnimation, int iRequestedState )
{
    m_bFinished = xAnimation.GetStatus( m_iHandle )->m_uFinished;
    const bool bWanted = iRequestedState == m_iState;

    // A held loop runs for as long as it is wanted, and then to its end.
    if ( m_bLooped && m_bHeldAtEnd && ( bWanted || !m_bFinished ) )
        xAnimation.SetLooped( bWanted, m_iHandle );

    const bool bOver = bWanted ? m_bFinished && !m_bLooped && !m_bHeldAtEnd : m_bFinished || !m_bHeldAtEnd;
    if ( bOver )
        FadeOut();
}

void Tovak_Animation_Blended::Stop( Mireo_Animation* pxAnimation )
{
    if ( !pxAnimation )
        return;
    if ( IsPlaying() )
        pxAnimation->RemoveAnimation( m_iHandle );
    Reset();
}

bool Tovak_Animation_Blended::CrossToState( Mireo_Animation* pxAnimation, int iState )
{
    if ( !pxAnimation || iState == TOVAK_ANIM_NULL || !m_bFadingOut || m_fWeight <= NEARLY_FULL_WEIGHT || !IsBlending() )
        return false;
    Restart( pxAnimation, iState );
    return true;
}

void Tovak_Animation_Blended::ReplayHeld( Mireo_Animation* pxAnimation, int iState )
{
    if ( pxAnimation && iState == m_iState && IsHeldAnimFinished() )
        Restart( pxAnimation, iState );
}

void Tovak_Animation_Blended::Restart( Mireo_Animation* pxAnimation, int iState )
{
    Stop( pxAnimation );
    Play( pxAnimation, iState, 0 );
    if ( !IsPlaying() )
        return;
    m_fWeight = 1;
    pxAnimation->SetWeight( m_iHandle, m_fWeight );
}

bool Tovak_Animation_Blended::IsBlending() const
{
    return IsPlaying() && ( m_bFadingOut ? m_bFadeOutIsBlending : m_bHoldStartWhileFadingIn && m_fWeight < 1 );
}

bool Tovak_Animation_Blended::IsHeldAnimFinished() const
{
    return IsPlaying() && !m_bLooped && m_bHeldAtEnd && !m_bFadingOut && m_bFinished;
}

float Tovak_Animation_Blended::GetTime( const Mireo_Animation* pxAnimation ) const
{
    return pxAnimation && IsPlaying() ? pxAnimation->GetAnimationTime( m_iHandle ) : 0;
}

uint32_t Tovak_Animation_Blended::GetMarkerFlags( const Mireo_Animation* pxAnimation ) const
{
    return pxAnimation && IsPlaying() ? pxAnimation->GetMarkerFlags( m_iHandle ) : 0;
}

void Tovak_Animation_BlendedPair::Request( Mireo_Animation* pxAnimation, int eRequestedState, uint32_t uPlayFlags )
{
    if ( !pxAnimation ||
         !MIREO_VERIFY( eRequestedState >= TOVAK_ANIM_NULL && eRequestedState < TOVAK_NUM_ANIMS, "Invalid anim index" ) )
        return;

    const bool bChange = eRequestedState != TOVAK_ANIM_NULL && eRequestedState != m_xActive.m_iState;
    const Old xFormerOld = m_xOld;
    const bool bOldReturns = eRequestedState == xFormerOld.m_iState;
    if ( bChange && ( bOldReturns || xFormerOld.m_iState == TOVAK_ANIM_NULL ) )
    {
        m_xOld = {};
        m_bOldCameLater = bOldReturns && !m_bOldCameLater;
        if ( m_xActive.IsPlaying() )
            m_xOld = { m_xActive.m_iHandle, m_xActive.m_fWeight, m_xActive.m_iState,
                       GetFadeDelay( m_xActive.m_iState, eRequestedState ), IsCutFade( m_xActive.m_iState, eRequestedState ) };
        if ( bOldReturns )
            m_xActive.TakeSlot( xFormerOld.m_iHandle, xFormerOld.m_iState, xFormerOld.m_fWeight );
        else if ( m_xActive.IsPlaying() )
            m_xActive.Reset();
    }
    m_xActive.Play( pxAnimation, eRequestedState, uPlayFlags );
}

void Tovak_Animation_BlendedPair::Update( Mireo_Animation* pxAnimation, int iRequestedState )
{
    m_xActive.Update( pxAnimation, iRequestedState );
    if ( !pxAnimation || m_xOld.m_iHandle == MIREO_INVALID_HANDLE )
        return;

    if ( m_xOld.m_fDelay > 0 )
    {
        m_xOld.m_fDelay = std::max( m_xOld.m_fDelay - Mireo_Timers::GetGameFrameTime(), 0.0f );
        return;
    }
    m_xOld.m_fWeight -= Blended_GetFadeStep();
    if ( m_xOld.m_fWeight < 0 || m_xOld.m_bCut )
        StopOld( pxAnimation );
    else
        pxAnimation->SetWeight( m_xOld.m_iHandle, m_xOld.m_fWeight );
}

void Tovak_Animation_BlendedPair::StopOld( Mireo_Animation* pxAnimation )
{
    if ( !pxAnimation )
        return;
    if ( m_xOld.m_iHandle != MIREO_INVALID_HANDLE )
        pxAnimation->RemoveAnimation( m_xOld.m_iHandle );
    m_xOld = {};
}

void Tovak_Animation_BlendedPair::FallOutOfStep( Mireo_Animation& xAnimation ) const
{
    for ( const int iHandle : { m_xActive.m_iHandle, m_xOld.m_iHandle } )
    {
        if ( iHandle != MIREO_INVALID_HANDLE )
            xAnimation.m_pxSecondary[iHandle].m_uSyncWithPrimary = 0;
    }
}

void Tovak_Animation_BlendedPair::AddTo( Tovak_Animation_LayerStack& xStack ) const
{
    if ( m_bOldCameLater )
        xStack.AddBelow( m_xOld.m_iHandle, m_xOld.m_fWeight );
    xStack.AddBelow( m_xActive.m_iHandle, m_xActive.m_fWeight );
    if ( !m_bOldCameLater )
        xStack.AddBelow( m_xOld.m_iHandle, m_xOld.m_fWeight );
}

float Tovak_Animation_BlendedPair::GetFadeDelay( int iOldState, int iNewState )
{
    const auto fnRaisesGrenade = []( int iFrom, int iTo ) {
        return iFrom == TOVAK_ANIM_2ND_STAND_GRENADE_REST && iTo == TOVAK_ANIM_2ND_STAND_GRENADE_AIM;
    };
    const bool bWaits = ( Blended_IsCarrying( iOldState ) && Blended_IsCarrying( iNewState ) ) ||
                        fnRaisesGrenade( iOldState, iNewState ) || fnRaisesGrenade( iNewState, iOldState );
    return bWaits ? CARRY_FADE_DELAY : 0;
}

bool Tovak_Animation_BlendedPair::IsCutFade( int iOldState, int iNewState )
{
    const bool bBinoculars = iOldState == TOVAK_ANIM_2ND_STAND_BINOC_AIM || iOldState == TOVAK_ANIM_2ND_CROUCH_BINOC_AIM ||
                             iOldState == TOVAK_ANIM_2ND_PRONE_BINOC_AIM;
    return bBinoculars && Tovak_Animation_Table::IsSecondaryRestAnim( iNewState );
}
