/*
 * Tests the chat in two parts. The first calls the word filter directly on text in memory, with
 * the filter switched on and then off by a hook. The second types lines as a player would, once
 * with no message left to carry the line and once with the messages given back.
 */
#include "Core/Mireo_HashID.h"
#include "Input/Test_InputFixture.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Test_Session.h"

using Chat = Mireo_Multiplayer_Comms_System;

// "#" stands for any of the signs that hide a letter.
TEST( Chat, ListedWordsAreMaskedHoweverTheyAreWritten )
{
    struct Case
    {
        const char16_t* m_wszText;
        std::u16string m_xShown;
        // What FilterWords returns: true when the last word of the text was masked, as in "Oh,
        // DRAT", and false for "oh drat it", where a masked word is followed by another.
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
    // The hooks are static, so the old ones are kept here and put back at the end.
    const Mireo_ChatHooks xHooks = std::exchange( Chat::s_xHooks, Mireo_ChatHooks{ .m_pfnIsFilterOn = [] { return true; } } );
    for ( const Case& xCase : axCases )
    {
        std::u16string xText = xCase.m_wszText;
        EXPECT_EQ( Chat::FilterWords( xText.data() ), xCase.m_bLastWord );
        // A masking sign becomes '#' only where one is expected; a sign in any other place still
        // fails the comparison.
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

using TypedChat = Test_InputFixture;

TEST_F( TypedChat, ALineThatCouldNotBeSentDoesNotSilenceTheNextOnes )
{
    Test_Session::PlayAlone();
    Chat::Initialise();
    std::optional<Test_Player> xPlayer( std::in_place );
    // Frames run until the chat allows another line, so that a line is not held back by the delay
    // after the one before.
    const auto Say = [&]( const char* szText ) {
        while ( Chat::GetSendDelay() > 0.0f )
        {
            Test_EntityWorld::RunFrames( 1 );
            Chat::Update();
        }
        Chat::StartTyping( xPlayer->GetGuid(), MIREO_CHAT_EVERYBODY );
        Type( szText );
        Tap( SDLK_RETURN );
        Frame();
        Chat::Update();
    };

    // With the whole pool taken, the line typed next finds no message to travel in. The messages
    // are freed before the second line.
    std::vector<Mireo_Message*> apxTaken;
    while ( Mireo_Network::GetNumFreeMessages() > 0 )
        apxTaken.push_back( Mireo_Network::AllocateMessage( TEST_MSG_NOTE ) );
    Say( "lost" );
    std::ranges::for_each( apxTaken, Mireo_Network::FreeMessage );
    EXPECT_EQ( Test_Session::Count( MIREO_MSG_CHAT_ALL ), 0u );

    Say( "heard" );
    EXPECT_EQ( Test_Session::Count( MIREO_MSG_CHAT_ALL ), 1u );
    EXPECT_REPORT( "Send message failed" ); // not before: it would make the check as new
    xPlayer.reset();
    Test_Session::End();
}
