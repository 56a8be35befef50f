#include "Menus/Mireo_ProgressBar.h"

#include "Core/Mireo_Assert.h"

bool Mireo_ProgressBar::SetPercentage( float fPercentageComplete )
{
    MIREO_ASSERT( fPercentageComplete >= 0.0f && fPercentageComplete <= 1.0f, "invalid progress bar level" );
    m_fPercentageComplete = fPercentageComplete;
    return MIREO_PENDING( "move the edge of the fill, and tell whether it has moved" );
}

void Mireo_ProgressBar::Render()
{
    MIREO_PENDING( "draw the bar and its caption" );
}
