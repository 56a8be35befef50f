#pragma once

// A house of which parts break off. Blasts don't take its health: they find the part nearest to them, and hand it an impact with
// TOVAK_IMPACT_BUILDING_BLAST and that part as the bone. The first damages a part, the second takes it away. Bodies collide with
// the main part only.

#include "Entity/Static/Tovak_BuildingParts.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

class Tovak_ServerEntity_Building : public Tovak_ServerEntity_StaticObject
{
public:
    static constexpr int NO_PART = -1;
    static constexpr uint16_t DAMAGE_STATE_FIRST_PART_GONE = 4; // a key of its state messages; the other parts' follow

    explicit Tovak_ServerEntity_Building( uint32_t uGuid );
    ~Tovak_ServerEntity_Building() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_Building, 1> s_xBuildingList;
    static Tovak_ServerEntity_Building* FindByGuid( uint32_t uGuid ) { return s_xBuildingList.FindObject( uGuid ); }

    void Update() override;
    void SendCreateMessage() override;

    void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer ) override;
    using Tovak_ServerEntity_StaticObject::ApplyDamage;

    float GetBoundingRadius() const;                                             // around its position
    int FindNearestPart( const Mireo_Vector_3& xPoint, float& fDistance ) const; // of those that are left
    const Tovak_BuildingStates& GetDamageStates() const { return m_aucStates; }
    bool IsNonSolid() const override { return IsInactive() || m_aucStates[0] == TOVAK_BUILDING_PART_GONE; }

    static bool IsInsideAnyVolume( const Mireo_Vector_3& xPosition );

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    Tovak_BuildingStates m_aucStates = {};
};
