// Making and styling the items that most pages have.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_ScrollBar.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Arrow.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ButtonBar.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ScrollBar.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_ListBox.h"
#include "Menus/Mireo_Menu_ScrollList.h"
#include "Rendering/Mireo_TextureManagement.h"

namespace
{
// Builds the common items of a page and gives them their look and place. An item is added to the
// page's Mireo menu, which owns it, so the pointers returned are only lent. The helpers work in
// layers: StyleText sets a full default look, and the more special ones call it first and then
// override parts of it, so the order of the calls matters. Gadgets join one or two text items with
// arrows, and scroll bars are gadgets with an arrow at each end. Positions and sizes are fractions
// of the screen.
constexpr Mireo_Vector_2 TITLE_POSITION = { 0.5f, 0.1f };
constexpr Mireo_Vector_2 HELP_LINE_POSITION = { 0.1f, 0.8f };
constexpr Mireo_Vector_2 SECOND_HELP_LINE_POSITION = { 0.1f, 0.73f };
constexpr float BOTTOM_LINE_Y = 0.86f;

// An arrow's size follows from the height of its item: for an item 0.04 high it is 0.036 high and
// about 0.017 wide.
constexpr float ARROW_HEIGHT_PER_ITEM = 0.9f;
constexpr float ARROW_WIDTH_PER_HEIGHT = 0.47555557f;
constexpr float ARROW_GAP = 0.01f;
constexpr float SCROLL_BAR_WIDTH = 0.015f;

constexpr const char* ONLINE_LOGO_TEXTURE = "\\frontend\\gamespy.dds";
constexpr Mireo_Vector_2 ONLINE_LOGO_POSITION = { 0.05f, 0.04f };
constexpr Mireo_Vector_2 ONLINE_LOGO_SIZE = { 0.06f, 0.08f };

// One place on the bottom line, which all the places share at BOTTOM_LINE_Y. The two outer centred
// places lie 0.11 to either side of the middle one, so that a pair of buttons stands evenly about
// 0.5.
struct Tovak_Menu_BottomPlace
{
    // Whether this is the left end, the right end or the middle of the caption depends on
    // m_iFormat: a caption at 0.9 is aligned right and grows towards the left.
    float m_fX;
    int m_iFormat;
};

struct Tovak_Menu_StandardButtonInfo
{
    Tovak_Menu_ButtonPosition m_ePosition;
    Tovak_Menu_Op m_eOperation;
};

// clang-format off
constexpr Tovak_Menu_BottomPlace s_axBottomPlaces[BUTTON_POSITION_COUNT] =
{
    { 0.1f,  TOVAK_MENU_FORMAT_TOP_LEFT },
    { 0.9f,  TOVAK_MENU_FORMAT_TOP_RIGHT },
    { 0.5f,  TOVAK_MENU_FORMAT_TOP_CENTRE },
    { 0.39f, TOVAK_MENU_FORMAT_TOP_CENTRE },
    { 0.61f, TOVAK_MENU_FORMAT_TOP_CENTRE },
};

// Indexed by Tovak_Menu_StandardButton, so the rows must keep the order of that enum. Captions
// don't come from here but from the text system, under the same index.
constexpr Tovak_Menu_StandardButtonInfo s_axStandardButtons[STANDARD_BUTTON_COUNT] =
{
    { BUTTON_POSITION_LEFT,  TOVAK_MENU_OP_LEAVE_ALL },  // quit
    { BUTTON_POSITION_LEFT,  TOVAK_MENU_OP_BACK },       // cancel
    { BUTTON_POSITION_LEFT,  TOVAK_MENU_OP_BACK },       // back
    { BUTTON_POSITION_RIGHT, TOVAK_MENU_OP_NEXT },       // accept
    { BUTTON_POSITION_RIGHT, TOVAK_MENU_OP_NEXT },       // next
    { BUTTON_POSITION_RIGHT, TOVAK_MENU_OP_ACCEPT_ALL }, // start
    { BUTTON_POSITION_RIGHT, TOVAK_MENU_OP_ACCEPT_ALL }, // join
    { BUTTON_POSITION_RIGHT, TOVAK_MENU_OP_NEXT },       // OK
    { BUTTON_POSITION_RIGHT, TOVAK_MENU_OP_NEXT },       // yes
    { BUTTON_POSITION_LEFT,  TOVAK_MENU_OP_BACK },       // no
};
// clang-format on

template <class Item> void GiveMenuColours( Item& xItem )
{
    xItem.SetColours( TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_HIGHLIGHTED, TOVAK_MENU_COLOUR_WHITE );
    xItem.SetFlashing( true, true, TOVAK_MENU_FLASH_SECONDS );
}

// With the same colour in all three slots the item looks alike whichever of them is in use. Call
// it after StyleText, which would put the menu colours back.
void MakeWhite( Mireo_Menu_Item_Text& xItem )
{
    xItem.SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE );
}

