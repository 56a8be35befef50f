#pragma once

// Texts of the current language that are found by a hash id: subtitles, messages. Each chunk of hashed texts replaces the one
// before. A text that is missing is reported and given as null.

#include "Core/Mireo_Types.h"

#include <span>

class Mireo_HashedLocalisedText
{
public:
    static void Reset();
    static void Shutdown();

    static const Mireo_UnicodeChar* GetText( uint32_t uHashID );

    // For the loader. Texts are not copied: they lie in the store's buffer.
    static bool Allocate( int iNumStrings, size_t uBufferBytes );
    static std::span<Mireo_UnicodeChar> GetStringBuffer();
    static bool AddText( uint32_t uHashID, const Mireo_UnicodeChar* wszString );
};
