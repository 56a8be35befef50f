#include "Los/Tovak_Space_Partitioning_ObjectMap.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Assert.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"
#include "Entity/Tovak_EntityClass.h"
#include "Los/Tovak_LOS.h"
#include "Shapes/Mireo_Shape.h"

#include <algorithm>
#include <array>
#include <utility>

namespace
{
using MapItem = Tovak_Space_Partitioning_Item;
using MapPool = Tovak_Space_Partitioning_IndexPool;

constexpr float MAP_LEAST_SIZE = 10.0f;

// Metres that a man's limbs may reach beyond his collision box, which stays 0.6 wide when he lies down.
// Who gets on or off a lorry stays beside it, while his body is on its bed.
constexpr float MAP_HUMAN_REACH = 1.5f, MAP_BOARDING_REACH = 4.5f;

// A box that ends in the far half of a cell is entered in the next as well.
constexpr float MAP_FAR_MARGIN_CELLS = 0.5f;

constexpr Mireo_AABB MAP_DEFAULT_BOUNDS = { -300.0f, 300.0f, -50.0f, 100.0f, -300.0f, 300.0f };

struct MapPlacement
{
    constexpr explicit MapPlacement( const Mireo_AABB& xBounds )
        : m_xBounds( xBounds ), m_fScaleX( TOVAK_SPACE_PARTITIONING_MAP_COLUMNS / xBounds.GetSize().x ),
          m_fScaleZ( TOVAK_SPACE_PARTITIONING_MAP_ROWS / xBounds.GetSize().z )
    {
    }

    Mireo_AABB m_xBounds;
    float m_fScaleX, m_fScaleZ; // cells a metre
};

struct MapContents
{
    constexpr MapContents() { m_ausCells.fill( MapPool::NO_NODE ); }

    std::array<MapItem, TOVAK_SPACE_PARTITIONING_MAX_ITEMS> m_xItems = {};
    int m_iNumberOfItemsUsed = 0; // while no item is on the free list, also the first that was never used
    MapItem* m_pxFreeItems = nullptr;

    std::array<uint16_t, TOVAK_SPACE_PARTITIONING_MAP_ROWS* TOVAK_SPACE_PARTITIONING_MAP_COLUMNS> m_ausCells = {};
    MapPool m_xPool;
    uint64_t m_uQuery = 0;
};

constinit MapPlacement s_xMapPlacement( MAP_DEFAULT_BOUNDS );
constinit MapContents s_xMap;

uint16_t& GetMapCell( int x, int y )
{
    return s_xMap.m_ausCells[y * TOVAK_SPACE_PARTITIONING_MAP_COLUMNS + x];
}

// Each once.
template <class Visit> void ForEachMapCell( const MapItem::Footprint& xFootprint, Visit&& fnVisit )
{
    for ( const auto& [xCells, xVisited] :
          { std::pair( xFootprint.m_xOfBody, MapItem::Cells() ), std::pair( xFootprint.m_xAsShown, xFootprint.m_xOfBody ) } )
    {
        for ( int y = xCells.m_ucMinY; y <= xCells.m_ucMaxY; ++y )
        {
            for ( int x = xCells.m_ucMinX; x <= xCells.m_ucMaxX; ++x )
            {
                if ( !xVisited.Contains( x, y ) )
                    fnVisit( GetMapCell( x, y ) );
            }
        }
    }
}

uint8_t ClampToMap( float fCoordinate, int iNumberOfCells )
{
    return static_cast<uint8_t>( std::clamp( fCoordinate, 0.0f, static_cast<float>( iNumberOfCells - 1 ) ) );
}

// None for a box outside the map, and for one that is not made of numbers.
MapItem::Cells FindMapCells( const Mireo_AABB& xBox )
{
    const Mireo_AABB& xBounds = s_xMapPlacement.m_xBounds;
    if ( !( xBox.MaxX >= xBounds.MinX && xBox.MaxZ >= xBounds.MinZ && xBox.MinX <= xBounds.MaxX && xBox.MinZ <= xBounds.MaxZ ) )
        return {};

    const Mireo_Vector_2 xMin = Tovak_Space_Partitioning_ObjectMap::ToMapPoint( xBox.GetMin() );
    const Mireo_Vector_2 xMax = Tovak_Space_Partitioning_ObjectMap::ToMapPoint( xBox.GetMax() );
    return { ClampToMap( xMin.x, TOVAK_SPACE_PARTITIONING_MAP_COLUMNS ), ClampToMap( xMin.y, TOVAK_SPACE_PARTITIONING_MAP_ROWS ),
             ClampToMap( xMax.x + MAP_FAR_MARGIN_CELLS, TOVAK_SPACE_PARTITIONING_MAP_COLUMNS ),
             ClampToMap( xMax.y + MAP_FAR_MARGIN_CELLS, TOVAK_SPACE_PARTITIONING_MAP_ROWS ) };
}

bool BelongsOnMap( const Tovak_ClientEntity_PhysicalObject& xObject )
{
    if ( xObject.GetClassification() == TovakEntityClass_BulletVisual )
        return false;

    const Mireo_Shape* const pxShape = xObject.GetShapeInstance().GetShape();
    const Mireo_Collision_Object* const pxMesh = pxShape ? pxShape->GetLOSCollisionData() : nullptr;
    return !pxMesh || !( pxMesh->m_usPolyFlags & MIREO_POLY_INVISIBLE_TO_RAYS );
}

float GetReachBeyondBody( const Tovak_ClientEntity_PhysicalObject& xObject )
{
    if ( !xObject.IsHuman() )
        return 0.0f;
    const auto* const pxActor = dynamic_cast<const Tovak_ClientEntity_Actor*>( &xObject );
    return pxActor && Tovak_Animation_Table::IsVehicleTransferAnim( pxActor->GetPrimaryAnim() ) ? MAP_BOARDING_REACH
                                                                                                : MAP_HUMAN_REACH;
}

MapItem::Footprint FindMapFootprint( Tovak_ClientEntity_PhysicalObject& xObject, const Mireo_Dynamic_Object& xBody )
{
    const float fReach = GetReachBeyondBody( xObject );
    return { FindMapCells( xBody.GetWorldBox().Grown( fReach ) ),
             FindMapCells( xBody.GetWorldBoxAt( xObject.GetPosition() ).Grown( fReach ) ) };
}

// True when the test says so of any object in the list that the query hasn't met yet.
template <class Test> bool TestNewMapObjects( const MapPool::Node* pxHead, Test&& fnTest )
{
    bool bHit = false;
    for ( const MapPool::Node* pxNode = pxHead; pxNode; pxNode = s_xMap.m_xPool.NodeAt( pxNode->m_usNext ) )
    {
        MapItem& xItem = s_xMap.m_xItems[pxNode->m_usValue];
        if ( std::exchange( xItem.m_uLastQuery, s_xMap.m_uQuery ) != s_xMap.m_uQuery )
            bHit |= fnTest( *xItem.m_pxObject );
    }
    return bHit;
}
}

