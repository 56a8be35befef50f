/*
 * Keeps names in slots whose numbers others hold on to: removing a name empties its slot without
 * moving the rest, and adding one fills the first empty slot before the list grows. An empty
 * string marks a free slot throughout, which is why AddName gives none to an empty name. The
 * record holds only the taken slots, each with its index.
 */
#include "Cutscene/Mireo_NameList.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr int32_t NAMELIST_MAX_NAMES = 4096; // far more than a cutscene has; a file could ask for any number
constexpr int32_t NAMELIST_LEAST_NAMES = 8;  // whatever a file says is its highest index

struct NameList_Entry
{
    static constexpr size_t LEAST_SIZE = 8;

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_iIndex );
        xRecord.Text( m_xName );
    }

    int32_t m_iIndex = 0;
    std::string m_xName;
};

bool NameList_Has( const std::vector<std::string>& axNames, int iIndex )
{
    return iIndex >= 0 && iIndex < std::ssize( axNames );
}
}

const std::string& Mireo_NameList::GetName( int iIndex ) const
{
    // The caller gets a reference, so what it refers to has to outlive the call.
    static const std::string s_xNoName;
    return NameList_Has( m_axNames, iIndex ) ? m_axNames[iIndex] : s_xNoName;
}

int Mireo_NameList::AddName( std::string_view xName )
{
    if ( xName.empty() )
        return MIREO_NO_NAME;

    // With A, a free slot and C, the new name gets index 1. A name that is in the list already
    // gets a second slot.
    auto itFree = std::ranges::find( m_axNames, std::string() );
    if ( itFree == m_axNames.end() )
        itFree = m_axNames.emplace( itFree );
    *itFree = xName;
    return static_cast<int>( itFree - m_axNames.begin() );
}

void Mireo_NameList::SetName( int iIndex, std::string_view xName )
{
    if ( MIREO_VERIFY( iIndex >= 0 && iIndex < NAMELIST_MAX_NAMES, "invalid index" ) )
    {
        // Index 10 in a list of 8 makes 11 slots, with 8 and 9 free.
        if ( !NameList_Has( m_axNames, iIndex ) )
            m_axNames.resize( iIndex + 1 );
        m_axNames[iIndex] = xName;
    }
}

void Mireo_NameList::RemoveName( int iIndex )
{
    if ( MIREO_VERIFY( NameList_Has( m_axNames, iIndex ), "invalid index" ) )
        m_axNames[iIndex].clear();
}

void Mireo_NameList::CheckIndex( int& iIndex ) const
{
    // Tests the range alone, so the index of a free slot is kept.
    if ( iIndex != MIREO_NO_NAME && !MIREO_VERIFY( NameList_Has( m_axNames, iIndex ), "invalid index, using no name" ) )
        iIndex = MIREO_NO_NAME;
}

void Mireo_NameList::Fields( Mireo_RecordCursor& xRecord )
{
    std::vector<NameList_Entry> axEntries;
    for ( int32_t iIndex = 0; iIndex < std::ssize( m_axNames ); ++iIndex )
    {
        if ( !m_axNames[iIndex].empty() )
            axEntries.push_back( { iIndex, m_axNames[iIndex] } );
    }
    int32_t iHighest = axEntries.empty() ? MIREO_NO_NAME : axEntries.back().m_iIndex;

    const uint32_t uEntries = xRecord.Count( axEntries.size(), NameList_Entry::LEAST_SIZE );
    xRecord.Field( iHighest );
    xRecord.Array( axEntries, uEntries );
    if ( !xRecord.IsReading() )
        return;

    // Before the assign, so that the limit bounds what is allocated and adding 1 can't overflow.
    if ( iHighest >= NAMELIST_MAX_NAMES )
        return xRecord.Fail();
    m_axNames.assign( std::max( iHighest + 1, NAMELIST_LEAST_NAMES ), {} );
    for ( NameList_Entry& xEntry : axEntries )
    {
        if ( MIREO_VERIFY( NameList_Has( m_axNames, xEntry.m_iIndex ), "index>=0 && index<NumEntriesAllocated" ) )
            m_axNames[xEntry.m_iIndex] = std::move( xEntry.m_xName );
    }
}
