/*
 * Holds the loaded texts as tables of pointers into character buffers, all within one static state
 * object. Initialise marks the state as ready, sets the language and loads the file. A table has
 * to be allocated before texts are added to it, because the ids are checked against its size.
 * Pages live in a fixed array of slots, where a key's remainder picks the slot at which the search
 * begins. Shutdown and ResetPages free the buffers, and with them the text pointers that were
 * handed out.
 */
#include "Core/Mireo_LocalisedText.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"

#include <array>
#include <optional>

namespace
{
using Mireo_TextPageSlot = std::optional<Mireo_LocalisedTextPage>;

struct Mireo_LocalisedTextState
{
    bool m_bInitialised = false;
    unsigned int m_uLanguage = 0;
    std::vector<const Mireo_UnicodeChar*> m_apwszTexts; // into the buffer
    // Must keep its size once texts point into it, since a resize could move the characters.
    std::vector<Mireo_UnicodeChar> m_awcBuffer;

    Mireo_PageResetGroup m_eResetGroup = PAGERESETGROUP_LEVEL;
    // Pages are stored in the slots themselves, so a page keeps its address until it is reset.
    std::array<Mireo_TextPageSlot, MIREO_LOCALISEDTEXT_PAGE_STORAGE_SIZE> m_axPages;
};

Mireo_LocalisedTextState s_xLocalisedText;

// The first slot that suits, searching round from the key's own. A free slot ends no search: resets leave gaps.
template <class Test> Mireo_TextPageSlot* FindPageSlot( uint32_t uKey, Test fnSuits )
{
    auto& axPages = s_xLocalisedText.m_axPages;
    for ( size_t uStep = 0; uStep < axPages.size(); ++uStep )
    {
        // With 61 slots, key 130 starts at slot 8, goes on to slot 60 and then from 0 to 7, so
        // each slot is looked at once.
        Mireo_TextPageSlot& xSlot = axPages[( uKey + uStep ) % axPages.size()];
        if ( fnSuits( xSlot ) )
            return &xSlot;
    }
    return nullptr;
}

// Compares signed values, so a negative id is refused instead of turning into a huge index. An
// empty table refuses every id.
bool IsTextID( int iTextID, const std::vector<const Mireo_UnicodeChar*>& apwszTexts )
{
    return 0 <= iTextID && iTextID < std::ssize( apwszTexts );
}
}

bool Mireo_LocalisedText::Initialise( const char* szFileName, unsigned int uLanguage )
{
    // A second call without Shutdown is reported, then the old texts are dropped all the same;
    // otherwise the table and buffer would refuse to be allocated again.
    if ( !MIREO_VERIFY( !IsOperational(), "This is likely to cause serious memory fragmentation." ) )
        Shutdown();

    // Before the file is read: it may hold pages, and those of other languages are passed over.
    s_xLocalisedText.m_bInitialised = true;
    s_xLocalisedText.m_uLanguage = MIREO_VERIFY( uLanguage < MIREO_LT_L_NUM_LANGUAGES, "Unknown language" ) ? uLanguage : 0;

    // Also false when the file was read but damage was noted. The state stays initialised either
    // way, so IsOperational returns true until Shutdown.
    return MIREO_VERIFY( Mireo_Chunk_Loaders::LoadFile( szFileName ), "Unable to load project text file" ) &&
           Mireo_Chunk_Loaders::GetDamagedFile().empty();
}

void Mireo_LocalisedText::Shutdown()
{
    // Replaces the whole state, so the language goes back to 0 and the reset group to that of the
    // level.
    s_xLocalisedText = {};
}

bool Mireo_LocalisedText::IsOperational()
{
    return s_xLocalisedText.m_bInitialised;
}

unsigned int Mireo_LocalisedText::GetLanguage()
{
    return s_xLocalisedText.m_uLanguage;
}

const Mireo_UnicodeChar* Mireo_LocalisedText::GetText( int iTextID )
{
    const auto& apwszTexts = s_xLocalisedText.m_apwszTexts;
    if ( !MIREO_VERIFY( IsTextID( iTextID, apwszTexts ), "Invalid text ID requested or executable out of date." ) )
        return nullptr;
    // An id can be in range and still have no text: its entry is null from the allocation until
    // AddText fills it.
    MIREO_ASSERT( apwszTexts[iTextID], "Localised text not loaded or no text for this ID." );
    return apwszTexts[iTextID];
}

// The key itself is compared because several keys share a starting slot: 8 and 69 both begin at
// slot 8. A key that has no page costs a look at every slot.
Mireo_LocalisedTextPage* Mireo_LocalisedText::FindPage( uint32_t uKey )
{
    Mireo_TextPageSlot* pxSlot =
        FindPageSlot( uKey, [=]( const Mireo_TextPageSlot& xSlot ) { return xSlot && xSlot->m_uKey == uKey; } );
    return pxSlot ? &**pxSlot : nullptr;
}

