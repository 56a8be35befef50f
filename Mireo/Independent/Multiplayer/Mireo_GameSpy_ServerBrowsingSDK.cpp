/*
 * Finds games, on the local network through Mireo_NetSearch or at the online service through
 * Mireo_NetDirectory, and keeps the list that is shown. Initialise picks the source, Refresh
 * empties the list and starts a search, and Think drives it; finds go through Browser_Offer to
 * AddServer, which checks ping, version and capacity. Entries only point at servers that the
 * source owns. A server index is a place in the list, so it holds only until the list changes,
 * which m_uRevision lets callers notice.
 */
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_NetDirectory.h"
#include "Network/Mireo_PeerCheck.h"
#include "Service/Service_LobbyProtocol.h"

#include <algorithm>
#include <optional>

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

namespace
{
constexpr size_t BROWSER_MAX_FILTER_LENGTH = 255;

struct Browser_Key
{
    const char* m_szName;
    // Text is sorted without regard to case, the others as numbers; AddIntFilter refuses text
    // keys.
    bool m_bText;
};
// Indexed by KeyType, so the order must be that of the enum; the assertion below checks only the
// count. The ping is measured, not sent as a key: Browser_IsBefore reads m_iPing for it.
constexpr Browser_Key s_axBrowserKeys[] = { { "gamever", false },    { "hostname", true },    { "gametype", true },
                                            { "mapname", true },     { "gametypeid", false }, { "mapid", false },
                                            { "numplayers", false }, { "maxplayers", false }, { "ping", false } };
static_assert( std::size( s_axBrowserKeys ) == Browser::KeyType_Count );

// Indexed by Comparison, and each text must mean what Browser_Compare does for the same value.
constexpr const char* s_aszComparisons[] = { "=", "!=", "<", "<=", ">", ">=" };

struct Browser_Entry
{
    // Not owned. It points into the std::list of the search or directory, whose elements stay
    // where they are while others are added or sorted.
    const Mireo_NetServer* m_pxServer;
    bool m_bHidden = false;
};

using Browser_Clause = std::function<bool( const Mireo_NetServer& )>;

struct Browser_List
{
    size_t m_uCapacity = 0;
    int m_iMaximumPing = 0;
    // Grows and is emptied together with m_axClauses. The clauses do the choosing here; the text
    // is what GetFilter gives out.
    std::string m_xFilter;
    std::vector<Browser_Clause> m_axClauses; // the same
    std::vector<Browser_Entry> m_axEntries;
};

// Initialise fills only one of the first two, and IsInitialised looks at these alone. The list has
// a life of its own through InitialiseList and ShutdownList.
struct Browser_State
{
    std::optional<Mireo_NetSearch> m_xSearch;       // on the local network
    std::optional<Mireo_NetDirectory> m_xDirectory; // or at the online service
    std::optional<Browser_List> m_xList;
    // Kept outside the list, so that it goes on counting when the list is dropped and made again.
    uint32_t m_uRevision = 0;
};

Browser_State s_xBrowser;

bool Browser_HasSearch()
{
    return MIREO_VERIFY( Browser::IsInitialised(), "Mireo_GameSpy_ServerBrowsingSDK not initialised!" );
}

bool Browser_HasList()
{
    return MIREO_VERIFY( s_xBrowser.m_xList, "Mireo_GameSpy_ServerBrowsing not initialised!" );
}

// The way in for whatever takes a server index: a missing list or an index out of range is
// reported and gives null. The pointer is good only until m_axEntries changes.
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

// A missing key and a value that StringToInt refuses both give nullopt, so neither is mistaken for
// 0.
std::optional<int> Browser_FindNumber( const Mireo_NetServer& xServer, const std::string& xKey )
{
    const std::string* const pxValue = Browser_FindValue( xServer, xKey );
    int iValue = 0;
    return pxValue && Mireo_String::StringToInt( pxValue->c_str(), iValue ) ? std::optional( iValue ) : std::nullopt;
}

// A server that doesn't tell its version gets the benefit of the doubt. That matters on the local
// network; at the online service the clause from ResetFilter has already turned it away.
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
    // An empty optional is less than any number, so servers without the key come first when
    // ascending.
    if ( !xKey.m_bText )
        return Browser_FindNumber( xA, xKey.m_szName ) < Browser_FindNumber( xB, xKey.m_szName );
    const std::string* const pxA = Browser_FindValue( xA, xKey.m_szName );
    const std::string* const pxB = Browser_FindValue( xB, xKey.m_szName );
    // Missing text counts as empty, which keeps the order consistent for the sort.
    return Mireo_String::CompareIgnoreCase( pxA ? *pxA : "", pxB ? *pxB : "" ) < 0;
}

