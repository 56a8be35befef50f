/*
 * Carries out a local player's shots, stabs and throws and tells the server of them. FireBullet,
 * Melee and LaunchProjectile each fill a Tovak_Weapon_Message and hand it to SendFireMessage,
 * which notes what was hit, plays the effects and then sends. All three use the result of
 * GetFiringWeapon without a check, so there must be a firing weapon. Bullets and stabs are sent
 * with the hits found here, a projectile with none.
 */
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_Wind.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Bullet_Path.h"
#include "Weapons/Tovak_Weapon_Knife.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

static constexpr float THROW_WALL_CLEARANCE = 0.15f; // metres, when his hand is beyond a wall

// They stand where they were last heard of, and may long be behind a wall.
static void ForgetPlayersHit( Tovak_Weapon_Message& xShot )
{
    // Only the entity is cleared. The hit keeps its place in the list, so the message still tells
    // where the bullet struck.
    for ( Tovak_LOS_BulletHit& xHit : std::span( xShot.m_axHits ).first( xShot.m_ucNumHits ) )
    {
        if ( Tovak_ClientEntity_Player::FindByGuid( xHit.m_uEntity ) )
            xHit.m_uEntity = 0;
    }
}

void Tovak_Weapon_System_Client::FireBullet( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection )
{
    MIREO_ASSERT( !IsMissRequested(), "Miss requested: not implemented for players" );

    const Tovak_Weapon& xWeapon = *GetFiringWeapon();
    if ( xWeapon.IsScoped() && m_pxPlayer )
        m_pxPlayer->m_bFiredThisFrame = true;

    const bool bScoped = xWeapon.IsScoped() && IsLookingThroughScope();
    // Without the scope the ray starts RAY_PULL_BACK behind the origin, so that it can still
    // strike what the origin already touches.
    Tovak_Weapon_Message xShot = { bScoped ? xOrigin : xOrigin - xDirection * RAY_PULL_BACK, xDirection,
                                   bScoped ? Tovak_Weapon_Message::FLAG_SCOPED : uint16_t{ 0 }, xWeapon.GetType() };

    Tovak_Bullet_Path xPath( xShot, m_uOwner );
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    // A bullet bends only when fired through the scope with the drop switched on. The wind option
    // alone changes nothing.
    if ( bScoped && pxOptions && pxOptions->m_bBulletDrop )
        xPath.TraceBent( Tovak_Game_Core::GetFieldOfView(), pxOptions->m_bWind ? GetCrosswind( xDirection ) : 0.0f );
    else
        xPath.TraceStraight();

    // Added after the path is traced, so a shot's own kick first affects the next one. Three quick
    // shots at 0.4 each would make 1.2 and stop at 1.
    if ( xWeapon.HasRecoilBuildUp() )
    {
        m_fRecoil = std::min( m_fRecoil + xWeapon.GetRecoilPerShot(), 1.0f );
        m_fTimeSinceRecoilShot = 0.0f;
    }

    // This has to come before SendFireMessage, which also notes the hits: a forgotten player is
    // then neither named in the message nor noted here.
    if ( Tovak_Game_Client::GetConnectionStatus() == TOVAK_CONNECTION_PROBLEMS )
        ForgetPlayersHit( xShot );
    SendFireMessage( xShot );
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        xPath.RecordWounds();
}

float Tovak_Weapon_System_Client::GetCrosswind( const Mireo_Vector_3& xDirection ) const
{
    const Tovak_ClientEntity_Player* const pxBody = Tovak_ClientEntity_Player::FindByGuid( m_uOwner );
    // For a unit direction the length of the cross product is the wind's speed times the sine of
    // the angle between them, and the sign of y tells the side. Facing along z, a wind of 3 along
    // x gives 3, one against x gives -3, and one along z gives 0.
    const Mireo_Vector_3 xAcross =
        Mireo_Vector_3::CrossProduct( xDirection, pxBody ? Tovak_ClientEntity_Wind::GetLocalWind( pxBody->GetPosition() )
                                                         : Tovak_ClientEntity_Wind::GetWindVector() );
    return xAcross.y < 0.0f ? -xAcross.Magnitude() : xAcross.Magnitude();
}

void Tovak_Weapon_System_Client::Melee( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection )
{
    Mireo_LOS_InputData xStrike = { xOrigin, xDirection, m_uOwner, Tovak_Weapon_Knife::RANGE };
    const Tovak_ClientEntity_PhysicalObject* const pxTarget =
        m_pxPlayer ? Tovak_ClientEntity_PhysicalObject::FindByGuid( m_pxPlayer->GetAim().m_uMeleeTarget ) : nullptr;
    // With a melee target the strike goes towards it instead of along the given direction, and has
    // the reach of a lunge if it is a human. Equal points are left out, as a zero vector can't be
    // normalised.
    if ( pxTarget && pxTarget->GetTargetPoint() != xOrigin )
    {
        xStrike.m_xDirection = ( pxTarget->GetTargetPoint() - xOrigin ).Normalised();
        xStrike.m_fMaxLength = pxTarget->IsHuman() ? Tovak_Weapon_Knife::LUNGE_RANGE : Tovak_Weapon_Knife::RANGE;
    }

    const Mireo_LOS_OutputData& xFound = Tovak_LOS::TestWorldAndEntities( xStrike, MIREO_GUID_UNREGISTERED, false );
    Tovak_LOS_BulletHit xHit;
    xHit.SetFromOutput( xFound );
    MIREO_ASSERT( xHit.GetDistance() <= xStrike.m_fMaxLength, "Error in LOS test" );
    // The world counts only within RANGE, even when a lunge was tested. The distance has to be
    // read here, before the next step clears it for all but humans. A miss is still sent, as one
    // hit with entity 0.
    if ( xFound.m_bHitWorld ? xHit.GetDistance() > Tovak_Weapon_Knife::RANGE : xFound.m_uHitEntity == MIREO_GUID_UNREGISTERED )
        xHit.m_uEntity = 0;
    if ( !Tovak_ClientEntity_Human::FindByGuid( xHit.m_uEntity ) )
        xHit.m_fDistance = 0.0f;

    Tovak_Weapon_Message xShot = { xOrigin, xStrike.m_xDirection, 0, GetFiringWeapon()->GetType() };
    xShot.AddHit( xHit );
    if ( m_pxPlayer )
        m_pxPlayer->m_bKnifeSoundPending = true; // first: on the host the hit comes back within the call
    SendFireMessage( xShot );
}

