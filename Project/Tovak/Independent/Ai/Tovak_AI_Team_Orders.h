#pragma once

// The order that a team has given one of its soldiers, and the commands through which it gives them.

#include "Ai/Tovak_AI_Clock.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <span>
#include <vector>

class Mireo_RecordCursor;

// Stored in saves.
enum Tovak_TeamOrderKind : int32_t
{
    TOVAK_ORDER_NONE,
    TOVAK_ORDER_GOTO_POSITION,
    TOVAK_ORDER_COVER_NEAR_TARGET,
    TOVAK_ORDER_HOLD_POSITION,
    TOVAK_ORDER_FOLLOW_ROUTE,
    TOVAK_ORDER_GOTO_TARGET,
    TOVAK_NUM_ORDER_KINDS
};

struct Tovak_AI_Team_Orders
{
    static constexpr int DEFAULT_MOVE_MODE = 2;

    void Fields( Mireo_RecordCursor& xRecord );

    Tovak_TeamOrderKind m_eKind = TOVAK_ORDER_NONE;
    uint32_t m_uTargetGuid = MIREO_GUID_UNREGISTERED;
    int32_t m_eMoveMode = DEFAULT_MOVE_MODE; // of every movement request
    float m_fHealthAtReset = 100.0f;
    Mireo_Vector_3 m_xPosition = {};
    int32_t m_iWaypoint = -1;
    std::vector<int16_t> m_asRoute; // waypoints
    bool m_bRun = false;
    bool m_bHoldFire = false;
    bool m_bFailed = false; // the last command
    bool m_bActive = false;
    bool m_bSucceeded = false;
};

// A team locks the elements that it commands, resets their orders, sets target, pace and tolerance, and then gives a command. One
// that fails, as all do for the dead, is reported and leaves the order as it was, but for HasOrderSucceeded.
class Tovak_AI_Team_Element
{
public:
    virtual void Lock() = 0;
    virtual void Unlock() = 0;
    virtual void ResetOrders() = 0;
    virtual void SetOrderTarget( uint32_t uGuid ) = 0;
    virtual void SetRun( bool bRun ) = 0;
    virtual void SetOrderTolerance( float fMetres ) = 0;
    virtual void SetSecondFlag( bool bHoldFire ) = 0;

    virtual bool GotoPosition( const Mireo_Vector_3& xPosition ) = 0;
    virtual bool GotoWaypoint( int iWaypoint ) = 0;
    virtual bool FollowRoute( std::span<const int16_t> asWaypoints ) = 0;
    virtual bool GotoTeamTarget() = 0; // to where he remembers it
    virtual bool GotoCoverNearTarget() = 0;
    virtual bool HoldPosition() = 0;
    virtual void ReleaseToAlerted() = 0;

    virtual bool ForgetActor( uint32_t uGuid ) = 0;
    virtual uint32_t ChooseTarget( uint32_t uLeaveOut ) = 0; // MIREO_GUID_UNREGISTERED for none, both ways

    virtual bool IsOrderReached() const = 0;
    virtual bool HasOrderSucceeded() const = 0;
    virtual bool WasKilledDuringOrder() const = 0;
    virtual bool WasHurtDuringOrder() const = 0;
    virtual bool IsUnavailable() const = 0;
    virtual bool IsIncapacitated() const = 0;
    virtual bool IsHostileTo( uint32_t uGuid ) const = 0;
    virtual bool KnowsOtherActorThan( uint32_t uGuid ) const = 0; // so that a team can go on without its target
    virtual bool IsTargetKnown() const = 0;
    virtual uint32_t GetLastAttacker() const = 0;
    virtual const Mireo_Vector_3& GetPosition() const = 0;
    virtual float GetTeamTargetPosition( Mireo_Vector_3& xPosition ) const = 0; // when he knew it there, or -1

    // For the manoeuvres; saved.
    float m_fElementRandomFactor = 1.0f; // 1 to 2: stretches his delays
    int32_t m_iElementStep = 0;
    int32_t m_iElementRandomCount = 3; // 3 to 5: bursts before he moves on
    int32_t m_iElementBurstsDone = 0;
    Tovak_AI_Stopwatch m_xSinceElementStep; // this is not

protected:
    ~Tovak_AI_Team_Element() = default;
};
