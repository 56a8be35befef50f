#pragma once

// What somebody has let go of: a pickup that falls, turns until it lies flat, and keeps the rounds that were in it. Nobody can
// take it for two seconds; in a network game it is gone after a minute.

#include "Core/Tovak_Recycled.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"

class Tovak_ServerEntity_DroppedObject final : public Tovak_ServerEntity_PickupObject,
                                               public Tovak_Recycled<Tovak_ServerEntity_DroppedObject, 64>
{
public:
    static constexpr float DROP_SPEED = 4.0f; // metres a second, downwards

    // ---- Life ----

    static Tovak_ServerEntity_DroppedObject* Drop( Tovak_Item_Type eType, int iLoadedRounds, const Mireo_Vector_3& xPosition,
                                                   const Mireo_Matrix_3x3& xOrientation );

    explicit Tovak_ServerEntity_DroppedObject( uint32_t uGuid );
    ~Tovak_ServerEntity_DroppedObject() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_DroppedObject, 2> s_xDroppedList;

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    // ---- Frame ----

    static void UpdateAll(); // after the players, before the network sends: what was just dropped takes its first step
    void Process() override;
    void Update() override;

    // ---- The pickup ----

    void SetLoadedRounds( int iRounds ) override { m_iLoadedRounds = iRounds; }
    int GetLoadedRounds() const override { return m_iLoadedRounds; }
    bool CanBePickedUp() const override { return m_fPickupDelay <= 0.0f && Tovak_ServerEntity_PickupObject::CanBePickedUp(); }

    bool HasSettled() const { return m_bSettlingPlanned && m_fSettleAngle == 0.0f; }

    static int GetExtentsIndexOfItem( Tovak_Item_Type eType );

private:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    void StepDynamics();
    void PlanSettling();
    float FindGround( const Mireo_Vector_3& xAside ) const;
    Mireo_Vector_3 FindWayWithRoom() const;
    std::optional<Mireo_Vector_3> FindWayOff() const; // nothing where it lies well
    void OnLanded();
    void LayOnItsSide( const Mireo_Vector_3& xAlong, const Mireo_Vector_3& xNormal );
    void Settle( float fSeconds );

    int32_t m_iLoadedRounds = 0;
    float m_fPickupDelay = 2.0f; // seconds left
    float m_fLife = 0.0f;        // the same; 0: no end
    bool m_bStepPending = false;
    bool m_bLanded = false;
    int m_iSlips = 0;

    // The turn that is still to make.
    bool m_bSettlingPlanned = false;
    float m_fSettleAngle = 0.0f;
    Mireo_Vector_3 m_xSettleAxis = { 0.0f, 1.0f, 0.0f };
};
