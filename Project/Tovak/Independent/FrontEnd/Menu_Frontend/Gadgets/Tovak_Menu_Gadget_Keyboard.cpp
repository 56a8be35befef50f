/*
 * Builds a grid of 44 keys on the page and edits the caller's text through them. Activating a key
 * hands its code to PressKey, which changes the text, the caret or the character set, and then
 * Refresh writes the characters anew. Special keys get their code and label once, in AddKey, and
 * Refresh leaves them alone. The links can be made only when the whole grid exists, since each key
 * is linked to its neighbours.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Keyboard.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ButtonBar.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"

#include <algorithm>

namespace
{
// Both strings need 36 characters, which with the 8 special keys fill the 4 x 11 grid. A shorter
// one would leave characters of the previous set standing, a longer one would overwrite the space
// key.
struct Keyboard_CharacterSet
{
    std::u16string_view m_xLowerCase, m_xUpperCase;
};

struct Keyboard_SpecialKey
{
    // The row is where the key is drawn and may be 4, one more than the grid has; FindSpecialKey
    // folds that into the last grid row.
    int m_iRow, m_iColumn;
    int m_iKey;
    int m_iLabel;
    float m_fMiddle, m_fWidth; // in steps from one key to the next
};

constexpr int CHARACTERS_PER_ROW = 10;
constexpr float CHARACTER_KEY_WIDTH = 0.5f; // steps; the ends of its bar take the rest
constexpr float KEY_HEIGHT = 0.04f;
constexpr uint32_t SELECTED_KEY_COLOUR = 0xFFFF0000;

// clang-format off
constexpr Keyboard_CharacterSet s_axCharacterSets[] =
{
    { u"1234567890" "abcdefghij"  "klmnopqrst" "uvwxyz", u"1234567890" "ABCDEFGHIJ"  "KLMNOPQRST" "UVWXYZ" },
    { u"1234567890" "àáâäçèéêëì"  "íîïñòóôõöß" "ùúûüýÿ", u"1234567890" "ÀÁÂÄÇÈÉÊËÌ"  "ÍÎÏÑÒÓÔÕÖß" "ÙÚÛÜÝŸ" },
    { u"()&_^%\\/@#" "[]$£¥€;:'\"" "<>?!¿¡-*+=" "{}«»,.", u"()&_^%\\/@#" "[]$£¥€;:'\"" "<>?!¿¡-*+=" "{}«»,." },
};

// Those of the bottom row have words on them too, and so stand in a line of their own below it.
constexpr Keyboard_SpecialKey s_axSpecialKeys[] =
{   // row column key                label  middle  width
    { 0,   10,    MireoKey_Backspace, 946,  11.6f,  3.1f },
    { 1,   10,    MireoKey_Tab,       1174, 11.6f,  3.1f },
    { 2,   10,    MireoKey_Shift,     951,  11.6f,  3.0f },
    { 3,   6,     MireoKey_Space,     950,   7.5f,  3.1f },
    { 3,   7,     MireoKey_CapsLock,  955,  11.6f,  3.1f },
    { 4,   8,     MireoKey_Left,      927,   3.5f,  3.1f },
    { 4,   9,     MireoKey_Right,     928,   7.5f,  3.1f },
    { 4,   10,    MireoKey_Enter,     1288, 11.6f,  3.1f },
};
// clang-format on

const Keyboard_SpecialKey* FindSpecialKey( int iRow, int iColumn )
{
    const auto xFound = std::ranges::find_if( s_axSpecialKeys, [=]( const Keyboard_SpecialKey& xKey ) {
        // Enter has row 4, and min( 4, 3 ) puts it at grid row 3, column 10.
        return std::min( xKey.m_iRow, Tovak_Menu_Gadget_Keyboard::ROWS - 1 ) == iRow && xKey.m_iColumn == iColumn;
    } );
    return xFound != std::end( s_axSpecialKeys ) ? xFound : nullptr;
}
}

class Tovak_Menu_Gadget_Keyboard::Key : public Mireo_Menu_Item_Text
{
public:
    explicit Key( Tovak_Menu_Gadget_Keyboard& xKeyboard ) : m_xKeyboard( xKeyboard ) {}

    void SetCharacter( Mireo_UnicodeChar wcCharacter )
    {
        // The character doubles as the key's code. The second place of the array stays zero and
        // ends the text.
        m_iKey = m_wszCharacter[0] = wcCharacter;
        SetText( m_wszCharacter );
    }

    void Activate() override
    {
        if ( m_bEnabled )
            m_xKeyboard.PressKey( m_iKey );
    }

    bool IsStepped() const override { return true; }

    int m_iKey = 0;

private:
    Tovak_Menu_Gadget_Keyboard& m_xKeyboard;
    Mireo_UnicodeChar m_wszCharacter[2] = {};
};

Tovak_Menu_Gadget_Keyboard::Tovak_Menu_Gadget_Keyboard( Tovak_Menu& xMenu, const Mireo_ScreenRectangle& xPlace,
                                                        std::span<Mireo_UnicodeChar> awcBuffer,
                                                        const Mireo_Menu_Callback& xDoneCallback )
    : m_awcBuffer( awcBuffer ), m_xDoneCallback( xDoneCallback )
{
    for ( int i = 0; i < ROWS * COLUMNS; ++i )
        AddKey( xMenu, xPlace, i / COLUMNS, i % COLUMNS );
    // Links from other elements to this gadget land on the first key, unless a value item is set.
    m_pxItem = m_apxKeys.front();
    Tovak_Menu_Gadget_Keyboard::SetLinks( {}, {}, {}, {} );
    Refresh();
}

void Tovak_Menu_Gadget_Keyboard::AddKey( Tovak_Menu& xMenu, const Mireo_ScreenRectangle& xPlace, int iRow, int iColumn )
{
    Key* const pxKey = m_apxKeys[iRow * COLUMNS + iColumn] = xMenu.m_pxMenu->Add<Key>( *this );
    Tovak_Menu_System::StyleText( *pxKey, TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
    pxKey->SetColours( TOVAK_MENU_COLOUR_NORMAL, SELECTED_KEY_COLOUR, TOVAK_MENU_COLOUR_WHITE );

    Mireo_Vector_2 xInSteps = { float( iColumn ), float( iRow ) };
    float fWidthInSteps = CHARACTER_KEY_WIDTH;
    if ( const Keyboard_SpecialKey* const pxSpecial = FindSpecialKey( iRow, iColumn ) )
    {
        pxKey->m_iKey = pxSpecial->m_iKey;
        pxKey->SetText( Mireo_LocalisedText::GetText( pxSpecial->m_iLabel ) );
        // Takes the unfolded row, so row 4 is drawn one step below row 3 although both share a
        // grid row.
        xInSteps = { pxSpecial->m_fMiddle, float( pxSpecial->m_iRow ) };
        fWidthInSteps = pxSpecial->m_fWidth;
    }

    // A rectangle 0.5 wide has steps of 0.05. The space key, with its middle at 7.5 and width 3.1,
    // then stands 0.375 from the left edge and is 0.155 wide.
    const Mireo_Vector_2 xStep = { xPlace.GetWidth() / ( COLUMNS - 1 ), xPlace.GetHeight() / ( ROWS - 1 ) };
    pxKey->m_xPosition = { xPlace.m_fLeft + xInSteps.x * xStep.x, xPlace.m_fTop + xInSteps.y * xStep.y };
    Tovak_Menu_System::CreateButtonFrame( *pxKey, xMenu, TOVAK_MENU_BAR_FIXED )->SetSize( fWidthInSteps * xStep.x, KEY_HEIGHT );
}

void Tovak_Menu_Gadget_Keyboard::SetLinks( Tovak_Menu_Element xUp, Tovak_Menu_Element xDown, Tovak_Menu_Element /*xLeft*/,
                                           Tovak_Menu_Element /*xRight*/ )
{
    for ( int i = 0; i < ROWS * COLUMNS; ++i )
    {
        const int iRow = i / COLUMNS, iColumn = i % COLUMNS;
        // GetKey wraps the column but not the row, hence the tests for the first and last row.
        // Column -1 becomes ( -1 + 11 ) % 11 = 10, and column 11 becomes 0.
        m_apxKeys[i]->SetLinks( iRow > 0 ? GetKey( iRow - 1, iColumn ) : xUp.GetItem(),
                                iRow < ROWS - 1 ? GetKey( iRow + 1, iColumn ) : xDown.GetItem(), GetKey( iRow, iColumn - 1 ),
                                GetKey( iRow, iColumn + 1 ) );
    }
}

