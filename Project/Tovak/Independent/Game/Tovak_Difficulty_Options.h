#pragma once

// What a difficulty consists of. The menus apply one of four presets, or let the player set each value.

#include <cstdint>

class Mireo_RecordCursor;

inline constexpr int TOVAK_NUMBER_OF_DIFFICULTY_PRESETS = 4; // 0 is the easiest
inline constexpr int TOVAK_DIFFICULTY_CUSTOM = TOVAK_NUMBER_OF_DIFFICULTY_PRESETS;

struct Tovak_Difficulty_Options
{
    static constexpr int MAX_LEVEL = 3;

    void ApplyPreset( int iPreset ); // all but m_bQuickWeaponChange; any other number changes nothing

    bool Fields( Mireo_RecordCursor& xRecord );
    bool operator==( const Tovak_Difficulty_Options& ) const = default;

    int32_t m_iPlayerLevel = 0; // the preset, or custom: how badly he hurts himself; aim help is for level 0 only
    int32_t m_iAILevel = 0;     // the soldiers' senses, reactions and aim
    bool m_bWideBlast = true;   // grenades reach 20 m, not 8
    bool m_bSpare = true;       // stored, without effect
    bool m_bBulletDrop = true;
    bool m_bWind = true;
    bool m_bScopeSway = true; // off: a fixed strength
    bool m_bHeartRate = true; // off: the scope sways as at rest
    bool m_bQuickWeaponChange = true;
    int32_t m_iBreathSeconds = 17;
};
