#pragma once

// The client half of everything in the game that has a body, and so all that the game's rays can hit besides the level. Every
// answer here is that of a plain crate.
//
// On the host it shares the dynamics block of its server half. On other machines, and for a thing that only clients know, the
// create function calls CreateDynamics; without any block, rays don't find it and people walk through it.
//
// Updates may arrive out of order: each setter with a time ignores a value older than the last that it took. Every one of these
// objects is in the client process list.

#include "Animation/Tovak_Human_Bones.h"
#include "Core/Mireo_HashedList.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Types.h"
#include "Los/Tovak_Space_Partitioning_ObjectMap.h"

struct Tovak_ImpactData;
struct Tovak_LOS_BulletHit;

class Tovak_ClientEntity_PhysicalObject : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    // ---- Life ----

    ~Tovak_ClientEntity_PhysicalObject() override;

    static inline Mireo_HashedList<Tovak_ClientEntity_PhysicalObject> s_xGameObjectList;
    static Tovak_ClientEntity_PhysicalObject* FindByGuid( uint32_t uGuid ) { return s_xGameObjectList.FindObject( uGuid ); }

    // Once it has its place. Does nothing where the server half's block will do, so it may be called on every machine.
    void CreateDynamics( MIREO_DYNAMIC_BLOCK_TYPE eType = MIREO_DYNAMIC_BLOCK_EXTERNAL );

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    // ---- Frame ----

    void Process() override; // a block that stands in for the server half's follows what is shown
    void Render() override;

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    void ApplyClientUpdate( const Mireo_Message_PhysicalObject_Update& xUpdate, float fTime );
    void SetHidden( bool bHidden, float fTime );
    void SetDirectorBusy( bool bBusy, float fTime );
    void SetWounded( bool bWounded, float fTime );
    void SetTeam( Tovak_Team eTeam, float fTime );
    void SetVisible( bool bVisible );

    virtual void OnDamage( const Tovak_ImpactData& xImpact );

    // A second look at a bullet that has passed through a human, which may change the hit. Nobody uses the answer.
    virtual bool RefineBulletHit( const Mireo_LOS_InputData& /*xInput*/, Tovak_LOS_BulletHit& /*xHit*/ ) { return false; }

    // ---- Questions ----

    bool IsHidden() const { return HasRenderableFlag( RENDERABLE_HIDDEN ); }
    bool IsDirectorBusy() const { return m_bDirectorBusy; }
    bool IsWounded() const { return m_bWounded; }
    Tovak_Team GetTeam() const { return m_eTeam; }
    bool IsNotYetUpdated() const { return m_bNotYetUpdated; } // until its first Process: what it is told then is old news

    virtual bool IsHuman() const { return false; }
    virtual bool IsPlayer() const { return false; }
    virtual bool IsVehicle() const { return false; }
    virtual bool BlocksSight() const { return !IsHuman(); }
    virtual bool IsKeptWholeWhenKilled() const { return false; }
    virtual bool IsHiddenInCutscene() const { return false; }
    virtual bool HasOwnDynamics() const { return false; } // it has a block on the host too, and that block moves it
    virtual bool IsSolidWhereShown() const { return true; }

    // All three are null without a block.
    Mireo_Dynamic_Object* GetDynamicObject() const;
    const Mireo_Collision_Object* GetCollisionObject() const;
    const Mireo_AABB* GetWorldBox() const;

    virtual int GetExtentsIndex() const { return TOVAK_BOX_NONE; }
    virtual const Mireo_Collision_Object* GetExtents() const;

    Mireo_Vector_3 GetVelocityPerSecond() const { return GetVelocity(); }
    Mireo_Vector_3 GetAngularVelocityPerSecond() const { return GetAngularVelocity(); }

    virtual Tovak_Body_Region GetBoneBodyRegion( int /*iBone*/ ) const { return TOVAK_NUM_BODY_REGIONS; }
    virtual Mireo_Vector_3 GetHeadPoint() const { return GetPosition(); }
    virtual Mireo_Vector_3 GetTargetPoint() const { return GetPosition(); }

    // Places on its gun. False without one: then they give its own place. An orientation that isn't wanted may be null.
    virtual bool GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const;
    virtual bool GetMuzzleBackPoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const;
    virtual bool GetEjectPoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const;

    bool m_bInterpolate = false; // for the derived class: an update starts the interpolator afresh, already under way

protected:
    Tovak_ClientEntity_PhysicalObject();

    bool HasNewerPlace( float fTime ) const; // than a message of that time can tell
    virtual void OnHide() {}
    virtual void OnShow() {}

private:
    friend class Tovak_Space_Partitioning_ObjectMap;

    Mireo_Dynamic_Object* GetServersDynamicObject() const;
    void UpdateDynamics();
    void UpdateExtents();
    bool AnswerWithOwnPlace( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const;

    void OnUpdateMessage( const Mireo_Message& xMessage );
    void OnImpactMessage( const Mireo_Message& xMessage );
    void OnPlaySoundMessage( const Mireo_Message& xMessage ) const;
    void OnTeleportMessage( const Mireo_Message& xMessage );

    Mireo_Dynamic_Object* m_pxOwnDynamicObject = nullptr;
    uint32_t m_uPartitionItem = TOVAK_SPACE_PARTITIONING_NO_ITEM;

    // What the collision shape of that block was chosen for.
    int m_iBlocksExtentsIndex = TOVAK_BOX_NONE;
    uint32_t m_uBlocksShapeID = MIREO_HASH_ID_UNSET;

    Tovak_Team m_eTeam = TOVAK_TEAM_NEUTRAL;
    bool m_bDirectorBusy = false;
    bool m_bWounded = false;
    bool m_bNotYetUpdated = true;

    // Of the last values taken, in seconds of the network clock.
    float m_fPositionTime = 0.0f;
    float m_fHiddenTime = 0.0f;
    float m_fDirectorBusyTime = 0.0f;
    float m_fWoundedTime = 0.0f;
    float m_fTeamTime = 0.0f;
};
