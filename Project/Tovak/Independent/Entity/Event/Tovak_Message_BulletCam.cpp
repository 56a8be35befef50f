/*
 * Registers the flight's fields for sending, and builds the tracking path from them.
 */
#include "Entity/Event/Tovak_Message_BulletCam.h"

#include "Camera/Tovak_Tracking_Camera_Path.h"
#include "Network/Mireo_NetMsg.h"

void Tovak_Message_BulletCam::RegisterFields( Mireo_NetMsg& xType )
{
    constexpr float MOVE_THRESHOLD = 0.01f;
    xType.Register( &Tovak_Message_BulletCam::m_xOrigin, Mireo_Threshold_Magnitude, MOVE_THRESHOLD );
    xType.Register( &Tovak_Message_BulletCam::m_xEnd, Mireo_Threshold_Magnitude, MOVE_THRESHOLD );
    xType.Register( &Tovak_Message_BulletCam::m_iPathType, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_BulletCam::m_iVictimGuid, Mireo_Threshold_AnyChange );
}

void Tovak_Message_BulletCam::CreatePath() const
{
    // Speed follows from distance: 90 metres go at the least speed, 60, in 1.5 seconds, while 300
    // metres go at 100 to keep to 3 seconds.
    Tovak_Tracking_Camera_Path::Create( m_iPathType, m_xOrigin, GetDirection(), GetDistance(), GetSpeed() );
}
