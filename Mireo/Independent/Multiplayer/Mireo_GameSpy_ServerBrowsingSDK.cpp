#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_String.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_NetSearch.h"
#include "Network/Mireo_PeerCheck.h"

#include <algorithm>
#include <optional>

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

namespace
{
constexpr size_t BROWSER_MAX_FILTER_LENGTH = 255;

struct Browser_Key
{
    const char* m_szName;
    bool m_bText;
};
constexpr Browser_Key s_axBrowserKeys[] = { { "gamever", false },    { "hostname", true },    { "gametype", true },
                                            { "mapname", true },     { "gametypeid", false }, { "mapid", false },
                                            { "numplayers", false }, { "maxplayers", false }, { "ping", false } };
static_assert( std::size( s_axBrowserKeys ) == Browser::KeyType_Count );

constexpr const char* s_aszComparisons[] = { "=", "!=", "<", "<=", ">", ">=" };

struct Browser_Entry
{
    const Mireo_NetServer* m_pxServer;
    bool m_bHidden = false;
};

struct Browser_List
{
    size_t m_uCapacity = 0;
    bool m_bViaLobby = false;
    int m_iMaximumPing = 0;
    std::string m_xFilter;
    std::vector<Browser_Entry> m_axEntries;
};

struct Browser_State
{
    std::optional<Mireo_NetSearch> m_xSearch;
    bool m_bLan = false;
    std::optional<Browser_List> m_xList;
    uint32_t m_uRevision = 0;
};

Browser_State s_xBrowser;

bool Browser_HasSearch()
{
    return MIREO_VERIFY( s_xBrowser.m_xSearch, "Mireo_GameSpy_ServerBrowsingSDK not initialised!" );
}

bool Browser_HasList()
{
    return MIREO_VERIFY( s_xBrowser.m_xList, "Mireo_GameSpy_ServerBrowsing not initialised!" );
}

Browser_Entry* Browser_FindEntry( int iServer, const char* szReport = "invalid server ID" )
{
    if ( !Browser_HasList() )
        return nullptr;
    auto& axEntries = s_xBrowser.m_xList->m_axEntries;
    return MIREO_VERIFY( iServer >= 0 && iServer < std::ssize( axEntries ), szReport ) ? &axEntries[iServer] : nullptr;
}

const std::string* Browser_FindValue( const Mireo_NetServer& xServer, const std::string& xKey )
{
    const auto xFound = xServer.m_xKeys.find( xKey );
    return xFound != xServer.m_xKeys.end() ? &xFound->second : nullptr;
}

std::optional<int> Browser_FindNumber( const Mireo_NetServer& xServer, const std::string& xKey )
{
    const std::string* const pxValue = Browser_FindValue( xServer, xKey );
    int iValue = 0;
    return pxValue && Mireo_String::StringToInt( pxValue->c_str(), iValue ) ? std::optional( iValue ) : std::nullopt;
}

bool Browser_IsOurVersion( const Mireo_NetServer& xServer )
{
    const std::optional<int> xVersion = Browser_FindNumber( xServer, "gamever" );
    if ( !xVersion )
        Mireo_DebugPrintf( "adding server with unknown gamever.\n" );
    else if ( *xVersion != Mireo_GameSpy::GetGameVersion() )
        Mireo_DebugPrintf( "not adding server with gamever = %d.\n", *xVersion );
    return !xVersion || *xVersion == Mireo_GameSpy::GetGameVersion();
}

bool Browser_IsBefore( const Mireo_NetServer& xA, const Mireo_NetServer& xB, Browser::KeyType eKey )
{
    const Browser_Key& xKey = s_axBrowserKeys[eKey];
    if ( eKey == Browser::KeyType_Ping )
        return xA.m_iPing < xB.m_iPing;
    if ( !xKey.m_bText )
        return Browser_FindNumber( xA, xKey.m_szName ) < Browser_FindNumber( xB, xKey.m_szName );
    const std::string* const pxA = Browser_FindValue( xA, xKey.m_szName );
    const std::string* const pxB = Browser_FindValue( xB, xKey.m_szName );
    return Mireo_String::CompareIgnoreCase( pxA ? *pxA : "", pxB ? *pxB : "" ) < 0;
}

void Browser_ReadText( const char* szText, std::span<Mireo_UnicodeChar> awcText )
{
    Mireo_String::DecodeUTF8( szText, awcText.data(), awcText.size() );
    Mireo_PeerCheck::CleanText( awcText.data() );
}

bool Browser_AppendFilter( const std::string& xClause )
{
    if ( !Browser_HasList() )
        return false;
    std::string& xFilter = s_xBrowser.m_xList->m_xFilter;
    const std::string xJoined = xFilter.empty() ? xClause : xFilter + " and " + xClause;
    if ( xJoined.size() > BROWSER_MAX_FILTER_LENGTH )
        return false;
    xFilter = xJoined;
    return true;
}

std::string Browser_MakeClause( Browser::KeyType eKey, Browser::Comparison eComparison, const std::string& xValue )
{
    return std::string( s_axBrowserKeys[eKey].m_szName ) + ' ' + s_aszComparisons[eComparison] + ' ' + xValue;
}
}

