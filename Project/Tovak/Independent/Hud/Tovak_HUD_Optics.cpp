/*
 * Draws the frame around a scoped or binocular view: a picture with a blur mask, the reticle of
 * the rifle in use, and two wind cells cut from the scope's picture. The scope loads picture and
 * mask when the rifle changes and hands the texture on to its children, while the binoculars set
 * theirs in each update. The wind cells do their work while drawing: crosswind and zoom give a
 * drift, the drift a frame, and the frame a region of the sheet. A split screen has regions and
 * places of its own.
 */
#include "Hud/Tovak_HUD_Optics.h"

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_Camera_System.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_Wind.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD_Reticle.h"
#include "Interface/Tovak_Platform_HUD.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_ScopeBlurEffect_System.h"

namespace
{
constexpr float OPTICS_EDGE_COLUMN = 1.0f / 128; // of the picture: far enough in that filtering finds nothing beyond its border
constexpr Tovak_HUD_Rect OPTICS_SPLIT_BINOCULARS = { 0.0f, 0.25f, 1.0f, 0.5f };

// clang-format off
constexpr Tovak_HUD_Rect OPTICS_WIND_DIRECTION       = { 0.4365234f, 0.0833333f, 0.125f,     0.0247396f };
constexpr Tovak_HUD_Rect OPTICS_SPLIT_WIND_DIRECTION = { 0.0458984f, 0.0833333f, 0.125f,     0.0247396f };
constexpr Tovak_HUD_Rect OPTICS_WIND_STRENGTH        = { 0.4863281f, 0.1210938f, 0.0273438f, 0.0390625f };
constexpr Tovak_HUD_Rect OPTICS_SPLIT_WIND_STRENGTH  = { 0.0888672f, 0.1210938f, 0.0410156f, 0.0651042f };
// clang-format on

bool HudOptics_IsSplitScreen()
{
    return Tovak_Game_Mode::GetNumberOfLocalPlayers() > 1;
}

// Rounds to the nearest frame; a drift beyond the sheet stays on its first or last frame.
int HudOptics_ToWindFrame( float fFrame )
{
    return static_cast<int>( std::lrint( std::clamp( fFrame, 0.0f, float{ Tovak_HUD_Sheets::LAST_WIND_FRAME } ) ) );
}
}

// Squeezes x and width towards the middle and leaves the height alone. At 16:9 the share is 0.75,
// so the whole picture runs from 0.125 to 0.875 of the width; at 4:3 nothing changes.
Tovak_HUD_Rect Tovak_HUD_OpticsOverlay::FitToScreen( const Tovak_HUD_Rect& xOnPicture )
{
    const float fShare = Mireo_Camera::fASPECT_STANDARD / Mireo_Camera::GetAspectRatio(); // of the screen's width
    return { ( 1.0f - fShare ) / 2 + fShare * xOnPicture.x, xOnPicture.y, fShare * xOnPicture.w, xOnPicture.h };
}

bool Tovak_HUD_OpticsOverlay::Draw()
{
    if ( m_iMask != MIREO_TEXTURE_NONE )
        Mireo_ScopeBlurEffect_System::SetMaskTexture( GetPlayer().GetCameraIndex(), m_iMask );
    Place( FitToScreen( Tovak_HUD_Sheets::WHOLE ), false );
    return Tovak_HUD_Item::Draw();
}

void Tovak_HUD_OpticsOverlay::DrawQuad()
{
    // Pixels have their centres at whole coordinates: so the picture's edge lies on the screen's.
    const Tovak_HUD_Rect xPicture = { m_xPixels.x - 0.5f, m_xPixels.y - 0.5f, m_xPixels.w, m_xPixels.h };
    DrawRegion( xPicture, m_xRegion );

    // The picture is centred, so the gap on its left is also the one on its right: 240 pixels each
    // on a view 1920 wide. At 4:3 there is none to fill.
    const float fSide = m_xPixels.x - m_pxParent->GetPixels().x;
    if ( fSide <= 0.0f )
        return;
    // A region of no width stretches a single column of the picture over the whole side.
    DrawRegion( { xPicture.x - fSide, xPicture.y, fSide, xPicture.h }, { OPTICS_EDGE_COLUMN, m_xRegion.y, 0.0f, m_xRegion.h } );
    DrawRegion( { xPicture.x + xPicture.w, xPicture.y, fSide, xPicture.h },
                { 1.0f - OPTICS_EDGE_COLUMN, m_xRegion.y, 0.0f, m_xRegion.h } );
}

void Tovak_HUD_BinocularOverlay::Update()
{
    m_iMask = GetContext().m_aiSheets[TOVAK_SHEET_BINOCULAR_MASK];
    m_xRegion = HudOptics_IsSplitScreen() ? OPTICS_SPLIT_BINOCULARS : Tovak_HUD_Sheets::WHOLE;
}

