#pragma once

// Shows a decisive shot from beside the bullet, in slow motion. Single player only. The server's shot handling calls Create while
// the victims' reactions still wait in the damage cache; the camera releases each when its bullet gets there.

#include "Core/Mireo_Maths.h"

#include <cstdint>

struct Tovak_ImpactData;
struct Tovak_Weapon_Message;

class Tovak_BulletCamera
{
public:
    static constexpr float MINIMUM_DISTANCE = 25.0f; // metres; the victim must be farther

    // False, and nothing has changed, in a network game, while one runs, and without a dead actor far enough among the hits.
    static bool Create( const Tovak_Weapon_Message& xShot, uint32_t uShooterGuid );

    // The same for a single hit, from where the shot was fired.
    static bool Start( const Tovak_ImpactData& xImpact, const Mireo_Vector_3& xOrigin, uint32_t uVictimGuid );

    static bool IsRunning();
};
