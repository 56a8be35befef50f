#pragma once

// The server half of a soldier, and of every other person that a level holds. To the AI-driven human he adds a state of mind, his
// reaction to being hit, his weapons, and the commands of a team. What he does in each state stands in the files of Ai/.
//
// A new one stands idle at the origin, a German with a machine pistol. To write a level's record, make one, Place him, set what
// differs, and give him to Mireo_Chunk_Entity::Write.

#include "Ai/Tovak_AI_Team_Orders.h"
#include "Entity/Dynamic/Human/Tovak_BadGuy_States.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_NPC.h"

class Tovak_ServerEntity_BadGuy final : public Tovak_ServerEntity_NPC, public Tovak_AI_Team_Element
{
public:
    // ---- Life ----

    explicit Tovak_ServerEntity_BadGuy( uint32_t uGuid );
    ~Tovak_ServerEntity_BadGuy() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_BadGuy> s_xBadGuyList;
    static Tovak_ServerEntity_BadGuy* FindByGuid( uint32_t uGuid ) { return s_xBadGuyList.FindObject( uGuid ); }

    // For one who has just been made: his post, which is also the centre of his sphere. No message goes out.
    void Place( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, int ePosture = TOVAK_HUMAN_POSTURE_STAND );
    void Equip( Tovak_Item_Type eGun ); // in place of all he has: that, loaded and in his hands, and one magazine more

    bool Respawn( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, int ePosture ) override;
    void ResetEquipment() override; // that of his team
    void SendCreateMessage() override;

    // ---- Frame ----

    void Process() override;
    void Update() override;

    // ---- His states of mind: the files of Ai/ ----

    void EnterIdle() override;
    void EnterSuspicious() override;
    void EnterAlerted() override;
    void EnterAlertedState( Tovak_BadGuyAIAlertedState eState ); // he must be alerted
    void EnterFollowingGoal() override;
    void EnterTakenHostage( uint32_t uCaptorGuid );
    void EndHostage();

    void UpdateSuspicious();
    void UpdateAlerted();
    void UpdateFollowingGoal();
    void UpdateHostage();
    void OnTakenHostage() override; // first thing in every frame

    void SetInCover( bool bInCover ) override;
    void LeaveCover(); // also frees his cover point

    // ---- The commands of a team: Tovak_ServerEntity_BadGuy_Orders.cpp ----

    void Lock() override;
    void Unlock() override;
    void ResetOrders() override;
    void SetOrderTarget( uint32_t uGuid ) override { m_xTeamOrders.m_uTargetGuid = uGuid; }
    void SetRun( bool bRun ) override { m_xTeamOrders.m_bRun = bRun; }
    void SetOrderTolerance( float fMetres ) override { m_fOrderTolerance = fMetres; }
    void SetSecondFlag( bool bHoldFire ) override { m_xTeamOrders.m_bHoldFire = bHoldFire; }

    bool GotoPosition( const Mireo_Vector_3& xPosition ) override;
    bool GotoWaypoint( int iWaypoint ) override;
    bool FollowRoute( std::span<const int16_t> asWaypoints ) override;
    bool GotoTeamTarget() override;
    bool GotoCoverNearTarget() override;
    bool HoldPosition() override;
    void ReleaseToAlerted() override;

    bool ForgetActor( uint32_t uGuid ) override;
    uint32_t ChooseTarget( uint32_t uLeaveOut ) override;

    bool IsOrderReached() const override { return m_bOrderReached; }
    bool HasOrderSucceeded() const override { return m_xTeamOrders.m_bSucceeded; }
    bool WasKilledDuringOrder() const override { return IsDestroyed() && m_xTeamOrders.m_fHealthAtReset > 0.0f; }
    bool WasHurtDuringOrder() const override { return GetHealth() < m_xTeamOrders.m_fHealthAtReset; }
    bool IsUnavailable() const override;
    bool IsIncapacitated() const override { return IsDying(); }
    bool IsHostileTo( uint32_t uGuid ) const override;
    bool KnowsOtherActorThan( uint32_t uGuid ) const override;
    bool IsTargetKnown() const override;
    uint32_t GetLastAttacker() const override { return m_uLastAttackerGuid; }
    const Mireo_Vector_3& GetPosition() const override { return Tovak_ServerEntity_NPC::GetPosition(); }
    float GetTeamTargetPosition( Mireo_Vector_3& xPosition ) const override;

