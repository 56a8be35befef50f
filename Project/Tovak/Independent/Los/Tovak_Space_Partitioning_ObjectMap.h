#pragma once

// A grid over the level's floor plan that lists in each cell the client objects above it, so that a ray need test only those
// along its way. Columns run along x and rows along z; height plays no part.
//
// The start of a game sets the bounds, and every frame calls Update after the entities' pass. An object that finds no item or too
// few nodes left is reported, and rays miss it until there is room; so do they one that lies outside the bounds. Nothing is
// allocated. Main thread only.

#include "Core/Mireo_LOS_Data.h"
#include "Los/Tovak_Space_Partitioning_IndexPool.h"

class Tovak_ClientEntity_PhysicalObject;

inline constexpr int TOVAK_SPACE_PARTITIONING_MAX_ITEMS = 768;
inline constexpr int TOVAK_SPACE_PARTITIONING_MAP_COLUMNS = 128;
inline constexpr int TOVAK_SPACE_PARTITIONING_MAP_ROWS = 128;
inline constexpr uint32_t TOVAK_SPACE_PARTITIONING_NO_ITEM = 0xFFFFFFFF;

// One object's entry.
struct Tovak_Space_Partitioning_Item
{
    // Both ends are included. As it is made, it covers no cell.
    struct Cells
    {
        uint8_t m_ucMinX = 1, m_ucMinY = 1, m_ucMaxX = 0, m_ucMaxY = 0;

        bool Contains( int x, int y ) const { return x >= m_ucMinX && x <= m_ucMaxX && y >= m_ucMinY && y <= m_ucMaxY; }
        bool operator==( const Cells& ) const = default;
    };

    // Rays hit an object where it is shown, and on the host that trails the body, which is the server half's.
    struct Footprint
    {
        Cells m_xOfBody, m_xAsShown;

        bool operator==( const Footprint& ) const = default;
    };

    Tovak_ClientEntity_PhysicalObject* m_pxObject = nullptr; // null: free. An object gives up its item before it goes.
    Tovak_Space_Partitioning_Item* m_pxNextFree = nullptr;
    uint64_t m_uLastQuery = 0; // the number of the last one that met it
    Footprint m_xCells = {};
};

class Tovak_Space_Partitioning_ObjectMap
{
public:
    using Node = Tovak_Space_Partitioning_IndexPool::Node;

    // ---- Life ----

    static void SetBounds( const Mireo_AABB& xBounds ); // and clears; bounds of no use are reported, and the former ones stay
    static void Clear();                                // the next Update enters every object anew

    static void RemoveItem( uint32_t& uHandle ); // becomes TOVAK_SPACE_PARTITIONING_NO_ITEM, which is no mistake

    // ---- Frame ----

    static void Update();

    // ---- For the walks ----

    // In cells, the map's corner at 0.
    static Mireo_Vector_2 ToMapPoint( const Mireo_Vector_3& xPoint );
    static Mireo_Vector_2 ToMapVector( const Mireo_Vector_3& xVector );

    static const Node* GetCellList( int x, int y ); // null for an empty one

    // From one BeginQuery to the next an object is tested once, in however many cells it stands. True: something was hit.
    static void BeginQuery();
    static bool TestCellList( const Node* pxHead, const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput,
                              bool bBlockersOnly );
    static bool TestCellListBullet( const Node* pxHead, const Mireo_LOS_InputData& xInput, float& fRange );

private:
    static uint32_t AddItem( Tovak_ClientEntity_PhysicalObject& xObject );
    static void UpdateObject( Tovak_ClientEntity_PhysicalObject& xObject );
    static void UpdateItem( uint32_t uHandle, const Tovak_Space_Partitioning_Item::Footprint& xCells );
    static void RemoveFromCells( uint32_t uHandle );
};
