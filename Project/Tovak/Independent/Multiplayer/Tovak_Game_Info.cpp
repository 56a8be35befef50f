/*
 * Lays out the records that game server and clients exchange, keeps the table of players, and
 * prepares some of their messages. Each Fields function describes its record once for reading and
 * writing, so the order of its calls is the format and must be the same on all machines. The table
 * has a fixed number of slots; a slot is free when its record is inactive, though it may still
 * tell who used it last. Lookups by GUID go through FindClientIndex to a slot and from there
 * through GetClientInfo, which turns every miss into null.
 */
#include "Multiplayer/Tovak_Game_Info.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_Network.h"
#include "Network/Mireo_PeerCheck.h"
#include "Network/Tovak_MsgID.h"

#include <cstring>

static constexpr size_t MIN_CLIENT_NAME_LENGTH = 3;

// ---- Records

void Tovak_Client_Identity::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_eGameModeType, m_uVersion );
    xRecord.FixedText( m_wszName );
    // A name that is read comes from another machine, so it is cleaned before anything shows or
    // compares it.
    if ( xRecord.IsReading() )
        Mireo_PeerCheck::CleanText( m_wszName );
    xRecord.Skip( 4 );
    xRecord.Field( m_iSkin, m_eMission );
}

void Tovak_Message_JoinRequest::Fields( Mireo_RecordCursor& xRecord )
{
    // The identity comes first here and in Tovak_Client_Record, so a field added to it shifts all
    // that follows in both messages.
    Tovak_Client_Identity::Fields( xRecord );
    xRecord.Field( m_uSecondPlayer );
}

void Tovak_Client_Record::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_Client_Identity::Fields( xRecord );
    xRecord.Field( m_uGuid );
    xRecord.ByteFlag( m_bActive );
    xRecord.Skip( 3 );
    // m_fLastAnswered is not among these: it stays on the machine that keeps it.
    xRecord.Field( m_fLastHeard, m_eStatus, m_uTerminationReason, m_eConnectingState, m_eGameState, m_iServerUse, m_iRoleTurns,
                   m_iLives, m_iLastRoleGame, m_afZoneTimers );
    xRecord.Flag( m_bOut );
    xRecord.Skip( 4 );
    xRecord.Field( m_iZoneMarker );
}

// Builds a fresh record from identity and GUID, so each other field returns to its default, the
// active flag included. A field added to the record is thereby cleared too.
void Tovak_Client_Record::Clear()
{
    *this = { static_cast<Tovak_Client_Identity>( *this ), m_uGuid };
}

// Lives, role turns and the last role game are left alone, as they outlast a round.
void Tovak_Client_Record::ResetForRound()
{
    m_afZoneTimers = {};
    m_iZoneMarker = NO_ZONE;
    m_bOut = false;
}

bool Tovak_Client_Record::LoseLife()
{
    // Held at 0. From 2 lives the first call gives false and the second true; a further call stays
    // at 0 and gives true again.
    m_iLives = std::max( m_iLives - 1, 0 );
    m_bOut = m_iLives == 0;
    return m_bOut;
}

void Tovak_Message_GameState::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fElapsedTime );
    xRecord.FieldAs<uint8_t>( m_eMatchState );
    xRecord.FieldAs<uint8_t>( m_iGamesPlayed );
    // The state travels as one unsigned byte, so only the upper end needs a test: 10 is the last
    // valid state, and 11 fails the record.
    if ( m_eMatchState > TOVAK_MATCH_RESTART )
        xRecord.Fail();
}

void Tovak_Message_TeamReply::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_iTeam );
    xRecord.ByteFlag( m_bAccepted );
    xRecord.Skip( 3 );
}

void Tovak_Message_Kill::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uAttacker, m_uVictim, m_usFlags );
    xRecord.FieldAs<uint8_t>( m_eWeaponType );
    xRecord.Skip( 1 );
    xRecord.Field( m_sBone );
    xRecord.Skip( 2 );
    // Types beyond the known items fail the whole record, so no receiver has to deal with them.
    if ( m_eWeaponType >= TOVAK_NUMBER_OF_ITEM_TYPES )
        xRecord.Fail();
}

// ---- The table

void Tovak_Game_Info::AddClient( const Tovak_Client_Record& xClient )
{
    // Only active records count as known. One who left and comes back is added like a new player,
    // and his old record may remain beside the new one.
    Tovak_Client_Record* const pxKnown = FindClientInfo( xClient.m_uGuid, true );
    if ( !MIREO_VERIFY( !pxKnown, "Client already in game. Can't add him." ) )
    {
        *pxKnown = xClient;
        return;
    }

    // The first inactive slot is taken, even if it still holds the record of somebody who has
    // left; that record is then lost.
    const auto pxFree = std::ranges::find( m_axClients, false, &Tovak_Client_Record::m_bActive );
    if ( !MIREO_VERIFY( pxFree != m_axClients.end(), "No free slot available." ) )
        return;

    // The new name is written to a copy, since the old one is read while the new one is formatted.
    // He isn't in the table yet, so IsNameTaken can't find him himself. A player with the GUID
    // MIREO_GUID_PLAYER_START + 2 who calls himself "Al" becomes "[2]Al".
    Tovak_Client_Record xAdded = xClient;
    if ( std::u16string_view( xClient.m_wszName ).size() < MIN_CLIENT_NAME_LENGTH || IsNameTaken( xClient.m_wszName ) )
        Mireo_String::Format( xAdded.m_wszName, u"[%d]%s", xClient.m_uGuid - MIREO_GUID_PLAYER_START, xClient.m_wszName );
    *pxFree = xAdded;
}

