/*
 * Collects shapes, skins and glass and draws them in order of a 32-bit key: opaque things first,
 * grouped by type and texture, then the rest from far to near. Begin opens a batch, the Add
 * methods copy a small item into a fixed store and queue a pointer to it, and Flush links the
 * queue into a binary tree and draws it in order. Items refer to their instance, animation or
 * glass by pointer, so these must live until Flush.
 */
#include "Rendering/Mireo_SortedRender.h"

#include "Animation/Mireo_Animation.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Shapes/Mireo_ShapeInstance.h"

#include <new>

namespace
{
constexpr float MAX_SORT_DISTANCE = 2000000.0f;
// The farthest distance gives 2000000 * 1000 = 2000000000, which still fits a signed 32-bit
// integer; inverted it is 2294967295, far above a type number shifted by 16 bits.
constexpr float DEPTH_KEYS_PER_UNIT = 1000.0f; // so that even the farthest depth key is above every material key

// The order counts: the type is the upper part of a material key, so opaque shapes are drawn
// before skinned characters, and those before rigid hierarchies.
enum class Mireo_SortedItemType : uint32_t
{
    Shape,
    SkinnedCharacter,
    RigidHierarchy,
    Glass,
};

// Drawn by ascending key. The links are those of the tree that Flush sorts with.
struct Mireo_SortedRenderItem
{
    Mireo_SortedItemType m_eType;
    uint32_t m_uKey = 0;
    uint32_t m_uCameraMask = 0;
    Mireo_SortedRenderItem* m_pxLeft = nullptr;
    Mireo_SortedRenderItem* m_pxRight = nullptr;
};

struct Mireo_SortedShapeItem : Mireo_SortedRenderItem
{
    Mireo_ShapeInstance* m_pxInstance;
};

struct Mireo_SortedSkinItem : Mireo_SortedRenderItem
{
    Mireo_Animation* m_pxAnimation;
    Mireo_Vector_3 m_xPosition;
    Mireo_Matrix_3x3 m_xOrientation;
    uint32_t m_uRenderFlags;
    Mireo_Vector_3 m_xCentre;
    float m_fRadius;
};

struct Mireo_SortedGlassItem : Mireo_SortedRenderItem
{
    Mireo_SortedGlass* m_pxGlass;
};

// Items lie here back to back. They all have the alignment of their base, which QueueItem asserts,
// so adding up their sizes keeps each one aligned.
alignas( Mireo_SortedRenderItem ) std::byte s_aucSortedStorage[MIREO_SORTEDRENDER_STORAGESIZE];
uint32_t s_uStorageUsed = 0;
Mireo_SortedRenderItem* s_apxSortedQueue[MIREO_SORTEDRENDER_QUEUESIZE];
int s_iQueueSize = 0;

template <class Item> void QueueItem( Item xItem, uint32_t uKey, uint32_t uCameraMask )
{
    constexpr uint32_t uSize = sizeof( Item );
    static_assert( uSize < MIREO_SORTEDRENDER_STORAGESIZE && alignof( Item ) == alignof( Mireo_SortedRenderItem ) );

    if ( !MIREO_VERIFY( uSize + s_uStorageUsed <= MIREO_SORTEDRENDER_STORAGESIZE,
                        "Not enough space to store details of all items that need to be sorted." ) ||
         !MIREO_VERIFY( s_iQueueSize < MIREO_SORTEDRENDER_QUEUESIZE, "Too many items to sort this frame" ) )
    {
        // A full batch is drawn at once and the item starts a new one, where the assertion above
        // guarantees that it fits. Order holds only within a batch: whatever comes later is drawn
        // over the earlier items, even if it is farther away.
        Mireo_SortedRender::Flush();
        Mireo_SortedRender::Begin();
    }

    xItem.m_uKey = uKey;
    xItem.m_uCameraMask = uCameraMask;
    s_apxSortedQueue[s_iQueueSize++] = new ( s_aucSortedStorage + s_uStorageUsed ) Item( xItem );
    s_uStorageUsed += uSize;
}

uint32_t GetMaterialKey( Mireo_SortedItemType eType, int iMaterialID )
{
    // Adding one turns a texture ID of -1 into 0; unchanged, it would set every bit of the key. A
    // rigid hierarchy with texture 9 gets 2 * 65536 + 10 = 131082.
    return static_cast<uint32_t>( eType ) << 16 | static_cast<uint32_t>( Mireo_Material_System::GetTextureID( iMaterialID ) + 1 );
}

// The nearer, the larger.
uint32_t GetDepthKey( int iCamera, const Mireo_Vector_3& xPosition )
{
    // The current camera stays changed afterwards, so code that adds items must set its own camera
    // again if it needs it.
    Mireo_Camera::SetCurrentCamera( iCamera );
    const float fDistance = ( xPosition - Mireo_Camera::GetCurrentCamera().m_xPosition ).Magnitude();
    // Distance 5.25 becomes 5250 and, inverted, 4294962045; distance 2 gives 4294965295 and is
    // drawn later, over it.
    return ~static_cast<uint32_t>( std::lrint( std::fmin( fDistance, MAX_SORT_DISTANCE ) * DEPTH_KEYS_PER_UNIT ) );
}

// The distance differs from camera to camera, so each camera in the mask gets its own copy of the
// item with only its bit set.
template <class Item> void QueueByDepth( const Item& xItem, const Mireo_Vector_3& xPosition, uint32_t uCameraMask )
{
    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
        if ( const uint32_t uCameraBit = 1u << iCamera; uCameraMask & uCameraBit )
            QueueItem( xItem, GetDepthKey( iCamera, xPosition ), uCameraBit );
}

template <class Item>
void QueueByLook( const Item& xItem, int iMaterialID, float fAlpha, const Mireo_Vector_3& xPosition, uint32_t uCameraMask )
{
    // Opaque items don't depend on the distance, so one item serves all cameras. Any alpha other
    // than exactly 1 sorts by depth.
    if ( fAlpha == 1.0f && !Mireo_PlatformRender::IsMaterialSorted( iMaterialID ) )
        QueueItem( xItem, GetMaterialKey( xItem.m_eType, iMaterialID ), uCameraMask );
    else
        QueueByDepth( xItem, xPosition, uCameraMask );
}

// Ties go left or right by the bits of the queue index, which keeps a crowd with one texture from growing into a list.
void InsertIntoSortTree( int iQueueIndex )
{
    Mireo_SortedRenderItem* const pxItem = s_apxSortedQueue[iQueueIndex];
    // Points at the link to follow, so that the new item can be written into the empty link where
    // the walk ends. The root is already there, as Flush inserts from index 1.
    Mireo_SortedRenderItem** ppxLink = &s_apxSortedQueue[0];
    for ( int iTieBits = iQueueIndex; *ppxLink; )
    {
        Mireo_SortedRenderItem& xNode = **ppxLink;
        bool bRight = xNode.m_uKey < pxItem->m_uKey;
        if ( xNode.m_uKey == pxItem->m_uKey )
        {
            // With equal keys throughout, index 5 (binary 101) goes right at item 0 and then left
            // at item 1. Items with equal keys are therefore not drawn in the order they were
            // added.
            bRight = iTieBits & 1;
            iTieBits >>= 1;
        }
        ppxLink = bRight ? &xNode.m_pxRight : &xNode.m_pxLeft;
    }
    *ppxLink = pxItem;
}

void DrawSortedSkin( const Mireo_SortedSkinItem& xItem )
{
    Mireo_Hierarchy_System::RenderPosedSkin( xItem.m_pxAnimation, xItem.m_xPosition, xItem.m_xOrientation, xItem.m_uCameraMask,
                                             xItem.m_uRenderFlags, xItem.m_xCentre, xItem.m_fRadius, true );
}

void DrawSortedItem( const Mireo_SortedRenderItem& xItem )
{
    switch ( xItem.m_eType )
    {
    case Mireo_SortedItemType::Shape:
        return static_cast<const Mireo_SortedShapeItem&>( xItem ).m_pxInstance->Render( xItem.m_uCameraMask );
    case Mireo_SortedItemType::Glass:
        return static_cast<const Mireo_SortedGlassItem&>( xItem ).m_pxGlass->Render( xItem.m_uCameraMask );
    case Mireo_SortedItemType::SkinnedCharacter:
    // Both kinds hold the same data and are drawn alike; their type only affects the order.
    case Mireo_SortedItemType::RigidHierarchy: return DrawSortedSkin( static_cast<const Mireo_SortedSkinItem&>( xItem ) );
    }
    MIREO_FAIL( "Invalid item type." );
}

void DrawSortTree( const Mireo_SortedRenderItem* pxNode )
{
    // Smaller keys are on the left and are drawn first. Only left links recurse, so a long run to
    // the right costs no stack.
    for ( ; pxNode; pxNode = pxNode->m_pxRight )
    {
        DrawSortTree( pxNode->m_pxLeft );
        DrawSortedItem( *pxNode );
    }
}
}

