/*
 * Builds the rows of the tool overlays and drives them through a frame. The factory functions
 * start from a label and add gadgets, which reach the caller's values through getters, setters or
 * plain references, so a change shows at once on both sides. Update fixes the place, runs the
 * per-frame function and then the gadgets, which thus see a corrected list offset and selection.
 * Render draws from what Update left behind, so Update has to come first.
 */
#include "Interface/Mireo_Dialog.h"

#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Overlay_System.h"

namespace
{
// Mireo_BoundNumber takes its limits as functions; this wraps one that stays the same, where
// Ranged passes limits that are read afresh.
std::function<double()> Dialog_Constant( double dValue )
{
    return [dValue] { return dValue; };
}

// Shown so many times as large as it is stored.
Mireo_Binding<double> Dialog_BindScaled( float& fValue, double dScale )
{
    // Limits, steps and typed text all work in the shown unit, and only the setter's division
    // leads back. With a scale of 255, a stored 0.2 reads as 51 and a typed 102 is stored as 0.4.
    // The scale must not be 0.
    return { [&fValue, dScale] { return fValue * dScale; },
             [&fValue, dScale]( double dShown ) { fValue = static_cast<float>( dShown / dScale ); } };
}
}

// A character takes one cell, so "Speed" is 5 wide and an empty label 0. The size is read from
// m_xLabel, as xLabel has been moved from by then; this relies on m_xLabel being declared before
// m_xSize.
Mireo_Dialog::Mireo_Dialog( std::string xLabel )
    : m_xLabel( std::move( xLabel ) ), m_xSize{ static_cast<float>( m_xLabel.size() ), 1.0f }
{
}

Mireo_Dialog::Pointer Mireo_Dialog::LiveLabel( const std::string& xText )
{
    Pointer pxDialog = Label( xText );
    // Copies the text anew at each Update. xText must be a lasting variable of the caller's, since
    // a temporary made from a literal would be gone by the first frame.
    pxDialog->m_fnEachFrame = [&xLabel = pxDialog->m_xLabel, &xText] { xLabel = xText; };
    return pxDialog;
}

