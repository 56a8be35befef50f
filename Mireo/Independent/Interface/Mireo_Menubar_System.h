#pragma once

// The menus along the top of the tool interface. The bar opens when the pointer reaches the top row, and closes at a click
// elsewhere. Each owner of menus has a section of it. Mireo_Interface runs it.

#include <functional>
#include <string>
#include <vector>

inline constexpr int MIREO_MAX_NO_OF_MENUBAR_SECTIONS = 10;

struct Mireo_Menubar_Menu
{
    struct Entry // any of its functions may be missing
    {
        std::string m_xName;
        std::function<void()> m_fnAction = {};
        std::function<bool()> m_fnIsEnabled = {};
        std::function<bool()> m_fnIsChecked = {};
    };

    std::string m_xTitle;
    std::vector<Entry> m_axEntries = {};
};

class Mireo_Menubar_System
{
public:
    static void Reset();

    static int ReserveSection(); // reported and MIREO_INVALID_HANDLE when all are taken

    // Null for a bad handle, which is reported. Menus stay where they are until Reset.
    static Mireo_Menubar_Menu* AddMenu( int iSection, std::string xTitle );
    static Mireo_Menubar_Menu* FindMenu( int iSection, std::string_view xTitle ); // in any case

    static void Update();
    static void Render();
    static bool IsOpen();
};