void Tovak_Game_Info::RemoveClient( uint32_t uPlayer )
{
    // The slot becomes free, but his identity and GUID stay, so a search that takes inactive
    // records still finds him.
    if ( Tovak_Client_Record* const pxClient = FindClientInfo( uPlayer, true ) )
        pxClient->Clear();
}

bool Tovak_Game_Info::IsNameTaken( const Mireo_UnicodeChar* wszName ) const
{
    const auto fnWithoutBlanksAtEnd = []( std::u16string_view xName ) {
        // For "Bob  " the last other character is at 2, so 3 characters remain. A name of blanks
        // alone gives npos, which wraps to 0 when 1 is added, and leaves an empty name.
        return xName.substr( 0, xName.find_last_not_of( u' ' ) + 1 );
    };
    return std::ranges::any_of( m_axClients, [&]( const Tovak_Client_Record& xClient ) {
        return xClient.m_bActive &&
               Mireo_String::CompareIgnoreCase( fnWithoutBlanksAtEnd( xClient.m_wszName ), fnWithoutBlanksAtEnd( wszName ) ) == 0;
    } );
}

int Tovak_Game_Info::GetNumberOfClients() const
{
    return static_cast<int>( std::ranges::count( m_axClients, true, &Tovak_Client_Record::m_bActive ) );
}

// One who has come back may have two records: the active one counts.
int Tovak_Game_Info::FindClientIndex( uint32_t uPlayer, bool bActiveOnly ) const
{
    // GetClientGuid gives this same value for an inactive slot, so without the test the loop would
    // take the first free slot for a player.
    if ( uPlayer == MIREO_GUID_UNREGISTERED )
        return -1;

    for ( int iIndex = 0; iIndex < TOVAK_MAX_CLIENTS; ++iIndex )
    {
        if ( GetClientGuid( iIndex ) == uPlayer )
            return iIndex;
    }
    const auto pxLeft = std::ranges::find( m_axClients, uPlayer, &Tovak_Client_Record::m_uGuid );
    return bActiveOnly || pxLeft == m_axClients.end() ? -1 : static_cast<int>( pxLeft - m_axClients.begin() );
}

Tovak_Client_Record* Tovak_Game_Info::FindClientInfo( uint32_t uPlayer, bool bActiveOnly )
{
    // An index of -1 needs no test here, as GetClientInfo answers it with null.
    return GetClientInfo( FindClientIndex( uPlayer, bActiveOnly ), bActiveOnly );
}

Tovak_Client_Record* Tovak_Game_Info::GetClientInfo( int iIndex, bool bActiveOnly )
{
    if ( iIndex < 0 || iIndex >= TOVAK_MAX_CLIENTS )
        return nullptr;

    Tovak_Client_Record& xClient = m_axClients[iIndex];
    // A slot that was never used has no GUID and gives null even when inactive records are
    // allowed.
    return xClient.m_uGuid != MIREO_GUID_UNREGISTERED && ( xClient.m_bActive || !bActiveOnly ) ? &xClient : nullptr;
}

uint32_t Tovak_Game_Info::GetClientGuid( int iIndex ) const
{
    const bool bActive = iIndex >= 0 && iIndex < TOVAK_MAX_CLIENTS && m_axClients[iIndex].m_bActive;
    return bActive ? m_axClients[iIndex].m_uGuid : MIREO_GUID_UNREGISTERED;
}

// ---- Messages

void Tovak_Game_Info::SendToClients( Mireo_Message* pxMessage, uint32_t uDestination, bool bReliable )
{
    if ( !pxMessage )
        return;

    const bool bAll = uDestination == MIREO_DEST_ALL_CLIENTS;
    pxMessage->m_uTo = bAll ? MIREO_DEST_ALL_CLIENTS : MIREO_DEST_PLAYERS_CLIENT;
    // With a single receiver this field carries the GUID of the player whose machine is meant, not
    // that of a sender.
    pxMessage->m_uFrom = bAll ? MIREO_FROM_SERVER : uDestination;
    pxMessage->m_bReliable = bReliable;
    Mireo_Network::SendMessage( pxMessage );
}

Mireo_Message* Tovak_Game_Info::CreateKeepAliveMessage( uint32_t uPlayer )
{
    Mireo_Message* const pxMessage = Mireo_Network::AllocateMessage( TOVAK_MSG_KEEP_ALIVE );
    if ( pxMessage )
    {
        pxMessage->m_uTo = MIREO_DEST_SERVER;
        pxMessage->m_uFrom = uPlayer;
    }
    return pxMessage;
}

Mireo_Message* Tovak_Game_Info::CreateKillMessage( const Tovak_Message_Kill& xKill )
{
    // Tested before a message is taken, so a refused kill costs the pool nothing.
    if ( xKill.m_uAttacker == MIREO_GUID_UNREGISTERED || xKill.m_uVictim == MIREO_GUID_UNREGISTERED || xKill.m_usFlags == 0 )
        return nullptr;

    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_KILL, xKill );
    if ( pxMessage )
    {
        pxMessage->m_uTo = MIREO_DEST_ALL_PLAYERS;
        pxMessage->m_bReliable = true; // nothing else tells the victim who it was
    }
    return pxMessage;
}

// ---- The trace

void Tovak_Game_Info::LogArguments( const char* szFormat, Mireo_FormatArguments axArguments )
{
    constexpr size_t MAX_SIZE = 160;
    char szLine[MAX_SIZE];
    VPrintfToBfr( szLine, szFormat, MAX_SIZE, true, axArguments );
    // Complains from 150 characters on, before the buffer of 160 is full, so that a line that is
    // growing too long is noticed early.
    MIREO_ASSERT( std::strlen( szLine ) < MAX_SIZE - 10, "string too big." );
    // Called without a test because Log comes here only when an observer is set.
    s_pfnObserveLog( szLine );
}
