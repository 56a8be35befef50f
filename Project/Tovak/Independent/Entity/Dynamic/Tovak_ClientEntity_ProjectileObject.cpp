#include "Entity/Dynamic/Tovak_ClientEntity_ProjectileObject.h"

#include "Animation/Mireo_Animation.h"
#include "Entity/Dynamic/Tovak_ClientEntity_ShellCasing.h"
#include "Entity/Tovak_Message_Projectile.h"
#include "Los/Tovak_LOS.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

// ---- Life ----

void Tovak_ClientEntity_ProjectileObject::Create( const Mireo_Message* pxMessage )
{
    MIREO_ASSERT( pxMessage->GetMsgID() == MIREO_MSG_CLIENTUPDATE, "pxMessage->GetMsgID() == MIREO_MSG_CLIENTUPDATE" );
    const Tovak_Projectile_Info* const pxInfo = Tovak_Projectile_Info::Find( pxMessage->GetSubID() );
    if ( MIREO_VERIFY( pxInfo, "Unknown projectile type" ) )
        ( new Tovak_ClientEntity_ProjectileObject( *pxInfo ) )->HandleMessage( pxMessage );
}

void Tovak_ClientEntity_ProjectileObject::CreateBulletVisual( const Mireo_Vector_3& xPosition,
                                                              const Mireo_Matrix_3x3& xOrientation, int eWeaponType,
                                                              int iIgnoreId )
{
    new Tovak_ClientEntity_ShellCasing( xPosition, xOrientation, Tovak_Item_Type{ eWeaponType }, iIgnoreId );
}

Tovak_ClientEntity_ProjectileObject::Tovak_ClientEntity_ProjectileObject( const Tovak_Projectile_Info& xInfo ) : m_xInfo( xInfo )
{
    m_usClassification = xInfo.m_usClassification;
    m_bInterpolate = true;
    s_xProjectileList.Add( this );
}

Tovak_ClientEntity_ProjectileObject::~Tovak_ClientEntity_ProjectileObject()
{
    if ( m_iLoopingSound != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::DestroySound( m_iLoopingSound );
    if ( Mireo_Explosion* const pxTrail =
             m_uTrailEffect != MIREO_NO_EFFECT ? Tovak_SpecialFX::FindExplosion( m_uTrailEffect ) : nullptr )
        pxTrail->Kill();
    s_xProjectileList.Remove( this );
}

// ---- Frame ----

void Tovak_ClientEntity_ProjectileObject::Process()
{
    if ( m_iLoopingSound != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::SetSoundPosition( m_iLoopingSound, GetPosition() );
    else if ( m_xInfo.m_iLoopingSoundID != MIREO_SID_NO_SOUND && IsNotYetUpdated() )
        m_iLoopingSound = Mireo_Sound_System::PlayLooping3DSound( m_xInfo.m_iLoopingSoundID, &GetPosition(),
                                                                  MIREO_SOUND_OWN_RANGE, MIREO_SOUND_OWN_RANGE );
    Tovak_ClientEntity_PhysicalObject::Process();
    SplashInWater();
}

// Its flight ends at the bed: nothing else tells that it has passed the surface.
void Tovak_ClientEntity_ProjectileObject::SplashInWater()
{
    const Mireo_Vector_3 xPosition = GetPosition(), xLast = std::exchange( m_xLastPosition, xPosition ).value_or( xPosition );
    const Mireo_Vector_3 xSurface = xLast == xPosition ? xPosition : Tovak_LOS::FindWaterSurface( xLast, xPosition );
    if ( xSurface == xPosition )
        return;

    int iSoundID = 0, iLastSoundID = 0;
    Tovak_Material_System::GetMaterialSound( TOVAK_MATERIAL_WATER, iSoundID, iLastSoundID );
    Tovak_Sound::PlaySoundAtPosition( iSoundID, xSurface );
    Tovak_SpecialFX::CreateImpactExplosion( xSurface, ( xPosition - xLast ).Normalised(), TOVAK_MATERIAL_WATER );
}

void Tovak_ClientEntity_ProjectileObject::Render()
{
    Tovak_ClientEntity_PhysicalObject::Render();
    if ( m_xInfo.m_iTrailTemplate != 0 && m_xShapeInstance.GetAnimation() )
        UpdateTrail();
}

void Tovak_ClientEntity_ProjectileObject::UpdateTrail()
{
    Mireo_Vector_3 xPoint = GetPosition();
    Mireo_Vector_3 xDirection = -GetOrientation().GetColumn( 2 );
    Mireo_Vector_3 xNozzle;
    Mireo_Matrix_3x3 xNozzleOrientation;
    if ( m_xShapeInstance.GetAnimation()->GetMarkerPointPosition( "smoke", &xNozzle, &xNozzleOrientation ) )
    {
        xPoint += GetOrientation() * xNozzle;
        xDirection = GetOrientation() * xNozzleOrientation.GetColumn( 2 );
    }

    Mireo_Explosion* const pxTrail =
        m_uTrailEffect != MIREO_NO_EFFECT
            ? Tovak_SpecialFX::FindExplosion( m_uTrailEffect )
            : Mireo_Explosion::Create( Mireo_Explosion::GetTemplateByID( m_xInfo.m_iTrailTemplate ), xPoint, xDirection );
    if ( !pxTrail )
        return;

    m_uTrailEffect = pxTrail->m_uId;
    pxTrail->SetVelocity( GetVelocityPerSecond() );
    pxTrail->SetPosition( xPoint );
    pxTrail->SetDirection( xDirection );
}

// ---- Events ----

bool Tovak_ClientEntity_ProjectileObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );

    if ( Tovak_Message_Projectile xUpdate; ReadUpdate( *pxMessage, xUpdate ) )
        ApplyFlight( xUpdate, pxMessage->m_fSentTime );
    return true;
}

void Tovak_ClientEntity_ProjectileObject::ApplyFlight( const Tovak_Message_Projectile& xUpdate, float fTime )
{
    const Mireo_Message_PhysicalObject_Update& xBody = xUpdate.m_xObject.m_xObject;
    if ( !MIREO_VERIFY( xBody.IsSound() && xUpdate.m_xVelocity.IsFinite(), "Invalid projectile update" ) )
        return;

    // From one update alone it would hang in the air until the next.
    const bool bFirst = std::exchange( m_bInterpolate, false );
    if ( bFirst )
    {
        AddInterpolationSample( xBody.m_xPosition, xBody.m_xOrientation, xUpdate.m_xVelocity, fTime );
        m_xShapeInstance.SetPositionAndOrientation( xBody.m_xPosition, xBody.m_xOrientation.ToMatrix() );
    }
    xUpdate.m_xObject.Apply( *this, fTime );
    m_uOwnerGuid = MIREO_GUID_UNREGISTERED + xUpdate.m_ucOwner;

    // On a joined machine, so that rays find it; whom it bumps into is the server's business.
    if ( bFirst && !GetDynamicObject() )
    {
        CreateDynamics();
        if ( Mireo_Dynamic_Object* const pxBlock = GetDynamicObject() )
            pxBlock->m_bNoDynamicCollision = true;
    }
}
