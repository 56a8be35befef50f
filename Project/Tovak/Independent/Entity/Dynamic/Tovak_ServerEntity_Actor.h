#pragma once

// The server half of every person, vehicle and gun nest: whatever moves and thinks. It keeps the numbers that tune an AI, the
// patrol route and the area in which he may wander, the animations asked of the body, and the orders of a director who leads it.
// Weapon system and AI belong to the derived class; the actor saves them in its record.
//
// Level files and TOVAK_MSG_MODIFY_AI set the tuning values.

#include "Director/Tovak_PuppetStruct.h"
#include "Entity/Object/Mireo_ServerEntity_Actor.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

class Tovak_AI_System;
class Tovak_AI_TargetSelection;
class Tovak_Weapon_System;
struct Tovak_Message_ModifyAI;

inline constexpr int TOVAK_NUM_ACCURACY_TYPES = 4;

// Indices of m_abAIFlag; those without a name are only kept.
enum Tovak_AIFlag
{
    TOVAK_AIFLAG_ESCORT = 0,       // as a hostage he is a friend, and stays one when he is hit
    TOVAK_AIFLAG_EVENT_SWITCH = 1, // level events set and clear it
    TOVAK_AIFLAG_NO_CHASE = 2,
    TOVAK_AIFLAG_VARIED_PACE = 5, // he investigates at a random speed
    TOVAK_AIFLAG_MAY_BE_WOUNDED = 6,
    TOVAK_AIFLAG_PRONE_LOCK = 7,
    TOVAK_AIFLAG_AWAKE = 8, // his AI ran in his last frame
    TOVAK_NUM_AIFLAGS
};

// Indices of m_abAIFlag2.
enum Tovak_AIFlag2
{
    TOVAK_AIFLAG2_ALWAYS_AWAKE = 0, // also far from all players
    TOVAK_NUM_AIFLAGS2 = 4
};

// Indices of the missed-shot tables.
enum Tovak_MissedShotRange
{
    TOVAK_MISSED_SHOT_5M,
    TOVAK_MISSED_SHOT_10M,
    TOVAK_MISSED_SHOT_20M,
    TOVAK_MISSED_SHOT_30M,
    TOVAK_NUM_MISSED_SHOT_RANGES
};

struct Tovak_PatrolPoint
{
    Mireo_Vector_3 xPosition = {};
    float fMinTime = 0.0f; // seconds that he stays, up to 63
    float fMaxTime = 0.0f;
    int eMoveModeA = 0;          // the mode of his movement request, 0 to 2
    int eMoveModeB = 0;          // its gait, 0 to 2
    bool bPassThrough = false;   // he doesn't stop there
    int eAnim = TOVAK_ANIM_NULL; // played there; state 0 is none too
};

struct Tovak_VisionSettings
{
    void SetAngles( float fNarrowDegrees, float fWideDegrees ); // with their cosines

    float afVisionParam[6] = {};
    float fNarrowAngle = 50.0f; // degrees
    float fWideAngle = 90.0f;
    float afLastSightTime[2] = {}; // when he last saw a player, and anybody else; not saved
    float fCosNarrowAngle = 0.64278761f;
    float fCosWideAngle = 0.0f;
};

class Tovak_ServerEntity_Actor : public Tovak_ServerEntity_PhysicalObject, public virtual Mireo_ServerEntity_Actor
{
public:
    // ---- Life ----

    ~Tovak_ServerEntity_Actor() override = 0;

    static inline Mireo_HashedList<Tovak_ServerEntity_Actor> s_xGameActorList;
    static Tovak_ServerEntity_Actor* FindByGuid( uint32_t uGuid ) { return s_xGameActorList.FindObject( uGuid ); }

    virtual bool Respawn( const Mireo_Vector_3& /*xPosition*/, const Mireo_Vector_3& /*xDirection*/, int /*ePosture*/ )
    {
        return false;
    }