void Tovak_HUD_RifleScope::Update()
{
    const Tovak_Item_Type eRifle = GetPlayer().GetScopedRifleType();
    // The new rifle is stored before the test, so each change loads once. Putting the rifle away
    // keeps the old picture, and taking up the same one again loads anew.
    if ( std::exchange( m_eRifle, eRifle ) != eRifle && eRifle != TOVAK_ITEM_NULL )
        LoadPicture();
}

void Tovak_HUD_RifleScope::LoadPicture()
{
    Tovak_HUD_Icon xIcon;
    bool bNewPicture = false, bNewMask = false;
    Tovak_Platform_HUD::GetRifleIcon( *this, xIcon, &bNewPicture );
    m_iTexture = xIcon.m_iTextureID;
    m_xRegion = { xIcon.m_fU, xIcon.m_fV, xIcon.m_fWidth, xIcon.m_fHeight };
    SetAlpha( xIcon.m_ucAlpha );
    m_iMask = Tovak_Platform_HUD::GetScopeMaskTexture( *this, &bNewMask );
    // One load serves both picture and mask, and is skipped when neither is new.
    if ( bNewPicture || bNewMask )
        Mireo_TextureManagement::LoadTextures();

    // The wind cells are regions of this same picture, so they would otherwise go on showing the
    // last rifle's.
    for ( const auto& pxCell : GetChildren() )
        pxCell->m_iTexture = m_iTexture;
}

bool Tovak_HUD_RifleScope::Draw()
{
    Tovak_HUD_OpticsOverlay::Draw();
    if ( m_eRifle != TOVAK_ITEM_NULL )
    {
        // Screen quads are queued: the picture has to be out before the reticle is drawn over it.
        Mireo_PlatformRender::FlushScreenQuads();
        Tovak_HUD_Reticle::Draw( Tovak_HUD_Sheets::GetRifleIndex( m_eRifle ) );
    }
    return true;
}

// The cross product leaves only the wind across the view, and its y tells the side. Looking along
// +z with a wind of 4 along +x, it is 4 upon y, so a zoom of 1 gives a drift of 2 and a zoom of 4
// one of 8. Wind straight along the view gives 0.
float Tovak_HUD_WindCell::GetDrift( const Mireo_Vector_3& xForward, const Mireo_Vector_3& xWind, float fZoom )
{
    const Mireo_Vector_3 xAcross = Mireo_Vector_3::CrossProduct( xForward, xWind );
    return ( xAcross.y < 0.0f ? -fZoom : fZoom ) * xAcross.Magnitude() / 2;
}

float Tovak_HUD_WindCell::MeasureDrift() const
{
    const Tovak_PlayerEntity& xPlayer = GetPlayer();
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    if ( !xPlayer.GetCameraSystem() || !pxOptions || !pxOptions->m_bWind )
        return 0.0f;

    // A player with a body feels the wind where he stands; without one, the general wind counts.
    const Mireo_Vector_3 xWind = xPlayer.GetClientEntity() ? Tovak_ClientEntity_Wind::GetLocalWind( xPlayer.GetPosition() )
                                                           : Tovak_ClientEntity_Wind::GetWindVector();
    return GetDrift( xPlayer.GetCameraSystem()->GetOrientation().GetColumn( 2 ), xWind, xPlayer.GetZoomFactor() );
}

int Tovak_HUD_WindDirection::GetFrame( float fDrift )
{
    // No drift is the middle frame, and each unit moves one frame to its side.
    return HudOptics_ToWindFrame( fDrift + Tovak_HUD_Sheets::LAST_WIND_FRAME / 2 );
}

bool Tovak_HUD_WindDirection::Draw()
{
    const bool bSplit = HudOptics_IsSplitScreen();
    // The camera moves after the HUD's update, so the drift is measured only here.
    m_xRegion = Tovak_HUD_Sheets::GetWindDirection( GetFrame( MeasureDrift() ), bSplit );
    Place( bSplit ? OPTICS_SPLIT_WIND_DIRECTION : OPTICS_WIND_DIRECTION, true );
    return Tovak_HUD_Item::Draw();
}

int Tovak_HUD_WindStrength::GetFrame( float fDrift )
{
    // The side doesn't matter here. A drift of -2.6 rounds to 3 and asks for frame 6: at two
    // frames a unit from 0, this cell reaches its end at about the same drift as the direction,
    // which starts from the middle.
    return HudOptics_ToWindFrame( 2.0f * std::rint( std::abs( fDrift ) ) );
}

bool Tovak_HUD_WindStrength::Draw()
{
    const bool bSplit = HudOptics_IsSplitScreen();
    m_xRegion = Tovak_HUD_Sheets::GetWindStrength( GetFrame( MeasureDrift() ), bSplit );
    Place( bSplit ? OPTICS_SPLIT_WIND_STRENGTH : OPTICS_WIND_STRENGTH, true );
    return Tovak_HUD_Item::Draw();
}
