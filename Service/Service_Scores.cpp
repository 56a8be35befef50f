#include "Service/Service_Scores.h"

#include "Service/Service_Accounts.h"
#include "Service/Service_Protocol.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>

namespace
{
constexpr int64_t SCORE_ALL_MISSIONS = 0; // its rows are the sums of the others
constexpr int SCORE_LAST_MISSION = 9;
constexpr int SCORE_MAX_ROWS = 20, SCORE_MAX_TIED_ROWS = 200;

// What the game gives: points times the difficulty's factor.
constexpr int s_aiScoreFactors[] = { 3, 5, 8, 10, 0 }; // the higher of two where an option decides
constexpr int SCORE_MAX_AWARDS = 97;                   // of all kinds, in a mission

// clang-format off
constexpr struct
{
    const char* m_szName;
    int m_iPoints;
    bool m_bBonus; // comes once, with as many points at most
} s_axScoreEvents[] =
{
    { "twoforone",   125,  false },
    { "threeforone", 250,  false },
    { "fourforone",  500,  false },
    { "silentkill",  100,  false },
    { "covertkill",  125,  false },
    { "2covertkill", 250,  false },
    { "3coverkill",  500,  false },
    { "headshot",    100,  false },
    { "moving",      100,  false },
    { "healthlost",  500,  true },
    { "accuracy",    10000, true }, // two hundred kills, and no miss
    { "longestshot", 1000, true },
    { "pinpull",     150,  false },
};
// clang-format on

// A new best score gets a new id: among equal ones the smaller is the earlier.
constexpr const char* s_aszScoreTables[] = {
    "CREATE TABLE IF NOT EXISTS score (id INTEGER PRIMARY KEY AUTOINCREMENT, profile INTEGER NOT NULL, mission INTEGER NOT NULL, "
    "total INTEGER NOT NULL, difficulty INTEGER NOT NULL, events TEXT NOT NULL, UNIQUE (profile, mission))",
    "CREATE INDEX IF NOT EXISTS score_rank ON score (mission, total DESC, id)",
};

std::optional<int> Score_ReadNumber( const std::string& xText )
{
    int iNumber = 0;
    const auto [pcEnd, eError] = std::from_chars( xText.data(), xText.data() + xText.size(), iNumber );
    return eError == std::errc() && pcEnd == xText.data() + xText.size() ? std::optional( iNumber ) : std::nullopt;
}

// "\key\value\key\value..."
class Score_Snapshot
{
public:
    explicit Score_Snapshot( std::string_view xText )
    {
        while ( xText.starts_with( '\\' ) )
        {
            const size_t uValue = xText.find( '\\', 1 );
            if ( uValue == xText.npos )
                return;
            const std::string xKey( xText.substr( 1, uValue - 1 ) );
            xText.remove_prefix( uValue + 1 );
            const std::string_view xValue = xText.substr( 0, xText.find( '\\' ) );
            m_xValues.emplace( xKey, xValue );
            xText.remove_prefix( xValue.size() );
        }
    }

    std::string GetText( const std::string& xKey ) const
    {
        const auto xFound = m_xValues.find( xKey );
        return xFound != m_xValues.end() ? xFound->second : std::string();
    }
    std::optional<int> GetNumber( const std::string& xKey, int iFrom, int iTo ) const
    {
        const std::optional<int> iNumber = Score_ReadNumber( GetText( xKey ) );
        return iNumber && *iNumber >= iFrom && *iNumber <= iTo ? iNumber : std::nullopt;
    }

private:
    std::map<std::string, std::string> m_xValues;
};

struct Score_Events
{
    std::string m_xPoints; // as a page has them
    int m_iTotal = 0;
};

// Nothing when one is missing, or no mission holds so many.
std::optional<Score_Events> Score_ReadEvents( const Score_Snapshot& xSnapshot, int iFactor )
{
    Score_Events xEvents;
    int iAwards = 0;
    for ( const auto& [szName, iBasePoints, bBonus] : s_axScoreEvents )
    {
        const int iMost = iBasePoints * iFactor;
        const std::optional<int> iPoints =
            xSnapshot.GetNumber( std::string( szName ) + "_0", 0, bBonus ? iMost : iMost * SCORE_MAX_AWARDS );
        if ( !iPoints )
            return std::nullopt;
        if ( !bBonus && *iPoints > 0 )
            iAwards += ( *iPoints + iMost - 1 ) / iMost; // late saves make some of them smaller
        xEvents.m_xPoints += std::to_string( *iPoints ) + '|';
        xEvents.m_iTotal += *iPoints;
    }
    return iAwards <= SCORE_MAX_AWARDS ? std::optional( xEvents ) : std::nullopt;
}
}

