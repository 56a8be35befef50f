// Looking at how the people and rats of the running mission move.

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Animation/Tovak_Human_Bones.h"
#include "Camera/Mireo_Camera.h"
#include "Driver/Driver.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Ragdoll.h"
#include "Entity/Dynamic/Human/Tovak_Human_Layers.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Rat.h"
#include "Entity/Mireo_Entity_System.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "Support/Test_Picture.h"

#include <map>

namespace
{
void LetDrawAgain( Mireo_Animation& xAnimation )
{
    xAnimation.m_iLastRenderFrame = -1;
    for ( Mireo_AnimationAttachment* pxAt = xAnimation.m_pxAttachments; pxAt; pxAt = pxAt->m_pxNextAttachment )
    {
        if ( Mireo_Animation* const pxChild = pxAt->GetChildAnimation() )
            LetDrawAgain( *pxChild );
    }
}

// The last frame once more, from elsewhere. No time passes; so a ragdoll's kit and a rat that the game has drawn are missing.
Test_Picture Redraw( const Mireo_Vector_3& xPosition, const Mireo_Euler_3& xAngles )
{
    Mireo_Camera::SetCurrentCamera( 0 );
    const Mireo_CameraRecord xGames = Mireo_Camera::GetCurrentCamera();
    Mireo_Camera::SetDefaults();
    Mireo_Camera::SetFieldOfView( Mireo_Maths::DegToRad( 50 ) );
    Mireo_Camera::SetPosition( xPosition );
    Mireo_Camera::SetOrientation( xAngles );
    Mireo_Module_System::UpdateVisibleModules();

    Mireo_Direct3D::D3DDevice->SetDropDraws( false );
    Mireo_PlatformRender::BeginFrame();
    Mireo_Skybox::Render();
    Mireo_Module_System::RenderModules();
    Mireo_Entity_System::s_xRenderableEntities.ForEach( []( Mireo_Entity_Renderable& xEntity ) {
        const Tovak_ClientEntity_Actor* const pxActor = Tovak_ClientEntity_Actor::FindByGuid( xEntity.GetGuid() );
        const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( xEntity.GetGuid() );
        if ( !pxActor )
            return xEntity.Render();
        Mireo_Animation* const pxBody = pxActor->GetBody();
        if ( !pxBody || pxBody->m_pxParent || pxActor->IsHidden() || ( pxHuman && pxHuman->IsRagdoll() ) )
            return;
        LetDrawAgain( *pxBody );
        pxBody->UpdatePose( pxBody->m_xLastPosition, pxBody->m_xOrientationQuat.ToMatrix() );
    } );
    Mireo_PlatformRender::EndFrame();

    Mireo_Camera::GetCurrentCamera() = xGames;
    return Test_Picture::FromScreen();
}

Tovak_ClientEntity_PhysicalObject& FindShown( uint32_t uGuid )
{
    if ( Tovak_ClientEntity_PhysicalObject* const pxObject = Tovak_ClientEntity_PhysicalObject::FindByGuid( uGuid ) )
        return *pxObject;
    throw Driver_Failure( "nothing is shown with the GUID " + std::to_string( uGuid ) );
}
}

