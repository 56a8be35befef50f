#pragma once

// What a game mode lets the HUD show of other players and objects: on the overhead map (a word of flags) and over their heads.
// The menus edit the word choice by choice; a setter leaves all other bits alone.

#include "Game/Tovak_Player_Marker_Rules.h"

enum Tovak_Hud_Flag : uint32_t
{
    TOVAK_HUD_MAP_HIDDEN = 0x1,
    TOVAK_HUD_MENU_CHOICE_1 = 0x2, // these two have no effect
    TOVAK_HUD_MENU_CHOICE_2 = 0x4,
    TOVAK_HUD_PICKUPS = 0x8, // those that the local player may take
    TOVAK_HUD_TEAM_DOG_TAGS = 0x10,
    TOVAK_HUD_OPPONENT_DOG_TAGS = 0x20,
    TOVAK_HUD_TEAM_MATES = 0x40,
    TOVAK_HUD_OPPONENTS = 0x80,
    TOVAK_HUD_MAP_SMALL = 0x100,
    TOVAK_HUD_MAP_MEDIUM = 0x200,
    TOVAK_HUD_MAP_LARGE = 0x400,
    TOVAK_HUD_TEAM_CHARGES = 0x800, // placed explosives
    TOVAK_HUD_OPPONENT_CHARGES = 0x1000
};

enum Tovak_Map_Size : int
{
    TOVAK_MAP_SMALL,
    TOVAK_MAP_MEDIUM,
    TOVAK_MAP_LARGE
};

struct Tovak_Game_Mode_Rules
{
    void Initialise( int iSides ) { m_xMarkers.ApplyPreset( iSides ); } // the markers over players only

    // Sides are Tovak_Marker_Sides, a size is a Tovak_Map_Size.
    void SetFlagBit0( bool bMapShown );
    void SetFlagBits1To2( int iMenuChoice ); // 0 to 2; without effect
    void SetFlagBit3( bool bPickupsShown );
    void SetFlagBits4To5( int iDogTagSides );
    void SetFlagBits6To7( int iPlayerSides );
    void SetFlagBits8To10( int iMapSize );
    void SetFlagBits11To12( int iChargeSides );

    bool IsMapShown() const { return !( m_uHudFlags & TOVAK_HUD_MAP_HIDDEN ); }
    int GetMenuChoice() const;
    bool ArePickupsShown() const { return m_uHudFlags & TOVAK_HUD_PICKUPS; }
    int GetDogTagSides() const { return GetSides( TOVAK_HUD_TEAM_DOG_TAGS ); }
    int GetPlayerSides() const { return GetSides( TOVAK_HUD_TEAM_MATES ); }
    int GetMapSize() const;
    int GetChargeSides() const { return GetSides( TOVAK_HUD_TEAM_CHARGES ); }

    bool operator==( const Tovak_Game_Mode_Rules& ) const = default;

    int32_t m_iMenuValue = 0; // a hidden choice of the host's settings, without effect
    Tovak_Player_Marker_Rules m_xMarkers;
    uint32_t m_uHudFlags = TOVAK_HUD_MENU_CHOICE_2 | TOVAK_HUD_PICKUPS | TOVAK_HUD_TEAM_DOG_TAGS | TOVAK_HUD_OPPONENT_DOG_TAGS |
                           TOVAK_HUD_TEAM_MATES | TOVAK_HUD_MAP_MEDIUM | TOVAK_HUD_TEAM_CHARGES;

private:
    void SetFlag( Tovak_Hud_Flag eFlag, bool bOn );

    // The opponents' bit follows that of the team mates.
    void SetSides( Tovak_Hud_Flag eTeamFlag, int iSides );
    int GetSides( Tovak_Hud_Flag eTeamFlag ) const { return static_cast<int>( m_uHudFlags / eTeamFlag ) & TOVAK_SIDES_EVERYBODY; }
};
