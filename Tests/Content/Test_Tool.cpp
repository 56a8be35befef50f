#include "Content_Game.h"
#include "Content_Output.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Support/Test_GameFolders.h"
#include "Texts/Content_Texts.h"

#include <fstream>

using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
class ContentTool : public testing::Test
{
protected:
    std::vector<std::string> Run( void ( *pfnWrite )( Content_Output& ) ) const
    {
        return Content_WriteGame( std::array{ Content_Job{ "job", pfnWrite } }, m_xTexts.GetPath(),
                                  m_xFolders.m_xData.GetPath() );
    }

    std::vector<std::string> WriteTexts( std::string_view szEnglish ) const
    {
        for ( const char* szName :
              { "English_Missions.txt", "English_PC.txt", "English_Hashed.txt", "English_Speech.txt", "ChatFilter.txt" } )
        {
            m_xTexts.Write( szName, Test_ToBytes( "# nothing" ) );
        }
        m_xTexts.Write( "English.txt", Test_ToBytes( szEnglish ) );
        return Run( Content_WriteTexts );
    }

    std::string Read( const char* szName ) const
    {
        std::string xWord;
        std::ifstream( m_xFolders.m_xData.GetPath() / szName ) >> xWord;
        return xWord;
    }

    Test_TemporaryFolder m_xTexts;
    Test_GameFolders m_xFolders;
};
}

TEST_F( ContentTool, TellsOfEverythingThatGoesWrong )
{
    m_xFolders.m_xData.Write( "blocked", Test_ToBytes( "a file where a folder is to be" ) );
    const std::vector<std::string> axFailures = Run( []( Content_Output& xOutput ) {
        xOutput.ReadText( "absent.txt" );
        xOutput.Write( "empty", {} );
        xOutput.Write( "blocked/one", Test_ToBytes( "1" ) );
        xOutput.Repeat( "two" );
        MIREO_FAIL( "a check" );
    } );
    EXPECT_THAT( axFailures, ElementsAre( HasSubstr( "absent.txt" ), HasSubstr( "empty" ), HasSubstr( "blocked/one" ),
                                          HasSubstr( "two" ), "a check" ) );
    EXPECT_REPORT( "a check" );
}

TEST_F( ContentTool, NoTwoJobsWriteTheSameFile )
{
    constexpr auto fnWrite = []( Content_Output& xOutput ) { xOutput.WriteTexture( "\\Splash\\One", Test_ToBytes( "1" ) ); };
    const std::array axJobs = { Content_Job{ "first", fnWrite }, Content_Job{ "second", fnWrite } };
    EXPECT_THAT( Content_WriteGame( axJobs, m_xTexts.GetPath(), m_xFolders.m_xData.GetPath() ),
                 ElementsAre( HasSubstr( "second: another job writes" ) ) );
}

TEST_F( ContentTool, WritingAFileAnewLeavesItsOtherNamesAlone )
{
    EXPECT_THAT( Run( []( Content_Output& xOutput ) {
                     xOutput.WriteTexture( "\\Splash\\One.tga", Test_ToBytes( "old" ) );
                     xOutput.RepeatTexture( "\\Splash\\Two" );
                     xOutput.WriteTexture( "\\splash\\one", Test_ToBytes( "new" ) );
                 } ),
                 ElementsAre() );
    EXPECT_EQ( Read( "graphics/splash/one.dds" ), "new" );
    EXPECT_EQ( Read( "graphics/splash/two.dds" ), "old" );
}

TEST_F( ContentTool, TextsReachTheProgram )
{
    ASSERT_THAT( WriteTexts( "# comment\n\n2   Größe…\\n\\uEA0A 100\\\\\\s\n1699 last" ), ElementsAre() );
    Mireo_LocalisedText::Initialise( "Text\\English.mro", 0 );
    EXPECT_EQ( std::u16string( Mireo_LocalisedText::GetText( 2 ) ), u"Größe…\n\uEA0A 100\\ " );
    EXPECT_EQ( std::u16string( Mireo_LocalisedText::GetText( 3 ) ), u"#3" );
    EXPECT_EQ( std::u16string( Mireo_LocalisedText::GetText( 1699 ) ), u"last" );
    Mireo_LocalisedText::Shutdown();
}

TEST_F( ContentTool, RefusesBadTexts )
{
    const std::pair<const char*, const char*> axCases[] = {
        { "5 one\n5 two", "twice" }, { "10000 beyond", "no number" }, { "five words", "no number" },
        { "5 Ж", "font lacks" },     { "5 \\q", "font lacks" },       { "5 \\uZZ", "font lacks" },
    };
    for ( const auto& [szText, szFailure] : axCases )
    {
        EXPECT_THAT( WriteTexts( szText ), ElementsAre( HasSubstr( szFailure ) ) ) << szText;
    }
}
