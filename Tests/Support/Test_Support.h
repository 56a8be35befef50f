#pragma once

// What every test may use. A test fails when a check has fired that it did not take with EXPECT_REPORT or Mireo_Reports::Clear.

#include "Core/Mireo_Reports.h"
#include "Support/Test_Allocations.h"
#include "Support/Test_Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <span>
#include <string>
#include <vector>

// Both take all reports made so far, so that their checks can fire again.
#define EXPECT_REPORT( szPart ) EXPECT_THAT( Test_TakeReports(), testing::Contains( testing::HasSubstr( szPart ) ) )
#define EXPECT_NO_REPORTS() EXPECT_THAT( Test_TakeReports(), testing::IsEmpty() )

// "message (expression)" of each failed check.
std::vector<std::string> Test_TakeReports();

// Hands a reader damaged copies of sound input: cut short, bytes changed, words set to extreme values, stretches repeated.
// The sanitisers and the test's time limit are the judges; reports are expected, and dropped. The copies are the same in every
// run. For a long run by hand, VANTAR_FUZZ=1000 multiplies the rounds.
void Test_Fuzz( std::span<const uint8_t> aucSound, int iRounds, const std::function<void( std::span<const uint8_t> )>& fnRead );