// ---- Life ----

void Tovak_Space_Partitioning_ObjectMap::SetBounds( const Mireo_AABB& xBounds )
{
    const float fSizeX = xBounds.GetSize().x;
    const float fSizeY = xBounds.GetSize().z;
    if ( MIREO_VERIFY( fSizeX > MAP_LEAST_SIZE && std::isfinite( fSizeX ), "Map has invalid width. " ) &&
         MIREO_VERIFY( fSizeY > MAP_LEAST_SIZE && std::isfinite( fSizeY ), "Map has invalid length." ) )
    {
        s_xMapPlacement = MapPlacement( xBounds );
    }
    Clear();
}

void Tovak_Space_Partitioning_ObjectMap::Clear()
{
    for ( const MapItem& xItem : s_xMap.m_xItems )
    {
        if ( xItem.m_pxObject )
            xItem.m_pxObject->m_uPartitionItem = TOVAK_SPACE_PARTITIONING_NO_ITEM;
    }
    s_xMap = {};
}

uint32_t Tovak_Space_Partitioning_ObjectMap::AddItem( Tovak_ClientEntity_PhysicalObject& xObject )
{
    if ( !MIREO_VERIFY( s_xMap.m_iNumberOfItemsUsed < TOVAK_SPACE_PARTITIONING_MAX_ITEMS, "Out of memory in object pool." ) )
    {
        MIREO_FAIL( "Unable to create new item." );
        return TOVAK_SPACE_PARTITIONING_NO_ITEM;
    }

    MapItem* pxItem = &s_xMap.m_xItems[s_xMap.m_iNumberOfItemsUsed++];
    if ( s_xMap.m_pxFreeItems )
        pxItem = std::exchange( s_xMap.m_pxFreeItems, s_xMap.m_pxFreeItems->m_pxNextFree );
    *pxItem = { .m_pxObject = &xObject };
    return static_cast<uint32_t>( pxItem - s_xMap.m_xItems.data() );
}

void Tovak_Space_Partitioning_ObjectMap::RemoveItem( uint32_t& uHandle )
{
    if ( uHandle == TOVAK_SPACE_PARTITIONING_NO_ITEM ||
         !MIREO_VERIFY( uHandle < TOVAK_SPACE_PARTITIONING_MAX_ITEMS, "Invalid Handle." ) )
    {
        return;
    }

    RemoveFromCells( uHandle );
    MapItem& xItem = s_xMap.m_xItems[std::exchange( uHandle, TOVAK_SPACE_PARTITIONING_NO_ITEM )];
    xItem = { .m_pxNextFree = std::exchange( s_xMap.m_pxFreeItems, &xItem ) };
    --s_xMap.m_iNumberOfItemsUsed;
}

