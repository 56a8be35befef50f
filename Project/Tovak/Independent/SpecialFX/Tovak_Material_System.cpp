/*
 * Translates a surface's material type into impact, ricochet and footstep sounds and step effects,
 * and a decal type into a template. Two constant tables hold the choices, indexed directly by
 * type, and one helper picks among neighbouring ids or rows with a random number. The decal
 * templates are shared static state: SetUpDecalTemplates has to fill them from their table before
 * GetDecalTemplate can hand out anything useful. The particle hook stands apart from the tables
 * and appends the game's own particles to a draw list that the engine has begun.
 */
#include "SpecialFX/Tovak_Material_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"
#include "Hud/Tovak_HUD_ThrowArc.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

namespace
{
constexpr int MATERIAL_SOUND_VARIANTS = 4; // of each that is not fixed
constexpr int MATERIAL_SOUND_SOFT_COVER = 6066;
constexpr int MATERIAL_SOUND_RICOCHET = 4800, MATERIAL_SOUND_GLASS_RICOCHET = 4810;
// The plain footsteps run from 6201 to 6224, the last row's first id 6221 plus three. Adding 24
// gives 6225 to 6248, so the two sets don't overlap. A new row of footsteps above 6221 would break
// that.
constexpr int MATERIAL_SOUND_OTHER_GAIT = 24; // so much higher are its footsteps' ids
constexpr int MATERIAL_SPLASH = 531, MATERIAL_DUST = 532;

// 0: none.
struct Tovak_MaterialRow
{
    // The first of four consecutive ids, except for soft cover, which has just this one.
    int m_iFirstImpactSound;
    int m_iFirstFootstepSound;
    int m_iDryStepEffect, m_iWetStepEffect;
};

struct Tovak_DecalRow
{
    const char* m_szTexture;
    Mireo_Vector_2 m_xOffset;
    // With 0.5 a decal shows one quarter of its texture, and the offset selects which.
    float m_fShare; // of the texture, each way
    float m_fHalfSize;
    uint32_t m_uFlags;
};

constexpr float DECAL_HALF_DEPTH = 0.05f;
constexpr int DECAL_TYPE_ANY_BLOOD = 3, DECAL_BLOOD_CHOICES = 3;

// clang-format off
constexpr Tovak_MaterialRow s_axMaterialRows[] =
{   // impact                  step  dry              wet
    { 4300,                      6201, 0,               0               }, //  0 default
    { 4300,                      6201, 0,               MATERIAL_SPLASH }, //  1 stone
    { MATERIAL_SOUND_SOFT_COVER,    0, 0,               0               }, //  2 soft cover
    { 4320,                      6205, MATERIAL_DUST,   MATERIAL_DUST   }, //  3 earth
    { 4304,                      6213, 0,               0               }, //  4 metal
    { 4316,                         0, 0,               0               }, //  5
    { 4308,                      6217, 0,               0               }, //  6 wood
    { 4312,                         0, 0,               0               }, //  7 glass
    { 4308,                      6217, 0,               0               }, //  8 thin wood
    { 4304,                      6213, 0,               0               }, //  9
    { 4320,                      6205, 0,               MATERIAL_DUST   }, // 10
    { 4320,                      6209, 0,               MATERIAL_SPLASH }, // 11
    { 4300,                      6221, 0,               0               }, // 12
    { 4300,                      6201, MATERIAL_SPLASH, MATERIAL_SPLASH }, // 13
};

// A row's index is the decal type that callers pass, so rows can't be reordered or inserted
// without changing those numbers.
constexpr Tovak_DecalRow s_axDecalRows[] =
{   // texture                         offset          share  half size m  flags
    { "\\specialfx\\bullet_decal.tga", { 0,    0    }, 1,     0.05f,       10 },
    { "\\specialfx\\blast.tga",        { 0,    0    }, 1,     1.0f,        11 },
    { "\\specialfx\\blast.tga",        { 0,    0    }, 1,     0.05f,       11 },
    { "\\specialfx\\gorepc.tga",       { 0,    0    }, 0.5f,  0.2f,         7 },
    { "\\specialfx\\gorepc.tga",       { 0.5f, 0    }, 0.5f,  0.2f,         7 },
    { "\\specialfx\\gorepc.tga",       { 0,    0.5f }, 0.5f,  0.2f,         7 },
    { "\\specialfx\\gorepc.tga",       { 0.5f, 0.5f }, 0.5f,  0.2f,         7 },
    { "\\specialfx\\gorepc.tga",       { 0,    0    }, 0.5f,  0.25f,        7 },
    { "\\specialfx\\gorepc.tga",       { 0.5f, 0    }, 0.5f,  0.25f,        7 },
    { "\\specialfx\\gorepc.tga",       { 0,    0.5f }, 0.5f,  0.25f,        7 },
    { "\\specialfx\\gorepc.tga",       { 0.5f, 0.5f }, 0.5f,  0.25f,        7 },
};
// clang-format on
static_assert( std::size( s_axMaterialRows ) == TOVAK_NUM_MATERIAL_TYPES, "one row per type, in their order" );

std::array<Mireo_DecalTemplate, std::size( s_axDecalRows )> s_axDecalTemplates;

// Halving brings the random number into the range of a positive int, so the remainder can't be
// negative. With first id 4300, 4 choices and random number 11, 11 / 2 = 5 and 5 % 4 = 1, which
// gives 4301. The number of choices must not be 0.
int Material_Choose( int iFirst, int iChoices, uint32_t uRandom )
{
    return iFirst + static_cast<int>( uRandom / 2 ) % iChoices;
}
}

