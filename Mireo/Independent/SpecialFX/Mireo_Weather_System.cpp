#include "SpecialFX/Mireo_Weather_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

void Mireo_WeatherBox::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xBox, m_uOpenSides, m_uID, m_uGroup );
}

void Mireo_Weather_System::Reset()
{
    SetBoxes( {} );
    s_bRaining = s_bLensDrops = false;
    s_xSettings = {};
    MIREO_PENDING( "renew the lens drops, put every camera out in the rain, and look the rain's textures up" );
}

void Mireo_Weather_System::SetBoxes( std::vector<Mireo_WeatherBox> axBoxes )
{
    s_axBoxes = std::move( axBoxes );
    s_uNextBoxID = s_axBoxes.empty() ? 0 : std::ranges::max( s_axBoxes, {}, &Mireo_WeatherBox::m_uID ).m_uID + 1;
}

void Mireo_Weather_System::SetCameraLensDrops( bool, int )
{
    MIREO_PENDING( "show drops on the lens of a camera" );
}
