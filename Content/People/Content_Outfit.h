#pragma once

// What sets one person apart from the others. Body (Content_Body.cpp) and texture (Content_Clothes.cpp, Content_Face.cpp) are
// both made from it. Nobody wears a badge of any kind.

#include "People/Content_Headwear.h"

#include <span>

namespace Content_People
{
enum Trait : uint32_t
{
    STUBBLE = 1 << 0,
    MOUSTACHE = 1 << 1,
    SPECTACLES = 1 << 2,
    BRACES = 1 << 3, // straps that carry the belt
    POUCHES = 1 << 4,
    HAVERSACK = 1 << 5,
    SCARF = 1 << 6,
    MOTTLED = 1 << 7,
    CIVILIAN = 1 << 8, // lapels, a shirt, no belt
    WRAPPED_UP = 1 << 9,
    CAPE = 1 << 10,
};

// The files that hold a person, as bits.
enum Cast : uint32_t
{
    CAST_MISSIONS = 1 << 0,
    CAST_MENUS = 1 << 1,
    CAST_CO_OPERATIVE = 1 << 2,
};

struct Outfit
{
    const char* m_szSkin;
    uint32_t m_uCasts;
    uint32_t m_uComplexion, m_uHair, m_uCoat, m_uTrousers, m_uLeather, m_uTrim; // 0xRRGGBB; the trim is collar, scarf or shirt
    float m_fHem, m_fBootTop;                                                   // metres above the ground
    Headwear m_eHeadwear;
    uint32_t m_uHat;
    uint32_t m_uTraits;
    const char* m_szLikeness = nullptr; // whose looks he has from some metres on: only their faces differ

    bool Has( Trait eTrait ) const { return m_uTraits & eTrait; }
    bool IsOpenInFront() const { return m_fHem < 0.75f; } // below the belt
};

std::span<const Outfit> GetOutfits();
Outfit WrapUp( Outfit xOutfit );           // against the snow, and so as not to be seen in it
Outfit PutOnRainClothes( Outfit xOutfit ); // only those who have a cape

// A person's texture, measured in centimetres: heights above the ground, but from the shoulder for a sleeve, from the wrist for a
// hand and from the ankle for a foot.
inline constexpr int PERSON_SHEET_SIZE = 512;
// clang-format off
//                                                      left  top width height round  top bottom
inline constexpr Panel PANEL_HEAD   = { PERSON_SHEET_SIZE,   0,   0, 208, 272,  25,   181, 147 };
inline constexpr Panel PANEL_COAT   = { PERSON_SHEET_SIZE, 208,   0, 192, 400,  50,   156,  52 };
inline constexpr Panel PANEL_SLEEVE = { PERSON_SHEET_SIZE, 400,   0, 112, 208,  17,    -6,  55 };
inline constexpr Panel PANEL_LEG    = { PERSON_SHEET_SIZE, 400, 208, 112, 304,  23,   100,   6 };
inline constexpr Panel PANEL_HAND   = { PERSON_SHEET_SIZE,   0, 272,  96, 112,  10,    -3,  18 };
inline constexpr Panel PANEL_FOOT   = { PERSON_SHEET_SIZE,  96, 272, 112, 112,  16,    -8,  21 };
inline constexpr Panel PANEL_HAT    = { PERSON_SHEET_SIZE,   0, 384, 208, 128 };
inline constexpr Panel PANEL_POUCH  = { PERSON_SHEET_SIZE, 208, 400,  96, 112 };
inline constexpr Panel PANEL_BAG    = { PERSON_SHEET_SIZE, 304, 400,  96, 112 };
// clang-format on

// Where a cape lies on the coat's panel, of whose paint it hides as much.
inline constexpr float CAPE_TOP = 149.2f, CAPE_BOTTOM = 105;

Content_Mesh MakeBody( const Outfit& xOutfit, Detail eDetail );
Content_Mesh MakeBareHead( Detail eDetail ); // in the model at rest

// Folds, wear and shadows are the same for everybody: a veil that is painted once.
Content_Image PaintCreases();
Content_Image PaintPerson( const Outfit& xOutfit, const Content_Image& xCreases );
void PaintFace( Content_Image& xSheet, const Outfit& xOutfit );
}
