#include "Damage/Tovak_Damage_System.h"

#include "Ai/Tovak_AI_Hearing.h"
#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Damage/Tovak_Damage_Cache.h"
#include "Damage/Tovak_Damage_Passengers.h"
#include "Director/Tovak_Director.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Object/Mireo_ServerEntity_Glass.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
using Object = Tovak_ServerEntity_PhysicalObject;
using Human = Tovak_ServerEntity_Human;

constexpr float DAMAGE_MOST_NETWORKED = 127.0f; // what a packed impact holds
constexpr float DAMAGE_OVERKILL = 10.0f;
constexpr float DAMAGE_LIGHT_VEHICLE_LEFT = 8.0f; // of its health, which bullets can't take: it burns instead
constexpr float DAMAGE_GLASS_SPEED_PER_POINT = 0.02f;
constexpr float DAMAGE_BLOOD_REACH = 3.0f; // metres behind the wound
constexpr int DAMAGE_IMPACT_LOUDNESS = 3;
constexpr float s_afOwnGrenadeScaleOfLevel[] = { 0.2f, 0.5f };

Human* AsHuman( Object& xObject )
{
    return xObject.HasObjectFlag( Object::OBJECT_HUMAN ) ? Human::FindByGuid( xObject.GetGuid() ) : nullptr;
}

bool IsPlayer( const Object& xObject )
{
    return xObject.HasObjectFlag( Object::OBJECT_PLAYER );
}

bool IsScopedBullet( const Tovak_ImpactData& xImpact )
{
    return xImpact.HasFlag( TOVAK_IMPACT_BULLET ) && xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) &&
           !xImpact.HasFlag( TOVAK_IMPACT_MISSED );
}

bool CanOnlySetBurning( const Object& xTarget, const Tovak_ImpactData& xImpact )
{
    return ( xTarget.IsCar() || xTarget.IsMotorbike() || xTarget.IsTruck() ) && !xImpact.HasFlag( TOVAK_IMPACT_AREA ) &&
           !xImpact.HasFlag( TOVAK_IMPACT_KILL_OUTRIGHT );
}

float GetModeScale( Tovak_Item_Type eWeapon )
{
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        return 1.0f;

    const Tovak_Custom_Rules xRules = Tovak_Game_Mode::GetModeOptions().GetRulesInForce();
    const float fScale = Tovak_Inventory::IsRifle( eWeapon )          ? xRules.m_fRifleDamage
                         : Tovak_Inventory::IsAutomaticGun( eWeapon ) ? xRules.m_fAutomaticDamage
                         : Tovak_Inventory::IsPistol( eWeapon )       ? xRules.m_fPistolDamage
                         : eWeapon == TOVAK_ITEM_AMMO_PISTOL          ? xRules.m_fOtherDamage
                                                                      : 1.0f;
    return fScale > 0.0f ? fScale : 1.0f;
}

int GetResistanceType( const Object& xTarget, const Tovak_ImpactData& xImpact )
{
    if ( !xImpact.HasFlag( TOVAK_IMPACT_AREA ) )
        return xTarget.GetMaterialID();
    return xTarget.GetMaterialIDForDirection(
        xTarget.GetOrientation().InverseRotate( xImpact.m_xPosition - xTarget.GetPosition() ) );
}

float GetHitScale( const Object& xTarget, const Tovak_ImpactData& xImpact )
{
    if ( !xImpact.HasFlag( TOVAK_IMPACT_AREA ) )
        return xTarget.GetLocationDamageScale( xImpact.m_sBone ) * xTarget.GetWeaponDamageScale( xImpact.m_eAttachment );

    const bool bGrenade =
        xImpact.m_eWeaponType == TOVAK_ITEM_STICK_GRENADE || xImpact.m_eWeaponType == TOVAK_ITEM_PINEAPPLE_GRENADE;
    if ( !bGrenade || xImpact.m_uAttacker != xTarget.GetGuid() || !IsPlayer( xTarget ) )
        return 1.0f;

    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    const size_t uLevel = pxOptions ? pxOptions->m_iPlayerLevel : SIZE_MAX;
    return uLevel < std::size( s_afOwnGrenadeScaleOfLevel ) ? s_afOwnGrenadeScaleOfLevel[uLevel] : 1.0f;
}

