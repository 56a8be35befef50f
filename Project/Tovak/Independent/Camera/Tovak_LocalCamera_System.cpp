#include "Camera/Tovak_LocalCamera_System.h"

#include "Camera/Tovak_Camera_Curves.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_CameraVolume.h"

namespace
{
constexpr uint32_t LOCAL_CAMERA_VERSION = 0;
constexpr float LOCAL_CAMERA_BLEND_SECONDS = 1.0f;
constexpr float LOCAL_CAMERA_LEAST_HORIZONTAL = 1e-4f; // less has no heading

// The vector of that length and y with the other's heading; the other itself when it has none.
Mireo_Vector_3 LocalCamera_WithY( const Mireo_Vector_3& xVector, float fY, float fLength )
{
    Mireo_Vector_3 xHeading = xVector.Horizontal();
    if ( xHeading.Normalise() < LOCAL_CAMERA_LEAST_HORIZONTAL )
        return xVector;

    fY = std::clamp( fY, -fLength, fLength );
    return xHeading * std::sqrt( std::max( fLength * fLength - fY * fY, 0.0f ) ) + Mireo_Vector_3{ 0.0f, fY, 0.0f };
}

// A unit vector.
Mireo_Vector_3 LocalCamera_TurnBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fShare )
{
    const Mireo_Quat xStart = Mireo_Quat::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( xFrom ) );
    const Mireo_Quat xEnd = Mireo_Quat::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( xTo ) );
    return Mireo_Quat::Slerp( xStart, xEnd, fShare ).ToMatrix().GetColumn( 2 );
}

Tovak_CameraPose LocalCamera_Blend( const Tovak_CameraPose& xFrom, const Tovak_CameraPose& xTo, const Mireo_Vector_3& xPlayer,
                                    float fShare )
{
    const Mireo_Vector_3 xOffset = xFrom.m_xPosition - xPlayer;
    return { xPlayer + LocalCamera_TurnBetween( xOffset, xTo.m_xPosition - xPlayer, fShare ) * xOffset.Magnitude(),
             LocalCamera_TurnBetween( xFrom.m_xDirection, xTo.m_xDirection, fShare ) };
}
}

bool Tovak_LocalCamera_System::FindCameraVolume( const Mireo_Vector_3& xPoint, Mireo_Vector_3& xViewVector, float& fHeight )
{
    const Tovak_ServerEntity_Event_CameraVolume* const pxVolume = Tovak_ServerEntity_Event_CameraVolume::FindAt( xPoint );
    if ( !pxVolume )
        return false;

    xViewVector = pxVolume->m_xViewVector;
    fHeight = pxVolume->m_fHeight;
    return true;
}

void Tovak_LocalCamera_System::Fields( Mireo_RecordCursor& xRecord )
{
    constexpr uint32_t BIT_IN = 0x1, BIT_OUT = 0x2, BIT_IDLE = 0x4;
    constexpr uint32_t auBitsByState[] = { BIT_IDLE, BIT_IN | BIT_IDLE, 0, BIT_OUT };

    if ( !MIREO_VERIFY( xRecord.Version( LOCAL_CAMERA_VERSION ) <= LOCAL_CAMERA_VERSION,
                        "Invalid chunk version in player entity" ) )
        return xRecord.Fail();

    uint32_t uBits = auBitsByState[static_cast<int>( m_eState )];
    xRecord.Field( m_xSourceDirection, m_xAdjusted.m_xPosition, m_xAdjusted.m_xDirection, m_fBlendTime, uBits );
    if ( xRecord.HasFailed() )
        return Reset();

    m_eState = uBits & BIT_IN     ? State::BlendingIn
               : uBits & BIT_OUT  ? State::BlendingOut
               : uBits & BIT_IDLE ? State::Idle
                                  : State::Active;
    m_fBlendTime = std::clamp( m_fBlendTime, 0.0f, LOCAL_CAMERA_BLEND_SECONDS );
}

Tovak_CameraPose Tovak_LocalCamera_System::Place( const Tovak_CameraPose& xCamera, const Mireo_Vector_3& xPlayer,
                                                  const Tovak_CameraVolumeData* pxVolume, float fSeconds )
{
    // On the way in the player's pitch no longer counts.
    m_xSourceDirection = m_eState == State::BlendingIn ? LocalCamera_WithY( xCamera.m_xDirection, m_xSourceDirection.y, 1.0f )
                                                       : xCamera.m_xDirection;

    float fHeight = m_xAdjusted.m_xPosition.y;
    if ( pxVolume && m_eState != State::BlendingOut )
    {
        if ( m_eState == State::Idle )
            SetState( State::BlendingIn );
        fHeight = pxVolume->m_fHeight;
        m_xAdjusted.m_xDirection = LocalCamera_WithY( m_xSourceDirection, pxVolume->m_xViewVector.y, 1.0f );
    }
    else if ( m_eState == State::Active )
    {
        SetState( State::BlendingOut );
    }

    const Mireo_Vector_3 xOffset = xCamera.m_xPosition - xPlayer;
    m_xAdjusted.m_xPosition = xPlayer + LocalCamera_WithY( xOffset, fHeight - xPlayer.y, xOffset.Magnitude() );

    const Tovak_CameraPose xSource = { xCamera.m_xPosition, m_xSourceDirection };
    if ( m_eState == State::Idle || m_eState == State::Active )
        return IsIdle() ? xSource : m_xAdjusted;

    const bool bIn = m_eState == State::BlendingIn;
    m_fBlendTime = std::min( m_fBlendTime + fSeconds, LOCAL_CAMERA_BLEND_SECONDS );
    const float fShare = std::sqrt( Tovak_SmootherStep( m_fBlendTime / LOCAL_CAMERA_BLEND_SECONDS ) );
    if ( m_fBlendTime == LOCAL_CAMERA_BLEND_SECONDS )
        SetState( bIn ? State::Active : State::Idle );
    return LocalCamera_Blend( bIn ? xSource : m_xAdjusted, bIn ? m_xAdjusted : xSource, xPlayer, fShare );
}

void Tovak_LocalCamera_System::SetState( State eState )
{
    m_eState = eState;
    m_fBlendTime = 0.0f;
}
