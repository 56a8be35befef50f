/*
 * Holds the table of who exists and how he is dressed, and alters single outfits for the weather.
 * GetOutfits hands out the table, while WrapUp and PutOnRainClothes take a copy and give back a
 * changed one, so that the table stays as it is. The traits they set, WRAPPED_UP and CAPE, later
 * also choose the folder of the texture. A skin that names a likeness borrows its coarser meshes,
 * so the two must share casts, clothes and headwear, or they would part ways once the weather
 * changes them.
 */
#include "People/Content_Outfit.h"

namespace Content_People
{
namespace
{
// ALL leaves out the co-operative bit, because that cast goes into a file of its own.
constexpr uint32_t ALL = CAST_MISSIONS | CAST_MENUS, PLAY = CAST_MISSIONS, CO_OP = CAST_CO_OPERATIVE;
// WrapUp compares a hem with SMOCK exactly, so a smock in the table must use this constant and not
// a number close to it.
constexpr float JACKET = 0.82f, SMOCK = 0.76f, GREATCOAT = 0.56f;
constexpr float BOOTS = 0.39f, GAITERS = 0.25f, SHOES = 0.11f;
constexpr uint32_t FIELD_KIT = BRACES | POUCHES | HAVERSACK;

// One army is grey and the other the colour of earth, so that they can be told apart from afar. Sunlight makes a texture up to
// twice as bright, so complexions are dark here.
// clang-format off
constexpr Outfit s_axOutfits[] =
{   // skin               casts  complexion   hair      coat    trousers  leather     trim     hem       boots    headwear      hat
    { "player",           ALL,   0xB08669, 0x4A3524, 0x63644A, 0x6B5E45, 0x5A3E28, 0xA08A62, SMOCK,     GAITERS, WOOL_CAP,   0x4B4A36, FIELD_KIT | SCARF | STUBBLE },
    { "player2",          CO_OP, 0x9B6F4C, 0x241C18, 0x76664A, 0x4F573C, 0x4A3424, 0x56624E, JACKET,    GAITERS, FIELD_CAP,  0x555C3E, FIELD_KIT | SCARF | MOUSTACHE },
    { "german_soldier1",  PLAY,  0xB99074, 0x8A6C42, 0x6D7570, 0x5D6266, 0x2E2A28, 0x465049, JACKET,    BOOTS,   FIELD_CAP,  0x666E69, FIELD_KIT },
    { "german_soldier2",  PLAY,  0xAE8162, 0x2E231B, 0x6D7570, 0x5D6266, 0x2E2A28, 0x465049, JACKET,    BOOTS,   FIELD_CAP,  0x666E69, FIELD_KIT | STUBBLE, "german_soldier1" },
    { "german_soldier3",  PLAY,  0xBE957C, 0x7C4526, 0x6D7570, 0x5D6266, 0x2E2A28, 0x465049, JACKET,    BOOTS,   FIELD_CAP,  0x666E69, FIELD_KIT, "german_soldier1" },
    { "german_soldier4",  PLAY,  0xB18A70, 0x5B4632, 0x6D7570, 0x5D6266, 0x2E2A28, 0x465049, JACKET,    BOOTS,   FIELD_CAP,  0x666E69, FIELD_KIT | MOUSTACHE, "german_soldier1" },
    { "german_soldier5",  ALL,   0xB3886C, 0x54402C, 0x69716F, 0x666B68, 0x332C27, 0x69716F, JACKET,    GAITERS, SIDE_CAP,   0x616967, FIELD_KIT | STUBBLE },
    { "german_officer2",  ALL,   0xB79279, 0x77726A, 0x5F676C, 0x4C5156, 0x242222, 0x3A4244, GREATCOAT, BOOTS,   PEAKED_CAP, 0x5F676C, SPECTACLES },
    { "german_oskel6",    ALL,   0xAD8366, 0x33281E, 0x7B817A, 0x53585A, 0x2E2A28, 0x4A4F50, SMOCK,     BOOTS,   WOOL_CAP,   0x454A4C, BRACES | POUCHES | MOTTLED | SCARF },
    { "russian_soldier9", ALL,   0xB68A6B, 0x6E5030, 0x8C7C56, 0x82724A, 0x3E2E22, 0x887648, SMOCK,     BOOTS,   SIDE_CAP,   0x8A784A, POUCHES | HAVERSACK | MOUSTACHE },
    { "NKVD1",            ALL,   0xB1886E, 0x2A221E, 0x7C6C46, 0x414A5C, 0x35261C, 0x6A5C3C, JACKET,    BOOTS,   PEAKED_CAP, 0x74663F, BRACES },
    { "russian_vantar4",  ALL,   0xAB8160, 0x3E2E20, 0x8C8552, 0x726A45, 0x46341F, 0x5E5A3A, SMOCK,     GAITERS, WOOL_CAP,   0x625A3C, POUCHES | MOTTLED | SCARF | STUBBLE },
    { "russian_officer4", ALL,   0xB5886C, 0x5C554C, 0x80705A, 0x5A5440, 0x3A281C, 0x5E5142, GREATCOAT, BOOTS,   FUR_HAT,    0x756A5E, BRACES | MOUSTACHE },
    { "resistance1",      PLAY,  0xAD8468, 0x30261E, 0x5E4636, 0x4A4A4E, 0x36281E, 0x8C8264, SMOCK,     GAITERS, FLAT_CAP,   0x57524A, HAVERSACK | SCARF | STUBBLE },
    { "mechanic1",        PLAY,  0xAE8163, 0x7A4526, 0x46586C, 0x425264, 0x30261E, 0x9A9684, JACKET,    SHOES,   FLAT_CAP,   0x39414A, CIVILIAN | MOUSTACHE },
    { "scientist1",       PLAY,  0xBC977E, 0x908C84, 0xADAA9E, 0x544C44, 0x3C2A1E, 0x94A4B2, GREATCOAT, SHOES,   BARE_HEAD,  0,        CIVILIAN | SPECTACLES | MOUSTACHE },
};
// clang-format on
}

std::span<const Outfit> GetOutfits()
{
    return s_axOutfits;
}

// A smock is white, for who doesn't want to be seen. The others wear dark coats, and stand out against the snow.
Outfit WrapUp( Outfit xOutfit )
{
    constexpr uint32_t SNOW = 0x9EA4A8, LINEN = 0x8C9092;
    if ( xOutfit.m_fHem == SMOCK )
    {
        xOutfit.m_uCoat = SNOW;
        xOutfit.m_uTrousers = LINEN;
    }
    else
    {
        // Halves all three colours at once. The mask drops the bit that each one shifts into its
        // neighbour: 0x6D7570 becomes 0x36BAB8 and then 0x363A38.
        xOutfit.m_uCoat = xOutfit.m_uCoat >> 1 & 0x7F7F7F;
    }
    if ( xOutfit.m_eHeadwear != PEAKED_CAP )
        xOutfit.m_eHeadwear = FUR_HAT;
    // The hem must still have its old value here, for the test. A smock goes from 0.76 to 0.7 and
    // a jacket from 0.82 to 0.56, both below the 0.75 at which IsOpenInFront starts to hold.
    xOutfit.m_fHem = std::min( xOutfit.m_fHem, xOutfit.m_fHem == SMOCK ? 0.7f : GREATCOAT );
    xOutfit.m_uTraits |= SCARF | WRAPPED_UP;
    return xOutfit;
}

Outfit PutOnRainClothes( Outfit xOutfit )
{
    // In the missions these are german_soldier1 to german_soldier4, who share their coarser meshes
    // and so must get the cape together.
    if ( xOutfit.m_eHeadwear == FIELD_CAP )
        xOutfit.m_uTraits |= CAPE;
    return xOutfit;
}
}
