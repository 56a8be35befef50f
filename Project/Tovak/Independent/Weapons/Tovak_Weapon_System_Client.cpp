/*
 * Works out how a local player's movement and recoil widen his shots, and passes on to the server
 * what he uses or drops. Update lets the recoil sink, runs the common weapon frame and then
 * adjusts the movement penalty; ModifyAccuracy combines both into the spread. The recoil is raised
 * elsewhere, by FireBullet. Items leave his own inventory at once, and a message tells the server
 * to do the same.
 */
#include "Weapons/Tovak_Weapon_System_Client.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Human.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Weapon_Sender.h"

static constexpr float CLIENT_RECOIL_DECAY = 2.0f;       // a second
static constexpr float CLIENT_RECOIL_KNEE = 1.35f;       // above this factor the spread grows by its square
static constexpr float CLIENT_PENALTY_FULL_SPEED = 6.0f; // metres a second
static constexpr float CLIENT_PENALTY_MOST = 0.25f;      // of the spread
static constexpr float CLIENT_PENALTY_RESPONSE = 2.0f;   // a second
static constexpr float CLIENT_HIP_SPREAD = 0.08f;        // radians: a scoped rifle fired without its scope
static constexpr float CLIENT_LIGHT_THROW_FACTOR = 1.5f; // for all but the heavy charges

// ---- Frame ----

void Tovak_Weapon_System_Client::Update()
{
    UpdateRecoil();

    const Tovak_Weapon* const pxRock = FindWeapon( TOVAK_ITEM_ROCK );
    if ( pxRock && pxRock->IsWindingUp() ) // a throw that has begun goes on
        RequestSecondaryFire();

    Tovak_Weapon_System::Update();
    UpdateMovementPenalty();
}

void Tovak_Weapon_System_Client::UpdateRecoil()
{
    const Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    // A gun without build-up clears the recoil, so changing to one and back starts afresh, while a
    // change straight between two guns with build-up keeps it.
    if ( !pxWeapon || !pxWeapon->HasRecoilBuildUp() )
    {
        m_fRecoil = m_fTimeSinceRecoilShot = 0.0f;
        return;
    }

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_fTimeSinceRecoilShot += fSeconds;
    // The recoil holds until two fire intervals have passed since FireBullet last reset the clock,
    // so steady automatic fire lets none of it sink. With an interval of 0.1 seconds it starts to
    // sink after 0.2, and full recoil is gone half a second later.
    if ( m_fTimeSinceRecoilShot > 2.0f * pxWeapon->GetFireInterval() )
        m_fRecoil = std::max( m_fRecoil - CLIENT_RECOIL_DECAY * fSeconds, 0.0f );
}

void Tovak_Weapon_System_Client::UpdateMovementPenalty()
{
    const Tovak_ClientEntity_Player* const pxBody = m_pxPlayer ? m_pxPlayer->GetClientEntity() : nullptr;
    const float fPace = pxBody ? std::min( pxBody->GetVelocityPerSecond().Magnitude() / CLIENT_PENALTY_FULL_SPEED, 1.0f ) : 0.0f;
    // The penalty rises fastest at low speed: 3 metres a second is a pace of 0.5 and gives 0.75 *
    // 0.25 = 0.1875, against 0.25 from 6 metres a second on.
    const float fAim = fPace * ( 2.0f - fPace ) * CLIENT_PENALTY_MOST;
    // A share of the gap is closed each frame, 4% in a frame of 0.02 seconds; the limit of 1 keeps
    // a frame longer than half a second from overshooting. This runs whatever he holds, so a rifle
    // taken out on the run is unsteady at once.
    m_fMovementPenalty +=
        std::min( CLIENT_PENALTY_RESPONSE * Mireo_Timers::GetGameFrameTime(), 1.0f ) * ( fAim - m_fMovementPenalty );
}

void Tovak_Weapon_System_Client::OnBurstEnded()
{
    Tovak_ClientEntity_Player* const pxLocalPlayer = Tovak_ClientEntity_Player::FindByGuid( m_uOwner );
    if ( MIREO_VERIFY( pxLocalPlayer, "No owner found" ) )
        pxLocalPlayer->StopFireLoop( Mireo_Timers::GetTotalGameTime() );
}

// ---- Items ----