// A scoped bullet in the chest leaves a soldier wounded at the least.
float GetLeastDamage( const Human* pxHuman, const Tovak_ImpactData& xImpact )
{
    if ( !pxHuman || !IsScopedBullet( xImpact ) || xImpact.m_sBone != TOVAK_BONE_CHEST || pxHuman->IsPlayer() ||
         pxHuman->IsWounded() || pxHuman->m_fAITuneH <= 0.0f )
        return 0.0f;
    return std::max( pxHuman->GetHealth() - pxHuman->m_fAITuneH + 1.0f, 0.0f );
}

int GetSide( Object& xObject )
{
    const Human* const pxHuman = AsHuman( xObject );
    return pxHuman ? Tovak_Animation::GetCharacterTypeSide( pxHuman->m_eCharacterType ) : xObject.m_eTeam;
}

// Only an assassin harms the target, whatever the host lets team mates do to each other. The grenade of one who has left doesn't,
// either: there is nobody any more to whom that death could be credited.
float GetScaleForAttacker( Object& xTarget, const Tovak_ImpactData& xHit )
{
    Object* const pxAttacker = Object::s_xGameObjectList.FindObject( xHit.m_uAttacker, false );
    const bool bMates = pxAttacker && Tovak_Game_Mode::AreTeamMates( GetSide( xTarget ), GetSide( *pxAttacker ) );
    if ( xTarget.IsAssassinationTarget() )
        return pxAttacker && !bMates ? 1.0f : 0.0f;

    const bool bSpared =
        bMates && AsHuman( xTarget ) && xHit.m_uAttacker != xTarget.GetGuid() && !xHit.HasFlag( TOVAK_IMPACT_NO_FRIENDLY_SCALE );
    return bSpared ? std::min( Tovak_Game_Mode::GetDamageScale(), 1.0f ) : 1.0f;
}

// The impact as it is delivered: with its damage, and whether that kills.
Tovak_ImpactData WorkOutHit( Object& xTarget, const Tovak_DamageBlock& xResisted, Tovak_ImpactData xHit )
{
    xHit.m_fDamage = std::max( xResisted.GetTotal() * GetHitScale( xTarget, xHit ), GetLeastDamage( AsHuman( xTarget ), xHit ) );
    if ( const float fScale = GetScaleForAttacker( xTarget, xHit ); fScale < 1.0f )
    {
        xHit.m_fDamage *= fScale;
        xHit.m_usFlags &= ~TOVAK_IMPACT_KILL_OUTRIGHT;
    }
    xHit.m_fDamage = std::max( xHit.m_fDamage, 0.0f );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        xHit.m_fDamage = std::trunc( std::min( xHit.m_fDamage, DAMAGE_MOST_NETWORKED ) );

    const float fHealth = xTarget.GetHealth();
    if ( xHit.HasFlag( TOVAK_IMPACT_KILL_OUTRIGHT ) )
    {
        MIREO_ASSERT( !xHit.HasFlag( TOVAK_IMPACT_MISSED ), "Incompatible damage flags" );
        if ( xHit.m_fDamage <= fHealth )
            xHit.m_fDamage = fHealth + DAMAGE_OVERKILL;
    }

    if ( !xTarget.IsDestroyed() && xHit.m_fDamage >= fHealth && !CanOnlySetBurning( xTarget, xHit ) )
        xHit.m_usFlags |= TOVAK_IMPACT_KILLING;
    return xHit;
}

void DeliverHarmlessHit( Object& xTarget, const Tovak_ImpactData& xHit, bool bDeliver )
{
    // The clients see a scoped bullet that a helmet or a gun has stopped.
    const bool bStoppedByKit = IsScopedBullet( xHit ) && xHit.m_eAttachment != TOVAK_ATTACHMENT_NULL &&
                               !Tovak_Damage_System::IsExplosiveAttachment( xHit.m_eAttachment, true ) &&
                               xTarget.GetWeaponDamageScale( xHit.m_eAttachment ) == 0.0f;
    if ( !AsHuman( xTarget ) || bStoppedByKit )
        Tovak_Damage_System::QueueImpact( &xTarget, xHit, bDeliver );
    else if ( xHit.HasFlag( TOVAK_IMPACT_BULLET ) )
        xTarget.ApplyDamage( xHit, MIREO_GUID_UNREGISTERED );
}

