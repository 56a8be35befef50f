/*
 * Holds gadgets that step a bound number, percentage, volume or page. They differ in what Step
 * does at the ends: the number runs over and is clamped by Refresh, the percentage is clamped at
 * once, and the pages go round. A percentage keeps its changes in m_bStepped, from which the
 * volume's Update sets the category and plays a sample.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <cmath>

static constexpr float FINEST_STEPS_PER_WHOLE = 10000.0f; // hundredths of a percent: what can be shown

// ---- Numerical ----

Tovak_Menu_Gadget_Numerical::Tovak_Menu_Gadget_Numerical( Mireo_Menu_Item_Text& xText, int& iValue, const Range& xRange )
    : Tovak_Menu_Gadget_Stepper( xText, "unhandled data sent to numerical gadget" ), m_iValue( iValue ), m_xRange( xRange )
{
    Refresh();
}

void Tovak_Menu_Gadget_Numerical::Refresh()
{
    // Writes to the bound variable, so merely creating the gadget can change a value that is out
    // of range.
    m_iValue = std::clamp( m_iValue, m_xRange.m_iLower, m_xRange.m_iUpper );
    Show( u"%d", m_iValue );
}

bool Tovak_Menu_Gadget_Numerical::Step( int iWay )
{
    m_iValue += iWay * m_xRange.m_iStep;
    // With an upper limit of 10 and a step of 1, a step from 10 leaves 11 and answers false; the
    // next Refresh makes it 10 again.
    return m_iValue >= m_xRange.m_iLower && m_iValue <= m_xRange.m_iUpper;
}

// ---- Percentage and volume ----

Tovak_Menu_Gadget_Percentage::Tovak_Menu_Gadget_Percentage( Mireo_Menu_Item_Text& xText, float& fVariable, float fStep,
                                                            bool bWholePercent )
    : Tovak_Menu_Gadget_Stepper( xText, "unhandled data sent to percentage gadget" ), m_fVariable( fVariable ), m_fStep( fStep ),
      m_bWholePercent( bWholePercent )
{
    m_fVariable = std::clamp( m_fVariable, m_fLower, m_fUpper );
    Refresh();
}

void Tovak_Menu_Gadget_Percentage::SetLimits( float fLower, float fUpper )
{
    // Equal limits are refused too, and the old ones stay. The value itself isn't clamped to new
    // limits until the next Step.
    if ( !MIREO_VERIFY( fLower < fUpper, "Invalid limits set!" ) )
        return;
    m_fLower = fLower;
    m_fUpper = fUpper;
}

void Tovak_Menu_Gadget_Percentage::Refresh()
{
    Show( m_bWholePercent ? u"%.0f%%" : u"%.2f%%", m_fVariable * 100.0f );
}

bool Tovak_Menu_Gadget_Percentage::HandleData( int iData )
{
    Tovak_Menu_Gadget_Stepper::HandleData( iData );
    // Takes the flag away, so that Tovak_Menu_Gadget::Update plays no select sound for this step.
    const bool bMoved = std::exchange( m_bChanged, false );
    m_bStepped |= bMoved;
    return bMoved;
}

// Rounded, so that a step there and back gives the very same value, and is no change to be asked about.
bool Tovak_Menu_Gadget_Percentage::Step( int iWay )
{
    // A sum such as 0.40000001 becomes 4000 and then 0.4 again.
    const float fStepped = std::round( ( m_fVariable + float( iWay ) * m_fStep ) * FINEST_STEPS_PER_WHOLE );
    const float fBefore =
        std::exchange( m_fVariable, std::max( m_fLower, std::min( m_fUpper, fStepped / FINEST_STEPS_PER_WHOLE ) ) );
    return m_fVariable != fBefore;
}

void Tovak_Menu_Gadget_Volume::Update()
{
    // Several steps between two updates give one sample, at the last volume.
    if ( std::exchange( m_bStepped, false ) )
    {
        Mireo_Sound_System::SetCategoryVolume( m_eCategory, m_fVariable );
        PlaySample();
    }
    Tovak_Menu_Gadget_Percentage::Update();
}

// In place of the last one, or a held key would pile them up.
void Tovak_Menu_Gadget_Volume::PlaySample()
{
    Mireo_Sound_System::DestroySound( m_iSample );
    m_iSample = Mireo_Sound_System::CreateSound( SAMPLE_SOUND );
    if ( m_iSample == MIREO_INVALID_HANDLE )
        return;
    Mireo_Sound_System::SetSoundVolume( m_iSample, m_fVariable );
    Mireo_Sound_System::PlaySound( m_iSample, false );
}

// ---- Pager ----

Tovak_Menu_Gadget_Pager::Tovak_Menu_Gadget_Pager( Mireo_Menu_Item_Text& xText, Tovak_Menu_Paged& xPaged, int iNumberOfPages )
    : Tovak_Menu_Gadget_Stepper( xText, nullptr ), m_xPaged( xPaged ), m_iNumberOfPages( std::max( iNumberOfPages, 1 ) )
{
    Refresh();
}

bool Tovak_Menu_Gadget_Pager::Step( int iWay )
{
    // Adding the number of pages keeps the sum from going negative: from page 0 of 5 a step back
    // gives 4. The constructor's minimum of 1 prevents a modulo by zero.
    m_iPage = ( m_iPage + iWay + m_iNumberOfPages ) % m_iNumberOfPages;
    m_xPaged.SetPage( m_iPage );
    return true;
}
