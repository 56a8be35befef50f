/*
 * Loads text tables (LTXT), pages of texts (PTXT) and hashed texts (HTXT) from files made in
 * memory, then looks the texts up through Mireo_LocalisedText and Mireo_HashedLocalisedText. Both
 * keep their state outside the fixture, so Initialise shuts them down before it loads "main", and
 * TearDown does so after each test. Bad input should give a null text and a report.
 */
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_HashedLocalisedText.h"
#include "Core/Mireo_LocalisedText.h"
#include "Support/Test_GameFolders.h"

namespace
{
constexpr unsigned int FRENCH = 2;

std::u16string Show( const Mireo_UnicodeChar* wszText )
{
    // A string can't be made from a null pointer, so a missing text gets a form that can be
    // compared.
    return wszText ? wszText : u"(null)";
}

std::u16string GetPageText( uint32_t uKey, int iTextID )
{
    // The page may be null: for a key without a page the lookup is expected to give a null text.
    return Show( Mireo_LocalisedText::GetPageText( Mireo_LocalisedText::FindPage( uKey ), iTextID ) );
}

void WritePage( Mireo_ChunkWriter& xFile, uint32_t uKey, unsigned int uLanguage, std::u16string_view xText )
{
    // Version 5 has a language and a name before the texts. The extra words are the key and the
    // number of texts.
    xFile.Begin( "PTXT", 5, 0, { uKey, 1 } ).U32( uLanguage ).String( "page" ).WideText( xText ).End();
}

class Texts : public testing::Test, public Test_GameFolders
{
protected:
    void TearDown() override { Shutdown(); }

    static void Shutdown()
    {
        Mireo_LocalisedText::Shutdown();
        Mireo_HashedLocalisedText::Shutdown();
    }
    void Initialise( std::span<const uint8_t> aucFile, unsigned int uLanguage = 0 )
    {
        // A table that is already there would be kept and the new one refused, so each load has to
        // start from nothing.
        Shutdown();
        m_xData.Write( "main", aucFile );
        Mireo_LocalisedText::Initialise( "main", uLanguage );
    }

    Mireo_ChunkWriter m_xFile;
};
}

TEST_F( Texts, AreFoundByID )
{
    m_xFile.Begin( "LTXT", 3, 0, { 3 } ).WideText( u"Gr\u00FC\u00DFe" ).WideText( u"" );
    // The length counts the terminator, as WideText writes it. Where there is none, the last
    // character gives way to it, so "abc" comes out as "ab".
    m_xFile.U32( 3 ).U16( 'a' ).U16( 'b' ).U16( 'c' ).End(); // no terminator
    Initialise( m_xFile.Finish() );
    EXPECT_EQ( Show( Mireo_LocalisedText::GetText( 0 ) ), u"Gr\u00FC\u00DFe" );
    EXPECT_EQ( Show( Mireo_LocalisedText::GetText( 1 ) ), u"" );
    EXPECT_EQ( Show( Mireo_LocalisedText::GetText( 2 ) ), u"ab" );
    EXPECT_NO_REPORTS();

    for ( const int iTextID : { -1, 3 } )
    {
        EXPECT_EQ( Mireo_LocalisedText::GetText( iTextID ), nullptr );
        EXPECT_REPORT( "Invalid text ID requested" );
        EXPECT_FALSE( Mireo_LocalisedText::AddText( iTextID, u"new" ) );
        EXPECT_REPORT( "Text ID above max num tags" );
    }

    // Callers keep the pointers, so a second table must not replace the first.
    const Mireo_UnicodeChar* wszFirst = Mireo_LocalisedText::GetText( 2 );
    Mireo_Chunk_Loaders::LoadFile( "main" );
    EXPECT_REPORT( "Already allocated." );
    EXPECT_EQ( Show( wszFirst ), u"ab" );
}

TEST_F( Texts, OfABadChunkAreMissing )
{
    // The body is always one length and four bytes, which hold 'a' and a terminator. A length of 0
    // leaves no room for a terminator, and 3 characters need six bytes. 0x40000000 lengths of four
    // bytes come to 2^32, which is 0 in 32 bits.
    const struct
    {
        int m_iVersion;
        uint32_t m_uCount;
        uint32_t m_uLength;
        const char* m_szReport;
    } axCases[] = {
        { 2, 1, 2, "Outdated Mireo_Chunk_LocalText" },
        { 4, 1, 2, "greater than highest supported" },
        { 3, 0x40000000, 2, "Read too much" },
        { 3, 1, 0, "Read too much" },
        { 3, 1, 3, "Read too much" },
        { 3, 2, 2, "Read too much" }, // the text would take the room of the next one's length
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Mireo_ChunkWriter xFile;
        Initialise(
            xFile.Begin( "LTXT", xCase.m_iVersion, 0, { xCase.m_uCount } ).U32( xCase.m_uLength ).U32( 'a' ).End().Finish() );
        // Even where the first text is sound, as with a count of 2, the table gives nothing.
        EXPECT_EQ( Mireo_LocalisedText::GetText( 0 ), nullptr );
        EXPECT_REPORT( xCase.m_szReport );
    }

    Shutdown();
    Mireo_LocalisedText::Initialise( "missing", 0 );
    EXPECT_REPORT( "Unable to load project text file" );
    // A missing file is reported, but the system still runs, only without texts.
    EXPECT_TRUE( Mireo_LocalisedText::IsOperational() );
}

