#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Tovak_MsgID.h"

namespace
{
constexpr float VOTES_BROADCAST_SECONDS = 5.0f;
constexpr uint32_t VOTES_REASON_VOTED_OUT = 4;
constexpr float VOTES_NEXT_CALL_SECONDS = Tovak_Voting_State::VOTE_SECONDS + 180.0f;
constexpr uint32_t VOTES_MAP_MODES = TOVAK_GAME_MODES_NETWORKED & ~TOVAK_GAME_MODES_COOP;

constexpr int VOTES_TEXT_YES = 755, VOTES_TEXT_LAST_FAILED = 1722;

struct Votes_Texts
{
    int m_iStarted;
    int m_iSubject;
    int m_iPassed;
    int m_iFailed;
};
constexpr std::array<Votes_Texts, TOVAK_VOTING_NUM_VOTE_TYPES> s_axVoteTexts = { {
    { 752, 754, 709, 712 },
    { 751, 753, 710, 713 },
} };

struct Votes_Voter
{
    uint32_t m_uPlayer;
    std::array<bool, TOVAK_VOTING_NUM_VOTE_TYPES> m_abYes = {};
};
std::vector<Votes_Voter> s_axVoters; // on a client only its own player

// A guest who has called a vote to remove somebody that hasn't passed. Only one runs at a time, so he could call one after
// another for as long as he plays, and nobody could ever vote him out. Once he has left it is his address that counts: he may
// be back.
struct Votes_Caller
{
    uint32_t m_uPlayer, m_uAddress;
    float m_fSecondsLeft = VOTES_NEXT_CALL_SECONDS; // until he may call the next
};
std::vector<Votes_Caller> s_axCallers;

Tovak_Voting_State s_xVotes;
float s_fUntilBroadcast = VOTES_BROADCAST_SECONDS;

Votes_Voter* Votes_FindVoter( uint32_t uPlayer )
{
    const auto pxVoter = std::ranges::find( s_axVoters, uPlayer, &Votes_Voter::m_uPlayer );
    return pxVoter == s_axVoters.end() ? nullptr : &*pxVoter;
}

bool Votes_CheckType( int eVote )
{
    return MIREO_VERIFY( eVote >= TOVAK_VOTING_TYPE_PLAYER && eVote < TOVAK_VOTING_NUM_VOTE_TYPES, "Invalid vote type." );
}

bool Votes_IsPassed( Tovak_Vote_Type eVote )
{
    const auto iYes = std::ranges::count_if( s_axVoters, [=]( const Votes_Voter& xVoter ) { return xVoter.m_abYes[eVote]; } );
    s_xVotes.m_aiYes[eVote] = static_cast<int>( iYes );
    return iYes >= Tovak_Multiplayer_Voting_System::GetRequiredVotes( eVote, static_cast<int>( s_axVoters.size() ) );
}

void Votes_Clear( Tovak_Vote_Type eVote )
{
    for ( Votes_Voter& xVoter : s_axVoters )
        xVoter.m_abYes[eVote] = false;
}

template <class T> void Votes_SendToServer( Tovak_MsgID eMsgID, uint32_t uPlayer, T xValue )
{
    // This machine remembers his yes, so he can't say it again.
    Mireo_Network::SendReliably( Mireo_Network::CreateMessage( eMsgID, xValue ), MIREO_DEST_SERVER, uPlayer );
}

// ---- What the players read

const Mireo_UnicodeChar* Votes_GetName( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxClient = Tovak_Game_Server::GetClients().FindClientInfo( uPlayer, false );
    return pxClient ? pxClient->m_wszName : u"";
}

const Mireo_UnicodeChar* Votes_GetSubject( Tovak_Vote_Type eVote )
{
    if ( eVote == TOVAK_VOTING_TYPE_PLAYER )
        return Votes_GetName( s_xVotes.m_uKickTarget );
    const Mireo_UnicodeChar* const wszMission = Tovak_Mission_System::GetMissionNameText( s_xVotes.m_eMission );
    return wszMission ? wszMission : u"<UNKNOWN>";
}

void Votes_Announce( const Tovak_Message_VoteText& xText, uint32_t uFrom, uint32_t uTo = MIREO_DEST_ALL_PLAYERS )
{
    Mireo_Network::SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_VOTE_TEXT, xText ), uTo, uFrom );
}

