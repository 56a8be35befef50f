#pragma once

// The credits run by from the bottom, and begin again at their end. The up and down keys push them for a second.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Mireo_Menu_Item_TextBox;

class Tovak_Menu_Credits : public Tovak_Menu
{
public:
    void Build() override;
    void RefreshItems() override;
    void Update() override;
    void HandleInput( uint32_t uAction ) override;

private:
    void Push( float fLinesPerSecond );

    Mireo_Menu_Item_TextBox* m_pxText = nullptr;
    std::u16string m_xText;
    float m_fPosition = 0.0f; // lines that have run by
    float m_fSpeed = 0.0f;    // lines a second
    float m_fHoldTime = 0.0f; // seconds for which that is the pushed speed
};
