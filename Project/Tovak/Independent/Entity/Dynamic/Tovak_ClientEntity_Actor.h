#pragma once

// The client half of everything that acts: people, vehicles and gun nests. It holds the animated body, which the derived class
// makes, and the animation states that the server half asks for; it shows the actor's shots, and tells where the markers of the
// body are. Update chooses what the body plays; Render calls it, then poses and draws the body.

#include "Animation/Tovak_AnimStates.h"
#include "Entity/Dynamic/Vehicle/Tovak_FireLoop.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"

#include <memory>

class Mireo_TrackedAnimation;
struct Mireo_OwnerMotionRecord;

inline constexpr int TOVAK_NUM_MUZZLES = 2;

// Where the last bullet went in and came out, until the decals have been placed.
struct Tovak_Wound
{
    struct Hole
    {
        Mireo_Vector_3 m_xPosition = {}; // both within the bone
        Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
        bool m_bPending = false;
    };

    Hole& GetHole( bool bEntry ) { return bEntry ? m_xEntry : m_xExit; }

    int m_iBone = TOVAK_BONE_NONE;
    Hole m_xEntry = {};
    Hole m_xExit = {};
};

class Tovak_ClientEntity_Actor : public Tovak_ClientEntity_PhysicalObject
{
public:
    // ---- Life ----

    ~Tovak_ClientEntity_Actor() override;

    static inline Mireo_HashedList<Tovak_ClientEntity_Actor> s_xActorList;
    static Tovak_ClientEntity_Actor* FindByGuid( uint32_t uGuid ) { return s_xActorList.FindObject( uGuid ); }

    // ---- Frame ----

    void Process() override;
    void Render() override;
    virtual void Update() = 0;

    // ---- Events. Those with a time ignore what is older than the last that they took ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    void SetAnimRequest( int eDeathAnim, int eRequestedAnim, int ePuppetAnim, float fTime );
    void SetAnimRequestFlag( bool bFlag, float fTime );
    void SetPrimaryAnimSpeed( float fSpeed ); // metres a second

    void HandleFireMessage( const Mireo_Message& xMessage ); // TOVAK_MSG_FIRE_NOTIFY, with or without a tracer
    void PlayFireEffects( int eWeaponType, int iMuzzle, const Mireo_Vector_3& xAimPoint, bool bTracer, float fTime );
    void StopFireLoop( float fTime ) { m_xFireLoop.Stop( fTime ); }

    // All in the world. The ray's direction is a unit vector.
    void RecordWound( const Mireo_Vector_3& xPoint, const Mireo_Quat& xOrientation, int iBone, bool bEntry );
    void RecordWoundsAlongRay( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection, int iBone );
    void ClearWoundPending( bool bEntry ) { m_xWound.GetHole( bEntry ).m_bPending = false; }

    // ---- Questions ----

    bool IsDead() const { return GetHealth() <= 0.0f; }
    bool IsHiddenInCutscene() const override { return true; }
    bool IsKeptWholeWhenKilled() const override { return true; }
    Mireo_Vector_3 GetTargetPoint() const override;

    Mireo_TrackedAnimation* GetBody() const { return m_pxPrimaryAnim.get(); } // may be null
    int GetPrimaryAnim() const { return m_ePrimaryAnim; }
    bool IsPrimaryAnimFinished() const; // also without a body
    virtual bool IsUpperBodyFree() const { return true; }

    // What the server half last asked for.
    int GetPuppetAnim() const { return m_ePuppetAnim; }
    bool GetAnimRequestFlag() const { return m_bAnimRequestFlag; } // a director has him

    // By the hash id of the marker's name: in model space, and in the world. False without a posed body, or such a marker.
    bool GetMarkerLocal( uint32_t uMarkerHash, Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation = nullptr ) const;
    bool GetMarkerPosition( uint32_t uMarkerHash, Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation = nullptr ) const;

    const Tovak_FireLoop& GetFireLoop() const { return m_xFireLoop; }

protected:
    Tovak_ClientEntity_Actor();

    void PlaceBody( const Mireo_Vector_3& xPosition ); // advances, poses and draws it there
    virtual Mireo_Vector_3 GetBodyPosition() const { return GetPosition(); }
    virtual const Mireo_Matrix_3x3& GetBodyOrientation() const { return GetOrientation(); }

    std::unique_ptr<Mireo_TrackedAnimation> m_pxPrimaryAnim;
    int m_ePrimaryAnim = TOVAK_ANIM_NULL;
    bool m_bPrimaryAnimReversed = false;
    Mireo_Vector_3 m_xLookAngles = {}; // of the head: pitch, yaw and roll, in radians
    Tovak_Wound m_xWound;

    int m_eRequestedDeathAnim = TOVAK_ANIM_NULL;
    int m_eRequestedAnim = TOVAK_ANIM_NULL;
    int m_ePuppetAnim = TOVAK_ANIM_NULL;
    bool m_bAnimRequestFlag = false;

private:
    bool GetSmokePoint( int iMuzzle, Mireo_Vector_3& xPosition ) const;
    void UpdateMuzzleSmoke();
    void ShowFlash( int eWeaponType, int iSmoke, const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                    bool bBack );
    void EjectCartridge( int eWeaponType ) const;
    void PlayShotSound( int eWeaponType, int iMuzzle, const Mireo_Vector_3& xMuzzle, float fTime );

    float m_fAnimRequestTime = 0.0f;
    float m_fAnimFlagTime = 0.0f;
    float m_fFullUpdateTimer; // seconds since the body was last posed whether seen or not
    Mireo_OwnerMotionRecord* m_apxMuzzleSmoke[TOVAK_NUM_MUZZLES] = {}; // null when the pool had none left
    float m_fSmokeTime = 0.0f;                                         // seconds for which they are still kept up
    Tovak_FireLoop m_xFireLoop;
};
