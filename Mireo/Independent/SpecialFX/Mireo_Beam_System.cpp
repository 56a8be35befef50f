/*
 * Keeps a fixed pool of light streaks, ages and moves them once per update, and draws them for
 * each camera they are meant for. A slot is in use while its id is not MIREO_NO_BEAM, so ending a
 * beam is just clearing that id, and nothing is allocated or moved. CreateBeam or a network
 * message fills a slot, Update spends its life through Beam_Update, and Render passes what is left
 * to Beam_Draw, which blends widths and colours by the remaining life. The texture is looked up on
 * first use and its id shared by Render and WarmUp.
 */
#include "SpecialFX/Mireo_Beam_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Network/Mireo_Message.h"
#include "Rendering/Mireo_Colour.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_EffectPass.h"

namespace
{
// Rates up to this one take no life away. The assertion in Beam_Update accepts exactly 0 as the
// way to ask for a lasting beam.
constexpr float BEAM_LEAST_DECAY_RATE = 0.001f;
// About 1.1 degrees between the beam and the line from its start to the camera; closer than that,
// the strip would shrink to almost nothing.
constexpr float BEAM_END_ON = 0.9998f; // cosine

// The diagonal of a quarter of the texture runs along the beam: the first tip, the four corners of the band, the other tip.
constexpr Mireo_Vector_2 s_axBeamTextureCoordinates[] = {
    { 0, 0 }, { 0, 0.5f }, { 0.5f, 0 }, { 0.5f, 1 }, { 1, 0.5f }, { 1, 1 }
};

std::array<Mireo_Beam, Mireo_Beam_System::MAX_BEAMS> s_axBeams; // a free one has no id
uint32_t s_uNextBeamID = 1;
int s_iBeamTextureID = MIREO_TEXTURE_NONE;

// With MIREO_NO_BEAM, a free one.
Mireo_Beam* Beam_Find( uint32_t uBeamID )
{
    // Free slots all share the id MIREO_NO_BEAM, so searching for it gives the first free one, or
    // null when the pool is full.
    const auto xFound = std::ranges::find( s_axBeams, uBeamID, &Mireo_Beam::m_uBeamID );
    return xFound != s_axBeams.end() ? &*xFound : nullptr;
}

// It outlasts the levels.
int Beam_GetTexture()
{
    if ( s_iBeamTextureID == MIREO_TEXTURE_NONE )
    {
        s_iBeamTextureID = Mireo_TextureManagement::FindOrAddTexture( "\\specialfx\\beams.bmp", MIREO_TEXTURE_GROUP_PERMANENT );
        Mireo_TextureManagement::LoadTextures();
    }
    return s_iBeamTextureID;
}

void Beam_Update( Mireo_Beam& xBeam )
{
    // The exchange uses up the step set by AdvanceBeam, so it counts for one update and the frame
    // time returns afterwards. A step of 0 is still a step: it holds the beam still for that
    // update.
    const float fSeconds = std::exchange( xBeam.m_fNextStep, std::nullopt ).value_or( Mireo_Timers::GetGameFrameTime() );

    MIREO_ASSERT( xBeam.m_fDecayRate == 0.0f || xBeam.m_fDecayRate > BEAM_LEAST_DECAY_RATE, "" );
    // With a rate of 0.5 and a step of 0.02 s the life falls by 0.01, so a full life lasts two
    // seconds.
    if ( xBeam.m_fDecayRate > BEAM_LEAST_DECAY_RATE )
        xBeam.m_fLife -= fSeconds * xBeam.m_fDecayRate;
    // The direction is the stored one, not worked out from the ends again. A start that is faster
    // than the end can therefore overtake it without either turning round.
    xBeam.m_xStart += xBeam.m_xDirection * ( fSeconds * xBeam.m_xTemplate.m_fStartSpeed );
    xBeam.m_xEnd += xBeam.m_xDirection * ( fSeconds * xBeam.m_xTemplate.m_fEndSpeed );
    if ( xBeam.m_fLife <= 0.0f )
        xBeam.m_uBeamID = MIREO_NO_BEAM;
}

uint32_t Beam_MixColours( const Mireo_BeamTemplate::Colour& afAtZeroLife, const Mireo_BeamTemplate::Colour& afAtFullLife,
                          float fLife )
{
    const auto fnMix = [&]( int i ) {
        // Life is the share of the full-life colour: an alpha of 0 at zero life and 0.8 at full
        // life gives 0.2 at a life of 0.25. The clamp keeps template values outside 0 to 1 from
        // reaching the packed colour.
        return std::clamp( Mireo_Maths::Lerp( afAtZeroLife[i], afAtFullLife[i], fLife ), 0.0f, 1.0f );
    };
    return Mireo_Colour{ fnMix( 0 ), fnMix( 1 ), fnMix( 2 ), fnMix( 3 ) }.ToARGB();
}

void Beam_Draw( const Mireo_Beam& xBeam, const Mireo_CameraRecord& xCamera, const Mireo_EffectPass& xPass )
{
    const Mireo_BeamTemplate& xLook = xBeam.m_xTemplate;
    const float fWidth = Mireo_Maths::Lerp( xLook.m_fWidthAtZeroLife, xLook.m_fWidthAtFullLife, xBeam.m_fLife );
    const uint32_t uStartColour =
        Beam_MixColours( xLook.m_afStartColourAtZeroLife, xLook.m_afStartColourAtFullLife, xBeam.m_fLife );
    const uint32_t uEndColour = Beam_MixColours( xLook.m_afEndColourAtZeroLife, xLook.m_afEndColourAtFullLife, xBeam.m_fLife );
    const int iQuadrant = xLook.m_iTextureQuadrant;
    // Quadrant 1 is offset in u, 2 in v and 3 in both; any other number falls back to the one at
    // the origin.
    const Mireo_Vector_2 xQuadrant = { iQuadrant == 1 || iQuadrant == 3 ? 0.5f : 0.0f,
                                       iQuadrant == 2 || iQuadrant == 3 ? 0.5f : 0.0f };

    // Along the beam and across it, as the picture shows it. Seen exactly end-on it has no such direction, and any will do.
    const Mireo_Vector_3 xView = xCamera.m_xOrientation.GetColumn( 2 );
    const Mireo_Vector_3 xToCamera = ( xCamera.m_xPosition - xBeam.m_xStart ).Normalised();
    // The inner product is perpendicular to the beam and to the line of sight; crossing it with
    // the view axis brings the beam's direction into the picture plane. Both offsets then lie in
    // that plane, so the streak faces the camera whichever way the beam runs.
    Mireo_Vector_3 xTip = Mireo_Vector_3::CrossProduct( xView, Mireo_Vector_3::CrossProduct( xBeam.m_xDirection, xToCamera ) );
    if ( xTip.Normalise() == 0.0f )
        xTip = xCamera.m_xOrientation.GetColumn( 1 );
    xTip *= fWidth;
    // The view axis and the tip are at right angles, so this is as long as the tip, and the band
    // is twice fWidth across.
    const Mireo_Vector_3 xSide = Mireo_Vector_3::CrossProduct( xView, xTip );

    const auto fnAtStart = [&]( const Mireo_Vector_3& xOffset, int iPoint ) {
        // Halving fits the coordinates into one quadrant: point 3, at (0.5, 1), lands at (0.75,
        // 0.5) in quadrant 1.
        return Mireo_EffectPass::MakeVertex( xBeam.m_xStart + xOffset, uStartColour,
                                             xQuadrant + s_axBeamTextureCoordinates[iPoint] / 2 );
    };
    const auto fnAtEnd = [&]( const Mireo_Vector_3& xOffset, int iPoint ) {
        return Mireo_EffectPass::MakeVertex( xBeam.m_xEnd + xOffset, uEndColour,
                                             xQuadrant + s_axBeamTextureCoordinates[iPoint] / 2 );
    };
    // Seen from the side, six corners make one strip: a point at the start, the band between the
    // ends, and a point at the far end.
    if ( std::abs( Mireo_Vector_3::DotProduct( xToCamera, xBeam.m_xDirection ) ) <= BEAM_END_ON )
    {
        xPass.Draw( D3DPT::TriangleStrip, std::array{ fnAtStart( xTip, 0 ), fnAtStart( -xSide, 1 ), fnAtStart( xSide, 2 ),
                                                      fnAtEnd( -xSide, 3 ), fnAtEnd( xSide, 4 ), fnAtEnd( -xTip, 5 ) } );
        return;
    }
    // Seen nearly end-on, each end becomes a square of its own around its position. Both of its
    // tips take the same texture point, so the pointed end of the picture is mirrored into a whole
    // glow.
    xPass.Draw( D3DPT::TriangleFan,
                std::array{ fnAtStart( -xSide, 1 ), fnAtStart( xTip, 0 ), fnAtStart( xSide, 2 ), fnAtStart( -xTip, 0 ) } );
    xPass.Draw( D3DPT::TriangleFan,
                std::array{ fnAtEnd( -xSide, 4 ), fnAtEnd( xTip, 5 ), fnAtEnd( xSide, 3 ), fnAtEnd( -xTip, 5 ) } );
}

bool Beam_IsShownTo( const Mireo_Beam& xBeam, uint32_t uViewer )
{
    // MIREO_GUID_UNREGISTERED switches a condition off. Both must hold, so a beam that names one
    // viewer as the only and the excluded one is shown to nobody.
    return xBeam.m_uBeamID != MIREO_NO_BEAM &&
           ( xBeam.m_uExcludedViewer == MIREO_GUID_UNREGISTERED || xBeam.m_uExcludedViewer != uViewer ) &&
           ( xBeam.m_uOnlyViewer == MIREO_GUID_UNREGISTERED || xBeam.m_uOnlyViewer == uViewer );
}
}