void Browser_ReadText( const char* szText, std::span<Mireo_UnicodeChar> awcText )
{
    // Cleaning works on the decoded text in place, so it has to come second.
    Mireo_String::DecodeUTF8( szText, awcText.data(), awcText.size() );
    Mireo_PeerCheck::CleanText( awcText.data() );
}

bool Browser_Compare( int iLeft, Browser::Comparison eComparison, int iRight )
{
    switch ( eComparison )
    {
    case Browser::COMPARE_EQUAL: return iLeft == iRight;
    case Browser::COMPARE_NOT_EQUAL: return iLeft != iRight;
    case Browser::COMPARE_LESS: return iLeft < iRight;
    case Browser::COMPARE_LESS_OR_EQUAL: return iLeft <= iRight;
    case Browser::COMPARE_GREATER: return iLeft > iRight;
    // Takes the one comparison that is left, >=.
    default: return iLeft >= iRight;
    }
}

bool Browser_Contains( std::string_view xText, std::string_view xPart )
{
    const auto fnIsSame = []( char cA, char cB ) { return Mireo_String::EqualsIgnoreCase( { &cA, 1 }, { &cB, 1 } ); };
    // Searching for nothing gives an empty range even though it succeeds, hence the second test:
    // an empty part is contained in every text.
    return !std::ranges::search( xText, xPart, fnIsSame ).empty() || xPart.empty();
}

// The filter is for what the service knows: the local network shows all that runs. What still waits in a staging room answers
// there, too, but is entered through the lobby.
void Browser_Offer( const Mireo_NetServer& xServer )
{
    const std::string* const pxState = Browser_FindValue( xServer, Service_LobbyProtocol::KEY_STATE );
    // A server that names no state counts as running.
    const bool bRuns = !pxState || *pxState != Service_LobbyProtocol::STATE_STAGING;
    const auto fnPasses = [&]( const Browser_Clause& fnClause ) { return fnClause( xServer ); };
    if ( s_xBrowser.m_xSearch ? bRuns : std::ranges::all_of( s_xBrowser.m_xList->m_axClauses, fnPasses ) )
        Browser::AddServer( xServer );
}

// Adds a condition to both forms of the filter, or to neither: the length is checked on a copy
// before anything is changed. "gamever = 12" and "numplayers > 0" become "gamever = 12 and
// numplayers > 0", 31 characters. False means that the condition isn't in force.
bool Browser_AppendFilter( const std::string& xClause, Browser_Clause fnClause )
{
    if ( !Browser_HasList() )
        return false;
    std::string& xFilter = s_xBrowser.m_xList->m_xFilter;
    const std::string xJoined = xFilter.empty() ? xClause : xFilter + " and " + xClause;
    if ( xJoined.size() > BROWSER_MAX_FILTER_LENGTH )
        return false;
    xFilter = xJoined;
    s_xBrowser.m_xList->m_axClauses.push_back( std::move( fnClause ) );
    return true;
}

// Call it only after Browser_HasSearch: without a search it takes the directory for granted.
std::list<Mireo_NetServer>& Browser_GetFound()
{
    return s_xBrowser.m_xSearch ? s_xBrowser.m_xSearch->GetServers() : s_xBrowser.m_xDirectory->GetServers();
}

// The value goes in without quotes, which suits numbers and key names, as in "numplayers <
// maxplayers".
std::string Browser_MakeClause( Browser::KeyType eKey, Browser::Comparison eComparison, const std::string& xValue )
{
    return std::string( s_axBrowserKeys[eKey].m_szName ) + ' ' + s_aszComparisons[eComparison] + ' ' + xValue;
}
}

// ---- Life ----

bool Browser::Initialise( bool bLan, int /*iQueries*/, size_t uCapacity )
{
    if ( !MIREO_VERIFY( !IsInitialised(), "already initialised" ) )
        return false;
    InitialiseList( uCapacity );
    if ( !bLan )
    {
        s_xBrowser.m_xDirectory.emplace( uCapacity );
        return true;
    }
    s_xBrowser.m_xSearch.emplace( Mireo_NetSearch::Ports{ Mireo_GameSpy_GT2::DEFAULT_PORT, Mireo_GameSpy_GT2::LAST_LAN_PORT },
                                  uCapacity );
    // Should Open fail, the search object remains and IsInitialised stays true, so Shutdown is
    // still needed before another try.
    return MIREO_VERIFY( s_xBrowser.m_xSearch->Open(), "failed to create server browser." );
}

void Browser::Shutdown()
{
    if ( !MIREO_VERIFY( IsInitialised(), "Mireo_GameSpy_ServerBrowsingSDK::Shutdown - not initialised!" ) )
        return;
    // The entries go before the servers that they point at.
    ShutdownList();
    s_xBrowser.m_xSearch.reset();
    s_xBrowser.m_xDirectory.reset();
}

