/*
 * Runs the server's side of a player's actions. At short intervals it searches for what he can do,
 * stamps the result with the network time, stores it in a ring and sends it to him. His request
 * comes back with that time, which finds the stored offer again, and the action is taken from
 * there and not from the message. Most kinds are carried out at once, but swaps and orders are
 * copied and wait for Update. Anything taken or swapped also starts a short busy time, during
 * which a flag tells which it was.
 */
#include "Interface/Tovak_Action_Manager.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_DirectorObject.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Game/Tovak_Game_Mode.h"
#include "Interface/Tovak_Action_Search.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

#include <utility>

namespace
{
using Search = Tovak_Action_Search;

// Seconds.
constexpr float ACTION_EVALUATION_INTERVAL = 0.1f;
constexpr float ACTION_REPEAT_INTERVAL = 0.5f; // of an offer that hasn't changed
constexpr float ACTION_BUSY_TIME = 0.4f;
// Counted from the time of the offer, not from his answer.
constexpr float ACTION_SWAP_TIME_LIMIT = 3.0f;

// Metres.
constexpr float ACTION_RIFLE_REACH = 6.0f;
// Decides only which line is spoken. The order itself has no such limit here.
constexpr float ACTION_HOSTAGE_NEAR = 6.0f;

// With one of these he takes all that lie around.
bool Action_IsStackable( Tovak_Item_Type eType )
{
    return Tovak_Inventory::IsAmmunition( eType ) || Tovak_Inventory::IsConsumableItem( eType );
}

bool Action_IsLyingInReach( const Tovak_ServerEntity_PickupObject& xPickup, Tovak_Item_Type eType,
                            const Tovak_ServerEntity_Player& xPlayer )
{
    return xPickup.GetItemType() == eType && xPickup.CanBePickedUp() &&
           Search::GetReachDistance( xPlayer, xPickup ) < Search::REACH;
}
}

void Tovak_Action_Manager::Update()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_fTimeSinceEvaluation += fSeconds;
    m_fTimeSinceSend += fSeconds;
    if ( m_fTimeSinceEvaluation > ACTION_EVALUATION_INTERVAL )
        UpdateOffer();

    // Requests only store swaps and orders; these calls act on them, whether or not an offer was
    // evaluated in this frame.
    UpdatePendingSwap();
    UpdatePendingOrder();
    CollectRifle();

    m_fBusyTime = std::max( m_fBusyTime - fSeconds, 0.0f );
    // Both flags live exactly as long as the busy time.
    if ( m_fBusyTime == 0.0f )
        m_bTook = m_bSwapped = false;
}

void Tovak_Action_Manager::UpdateOffer()
{
    m_fTimeSinceEvaluation = 0.0f;
    // The dogtags are collected before the search, which then sees what is left.
    if ( Tovak_Game_Mode::IsGameNetworked() )
        CollectDogtags();

    const Tovak_Action_Offer xOffer = Search( m_xOwner ).FindOffer();
    // An empty offer is sent as well when it differs from the last, which is how his machine
    // learns that an action is gone. The repeat is tested only at an evaluation, so it comes
    // somewhat later than its interval.
    if ( !xOffer.IsSameAs( GetOffer() ) || m_fTimeSinceSend > ACTION_REPEAT_INTERVAL )
        SendOffer( xOffer );
}

void Tovak_Action_Manager::SendOffer( Tovak_Action_Offer xOffer )
{
    m_fTimeSinceSend = 0.0f;
    xOffer.m_fTimestamp = Mireo_Timers::GetNetworkTime();
    // Requests name an offer by its time alone, so two with the same time couldn't be told apart.
    MIREO_ASSERT( xOffer.m_fTimestamp != GetOffer().m_fTimestamp, "Duplicate timestamp" );
    // The oldest offer is overwritten, and a late request for it will no longer be found.
    m_iLastUsedElement = ( m_iLastUsedElement + 1 ) % TOVAK_MAX_NUMBER_ACTIONS;
    m_axActionServer[m_iLastUsedElement] = xOffer;

    Mireo_Network::SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_ACTION_OFFER, xOffer ), MIREO_DEST_PLAYERS_CLIENT,
                                 m_xOwner.GetGuid() );
}