// ---- Frame ----

void Tovak_Space_Partitioning_ObjectMap::Update()
{
    if ( Tovak_LOS::s_bUsePartition )
        Tovak_ClientEntity_PhysicalObject::s_xGameObjectList.ForEach( UpdateObject );
}

void Tovak_Space_Partitioning_ObjectMap::UpdateObject( Tovak_ClientEntity_PhysicalObject& xObject )
{
    const Mireo_Dynamic_Object* const pxBody = BelongsOnMap( xObject ) ? xObject.GetDynamicObject() : nullptr;
    if ( !pxBody )
        return RemoveItem( xObject.m_uPartitionItem );

    if ( xObject.m_uPartitionItem == TOVAK_SPACE_PARTITIONING_NO_ITEM )
        xObject.m_uPartitionItem = AddItem( xObject );
    if ( xObject.m_uPartitionItem != TOVAK_SPACE_PARTITIONING_NO_ITEM )
        UpdateItem( xObject.m_uPartitionItem, FindMapFootprint( xObject, *pxBody ) );
}

// It goes by the cells, not by the position: a vehicle that turns and a crate that breaks cover others without moving.
void Tovak_Space_Partitioning_ObjectMap::UpdateItem( uint32_t uHandle, const MapItem::Footprint& xCells )
{
    if ( xCells == s_xMap.m_xItems[uHandle].m_xCells )
        return;

    RemoveFromCells( uHandle );
    int iNodes = 0;
    ForEachMapCell( xCells, [&]( uint16_t ) { ++iNodes; } );
    if ( !MIREO_VERIFY( iNodes <= s_xMap.m_xPool.GetNumberOfFreeNodes(), "Out of memory in object pool." ) )
        return;

    s_xMap.m_xItems[uHandle].m_xCells = xCells;
    ForEachMapCell( xCells, [=]( uint16_t& usHead ) { s_xMap.m_xPool.PushFront( static_cast<uint16_t>( uHandle ), usHead ); } );
}

void Tovak_Space_Partitioning_ObjectMap::RemoveFromCells( uint32_t uHandle )
{
    ForEachMapCell( std::exchange( s_xMap.m_xItems[uHandle].m_xCells, {} ),
                    [=]( uint16_t& usHead ) { s_xMap.m_xPool.RemoveValue( static_cast<uint16_t>( uHandle ), usHead ); } );
}

// ---- For the walks ----

Mireo_Vector_2 Tovak_Space_Partitioning_ObjectMap::ToMapPoint( const Mireo_Vector_3& xPoint )
{
    return ToMapVector( xPoint - s_xMapPlacement.m_xBounds.GetMin() );
}

Mireo_Vector_2 Tovak_Space_Partitioning_ObjectMap::ToMapVector( const Mireo_Vector_3& xVector )
{
    return { xVector.x * s_xMapPlacement.m_fScaleX, xVector.z * s_xMapPlacement.m_fScaleZ };
}

const MapPool::Node* Tovak_Space_Partitioning_ObjectMap::GetCellList( int x, int y )
{
    if ( !MIREO_VERIFY( x >= 0 && x < TOVAK_SPACE_PARTITIONING_MAP_COLUMNS, "Invalid map coordinate." ) ||
         !MIREO_VERIFY( y >= 0 && y < TOVAK_SPACE_PARTITIONING_MAP_ROWS, "Invalid map coordinate." ) )
    {
        return nullptr;
    }
    return s_xMap.m_xPool.NodeAt( GetMapCell( x, y ) );
}

void Tovak_Space_Partitioning_ObjectMap::BeginQuery()
{
    ++s_xMap.m_uQuery;
}

bool Tovak_Space_Partitioning_ObjectMap::TestCellList( const Node* pxHead, const Mireo_LOS_InputData& xInput,
                                                       Mireo_LOS_OutputData& xOutput, bool bBlockersOnly )
{
    return TestNewMapObjects( pxHead, [&]( Tovak_ClientEntity_PhysicalObject& xObject ) {
        return Tovak_LOS::CanHit( xInput, xObject ) && ( !bBlockersOnly || xObject.BlocksSight() ) &&
               xObject.LineCheck( xInput, xOutput );
    } );
}

bool Tovak_Space_Partitioning_ObjectMap::TestCellListBullet( const Node* pxHead, const Mireo_LOS_InputData& xInput,
                                                             float& fRange )
{
    return TestNewMapObjects(
        pxHead, [&]( Tovak_ClientEntity_PhysicalObject& xObject ) { return Tovak_LOS::LOSTest( xInput, xObject, fRange ); } );
}
