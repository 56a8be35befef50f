/*
 * Fills one offer with up to three things a player can do: an action from a director or a hostage,
 * an item to take, and a body to search. FindOffer settles the action first and then goes through
 * bodies, pickups, explosives and dog tags. The item searches share m_fNearest and the item slot
 * of m_xOffer, so a later find replaces an earlier one only if it is nearer. Neither is reset at
 * the start, so each search needs a fresh object.
 */
#include "Interface/Tovak_Action_Search.h"

#include "Core/Mireo_LOS.h"
#include "Director/Tovak_Director_CorpseSearch.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
// Below 1, so that a difference in height counts for less than the same distance along the ground.
constexpr float SEARCH_HEIGHT_WEIGHT = 0.7f;
// Used in place of REACH when a team mate is looked for ahead of everything else.
constexpr float SEARCH_TEAM_MATE_REACH = 1.0f;
// An explosive that moves faster than this is not offered.
constexpr float SEARCH_RESTING_SPEED = 0.05f;

// Metres.
constexpr float SEARCH_STOOPING_HEIGHT = 0.5f;
constexpr float SEARCH_BENDING_HEIGHT = 1.2f; // over what is lower
constexpr float SEARCH_LYING_HEIGHT = 0.2f;   // of what his hand goes for
constexpr float SEARCH_WALL_MARGIN = 0.3f;    // a thing that lies against a wall, or partly in the ground, is before it

bool Search_NeedsHimUpright( Tovak_Action_Type eAction )
{
    // The first test is a range, so it relies on the order of the enum: what is put between
    // PickUpCorpse and DropWounded counts as needing him upright.
    return ( eAction >= TovakAction_PickUpCorpse && eAction <= TovakAction_DropWounded ) || eAction == TovakAction_Mount ||
           eAction == TovakAction_Dismount;
}

// With one of these in his hand he can't shoulder a body.
bool Search_IsLiveExplosive( Tovak_Item_Type eType )
{
    // A smoke grenade is let through, so it doesn't stop him from taking up a body.
    return Tovak_Inventory::IsThrownFromHand( eType ) && eType != TOVAK_ITEM_SMOKE_GRENADE;
}

// Nobody reaches into a closed vehicle, or to a man whom a director has elsewhere.
bool Search_IsAccessible( const Tovak_ServerEntity_Human& xBody )
{
    const Tovak_Director* const pxDirector = xBody.GetLeadingDirector();
    if ( !pxDirector )
        return true;

    // The vehicle is found through the director, whose owner it is. If no owner is found, the
    // vehicle counts as open.
    const Tovak_ServerEntity_PhysicalObject* const pxOwner =
        Tovak_ServerEntity_PhysicalObject::FindByGuid( pxDirector->GetOwnerGuid() );
    const bool bClosed = pxOwner && ( pxOwner->IsTank() || pxOwner->IsTruck() || pxOwner->IsTrain() || pxOwner->IsHalftrack() ||
                                      pxOwner->IsTaxiPlane() || pxOwner->IsLauncher() || pxOwner->IsArmouredCar() );
    // A body with a director is in reach only in an open vehicle. One whom a director leads
    // outside a vehicle fails on the first half.
    return xBody.m_bInVehicle && !bClosed;
}

bool Search_IsSearchable( const Tovak_ServerEntity_Human& xBody, const Tovak_ServerEntity_Player& xPlayer )
{
    // The test for a weapon system lets SearchBodies use it without asking again. The body on his
    // own shoulder is left out by its guid.
    return ( xBody.IsDestroyed() || xBody.IsWounded() ) && !xBody.IsInactive() && xBody.GetWeaponSystem() &&
           xBody.GetGuid() != xPlayer.m_uCarriedCorpseGuid && Search_IsAccessible( xBody );
}

