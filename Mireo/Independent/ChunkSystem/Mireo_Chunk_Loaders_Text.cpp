// The texts of a language: the main table, pages, and texts by hash id.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashedLocalisedText.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
// The main table is read in exactly this version. A 4 fails the first check of the loader and a 2
// fails the second, each with its own message.
constexpr int CHUNK_LOCAL_TEXT_VERSION = 3;
// Only an upper limit: older pages load too, and the two constants below tell which fields they
// lack.
constexpr int CHUNK_LOCAL_TEXT_PAGE_VERSION = 5;
constexpr int FIRST_PAGE_VERSION_WITH_NAME = 4;
// In version 5 the language comes before the name. Version 4 has the name alone, and version 3 has
// neither.
constexpr int FIRST_PAGE_VERSION_WITH_LANGUAGE = 5;
constexpr int MIREO_CHUNK_HASHEDLOCALISEDTEXT_VERSION = 0;

constexpr size_t LENGTH_BYTES = sizeof( uint32_t );
// Each hashed text starts with its id and then its length, 8 bytes before the first character.
constexpr size_t HASH_AND_LENGTH_BYTES = 2 * sizeof( uint32_t );

// The bytes of the body that are left for characters. The cursor fails when there isn't room for so many texts.
size_t GetStringSpace( Mireo_RecordCursor& xBody, uint32_t uNumStrings, size_t uBytesBeforeEach )
{
    // The check has to come before the subtraction, which would wrap around to a huge size if the
    // count were too large. With 40 bytes left and 3 texts of 4 bytes each before the characters,
    // 40 - 12 = 28 remain. The 0 of a failure can also be a true result, so callers ask
    // HasFailed() instead.
    return xBody.CheckCount( uNumStrings, uBytesBeforeEach ) ? xBody.GetBytesLeft() - uNumStrings * uBytesBeforeEach : 0;
}

// Reads a text into the front of the space, which shrinks by it. Null, and a failed cursor, for a length that can't be true.
const Mireo_UnicodeChar* ReadText( Mireo_RecordCursor& xBody, std::span<Mireo_UnicodeChar>& awcSpace )
{
    const uint32_t uLength = xBody.Read<uint32_t>(); // with the terminator
    // An empty text still has its terminator and thus length 1, so 0 is never valid. The upper
    // limit keeps first() and subspan() inside the buffer, and the lower one gives back() an
    // element to write to.
    if ( uLength == 0 || uLength > awcSpace.size() )
    {
        xBody.Fail();
        return nullptr;
    }
    const std::span<Mireo_UnicodeChar> awcText = awcSpace.first( uLength );
    // The span is a reference, so the caller's next text starts where this one ends: 20 free
    // characters and a length of 3 leave 17.
    awcSpace = awcSpace.subspan( uLength );
    xBody.Array( awcText );
    // Overwrites whatever the data had in the last place, so that a text can't run on into its
    // neighbour.
    awcText.back() = 0;
    return awcText.data();
}
}

bool Mireo_Chunk_Loaders::LoadLocalTextChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= CHUNK_LOCAL_TEXT_VERSION, "Chunk version is greater than highest supported!" ) ||
         !MIREO_VERIFY( xHeader.m_iVersion == CHUNK_LOCAL_TEXT_VERSION,
                        "Outdated Mireo_Chunk_LocalText version. Re-export your level." ) ||
         !MIREO_VERIFY( Mireo_LocalisedText::IsOperational(), "Should get here via Mireo_LocalisedText::Initialise()." ) )
        return false;

    const uint32_t uNumStrings = xHeader.m_auExtra[0];
    // Measured before anything is allocated, so a count that the body can't hold never reaches
    // AllocateTable().
    const size_t uSpace = GetStringSpace( xBody, uNumStrings, LENGTH_BYTES );
    if ( xBody.HasFailed() || !Mireo_LocalisedText::AllocateTable( uNumStrings ) )
        return false;

    std::span<Mireo_UnicodeChar> awcSpace = Mireo_LocalisedText::AllocateStringBuffer( uSpace );
    // The body holds no ids here: the position of a text is its id, so the order of the texts
    // matters.
    for ( uint32_t uTextID = 0; uTextID < uNumStrings; ++uTextID )
    {
        const Mireo_UnicodeChar* wszText = ReadText( xBody, awcSpace );
        if ( !wszText )
            return false;
        Mireo_LocalisedText::AddText( uTextID, wszText );
    }
    MIREO_ASSERT( awcSpace.empty(), "error in string allocation" );
    return true;
}

