#pragma once

// Votes to change the map or to remove a player, one of each at a time. The server owns them: a client sends its wishes, and
// keeps the state that the server last told it, for the menus. Whatever a peer asks for is checked there. Main thread only.

#include "Core/Mireo_Types.h"
#include "Game/Tovak_Game_Types.h"

#include <array>

class Mireo_Message;
class Mireo_RecordCursor;

// They reach peers.
enum Tovak_Vote_Type : int32_t
{
    TOVAK_VOTING_TYPE_PLAYER, // to remove him
    TOVAK_VOTING_TYPE_MAP,
    TOVAK_VOTING_NUM_VOTE_TYPES
};

// TOVAK_MSG_VOTE_STATE
struct Tovak_Voting_State
{
    static constexpr float VOTE_SECONDS = 60.0f;

    void Fields( Mireo_RecordCursor& xRecord );

    std::array<uint32_t, TOVAK_VOTING_NUM_VOTE_TYPES> m_auStarter = { MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED };
    std::array<int32_t, TOVAK_VOTING_NUM_VOTE_TYPES> m_aiYes = {};
    std::array<float, TOVAK_VOTING_NUM_VOTE_TYPES> m_afSecondsLeft = { VOTE_SECONDS, VOTE_SECONDS };
    std::array<bool, TOVAK_VOTING_NUM_VOTE_TYPES> m_abEnabled = { true, true };
    uint32_t m_uKickTarget = MIREO_GUID_UNREGISTERED;
    int32_t m_eMission = 0;
    uint32_t m_uHostPlayer = MIREO_GUID_UNREGISTERED; // nobody may vote him out
};

// TOVAK_MSG_VOTE_TEXT, a line for every player's console. One for a single machine says why its player's vote was refused.
struct Tovak_Message_VoteText
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_UnicodeChar m_wszText[256] = {};
};

class Tovak_Multiplayer_Voting_System
{
public:
    // ---- Life ----

    static void Reset();                         // when a game starts
    static void ClearVoters();                   // when it ends
    static void AddVoter( uint32_t uPlayer );    // once he has joined
    static void RemoveVoter( uint32_t uPlayer ); // with him goes a vote to remove him

    // ---- On every machine ----

    static void StartKickVote( uint32_t uStarter, uint32_t uTarget );
    static void StartMapVote( uint32_t uStarter, int eMission );
    static void CastVote( Tovak_Vote_Type eVote, uint32_t uVoter ); // a yes

    static const Tovak_Voting_State& GetState();
    static bool IsVoteActive( Tovak_Vote_Type eVote );
    static bool HasVoted( Tovak_Vote_Type eVote, uint32_t uPlayer );

    // ---- Server ----

    static void Update();
    static void HandleRequest( const Mireo_Message& xMessage ); // a client's vote, or its wish to start one
    static int GetRequiredVotes( Tovak_Vote_Type eVote, int iVoters );

    // ---- Client ----

    static void ApplyVotingState( const Mireo_Message& xMessage );
    static void ForgetOwnVotes(); // the server has refused one

private:
    static void StartVote( Tovak_Vote_Type eVote, uint32_t uStarter );
    static void EndVote( Tovak_Vote_Type eVote );
    static void ResolveVote( Tovak_Vote_Type eVote );
    static bool Enact( Tovak_Vote_Type eVote ); // false when it has come to nothing
    static void SendVotingState();
};
