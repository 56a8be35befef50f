#include "Animation/Tovak_Animation.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Types.h"

namespace
{
struct Animation_TeamSkin
{
    int m_iCharacterType;
    Tovak_Team m_eTeam;
};

constexpr Animation_TeamSkin s_axTeamSkins[] = {
    { 2, TOVAK_TEAM_GERMAN },   { 43, TOVAK_TEAM_GERMAN },  { 53, TOVAK_TEAM_GERMAN },  { 28, TOVAK_TEAM_GERMAN },
    { 36, TOVAK_TEAM_RUSSIAN }, { 61, TOVAK_TEAM_RUSSIAN }, { 98, TOVAK_TEAM_RUSSIAN }, { 59, TOVAK_TEAM_RUSSIAN },
};
static_assert( std::size( s_axTeamSkins ) == TOVAK_MAX_MP_TEAM_SKINS );

Animation_TeamSkin Animation_GetTeamSkin( uint32_t uIndex )
{
    return MIREO_VERIFY( uIndex < TOVAK_MAX_MP_TEAM_SKINS, "invalid index for MP skin" ) ? s_axTeamSkins[uIndex]
                                                                                         : Animation_TeamSkin{};
}
}

int Tovak_Animation::GetMultiplayerTeamSkin( uint32_t uIndex )
{
    return Animation_GetTeamSkin( uIndex ).m_iCharacterType;
}

int Tovak_Animation::GetMultiplayerTeamSkinTeam( uint32_t uIndex )
{
    return Animation_GetTeamSkin( uIndex ).m_eTeam;
}
