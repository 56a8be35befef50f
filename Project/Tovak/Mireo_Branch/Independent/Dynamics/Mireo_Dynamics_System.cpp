// The system's life, the pools of blocks and the tree over the static ones.

#include "Dynamics/Mireo_Dynamics_System.h"

#include "Core/Mireo_Assert.h"

namespace
{
int s_aiNumberOfUsedBlocks[MIREO_NUMBER_OF_DYNAMIC_BLOCK_TYPES] = {};

bool Dynamics_IsBlockType( MIREO_DYNAMIC_BLOCK_TYPE eType )
{
    return eType >= 0 && eType < MIREO_NUMBER_OF_DYNAMIC_BLOCK_TYPES;
}
}

template <class Use> void Mireo_Dynamics_System::WithPool( MIREO_DYNAMIC_BLOCK_TYPE eType, Use&& fnUse )
{
    switch ( eType )
    {
    case MIREO_DYNAMIC_BLOCK_DYNAMIC: return fnUse( s_xDynamicPool );
    case MIREO_DYNAMIC_BLOCK_STATIC: return fnUse( s_xStaticPool );
    case MIREO_DYNAMIC_BLOCK_MOVER: return fnUse( s_xMoverPool );
    case MIREO_DYNAMIC_BLOCK_EXTERNAL: return fnUse( s_xExternalPool );
    default: MIREO_FAIL( "Invalid dynamics block type" );
    }
}

void Mireo_Dynamics_System::Initialise()
{
    s_fGravity = DEFAULT_GRAVITY;
    Reset();
}

void Mireo_Dynamics_System::Shutdown()
{
    Reset();
}

void Mireo_Dynamics_System::Reset()
{
    ClearBlocks();
    DestroyStaticObjectTree();
}

void Mireo_Dynamics_System::CreateBlock( Mireo_Dynamic_Object*& pxBlock, MIREO_DYNAMIC_BLOCK_TYPE eType )
{
    if ( pxBlock && pxBlock->GetType() == eType )
        return;

    const Mireo_Dynamic_Flags xFormer = pxBlock ? *pxBlock : Mireo_Dynamic_Flags{};
    DestroyBlock( pxBlock );
    if ( !MIREO_VERIFY( eType != MIREO_DYNAMIC_BLOCK_STATIC || !s_bStaticBlocksClosed,
                        "Static objects should only be created at startup or in the first entity update." ) )
        return;

    WithPool( eType, [&]( auto& xPool ) { pxBlock = AllocateBlock( xPool ); } );
    if ( !pxBlock )
        return;

    pxBlock->m_bIgnore = xFormer.m_bIgnore;
    pxBlock->m_bCanStep = xFormer.m_bCanStep;
    pxBlock->m_bNoDynamicCollision = xFormer.m_bNoDynamicCollision;
    pxBlock->m_bKeepFlag400 = xFormer.m_bKeepFlag400;
    ++s_aiNumberOfUsedBlocks[eType];
    s_bStaticTreeStale |= eType == MIREO_DYNAMIC_BLOCK_STATIC;
}

template <class Pool> Mireo_Dynamic_Object* Mireo_Dynamics_System::AllocateBlock( Pool& xPool )
{
    const int iHandle = xPool.Allocate();
    if ( !MIREO_VERIFY( iHandle != MIREO_INVALID_HANDLE, "Out of memory or too many dynamics blocks of this type." ) )
        return nullptr;

    Mireo_Dynamic_Object* pxNewBlock = xPool.Get( iHandle );
    pxNewBlock->Reset();
    pxNewBlock->SetId( iHandle );
    return pxNewBlock;
}

void Mireo_Dynamics_System::DestroyBlock( Mireo_Dynamic_Object*& pxBlock )
{
    const Mireo_Dynamic_Object* pxGone = std::exchange( pxBlock, nullptr );
    if ( !pxGone )
        return;

    const MIREO_DYNAMIC_BLOCK_TYPE eType = pxGone->GetType();
    WithPool( eType, [&]( auto& xPool ) {
        xPool.Free( pxGone->GetHandle() );
        --s_aiNumberOfUsedBlocks[eType];
    } );
    s_bStaticTreeStale |= eType == MIREO_DYNAMIC_BLOCK_STATIC;
    EmptyObjectLists();

    // The next block gets the same id, and is somebody else.
    s_xDynamicPool.ForEach( [&]( Body& xBody ) {
        if ( xBody.m_iIgnoreId == pxGone->GetId() )
            xBody.m_iIgnoreId = MIREO_NO_DYNAMIC_ID;
    } );
}

void Mireo_Dynamics_System::ClearBlocks()
{
    s_xDynamicPool.Clear();
    s_xStaticPool.Clear();
    s_xMoverPool.Clear();
    s_xExternalPool.Clear();
    std::ranges::fill( s_aiNumberOfUsedBlocks, 0 );

    s_bStaticTreeStale = true;
    s_pxCurrentObject = nullptr;
    EmptyObjectLists();
}

void Mireo_Dynamics_System::DestroyStaticObjectTree()
{
    s_xStaticTree.Destroy();
    s_bStaticTreeStale = true;
    s_bStaticBlocksClosed = false;
}

int Mireo_Dynamics_System::GetNumberOfUsedBlocks( MIREO_DYNAMIC_BLOCK_TYPE eType )
{
    return Dynamics_IsBlockType( eType ) ? s_aiNumberOfUsedBlocks[eType] : 0;
}

// Does nothing while the tree is up to date.
void Mireo_Dynamics_System::BuildStaticObjectTree()
{
    if ( !s_bStaticTreeStale && !Mireo_DynamicBlock_Static::s_bAnyBoxChanged )
        return;
    s_bStaticTreeStale = Mireo_DynamicBlock_Static::s_bAnyBoxChanged = false;

    static std::vector<Mireo_AABB> s_axBoxes; // kept, so that an object that breaks in play allocates nothing
    s_axBoxes.clear();
    s_apxStaticTreeBlocks.clear();
    s_xStaticPool.ForEach( []( const Mireo_Dynamic_Object& xBlock ) {
        s_axBoxes.push_back( xBlock.GetWorldBox() );
        s_apxStaticTreeBlocks.push_back( &xBlock );
    } );

    if ( s_axBoxes.empty() )
        s_xStaticTree.Destroy();
    else
        s_xStaticTree.Create( s_axBoxes );
}

// A body of no pool, for one query.
Mireo_DynamicBlock_Dynamic Mireo_Dynamics_System::MakeProbe( const Mireo_Vector_3& xPosition,
                                                             const Mireo_Collision_Object& xShape, int iIgnoreId )
{
    Body xProbe;
    xProbe.SetCollisionObject( &xShape );
    xProbe.SetPosition( xPosition );
    xProbe.m_iIgnoreId = iIgnoreId;
    return xProbe;
}

Mireo_DynamicBlock_Dynamic* Mireo_Dynamics_System::AsBody( Mireo_Dynamic_Object& xDynamic )
{
    const bool bDynamic = xDynamic.GetType() == MIREO_DYNAMIC_BLOCK_DYNAMIC;
    return MIREO_VERIFY( bDynamic, "MoveObject called with non-dynamic object" ) ? static_cast<Body*>( &xDynamic ) : nullptr;
}
