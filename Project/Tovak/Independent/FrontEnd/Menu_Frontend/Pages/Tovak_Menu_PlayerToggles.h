#pragma once

// The cheats of a profile whose name allows them, over a paused local game.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_PlayerToggles : public Tovak_Menu
{
public:
    static constexpr size_t NUMBER_OF_TOGGLES = 5;

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;
    void HandleDataElement( int iData ) override;

private:
    std::array<bool, NUMBER_OF_TOGGLES> m_abToggles = {};
};
