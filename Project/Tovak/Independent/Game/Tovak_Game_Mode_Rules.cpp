/*
 * Translates the choices of the menus into bits of m_uHudFlags and back. Each setter ends in
 * SetFlag, directly for a single bit or through SetSides for a pair, and that clears a bit as
 * readily as it sets one. A choice can thus be made again without a reset in between.
 */
#include "Game/Tovak_Game_Mode_Rules.h"

void Tovak_Game_Mode_Rules::SetFlagBit0( bool bMapShown )
{
    // Stored the other way round: showing the map clears the bit.
    SetFlag( TOVAK_HUD_MAP_HIDDEN, !bMapShown );
}

void Tovak_Game_Mode_Rules::SetFlagBits1To2( int iMenuChoice )
{
    // Any value but 1 and 2 clears both bits, and GetMenuChoice then reads 0.
    SetFlag( TOVAK_HUD_MENU_CHOICE_1, iMenuChoice == 1 );
    SetFlag( TOVAK_HUD_MENU_CHOICE_2, iMenuChoice == 2 );
}

void Tovak_Game_Mode_Rules::SetFlagBit3( bool bPickupsShown )
{
    SetFlag( TOVAK_HUD_PICKUPS, bPickupsShown );
}

void Tovak_Game_Mode_Rules::SetFlagBits4To5( int iDogTagSides )
{
    SetSides( TOVAK_HUD_TEAM_DOG_TAGS, iDogTagSides );
}

void Tovak_Game_Mode_Rules::SetFlagBits6To7( int iPlayerSides )
{
    SetSides( TOVAK_HUD_TEAM_MATES, iPlayerSides );
}

void Tovak_Game_Mode_Rules::SetFlagBits8To10( int iMapSize )
{
    SetFlag( TOVAK_HUD_MAP_SMALL, iMapSize == TOVAK_MAP_SMALL );
    SetFlag( TOVAK_HUD_MAP_MEDIUM, iMapSize == TOVAK_MAP_MEDIUM );
    // Takes every unknown size too, so exactly one of the three bits is set afterwards.
    SetFlag( TOVAK_HUD_MAP_LARGE, iMapSize != TOVAK_MAP_SMALL && iMapSize != TOVAK_MAP_MEDIUM );
}

void Tovak_Game_Mode_Rules::SetFlagBits11To12( int iChargeSides )
{
    SetSides( TOVAK_HUD_TEAM_CHARGES, iChargeSides );
}

int Tovak_Game_Mode_Rules::GetMenuChoice() const
{
    if ( m_uHudFlags & TOVAK_HUD_MENU_CHOICE_1 )
        return 1;
    return m_uHudFlags & TOVAK_HUD_MENU_CHOICE_2 ? 2 : 0;
}

int Tovak_Game_Mode_Rules::GetMapSize() const
{
    if ( m_uHudFlags & TOVAK_HUD_MAP_SMALL )
        return TOVAK_MAP_SMALL;
    return m_uHudFlags & TOVAK_HUD_MAP_MEDIUM ? TOVAK_MAP_MEDIUM : TOVAK_MAP_LARGE;
}

void Tovak_Game_Mode_Rules::SetFlag( Tovak_Hud_Flag eFlag, bool bOn )
{
    m_uHudFlags = bOn ? m_uHudFlags | eFlag : m_uHudFlags & ~eFlag;
}

void Tovak_Game_Mode_Rules::SetSides( Tovak_Hud_Flag eTeamFlag, int iSides )
{
    // For dog tags the pair is 0x10 and 0x20: team mates alone set the first and clear the second.
    SetFlag( eTeamFlag, iSides & TOVAK_SIDES_TEAM_MATES );
    SetFlag( Tovak_Hud_Flag( eTeamFlag << 1 ), iSides & TOVAK_SIDES_OPPONENTS );
}