DRIVER_WORD( "strip", "NAME GUID HEADING METRES COUNT FRAMES",
             "adds a row to NAME.png: so many pictures of him, so many frames apart, looking that way from that far" )
{
    const std::string xName = xArguments.Word();
    const uint32_t uGuid = xArguments.Int();
    const Mireo_Euler_3 xAngles = { Mireo_Maths::DegToRad( -12 ), Mireo_Maths::DegToRad( xArguments.Float() ), 0 };
    const float fMetres = xArguments.Float();
    const int iCount = std::max( xArguments.Int(), 1 ), iFrames = xArguments.Int();

    std::vector<Test_Picture> axPictures;
    while ( std::ssize( axPictures ) < iCount )
    {
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
            Driver::Frame();
        const Mireo_Vector_3 xMiddle = FindShown( uGuid ).GetPosition() - Mireo_Vector_3{ 0, std::min( fMetres / 4, 0.9f ), 0 };
        axPictures.push_back( Redraw( xMiddle - xAngles.ToMatrix().GetColumn( 2 ) * fMetres, xAngles ) );
    }

    // The middle half of each.
    const int iWidth = axPictures[0].m_iWidth / 2;
    static std::map<std::string, Test_Picture> s_xStrips;
    Test_Picture& xStrip = s_xStrips[xName];
    if ( xStrip.m_iWidth != iWidth * iCount )
        xStrip = { iWidth * iCount, 0, {} };
    xStrip.m_iHeight += axPictures[0].m_iHeight;
    for ( int iY = 0; iY < axPictures[0].m_iHeight; ++iY )
    {
        for ( int iX = 0; iX < xStrip.m_iWidth; ++iX )
            xStrip.m_auPixels.push_back( axPictures[iX / iWidth].At( iWidth / 2 + iX % iWidth, iY ) );
    }
    if ( !xStrip.SavePng( Driver::GetOutFolder() / ( xName + ".png" ) ) )
        throw Driver_Failure( "the picture could not be written" );
}

namespace
{
constexpr std::pair<int, const char*> s_axWatchedJoints[] = {
    { TOVAK_BONE_HEAD, "head" },           { TOVAK_BONE_PELVIS, "hips" },
    { TOVAK_BONE_LEFT_HAND, "left hand" }, { TOVAK_BONE_RIGHT_HAND, "right hand" },
    { TOVAK_BONE_LEFT_FOOT, "left foot" }, { TOVAK_BONE_RIGHT_FOOT, "right foot" }
};

using WatchedJoints = std::array<Mireo_Vector_3, std::size( s_axWatchedJoints )>;

// In the world; nothing while he isn't shown.
std::optional<WatchedJoints> FindJoints( uint32_t uGuid )
{
    const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( uGuid );
    if ( !pxHuman || pxHuman->IsHidden() || !pxHuman->GetBody() )
        return std::nullopt;

    // A ragdoll's bones are in the world already. In its first frame he is still shown himself.
    Mireo_Vector_3 xEye;
    const Tovak_ClientEntity_Ragdoll* pxRagdoll = pxHuman->GetRagdoll();
    if ( pxRagdoll && !pxRagdoll->GetMarkerPointPosition( Mireo_CalculateHashID( "eye" ), xEye ) )
        pxRagdoll = nullptr;
    const Mireo_Animation& xBody = pxRagdoll ? pxRagdoll->GetAnimation() : *pxHuman->GetBody();
    Mireo_Vector_3 axBones[TOVAK_NUM_HUMAN_BONES];
    if ( !xBody.GetModelSpaceBones( axBones, nullptr, TOVAK_NUM_HUMAN_BONES ) )
        return std::nullopt;
    WatchedJoints axJoints;
    for ( size_t u = 0; u < axJoints.size(); ++u )
    {
        const Mireo_Vector_3& xBone = axBones[s_axWatchedJoints[u].first];
        axJoints[u] = pxRagdoll ? xBone : xBody.m_xOrientationQuat.RotateVector( xBone ) + xBody.m_xLastPosition;
    }
    return axJoints;
}
}

