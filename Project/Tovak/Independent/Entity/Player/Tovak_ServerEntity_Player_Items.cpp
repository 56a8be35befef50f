// What a player's body takes from the world and puts into it. His weapon system tells his machine of each gain.

#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Director/Tovak_Director_Tripwire.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Game/Tovak_Game_Mode.h"
#include "Interface/Tovak_Action_Search.h"
#include "Los/Tovak_LOS.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Network/Tovak_Msg_Player_Commands.h"
#include "Rendering/Mireo_Env.h"
#include "Rendering/Mireo_Env_System.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Stats.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
using Search = Tovak_Action_Search;

constexpr float ITEMS_GROUND_RAY_HALF_LENGTH = 1.0f; // above and below his hand
constexpr float ITEMS_ABOVE_GROUND = 0.05f;

bool Items_CanReach( const Tovak_ServerEntity_Player& xPlayer, const Tovak_ServerEntity_PhysicalObject* pxObject )
{
    return pxObject && Search::IsPresent( *pxObject ) && Search::GetReachDistance( xPlayer, *pxObject ) <= Search::REACH;
}
}

// ---- Dog tags ----

bool Tovak_ServerEntity_Player::CanCollectDogtag( const Tovak_ServerEntity_PhysicalObject* pxTarget ) const
{
    if ( !pxTarget || pxTarget == this || pxTarget->IsInactive() || pxTarget->IsMarkedForDeletion() ||
         Search::GetReachDistance( *this, *pxTarget ) > Search::REACH )
        return false;

    bool bHasOne = false;
    if ( const Tovak_ServerEntity_Human* const pxBody = Tovak_ServerEntity_Human::FindByGuid( pxTarget->GetGuid() ) )
        bHasOne = pxBody->IsDying() && pxBody->GetWeaponSystem() && pxBody->GetWeaponSystem()->GetNumber( TOVAK_ITEM_DOGTAG ) > 0;
    else if ( const Tovak_ServerEntity_PickupObject* const pxPickup =
                  Tovak_ServerEntity_PickupObject::FindByGuid( pxTarget->GetGuid() ) )
        bHasOne =
            pxPickup->GetItemType() == TOVAK_ITEM_DOGTAG && !pxPickup->IsDestroyed() && pxPickup->GetOwnerGuid() != GetGuid();
    return bHasOne && Tovak_Game_Mode::IsInteractionAllowed( m_eTeam, TOVAK_ITEM_DOGTAG, pxTarget->m_eTeam );
}

bool Tovak_ServerEntity_Player::CollectDogtag( Tovak_ServerEntity_PhysicalObject* pxTarget )
{
    if ( !CanCollectDogtag( pxTarget ) || !pxTarget->RemoveDogtag() )
        return false;

    const auto fnCount = [&]( auto* pxStats ) {
        if ( MIREO_VERIFY( pxStats, "NULL stats pointer" ) )
            pxStats->DogtagTaken( *pxTarget );
    };
    Tovak_Game_Mode::IsGameNetworked() ? fnCount( GetMPStats() ) : fnCount( GetStats() );
    m_pxWeaponSystem->SendDogtagPickup();

    Tovak_ConsoleMessage_System::SendShortConsoleMessage( TOVAK_CONSOLE_DOGTAG_TAKEN, 0, MIREO_DEST_PLAYERS_CLIENT, GetGuid() );
    const uint32_t uKiller = pxTarget->GetLinkedGuid();
    if ( uKiller != GetGuid() && FindByGuid( uKiller ) )
        Tovak_ConsoleMessage_System::SendShortConsoleMessage( TOVAK_CONSOLE_DOGTAG_TAKEN_BY_OTHER, GetGuid(),
                                                              MIREO_DEST_PLAYERS_CLIENT, uKiller );
    return true;
}

// ---- Bodies ----

bool Tovak_ServerEntity_Player::SearchBodyByGuid( uint32_t uBody, Tovak_Item_Type eType, bool bConsumablesToo )
{
    Tovak_ServerEntity_Actor* const pxBody = Tovak_ServerEntity_Actor::FindByGuid( uBody );
    if ( !pxBody || Search::GetBodyDistance( *this, *pxBody ) > Search::REACH )
        return false;
    return SearchBody( pxBody, pxBody->IsPlayer() && eType == TOVAK_ITEM_NULL ? TOVAK_ITEM_DOGTAG : eType, bConsumablesToo );
}

