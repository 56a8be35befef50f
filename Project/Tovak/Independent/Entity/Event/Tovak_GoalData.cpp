/*
 * Passes an order through a record cursor, in a layout whose length depends on the kind.
 */
#include "Entity/Event/Tovak_GoalData.h"

#include "Entity/Tovak_EntityRecord.h"

void GenericGoalData::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_CheckedField( xRecord, m_eKind, TovakGoalKind_Hold, TovakGoalKind{ TovakGoalKind_Count - 1 } );
    Tovak_CheckedField( xRecord, m_eMode, TovakGoalMode_IgnoreEnemy, TovakGoalMode_WhenIdle );
    xRecord.Field( m_uTargetGuid, m_xPosition, m_uFlags );
    // The common part is 4 + 4 + 4 + 12 + 4 = 28 bytes; these two add 8.
    if ( m_eKind >= TovakGoalKind_GoTo )
        xRecord.Field( m_iValue, m_fSeconds );
    if ( m_eKind == TovakGoalKind_ChangeTeam )
        xRecord.Skip( sizeof( uint32_t ) );
}
