#pragma once

// Steps through the missions that are open, and shows the picture and the name of one. The missions of the campaign come in the
// order of their table, and the variants after them all.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "Game/Tovak_Game_Types.h"

class Mireo_Menu_Item_Sprite;
class Mireo_Menu_Item_Text;

class Tovak_Menu_Gadget_MissionSelector : public Tovak_Menu_Gadget
{
public:
    Tovak_Menu_Gadget_MissionSelector( Mireo_Menu_Item_Sprite& xPreview, Mireo_Menu_Item_Text& xLabel );

    // Without a profile every mission of the mode is open.
    void SetProfile( int iProfile ) { m_iProfile = iProfile; }
    void SetMission( int eMission ); // one that isn't open gives way to the next that is

    void Refresh() override;
    void OnMenuEnter() override; // offers the mission that the player has got to
    void OnFocus() override;
    bool HandleData( int iData ) override;
    void HandleInput( uint32_t uAction ) override { HandleLeftAndRight( uAction ); }

    bool IsSelected() const override; // not when one of its arrows is
    Mireo_Menu_Item* GetValueItem() const override;
    int GetMission() const { return m_eMission; }

private:
    bool IsOpen( int eMission ) const;
    int FindOpen( int eFrom, int iWay, bool bWrap ) const; // eFrom when there is no other that way
    int FindFurthest( int iProfile ) const;

    Mireo_Menu_Item_Sprite& m_xPreview;
    Mireo_Menu_Item_Text& m_xLabel;
    int m_eMission = 0;
    uint32_t m_uModeMask = TOVAK_GAME_MODE_SINGLE_PLAYER;
    int m_iProfile = TOVAK_PROFILE_NONE;
};
