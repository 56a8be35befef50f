/*
 * Chooses the picture size, fills in the quality presets and carries the settings to and from a
 * record. FitToScreen touches only the size and shape and ApplyPreset only the quality, so neither
 * undoes the other. Fields makes the same calls for reading and writing, which makes their order
 * the layout of the record.
 */
#include "Game/Tovak_Graphics_Options.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
constexpr uint32_t GRAPHICS_MARKER = 0x6ACAC205;
constexpr uint32_t GRAPHICS_VERSION = 1;
constexpr uint32_t GRAPHICS_VERSION_WITH_PRESET = 1;

struct Graphics_Preset
{
    int m_iTextureDetail;
    int m_iAntialiasing;
    int m_iAnisotropy;
    bool m_bShadows;
    bool m_bGlow;
    bool m_bExtra;
};

// clang-format off
constexpr Graphics_Preset s_axGraphicsPresets[] =
{   // textures  antialiasing  anisotropy  shadows  glow   extra
    {  0,        0,            0,          false,   false, false },
    {  1,        0,            0,          true,    false, true  },
    {  1,        0,            2,          true,    true,  true  },
    {  2,        4,            8,          true,    true,  true  },
    {  1,        0,            2,          true,    true,  true  },
};
// clang-format on
static_assert( std::size( s_axGraphicsPresets ) == Tovak_Graphics_Options::NUMBER_OF_PRESETS );
}

void Tovak_Graphics_Options::FitToScreen( int iWidth, int iHeight, bool bGraphicsCard )
{
    if ( iWidth < MIN_WIDTH || iHeight < MIN_HEIGHT )
        return;
    m_iWidth = iWidth;
    m_iHeight = iHeight;
    m_bWidescreen = IsWide( iWidth, iHeight );
    if ( bGraphicsCard )
        return;
    // The first size that fits wins, so the larger of the two wide ones stands first: 1920 by 1080
    // gets 1280 by 720, while 1200 by 700 gets 1024 by 576. On 800 by 600 nothing fits, and the
    // screen's own size stays.
    for ( const auto& [iFamiliarWidth, iFamiliarHeight] : { std::pair( 1024, 768 ), { 1280, 720 }, { 1024, 576 } } )
    {
        if ( iFamiliarWidth <= iWidth && iFamiliarHeight <= iHeight &&
             IsWide( iFamiliarWidth, iFamiliarHeight ) == m_bWidescreen )
        {
            m_iWidth = iFamiliarWidth;
            m_iHeight = iFamiliarHeight;
            return;
        }
    }
}

void Tovak_Graphics_Options::ApplyPreset( int iPreset )
{
    if ( iPreset < 0 || iPreset >= NUMBER_OF_PRESETS )
        return;

    const Graphics_Preset& xPreset = s_axGraphicsPresets[iPreset];
    m_iTextureDetail = xPreset.m_iTextureDetail;
    m_iAntialiasing = xPreset.m_iAntialiasing;
    m_iAnisotropy = xPreset.m_iAnisotropy;
    m_bShadows = xPreset.m_bShadows;
    m_bGlow = xPreset.m_bGlow;
    m_bExtra = xPreset.m_bExtra;
}

bool Tovak_Graphics_Options::Fields( Mireo_RecordCursor& xRecord )
{
    // Without the marker nothing is taken from the record, and the settings keep the values they
    // had.
    if ( xRecord.IsReading() && xRecord.Peek<uint32_t>() != GRAPHICS_MARKER )
        return true; // from before there were any

    const uint32_t uVersion = Tovak_MarkedVersion( xRecord, GRAPHICS_MARKER, GRAPHICS_VERSION );
    if ( !MIREO_VERIFY( uVersion <= GRAPHICS_VERSION, "Unrecognised chunk version" ) )
        return false;

    Tovak_BoundedField( xRecord, m_iTextureDetail, 0, MAX_TEXTURE_DETAIL );
    Tovak_BoundedField( xRecord, m_iAntialiasing, 0, MAX_ANTIALIASING );
    Tovak_BoundedField( xRecord, m_iBrightness, 0, MAX_BRIGHTNESS );
    Tovak_BoundedField( xRecord, m_iAnisotropy, 0, INT32_MAX );
    xRecord.Field( m_iWidth, m_iHeight );

    MIREO_ASSERT( m_iPreset < 8, "m_iPreset too big - only using 3 bits to store it" );
    // The flag word works through pointers to bools, so the number is split into three of them: 5
    // goes out as 1, 0, 1 and comes back as 1 + 0 + 4.
    bool abPreset[] = { bool( m_iPreset & 1 ), bool( m_iPreset & 2 ), bool( m_iPreset & 4 ) };
    Tovak_FlagWord( xRecord, { &m_bShadows, &m_bWidescreen, &m_bGlow, &m_bExtra, &abPreset[0], &abPreset[1], &abPreset[2] } );
    // When writing, m_iPreset is the source and needs no rebuilding. A record of version 0 gives
    // preset 0.
    if ( xRecord.IsReading() )
        m_iPreset = uVersion >= GRAPHICS_VERSION_WITH_PRESET ? abPreset[0] | abPreset[1] << 1 | abPreset[2] << 2 : 0;
    return !xRecord.HasFailed();
}