void Tovak_Weapon_System_Client::AddItems( Type eType, uint32_t uNumber, Tovak_Item_Placement ePlacement, int iLoadedRounds )
{
    if ( eType == TOVAK_ITEM_DOGTAG )
        return;

    m_xInventory.AddItems( eType, uNumber, iLoadedRounds );
    // Unlike the base class, which goes through SelectItem, this points straight at the item. An
    // addition of none doesn't change what he holds.
    if ( uNumber > 0 && ePlacement == TOVAK_PLACEMENT_EQUIP )
        m_xInventory.SetPointer( TOVAK_PTR_EQUIPPED, eType );
    if ( uNumber > 0 && ( ePlacement == TOVAK_PLACEMENT_EQUIP || ePlacement == TOVAK_PLACEMENT_SLUNG ) )
        ChooseInList( eType );
}

void Tovak_Weapon_System_Client::HandleInventoryItemState( Tovak_Item_Placement ePlacement, const Tovak_ItemRecord& xItem )
{
    // The item has to be in the inventory first, so that there is one to read the state into.
    AddItems( xItem.m_eType, xItem.m_usCount, ePlacement, xItem.m_ucLoadedRounds );
    if ( Tovak_Inventory_Item* const pxItem = m_xInventory.FindItem( xItem.m_eType ) )
        pxItem->ReadState( xItem );
}

void Tovak_Weapon_System_Client::SendItemAction( Type eType, uint32_t uNumber, Tovak_Item_Action eAction )
{
    MIREO_ASSERT( eAction < NUM_TOVAK_ITEM_ACTIONS, "Invalid action" );
    // All or nothing: with too few in his inventory none are removed, and no message goes out.
    if ( !MIREO_VERIFY( static_cast<uint32_t>( GetNumber( eType ) ) >= uNumber, "Tried to remove items we don't have!" ) )
        return;

    RemoveItems( eType, uNumber, eAction );
    Tovak_Weapon_Sender{ m_uOwner, m_uOwner }.Send( TOVAK_MSG_ITEM_ACTION, Tovak_Message_ItemAction{ eType, eAction, uNumber } );
}

// The server lays down only what he still holds: so every drop goes before its item action.
void Tovak_Weapon_System_Client::DropPendingItem()
{
    // Cleared as it is read, so that one request can't drop the item twice.
    const Type eType = std::exchange( m_eItemToDrop, TOVAK_ITEM_NULL );
    CreateWeaponPickup( eType );
    if ( eType != TOVAK_ITEM_USED_LAUNCHER )
        SendItemAction( eType, 1, TOVAK_ITEM_ACTION_DROP );
}

void Tovak_Weapon_System_Client::DropItem( Type eType, int iLoadedRounds, const Mireo_Vector_3& xPosition,
                                           const Mireo_Matrix_3x3& xOrientation )
{
    const Tovak_Message_DropItem xDrop = { xPosition, Mireo_Quat::FromMatrix( xOrientation ), eType, iLoadedRounds };
    if ( !Tovak_Weapon_Sender{ m_uOwner, m_uOwner }.Send( TOVAK_MSG_DROP_ITEM, xDrop ) )
        MIREO_FAIL( "Couldn't create message" );
}

void Tovak_Weapon_System_Client::RequestDropSlungWeapon( Type eType )
{
    const Tovak_ClientEntity_Human* const pxBody = Tovak_ClientEntity_Human::FindByGuid( m_uOwner );
    if ( !MIREO_VERIFY( eType != GetEquippedType(), "RequestDropSlungWeapon: weapon was equipped" ) ||
         !MIREO_VERIFY( GetNumber( eType ) > 0, "Tried to drop an item we don't have" ) ||
         !MIREO_VERIFY( pxBody, "Couldn't find client for drop slung weapon" ) )
        return;

    // The loaded rounds have to be read before SendItemAction takes the gun away. It falls where
    // he stands, not from his hand.
    DropItem( eType, GetLoadedRoundsOf( eType ), pxBody->GetPosition(), pxBody->GetOrientation() );
    SendItemAction( eType, 1, TOVAK_ITEM_ACTION_DROP );
}

