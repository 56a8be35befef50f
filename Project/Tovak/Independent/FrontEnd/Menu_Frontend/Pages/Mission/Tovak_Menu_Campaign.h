#pragma once

// A short way into a single-player game: continue, or load. The main menu doesn't offer it.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Campaign : public Tovak_Menu
{
public:
    void Build() override;
    void OnAccept() override;
};

class Tovak_Menu_Continue : public Tovak_Menu
{
public:
    void Build() override;
};
