#include "Camera/Tovak_Camera_Effects_System.h"

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_Camera_Curves.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Ragdoll.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Sound/Mireo_Sound_System.h"

#include <utility>

namespace
{
constexpr float OVERLAY_FADE_SECONDS = 2.0f;
constexpr float OVERLAY_BLACK_SECONDS = 0.5f; // before a fade from black begins; the sound doesn't wait
constexpr uint8_t OVERLAY_OPAQUE = 255;

constexpr int CORPSES_PER_CAMERA = 4; // that may lie about before any is hidden
constexpr int CORPSES_KEPT_PER_FURTHER_CAMERA = 2;
constexpr float CORPSE_FRESH_SECONDS = 15.0f;
constexpr float CORPSE_RADIUS = 2.0f;

// A picture, or else bars that leave a strip of that shape.
struct OverlayLook
{
    const char* m_szTexture;
    float m_fAspect;
};

constexpr OverlayLook s_axOverlayLooks[] = {
    { "\\HUD\\Tovak.tga", 0.0f },   { "\\HUD\\Binos.tga", 0.0f }, { nullptr, 2.35f },
    { nullptr, 1.7777778f },        { nullptr, 1.618034f },       { nullptr, Mireo_Maths::LargeFloat },
    { "\\HUD\\Oldstyle.tga", 0.0f }
};
static_assert( std::size( s_axOverlayLooks ) == TOVAK_NUMBER_OF_OVERLAYS );

struct OverlayState
{
    Tovak_Camera_Operation m_eOperation = TOVAK_CAMERA_OPERATION_NONE;
    Tovak_Camera_Overlay m_eOverlay = TOVAK_OVERLAY_NONE;
    float m_fElapsed = 0.0f;
    float m_fLastMessageTime = -Mireo_Maths::LargeFloat;
    bool m_bCutsceneLastFrame = false;
};

OverlayState s_xOverlay;

void Overlay_SetVolume( float fShare )
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    Mireo_Sound_System::SetCategoryVolume( MIREO_SOUND_CATEGORY_MASTER,
                                           fShare * ( pxProfile ? pxProfile->m_fSoundVolume : 1.0f ) );
}

void Overlay_SetOperation( Tovak_Camera_Operation eOperation )
{
    // A fade that is cut short must not leave the game quiet.
    if ( s_xOverlay.m_eOperation == TOVAK_CAMERA_OPERATION_FADE_FROM_BLACK )
        Overlay_SetVolume( 1.0f );
    s_xOverlay.m_eOperation = eOperation;
    s_xOverlay.m_fElapsed = 0.0f;
}

