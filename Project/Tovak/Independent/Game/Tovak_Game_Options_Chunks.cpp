// The two stored forms of the server options.

#include "Game/Tovak_Game_Options.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
// Oldest and newest are both 3, so a stored 2 or 4 is refused; a new layout needs a raised newest
// number and a branch on uVersion for the old one.
constexpr uint32_t MODE_RECORD_OLDEST_VERSION = 3, MODE_RECORD_VERSION = 3;
constexpr uint32_t MODE_RECORD_TRAILER = 0x45444F4D;
constexpr size_t MODE_RECORD_NAME_CHARACTERS = 26;
constexpr uint32_t COMPACT_RECORD_VERSION = 0;

// Both forms call this right after their version, so mode and difficulty lie in the same order in
// each. The difficulty is that of the local block, whatever the mode.
bool Options_ModeAndDifficultyFields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    xRecord.Field( xGame.m_eGameModeType );
    Tovak_BoundedField( xRecord, xGame.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL].m_iDifficulty, 0, TOVAK_DIFFICULTY_CUSTOM );
    // The mode is checked on reading alone. It must be a single bit no higher than 64: 4 passes,
    // while 0 and 12, which is two modes at once, fail.
    return !xRecord.IsReading() || MIREO_VERIFY( Tovak_IsGameMode( xGame.m_eGameModeType ), "Invalid game mode." );
}

// The same calls serve for reading, writing and measuring, so their order is the layout. Moving,
// adding or dropping one changes the record for both directions.
bool Options_FullFields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    const uint32_t uVersion = xRecord.Version( MODE_RECORD_VERSION );
    if ( !MIREO_VERIFY( uVersion >= MODE_RECORD_OLDEST_VERSION && uVersion <= MODE_RECORD_VERSION,
                        "Unrecognised chunk version" ) ||
         !Options_ModeAndDifficultyFields( xRecord, xGame ) )
        return false;

    Tovak_Mode_Options& xBlock = xGame.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL];
    // Holds a place in the record that no setting uses: it is written as 1.0, and what is read
    // into it is dropped.
    float fUnused = 1.0f;
    xRecord.Field( xGame.m_iMission );
    Tovak_BoundedField( xRecord, xBlock.m_eDogTagMode, TOVAK_DOG_TAGS_OFF, TOVAK_DOG_TAGS_ONLY );
    xRecord.Skip( sizeof( uint32_t ) );
    Tovak_WideTextField<MODE_RECORD_NAME_CHARACTERS, Tovak_Game_Mode_Data::MAX_GAME_NAME_LENGTH>( xRecord, xGame.m_wszGameName );
    xRecord.Field( fUnused );
    xRecord.Skip( sizeof( uint32_t ) );
    // The bullet camera is the sixth entry here and the first in the compact form, so the two flag
    // words can't be exchanged. The five nulls keep its place.
    Tovak_FlagWord( xRecord, { nullptr, nullptr, nullptr, nullptr, nullptr, &xBlock.m_bBulletCamera } );

    // The chain stops at the first part that fails. The trailer follows the last block, so a
    // mismatch shows that the fields and the record have got out of step. The mission is judged
    // last, though it was read near the start.
    return xBlock.m_xDifficultyOptions.Fields( xRecord ) && xBlock.m_xLimits.Fields( xRecord ) &&
           xBlock.m_xRules.m_xMarkers.Fields( xRecord ) && xGame.m_xRotation.Fields( xRecord ) &&
           MIREO_VERIFY( xRecord.Marker( MODE_RECORD_TRAILER ), "Trailer check failed" ) &&
           Tovak_Mission_System::CheckMissionOrNull( xGame.m_iMission );
}

// Carries no mission, name, limits or rotation. After a read these keep the values that the
// caller's settings had.
bool Options_CompactFields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    if ( !MIREO_VERIFY( xRecord.Version( COMPACT_RECORD_VERSION ) <= COMPACT_RECORD_VERSION, "Unrecognised chunk Version" ) ||
         !Options_ModeAndDifficultyFields( xRecord, xGame ) )
        return false;

    Tovak_Mode_Options& xBlock = xGame.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL];
    xRecord.Skip( sizeof( uint32_t ) );
    Tovak_FlagWord( xRecord, { &xBlock.m_bBulletCamera } );
    return xBlock.m_xDifficultyOptions.Fields( xRecord );
}

using Options_Form = bool( Mireo_RecordCursor&, Tovak_Game_Mode_Data& );

// The forms take a reference they may write to, because they also read. Taking the settings by
// value gives them a copy to work on and leaves the caller's untouched.
void Options_Write( Options_Form* pfnForm, Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data xCopy )
{
    pfnForm( xRecord, xCopy );
}

// All or nothing: the form fills a copy, which replaces the caller's settings once every check has
// passed. The copy starts from those settings, not from defaults, so fields that the form doesn't
// hold survive.
bool Options_Read( Options_Form* pfnForm, Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    Tovak_Game_Mode_Data xRead = xGame;
    if ( !pfnForm( xRecord, xRead ) )
        return false;
    xGame = xRead;
    return true;
}
}

// Runs the real write against a metering cursor, so the size follows the layout by itself when a
// field is added.
int Tovak_Game_Options::GetModeRecordChunkSize( const Tovak_Game_Mode_Data& xGame )
{
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    WriteModeRecord( xMeter, xGame );
    return static_cast<int>( xMeter.GetPosition() );
}

void Tovak_Game_Options::WriteModeRecord( Mireo_RecordCursor& xRecord, const Tovak_Game_Mode_Data& xGame )
{
    Options_Write( Options_FullFields, xRecord, xGame );
}

bool Tovak_Game_Options::ReadModeRecord( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    return Options_Read( Options_FullFields, xRecord, xGame );
}

void Tovak_Game_Options::WriteCompactRecord( Mireo_RecordCursor& xRecord, const Tovak_Game_Mode_Data& xGame )
{
    Options_Write( Options_CompactFields, xRecord, xGame );
}

bool Tovak_Game_Options::ReadCompactRecord( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    return Options_Read( Options_CompactFields, xRecord, xGame );
}
