#pragma once

// The host chooses the maps that are played in turn: at the left what there is, those of the game's mode first, and at the right
// his choice. The keys move a list also from the button under it.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Game/Tovak_Mission_Rotation.h"

class Tovak_Menu_ListBox;

class Tovak_Menu_MissionRotation : public Tovak_Menu
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnLeave( bool bBack ) override;
    void OnAccept() override;
    void HandleDataElement( int iData ) override;
    void HandleInput( uint32_t uAction ) override;
    bool RunStandardCallback( Tovak_Menu_Callback eCallback ) override; // not forwards without a map

private:
    // A list with what belongs to it.
    struct Side
    {
        Tovak_Menu_ListBox* m_pxList = nullptr;
        Mireo_Menu_Item_Button* m_pxButton = nullptr;
    };

    Side AddSide( int iSide );
    void AddAvailableMissions();
    void ShowRotation();

    Tovak_Mission_Rotation m_xRotation; // written back when the page is accepted
    std::array<Mireo_UnicodeChar, 80> m_wszTitle{};
    Side m_xAvailable, m_xChosen;
    Mireo_Menu_Item_Button* m_pxAccept = nullptr;
};