bool Tovak_ServerEntity_Player::SearchBody( Tovak_ServerEntity_Actor* pxBody, Tovak_Item_Type eType, bool bConsumablesToo )
{
    if ( !pxBody || pxBody->IsInactive() || !pxBody->GetWeaponSystem() || ( pxBody->IsPlayer() && eType != TOVAK_ITEM_DOGTAG ) ||
         !( pxBody->IsDestroyed() || pxBody->IsWounded() ) )
        return false;

    const Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( pxBody->GetGuid() );
    if ( pxHuman && pxHuman->IsCarried() && !pxHuman->m_bInVehicle )
        return false;
    if ( eType != TOVAK_ITEM_NULL )
        return TakeItemFromBody( eType, *pxBody );

    bool bTaken = false;
    for ( int iType = TOVAK_ITEM_NULL + 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        if ( bConsumablesToo || !Tovak_Inventory::IsConsumableItem( Tovak_Item_Type{ iType } ) )
            bTaken |= TakeItemFromBody( Tovak_Item_Type{ iType }, *pxBody );
    }
    return bTaken;
}

// The body loses all of it, also what he has no room for.
bool Tovak_ServerEntity_Player::TakeItemFromBody( Tovak_Item_Type eType, Tovak_ServerEntity_Actor& xBody )
{
    if ( eType == TOVAK_ITEM_DOGTAG )
        return CollectDogtag( &xBody );

    Tovak_Weapon_System* const pxLoot = xBody.GetWeaponSystem();
    const int iThere = pxLoot ? Search::GetCountOnBody( *pxLoot, eType ) : 0;
    const int iTaken = iThere > 0 ? m_pxWeaponSystem->GetPickupAmount( eType, iThere ) : 0;
    if ( iTaken == 0 )
        return false;

    const int iLoaded = Tovak_Inventory::IsFirearm( eType ) ? pxLoot->GetLoadedRoundsOf( eType ) : 0;
    pxLoot->RemoveItems( eType, iThere, TOVAK_ITEM_ACTION_REMOVE );
    m_pxWeaponSystem->AddItems( eType, iTaken, TOVAK_PLACEMENT_PICKED_UP, iLoaded );
    return true;
}

// ---- What lies about ----

bool Tovak_ServerEntity_Player::PickUp( uint32_t uGuid )
{
    if ( Tovak_ServerEntity_PickupObject* const pxPickup = Tovak_ServerEntity_PickupObject::FindByGuid( uGuid ) )
    {
        if ( pxPickup->GetItemType() == TOVAK_ITEM_DOGTAG )
            return CollectDogtag( pxPickup );
        return Items_CanReach( *this, pxPickup ) && pxPickup->CanBePickedUp() && pxPickup->CollectBy( *this );
    }

    Tovak_ServerEntity_ProjectileObject* const pxCharge = Tovak_ServerEntity_ProjectileObject::FindByGuid( uGuid );
    const Tovak_Item_Type eType = Items_CanReach( *this, pxCharge ) ? pxCharge->GetPickupItemType() : TOVAK_ITEM_NULL;
    if ( eType == TOVAK_ITEM_NULL || m_pxWeaponSystem->GetNumber( eType ) >= Tovak_Inventory::GetMaxCarry( eType ) )
        return false;

    m_pxWeaponSystem->AddItems( eType, 1, TOVAK_PLACEMENT_PICKED_UP );
    pxCharge->Destroy();
    return true;
}

bool Tovak_ServerEntity_Player::TakeAmmoFromWeapon( uint32_t uGuid )
{
    Tovak_ServerEntity_PickupObject* const pxGun = Tovak_ServerEntity_PickupObject::FindByGuid( uGuid );
    if ( !Items_CanReach( *this, pxGun ) || !pxGun->CanBePickedUp() || !Tovak_Inventory::IsFirearm( pxGun->GetItemType() ) )
        return false;

    const Tovak_Item_Type eAmmo = Tovak_Inventory::GetAmmoType( pxGun->GetItemType() );
    if ( eAmmo == TOVAK_ITEM_NULL || eAmmo == pxGun->GetItemType() )
        return false;

    const int iRounds = Search::GetRoundsIn( *pxGun );
    const int iTaken = std::min( iRounds, Tovak_Inventory::GetMaxCarry( eAmmo ) - m_pxWeaponSystem->GetNumber( eAmmo ) );
    if ( iTaken <= 0 )
        return false;

    pxGun->SetLoadedRounds( iRounds - iTaken );
    m_pxWeaponSystem->AddItems( eAmmo, iTaken, TOVAK_PLACEMENT_PICKED_UP );
    return true;
}

// ---- Planting ----