// Nobody reaches through a wall or a floor; but over sandbags, and under a table.
bool Search_IsBehindWall( const Tovak_ServerEntity_Player& xPlayer, const Mireo_Vector_3& xThing )
{
    // The ray stops 0.3 short of its end: for a thing 1.5 away, 1.2 is tested. At 0.3 or less
    // nothing can be in the way. Only the static world blocks, not other objects.
    const auto fnIsBlocked = [&]( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ) {
        Mireo_LOS_InputData xWay = Mireo_LOS_InputData::Between( xFrom, xTo, xPlayer.GetGuid() );
        xWay.m_fMaxLength -= SEARCH_WALL_MARGIN;
        return xWay.m_fMaxLength > 0.0f && Mireo_LOS::TestStaticLOS( xWay ).m_bHitWorld;
    };
    // Heights are subtracted here, so a smaller y is higher up. The target is lifted a little off
    // the thing's own position, and the hip and chest are lifted from the player's.
    const Mireo_Vector_3 xTarget = xThing - Mireo_Vector_3{ 0.0f, SEARCH_LYING_HEIGHT, 0.0f };
    const Mireo_Vector_3 xHip = xPlayer.GetPosition() - Mireo_Vector_3{ 0.0f, SEARCH_STOOPING_HEIGHT, 0.0f };
    const Mireo_Vector_3 xChest = xPlayer.GetPosition() - Mireo_Vector_3{ 0.0f, SEARCH_BENDING_HEIGHT, 0.0f };
    const Mireo_Vector_3 xAbove = { xTarget.x, xChest.y, xTarget.z };
    // All three ways must be blocked: straight from the head, straight from the hip, and level
    // from the chest to a point above the thing and then down. The last is open only if both its
    // parts are. A clear line from the head ends the test after one ray, and four is the most it
    // takes.
    return fnIsBlocked( xPlayer.GetHeadPosition(), xTarget ) && fnIsBlocked( xHip, xTarget ) &&
           ( fnIsBlocked( xChest, xAbove ) || fnIsBlocked( xAbove, xTarget ) );
}

// Calls fnIsIt( Tovak_Item_Type ) for what a body has, of the consumables or else of the rest, until it answers true.
template <class Test> Tovak_Item_Type Search_FindOnBody( const Tovak_Weapon_System& xBody, bool bConsumable, Test&& fnIsIt )
{
    // Goes by type number, so of several items that pass, the one that comes first in the enum is
    // offered, not the best.
    for ( int iType = TOVAK_ITEM_NULL + 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        const Tovak_Item_Type eType{ iType };
        if ( Tovak_Inventory::IsConsumableItem( eType ) == bConsumable &&
             Tovak_Action_Search::GetCountOnBody( xBody, eType ) > 0 && fnIsIt( eType ) )
            return eType;
    }
    return TOVAK_ITEM_NULL;
}
}

// For a thing 1 aside and 1 lower the result is the root of 1 + 0.49, about 1.22, where the plain
// distance would be 1.41.
float Tovak_Action_Search::GetReachDistance( const Tovak_ServerEntity_PhysicalObject& xFrom,
                                             const Tovak_ServerEntity_PhysicalObject& xTo )
{
    Mireo_Vector_3 xWay = xTo.GetPosition() - xFrom.GetPosition();
    xWay.y *= SEARCH_HEIGHT_WEIGHT;
    return xWay.Magnitude();
}

float Tovak_Action_Search::GetBodyDistance( const Tovak_ServerEntity_Player& xPlayer, const Tovak_ServerEntity_Actor& xBody )
{
    return ( xBody.GetPosition() - xPlayer.GetPosition() ).Magnitude();
}

bool Tovak_Action_Search::IsPresent( const Tovak_ServerEntity_PhysicalObject& xObject )
{
    return !xObject.IsDestroyed() && !xObject.IsInactive() && !xObject.IsMarkedForDeletion();
}

bool Tovak_Action_Search::IsLyingExplosive( const Tovak_ServerEntity_ProjectileObject& xObject )
{
    // The dynamic object is tested before its velocity is read. An object with no pickup type
    // can't be taken, even at rest.
    return IsPresent( xObject ) && xObject.GetPickupItemType() != TOVAK_ITEM_NULL && xObject.GetDynamicObject() &&
           xObject.GetDynamicObject()->GetVelocity().Magnitude() <= SEARCH_RESTING_SPEED;
}

