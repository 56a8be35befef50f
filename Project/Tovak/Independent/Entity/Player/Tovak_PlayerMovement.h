#pragma once

// What one step of a player's movement needs besides his command. The server and a machine that predicts take the same steps,
// each with a state of its own.

#include "Core/Mireo_Maths.h"
#include "Entity/Player/Tovak_Player_Types.h"

#include <optional>

// A full axis, in the units of a command.
struct Tovak_Pace
{
    static const Tovak_Pace& Get( TovakPosture ePosture );

    float GetSideways() const; // in this kind of game

    float m_fForwards, m_fBackwards, m_fSideways, m_fSidewaysInNetworkGames;
};

// He must push against a wall for a while before he hugs it.
struct Tovak_WallHugEntry
{
    bool m_bPending = false;
    float m_fSeconds = 0.0f;
    Mireo_Vector_3 m_xPosition = {}; // where that began
};

// Carried from step to step by whoever moves the body.
struct Tovak_MoveState
{
    Mireo_Vector_3 m_xDesired = {}; // the velocity that the keys ask for
    Mireo_Vector_3 m_xWalking = {}; // the one that his legs have reached
    float m_fSecondsInAir = 0.0f;
    TovakWallHug m_eWallHug = TovakWallHug_None;
    Tovak_WallHugEntry m_xWallEntry;
};

struct Tovak_MoveRules
{
    // Gives the indoor factor after so many seconds.
    static float RampIndoorFactor( float fFactor, bool bInside, float fSeconds );

    float m_fSeconds = 0.0f;
    float m_fIndoorFactor = 0.0f;            // 0 to 1: he is slower indoors
    float m_fLeanChange = 0.0f;              // leaning shifts him sideways
    std::optional<Mireo_Vector_3> m_xTether; // where the wire that he pays out begins: he faces it, and can't go far
    bool m_bCarrying = false;
    bool m_bMayTurn = true;
    bool m_bMayMove = true;
    bool m_bKeepDesired = false; // while he may not move: a director leads him
    bool m_bLimitedTurn = false;
};