Tovak_Menu_Item_Arrow* AddArrow( Tovak_Menu& xMenu, Tovak_Menu_Gadget& xGadget, Tovak_Menu_Direction eDirection, int iData,
                                 const Mireo_ScreenRectangle& xPlace )
{
    auto* pxArrow = xMenu.m_pxMenu->Add<Tovak_Menu_Item_Arrow>( xGadget, eDirection, iData );
    pxArrow->SetExtents( xPlace );
    pxArrow->m_bFollowOwner = true;
    GiveMenuColours( *pxArrow );
    // There is one slot for each direction, so a second arrow in the same direction takes the
    // place of the first in the gadget, though both stay on the page.
    xGadget.m_apxArrows[eDirection] = pxArrow;
    return pxArrow;
}

// Arrows above and below are centred on the item's position and as wide as fWidth; those at the
// sides keep the shape of the arrow and stand ARROW_GAP away from the text. bCentred says how the
// item hangs on its position: by its top centre when true, by the middle of its right end when
// false. It matters only for the arrows at the sides.
Mireo_ScreenRectangle GetArrowPlace( const Mireo_Menu_Item& xItem, Tovak_Menu_Direction eDirection, float fWidth, bool bCentred )
{
    const float fHeight = ARROW_HEIGHT_PER_ITEM * xItem.GetHeight();
    if ( eDirection == TOVAK_MENU_DIRECTION_UP || eDirection == TOVAK_MENU_DIRECTION_DOWN )
    {
        // Leaves one arrow height free between the two. With fHeight 0.036 the upper arrow reaches
        // from 0.054 to 0.018 above the position, and the lower one mirrors it.
        const float fY = eDirection == TOVAK_MENU_DIRECTION_UP ? -1.5f * fHeight : 0.5f * fHeight;
        return Mireo_Menu_Screen::Box( xItem.m_xPosition + Mireo_Vector_2{ -fWidth / 2, fY }, { fWidth, fHeight } );
    }

    const Mireo_Vector_2 xSize = { ARROW_WIDTH_PER_HEIGHT * fHeight, fHeight };
    const float fItemRight = bCentred ? fWidth / 2 : 0.0f;
    // For a right-aligned item at x 0.8 with fWidth 0.2, the right arrow begins at 0.81. The left
    // arrow ends at 0.59, which is the gap before the text's left end at 0.6, and so begins its
    // own width further left.
    const float fX =
        eDirection == TOVAK_MENU_DIRECTION_RIGHT ? fItemRight + ARROW_GAP : fItemRight - fWidth - ARROW_GAP - xSize.x;
    return Mireo_Menu_Screen::Box( xItem.m_xPosition + Mireo_Vector_2{ fX, bCentred ? 0.0f : -fHeight / 2 }, xSize );
}

// At the right edge of what it serves, and with its arrows as high as that.
Tovak_Menu_Gadget* AddScrollBarBeside( Tovak_Menu& xMenu, Tovak_Menu_Item_ScrollBar& xBar, Mireo_Menu_Item& xServed )
{
    xBar.m_pxLeft = &xServed; // so that the keys lead away from it again
    // The bar is shortened by its own width at both ends, because SetUpScrollBar puts the arrows
    // outside it. Beside a list from 0.3 to 0.7 the bar reaches from 0.315 to 0.685, and the
    // arrows fill the 0.015 left over at the top and the bottom.
    return Tovak_Menu_System::SetUpScrollBar( xMenu, xBar,
                                              xServed.m_xPosition + Mireo_Vector_2{ xServed.GetWidth(), SCROLL_BAR_WIDTH },
                                              { SCROLL_BAR_WIDTH, xServed.GetHeight() - 2 * SCROLL_BAR_WIDTH } );
}