// Who has done what, and to what the vote would lead.
void Votes_AnnounceDeed( int iDeed, Tovak_Vote_Type eVote, uint32_t uPlayer )
{
    Tovak_Message_VoteText xText;
    Mireo_String::Format( xText.m_wszText, u"%s %s. %s %s", Mireo_LocalisedText::GetText( iDeed ), Votes_GetName( uPlayer ),
                          Mireo_LocalisedText::GetText( s_axVoteTexts[eVote].m_iSubject ), Votes_GetSubject( eVote ) );
    Votes_Announce( xText, uPlayer );
}

void Votes_AnnounceText( int iText, uint32_t uFrom = MIREO_GUID_UNREGISTERED, uint32_t uTo = MIREO_DEST_ALL_PLAYERS )
{
    Tovak_Message_VoteText xText;
    Mireo_String::Copy( xText.m_wszText, Mireo_LocalisedText::GetText( iText ) );
    Votes_Announce( xText, uFrom, uTo );
}

// ---- What the server lets a client ask for

// Nobody can vote the host's own players out.
bool Votes_MayKick( uint32_t uStarter, uint32_t uTarget )
{
    if ( !Tovak_Game_Server::IsInitialised() )
        return uTarget != uStarter && uTarget != s_xVotes.m_uHostPlayer;
    return uTarget != uStarter && Votes_FindVoter( uTarget ) &&
           Mireo_Network::FindMachineOfPlayer( uTarget ) != MIREO_LOCAL_MACHINE;
}

bool Votes_MayCallKick( uint32_t uPlayer )
{
    return std::ranges::none_of( s_axCallers, [=]( const Votes_Caller& xCaller ) {
        return Votes_FindVoter( xCaller.m_uPlayer ) ? xCaller.m_uPlayer == uPlayer
                                                    : xCaller.m_uAddress == Mireo_GameSpy_GT2::GetPlayerAddress( uPlayer );
    } );
}

bool Votes_IsMap( int eMission )
{
    return Tovak_Mission_System::IsMission( eMission ) &&
           Tovak_Mission_System::IsMissionAvailableInMode( eMission, VOTES_MAP_MODES );
}
}

void Tovak_Voting_State::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_auStarter, m_aiYes, m_afSecondsLeft );
    for ( bool& bEnabled : m_abEnabled )
        xRecord.ByteFlag( bEnabled );
    xRecord.Skip( 2 );
    xRecord.Field( m_uKickTarget, m_eMission, m_uHostPlayer );
}

void Tovak_Message_VoteText::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.FixedText( m_wszText );
}

// ---- Life

void Tovak_Multiplayer_Voting_System::Reset()
{
    s_xVotes = {};
    s_axCallers.clear();
    s_fUntilBroadcast = VOTES_BROADCAST_SECONDS;
    Votes_Clear( TOVAK_VOTING_TYPE_PLAYER );
    Votes_Clear( TOVAK_VOTING_TYPE_MAP );
}

void Tovak_Multiplayer_Voting_System::ClearVoters()
{
    s_axVoters.clear();
}

void Tovak_Multiplayer_Voting_System::AddVoter( uint32_t uPlayer )
{
    if ( Votes_FindVoter( uPlayer ) )
        return;
    s_axVoters.push_back( { uPlayer } );
    s_fUntilBroadcast = 0.0f; // he doesn't know yet what runs, nor who hosts the game
}

void Tovak_Multiplayer_Voting_System::RemoveVoter( uint32_t uPlayer )
{
    std::erase_if( s_axVoters, [=]( const Votes_Voter& xVoter ) { return xVoter.m_uPlayer == uPlayer; } );
    if ( IsVoteActive( TOVAK_VOTING_TYPE_PLAYER ) && s_xVotes.m_uKickTarget == uPlayer )
        EndVote( TOVAK_VOTING_TYPE_PLAYER );
}

// ---- On every machine

void Tovak_Multiplayer_Voting_System::StartKickVote( uint32_t uStarter, uint32_t uTarget )
{
    if ( IsVoteActive( TOVAK_VOTING_TYPE_PLAYER ) || !Votes_MayKick( uStarter, uTarget ) )
        return;

    if ( Tovak_Game_Server::IsInitialised() )
        s_xVotes.m_uKickTarget = uTarget;
    else
        Votes_SendToServer( TOVAK_MSG_START_KICK_VOTE, uStarter, uTarget );
    StartVote( TOVAK_VOTING_TYPE_PLAYER, uStarter );
}

