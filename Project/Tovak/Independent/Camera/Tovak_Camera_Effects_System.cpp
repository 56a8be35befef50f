#include "Camera/Tovak_Camera_Effects_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

void Tovak_Msg_CameraEffect::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_eOverlay, m_eOperation );
    xRecord.ByteFlag( m_bActive );
    xRecord.Skip( 3 );
}

void Tovak_Camera_Effects_System::Reset()
{
    MIREO_PENDING( "overlays and fades" );
}

void Tovak_Camera_Effects_System::HandleMessage( const Mireo_Message* )
{
    MIREO_PENDING( "overlays and fades" );
}

void Tovak_Camera_Effects_System::FadePass()
{
    MIREO_PENDING( "overlays and fades" );
}

void Tovak_Camera_Effects_System::Update()
{
    MIREO_PENDING( "overlays and fades" );
}