// Stretches the label's area over both columns, so that a click anywhere between label and value
// counts. Top and bottom are kept from the present extents, so the label needs its text, size and
// row beforehand.
void SetClickableSpan( Mireo_Menu_Item& xLabel, float fMargin )
{
    const Mireo_ScreenRectangle xExtents = xLabel.GetExtents();
    xLabel.SetExtents(
        { TOVAK_MENU_COLUMN_LABELS - fMargin, xExtents.m_fTop, TOVAK_MENU_COLUMN_VALUES + fMargin, xExtents.m_fBottom } );
}
}

// ---- Texts ----

void Tovak_Menu_System::StyleText( Mireo_Menu_Item_Text& xItem, float fSize, int iFormat )
{
    xItem.SetFont( TOVAK_MENU_FONT );
    xItem.SetTextSize( fSize );
    xItem.SetTextFormat( iFormat );
    xItem.SetShadow( true, TOVAK_MENU_COLOUR_BLACK, TOVAK_MENU_SHADOW_OFFSET.x, TOVAK_MENU_SHADOW_OFFSET.y );
    GiveMenuColours( xItem );
}

Mireo_Menu_Item_Text* Tovak_Menu_System::AddText( Tovak_Menu& xMenu, const Mireo_UnicodeChar* wszText,
                                                  const Mireo_Vector_2& xPosition, float fSize, int iFormat )
{
    auto* pxItem = xMenu.m_pxMenu->Add<Mireo_Menu_Item_Text>();
    StyleText( *pxItem, fSize, iFormat );
    pxItem->SetText( wszText );
    pxItem->m_xPosition = xPosition;
    // Plain texts are passed over when the selection moves; a caller that wants a button has to
    // change this.
    pxItem->m_bSelectable = false;
    return pxItem;
}

Mireo_Menu_Item_Text* Tovak_Menu_System::AddTitle( Tovak_Menu& xMenu )
{
    auto* pxTitle = xMenu.m_pxMenu->Add<Mireo_Menu_Item_Text>();
    StyleMenuTitle( *pxTitle, xMenu );
    return pxTitle;
}

void Tovak_Menu_System::StyleMenuTitle( Mireo_Menu_Item_Text& xItem, const Tovak_Menu& xMenu )
{
    StyleText( xItem, TOVAK_MENU_TEXT_SIZE_TITLE, TOVAK_MENU_FORMAT_CENTRE );
    MakeWhite( xItem );
    // Text 0 of a menu is its title. The rows of a page therefore count from 1 when they use their
    // row number as the text number.
    xItem.SetText( Tovak_Menu_Text_System::GetMenuText( xMenu.m_eMenuId, 0 ) );
    xItem.m_xPosition = TITLE_POSITION;
    xItem.m_bSelectable = false;
}

// Adds no title, which is the work of AddTitle, but the empty help line near the foot of the page.
// The main menu gets a second one just above it, at 0.73 against 0.8. The page keeps pointers to
// them, so that the texts can be set later.
void Tovak_Menu_System::CreateMenuTitle( Tovak_Menu& xMenu )
{
    const auto fnAddLine = [&]( const Mireo_Vector_2& xPosition ) {
        return AddText( xMenu, u"", xPosition, TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_LEFT );
    };
    xMenu.m_pxHelpText = fnAddLine( HELP_LINE_POSITION );
    if ( xMenu.m_eMenuId == TOVAK_MENU_MAIN )
        xMenu.m_pxHelpText2 = fnAddLine( SECOND_HELP_LINE_POSITION );
}

