#pragma once

// A place where players enter the game, or from which they look at it before a match. Every machine builds the level's spawn
// points; only the server uses them for spawning. An inactive one is unusable, so that a mission can open it later.

#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_Maths.h"
#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

class Tovak_ServerEntity_Actor;

class Tovak_ServerEntity_SpawnPoint : public Mireo_ServerEntity_Activatable
{
public:
    static constexpr uint32_t FLAG_VIEWPOINT = 0x8;
    static constexpr uint32_t ALL = 0xFFFFFFFF; // teams, or modes

    explicit Tovak_ServerEntity_SpawnPoint( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_SpawnPoint() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_SpawnPoint> s_xSpawnPointList;

    // It is for his team and this mode, has rested for 5 seconds, and there is room for him.
    bool CanSpawnAt( const Tovak_ServerEntity_Actor& xActor ) const;
    bool SpawnAt( Tovak_ServerEntity_Actor& xActor ); // false when he can't, or his Respawn refuses
    bool IsUsable( Tovak_ServerEntity_Actor& xActor ) { return SpawnAt( xActor ); }

    bool IsViewpoint() const { return m_uFlags & FLAG_VIEWPOINT; }
    bool IsForTeam( int iTeam ) const;
    bool IsForMode( int iMode ) const { return m_uModeMask & iMode; }
    bool IsInDefaultGuardZone() const; // of an assassination game
    float GetTimeSinceUse() const;     // seconds; huge for one that was never used

    Mireo_Vector_3 m_xPosition = {}; // on the ground
    Mireo_Vector_3 m_xDirection = { 0.0f, 0.0f, 1.0f };
    int32_t m_iStance = 0;      // a posture
    int32_t m_iOrder = 0;       // single player takes the lowest
    uint32_t m_uTeamMask = ALL; // bit n: team n
    uint32_t m_uModeMask = ALL; // of Tovak_Game_Mode_Type
    uint32_t m_uFlags = 0;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    Mireo_Vector_3 GetSpawnPosition() const;

    float m_fLastUseTime = -Mireo_Maths::LargeFloat; // of the game clock
};
