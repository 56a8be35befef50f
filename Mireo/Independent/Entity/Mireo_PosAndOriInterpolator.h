#pragma once

// Makes a smooth movement of the places that updates report a few times a second, late and unevenly. It keeps the last two, and
// answers for the network clock's present, which it shows 0.1 seconds late: so there is usually a sample on either side. When
// the next is overdue the position runs on for a little while; the orientation never does.

#include "Core/Mireo_Maths.h"

#include <optional>

class Mireo_Collision_Object;

// How long a position may run on in Internet play. On a LAN it is 0.1 seconds for the first three.
enum Mireo_TimeLagType : uint32_t
{
    MIREO_TIME_LAG_MINIMAL, // these two: 0.1 seconds, or 0.5 when a collision object keeps it out of walls
    MIREO_TIME_LAG_NORMAL,
    MIREO_TIME_LAG_LONG, // 0.5 seconds
    MIREO_TIME_LAG_NONE  // anywhere: it stops at the newest sample
};

class Mireo_PosAndOriInterpolator
{
public:
    static constexpr float DELAY_SECONDS = 0.1f; // from one update to the next

    void SetTimeLagType( Mireo_TimeLagType eType ) { m_eTimeLagType = eType; }
    void EnableSpline(); // in Internet play, the shown path bends onto a new sample instead of jumping

    // The shape, which is not owned, is swept along the part of a move that no sample confirms. It passes through that block.
    void SetCollisionObject( const Mireo_Collision_Object* pxShape, int iIgnoreId );

    // One that is not later than the newest is dropped. After a gap of half a second the entity simply stands at the new one.
    void AddSample( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, float fTime,
                    const Mireo_Vector_3* pxVelocity = nullptr );

    // These forget all samples: to stand there from now on, or to be under way from the start.
    void Reset( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );
    void ResetMoving( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, const Mireo_Vector_3& xVelocity,
                      float fTime );

    // Without a sample these two report it, and write nothing.
    void GetPositionAndVelocity( Mireo_Vector_3& xPosition, Mireo_Vector_3& xVelocity );
    void GetOrientation( Mireo_Matrix_3x3& xOrientation ) const;

    Mireo_Vector_3 GetAngularVelocity() const;  // pitch, heading and roll, in radians a second
    bool IsMoving() const { return m_bMoving; } // until a sample repeats the one before it
    Mireo_Vector_3 GetLatestPosition() const;
    Mireo_Quat GetLatestOrientation() const;

private:
    struct Sample
    {
        Mireo_Vector_3 m_xPosition;
        Mireo_Quat m_xOrientation;
        float m_fTime; // when it is shown
    };

    struct Motion
    {
        Mireo_Vector_3 m_xPosition, m_xVelocity;
    };

    // a u^3 + b u^2 + c u + d, with u from 0 at its start to 1 at its end.
    struct Spline
    {
        Mireo_Vector_3 m_xA, m_xB, m_xC, m_xD;
        float m_fStart, m_fEnd; // equal: there is none
    };

    void Forget();
    void BuildSpline( const Mireo_Vector_3& xVelocity );

    Motion GetMotion( float fNow ) const;
    Motion FollowSpline( float fNow ) const;
    Motion FollowSegment( float fNow ) const;
    float GetLagLimit() const;
    float GetSegmentSeconds() const { return m_xNewest.m_fTime - m_xOlder.m_fTime; }
    Mireo_Vector_3 GetSegmentVelocity() const { return ( m_xNewest.m_xPosition - m_xOlder.m_xPosition ) / GetSegmentSeconds(); }

    Sample m_xOlder = {}; // with two samples: earlier than the newest, by half a second at most
    Sample m_xNewest = {};
    int m_iSamples = 0;
    bool m_bMoving = true;

    Motion m_xOutput = {};
    float m_fLastQueryTime = 0.0f;

    Mireo_TimeLagType m_eTimeLagType = MIREO_TIME_LAG_NORMAL;
    std::optional<Spline> m_xSpline;
    const Mireo_Collision_Object* m_pxCollisionObject = nullptr;
    int m_iIgnoreId = -1;
};