    void AddPatrolPoint( const Tovak_PatrolPoint& xPoint ) { m_axPatrolPoints.push_back( xPoint ); }
    void ClearPatrolPoints();
    void WidenSphereToPatrolPoints();
    void SetAccuracyType( int eType );
    void SetMissedShotPercent( Tovak_MissedShotRange eRange, int iPercent ); // with its value

    // ---- Frame ----

    void Process() override;
    bool IsHeldStill() const; // by a cutscene that he has no part in, or by the bullet camera

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    virtual void ApplyAIModifiers( const Tovak_Message_ModifyAI& xChange );

    void SendActorUpdate() const; // he has stopped firing: to all client halves but that of a player's own machine
    void SetWeaponTarget( uint32_t uGuid );
    void ApplyToDynamicObject( const Mireo_Vector_3& xVelocity ); // the speed at which he walks or drives, until the next call
    bool SetLockingGuid( uint32_t uGuid ); // false while he is locked; MIREO_GUID_UNREGISTERED always frees him

    // Whether the bullet camera may make a long show of that shot, fired from that place, which has killed him.
    virtual bool HandleImpactWhileDead( const Tovak_ImpactData& /*xImpact*/, const Mireo_Vector_3& /*xPoint*/ ) const
    {
        return false;
    }

    // ---- Questions ----

    // Null for one who has none.
    virtual Tovak_Weapon_System* GetWeaponSystem() const { return nullptr; }
    virtual Tovak_AI_System* GetAISystem() const { return nullptr; }
    virtual Tovak_AI_TargetSelection* GetAIObject() const { return nullptr; }

    uint32_t GetTargetGuid() const; // his weapon system's
    virtual uint32_t GetAssociatedGuid() const { return MIREO_GUID_UNREGISTERED; }
    bool IsLocked() const { return m_uLockingGuid != MIREO_GUID_UNREGISTERED; }
    bool IsPlayer() const { return HasObjectFlag( OBJECT_PLAYER ); }
    bool IsHuman() const { return HasObjectFlag( OBJECT_HUMAN ); }

    const Mireo_Vector_3& GetVelocity() const { return m_xVelocity; } // from where he was a frame ago
    const Mireo_Vector_3& GetDynamicVelocity() const;                 // that of his fall
    virtual const Mireo_Vector_3& GetDynamicsVelocity() const;        // what ApplyToDynamicObject has asked for
    virtual Mireo_Vector_3 GetAimVector() const { return m_xVelocity; }
    virtual Mireo_Matrix_3x3 GetAimOrientation() const { return GetOrientation(); }

    Mireo_Vector_3 GetTargetPosition() const override;
    Mireo_Vector_3 GetHeadPosition() const;
    bool GetMuzzlePointFromClient( Mireo_Vector_3& xPosition ) const;

    virtual float GetMaxTurnRate() const { return Mireo_Maths::Deg360; } // radians a second
    virtual float GetStandingFactor() const { return 1.0f; }
    virtual int GetNavigationNode() const; // his waypoint, or -1; only humans may be asked
    int GetRunSpeedForDifficulty() const;  // percent
    bool IsInSphereOfInfluence( const Mireo_Vector_3& xPoint ) const;
    float GetRoomInSphereOfInfluence() const; // metres to its edge; negative outside

    virtual bool IsAIAliveStateOne() const { return true; } // suspicious
    virtual bool IsOutOfAction() const { return false; }
    bool UpdatesDuringCutscene() const override { return false; }
    int GetMaterialID() const override { return 0; }

    // ---- His state ----

    int m_eRequestedAnim = TOVAK_ANIM_NULL; // by his AI; shown only without the other two
    int m_eDeathAnimToPlay = TOVAK_ANIM_NULL;
    int m_ePuppetAnim = TOVAK_ANIM_NULL;
    float m_fDeadTime = 0.0f; // seconds; 0 while he lives

    uint32_t m_uAssociateGuidA = MIREO_GUID_UNREGISTERED; // these two are only kept
    uint32_t m_uAssociateGuidB = MIREO_GUID_UNREGISTERED;
    uint32_t m_uLockingGuid = MIREO_GUID_UNREGISTERED; // as a rule the owner of the director who leads him
    PuppetStruct m_xCurrentPuppetInstructions;
    bool m_bAITuneE = false; // that director has agreed to let him go