const Mireo_UnicodeChar* Mireo_LocalisedText::GetPageText( const Mireo_LocalisedTextPage* pxPage, int iTextID )
{
    if ( !MIREO_VERIFY( pxPage && IsTextID( iTextID, pxPage->m_apwszTexts ), "bad localised text index" ) )
        return nullptr;
    MIREO_ASSERT( pxPage->m_apwszTexts[iTextID], "No text loaded for this ID in this page." );
    return pxPage->m_apwszTexts[iTextID];
}

void Mireo_LocalisedText::SetPageResetGroup( Mireo_PageResetGroup eGroup )
{
    s_xLocalisedText.m_eResetGroup = eGroup;
}

// Pages of other groups stay where they are. The emptied slots may lie between a key's starting
// slot and its page, which the search allows for.
void Mireo_LocalisedText::ResetPages( Mireo_PageResetGroup eGroup )
{
    MIREO_ASSERT( PAGERESETGROUP_PERMANENT != eGroup, "Surely you should just be calling Shutdown()...?" );
    for ( Mireo_TextPageSlot& xSlot : s_xLocalisedText.m_axPages )
    {
        if ( xSlot && xSlot->m_eResetGroup == eGroup )
            xSlot.reset();
    }
}

bool Mireo_LocalisedText::AllocateTable( unsigned int uNumStrings )
{
    if ( !MIREO_VERIFY( s_xLocalisedText.m_apwszTexts.empty(), "Already allocated." ) )
        return false;
    // The new entries are null, which AddText reads as "not loaded yet".
    s_xLocalisedText.m_apwszTexts.resize( uNumStrings );
    return true;
}

std::span<Mireo_UnicodeChar> Mireo_LocalisedText::AllocateStringBuffer( size_t uBytes )
{
    if ( !MIREO_VERIFY( s_xLocalisedText.m_awcBuffer.empty(), "already allocated string buffer" ) )
        return {};
    // Takes a size in bytes but stores characters; a remainder too small for a whole character is
    // dropped.
    s_xLocalisedText.m_awcBuffer.resize( uBytes / sizeof( Mireo_UnicodeChar ) );
    return s_xLocalisedText.m_awcBuffer;
}

bool Mireo_LocalisedText::AddText( int iTextID, const Mireo_UnicodeChar* wszText )
{
    auto& apwszTexts = s_xLocalisedText.m_apwszTexts;
    // The range check has to come first, as the second check indexes the table. The first text for
    // an id wins, and a later one is reported and refused.
    if ( !MIREO_VERIFY( IsTextID( iTextID, apwszTexts ), "Text ID above max num tags. Maybe your executable is out of date?" ) ||
         !MIREO_VERIFY( !apwszTexts[iTextID], "Text already loaded for this ID." ) )
        return false;
    apwszTexts[iTextID] = wszText;
    return true;
}

Mireo_LocalisedTextPage* Mireo_LocalisedText::CreatePage( uint32_t uKey, unsigned int uNumStrings, size_t uBufferBytes )
{
    // A page that exists comes back unchanged: its size, buffer and reset group stay, and the
    // arguments are ignored. Looking for it before a free slot matters, because a gap nearer to
    // the starting slot would otherwise take a second page with the same key.
    if ( Mireo_LocalisedTextPage* pxPage = FindPage( uKey ) )
        return pxPage;

    Mireo_TextPageSlot* pxSlot = FindPageSlot( uKey, []( const Mireo_TextPageSlot& xSlot ) { return !xSlot; } );
    if ( !MIREO_VERIFY( pxSlot, "Out of storage space for localised text pages. You need to increase "
                                "MIREO_LOCALISEDTEXT_PAGE_STORAGE_SIZE." ) )
        return nullptr;

    Mireo_LocalisedTextPage& xPage = pxSlot->emplace();
    xPage.m_uKey = uKey;
    xPage.m_eResetGroup = s_xLocalisedText.m_eResetGroup;
    xPage.m_apwszTexts.resize( uNumStrings );
    xPage.m_awcBuffer.resize( uBufferBytes / sizeof( Mireo_UnicodeChar ) );
    return &xPage;
}

bool Mireo_LocalisedText::AddPageText( Mireo_LocalisedTextPage* pxPage, int iTextID, const Mireo_UnicodeChar* wszText )
{
    // Accepts the null of a failed CreatePage and refuses the text.
    if ( !MIREO_VERIFY( pxPage && IsTextID( iTextID, pxPage->m_apwszTexts ), "bad localised text index" ) ||
         !MIREO_VERIFY( !pxPage->m_apwszTexts[iTextID], "Text already loaded for this ID in this page." ) )
        return false;
    pxPage->m_apwszTexts[iTextID] = wszText;
    return true;
}
