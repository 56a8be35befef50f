/*
 * Runs one driver program as a child process and talks to it over a socket pair. Start launches
 * it; GiveTurn, GiveLine and GiveEnd go through Send, which marks an answer as due, and Wait reads
 * until that answer comes or the program is gone. Wait and Kill both reap the process and leave
 * the closing state to End.
 */
#include "Match/Match_Player.h"

#include "Support/Test_Program.h"

#include <csignal>
#include <cstdio>
#include <fstream>
#include <stdexcept>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

// It stays free until his program opens it: the system gives nobody a port of these who asks for any.
static uint16_t FindFreePort()
{
    // Process 4321 starts at 14321 and tries 14322 first. The counter outlives the call, so the
    // next player goes on from there instead of getting a number that the first hasn't opened yet.
    static int s_iPort = 10000 + getpid() % 20000;
    Mireo_UdpSocket xSocket;
    while ( !xSocket.Open( { Mireo_NetAddress::ANY, uint16_t( ++s_iPort ) } ) )
        continue;
    return xSocket.GetPort();
}

Match_Player::Match_Player( const std::string& xName, uint32_t uAddress )
    : m_xRelay( uAddress ), m_xName( xName ), m_usGamePort( FindFreePort() )
{
}

void Match_Player::Start( const Setting& xSetting )
{
    int aiSockets[2];
    // Sequenced packets keep each message whole. Close-on-exec keeps the match's end out of the
    // started programs, which would otherwise hold it open after End has closed it.
    if ( socketpair( AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, aiSockets ) != 0 )
        throw std::runtime_error( "no socket" );

    std::vector<std::string> axArguments = { "--step",
                                             "--rate",
                                             std::to_string( STEPS_PER_SECOND ),
                                             "--home",
                                             xSetting.m_xHome,
                                             "--out",
                                             xSetting.m_xOut,
                                             "--seed",
                                             std::to_string( xSetting.m_uSeed ),
                                             "--strict",
                                             "--",
                                             "-port",
                                             std::to_string( m_usGamePort ) };
    axArguments.insert( axArguments.end(), xSetting.m_axProgramOptions.begin(), xSetting.m_axProgramOptions.end() );

    m_xLog = xSetting.m_xHome / "log";
    m_iProcess = Test_StartProgram( "vantar-driver", axArguments, [&] {
        // The copies that dup2 makes have no close-on-exec flag, so these two stay open in the
        // driver.
        dup2( aiSockets[1], STDIN_FILENO );
        dup2( open( m_xLog.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600 ), STDERR_FILENO );
    } );
    // While this copy stayed open, Receive would not see the line end when the driver dies.
    close( aiSockets[1] );
    m_iSocket = aiSockets[0];
    m_bAsked = true; // he speaks first
}

void Match_Player::GiveTurn()
{
    // After Freeze( 3 ) two turns are only counted and the third sends "3"; an ordinary turn sends
    // "1". A skipped turn asks for no answer, so it gives Wait nothing to wait for.
    ++m_iMissedSteps;
    if ( m_iFrozenSteps > 0 && --m_iFrozenSteps > 0 )
        return;
    Send( Match_Channel::Turn, std::to_string( std::exchange( m_iMissedSteps, 0 ) ) );
}

void Match_Player::GiveLine( int iNumber, const std::string& xWords )
{
    m_axPrinted.clear();
    Send( Match_Channel::Line, std::to_string( iNumber ) + ' ' + xWords );
}

void Match_Player::GiveEnd()
{
    Send( Match_Channel::End, "" );
}

void Match_Player::Send( Match_Channel::Kind eKind, const std::string& xText )
{
    m_bIdle = false;
    m_bAsked = true;
    Match_Channel( m_iSocket ).Send( eKind, xText ); // should he be gone, Wait finds out
}

void Match_Player::Wait()
{
    while ( IsRunning() && m_bAsked )
    {
        const std::optional<Match_Channel::Message> xMessage = Match_Channel( m_iSocket ).Receive();
        if ( !xMessage )
        {
            int iStatus = 0;
            waitpid( m_iProcess, &iStatus, 0 );
            return End( iStatus );
        }
        // Printed lines may come in any number before the answer, so they leave it due.
        if ( xMessage->m_eKind == Match_Channel::Printed )
        {
            m_axPrinted.push_back( xMessage->m_xText );
            std::printf( "%s: %s\n", m_xName.c_str(), xMessage->m_xText.c_str() );
            continue;
        }
        m_bIdle = xMessage->m_eKind == Match_Channel::Idle;
        m_bAsked = false;
    }
}

void Match_Player::Kill()
{
    if ( !IsRunning() )
        return;
    int iStatus = 0;
    kill( m_iProcess, SIGKILL );
    waitpid( m_iProcess, &iStatus, 0 );
    End( iStatus );
}

void Match_Player::End( int iStatus )
{
    // With the process id at zero a later Kill does nothing. A program ended by a signal hasn't
    // exited, so it doesn't count as passed.
    close( std::exchange( m_iSocket, -1 ) );
    m_iProcess = 0;
    m_bPassed = WIFEXITED( iStatus ) && WEXITSTATUS( iStatus ) == 0;
}

void Match_Player::ShowLog() const
{
    std::ifstream xLog( m_xLog );
    for ( std::string xLine; std::getline( xLog, xLine ); )
        std::fprintf( stderr, "%s! %s\n", m_xName.c_str(), xLine.c_str() );
}
