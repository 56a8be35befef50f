#pragma once

// The server half of everything that has seats. A goal makes it drive its patrol points, once; its director leads the crew, and
// says whether it may drive. It runs over whoever is in its way. Shots break its parts; without a crippling one it is disabled,
// and killed it becomes its wreck, which is a type of its own.

#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Dynamic/Vehicle/Tovak_VehicleState.h"

#include <memory>

class Tovak_Director_Vehicle;
class Tovak_Vehicle_Track_Dynamics;
class Tovak_Vehicle_Track_Spline;
struct GenericGoalData;
struct Tovak_Message_Vehicle;

class Tovak_ServerEntity_Vehicle : public Tovak_ServerEntity_Actor
{
public:
    static constexpr int NUM_SEATS = TOVAK_MAX_SEATS;
    static constexpr int NO_SEAT = -1;
    static constexpr float AXLE_REACH = 2.5f, HALF_TRACK = 1.4f; // metres from its middle to what it stands on
    static constexpr uint16_t DAMAGE_STATE_HIT = 4;              // its state messages of this key go out at each hit

    // ---- Life ----

    ~Tovak_ServerEntity_Vehicle() override = 0;

    static inline Mireo_HashedList<Tovak_ServerEntity_Vehicle> s_xVehicleList;
    static Tovak_ServerEntity_Vehicle* FindByGuid( uint32_t uGuid ) { return s_xVehicleList.FindObject( uGuid ); }

    void SetVehicleType( int iType ); // one that exists
    void SetDrumsFitted( bool bFitted );

    // ---- Frame ----

    static void CallAllVehicles();     // in the first, when all models are there: each takes its collision mesh
    static void UpdateVehiclesAhead(); // before the entities: tanks learn whether their way is free

    void Process() override;
    void Update() override;

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    virtual void UpdateGoal( const GenericGoalData& xGoal );

    // For its director.
    void SetSeatOccupant( uint32_t uGuid, int iSeat );
    void SetPassenger( uint32_t uGuid, int iSeat, int eAnim ); // its client half shows him getting in or out
    void SetDoorOpen( int eDoorAnim, bool bOpen );

    // For whoever leads several vehicles. UpdateVehiclesAhead decides anew in each frame.
    void SetBlockedAhead( bool bBlocked );    // a tank stops at its next point, and gives up a route of its own after a while
    void SetBlockingBehind( bool bBlocking ); // another waits for it
    void ResetBlocking();                     // both, without noting when

    // Tovak_ServerEntity_Vehicle_Damage.cpp
    void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer ) override;
    using Tovak_ServerEntity_Actor::ApplyDamage;
    void SetPartBroken( int iPart, bool bBroken );
    void SetBurning(); // disables it
    void Kill() override;

    // ---- Questions ----

    Tovak_Vehicle_Type GetVehicleType() const { return m_eVehicleType; }
    Tovak_Vehicle_Class GetVehicleKind() const { return m_eKind; }
    uint32_t GetSeatOccupant( int iSeat ) const; // MIREO_GUID_UNREGISTERED for an empty seat
    int FindSeatOfGuid( uint32_t uGuid ) const;
    uint32_t GetStateFlags() const { return m_xVehicleStateFlags; }
    bool IsPartBroken( int iPart ) const;
    bool IsWounded() const override;
    virtual bool IsMainGunCentred() const { return true; } // else a tank's hatch is blocked

    bool IsDriving() const;
    bool IsStopRequested() const { return m_bStopRequested; }
    bool IsBlockedAhead() const { return m_bBlockedAhead; }
    float GetCurrentSpeed() const { return m_fCurrentSpeed; }
    Mireo_Vector_3 GetPositionAhead( float fMetres ) const; // on its ride, or straight on
    float GetMaxTurnRate() const override { return Mireo_Maths::Deg90; }

    Tovak_Director* GetDirector() const override;
    Tovak_Director* GetSecondaryDirector() const override { return GetDirector(); }
    Tovak_AI_System* GetAISystem() const override { return m_pxAISystem.get(); }
    uint32_t ConvertAnimToHash( int iAnim ) const override;
    int ConvertHashToAnim( uint32_t uHash ) const override;
    int GetMaterialID() const override;

    bool IsVehicle() const override { return true; }
    bool IsTank() const override { return m_eKind == TOVAK_VEHICLE_CLASS_TANK; }
    bool IsTruck() const override { return m_eKind == TOVAK_VEHICLE_CLASS_TRUCK; }
    bool IsTrain() const override { return m_eKind == TOVAK_VEHICLE_CLASS_TRAIN; }
    bool IsMotorbike() const override { return m_eKind == TOVAK_VEHICLE_CLASS_MOTORBIKE; }
    bool IsCar() const override { return m_eKind == TOVAK_VEHICLE_CLASS_CAR; }
    bool IsHalftrack() const override { return m_eKind == TOVAK_VEHICLE_CLASS_HALFTRACK; }
    bool IsTaxiPlane() const override { return m_eKind == TOVAK_VEHICLE_CLASS_PLANE; }
    bool IsLauncher() const override { return m_eKind == TOVAK_VEHICLE_CLASS_ROCKET_LAUNCHER; }
    bool IsArmouredCar() const override { return m_eKind == TOVAK_VEHICLE_CLASS_ARMOURED_CAR; }
    bool IsArtillery() const override { return m_eKind == TOVAK_VEHICLE_CLASS_TOWED_GUN; }

    float m_fCruisingSpeed = 10.0f; // metres a second, of its next patrol

