/*
 * Builds a ball at each Process, asks the subject whether it is found inside, and passes the
 * answer to Watch. As the ball is built anew each time, it follows a centre object that moves.
 */
#include "Entity/Event/Tovak_ServerEntity_ProximityTrigger.h"

#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

Tovak_ServerEntity_ProximityTrigger::Tovak_ServerEntity_ProximityTrigger( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_WatchingTrigger( bActive )
{
    m_usClassification = TovakEntityClass_ProximityTrigger;
}

void Tovak_ServerEntity_ProximityTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xSubject, m_uCentreGuid, m_xCentre );
    Tovak_NonNegativeField( xRecord, m_fRadius );
    FlagFields( xRecord );
}

void Tovak_ServerEntity_ProximityTrigger::Process()
{
    if ( IsWatching() )
        Watch( IsSubjectNear() );
}

bool Tovak_ServerEntity_ProximityTrigger::IsSubjectNear() const
{
    const auto* const pxCentre = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uCentreGuid );
    // A missing centre object doesn't make the trigger fall back on the fixed point: that serves
    // only when no GUID is set.
    if ( m_uCentreGuid != MIREO_GUID_UNREGISTERED && ( !pxCentre || pxCentre->IsInactive() ) )
        return false;

    Tovak_Trigger_Area xArea = Tovak_Trigger_Area::Ball( pxCentre ? pxCentre->GetPosition() : m_xCentre, m_fRadius );
    // The object is at the middle of its own ball and would otherwise count as near itself.
    xArea.m_uExceptGuid = m_uCentreGuid;
    // A charge that has been claimed counts only for a trigger that is already occupied, so the
    // subject must be told.
    return m_xSubject.Find( xArea, IsOccupied() );
}
