#pragma once

// The server half of a tank. It roams the level's tracks by itself, and hunts along them whom it has lost from sight; told not
// to, it patrols as any vehicle does. Each of its two guns chooses its own target. Killed by a blast it becomes the wreck that
// shows where it was hit, and its driver climbs out, burning.

#include "Entity/Dynamic/Vehicle/Tovak_GunBursts.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Event/Tovak_GoalData.h"
#include "VehicleTracks/Tovak_Vehicle_Track_Dynamics.h"
#include "VehicleTracks/Tovak_Vehicle_Track_Spline.h"
#include "Weapons/Tovak_Weapon_Array_Tank.h"

class Tovak_ServerEntity_Tank final : public Tovak_ServerEntity_Vehicle
{
public:
    // ---- Life ----

    explicit Tovak_ServerEntity_Tank( uint32_t uGuid );

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    void SetTrackNode( int iNode ) { m_iTrackNode = iNode; }

    // ---- Frame ----

    void Process() override;
    void Update() override;

    // ---- Events ----

    void UpdateGoal( const GenericGoalData& xGoal ) override;
    void FollowTrack( const Mireo_Vector_3& xDestination, const Mireo_Vector_3& xEndDirection, float fCruisingSpeed );

    void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer ) override;
    using Tovak_ServerEntity_Vehicle::ApplyDamage;

    // ---- Questions ----

    bool IsManned() const; // by somebody who sits and lives
    bool IsMainGunCentred() const override;
    float GetWeaponRotation( int iGun ) const { return m_xGuns.GetRotation( iGun ); }
    float GetWeaponElevation( int iGun ) const { return m_xGuns.GetElevation( iGun ); }

    Mireo_Matrix_3x3 GetAimOrientation() const override { return m_xGunOrientation; }
    float GetMaxTurnRate() const override { return Mireo_Maths::Pi / 12; }
    int GetMaterialIDForDirection( const Mireo_Vector_3& xLocalPosition ) const override;

    bool m_bDrivesOnNetwork = true;
    bool m_bShellsPlayers = false; // else only once they have hit it often enough
    bool m_bShellsSoldiers = false;

private:
    // What a gun has chosen.
    struct Quarry
    {
        bool m_bExists = false;
        bool m_bVisible = false;
        Mireo_Vector_3 m_xPosition = {};
    };

    void Fields( Mireo_RecordCursor& xRecord ) override;
    void OwnFields( Mireo_RecordCursor& xRecord, uint32_t uVersion );
    void TakeUpTrack();

    void UpdateBurningDriver();
    void UpdateAI( bool bTurning );
    bool MayDrive();
    bool IsReadyToDrive() const override;
    void DriveOnNetwork( const Quarry& xQuarry, bool bTurning );
    void ChooseRoute( const Quarry& xQuarry, bool bTurning );
    void EndRide();
    void NoteTrackNode();
    int GetTrackGroup() const;
    bool IsEngaging() const { return m_bHold || m_eEngageMode != TovakGoalMode_IgnoreEnemy; }

    // Tovak_ServerEntity_Tank_Guns.cpp
    bool UpdateTurret(); // true while it turns towards somebody
    bool AimTurret();
    std::optional<Mireo_Vector_3> FindAimPoint( bool& bAtEntity );
    bool SolveShot( const Mireo_Vector_3& xAimPoint, float& fRotation, float& fElevation ) const;
    bool IsMainGunDue();
    bool IsShotClear( const Mireo_Vector_3& xAimPoint ) const; // of the main gun
    Quarry ChooseTargets();                                    // the main gun's, or else the machine gun's
    Quarry ChooseTarget( int iGun );
    void LookAlong( int iGun );
    void RollForMiss( int iGun );
    float GetMissPercent( const Tovak_ServerEntity_Actor& xTarget ) const;

    int ChooseWreck( const Mireo_Vector_3& xBlast ) const;
    void StartBurningDriver();
    void IgniteDrum( const Tovak_ImpactData& xImpact );
    bool CanLoseViewer() override;

    Tovak_Weapon_Array_Tank m_xGuns{ *this };
    Tovak_GunBursts m_xBursts;
    Mireo_Matrix_3x3 m_xGunOrientation = MIREO_IDENTITY_3X3; // of the one that looks
    float m_fLastShotTime = 0.0f;                            // of the main gun, on the game clock
    bool m_bStopsToAim = false;
    TovakGoalMode m_eEngageMode = TovakGoalMode_WhenIdle;

    Tovak_Vehicle_Track_Dynamics m_xWheels{ 6 };
    int32_t m_iTrackNode = TOVAK_TRACK_NO_NODE; // the last that it was at
    bool m_bBetweenNodes = false;               // it has given up a ride: a load must not put it back on that node

    uint16_t m_usPlayerHits = 0;
    uint16_t m_usViewerHits = 0;
    float m_fBurningDriverTimer = 0.0f; // seconds
};
