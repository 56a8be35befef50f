/*
 * Turns the level's module records into drawable strips. Three tables are read first: entries,
 * strips, and pairs of vertices and indices. Each entry then gets copies of its strips, whose
 * triangles go into the list of its buffer pair and are measured there for boxes and alpha.
 * Buffers are made once those lists are complete, and pointers to them are handed out last.
 */
#include "Rendering/Mireo_ModuleRenderData.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr D3DCOLOR MODULE_LEAST_OPAQUE_COLOUR = 0xFF000000;
// The two counts that open a pair, four bytes each.
constexpr size_t MODULE_LEAST_BUFFER_PAIR_SIZE = 8;

struct Mireo_ModuleEntry
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uNumberOfStrips, m_uFirstStrip, m_uBufferPair ); }

    uint32_t m_uNumberOfStrips = 0;
    uint32_t m_uFirstStrip = 0;
    uint32_t m_uBufferPair = 0;
};

// The file's three tables, for as long as its bytes live.
struct Mireo_ModuleTables
{
    explicit Mireo_ModuleTables( Mireo_RecordCursor& xRecord )
    {
        uint32_t uModules = 0, uStrips = 0, uBufferPairs = 0;
        xRecord.Field( uModules, uStrips, uBufferPairs );
        xRecord.Array( m_axEntries, uModules );

        xRecord.CheckCount( uStrips, Mireo_PartStrip::RECORD_SIZE );
        // The vector grows only as strips are read, so a false count ends with the failed cursor.
        while ( m_axStrips.size() < uStrips && !xRecord.HasFailed() )
            m_axStrips.push_back( Mireo_PartStrip::Read( xRecord ) );

        xRecord.CheckCount( uBufferPairs, MODULE_LEAST_BUFFER_PAIR_SIZE );
        while ( m_axData.size() < uBufferPairs && !xRecord.HasFailed() )
        {
            const auto [uVertices, uIndices] = xRecord.Read<std::array<uint32_t, 2>>();
            m_axData.emplace_back( xRecord, uVertices, sizeof( Mireo_ModuleVertex ), uIndices );
        }
    }

    bool Holds( const Mireo_ModuleEntry& xEntry ) const
    {
        // Added in 64 bits: in 32, 0xFFFFFFFF + 2 would wrap to 1 and pass.
        return xEntry.m_uBufferPair < m_axData.size() &&
               uint64_t{ xEntry.m_uFirstStrip } + xEntry.m_uNumberOfStrips <= m_axStrips.size();
    }

    std::vector<Mireo_ModuleEntry> m_axEntries;
    std::vector<Mireo_PartStrip> m_axStrips;
    std::vector<Mireo_StripData> m_axData;
};

// Call it after AddToList, as it looks the corners up in the list. A strip of 70 triangles has 210
// corners, and new boxes begin at corners 0, 96 and 192, the last for 6 triangles.
void ModuleRenderData_Measure( Mireo_ModuleStrip& xStrip, const Mireo_StripData& xData )
{
    constexpr uint32_t uCORNERS_PER_STRETCH = 3 * Mireo_ModuleStrip::TRIANGLES_PER_STRETCH;
    const std::span ausCorners = xData.GetList().subspan( xStrip.m_uStartVertexIndex, 3 * xStrip.m_uNumberOfTriangles );
    for ( size_t u = 0; u < ausCorners.size(); ++u )
    {
        if ( u % uCORNERS_PER_STRETCH == 0 )
            xStrip.m_axStretchBoxes.push_back( MIREO_EMPTY_AABB );
        const auto xVertex = xData.GetVertex<Mireo_ModuleVertex>( ausCorners[u] );
        xStrip.m_xBox.AddPoint( xVertex.m_xPosition );
        xStrip.m_axStretchBoxes.back().AddPoint( xVertex.m_xPosition );
        // Alpha is the top byte, so any colour with less than 0xFF there compares lower, whatever
        // its red, green and blue.
        xStrip.m_bHasVertexAlpha |= xVertex.m_uColour < MODULE_LEAST_OPAQUE_COLOUR;
    }
}
}

void Mireo_ModuleRenderData::Read( Mireo_RecordCursor& xRecord )
{
    *this = {};

    // Modules may share strips, and strips indices, so a small file could ask for endless work. No real one comes near having
    // as many strips and triangles as bytes.
    int64_t iAllowance = xRecord.GetBytesLeft();
    Mireo_ModuleTables xTables( xRecord );
    if ( xRecord.HasFailed() )
        return;

    for ( const Mireo_ModuleEntry& xEntry : xTables.m_axEntries )
    {
        // Added even when the entry is then skipped, so that modules and entries keep the same
        // index.
        Module& xModule = m_axModules.emplace_back();
        if ( xEntry.m_uNumberOfStrips == 0 || !MIREO_VERIFY( xTables.Holds( xEntry ), "A module's geometry is not in the file" ) )
            continue;

        Mireo_StripData& xData = xTables.m_axData[xEntry.m_uBufferPair];
        for ( const Mireo_PartStrip& xPart :
              std::span( xTables.m_axStrips ).subspan( xEntry.m_uFirstStrip, xEntry.m_uNumberOfStrips ) )
        {
            Mireo_ModuleStrip& xStrip = xModule.m_axStrips.emplace_back();
            static_cast<Mireo_PartStrip&>( xStrip ) = xPart;
            // The 1 makes a strip without triangles cost something too.
            iAllowance -= 1 + int64_t{ xData.AddToList( xStrip ) };
            if ( !MIREO_VERIFY( iAllowance >= 0, "The modules name more geometry than the file holds" ) )
            {
                *this = {};
                return;
            }
            ModuleRenderData_Measure( xStrip, xData );
        }
    }

    for ( const Mireo_StripData& xData : xTables.m_axData )
        m_axBuffers.emplace_back( xData, Mireo_StripBuffers::FOR_FIXED_FUNCTION );
    for ( size_t u = 0; u < m_axModules.size(); ++u )
    {
        const uint32_t uPair = xTables.m_axEntries[u].m_uBufferPair;
        // The test for strips must come first: a skipped entry may name a pair that doesn't exist.
        // The pointers hold because m_axBuffers no longer grows.
        if ( !m_axModules[u].m_axStrips.empty() && m_axBuffers[uPair].IsDrawable() )
            m_axModules[u].m_pxBuffers = &m_axBuffers[uPair];
    }
}