bool Mireo_Chunk_Loaders::LoadLocalTextPageChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= CHUNK_LOCAL_TEXT_PAGE_VERSION,
                        "Chunk version is greater than highest supported!" ) ||
         !MIREO_VERIFY( Mireo_LocalisedText::IsOperational(),
                        "Call Mireo_LocalisedText::Initialise() before loaded localised text pages." ) )
        return false;

    // Pages older than version 5 count as language 0, so they load only while that is the current
    // language.
    const uint32_t uLanguage = xHeader.m_iVersion >= FIRST_PAGE_VERSION_WITH_LANGUAGE ? xBody.Read<uint32_t>() : 0;
    // Comes before the search for the key, so a page of another language is passed over without a
    // report, even if its key is taken.
    if ( uLanguage != Mireo_LocalisedText::GetLanguage() )
        return false;
    if ( xHeader.m_iVersion >= FIRST_PAGE_VERSION_WITH_NAME )
        xBody.ReadText(); // the key says it all

    // A page that exists keeps its texts: callers hold pointers to them, and its buffer has their size.
    const uint32_t uKey = xHeader.m_auExtra[0];
    if ( !MIREO_VERIFY( !Mireo_LocalisedText::FindPage( uKey ), "Text already loaded for this ID in this page." ) )
        return false;

    const uint32_t uNumStrings = xHeader.m_auExtra[1];
    // Has to follow the reads of language and name, since it counts from where the cursor stands
    // now.
    const size_t uSpace = GetStringSpace( xBody, uNumStrings, LENGTH_BYTES );
    // After a failure no page is created, so the key stays free.
    Mireo_LocalisedTextPage* pxPage = xBody.HasFailed() ? nullptr : Mireo_LocalisedText::CreatePage( uKey, uNumStrings, uSpace );
    if ( !pxPage )
        return false;

    // A span of its own: it shrinks with each text while the page keeps its whole buffer.
    std::span<Mireo_UnicodeChar> awcSpace = pxPage->m_awcBuffer;
    for ( uint32_t uTextID = 0; uTextID < uNumStrings; ++uTextID )
    {
        const Mireo_UnicodeChar* wszText = ReadText( xBody, awcSpace );
        if ( !wszText )
            return false;
        Mireo_LocalisedText::AddPageText( pxPage, uTextID, wszText );
    }
    MIREO_ASSERT( awcSpace.empty(), "string allocation bug" );
    return true;
}

bool Mireo_Chunk_Loaders::LoadHashedTextChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_HASHEDLOCALISEDTEXT_VERSION, "Unknown chunk version" );
    const uint32_t uNumStrings = xHeader.m_auExtra[0];
    // Having no texts is a success, and nothing is allocated for it.
    if ( uNumStrings == 0 )
        return true;

    const size_t uSpace = GetStringSpace( xBody, uNumStrings, HASH_AND_LENGTH_BYTES );
    if ( xBody.HasFailed() || !Mireo_HashedLocalisedText::Allocate( uNumStrings, uSpace ) )
        return false;

    std::span<Mireo_UnicodeChar> awcSpace = Mireo_HashedLocalisedText::GetStringBuffer();
    for ( uint32_t u = 0; u < uNumStrings; ++u )
    {
        // The id has to be read before ReadText(), which expects the cursor to stand at the
        // length.
        const uint32_t uHashID = xBody.Read<uint32_t>();
        const Mireo_UnicodeChar* wszText = ReadText( xBody, awcSpace );
        if ( !wszText )
            return false;
        Mireo_HashedLocalisedText::AddText( uHashID, wszText );
    }
    // The lengths have to add up to exactly the space that was measured before the loop;
    // characters left over mean that the two disagree.
    MIREO_ASSERT( awcSpace.empty(), "alloc error in hashed strings" );
    return true;
}