    std::vector<Tovak_PatrolPoint> m_axPatrolPoints;
    int m_iCurrentPatrolPoint = 0;
    Mireo_Vector_3 m_xSphereOfInfluenceCentre = {};
    float m_fSphereOfInfluenceRadius = 100.0f;

    // ---- The tuning of his AI ----

    Tovak_VisionSettings m_xVision;
    int m_aiMissedShotPercent[TOVAK_NUM_MISSED_SHOT_RANGES] = {}; // through SetMissedShotPercent
    float m_afMissedShotValue[TOVAK_NUM_MISSED_SHOT_RANGES] = {};
    float m_fDelayScale = 1.0f; // stretches his delays in a fight, up to 10
    int m_eAccuracyType = 1;
    int m_iRunSpeed = 100; // percent, as are the next two
    int m_iViewRange = 100;
    int m_iHearingRange = 100;
    int m_iAggression = 0; // above 0 he chases, stays awake, and joins no team
    int m_iAITuneA = 2;    // 0: never free for a team
    int m_iAITuneB = 0;    // shots that he must still miss
    int m_iAITuneC = 50;   // skill, 0 to 100
    int m_iAITuneD = -1;   // the posture that he keeps, or none
    int m_iAITuneF = 0;    // nothing asks for F, G, I to M and Frames: they are only kept in his record
    float m_fAITuneG = 0.0f;
    float m_fAITuneH = 15.0f; // below this health he is wounded
    float m_fAITuneI = 0.0f;
    float m_fAITuneJ = 15.0f;
    float m_fAITuneK = 30.0f;
    int m_iAITuneL = 3;
    int m_iAITuneM = 3;
    int m_iAITuneFrames = 90; // thirtieths of a second
    float m_fAITuneN = 30.0f; // seconds until he gives up a lost target
    float m_fAITuneO = 50.0f; // at 3 or less he throws no grenades
    int m_iAITuneP = -1;      // nothing asks for these two either, nor are they saved
    int m_iAITuneQ = -1;
    bool m_abAIFlag[TOVAK_NUM_AIFLAGS] = { false, true, false, false, false, false, true, false, true };
    bool m_abAIFlag2[TOVAK_NUM_AIFLAGS2] = {};

protected:
    Tovak_ServerEntity_Actor();

    void Fields( Mireo_RecordCursor& xRecord ) override; // Tovak_ServerEntity_Actor_Record.cpp

    static bool IsOrderOfLevel( const Mireo_Message& xMessage ); // and not one that a joined machine has made up
    Mireo_Vector_3 GetPointAbove( float fMetres ) const { return GetPosition() - Mireo_Vector_3{ 0.0f, fMetres, 0.0f }; }

    Mireo_Vector_3 m_xLastPosition = {};
    Mireo_Vector_3 m_xVelocity = {};
    float m_fMovedSeconds = 1.0f / 60.0f; // the frame in which he has got here from there; frames differ in length

private:
    void PackedFields( Mireo_RecordCursor& xRecord, int& iPatrolPoints );
    void OldFields( Mireo_RecordCursor& xRecord, uint32_t uVersion, int& iPatrolPoints );
    template <class Stored> void FlagFields( Mireo_RecordCursor& xRecord, int iBitsPresent );
    void AnimField( Mireo_RecordCursor& xRecord, int& eAnim ) const;
    void PatrolFields( Mireo_RecordCursor& xRecord, int iPatrolPoints );
    void PatrolPointFields( Mireo_RecordCursor& xRecord, Tovak_PatrolPoint& xPoint ) const;
    void WeaponSystemFields( Mireo_RecordCursor& xRecord );
    void AISystemFields( Mireo_RecordCursor& xRecord );
    void CheckTuningAsRead();

    void UpdateDeadTime( float fSeconds );
    void ChangeSphereOfInfluence( const Tovak_Message_ModifyAI& xChange );
    void ChangeItems( const Tovak_Message_ModifyAI& xChange );
};
