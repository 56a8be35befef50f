#include "Entity/Dynamic/Tovak_ClientEntity_Human.h"

#include "Animation/Mireo_Animation.h"
#include "Entity/Dynamic/Tovak_Human_Layers.h"

Tovak_ClientEntity_Human::Tovak_ClientEntity_Human()
{
    s_xHumanList.Add( this );
}

Tovak_ClientEntity_Human::~Tovak_ClientEntity_Human()
{
    s_xHumanList.Remove( this );
}

void Tovak_ClientEntity_Human::Render()
{
    MIREO_PENDING( "render" );
}

bool Tovak_ClientEntity_Human::HandleMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "handle message" );
}

void Tovak_ClientEntity_Human::SetAnimFlags( uint32_t, float )
{
    MIREO_PENDING( "set anim flags" );
}

void Tovak_ClientEntity_Human::SetSkinAndWeapon( int, int, bool, float )
{
    MIREO_PENDING( "set skin and weapon" );
}

void Tovak_ClientEntity_Human::SetLookTargetGuid( uint32_t, bool, float )
{
    MIREO_PENDING( "set look target guid" );
}

void Tovak_ClientEntity_Human::SetShotSide( uint8_t, float )
{
    MIREO_PENDING( "set shot side" );
}

void Tovak_ClientEntity_Human::Revive( const Mireo_Vector_3&, const Mireo_Matrix_3x3& )
{
    MIREO_PENDING( "revive" );
}

void Tovak_ClientEntity_Human::LinkGun()
{
    MIREO_PENDING( "link gun" );
}

void Tovak_ClientEntity_Human::RelinkEyes()
{
    MIREO_PENDING( "relink eyes" );
}

void Tovak_ClientEntity_Human::SetFade( float )
{
    MIREO_PENDING( "set fade" );
}

void Tovak_ClientEntity_Human::SetTargetAlpha( float )
{
    MIREO_PENDING( "set target alpha" );
}

void Tovak_ClientEntity_Human::StartFade( float, float )
{
    MIREO_PENDING( "start fade" );
}

void Tovak_ClientEntity_Human::BoardVehicleSeat( const Mireo_Vector_3&, const Mireo_Matrix_3x3&, int, bool, float, float )
{
    MIREO_PENDING( "board vehicle seat" );
}

int Tovak_ClientEntity_Human::GetExtentsIndex() const
{
    return MIREO_PENDING( "get extents index" );
}

bool Tovak_ClientEntity_Human::GetMuzzlePoint( Mireo_Vector_3&, Mireo_Matrix_3x3*, int ) const
{
    return MIREO_PENDING( "get muzzle point" );
}

bool Tovak_ClientEntity_Human::GetMuzzleBackPoint( Mireo_Vector_3&, Mireo_Matrix_3x3* ) const
{
    return MIREO_PENDING( "get muzzle back point" );
}

bool Tovak_ClientEntity_Human::GetEjectPoint( Mireo_Vector_3&, Mireo_Matrix_3x3* ) const
{
    return MIREO_PENDING( "get eject point" );
}

bool Tovak_ClientEntity_Human::GetWeaponDropPoint( Mireo_Vector_3&, Mireo_Matrix_3x3& ) const
{
    return MIREO_PENDING( "get weapon drop point" );
}

Mireo_Vector_3 Tovak_ClientEntity_Human::GetHeadPoint() const
{
    MIREO_PENDING( "get head point" );
    return {};
}

Mireo_Vector_3 Tovak_ClientEntity_Human::GetTargetPoint() const
{
    MIREO_PENDING( "get target point" );
    return {};
}

bool Tovak_ClientEntity_Human::GetBodyRootPosition( Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "get body root position" );
}

bool Tovak_ClientEntity_Human::GetLookTargetPoint( Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "get look target point" );
}

Tovak_Body_Region Tovak_ClientEntity_Human::GetBoneBodyRegion( int ) const
{
    return MIREO_PENDING( "get bone body region" );
}

bool Tovak_ClientEntity_Human::LineCheck( const Mireo_LOS_InputData&, Mireo_LOS_OutputData& )
{
    return MIREO_PENDING( "line check" );
}

bool Tovak_ClientEntity_Human::RefineBulletHit( const Mireo_LOS_InputData&, Tovak_LOS_BulletHit& )
{
    return MIREO_PENDING( "refine bullet hit" );
}

