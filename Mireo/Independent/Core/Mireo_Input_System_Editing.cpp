/*
 * Edits a terminated line of text in the caller's buffer, one key at a time. EditTextLine offers
 * the pressed editing keys and then the typed characters to the filter; what passes goes to the
 * line editor, which measures the text afresh and changes text and cursor in place.
 */
#include "Core/Mireo_Input_System.h"

#include <algorithm>

namespace
{
constexpr int EURO_SIGN = 0x20AC;

// Up, Down and the page keys change nothing, but the filter gets to see them.
constexpr int s_aiEditingKeys[] = { MireoKey_Home, MireoKey_End,    MireoKey_Left,   MireoKey_Right,   MireoKey_Up,
                                    MireoKey_Down, MireoKey_Delete, MireoKey_PageUp, MireoKey_PageDown };

// A cursor at or beyond the capacity means that the whole text is selected.
class Mireo_LineEditor
{
public:
    Mireo_LineEditor( std::span<Mireo_UnicodeChar> xBuffer, int& iCursor ) : m_xBuffer( xBuffer ), m_iCursor( iCursor ) {}

    void Apply( int iKey )
    {
        // The last cell is not searched, so the length is at most the capacity less 1, even when
        // no terminator is found.
        m_iLength = int( std::find( m_xBuffer.begin(), m_xBuffer.end() - 1, u'\0' ) - m_xBuffer.begin() );
        // A cursor that selects everything must not be clamped, or the selection would be lost
        // before the key is applied.
        if ( !IsAllSelected() )
            m_iCursor = std::clamp( m_iCursor, 0, m_iLength ); // the caller may have changed the text

        switch ( iKey )
        {
        case MireoKey_Home: m_iCursor = 0; break;
        case MireoKey_End: m_iCursor = m_iLength; break;
        // When all is selected, the cursor first comes back to the end: in "abc", Left puts it at
        // 2.
        case MireoKey_Left: m_iCursor = std::max( std::min( m_iCursor, m_iLength ) - 1, 0 ); break;
        case MireoKey_Right: m_iCursor += m_iCursor < m_iLength; break;
        // At the start of the line this passes -1, which Remove ignores.
        case MireoKey_Backspace: Remove( m_iCursor - 1 ); break;
        case MireoKey_Delete: Remove( m_iCursor ); break;
        default:
            // The slot's distance from MireoKey_Keypad0 is the digit: 354 gives '2'.
            if ( iKey >= MireoKey_Keypad0 && iKey <= MireoKey_Keypad9 )
                Insert( u'0' + iKey - MireoKey_Keypad0 );
            else if ( Mireo_Input_System::IsInsertable( iKey ) )
                Insert( iKey );
        }
    }

private:
    bool IsAllSelected() const { return m_iCursor >= std::ssize( m_xBuffer ); }

    void Empty()
    {
        m_xBuffer[0] = u'\0';
        m_iLength = m_iCursor = 0;
    }

    void Remove( int iAt )
    {
        if ( IsAllSelected() )
            return Empty();
        if ( iAt < 0 || iAt >= m_iLength )
            return;
        // In "abcd" with iAt 1 the shift leaves "acdd", and the new terminator cuts off the second
        // d.
        std::shift_left( m_xBuffer.begin() + iAt, m_xBuffer.begin() + m_iLength, 1 );
        m_xBuffer[m_iLength - 1] = u'\0';
        m_iCursor = iAt;
    }

    void Insert( int iCharacter )
    {
        if ( IsAllSelected() )
            Empty();
        // Room is needed for the character and the terminator: a capacity of 4 takes "abc" and no
        // more.
        if ( m_iLength + 2 > std::ssize( m_xBuffer ) )
            return;
        // The range takes in the terminator and the free cell after it, so the terminator moves
        // along with the text.
        std::shift_right( m_xBuffer.begin() + m_iCursor, m_xBuffer.begin() + m_iLength + 2, 1 );
        m_xBuffer[m_iCursor++] = Mireo_UnicodeChar( iCharacter );
    }

    std::span<Mireo_UnicodeChar> m_xBuffer;
    int& m_iCursor;
    int m_iLength = 0;
};
}

bool Mireo_Input_System::IsInsertable( int iCharacter )
{
    return ( iCharacter >= MireoKey_Space && iCharacter <= MireoKey_LastCharacter ) || iCharacter == EURO_SIGN;
}

void Mireo_Input_System::EditTextLine( Mireo_UnicodeChar* wszText, int iCapacity, int& iCursor, EditFilter pfnFilter,
                                       const Mireo_UnicodeChar* pwcTyped, int iTypedCount )
{
    if ( iCapacity <= 0 )
        return;

    Mireo_LineEditor xEditor( { wszText, size_t( iCapacity ) }, iCursor );
    const auto Offer = [&]( int iKey ) {
        if ( !pfnFilter || !pfnFilter( iKey ) )
            xEditor.Apply( iKey );
    };

    // Compared by address, so a copy of the typed characters gets no editing keys. With the
    // pointer itself they work even when nothing was typed.
    const bool bFromKeyboard = pwcTyped == GetTypedCharacters();
    for ( const int iKey : s_aiEditingKeys )
    {
        if ( bFromKeyboard && IsKeyPressed( iKey ) )
            Offer( iKey );
    }

    // A caller's own list may hold key slots. From the keyboard the same numbers are letters that the editor doesn't take.
    for ( int i = 0; i < iTypedCount; ++i )
    {
        // The euro sign is 8364, above MireoKey_Count, so it still gets through from the keyboard.
        // What is skipped here doesn't reach the filter either.
        const bool bLooksLikeSlot = pwcTyped[i] > MireoKey_LastCharacter && pwcTyped[i] < MireoKey_Count;
        if ( !bFromKeyboard || !bLooksLikeSlot )
            Offer( pwcTyped[i] );
    }
}