// ---- Life ----

bool Browser::Initialise( bool bLan, int /*iQueries*/, size_t uCapacity )
{
    if ( !MIREO_VERIFY( !s_xBrowser.m_xSearch, "already initialised" ) )
        return false;
    s_xBrowser.m_xSearch.emplace( Mireo_NetSearch::Ports{ Mireo_GameSpy_GT2::DEFAULT_PORT, Mireo_GameSpy_GT2::LAST_LAN_PORT },
                                  uCapacity );
    s_xBrowser.m_bLan = bLan;
    InitialiseList( uCapacity, false );
    return MIREO_VERIFY( s_xBrowser.m_xSearch->Open(), "failed to create server browser." );
}

void Browser::Shutdown()
{
    if ( !MIREO_VERIFY( s_xBrowser.m_xSearch, "Mireo_GameSpy_ServerBrowsingSDK::Shutdown - not initialised!" ) )
        return;
    ShutdownList();
    s_xBrowser.m_xSearch.reset();
}

bool Browser::IsInitialised()
{
    return s_xBrowser.m_xSearch.has_value();
}

void Browser::InitialiseList( size_t uCapacity, bool bViaLobby )
{
    if ( !MIREO_VERIFY( !s_xBrowser.m_xList, "already initialised" ) )
        return;
    s_xBrowser.m_xList = { .m_uCapacity = uCapacity, .m_bViaLobby = bViaLobby, .m_xFilter = {}, .m_axEntries = {} };
    ResetFilter();
    ++s_xBrowser.m_uRevision;
}

void Browser::ShutdownList()
{
    s_xBrowser.m_xList.reset();
    ++s_xBrowser.m_uRevision;
}

void Browser::Think()
{
    if ( !MIREO_VERIFY( s_xBrowser.m_xSearch, "server browser object not created" ) )
        return;
    // Not the frame's clock: a ping is shorter than a slow frame.
    const auto uNow = static_cast<uint32_t>( Mireo_Os::s_pfnGetCounter() / ( Mireo_Os::COUNTER_FREQUENCY / 1000 ) );
    s_xBrowser.m_xSearch->Think( uNow, AddServer );
}

void Browser::Refresh()
{
    if ( !Browser_HasSearch() )
        return;
    ClearList();
    if ( s_xBrowser.m_bLan )
        s_xBrowser.m_xSearch->Start();
    else
        MIREO_PENDING( "ask the matchmaking service for the games that pass the filter" );
}

// ---- The list ----

void Browser::AddServer( const Mireo_NetServer& xServer )
{
    if ( !s_xBrowser.m_xList )
        return;
    Browser_List& xList = *s_xBrowser.m_xList;
    ++s_xBrowser.m_uRevision;
    if ( std::ranges::find( xList.m_axEntries, &xServer, &Browser_Entry::m_pxServer ) != xList.m_axEntries.end() )
        return;
    const bool bTooSlow = xList.m_iMaximumPing > 0 && xServer.m_iPing > xList.m_iMaximumPing;
    if ( !bTooSlow && Browser_IsOurVersion( xServer ) && xList.m_axEntries.size() < xList.m_uCapacity )
        xList.m_axEntries.push_back( { &xServer } );
}

void Browser::RemoveServer( const Mireo_NetServer& xServer )
{
    if ( s_xBrowser.m_xList )
        std::erase_if( s_xBrowser.m_xList->m_axEntries, [&]( const Browser_Entry& x ) { return x.m_pxServer == &xServer; } );
    ++s_xBrowser.m_uRevision;
}

void Browser::ClearList()
{
    if ( Browser_HasList() )
        s_xBrowser.m_xList->m_axEntries.clear();
    ++s_xBrowser.m_uRevision;
}

void Browser::SortServers( KeyType eKey, bool bAscending )
{
    if ( !Browser_HasSearch() )
        return;
    std::list<Mireo_NetServer>& xServers = s_xBrowser.m_xSearch->GetServers();
    xServers.sort( [=]( const Mireo_NetServer& xA, const Mireo_NetServer& xB ) {
        return bAscending ? Browser_IsBefore( xA, xB, eKey ) : Browser_IsBefore( xB, xA, eKey );
    } );
    ClearList();
    std::ranges::for_each( xServers, AddServer );
}

void Browser::SetServerHidden( int iServer, bool bHidden )
{
    if ( Browser_Entry* const pxEntry = Browser_FindEntry( iServer ) )
        pxEntry->m_bHidden = bHidden;
}

