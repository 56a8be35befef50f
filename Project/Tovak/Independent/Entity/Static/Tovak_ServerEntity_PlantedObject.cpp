/*
 * Takes a planted charge from the first moment of planting to its blast or its cancelling. Create
 * makes it without solidity and with a director of its own; Arm makes it solid and lets Process
 * run the fuse down to Kill. Detonate makes the blast and, for an armed charge, tells the volume
 * triggers. Constructor and destructor keep the list that FindByGuid searches.
 */
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"

#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Director/Tovak_Director_Planted.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"

namespace
{
constexpr int PLANTED_TNT_EXPLOSION_KIND = 6;
constexpr int PLANTED_BOMB_EXPLOSION_KIND = 3;

bool IsPlantedCharge( Tovak_Item_Type eItem )
{
    return eItem == TOVAK_ITEM_TNT || eItem == TOVAK_ITEM_BOMB;
}
}

Tovak_ServerEntity_PlantedObject::Tovak_ServerEntity_PlantedObject( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ), Tovak_ServerEntity_PickupObject( uGuid )
{
    m_usClassification = TovakEntityClass_Planted_Object;
    s_xPlantedList.Add( this );
}

Tovak_ServerEntity_PlantedObject::~Tovak_ServerEntity_PlantedObject()
{
    s_xPlantedList.Remove( this );
}

Tovak_ServerEntity_PlantedObject* Tovak_ServerEntity_PlantedObject::Create( Tovak_Item_Type eItem, uint32_t uOwnerGuid,
                                                                            const Mireo_Vector_3& xPosition,
                                                                            const Mireo_Matrix_3x3& xOrientation )
{
    if ( !IsPlantedCharge( eItem ) )
        return nullptr;

    auto* const pxCharge = new Tovak_ServerEntity_PlantedObject( MIREO_GUID_UNREGISTERED );
    pxCharge->SetItemType( eItem );
    // SetItemType makes an explosive solid, so the flag can be cleared only after it. Arm sets it
    // again.
    pxCharge->SetObjectFlag( OBJECT_SOLID, false ); // it is still in his hands
    pxCharge->Place( xPosition, xOrientation );
    pxCharge->m_uOwnerGuid = uOwnerGuid;
    pxCharge->m_pxDirector = std::make_unique<Tovak_Director_Planted>( pxCharge->GetGuid() );
    // If no such player is found the fuse stays 0, and the charge goes off only when it is hit.
    if ( const auto* pxOwner = Tovak_ServerEntity_Player::FindByGuid( uOwnerGuid ) )
    {
        pxCharge->m_eTeam = pxOwner->m_eTeam;
        pxCharge->m_fFuseSeconds = pxOwner->GetTimeBombDelay();
    }
    return pxCharge;
}

void Tovak_ServerEntity_PlantedObject::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_NonNegativeField( xRecord, m_fFuseSeconds );
    Tovak_CheckedField( xRecord, m_eState, STATE_PLANTING, STATE_CLAIMED );
    Tovak_ServerEntity_PickupObject::Fields( xRecord );
    // The item type comes with the base class's fields, so it can be checked only after them.
    Tovak_RequireOfRecord( xRecord, IsPlantedCharge( GetItemType() ) );
}

void Tovak_ServerEntity_PlantedObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_PickupObject::ReadChunk( xRecord );
    // A loaded charge has no director, so nothing could finish the planting.
    if ( !IsArmed() )
        MarkForDeletion();
}

void Tovak_ServerEntity_PlantedObject::Process()
{
    Tovak_ServerEntity_PickupObject::Process();
    // A fuse of 0 means that there is none, so it must be caught before the countdown.
    if ( !IsArmed() || m_fFuseSeconds == 0.0f || IsInactive() || !CanUpdate() )
        return;

    // Held at exactly 0 for the test below: with 0.01 s left and a frame of 0.03 s it becomes 0,
    // not -0.02, and the charge is killed in this frame.
    m_fFuseSeconds = std::max( m_fFuseSeconds - Mireo_Timers::GetGameFrameTime(), 0.0f );
    if ( m_fFuseSeconds == 0.0f )
        Kill();
}

void Tovak_ServerEntity_PlantedObject::Arm()
{
    // A claimed charge counts as armed too; going on would put it back to STATE_ARMED and lose the
    // claim.
    if ( IsArmed() )
        return;

    m_eState = STATE_ARMED;
    SetObjectFlag( OBJECT_SOLID, true );
    RequestOneUpdate();
}

void Tovak_ServerEntity_PlantedObject::Cancel()
{
    if ( !IsMarkedForDeletion() )
        Destroy();
}

void Tovak_ServerEntity_PlantedObject::Detonate()
{
    const bool bTNT = GetItemType() == TOVAK_ITEM_TNT;
    Tovak_Damage_System::Detonate( GetPosition(), bTNT ? TOVAK_BLOCK_TNT : TOVAK_BLOCK_BOMB,
                                   bTNT ? PLANTED_TNT_EXPLOSION_KIND : PLANTED_BOMB_EXPLOSION_KIND, GetItemType(), m_uOwnerGuid,
                                   m_uGuid );
    // One that blows up half planted has its blast, but the triggers hear nothing of it.
    if ( IsArmed() )
        Tovak_ServerEntity_VolumeTrigger::OnChargeExploded( GetItemType(), GetPosition() );
}

int Tovak_ServerEntity_PlantedObject::GetMaterialID() const
{
    return TOVAK_RESISTANCE_PLANTED;
}

int Tovak_ServerEntity_PlantedObject::GetMaterialIDForDirection( const Mireo_Vector_3& ) const
{
    return TOVAK_RESISTANCE_PLANTED_BLAST;
}
