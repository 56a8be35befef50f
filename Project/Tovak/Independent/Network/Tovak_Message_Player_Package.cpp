#include "Network/Tovak_Message_Player.h"

#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr unsigned PACKAGE_COUNT_BITS = 5;
constexpr int PACKAGE_LONGEST_GAP = 10;           // of sequence numbers: beyond it the earlier commands are of no use
constexpr float PACKAGE_MOST_LEAD_SECONDS = 0.5f; // by which commands may run ahead of the clock, or catch up with it
constexpr float PACKAGE_PATH_TOLERANCE = 0.25f;   // seconds, of packages that come early or late
constexpr float PACKAGE_PATH_PULL = 0.1f;         // the share of such a difference that each package takes away

void Package_CommandField( Mireo_RecordCursor& xRecord, Tovak_Msg_Player_Commands& xCommand )
{
    if ( xRecord.IsReading() )
    {
        const std::span<const uint8_t> aucBytes = xRecord.ReadBytes( Tovak_Msg_Player_Commands::PACKED_SIZE );
        if ( xRecord.HasFailed() )
            return;
        Mireo_BitUnpacker xReader( aucBytes );
        xCommand.Unpack( xReader );
        if ( !xCommand.IsValid() )
            xRecord.Fail();
        return;
    }

    static Mireo_BitPacker s_xPacker( Tovak_Msg_Player_Commands::PACKED_SIZE );
    s_xPacker.Reset();
    xCommand.Pack( s_xPacker );
    xRecord.WriteBytes( s_xPacker.GetData() );
}
}

void Tovak_Message_PlayerPackage::Fields( Mireo_RecordCursor& xRecord )
{
    uint16_t usCounts = 0;
    for ( size_t uList = 0; uList < m_axCommands.size(); ++uList )
        usCounts |= static_cast<uint16_t>( m_axCommands[uList].m_uCount << uList * PACKAGE_COUNT_BITS );
    xRecord.Field( m_xPredictedPosition, m_usSequence, usCounts );

    for ( Tovak_CommandList& xList : m_axCommands )
    {
        const size_t uCount = usCounts % ( 1u << PACKAGE_COUNT_BITS );
        usCounts >>= PACKAGE_COUNT_BITS;
        if ( uCount > xList.m_axCommands.size() )
            return xRecord.Fail();
        if ( xRecord.IsReading() )
            xList.m_uCount = uCount;
        for ( Tovak_Msg_Player_Commands& xCommand : std::span( xList.m_axCommands ).first( uCount ) )
            Package_CommandField( xRecord, xCommand );
    }
}

void Tovak_Message_PositionCorrection::Fields( Mireo_RecordCursor& xRecord )
{
    uint16_t usFlags = m_bOnGround;
    xRecord.Field( m_xPosition, m_xVelocity, usFlags, m_usSequence );
    if ( xRecord.IsReading() )
        m_bOnGround = usFlags & 1;
}

void Tovak_Message_Player::CreateRemoteTrack( Tovak_ServerEntity_Player& xPlayer )
{
    xPlayer.m_pxRemoteTrack = std::make_unique<Tovak_RemoteTrack>();
    ResetRemoteTrack( xPlayer );
}

void Tovak_Message_Player::DestroyRemoteTrack( Tovak_ServerEntity_Player& xPlayer )
{
    xPlayer.GetDynamicObject()->m_bIsInternetPlayer = false;
    xPlayer.m_pxRemoteTrack.reset();
}

void Tovak_Message_Player::ResetRemoteTrack( Tovak_ServerEntity_Player& xPlayer )
{
    if ( !xPlayer.m_pxRemoteTrack )
        return;

    *xPlayer.m_pxRemoteTrack = {};
    xPlayer.m_pxRemoteTrack->m_xPath.Reset( xPlayer.GetPosition(), xPlayer.GetOrientation() );
    xPlayer.GetDynamicObject()->m_bIsInternetPlayer = true;
    xPlayer.m_bUpdateDue = true;
}

