#pragma once

// The controls of the tool interface. Places and sizes are text cells; a gadget's place counts from its dialog's. What a gadget
// is bound to belongs to its maker, and must outlive it.

#include "Core/Mireo_Maths.h"
#include "Interface/Mireo_Key_Combination.h"
#include "Rendering/Mireo_ScreenQuad.h"

#include <functional>
#include <optional>
#include <string>

// The characters of the tools font that are no letters.
enum Mireo_ToolsGlyph : char
{
    MireoGlyph_Decrease = 1,
    MireoGlyph_BoxLeft,
    MireoGlyph_BoxMiddle,
    MireoGlyph_BoxRight,
    MireoGlyph_Increase,
    MireoGlyph_Tick,
    MireoGlyph_Restore,
    MireoGlyph_Close,
    MireoGlyph_Minimise,
    MireoGlyph_Button,
    MireoGlyph_Up,
    MireoGlyph_Down
};

// A value of its maker's, as a gadget sees it.
template <class T> struct Mireo_Binding
{
    static Mireo_Binding To( auto& xValue )
    {
        return { [&xValue] { return static_cast<T>( xValue ); },
                 [&xValue]( T xNew ) { xValue = static_cast<std::remove_reference_t<decltype( xValue )>>( xNew ); } };
    }

    std::function<T()> m_fnGet;
    std::function<void( T )> m_fnSet;
};

// Setting it keeps it within its range.
struct Mireo_BoundNumber
{
    void Set( double dValue ) const { m_xValue.m_fnSet( std::min( std::max( dValue, m_fnMin() ), m_fnMax() ) ); }
    std::string Format( double dValue ) const;

    Mireo_Binding<double> m_xValue;
    std::function<double()> m_fnMin, m_fnMax;
    const char* m_szFormat;
    bool m_bWhole;
};

class Mireo_Gadget
{
public:
    static constexpr uint32_t COLOUR_ENABLED = 0xFFFFFF, COLOUR_DISABLED = 0x555555;
    static constexpr uint32_t COLOUR_HIGHLIGHTED = 0x00FF00, COLOUR_ACTED = 0xFF0000;

    Mireo_Gadget( const Mireo_Gadget& ) = delete;
    virtual ~Mireo_Gadget();

    void Update( Mireo_Vector_2 xOrigin, bool bTakesPointer, bool bDialogEnabled );
    void Render( uint32_t uAlpha, bool bDialogEnabled ) const; // the alpha is in the top byte

    virtual void OnFocusLost() {}

    static void DrawBox( Mireo_Vector_2 xPlace, Mireo_Vector_2 xSize, uint32_t uColour, int iTexture = MIREO_TEXTURE_NONE,
                         const Mireo_ScreenRectangle& xRegion = { 0, 0, 1, 1 } );
    static void DrawText( Mireo_Vector_2 xPlace, uint32_t uColour, const char* szText );

    Mireo_Vector_2 m_xPosition = {};
    Mireo_Vector_2 m_xSize;
    bool m_bIsVisible = true;
    bool m_bIsEnabled = true;
    bool* m_pbChanged = nullptr;        // set when the user changes it or sets it off
    std::function<void()> m_fnCallback; // likewise, after the update

protected:
    explicit Mireo_Gadget( Mireo_Vector_2 xSize ) : m_xSize( xSize ) {}

    virtual void Process() {} // each frame while it is visible and enabled
    virtual void Draw( uint32_t uColour ) const = 0;

    bool IsClicked() const { return m_bPointerOver && Mireo_Input_System::IsKeyPressed( MireoKey_MouseLeft ); }
    void NoteChange();

    Mireo_Vector_2 m_xPlace = {}; // on the screen
    bool m_bPointerOver = false;

private:
    bool m_bActed = false; // in this frame
};

