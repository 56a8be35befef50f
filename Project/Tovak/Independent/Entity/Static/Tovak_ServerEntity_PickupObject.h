#pragma once

// An item that lies in the level until a player collects it; also the base of dropped objects and planted charges. In a network
// game one of the level's comes back after a while. One that holds an explosive can be shot, and then blows up.

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Object/Mireo_ServerEntity_PickupObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ServerEntity_Player;

class Tovak_ServerEntity_PickupObject : public virtual Mireo_ServerEntity_PickupObject, public Tovak_ServerEntity_PhysicalObject
{
public:
    static constexpr int FULL_MAGAZINE = -1;
    static constexpr uint16_t DAMAGE_STATE_TAKEN = 4; // its state messages of this key go out when it is collected

    // ---- Life ----

    // With MIREO_DYNAMIC_BLOCK_NONE the derived class takes a block of its own.
    explicit Tovak_ServerEntity_PickupObject( uint32_t uGuid, MIREO_DYNAMIC_BLOCK_TYPE eBlock = MIREO_DYNAMIC_BLOCK_EXTERNAL );
    ~Tovak_ServerEntity_PickupObject() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_PickupObject> s_xPickupList;
    static Tovak_ServerEntity_PickupObject* FindByGuid( uint32_t uGuid ) { return s_xPickupList.FindObject( uGuid ); }

    void SetItemType( Tovak_Item_Type eItem ); // with its model, its rest animation and its solidity: only explosives are solid

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    void SendCreateMessage() override;

    // ---- Frame ----

    void Process() override;
    void Update() override;

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    bool CollectBy( Tovak_ServerEntity_Player& xPlayer ); // false, and no change, when he may not or has no room
    bool RemoveDogtag() override;
    virtual void SetLoadedRounds( int /*iRounds*/ ) { m_bEmptied = true; }
    void Kill() override;

    // ---- Questions ----

    static bool IsExplosive( Tovak_Item_Type eItem ); // it can be shot; bullets and looks pass through all others
    Tovak_Item_Type GetItemType() const;
    virtual bool CanBePickedUp() const { return !m_bTaken && !IsInactive() && !IsMarkedForDeletion(); }
    virtual int GetLoadedRounds() const { return m_bEmptied ? 0 : FULL_MAGAZINE; }
    virtual bool IsHiddenFromClients() const { return IsInactive(); }
    uint32_t GetOwnerGuid() const { return m_uOwnerGuid; }

    int GetMaterialID() const override;
    int GetMaterialIDForDirection( const Mireo_Vector_3& xLocalPosition ) const override;

    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED; // who has dropped, lost or planted it
    bool m_bFollowsSettings = false;                 // a network game's weapon settings apply to it, custom or not

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    virtual bool CanSendCreate() const { return !IsMarkedForDeletion(); }
    virtual void AfterSendCreate() {}
    virtual void Detonate();

    void Place( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation ); // before the first update

    float m_fSecondsLeft = 0.0f; // until it comes back; of a run-time pickup, until it goes

private:
    void UpdateAvailable() override {}

    bool IsFromLevel() const;
    float GetRespawnSeconds() const; // below 0: never
    void BeTaken( const Mireo_Entity* pxCollector );
    void Leave();
    void ComeBack();

    bool m_bTaken = false;
    bool m_bEmptied = false;
};

// A pickup that is made during play, such as a dog tag, and goes when its time is over.
class Tovak_ServerEntity_RuntimePickup : public Tovak_ServerEntity_PickupObject
{
public:
    static constexpr float ENDLESS_LIFE = 1e29f; // seconds; no setting of a network game shortens such a life

    explicit Tovak_ServerEntity_RuntimePickup( uint32_t uGuid );

    // The owner may be null. Null when the game's settings don't allow the item.
    static Tovak_ServerEntity_RuntimePickup* Spawn( Tovak_Item_Type eItem, const Mireo_Vector_3& xPosition,
                                                    const Mireo_Matrix_3x3& xOrientation, Tovak_Team eTeam,
                                                    const Mireo_ServerEntity_PhysicalObject* pxOwner, uint32_t uLinkedGuid,
                                                    float fLifeSeconds );

    void Process() override;
};
