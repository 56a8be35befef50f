#pragma once

// The last seconds before a staged game starts, in which its host may still think better of it.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_StartStagedGame : public Tovak_Menu
{
public:
    void Build() override;
    void RefreshItems() override;
    void Update() override;

private:
    float m_fSecondsLeft = 0.0f;
};
