// The sounds that the AI can hear.

#include "Sound/Tovak_Sound.h"

#include "Core/Mireo_Timers.h"
#include "Game/Tovak_Game_Mode.h"

#include <algorithm>

namespace
{
struct AudibleSounds
{
    Tovak_AudibleSound m_axSounds[4];
    // Entries below this count are live. Those beyond it may still hold old sounds, so nothing may
    // read them.
    size_t m_uCount = 0;
};
AudibleSounds s_xAudible;

// First and last id.
constexpr std::pair<int, int> s_axAudibleIDs[] = { { 1300, 1303 }, { 1400, 1400 }, { 4001, 4003 }, { 4012, 4014 }, { 4050, 4052 },
                                                   { 4060, 4062 }, { 4070, 4072 }, { 4080, 4082 }, { 4100, 4105 }, { 5001, 5004 },
                                                   { 6001, 6005 }, { 6007, 6007 }, { 6050, 6052 }, { 6061, 6061 }, { 6063, 6063 },
                                                   { 6065, 6068 }, { 6100, 6100 }, { 6201, 6248 }, { 7040, 7041 }, { 7200, 7212 },
                                                   { 7229, 7229 }, { 8000, 8014 }, { 8101, 8188 }, { 8200, 8238 }, { 8262, 8269 },
                                                   { 8501, 8535 }, { 8541, 8547 }, { 8601, 8620 }, { 8637, 8638 }, { 8642, 8647 },
                                                   { 8650, 8653 } };
}

void Tovak_Sound::ResetAudibleSounds()
{
    s_xAudible = {};
}

// One that is moved into the place of a dead one is passed over in this frame.
void Tovak_Sound::UpdateAudibleSounds()
{
    for ( size_t uSound = 0; uSound < s_xAudible.m_uCount; ++uSound )
    {
        Tovak_AudibleSound& xSound = s_xAudible.m_axSounds[uSound];
        // The time is tested before it is reduced, so a sound reported with 0 seconds lasts until
        // the second update: the first takes it below zero, the next removes it. Removal copies
        // the last entry over the dead one, so the list keeps no order.
        if ( xSound.m_fTimeToLive < 0.0f )
            xSound = s_xAudible.m_axSounds[--s_xAudible.m_uCount];
        else
            xSound.m_fTimeToLive -= Mireo_Timers::GetGameFrameTime();
    }
}

bool Tovak_Sound::ReportAudibleSound( const Tovak_AudibleSound& xSound )
{
    // A full list refuses the new sound and replaces no older one. The cheat flag silences only
    // ids 4001 to 4003.
    if ( !IsSoundAudibleToAI( xSound.m_eSoundID ) ||
         ( IsRifleFireSound( xSound.m_eSoundID ) && Tovak_Game_Mode::IsCheatFlag2Active() ) ||
         s_xAudible.m_uCount == std::size( s_xAudible.m_axSounds ) )
        return false;

    s_xAudible.m_axSounds[s_xAudible.m_uCount++] = xSound;
    return true;
}

std::span<const Tovak_AudibleSound> Tovak_Sound::GetAudibleSounds()
{
    // The span looks straight into the static list, so a later report, update or reset changes
    // what its holder sees.
    return std::span( s_xAudible.m_axSounds, s_xAudible.m_uCount );
}

bool Tovak_Sound::IsSoundAudibleToAI( int iSoundID )
{
    // Both ends of a range count: 4003 is heard, 4004 falls between two ranges and isn't.
    return std::ranges::any_of( s_axAudibleIDs,
                                [iSoundID]( const auto& xIDs ) { return iSoundID >= xIDs.first && iSoundID <= xIDs.second; } );
}
