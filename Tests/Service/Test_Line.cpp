// The line between the game and its service: who is spoken to, and what happens when it breaks.

#include "Service/Service_Protocol.h"
#include "Test_RunningService.h"

using Json = Service_Json::Json;

TEST( ServiceLine, AnswersInOrderAndForNobodyButTheRightKey )
{
    Test_RunningService xService;
    Mireo_NetLink xLink;
    // Both questions are put before any answer is read, one by GET and one by POST, so the link
    // has to keep them in order.
    xLink.Get( std::string( Service_Protocol::STATUS ) + "?game=vantaroskel&version=3" );
    xLink.Ask( Service_Protocol::STATUS, Json::object() );
    for ( int i = 0; i < 2; ++i )
    {
        const Json xAnswer = Test_AwaitEvent( xLink );
        EXPECT_TRUE( Service_Json::GetFlag( xAnswer, "open" ) );
        EXPECT_EQ( Service_Json::GetText( xAnswer, "address" ), "127.0.0.1" );
    }
    EXPECT_FALSE( xLink.IsBusy() );

    for ( const std::string xKey : { "", "sha256//AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=", "nonsense" } )
    {
        xService.m_xSettings.Set( "OnlineServiceKey", xKey );
        // A link of its own for each key, so that a connection made with the right key cannot be
        // used again.
        Mireo_NetLink xOther;
        EXPECT_TRUE( Test_Ask( xOther, Service_Protocol::STATUS, Json::object() ).is_null() );
        EXPECT_TRUE( xOther.HasFailed() );
    }
}

TEST( ServiceLine, AFailureDropsWhatWaitsAndTheNextQuestionBeginsAnew )
{
    Test_RunningService xService;
    Mireo_NetLink xLink;
    xLink.Ask( "/nothing", Json::object() );
    xLink.Ask( Service_Protocol::STATUS, Json::object() );
    // The first question fails for its unknown path. There is one null for both, and the link is
    // idle at once: the second question was dropped, not sent later.
    EXPECT_TRUE( Test_AwaitEvent( xLink ).is_null() );
    EXPECT_TRUE( xLink.HasFailed() );
    EXPECT_FALSE( xLink.IsBusy() );

    // The same link is used throughout. It must recover by itself after a refusal and after the
    // service was gone, and a good answer must clear its failure.
    EXPECT_TRUE( Test_Ask( xLink, Service_Protocol::STATUS, Json::object() ).is_object() );
    xService.Stop();
    EXPECT_TRUE( Test_Ask( xLink, Service_Protocol::STATUS, Json::object() ).is_null() );
    xService.Start();
    EXPECT_TRUE( Test_Ask( xLink, Service_Protocol::STATUS, Json::object() ).is_object() );
    EXPECT_FALSE( xLink.HasFailed() );
}
