#pragma once

// What nobody may guess: tokens and salts, as text.

#include <string>

namespace Service_Secret
{
std::string Make( size_t uBytes ); // throws std::runtime_error when the system has no random numbers
std::string WriteHex( const std::string& xBytes );
}
