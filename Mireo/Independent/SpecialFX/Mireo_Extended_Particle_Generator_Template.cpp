#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
// Each named after what it brought.
enum
{
    GENERATOR_VERSION_BURST_COUNT = 3,
    GENERATOR_VERSION_FRAME_HOLD = 4, // and the flags below
    GENERATOR_VERSION_SIZE_SPREAD = 5,
    GENERATOR_VERSION_STRETCH = 7,
    GENERATOR_VERSION_COLLISION_CHANCE = 8,
};
constexpr uint32_t GENERATOR_LATER_FLAGS = 0x007F8000;

void GeneratorTemplate_ColourField( Mireo_RecordCursor& xRecord, Mireo_Colour& xColour )
{
    xRecord.Field( xColour.m_fAlpha, xColour.m_fRed, xColour.m_fGreen, xColour.m_fBlue );
}
}

void Mireo_FrameRectangle::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fLeft, m_fTop, m_fWidth, m_fHeight );
}

void Mireo_Extended_Particle_Generator_Template::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Field( m_uFlags );
    if ( iVersion < GENERATOR_VERSION_FRAME_HOLD )
        m_uFlags &= ~GENERATOR_LATER_FLAGS;
    const uint32_t uFrames = xRecord.Count( m_axFrames.size(), sizeof( Mireo_FrameRectangle ) );

    xRecord.Field( m_eAnimationMode, m_eBlendMode, m_fAirFollow, m_fDrag, m_fColourSpread, m_fFadeIn, m_fFadeOut, m_fEndSize,
                   m_fEndAlpha, m_fGravity, m_fSpin, m_fSwirl, m_fStartSize );
    xRecord.Field( m_afReserved[3], m_afReserved[1], m_afReserved[2], m_afReserved[0], m_afReserved[5], m_fConeMax,
                   m_afReserved[4] );
    xRecord.Field( m_fLife, m_fEndInterval, m_fInterval, m_fSpeed, m_fConeMin, m_fSpawnRadius, m_fSpawnRadiusSpread );
    if ( iVersion >= GENERATOR_VERSION_BURST_COUNT )
        xRecord.Field( m_iBurstCount );
    if ( iVersion >= GENERATOR_VERSION_FRAME_HOLD )
        xRecord.Field( m_iFrameHold );
    if ( iVersion >= GENERATOR_VERSION_SIZE_SPREAD )
        xRecord.Field( m_fSizeSpread );
    if ( iVersion >= GENERATOR_VERSION_STRETCH )
        xRecord.Field( m_uStretchOrAngles );
    if ( iVersion >= GENERATOR_VERSION_COLLISION_CHANCE )
        xRecord.Field( m_fCollisionChance );
    xRecord.Field( m_fLifeSpread, m_fIntervalSpread, m_fFrameTime, m_fDuration, m_fSpeedSpread );

    GeneratorTemplate_ColourField( xRecord, m_xMiddleColour );
    xRecord.Array( m_axFrames, uFrames );
    if ( HasFlag( FLAG_THREE_COLOURS ) )
    {
        GeneratorTemplate_ColourField( xRecord, m_xStartColour );
        GeneratorTemplate_ColourField( xRecord, m_xEndColour );
    }
    if ( HasFlag( FLAG_EXTRA_COLOUR ) )
        xRecord.Field( m_xExtraColour.m_fRed, m_xExtraColour.m_fGreen, m_xExtraColour.m_fBlue );

    if ( m_axFrames.empty() )
        m_axFrames.emplace_back();
    if ( !MIREO_VERIFY( m_eBlendMode >= 0 && m_eBlendMode < MireoBlend_Count, "A particle template has an unknown blend mode" ) )
        m_eBlendMode = MireoBlend_Additive;
}