void Mireo_SortedRender::Begin()
{
    MIREO_ASSERT( !m_bActive, "" );
    m_bActive = true;
    // Resetting the counters is enough to empty the batch; new items are built over the old ones.
    s_iQueueSize = 0;
    s_uStorageUsed = 0;
}

void Mireo_SortedRender::AddShape( Mireo_ShapeInstance* pxInstance, uint32_t uCameraMask )
{
    if ( !MIREO_VERIFY( m_bActive, "" ) )
        return;
    const Mireo_SortedShapeItem xItem = { { Mireo_SortedItemType::Shape }, pxInstance };
    // The key uses the alpha and position of this moment, while the instance is drawn as it is at
    // Flush.
    QueueByLook( xItem, pxInstance->GetMaterialID(), pxInstance->m_fAlpha, pxInstance->m_xPosition, uCameraMask );
}

void Mireo_SortedRender::AddAnimatedSkin( Mireo_Animation* pxAnimation, const Mireo_Vector_3& xPosition,
                                          const Mireo_Matrix_3x3& xOrientation, uint32_t uCameraMask, uint32_t uRenderFlags,
                                          const Mireo_Vector_3& xCentre, float fRadius )
{
    // pxAnimation is read before any check and must not be null; a missing skin is reported and
    // the item dropped.
    const Mireo_Hierarchy* pxSkin = pxAnimation->Skin;
    if ( !MIREO_VERIFY( m_bActive, "" ) || !MIREO_VERIFY( pxSkin, "" ) )
        return;
    const auto eType = pxSkin->IsSkinned() ? Mireo_SortedItemType::SkinnedCharacter : Mireo_SortedItemType::RigidHierarchy;
    const Mireo_SortedSkinItem xItem = { { eType }, pxAnimation, xPosition, xOrientation, uRenderFlags, xCentre, fRadius };
    const int iOverride = pxAnimation->m_iMaterialOverride;
    const int iMaterialID = iOverride != MIREO_MATERIAL_NONE ? iOverride : Mireo_PlatformRender::GetSkinMaterial( *pxSkin );
    QueueByLook( xItem, iMaterialID, pxAnimation->m_fAlpha, xItem.m_xPosition, uCameraMask );
}

void Mireo_SortedRender::AddGlass( Mireo_SortedGlass* pxGlass, uint32_t uCameraMask )
{
    // Glass is sorted by depth whatever its look, measured from its centre.
    if ( MIREO_VERIFY( m_bActive, "" ) && MIREO_VERIFY( pxGlass, "" ) )
        QueueByDepth( Mireo_SortedGlassItem{ { Mireo_SortedItemType::Glass }, pxGlass }, pxGlass->GetCentre(), uCameraMask );
}

void Mireo_SortedRender::Flush()
{
    if ( !MIREO_VERIFY( m_bActive, "" ) )
        return;
    // Cleared before drawing, so that anything added while the batch is drawn is refused instead
    // of changing the queue.
    m_bActive = false;

    for ( int iQueueIndex = 1; iQueueIndex < s_iQueueSize; ++iQueueIndex )
        InsertIntoSortTree( iQueueIndex );
    // The first entry may be left over from an earlier batch when the queue is empty, so it can't
    // be tested for null instead.
    if ( s_iQueueSize > 0 )
        DrawSortTree( s_apxSortedQueue[0] );
}
