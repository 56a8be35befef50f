#pragma once

// A soldier's aim and trigger. Whoever wants him to fight calls Update in every frame, and Lower afterwards. He aims at what he
// sees: when his target has just gone, he finishes his burst at the place where it was. If he sees nobody he fires, not very
// well, at the place from which an enemy has fired time and again. Nor does he hit a mere shape in the dark well, and the worse
// the longer ago he made it out.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Part.h"
#include "Core/Mireo_Types.h"

#include <optional>

class Tovak_ServerEntity_Actor;
class Tovak_Weapon;

class Tovak_AI_Firing : public Tovak_AI_Part
{
public:
    enum class Result
    {
        NOTHING_TO_SHOOT,
        AIMING,
        BLOCKED, // for a while now: he should move
        FIRED
    };

    using Tovak_AI_Part::Tovak_AI_Part;

    void PointMuzzle(); // before his weapons are updated

    Result Update();
    bool UpdateThrow( const Mireo_Vector_3& xPlace, bool bNow ); // else he gets ready; true once the grenade is on its way
    void Watch( const Mireo_Vector_3& xPlace );                  // gun up, for whatever shows itself there
    void Lower();
    void HoldFire( float fSeconds ) { m_xPause.Start( fSeconds ); }

    int GetBurstsFired() const { return m_iBurstsFired; }  // ever; a single shot is one
    std::optional<Mireo_Vector_3> GetHideToFireAt() const; // while it is worth it, and his gun carries so far
    bool CanFireAtHide();                                  // from here, if he stands

    const Mireo_Vector_3& GetAimPoint() const { return m_xAimPoint; }

    // At what he aims at, if he stood there and held his gun as he does now.
    bool HasClearShotFrom( const Mireo_Vector_3& xPlace ) const;
    bool IsFriendInTheWayFrom( const Mireo_Vector_3& xPlace ) const; // or so near that a bad shot would hit him

    // For a grenade that has to come down at the place.
    std::optional<Mireo_Vector_3> FindPointToThrowAt( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xPlace ) const;

    static float GetMissChance( const Tovak_ServerEntity_Actor& xActor, float fDistance, bool bHeadOnly = false ); // 0 to 1

private:
    Mireo_Vector_3 GetMuzzleAt( const Mireo_Vector_3& xPlace ) const;
    bool IsThrowClear( const Mireo_Vector_3& xHand, const Mireo_Vector_3& xPoint ) const;
    bool TakeAim();
    bool TakeAimAtHide();
    Mireo_Vector_3 GetErrorAt( const Mireo_Vector_3& xPlace ) const; // of his aim at one whom he can't make out there
    float GetSecondsSinceMadeOut() const;
    void StartAim( uint32_t uTargetGuid );
    void Raise();
    bool IsOnTarget() const;
    bool IsBarrelOnTarget() const;
    void CountShots( const Tovak_Weapon& xGun );
    bool IsBlocked();
    void PullTrigger( const Tovak_Weapon& xGun );
    void EndBurst( float fPauseSeconds );

    Mireo_Vector_3 m_xAimPoint = {};
    uint32_t m_uTargetGuid = MIREO_GUID_UNREGISTERED; // of the last aim
    Tovak_AI_Stopwatch m_xSinceAim;
    Tovak_AI_Stopwatch m_xSinceRaised;
    Tovak_AI_Stopwatch m_xSinceOnTarget;
    bool m_bAtHide = false;
    Mireo_Vector_3 m_xError = {}; // of this burst, as a share of what it may be
    Tovak_AI_Timer m_xHideLook;   // for a ray is dear
    Mireo_Vector_3 m_xHideLookPlace = {};
    bool m_bHideInReach = false;
    bool m_bRaised = false;
    bool m_bThrowing = false;

    Tovak_AI_Timer m_xPause;
    Tovak_AI_Timer m_xBurst;
    bool m_bInBurst = false;
    int m_iBurstsFired = 0;
    int m_iRoundsAtTrigger = 0; // in the gun when he last pulled it; 0 once that is accounted for

    float m_fFriendBlockedSeconds = 0.0f;
    Tovak_AI_Stopwatch m_xSinceMuzzleFree;
    bool m_bMuzzleBlocked = false;
    Mireo_Vector_3 m_xBlockedPlace = {}; // he may take cover there, and come out to it again
};
