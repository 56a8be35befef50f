#pragma once

// A rat runs from waypoint to waypoint within a sphere, rests now and then, and flees from players. It moves itself, through
// whatever is in its way; only its corpse, when a hit has flung it, is left to the dynamics. Any hit kills it.

#include "Ai/Mireo_AI_Navigation_Data.h"
#include "Entity/Tovak_Message_Rat.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

#include <optional>

class Tovak_ServerEntity_Rat final : public Tovak_ServerEntity_PhysicalObject
{
public:
    static constexpr int MAX_FLYING_CORPSES = 5; // one more drops dead where it stands

    explicit Tovak_ServerEntity_Rat( uint32_t uGuid );
    ~Tovak_ServerEntity_Rat() override;

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    void Process() override;
    void Update() override;

    void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer ) override;
    using Tovak_ServerEntity_PhysicalObject::ApplyDamage;
    void Kill() override;

    bool IsRat() const override { return true; }
    bool IsSolid() const override { return !IsInactive(); }
    bool IsCorpseFlying() const { return m_bCorpseFlying; }
    Tovak_Rat_Behaviour GetBehaviour() const { return m_eBehaviour; }

    Mireo_Vector_3 m_xRoamCentre = {}; // it moves to the rat when that is outside
    float m_fRatOSphereRadius = 50.0f; // metres

private:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    void Initialise();
    void Think();
    void Run();
    bool TurnTowardsTarget(); // true when it may go on
    void PickNewTarget();
    void Flee( const Mireo_Vector_3& xThreat );
    const Mireo_AI_Waypoint* ChooseWaypoint();
    void ChooseFleeWaypoint( const Mireo_Vector_3& xThreat );
    void StayHere();
    void Fling( const Mireo_Vector_3& xDirection );
    void UpdateCorpse();
    void SetCorpseFlying( bool bFlying );

    std::optional<Mireo_Vector_3> FindThreat() const;
    const Mireo_AI_Waypoint* FindWithinSphere( int iWaypoint ) const;

    static inline int s_iNumFlyingCorpses = 0;

    Mireo_Vector_3 m_xTarget = {};
    float m_fSpeed;
    float m_fPauseTimer; // seconds that it will rest at the target
    int m_iCurrentWaypoint = MIREO_AI_NO_WAYPOINT;
    int m_iPreviousWaypoint = MIREO_AI_NO_WAYPOINT;
    Tovak_Rat_Behaviour m_eBehaviour = TOVAK_RAT_RESTS;
    bool m_bInitialised = false;
    bool m_bFidget = false; // during that rest

    bool m_bCorpseFlying = false;
    Mireo_Vector_3 m_xCorpseVelocity = {};
    Mireo_Vector_3 m_xCorpseRotation = {}; // pitch, heading and roll
    Mireo_Vector_3 m_xCorpseSpin = {};     // radians a second
};
