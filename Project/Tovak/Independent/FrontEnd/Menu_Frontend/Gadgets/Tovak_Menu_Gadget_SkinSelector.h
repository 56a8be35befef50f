#pragma once

// Steps through the characters that a player may be in network games, in the order of their types, and shows one in a model item.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "Game/Tovak_Game_Types.h"

class Tovak_Menu_Item_HumanModel;

class Tovak_Menu_Gadget_SkinSelector : public Tovak_Menu_Gadget
{
public:
    static constexpr int DATA_ZOOM_IN = 2;
    static constexpr int DATA_ZOOM_OUT = 3;

    explicit Tovak_Menu_Gadget_SkinSelector( Tovak_Menu_Item_HumanModel& xModel );

    void SetSkin( int iSkin ); // one that isn't allowed gives way to one that is

    bool HandleData( int iData ) override;
    void HandleInput( uint32_t uAction ) override; // up and down zoom

    int GetSkin() const { return m_iSkin; }

    Tovak_Team m_eTeamFilter = TOVAK_TEAM_NEUTRAL; // this and TOVAK_TEAM_PLAYER allow the skins of both sides
    bool m_bZoomEnabled = false;
    bool m_bWrap = true;

private:
    bool IsAllowed( int iSkin ) const;
    int FindAllowed( int iFrom, int iWay ) const; // iFrom when there is no other that way
    bool Step( int iWay );
    bool Zoom( float fBy );

    Tovak_Menu_Item_HumanModel& m_xModel;
    int m_iSkin = 0;
};
