/*
 * Pushes a human's ragdoll about, fades its body and copies its nodes back onto the skeleton.
 * Create builds the nodes from the body's pose and hands the same Tovak_Ragdoll on to the entity,
 * so that the pose it took there is at hand for PoseSkeleton. Process steps and applies the
 * pending pushes, then pulls towards a place if LeadTo has named one, and then runs the base
 * class. The live pushes fill the first m_iNumForces slots of the array without gaps. The fade
 * happens in Render.
 */
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Ragdoll.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Ragdoll.h"
#include "Sound/Tovak_Sound.h"

namespace
{
constexpr float RAGDOLL_ALPHA_RATE = 2.0f; // of what is left, in a second
// A step takes a share of what is left, so without this the alpha would come ever nearer to its
// target and not arrive.
constexpr float RAGDOLL_ALPHA_SNAP = 0.01f;
constexpr int RAGDOLL_FIRST_LANDING_SOUND = 4424;
constexpr int RAGDOLL_LAST_LANDING_SOUND = 4426;

bool Ragdoll_IsUpward( const Tovak_RagdollForce& xForce )
{
    // Up is negative y. A push with y at -0.005 counts as level, one at -0.5 as upward.
    constexpr float SMALLEST_LIFT = 0.01f;
    return xForce.m_xForce.y < -SMALLEST_LIFT;
}
}

bool Tovak_RagdollForce::Step( float fSeconds )
{
    if ( m_fDuration <= 0.0f )
    {
        // The whole push in the first call, nothing in the second, which reports it as spent.
        m_xCurrent = m_iFrames == 0 ? m_xForce : Mireo_Vector_3{};
        return m_iFrames++ == 0;
    }

    const float fLater = m_fElapsed + fSeconds;
    // By time t the push has given t² / duration² of itself, and a step gets the difference
    // between two such shares. With a duration of 1 and steps of 0.25 these are 1/16, 3/16, 5/16,
    // so it starts gently.
    m_xCurrent = m_xForce * ( ( fLater * fLater - m_fElapsed * m_fElapsed ) / ( m_fDuration * m_fDuration ) );
    m_fElapsed = std::min( fLater, m_fDuration );
    return m_fElapsed < m_fDuration;
}

Tovak_ClientEntity_Ragdoll* Tovak_ClientEntity_Ragdoll::Create( const Mireo_Vector_3& xPosition,
                                                                const Mireo_Matrix_3x3& xOrientation,
                                                                const Mireo_Vector_3& xVelocity, int iHitBone,
                                                                const Mireo_Animation& xBody, uint32_t uOwner )
{
    Tovak_Ragdoll xSkeleton;
    std::unique_ptr<Mireo_Ragdoll> pxRagdoll = xSkeleton.Create( xPosition, xOrientation, xVelocity, iHitBone, xBody );
    return pxRagdoll ? new Tovak_ClientEntity_Ragdoll( xSkeleton, std::move( pxRagdoll ), xBody, uOwner ) : nullptr;
}

Tovak_ClientEntity_Ragdoll::Tovak_ClientEntity_Ragdoll( const Tovak_Ragdoll& xSkeleton, std::unique_ptr<Mireo_Ragdoll> pxRagdoll,
                                                        const Mireo_Animation& xBody, uint32_t uOwner )
    : Mireo_ClientEntity_Ragdoll( std::move( pxRagdoll ), std::make_unique<Mireo_Animation>( xBody ), uOwner ),
      m_xSkeleton( xSkeleton )
{
}

// The game makes no other kind.
Tovak_ClientEntity_Ragdoll* Tovak_ClientEntity_Ragdoll::FindByKey( int iKey )
{
    return static_cast<Tovak_ClientEntity_Ragdoll*>( Mireo_ClientEntity_Ragdoll::FindByKey( iKey ) );
}

float Tovak_ClientEntity_Ragdoll::EaseAlpha( float fAlpha, float fTarget )
{
    if ( std::abs( fAlpha - fTarget ) < RAGDOLL_ALPHA_SNAP )
        return fTarget;
    // Capped at 1, or a frame of more than half a second would carry the alpha past its target.
    return Mireo_Maths::Lerp( fAlpha, fTarget, std::min( RAGDOLL_ALPHA_RATE * Mireo_Timers::GetGameFrameTime(), 1.0f ) );
}

