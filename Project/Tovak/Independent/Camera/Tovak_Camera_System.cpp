#include "Camera/Tovak_Camera_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"

Tovak_Camera_System::Tovak_Camera_System( const Tovak_PlayerEntity& xOwner, int iCameraIndex )
    : m_eStoredMode{ 2 }, m_xOwner( xOwner ), m_iCameraIndex( iCameraIndex ), m_eMode{ 2 }, m_eThirdPersonMode{ 2 }
{
    MIREO_PENDING( "start a camera" );
}

Tovak_Camera_System::~Tovak_Camera_System()
{
    MIREO_PENDING( "free the block" );
}

void Tovak_Camera_System::Reset()
{
    MIREO_PENDING( "steer the camera" );
}

void Tovak_Camera_System::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "steer the camera" );
}

void Tovak_Camera_System::DestroyBlock()
{
    MIREO_PENDING( "steer the camera" );
}

void Tovak_Camera_System::Update()
{
    MIREO_PENDING( "steer the camera" );
}

void Tovak_Camera_System::SetMode( TovakCameraMode )
{
    MIREO_PENDING( "steer the camera" );
}

void Tovak_Camera_System::SetThirdPersonMode( TovakCameraMode )
{
    MIREO_PENDING( "steer the camera" );
}

void Tovak_Camera_System::ForgetPlacement()
{
    MIREO_PENDING( "steer the camera" );
}

bool Tovak_Camera_System::IsFirstPersonModeValue( TovakCameraMode )
{
    return MIREO_PENDING( "tell the mode" );
}

float Tovak_Camera_System::GetZoomFactor() const
{
    return MIREO_PENDING( "tell the zoom" );
}

const Mireo_CameraRecord& Tovak_Camera_System::GetCameraRecord() const
{
    return Mireo_Camera::GetCamera( m_iCameraIndex );
}

const Mireo_Vector_3& Tovak_Camera_System::GetPosition() const
{
    return GetCameraRecord().m_xPosition;
}

const Mireo_Matrix_3x3& Tovak_Camera_System::GetOrientation() const
{
    return GetCameraRecord().m_xOrientation;
}
