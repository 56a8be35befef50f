#pragma once

// The deeds that earn fame, how often each was done, and the total: of the player whom the summary shows, or of an online score.

#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Page.h"

class Tovak_Menu_Item_Value;
class Tovak_Menu_ListBox;
class Tovak_Menu_ListRow_Award;
struct Tovak_OnlineScore;

class Tovak_Menu_Mission_PointsOfFame : public Tovak_Menu_Mission_Page
{
public:
    using Tovak_Menu_Mission_Page::Tovak_Menu_Mission_Page;

    void Build() override;
    void OnEnter( bool bBack ) override;
    void ExitItems( bool bBack ) override;

    void FillFromRecord( const Tovak_OnlineScore& xScore ); // for the next visit

private:
    Tovak_Menu_ListRow_Award& GetRow( int iRow ) const;

    Tovak_Menu_ListBox* m_pxList = nullptr;
    Tovak_Menu_Item_Value* m_pxTotal = nullptr;
    bool m_bRefresh = true;
};
