/*
 * Gives tests a menu page to fill through Add and to step through RunFrames, which lets the player
 * work the menu first and updates the page after it. Test_Counter is a gadget for such a page:
 * HandleData asks IsArrowLive whether a step is allowed, changes the value and shows it through
 * Refresh.
 */
#pragma once

// An empty page with the sample game's font, tiles and texts, and somebody to work it.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_MenuPlayer.h"

class Test_MenuPage
{
public:
    Test_MenuPage()
    {
        Test_LoadSampleFont();
        Mireo_LocalisedText::Initialise( "text\\english.mro", 0 );
        Mireo_Chunk_Loaders::LoadFile( "text\\sm_eng.mro" );
        m_xPage.m_eMenuId = TOVAK_MENU_MAIN;
    }
    ~Test_MenuPage() { Mireo_LocalisedText::Shutdown(); }

    template <class T, class... Args> T& Add( Args&&... xArgs )
    {
        return *m_xPage.m_pxMenu->Add<T>( std::forward<Args>( xArgs )... );
    }

    void RunFrames( int iFrames = 1 )
    {
        for ( int i = 0; i < iFrames; ++i )
        {
            m_xPlayer.RunFrames();
            m_xPage.Update();
        }
    }

    // The order counts: members are made from the top and go from the bottom. The drawing systems
    // are there before the page, and the player is given the page's menu, so the page has to come
    // before it.
    Test_DrawingSystems m_xSystems;
    Tovak_Menu m_xPage;
    Test_MenuPlayer m_xPlayer{ *m_xPage.m_pxMenu };
};

// Counts from 0 to 2.
class Test_Counter : public Tovak_Menu_Gadget
{
public:
    explicit Test_Counter( Mireo_Menu_Item_Text& xText ) : Tovak_Menu_Gadget( &xText ), m_xText( xText ) {}

    // The value is the index itself, so it has to stay from 0 to 2. HandleData sees to that: at 2
    // a step to the next is refused and nothing changes.
    void Refresh() override { m_xText.SetText( std::array{ u"Low", u"Medium", u"High" }[m_iValue] ); }
    Mireo_Menu_Item* GetValueItem() const override { return m_pxItem; }
    bool IsArrowLive( Tovak_Menu_Direction eWay ) const override
    {
        return m_iValue != ( eWay == TOVAK_MENU_DIRECTION_LEFT ? 0 : 2 );
    }

    bool HandleData( int iData ) override
    {
        if ( !IsArrowLive( iData == DATA_NEXT ? TOVAK_MENU_DIRECTION_RIGHT : TOVAK_MENU_DIRECTION_LEFT ) )
            return false;
        m_iValue += iData == DATA_NEXT ? 1 : -1;
        Refresh();
        return true;
    }

    int m_iValue = 0;

private:
    Mireo_Menu_Item_Text& m_xText;
};
