#pragma once

// Hash ids: how files, textures, animations, sounds and markers are named in tables, files and messages. Letter case and the kind
// of slash make no difference. There is no way back from an id to its name.

#include <cstddef>
#include <cstdint>
#include <string_view>

inline constexpr uint32_t MIREO_HASH_ID_UNSET = 0;
inline constexpr uint32_t MIREO_HASH_MULTIPLIER = 31;

constexpr uint32_t Mireo_CalculateHashID( std::string_view xText )
{
    uint32_t uHash = 0;
    for ( const signed char cNext : xText ) // signed: stored ids have bytes from 0x80 up counted as negative
    {
        const int iFolded = cNext >= 'A' && cNext <= 'Z' ? cNext - 'A' + 'a' : cNext == '\\' ? '/' : cNext;
        uHash = uHash * MIREO_HASH_MULTIPLIER + static_cast<uint32_t>( iFolded );
    }
    return uHash;
}

// 0 for null, as for an empty text.
constexpr uint32_t Mireo_CalculateHashID( const char* szText )
{
    return szText ? Mireo_CalculateHashID( std::string_view( szText ) ) : 0;
}

// Of the text before the FIRST dot.
constexpr uint32_t Mireo_CalculateHashIDNoExtension( std::string_view xText )
{
    return Mireo_CalculateHashID( xText.substr( 0, xText.find( '.' ) ) );
}

inline uint32_t Mireo_CalculateBufferHash( const void* pData, size_t uLength )
{
    uint32_t uHash = 0x9E3779B9;
    for ( size_t uByte = 0; pData && uByte < uLength; ++uByte )
        uHash = uHash * MIREO_HASH_MULTIPLIER + static_cast<const uint8_t*>( pData )[uByte];
    return uHash;
}

// For reports about an id that came without its name. No names are kept, so the formatter prints "[NULL]".
constexpr const char* Mireo_GetNameOfHashID( uint32_t /*uHashID*/, int /*iKind*/ = 0 )
{
    return nullptr;
}
