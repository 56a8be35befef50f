/*
 * Draws a live character into a rectangle of the page with a camera and lights of his own. Update
 * builds or reskins him when the wanted type differs from the built one, and moves the angles on;
 * RenderOverlay then draws him, a texture over him and the caption last. A local object in
 * DrawModel changes the camera, lights and render states and puts them back, so the page around
 * him isn't affected. The attached parts hang on the model by plain pointers, while the item owns
 * both.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Light/Mireo_Lighting_System.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_Fog.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"

namespace
{
constexpr float MODEL_CAPTION_MARGIN = 0.02f;
constexpr Tovak_Menu_Cell::Style MODEL_CAPTION_STYLE = { TOVAK_MENU_FORMAT_TOP_CENTRE | MIREO_TEXTFORMAT_WORDWRAP, 1.0f };

// Each row makes a part of its own, so the eye is made twice, once for each marker.
constexpr struct
{
    Tovak_Attachment_Type m_eType;
    const char* m_szMarker;
} s_axModelParts[] = {
    { TOVAK_ATTACHMENT_EYE_BLUE, "eyel" },
    { TOVAK_ATTACHMENT_EYE_BLUE, "eyer" },
    { TOVAK_ATTACHMENT_SPRINGFIELD, "gun" },
    { TOVAK_ATTACHMENT_LANDSCAPE, "lift_pos" },
};

// Far above whatever level is loaded, out of reach of its lamps.
constexpr Mireo_Vector_3 MODEL_PLACE = { 0.0f, -1000.0f, 0.0f };

// At a zoom of 1 the camera stands this far off, and looks at his middle; the nearer it comes, the nearer to his eyes it looks.
constexpr float MODEL_DISTANCE = 2.5f;
constexpr float MODEL_EYE_HEIGHT = 1.81f + 0.067f;
constexpr float MODEL_DROP = 0.9f;
constexpr float MODEL_HALF_VIEW_HEIGHT = 0.76732699f; // at 1 m: the tangent of 37.5 degrees

constexpr float MODEL_LIGHT_RANGE = 100.0f;
constexpr struct
{
    Mireo_Vector_3 m_xPosition; // from the model, seen by the camera
    float m_fBrightness;
} s_axModelLights[] = {
    { { 0.0f, -2.5f, -10.0f }, 0.55f },
    { { -17.0f, -2.5f, 10.0f }, 0.7f },
    { { 17.0f, -2.5f, 15.0f }, 0.5f },
};

// Turning has four phases: he turns round once, is carried round with the camera, and both again the other way.
constexpr float MODEL_TURNING_RATE = 0.35f; // radians a second
// Camera and model turn against each other in the first phase, so 0.7 radians a second pass
// between them and a full circle takes about 9 seconds.
constexpr float MODEL_PHASE_SECONDS = Mireo_Maths::Deg360 / ( 2.0f * MODEL_TURNING_RATE );
// Counted in half turns, the phases end with the camera at 1, 2, 1, 0 and the model at -1, 0, 1,
// 0. The cycle thus ends where it began, which a changed row has to preserve.
constexpr struct
{
    float m_fCamera, m_fModel;
} s_axModelTurns[] = { { 1, -1 }, { 1, 1 }, { -1, 1 }, { -1, -1 } };
constexpr float MODEL_STILL_ANGLE = Mireo_Maths::DegToRad( 8.0f );

Mireo_Quat Model_TurnedBy( float fAngle )
{
    return Mireo_Quat::FromAxisAngle( fAngle, { 0.0f, 1.0f, 0.0f } );
}

// The view, the light and the air around the model while it is drawn. The level's come back with the end of the object.
class Model_Surroundings
{
public:
    Model_Surroundings( const Mireo_ScreenRectangle& xWindow, float fZoom, float fCameraAngle )
    {
        const Mireo_Quat xTurn = Model_TurnedBy( fCameraAngle );
        SetUpCamera( xWindow, fZoom, xTurn );
        SetUpLights( xTurn );
        Mireo_Fog::SetEnabled( false );
        Mireo_RenderStates::SetDepthWrite( true );
    }

    ~Model_Surroundings()
    {
        Mireo_RenderStates::SetDepthWrite( m_bDepthWrite );
        Mireo_Fog::SetEnabled( m_bFog );
        Mireo_Lighting_System::SetAmbientColour( m_xAmbient );
        Mireo_Photon::s_bStaticPhotonsLight = true;
        for ( Mireo_Photon* const pxLight : m_apxLights )
            Mireo_Photon::Release( pxLight );

        Mireo_Camera::GetCurrentCamera() = m_xCamera;
        Mireo_PlatformRender::SetFullScreenViewport();
    }

    Model_Surroundings( const Model_Surroundings& ) = delete;
    Model_Surroundings& operator=( const Model_Surroundings& ) = delete;

private:
    static void SetUpCamera( const Mireo_ScreenRectangle& xWindow, float fZoom, const Mireo_Quat& xTurn )
    {
        // Y points downwards. At a zoom of 1 the camera is 0.977 above his place and 2.5 away; at
        // 2 it is 1.427 above and 1.25 away.
        const Mireo_Vector_3 xFromModel = { 0.0f, MODEL_DROP / fZoom - MODEL_EYE_HEIGHT, MODEL_DISTANCE / fZoom };
        Mireo_Camera::GetCurrentCamera() = {};
        Mireo_Camera::SetViewport( { xWindow.GetWidth(), xWindow.GetHeight(), xWindow.m_fLeft, xWindow.m_fTop } );
        const float fShape = xWindow.GetWidth() / xWindow.GetHeight();
        // The half height is widened by the window's true proportions, so 75 degrees are seen from
        // top to bottom whatever its shape. With a shape of 1 and an aspect ratio of 4/3 this is 2
        // * atan( 1.023 ), about 91 degrees across.
        Mireo_Camera::SetFieldOfView( 2.0f * std::atan( MODEL_HALF_VIEW_HEIGHT * fShape * Mireo_Camera::GetAspectRatio() ),
                                      fShape );
        Mireo_Camera::SetPosition( MODEL_PLACE + xTurn.RotateVector( xFromModel ) );
        // The camera stands on his positive z side, so a half turn makes it look back at him.
        Mireo_Camera::SetOrientation( Mireo_Quat::Multiply( xTurn, Model_TurnedBy( Mireo_Maths::Deg180 ) ).ToMatrix() );
        Mireo_PlatformRender::SetupCamera();
    }

    void SetUpLights( const Mireo_Quat& xTurn )
    {
        Mireo_Lighting_System::SetAmbientColour( {} );
        Mireo_Photon::s_bStaticPhotonsLight = false;
        for ( size_t u = 0; u < std::size( s_axModelLights ); ++u )
        {
            const auto& [xPosition, fBrightness] = s_axModelLights[u];
            m_apxLights[u] = Mireo_Photon::Create();
            if ( !m_apxLights[u] )
                return;
            // Turned with the camera, so that the light keeps its direction in the picture while
            // he goes round.
            m_apxLights[u]->m_xPosition = MODEL_PLACE + xTurn.RotateVector( xPosition );
            m_apxLights[u]->m_xColour = { fBrightness, fBrightness, fBrightness };
            m_apxLights[u]->m_fRange = MODEL_LIGHT_RANGE;
        }
    }

    // These copies are made before the constructor's body runs, so they hold the level's settings.
    // Read after the set-up, they would bring back the model's.
    const Mireo_CameraRecord m_xCamera = Mireo_Camera::GetCurrentCamera();
    const Mireo_Colour m_xAmbient = Mireo_Lighting_System::GetAmbientColour();
    const bool m_bFog = Mireo_Fog::IsEnabled();
    const bool m_bDepthWrite = Mireo_RenderStates::GetDepthWrite();
    std::array<Mireo_Photon*, std::size( s_axModelLights )> m_apxLights = {};
};
}

Tovak_Menu_Item_HumanModel::Tovak_Menu_Item_HumanModel( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
    : m_xSize( xSize )
{
    m_xPosition = xPosition;
}

// Defined here because the header only declares Mireo_Animation, and deleting one needs the whole
// type. The parts, declared after the model, go before it.
Tovak_Menu_Item_HumanModel::~Tovak_Menu_Item_HumanModel() = default;

// ---- A frame ----

void Tovak_Menu_Item_HumanModel::Update()
{
    // An empty m_iModelType differs from any number, so the first build passes here too. Until the
    // characters are available the test is simply repeated on each Update.
    if ( m_iModelType != m_iCharacterType && Tovak_Platform_Menu::AreCharactersAvailable() )
        BuildModel();
    Tovak_Menu_System::ShowPlayerModel( false ); // one of him is enough
    Turn();
}

void Tovak_Menu_Item_HumanModel::RenderOverlay()
{
    if ( !m_pxModel )
        return;

    // The quads of the items beneath go out first, and the cleared depth keeps what was drawn
    // before from hiding him.
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_PlatformRender::ClearDepthBuffer();
    DrawModel();
    Mireo_Menu_Screen::DrawRectangle( GetExtents(), TOVAK_MENU_COLOUR_WHITE,
                                      Tovak_Menu_Splash_Screen_System::GetPhotographTexture() );
    Mireo_PlatformRender::FlushScreenQuads();
    DrawCaption();
}

void Tovak_Menu_Item_HumanModel::Turn()
{
    if ( !m_bTurning )
    {
        m_fCameraAngle = MODEL_STILL_ANGLE;
        m_fModelAngle = -MODEL_STILL_ANGLE;
        return;
    }

    const float fSeconds = Mireo_Timers::GetFrameTime();
    m_fTurningTime += fSeconds;
    // After 20 seconds, 20 / 8.98 gives 2.2, so it is phase 2: the camera turns back while he
    // turns forward.
    const size_t uPhase = static_cast<size_t>( m_fTurningTime / MODEL_PHASE_SECONDS );
    if ( uPhase >= std::size( s_axModelTurns ) )
    {
        // The angles are back near 0 by now, so this shows no jump, and it clears the small error
        // from frames that straddled two phases.
        m_fTurningTime = m_fCameraAngle = m_fModelAngle = 0.0f;
        return;
    }
    m_fCameraAngle += s_axModelTurns[uPhase].m_fCamera * MODEL_TURNING_RATE * fSeconds;
    m_fModelAngle += s_axModelTurns[uPhase].m_fModel * MODEL_TURNING_RATE * fSeconds;
}

void Tovak_Menu_Item_HumanModel::DrawModel() const
{
    // The level's cameras and modules know nothing of his place. Its ground is no place for his shadow either.
    constexpr uint32_t uPOSE_FLAGS = MIREO_POSE_NO_MODULE_TEST | MIREO_POSE_NO_FRUSTUM_TEST | MIREO_POSE_TILTED_PARENT;
    // It has to live until the pose is updated, and is gone before the caller draws over the full
    // screen again.
    const Model_Surroundings xSurroundings( GetExtents(), m_fZoom, m_fCameraAngle );
    m_pxModel->AdvanceTime( Mireo_Timers::GetFrameTime() ); // a paused game's time stands still
    m_pxModel->UpdatePose( MODEL_PLACE, Model_TurnedBy( m_fModelAngle ).ToMatrix(), uPOSE_FLAGS );
}

void Tovak_Menu_Item_HumanModel::DrawCaption() const
{
    Mireo_ScreenRectangle xBox = GetExtents();
    const float fLines = float( m_xCaption.GetLineCount( xBox, MODEL_CAPTION_STYLE ) );
    // The box grows upwards with the text: two lines of 0.03 in a rectangle that ends at 0.9 start
    // at 0.82. Its width stays, so the line count still holds.
    xBox.m_fTop = xBox.m_fBottom - MODEL_CAPTION_MARGIN - fLines * Tovak_Menu_Cell::GetLineHeight( MODEL_CAPTION_STYLE.m_fSize );
    m_xCaption.Draw( xBox, MODEL_CAPTION_STYLE, TOVAK_MENU_COLOUR_WHITE );
}

// ---- The model ----

// One who changes his clothes keeps his pose.
void Tovak_Menu_Item_HumanModel::BuildModel()
{
    // Noted before anything can fail, so a missing skin is reported once and not on every Update.
    m_iModelType = m_iCharacterType;
    // The parts are released while the model that they hang on still exists.
    m_apxParts.clear();

    const char* const szSkin = Tovak_Animation::GetCharacterSkinName( m_iCharacterType );
    if ( !MIREO_VERIFY( szSkin && Mireo_Animation_System::FindSkin( szSkin ), "There is no model of character type %d",
                        m_iCharacterType ) )
    {
        m_pxModel.reset();
        return;
    }

    if ( m_pxModel )
    {
        m_pxModel->SetSkinByName( szSkin );
    }
    else
    {
        m_pxModel = std::make_unique<Mireo_Animation>( szSkin );
        m_pxModel->PlayPrimary( Tovak_Animation_Table::GetAnimHash( TOVAK_ANIM_STAND_MACH_REST_FRONTEND ),
                                MireoAnimationFlag_Loop | MireoAnimationFlag_Tween );
    }
    AttachParts();
}

void Tovak_Menu_Item_HumanModel::AttachParts()
{
    for ( const auto& [eType, szMarker] : s_axModelParts )
    {
        if ( eType == TOVAK_ATTACHMENT_LANDSCAPE && Tovak_Menu_System::AreInGameMenusActive() )
            continue; // the game behind the page is landscape enough

        const uint32_t uSkin = Tovak_Animation::GetAttachableHash( eType );
        if ( !MIREO_VERIFY( Mireo_Animation_System::FindSkinByHash( uSkin ), "Couldn't create %s",
                            Tovak_Animation::GetAttachableName( eType ) ) )
            continue;

        auto pxPart = std::make_unique<Mireo_Animation>( uSkin );
        pxPart->PlayPrimary( Tovak_Animation::GetAttachmentRestAnim( eType ), MireoAnimationFlag_Loop, 0.0f );
        // The model gets a plain pointer and m_apxParts the ownership. Moving the unique_ptr
        // doesn't move the part, so the pointer holds; a part that couldn't be linked is deleted
        // at the end of this pass.
        if ( MIREO_VERIFY( m_pxModel->AttachChildAtMarker( pxPart.get(), szMarker, false ), "Failed to link %s to human",
                           Tovak_Animation::GetAttachableName( eType ) ) )
            m_apxParts.push_back( std::move( pxPart ) );
    }
}