    // ---- Questions ----

    bool IsBadGuy() const override { return true; }
    bool IsAIAliveStateOne() const override { return m_eAIAliveState == BADGUY_AI_ALIVE_STATE_SUSPICIOUS; }
    bool IsOutOfAction() const override { return IsDestroyed(); }
    float GetMaxTurnRate() const override;

    bool IsIdle() const override { return m_eAIAliveState == BADGUY_AI_ALIVE_STATE_IDLE; }
    bool ShouldFollowGoal() const override; // his goal takes over from what he is doing
    bool IsFollowingGoal() const override { return m_eAIAliveState == BADGUY_AI_ALIVE_STATE_FOLLOWING_GOAL; }
    uint32_t GetFollowedGoalGuid() const
    {
        return IsFollowingGoal() ? m_xGenericGoalData.m_uTargetGuid : MIREO_GUID_UNREGISTERED;
    }
    uint32_t GetLeaderGuid() const // whose hostage or escort he is, or whom his goal makes him follow
    {
        return m_eAIAliveState == BADGUY_AI_ALIVE_STATE_HOSTAGE ? m_uCaptorGuid : GetFollowedGoalGuid();
    }
    bool IsFollowingPlainGoal() const { return IsFollowingGoal() && m_xGenericGoalData.m_eKind == TovakGoalKind_Hold; }
    bool IsUnderTeamOrders() const override { return m_eAIAliveState == BADGUY_AI_ALIVE_STATE_UNDER_TEAM_ORDERS; }
    bool IsInManoeuvre() const override;

    bool HasPlayerNoticed() const { return m_bPlayerNoticed; }
    bool IsFreeInArea() const;      // a team may take him
    bool IsOtherBadGuyNear() const; // both being of the resistance

    // ---- His state ----

    Tovak_BadGuyAIAliveState m_eAIAliveState = BADGUY_AI_ALIVE_STATE_IDLE; // through the Enter functions
    Tovak_BadGuyAIAlertedState m_eAIAliveAlertedState = BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE;
    float m_fTimeInState = Mireo_Maths::LargeFloat; // seconds; not saved
    uint32_t m_uCaptorGuid = MIREO_GUID_UNREGISTERED;

    // Saved for the states, as they are: whoever uses one as an index checks it.
    int32_t m_eAIAliveSuspiciousState = 0;
    int32_t m_iLookAroundCounter = 0;                   // the places left to search, or the glances done
    uint32_t m_uTrackedGuidA = MIREO_GUID_UNREGISTERED; // the grenade that he runs from

    // Only kept, for the level's and the saved games' records hold them.
    uint32_t m_uTrackedGuidB = MIREO_GUID_UNREGISTERED;
    int32_t m_aiKeptWord[3] = {};
    bool m_abKeptFlag[3] = { false, false, true };

    Tovak_AI_Team_Orders m_xTeamOrders;
    float m_fOrderTolerance = 0.0f;     // metres
    bool m_bOrderReached = false;       // it needs no more movement
    bool m_bOrderTargetBlocked = false; // he can't see the target from where it has led him
    bool m_bOrderFollowTarget = false;  // it leads to a cover point
    bool m_bLocked = false;             // a team holds him

private:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void FlagFields( Mireo_RecordCursor& xRecord );
    void CheckStatesAsRead();
    void CentreSphereOfInfluence();

    void SetLastAttacker( uint32_t uGuid ) override { m_uLastAttackerGuid = uGuid; }
    void CheckPlayerNoticed() override;
    void NotePlayerHit() override { m_bPlayerNoticed = true; }
    void ReactToHit() override;
    void StartLimping();
    void ChangeStateForHit();
    void ChangeAlertedStateForHit();
    void StopAndBecomeAlerted();
    void UpdateAIState() override;

    void EnterTeamOrders();
    void UpdateTeamOrders();
    void TakeCoverOnOrder();
    bool CanTakeOrder() const;
    bool FailOrder();                                                              // false
    bool StartOrder( Tovak_TeamOrderKind eKind, const Mireo_Vector_3& xPosition ); // true

    uint32_t m_uLastAttackerGuid = MIREO_GUID_UNREGISTERED;
    bool m_bPlayerNoticed = false;
};
