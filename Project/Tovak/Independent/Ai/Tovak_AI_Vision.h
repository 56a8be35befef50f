#pragma once

// An actor's eyes. Rays are dear, so only a few actors may look in a frame: the game runs one of two passes in turn, the first
// for looking at players and the second for all else, and each pass picks those whose turn it is. The calm and the far wait
// longer.
//
// A player is not noticed at once: he has to stay in view for a while, and part of the way there the soldier begins to wonder.

#include "Ai/Tovak_AI_Clock.h"
#include "Core/Mireo_Types.h"

class Tovak_AI_System;
class Tovak_ServerEntity_Actor;
class Tovak_ServerEntity_Player;

class Tovak_AI_Vision
{
public:
    static void UpdateFirstPass();
    static void UpdateSecondPass();
    static void ResetFirstPass();
    static void ResetSecondPass();

    // Whether nothing but people stands between the two points. The ray starts inside the one object, and may end inside the
    // other.
    // Objects that it meets within the clutter range of its end don't count.
    static bool IsLineClear( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uFromGuid = MIREO_GUID_UNREGISTERED,
                             uint32_t uToGuid = MIREO_GUID_UNREGISTERED, float fClutterRange = 0.0f );
    static inline uint64_t s_uRaysCast = 0; // by the whole AI, for measuring

    explicit Tovak_AI_Vision( Tovak_AI_System& xSystem );
    Tovak_AI_Vision( const Tovak_AI_Vision& ) = delete;
    Tovak_AI_Vision& operator=( const Tovak_AI_Vision& ) = delete;
    ~Tovak_AI_Vision();

    void Update(); // looks, if it is his turn

    float m_fRange; // metres; a human's follows his view range, a vehicle sets its own

private:
    enum Pass
    {
        PASS_PLAYERS,
        PASS_OTHERS,
        NUM_PASSES
    };

    enum class Sight
    {
        HIDDEN,
        HEAD,
        BODY,
        NOT_LOOKED // no ray was left
    };

    struct Turn
    {
        int m_iTicket = 0; // passes to wait
        bool m_bMarked = false;
        int m_iFrameTaken = -1; // a vehicle looks several times in it
    };

    static void UpdatePass( Pass ePass );
    static void ResetPass( Pass ePass );

    bool TakeTurn( Pass ePass );
    int GetNewTicket() const;

    void LookForPlayers();
    void LookForOthers();
    void LookAtEnemy( const Tovak_ServerEntity_Actor& xEnemy );
    void LookAtFallen( Tovak_ServerEntity_Actor& xComrade );
    bool HearsFall( const Tovak_ServerEntity_Actor& xComrade ) const;
    void LookForProjectiles();

    Sight LookAt( const Tovak_ServerEntity_Actor& xActor, float fRange, bool bLeavesHideHim = false );
    float GetSightRange( const Tovak_ServerEntity_Player& xPlayer ) const;
    bool CanHideInLeaves( const Tovak_ServerEntity_Player& xPlayer ) const; // unless he runs or fires
    float GetRangeShare( const Mireo_Vector_3& xPoint ) const;              // by where it lies in his field of view
    float GetSecondsToNotice( const Tovak_ServerEntity_Player& xPlayer ) const;
    bool IsFaint( const Tovak_ServerEntity_Player& xPlayer ) const;
    void NoteSighting( const Tovak_ServerEntity_Actor& xEnemy, Sight eSight, bool bFaint = false );

    Tovak_AI_System& m_xSystem;
    Turn m_axTurns[NUM_PASSES];
    Tovak_AI_FrameBudget m_xRays;
    int m_iLastFrameAwake = -1;

    // Of the present look.
    Mireo_Vector_3 m_xEye = {};
    Mireo_Vector_3 m_xForward = {};

    float m_fNoticeShare = 0.0f; // 0 to 1: how near he is to noticing a player
    Tovak_AI_Stopwatch m_xSinceLookForPlayers;

    // A tank looks along both of its guns in one frame. The time counts for the first look that shows somebody; only if neither
    // does, it begins to forget.
    int m_iFrameOfPlayerLook = -1;
    float m_fUncountedSeconds = 0.0f;
    float m_fCountedShare = 0.0f; // the notice share, before anything was forgotten in this frame

    uint32_t m_uLooksForOthers = 0;
};
