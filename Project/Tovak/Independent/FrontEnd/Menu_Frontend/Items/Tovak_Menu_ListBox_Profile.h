#pragma once

// What there is to say about a profile, in ink on the paper of the profile pages: its name, how far it has got, when it was last
// played, and its fame. It is never selectable.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"

struct Tovak_ProfileData;

class Tovak_Menu_ListBox_Profile : public Tovak_Menu_ListBox
{
public:
    struct Headings // localised text ids
    {
        int m_iName, m_iMission, m_iLastPlayed, m_iFame;
    };

    Tovak_Menu_ListBox_Profile( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize, const Headings& xHeadings );

    void Show( const Tovak_ProfileData& xProfile );

private:
    uint32_t GetRowColour( int iIndex ) const override;
    void AddEntry( int iHeading, const Mireo_UnicodeChar* wszValue );

    Headings m_xHeadings;
};
