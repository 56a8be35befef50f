#pragma once

// The cover that a soldier holds: nobody else is sent there until he gives it back, or dies. Once he is in it he is either hidden
// or exposed: risen over its top, or leaning out at its side.

#include "Ai/Tovak_AI_Part.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <optional>

class Mireo_RecordCursor;

// One of the level's cover points, or a fire point.
struct Tovak_AI_CoverSpot
{
    static constexpr int NO_COVER_POINT = -1;

    bool IsCorner() const; // too high to fire over, but open at a side
    bool CanBeFiredFrom() const;
    Mireo_Vector_3 GetWayOut( const Mireo_Vector_3& xThreat ) const; // along a corner's wall, a unit; else zero

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xFacing = {};
    uint8_t m_ucKinds = 0; // of Mireo_AI_CoverKind
    int32_t m_iCoverPoint = NO_COVER_POINT;
    uint32_t m_uFirepointGuid = MIREO_GUID_UNREGISTERED;
};

class Tovak_AI_Cover : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Fields( Mireo_RecordCursor& xRecord );

    void Update(); // keeps a fire point his

    static bool TakeSearchTurn(); // for those who can wait: only a few searches are made in a frame
    // To fire from: it must also show him the threat when he rises or steps out. With a gain: so much nearer to the threat.
    bool Find( const Mireo_Vector_3& xThreat, bool bToFireFrom, float fRange, Tovak_AI_CoverSpot& xSpot,
               float fLeastGain = 0.0f ) const;

    // For want of that: the nearest free place from which one who stands there can fire at a hide.
    bool FindView( const Mireo_Vector_3& xHide, float fRange, Mireo_Vector_3& xPlace ) const;

    // The nearest free place out of the threat's sight, whatever hides it; or one in the dark.
    bool FindRefuge( const Mireo_Vector_3& xThreat, float fRange, bool bDarkWillDo, Mireo_Vector_3& xPlace ) const;
    static bool IsDark( const Mireo_Vector_3& xPlace );
    static bool IsHideInReach( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xHide,
                               uint32_t uOwnGuid = MIREO_GUID_UNREGISTERED );

    void Hold( const Tovak_AI_CoverSpot& xSpot ); // in place of any other
    void Release();
    void Abandon(); // it is no good: the next search passes it over

    // Nothing unless he holds cover, and has got there.
    void SetInCover( bool bInCover );
    void Hide();
    void Expose( const Mireo_Vector_3& xThreat ); // at a corner he only steps to its edge
    void LeanOut();                               // once he stands there

    bool IsHeld() const { return m_bHeld; }
    bool IsInCover() const { return m_bInCover; }
    const Tovak_AI_CoverSpot& GetSpot() const { return m_xSpot; }
    bool IsFlanked( const Mireo_Vector_3& xThreat ) const;

    // Whether he holds cover that would hide him so.
    bool HidesCrouched() const;
    bool HidesStanding() const;

private:
    bool FindFirepoint( const Mireo_Vector_3& xThreat, float fRange, Tovak_AI_CoverSpot& xSpot ) const;
    bool IsOfUse( const Tovak_AI_CoverSpot& xSpot, const Mireo_Vector_3& xThreat ) const;
    bool MayStayAt( int iWaypoint ) const;
    bool IsTaken( const Mireo_Vector_3& xPosition ) const;
    bool IsManned( const Mireo_Vector_3& xPosition ) const;
    void LeanBack() const;

    Tovak_AI_CoverSpot m_xSpot;
    std::optional<Mireo_Vector_3> m_xAbandoned;
    bool m_bHeld = false;
    bool m_bInCover = false;
};
