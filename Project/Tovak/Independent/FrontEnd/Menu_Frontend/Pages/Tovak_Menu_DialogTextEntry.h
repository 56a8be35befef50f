#pragma once

// Asks for a line of text. Its opener puts the proposal into s_wszText, and finds the answer there when it was accepted.

#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Dialog.h"

class Tovak_Menu_DialogTextEntry : public Tovak_Menu_Dialog
{
public:
    static constexpr size_t MAX_LENGTH = 80;
    using Text = std::array<Mireo_UnicodeChar, MAX_LENGTH + 1>;

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override { s_wszText = m_wszEntry; }
    void OnExit() override;

    static inline Text s_wszText{};

private:
    Text m_wszEntry{};
};