protected:
    static constexpr float LONGEST_STEP = 0.1f; // seconds of a ride in one frame

    explicit Tovak_ServerEntity_Vehicle( Tovak_Vehicle_Class eKind = TOVAK_VEHICLE_CLASS_NULL );

    void Fields( Mireo_RecordCursor& xRecord ) override;
    Tovak_Message_Vehicle PackUpdate() const;

    bool IsInAction() const { return !IsDestroyed() && !IsInactive(); }
    void SetStateFlag( Tovak_VehicleStateFlag eFlag, bool bOn );
    bool HasStateFlag( Tovak_VehicleStateFlag eFlag ) const { return m_xVehicleStateFlags & eFlag; }
    float GetForwardSpeed() const;       // not below 0
    virtual bool IsReadyToDrive() const; // else it stops at its next point, and goes on when it is
    void StopAtNextPoint();
    void PlaceOnGround( Tovak_Vehicle_Track_Dynamics& xWheels ); // where its spline is

    void BlowUp( const Mireo_Vector_3& xPosition, const Tovak_ImpactData& xCause ) const; // its fuel
    virtual bool CanLoseViewer() { return true; }                                         // asked at each hit that could break it

    const Tovak_Vehicle_Class m_eKind;
    Tovak_Vehicle_Type m_eVehicleType = TOVAK_VEHICLE_NULL;
    std::array<uint32_t, NUM_SEATS> m_auSeats;
    uint32_t m_xVehicleStateFlags = 0; // Tovak_VehicleStateFlag
    uint32_t m_uBrokenParts = 0;       // a bit for each, also for one that isn't fitted
    bool m_bDrumsFitted = false;

    const std::unique_ptr<Tovak_AI_System> m_pxAISystem;
    const std::unique_ptr<Tovak_Director_Vehicle> m_pxDirectorVehicle;
    std::unique_ptr<Tovak_Vehicle_Track_Spline> m_pxSpline;
    float m_fCurrentSpeed = 0.0f;
    bool m_bFollowing = false;     // without a spline yet: it sets off once its crew is ready
    bool m_bHold = false;          // the derived class makes and drives the splines
    bool m_bStopRequested = false; // by a goal: it stands until another
    bool m_bBlockedAhead = false;
    bool m_bBlockingBehind = false;
    float m_fUnblockedTime = 0.0f; // on the game clock: when its way was last free,
    float m_fBlockingTime = 0.0f;  // and when it was last in another's

private:
    void StateFields( Mireo_RecordCursor& xRecord, uint32_t uVersion, bool& bHasSpline );
    bool IsCloseAhead( const Tovak_ServerEntity_Vehicle& xOther ) const;
    void Drive();
    void StartOnSpline();

    void RunOverActors();
    void RunOverPlayer( Tovak_ServerEntity_Actor& xPlayer, bool bMoving );
    bool Touches( const Tovak_ServerEntity_Actor& xActor ) const;
    bool CheckPart( int iPart ) const;
    void SetPartOfHitIdBroken( int iHitId, bool bBroken );
    bool HasLostCripplingPart() const;
};
