#pragma once

// The rows of the game's list boxes. Each keeps copies of its texts, and draws them in columns at fixed shares of the list's
// width. A row is as many lines high as its highest column.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Menus/Mireo_Menu_List.h"
#include "Network/Mireo_NetAddress.h"

#include <span>

class Tovak_PointsOfFame;
struct Mireo_TimeAndDate;

// One text across the whole list.
class Tovak_Menu_ListRow_Text : public Mireo_Menu_ListRow
{
public:
    explicit Tovak_Menu_ListRow_Text( const Mireo_UnicodeChar* wszText = nullptr ) { SetText( wszText ); }

    void SetText( const Mireo_UnicodeChar* wszText ) { m_xText.Set( wszText ); }
    const Mireo_UnicodeChar* GetText() const { return m_xText.Get(); }

    void Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour ) override;
    int GetLineCount( const Mireo_ScreenRectangle& xListBox ) const override;

    Tovak_Menu_Cell m_xText;
    float m_fSize = TOVAK_MENU_TEXT_SIZE_LIST;
    int m_iFormat = TOVAK_MENU_FORMAT_TOP_LEFT;
    bool m_bShadow = false;
    int m_iValue = -1; // the page's own

private:
    Tovak_Menu_Cell::Style GetStyle() const;
};

// The base of rows with several texts.
class Tovak_Menu_ListRow_Columns : public Mireo_Menu_ListRow
{
public:
    static constexpr size_t MAX_COLUMNS = 5;

    struct Layout
    {
        std::span<const float> m_afStops; // shares of the list's width; one more than there are columns
        float m_fInset;                   // at each side of a column
        std::array<int, MAX_COLUMNS> m_aiFormats;
        float m_fSize;
        Mireo_Vector_2 m_xShadowOffset{};
        uint32_t m_uSeparatorColour = 0; // of the line under the row; 0: none
    };

    void Clear() { m_axColumns = {}; }
    const Mireo_UnicodeChar* GetText( size_t uColumn ) const { return m_axColumns[uColumn].Get(); }

    void Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour ) override;
    int GetLineCount( const Mireo_ScreenRectangle& xListBox ) const override;

protected:
    explicit Tovak_Menu_ListRow_Columns( const Layout& xLayout ) : m_xLayout( xLayout ) {}

    static void DrawColumn( const Tovak_Menu_Cell& xText, size_t uColumn, const Layout& xLayout,
                            const Mireo_ScreenRectangle& xBox, uint32_t uColour );

    std::array<Tovak_Menu_Cell, MAX_COLUMNS> m_axColumns;

private:
    const Layout& m_xLayout;
};

// A save slot: the mission, and when it was saved.
class Tovak_Menu_ListRow_Mission : public Tovak_Menu_ListRow_Columns
{
public:
    Tovak_Menu_ListRow_Mission();

    void Set( int eMission, const Mireo_TimeAndDate& xSaved, bool bQuickSave = false );
    void SetEmpty();
};

// A name and a value.
class Tovak_Menu_ListRow_Pair : public Tovak_Menu_ListRow_Columns
{
public:
    Tovak_Menu_ListRow_Pair();

    void Set( const Mireo_UnicodeChar* wszName, int iValue );
    void SetMission( int eMission, int iValue );              // named by its operation's title
    void SetOperation( int iOperation, const char* szValue ); // one that no mission has changes nothing

    int m_iID = -1; // the mission or the operation that it was last set from
};

// Points of fame: the event, how often at how many points, and the sum.
class Tovak_Menu_ListRow_Award : public Tovak_Menu_ListRow_Columns
{
public:
    Tovak_Menu_ListRow_Award();

    void Set( const Tovak_PointsOfFame& xRecord, int eEvent );
    void Set( int eEvent, const char* szTotal, int iDifficultyPoints ); // from a score table, which has only the sum
};

// A name, and a number or a time.
class Tovak_Menu_ListRow_Time : public Tovak_Menu_ListRow_Columns
{
public:
    Tovak_Menu_ListRow_Time();

    void SetName( const Mireo_UnicodeChar* wszName ) { m_axColumns[0].Set( wszName ); }
    void SetTime( int iSeconds, bool bAsClock );
};

// A game that can be joined. With the list's layout flag it shows all five columns, else the first three.
class Tovak_Menu_ListRow_Server : public Tovak_Menu_ListRow_Columns
{
public:
    static constexpr float WIDE_STOPS[] = { 0.0f, 0.31f, 0.44f, 0.56f, 0.89f, 1.0f };
    static constexpr float NARROW_STOPS[] = { 0.01f, 0.5f, 0.74f, 0.99f };
    static constexpr float INSET = 0.0025f;

    Tovak_Menu_ListRow_Server();

    void Set( const Mireo_UnicodeChar* wszName, int iPing, int iPlayers, int iMaxPlayers, const Mireo_UnicodeChar* wszMap,
              const Mireo_UnicodeChar* wszMode );
    void Set( const Mireo_UnicodeChar* wszName, int iPing, int iPlayers, int iMaxPlayers, const char* szMap, const char* szMode );

    void Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour ) override;
    void Activate() override { m_bSelected = !m_bSelected; }
    int GetLineCount( const Mireo_ScreenRectangle& ) const override { return 1; }

    int m_iServer = -1; // in the browser's list
    Mireo_NetAddress m_xAddress;
    int m_iPing = 0; // milliseconds
    bool m_bPingKnown = true;
    bool m_bSelected = false;
};

// A player in a server's details: his name, team, points, deaths and ping.
class Tovak_Menu_ListRow_Summary : public Tovak_Menu_ListRow_Columns
{
public:
    static constexpr float STOPS[] = { 0.01f, 0.3f, 0.475f, 0.65f, 0.825f, 0.99f };

    Tovak_Menu_ListRow_Summary();

    void Set( const Mireo_UnicodeChar* wszName, const Mireo_UnicodeChar* wszTeam, int iPoints, int iDeaths, int iPing );
};