Service_Scores::Service_Scores( Service_Server& xServer, Service_Accounts& xAccounts )
    : m_xStore( xServer.GetStore() ), m_xAccounts( xAccounts )
{
    for ( const char* szTable : s_aszScoreTables )
        m_xStore.Run( szTable );

    xServer.Serve( Service_Protocol::SNAPSHOT, [this]( const auto& pxCall ) { TakeSnapshot( *pxCall ); } );
    xServer.Serve( Service_Protocol::SCORE_TOTAL, [this]( const auto& pxCall ) { AnswerPage( *pxCall, SCORE_ALL_MISSIONS ); } );
    xServer.Serve( Service_Protocol::SCORE_MISSION, [this]( const auto& pxCall ) {
        const std::optional<int> iMission = Score_ReadNumber( Service_Json::GetText( pxCall->GetQuestion(), "mission" ) );
        if ( !iMission || *iMission < 1 || *iMission > SCORE_LAST_MISSION )
            return pxCall->Refuse( Service_Call::MAKES_NO_SENSE );
        AnswerPage( *pxCall, *iMission );
    } );
}

// ---- Reports ----

void Service_Scores::TakeSnapshot( Service_Call& xCall )
{
    const Score_Snapshot xSnapshot( Service_Json::GetText( xCall.GetQuestion(), "text" ) );
    const std::optional<int> iProfile = xSnapshot.GetNumber( "pid_0", 1, INT32_MAX );
    if ( !iProfile || m_xAccounts.FindProfileByToken( xSnapshot.GetText( "auth_0" ) ) != *iProfile )
        return xCall.AnswerCode( Service_Protocol::REFUSED );

    const std::optional<int> iMission = xSnapshot.GetNumber( "mission", 1, SCORE_LAST_MISSION );
    const std::optional<int> iDifficulty =
        xSnapshot.GetNumber( "difficulty_0", 0, static_cast<int>( std::size( s_aiScoreFactors ) ) - 1 );
    const std::optional<Score_Events> xEvents =
        iDifficulty ? Score_ReadEvents( xSnapshot, s_aiScoreFactors[*iDifficulty] ) : std::nullopt;
    if ( !iMission || !xEvents || !xSnapshot.GetNumber( "total_0", xEvents->m_iTotal, xEvents->m_iTotal ) )
        return xCall.AnswerCode( Service_Protocol::REFUSED );

    Store( *iProfile, *iMission, xEvents->m_iTotal, *iDifficulty, xEvents->m_xPoints );
    const auto axSum =
        m_xStore.Run( "SELECT sum(total) FROM score WHERE profile = ? AND mission <> 0", { int64_t{ *iProfile } } );
    Store( *iProfile, SCORE_ALL_MISSIONS, std::min<int64_t>( axSum.front().GetNumber( 0 ), INT32_MAX ), 0, "" );
    xCall.AnswerCode( Service_Protocol::DONE );
}

// A worse score, and an equal one, leaves the old.
void Service_Scores::Store( int64_t lProfile, int64_t lMission, int64_t lTotal, int64_t lDifficulty, const std::string& xEvents )
{
    const auto axOld = m_xStore.Run( "SELECT total FROM score WHERE profile = ? AND mission = ?", { lProfile, lMission } );
    if ( axOld.empty() || axOld.front().GetNumber( 0 ) < lTotal )
        m_xStore.Run( "REPLACE INTO score (profile, mission, total, difficulty, events) VALUES (?, ?, ?, ?, ?)",
                      { lProfile, lMission, lTotal, lDifficulty, xEvents } );
}