DRIVER_WORD(
    "steady", "GUID METRES",
    "runs the lines up to `end`, and fails when his head, hips, a hand or a foot moves further than that within a frame" )
{
    const uint32_t uGuid = xArguments.Int();
    const float fLimit = xArguments.Float();
    float fFarthest = 0;
    std::string xFarthest = "nothing moved";
    Driver::SetFrameObserver( [&, axBefore = std::optional<WatchedJoints>()]( bool bAfter ) mutable {
        if ( !bAfter )
            return;
        const std::optional<WatchedJoints> axNow = FindJoints( uGuid );
        for ( size_t u = 0; axNow && axBefore && u < axNow->size(); ++u )
        {
            const float fMoved = ( ( *axNow )[u] - ( *axBefore )[u] ).Magnitude();
            if ( fMoved <= fFarthest )
                continue;
            fFarthest = fMoved;
            const Tovak_ClientEntity_Human& xHuman = *Tovak_ClientEntity_Human::FindByGuid( uGuid );
            xFarthest = std::string( s_axWatchedJoints[u].second ) + " by " + std::to_string( fMoved ).substr( 0, 4 ) +
                        " m in frame " + std::to_string( Driver::GetFrameCount() ) + ", playing " +
                        Tovak_Animation_Table::GetAnimName( xHuman.GetPrimaryAnim() );
        }
        axBefore = axNow;
    } );
    Mireo_Hierarchy_System::s_bForceVisible = true; // who isn't seen is posed four times a second only
    const std::shared_ptr<void> pxStopWatching( nullptr, []( void* ) {
        Mireo_Hierarchy_System::s_bForceVisible = false;
        Driver::SetFrameObserver( nullptr );
    } );
    Driver::RunBlock( Driver::ReadBlock() );
    Driver::Print( "farthest: %s", xFarthest.c_str() );
    if ( fFarthest > fLimit )
        throw Driver_Failure( "he jumped: " + xFarthest );
}

namespace
{
// One foot in the world: its ball and its heel, and how far he has slid on it since it came down.
struct WatchedFoot
{
    int m_iBone;
    bool m_bStands = false;
    Mireo_Vector_3 m_axSole[2] = {};
    float m_fSlid = 0;
};

struct Tread
{
    // Metres from the foot's bone, and from the ground up to which a foot stands.
    static constexpr Mireo_Vector_3 SOLE[2] = { { 0.12f, 0, 0.17f }, { 0.12f, 0, -0.07f } };
    static constexpr float STANDING = 0.008f;

    void Watch( const Tovak_ClientEntity_Human& xHuman )
    {
        Mireo_Vector_3 axBones[TOVAK_NUM_HUMAN_BONES];
        Mireo_Quat axRotations[TOVAK_NUM_HUMAN_BONES];
        const Mireo_Animation& xBody = *xHuman.GetBody();
        if ( !xBody.GetModelSpaceBones( axBones, axRotations, TOVAK_NUM_HUMAN_BONES ) )
            return;

        ++m_iFrames;
        for ( WatchedFoot& xFoot : m_axFeet )
        {
            const WatchedFoot xBefore = xFoot;
            float fNearest = 1, fSlid = 1;
            for ( int i = 0; i < 2; ++i )
            {
                const Mireo_Vector_3 xInModel = axBones[xFoot.m_iBone] + axRotations[xFoot.m_iBone].RotateVector( SOLE[i] );
                xFoot.m_axSole[i] = xBody.m_xOrientationQuat.RotateVector( xInModel ) + xBody.m_xLastPosition;
                fNearest = std::min( fNearest, -xInModel.y );
                fSlid = std::min( fSlid, ( xFoot.m_axSole[i] - xBefore.m_axSole[i] ).Horizontal().Magnitude() );
            }
            xFoot.m_bStands = fNearest < STANDING;
            if ( m_iFrames > 1 && xFoot.m_bStands && !xBefore.m_bStands )
            {
                ++m_iSteps;
                m_iFirstStep = m_iSteps == 1 ? m_iFrames : m_iFirstStep;
                m_iLastStep = m_iFrames;
            }
            xFoot.m_fSlid = xFoot.m_bStands && xBefore.m_bStands ? xBefore.m_fSlid + fSlid : 0;
            m_fFarthest = std::max( m_fFarthest, xFoot.m_fSlid );
        }
        m_iInTheAir += !m_axFeet[0].m_bStands && !m_axFeet[1].m_bStands;
    }

    WatchedFoot m_axFeet[2] = { { TOVAK_BONE_LEFT_FOOT }, { TOVAK_BONE_RIGHT_FOOT } };
    int m_iFrames = 0, m_iInTheAir = 0;
    int m_iSteps = 0, m_iFirstStep = 0, m_iLastStep = 0; // in which frames
    float m_fFarthest = 0;
};
}