// A soldier's endless supply is one magazine that he never gives away. Helmets and hands are no loot.
int Tovak_Action_Search::GetCountOnBody( const Tovak_Weapon_System& xBody, Tovak_Item_Type eType )
{
    if ( eType == TOVAK_ITEM_HELMET || eType == TOVAK_ITEM_EMPTYHANDS )
        return 0;

    // With a magazine of 30 and an endless supply, 45 rounds leave 15 to take, and 30 or fewer
    // leave none. A magazine size of 1 or less takes nothing off, so single items count in full.
    const int iMagazine = Tovak_Inventory::GetAmmoMagazineSize( eType );
    return std::max( xBody.GetNumber( eType ) - ( iMagazine > 1 && xBody.HasUnlimitedSupply( eType ) ? iMagazine : 0 ), 0 );
}

int Tovak_Action_Search::GetRoundsIn( const Tovak_ServerEntity_PickupObject& xPickup )
{
    // A negative count stands for a full magazine, while 0 is a gun that is really empty.
    return xPickup.GetLoadedRounds() < 0 ? Tovak_Inventory::GetMagazineSize( xPickup.GetItemType() ) : xPickup.GetLoadedRounds();
}

Tovak_Action_Search::Tovak_Action_Search( const Tovak_ServerEntity_Player& xPlayer )
    : m_xPlayer( xPlayer ), m_xWeapons( xPlayer.GetPlayerWeaponSystem() )
{
}

// Of the items the nearest is offered; of two as near, the one found first.
Tovak_Action_Offer Tovak_Action_Search::FindOffer()
{
    // Acting and taking are asked separately, because a player led by a director may still act but
    // is offered no items.
    if ( CanAct() )
        FindAction();
    if ( CanTakeItems() )
    {
        // Bodies have to come first: SearchBodies may set m_fNearest back to REACH, which would
        // throw away the distance of an earlier find.
        SearchBodies();
        SearchPickups();
        SearchExplosives();
        if ( Tovak_Game_Mode::IsGameNetworked() )
            SearchDogtags();
    }
    return m_xOffer;
}

bool Tovak_Action_Search::CanAct() const
{
    return !m_xPlayer.IsDying() && !m_xPlayer.m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_LAYING_WIRE );
}

bool Tovak_Action_Search::CanTakeItems() const
{
    return CanAct() && !m_xPlayer.GetLeadingDirector() &&
           !m_xPlayer.m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_NO_ITEM_OFFERS );
}

// ---- Actions ----

void Tovak_Action_Search::FindAction()
{
    const Tovak_Director* const pxLeader = m_xPlayer.GetLeadingDirector();
    // What he is already engaged in comes first: his leading director, then the body he carries,
    // then whatever locks him. The first that is set ends the method, even if its director has no
    // action for him, so nothing new is offered meanwhile.
    for ( const uint32_t uOwner : { pxLeader ? pxLeader->GetOwnerGuid() : MIREO_GUID_UNREGISTERED, m_xPlayer.m_uCarriedCorpseGuid,
                                    m_xPlayer.m_uLockingGuid } )
    {
        if ( uOwner != MIREO_GUID_UNREGISTERED )
            return AskDirector( uOwner, false );
    }

    // In a cooperative game a team mate close by goes before a hostage order, and that goes before
    // other directors within REACH.
    const uint32_t uTeamMate =
        Tovak_Game_Mode::IsGameCoop() ? FindDirectorOwner( SEARCH_TEAM_MATE_REACH, true ) : MIREO_GUID_UNREGISTERED;
    if ( uTeamMate != MIREO_GUID_UNREGISTERED )
        AskDirector( uTeamMate, true );
    else if ( !FindHostageOrder() )
        AskDirector( FindDirectorOwner( REACH, false ), true );
}

void Tovak_Action_Search::AskDirector( uint32_t uOwner, bool bFree )
{
    // The guid may belong to nobody, as when FindDirectorOwner has found nothing. Then there is no
    // action and the offer stays as it was.
    const Tovak_ServerEntity_PhysicalObject* const pxOwner = Tovak_ServerEntity_PhysicalObject::FindByGuid( uOwner );
    const Tovak_Director* const pxDirector = pxOwner ? pxOwner->GetDirector() : nullptr;
    const Tovak_Action_Type eAction = pxDirector ? pxDirector->GetAction( bFree ) : TovakAction_None;
    const bool bHandsFull =
        Search_IsLiveExplosive( m_xWeapons.GetEquippedType() ) || m_xPlayer.m_abBehaviourFlag[TOVAK_BEHAVIOUR_ROCK_RAISED];
    // Full hands rule out picking up a body and no other action.
    if ( eAction == TovakAction_None || ( eAction == TovakAction_PickUpCorpse && bHandsFull ) )
        return;

    m_xOffer.m_aeTypes[TovakActionClass_Action] = eAction;
    m_xOffer.m_auTargets[TovakActionClass_Action] = uOwner;
}

