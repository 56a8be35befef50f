#include "SpecialFX/Mireo_Fragment_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashTree.h"
#include "Core/Mireo_RecordCursor.h"

#include <deque>
#include <optional>

namespace
{
std::optional<Mireo_HashTree> s_pxFragmentTree; // from a key to its place among the types
std::deque<Mireo_FragmentType> s_axFragmentTypes;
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

bool Mireo_Fragment_System::FindOrAddFragmentType( uint32_t uKey, Mireo_FragmentType*& pxType )
{
    pxType = FindFragmentType( uKey );
    int iIndex = static_cast<int>( s_axFragmentTypes.size() );
    if ( pxType || !s_pxFragmentTree ||
         !MIREO_VERIFY( iIndex < MIREO_MAX_FRAGMENT_TYPES, "Maximum number of fragment types reached" ) )
        return false;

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
        for ( const Mireo_FragmentPiece& xPiece : pxType->m_axPieces )
            if ( xPiece.m_uFlags & Mireo_FragmentPiece::FLAG_REMAINS )
                return xPiece.m_uPieceID;
    }
    return 0;
}

void Mireo_Fragment_System::SpawnFragmentsFromShapeInstance( const Mireo_ShapeInstance&, const Mireo_Vector_3*, float )
{
    MIREO_PENDING( "throw the pieces of a broken shape" );
}

void Mireo_Fragment_System::SpawnFragments( const Mireo_FragmentType&, const Mireo_Vector_3&, const Mireo_Matrix_3x3&,
                                            const Mireo_AABB*, const Mireo_Vector_3*, float )
{
    MIREO_PENDING( "throw the pieces of a broken thing" );
}
