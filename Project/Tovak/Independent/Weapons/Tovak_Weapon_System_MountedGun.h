#pragma once

// A gun on a mount, on the server: a nest's, an armoured car's or one of a tank's. Update turns its two angles towards the target
// at limited rates; from them the owner places the muzzle in each frame, and says so. A main gun is turned by its owner.

#include "Weapons/Tovak_Weapon_System_AI.h"

class Tovak_AI_System;
class Tovak_ServerEntity_Actor;

class Tovak_Weapon_System_MountedGun : public Tovak_Weapon_System_AI
{
public:
    using Tovak_Weapon_System_AI::Tovak_Weapon_System_AI;

    void Fields( Mireo_RecordCursor& xRecord ) override;

    // A pair that is out of order is reported, and not taken.
    void SetRotationLimits( float fMin, float fMax );
    void SetElevationLimits( float fMin, float fMax );

    void Update() override;

    void PlaceMuzzle( const Tovak_ServerEntity_Actor& xOwner ); // of his only gun, unless that is done for this frame
    void MarkMuzzleUpdated();
    bool IsMuzzleStale() const; // it was not placed in this frame

    bool GetAimPoint( Mireo_Vector_3& xPoint, bool& bVehicle ) const; // false without a target
    bool IsAimedAtTarget() const;
    bool IsFriendInLineOfFire( const Tovak_AI_System* pxAI ) const;

    // Radians, from the mount; and radians a second.
    float m_fRotation = 0.0f;
    float m_fElevation = 0.0f;
    float m_fRotationRate = 0.2f;
    float m_fElevationRate = 0.2f;

protected:
    void LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fSpeed,
                           uint16_t usProjectileClass ) override;

private:
    void TurnTowards( const Mireo_Vector_3& xAimPoint );

    float m_fMinRotation = 0.0f;
    float m_fMaxRotation = Mireo_Maths::Deg360;
    float m_fMinElevation = -Mireo_Maths::Deg90;
    float m_fMaxElevation = Mireo_Maths::Deg90;
    int m_iMuzzleFrame = 0;
};
