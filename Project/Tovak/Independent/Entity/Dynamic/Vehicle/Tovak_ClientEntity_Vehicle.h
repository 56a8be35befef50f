#pragma once

// The client half of everything that has seats. It shows the model of its type, with the parts that can be shot off and the
// bodies of those who sit in it; from its own motion it makes the turning of wheels and tracks, dust, and the sound of the
// engine. Passengers and effects are known by their ids: any of them may go first.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Machine.h"
#include "Entity/Dynamic/Vehicle/Tovak_VehiclePresentation.h"
#include "Entity/Dynamic/Vehicle/Tovak_VehicleState.h"

class Mireo_Animation;
class Tovak_ClientEntity_Human;
class Tovak_MountedGun_Client;
struct Tovak_Message_Vehicle;

class Tovak_ClientEntity_Vehicle : public Tovak_ClientEntity_Machine
{
public:
    // ---- Life ----

    static void Create( const Mireo_Message* pxMessage ); // of any kind, from its first update
    ~Tovak_ClientEntity_Vehicle() override;

    static inline Mireo_HashedList<Tovak_ClientEntity_Vehicle> s_xVehicleList;
    static Tovak_ClientEntity_Vehicle* FindByGuid( uint32_t uGuid ) { return s_xVehicleList.FindObject( uGuid ); }

    // ---- Frame (Tovak_ClientEntity_Vehicle_Motion.cpp) ----

    void Render() override;
    void Update() override;

    // ---- Events. Those with a time ignore what is older than the last that they took ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void SetVehicleType( int iType, float fTime );
    void SetSpeed( float fSpeed, float fTime );
    void SetAttachmentFlags( uint32_t uBrokenParts, float fTime );
    void SetPassengers( std::span<const uint32_t, TOVAK_MAX_SEATS> auGuids, float fTime );
    void SetStateFlags( uint32_t uFlags, float fTime );
    void OnDamage( const Tovak_ImpactData& xImpact ) override;

    // ---- Questions ----

    bool IsVehicle() const override { return true; }
    int GetVehicleType() const { return m_iVehicleType; }
    int FindSeatOfGuid( uint32_t uGuid ) const;             // -1 for none
    Mireo_Animation* GetLinkedPassenger( int iSeat ) const; // his body, while it rides on the model
    int GetExtentsIndex() const override;
    const Mireo_Collision_Object* GetExtents() const override;

    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override; // names the seat of whom it hits

    // Against the body of whoever sits there; a hit names him.
    bool LineCheckSeat( int iSeat, const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const;

protected:
    explicit Tovak_ClientEntity_Vehicle( Tovak_Vehicle_Class eKind );

    virtual void ReadClientUpdate( const Mireo_Message& xMessage );
    void ApplyVehicleUpdate( const Tovak_Message_Vehicle& xUpdate, float fTime );

    virtual void UpdateMotionAnim( const Mireo_Vector_3& xVelocity );
    virtual void SetTrackSpeeds( float /*fForward*/ ) {}
    virtual void UpdateWeaponAnims() {}
    virtual void ResetAnims(); // the body is a new one
    void UpdateTracks( float fForward );
    void PlayVehicleAnim( int eState, bool bLoop );
    uint32_t GetAnim( int eState ) const;
    bool HasFinished( int iAnimation ) const;

    virtual Tovak_MountedGun_Client* GetTurretSound() { return nullptr; }
    virtual int GetDeathExplosionId() const;
    virtual int GetBurningExplosionId() const;
    float GetDriveSoundRange() const;
    bool HasLivingDriver() const;

    int m_iVehicleType = TOVAK_VEHICLE_NULL;

private:
    static constexpr int MAX_PARTS = 8;
    static constexpr int NUM_DOORS = 6; // the hatch and the back door, which stay open; then those of the first four seats

    // A secondary animation that may run either way.
    struct Channel
    {
        int m_iAnimation = MIREO_INVALID_HANDLE;
        bool m_bReversing = false;
    };

    struct Track : Channel
    {
        float m_fSpeed = 0.0f;
    };

    struct SoundRange
    {
        float m_fInner, m_fOuter;
    };

    void DropModel();
    void CreateAttachments();
    void CreateAttachment( int iPart );
    int GetNumParts() const;
    void OnKilled() override;
    void SetDead();
    bool IsTank() const { return m_eKind == TOVAK_VEHICLE_CLASS_TANK; }

    void UpdateTrack( int iSide, float fSpeed );
    void UpdateDoors();
    void UpdateHatch( Channel& xHatch, int eState );
    void UpdateSideDoor( Channel& xDoor, int eEnterState );
    void Stop( Channel& xChannel );

    // Tovak_ClientEntity_Vehicle_Seats.cpp
    void OnPassengerMessage( const Mireo_Message& xMessage );
    bool LinkPassenger( int iSeat, float fTime );
    bool LinkEscapingDriver();
    bool AttachPassenger( const Tovak_ClientEntity_Human& xHuman, int iSeat, const char* szMarker );
    void EmptySeat( int iSeat );
    void UpdatePassengerAnims( bool bMoving );
    int ChoosePassengerAnim( const Tovak_ClientEntity_Human& xHuman, int iSeat, bool bMoving ) const;

    // Tovak_ClientEntity_Vehicle_Effects.cpp
    void UpdateGenerators();
    void UpdateGenerator( uint32_t& uEffect, uint32_t uTemplate, const char* szMarker, bool bOn ) const;
    void UpdateEscapeFire();
    void StartBurning();
    void UpdateFire();
    void StopBurning();
    void KillGenerators();

    // Tovak_ClientEntity_Vehicle_Sounds.cpp
    void StartSounds();
    void UpdateSounds();
    void UpdateEngine() const;
    void UpdatePlaneEngine();
    void SetSound( Tovak_EngineSound eSound, float fVolume, float fPitch ) const;
    void PlayMarkerSounds() const;
    void DestroySounds();
    void OnHide() override;
    void OnShow() override;
    SoundRange GetSoundRange( Tovak_EngineSound eSound, bool bRunning ) const;
    float GetEngineVolume() const;
    bool IsHeavy() const;
    bool IsOutOfPlay() const;

    const Tovak_Vehicle_Class m_eKind;
    const Tovak_VehiclePresentation& m_xPresentation;

    // What the server half has said, and when.
    float m_fSpeed = 0.0f;
    uint32_t m_uBrokenParts = 0;
    uint32_t m_xVehicleStateFlags = 0;
    std::array<uint32_t, TOVAK_MAX_SEATS> m_auPassengers;
    float m_fTypeTime = 0.0f, m_fSpeedTime = 0.0f, m_fPartsTime = 0.0f, m_fPassengersTime = 0.0f, m_fStateTime = 0.0f;

    std::array<std::unique_ptr<Mireo_Animation>, MAX_PARTS> m_ppxAttachments;
    std::array<Channel, NUM_DOORS> m_axDoors;
    std::array<Track, 2> m_axTracks; // left and right

    std::array<int, TOVAK_NUM_ENGINE_SOUNDS> m_aiSounds;
    std::array<uint32_t, 4> m_auGenerators; // two trails, then two exhausts
    uint32_t m_uBurningEffect;
    bool m_bBurning = false;
    bool m_bArrivedEscaping = false; // its driver was out before this machine knew of it
    float m_fEscapeFireTimer = 0.0f;
};