void Tovak_Message_Player::OnUpdatePackage( Tovak_ServerEntity_Player& xPlayer, const Mireo_Message& xMessage )
{
    Tovak_Message_PlayerPackage xPackage;
    if ( !MIREO_VERIFY( Mireo_Network::IsPlayingOnInternet(), "multiple commands should only be used on internet" ) ||
         !MIREO_VERIFY( xMessage.Read( xPackage ), "Invalid update package" ) )
    {
        return;
    }
    if ( !xPlayer.m_pxRemoteTrack )
        CreateRemoteTrack( xPlayer );

    Tovak_RemoteTrack& xTrack = *xPlayer.m_pxRemoteTrack;
    const int iGap = static_cast<int16_t>( xPackage.m_usSequence - xTrack.m_usLastSequence );
    if ( iGap <= 0 && xMessage.m_fSentTime <= xTrack.m_fLastSentTime ) // after a long frame of his the times go back
        return;
    xTrack.m_usLastSequence = xPackage.m_usSequence;
    xTrack.m_fLastSentTime = xMessage.m_fSentTime;

    const int iMissed = iGap < PACKAGE_LONGEST_GAP ? std::clamp<int>( iGap - 1, 0, xPackage.m_axCommands.size() - 1 ) : 0;
    float fSeconds = 0.0f;
    for ( int iAge = iMissed; iAge >= 0; --iAge )
        fSeconds += RunCommands( xPlayer, xPackage.m_axCommands[iAge] );

    Mireo_Dynamic_Object& xBlock = *xPlayer.GetDynamicObject();
    const bool bOutOfPlay = xPlayer.IsDestroyed() || xPlayer.IsInactive();
    if ( bOutOfPlay )
        xBlock.SetDriveVelocity( {} );

    const Tovak_Message_PositionCorrection xTruth = { xBlock.GetPosition(), xBlock.GetVelocity(), xBlock.m_bOnGround,
                                                      xPackage.m_usSequence };
    const bool bAgreed = bOutOfPlay || xTruth.IsSamePlace( xTruth.m_xPosition, xPackage.m_xPredictedPosition );
    xPlayer.SendMessage( bAgreed ? Mireo_Network::AllocateMessage( MIREO_MSG_POSITION_CONFIRMED )
                                 : Mireo_Network::CreateMessage( MIREO_MSG_POSITION_CORRECTION, xTruth ),
                         MIREO_DEST_PLAYER );

    ExtendPath( xPlayer, fSeconds );
}

// The time of a place is that of the last one and the seconds that his commands have taken since. So the path is as even as he
// moves, however unevenly the packages come, and what his clock says doesn't matter.
void Tovak_Message_Player::ExtendPath( Tovak_ServerEntity_Player& xPlayer, float fSeconds )
{
    const float fOneWaySeconds = Mireo_Network::GetPlayerPing( xPlayer.GetGuid() ) * 0.0005f;
    const float fExpected = Mireo_Timers::GetNetworkTime() + Mireo_Timers::GetFrameTime() + fOneWaySeconds;

    Tovak_RemoteTrack& xTrack = *xPlayer.m_pxRemoteTrack;
    xTrack.m_fPathTime += fSeconds;
    const float fOff = fExpected - xTrack.m_fPathTime;
    xTrack.m_fPathTime += std::abs( fOff ) > PACKAGE_PATH_TOLERANCE ? fOff : fOff * PACKAGE_PATH_PULL;
    if ( fOff < -PACKAGE_PATH_TOLERANCE ) // many came at once, after a stall: the places so far lie ahead in time
        xTrack.m_xPath = {};

    const Mireo_Dynamic_Object& xBlock = *xPlayer.GetDynamicObject();
    xTrack.m_xPath.AddSample( xBlock.GetPosition(), Mireo_Quat::FromMatrix( xBlock.GetOrientation() ), xTrack.m_fPathTime );
    xPlayer.m_bUpdateDue = true;
}

// One who claims more time than has passed would be faster than the others: what is too much is dropped, and he is corrected.
float Tovak_Message_Player::RunCommands( Tovak_ServerEntity_Player& xPlayer, const Tovak_CommandList& xCommands )
{
    const float fNow = Mireo_Timers::GetNetworkTime();
    float& fClock = xPlayer.m_pxRemoteTrack->m_fCommandClock;
    float fSeconds = 0.0f;
    for ( const Tovak_Msg_Player_Commands& xCommand : xCommands.Get() )
    {
        const float fClockAfter = std::max( fClock, fNow - PACKAGE_MOST_LEAD_SECONDS ) + xCommand.GetSeconds();
        if ( fClockAfter > fNow + PACKAGE_MOST_LEAD_SECONDS )
            continue;

        fClock = fClockAfter;
        xPlayer.HandleInput( xCommand );
        Mireo_Dynamics_System::UpdateInternetPlayer( *xPlayer.GetDynamicObject(), xCommand.GetSeconds() );
        fSeconds += xCommand.GetSeconds();
    }
    return fSeconds;
}
