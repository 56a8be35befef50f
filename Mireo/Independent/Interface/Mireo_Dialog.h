/*
 * Holds a row's label, its gadgets and the size that they cover together. Add and AddAt construct
 * a gadget and pass it to Adopt, which owns it from then on and grows the size from which the next
 * Add starts. Some factory functions leave closures that refer to the dialog's own members, so
 * pass the Pointer about and never move the dialog itself.
 */
#pragma once

// One row of a tool overlay: a label and, to its right, its gadgets. The static functions make the usual kinds; the values that
// they are given must outlive the dialog.

#include "Interface/Mireo_Gadget.h"

#include <memory>
#include <vector>

class Mireo_Dialog
{
public:
    using Pointer = std::unique_ptr<Mireo_Dialog>;

    static constexpr int NO_ID = -1;

    explicit Mireo_Dialog( std::string xLabel = {} );

    static Pointer Label( std::string xText ) { return std::make_unique<Mireo_Dialog>( std::move( xText ) ); }
    static Pointer LiveLabel( const std::string& xText );
    static Pointer Float( std::string xLabel, float& fValue, float fMin, float fMax, float fStep, const char* szFormat = "%.2f" );
    static Pointer Int( std::string xLabel, int& iValue, int iMin, int iMax, int iStep = 1, const char* szFormat = "%d" );
    static Pointer Angle( std::string xLabel, float& fRadians, float fMinDegrees, float fMaxDegrees, float fStepDegrees );
    static Pointer ColourComponent( std::string xLabel, float& fChannel ); // 0 to 1, shown as 0 to 255
    static Pointer Ranged( float& fValue, const float& fMin, const float& fMax, const char* szFormat = "%.2f" );
    static Pointer Text( std::string xLabel, std::string& xText, int iMaxLength );
    static Pointer Toggle( std::string xLabel, bool& bValue );
    static Pointer Flags( std::string xLabel, uint32_t& uFlags, uint32_t uBits );
    static Pointer Button( std::string xLabel, std::function<void()> fnCallback,
                           std::optional<Mireo_Key_Combination> xHotKey = {} );
    static Pointer StringList( const std::vector<std::string>& axEntries, int& iSelected, int iRows, float fWidth );
    static Pointer Icon( int iTexture, int iIcon, bool& bSet );
    static Pointer Image( int iTexture, Mireo_Vector_2 xTextureSize, const Mireo_ScreenRectangle& xTexels,
                          std::function<void()> fnCallback );

    // To the right of what there is; or at a place of the caller's.
    template <class T, class... Args> T& Add( Args&&... axArguments )
    {
        // A row with no width yet starts at cell 0 without a gap; otherwise a width of 5 puts the
        // gadget at 6.
        return AddAt<T>( { m_xSize.x > 0.0f ? m_xSize.x + GAP : 0.0f, 0.0f }, std::forward<Args>( axArguments )... );
    }
    template <class T, class... Args> T& AddAt( Mireo_Vector_2 xPosition, Args&&... axArguments )
    {
        // The cast is sound because Adopt returns the very object that was made here as a T.
        return static_cast<T&>( Adopt( std::make_unique<T>( std::forward<Args>( axArguments )... ), xPosition ) );
    }

    void Update( Mireo_Vector_2 xPlace, bool bTakesPointer );
    void Render( uint32_t uAlpha ) const;

    // The label is measured again because a live one can outgrow the size taken at construction.
    // Gadgets that were already placed do not move for it.
    Mireo_Vector_2 GetSize() const { return { std::max( m_xSize.x, static_cast<float>( m_xLabel.size() ) ), m_xSize.y }; }

    bool m_bIsEnabled = true;
    int m_iID = NO_ID;
    std::string m_xTooltip;
    // Runs in Update before the gadgets do, even when the dialog is disabled.
    std::function<void()> m_fnEachFrame;

private:
    static constexpr float GAP = 1.0f;

    static Pointer Number( std::string xLabel, const Mireo_BoundNumber& xNumber, double dStep );
    // Each way of adding a gadget must end here, or m_xSize would not cover it.
    Mireo_Gadget& Adopt( std::unique_ptr<Mireo_Gadget> pxGadget, Mireo_Vector_2 xPosition );

    std::string m_xLabel;
    Mireo_Vector_2 m_xPlace = {};
    Mireo_Vector_2 m_xSize;
    int m_iListOffset = 0; // of a string list
    std::vector<std::unique_ptr<Mireo_Gadget>> m_apxGadgets;
};