// The nearest whose director is free, and has something for him.
uint32_t Tovak_Action_Search::FindDirectorOwner( float fReach, bool bPlayersOnly ) const
{
    // A player lying down isn't offered what needs him upright, except when only team mates are
    // looked for.
    const bool bLying = m_xPlayer.GetPosture() == TOVAK_HUMAN_POSTURE_PRONE && !bPlayersOnly;
    uint32_t uNearest = MIREO_GUID_UNREGISTERED;
    Tovak_ServerEntity_PhysicalObject::s_xGameObjectList.ForEach( [&]( const Tovak_ServerEntity_PhysicalObject& xObject ) {
        // He is left out himself, or he would be the nearest at a distance of 0.
        if ( !xObject.GetDynamicObject() || xObject.IsInactive() || xObject.IsMarkedForDeletion() || &xObject == &m_xPlayer )
            return;
        const float fDistance = GetReachDistance( m_xPlayer, xObject );
        // The cheap tests come before the director is asked. At an equal distance the object found
        // first stays.
        if ( fDistance >= fReach || ( bPlayersOnly && !xObject.HasObjectFlag( xObject.OBJECT_PLAYER ) ) )
            return;

        const Tovak_Director* const pxDirector = xObject.GetDirector();
        const Tovak_Action_Type eAction = pxDirector && !pxDirector->IsBusy() ? pxDirector->GetAction( true ) : TovakAction_None;
        // The director is known to be there, since without one the action would be None.
        if ( eAction != TovakAction_None && !( bLying && Search_NeedsHimUpright( eAction ) ) &&
             pxDirector->IsInReachOf( m_xPlayer ) )
        {
            // The reach shrinks only after all the tests. If it shrank earlier, a near object with
            // nothing to offer would hide a farther one that has something.
            fReach = fDistance;
            uNearest = xObject.GetGuid();
        }
    } );
    return uNearest;
}

bool Tovak_Action_Search::FindHostageOrder()
{
    // A registered second guid means that someone follows him already, so the order is to wait.
    // Otherwise the first guid gives the one who can be told to follow. If both are set, the
    // second wins.
    const bool bFollows = m_xPlayer.m_uSecondHostageGuid != MIREO_GUID_UNREGISTERED;
    const uint32_t uHostage = bFollows ? m_xPlayer.m_uSecondHostageGuid : m_xPlayer.m_uHostageGuid;
    if ( uHostage == MIREO_GUID_UNREGISTERED )
        return false;

    const Tovak_ServerEntity_Actor* const pxHostage = Tovak_ServerEntity_Actor::FindByGuid( uHostage );
    // If the actor is no longer found, the offer falls back to the wording for a hostage.
    if ( pxHostage && pxHostage->m_abAIFlag[TOVAK_AIFLAG_ESCORT] )
        m_xOffer.m_aeTypes[TovakActionClass_Action] = bFollows ? TovakAction_OrderFriendToWait : TovakAction_OrderFriendToFollow;
    else
        m_xOffer.m_aeTypes[TovakActionClass_Action] =
            bFollows ? TovakAction_OrderHostageToWait : TovakAction_OrderHostageToFollow;
    m_xOffer.m_auTargets[TovakActionClass_Action] = uHostage;
    return true;
}

// ---- Items ----

