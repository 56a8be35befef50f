#include "Core/Mireo_HashID.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Support/Test_Support.h"

using Chat = Mireo_Multiplayer_Comms_System;

// "#" stands for any of the signs that hide a letter.
TEST( Chat, ListedWordsAreMaskedHoweverTheyAreWritten )
{
    struct Case
    {
        const char16_t* m_wszText;
        std::u16string m_xShown;
        bool m_bLastWord;
    };
    const Case axCases[] = { { u"oh drat it", u"oh #### it", false },
                             { u"Oh, DRAT", u"Oh, ####", true },
                             { u"\"dr4t-head", u"\"####-head", false }, // a word runs to the next blank or '-'
                             { u"d.r.a.t! hydrate", u"######## hydrate", false },
                             { u"f1ddle", u"######", true },
                             { u"", u"", false },
                             { u" -.:;?", u" -.:;?", false } };
    Chat::AddFilteredWord( Mireo_CalculateHashID( "drat" ) );
    Chat::AddFilteredWord( Mireo_CalculateHashID( "fiddle" ) );
    const Mireo_ChatHooks xHooks = std::exchange( Chat::s_xHooks, Mireo_ChatHooks{ .m_pfnIsFilterOn = [] { return true; } } );
    for ( const Case& xCase : axCases )
    {
        std::u16string xText = xCase.m_wszText;
        EXPECT_EQ( Chat::FilterWords( xText.data() ), xCase.m_bLastWord );
        for ( size_t u = 0; u < xText.size(); ++u )
        {
            if ( xCase.m_xShown[u] == u'#' && std::u16string_view( u"!$&*@#?" ).find( xText[u] ) != std::u16string_view::npos )
                xText[u] = u'#';
        }
        EXPECT_EQ( xText, xCase.m_xShown );
    }

    Chat::s_xHooks = { .m_pfnIsFilterOn = [] { return false; } };
    std::u16string xText = u"drat";
    EXPECT_FALSE( Chat::FilterWords( xText.data() ) );
    EXPECT_EQ( xText, u"drat" );
    Chat::s_xHooks = xHooks;
    Chat::Shutdown();
}