void Tovak_ClientEntity_Human::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_ClientEntity_Human::PlayPrimaryAnim( int, bool, bool, float, float, bool )
{
    MIREO_PENDING( "play primary anim" );
}

void Tovak_ClientEntity_Human::SetPosture( int, float )
{
    MIREO_PENDING( "set posture" );
}

void Tovak_ClientEntity_Human::StopSecondaryAnim()
{
    MIREO_PENDING( "stop secondary anim" );
}

bool Tovak_ClientEntity_Human::IsInPostureTransition() const
{
    return MIREO_PENDING( "is in posture transition" );
}

int Tovak_ClientEntity_Human::GetDisplayedPosture() const
{
    return MIREO_PENDING( "get displayed posture" );
}

bool Tovak_ClientEntity_Human::IsFlinching() const
{
    return MIREO_PENDING( "is flinching" );
}

bool Tovak_ClientEntity_Human::IsFidgeting() const
{
    return MIREO_PENDING( "is fidgeting" );
}

bool Tovak_ClientEntity_Human::IsHoldingAnim() const
{
    return MIREO_PENDING( "is holding anim" );
}

bool Tovak_ClientEntity_Human::GetAnimVelocity( Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "get anim velocity" );
}

bool Tovak_ClientEntity_Human::GetAnimRootOffset( Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "get anim root offset" );
}

bool Tovak_ClientEntity_Human::IsReadyToFire() const
{
    return MIREO_PENDING( "is ready to fire" );
}

bool Tovak_ClientEntity_Human::IsAimingHigh() const
{
    return MIREO_PENDING( "is aiming high" );
}

bool Tovak_ClientEntity_Human::IsUpperBodyFree() const
{
    return MIREO_PENDING( "is upper body free" );
}

bool Tovak_ClientEntity_Human::IsWeaponAnimationDone() const
{
    return MIREO_PENDING( "is weapon animation done" );
}

bool Tovak_ClientEntity_Human::IsPutDownAnimationDone() const
{
    return MIREO_PENDING( "is put down animation done" );
}

bool Tovak_ClientEntity_Human::IsWeaponRaised() const
{
    return MIREO_PENDING( "is weapon raised" );
}

bool Tovak_ClientEntity_Human::IsRockRaised() const
{
    return MIREO_PENDING( "is rock raised" );
}

void Tovak_ClientEntity_Human::OnDamage( const Tovak_ImpactData& )
{
    MIREO_PENDING( "on damage" );
}

void Tovak_ClientEntity_Human::UpdateGoreDecals( uint32_t )
{
    MIREO_PENDING( "update gore decals" );
}

void Tovak_ClientEntity_Human::PrepareForDeath()
{
    MIREO_PENDING( "prepare for death" );
}

void Tovak_ClientEntity_Human::InstantDeath()
{
    MIREO_PENDING( "instant death" );
}

bool Tovak_ClientEntity_Human::StartRagdoll( const Mireo_Vector_3&, int, float, bool )
{
    return MIREO_PENDING( "start ragdoll" );
}

void Tovak_ClientEntity_Human::ReleaseRagdoll()
{
    MIREO_PENDING( "release ragdoll" );
}

void Tovak_ClientEntity_Human::SetCarriedCorpse( uint32_t, uint32_t, float )
{
    MIREO_PENDING( "set carried corpse" );
}

Tovak_ClientEntity_Ragdoll* Tovak_ClientEntity_Human::GetRagdoll() const
{
    return MIREO_PENDING( "get ragdoll" );
}

bool Tovak_ClientEntity_Human::GetRagdollPosition( Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "get ragdoll position" );
}

void Tovak_ClientEntity_Human::OnDestroyed()
{
    MIREO_PENDING( "on destroyed" );
}

int Tovak_ClientEntity_Human::SelectAnimState( Tovak_AnimType, uint32_t, bool ) const
{
    MIREO_PENDING( "select anim state" );
    return MIREO_INVALID_HANDLE;
}

void Tovak_ClientEntity_Human::ApplyAimAngles()
{
    MIREO_PENDING( "apply aim angles" );
}

void Tovak_ClientEntity_Human::ApplyLookAngles()
{
    MIREO_PENDING( "apply look angles" );
}

void Tovak_ClientEntity_Human::HoldFade()
{
    MIREO_PENDING( "hold fade" );
}
