#pragma once

// The cover that a soldier holds: nobody else is sent there until he gives it back, or dies.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Tovak_AI_System;

// One of the level's cover points, or a fire point.
struct Tovak_AI_CoverSpot
{
    static constexpr int NO_COVER_POINT = -1;

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xFacing = {};
    uint8_t m_ucKinds = 0; // of Mireo_AI_CoverKind
    int32_t m_iCoverPoint = NO_COVER_POINT;
    uint32_t m_uFirepointGuid = MIREO_GUID_UNREGISTERED;
};

class Tovak_AI_Cover
{
public:
    explicit Tovak_AI_Cover( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}

    void Hold( const Tovak_AI_CoverSpot& xSpot ); // in place of any other
    void Release();

    bool IsHeld() const { return m_bHeld; }
    const Tovak_AI_CoverSpot& GetSpot() const { return m_xSpot; }

    // Whether he holds cover that would hide him so.
    bool HidesCrouched() const;
    bool HidesStanding() const;

private:
    Tovak_AI_System& m_xSystem;
    Tovak_AI_CoverSpot m_xSpot;
    bool m_bHeld = false;
};
