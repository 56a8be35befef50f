/*
 * Keeps the server's record of a player's inventory in step with his machine. Gains go out from
 * AddItems, or as one full list from SendInventory when Update finds a sync pending. A drop comes
 * in as two messages: HandleDropMessage puts the thing on the ground and notes it as unpaid, and
 * HandleItemActionMessage later takes it out of the inventory and clears the note. The questions
 * at the end are answered from the player entity and from two timers that run on game frame time.
 */
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Attachment.h"
#include "Weapons/Tovak_Weapon_Sender.h"

// Seconds.
static constexpr float PLAYER_RESERVE_TIME = 0.5f;
static constexpr float PLAYER_SWAP_WAIT_TIME = 0.3f; // for his machine to say which weapon comes next

bool Tovak_Weapon_System_ServerPlayer::CheckMessage( const Mireo_Message* pxMessage, uint16_t usMsgID )
{
    return MIREO_VERIFY( pxMessage, "Null message" ) && MIREO_VERIFY( pxMessage->GetMsgID() == usMsgID, "Wrong message type" );
}

// ---- Life and frame ----

void Tovak_Weapon_System_ServerPlayer::Reset()
{
    Tovak_Weapon_System_Server::Reset();
    // Both counts refer to what he had before. Left standing, an unpaid drop of 1 would refuse the
    // drop of a single new item of that type, and a spent launcher would permit one he has not
    // fired since.
    m_ausUnpaidDrops = {};
    m_iSpentLaunchers = 0;
}

void Tovak_Weapon_System_ServerPlayer::Update()
{
    // The flag is cleared before the base class updates, so items added during that update are
    // sent singly again.
    if ( std::exchange( m_bInventorySyncPending, false ) )
        SendInventory();
    if ( const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( m_uOwner ) )
        m_xJudge.Update( pxPlayer->GetPosition() );
    m_fReserveTimer = std::max( m_fReserveTimer - Mireo_Timers::GetGameFrameTime(), 0.0f );
    Tovak_Weapon_System_Server::Update();
}

void Tovak_Weapon_System_ServerPlayer::SendInventory() const
{
    const Tovak_Weapon_Sender xSender = { m_uOwner, MIREO_DEST_PLAYERS_CLIENT };
    for ( int iType = TOVAK_ITEM_NULL + 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        const Type eType{ iType };
        const uint32_t uNumber = GetNumber( eType );
        if ( uNumber == 0 || eType == TOVAK_ITEM_DOGTAG )
            continue;

        // The equipped type is tested first below, since it may also be the chosen weapon or item
        // and must not be sent as slung.
        const bool bChosen = eType == m_xInventory.GetPointerItemType( TOVAK_PTR_WEAPON ) ||
                             eType == m_xInventory.GetPointerItemType( TOVAK_PTR_ITEM );
        const Tovak_Item_Placement ePlacement = eType == GetEquippedType() ? TOVAK_PLACEMENT_EQUIP
                                                : bChosen                  ? TOVAK_PLACEMENT_SLUNG
                                                                           : TOVAK_PLACEMENT_NONE;
        if ( const Tovak_Inventory_Item* const pxItem = m_xInventory.FindItem( eType ) )
        {
            Tovak_Message_InventoryItem xState = { ePlacement, {} };
            pxItem->WriteState( xState.m_xItem );
            xSender.Send( TOVAK_MSG_INVENTORY_ITEM, xState );
        }
        else
        {
            xSender.Send( TOVAK_MSG_INVENTORY_ADD, Tovak_Message_InventoryAdd{ eType, ePlacement, uNumber } );
        }
    }
}

void Tovak_Weapon_System_ServerPlayer::OnBurstEnded()
{
    // The next burst counts from zero, so that its first shot is shown to the clients.
    m_iShotCounter = 0;
    Tovak_Weapon_System_Server::OnBurstEnded();
}

