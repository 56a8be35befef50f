#include "Camera/Tovak_ShakeProfile.h"

#include <iterator>

const Tovak_ShakeProfile& Tovak_ShakeProfile::Get( int iStrength )
{
    // clang-format off
    static constexpr Tovak_ShakeProfile s_axProfiles[] =
    { //  amplitude  frequency  damping
        { 0.0f,      31.4f,     2.0f },
        { 0.004f,    31.4f,     3.0f },
        { 0.008f,     6.0f,     3.0f },
        { 0.01f,     31.4f,     2.5f },
        { 0.04f,     31.4f,     2.5f },
        { 0.1f,      31.4f,     2.5f },
        { 0.15f,     31.4f,     2.5f },
    };
    // clang-format on
    return s_axProfiles[iStrength > 0 && iStrength < std::ssize( s_axProfiles ) ? iStrength : 0];
}