// Gives the health that it has lost.
float LowerHealth( Object& xTarget, const Tovak_ImpactData& xHit, bool bBlast )
{
    float fDamage = xHit.m_fDamage;
    if ( ( xTarget.HasObjectFlag( Object::OBJECT_PICKUP ) || xTarget.IsAssassinationTarget() ) &&
         xHit.HasFlag( TOVAK_IMPACT_KILLING ) )
        xTarget.SetLinkedGuid( xHit.m_uAttacker ); // first: its own explosion, or his points, are the attacker's doing

    if ( CanOnlySetBurning( xTarget, xHit ) && xTarget.GetHealth() - fDamage < DAMAGE_LIGHT_VEHICLE_LEFT )
    {
        fDamage = std::max( xTarget.GetHealth() - DAMAGE_LIGHT_VEHICLE_LEFT, 0.0f );
        if ( Tovak_ServerEntity_Vehicle* const pxVehicle = Tovak_ServerEntity_Vehicle::FindByGuid( xTarget.GetGuid() ) )
            pxVehicle->SetBurning();
    }

    // Before its health falls, or the pane would have broken quietly already.
    if ( Mireo_ServerEntity_Glass* const pxGlass =
             bBlast ? Mireo_ServerEntity_Glass::s_xGlassList.FindObject( xTarget.GetGuid() ) : nullptr )
        pxGlass->Smash( xHit.m_xPosition, std::min( fDamage * DAMAGE_GLASS_SPEED_PER_POINT, 1.0f ), xHit.m_xDirection );

    const float fLost = std::min( fDamage, xTarget.GetHealth() );
    xTarget.ApplyDamage( fDamage );
    return fLost;
}

void AddBloodSplatter( const Human& xHuman, const Tovak_ImpactData& xHit )
{
    if ( xHit.HasFlag( TOVAK_IMPACT_MISSED ) || !( xHit.HasFlag( TOVAK_IMPACT_BULLET ) || xHit.HasFlag( TOVAK_IMPACT_AREA ) ) )
        return;

    const Mireo_LOS_InputData xBehind = { xHit.m_xPosition, xHit.m_xDirection, xHuman.GetGuid(), DAMAGE_BLOOD_REACH };
    const Mireo_LOS_OutputData& xWall = Mireo_LOS::TestStaticLOS( xBehind );
    if ( xWall.m_fDistanceToIntersection < DAMAGE_BLOOD_REACH )
    {
        Tovak_Damage_Cache::AddDecal(
            xHuman.GetGuid(), { xBehind.GetPointAt( xWall.m_fDistanceToIntersection ), xWall.m_xHitNormal, TOVAK_DECAL_BLOOD } );
    }
}

void AddGorePoint( const Human& xHuman, const Tovak_ImpactData& xHit )
{
    if ( !xHit.HasFlag( TOVAK_IMPACT_BULLET ) || !xHuman.IsDying() || !Tovak_Animation::IsMainBone( xHit.m_sBone ) )
        return;

    const bool bShown = xHuman.IsPlayer() ? xHuman.IsDestroyed()
                                          : xHuman.IsNPC() && ( xHit.HasFlag( TOVAK_IMPACT_SCOPED ) ||
                                                                Mireo_Platform_Maths::RandomUnit() < 0.5f );
    if ( bShown )
        Tovak_Damage_Cache::AddGorePoint( xHuman.GetGuid(), Tovak_Animation::GetBoneHitLocation( xHit.m_sBone ) );
}