void Tovak_Weapon_System_ServerPlayer::UpdateSwapTimer( bool bReset )
{
    m_fSwapTimer = bReset ? 0.0f : m_fSwapTimer + Mireo_Timers::GetGameFrameTime();
}

// ---- Items ----

void Tovak_Weapon_System_ServerPlayer::AddItems( Type eType, uint32_t uNumber, Tovak_Item_Placement ePlacement,
                                                 int iLoadedRounds )
{
    m_xInventory.AddItems( eType, uNumber, iLoadedRounds );
    // An addition made while a sync is pending goes out with the full list, and would otherwise be
    // sent twice. Dogtags are left to SendDogtagPickup.
    if ( !m_bInventorySyncPending && eType != TOVAK_ITEM_DOGTAG )
    {
        Tovak_Weapon_Sender{ m_uOwner, MIREO_DEST_PLAYERS_CLIENT }.Send(
            TOVAK_MSG_INVENTORY_ADD, Tovak_Message_InventoryAdd{ eType, ePlacement, uNumber, iLoadedRounds } );
    }

    if ( ePlacement == TOVAK_PLACEMENT_EQUIP )
        SelectItem( eType, true );
    if ( ePlacement == TOVAK_PLACEMENT_EQUIP || ePlacement == TOVAK_PLACEMENT_SLUNG )
        ChooseInList( eType );
}

void Tovak_Weapon_System_ServerPlayer::SendDogtagPickup() const
{
    Tovak_Weapon_Sender{ m_uOwner, MIREO_DEST_PLAYERS_CLIENT }.Send(
        TOVAK_MSG_INVENTORY_ADD, Tovak_Message_InventoryAdd{ TOVAK_ITEM_DOGTAG, TOVAK_PLACEMENT_PICKED_UP, 1 } );
}

void Tovak_Weapon_System_ServerPlayer::Reserve( Type eType )
{
    // There is one slot: a second call replaces the first type and starts the time anew.
    m_eReservedType = eType;
    m_fReserveTimer = PLAYER_RESERVE_TIME;
}

void Tovak_Weapon_System_ServerPlayer::HandleItemActionMessage( const Mireo_Message* pxMessage )
{
    Tovak_Message_ItemAction xAction;
    // The type is proved valid before it serves as an index below, and the number is compared with
    // what he holds before anything is taken.
    if ( !CheckMessage( pxMessage, TOVAK_MSG_ITEM_ACTION ) ||
         !MIREO_VERIFY( pxMessage->Read( xAction ) && Tovak_Inventory::IsValidType( xAction.m_eType ), "Invalid item action" ) ||
         !MIREO_VERIFY( static_cast<uint32_t>( GetNumber( xAction.m_eType ) ) >= xAction.m_uNumber, "Too few items!" ) )
        return;

    if ( xAction.m_eAction == TOVAK_ITEM_ACTION_DROP )
    {
        // The smaller of the two is subtracted, so the unsigned count stops at 0: with 1 unpaid,
        // an action for 3 leaves 0 and doesn't wrap round.
        uint16_t& usUnpaid = m_ausUnpaidDrops[xAction.m_eType];
        usUnpaid -= std::min<uint32_t>( usUnpaid, xAction.m_uNumber );
    }
    RemoveItems( xAction.m_eType, xAction.m_uNumber, xAction.m_eAction );
}

