#pragma once

// The last page before a local game: a preset, or the player's own value for each part of the difficulty; then Start. Before a
// profile's first mission the tutorial movie plays.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Game/Tovak_Difficulty_Options.h"

// The values without a layout. They come from the game that was last started, and go into the layer's options.
class Tovak_Menu_DifficultyBase : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;
    void OnAccept() override;

protected:
    Tovak_Difficulty_Options m_xValues; // its player level is the preset
};

class Tovak_Menu_Difficulty : public Tovak_Menu_DifficultyBase
{
public:
    void Build() override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    Tovak_Menu_Elements BuildRows();
    void Start();
};
