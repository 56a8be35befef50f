#pragma once

// The list on the briefing screen's intel page: a line for each objective that is shown, and a last one that leads out. It is the
// engine's current menu for as long as it lives. The world stands still meanwhile, so the objectives stay what they are.

#include "Menus/Mireo_Menu.h"

class Mireo_Menu_Item_Button;
struct Tovak_Mission_Objective;

inline constexpr int TOVAK_MAX_VISIBLE_OBJECTIVES = 8;

inline constexpr uint32_t TOVAK_BRIEFING_INK = 0xFF725E53;
inline constexpr float TOVAK_BRIEFING_TEXT_SIZE = 1.1f; // times the menus' text scale

class Tovak_Briefing_Objectives
{
public:
    // What outlasts the list. The player's choice holds until another objective becomes the first that is open.
    struct Choice
    {
        std::optional<uint32_t> m_uSelectedGuid;
        int m_iFirstOpenLine = -1;
    };

    struct Line
    {
        const Tovak_Mission_Objective* m_pxObjective;
        Mireo_Menu_Item_Button* m_pxItem = nullptr;
        Mireo_UnicodeChar m_wszLabel[24] = {};
        Mireo_UnicodeChar m_wszFailed[128] = {}; // in place of its description
    };

    explicit Tovak_Briefing_Objectives( Choice& xChoice );

    void NoteFocus(); // the line that has it becomes the choice

    std::span<const Line> GetLines() const { return m_axLines; }
    bool IsFocused( const Line& xLine ) const;
    const Tovak_Mission_Objective* GetSelected() const; // null when none is listed
    const Mireo_UnicodeChar* GetFocusedText() const;
    static float GetLineY( int iLine );

private:
    void ListObjectives();
    void Choose();
    void AddItems();
    Mireo_Menu_Item_Button* AddItem( const Mireo_UnicodeChar* wszText, int iLine );

    Choice& m_xChoice;
    std::vector<Line> m_axLines;
    Mireo_Menu m_xMenu;
};
