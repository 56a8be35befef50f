#pragma once

// A grenade on a post, and a wire to a second post. A human of another team who moves into the wire sets it off. The level places
// it armed; one that a player lays is led by its director, who moves the wire's end and then arms or cancels it. One that is
// loaded half laid is cancelled.

#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

#include <memory>

class Tovak_ServerEntity_Human;

class Tovak_ServerEntity_Tripwire : public Tovak_ServerEntity_StaticObject
{
public:
    static constexpr float WIRE_HEIGHT = 0.15f; // metres above the foot of a post

    // ---- Life ----

    explicit Tovak_ServerEntity_Tripwire( uint32_t uGuid );
    ~Tovak_ServerEntity_Tripwire() override;

    // About to be laid by that player, for his team.
    static Tovak_ServerEntity_Tripwire* Create( uint32_t uOwnerGuid, const Mireo_Vector_3& xPosition );

    static inline Mireo_HashedList<Tovak_ServerEntity_Tripwire, 1> s_xTripwireList;
    static Tovak_ServerEntity_Tripwire* FindByGuid( uint32_t uGuid ) { return s_xTripwireList.FindObject( uGuid ); }

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    void SendCreateMessage() override;

    // ---- Frame ----

    void Process() override;
    void Update() override;

    // ---- Events ----

    void SetFirstPost( const Mireo_Vector_3& xFoot ); // on the ground
    void SetWireEnd( const Mireo_Vector_3& xEnd );    // in the player's hand; at last WIRE_HEIGHT above the second post's foot
    void Arm();
    void Cancel();
    void Kill() override;

    static void DetonateGrenade( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );

    // ---- Questions ----

    bool IsArmed() const { return m_eState == STATE_ARMED; }
    bool IsSetOff() const { return m_eState == STATE_SET_OFF; }
    const Mireo_Vector_3& GetWireStart() const { return m_xWireStart; }
    const Mireo_Vector_3& GetWireEnd() const { return m_xWireEnd; }
    uint32_t GetOwnerGuid() const { return m_uOwnerGuid; }
    uint32_t GetCarrierGuid() const { return m_uCarrierGuid; } // who still holds the second post

    Tovak_Director* GetDirector() const override { return m_pxDirector.get(); }
    Tovak_Director* GetSecondaryDirector() const override { return GetDirector(); }
    int GetMaterialID() const override;
    int GetMaterialIDForDirection( const Mireo_Vector_3& xLocalPosition ) const override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    // They stand in records.
    enum State : int32_t
    {
        STATE_BEING_LAID,
        STATE_ARMED,
        STATE_SET_OFF
    };

    bool IsTrippedBy( const Tovak_ServerEntity_Human& xHuman ) const;
    void SetOff();

    Mireo_Vector_3 m_xWireStart = {};
    Mireo_Vector_3 m_xWireEnd = {};
    uint32_t m_uCarrierGuid = MIREO_GUID_UNREGISTERED;
    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED;
    State m_eState = STATE_BEING_LAID;
    float m_fSecondsLeft = 0.0f;                  // once it is set off
    std::unique_ptr<Tovak_Director> m_pxDirector; // only of one that Create has made
};
