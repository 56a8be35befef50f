#pragma once

// Gadgets that show a number: within bounds, as a percentage, as a volume, and as the number of a page.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Stepper.h"
#include "Sound/Mireo_Sound_System.h"

// A step that would pass a bound ends on it, silently.
class Tovak_Menu_Gadget_Numerical : public Tovak_Menu_Gadget_Stepper
{
public:
    struct Range
    {
        int m_iLower;
        int m_iUpper;
        int m_iStep;
    };

    Tovak_Menu_Gadget_Numerical( Mireo_Menu_Item_Text& xText, int& iValue, const Range& xRange );

    void Refresh() final; // brings the value within the bounds

private:
    bool Step( int iWay ) override;
    bool CanStep( int iWay ) const override { return iWay > 0 ? m_iValue < m_xRange.m_iUpper : m_iValue > m_xRange.m_iLower; }

    int& m_iValue;
    Range m_xRange;
};

// The variable is a share, 1 being 100%. It steps without the menus' sound: m_bStepped stands in for m_bChanged.
class Tovak_Menu_Gadget_Percentage : public Tovak_Menu_Gadget_Stepper
{
public:
    Tovak_Menu_Gadget_Percentage( Mireo_Menu_Item_Text& xText, float& fVariable, float fStep, bool bWholePercent );

    void SetLimits( float fLower, float fUpper ); // at first 0 and 1
    void Refresh() final;
    bool HandleData( int iData ) override;

    bool m_bStepped = false; // until whoever waits for that clears it

protected:
    float& m_fVariable;

private:
    bool Step( int iWay ) override;
    bool CanStep( int iWay ) const override { return iWay > 0 ? m_fVariable < m_fUpper : m_fVariable > m_fLower; }

    float m_fStep;
    bool m_bWholePercent;
    float m_fLower = 0.0f;
    float m_fUpper = 1.0f;
};

// Each step sets the category's volume at once, and plays a sample. Putting it back after a cancel is up to the page.
class Tovak_Menu_Gadget_Volume : public Tovak_Menu_Gadget_Percentage
{
public:
    static constexpr float STEP = 0.05f;
    static constexpr int SAMPLE_SOUND = 4001;

    Tovak_Menu_Gadget_Volume( Mireo_Menu_Item_Text& xText, float& fVolume, Mireo_Sound_Category eCategory )
        : Tovak_Menu_Gadget_Percentage( xText, fVolume, STEP, true ), m_eCategory( eCategory )
    {
    }

    ~Tovak_Menu_Gadget_Volume() override { Mireo_Sound_System::DestroySound( m_iSample ); }

    void Update() override;

private:
    void PlaySample();

    Mireo_Sound_Category m_eCategory;
    int m_iSample = MIREO_INVALID_HANDLE;
};

// What a pager turns the pages of. They count from 0.
class Tovak_Menu_Paged
{
public:
    virtual void SetPage( int iPage ) = 0;

protected:
    ~Tovak_Menu_Paged() = default;
};

// Goes round from the last page to the first.
class Tovak_Menu_Gadget_Pager : public Tovak_Menu_Gadget_Stepper
{
public:
    Tovak_Menu_Gadget_Pager( Mireo_Menu_Item_Text& xText, Tovak_Menu_Paged& xPaged, int iNumberOfPages );

    void Refresh() final { Show( u"%d", m_iPage + 1 ); }

private:
    bool Step( int iWay ) override;

    Tovak_Menu_Paged& m_xPaged;
    int m_iNumberOfPages;
    int m_iPage = 0;
};
