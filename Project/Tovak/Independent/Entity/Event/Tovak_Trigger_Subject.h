#pragma once

// Whom or what a trigger waits for. The point that counts is an object's position; inactive objects never count.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_RecordCursor;

// They stand in records; 7 to 9 are unused.
enum Tovak_Trigger_Kind : int32_t
{
    TOVAK_TRIGGER_ANY_PLAYER,
    TOVAK_TRIGGER_ALL_PLAYERS, // that live
    TOVAK_TRIGGER_OBJECT,
    TOVAK_TRIGGER_ANY_ENEMY,
    TOVAK_TRIGGER_ANY_HUMAN,
    TOVAK_TRIGGER_ANY_VEHICLE,
    TOVAK_TRIGGER_NO_ENEMY,

    // A charge that lies still, or has been planted. The trigger claims it: nobody can pick it up, and no other trigger counts
    // it.
    TOVAK_TRIGGER_TNT = 10,
    TOVAK_TRIGGER_BOMB,
    TOVAK_TRIGGER_EITHER_EXPLOSIVE
};

// A box, or the ball in it.
struct Tovak_Trigger_Area
{
    static Tovak_Trigger_Area Ball( const Mireo_Vector_3& xCentre, float fRadius )
    {
        return { Mireo_AABB::FromCentre( xCentre, { fRadius, fRadius, fRadius } ), fRadius * fRadius };
    }

    bool ContainsPoint( const Mireo_Vector_3& xPoint ) const
    {
        return m_xBox.ContainsPoint( xPoint ) && ( xPoint - m_xBox.GetCentre() ).MagnitudeSquared() <= m_fRadiusSquared;
    }

    Mireo_AABB m_xBox;
    float m_fRadiusSquared = Mireo_Maths::LargeFloat;
    uint32_t m_uExceptGuid = MIREO_GUID_UNREGISTERED; // the object that the area is around
};

struct Tovak_Trigger_Subject
{
    void Fields( Mireo_RecordCursor& xRecord );

    bool IsExplosive() const { return m_eKind >= TOVAK_TRIGGER_TNT; }

    // A trigger that is occupied already still counts a charge that is claimed.
    bool Find( const Tovak_Trigger_Area& xArea, bool bOccupied ) const;

    static bool IsPlantedIn( const Mireo_Vector_3& xCharge, const Mireo_AABB& xBox );

    Tovak_Trigger_Kind m_eKind = TOVAK_TRIGGER_ANY_PLAYER;
    uint32_t m_uObjectGuid = MIREO_GUID_UNREGISTERED; // for TOVAK_TRIGGER_OBJECT
};
