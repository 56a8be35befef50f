#pragma once

// Lies between choosing a profile and choosing a mission. Without a connection there is nothing to ask, and it passes on.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_OnlineAccount : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;
    bool IsTransit() const override { return true; }
};
