/*
 * Gives a window its place, its size and its share of the pointer. Open adds the title and chooses
 * the first place; then, in a frame, Move comes before Update, which hands the dialogs their
 * places from top to bottom. Two places are kept: the position where the window belongs, which may
 * be the caller's variable, and m_xPlace, which glides towards it or, when minimised, towards the
 * slot it is given.
 */
#include "Interface/Mireo_Overlay.h"

#include "Core/Mireo_Timers.h"
#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Interface.h"

namespace
{
constexpr float OVERLAY_SPEED = 300.0f; // cells a second
constexpr Mireo_Vector_2 OVERLAY_BORDER = { 0.5f, 0.25f };
constexpr float OVERLAY_ROW_GAP = 0.25f;
constexpr float OVERLAY_BUTTONS_WIDTH = 4.0f, OVERLAY_BUTTON_SPACING = 2.0f;
}

Mireo_Overlay::Mireo_Overlay( std::string xName ) : m_xName( std::move( xName ) )
{
    MIREO_ASSERT( !m_xName.empty(), "szName && *szName" );
}

void Mireo_Overlay::Open( Mireo_Vector_2 xMinimisedPlace )
{
    // Before the centring, which needs the title in the size. The title is fitted to the dialogs
    // there are by now.
    if ( m_bHasTitle && !m_bPinned )
        AddTitle();
    if ( m_pxPosition == &m_xOwnPosition )
        m_xOwnPosition = ( Mireo_Interface::GetScreenSize() - GetFullSize() ) / 2;
    m_xPlace = IsMinimised() ? xMinimisedPlace : *m_pxPosition;
}

void Mireo_Overlay::AddTitle()
{
    // With a name of 10 letters over dialogs 12 wide this is 14: the buttons go to 13 and 11,
    // clear of the name.
    const float fWidth =
        std::max( GetFullSize().x - 2 * OVERLAY_BORDER.x, static_cast<float>( m_xName.size() ) + OVERLAY_BUTTONS_WIDTH );
    m_pxTitle = Mireo_Dialog::Label( m_xName );
    m_pxTitle->AddAt<Mireo_Gadget_Button>( { fWidth - 1.0f, 0.0f }, MireoGlyph_Close, [this] { Close(); } );
    m_pxTitle->AddAt<Mireo_Gadget_Button>(
        { fWidth - 1.0f - OVERLAY_BUTTON_SPACING, 0.0f },
        [this] { return std::string( 1, IsMinimised() ? MireoGlyph_Restore : MireoGlyph_Minimise ); }, 1.0f,
        [this] { SetMinimised( !IsMinimised() ); } );
}

void Mireo_Overlay::Move( Mireo_Vector_2 xMinimisedPlace )
{
    m_bDragged = m_bDragged && !IsMinimised() && Mireo_Input_System::IsKeyDown( MireoKey_MouseLeft );
    Mireo_Vector_2& xPosition = *m_pxPosition;
    if ( m_bDragged )
        xPosition += Mireo_Cursor::GetTextMove();

    const Mireo_Vector_2 xScreen = Mireo_Interface::GetScreenSize();
    // The lower bound is applied last, so a window wider than the screen keeps its left edge in
    // view. At the bottom two rows stay visible, enough for the title.
    xPosition.x = std::max( std::min( xPosition.x, xScreen.x - GetFullSize().x ), 0.0f );
    xPosition.y = std::max( std::min( xPosition.y, xScreen.y - Mireo_Interface::MENUBAR_ROWS ), Mireo_Interface::MENUBAR_ROWS );

    Mireo_Vector_2 xWay = ( IsMinimised() ? xMinimisedPlace : xPosition ) - m_xPlace;
    const float fDistance = xWay.Normalise();
    // At 60 frames a second this is at most 5 cells a frame; a way of 12 cells takes 5, 5 and 2.
    m_xPlace += xWay * std::min( fDistance, OVERLAY_SPEED * Mireo_Timers::GetFrameTime() );
}

void Mireo_Overlay::Update( bool bTakesPointer )
{
    Mireo_Vector_2 xRow = m_xPlace + OVERLAY_BORDER;
    if ( m_pxTitle )
    {
        if ( bTakesPointer && Mireo_Input_System::IsKeyPressed( MireoKey_MouseLeft ) )
            m_bDragged = Mireo_Cursor::IsInTextRect( xRow, m_pxTitle->GetSize().x - OVERLAY_BUTTONS_WIDTH, 1.0f );
        m_pxTitle->Update( xRow, bTakesPointer );
        xRow.y += 1.0f + OVERLAY_ROW_GAP;
    }
    for ( const Mireo_Dialog::Pointer& pxDialog : m_apxDialogs )
    {
        // A minimised window's dialogs are still updated, though without the pointer.
        pxDialog->Update( xRow, bTakesPointer && !IsMinimised() );
        xRow.y += pxDialog->GetSize().y + OVERLAY_ROW_GAP;
    }
}

void Mireo_Overlay::Render( uint32_t uAlpha ) const
{
    Mireo_Interface::DrawFog( m_xPlace, GetSize(), uAlpha );
    if ( m_pxTitle )
        m_pxTitle->Render( uAlpha );
    if ( IsMinimised() )
        return;
    for ( const Mireo_Dialog::Pointer& pxDialog : m_apxDialogs )
        pxDialog->Render( uAlpha );
}

bool Mireo_Overlay::IsUnderPointer() const
{
    // A dragged window may lag behind the pointer, and must not lose it to another.
    return m_bDragged || Mireo_Cursor::IsInTextRect( m_xPlace, GetSize().x, GetSize().y );
}

Mireo_Vector_2 Mireo_Overlay::GetSize() const
{
    return { GetFullSize().x, IsMinimised() ? 1.0f + 2 * OVERLAY_BORDER.y : GetFullSize().y };
}

Mireo_Vector_2 Mireo_Overlay::GetFullSize() const
{
    // A title of one row over dialogs of 3 and 5 rows comes to 1.25 + 3.25 + 5.25, and 0.5 for the
    // border: 10.25.
    Mireo_Vector_2 xSize = m_pxTitle ? m_pxTitle->GetSize() + Mireo_Vector_2{ 0.0f, OVERLAY_ROW_GAP } : Mireo_Vector_2{};
    for ( const Mireo_Dialog::Pointer& pxDialog : m_apxDialogs )
        xSize = { std::max( xSize.x, pxDialog->GetSize().x ), xSize.y + pxDialog->GetSize().y + OVERLAY_ROW_GAP };
    return xSize + OVERLAY_BORDER * 2;
}
