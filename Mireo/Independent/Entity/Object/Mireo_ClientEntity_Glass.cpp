#include "Entity/Object/Mireo_ClientEntity_Glass.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LOS.h"
#include "Entity/Object/Mireo_ServerEntity_Glass.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Sound/Mireo_MaterialSound_System.h"
#include "SpecialFX/Mireo_SFX_GlassSmash.h"

namespace
{
constexpr float GLASS_RAY_THICKNESS = 0.05f;  // metres
constexpr float GLASS_CLIENT_HEALTH = 100.0f; // no record or message tells it
}

Mireo_ClientEntity_Glass::Mireo_ClientEntity_Glass()
{
    m_usClassification = MireoEntityClass_Glass;
    SetHealthIfNewer( GLASS_CLIENT_HEALTH, 0.0f );
    SetPositionAndOrientation( {}, MIREO_IDENTITY_3X3 );
}

void Mireo_ClientEntity_Glass::ReadChunk( Mireo_RecordCursor& xRecord )
{
    const auto xPane = xRecord.Read<Mireo_GlassPane>();
    if ( !xRecord.HasFailed() )
        SetPane( xPane );
}

void Mireo_ClientEntity_Glass::SetPane( const Mireo_GlassPane& xPane )
{
    m_xPane = xPane;
    bool bNewTexture = false;
    m_iTextureID = Mireo_TextureManagement::FindOrAddTexture( m_xPane.m_xTextureName.c_str(),
                                                              Mireo_TextureManagement::GetLoadGroup(), &bNewTexture );
    if ( bNewTexture )
        Mireo_TextureManagement::LoadTextures();

    const Mireo_Rectangle3D& xRectangle = m_xPane.m_xRectangle;
    m_xBox = Mireo_AABB{ 0.0f, xRectangle.m_fWidth, 0.0f, xRectangle.m_fHeight, 0.0f, 0.0f }.Transformed(
        xRectangle.m_xOrientation, xRectangle.m_xOrigin );
    SetPositionAndOrientation( xRectangle.m_xOrigin, xRectangle.m_xOrientation );
}

void Mireo_ClientEntity_Glass::Render()
{
    if ( m_xBox.IsEmpty() || IsMarkedForDeletion() )
        return;

    const uint32_t uCameraMask = Mireo_Camera::FindMask( [&] { return IsSeenByCurrentCamera(); } );
    if ( uCameraMask != 0 && Mireo_SortedRender::IsActive() )
        Mireo_SortedRender::AddGlass( this, uCameraMask );
    else
        Render( uCameraMask );
}

bool Mireo_ClientEntity_Glass::IsSeenByCurrentCamera()
{
    const Mireo_Vector_3 xCentre = GetCentre();
    bool bTouchesAny = false;
    return Mireo_Camera::IsCameraActive() &&
           Mireo_Module_System::IsSphereInCameraFrustum( xCentre, ( xCentre - m_xPane.m_xRectangle.m_xOrigin ).Magnitude() ) &&
           ( !Mireo_Module_System::IsInitialised() ||
             Mireo_Module_System::FindModuleOfBox( m_xBox, &m_iLastKnownModule, &bTouchesAny ) || !bTouchesAny );
}

void Mireo_ClientEntity_Glass::Render( uint32_t uCameraMask )
{
    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        if ( !( uCameraMask >> iCamera & 1 ) )
            continue;

        Mireo_Camera::SetCurrentCamera( iCamera );
        Mireo_PlatformRender::SetupCamera();
        Mireo_Direct3D::DrawTexturedRectangle3D( m_xPane.m_xRectangle, m_xPane.m_uColour, m_iTextureID, m_xPane.m_afU,
                                                 m_xPane.m_afV, false );
    }
}

bool Mireo_ClientEntity_Glass::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    if ( m_xBox.IsEmpty() || IsMarkedForDeletion() || xInput.m_uIgnoreEntity == m_uGuid )
        return false;

    const auto& [fWidth, fHeight, xOrientation, xOrigin] = m_xPane.m_xRectangle;
    float fDistance = 0.0f;
    Mireo_Vector_3 xNormal = {};
    if ( !Mireo_LOS::IntersectSegmentBox(
             { 0.0f, fWidth, 0.0f, fHeight, 0.0f, GLASS_RAY_THICKNESS }, xOrientation.InverseRotate( xInput.m_xStart - xOrigin ),
             xOrientation.InverseRotate( xInput.m_xDirection ), &fDistance, nullptr, nullptr, &xNormal ) ||
         fDistance >= xOutput.m_fDistanceToIntersection )
        return false;

    xOutput = { .m_fDistanceToIntersection = fDistance, .m_uHitEntity = m_uGuid, .m_xHitNormal = xOrientation * xNormal };
    return true;
}

bool Mireo_ClientEntity_Glass::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( IsMarkedForDeletion() )
        return true;
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_GLASS_BREAK: OnBreakMessage( *pxMessage ); return true;
    case MIREO_MSG_GLASS_SMASH: OnSmashMessage( *pxMessage ); return true;
    case MIREO_MSG_GLASS_CRACK: return true;
    case MIREO_MSG_GLASS_CLIENTCREATE:
        if ( const Mireo_ServerEntity_Glass* pxServerHalf = Mireo_ServerEntity_Glass::s_xGlassList.FindObject( m_uGuid ) )
            SetPane( pxServerHalf->m_xPane );
        return true;
    default: return false;
    }
}

void Mireo_ClientEntity_Glass::OnBreakMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_Glass_Break xBreak;
    if ( !ReadUpdate( xMessage, xBreak ) )
        return;

    Mireo_SFX_GlassSmash::SmashFromCentre( m_xPane, m_iTextureID, xBreak.m_fStrength, xBreak.m_fSide > 0.0f );
    Shatter();
}

void Mireo_ClientEntity_Glass::OnSmashMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_Glass_Smash xSmash;
    if ( !ReadUpdate( xMessage, xSmash ) )
        return;

    const Mireo_Vector_2 xHit = { std::clamp( xSmash.m_xCoordinates.x, 0.0f, 1.0f ),
                                  std::clamp( xSmash.m_xCoordinates.y, 0.0f, 1.0f ) };
    Mireo_SFX_GlassSmash::SmashAtPoint( m_xPane, m_iTextureID, xSmash.m_fSpeed, xHit, xSmash.m_xDirection );
    Shatter();
}

void Mireo_ClientEntity_Glass::Shatter()
{
    Mireo_MaterialSound_System::PlayFirstSound( SOUND_KEY, GetCentre() );
    MarkForDeletion();
}