void Tovak_Weapon_System_Client::DropItemsToEmptyHands()
{
    const Type eEquipped = GetEquippedType();
    if ( !Tovak_Inventory::IsTwoHandedItem( eEquipped ) || Tovak_Inventory::IsScopedRifle( eEquipped ) ||
         GetNumber( eEquipped ) == 0 )
        return;

    // Not what he has yet to take out, nor a grenade that already hangs on its wire.
    bool bInHands = true;
    if ( const Tovak_ClientEntity_Human* const pxBody = m_pxPlayer ? m_pxPlayer->GetClientEntity() : nullptr )
    {
        const int eShown = pxBody->GetEquippedWeapon();
        bInHands = eShown == eEquipped ? pxBody->HasAnimFlag( TovakHuman_Armed )
                                       : !( eShown == TOVAK_ITEM_STAKE && eEquipped == TOVAK_ITEM_TRIPWIRE_GRENADE );
    }
    // An item that isn't dropped here stays in the inventory, but he ends with empty hands all the
    // same.
    if ( bInHands && !Tovak_ServerEntity_VolumeTrigger::IsTypeCounterPositive( eEquipped ) )
    {
        m_eItemToDrop = eEquipped;
        DropPendingItem();
    }

    MIREO_ASSERT( GetNumber( TOVAK_ITEM_EMPTYHANDS ) > 0, "No empty hands" );
    SelectItem( TOVAK_ITEM_EMPTYHANDS, true );
}

// ---- Questions ----

bool Tovak_Weapon_System_Client::IsLookingThroughScope() const
{
    return m_pxPlayer && m_pxPlayer->IsInScopeMode();
}

bool Tovak_Weapon_System_Client::ShootsExactly() const
{
    return m_pxPlayer && m_pxPlayer->GetAim().m_bEnemyNear && !Tovak_Game_Mode::IsGameNetworked();
}

bool Tovak_Weapon_System_Client::CanReload() const
{
    return !m_pxPlayer || m_pxPlayer->IsAlive();
}

float Tovak_Weapon_System_Client::ModifyAccuracy( float fAccuracy ) const
{
    if ( m_bMissRequested )
        return Tovak_Weapon_System::ModifyAccuracy( fAccuracy );

    const float fMovement = 1.0f + GetMovementPenalty();
    const Tovak_Weapon* const pxWeapon = GetFiringWeapon();
    // Here a fixed amount is added, which widens even a very precise rifle: an accuracy of 0.01
    // with a penalty of 0.25 gives 0.01 + 0.08 * 1.25 = 0.11. Recoil plays no part in it. Without
    // a player there is no scope to ask about, so the plain product below is used.
    if ( m_pxPlayer && pxWeapon && pxWeapon->IsScoped() && !IsLookingThroughScope() )
        return fAccuracy + CLIENT_HIP_SPREAD * fMovement;
    return fAccuracy * fMovement * GetRecoilFactor();
}

float Tovak_Weapon_System_Client::GetThrowSpeedFactor() const
{
    // A rock is thrown whatever he has equipped, so it has to be ruled out before the heavy
    // charges are looked for. At half power it gets 0.75 even with TNT equipped, where the TNT
    // itself would get 0.5.
    const bool bRock = m_bSecondaryFireRequested || ( m_pxPlayer && m_pxPlayer->IsUsingItem18() );
    const bool bHeavy = !bRock && ( GetEquippedType() == TOVAK_ITEM_TNT || GetEquippedType() == TOVAK_ITEM_BOMB );
    return bHeavy ? m_fThrowPower : m_fThrowPower * CLIENT_LIGHT_THROW_FACTOR;
}

float Tovak_Weapon_System_Client::GetMovementPenalty() const
{
    const Type eEquipped = GetEquippedType();
    const bool bApplies = Tovak_Inventory::IsLongGun( eEquipped ) ||
                          ( Tovak_Inventory::IsPistol( eEquipped ) && Tovak_Game_Mode::IsGameNetworked() );
    return bApplies ? m_fMovementPenalty : 0.0f;
}

float Tovak_Weapon_System_Client::GetRecoilFactor() const
{
    const Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    if ( !pxWeapon || !pxWeapon->HasRecoilBuildUp() )
        return 1.0f;

    const float fFactor = Mireo_Maths::Lerp( Tovak_Weapon::MIN_RECOIL_FACTOR, Tovak_Weapon::MAX_RECOIL_FACTOR, m_fRecoil );
    // Dividing the square by the knee avoids a jump there: 1.35 gives 1.35 by either formula,
    // while 1.5 becomes 2.25 / 1.35 = 1.67.
    return fFactor > CLIENT_RECOIL_KNEE ? fFactor * fFactor / CLIENT_RECOIL_KNEE : fFactor;
}
