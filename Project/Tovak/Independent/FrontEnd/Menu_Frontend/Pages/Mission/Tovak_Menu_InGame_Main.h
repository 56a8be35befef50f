#pragma once

// The first page over a paused game, and what it shares with the page at a mission's end.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_InGame_Hub : public Tovak_Menu
{
public:
    static void AskToQuit( int iDialog );
    static void QuitAndLeave();

protected:
    enum Element
    {
        ELEMENT_SAVE = 3,
        ELEMENT_LOAD = 4
    };

    void AddRow( Tovak_Menu_Caption xCaption, Tovak_Menu_Operation xOperation ); // below the last
    void AddSaveRow( Tovak_Menu_Caption xCaption ) { AddRow( xCaption, Tovak_Menu_Operation::Data( ELEMENT_SAVE ) ); }
    void AddLoadRow( Tovak_Menu_Caption xCaption );
    void LinkRows(); // as a ring, with the focus on the first

    void GoToSave( Tovak_Menu_Id eSaveMenu ) const;
    void PrepareLoad() const;
    static void AskToRestart( int iDialog );
    static void RestartAndLeave();

    std::vector<Mireo_Menu_Item_Button*> m_apxRows;
};

class Tovak_Menu_InGame_Main : public Tovak_Menu_InGame_Hub
{
public:
    void Build() override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    void AddNetworkRows();
};
