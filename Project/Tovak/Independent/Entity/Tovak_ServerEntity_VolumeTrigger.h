#pragma once

// A box in the level that notices who is inside. Those that wait for a charge make the mission's explosive objectives: the
// weapons ask how many are still needed.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Tovak_ServerEntity_WatchingTrigger.h"
#include "Entity/Event/Tovak_Trigger_Subject.h"

#include <array>

class Tovak_ServerEntity_VolumeTrigger : public Tovak_ServerEntity_WatchingTrigger
{
public:
    explicit Tovak_ServerEntity_VolumeTrigger( uint32_t uGuid, bool bActive = false );
    ~Tovak_ServerEntity_VolumeTrigger() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_VolumeTrigger, 1> s_xTriggerList;

    static void UpdateAll(); // every server frame: counts anew and tests them all, but not in a network game
    static void ClearTypeCounters() { s_aiTypeCounters = {}; }

    // How many active triggers wait for one of the three kinds of explosive.
    static int GetTypeCounter( Tovak_Trigger_Kind eKind ) { return s_aiTypeCounters[eKind - TOVAK_TRIGGER_TNT]; }
    static bool IsTypeCounterPositive( int iItemType ); // one waits that would take such a charge

    // A charge has gone off there. Whoever waits for that learns it, though another may still lie beside it.
    static void OnChargeExploded( int iItemType, const Mireo_Vector_3& xWhere );

    // Whether such a one has the point in its box, grown by the margin.
    static bool IsExplosiveWantedAt( int iItemType, const Mireo_Vector_3& xPoint, float fMargin );

    Tovak_Trigger_Subject m_xSubject;
    Mireo_AABB m_xBox = {};

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void Test();

    static inline std::array<int, 3> s_aiTypeCounters = {};
};