void Overlay_DrawPicture( const char* szTexture, uint32_t uAlpha )
{
    bool bNew = false;
    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = Mireo_TextureManagement::FindOrAddTexture( szTexture, MIREO_TEXTURE_GROUP_DEFAULT, &bNew );
    if ( bNew )
        Mireo_TextureManagement::LoadTextures();

    xQuad.SetTextureCoordinates( 0.0f, 0.0f, 1.0f, 1.0f );
    xQuad.SetRectangle( 0.0f, 0.0f, Mireo_PlatformRender::GetScreenWidth(), Mireo_PlatformRender::GetScreenHeight() );
    xQuad.SetColour( uAlpha << 24 | 0xFFFFFF );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

float Overlay_GetBarShare( float fAspect )
{
    return std::max( ( 1.0f - Mireo_Camera::GetAspectRatio() / fAspect ) / 2.0f, 0.0f );
}

void Overlay_DrawBars( float fAspect, uint32_t uAlpha )
{
    const float fScreenHeight = Mireo_PlatformRender::GetScreenHeight();
    const float fBarHeight = Overlay_GetBarShare( fAspect ) * fScreenHeight;
    if ( fBarHeight == 0.0f )
        return;

    for ( const float fTop : { 0.0f, fScreenHeight - fBarHeight } )
    {
        Mireo_ScreenQuad xQuad;
        xQuad.SetRectangle( 0.0f, fTop, Mireo_PlatformRender::GetScreenWidth(), fBarHeight );
        xQuad.SetColour( uAlpha << 24 );
        Mireo_PlatformRender::DrawScreenQuad( xQuad );
    }
}

void Overlay_Show( Tovak_Camera_Overlay eOverlay, float fOpacity )
{
    s_xOverlay.m_eOverlay = eOverlay;
    if ( eOverlay == TOVAK_OVERLAY_NONE )
        return;

    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_PlatformRender::SetFullScreenViewport();
    const uint32_t uAlpha = static_cast<uint32_t>( OVERLAY_OPAQUE * fOpacity );
    const OverlayLook& xLook = s_axOverlayLooks[eOverlay];
    if ( xLook.m_szTexture )
        Overlay_DrawPicture( xLook.m_szTexture, uAlpha );
    else
        Overlay_DrawBars( xLook.m_fAspect, uAlpha );
    Mireo_PlatformRender::FlushScreenQuads();
}

void Overlay_FadeFromBlack( bool bCutscene )
{
    Overlay_SetVolume( std::min( s_xOverlay.m_fElapsed / OVERLAY_FADE_SECONDS, 1.0f ) );

    const float fProgress = std::clamp( ( s_xOverlay.m_fElapsed - OVERLAY_BLACK_SECONDS ) / OVERLAY_FADE_SECONDS, 0.0f, 1.0f );
    Overlay_Show( TOVAK_OVERLAY_BLACK, 1.0f - Tovak_SmoothStep( fProgress ) );
    if ( bCutscene )
        Overlay_Show( TOVAK_OVERLAY_CINEMA_BARS, 1.0f );
    if ( fProgress == 1.0f )
        Overlay_SetOperation( bCutscene ? TOVAK_CAMERA_OPERATION_SHOW_OVERLAY : TOVAK_CAMERA_OPERATION_NONE );
}

void Overlay_FadeToBlack()
{
    const float fProgress = std::min( s_xOverlay.m_fElapsed / OVERLAY_FADE_SECONDS, 1.0f );
    Overlay_Show( TOVAK_OVERLAY_BLACK, Tovak_SmoothStep( fProgress ) );
    if ( fProgress == 1.0f )
        Overlay_SetOperation( TOVAK_CAMERA_OPERATION_NONE );
}

bool Corpse_IsOne( const Tovak_ClientEntity_Human& xHuman )
{
    return xHuman.IsDead() && !xHuman.IsPlayer();
}

// To the nearest camera that has the point in view.
float Corpse_GetDistanceSquared( const Mireo_Vector_3& xPoint )
{
    const int iCurrentCamera = Mireo_Camera::GetCurrentCameraIndex();
    float fNearest = Mireo_Maths::LargeFloat;
    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        if ( Mireo_Module_System::IsSphereInCameraFrustum( xPoint, CORPSE_RADIUS ) )
            fNearest = std::min( fNearest, ( Mireo_Camera::GetCurrentCamera().m_xPosition - xPoint ).MagnitudeSquared() );
    }
    Mireo_Camera::SetCurrentCamera( iCurrentCamera );
    return fNearest;
}

// One who is fading away by himself is left to it. Who comes into view isn't seen to appear.
void Corpse_SetVisible( Tovak_ClientEntity_Human& xCorpse, bool bVisible )
{
    const float fAlpha = bVisible ? 1.0f : 0.0f;
    const bool bInView = Corpse_GetDistanceSquared( xCorpse.GetPosition() ) < Mireo_Maths::LargeFloat;
    const bool bWasInView = xCorpse.ExchangeInView( bInView );
    Tovak_ClientEntity_Ragdoll* const pxRagdoll = xCorpse.GetRagdoll();
    if ( !pxRagdoll && xCorpse.IsFading() )
        return;
    if ( !bWasInView )
        xCorpse.SetFade( fAlpha );
    else if ( pxRagdoll )
        pxRagdoll->SetTargetAlpha( fAlpha );
    else
        xCorpse.SetTargetAlpha( fAlpha );
}
}

void Tovak_Msg_CameraEffect::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_eOverlay, m_eOperation );
    xRecord.ByteFlag( m_bActive );
    xRecord.Skip( 3 );
}

void Tovak_Camera_Effects_System::Reset()
{
    Overlay_SetOperation( TOVAK_CAMERA_OPERATION_NONE );
    s_xOverlay = {};
}

void Tovak_Camera_Effects_System::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage && pxMessage->GetMsgID() == TOVAK_MSG_CAMERA_EFFECT,
                        "Camera Effects System cannot handle non camera effects messages" ) )
        return;

    Tovak_Msg_CameraEffect xEffect;
    if ( !pxMessage->Read( xEffect ) || !( pxMessage->m_fSentTime > s_xOverlay.m_fLastMessageTime ) )
        return;

    if ( xEffect.m_eOperation != s_xOverlay.m_eOperation && xEffect.m_eOperation >= TOVAK_CAMERA_OPERATION_NONE &&
         xEffect.m_eOperation < TOVAK_NUMBER_OF_CAMERA_OPERATIONS )
        Overlay_SetOperation( xEffect.m_eOperation );
    if ( xEffect.m_eOverlay >= TOVAK_OVERLAY_NONE && xEffect.m_eOverlay < TOVAK_NUMBER_OF_OVERLAYS )
        s_xOverlay.m_eOverlay = xEffect.m_eOverlay;
    s_xOverlay.m_fLastMessageTime = pxMessage->m_fSentTime;
}

