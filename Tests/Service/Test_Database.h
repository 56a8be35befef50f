#pragma once

// Does anything to the database, also while the service runs.
void Test_ChangeDatabase( const std::filesystem::path& xData, const std::string& xCommands );

// Fills the database of a service that doesn't run: so many players 1, 2, ... with a score in mission 3 and in all missions.
// Fifty have the same in the middle. The service must have run once before.

#include <filesystem>
#include <string>

void Test_AddScores( const std::filesystem::path& xData, int iPlayers );
