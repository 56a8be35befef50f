#pragma once

// The server half of everything that has a body in the world: its health, its dynamics block, the shape or animated skin that
// the client half shows, and the level's message blocks that go out when it is destroyed.
//
// A `public virtual` base, as its own entity base is. A kind takes a dynamics block in its constructor, and overrides Update:
//
//     SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, FillClientUpdate(), m_usClassification ) );

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_Collidable.h"
#include "Entity/Mireo_ServerEntity.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "Entity/Object/Mireo_PhysicalObjectRecords.h"

class Mireo_Dynamic_Object;
class Mireo_NetMsg;

class Mireo_ServerEntity_PhysicalObject : public Mireo_Collidable, public virtual Mireo_ServerEntity
{
public:
    // All are saved, but only the first is read back: the others tell the kind, and its constructor sets them.
    enum ObjectFlags : uint32_t
    {
        OBJECT_SOLID = 0x1,
        OBJECT_ACTOR = 0x4,
        OBJECT_HUMAN = 0x8,
        OBJECT_PLAYER = 0x10,
        OBJECT_PROJECTILE = 0x20,
        OBJECT_STATIC = 0x40,
        OBJECT_PICKUP = 0x80,
        OBJECT_GLASS = 0x100,
        OBJECT_DESTRUCTIBLE_LIGHT = 0x200,
    };

    static constexpr int NO_EXTENTS_INDEX = -1;
    static constexpr uint16_t DAMAGE_STATE_DESTROYED = 3; // the only state that this class announces

    struct StateMessage
    {
        uint16_t m_usState = DAMAGE_STATE_DESTROYED;
        uint16_t m_usBlockID = MIREO_STATICMESSAGE_EMPTYBLOCK;

        void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_usState, m_usBlockID ); }
    };

    // ---- Life ----

    ~Mireo_ServerEntity_PhysicalObject() override;

    static inline Mireo_HashedList<Mireo_ServerEntity_PhysicalObject> s_xPhysicalObjectList;

    void SetObjectFlag( ObjectFlags eFlag, bool bOn ) { m_uObjectFlags = bOn ? m_uObjectFlags | eFlag : m_uObjectFlags & ~eFlag; }
    void AddStateMessage( const StateMessage& xEntry ) { m_axStateMessages.push_back( xEntry ); }

    // Each of these ends in UpdateCollisionExtents.
    void SetShape( uint32_t uShapeID ); // in place of any skin and animation
    void SetSkinAndAnimation( uint32_t uSkinID, uint32_t uAnimID );
    void SetExtentsIndex( int iExtentsIndex );

    void UpdateCollisionExtents() override;
    static void UpdateAllCollisionExtents(); // once the level's shapes are set up

    // ---- Frame ----

    void Process() override;

    Mireo_Message_PhysicalObject_Update FillClientUpdate() const;
    static void RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification );
    static void RegisterUpdateFields( Mireo_NetMsg& xType ); // a longer record registers its own after these

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    void ApplyDamage( float fAmount ); // only what is solid takes any; a negative amount heals anything, without limit
    void SetHealth( float fHealth );   // kills nothing, and asks for no update
    void Kill() override;              // the entity stays
    bool SwitchToBrokenShape();        // false when its shape leaves no remains
    void SendDamageStateMessages( uint16_t usState );

    void ChangeAnimation( uint32_t uAnimID, uint32_t uAnimWord, uint32_t uAnimFlags, float fTweenTime ); // from another only

    // ---- Questions ----

    bool IsSolid() const override;
    bool IsDestroyed() const { return m_fHealth <= 0.0f; }
    bool IsAnimated() const { return m_uAnimID != MIREO_HASH_ID_UNSET; }
    bool HasObjectFlag( ObjectFlags eFlag ) const { return m_uObjectFlags & eFlag; }
    float GetHealth() const { return m_fHealth; }
    int GetExtentsIndex() const { return m_iExtentsIndex; }
    uint32_t GetShapeID() const { return m_uShapeID; }

    // Without a dynamics block it lies unturned at the origin, and no ray hits it.
    Mireo_Dynamic_Object* GetDynamicObject() const { return m_pxDynamicObject; }
    const Mireo_Vector_3& GetPosition() const override;
    const Mireo_Matrix_3x3& GetOrientation() const;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const override;

protected:
    explicit Mireo_ServerEntity_PhysicalObject( int iExtentsIndex = NO_EXTENTS_INDEX );

    void Fields( Mireo_RecordCursor& xRecord ) override;

    // To the client half; takes null. The first after the health has reached 0 goes reliably.
    void SendClientUpdate( Mireo_Message* pxUpdate );

    Mireo_Dynamic_Object* m_pxDynamicObject = nullptr; // from Mireo_Dynamics_System::CreateBlock; the destructor gives it back

    uint32_t m_uShapeID = MIREO_HASH_ID_UNSET; // shown while there is no animation
    uint32_t m_uSkinID = MIREO_HASH_ID_UNSET;
    uint32_t m_uAnimID = MIREO_HASH_ID_UNSET;
    uint32_t m_uAnimWord = 0; // only kept
    uint32_t m_uAnimFlags;
    float m_fAnimTime = 0.0f;
    uint32_t m_uStateFlags = 0; // of Mireo_PhysicalObjectState

private:
    Mireo_PhysicalObject_ChunkData GetChunkData() const;
    void SetChunkData( const Mireo_PhysicalObject_ChunkData& xData );

    void OnDestructMessage();
    void OnChangeAnimationMessage( const Mireo_Message& xMessage );

    uint32_t m_uObjectFlags = 0;
    float m_fHealth = 0.0f;
    int m_iExtentsIndex; // into the game's table of collision shapes
    std::vector<StateMessage> m_axStateMessages;

    bool m_bDestructing = false;
    bool m_bLastUpdateWasDestroyed = false;
};