void Tovak_Weapon_System_Client::LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fSpeed,
                                                   uint16_t usProjectileClass )
{
    // For a projectile the message's direction is a velocity, with the launch speed as its length.
    Tovak_Weapon_Message xShot = { xOrigin, xDirection * fSpeed, 0, GetFiringWeapon()->GetType() };
    if ( m_pxPlayer && !Tovak_Inventory::IsRocketLauncher( xShot.m_eWeaponType ) )
    {
        const Mireo_LOS_InputData xReach = Mireo_LOS_InputData::Between( m_pxPlayer->GetPosition(), xOrigin, m_uOwner );
        // Tests the way from his position to his hand. With the hand 0.6 metres off and a wall at
        // 0.4, the throw starts at 0.25; with a wall nearer than the clearance it starts at his
        // position. If the two points are the same there is no direction to test, and the origin
        // stays.
        const float fFree =
            xReach.m_fMaxLength > 0.0f
                ? Tovak_LOS::TestWorldAndEntities( xReach, MIREO_GUID_UNREGISTERED, false ).m_fDistanceToIntersection
                : 0.0f;
        if ( fFree < xReach.m_fMaxLength )
            xShot.m_xOrigin = xReach.GetPointAt( std::max( fFree - THROW_WALL_CLEARANCE, 0.0f ) );
    }

    if ( m_pxPlayer && usProjectileClass == TovakEntityClass_Rock &&
         m_xInventory.GetPointerItemType( TOVAK_PTR_ITEM ) == TOVAK_ITEM_ROCK ) // he may have taken out another meanwhile
        m_pxPlayer->GetInventoryMode().Close();
    SendFireMessage( xShot );
}

// He is heard first: on the host the message may start the bullet camera, and while that runs no gun makes a sound.
void Tovak_Weapon_System_Client::SendFireMessage( const Tovak_Weapon_Message& xShot )
{
    NoteHit( xShot.GetHits() );

    Tovak_ClientEntity_Player* const pxLocalPlayer = Tovak_ClientEntity_Player::FindByGuid( m_uOwner );
    if ( MIREO_VERIFY( pxLocalPlayer, "Couldn't find local player" ) )
    {
        pxLocalPlayer->PlayFireEffects(
            xShot.m_eWeaponType, 0, xShot.GetHits().empty() ? Mireo_Vector_3{} : xShot.GetHitPosition( 0 ),
            Tovak_Inventory::IsAutomaticGun( xShot.m_eWeaponType ), Mireo_Timers::GetTotalGameTime() );
    }

    // For one shot. Who clicks while a throw leaves his hand means the gun that he has asked for since.
    const bool bThrown = Tovak_Inventory::IsThrownFromHand( xShot.m_eWeaponType ) || xShot.m_eWeaponType == TOVAK_ITEM_ROCK;
    if ( m_pxPlayer && !bThrown )
        m_pxPlayer->m_xWish.Grant( TOVAK_ACTION_FIRE );

    // Its time is that by which his guns go: the network's clock may stand still until the host's has caught up.
    if ( Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_FIRE, xShot ) )
    {
        pxMessage->m_uTo = pxMessage->m_uFrom = m_uOwner;
        pxMessage->m_fSentTime = Mireo_Timers::GetTotalGameTime();
        pxMessage->m_bReliable = true;
        Mireo_Network::SendMessage( pxMessage, true, false );
    }
}

void Tovak_Weapon_System_Client::NoteHit( std::span<const Tovak_LOS_BulletHit> axHits )
{
    m_uLastHitEntity = MIREO_GUID_UNREGISTERED;
    // The target is noted even if the bullet struck something else first. Otherwise the first hit
    // counts, unless its entity is 0, as after ForgetPlayersHit or a missed stab.
    if ( m_uTarget != MIREO_GUID_UNREGISTERED && std::ranges::count( axHits, m_uTarget, &Tovak_LOS_BulletHit::m_uEntity ) > 0 )
    {
        m_uLastHitEntity = m_uTarget;
    }
    else if ( !axHits.empty() && axHits[0].m_uEntity != 0 && axHits[0].m_uEntity != MIREO_GUID_UNREGISTERED )
    {
        m_uLastHitEntity = axHits[0].m_uEntity;
        m_fLastHitDistance = axHits[0].GetDistance();
    }
}
