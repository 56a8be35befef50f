/*
 * Changes the service's SQLite file directly, past the service. One function runs any commands as
 * a single transaction on a connection of its own; the other builds the commands for a large table
 * of scores and hands them to the first. Both need the tables to be there already.
 */
#include "Test_Database.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

void Test_ChangeDatabase( const std::filesystem::path& xData, const std::string& xCommands )
{
    sqlite3* pxDatabase = nullptr;
    ASSERT_EQ( sqlite3_open( ( xData / "service.db" ).c_str(), &pxDatabase ), SQLITE_OK );
    // Execution stops at the first error, so COMMIT is then not reached, and closing the
    // connection takes back what was done.
    EXPECT_EQ( sqlite3_exec( pxDatabase, ( "BEGIN;" + xCommands + ";COMMIT" ).c_str(), nullptr, nullptr, nullptr ), SQLITE_OK )
        << sqlite3_errmsg( pxDatabase );
    sqlite3_close( pxDatabase );
}

void Test_AddScores( const std::filesystem::path& xData, int iPlayers )
{
    const std::string xPlayers = std::to_string( iPlayers ), xMiddle = std::to_string( iPlayers / 2 );
    // With 1000 players the middle is 500: players 475 to 524 all get 10 * 525 = 5250. Number 474
    // has 5260 and number 525 has 4750, so the order by score is that of the numbers, with the tie
    // in its midst.
    const std::string xCommands =
        "CREATE TEMP TABLE n AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < " + xPlayers +
        ") SELECT i, CASE WHEN i >= " + xMiddle + " - 25 AND i < " + xMiddle + " + 25 THEN 10 * (" + xMiddle +
        " + 25) ELSE 10 * (" + xPlayers +
        " - i) END AS total FROM n;"
        "INSERT INTO account SELECT i, 'player' || i || '@example.org', '', '' FROM n;"
        "INSERT INTO profile SELECT i, i, 'Player' || i, 'Player' || i FROM n;"
        "INSERT INTO score (profile, mission, total, difficulty, events) "
        "SELECT i, 3, total, 1, '1|2|3|4|5|6|7|8|9|10|11|12|13|' FROM n;"
        "INSERT INTO score (profile, mission, total, difficulty, events) SELECT i, 0, total, 0, '' FROM n;";

    Test_ChangeDatabase( xData, xCommands );
}