void Tovak_Multiplayer_Voting_System::StartMapVote( uint32_t uStarter, int eMission )
{
    if ( IsVoteActive( TOVAK_VOTING_TYPE_MAP ) || !Votes_IsMap( eMission ) )
        return;

    if ( Tovak_Game_Server::IsInitialised() )
        s_xVotes.m_eMission = eMission;
    else
        Votes_SendToServer( TOVAK_MSG_START_MAP_VOTE, uStarter, eMission );
    StartVote( TOVAK_VOTING_TYPE_MAP, uStarter );
}

// A client remembers its own yes, which the server may refuse.
void Tovak_Multiplayer_Voting_System::StartVote( Tovak_Vote_Type eVote, uint32_t uStarter )
{
    AddVoter( uStarter );
    Votes_FindVoter( uStarter )->m_abYes[eVote] = true;
    if ( !Tovak_Game_Server::IsInitialised() )
        return;

    s_xVotes.m_auStarter[eVote] = uStarter;
    s_xVotes.m_afSecondsLeft[eVote] = Tovak_Voting_State::VOTE_SECONDS;
    s_xVotes.m_aiYes[eVote] = 1;
    const uint32_t uAddress = Mireo_GameSpy_GT2::GetPlayerAddress( uStarter );
    if ( eVote == TOVAK_VOTING_TYPE_PLAYER && uAddress != 0 ) // the host has none
        s_axCallers.push_back( { uStarter, uAddress } );
    Votes_AnnounceDeed( s_axVoteTexts[eVote].m_iStarted, eVote, uStarter );
    SendVotingState();
}

void Tovak_Multiplayer_Voting_System::CastVote( Tovak_Vote_Type eVote, uint32_t uVoter )
{
    if ( !Votes_CheckType( eVote ) || !IsVoteActive( eVote ) || HasVoted( eVote, uVoter ) )
        return;

    AddVoter( uVoter );
    Votes_FindVoter( uVoter )->m_abYes[eVote] = true;
    if ( Tovak_Game_Server::IsInitialised() )
        Votes_AnnounceDeed( VOTES_TEXT_YES, eVote, uVoter );
    else
        Votes_SendToServer( TOVAK_MSG_CAST_VOTE, uVoter, eVote );
}

const Tovak_Voting_State& Tovak_Multiplayer_Voting_System::GetState()
{
    return s_xVotes;
}

bool Tovak_Multiplayer_Voting_System::IsVoteActive( Tovak_Vote_Type eVote )
{
    return Votes_CheckType( eVote ) && s_xVotes.m_auStarter[eVote] != MIREO_GUID_UNREGISTERED;
}

bool Tovak_Multiplayer_Voting_System::HasVoted( Tovak_Vote_Type eVote, uint32_t uPlayer )
{
    const Votes_Voter* const pxVoter = Votes_CheckType( eVote ) ? Votes_FindVoter( uPlayer ) : nullptr;
    return pxVoter && pxVoter->m_abYes[eVote];
}

// ---- Server

// The fields of a request come from a peer: its player must be one who may vote, and play there.
void Tovak_Multiplayer_Voting_System::HandleRequest( const Mireo_Message& xMessage )
{
    const uint32_t uPlayer = xMessage.m_uFrom;
    if ( !Tovak_Game_Server::IsInitialised() || !Votes_FindVoter( uPlayer ) ||
         Mireo_Network::FindMachineOfPlayer( uPlayer ) != xMessage.m_iSourceMachine )
        return;

    int32_t iValue = 0;
    if ( !xMessage.Read( iValue ) )
        return;
    if ( xMessage.GetMsgID() == TOVAK_MSG_CAST_VOTE )
        return CastVote( Tovak_Vote_Type{ iValue }, uPlayer );

    if ( xMessage.GetMsgID() == TOVAK_MSG_START_MAP_VOTE )
        return StartMapVote( uPlayer, iValue );
    if ( !IsVoteActive( TOVAK_VOTING_TYPE_PLAYER ) && !Votes_MayCallKick( uPlayer ) )
        return Votes_AnnounceText( VOTES_TEXT_LAST_FAILED, uPlayer, MIREO_DEST_PLAYERS_CLIENT );
    StartKickVote( uPlayer, static_cast<uint32_t>( iValue ) );
}

// About half of the voters. Of two one can remove the other, but not choose the map alone.
int Tovak_Multiplayer_Voting_System::GetRequiredVotes( Tovak_Vote_Type eVote, int iVoters )
{
    constexpr int SMALL_MATCH = 8;
    if ( iVoters == 2 && eVote == TOVAK_VOTING_TYPE_MAP )
        return 2;
    if ( iVoters <= SMALL_MATCH )
        return std::max( ( iVoters + 1 ) / 2, 1 );
    return static_cast<int>( std::nearbyint( static_cast<float>( iVoters ) * 0.45f ) ) + 1;
}

