#pragma once

// Lets arrows move the selection of a list box.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"

class Mireo_Menu_ListBox;

class Tovak_Menu_Gadget_List : public Tovak_Menu_Gadget
{
public:
    explicit Tovak_Menu_Gadget_List( Mireo_Menu_ListBox& xList );

    bool HandleData( int iData ) override;

private:
    Mireo_Menu_ListBox& m_xList;
};