DRIVER_WORD( "tread", "GUID STEPS STEPS METRES",
             "runs the lines up to `end`, and fails unless his steps a second lie between the two, and no foot slides further" )
{
    const uint32_t uGuid = xArguments.Int();
    const float fFewest = xArguments.Float(), fMost = xArguments.Float(), fLimit = xArguments.Float();
    Tread xTread;
    Driver::SetFrameObserver( [&]( bool bAfter ) {
        const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( uGuid );
        if ( bAfter && pxHuman && pxHuman->GetBody() )
            xTread.Watch( *pxHuman );
    } );
    Mireo_Hierarchy_System::s_bForceVisible = true;
    const std::shared_ptr<void> pxStopWatching( nullptr, []( void* ) {
        Mireo_Hierarchy_System::s_bForceVisible = false;
        Driver::SetFrameObserver( nullptr );
    } );
    Driver::RunBlock( Driver::ReadBlock() );

    const float fSteps =
        float( std::max( xTread.m_iSteps - 1, 0 ) ) * 60 / float( std::max( xTread.m_iLastStep - xTread.m_iFirstStep, 1 ) );
    Driver::Print( "%.1f steps a second, %d %% in the air, slides by %.2f m", fSteps,
                   xTread.m_iInTheAir * 100 / std::max( xTread.m_iFrames, 1 ), xTread.m_fFarthest );
    if ( fSteps < fFewest || fSteps > fMost || xTread.m_fFarthest > fLimit )
        throw Driver_Failure( "that is no gait" );
}

DRIVER_WORD( "print layers", "GUID", "what a human plays over his primary animation, and how strongly" )
{
    const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( xArguments.Int() );
    if ( !pxHuman )
        throw Driver_Failure( "no such human is shown" );

    const Tovak_Human_Layers& x = pxHuman->GetLayers();
    for ( const Tovak_Animation_Blended* pxLayer : { &x.m_xUpperBody.m_xActive, &x.m_xAim, &x.m_xReload, &x.m_xSecondary,
                                                     &x.m_xFlinch, &x.m_xSling, &x.m_xPutDown, &x.m_xOverride, &x.m_xFacial } )
    {
        if ( pxLayer->IsPlaying() )
            Driver::Print( "%s %.1f", Tovak_Animation_Table::GetAnimName( pxLayer->m_iState ), pxLayer->m_fWeight );
    }
    Driver::Print( "%s", pxHuman->IsReadyToFire() ? "ready to fire" : "not ready" );
}

DRIVER_WORD( "rat", "GUID X Y Z", "sets a rat down there" )
{
    const uint32_t uGuid = xArguments.Int();
    if ( uGuid < MIREO_GUID_TOOLSCREATEDENTITY_START || Mireo_Entity_System::FindEntity( uGuid ) )
        throw Driver_Failure( "it needs a free GUID from 100000 on" );
    Mireo_Entity_System::RaiseGuidCounters( uGuid );
    const Mireo_Vector_3 xPosition = xArguments.Vector();
    ( new Tovak_ServerEntity_Rat( uGuid ) )->GetDynamicObject()->SetPosition( xPosition );
}

DRIVER_WORD( "print rats", "", "where each rat is, and what it does" )
{
    constexpr const char* aszDOINGS[] = { "rests", "runs", "fidgets" };
    Tovak_ServerEntity_PhysicalObject::s_xGameObjectList.ForEach( [&]( const Tovak_ServerEntity_PhysicalObject& xObject ) {
        if ( !xObject.IsRat() )
            return;
        const auto& xRat = static_cast<const Tovak_ServerEntity_Rat&>( xObject );
        Driver::Print( "rat %u %s at %s%s", xRat.GetGuid(),
                       xRat.IsCorpseFlying() ? "flies"
                       : xRat.IsDestroyed()  ? "is dead"
                                             : aszDOINGS[xRat.GetBehaviour() % TOVAK_NUM_RAT_BEHAVIOURS],
                       Driver::ToText( xRat.GetPosition(), 1 ).c_str(),
                       Tovak_ClientEntity_PhysicalObject::FindByGuid( xRat.GetGuid() ) ? ", shown" : "" );
    } );
}
