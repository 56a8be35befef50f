/*
 * Passes the description of a saved game through a record cursor, field by field, in an order that
 * is itself the layout. The version at the front decides what follows: 2 has neither difficulty
 * nor cheat flag, 3 adds the difficulty, 4 adds both.
 */
#include "LoadAndSave/Tovak_Save_Game_Info.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Difficulty_Options.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
constexpr uint32_t SAVE_INFO_MARKER = 0x66B218F7;
constexpr uint32_t SAVE_INFO_OLDEST_VERSION = 2;
constexpr uint32_t SAVE_INFO_VERSION_WITH_DIFFICULTY = 3;
constexpr uint32_t SAVE_INFO_VERSION_WITH_CHEATS = 4;
constexpr uint32_t SAVE_INFO_VERSION = 4;
constexpr int SAVE_INFO_OLDEST_DIFFICULTY = 3;
}

bool Tovak_Save_Game_Info::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = Tovak_MarkedVersion( xRecord, SAVE_INFO_MARKER, SAVE_INFO_VERSION );
    if ( !MIREO_VERIFY( uVersion >= SAVE_INFO_OLDEST_VERSION && uVersion <= SAVE_INFO_VERSION, "Invalid chunk version" ) )
        return false;

    xRecord.Field( m_eKind, m_xDate, m_iSavesLeft, m_iSavesInMission );
    Tovak_BoundedField( xRecord, m_iSlot, 0, TOVAK_SAVE_SLOTS_PER_SET - 1 );
    xRecord.Field( m_iPointsOfFame );
    Tovak_BoundedField( xRecord, m_iMission, TOVAK_MISSION_NULL, TOVAK_NUMBER_OF_MISSIONS - 1 );
    xRecord.Field( m_eGameModeType );
    // Version 2 has no such field: reading one here would shift the signature and all after it.
    if ( uVersion >= SAVE_INFO_VERSION_WITH_DIFFICULTY )
        Tovak_BoundedField( xRecord, m_iDifficulty, 0, TOVAK_DIFFICULTY_CUSTOM );
    else
        m_iDifficulty = SAVE_INFO_OLDEST_DIFFICULTY;
    xRecord.FixedText( m_szSignature );
    xRecord.FixedText( m_szFileName );
    xRecord.Field( m_aucDigest );
    if ( uVersion >= SAVE_INFO_VERSION_WITH_CHEATS )
        Tovak_FlagWord( xRecord, { &m_bCheatsInMission } );
    // Failures are gathered up to here, so after a false some members may already be overwritten.
    return !xRecord.HasFailed();
}