// Lays out minus button, edit field and plus button, each a gap apart. With the label "Speed", a
// range of 0 to 100 and "%.2f", they start at cells 6, 8 and 15, as "100.00" makes the field 6
// wide. Each gadget keeps its own copy of xNumber, so a temporary will do.
Mireo_Dialog::Pointer Mireo_Dialog::Number( std::string xLabel, const Mireo_BoundNumber& xNumber, double dStep )
{
    Pointer pxDialog = Label( std::move( xLabel ) );
    pxDialog->Add<Mireo_Gadget_StepButton>( xNumber, -dStep );
    pxDialog->Add<Mireo_Gadget_NumberEdit>( xNumber );
    pxDialog->Add<Mireo_Gadget_StepButton>( xNumber, dStep );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Float( std::string xLabel, float& fValue, float fMin, float fMax, float fStep,
                                           const char* szFormat )
{
    return Number( std::move( xLabel ),
                   { Mireo_Binding<double>::To( fValue ), Dialog_Constant( fMin ), Dialog_Constant( fMax ), szFormat, false },
                   fStep );
}

Mireo_Dialog::Pointer Mireo_Dialog::Int( std::string xLabel, int& iValue, int iMin, int iMax, int iStep, const char* szFormat )
{
    // The value travels as a double, which holds any 32-bit int exactly. Whole limits and steps,
    // and a field that accepts no point, keep fractions away from the cast back to int.
    return Number( std::move( xLabel ),
                   { Mireo_Binding<double>::To( iValue ), Dialog_Constant( iMin ), Dialog_Constant( iMax ), szFormat, true },
                   iStep );
}

Mireo_Dialog::Pointer Mireo_Dialog::Angle( std::string xLabel, float& fRadians, float fMinDegrees, float fMaxDegrees,
                                           float fStepDegrees )
{
    // Only the stored value is in radians: 0.5 shows as 28.6, and a step of 5 adds 5 degrees.
    return Number( std::move( xLabel ),
                   { Dialog_BindScaled( fRadians, Mireo_Maths::RadToDeg( 1.0f ) ), Dialog_Constant( fMinDegrees ),
                     Dialog_Constant( fMaxDegrees ), "%.1f", false },
                   fStepDegrees );
}

Mireo_Dialog::Pointer Mireo_Dialog::ColourComponent( std::string xLabel, float& fChannel )
{
    return Number( std::move( xLabel ),
                   { Dialog_BindScaled( fChannel, 255 ), Dialog_Constant( 0 ), Dialog_Constant( 255 ), "%d", true }, 1 );
}

Mireo_Dialog::Pointer Mireo_Dialog::Ranged( float& fValue, const float& fMin, const float& fMax, const char* szFormat )
{
    Pointer pxDialog = Label( {} );
    // The limits are references, so they may move while the dialog lives and the next change obeys
    // the new ones. The width of the field is worked out once, from the limits at this moment.
    pxDialog->Add<Mireo_Gadget_NumberEdit>( Mireo_BoundNumber{ Mireo_Binding<double>::To( fValue ), [&fMin] { return fMin; },
                                                               [&fMax] { return fMax; }, szFormat, false } );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Text( std::string xLabel, std::string& xText, int iMaxLength )
{
    Pointer pxDialog = Label( std::move( xLabel ) );
    pxDialog->Add<Mireo_Gadget_TextEdit>( Mireo_Binding<std::string>::To( xText ), iMaxLength );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Toggle( std::string xLabel, bool& bValue )
{
    Pointer pxDialog = Label( std::move( xLabel ) );
    pxDialog->Add<Mireo_Gadget_CheckBox>( Mireo_Binding<bool>::To( bValue ) );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Flags( std::string xLabel, uint32_t& uFlags, uint32_t uBits )
{
    Pointer pxDialog = Label( std::move( xLabel ) );
    // With several bits, the box is ticked if at least one is set, and a click then clears them
    // all. For uBits 6, flags of 2 show a tick and become 0; the next click makes them 6. Other
    // bits keep their state.
    pxDialog->Add<Mireo_Gadget_CheckBox>(
        Mireo_Binding<bool>{ [&uFlags, uBits] { return ( uFlags & uBits ) != 0; },
                             [&uFlags, uBits]( bool bSet ) { uFlags = bSet ? uFlags | uBits : uFlags & ~uBits; } } );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Button( std::string xLabel, std::function<void()> fnCallback,
                                            std::optional<Mireo_Key_Combination> xHotKey )
{
    Pointer pxDialog = Label( std::move( xLabel ) );
    auto& xButton = pxDialog->Add<Mireo_Gadget_Button>( MireoGlyph_Button );
    // Goes into m_fnCallback, which NoteChange schedules, and not into the button's own click
    // function, which would run in the middle of the update.
    xButton.m_fnCallback = std::move( fnCallback );
    xButton.m_xHotKey = xHotKey;
    return pxDialog;
}

// Stacks an up arrow, iRows line buttons and a down arrow, with the scroll bar beside the lines;
// the whole is fWidth + 1 by iRows + 2 cells. The lines are fixed gadgets: scrolling only changes
// which entry each one looks up.
Mireo_Dialog::Pointer Mireo_Dialog::StringList( const std::vector<std::string>& axEntries, int& iSelected, int iRows,
                                                float fWidth )
{
    Pointer pxDialog = Label( {} );
    // The offset lives in the dialog because the closures below go on using it after this function
    // has returned.
    int& iOffset = pxDialog->m_iListOffset;
    const auto fnCount = [&axEntries] { return static_cast<int>( axEntries.size() ); };
    // Ten entries in four rows give 6, so the last page is full; three entries give 0, which also
    // keeps the clamp's bounds in order.
    const auto fnLastOffset = [fnCount, iRows] { return std::max( fnCount() - iRows, 0 ); };
    const auto fnMove = [&iOffset, fnLastOffset]( int iBy ) { iOffset = std::clamp( iOffset + iBy, 0, fnLastOffset() ); };
    pxDialog->m_fnEachFrame = [&iSelected, fnCount, fnMove] {
        // A move by 0 only clamps, which pulls the offset back when the list has become shorter
        // since the last frame.
        fnMove( 0 );
        // An empty list leaves the selection at 0, so users of iSelected must still check the size
        // before they index.
        iSelected = std::clamp( iSelected, 0, std::max( fnCount() - 1, 0 ) );
    };

    pxDialog->AddAt<Mireo_Gadget_Button>( {}, MireoGlyph_Up, [fnMove] { fnMove( -1 ); } );
    for ( int iRow = 0; iRow < iRows; ++iRow )
    {
        const auto fnText = [&axEntries, &iOffset, fnCount, iRow] {
            // Rows beyond the end of a short list show an empty text, and a click on one keeps the
            // selection as it was.
            return iOffset + iRow < fnCount() ? axEntries[iOffset + iRow] : std::string();
        };
        const auto fnSelect = [&iSelected, &iOffset, fnCount, iRow] {
            iSelected = iOffset + iRow < fnCount() ? iOffset + iRow : iSelected;
        };
        auto& xEntry = pxDialog->AddAt<Mireo_Gadget_Button>( { 0.0f, static_cast<float>( iRow + 1 ) }, fnText, fWidth, fnSelect );
        xEntry.m_fnIsHighlighted = [&iSelected, &iOffset, iRow] { return iSelected == iOffset + iRow; };
    }
    pxDialog->AddAt<Mireo_Gadget_Button>( { 0.0f, static_cast<float>( iRows + 1 ) }, MireoGlyph_Down, [fnMove] { fnMove( 1 ); } );
    pxDialog->AddAt<Mireo_Gadget_ScrollBar>( { fWidth, 1.0f }, iOffset, fnLastOffset, iRows );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Icon( int iTexture, int iIcon, bool& bSet )
{
    Pointer pxDialog = Label( {} );
    pxDialog->Add<Mireo_Gadget_Image>( iTexture, iIcon, bSet );
    return pxDialog;
}

Mireo_Dialog::Pointer Mireo_Dialog::Image( int iTexture, Mireo_Vector_2 xTextureSize, const Mireo_ScreenRectangle& xTexels,
                                           std::function<void()> fnCallback )
{
    Pointer pxDialog = Label( {} );
    pxDialog->Add<Mireo_Gadget_Image>( iTexture, xTextureSize, xTexels ).m_fnCallback = std::move( fnCallback );
    return pxDialog;
}

// Takes ownership and widens the dialog to hold the gadget. The size is read only here, so a
// gadget that grows later does not widen it. The returned reference survives further additions,
// since the vector holds pointers and only those move.
Mireo_Gadget& Mireo_Dialog::Adopt( std::unique_ptr<Mireo_Gadget> pxGadget, Mireo_Vector_2 xPosition )
{
    pxGadget->m_xPosition = xPosition;
    const Mireo_Vector_2 xEnd = xPosition + pxGadget->m_xSize;
    m_xSize = { std::max( m_xSize.x, xEnd.x ), std::max( m_xSize.y, xEnd.y ) };
    return *m_apxGadgets.emplace_back( std::move( pxGadget ) );
}

void Mireo_Dialog::Update( Mireo_Vector_2 xPlace, bool bTakesPointer )
{
    m_xPlace = xPlace;
    if ( m_fnEachFrame )
        m_fnEachFrame();
    // The tooltip does not depend on m_bIsEnabled, so a disabled row can still explain itself.
    if ( bTakesPointer && !m_xTooltip.empty() && Mireo_Cursor::IsInTextRect( xPlace, GetSize().x, GetSize().y ) )
        Mireo_Overlay_System::SetTooltip( m_xTooltip );
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->Update( xPlace, bTakesPointer, m_bIsEnabled );
}

void Mireo_Dialog::Render( uint32_t uAlpha ) const
{
    // The alpha fills the top byte and the colours the lower three, so an OR joins them.
    Mireo_Gadget::DrawText( m_xPlace, uAlpha | ( m_bIsEnabled ? Mireo_Gadget::COLOUR_ENABLED : Mireo_Gadget::COLOUR_DISABLED ),
                            m_xLabel.c_str() );
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->Render( uAlpha, m_bIsEnabled );
}