void Tovak_Multiplayer_Voting_System::Update()
{
    for ( const Tovak_Vote_Type eVote : { TOVAK_VOTING_TYPE_PLAYER, TOVAK_VOTING_TYPE_MAP } )
    {
        if ( !IsVoteActive( eVote ) )
            continue;

        s_xVotes.m_afSecondsLeft[eVote] -= Mireo_Timers::GetFrameTime();
        if ( Votes_IsPassed( eVote ) || s_xVotes.m_afSecondsLeft[eVote] <= 0.0f )
            ResolveVote( eVote );
    }

    for ( Votes_Caller& xCaller : s_axCallers )
        xCaller.m_fSecondsLeft -= Mireo_Timers::GetFrameTime();
    std::erase_if( s_axCallers, []( const Votes_Caller& xCaller ) { return xCaller.m_fSecondsLeft <= 0.0f; } );

    s_fUntilBroadcast -= Mireo_Timers::GetFrameTime();
    if ( s_fUntilBroadcast <= 0.0f )
        SendVotingState();
}

void Tovak_Multiplayer_Voting_System::ResolveVote( Tovak_Vote_Type eVote )
{
    const bool bEnough = Votes_IsPassed( eVote );
    EndVote( eVote );
    const bool bPassed = bEnough && Enact( eVote );
    if ( bPassed && eVote == TOVAK_VOTING_TYPE_PLAYER )
        s_axCallers.clear();
    Votes_AnnounceText( bPassed ? s_axVoteTexts[eVote].m_iPassed : s_axVoteTexts[eVote].m_iFailed );
}

void Tovak_Multiplayer_Voting_System::EndVote( Tovak_Vote_Type eVote )
{
    s_xVotes.m_afSecondsLeft[eVote] = 0.0f;
    s_xVotes.m_auStarter[eVote] = MIREO_GUID_UNREGISTERED;
    Votes_Clear( eVote );
    s_fUntilBroadcast = 0.0f; // the pages that show it go on at once
}

bool Tovak_Multiplayer_Voting_System::Enact( Tovak_Vote_Type eVote )
{
    if ( eVote == TOVAK_VOTING_TYPE_MAP )
        return Tovak_Game_Server_Network::SetVotedMap( s_xVotes.m_eMission );
    return Mireo_Network::FindMachineOfPlayer( s_xVotes.m_uKickTarget ) != MIREO_LOCAL_MACHINE &&
           Mireo_Network::RemovePlayer( s_xVotes.m_uKickTarget, VOTES_REASON_VOTED_OUT );
}

void Tovak_Multiplayer_Voting_System::SendVotingState()
{
    s_fUntilBroadcast = VOTES_BROADCAST_SECONDS;
    s_xVotes.m_uHostPlayer = Mireo_Network::HasLocalPlayers() ? MIREO_GUID_PLAYER_START : MIREO_GUID_UNREGISTERED;
    if ( Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_VOTE_STATE, s_xVotes ) )
    {
        pxMessage->m_uTo = MIREO_DEST_ALL_CLIENTS;
        Mireo_Network::SendMessage( pxMessage );
    }
}

// ---- Client

void Tovak_Multiplayer_Voting_System::ApplyVotingState( const Mireo_Message& xMessage )
{
    Tovak_Voting_State xState;
    if ( Tovak_Game_Server::IsInitialised() || !MIREO_VERIFY( xMessage.Read( xState ), "Invalid voting state" ) )
        return;

    const Tovak_Voting_State xOld = std::exchange( s_xVotes, xState );
    for ( const Tovak_Vote_Type eVote : { TOVAK_VOTING_TYPE_PLAYER, TOVAK_VOTING_TYPE_MAP } )
    {
        const uint32_t uStarter = xState.m_auStarter[eVote];
        if ( IsVoteActive( eVote ) && uStarter == xOld.m_auStarter[eVote] &&
             xState.m_afSecondsLeft[eVote] <= xOld.m_afSecondsLeft[eVote] )
            continue;
        for ( Votes_Voter& xVoter : s_axVoters ) // another vote, or none: of this one he has said yes only if he has called it
            xVoter.m_abYes[eVote] = xVoter.m_uPlayer == uStarter;
    }
}

void Tovak_Multiplayer_Voting_System::ForgetOwnVotes()
{
    Votes_Clear( TOVAK_VOTING_TYPE_PLAYER );
    Votes_Clear( TOVAK_VOTING_TYPE_MAP );
}