bool Browser::IsInitialised()
{
    return s_xBrowser.m_xSearch || s_xBrowser.m_xDirectory;
}

void Browser::InitialiseList( size_t uCapacity )
{
    if ( !MIREO_VERIFY( !s_xBrowser.m_xList, "already initialised" ) )
        return;
    // The list must exist before ResetFilter, which reports and does nothing without one. Capacity
    // counts listed servers, hidden ones included.
    s_xBrowser.m_xList = { .m_uCapacity = uCapacity, .m_xFilter = {}, .m_axClauses = {}, .m_axEntries = {} };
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
    if ( !MIREO_VERIFY( IsInitialised(), "server browser object not created" ) )
        return;
    // Not the frame's clock: a ping is shorter than a slow frame.
    const uint32_t uNow = Mireo_GameSpy_GT2::GetRealTime();
    if ( s_xBrowser.m_xSearch )
        s_xBrowser.m_xSearch->Think( uNow, Browser_Offer );
    else
        s_xBrowser.m_xDirectory->Think( uNow, Browser_Offer );
}

void Browser::Refresh()
{
    if ( !Browser_HasSearch() )
        return;
    // No entry may outlast the servers of the former search, so the list is emptied before a new
    // one starts.
    ClearList();
    if ( s_xBrowser.m_xSearch )
        s_xBrowser.m_xSearch->Start();
    else
        s_xBrowser.m_xDirectory->Start( Mireo_GameSpy::GetGameVersion() );
}

// ---- The list ----

void Browser::AddServer( const Mireo_NetServer& xServer )
{
    if ( !s_xBrowser.m_xList )
        return;
    Browser_List& xList = *s_xBrowser.m_xList;
    // Counted before the checks, since a server that is offered again may have news although its
    // entry stays the same. A refused one counts as well.
    ++s_xBrowser.m_uRevision;
    // Known servers return here, so a ping that rises later doesn't remove them.
    if ( std::ranges::find( xList.m_axEntries, &xServer, &Browser_Entry::m_pxServer ) != xList.m_axEntries.end() )
        return;
    // A limit of 0 or less means none. With 150, a ping of 150 is still listed and 151 isn't.
    const bool bTooSlow = xList.m_iMaximumPing > 0 && xServer.m_iPing > xList.m_iMaximumPing;
    if ( !bTooSlow && Browser_IsOurVersion( xServer ) && xList.m_axEntries.size() < xList.m_uCapacity )
        xList.m_axEntries.push_back( { &xServer } );
}

void Browser::RemoveServer( const Mireo_NetServer& xServer )
{
    // Found by its address in memory, not by what it says, so it must be the very object that was
    // added. Later entries move up and their indices change.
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

// Sorts the source's own servers, then builds the list again from them. Filters and ping limit
// that were set meanwhile take effect here, removed servers that the source still has can return,
// and hidden marks are lost.
void Browser::SortServers( KeyType eKey, bool bAscending )
{
    if ( !Browser_HasSearch() )
        return;
    std::list<Mireo_NetServer>& xServers = Browser_GetFound();
    xServers.sort( [=]( const Mireo_NetServer& xA, const Mireo_NetServer& xB ) {
        // Descending swaps the operands instead of negating the result; a negated "less" would
        // call equal servers before each other, which a sort doesn't allow.
        return bAscending ? Browser_IsBefore( xA, xB, eKey ) : Browser_IsBefore( xB, xA, eKey );
    } );
    ClearList();
    std::ranges::for_each( xServers, Browser_Offer );
}

// The mark belongs to the entry, not to the server, so it is gone after ClearList or SortServers.
// Hidden servers keep their index.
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

// Hidden ones are included, so this is the bound for server indices; GetNumberOfVisibleServers
// isn't.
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

// Compare it with the value seen last; only a difference means anything. Hiding a server or
// changing the filter of an existing list doesn't count.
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

// The text belongs to the server's keys, so copy it if it is to be kept. szDefault comes back as
// it is, for a bad index as well as for a missing key.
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

// A bad index gives 0, which can't be told from a very short ping.
int Browser::GetServerPing( int iServer )
{
    const Browser_Entry* const pxEntry = Browser_FindEntry( iServer );
    return pxEntry ? pxEntry->m_pxServer->m_iPing : 0;
}

void Browser::GetServerNameW( int iServer, std::span<Mireo_UnicodeChar> awcName )
{
    Browser_ReadText( GetServerName( iServer ), awcName );
}

void Browser::GetServerGameTypeW( int iServer, std::span<Mireo_UnicodeChar> awcMode )
{
    Browser_ReadText( GetServerGameType( iServer ), awcMode );
}

void Browser::GetServerMapNameW( int iServer, std::span<Mireo_UnicodeChar> awcMap )
{
    Browser_ReadText( GetServerMapName( iServer ), awcMap );
}

void Browser::GetServerPlayerName( int iServer, int iPlayer, std::span<Mireo_UnicodeChar> awcName )
{
    // The key is the one that QR2_AddPlayer writes. Players left out there leave gaps, and a gap
    // reads as question marks.
    Browser_ReadText( GetText( iServer, "player_" + std::to_string( iPlayer ), "???????" ), awcName );
}

// ---- The way to it ----

std::string Browser::GetServerAddressText( int iServer )
{
    const std::string xAddress = GetServerAddress( iServer ).ToText();
    // Cuts off the port. Without a colon, find gives npos and the whole text remains.
    return xAddress.substr( 0, xAddress.find( ':' ) );
}

// A bad index gives a default address, so check the index first if that matters.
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
    s_xBrowser.m_xList->m_axClauses.clear();
    s_xBrowser.m_xList->m_iMaximumPing = 0;
    AddIntFilter( KeyType_GameVer, COMPARE_EQUAL, Mireo_GameSpy::GetGameVersion() );
}