void MarkHuman( Human& xHuman, const Tovak_ImpactData& xHit )
{
    AddBloodSplatter( xHuman, xHit );
    AddGorePoint( xHuman, xHit );
    if ( xHit.HasFlag( TOVAK_IMPACT_FIRE ) && xHit.HasFlag( TOVAK_IMPACT_KILLING ) && !Tovak_Game_Mode::IsGameNetworked() )
    {
        xHuman.m_bBleedRequested = true;
        xHuman.SendMessage( Mireo_Network::AllocateMessage( TOVAK_MSG_START_BLEEDING ), MIREO_DEST_CLIENT_ENTITY );
    }
}
}

// ---- Life and frame ----

void Tovak_Damage_System::Initialise()
{
    End();
    Mireo_ServerEntity_Explosion::s_pfnStartedHook = OnEffectExplosion;
}

void Tovak_Damage_System::End()
{
    Tovak_Damage_Cache::Clear();
    ResetAreaDamage();
    s_bBulletCameraRequested = false;
}

void Tovak_Damage_System::Update()
{
    UpdateFires();
    UpdateVehicleCrush();
    FlushUnlessHeldBack();
}

void Tovak_Damage_System::FlushUnlessHeldBack()
{
    if ( !Tovak_BulletCamera::IsRunning() )
        Tovak_Damage_Cache::Flush();
}

// ---- Hits ----

void Tovak_Damage_System::ApplyDamage( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact, uint32_t uTarget,
                                       const Mireo_Vector_3& xSource, bool bDeliver )
{
    MIREO_ASSERT( std::abs( xImpact.m_xDirection.Magnitude() - 1.0f ) < 0.1f, "xDirection not normalised" );
    MIREO_ASSERT( xImpact.m_fDamage == 0.0f, "Damage should be zero." );

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    Object* const pxTarget = Object::s_xGameObjectList.FindObject( uTarget, false );
    if ( !MIREO_VERIFY( pxTarget, "Couldn't find server object to apply damage to!" ) || pxTarget->IsMarkedForDeletion() ||
         pxTarget->IsInactive() || ( bNetworked && !Tovak_Game_Server_Network::IsGameInProgress() ) )
        return;

    if ( AsHuman( *pxTarget ) && pxTarget->IsDestroyed() )
    {
        if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) )
            pxTarget->ApplyDamage( xImpact, MIREO_GUID_UNREGISTERED );
        return;
    }

    // With the block as it came: the passengers' hits are scaled for the mode in their turn.
    if ( pxTarget->IsVehicle() && Tovak_Damage_Passengers::TakeHit( xBlock, xImpact, uTarget, xSource ) )
        return;

    if ( !pxTarget->IsSolid() || ( !bNetworked && IsPlayer( *pxTarget ) && Tovak_Mission_State::IsMissionEnding() ) )
        return QueueImpact( pxTarget, xImpact, bDeliver );

    const Tovak_DamageBlock xResisted =
        ( xBlock * GetModeScale( xImpact.m_eWeaponType ) ).ApplyResistance( GetResistanceType( *pxTarget, xImpact ) );
    const Tovak_ImpactData xHit = WorkOutHit( *pxTarget, xResisted, xImpact );
    if ( xHit.m_fDamage <= 0.0f )
    {
        DeliverHarmlessHit( *pxTarget, xHit, bDeliver );
        return ScoreExplosiveAttachmentHit( *pxTarget, xHit );
    }

    const bool bWasWounded = pxTarget->IsWounded();
    const float fHealthLost = LowerHealth( *pxTarget, xHit, xResisted.m_afDamage[TOVAK_DAMAGE_BLAST] > 0.0f );
    QueueImpact( pxTarget, xHit, bDeliver ); // only now: a full cache delivers it at once
    ScoreHit( *pxTarget, xHit, fHealthLost );
    TellOfDamage( *pxTarget, xHit, bWasWounded );
}

