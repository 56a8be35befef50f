// Which template, sound, shake and damage belongs to what.

#include "SpecialFX/Tovak_SpecialFX.h"

#include "Core/Mireo_Assert.h"
#include "Damage/Tovak_DamageBlock_Type.h"
#include "Game/Tovak_Mission_System.h"

#include <algorithm>

namespace
{
// One row of the table below, and also the answer for a template that has no row. The member
// defaults are that answer, so changing them changes what unlisted templates get.
struct Tovak_ExplosionTraits
{
    int m_iTemplateID;
    // 0 is a real entry, used by templates 7 and 9, so a test for no entry has to look for -1 and
    // not for zero.
    int m_iSoundEntry = -1;
    int m_iShakeClass = 0;
};

// A row answers to either of its two numbers, so the same rain falls whichever of them is the
// current mission.
struct Tovak_RainTextures
{
    int m_iMission, m_iArena;
    const char* m_szSheets;
    const char* m_szDrops;
};

// clang-format off
constexpr Tovak_ExplosionTraits s_axExplosionTraits[] =
{
    {    1,  2, 5 },  {    2,  2, 5 },  {    3,  4, 6 },  {    4, 15, 5 },  {    6,  4, 6 },  {    7,  0, 0 },
    {    8,  1, 0 },  {    9,  0, 0 },  {   10,  2, 0 },  {   12, -1, 3 },  {   17, -1, 5 },  {   20, 16, 5 },
    {   22, -1, 3 },  {  256, 12, 6 },  {  257,  4, 6 },  {  258,  4, 6 },  {  259,  2, 0 },  {  260,  2, 0 },
    {  261,  4, 4 },  {  262, 13, 3 },  {  263, 14, 3 },  {  264, -1, 6 },  {  265, -1, 4 },  {  266, -1, 4 },
    {  267, -1, 4 },  {  268, -1, 4 },  {  288,  4, 4 },  {  289,  3, 4 },  {  290,  4, 4 },  {  291,  5, 4 },
    {  292,  6, 5 },  {  293,  6, 5 },  {  294,  9, 0 },  {  295,  9, 0 },  {  296,  9, 0 },  {  297,  9, 0 },
    {  298,  9, 0 },  {  299,  9, 0 },  {  301,  9, 0 },  {  308,  4, 4 },  {  309,  4, 4 },  {  310,  6, 5 },
    {  311,  6, 5 },  {  312,  6, 5 },  {  313,  5, 4 },  {  314,  5, 4 },  {  315,  9, 0 },  {  316,  9, 0 },
    {  317,  9, 0 },  {  318,  9, 0 },  {  512, 17, 5 },  {  513, 18, 0 },  {  515, 11, 0 },  {  516, 11, 0 },
    {  517, 11, 0 },  {  518,  3, 5 },  {  519, -1, 5 },  {  520,  5, 5 },  {  521,  6, 6 },  {  522,  5, 6 },
    {  523,  4, 0 },  {  524,  7, 0 },  {  525,  8, 0 },  {  526,  9, 0 },  {  527, 10, 0 },  {  530,  3, 0 },
    { 4103,  6, 5 },  { 4108, -1, 6 },  { 4129, 19, 0 },  { 4133,  5, 6 },  { 4146,  9, 0 },  { 4147,  8, 0 },
    { 4152,  7, 0 },  { 4153,  4, 0 },
};
// The lookup is a binary search, so a row put in out of order stops the build here. Two rows with
// the same ID would pass, and the lookup would then find the first.
static_assert( std::ranges::is_sorted( s_axExplosionTraits, {}, &Tovak_ExplosionTraits::m_iTemplateID ) );

// The first row doubles as the fallback and has to stay first. The others can stand in any order,
// as no number occurs twice.
constexpr Tovak_RainTextures s_axRainTextures[] =
{
    {  0, 37, "\\specialfx\\rain_tst.tga", "\\specialfx\\rn_ptst.tga" },
    {  2, 39, "\\specialfx\\rain_01a.tga", "\\specialfx\\rn_p01a.tga" },
    { 13, 40, "\\specialfx\\rain_01b.tga", "\\specialfx\\rn_p01b.tga" },
    { 14, 51, "\\specialfx\\rain_04a.tga", "\\specialfx\\rn_p04a.tga" },
    { 15, 52, "\\specialfx\\rain_04b.tga", "\\specialfx\\rn_p04b.tga" },
    { 16, 53, "\\specialfx\\rain_04c.tga", "\\specialfx\\rn_p04c.tga" },
    { 23, 60, "\\specialfx\\rain_06a.tga", "\\specialfx\\rn_p06a.tga" },
    { 31, 68, "\\specialfx\\rain_08a.tga", "\\specialfx\\rn_p08a.tga" },
};
// clang-format on

Tovak_ExplosionTraits Tables_GetTraits( int iTemplateID )
{
    // Finds the first row whose ID isn't below the wanted one, which needn't be a match: 5 lands
    // on the row of 6, and 5000 on the end.
    const auto* const pxRow =
        std::ranges::lower_bound( s_axExplosionTraits, iTemplateID, {}, &Tovak_ExplosionTraits::m_iTemplateID );
    // The end test comes first, as there is no row to read there. For 5 the IDs differ, so the
    // answer is { 5, -1, 0 }.
    return pxRow != std::end( s_axExplosionTraits ) && pxRow->m_iTemplateID == iTemplateID ? *pxRow
                                                                                           : Tovak_ExplosionTraits{ iTemplateID };
}

Tovak_RainTextures Tables_GetRainTextures()
{
    const int iMission = Tovak_Mission_System::GetCurrentMission();
    for ( const Tovak_RainTextures& xRow : s_axRainTextures )
    {
        if ( xRow.m_iMission == iMission || xRow.m_iArena == iMission )
            return xRow;
    }
    return s_axRainTextures[0]; // rain without a texture would fall in white squares
}
}

