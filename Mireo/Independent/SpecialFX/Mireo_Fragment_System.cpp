/*
 * Keeps the fragment types in a table that is searched by key, and throws their pieces when a
 * thing breaks. A lookup goes from the key through a hash tree to an index in a deque, and
 * spawning then makes one animated entity or calls the game's function once for each copy of a
 * piece. The tree and the deque are shared by all the static methods and must change together.
 * Initialise has to run before the first lookup.
 */
#include "SpecialFX/Mireo_Fragment_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashTree.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Object/Mireo_ClientEntity_Fragment.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Shapes/Mireo_Shape.h"
#include "Shapes/Mireo_Shape_System.h"

#include <deque>
#include <optional>

namespace
{
// It holds indices into the deque below, so one may not be cleared without the other. Without a
// value the system is not initialised, and lookups report that.
std::optional<Mireo_HashTree> s_pxFragmentTree; // from a key to its place among the types
// A deque, because appending to it leaves the earlier elements where they are, and callers keep
// pointers to them.
std::deque<Mireo_FragmentType> s_axFragmentTypes;

constexpr int FRAGMENT_MAX_COPIES = 64; // whatever a file says
constexpr Mireo_AABB FRAGMENT_DEFAULT_BOX = Mireo_AABB{}.Grown( 0.2f );
constexpr Mireo_AABB FRAGMENT_SCATTER = Mireo_AABB{}.Grown( 0.3f ); // added to the direction in which a piece bursts
constexpr Mireo_Vector_3 FRAGMENT_UP = { 0.0f, -1.0f, 0.0f };

Mireo_Vector_3 Fragment_ChoosePointIn( const Mireo_AABB& xBox )
{
    return { Mireo_Maths::RandomFloatInRange( xBox.MinX, xBox.MaxX ), Mireo_Maths::RandomFloatInRange( xBox.MinY, xBox.MaxY ),
             Mireo_Maths::RandomFloatInRange( xBox.MinZ, xBox.MaxZ ) };
}

// Away from the middle, in the thing's own axes.
Mireo_Vector_3 Fragment_ChooseBurst( const Mireo_Vector_3& xOffset, float fSpeed )
{
    // A piece exactly in the middle has no direction to normalise, so it goes up, which is
    // negative Y.
    const Mireo_Vector_3 xOutwards = xOffset == Mireo_Vector_3{} ? FRAGMENT_UP : xOffset.Normalised();
    // Before the scatter is added, a piece leaves at twice fSpeed: 10 for a speed of 5.
    return ( xOutwards + Fragment_ChoosePointIn( FRAGMENT_SCATTER ) ) * ( 2 * fSpeed );
}
}

void Mireo_FragmentPiece::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uPieceID, m_xOffset, m_uFlags, m_iCopies );
}

void Mireo_Fragment_System::Initialise()
{
    Reset();
}

void Mireo_Fragment_System::Shutdown()
{
    s_axFragmentTypes.clear();
    s_pxFragmentTree.reset();
}

void Mireo_Fragment_System::Reset()
{
    s_axFragmentTypes.clear();
    s_pxFragmentTree.emplace();
}

// False has two meanings: with a pointer the type was there already, with null it could not be
// added. Callers must therefore test pxType as well.
bool Mireo_Fragment_System::FindOrAddFragmentType( uint32_t uKey, Mireo_FragmentType*& pxType )
{
    pxType = FindFragmentType( uKey );
    int iIndex = static_cast<int>( s_axFragmentTypes.size() );
    if ( pxType || !s_pxFragmentTree ||
         !MIREO_VERIFY( iIndex < MIREO_MAX_FRAGMENT_TYPES, "Maximum number of fragment types reached" ) )
        return false;

    // iIndex is the size before the append, thus the place that the next line fills. Anything
    // added in between would make the key lead to the wrong type.
    s_pxFragmentTree->Find( uKey, true, iIndex );
    pxType = &s_axFragmentTypes.emplace_back( Mireo_FragmentType{ .m_uKey = uKey } );
    return true;
}