void Tovak_Action_Search::SearchBodies()
{
    const Tovak_ServerEntity_Human* pxBody = nullptr;
    Tovak_ServerEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ServerEntity_Human& xHuman ) {
        // Players are left to SearchDogtags. IsNearest has to be the last test because it notes
        // the distance when it succeeds, and an unsuitable body would then hide a suitable one.
        if ( !xHuman.IsPlayer() && Search_IsSearchable( xHuman, m_xPlayer ) &&
             IsNearest( GetBodyDistance( m_xPlayer, xHuman ), xHuman ) )
            pxBody = &xHuman;
    } );
    if ( !pxBody )
        return;

    // A body that has nothing for him doesn't hide the weapon that has fallen beside it.
    const Tovak_Weapon_System& xLoot = *pxBody->GetWeaponSystem();
    // The reset is harmless only because no other item has been looked at yet.
    if ( !OfferFromBody( xLoot, pxBody->GetGuid() ) )
        m_fNearest = REACH;

    // Asks about a single piece, as it only matters whether there is room for any. A dog tag has a
    // rule of its own.
    const auto fnIsWanted = [&]( Tovak_Item_Type eType ) {
        return eType == TOVAK_ITEM_DOGTAG ? m_xPlayer.CanCollectDogtag( pxBody ) : m_xWeapons.GetPickupAmount( eType, 1 ) > 0;
    };
    // Consumables are reached by searching and the rest through the item slot. Each slot has its
    // own target, so he may be offered a search of this body together with a weapon that lies
    // nearer.
    if ( !m_xPlayer.IsLocked() && Search_FindOnBody( xLoot, true, fnIsWanted ) != TOVAK_ITEM_NULL &&
         Tovak_Director_CorpseSearch::CanBegin( m_xPlayer, *pxBody ) )
    {
        m_xOffer.m_aeTypes[TovakActionClass_Special] = TovakAction_SearchBody;
        m_xOffer.m_auTargets[TovakActionClass_Special] = pxBody->GetGuid();
    }
}

bool Tovak_Action_Search::OfferFromBody( const Tovak_Weapon_System& xBody, uint32_t uBody )
{
    const auto fnCanTake = [&]( Tovak_Item_Type eType ) {
        return m_xWeapons.GetPickupAmount( eType, GetCountOnBody( xBody, eType ) ) > 0;
    };
    // The type itself is the condition, which relies on TOVAK_ITEM_NULL being 0. Something he can
    // simply take goes before any swap.
    if ( const Tovak_Item_Type eType = Search_FindOnBody( xBody, false, fnCanTake ) )
    {
        OfferItem( TovakAction_TakeFromBody, uBody, eType, TOVAK_ITEM_NULL, xBody.GetLoadedRoundsOf( eType ) );
        return true;
    }

    // He must have something two-handed of the same group to give up. For a gun of the same type
    // he is offered a swap only if the other is better loaded.
    const auto fnCanSwap = [&]( Tovak_Item_Type eType ) {
        const Tovak_Item_Type eOwn = m_xWeapons.GetHeldItemOfGroup( eType );
        return Tovak_Inventory::IsTwoHandedItem( eOwn ) && Tovak_Inventory::GetMaxCarry( eType ) > 0 &&
               ( eOwn != eType || IsBetterLoaded( eType, xBody.GetLoadedRoundsOf( eType ) ) );
    };
    const Tovak_Item_Type eType = Search_FindOnBody( xBody, false, fnCanSwap );
    if ( eType == TOVAK_ITEM_NULL )
        return false;

    const Tovak_Item_Type eOwn = m_xWeapons.GetHeldItemOfGroup( eType );
    // The player's machine checks again that the item is still in his hands, or still slung, so
    // this choice has to match where it is now.
    OfferItem( eOwn == m_xWeapons.GetEquippedType() ? TovakAction_SwapHeldWithBody : TovakAction_SwapSlungWithBody, uBody, eType,
               eOwn, xBody.GetLoadedRoundsOf( eType ) );
    return true;
}

// Ammunition first: where he could have either, he is offered that.
void Tovak_Action_Search::SearchPickups()
{
    // Two passes over the same list. A gun that suits both passes has the same distance in the
    // second, and IsNearest refuses a tie, so the ammunition stays. A gun that lies nearer still
    // replaces it.
    for ( const bool bAmmo : { true, false } )
    {
        Tovak_ServerEntity_PickupObject::s_xPickupList.ForEach( [&]( const Tovak_ServerEntity_PickupObject& xPickup ) {
            if ( !IsPresent( xPickup ) || !xPickup.CanBePickedUp() || !( bAmmo ? CanTakeAmmo( xPickup ) : CanTake( xPickup ) ) ||
                 !IsNearest( GetReachDistance( m_xPlayer, xPickup ), xPickup ) )
                return;

            const Tovak_Item_Type eType = xPickup.GetItemType();
            // The item offered is the ammunition, not the gun, but the target is the gun that it
            // comes from.
            if ( bAmmo )
                OfferItem( TovakAction_TakeAmmo, xPickup.GetGuid(), Tovak_Inventory::GetAmmoType( eType ), TOVAK_ITEM_NULL, 0 );
            else
                OfferPickup( xPickup.GetGuid(), eType, GetRoundsIn( xPickup ) );
        } );
    }
}