// A glyph, a label or a line of a list: whatever is a text that a click sets off.
class Mireo_Gadget_Button : public Mireo_Gadget
{
public:
    Mireo_Gadget_Button( std::function<std::string()> fnText, float fWidth, std::function<void()> fnClick = {} )
        : Mireo_Gadget( { fWidth, 1.0f } ), m_fnText( std::move( fnText ) ), m_fnClick( std::move( fnClick ) )
    {
    }
    explicit Mireo_Gadget_Button( Mireo_ToolsGlyph eGlyph, std::function<void()> fnClick = {} )
        : Mireo_Gadget_Button( [eGlyph] { return std::string( 1, eGlyph ); }, 1.0f, std::move( fnClick ) )
    {
    }

    std::optional<Mireo_Key_Combination> m_xHotKey;
    std::function<bool()> m_fnIsHighlighted;

protected:
    void Process() override;
    void Draw( uint32_t uColour ) const override;

private:
    std::function<std::string()> m_fnText;
    std::function<void()> m_fnClick; // at once
};

class Mireo_Gadget_CheckBox final : public Mireo_Gadget_Button
{
public:
    explicit Mireo_Gadget_CheckBox( const Mireo_Binding<bool>& xValue );

protected:
    void Draw( uint32_t uColour ) const override;

private:
    std::function<bool()> m_fnIsSet;
};

// The first mouse button takes one step, the second ten; held, they repeat.
class Mireo_Gadget_StepButton final : public Mireo_Gadget
{
public:
    Mireo_Gadget_StepButton( Mireo_BoundNumber xNumber, double dStep )
        : Mireo_Gadget( { 1.0f, 1.0f } ), m_xNumber( std::move( xNumber ) ), m_dStep( dStep )
    {
    }

protected:
    void Process() override;
    void Draw( uint32_t uColour ) const override;

private:
    Mireo_BoundNumber m_xNumber;
    double m_dStep;
    float m_fSecondsToRepeat = 0.0f;
};

// A click gives it the keyboard. Enter, or losing the keyboard, hands the text over; Escape drops it.
class Mireo_Gadget_TextEdit : public Mireo_Gadget
{
public:
    static constexpr int MAX_LENGTH = 50;

    Mireo_Gadget_TextEdit( Mireo_Binding<std::string> xText, int iMaxLength, std::string xAccepted = {} ); // empty: any character

    void OnFocusLost() override;
    static char GetTypedCharacter(); // 0 for none

protected:
    void Process() override;
    void Draw( uint32_t uColour ) const override;

private:
    Mireo_Binding<std::string> m_xText;
    size_t m_uMaxLength;
    std::string m_xAccepted;
    std::optional<std::string> m_xTyped;
};

// What is no number changes nothing; a number keeps only the digits that the format shows.
class Mireo_Gadget_NumberEdit final : public Mireo_Gadget_TextEdit
{
public:
    explicit Mireo_Gadget_NumberEdit( const Mireo_BoundNumber& xNumber );
};

class Mireo_Gadget_Bar final : public Mireo_Gadget
{
public:
    Mireo_Gadget_Bar( const float& fValue, float fMin, float fMax, float fWidth );

protected:
    void Draw( uint32_t uColour ) const override;

private:
    const float& m_fValue;
    float m_fMin, m_fMax;
};

// For a list of so many visible rows, whose offset runs from 0 to what the function gives.
class Mireo_Gadget_ScrollBar final : public Mireo_Gadget
{
public:
    Mireo_Gadget_ScrollBar( const int& iOffset, std::function<int()> fnMax, int iRows )
        : Mireo_Gadget( { 1.0f, static_cast<float>( iRows ) } ), m_iOffset( iOffset ), m_fnMax( std::move( fnMax ) )
    {
    }

protected:
    void Draw( uint32_t uColour ) const override;

private:
    const int& m_iOffset;
    std::function<int()> m_fnMax;
};

class Mireo_Gadget_Image final : public Mireo_Gadget
{
public:
    Mireo_Gadget_Image( int iTexture, int iIcon, bool& bSet ); // one of a grid of 25 x 25, which a click toggles
    Mireo_Gadget_Image( int iTexture, Mireo_Vector_2 xTextureSize, const Mireo_ScreenRectangle& xTexels );

protected:
    void Process() override;
    void Draw( uint32_t uColour ) const override;

private:
    int m_iTexture;
    Mireo_ScreenRectangle m_xRegion;
    bool* m_pbSet = nullptr;
};