// This and the next two replace the base versions, which of all the keys would reach just the one
// in m_pxItem.
void Tovak_Menu_Gadget_Keyboard::SetHidden( bool bHidden )
{
    for ( Key* const pxKey : m_apxKeys )
        pxKey->m_bHidden = bHidden;
}

void Tovak_Menu_Gadget_Keyboard::SetSelectable( bool bSelectable )
{
    for ( Key* const pxKey : m_apxKeys )
        pxKey->m_bSelectable = bSelectable;
}

void Tovak_Menu_Gadget_Keyboard::SetEnabled( bool bEnabled )
{
    for ( Key* const pxKey : m_apxKeys )
        pxKey->m_bEnabled = bEnabled;
}

void Tovak_Menu_Gadget_Keyboard::Refresh()
{
    const Keyboard_CharacterSet& xSet = s_axCharacterSets[m_uCharacterSet];
    int i = 0;
    // Shift and Caps Lock cancel each other, so with both on the lower case is shown.
    for ( const Mireo_UnicodeChar wcCharacter : m_bShift != m_bCapsLock ? xSet.m_xUpperCase : xSet.m_xLowerCase )
    {
        // The last character, number 35, goes to row 3, column 5, right before the space key.
        GetKey( i / CHARACTERS_PER_ROW, i % CHARACTERS_PER_ROW )->SetCharacter( wcCharacter );
        ++i;
    }
}

