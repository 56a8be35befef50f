/*
 * Tells a trigger whether what it waits for is in its area. Find chooses the search by kind:
 * through the players, the actors, one object by GUID, or the thrown and planted charges. For
 * charges it isn't a mere question: the one found is marked as claimed, so that it can't set off
 * another trigger that isn't occupied yet. The caller passes its own occupied state, with which a
 * claimed charge goes on counting.
 */
#include "Entity/Event/Tovak_Trigger_Subject.h"

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

namespace
{
// Compared with a squared speed, which saves the root: about 0.03 metres a second.
constexpr float TRIGGER_STILL_SPEED_SQUARED = 0.001f;

// Whether a charge may be planted is asked of a point further ahead than where the hand lays it, and not to the inch.
constexpr float TRIGGER_PLANTING_REACH = 1.25f;

using Object = Tovak_ServerEntity_PhysicalObject;

// Doesn't ask whether the object is destroyed; IsAliveIn adds that for players and actors.
bool IsIn( const Object& xObject, const Tovak_Trigger_Area& xArea )
{
    return xArea.ContainsPoint( xObject.GetPosition() ) && !xObject.IsInactive() && xObject.GetGuid() != xArea.m_uExceptGuid;
}

bool IsAliveIn( const Object& xObject, const Tovak_Trigger_Area& xArea )
{
    return !xObject.IsDestroyed() && IsIn( xObject, xArea );
}

bool IsAnyPlayerIn( const Tovak_Trigger_Area& xArea )
{
    return Tovak_ServerEntity_Player::s_xPlayerList.FindIf(
        [&]( const Object& xPlayer ) { return IsAliveIn( xPlayer, xArea ); } );
}

// The dead and the inactive are passed over, so they can't keep TOVAK_TRIGGER_ALL_PLAYERS from
// holding.
bool IsAnyPlayerOutside( const Tovak_Trigger_Area& xArea )
{
    return Tovak_ServerEntity_Player::s_xPlayerList.FindIf( [&]( const Object& xPlayer ) {
        return !xPlayer.IsDestroyed() && !xPlayer.IsInactive() && !xArea.ContainsPoint( xPlayer.GetPosition() );
    } );
}

template <class Test> bool IsAnyActorIn( const Tovak_Trigger_Area& xArea, Test&& fnTest )
{
    return Tovak_ServerEntity_Actor::s_xGameActorList.FindIf(
        [&]( const Object& xActor ) { return IsAliveIn( xActor, xArea ) && fnTest( xActor ); } );
}

// Who lies wounded holds no ground.
bool IsEnemySoldier( const Object& xActor )
{
    return xActor.IsBadGuy() && !xActor.IsWounded() && xActor.IsHostileToTeam( TOVAK_TEAM_PLAYER );
}

bool IsWantedCharge( Tovak_Trigger_Kind eKind, bool bTNT, bool bBomb )
{
    // Each kind shuts out only the other's charge, so TOVAK_TRIGGER_EITHER_EXPLOSIVE lets both
    // pass. What is neither fails for every kind.
    return ( bTNT && eKind != TOVAK_TRIGGER_BOMB ) || ( bBomb && eKind != TOVAK_TRIGGER_TNT );
}

bool ClaimThrownCharge( Tovak_Trigger_Kind eKind, const Tovak_Trigger_Area& xArea, bool bOccupied )
{
    // A charge must have come to rest, over the ground at least, and one without a dynamic object
    // has no speed to ask for and doesn't count. Until the trigger is occupied, a charge that is
    // already placed is passed over.
    auto* const pxCharge = Tovak_ServerEntity_ProjectileObject::s_xProjectileList.FindIf( [&]( const auto& xThrown ) {
        const uint16_t usClass = xThrown.GetClassification();
        return IsWantedCharge( eKind, usClass == TovakEntityClass_TNT, usClass == TovakEntityClass_TBomb ) &&
               ( bOccupied || !xThrown.IsPlaced() ) && IsIn( xThrown, xArea ) && xThrown.GetDynamicObject() &&
               xThrown.GetDynamicObject()->GetVelocity().Horizontal().MagnitudeSquared() < TRIGGER_STILL_SPEED_SQUARED;
    } );
    if ( pxCharge )
        pxCharge->SetPlaced();
    return pxCharge;
}

// The area is a copy, since its box is grown for this search alone; thrown charges are sought in
// the area as it was given.
bool ClaimPlantedCharge( Tovak_Trigger_Kind eKind, Tovak_Trigger_Area xArea, bool bOccupied )
{
    xArea.m_xBox = xArea.m_xBox.Grown( TRIGGER_PLANTING_REACH );
    auto* const pxCharge = Tovak_ServerEntity_PlantedObject::s_xPlantedList.FindIf( [&]( const auto& xPlanted ) {
        // An unarmed charge doesn't count, even for an occupied trigger.
        return IsWantedCharge( eKind, xPlanted.GetItemType() == TOVAK_ITEM_TNT, xPlanted.GetItemType() == TOVAK_ITEM_BOMB ) &&
               xPlanted.IsArmed() && ( bOccupied || !xPlanted.IsClaimed() ) && IsIn( xPlanted, xArea );
    } );
    if ( pxCharge )
        pxCharge->Claim();
    return pxCharge;
}
}

