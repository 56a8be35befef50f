#include "Entity/Dynamic/Tovak_ClientEntity_Rat.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Animation_System.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_Message_Rat.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
constexpr int s_aeRatAnims[TOVAK_NUM_RAT_BEHAVIOURS] = { TOVAK_ANIM_RAT_REST, TOVAK_ANIM_RAT_RUN, TOVAK_ANIM_RAT_FIDGET };
constexpr int16_t RAT_MATERIAL = 1007;

// A human's highest cry, an octave up.
constexpr int RAT_SQUEAK_SOUND = 8014;
constexpr float RAT_SQUEAK_PITCH = 2.0f;
constexpr float RAT_QUIETEST_SQUEAK = 0.75f;

float Rat_GetSqueakPause()
{
    constexpr float SHORTEST = 30.0f; // seconds
    return Mireo_Maths::RandomFloatInRange( SHORTEST, 2.0f * SHORTEST );
}
}

Tovak_ClientEntity_Rat::Tovak_ClientEntity_Rat() : m_fSqueakTimer( Rat_GetSqueakPause() )
{
    m_usClassification = TovakEntityClass_Rat;
}

Tovak_ClientEntity_Rat::~Tovak_ClientEntity_Rat() = default;

void Tovak_ClientEntity_Rat::Create( const Mireo_Message* pxMessage )
{
    MIREO_ASSERT( pxMessage->GetSubID() == TovakEntityClass_Rat, "Wrong class" );
    auto* const pxRat = new Tovak_ClientEntity_Rat;
    pxRat->HandleMessage( pxMessage );
    pxRat->CreateDynamics();
    if ( Mireo_Dynamic_Object* const pxBlock = pxRat->GetDynamicObject() )
        pxBlock->m_bNoDynamicCollision = true;
}

void Tovak_ClientEntity_Rat::Process()
{
    Tovak_ClientEntity_PhysicalObject::Process();
    if ( GetHealth() <= 0.0f || IsHidden() )
        return;

    m_fSqueakTimer -= Mireo_Timers::GetGameFrameTime();
    if ( m_fSqueakTimer <= 0.0f )
    {
        m_fSqueakTimer = Rat_GetSqueakPause();
        Squeak();
    }
}

void Tovak_ClientEntity_Rat::Render()
{
    const bool bDead = GetHealth() <= 0.0f;
    SetType( bDead ? TOVAK_RAT_DEAD : TOVAK_RAT_LIVE );
    if ( IsHidden() || !MIREO_VERIFY( m_pxAnimation, "No Anim" ) )
        return;

    PlayAnim( bDead ? TOVAK_ANIM_RAT_DEATH : s_aeRatAnims[m_uBehaviour] );
    m_pxAnimation->Update( GetPosition(), GetOrientation() );
}

void Tovak_ClientEntity_Rat::SetType( Tovak_Rat_Type eType )
{
    if ( std::exchange( m_eType, eType ) == eType )
        return;

    m_eCurrentAnim = TOVAK_ANIM_NULL;
    m_pxAnimation.reset();
    if ( const char* const szSkin = Tovak_Animation::GetRatName( eType ); Mireo_Animation_System::FindSkin( szSkin ) )
    {
        m_pxAnimation = std::make_unique<Mireo_Animation>( szSkin );
        m_pxAnimation->SetOwnerId( GetGuid() );
    }
}

void Tovak_ClientEntity_Rat::PlayAnim( int eState )
{
    const int eOldState = std::exchange( m_eCurrentAnim, eState );
    if ( eState == eOldState )
        return;
    if ( const char* const szName = Tovak_Animation::GetRatAnimName( m_eType, eState );
         MIREO_VERIFY( szName, "Couldn't find rat animation" ) )
        m_pxAnimation->PlayPrimaryByName( szName, eState != TOVAK_ANIM_RAT_DEATH, eOldState != TOVAK_ANIM_NULL );
}

bool Tovak_ClientEntity_Rat::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    const Mireo_Matrix_3x3& xOrientation = GetOrientation();
    float fDistance;
    Mireo_Vector_3 xNormal;
    if ( IsHidden() || xInput.m_uIgnoreEntity == GetGuid() ||
         !Mireo_LOS::IntersectSegmentBox(
             Tovak_Extents::GetBoxExtents( TOVAK_BOX_RAT ), xOrientation.InverseRotate( xInput.m_xStart - GetPosition() ),
             xOrientation.InverseRotate( xInput.m_xDirection ), &fDistance, nullptr, nullptr, &xNormal ) ||
         fDistance >= xOutput.m_fDistanceToIntersection )
        return false;

    if ( xInput.m_bBoundingBoxOnly )
        xOutput = { .m_fDistanceToIntersection = fDistance,
                    .m_sMaterialID = RAT_MATERIAL,
                    .m_xHitNormal = xOrientation * xNormal };
    else if ( !m_pxAnimation || !m_pxAnimation->LOSTest( GetPosition(), xOrientation, xInput, xOutput ) )
        return false;
    xOutput.m_uHitEntity = GetGuid();
    return true;
}

bool Tovak_ClientEntity_Rat::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );

    Tovak_Message_Rat xUpdate;
    if ( ReadUpdate( *pxMessage, xUpdate ) )
    {
        m_uBehaviour = xUpdate.m_uBehaviour < TOVAK_NUM_RAT_BEHAVIOURS ? xUpdate.m_uBehaviour : uint32_t{ TOVAK_RAT_RESTS };
        xUpdate.m_xObject.Apply( *this, pxMessage->m_fSentTime );
    }
    return true;
}

void Tovak_ClientEntity_Rat::OnDamage( const Tovak_ImpactData& xImpact )
{
    if ( xImpact.HasFlag( TOVAK_IMPACT_MISSED ) )
        return;
    Tovak_SpecialFX::CreateBloodEffect( xImpact.m_xPosition, xImpact.m_xDirection );
    if ( GetHealth() > 0.0f )
        Squeak();
}

void Tovak_ClientEntity_Rat::Squeak() const
{
    Tovak_Sound::PlaySoundAtPosition( RAT_SQUEAK_SOUND, GetPosition(),
                                      { .m_fVolume = Mireo_Maths::RandomFloatInRange( RAT_QUIETEST_SQUEAK, 1.0f ),
                                        .m_fPitch = RAT_SQUEAK_PITCH,
                                        .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
}
