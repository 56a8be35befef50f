// Short cuts into a mission and out of it.

#include "Driver/Driver.h"

#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Info.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Module_System.h"

static std::vector<std::string> s_axTrace;
// The assignment inside the initialiser is what matters: it installs the observer during static
// initialisation, before a script asks for anything. The list stands above it because statics of
// one source file are initialised in order. Each line is copied into a string, so the logger's
// buffer needn't last.
static const auto s_pfnTrace = Tovak_Game_Info::s_pfnObserveLog = []( const char* szLine ) { s_axTrace.push_back( szLine ); };

DRIVER_WORD( "start mission", "N [MODE]",
             "leaves the front end for that mission, as its last page would; mode 1 is single player" )
{
    if ( Tovak_Menu_System::GetOpenSet() != TOVAK_MENU_SET_FRONT_END )
        throw Driver_Failure( "the front end is not open" );

    // A reference, as the menu's own options have to change before the operation below accepts
    // them.
    Tovak_Game_Mode_Data& xGame = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
    xGame.m_iMission = xArguments.Int();
    // The number is cast as it is, without a check of its range.
    xGame.m_eGameModeType = xArguments.HasMore() ? Tovak_Game_Mode_Type( xArguments.Int() ) : TOVAK_GAME_MODE_SINGLE_PLAYER;
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}

DRIVER_WORD( "begin", "N [DIFFICULTY]",
             "at the start of a script: a new player begins that mission and leaves its briefing; difficulty 1 unless told" )
{
    // Kept as text, because both are only pasted into the lines below: "begin 3" runs "new profile
    // 1" and "start mission 3".
    const std::string xMission = xArguments.Word();
    const std::string xDifficulty = xArguments.HasMore() ? xArguments.Word() : "1";
    // The waits hold the order together: the page must be there before the profile is made, and
    // state 5 must be reached before Return is pressed to leave the briefing.
    for ( const std::string& xLine :
          { std::string( "skip splash" ), std::string( "until menu 1 10" ), "new profile " + xDifficulty,
            "start mission " + xMission, std::string( "until state 5 200" ), std::string( "key Return" ),
            std::string( "until state 6 200" ) } )
        Driver::Run( xLine );
}

DRIVER_WORD( "end mission", "HOW", "at once: completed, failed, quit, or load and a load state" )
{
    // The word decides the case; only "load" reads a second argument, and anything unknown is a
    // failure rather than being ignored.
    const std::string xHow = xArguments.Word();
    if ( xHow == "completed" )
        Tovak_Mission_State::SetMissionCompleted( Tovak_Mission_State::NO_MESSAGE, 0.0f );
    else if ( xHow == "failed" )
        Tovak_Mission_State::SetMissionFailed( Tovak_Mission_State::NO_MESSAGE, 0.0f );
    else if ( xHow == "quit" )
        Tovak_Mission_State::RequestQuitMission();
    else if ( xHow == "load" )
    {
        // Set before the request, so that the state is in place whenever the load is carried out.
        Tovak_Core_Save_Data::s_eLoadState = Tovak_Load_State( xArguments.Int() );
        Tovak_Mission_State::RequestLoad();
    }
    else
        throw Driver_Failure( "no such end" );
}

DRIVER_WORD( "print game", "", "the current mission, which parts of a game run, and how the last mission ended" )
{
    // The names bring their own leading space, and a part that doesn't run adds nothing: with only
    // a level and a game the line ends in "running: level game".
    const auto fnName = []( bool bRuns, const char* szName ) { return bRuns ? szName : ""; };
    Driver::Print( "mission %d, running:%s%s%s%s%s", Tovak_Mission_System::GetCurrentMission(),
                   fnName( Mireo_Module_System::IsInitialised(), " level" ), fnName( Mireo_Network::IsInitialised(), " network" ),
                   fnName( Tovak_Game_Server::IsInitialised(), " server" ),
                   fnName( Tovak_Game_Client::IsInitialised(), " client" ), fnName( Tovak_Game_Core::IsStarted(), " game" ) );
    Driver::Print( "last mission %d%s%s", Tovak_Core::s_eLastMission,
                   fnName( Tovak_Core::s_bLastMissionPlayedOut, " played out" ),
                   fnName( Tovak_Core::s_bLastMissionCompleted, " completed" ) );
}

DRIVER_WORD( "print trace", "", "what the game's server, client and level loader have logged since the last time of asking" )
{
    Driver::Print( "trace:" );
    // The exchange empties the list and hands over the old one, which lives until the loop is
    // done. A line logged meanwhile goes to the new list and is printed next time.
    for ( const std::string& xLine : std::exchange( s_axTrace, {} ) )
        Driver::Print( "  %s", xLine.c_str() );
}
