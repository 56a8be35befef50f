#pragma once

// An order that a goal of the level gives to a soldier or a vehicle: as it travels, and as a soldier keeps it.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_RecordCursor;

// They stand in messages. Vehicles understand the first three and the last; group goals are of the first five.
enum TovakGoalKind : int32_t
{
    TovakGoalKind_Hold, // a vehicle stops at its next point
    TovakGoalKind_Patrol,
    TovakGoalKind_Halt,
    TovakGoalKind_GoTo,
    TovakGoalKind_Use,    // board or use the target; without a director, guard the place
    TovakGoalKind_Follow, // or attack, if the target is hostile
    TovakGoalKind_ChangeTeam,
    TovakGoalKind_Count
};

inline constexpr int TOVAK_NUMBER_OF_GROUP_GOAL_KINDS = TovakGoalKind_Follow;

// Also a tank's engage mode. The first two hold a soldier for as long as the goal lasts.
enum TovakGoalMode : int32_t
{
    TovakGoalMode_IgnoreEnemy,
    TovakGoalMode_FightOnTheWay, // without a stop
    TovakGoalMode_WhenIdle       // only while nothing else happens: he stops to fight, and then goes on
};

// As it is made, it is no goal.
struct GenericGoalData
{
    static constexpr uint32_t FLAG_VALUE_IS_TEAM = 0x1;

    // TOVAK_MSG_GOALUPDATE and TOVAK_MSG_GROUPGOALUPDATE: 28, 36 or 40 bytes by kind, which is the first word.
    void Fields( Mireo_RecordCursor& xRecord );

    bool ChangesTeam() const { return m_eKind == TovakGoalKind_ChangeTeam && ( m_uFlags & FLAG_VALUE_IS_TEAM ); }

    TovakGoalKind m_eKind = TovakGoalKind_Hold;
    TovakGoalMode m_eMode = TovakGoalMode_WhenIdle;
    uint32_t m_uGoalGuid = MIREO_GUID_UNREGISTERED; // the sender, who waits for MIREO_MSG_TRIGGERED as the report
    uint32_t m_uTargetGuid = MIREO_GUID_UNREGISTERED;
    Mireo_Vector_3 m_xPosition = {};
    uint32_t m_uFlags = 0;
    int32_t m_iValue = 0;
    float m_fSeconds = 0.0f; // to stay; 0: until the next goal. The short form has none
    bool m_bValid = false;
};
