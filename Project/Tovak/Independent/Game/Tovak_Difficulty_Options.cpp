#include "Game/Tovak_Difficulty_Options.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
constexpr uint32_t DIFFICULTY_MARKER = 0x7B19B087;
constexpr uint32_t DIFFICULTY_VERSION = 4;
constexpr uint32_t DIFFICULTY_VERSION_WITH_QUICK_CHANGE = 4;
constexpr uint32_t DIFFICULTY_OLDEST_VERSION = 3;

// clang-format off
constexpr Tovak_Difficulty_Options s_axDifficultyPresets[] =
{   // player  AI  blast  spare  drop  wind   sway   heart  (kept)  breath s
    {  0,      0,  false, false, true, false, false, false, true,   25 },
    {  1,      1,  false, false, true, false, false, true,  true,   25 },
    {  2,      2,  true,  true,  true, true,  true,  true,  true,   17 },
    {  3,      3,  true,  true,  true, true,  true,  true,  true,   10 },
};
// clang-format on
static_assert( std::size( s_axDifficultyPresets ) == TOVAK_NUMBER_OF_DIFFICULTY_PRESETS );
}

void Tovak_Difficulty_Options::ApplyPreset( int iPreset )
{
    if ( iPreset < 0 || iPreset >= TOVAK_NUMBER_OF_DIFFICULTY_PRESETS )
        return;

    const bool bQuickWeaponChange = m_bQuickWeaponChange;
    *this = s_axDifficultyPresets[iPreset];
    m_bQuickWeaponChange = bQuickWeaponChange;
}

bool Tovak_Difficulty_Options::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = Tovak_MarkedVersion( xRecord, DIFFICULTY_MARKER, DIFFICULTY_VERSION );
    if ( !MIREO_VERIFY( uVersion >= DIFFICULTY_OLDEST_VERSION && uVersion <= DIFFICULTY_VERSION, "Unrecognised chunk Version" ) )
        return false;

    Tovak_BoundedField( xRecord, m_iPlayerLevel, 0, TOVAK_DIFFICULTY_CUSTOM );
    Tovak_BoundedField( xRecord, m_iAILevel, 0, MAX_LEVEL );
    xRecord.Field( m_iBreathSeconds );
    Tovak_FlagWord( xRecord, { &m_bWideBlast, &m_bSpare, &m_bBulletDrop, &m_bWind, &m_bScopeSway, &m_bHeartRate,
                               uVersion >= DIFFICULTY_VERSION_WITH_QUICK_CHANGE ? &m_bQuickWeaponChange : nullptr } );
    return !xRecord.HasFailed();
}
