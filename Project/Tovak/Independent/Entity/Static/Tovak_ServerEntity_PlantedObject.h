#pragma once

// A charge of TNT or a bomb that a player plants. It is made unseen at his feet; its director leads him through the planting,
// puts it on the ground and arms it, or cancels it. Then its fuse runs. One that is loaded half planted is cancelled.

#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"

#include <memory>

class Tovak_ServerEntity_PlantedObject : public Tovak_ServerEntity_PickupObject
{
public:
    explicit Tovak_ServerEntity_PlantedObject( uint32_t uGuid );
    ~Tovak_ServerEntity_PlantedObject() override;

    // Null for any other item.
    static Tovak_ServerEntity_PlantedObject* Create( Tovak_Item_Type eItem, uint32_t uOwnerGuid, const Mireo_Vector_3& xPosition,
                                                     const Mireo_Matrix_3x3& xOrientation );

    static inline Mireo_HashedList<Tovak_ServerEntity_PlantedObject, 1> s_xPlantedList;
    static Tovak_ServerEntity_PlantedObject* FindByGuid( uint32_t uGuid ) { return s_xPlantedList.FindObject( uGuid ); }

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    void Process() override;

    void Arm();
    void Cancel();
    void Claim() { m_eState = STATE_CLAIMED; } // a trigger has counted it

    bool IsArmed() const { return m_eState != STATE_PLANTING; }
    bool IsClaimed() const { return m_eState == STATE_CLAIMED; }
    bool CanBePickedUp() const override { return false; }
    bool IsHiddenFromClients() const override { return IsInactive() || !IsArmed(); }
    Tovak_Director* GetDirector() const override { return m_pxDirector.get(); }
    Tovak_Director* GetSecondaryDirector() const override { return GetDirector(); }
    int GetMaterialID() const override;
    int GetMaterialIDForDirection( const Mireo_Vector_3& xLocalPosition ) const override;

    float m_fFuseSeconds = 0.0f; // Create takes the owner's; 0: it goes off only when it is hit

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void Detonate() override;

private:
    // They stand in records.
    enum State : int32_t
    {
        STATE_PLANTING,
        STATE_ARMED,
        STATE_CLAIMED
    };

    State m_eState = STATE_PLANTING;
    std::unique_ptr<Tovak_Director> m_pxDirector; // only of one that Create has made
};
