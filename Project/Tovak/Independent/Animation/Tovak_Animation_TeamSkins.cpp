/*
 * Holds the fixed list of skins that multiplayer offers and answers questions about it by
 * searching that list. A row's position is the skin's index, which goes out through
 * GetMultiplayerSkinIndex and comes back through GetMultiplayerTeamSkin, so reordering the rows
 * changes what an index means. Lookups by skin share one helper, and all the data is constant, so
 * calls may come in any order.
 */
#include "Animation/Tovak_Animation.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Types.h"

#include <algorithm>

namespace
{
struct Animation_TeamSkin
{
    Tovak_Skin_Type m_eSkinType;
    Tovak_Team m_eTeam;
};

constexpr Animation_TeamSkin s_axTeamSkins[] = {
    { TOVAK_SKIN_PLAYER, TOVAK_TEAM_GERMAN },
    { TOVAK_SKIN_GERMAN_SOLDIER5, TOVAK_TEAM_GERMAN },
    { TOVAK_SKIN_GERMAN_OFFICER2, TOVAK_TEAM_GERMAN },
    { TOVAK_SKIN_GERMAN_OSKEL6, TOVAK_TEAM_GERMAN },
    { TOVAK_SKIN_RUSSIAN_SOLDIER9, TOVAK_TEAM_RUSSIAN },
    { TOVAK_SKIN_NKVD1, TOVAK_TEAM_RUSSIAN },
    { TOVAK_SKIN_RUSSIAN_VANTAR4, TOVAK_TEAM_RUSSIAN },
    { TOVAK_SKIN_RUSSIAN_OFFICER4, TOVAK_TEAM_RUSSIAN },
};
static_assert( std::size( s_axTeamSkins ) == TOVAK_MAX_MP_TEAM_SKINS );

// A skin that isn't listed gives the end of the array, 8 here, which the static_assert makes equal
// to TOVAK_MAX_MP_TEAM_SKINS. Callers test the result against that limit before they index with
// it.
uint32_t Animation_FindTeamSkin( int iSkinType )
{
    return static_cast<uint32_t>( std::ranges::find( s_axTeamSkins, iSkinType, &Animation_TeamSkin::m_eSkinType ) -
                                  s_axTeamSkins );
}
}

int Tovak_Animation::GetMultiplayerTeamSkin( uint32_t uIndex )
{
    return MIREO_VERIFY( uIndex < TOVAK_MAX_MP_TEAM_SKINS, "invalid index for MP skin" ) ? s_axTeamSkins[uIndex].m_eSkinType
                                                                                         : Tovak_Skin_Type{};
}

int Tovak_Animation::GetFirstSkinOfTeam( int iTeam )
{
    // The first match wins, so row order picks a team's default: the German team gets
    // TOVAK_SKIN_PLAYER.
    const Animation_TeamSkin* const pxFirst = std::ranges::find( s_axTeamSkins, iTeam, &Animation_TeamSkin::m_eTeam );
    return MIREO_VERIFY( pxFirst != std::end( s_axTeamSkins ), "Couldn't find a valid skin for this team" ) ? pxFirst->m_eSkinType
                                                                                                            : TOVAK_SKIN_PLAYER;
}

bool Tovak_Animation::IsSkinValidForMultiplayer( int iSkinType )
{
    return Animation_FindTeamSkin( iSkinType ) < TOVAK_MAX_MP_TEAM_SKINS;
}

uint32_t Tovak_Animation::GetMultiplayerSkinIndex( int iSkinType )
{
    const bool bValidSkin = IsSkinValidForMultiplayer( iSkinType );
    if ( !MIREO_VERIFY( bValidSkin, "Skin not valid for multiplayer" ) )
        MIREO_FAIL( "Skin index not found?" );
    return Animation_FindTeamSkin( iSkinType );
}

int Tovak_Animation::GetTeamOfSkin( int iSkinType )
{
    if ( !MIREO_VERIFY( IsSkinValidForMultiplayer( iSkinType ), "Not a valid multiplayer skin?" ) )
        return TOVAK_TEAM_NEUTRAL;
    return s_axTeamSkins[Animation_FindTeamSkin( iSkinType )].m_eTeam;
}

bool Tovak_Animation::IsSkinValidForTeam( int iSkinType, int iTeam )
{
    // Looked up before the team test, so an unlisted skin is checked even for the two teams that
    // take any skin.
    const uint32_t uIndex = GetMultiplayerSkinIndex( iSkinType );
    if ( iTeam == TOVAK_TEAM_NEUTRAL || iTeam == TOVAK_TEAM_PLAYER )
        return true;
    return uIndex < TOVAK_MAX_MP_TEAM_SKINS && s_axTeamSkins[uIndex].m_eTeam == iTeam;
}
