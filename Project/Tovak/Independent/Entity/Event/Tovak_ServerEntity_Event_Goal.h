#pragma once

// An order to a soldier or a vehicle; a group goal gives one to several. A goal is active while it is wanted: activating gives
// it, and the first who has carried it out triggers it, which sends its block and switches it off. Deactivating only ends the
// waiting. Soldiers don't save their goals, so an active one is given again after every load. Vehicles report nothing: a goal
// that only vehicles have got is switched off at once.

#include "Entity/Event/Tovak_GoalData.h"
#include "Entity/Tovak_ServerEntity_Event.h"

class Tovak_ServerEntity_Event_Goal : public Tovak_ServerEntity_Event
{
public:
    Tovak_ServerEntity_Event_Goal( uint32_t uGuid, TovakGoalKind eKind, bool bActive = false );

    // Makes the order of either message a valid goal. False, with a report and no change, unless it is a sound one of that kind.
    static bool CopyGoalData( int iKind, const Mireo_Message& xMessage, GenericGoalData& xData );
    static int GetKindOfMessage( const Mireo_Message& xMessage ); // as it stands there, unchecked; -1 without data

    void Update() override;

    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED; // who gets the order
    TovakGoalMode m_eMode = TovakGoalMode_WhenIdle;
    uint32_t m_uTargetGuid = MIREO_GUID_UNREGISTERED;
    uint32_t m_uMarkerGuid = MIREO_GUID_UNREGISTERED; // where to go; without one, m_xPosition
    bool m_bValueIsTeam = false;
    int32_t m_iValue = 0;
    float m_fSeconds = 0.0f; // to stay; 0: until the next goal

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void OrderFields( Mireo_RecordCursor& xRecord );

    void OnActivated() override { Update(); }
    bool WantsUpdate() const override { return m_bActive; }
    bool Fire() override;

    void Give( uint16_t usMsgID, std::span<const uint32_t> auReceivers );

private:
    const TovakGoalKind m_eKind;
};

class Tovak_ServerEntity_Event_GroupGoal : public Tovak_ServerEntity_Event_Goal
{
public:
    Tovak_ServerEntity_Event_GroupGoal( uint32_t uGuid, TovakGoalKind eKind, bool bActive = false );

    void Update() override;

    std::vector<uint32_t> m_auMembers; // in place of the owner

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