void Tovak_Action_Manager::UpdatePendingSwap()
{
    if ( m_xPendingSwap.IsEmpty() )
        return;

    Tovak_Weapon_System& xWeapons = m_xOwner.GetPlayerWeaponSystem();
    const bool bTooLate = Mireo_Timers::GetNetworkTime() - m_xPendingSwap.m_fTimestamp > ACTION_SWAP_TIME_LIMIT;
    // The swap waits here until the last of the item given up has left his inventory. If he still
    // has it when an offer stamped 100.0 reaches 103.1, the swap is dropped.
    if ( !bTooLate && xWeapons.GetNumber( m_xPendingSwap.m_eOtherItem ) > 0 )
        return;

    // Taken out before the attempt, so a swap that fails isn't tried again in the next frame.
    const Tovak_Action_Offer xSwap = std::exchange( m_xPendingSwap, {} );
    const Tovak_Action_Type eType = xSwap.m_aeTypes[TovakActionClass_Item];
    const uint32_t uTarget = xSwap.m_auTargets[TovakActionClass_Item];
    const bool bWithBody = eType == TovakAction_SwapHeldWithBody || eType == TovakAction_SwapSlungWithBody;
    if ( bTooLate || !( bWithBody ? m_xOwner.SearchBodyByGuid( uTarget, xSwap.m_eItem, false ) : m_xOwner.PickUp( uTarget ) ) )
        return;

    const bool bIntoHands = eType == TovakAction_SwapHeldForPickup || eType == TovakAction_SwapHeldWithBody;
    // A swap for the slung weapon leaves his hands as they are.
    if ( bIntoHands )
        xWeapons.SelectItem( xSwap.m_eItem, false );
    NoteIf( true, bIntoHands ? m_bSwapped : m_bTook );
}

// The hostage sees the order in this frame, or not at all.
void Tovak_Action_Manager::UpdatePendingOrder()
{
    // Cleared on each update, so that one order raises it for a single frame.
    m_xOwner.m_bHostageSlotSwap = false;
    const Tovak_Action_Type eOrder = std::exchange( m_xPendingOrder, {} ).m_aeTypes[TovakActionClass_Action];
    if ( eOrder == TovakAction_None )
        return;

    // A filled second slot means that someone is following already.
    const bool bFollows = m_xOwner.m_uSecondHostageGuid != MIREO_GUID_UNREGISTERED;
    const bool bToWait = eOrder == TovakAction_OrderHostageToWait || eOrder == TovakAction_OrderFriendToWait;
    const uint32_t uHostage = bToWait ? m_xOwner.m_uSecondHostageGuid : m_xOwner.m_uHostageGuid;
    // To follow needs a hostage in the first slot and an empty second one; to wait needs a filled
    // second slot. With someone already following, another order to follow compares true with
    // false and isn't given.
    const bool bGiven = m_xOwner.m_bHostageSlotSwap = uHostage != MIREO_GUID_UNREGISTERED && bFollows == bToWait;

    const Tovak_ServerEntity_Human* const pxHostage = Tovak_ServerEntity_Human::FindByGuid( uHostage );
    // Distance matters only for the friend's lines. An order given from further away still swaps
    // the slots, but he says that nobody is near.
    const bool bHeard =
        bGiven && pxHostage && ( pxHostage->GetPosition() - m_xOwner.GetPosition() ).Magnitude() <= ACTION_HOSTAGE_NEAR;
    if ( eOrder == TovakAction_OrderFriendToFollow )
        Tovak_AI_Speech::SayScripted( bHeard ? TOVAK_LINE_ORDER_GIVEN : TOVAK_LINE_ORDER_NOBODY_NEAR, m_xOwner.GetGuid() );
    else if ( eOrder == TovakAction_OrderFriendToWait )
        Tovak_AI_Speech::SayScripted( bHeard ? TOVAK_LINE_SECOND_ORDER_GIVEN : TOVAK_LINE_SECOND_ORDER_NOBODY_NEAR,
                                      m_xOwner.GetGuid() );
    else if ( eOrder == TovakAction_OrderHostageToFollow && bGiven )
        Tovak_AI_Speech::SayScripted( TOVAK_LINE_TAKEN_ALONG, m_xOwner.GetGuid() );
}