void Tovak_ClientEntity_Ragdoll::Process()
{
    for ( int iForce = 0; iForce < m_iNumForces; ++iForce )
    {
        Tovak_RagdollForce& xForce = m_axForces[iForce];
        if ( xForce.Step( Mireo_Timers::GetGameFrameTime() ) )
            ApplyHit( xForce.m_iHitLocation, xForce.m_xCurrent );
        else
            xForce = m_axForces[--m_iNumForces];
    }
    if ( m_fApproachSeconds > 0.0f )
        ApproachPlace();
    Mireo_ClientEntity_Ragdoll::Process();
}

// By a push towards it, so that walls and the ground hold it as ever.
void Tovak_ClientEntity_Ragdoll::ApproachPlace()
{
    constexpr float NEAR_ENOUGH = 0.3f;  // metres
    constexpr float PACE_SECONDS = 0.4f; // in which it would be there
    constexpr float TOP_SPEED = 4.0f;    // about as fast as he ran

    m_fApproachSeconds -= Mireo_Timers::GetGameFrameTime();
    const Mireo_Ragdoll::Node& xChest = GetRagdoll().GetNodes()[RAGDOLL_CHEST];
    Mireo_Vector_3 xWay = ( m_xPlace - xChest.m_xPosition ).Horizontal();
    const float fDistance = xWay.Normalise();
    // A node's motion is the way it goes in one step, hence the division to get metres a second.
    const float fSpeed = Mireo_Vector_3::DotProduct( xChest.GetMotion(), xWay ) / Mireo_Ragdoll::TIME_STEP;
    // At 0.8 metres the wanted speed is 2; from 1.6 metres on it stays at 4. If the chest already
    // does 1.5 of those 2, only 0.5 is added, and a body that is fast enough is not braked.
    const float fMissing = std::min( fDistance / PACE_SECONDS, TOP_SPEED ) - fSpeed;
    if ( fDistance > NEAR_ENOUGH && fMissing > 0.0f )
        GetRagdoll().InfluenceAllNodes( xWay * ( fMissing * Mireo_Ragdoll::TIME_STEP ) );
}

void Tovak_ClientEntity_Ragdoll::Render()
{
    // The target is used up here, so a fade goes on only while somebody sets it again before each
    // Render.
    if ( const std::optional<float> fTarget = std::exchange( m_fTargetAlpha, std::nullopt ) )
        SetAnimationAlpha( EaseAlpha( GetAnimation().m_fAlpha, *fTarget ) );
    Mireo_ClientEntity_Ragdoll::Render();
}

void Tovak_ClientEntity_Ragdoll::PoseSkeleton()
{
    m_xSkeleton.PoseSkeleton( GetRagdoll(), GetAnimation() );
}

void Tovak_ClientEntity_Ragdoll::OnImpact()
{
    Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( RAGDOLL_FIRST_LANDING_SOUND, RAGDOLL_LAST_LANDING_SOUND ),
                                      GetRagdoll().GetNodeData(), { .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
}

void Tovak_ClientEntity_Ragdoll::AddForce( const Tovak_RagdollForce& xForce )
{
    if ( m_iNumForces < MAX_FORCES )
        m_axForces[m_iNumForces++] = xForce;
}

bool Tovak_ClientEntity_Ragdoll::HasUpwardForce() const
{
    // Slots beyond the count may still hold spent pushes.
    return std::ranges::any_of( std::span( m_axForces ).first( m_iNumForces ), Ragdoll_IsUpward );
}

void Tovak_ClientEntity_Ragdoll::ClearUpwardForces()
{
    for ( Tovak_RagdollForce& xForce : m_axForces )
    {
        // Sideways the push goes on. Both vectors must lose their lift, for Step makes m_xCurrent
        // from m_xForce anew.
        if ( Ragdoll_IsUpward( xForce ) )
            xForce.m_xForce.y = xForce.m_xCurrent.y = 0.0f;
    }
}

void Tovak_ClientEntity_Ragdoll::LeadTo( const Mireo_Vector_3& xPlace )
{
    constexpr float APPROACH_SECONDS = 1.2f;
    // The same place may be named in every frame without prolonging the pull; another one starts
    // the time again. m_xPlace begins at the origin, so a first call with the origin starts
    // nothing.
    if ( std::exchange( m_xPlace, xPlace ) != xPlace )
        m_fApproachSeconds = APPROACH_SECONDS;
}

void Tovak_ClientEntity_Ragdoll::SetAnimationAlpha( float fAlpha )
{
    GetAnimation().SetAlpha( fAlpha );
}
