#pragma once

// Where a soldier is to go, how, and what he does on the way and at the end. For Tovak_AI_Movement::StartMove.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <span>

class Mireo_RecordCursor;

// These three are stored in records.
enum Tovak_AI_MoveMode : int32_t
{
    TOVAK_MOVE_FORCED, // a hit does not stop an idle soldier
    TOVAK_MOVE_ORDINARY,
    TOVAK_MOVE_DEFAULT, // the same
    TOVAK_MOVE_TO_COVER,
    TOVAK_MOVE_INVESTIGATE, // no team takes him meanwhile
    TOVAK_NUM_MOVE_MODES
};

enum Tovak_AI_Gait : int32_t
{
    TOVAK_GAIT_WALK,
    TOVAK_GAIT_JOG,
    TOVAK_GAIT_RUN,
    TOVAK_NUM_GAITS
};

// An update callback runs in every frame of the move, and may end it. An arrival callback runs at the end of the way; the two for
// an order's tolerance are asked all along it.
enum Tovak_AI_MoveCallback : int32_t
{
    TOVAK_CALLBACK_NONE,
    TOVAK_UPDATE_PUPPET,  // Tovak_ServerEntity_Human::UpdateGenericGotoFollowGoal
    TOVAK_ARRIVAL_PUPPET, // clears m_bRouteNotEnded
    TOVAK_UPDATE_SEARCH,  // slows down near the place, and raises his gun
    TOVAK_ARRIVAL_IDLE,   // plays the patrol point's animation
    TOVAK_ARRIVAL_PASS_THROUGH,
    TOVAK_ARRIVAL_WITHIN_TOLERANCE,
    TOVAK_ARRIVAL_TEAM_TARGET,
    TOVAK_ARRIVAL_LINE_OF_SIGHT,
    TOVAK_ARRIVAL_COVER,
    TOVAK_UPDATE_FIGHT,  // fires on the way
    TOVAK_UPDATE_FOLLOW, // keeps near m_uTargetGuid
    TOVAK_UPDATE_LIMP,
    TOVAK_UPDATE_TAKE_AIM, // comes round the corner with his gun up, and stops as soon as he can fire
    TOVAK_NUM_MOVE_CALLBACKS
};

struct Tovak_AI_MovementRequest
{
    static constexpr int COVER_EITHER_POSTURE = 2;

    Tovak_AI_MovementRequest() = default;
    explicit Tovak_AI_MovementRequest( const Mireo_Vector_3& xTarget, Tovak_AI_MoveMode eMode = TOVAK_MOVE_DEFAULT,
                                       Tovak_AI_MoveCallback eUpdate = TOVAK_CALLBACK_NONE,
                                       Tovak_AI_MoveCallback eArrival = TOVAK_CALLBACK_NONE )
        : m_xTarget( xTarget ), m_eMode( eMode ), m_eUpdate( eUpdate ), m_eArrival( eArrival )
    {
    }

    void Fields( Mireo_RecordCursor& xRecord ); // all but the route and the pause

    Mireo_Vector_3 m_xTarget = {};
    Tovak_AI_MoveMode m_eMode = TOVAK_MOVE_DEFAULT;
    Tovak_AI_MoveCallback m_eUpdate = TOVAK_CALLBACK_NONE;
    Tovak_AI_MoveCallback m_eArrival = TOVAK_CALLBACK_NONE;
    Tovak_AI_Gait m_eGait = TOVAK_GAIT_JOG;
    bool m_bRun = false;    // whatever the gait says
    bool m_bAfresh = false; // a new route, even if he is on his way to the same place
    bool m_bInvestigate = false;
    bool m_bRoughPlace = false; // the target is a guess: he does not leave the waypoints for it
    int32_t m_iCoverKind = 0;
    uint32_t m_uTargetGuid = MIREO_GUID_UNREGISTERED;
    float m_fPauseSeconds = 0.0f; // before he sets off; he turns to the target meanwhile
    float m_fWaitSeconds = 0.0f;  // at the end; he counts as moving until they are over
    float m_fSpeedFactor = 1.0f;
    std::span<const int16_t> m_asRoute; // waypoints to pass on the way; StartMove copies them
};