void Browser::SetMaximumPing( int iMilliseconds )
{
    if ( Browser_HasList() )
        s_xBrowser.m_xList->m_iMaximumPing = iMilliseconds;
}

// Makes a condition on a text key. The service's syntax and the local test differ in case: with
// bContains upper and lower case are the same, without it the text must match exactly.
bool Browser::AddStringFilter( KeyType eKey, const Mireo_UnicodeChar* wszText, bool bContains )
{
    const std::string xText = Mireo_NetQuery::EncodeText( wszText );
    // Only the filter's text needs the doubled quote: it's becomes it''s there, while the clause
    // compares with the plain xText.
    std::string xQuoted; // a single quote would end it
    for ( const char c : xText )
        xQuoted.append( c == '\'' ? 2 : 1, c );
    const char* const szKey = s_axBrowserKeys[eKey].m_szName;
    // The clause outlives this call, so it captures copies; szKey may stay a pointer because it
    // points at a literal in the table.
    return Browser_AppendFilter( szKey + ( bContains ? " like '%" + xQuoted + "%'" : " = '" + xQuoted + "'" ),
                                 [=]( const Mireo_NetServer& xServer ) {
                                     const std::string* const pxValue = Browser_FindValue( xServer, szKey );
                                     return pxValue && ( bContains ? Browser_Contains( *pxValue, xText ) : *pxValue == xText );
                                 } );
}

bool Browser::AddIntFilter( KeyType eKey, Comparison eComparison, int iValue )
{
    const char* const szKey = s_axBrowserKeys[eKey].m_szName;
    return MIREO_VERIFY( eKey != KeyType_Ping, "can't filter on ping" ) &&
           MIREO_VERIFY( !s_axBrowserKeys[eKey].m_bText, "invalid key type for filter" ) &&
           Browser_AppendFilter( Browser_MakeClause( eKey, eComparison, std::to_string( iValue ) ),
                                 [=]( const Mireo_NetServer& xServer ) {
                                     const std::optional<int> xNumber = Browser_FindNumber( xServer, szKey );
                                     // A server without a readable number fails even "!=", as
                                     // there is nothing to compare.
                                     return xNumber && Browser_Compare( *xNumber, eComparison, iValue );
                                 } );
}

// Compares two numbers of the same server: "numplayers < maxplayers" passes 7 of 8 and stops 8 of
// 8. Both must be readable.
bool Browser::AddKeyCompareFilter( KeyType eLeft, Comparison eComparison, KeyType eRight )
{
    return MIREO_VERIFY( !s_axBrowserKeys[eLeft].m_bText && !s_axBrowserKeys[eRight].m_bText, "invalid key type for filter" ) &&
           Browser_AppendFilter(
               Browser_MakeClause( eLeft, eComparison, s_axBrowserKeys[eRight].m_szName ), [=]( const Mireo_NetServer& xServer ) {
                   const std::optional<int> xLeft = Browser_FindNumber( xServer, s_axBrowserKeys[eLeft].m_szName );
                   const std::optional<int> xRight = Browser_FindNumber( xServer, s_axBrowserKeys[eRight].m_szName );
                   return xLeft && xRight && Browser_Compare( *xLeft, eComparison, *xRight );
               } );
}

const std::string& Browser::GetFilter()
{
    // Gives the returned reference something lasting to refer to when there is no list. With a
    // list, the reference ends with ShutdownList.
    static const std::string s_xNone;
    return s_xBrowser.m_xList ? s_xBrowser.m_xList->m_xFilter : s_xNone;
}