void Tovak_Camera_Effects_System::FadePass()
{
    int iCorpses = 0;
    Tovak_ClientEntity_Human::s_xHumanList.ForEach(
        [&]( const Tovak_ClientEntity_Human& xHuman ) { iCorpses += Corpse_IsOne( xHuman ); } );
    const int iCameras = Mireo_Camera::GetNumberOfCameras();
    const bool bCrowded = iCorpses > CORPSES_PER_CAMERA * iCameras;
    const auto fnMayHide = [&]( const Tovak_ClientEntity_Human& xHuman ) {
        return bCrowded && Corpse_IsOne( xHuman ) && xHuman.GetDeadTime() > CORPSE_FRESH_SECONDS;
    };

    struct Kept
    {
        float m_fDistanceSquared = std::numeric_limits<float>::infinity(); // a free place
        const Tovak_ClientEntity_Human* m_pxCorpse = nullptr;
    };
    std::array<Kept, CORPSES_PER_CAMERA * MIREO_MAX_NO_OF_CAMERAS> axTable;
    const std::span axKept =
        std::span( axTable ).first( CORPSES_PER_CAMERA + CORPSES_KEPT_PER_FURTHER_CAMERA * ( iCameras - 1 ) );
    Tovak_ClientEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ClientEntity_Human& xHuman ) {
        if ( !fnMayHide( xHuman ) )
            return;
        const float fDistanceSquared = Corpse_GetDistanceSquared( xHuman.GetPosition() );
        Kept& xFarthest = *std::ranges::max_element( axKept, {}, &Kept::m_fDistanceSquared );
        if ( fDistanceSquared < xFarthest.m_fDistanceSquared )
            xFarthest = { fDistanceSquared, &xHuman };
    } );

    Tovak_ClientEntity_Human::s_xHumanList.ForEach( [&]( Tovak_ClientEntity_Human& xHuman ) {
        if ( Corpse_IsOne( xHuman ) )
            Corpse_SetVisible( xHuman, !fnMayHide( xHuman ) || std::ranges::count( axKept, &xHuman, &Kept::m_pxCorpse ) > 0 );
    } );
}

void Tovak_Camera_Effects_System::Update()
{
    const bool bCutscene = Tovak_Game_Core::IsCutscenePlaying();
    if ( !bCutscene )
        OnCutsceneOver();
    s_xOverlay.m_bCutsceneLastFrame = bCutscene;
    if ( !bCutscene && s_xOverlay.m_eOperation == TOVAK_CAMERA_OPERATION_SHOW_OVERLAY )
        Overlay_SetOperation( TOVAK_CAMERA_OPERATION_NONE );

    s_xOverlay.m_fElapsed += Mireo_Timers::GetGameFrameTime();
    switch ( s_xOverlay.m_eOperation )
    {
    case TOVAK_CAMERA_OPERATION_SHOW_OVERLAY: return Overlay_Show( s_xOverlay.m_eOverlay, 1.0f );
    case TOVAK_CAMERA_OPERATION_FADE_FROM_BLACK: return Overlay_FadeFromBlack( bCutscene );
    case TOVAK_CAMERA_OPERATION_FADE_TO_BLACK: return Overlay_FadeToBlack();
    default:
        if ( bCutscene )
        {
            Overlay_SetOperation( TOVAK_CAMERA_OPERATION_SHOW_OVERLAY );
            s_xOverlay.m_eOverlay = TOVAK_OVERLAY_CINEMA_BARS;
        }
    }
}

void Tovak_Camera_Effects_System::OnCutsceneOver()
{
    if ( !std::exchange( s_xOverlay.m_bCutsceneLastFrame, false ) )
        return;
    Overlay_SetOperation( TOVAK_CAMERA_OPERATION_FADE_FROM_BLACK );
    Overlay_SetVolume( 0.0f );
}

bool Tovak_Camera_Effects_System::IsDark()
{
    constexpr float DARK_SECONDS = OVERLAY_BLACK_SECONDS + 0.25f * OVERLAY_FADE_SECONDS;
    return s_xOverlay.m_bCutsceneLastFrame ||
           ( s_xOverlay.m_eOperation == TOVAK_CAMERA_OPERATION_FADE_FROM_BLACK && s_xOverlay.m_fElapsed < DARK_SECONDS );
}

float Tovak_Camera_Effects_System::GetCinemaBarShare()
{
    return Overlay_GetBarShare( s_axOverlayLooks[TOVAK_OVERLAY_CINEMA_BARS].m_fAspect );
}