// A marksman is never left without a scope while one lies near.
void Tovak_Action_Manager::CollectRifle()
{
    const Tovak_Weapon_System& xWeapons = m_xOwner.GetPlayerWeaponSystem();
    // The whole rifle group is looked at, so a scoped rifle counts even if it isn't the weapon in
    // his hands.
    if ( Tovak_Inventory::IsScopedRifle( xWeapons.GetHeldItemOfGroup( TOVAK_ITEM_SPRINGFIELD ) ) || m_xOwner.IsDying() ||
         m_xOwner.IsInactive() )
        return;

    Tovak_ServerEntity_PickupObject* pxNearest = nullptr;
    // Starting from the reach makes one comparison do for both tests: a rifle at 6 metres or more
    // can never become the nearest.
    float fNearest = ACTION_RIFLE_REACH;
    Tovak_ServerEntity_PickupObject::s_xPickupList.ForEach( [&]( Tovak_ServerEntity_PickupObject& xPickup ) {
        if ( !Tovak_Inventory::IsScopedRifle( xPickup.GetItemType() ) || !xPickup.CanBePickedUp() )
            return;
        if ( const float fDistance = Search::GetReachDistance( m_xOwner, xPickup ); fDistance < fNearest )
        {
            fNearest = fDistance;
            pxNearest = &xPickup;
        }
    } );
    NoteIf( pxNearest && pxNearest->CollectBy( m_xOwner ), m_bTook );
}

void Tovak_Action_Manager::CollectDogtags()
{
    if ( !Search( m_xOwner ).CanTakeItems() )
        return;

    Tovak_ServerEntity_PickupObject::s_xPickupList.ForEach( [&]( Tovak_ServerEntity_PickupObject& xPickup ) {
        // A tag that can't be collected passes false, which leaves an earlier success in the same
        // loop standing.
        NoteIf( Action_IsLyingInReach( xPickup, TOVAK_ITEM_DOGTAG, m_xOwner ) && m_xOwner.CollectDogtag( &xPickup ), m_bTook );
    } );
}

bool Tovak_Action_Manager::HandleRequest( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage && pxMessage->GetMsgID() == TOVAK_MSG_ACTION_REQUEST, "Wrong message type" ) )
        return false;

    Tovak_Action_Request xRequest;
    // The message was of the right type, so it counts as handled even when it can't be read.
    if ( !MIREO_VERIFY( pxMessage->Read( xRequest ), "No data" ) )
        return true;

    // The offer may be from before he fell.
    const Tovak_Action_Offer* const pxOffer = FindOffer( xRequest.m_fTimestamp );
    if ( MIREO_VERIFY( pxOffer, "Couldn't find server action" ) && !m_xOwner.IsDying() )
        CarryOut( *pxOffer, xRequest.m_eClass, xRequest.m_bHeld );
    return true;
}

const Tovak_Action_Offer* Tovak_Action_Manager::FindOffer( float fTimestamp ) const
{
    const auto xFound = std::ranges::find( m_axActionServer, fTimestamp, &Tovak_Action_Offer::m_fTimestamp );
    // The latest offer is tried first, then the ring. Exact comparison of floats works because the
    // request returns the very value that was sent. The pointer leads into storage that later
    // offers reuse, so whatever has to outlast the call must be copied.
    return GetOffer().m_fTimestamp == fTimestamp ? &GetOffer() : xFound != m_axActionServer.end() ? &*xFound : nullptr;
}