void Mireo_BeamTemplate::Fields( Mireo_RecordCursor& xRecord )
{
    // The order of the fields here is their order in the record, so whatever writes a template and
    // whatever reads it must agree on it.
    xRecord.Field( m_fWidthAtFullLife, m_fWidthAtZeroLife, m_fStartSpeed, m_fEndSpeed, m_fDecayRate, m_iTextureQuadrant );
    xRecord.Field( m_afStartColourAtFullLife, m_afEndColourAtFullLife, m_afStartColourAtZeroLife, m_afEndColourAtZeroLife );
}

void Mireo_Message_CreateBeam::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xStart, m_xEnd, m_xTemplate, m_fDecayRate );
}

void Mireo_Beam_System::Initialise()
{
    Reset();
    // Reset leaves the texture id alone; clearing it here makes the next Render or WarmUp look the
    // texture up again.
    s_iBeamTextureID = MIREO_TEXTURE_NONE;
}

void Mireo_Beam_System::Reset()
{
    // Addresses and ids kept from before must be dropped by their owners: the slots are free
    // again, and since ids restart at 1, an old id can match a new beam.
    s_axBeams.fill( {} );
    s_uNextBeamID = 1;
}

Mireo_Beam* Mireo_Beam_System::CreateBeam( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd,
                                           const Mireo_BeamTemplate& xTemplate, uint32_t uOnlyViewer, uint32_t uExcludedViewer )
{
    // Ends that coincide give no direction to normalise, so such a beam is refused before a slot
    // is sought.
    Mireo_Beam* const pxBeam = xStart != xEnd ? Beam_Find( MIREO_NO_BEAM ) : nullptr;
    if ( pxBeam )
    {
        *pxBeam = { .m_xStart = xStart,
                    .m_xEnd = xEnd,
                    .m_xDirection = ( xEnd - xStart ).Normalised(),
                    .m_xTemplate = xTemplate,
                    .m_fDecayRate = xTemplate.m_fDecayRate,
                    .m_uBeamID = s_uNextBeamID++,
                    .m_uOnlyViewer = uOnlyViewer,
                    .m_uExcludedViewer = uExcludedViewer };
    }
    return pxBeam;
}