void Tovak_Menu_System::StyleTextBox( Mireo_Menu_Item_TextBox& xItem )
{
    StyleText( xItem, TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
    // Takes back the flashing that StyleText has just switched on, so it must come after it.
    xItem.SetFlashing( false, false, 1.0f );
    xItem.SetLineSpacing( 1.0f );
}

Mireo_Menu_Item_TextBox* Tovak_Menu_System::AddMessage( Tovak_Menu& xMenu, const Mireo_UnicodeChar* wszText,
                                                        const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
{
    auto* pxBox = xMenu.m_pxMenu->Add<Mireo_Menu_Item_TextBox>();
    StyleTextBox( *pxBox );
    MakeWhite( *pxBox );
    // Size and format replace those from StyleTextBox. The text now hangs from the top centre of
    // its box, so a short message begins at the same height as a long one.
    pxBox->SetTextSize( TOVAK_MENU_TEXT_SIZE_COMPACT );
    pxBox->SetTextFormat( TOVAK_MENU_FORMAT_TOP_CENTRE );
    pxBox->SetText( wszText );
    pxBox->SetBoxSize( xSize.x, xSize.y );
    pxBox->m_xPosition = xPosition;
    pxBox->m_bSelectable = false;
    return pxBox;
}

void Tovak_Menu_System::AddStrip( Tovak_Menu& xMenu, const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize,
                                  uint32_t uColour )
{
    auto* pxStrip = xMenu.m_pxMenu->Add<Mireo_Menu_Item_Sprite>();
    pxStrip->SetRectangle( xPosition, xSize );
    // The same colour in all slots keeps the strip from changing with the state of the item.
    pxStrip->SetColours( uColour, uColour, uColour );
    pxStrip->m_bSelectable = false;
}

// ---- Buttons ----

void Tovak_Menu_System::StyleButtonText( Mireo_Menu_Item_Text& xItem, Tovak_Menu& xMenu, int iRow, unsigned int uStyle )
{
    // Text number and row are the same here. Use StyleListText where they differ, as when a row
    // has been left out and the later ones move up.
    StyleListText( xItem, xMenu, iRow, iRow, uStyle );
}

void Tovak_Menu_System::StyleListText( Mireo_Menu_Item_Text& xItem, Tovak_Menu& xMenu, int iText, int iRow, unsigned int uStyle )
{
    const bool bCompact = uStyle & STYLE_COMPACT;
    StyleText( xItem, bCompact ? TOVAK_MENU_TEXT_SIZE_COMPACT : TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
    // Small and white both mean small text without a shadow, and this overrides the compact size
    // set above. The compact flag still decides the row spacing below, so compact and small
    // together give small text on compact rows.
    if ( uStyle & ( STYLE_SMALL | STYLE_WHITE ) )
    {
        xItem.SetTextSize( TOVAK_MENU_TEXT_SIZE_SMALL );
        xItem.SetShadow( false );
    }
    if ( uStyle & STYLE_WHITE )
        MakeWhite( xItem );

    xItem.SetText( Tovak_Menu_Text_System::GetMenuText( xMenu.m_eMenuId, iText ) );
    xItem.m_xPosition = { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( iRow, bCompact ) };
    if ( uStyle & STYLE_FRAME )
        CreateButtonFrame( xItem, xMenu, TOVAK_MENU_BAR_COLUMN );
}

Tovak_Menu_Item_Button* Tovak_Menu_System::CreateStandardButton( Tovak_Menu& xMenu, Tovak_Menu_StandardButton eType, bool bFrame )
{
    // An unknown type becomes a back button, which also keeps the index into s_axStandardButtons
    // within the table.
    if ( !MIREO_VERIFY( eType >= 0 && eType < STANDARD_BUTTON_COUNT, "Unhandled Standard type!" ) )
        eType = STANDARD_BUTTON_BACK;
    return CreatePositionedButton( xMenu, s_axStandardButtons[eType].m_ePosition, s_axStandardButtons[eType].m_eOperation,
                                   Tovak_Menu_Text_System::GetStandardButtonText( eType ), bFrame );
}

Tovak_Menu_Item_Button* Tovak_Menu_System::CreatePositionedButton( Tovak_Menu& xMenu, Tovak_Menu_ButtonPosition ePosition,
                                                                   Tovak_Menu_Operation xOperation,
                                                                   const Mireo_UnicodeChar* wszCaption, bool bFrame )
{
    // Unlike an unknown button type, an unknown position has no substitute: nothing is added to
    // the page and the caller gets null.
    if ( !MIREO_VERIFY( ePosition >= 0 && ePosition < BUTTON_POSITION_COUNT, "Unhandled position identifier" ) )
        return nullptr;

    auto* pxButton = xMenu.m_pxMenu->Add<Tovak_Menu_Item_Button>( xOperation );
    StyleText( *pxButton, TOVAK_MENU_TEXT_SIZE_BUTTON, s_axBottomPlaces[ePosition].m_iFormat );
    pxButton->SetText( wszCaption );
    pxButton->m_xPosition = { s_axBottomPlaces[ePosition].m_fX, BOTTOM_LINE_Y };
    if ( bFrame )
        CreateButtonFrame( *pxButton, xMenu, TOVAK_MENU_BAR_FITTED );
    return pxButton;
}

Tovak_Menu_Item_ButtonBar* Tovak_Menu_System::CreateButtonFrame( Mireo_Menu_Item_Text& xItem, Tovak_Menu& xMenu,
                                                                 Tovak_Menu_BarKind eKind )
{
    auto* pxBar = xMenu.m_pxMenu->Add<Tovak_Menu_Item_ButtonBar>( xItem, eKind );
    // Lets all the column bars of a page share their width with the first one, so that they come
    // out equally wide. The new bar is already among the items, so on a page without an earlier
    // column bar the search ends at the bar itself. Fitted bars never match and keep their own
    // width.
    for ( const std::unique_ptr<Mireo_Menu_Item>& pxItem : xMenu.m_pxMenu->GetItems() )
    {
        const auto* pxFirst = dynamic_cast<const Tovak_Menu_Item_ButtonBar*>( pxItem.get() );
        if ( eKind == TOVAK_MENU_BAR_COLUMN && pxFirst && pxFirst->GetKind() == eKind )
        {
            pxBar->ShareWidthWith( *pxFirst );
            break;
        }
    }
    return pxBar;
}

// ---- Gadgets ----

void Tovak_Menu_System::SetUpButtonGadget( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu, int iRow, unsigned int uStyle )
{
    SetUpListGadget( xGadget, xMenu, iRow, iRow, uStyle );
}

void Tovak_Menu_System::SetUpListGadget( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu, int iText, int iRow, unsigned int uStyle )
{
    // The cast also gives null for a gadget without an item, so this one check covers both a
    // missing item and one that isn't a text.
    auto* pxValue = dynamic_cast<Mireo_Menu_Item_Text*>( xGadget.m_pxItem );
    if ( !MIREO_VERIFY( pxValue, "Gadget or item not found" ) )
        return;

    // A gadget gets no button bar from StyleListText. With two columns the frame flag makes the
    // whole span between them clickable instead; with one column it has no effect here.
    const unsigned int uTextStyle = uStyle & ~STYLE_FRAME;
    StyleListText( *pxValue, xMenu, iText, iRow, uTextStyle );
    pxValue->SetTextFormat( TOVAK_MENU_FORMAT_RIGHT );
    if ( uStyle & STYLE_TWO_COLUMNS )
    {
        // With two columns the gadget's own item stands on the right, in the values column. The
        // item added below stands on the left and is handed over as m_pxValueItem. MoveGadget
        // relies on these sides.
        pxValue->m_xPosition.x = TOVAK_MENU_COLUMN_VALUES;

        auto* pxLabel = xMenu.m_pxMenu->Add<Mireo_Menu_Item_Text>();
        StyleListText( *pxLabel, xMenu, iText, iRow, uTextStyle );
        pxLabel->SetTextFormat( TOVAK_MENU_FORMAT_LEFT );
        pxLabel->m_xPosition.x = TOVAK_MENU_COLUMN_LABELS;
        if ( uStyle & STYLE_FRAME )
            SetClickableSpan( *pxLabel, 0.0f );
        xGadget.SetValueItem( pxLabel );
    }
    // Comes last, so that the gadget already knows both items when it refreshes them.
    xGadget.Refresh();
}

// A width of 0 means the present width of the gadget's item, so its text has to be set by then.
// Pass a fixed width where the value changes its length, or the arrows are placed to suit only the
// first one. Returns null, and adds nothing, for a gadget without an item or an unknown direction.
Tovak_Menu_Item_Arrow* Tovak_Menu_System::CreateGadgetArrow( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu,
                                                             Tovak_Menu_Direction eDirection, int iData, float fWidth,
                                                             bool bCentred )
{
    if ( !MIREO_VERIFY( xGadget.m_pxItem, "Gadget or item not found" ) ||
         !MIREO_VERIFY( eDirection >= 0 && eDirection < TOVAK_MENU_DIRECTION_COUNT, "unknown arrow direction" ) )
        return nullptr;

    const Mireo_Menu_Item& xItem = *xGadget.m_pxItem;
    return AddArrow( xMenu, xGadget, eDirection, iData,
                     GetArrowPlace( xItem, eDirection, fWidth != 0.0f ? fWidth : xItem.GetWidth(), bCentred ) );
}

void Tovak_Menu_System::CreateGadgetArrows( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu, float fWidth, bool bCentred )
{
    CreateGadgetArrow( xGadget, xMenu, TOVAK_MENU_DIRECTION_LEFT, Tovak_Menu_Gadget::DATA_PREVIOUS, fWidth, bCentred );
    CreateGadgetArrow( xGadget, xMenu, TOVAK_MENU_DIRECTION_RIGHT, Tovak_Menu_Gadget::DATA_NEXT, fWidth, bCentred );
}

// A positive fBy moves the gadget's own item to the right and the second one to the left. In the
// two-column layout that widens the space between them by twice fBy. A gadget with one item just
// moves to the right.
void Tovak_Menu_System::MoveGadget( Tovak_Menu_Gadget& xGadget, float fBy )
{
    if ( xGadget.m_pxItem )
        xGadget.m_pxItem->m_xPosition.x += fBy;
    if ( xGadget.m_pxValueItem )
        xGadget.m_pxValueItem->m_xPosition.x -= fBy;
}

void Tovak_Menu_System::MoveGadgetApart( Tovak_Menu_Gadget& xGadget, float fBy )
{
    MoveGadget( xGadget, fBy );
    // The span is measured from the standard columns and not from where the items stand, so fBy
    // has to be the whole distance from there. With 0.05 the label moves left by 0.05 and its area
    // grows by 0.05 on both sides, which again reaches from the label to the value.
    if ( xGadget.m_pxValueItem )
        SetClickableSpan( *xGadget.m_pxValueItem, fBy );
}

// ---- Scroll bars, and the logo ----

Tovak_Menu_Gadget* Tovak_Menu_System::AddListScrollBar( Tovak_Menu& xMenu, Mireo_Menu_ListBox& xListBox )
{
    // The three kinds of scroll bar differ only in the class of the bar, which is tied to the item
    // it scrolls. Placing, arrows and gadget are the same for all of them.
    return AddScrollBarBeside( xMenu, *xMenu.m_pxMenu->Add<Tovak_Menu_Item_ListBoxScrollBar>( xListBox ), xListBox );
}

Tovak_Menu_Gadget* Tovak_Menu_System::AddListScrollBar( Tovak_Menu& xMenu, Mireo_Menu_ScrollList& xList )
{
    return AddScrollBarBeside( xMenu, *xMenu.m_pxMenu->Add<Tovak_Menu_Item_ScrollListScrollBar>( xList ), xList );
}

Tovak_Menu_Gadget* Tovak_Menu_System::AddTextAreaScrollBar( Tovak_Menu& xMenu, Mireo_Menu_Item_TextBox& xTextArea )
{
    return AddScrollBarBeside( xMenu, *xMenu.m_pxMenu->Add<Tovak_Menu_Item_TextScrollBar>( xTextArea ), xTextArea );
}

Tovak_Menu_Gadget* Tovak_Menu_System::SetUpScrollBar( Tovak_Menu& xMenu, Tovak_Menu_Item_ScrollBar& xBar,
                                                      const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
{
    xBar.m_xPosition = xPosition;
    xBar.SetSize( xSize.x, xSize.y );

    // The gadget has to exist before the arrows, which are made with a reference to it and entered
    // in its slots.
    auto* pxGadget = xMenu.AddGadget<Tovak_Menu_Gadget_ScrollBar>( xBar );
    const Mireo_Vector_2 xArrowSize = { xSize.x, xSize.x };
    AddArrow( xMenu, *pxGadget, TOVAK_MENU_DIRECTION_UP, Tovak_Menu_Gadget::DATA_PREVIOUS,
              Mireo_Menu_Screen::Box( { xPosition.x, xPosition.y - xArrowSize.y }, xArrowSize ) );
    AddArrow( xMenu, *pxGadget, TOVAK_MENU_DIRECTION_DOWN, Tovak_Menu_Gadget::DATA_NEXT,
              Mireo_Menu_Screen::Box( { xPosition.x, xPosition.y + xSize.y }, xArrowSize ) );
    return pxGadget;
}

Mireo_Menu_Item* Tovak_Menu_System::AddOnlineLogo( Tovak_Menu& xMenu )
{
    const int iTextureID =
        Mireo_TextureManagement::FindOrAddTexture( ONLINE_LOGO_TEXTURE, Mireo_TextureManagement::GetLoadGroup() );
    // Loads the texture at once, so that it is there before the sprite is made with its number.
    Mireo_TextureManagement::LoadTextures();

    auto* pxLogo = xMenu.m_pxMenu->Add<Mireo_Menu_Item_Sprite>( iTextureID, iTextureID );
    pxLogo->SetRectangle( ONLINE_LOGO_POSITION, ONLINE_LOGO_SIZE );
    pxLogo->m_bSelectable = false;
    return pxLogo;
}
