/*
 * Keeps one damage state for each part of a house and moves it on, step by step, as blasts come
 * in. FindNearestPart chooses the part for a blast, ApplyDamage then takes the impact with that
 * part as its bone, and Update sends the states to the clients. The boxes used for distances and
 * for the bounding radius come from the level's shapes, in the building's own frame.
 */
#include "Entity/Static/Tovak_ServerEntity_Building.h"

#include "Core/Mireo_Platform_Maths.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_BuildingVolume.h"
#include "Entity/Static/Tovak_Message_Building.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Shapes/Mireo_Shape_System.h"

namespace
{
// In the building's own frame; null for a part that the level has no shape for.
const Mireo_AABB* GetPartBox( int iPart )
{
    // The shape is looked up by the hash of its name at each call, and either it or its collision
    // object may be absent, so callers must test for null.
    const Mireo_Shape* const pxShape = Mireo_Shape_System::GetShape( Mireo_CalculateHashID( g_aszTovakBuildingShapes[iPart] ) );
    return pxShape && pxShape->GetCollisionObject() ? &pxShape->GetCollisionObject()->m_xAABB : nullptr;
}
}

Tovak_ServerEntity_Building::Tovak_ServerEntity_Building( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ), Tovak_ServerEntity_StaticObject( uGuid )
{
    m_usClassification = TovakEntityClass_Building;
    SetObjectFlag( OBJECT_SOLID, false ); // nothing takes its health
    SetShape( Mireo_CalculateHashID( g_aszTovakBuildingShapes[0] ) );
    s_xBuildingList.Add( this );
}

Tovak_ServerEntity_Building::~Tovak_ServerEntity_Building()
{
    s_xBuildingList.Remove( this );
}

void Tovak_ServerEntity_Building::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // A state outside WHOLE to GONE must not get in from a record: ApplyDamage counts upwards and
    // stops only at exactly GONE.
    for ( uint8_t& ucState : m_aucStates )
        Tovak_CheckedField( xRecord, ucState, TOVAK_BUILDING_PART_WHOLE, TOVAK_BUILDING_PART_GONE );
    Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

void Tovak_ServerEntity_Building::Update()
{
    const Tovak_Message_Building xUpdate = Tovak_Message_Building::Pack( *this );
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}

void Tovak_ServerEntity_Building::SendCreateMessage()
{
    // A new client needs the placement as well as the states; later updates carry the states
    // alone.
    const Tovak_Message_Building_Create xCreate = { Mireo_Quat::FromMatrix( GetOrientation() ), GetPosition(),
                                                    Tovak_Message_Building::Pack( *this ) };
    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, xCreate, m_usClassification );
    if ( pxMessage )
        pxMessage->m_bReliable = true;
    SendClientUpdate( pxMessage );
}

void Tovak_ServerEntity_Building::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t /*uExceptForPlayer*/ )
{
    // The bone holds the part's index, so its range is checked before it is used on the array. A
    // part that is gone takes no more, which keeps its state from running past GONE.
    const int iPart = xImpact.m_sBone;
    if ( !xImpact.HasFlag( TOVAK_IMPACT_BUILDING_BLAST ) || iPart < 0 || iPart >= TOVAK_NUMBER_OF_BUILDING_PARTS ||
         m_aucStates[iPart] == TOVAK_BUILDING_PART_GONE )
        return;

    ++m_aucStates[iPart];
    SetInactive( IsInactive() ); // for its solidity, and the update
    // Only the loss of a part is announced. The key is 4 plus the index: part 0 sends 4, part 1
    // sends 5.
    if ( m_aucStates[iPart] == TOVAK_BUILDING_PART_GONE )
        SendDamageStateMessages( static_cast<uint16_t>( DAMAGE_STATE_FIRST_PART_GONE + iPart ) );
}

float Tovak_ServerEntity_Building::GetBoundingRadius() const
{
    float fRadius = 0.0f;
    for ( int iPart = 0; iPart < TOVAK_NUMBER_OF_BUILDING_PARTS; ++iPart )
    {
        // The distance to the box's centre plus half its diagonal covers the whole box however the
        // house is turned. A centre 5 away and a size of (2, 4, 4), whose diagonal is 6, give 5 +
        // 3 = 8. Parts that are gone still count, so the radius doesn't shrink.
        if ( const Mireo_AABB* const pxBox = GetPartBox( iPart ) )
            fRadius = std::max( fRadius, pxBox->GetCentre().Magnitude() + pxBox->GetSize().Magnitude() / 2 );
    }
    return fRadius;
}

int Tovak_ServerEntity_Building::FindNearestPart( const Mireo_Vector_3& xPoint, float& fDistance ) const
{
    // The point is brought into the frame of the boxes. Turning and moving keep lengths, so the
    // distance found there holds in the world too.
    const Mireo_Vector_3 xLocal = GetOrientation().InverseRotate( xPoint - GetPosition() );
    int iNearest = NO_PART;
    // When no part is left, or none has a box, the caller gets NO_PART and this large distance.
    fDistance = Mireo_Maths::LargeFloat;
    for ( int iPart = 0; iPart < TOVAK_NUMBER_OF_BUILDING_PARTS; ++iPart )
    {
        const Mireo_AABB* const pxBox = GetPartBox( iPart );
        if ( !pxBox || m_aucStates[iPart] == TOVAK_BUILDING_PART_GONE )
            continue;

        // A further part wins a tie: it may lie within the box of the main one.
        const float fToPart = std::sqrt( Mireo_Platform_Maths::DistanceSquaredToBox( *pxBox, xLocal ) );
        if ( fToPart <= fDistance )
        {
            fDistance = fToPart;
            iNearest = iPart;
        }
    }
    return iNearest;
}

bool Tovak_ServerEntity_Building::IsInsideAnyVolume( const Mireo_Vector_3& xPosition )
{
    return Tovak_ServerEntity_BuildingVolume::IsPointInside( xPosition );
}
