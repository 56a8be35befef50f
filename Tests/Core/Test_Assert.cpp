/*
 * Checks how a failed assertion is reported and, with the box switched on, how the answers to it
 * decide what happens next. The fixture puts a recording function in place of the box: it stores
 * caption and text in s_axShown and takes its answer from s_aeAnswers at the same index. Both
 * lists are static because a function pointer can only hold a lambda without captures. TearDown
 * must undo the global settings, or they would reach into later tests.
 */
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Debugging/Mireo_AssertBox.h"
#include "Support/Test_Support.h"

TEST( Assert, APlaceReportsOnceButKeepsGuarding )
{
    int iRefused = 0;
    // The same place refuses -1 and -2, so the count is 2, but only the first of them leaves a
    // report.
    for ( int iValue : { 1, -1, -2, 3 } )
        iRefused += !MIREO_VERIFY( iValue > 0, "%d is not positive", iValue );

    EXPECT_EQ( iRefused, 2 );
    EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( "-1 is not positive (iValue > 0)" ) );
}

TEST( Assert, AMessageWithoutArgumentsIsNoFormat )
{
    MIREO_FAIL( "100%s" );
    EXPECT_REPORT( "100%s" );
}

namespace
{
// The box is switched on, and answered from a list.
class AssertBox : public testing::Test
{
protected:
    void SetUp() override
    {
        s_axShown.clear();
        Mireo_AssertSetSilent( false );
        Mireo_Os::s_pfnAnswerBox = []( const char* szCaption, const char* szText ) {
            s_axShown.push_back( std::string( szCaption ) + ": " + szText );
            // The text is already stored, so the first box takes answer 0. A box too many makes
            // at() throw.
            return s_aeAnswers.at( s_axShown.size() - 1 );
        };
    }

    void TearDown() override
    {
        Mireo_AssertSetSilent( true );
        Mireo_AssertBox::SetHook( nullptr );
        Mireo_Os::s_pfnAnswerBox = nullptr;
        Mireo_Reports::Clear();
    }

    bool Fail( std::vector<Mireo_Os::Answer> aeAnswers, const char* szExpression = "iAmmo > 0", const char* szMessage = "empty" )
    {
        s_aeAnswers = std::move( aeAnswers );
        s_axShown.clear();
        m_bFired = false;
        return Mireo_AssertFailed( "Gun.cpp", 12, szExpression, szMessage, &m_bFired );
    }

    static constexpr Mireo_Os::Answer ABORT = Mireo_Os::ANSWER_FIRST, RETRY = Mireo_Os::ANSWER_SECOND,
                                      IGNORE = Mireo_Os::ANSWER_THIRD, YES = Mireo_Os::ANSWER_FIRST, NO = Mireo_Os::ANSWER_SECOND;
    static inline std::vector<Mireo_Os::Answer> s_aeAnswers;
    static inline std::vector<std::string> s_axShown;
    bool m_bFired = false;
};
}

TEST_F( AssertBox, OnlyIgnoreSilencesThePlace )
{
    // Abort, like no answer, leads to a second question, so these rows hold two answers and must
    // show two boxes.
    const std::vector<Mireo_Os::Answer> aaeAnswers[] = {
        { IGNORE }, { RETRY }, { ABORT, NO }, { Mireo_Os::ANSWER_NONE, Mireo_Os::ANSWER_NONE }
    };
    for ( const auto& aeAnswers : aaeAnswers )
    {
        EXPECT_FALSE( Fail( aeAnswers ) );
        EXPECT_EQ( m_bFired, aeAnswers[0] == IGNORE );
        EXPECT_EQ( s_axShown.size(), aeAnswers.size() );
    }
    EXPECT_EQ( s_axShown.back(), "Assertion recovery: Would you like to quit now?" );
}

TEST_F( AssertBox, AbortAndYesEndTheProcess )
{
    EXPECT_EXIT( Fail( { ABORT, YES } ), testing::ExitedWithCode( 1 ), "" );
}

TEST_F( AssertBox, TheReportIsCutButKeepsItsNote )
{
    const std::string xNote = "\r\nNOTE: selecting Abort will copy this information to the clipboard.";
    // An expression of "0" is left out: the message follows the heading directly.
    Fail( { RETRY }, "0" );
    EXPECT_THAT( s_axShown[0], testing::StartsWith( "Assertion Fired!: Assertion failed: \r\n\r\nempty\r\n\r\n"
                                                    "In file: \"Gun.cpp\"\r\nAt line: 12\r\n\r\nBuild timestamp: " ) );

    Fail( { RETRY }, "iAmmo > 0", std::string( 1500, 'x' ).c_str() );
    EXPECT_THAT( s_axShown[0], testing::EndsWith( "xxx" + xNote ) );
    // 999 characters of the report survive; the note is added after the cut, and the caption comes
    // from the recorder.
    EXPECT_EQ( s_axShown[0].size(), std::strlen( "Assertion Fired!: " ) + 999 + xNote.size() );
}

TEST_F( AssertBox, AFailureOnTheWayToTheBoxOpensNoSecondOne )
{
    Mireo_AssertBox::SetHook( []( const std::function<void()>& fnShowBox ) {
        // Fails while the first failure is still being handled. A box for it would use up the only
        // answer, and the next would throw.
        MIREO_FAIL( "the device refuses" );
        fnShowBox();
    } );
    Fail( { IGNORE } );
    EXPECT_EQ( s_axShown.size(), 1u );
    EXPECT_REPORT( "the device refuses" );
}