void Tovak_ServerEntity_Player::Plant( const Tovak_Msg_Player_Commands& xCommand )
{
    if ( xCommand.Has( TovakCommand_Plant ) )
    {
        if ( StartPlanting( xCommand.GetHeldItem() ) )
            return;
        SendDirectorActionDone( false );
        m_xCurrentPuppetInstructions.ClearFlags( TOVAK_PUPPET_LAYING_WIRE );
    }

    Tovak_Director_Tripwire* const pxDirector = FindWireDirector();
    if ( !pxDirector )
        return;

    if ( xCommand.Has( TovakCommand_DirectorLeave ) && RequestDetachFromDirector( pxDirector->GetOwnerGuid(), 1 ) )
        pxDirector->Cancel();
    else if ( xCommand.Has( TovakCommand_DirectorAct ) && m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_LAYING_WIRE ) )
        pxDirector->ActionStep( GetGuid(), 1 );
}

Tovak_Director_Tripwire* Tovak_ServerEntity_Player::FindWireDirector() const
{
    Tovak_Director* const pxLeader = GetLeadingDirector();
    return pxLeader && Tovak_ServerEntity_Tripwire::FindByGuid( pxLeader->GetOwnerGuid() )
               ? static_cast<Tovak_Director_Tripwire*>( pxLeader )
               : nullptr;
}

// The thing's director does the rest. The command is a peer's word, so he must really have one.
bool Tovak_ServerEntity_Player::StartPlanting( Tovak_Item_Type eType )
{
    if ( !MIREO_VERIFY( Tovak_Inventory::IsPlantable( eType ), "Item type isn't plantable" ) || GetLeadingDirector() ||
         m_pxWeaponSystem->GetNumber( eType ) == 0 )
        return false;

    Tovak_ServerEntity_PhysicalObject* pxPlanted;
    if ( eType == TOVAK_ITEM_TRIPWIRE_GRENADE )
        pxPlanted = Tovak_ServerEntity_Tripwire::Create( GetGuid(), GetPosition() );
    else
        pxPlanted = Tovak_ServerEntity_PlantedObject::Create( eType, GetGuid(), GetPosition(), MIREO_IDENTITY_3X3 );
    if ( !MIREO_VERIFY( pxPlanted, "Failed to create planted object" ) )
        return false;

    if ( MIREO_VERIFY( RequestAttachToDirector( pxPlanted->GetGuid(), 1 ), "Couldn't attach to planted director" ) )
        return true;
    pxPlanted->Destroy();
    return false;
}

bool Tovak_ServerEntity_Player::GetGroundBelowGun( Mireo_Vector_3& xGround ) const
{
    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    Mireo_Vector_3 xHand;
    if ( !MIREO_VERIFY( pxClient, "No client" ) ||
         !MIREO_VERIFY( pxClient->GetMarkerPosition( Mireo_CalculateHashID( "gun" ), xHand ), "No gun marker" ) )
        return false;

    constexpr Mireo_Vector_3 DOWN = { 0.0f, 1.0f, 0.0f };
    const Mireo_LOS_InputData xRay = { xHand - DOWN * ITEMS_GROUND_RAY_HALF_LENGTH, DOWN, GetGuid(),
                                       2.0f * ITEMS_GROUND_RAY_HALF_LENGTH };
    const float fDistance = Tovak_LOS::TestWorldAndEntities( xRay, MIREO_GUID_UNREGISTERED, false ).m_fDistanceToIntersection;
    if ( fDistance >= xRay.m_fMaxLength )
        return false;

    xGround = xRay.GetPointAt( fDistance - ITEMS_ABOVE_GROUND );
    return true;
}

// The nearest at which he has room; else the first.
void Tovak_ServerEntity_Player::MoveToStartPosition()
{
    const Mireo_Env* const pxEnv = Mireo_Env_System::GetEnvironment();
    if ( !MIREO_VERIFY( pxEnv, "No environment" ) ||
         !MIREO_VERIFY( pxEnv->GetNumberOfStartPositions() != 0, "No start positions" ) )
        return;

    const Mireo_Collision_Object& xShape = *Tovak_Extents::GetBox( Tovak_Extents::GetPostureBoxIndex( GetPosture() ) );
    int iChosen = 0;
    float fNearest = Mireo_Maths::LargeFloat;
    for ( int iStart = 0; iStart < pxEnv->GetNumberOfStartPositions(); ++iStart )
    {
        const Mireo_Vector_3& xPlace = pxEnv->GetStartPosition( iStart );
        const float fDistance = ( xPlace - GetPosition() ).Horizontal().MagnitudeSquared();
        if ( fDistance < fNearest &&
             Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPlace, xShape, GetDynamicObject()->GetId() ) )
        {
            fNearest = fDistance;
            iChosen = iStart;
        }
    }
    Teleport( pxEnv->GetStartPosition( iChosen ), pxEnv->GetStartOrientation( iChosen ).GetColumn( 2 ) );
}
