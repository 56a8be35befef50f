#pragma once

// The server half of everything in the game that has a body: people, vehicles, projectiles, rats and the level's objects. To the
// engine's object it adds a team, a switch that takes it out of the world, and the questions that damage, AI and directors ask of
// any of them. Every answer here is that of a plain crate.
//
// A class that is built names its GUID, takes a dynamics block, and overrides Update:
//
//     SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_PhysicalObject::Pack( *this ), ... )
//     );
//
// In its Fields come its own part, those of the engine's kinds, and last this class's, which ends with the engine object's.

#include "Animation/Tovak_Attachment_Type.h"
#include "Animation/Tovak_Human_Bones.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"
#include "Game/Tovak_Game_Types.h"

class Tovak_Attachment;
class Tovak_Director;
struct Tovak_ImpactData;

inline constexpr int TOVAK_NUM_RESISTANCE_TYPES = 27;

class Tovak_ServerEntity_PhysicalObject : public virtual Mireo_ServerEntity_PhysicalObject
{
public:
    // This class's part of a record, which the client half skips.
    struct ChunkData
    {
        static constexpr uint32_t CURRENT_VERSION = 7;
        static constexpr uint32_t SIZE = 32; // with the version
    };

    // ---- Life ----

    ~Tovak_ServerEntity_PhysicalObject() override = 0; // abstract, so that it need not name a GUID

    static inline Mireo_HashedList<Tovak_ServerEntity_PhysicalObject> s_xGameObjectList;
    static Tovak_ServerEntity_PhysicalObject* FindByGuid( uint32_t uGuid ) { return s_xGameObjectList.FindObject( uGuid ); }

    // Those that vehicles drive over.
    static inline Mireo_HashedList<Tovak_ServerEntity_PhysicalObject, 1> s_xActiveObjectList;
    void SetInActiveObjectList( bool bListed );

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    bool ResetForMultiplayer() override;

    virtual void SendCreateMessage() {}
    virtual void ResendCreate() { SendCreateMessage(); }

    // ---- Frame ----

    void Process() override;
    bool CanUpdate() const; // false while a cutscene plays that it has no part in

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    virtual void SetInactive( bool bInactive ); // hidden, and in nobody's way

    // Its client halves jump there too, and don't glide.
    virtual void SetPosition( const Mireo_Vector_3& xPosition );
    void SetPositionAndDirection( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection );

    void SendPlaySound( int iSoundID, float fVolume, float fInner, float fOuter, int iRangeClass ) const;

    // Its reaction to a hit, whose damage the damage system has already taken from its health.
    virtual void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer );
    using Mireo_ServerEntity_PhysicalObject::ApplyDamage;
    void Kill() override;

    void NotifyAndClear(); // "somebody has touched it": triggers m_uNotifyGuid, once
    virtual void SetLinkedGuid( uint32_t uGuid ) { m_uLinkedGuid = uGuid; }
    virtual bool RemoveDogtag() { return false; }

    // ---- Questions ----

    bool IsInactive() const { return m_uGameFlags & FLAG_INACTIVE; }
    virtual bool IsNonSolid() const { return IsInactive(); }
    virtual bool IsWounded() const { return false; }
    virtual bool UpdatesDuringCutscene() const { return m_uGameFlags & FLAG_UPDATES_DURING_CUTSCENE; }
    virtual bool IsAlwaysHostile() const { return false; }
    bool IsHostileToTeam( int iTeam ) const;
    uint32_t GetLinkedGuid() const { return m_uLinkedGuid; } // its last attacker
    virtual Mireo_Vector_3 GetTargetPosition() const;        // where to aim

    // The resistance types for a direct hit, and for a blast at that place in the object's own frame.
    virtual int GetMaterialID() const { return m_iResistanceType; }
    virtual int GetMaterialIDForDirection( const Mireo_Vector_3& /*xLocalPosition*/ ) const { return GetMaterialID(); }
    virtual float GetLocationDamageScale( int /*iBone*/ ) const { return 1.0f; }
    virtual float GetWeaponDamageScale( Tovak_Attachment_Type /*eHitAttachment*/ ) const { return 1.0f; }
    virtual Tovak_Body_Region GetHitRegion( int /*iBone*/ ) const { return TOVAK_NUM_BODY_REGIONS; }

    virtual Tovak_Director* GetDirector() const { return nullptr; }
    virtual Tovak_Director* GetSecondaryDirector() const { return nullptr; }
    virtual bool IsDirectorBusy() const;

    virtual Tovak_Attachment* GetAttachment() { return nullptr; }
    virtual const Tovak_Attachment* GetAttachment() const { return nullptr; }

    // Without a table of animations it knows only "none", and reports any other.
    virtual uint32_t ConvertAnimToHash( int iAnim ) const;
    virtual int ConvertHashToAnim( uint32_t uHash ) const;

    virtual bool IsNPC() const { return false; }
    virtual bool IsBadGuy() const { return false; }
    virtual bool IsRat() const { return false; }
    virtual bool IsVehicle() const { return false; }
    virtual bool IsTank() const { return false; }
    virtual bool IsTruck() const { return false; }
    virtual bool IsTrain() const { return false; }
    virtual bool IsMotorbike() const { return false; }
    virtual bool IsCar() const { return false; }
    virtual bool IsHalftrack() const { return false; }
    virtual bool IsTaxiPlane() const { return false; }
    virtual bool IsLauncher() const { return false; }
    virtual bool IsArmouredCar() const { return false; }
    virtual bool IsArtillery() const { return false; }
    virtual bool IsMachineGunNest() const { return false; }
    virtual bool IsAssassinationTarget() const { return false; }

    Tovak_Team m_eTeam = TOVAK_TEAM_NEUTRAL;
    uint32_t m_uNotifyGuid = MIREO_GUID_UNREGISTERED;
    int32_t m_iResistanceType = 0;

protected:
    // Stored in records.
    enum GameFlags : uint32_t
    {
        FLAG_INACTIVE = 0x1, // through SetInactive
        FLAG_UPDATES_DURING_CUTSCENE = 0x2
    };

    Tovak_ServerEntity_PhysicalObject();

    void Fields( Mireo_RecordCursor& xRecord ) override;

    void UpdateSolidity(); // takes its block out of the dynamics while IsNonSolid, and puts it back

    uint32_t m_uGameFlags = 0;
    uint32_t m_uLinkedGuid = MIREO_GUID_UNREGISTERED;
    uint32_t m_uThirdGuid = MIREO_GUID_UNREGISTERED; // only old records of actors set it

private:
    void GameFields( Mireo_RecordCursor& xRecord );
    void SendTeleport() const;

    bool m_bTakenOutOfDynamics = false; // by UpdateSolidity: a lamp was never in them
    bool m_bInActiveObjectList = false;
};
