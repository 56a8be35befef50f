// Pages with every kind of item, drawn at three sizes. VANTAR_PICTURES keeps the pictures.

#include "Core/Mireo_Time_System.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ImageButton.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "Interface/Mireo_Cursor.h"
#include "Menus/Mireo_Menu_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Support/Test_Render.h"
#include "Test_MenuPage.h"

namespace
{
using System = Tovak_Menu_System;
using Vector = Mireo_Vector_2;

void BuildButtonsPage( Test_MenuPage& xTest )
{
    Tovak_Menu& xPage = xTest.m_xPage;
    System::AddTitle( xPage );
    System::AddOnlineLogo( xPage );
    for ( int iRow = 1; iRow <= 2; ++iRow )
        System::StyleButtonText( xTest.Add<Mireo_Menu_Item_Button>(), xPage, iRow, STYLE_FRAME );

    for ( int iRow = 5; iRow <= 6; ++iRow )
    {
        auto& xGadget = *xPage.AddGadget<Test_Counter>( xTest.Add<Mireo_Menu_Item_Text>() );
        // Row 5 starts at 0 and row 6 at 1, so IsArrowLive refuses the left arrow of the first,
        // while both arrows of the second are live.
        xGadget.m_iValue = iRow - 5;
        System::SetUpButtonGadget( xGadget, xPage, iRow, STYLE_COMPACT | STYLE_TWO_COLUMNS | STYLE_FRAME );
        System::CreateGadgetArrows( xGadget, xPage, 0.1f );
    }

    Tovak_Menu_Item_TextEntry* const apxEntries[] = { Tovak_Menu_Item_TextEntry::Create( *xPage.m_pxMenu ),
                                                      Tovak_Menu_Item_PasswordEntry::Create( *xPage.m_pxMenu ) };
    // fY belongs to the loop's own first part and so lasts from one entry to the next: the boxes
    // are centred on 0.5 and 0.55. At 0.044 high, the first ends at 0.522 and the second begins at
    // 0.528.
    for ( float fY = 0.5f; Tovak_Menu_Item_TextEntry * pxEntry : apxEntries )
    {
        System::StyleText( *pxEntry, TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_RIGHT );
        pxEntry->SetText( u"Ann Gyllenjap" );
        pxEntry->SetExtents( { 0.3f, fY - 0.022f, 0.8f, fY + 0.022f } );
        pxEntry->PlaceCaret( 3, 1.0f / 256, 10.0f / 256, true );
        fY += 0.05f;
    }

    auto& xStory = *Tovak_Menu_Item_MultiLineEntry::Create( *xPage.m_pxMenu );
    System::StyleTextBox( xStory );
    xStory.SetTextSize( 1.0f );
    xStory.m_xPosition = { 0.2f, 0.6f };
    xStory.SetBoxSize( 0.6f, 0.13f );
    xStory.SetText(
        u"The village lies two kilometres east of the river. Reach the bell tower before dawn, and keep off the well-lit "
        u"square: a patrol crosses it every few minutes.\nWind from the left carries a bullet about a hand's breadth at "
        u"three hundred metres.\nHold your breath, and fire between two beats.\nThen move." );
    xStory.PlaceCaret( 75, 1.0f / 256, 8.0f / 256, true );
    System::AddTextAreaScrollBar( xPage, xStory );
    // The frame reaches from 0.33 to 0.78 of the height, around the entries and the story, and is
    // added after them. Check still looks for their letters in the picture, so the frame must not
    // cover them just because it came later.
    xTest.Add<Tovak_Menu_Item_Frame>( Vector{ 0.1f, 0.33f }, Vector{ 0.8f, 0.45f } );

    System::CreateMenuTitle( xPage );
    xPage.m_pxHelpText->SetText( u"A line of help about the selected button" );
    System::CreateStandardButton( xPage, STANDARD_BUTTON_BACK );
    System::CreateStandardButton( xPage, STANDARD_BUTTON_OK );
    System::CreatePositionedButton( xPage, BUTTON_POSITION_CENTRE_LEFT, TOVAK_MENU_OP_NEXT, u"New profile" );
    System::CreatePositionedButton( xPage, BUTTON_POSITION_CENTRE_RIGHT, TOVAK_MENU_OP_NEXT, u"Delete" );
}

void BuildListsPage( Test_MenuPage& xTest )
{
    auto& xSlots = xTest.Add<Tovak_Menu_ListBox_Ruled>( Vector{ 0.1f, 0.24f }, Vector{ 0.8f, 0.2f }, 1.0f );
    xSlots.AddRow<Tovak_Menu_ListRow_Mission>()->Set( 8, { 2026, 11, 25, 6, 13, 5, 0 } );
    xSlots.AddRow<Tovak_Menu_ListRow_Mission>()->SetEmpty();
    xSlots.AddRow<Tovak_Menu_ListRow_Pair>()->SetMission( 8, 1250 );
    auto& xTime = *xSlots.AddRow<Tovak_Menu_ListRow_Time>();
    xTime.SetName( u"Time spent lying in the wet grass behind the mill, waiting" );
    xTime.SetTime( 3725, true );
    xTest.Add<Tovak_Menu_Item_Frame>( Vector{ 0.05f, 0.12f }, Vector{ 0.9f, 0.4f } );

    auto& xServers = xTest.Add<Tovak_Menu_ListBox_Divided>( Vector{ 0.1f, 0.55f }, Vector{ 0.785f, 0.15f } );
    xServers.m_bFiveColumns = xServers.m_bAlwaysShowSelection = true;
    // The first number climbs from 30 to 305 in steps of 25. The second goes from 0 to 7 and then
    // from 0 to 3, so it stays below the 8 that follows it.
    for ( int i = 0; i < 12; ++i )
        xServers.AddRow<Tovak_Menu_ListRow_Server>()->Set( u"Ann's game", 30 + 25 * i, i % 8, 8, "The village", "Teams" );
    System::AddListScrollBar( xTest.m_xPage, xServers );
    // Neither colour has more than 0x20 of green, far below the 0x78 that Check asks for, so the
    // panel's own colour can't make up for a text that is missing.
    xTest.Add<Tovak_Menu_Item_Frame>( Vector{ 0.05f, 0.5f }, Vector{ 0.9f, 0.25f } ).SetBackground( 0xAF002000, 0xAF200000 );

    auto& xHeading = xTest.Add<Tovak_Menu_Item_ImageButton>();
    xHeading.SetRectangle( { 0.1f, 0.76f }, { 0.24f, 0.05f } );
    xHeading.SetColours( TOVAK_MENU_COLOUR_BLACK, TOVAK_MENU_COLOUR_BLACK, TOVAK_MENU_COLOUR_BLACK );
    xHeading.SetCaption( u"Player" );
    // The caption's box is taken from the item's extents, so the rectangle has to be set first. It
    // ends at 0.76 + 0.05 = 0.81, just where the list of players begins.
    xHeading.SetCaptionBox( xHeading.GetExtents() );
    auto& xPlayers = xTest.Add<Tovak_Menu_ListBox_Shaded>( Vector{ 0.1f, 0.81f }, Vector{ 0.8f, 0.12f } );
    xPlayers.m_bAlwaysShowSelection = true;
    for ( const Mireo_UnicodeChar* wszName : { u"Ann", u"Bjarne" } )
        xPlayers.AddRow<Tovak_Menu_ListRow_Summary>()->Set( wszName, u"North", 3, 450, 80 );
}

// The backdrop covers the whole screen and has to go first; the menu comes over it, and the
// pointer over both.
void DrawPage( int iBackdrop )
{
    Mireo_PlatformRender::BeginFrame();
    Mireo_Menu_Screen::DrawRectangle( { 0.0f, 0.0f, 1.0f, 1.0f }, TOVAK_MENU_COLOUR_WHITE, iBackdrop );
    Mireo_Menu_System::RenderCurrentMenu();
    Mireo_Cursor::Draw();
    Mireo_PlatformRender::EndFrame();
}

// The brightest green of what the pointer finds the item in.
uint32_t GetBrightest( const Test_Picture& xPicture, const Mireo_Menu_Item& xItem )
{
    // Shares of the screen become pixels by cutting off the fraction: 0.478 of 480 is 229.44 and
    // gives 229. Nothing is clamped to the picture, so the item has to lie between 0 and 1.
    const auto fnPixel = []( float fShare, int iPixels ) { return static_cast<int>( fShare * static_cast<float>( iPixels ) ); };
    const auto [fLeft, fTop, fRight, fBottom] = xItem.GetExtents();
    uint32_t uBrightest = 0;
    for ( int iY = fnPixel( fTop, xPicture.m_iHeight ); iY < fnPixel( fBottom, xPicture.m_iHeight ); ++iY )
    {
        // The shift binds tighter than the mask, so this takes bits 8 to 15: 0x00FF8040 gives
        // 0x80.
        for ( int iX = fnPixel( fLeft, xPicture.m_iWidth ); iX < fnPixel( fRight, xPicture.m_iWidth ); ++iX )
            uBrightest = std::max( uBrightest, xPicture.At( iX, iY ) >> 8 & 0xFF );
    }
    return uBrightest;
}

class MenuLook : public testing::TestWithParam<std::pair<int, int>>
{
protected:
    // Every text shows in front of its panel, and a frame allocates nothing.
    static void Check( const std::string& xName, void ( *pfnBuild )( Test_MenuPage& ) )
    {
        // The window is made before the page and, as locals go in reverse order, is still there
        // when the page is taken down.
        const Test_RenderWindow xWindow( GetParam().first, GetParam().second );
        Test_MenuPage xTest;
        const int iBackdrop = Mireo_TextureManagement::FindOrAddTexture( "\\splash\\oldmenu1.dds", MIREO_TEXTURE_GROUP_DEFAULT );
        Mireo_Cursor::Initialise();
        Mireo_Cursor::SetShape( MireoCursor_Arrow );
        pfnBuild( xTest );
        xTest.RunFrames( 15 ); // out of the darkest part of the pulse
        DrawPage( iBackdrop ); // the first frame builds the device's programs

        // Counted only now, so that what the first frames build once is left out. One more step
        // and one more drawing must leave the number as it is; whatever is put between here and
        // the comparison counts too.
        const uint64_t uAllocations = Test_CountAllocations();
        xTest.RunFrames();
        DrawPage( iBackdrop );
        EXPECT_EQ( Test_CountAllocations(), uAllocations );

        const Test_Picture xPicture = Test_Picture::FromScreen();
        // The width alone tells the sizes apart, as in buttons-640 and buttons-1920, so two sizes
        // of one width would share a name.
        Test_KeepPicture( xPicture, xName + "-" + std::to_string( GetParam().first ) );
        for ( const auto& pxItem : xTest.m_xPage.m_pxMenu->GetItems() )
        {
            const auto* pxText = dynamic_cast<const Mireo_Menu_Item_Text*>( pxItem.get() );
            // An item that isn't a text gives null here, and an empty text has no letters that
            // could be bright; both are passed over.
            if ( pxText && *pxText->GetText() )
            {
                EXPECT_GT( GetBrightest( xPicture, *pxText ), 0x78u ) << testing::PrintToString( pxText->GetText() );
            }
        }
    }
};

TEST_P( MenuLook, ButtonsAndEntries )
{
    Check( "buttons", BuildButtonsPage );
}

TEST_P( MenuLook, Lists )
{
    Check( "lists", BuildListsPage );
}

INSTANTIATE_TEST_SUITE_P( Screens, MenuLook,
                          testing::Values( std::pair{ 640, 480 }, std::pair{ 1024, 768 }, std::pair{ 1920, 1080 } ) );
}
