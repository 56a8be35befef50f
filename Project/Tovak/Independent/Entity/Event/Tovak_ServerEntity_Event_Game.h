#pragma once

// What a mission is about: an objective, or its end. By kind:
//
//                  activated        triggered                          untriggered
//     objective    shown, told      completed, told; still active     failed
//     an end       armed            the mission ends after m_fDelay
//     HUD icon     armed            every player gets the icon
//
// An objective that is completed or has failed stays so until a reset. The mission's list of objectives points at these events.

#include "Entity/Tovak_ServerEntity_Event.h"
#include "Game/Tovak_Mission_Goal.h"

class Tovak_ServerEntity_Event_Game : public Tovak_ServerEntity_Event, public Tovak_Mission_Goal
{
public:
    explicit Tovak_ServerEntity_Event_Game( uint32_t uGuid, bool bActive = false, Tovak_Goal_Kind eKind = TOVAK_GOAL_NONE,
                                            int iOrder = 0 );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Activate() override;
    void Deactivate() override;
    void OnUntriggered() override;

    void Update() override;
    bool ShouldSendUpdate() const { return IsSingleObjective() || m_eKind == TOVAK_GOAL_OBJECTIVE_GROUP; }

    bool IsVisible() const override { return m_bActive; }
    uint32_t GetGoalGuid() const override { return m_uGuid; }
    Mireo_Vector_3 GetGoalPosition() const override;

    bool m_bFailureEndsMission = false; // of an objective
    bool m_bAutomatic = false;          // a completion fires by itself once all primary objectives that are shown are completed
    float m_fDelay = -1.0f;             // seconds until the mission ends; below 0 the usual ones

    // An objective is wherever this object goes, or of a team the first man who still fights. It stays at m_xPosition once nobody
    // does, and with 0, which is what the oldest records have here.
    uint32_t m_uQuarryGuid = 0;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool WantsUpdate() const override { return ShouldSendUpdate(); }
    bool IsTriggered() override;
    bool Fire() override;

private:
    bool IsOpenObjective() const { return IsSingleObjective() && !m_bCompleted && !m_bFailed; }
    bool IsListed() const;         // not before the mission's objectives are built
    bool IsShownOtherwise() const; // as another way to the same end
    bool Complete();
    bool EndMission() const;
};
