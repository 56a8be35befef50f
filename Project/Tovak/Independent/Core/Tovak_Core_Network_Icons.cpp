// The characters that the font system leaves to the game, which draws a tile for each.

#include "Core/Tovak_Core_Network.h"

#include "Core/Mireo_HashID.h"
#include "Core/Tovak_Platform_Interrupt.h"
#include "Rendering/Mireo_Font.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_TiledTextureManagement.h"

namespace
{
// Row n of s_axTextIcons stands for character 0xEA01 + n, so the order of the rows is part of the
// texts' encoding: arrow.tga, in row 3, is 0xEA04. A new row goes at the end, or later characters
// change their pictures.
constexpr Mireo_UnicodeChar ICON_FIRST_CHARACTER = 0xEA01;
constexpr float ICON_LEAST_HEIGHT = 20.0f; // pixels

// clang-format off
constexpr struct
{
    const char* m_szTile;
    bool m_bKeepSize = false; // it is never drawn smaller than it is
} s_axTextIcons[] =
{
    { "vantage_point.tga" },
    { "enemy_strongpoint.tga" },
    { "firing_point.tga" },
    { "arrow.tga" },
    { "ammo_dump.tga" },
    { "enemy_truckroutes.tga", true },
    { "enemy_hq.tga" },
    { "useable_road.tga" },
    { "barricade.tga", true },
    { "Icon_Objective.tga" },
    { "Icon_Objective_Complete.tga" },
    { "Pillbox.tga" },
    { "tank_unit.tga" },
    { "infiltration.tga" },
    { "PCPlayerArrow.tga" },
    { "PCObjectiveArrow.tga" },
    { "G_enemy_position.tga" },
    { "R_enemy_position.tga" },
};
// clang-format on

struct Icon_Picture
{
    const Mireo_TextureTile* m_pxTile = nullptr; // null for a character without an icon, which takes no room
    float m_fWidth = 0.0f;
    float m_fHeight = 0.0f;
};

// Looked up each time, for tiles come and go with their load groups.
Icon_Picture Icon_Find( Mireo_UnicodeChar wcCharacter, float fScale )
{
    // A character below the first one gives a negative difference, which becomes a huge size_t, so
    // the one comparison below rejects both ends of the range.
    const auto uRow = static_cast<size_t>( wcCharacter - ICON_FIRST_CHARACTER );
    const Mireo_TextureTile* const pxTile =
        uRow < std::size( s_axTextIcons )
            ? Mireo_TiledTextureManagement::FindTileData( Mireo_CalculateHashID( s_axTextIcons[uRow].m_szTile ) )
            : nullptr;
    // A tile without height would be divided by below. The empty picture has no width either, so
    // text closes up over it.
    if ( !pxTile || pxTile->GetHeight() <= 0.0f )
        return {};

    // The scale is raised, never lowered. A tile 32 pixels high at scale 0.5 would be 16 high; 20
    // / 32 = 0.625 wins and it is drawn 20 high. With m_bKeepSize the floor is 1 instead.
    fScale = std::max( fScale, s_axTextIcons[uRow].m_bKeepSize ? 1.0f : ICON_LEAST_HEIGHT / pxTile->GetHeight() );
    return { pxTile, fScale * pxTile->GetWidth(), fScale * pxTile->GetHeight() };
}

float Icon_GetWidth( Mireo_UnicodeChar wcCharacter, float fScale )
{
    // Measured by the same Icon_Find that Icon_Draw uses, so the room kept for an icon and its
    // drawn width agree.
    return Icon_Find( wcCharacter, fScale ).m_fWidth;
}

const Mireo_FontGlyph* Icon_GetGlyph( Mireo_UnicodeChar wcCharacter )
{
    // Written for ordinary characters too, which clears what the last icon has set.
    Mireo_Font_System::s_bSpecialCharacter = IsSpecialCharacter( wcCharacter );
    if ( !Mireo_Font_System::s_bSpecialCharacter )
        return nullptr;

    // One glyph serves all calls: the pointer stays valid, but the next icon overwrites what it
    // points to.
    static Mireo_FontGlyph s_xSubstitute;
    const Mireo_TextureTile* const pxTile = Icon_Find( wcCharacter, 1.0f ).m_pxTile;
    s_xSubstitute = { .m_fWidth = pxTile ? pxTile->GetWidth() : 0.0f, .m_wcCharacter = wcCharacter };
    return &s_xSubstitute;
}

// In its own colours, centred on the line.
bool Icon_Draw( const Mireo_ScreenRectangle* pxClip, float fX, float fY, float fScale, uint32_t /*uColour*/,
                Mireo_UnicodeChar wcCharacter )
{
    const auto [pxTile, fWidth, fHeight] = Icon_Find( wcCharacter, fScale );
    // True tells the caller that the character is dealt with, so an icon whose tile isn't loaded
    // shows nothing.
    if ( !pxTile )
        return IsSpecialCharacter( wcCharacter );

    const float fTop = fY + 0.5f * ( Mireo_Font_System::GetFontHeight() * fScale - fHeight );
    Mireo_ScreenQuad xQuad = { .m_iTextureID = pxTile->m_iTextureID };
    // The last two arguments are extents, not the right and bottom edges.
    xQuad.SetTextureCoordinates( pxTile->m_fLeft, pxTile->m_fTop, pxTile->m_fRight - pxTile->m_fLeft,
                                 pxTile->m_fBottom - pxTile->m_fTop );
    if ( pxClip )
        xQuad.SetClippedRectangle( fX, fTop, fWidth, fHeight, *pxClip );
    else
        xQuad.SetRectangle( fX, fTop, fWidth, fHeight );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    return true;
}
}

void Tovak_Core_Network::InstallTextIcons()
{
    Mireo_Font_System::SetHooks( { Mireo_TiledTextureManagement::ResolveTextures, Icon_GetGlyph, Icon_GetWidth, Icon_Draw } );
}