bool Tovak_Trigger_Subject::IsPlantedIn( const Mireo_Vector_3& xCharge, const Mireo_AABB& xBox )
{
    // Grows the box by the same reach as ClaimPlantedCharge; the two must stay alike, or they
    // would disagree on where a planted charge counts.
    return xBox.Grown( TRIGGER_PLANTING_REACH ).ContainsPoint( xCharge );
}

void Tovak_Trigger_Subject::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_CheckedField( xRecord, m_eKind, TOVAK_TRIGGER_ANY_PLAYER, TOVAK_TRIGGER_EITHER_EXPLOSIVE );
    xRecord.Field( m_uObjectGuid );
}

bool Tovak_Trigger_Subject::Find( const Tovak_Trigger_Area& xArea, bool bOccupied ) const
{
    switch ( m_eKind )
    {
    case TOVAK_TRIGGER_ANY_PLAYER: return IsAnyPlayerIn( xArea );
    // The first half is needed because with no living player nobody is outside either. With two
    // inside and a dead one outside it holds; with a living one outside it doesn't.
    case TOVAK_TRIGGER_ALL_PLAYERS: return IsAnyPlayerIn( xArea ) && !IsAnyPlayerOutside( xArea );
    case TOVAK_TRIGGER_OBJECT: {
        const Object* const pxObject = Object::FindByGuid( m_uObjectGuid );
        // A destroyed object still counts while it is active and lies in the area.
        return pxObject && IsIn( *pxObject, xArea );
    }
    case TOVAK_TRIGGER_ANY_ENEMY: return IsAnyActorIn( xArea, IsEnemySoldier );
    // Holds for an area that was empty from the start, so such a trigger can fire at its first
    // look.
    case TOVAK_TRIGGER_NO_ENEMY: return !IsAnyActorIn( xArea, IsEnemySoldier );
    case TOVAK_TRIGGER_ANY_HUMAN:
        return IsAnyActorIn( xArea, []( const Object& xActor ) { return xActor.HasObjectFlag( Object::OBJECT_HUMAN ); } );
    case TOVAK_TRIGGER_ANY_VEHICLE: return IsAnyActorIn( xArea, []( const Object& xActor ) { return xActor.IsVehicle(); } );
    case TOVAK_TRIGGER_TNT:
    case TOVAK_TRIGGER_BOMB:
    case TOVAK_TRIGGER_EITHER_EXPLOSIVE:
        // Planted charges are searched only if no thrown one was found, so one call claims at most
        // one charge.
        return ClaimThrownCharge( m_eKind, xArea, bOccupied ) || ClaimPlantedCharge( m_eKind, xArea, bOccupied );
    default: MIREO_FAIL( "No trigger can wait for kind %d", m_eKind ); return false;
    }
}