bool Browser::IsServerHidden( int iServer )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    return pxEntry && pxEntry->m_bHidden;
}

int Browser::GetNumberOfServers()
{
    return s_xBrowser.m_xList ? static_cast<int>( s_xBrowser.m_xList->m_axEntries.size() ) : 0;
}

int Browser::GetNumberOfVisibleServers()
{
    return s_xBrowser.m_xList
               ? static_cast<int>( std::ranges::count( s_xBrowser.m_xList->m_axEntries, false, &Browser_Entry::m_bHidden ) )
               : 0;
}

uint32_t Browser::GetRevision()
{
    return s_xBrowser.m_uRevision;
}

// ---- A game ----

const Mireo_NetServer* Browser::GetServer( int iServer )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer, "invalid server index" );
    return pxEntry ? pxEntry->m_pxServer : nullptr;
}

// Whoever is found on the local network has told all with his first answer.
bool Browser::HasServerBasicInfo( int iServer )
{
    return GetServer( iServer ) != nullptr;
}

bool Browser::RequestServerDetails( int iServer )
{
    return GetServer( iServer ) != nullptr;
}

const char* Browser::GetText( int iServer, const std::string& xKey, const char* szDefault )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    const std::string* const pxValue = pxEntry ? Browser_FindValue( *pxEntry->m_pxServer, xKey ) : nullptr;
    return pxValue ? pxValue->c_str() : szDefault;
}

int Browser::GetNumber( int iServer, const std::string& xKey, int iDefault )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    return pxEntry ? Browser_FindNumber( *pxEntry->m_pxServer, xKey ).value_or( iDefault ) : iDefault;
}

int Browser::GetServerPing( int iServer )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    return pxEntry ? pxEntry->m_pxServer->m_iPing : 0;
}

void Browser::GetServerNameW( int iServer, std::span<Mireo_UnicodeChar> awcName )
{
    Browser_ReadText( GetServerName( iServer ), awcName );
}

void Browser::GetServerPlayerName( int iServer, int iPlayer, std::span<Mireo_UnicodeChar> awcName )
{
    Browser_ReadText( GetText( iServer, "player_" + std::to_string( iPlayer ), "???????" ), awcName );
}

// ---- The way to it ----

std::string Browser::GetServerAddressText( int iServer )
{
    const std::string xAddress = GetServerAddress( iServer ).ToText();
    return xAddress.substr( 0, xAddress.find( ':' ) );
}

Mireo_NetAddress Browser::GetServerAddress( int iServer )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    return pxEntry ? pxEntry->m_pxServer->m_xAddress : Mireo_NetAddress{};
}

bool Browser::NeedsNatNegotiation( int iServer )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    return pxEntry && pxEntry->m_pxServer->m_bNatNegotiation;
}

// ---- The filter ----

void Browser::ResetFilter()
{
    if ( !Browser_HasList() )
        return;
    s_xBrowser.m_xList->m_xFilter.clear();
    s_xBrowser.m_xList->m_iMaximumPing = 0;
    AddIntFilter( KeyType_GameVer, COMPARE_EQUAL, Mireo_GameSpy::GetGameVersion() );
}

void Browser::SetMaximumPing( int iMilliseconds )
{
    if ( Browser_HasList() )
        s_xBrowser.m_xList->m_iMaximumPing = iMilliseconds;
}

bool Browser::AddStringFilter( KeyType eKey, const Mireo_UnicodeChar* wszText, bool bContains )
{
    // A quote would end the text.
    std::string xText;
    for ( const char c : Mireo_NetQuery::EncodeText( wszText ) )
        xText.append( c == '\'' ? 2 : 1, c );
    return Browser_AppendFilter( s_axBrowserKeys[eKey].m_szName +
                                 ( bContains ? " like '%" + xText + "%'" : " = '" + xText + "'" ) );
}

bool Browser::AddIntFilter( KeyType eKey, Comparison eComparison, int iValue )
{
    return MIREO_VERIFY( eKey != KeyType_Ping, "can't filter on ping" ) &&
           MIREO_VERIFY( !s_axBrowserKeys[eKey].m_bText, "invalid key type for filter" ) &&
           Browser_AppendFilter( Browser_MakeClause( eKey, eComparison, std::to_string( iValue ) ) );
}

bool Browser::AddKeyCompareFilter( KeyType eLeft, Comparison eComparison, KeyType eRight )
{
    return MIREO_VERIFY( !s_axBrowserKeys[eLeft].m_bText && !s_axBrowserKeys[eRight].m_bText, "invalid key type for filter" ) &&
           Browser_AppendFilter( Browser_MakeClause( eLeft, eComparison, s_axBrowserKeys[eRight].m_szName ) );
}

const std::string& Browser::GetFilter()
{
    static const std::string s_xNone;
    return s_xBrowser.m_xList ? s_xBrowser.m_xList->m_xFilter : s_xNone;
}
