#include "Levels/Content_Weather.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

void Content_Weather::AddMist( uint32_t uID, const Content_Rectangle& xArea, const std::function<bool( Mireo_Vector_2 )>& fnLies )
{
    // Pixels are its price, so the puffs only just meet.
    constexpr float CELL = 3, PUFF_REACH = 3, SUNK = 0.5f;
    const Content_Region& xRegion = m_xLand.GetRegion();

    Tovak_SmokeVolume& xMist = m_axMists.emplace_back();
    xMist.m_uID = uID;
    xMist.m_usWidth = uint16_t( std::ceil( xArea.GetSize().x / CELL ) );
    xMist.m_usDepth = uint16_t( std::ceil( xArea.GetSize().y / CELL ) );
    xMist.m_xBox = MIREO_EMPTY_AABB;
    xMist.m_xBox.AddPoint( xRegion.GetWorldPoint( { xArea.m_fLeft, xArea.m_fBottom }, Content_Region::WATER_LEVEL ) );
    xMist.m_xBox.AddPoint( xRegion.GetWorldPoint( { xArea.m_fRight, xArea.m_fTop }, PUFF_REACH ) );
    xMist.m_xCentre = xMist.m_xBox.GetCentre();
    xMist.m_fRadius = xMist.m_xBox.GetSize().Magnitude() / 2 + PUFF_REACH;

    xMist.m_afHeights.assign( xMist.m_usWidth * xMist.m_usDepth, Tovak_SmokeVolume::NO_SMOKE );
    for ( uint32_t uCell = 0; uCell < xMist.m_afHeights.size(); ++uCell )
    {
        const Mireo_Vector_2 xPlace = xRegion.GetPlace( xMist.GetPuffPosition( uCell ) );
        if ( fnLies( xPlace ) )
            xMist.m_afHeights[uCell] =
                xRegion.GetWorldPoint( xPlace, std::max( m_xLand.GetHeight( xPlace ), Content_Region::WATER_LEVEL ) - SUNK ).y;
    }
}

void Content_Weather::AddHalos()
{
    constexpr float INDOOR_SIZE = 0.55f;
    const bool bNight = m_xLand.GetRegion().m_xAir.IsNight();
    const float fOutdoorSize = bNight ? 0.85f : 0.45f, fOutdoorStrength = bNight ? 1 : 0.6f; // by day it is no second sun
    for ( const Content_Lamp& xLamp : m_xLand.GetMiddle().GetScene().m_axLamps )
    {
        const float fStrength = xLamp.m_xRoom ? 1 : fOutdoorStrength;
        m_axHalos.push_back( { .m_fRed = fStrength,
                               .m_fGreen = 0.68f * fStrength,
                               .m_fBlue = 0.34f * fStrength,
                               .m_fSize = xLamp.m_xRoom ? INDOOR_SIZE : fOutdoorSize,
                               .m_xPosition = xLamp.m_xPosition,
                               .m_uFlags = 0 } );
    }
}

void Content_Weather::Write( Mireo_ChunkWriter& xFile, std::span<const Mireo_AABB> axRooms, int iHaloTextureIndex ) const
{
    WriteShelters( xFile, axRooms );

    xFile.Begin( "CRNA", 0, 0, { m_axHalos.size() } );
    for ( Mireo_StaticCorona xHalo : m_axHalos )
    {
        xHalo.m_iTextureID = iHaloTextureIndex;
        xFile.Field( xHalo );
    }
    xFile.End();

    constexpr float STRENGTH = 0.3f, DRAW_DISTANCE = 70, FADE_OUT = 20, NEAR = 5, FADE_IN = 7, SPARE = 0;
    const Content_Colour xColour = m_xLand.GetRegion().m_xAir.m_xMist.Lit( 1.1f );
    xFile.Begin( "sesk", 1 ).U32( !m_axMists.empty() ).Field( STRENGTH, xColour.r, xColour.g, xColour.b );
    xFile.Field( DRAW_DISTANCE, FADE_OUT, NEAR, FADE_IN, SPARE, uint32_t( m_axMists.size() ) ).Array( m_axMists ).End();
}

// They are there in a dry level too, for a rain that is switched on.
void Content_Weather::WriteShelters( Mireo_ChunkWriter& xFile, std::span<const Mireo_AABB> axRooms ) const
{
    // Drops end at the roof. The camera below it isn't sheltered by that, or it would see no rain outside.
    constexpr float EAVES = 0.9f, THICK = 1.5f, HEADROOM = 2.9f;

    // It is still behind the man who steps in. From there on the rain over the picture grows, within two metres.
    constexpr float STEP_BEHIND = 1.4f, GROWS = 2;
    constexpr uint32_t ALL_SIDES_OPEN = 0xF;
    Mireo_RainSettings xRain;
    xRain.m_bFalls = m_bRains;
    xRain.m_bTellsWeather = true;
    std::vector<Mireo_WeatherBox> axBoxes;
    const auto fnKeepDry = [&]( const Mireo_AABB& xPlace, const Mireo_AABB& xRoof ) {
        xRain.m_axShelters.push_back( { xRoof } );
        axBoxes.push_back( { xPlace.Grown( STEP_BEHIND + GROWS ), ALL_SIDES_OPEN, uint32_t( axBoxes.size() ) } );
    };
    for ( const Mireo_AABB& xRoom : axRooms )
    {
        Mireo_AABB xRoof = xRoom.Grown( EAVES );
        xRoof.MinY = xRoom.MinY - THICK;
        xRoof.MaxY = xRoom.MaxY - HEADROOM;
        fnKeepDry( xRoom, xRoof );
    }
    for ( const Mireo_AABB& xVault : m_xLand.GetMiddle().GetScene().m_axVaults )
        fnKeepDry( xVault, xVault );

    // The weather's first: it starts the weather anew, and the rain's then tells it whether it rains.
    const Mireo_WeatherSettings xSettings;
    constexpr uint32_t UNUSED = 0;
    xFile.Begin( "WTHR", 6, 0, { axBoxes.size(), m_bRains, xSettings.m_fFirstValue, xSettings.m_fSecondValue, UNUSED, UNUSED } );
    xFile.Array( axBoxes ).Field( xSettings.m_auTrailingWords ).End();
    xFile.Begin( "AEPR" ).BeginSized().Field( xRain ).EndSized().U32( Mireo_RainSettings::TRAILER ).End();
}