void Tovak_Weapon_System_ServerPlayer::HandleDropMessage( const Mireo_Message* pxMessage )
{
    Tovak_Message_DropItem xDrop;
    if ( !CheckMessage( pxMessage, TOVAK_MSG_DROP_ITEM ) ||
         !MIREO_VERIFY( pxMessage->Read( xDrop ) &&
                            Tovak_Attachment::GetItemAttachmentType( xDrop.m_eType ) != TOVAK_ATTACHMENT_NULL &&
                            IsPlaceInWorld( xDrop.m_xPosition ),
                        "Invalid drop" ) )
        return;

    // Who is killed on the run goes on until his own machine hears of it. What he held lies by his body.
    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    if ( pxPlayer && pxPlayer->IsDestroyed() && !m_xJudge.WasNear( xDrop.m_xPosition ) )
        xDrop.m_xPosition = pxPlayer->GetTargetPosition();
    // The permit comes last because granting it changes the counts; a drop refused for its place
    // must not use one up.
    if ( !m_xJudge.MayReach( xDrop.m_xPosition ) ||
         !MIREO_VERIFY( TakeDropPermit( xDrop.m_eType ), "Player tried to drop an item he doesn't have" ) )
        return;

    // A rotation of zero length, or one that isn't finite, can't be normalised, so the thing is
    // laid down unrotated.
    if ( !std::isnormal( xDrop.m_xOrientation.Normalise() ) )
        xDrop.m_xOrientation = MIREO_IDENTITY_QUAT;
    DropItem( xDrop.m_eType, TakeRoundsForDrop( xDrop.m_eType, xDrop.m_iLoadedRounds ), xDrop.m_xPosition,
              xDrop.m_xOrientation.ToMatrix() );
}

bool Tovak_Weapon_System_ServerPlayer::TakeDropPermit( Type eType )
{
    if ( eType == TOVAK_ITEM_USED_LAUNCHER )
    {
        if ( m_iSpentLaunchers == 0 )
            return false;
        --m_iSpentLaunchers;
        return true;
    }

    // What is dropped but unpaid is still in the inventory. With 2 held, two drops raise the count
    // to 2 and a third is refused; an item action for one then leaves 1 unpaid of 1 held, which
    // still refuses it.
    if ( m_ausUnpaidDrops[eType] >= GetNumber( eType ) )
        return false;
    ++m_ausUnpaidDrops[eType];
    return true;
}

// His machine may have finished reloading before this half has: what it has more in the gun comes out of his pockets.
int Tovak_Weapon_System_ServerPlayer::TakeRoundsForDrop( Type eType, int iClaimed )
{
    iClaimed = std::clamp( iClaimed, 0, Tovak_Inventory::GetMagazineSize( eType ) );
    const Tovak_Weapon* const pxGun = Tovak_Inventory::IsFirearm( eType ) ? FindWeapon( eType ) : nullptr;
    if ( !pxGun || iClaimed <= pxGun->GetLoadedRounds() )
        return iClaimed;

    // With 3 loaded, 8 claimed and 4 in his pockets, the smaller of 5 and 4 is taken, and the
    // dropped gun holds 7. The drop action makes RemoveItems take the rounds without trying to use
    // them.
    const int iFromPockets = std::min( iClaimed - pxGun->GetLoadedRounds(), pxGun->GetAmmoInInventory() );
    RemoveItems( Tovak_Inventory::GetAmmoType( eType ), iFromPockets, TOVAK_ITEM_ACTION_DROP );
    return pxGun->GetLoadedRounds() + iFromPockets;
}

// ---- Questions ----

bool Tovak_Weapon_System_ServerPlayer::IsTriggerHeld() const
{
    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    return pxPlayer && pxPlayer->IsActionKeyHeld();
}

bool Tovak_Weapon_System_ServerPlayer::CanReload() const
{
    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    // Without a player entity the answer is yes, whereas IsTriggerHeld then says no.
    return !pxPlayer || !pxPlayer->IsDestroyed();
}

bool Tovak_Weapon_System_ServerPlayer::IsReserved( Type eType ) const
{
    return eType == m_eReservedType && eType != TOVAK_ITEM_NULL && m_fReserveTimer > 0.0f;
}

bool Tovak_Weapon_System_ServerPlayer::CanSwapSlung() const
{
    return !Tovak_Game_Mode::IsGameNetworked() || m_fSwapTimer > PLAYER_SWAP_WAIT_TIME;
}