Tovak_Material_Type Tovak_Material_System::GetMaterialType( int iMaterialID )
{
    const Mireo_Material* const pxMaterial = Mireo_Material_System::GetMaterial( iMaterialID );
    // The stored value isn't checked against the number of types here. The methods that index the
    // table do that themselves.
    return pxMaterial ? Tovak_Material_Type{ static_cast<uint8_t>( pxMaterial->m_uGameMaterial ) } : TOVAK_MATERIAL_DEFAULT;
}

void Tovak_Material_System::GetMaterialSound( Tovak_Material_Type eType, int& iSoundID, int& iSecondID )
{
    // Cleared before the check, so that a bad type leaves the caller with 0, no sound, and not
    // with old values.
    iSoundID = iSecondID = 0;
    if ( !MIREO_VERIFY( eType < TOVAK_NUM_MATERIAL_TYPES, "Unexpected material ID" ) )
        return;

    // One choice makes the remainder 0, so soft cover gets 6066 every time.
    const int iChoices = eType == TOVAK_MATERIAL_SOFT_COVER ? 1 : MATERIAL_SOUND_VARIANTS;
    iSoundID = Material_Choose( s_axMaterialRows[eType].m_iFirstImpactSound, iChoices, Mireo_Random::GetSecondaryValue() );
}

void Tovak_Material_System::GetRicochetSound( Tovak_Material_Type eType, int& iSoundID, int& iSecondID )
{
    iSecondID = 0;
    // No table is read, so the type needs no check: whatever isn't glass gets one of 4800 to 4803.
    iSoundID = eType == TOVAK_MATERIAL_GLASS
                   ? MATERIAL_SOUND_GLASS_RICOCHET
                   : Material_Choose( MATERIAL_SOUND_RICOCHET, MATERIAL_SOUND_VARIANTS, Mireo_Random::GetSecondaryValue() );
}

void Tovak_Material_System::GetFootstepSound( Tovak_Material_Type eType, bool bAlternateGait, bool bWet, int& iSoundID,
                                              int& iEffectTemplate )
{
    iSoundID = iEffectTemplate = 0;
    // The range test must come first, since it guards the table read after it. Types 2, 5 and 7
    // have no footsteps and end here too, with both results 0.
    if ( !MIREO_VERIFY( eType < TOVAK_NUM_MATERIAL_TYPES && s_axMaterialRows[eType].m_iFirstFootstepSound != 0,
                        "Unexpected material ID. Probably should not be walking on these" ) )
        return;

    const Tovak_MaterialRow& xRow = s_axMaterialRows[eType];
    iSoundID = Material_Choose( xRow.m_iFirstFootstepSound, MATERIAL_SOUND_VARIANTS, Mireo_Random::GetValue() );
    // The other gait gets a sound but no effect. On earth, variant 2 is 6205 + 2 = 6207, or 6231
    // with the other gait.
    if ( bAlternateGait )
        iSoundID += MATERIAL_SOUND_OTHER_GAIT;
    else
        iEffectTemplate = bWet ? xRow.m_iWetStepEffect : xRow.m_iDryStepEffect;
}

void Tovak_Material_System::SetUpDecalTemplates()
{
    for ( size_t u = 0; const auto& [szTexture, xOffset, fShare, fHalfSize, uFlags] : s_axDecalRows )
    {
        const int iTextureID = Mireo_TextureManagement::FindOrAddTexture( szTexture, MIREO_TEXTURE_GROUP_PERMANENT );
        // Templates are filled in the order of the rows, so a type finds the same index in both
        // arrays.
        s_axDecalTemplates[u++] = { xOffset, { fShare, fShare }, fHalfSize, fHalfSize, DECAL_HALF_DEPTH, iTextureID, uFlags };
    }
    Mireo_TextureManagement::LoadTextures();
}

const Mireo_DecalTemplate* Tovak_Material_System::GetDecalTemplate( int iType )
{
    // Type 3 stands for a random one of 3, 4 and 5, so two calls may give different templates. A
    // caller that needs the same one again must keep the pointer, which refers to the static
    // array.
    if ( iType == DECAL_TYPE_ANY_BLOOD )
        iType = Material_Choose( iType, DECAL_BLOOD_CHOICES, Mireo_Random::GetValue() );
    return iType >= 0 && iType < std::ssize( s_axDecalTemplates ) ? &s_axDecalTemplates[iType] : nullptr;
}

int Tovak_Material_System::AddGameParticles( Mireo_Extended_Particle** ppxList, float* pfKeys, int iCount, int iCamera )
{
    constexpr int iMAX = Mireo_Extended_Particle_System::MAX_DRAWN;
    // The list and the keys run in parallel and must be offset by the same count. The arc goes
    // first and smoke gets what is left: with room for 10 and 4 arc particles, smoke may add 6.
    iCount += Tovak_HUD_ThrowArc::GetArcParticles( iCamera, ppxList + iCount, pfKeys + iCount, iMAX - iCount );
    return iCount + Tovak_SFX_Env_Smoke::AddParticles( ppxList + iCount, pfKeys + iCount, iMAX - iCount, iCamera );
}
