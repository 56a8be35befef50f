/*
 * Holds point lights in two stores: static photons in a vector that is replaced as a whole,
 * together with the tree of their boxes, and dynamic ones in a pool, made and released one by one.
 * Replacing the static ones also clears the current lighting solution and raises the generation,
 * since pointers into the old vector die with it.
 */
#include "Light/Mireo_Photon.h"

#include "Light/Mireo_LightingSolution.h"

namespace
{
constexpr int PHOTONS_PER_BLOCK = 16;
}

Mireo_Mempool<Mireo_Photon> Mireo_Photon::s_xDynamicPhotons{ PHOTONS_PER_BLOCK };
std::vector<Mireo_Photon> Mireo_Photon::s_pxStaticPhotonStorage;

void Mireo_Photon::Initialise()
{
    Shutdown();
}

void Mireo_Photon::Reset()
{
    MIREO_ASSERT( s_pxStaticPhotonStorage.empty(), "shouldn't be any static photons when Reset() is called" );
    Mireo_LightingSolution::ClearCurrent();
    s_xDynamicPhotons.Clear();
}

void Mireo_Photon::Shutdown()
{
    // Goes first, for Reset asserts that there are no static photons.
    SetStaticPhotons( {} );
    Reset();
}

void Mireo_Photon::SetStaticPhotons( std::vector<Mireo_Photon> axPhotons )
{
    Mireo_LightingSolution::ClearCurrent();
    ++s_uStaticGeneration;
    s_pxStaticPhotonStorage = std::move( axPhotons );
    s_pxStaticPhotonTree.Destroy();

    // One box for each photon in the same order, so a box and its photon share an index.
    std::vector<Mireo_AABB> axBoxes;
    for ( const Mireo_Photon& xPhoton : s_pxStaticPhotonStorage )
        axBoxes.push_back( xPhoton.GetTreeBox() );
    if ( !axBoxes.empty() )
        s_pxStaticPhotonTree.Create( axBoxes );
}

Mireo_Photon* Mireo_Photon::Create()
{
    const int iHandle = s_xDynamicPhotons.Allocate();
    if ( iHandle == MIREO_INVALID_HANDLE )
        return nullptr;
    // Assigns the whole photon, so a reused slot keeps no field of its former owner. Release needs
    // the handle stored here.
    return &( *s_xDynamicPhotons.Get( iHandle ) = { .m_iHandle = iHandle, .m_uFlags = FLAG_ACTIVE } );
}

void Mireo_Photon::Release( Mireo_Photon* pxPhoton )
{
    if ( pxPhoton )
        s_xDynamicPhotons.Free( pxPhoton->m_iHandle );
}

float Mireo_Photon::GetFalloff( const Mireo_Vector_3& xPoint ) const
{
    const float fDistance = ( m_xPosition - xPoint ).Magnitude();
    // At a quarter of the range this gives 0.75. A range of 0 fails the comparison, so it never
    // divides by zero.
    return fDistance < m_fRange ? 1.0f - fDistance / m_fRange : 0.0f;
}

Mireo_AABB Mireo_Photon::GetTreeBox() const
{
    // A file may give any range; the tree needs boxes whose centres can be worked out.
    const Mireo_AABB xCube = GetCube( std::min( m_fRange, Mireo_Maths::LargeFloat ) );
    if ( !( m_uFlags & FLAG_HAS_BOX ) )
        return xCube;

    const Mireo_AABB xShared = { std::max( xCube.MinX, m_xBox.MinX ), std::min( xCube.MaxX, m_xBox.MaxX ),
                                 std::max( xCube.MinY, m_xBox.MinY ), std::min( xCube.MaxY, m_xBox.MaxY ),
                                 std::max( xCube.MinZ, m_xBox.MinZ ), std::min( xCube.MaxZ, m_xBox.MaxZ ) };
    // A box that doesn't meet the cube leaves nothing to share. The photon then gets a box without
    // size at its own position, which keeps the indices in step.
    return xShared.IsEmpty() ? GetCube( 0.0f ) : xShared;
}