void Tovak_Menu_Gadget_Keyboard::OnMenuEnter()
{
    // A move by the whole buffer is cut short at the terminator, which puts the caret behind any
    // text already there.
    MoveCaret( int( m_awcBuffer.size() ) );
    Tovak_Menu_Gadget::OnMenuEnter();
}

void Tovak_Menu_Gadget_Keyboard::PressKey( int iKey )
{
    switch ( iKey )
    {
    case MireoKey_Tab:
        if ( !m_bSymbolsLocked )
            m_uCharacterSet = ( m_uCharacterSet + 1 ) % std::size( s_axCharacterSets );
        break;
    case MireoKey_Enter: m_xDoneCallback.Invoke(); break;
    // Listed so that they do nothing; the default case would send their codes on as typed
    // characters.
    case MireoKey_Escape:
    case MireoKey_End: break;
    case MireoKey_Shift: m_bShift = !m_bShift; break;
    case MireoKey_CapsLock: m_bCapsLock = !m_bCapsLock; break;
    case MireoKey_Left: MoveCaret( -1 ); break;
    case MireoKey_Right: MoveCaret( 1 ); break;
    default:
        // Space and Backspace have no case of their own and are sent to EditTextLine like a
        // letter. They use up Shift as well.
        const Mireo_UnicodeChar wcTyped = Mireo_UnicodeChar( iKey );
        Mireo_Input_System::EditTextLine( m_awcBuffer.data(), int( m_awcBuffer.size() ), m_iCaret, nullptr, &wcTyped, 1 );
        m_bShift = false;
    }
    // Also runs after the done callback, so that callback must not destroy the gadget.
    Refresh();
}

bool Tovak_Menu_Gadget_Keyboard::IsSelected() const
{
    return std::ranges::any_of( m_apxKeys, &Key::m_bHighlighted );
}

void Tovak_Menu_Gadget_Keyboard::MoveCaret( int iBy )
{
    // The caret may stand from 0 to the terminator: with "abc" in the buffer, 0 to 3. Without a
    // terminator the limit is the buffer's size.
    m_iCaret = std::clamp( m_iCaret + iBy, 0, int( std::ranges::find( m_awcBuffer, 0 ) - m_awcBuffer.begin() ) );
}