void Tovak_Action_Search::SearchExplosives()
{
    Tovak_ServerEntity_ProjectileObject::s_xProjectileList.ForEach( [&]( const Tovak_ServerEntity_ProjectileObject& xObject ) {
        // Passes 0 rounds, as the count is meant for firearms.
        if ( IsLyingExplosive( xObject ) && GetRoomFor( xObject.GetPickupItemType() ) > 0 &&
             IsNearest( GetReachDistance( m_xPlayer, xObject ), xObject ) )
            OfferPickup( xObject.GetGuid(), xObject.GetPickupItemType(), 0 );
    } );
}

void Tovak_Action_Search::SearchDogtags()
{
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xOther ) {
        // From another player nothing but the dog tag is offered, and there is no search of his
        // body.
        if ( Search_IsSearchable( xOther, m_xPlayer ) && m_xPlayer.CanCollectDogtag( &xOther ) &&
             IsNearest( GetBodyDistance( m_xPlayer, xOther ), xOther ) )
            OfferItem( TovakAction_TakeFromBody, xOther.GetGuid(), TOVAK_ITEM_DOGTAG, TOVAK_ITEM_NULL, 0 );
    } );
}

bool Tovak_Action_Search::IsNearest( float fDistance, const Tovak_ServerEntity_PhysicalObject& xThing )
{
    // Comes before the rays, which cost more. Equal distances fail, which keeps the first find.
    if ( !( fDistance < m_fNearest ) )
        return false;
    // A body gets a second chance at its target position, so that one whose own position is
    // blocked can still be reached there.
    const Tovak_ServerEntity_Human* const pxBody = Tovak_ServerEntity_Human::FindByGuid( xThing.GetGuid() );
    if ( Search_IsBehindWall( m_xPlayer, xThing.GetPosition() ) &&
         !( pxBody && !Search_IsBehindWall( m_xPlayer, pxBody->GetTargetPosition() ) ) )
        return false;
    // Success changes the limit for all later finds, so a caller should ask this last and then
    // make an offer, or set the limit back.
    m_fNearest = fDistance;
    return true;
}

void Tovak_Action_Search::OfferItem( Tovak_Action_Type eAction, uint32_t uTarget, Tovak_Item_Type eItem, Tovak_Item_Type eOther,
                                     int iRounds )
{
    // All the fields of the slot are written together, so nothing of an earlier find, such as its
    // other item, is left behind.
    m_xOffer.m_aeTypes[TovakActionClass_Item] = eAction;
    m_xOffer.m_auTargets[TovakActionClass_Item] = uTarget;
    m_xOffer.m_eItem = eItem;
    m_xOffer.m_eOtherItem = eOther;
    // Anything but a firearm gets 0, whatever the caller passes, and the prompt adds a count only
    // for firearms.
    m_xOffer.m_usAmount = static_cast<uint16_t>( Tovak_Inventory::IsFirearm( eItem ) ? iRounds : 0 );
}

void Tovak_Action_Search::OfferPickup( uint32_t uTarget, Tovak_Item_Type eItem, int iRounds )
{
    if ( !MIREO_VERIFY( Tovak_Inventory::IsValidType( eItem ), "Invalid pickup type" ) )
        return;

    const Tovak_Item_Type eOwn = m_xWeapons.GetHeldItemOfGroup( eItem );
    // Has a meaning only if he has something of that group; with nothing to give up the offer is a
    // plain pick-up.
    const Tovak_Action_Type eSwap =
        eOwn == m_xWeapons.GetEquippedType() ? TovakAction_SwapHeldForPickup : TovakAction_SwapSlungForPickup;
    OfferItem( eOwn == TOVAK_ITEM_NULL ? TovakAction_PickUp : eSwap, uTarget, eItem, eOwn, iRounds );
}

