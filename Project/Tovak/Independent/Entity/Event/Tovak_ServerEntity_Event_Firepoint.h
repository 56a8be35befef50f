#pragma once

// A place from which soldiers may fire in one direction, such as a window. One soldier at a time holds it.

#include "Entity/Tovak_ServerEntity_Event.h"

class Tovak_ServerEntity_Event_Firepoint : public Tovak_ServerEntity_Event
{
public:
    static constexpr float USUAL_REACH = 15.0f; // metres

    explicit Tovak_ServerEntity_Event_Firepoint( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_Event_Firepoint() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_Event_Firepoint, 1> s_xFirepointList;

    static void UpdateAll(); // every server frame: reservations run out, and one point looks for its waypoint

    // The nearest active, free one that looks towards the point to be faced; null for none.
    static Tovak_ServerEntity_Event_Firepoint* FindFree( const Mireo_Vector_3& xNear, const Mireo_Vector_3& xFacing,
                                                         float fReach = USUAL_REACH );

    bool Reserve( uint32_t uUser, float fSeconds ); // false when another holds it; its holder may renew
    void Release( uint32_t uUser );                 // nothing unless he holds it

    bool IsFree() const { return m_uUserGuid == MIREO_GUID_UNREGISTERED; }
    int GetNavigationNode() const { return m_iNode; } // -1: none, or none yet

    Mireo_Vector_3 m_xDirection = { 0.0f, 0.0f, 1.0f };

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override { return true; }

private:
    bool LooksTowards( const Mireo_Vector_3& xPoint ) const;

    float m_fSecondsLeft = 0.0f;
    uint32_t m_uUserGuid = MIREO_GUID_UNREGISTERED;
    int m_iNode = -1;
    bool m_bNodeSought = false;
};