TEST_F( Texts, PagesLoadInTheirOwnLanguageOnly )
{
    WritePage( m_xFile, 1, 0, u"yes" );
    WritePage( m_xFile, 1, FRENCH, u"oui" );
    // Version 4 has a name but no language, version 3 neither. Page 2 is missing in French and
    // there in language 0.
    m_xFile.Begin( "PTXT", 4, 0, { 2, 1 } ).String( "named" ).WideText( u"four" ).End();
    m_xFile.Begin( "PTXT", 3, 0, { 3, 2 } ).WideText( u"" ).WideText( u"three" ).End();

    Initialise( m_xFile.Finish(), FRENCH );
    EXPECT_EQ( GetPageText( 1, 0 ), u"oui" );
    EXPECT_FALSE( Mireo_LocalisedText::FindPage( 2 ) );

    Initialise( m_xFile.Finish() );
    EXPECT_EQ( GetPageText( 1, 0 ), u"yes" );
    EXPECT_EQ( GetPageText( 2, 0 ), u"four" );
    EXPECT_EQ( GetPageText( 3, 1 ), u"three" );
    EXPECT_NO_REPORTS();

    EXPECT_EQ( GetPageText( 3, 2 ), u"(null)" );
    EXPECT_EQ( GetPageText( 4, 0 ), u"(null)" );
    EXPECT_REPORT( "bad localised text index" );
}

TEST_F( Texts, APageThatComesAgainKeepsItsFirstTexts )
{
    WritePage( m_xFile, 1, 0, u"short" );
    WritePage( m_xFile, 1, 0, u"much longer than the first" );
    Initialise( m_xFile.Finish() );
    EXPECT_REPORT( "Text already loaded for this ID in this page." );
    EXPECT_EQ( GetPageText( 1, 0 ), u"short" );
}

TEST_F( Texts, PagesThatShareASlotOutliveAReset )
{
    constexpr uint32_t SLOTS = MIREO_LOCALISEDTEXT_PAGE_STORAGE_SIZE;
    // The keys differ by multiples of SLOTS, so they all leave the same remainder and compete for
    // one slot.
    const auto fnKey = []( uint32_t uPage ) { return 60 + uPage * SLOTS; };
    Initialise( m_xFile.Finish() );
    for ( uint32_t uPage = 0; uPage < SLOTS; ++uPage )
    {
        // The group holds for the pages created after it: even ones go with the level, odd ones
        // stay.
        Mireo_LocalisedText::SetPageResetGroup( uPage % 2 ? PAGERESETGROUP_PERMANENT : PAGERESETGROUP_LEVEL );
        ASSERT_TRUE( Mireo_LocalisedText::CreatePage( fnKey( uPage ), 1, 0 ) );
    }
    EXPECT_FALSE( Mireo_LocalisedText::CreatePage( fnKey( SLOTS ), 1, 0 ) );
    EXPECT_REPORT( "Out of storage space" );

    Mireo_LocalisedText::ResetPages( PAGERESETGROUP_LEVEL );
    // Each page left has gaps before it where even ones were, and the search must not end at them.
    for ( uint32_t uPage = 0; uPage < SLOTS; ++uPage )
        EXPECT_EQ( Mireo_LocalisedText::FindPage( fnKey( uPage ) ) != nullptr, uPage % 2 == 1 );

    // The gap before it must not get a second page of its key.
    EXPECT_EQ( Mireo_LocalisedText::CreatePage( fnKey( 1 ), 5, 0 )->m_apwszTexts.size(), 1u );
}

TEST_F( Texts, AreFoundByHashInTheLastChunk )
{
    m_xFile.Begin( "HTXT", 0, 0, { 1 } ).U32( 7 ).WideText( u"replaced" ).End();
    // This chunk takes the place of the one before, so 7 is lost. Of two entries with the hash 8
    // the first stays.
    m_xFile.Begin( "HTXT", 0, 0, { 3 } ).U32( 8 ).WideText( u"first" ).U32( 8 ).WideText( u"second" );
    m_xFile.U32( 9 ).U32( 2 ).U16( 'a' ).U16( 'b' ).End();
    // An empty chunk leaves the earlier entries in place.
    m_xFile.Begin( "HTXT", 0, 0, { 0 } ).End();
    Initialise( m_xFile.Finish() );
    EXPECT_REPORT( "Entry for this hash value already exists" );

    EXPECT_EQ( Show( Mireo_HashedLocalisedText::GetText( 8 ) ), u"first" );
    EXPECT_EQ( Show( Mireo_HashedLocalisedText::GetText( 9 ) ), u"a" );
    EXPECT_EQ( Mireo_HashedLocalisedText::GetText( 7 ), nullptr );
    EXPECT_REPORT( "Failed to find string for this hash ID" );

    Mireo_HashedLocalisedText::Reset();
    EXPECT_EQ( Mireo_HashedLocalisedText::GetText( 8 ), nullptr );
    EXPECT_REPORT( "No strings loaded" );
}

TEST_F( Texts, SurviveDamage )
{
    m_xFile.Begin( "LTXT", 3, 0, { 2 } ).WideText( u"one" ).WideText( u"two" ).End();
    WritePage( m_xFile, 1, 0, u"three" );
    m_xFile.Begin( "HTXT", 0, 0, { 2 } ).U32( 0 ).WideText( u"four" ).U32( 1 ).WideText( u"five" ).End();

    Test_Fuzz( m_xFile.Finish(), 1500, [&]( std::span<const uint8_t> aucFile ) {
        Initialise( aucFile );
        for ( int i = 0; i < 2; ++i )
        {
            // Show copies the text up to its terminator, so a text without one would be read past
            // its end here.
            Show( Mireo_LocalisedText::GetText( i ) );
            Show( Mireo_HashedLocalisedText::GetText( i ) );
            GetPageText( 1, i );
        }
    } );
}