bool Tovak_Action_Search::CanTake( const Tovak_ServerEntity_PickupObject& xPickup ) const
{
    const Tovak_Item_Type eType = xPickup.GetItemType();
    // A dog tag skips the team rule and the carry limits below.
    if ( eType == TOVAK_ITEM_DOGTAG )
        return m_xPlayer.CanCollectDogtag( &xPickup );
    if ( eType == TOVAK_ITEM_NULL || !IsAllowed( xPickup, eType ) )
        return false;

    const Tovak_Item_Type eOwn = m_xWeapons.GetHeldItemOfGroup( eType );
    const bool bCanGiveUp = Tovak_Inventory::IsTwoHandedItem( eOwn );
    // A whole magazine must fit: with a limit of 60 and 45 carried there is room for 15, so a
    // magazine of 30 is refused. Beyond that, the group has to be free or hold a different
    // two-handed item that he can give up.
    if ( GetRoomFor( eType ) > 0 )
        return GetRoomFor( eType ) >= Tovak_Inventory::GetAmmoMagazineSize( eType ) &&
               ( eOwn == TOVAK_ITEM_NULL || ( bCanGiveUp && eOwn != eType ) );
    // With no room left, the one thing that helps is to change his gun for a fuller one of the
    // same type, where he may carry just one.
    return eOwn == eType && bCanGiveUp && Tovak_Inventory::GetMaxCarry( eType ) == 1 &&
           IsBetterLoaded( eType, GetRoundsIn( xPickup ) );
}

// From a gun that he has already, or can't have.
bool Tovak_Action_Search::CanTakeAmmo( const Tovak_ServerEntity_PickupObject& xPickup ) const
{
    const Tovak_Item_Type eType = xPickup.GetItemType();
    const Tovak_Item_Type eAmmo = Tovak_Inventory::GetAmmoType( eType );
    const int iRounds = GetRoundsIn( xPickup );
    // An empty gun has nothing to give, and a type that is its own ammunition is handled as an
    // item by CanTake.
    if ( !Tovak_Inventory::IsFirearm( eType ) || iRounds == 0 || eAmmo == TOVAK_ITEM_NULL || eAmmo == eType )
        return false;

    const Tovak_Item_Type eOwn = m_xWeapons.GetHeldItemOfGroup( eType );
    // The gun is of no use if he has one, may not carry one, or has something in that group that
    // he can't give up.
    const bool bNoUseForGun = m_xWeapons.GetNumber( eType ) > 0 || Tovak_Inventory::GetMaxCarry( eType ) == 0 ||
                              ( eOwn != TOVAK_ITEM_NULL && !Tovak_Inventory::IsTwoHandedItem( eOwn ) );
    // All the rounds have to fit. With a limit of 60 and 50 carried, a gun with 8 is offered and
    // one with 15 is not.
    return bNoUseForGun && IsAllowed( xPickup, eAmmo ) && GetRoomFor( eAmmo ) >= iRounds;
}

bool Tovak_Action_Search::IsAllowed( const Tovak_ServerEntity_PickupObject& xPickup, Tovak_Item_Type eType ) const
{
    // Outside a network game everything is allowed. In one, a thing that he owns himself is
    // refused before the teams are compared.
    return !Tovak_Game_Mode::IsGameNetworked() ||
           ( xPickup.GetOwnerGuid() != m_xPlayer.GetGuid() &&
             Tovak_Game_Mode::IsInteractionAllowed( m_xPlayer.m_eTeam, eType, xPickup.m_eTeam ) );
}

// Such a gun holds more than he has for his own, all told.
bool Tovak_Action_Search::IsBetterLoaded( Tovak_Item_Type eType, int iRounds ) const
{
    // With 10 spare rounds and 5 loaded he has 15, so a gun with 20 is better and one with 15 is
    // not. As a tie fails, two equal guns can't be swapped back and forth.
    return Tovak_Inventory::IsFirearm( eType ) &&
           m_xWeapons.GetNumber( Tovak_Inventory::GetAmmoType( eType ) ) + m_xWeapons.GetLoadedRoundsOf( eType ) < iRounds;
}

int Tovak_Action_Search::GetRoomFor( Tovak_Item_Type eType ) const
{
    // Can be 0 or less, for a full stock or a type that he may not carry, so callers compare it
    // and don't use it as a count.
    return Tovak_Inventory::GetMaxCarry( eType ) - m_xWeapons.GetNumber( eType );
}
