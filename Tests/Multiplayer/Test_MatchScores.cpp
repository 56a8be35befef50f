/*
 * Feeds packed score messages to the client's side of the score system and checks the highest and
 * second highest score it then reports.
 */
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"
#include "Support/Test_Bytes.h"

// As a client has heard them from the server.
TEST( MatchScores, TellWhoLeadsAndByHowMuch )
{
    Tovak_Game_Mode::SetGameModeData( Tovak_Game_Mode_Data( TOVAK_GAME_MODE_DEATHMATCH ) );
    // The second highest may equal the highest: 4, 4 and 1 give 4 and 4. With a single player both
    // are his 7.
    const std::tuple<std::vector<int16_t>, int, int> axCases[] = { { { 7 }, 7, 7 },
                                                                   { { 3, 9, 5 }, 9, 5 },
                                                                   { { 4, 4, 1 }, 4, 4 } };
    for ( const auto& [asScores, iHighest, iSecond] : axCases )
    {
        Tovak_Score_System::InitialiseClient();
        // The bytes are the number of rows and then one row per player, with guids counting up
        // from MIREO_GUID_PLAYER_START. Each player is also added as a client under the same guid
        // before the message is handled.
        Test_Bytes aucRows = Test_Pack( static_cast<uint32_t>( asScores.size() ) );
        for ( uint32_t uPlayer = MIREO_GUID_PLAYER_START; const int16_t sScore : asScores )
        {
            Tovak_Client_Record xClient;
            xClient.m_uGuid = uPlayer;
            xClient.m_bActive = true;
            Tovak_Game_Client::GetClients().AddClient( xClient );
            std::ranges::copy( Test_Pack( Tovak_Frag_Count{ .m_uPlayer = uPlayer++, .m_sScore = sScore } ),
                               std::back_inserter( aucRows ) );
        }
        const Mireo_Message xMessage( TOVAK_MSG_FRAGCOUNTS, 0, aucRows );
        Tovak_Score_System::HandleScoreMessage( &xMessage );
        EXPECT_EQ( Tovak_Score_System::GetHighestPlayerScore(), iHighest );
        EXPECT_EQ( Tovak_Score_System::GetSecondHighestPlayerScore(), iSecond );
        Tovak_Score_System::ShutdownClient();
        Tovak_Game_Client::GetClients().ResetAll();
    }
}
