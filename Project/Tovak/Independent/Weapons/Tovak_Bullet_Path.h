#pragma once

// The way of one of a local player's bullets through the world as he sees it: a straight ray, or six straight stretches that sink
// and drift with the wind. Either way it ends as one origin, one direction and up to five hits, for that is all that his server
// half is told. A scoped bullet passes through people.

#include "Weapons/Tovak_Weapon_Message.h"

#include <optional>

class Tovak_Bullet_Path
{
public:
    // It starts from the shot's origin along its direction, and fills in the hits.
    Tovak_Bullet_Path( Tovak_Weapon_Message& xShot, uint32_t uShooter ) : m_xShot( xShot ), m_uShooter( uShooter ) {}

    void TraceStraight() { TraceStraightFrom( 0.0f ); }

    // The drop goes with the field of view (radians), so that the marks of a scope are true. The wind is positive from the left.
    void TraceBent( float fFieldOfView, float fCrosswind );

    void RecordWounds() const; // on the bodies that were hit

    // How far a scoped bullet has sunk and drifted from its direction after so many metres.
    static Mireo_Vector_3 GetBend( const Mireo_Vector_3& xDirection, float fDistance, float fFieldOfView, float fCrosswind );

private:
    struct Exit
    {
        Mireo_Vector_3 m_xPosition;
        Mireo_Vector_3 m_xNormal;
    };

    // A hit on the bent path; its distance counts from the origin.
    struct Stop
    {
        Tovak_LOS_BulletHit m_xHit;
        Mireo_Vector_3 m_xPosition = {};
        bool m_bPassed = false; // a pane or the like, behind which it flies on as before
        std::optional<Exit> m_xExit;
    };

    static std::optional<Exit> FindExit( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection,
                                         const Tovak_LOS_BulletHit& xHit );

    void TraceStraightFrom( float fDistance );
    bool TraceStretch( const Mireo_LOS_InputData& xStretch ); // true when the bullet stops in it
    void StraightenOut();
    std::optional<Exit> FindHeadExit( const Tovak_LOS_BulletHit& xHit ) const;

    Tovak_Weapon_Message& m_xShot;
    const uint32_t m_uShooter;
    bool m_bBent = false;
    std::array<Stop, TOVAK_LOS_MAX_BULLET_HITS> m_axStops; // the first is kept for the level
    size_t m_uNumStops = 1;
};