void Mireo_Beam_System::HandleCreateMessage( const Mireo_Message* pxMessage )
{
    Mireo_Message_CreateBeam xRequest;
    if ( !MIREO_VERIFY( pxMessage && pxMessage->Read( xRequest ), "Couldn't access message data!" ) )
        return;

    Mireo_Beam* const pxBeam = CreateBeam( xRequest.m_xStart, xRequest.m_xEnd, xRequest.m_xTemplate );
    // CreateBeam has already copied the template's rate, and updates read the beam's own, so the
    // override has to come after it.
    if ( pxBeam && xRequest.m_fDecayRate != 0.0f )
        pxBeam->m_fDecayRate = xRequest.m_fDecayRate;
}

void Mireo_Beam_System::DestroyBeam( uint32_t uBeamID )
{
    MIREO_ASSERT( uBeamID < s_uNextBeamID, "Invalid beam ID." );
    // For MIREO_NO_BEAM this finds a free slot and frees it again, which changes nothing. A beam
    // that has already decayed isn't found.
    if ( Mireo_Beam* pxBeam = Beam_Find( uBeamID ) )
        pxBeam->m_uBeamID = MIREO_NO_BEAM;
}

void Mireo_Beam_System::AdvanceBeam( uint32_t uBeamID, float fSeconds )
{
    MIREO_ASSERT( uBeamID < s_uNextBeamID, "Unexpected beam ID" );
    // The id needs its own check here, as Beam_Find would answer MIREO_NO_BEAM with a free slot.
    // Steps add up until the next update: 0.1 and then 0.2 make 0.3, and a negative sum is held at
    // 0, so a beam never runs backwards.
    if ( Mireo_Beam* pxBeam = uBeamID != MIREO_NO_BEAM ? Beam_Find( uBeamID ) : nullptr )
        pxBeam->m_fNextStep = std::max( pxBeam->m_fNextStep.value_or( 0.0f ) + fSeconds, 0.0f );
}

void Mireo_Beam_System::Update()
{
    for ( Mireo_Beam& xBeam : s_axBeams )
    {
        if ( xBeam.m_uBeamID != MIREO_NO_BEAM )
            Beam_Update( xBeam );
    }
}

void Mireo_Beam_System::Render()
{
    // Leaving early also spares the texture lookup while no beam exists.
    if ( GetNumberOfBeams() == 0 )
        return;

    const Mireo_EffectPass xPass( MireoBlend_Additive, Beam_GetTexture() );
    xPass.ForEachCamera( [&]( const Mireo_CameraRecord& xCamera ) {
        for ( const Mireo_Beam& xBeam : s_axBeams )
        {
            if ( Beam_IsShownTo( xBeam, xCamera.m_uViewingEntity ) )
                Beam_Draw( xBeam, xCamera, xPass );
        }
    } );
}

void Mireo_Beam_System::WarmUp()
{
    // The blend mode and texture must match those in Render, or the pass prepared here would not
    // be the one drawn with.
    Mireo_EffectPass( MireoBlend_Additive, Beam_GetTexture() ).WarmUp();
}

int Mireo_Beam_System::GetNumberOfBeams()
{
    return MAX_BEAMS - static_cast<int>( std::ranges::count( s_axBeams, MIREO_NO_BEAM, &Mireo_Beam::m_uBeamID ) );
}