void Tovak_Action_Manager::CarryOut( const Tovak_Action_Offer& xOffer, Tovak_Action_Class eClass, bool bHeld )
{
    const uint32_t uTarget = xOffer.m_auTargets[eClass];
    switch ( Tovak_Action_Info::Get( xOffer.m_aeTypes[eClass] ).m_eKind )
    {
    case Tovak_Action_Info::KIND_NULL: MIREO_FAIL( "Null item-action type" ); break;
    case Tovak_Action_Info::KIND_ATTACH: m_xOwner.RequestAttachToDirector( uTarget, bHeld ); break;
    case Tovak_Action_Info::KIND_DETACH: m_xOwner.RequestDetachFromDirector( uTarget, bHeld ); break;
    // Copied whole, since the stored offer may be overwritten before Update gets to it. A newer
    // order replaces one that still waits.
    case Tovak_Action_Info::KIND_ORDER: m_xPendingOrder = xOffer; break;
    case Tovak_Action_Info::KIND_PICK_UP: NoteIf( PickUp( uTarget, xOffer.m_eItem ), m_bTook ); break;
    // Nothing is exchanged yet. UpdatePendingSwap does that once the other item is gone.
    case Tovak_Action_Info::KIND_SWAP: m_xPendingSwap = xOffer; break;
    case Tovak_Action_Info::KIND_TAKE_FROM_BODY:
        // No particular item is named here, whereas a swap with a body asks for the offered one.
        NoteIf( m_xOwner.SearchBodyByGuid( uTarget, TOVAK_ITEM_NULL, false ), m_bTook );
        break;
    case Tovak_Action_Info::KIND_TAKE_AMMO: NoteIf( m_xOwner.TakeAmmoFromWeapon( uTarget ), m_bTook ); break;
    case Tovak_Action_Info::KIND_SEARCH_BODY: StartCorpseSearch( uTarget ); break;
    }
}

bool Tovak_Action_Manager::PickUp( uint32_t uTarget, Tovak_Item_Type eItem )
{
    // Only the offered object decides the result; the extras below can't turn a success into a
    // failure.
    if ( !m_xOwner.PickUp( uTarget ) )
        return false;

    bool bGoOn = Action_IsStackable( eItem );
    const auto fnTakeToo = [&]( uint32_t uGuid ) {
        // Once false it stays false, so the first refusal or a full load ends the taking, though
        // the loops run on. With a limit of 4 and 2 carried, two more single items are taken, and
        // then 4 < 4 fails.
        bGoOn = bGoOn && m_xOwner.GetPlayerWeaponSystem().GetNumber( eItem ) < Tovak_Inventory::GetMaxCarry( eItem ) &&
                m_xOwner.PickUp( uGuid );
    };
    Tovak_ServerEntity_PickupObject::s_xPickupList.ForEach( [&]( const Tovak_ServerEntity_PickupObject& xPickup ) {
        if ( Action_IsLyingInReach( xPickup, eItem, m_xOwner ) )
            fnTakeToo( xPickup.GetGuid() );
    } );
    // Explosives can also lie about as projectiles, which are kept in a list of their own.
    Tovak_ServerEntity_ProjectileObject::s_xProjectileList.ForEach( [&]( const Tovak_ServerEntity_ProjectileObject& xObject ) {
        if ( Search::IsLyingExplosive( xObject ) && xObject.GetPickupItemType() == eItem &&
             Search::GetReachDistance( m_xOwner, xObject ) < Search::REACH )
            fnTakeToo( xObject.GetGuid() );
    } );
    return true;
}

void Tovak_Action_Manager::StartCorpseSearch( uint32_t uBody )
{
    const Tovak_ServerEntity_Human* const pxBody = Tovak_ServerEntity_Human::FindByGuid( uBody );
    if ( !MIREO_VERIFY( !m_xOwner.IsLocked(), "Already being directed" ) || !pxBody )
        return;

    using Owner = Tovak_ServerEntity_DirectorObject;
    Owner* const pxSearch = Owner::Create( Owner::KIND_CORPSE_SEARCH, uBody, pxBody->GetPosition() );
    // If he can't be attached, the new director has nobody to serve and is removed again.
    if ( pxSearch && !MIREO_VERIFY( m_xOwner.RequestAttachToDirector( pxSearch->GetGuid(), 1 ),
                                    "Failed to attach player to corpse search director" ) )
        pxSearch->MarkForDeletion();
    // Ends the busy time of an earlier pickup at once, so that it doesn't run on into the search.
    m_fBusyTime = 0.0f;
    m_bTook = m_bSwapped = false;
}

// Callers pass the action itself as the first argument, so it has already been carried out when
// this runs. The second is the flag to raise, either for taking or for swapping.
void Tovak_Action_Manager::NoteIf( bool bDone, bool& bWhat )
{
    if ( !bDone )
        return;
    bWhat = true;
    // Restarted and not added to, so several pickups in one frame still give 0.4 seconds.
    m_fBusyTime = ACTION_BUSY_TIME;
}