// ---- Pages ----

// "pid" asks for the rows around a profile's own, or with one row for just that; -1, or one without a score, for the top. "score"
// asks for the rows around a score.
void Service_Scores::AnswerPage( Service_Call& xCall, int64_t lMission )
{
    const auto fnGetNumber = [&xCall]( const char* szName ) {
        return Score_ReadNumber( Service_Json::GetText( xCall.GetQuestion(), szName ) );
    };
    const int iRows = std::clamp( fnGetNumber( "rows" ).value_or( 0 ), 1, SCORE_MAX_ROWS );
    const std::optional<int> iScore = fnGetNumber( "score" );
    const Page xPage = iScore ? FindPageOfScore( lMission, *iScore, iRows )
                              : FindPageOfProfile( lMission, fnGetNumber( "pid" ).value_or( -1 ), iRows );

    std::string xText = lMission == SCORE_ALL_MISSIONS ? "TovakScore|" : "TovakMission|";
    int64_t lRank = xPage.m_lFirst;
    // The index alone leads to the page: reading all better scores would hold up everybody, far down a long table.
    for ( const Service_Store::Row& xRow :
          m_xStore.Run( "SELECT coalesce(name, nickname), profile, total, difficulty, events FROM "
                        "(SELECT id AS ranked FROM score WHERE mission = ? ORDER BY total DESC, id LIMIT ? OFFSET ?) "
                        "JOIN score ON score.id = ranked JOIN profile ON profile.id = profile ORDER BY total DESC, score.id",
                        { lMission, xPage.m_lRows, xPage.m_lFirst - 1 } ) )
    {
        xText += std::to_string( lRank++ ) + '|' + xRow.GetText( 0 ) + '|' + std::to_string( xRow.GetNumber( 1 ) ) + '|';
        if ( lMission != SCORE_ALL_MISSIONS )
            xText += xRow.GetText( 4 ) + std::to_string( xRow.GetNumber( 3 ) ) + '|';
        xText += std::to_string( xRow.GetNumber( 2 ) ) + '|';
    }
    xCall.AnswerText( xText );
}

Service_Scores::Page Service_Scores::FindPageOfProfile( int64_t lMission, int64_t lProfile, int64_t lRows )
{
    const auto axOwn = m_xStore.Run( "SELECT total, id FROM score WHERE profile = ? AND mission = ?", { lProfile, lMission } );
    if ( axOwn.empty() )
        return { 1, lRows == 1 && lProfile != -1 ? 0 : lRows };

    const int64_t lTotal = axOwn.front().GetNumber( 0 );
    const auto axEarlier = m_xStore.Run( "SELECT count(*) FROM score WHERE mission = ? AND total = ? AND id < ?",
                                         { lMission, lTotal, axOwn.front().GetNumber( 1 ) } );
    const int64_t lRank = CountBetter( lMission, lTotal ) + axEarlier.front().GetNumber( 0 ) + 1;
    return { std::max<int64_t>( lRank - lRows / 2, 1 ), lRows };
}

// All who are tied at that score are on it, however many: players leaf on by the score of the first or last row, and would get
// the same page again.
Service_Scores::Page Service_Scores::FindPageOfScore( int64_t lMission, int64_t lScore, int64_t lRows )
{
    const int64_t lBetter = CountBetter( lMission, lScore );
    const int64_t lTied = std::min<int64_t>( CountBetter( lMission, lScore - 1 ) - lBetter, SCORE_MAX_TIED_ROWS );
    const int64_t lFirst = std::max<int64_t>( lBetter + 1 - lRows / 2, 1 );
    const int64_t lLast = std::max( lFirst + lRows - 1, lBetter + lTied + lRows - lRows / 2 - 1 );
    return { lFirst, lLast - lFirst + 1 };
}

int64_t Service_Scores::CountBetter( int64_t lMission, int64_t lTotal )
{
    return m_xStore.Run( "SELECT count(*) FROM score WHERE mission = ? AND total > ?", { lMission, lTotal } )
        .front()
        .GetNumber( 0 );
}
