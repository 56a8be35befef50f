#pragma once

#include <cstdint>

// How often this thread has called operator new.
uint64_t Test_CountAllocations();