// Gives -1 both for a template listed without a sound, such as 12, and for one that isn't listed,
// such as 5.
int Tovak_SpecialFX::GetSoundEntryIndex( int iTemplateID )
{
    return Tables_GetTraits( iTemplateID ).m_iSoundEntry;
}

// Doesn't follow from the sound: 264 has no sound entry but class 6, while 526 has entry 9 but
// class 0.
int Tovak_SpecialFX::GetShakeClass( int iTemplateID )
{
    return Tables_GetTraits( iTemplateID ).m_iShakeClass;
}

bool Tovak_SpecialFX::HasFollowUpSound( int iTemplateID )
{
    // Has to stay ascending for the binary search, and unlike the table above it has no check at
    // build time. It can't be derived from the sound entries: 292 and 293 share entry 6, yet 293
    // isn't here.
    constexpr int s_aiWithRubble[] = { 257, 291, 292, 310, 311, 313, 314, 4103, 4133, 4153 };
    return std::ranges::binary_search( s_aiWithRubble, iTemplateID );
}

// The second muzzle matters for the two launchers alone. An item without a case gets 13, so there
// is a template for whatever is passed in.
int Tovak_SpecialFX::GetMuzzleFlashTemplate( Tovak_Item_Type eWeaponType, bool bSecondMuzzle )
{
    // clang-format off
    switch ( eWeaponType )
    {
    case TOVAK_ITEM_SHELL:                          return 17;
    case TOVAK_ITEM_ONESHOT_LAUNCHER:               return bSecondMuzzle ? 5 : 12;
    case TOVAK_ITEM_LUGER: case TOVAK_ITEM_P38:     return 11;
    case TOVAK_ITEM_MACHGUN:                        return 14;
    case TOVAK_ITEM_MP40: case TOVAK_ITEM_DP28:     return 15;
    case TOVAK_ITEM_MG42:                           return 16;
    case TOVAK_ITEM_ROCKET_LAUNCHER:                return bSecondMuzzle ? 23 : 22;
    default:                                        return 13;
    }
    // clang-format on
}

// 33 and 35 are known types that give 0 quietly, whereas 34 gives the same 0 but reports a
// failure. 0 has no row in the explosion table.
int Tovak_SpecialFX::GetArtilleryExplosionTemplate( int iArtilleryType )
{
    switch ( iArtilleryType )
    {
    case 31: return 262;
    case 32: return 263;
    case 33:
    case 35: return 0;
    default: MIREO_FAIL( "Unknown artillery type" ); return 0;
    }
}

// No template has a case both here and in GetBurningDamageType. One that is in neither, such as
// 262, gets TOVAK_BLOCK_NONE from both.
int Tovak_SpecialFX::GetExplosionDamageType( int iTemplateID )
{
    // clang-format off
    switch ( iTemplateID )
    {
    case 1:                                 return TOVAK_BLOCK_STICK_GRENADE;
    case 2:                                 return TOVAK_BLOCK_PINEAPPLE;
    case 3:                                 return TOVAK_BLOCK_BOMB;
    case 4:                                 return TOVAK_BLOCK_ONESHOT_ROCKET;
    case 6:                                 return TOVAK_BLOCK_TNT;
    case 20:                                return TOVAK_BLOCK_ROCKET;
    case 256:                               return TOVAK_BLOCK_SHELL;
    case 257: case 258: case 521:           return TOVAK_BLOCK_HEAVY_SHELL;
    case 289: case 518:                     return TOVAK_BLOCK_SMALL_VEHICLE_EXPLOSION;
    case 288: case 290: case 291: case 292: case 293:
    case 308: case 309: case 310: case 311: case 312: case 313: case 314:
    case 519: case 520: case 522:           return TOVAK_BLOCK_VEHICLE_EXPLOSION;
    default:                                return TOVAK_BLOCK_NONE;
    }
    // clang-format on
}

int Tovak_SpecialFX::GetBurningDamageType( int iTemplateID )
{
    // clang-format off
    switch ( iTemplateID )
    {
    // 300 has no case, though its neighbours do. The size of a fire can't be read from its sound:
    // 294 and 526 share entry 9.
    case 294: case 295: case 296: case 297: case 298: case 299: case 301:
    case 315: case 316: case 317: case 318: case 524:             return TOVAK_BLOCK_SMALL_FIRE;
    case 525:                               return TOVAK_BLOCK_MEDIUM_FIRE;
    case 526:                               return TOVAK_BLOCK_LARGE_FIRE;
    case 527:                               return TOVAK_BLOCK_HUGE_FIRE;
    default:                                return TOVAK_BLOCK_NONE;
    }
    // clang-format on
}

// Both rain getters look up the current mission afresh, so their textures belong together as long
// as the mission doesn't change between the two calls.
const char* Tovak_SpecialFX::GetRainTextureName()
{
    return Tables_GetRainTextures().m_szSheets;
}

const char* Tovak_SpecialFX::GetRainParticleTextureName()
{
    return Tables_GetRainTextures().m_szDrops;
}
