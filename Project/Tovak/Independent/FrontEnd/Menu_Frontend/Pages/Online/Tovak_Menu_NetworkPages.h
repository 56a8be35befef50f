#pragma once

// Where a network game begins: host one or join one. Also two pages that no road leads to.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

// A title and buttons, by the page's id.
class Tovak_Menu_NetworkPage : public Tovak_Menu
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
};

// Starts a game for two on a split screen.
class Tovak_Menu_NetworkStart : public Tovak_Menu_NetworkPage
{
public:
    void OnAccept() override;
};
