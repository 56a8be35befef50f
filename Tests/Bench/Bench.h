#pragma once

// Measurements, not tests: they print, and judge nothing. Each is written as a TEST( Bench, Name ) and run from the optimised
// build: build/play/vantar-bench --gtest_filter=*Name*

#include <functional>

// Runs the work so many times and prints its median time, which it returns in milliseconds.
double Bench_Measure( const char* szWhat, int iRuns, const std::function<void()>& fnWork );