void Tovak_Damage_System::TellOfDamage( Object& xTarget, const Tovak_ImpactData& xHit, bool bWasWounded )
{
    if ( !xTarget.IsVehicle() )
        xTarget.NotifyAndClear();
    if ( IsPlayer( xTarget ) && xTarget.IsDestroyed() )
        SendKilledMessage( xTarget.GetGuid(), xHit.m_uAttacker );
    if ( !bWasWounded && !xTarget.IsDestroyed() && xTarget.IsWounded() )
    {
        NotifyDirectorOfWound( xTarget );
        xTarget.SendDamageStateMessages( Human::DAMAGE_STATE_WOUNDED );
    }

    Human* const pxHuman = AsHuman( xTarget );
    if ( xTarget.IsDestroyed() || ( pxHuman && pxHuman->IsWounded() && xHit.m_uAttacker != MIREO_GUID_UNREGISTERED ) )
        xTarget.SetLinkedGuid( xHit.m_uAttacker );
    if ( pxHuman )
        MarkHuman( *pxHuman, xHit );
}

void Tovak_Damage_System::NotifyDirectorOfWound( const Object& xTarget )
{
    const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( xTarget.GetGuid() );
    if ( !pxActor || !pxActor->IsLocked() )
        return;

    const Object* const pxDirectorEntity = Object::FindByGuid( pxActor->m_uLockingGuid );
    if ( !MIREO_VERIFY( pxDirectorEntity, "Couldn't find entity directing me" ) )
        return;
    Tovak_Director* const pxDirector = pxDirectorEntity->GetDirector();
    if ( MIREO_VERIFY( pxDirector, "Null director" ) )
        pxDirector->OnActorHurt( xTarget.GetGuid() );
}

void Tovak_Damage_System::ApplyFallingDamage( float fAmount, uint32_t uHuman )
{
    const Human* const pxHuman = Human::FindByGuid( uHuman );
    if ( !MIREO_VERIFY( pxHuman, "Couldn't find human to apply falling damage to!" ) )
        return;

    const Tovak_ImpactData xImpact = { .m_xPosition = pxHuman->GetPosition(),
                                       .m_xDirection = UP,
                                       .m_xNormal = UP,
                                       .m_uAttacker = uHuman,
                                       .m_usFlags = TOVAK_IMPACT_ALWAYS_AUDIBLE | TOVAK_IMPACT_NO_FRIENDLY_SCALE,
                                       .m_ucMaterial = MATERIAL_OF_BODIES };
    ApplyDamage( { fAmount }, xImpact, uHuman, xImpact.m_xPosition );
}

void Tovak_Damage_System::QueueImpact( const Object* pxTarget, const Tovak_ImpactData& xImpact, bool bDeliver )
{
    Tovak_Damage_Cache::AddImpact( pxTarget ? pxTarget->GetGuid() : Tovak_Damage_Cache::NO_TARGET, xImpact, bDeliver );
}

void Tovak_Damage_System::DeliverImpact( Object* pxTarget, const Tovak_ImpactData& xImpact, bool bSend )
{
    if ( pxTarget )
        pxTarget->ApplyDamage( xImpact, MIREO_GUID_UNREGISTERED );
    if ( bSend || xImpact.HasFlag( TOVAK_IMPACT_KILLING ) )
        SendImpactMessage( xImpact, pxTarget ? pxTarget->GetGuid() : MIREO_GUID_UNREGISTERED );
    if ( xImpact.HasFlag( TOVAK_IMPACT_QUIET ) || ( pxTarget && pxTarget->HasObjectFlag( Object::OBJECT_HUMAN ) ) )
        return;

    Tovak_Sound::ReportAudibleSound(
        { .m_iLoudness = DAMAGE_IMPACT_LOUDNESS, .m_xPosition = xImpact.m_xPosition, .m_eSoundID = TOVAK_SID_DETONATION } );
    if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) )
        Tovak_AI_Hearing::NoteBullet( xImpact );
}

bool Tovak_Damage_System::IsExplosiveAttachment( Tovak_Attachment_Type eType, bool bCountSmoke )
{
    if ( eType == TOVAK_ATTACHMENT_SMOKEGRENADE )
        return bCountSmoke;
    return eType >= TOVAK_ATTACHMENT_PINEAPPLE && eType <= TOVAK_ATTACHMENT_TRIPBOMB && eType != TOVAK_ATTACHMENT_SCHRECKROCKET;
}