Mireo_FragmentType* Mireo_Fragment_System::FindFragmentType( uint32_t uKey )
{
    if ( !MIREO_VERIFY( s_pxFragmentTree, "Not Initialised" ) )
        return nullptr;
    const int iIndex = s_pxFragmentTree->Find( uKey );
    return iIndex != MIREO_INVALID_HANDLE ? GetFragmentType( iIndex ) : nullptr;
}

Mireo_FragmentType* Mireo_Fragment_System::GetFragmentType( int iIndex )
{
    return MIREO_VERIFY( iIndex >= 0 && iIndex < std::ssize( s_axFragmentTypes ), "" ) ? &s_axFragmentTypes[iIndex] : nullptr;
}

uint32_t Mireo_Fragment_System::GetRemainsPieceID( uint32_t uKey )
{
    if ( const Mireo_FragmentType* pxType = FindFragmentType( uKey ) )
    {
        // The first piece with the flag wins. An unknown key and a type without such a piece both
        // end in 0.
        for ( const Mireo_FragmentPiece& xPiece : pxType->m_axPieces )
            if ( xPiece.m_uFlags & Mireo_FragmentPiece::FLAG_REMAINS )
                return xPiece.m_uPieceID;
    }
    return 0;
}

void Mireo_Fragment_System::SpawnFragmentsFromShapeInstance( const Mireo_ShapeInstance& xInstance,
                                                             const Mireo_Vector_3* pxDirection, float fSpeed )
{
    const Mireo_Shape* const pxShape = Mireo_Shape_System::GetShape( xInstance.GetShapeHashID() );
    const Mireo_FragmentType* const pxType = pxShape ? FindFragmentType( pxShape->GetFragmentKey() ) : nullptr;
    if ( !pxType )
        return;

    // A shape without a collision mesh still breaks: its pieces then start within the default box.
    const Mireo_CollisionMesh* const pxMesh = pxShape->GetLOSCollisionData();
    SpawnFragments( *pxType, xInstance.m_xPosition, xInstance.m_xOrientation, pxMesh ? &pxMesh->m_xAABB : nullptr, pxDirection,
                    fSpeed );
}

void Mireo_Fragment_System::SpawnFragments( const Mireo_FragmentType& xType, const Mireo_Vector_3& xPosition,
                                            const Mireo_Matrix_3x3& xOrientation, const Mireo_AABB* pxBox,
                                            const Mireo_Vector_3* pxDirection, float fSpeed )
{
    if ( xType.m_bWholeObject )
    {
        new Mireo_ClientEntity_AnimatedFragments( xType.m_uKey, xType.m_uKey, xPosition, xOrientation ); // it goes by itself
        return;
    }

    for ( const Mireo_FragmentPiece& xPiece : xType.m_axPieces )
    {
        // What remains is not thrown here; GetRemainsPieceID gives it to whoever wants to place
        // it.
        if ( !s_pfnCreateFragmentObject || ( xPiece.m_uFlags & Mireo_FragmentPiece::FLAG_REMAINS ) )
            continue;
        // A count of 500 gives 64 pieces, and zero or less gives none.
        for ( int iCopy = 0; iCopy < std::min( xPiece.m_iCopies, FRAGMENT_MAX_COPIES ); ++iCopy )
        {
            // In the thing's own axes. A random place is chosen anew for each copy, while copies
            // with a fixed offset all start at the same point.
            const Mireo_Vector_3 xOffset = xPiece.m_uFlags & Mireo_FragmentPiece::FLAG_FIXED_OFFSET
                                               ? xPiece.m_xOffset
                                               : Fragment_ChoosePointIn( pxBox ? *pxBox : FRAGMENT_DEFAULT_BOX );
            // A given direction is a velocity in the world, and fSpeed is only the spread around
            // it: a direction of length 10 with a speed of 2 gives between 8 and 12. The burst is
            // in the thing's axes and has to be turned first.
            const Mireo_Vector_3 xVelocity = pxDirection ? *pxDirection + Mireo_Maths::RandomUnitVector3() * fSpeed
                                                         : xOrientation * Fragment_ChooseBurst( xOffset, fSpeed );
            s_pfnCreateFragmentObject( xPiece.m_uPieceID, xOrientation * xOffset + xPosition, xOrientation, xVelocity );
        }
    }
}
