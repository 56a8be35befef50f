/*
 * Holds one buffer of characters and a map from hash ids to places in it. The loader calls
 * Allocate, fills the span from GetStringBuffer and hands each text to AddText; GetText gives the
 * stored pointer back. Such a pointer ends with the buffer, at the next Allocate, Reset or
 * Shutdown.
 */
#include "Core/Mireo_HashedLocalisedText.h"

#include "Core/Mireo_Assert.h"

#include <unordered_map>
#include <vector>

namespace
{
struct Mireo_HashedTextStore
{
    int m_iCapacity = 0;                                             // 0: there is no store
    std::unordered_map<uint32_t, const Mireo_UnicodeChar*> m_xTexts; // into the buffer
    std::vector<Mireo_UnicodeChar> m_awcBuffer;
};

Mireo_HashedTextStore s_xHashedText;
}

void Mireo_HashedLocalisedText::Reset()
{
    s_xHashedText = {};
}

void Mireo_HashedLocalisedText::Shutdown()
{
    Reset();
}

const Mireo_UnicodeChar* Mireo_HashedLocalisedText::GetText( uint32_t uHashID )
{
    const auto xFound = s_xHashedText.m_xTexts.find( uHashID );
    if ( !MIREO_VERIFY( s_xHashedText.m_iCapacity > 0, "No strings loaded" ) ||
         !MIREO_VERIFY( xFound != s_xHashedText.m_xTexts.end(), "Failed to find string for this hash ID" ) )
        return nullptr;
    return xFound->second;
}

bool Mireo_HashedLocalisedText::Allocate( int iNumStrings, size_t uBufferBytes )
{
    Reset();
    // The old texts are gone by now, so a count of 0 leaves no store at all.
    if ( iNumStrings <= 0 )
        return false;
    s_xHashedText.m_iCapacity = iNumStrings;
    s_xHashedText.m_xTexts.reserve( iNumStrings );
    s_xHashedText.m_awcBuffer.resize( uBufferBytes / sizeof( Mireo_UnicodeChar ) );
    return true;
}

std::span<Mireo_UnicodeChar> Mireo_HashedLocalisedText::GetStringBuffer()
{
    return s_xHashedText.m_awcBuffer;
}

bool Mireo_HashedLocalisedText::AddText( uint32_t uHashID, const Mireo_UnicodeChar* wszString )
{
    auto& xTexts = s_xHashedText.m_xTexts;
    // The first check that fails ends the chain, so a full store reports the lack of space even
    // for an id it has. A duplicate leaves the first text in place.
    return MIREO_VERIFY( wszString, "Null text" ) &&
           MIREO_VERIFY( s_xHashedText.m_iCapacity > 0, "No storage space for strings" ) &&
           MIREO_VERIFY( std::ssize( xTexts ) < s_xHashedText.m_iCapacity, "Not enough space was allocated for strings" ) &&
           MIREO_VERIFY( xTexts.emplace( uHashID, wszString ).second, "Entry for this hash value already exists" );
}
