/*
 * Answers rays in two stages: the level sets a distance, then the client objects are tried against
 * it, through the space partition or one by one. A sight query ends with one answer in s_xData. A
 * bullet query clears s_xData for each object and sorts the hits into s_axBulletHit: what stops
 * the bullet goes to slot 0 and shortens the range, what lets it through goes to the other slots.
 * The mode flags are set before that walk and cleared after it, because they are read while it
 * runs.
 */
#include "Los/Tovak_LOS.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "Los/Tovak_Space_Partitioning_LOS.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Tovak_Material_System.h"

#include <algorithm>
#include <span>

namespace
{
constexpr float LOS_COVER_DEPTH = 0.3f;        // metres of a player that may poke through his cover unharmed
constexpr float LOS_COVER_MAX_NORMAL_Y = 0.5f; // a surface that leans more than 30 degrees is no wall

Mireo_LOS_OutputData MakeClearedLOSOutput( float fMaxDistance )
{
    MIREO_ASSERT( fMaxDistance > 0.0f && fMaxDistance <= MIREO_LOS_MAX_DISTANCE, "Invalid distance" );
    return { fMaxDistance };
}

// Comparing the floats exactly works because a miss must leave the very distance that was put in.
bool IsClearedLOSOutput( const Mireo_LOS_OutputData& xOutput, float fMaxRange )
{
    return xOutput.m_fDistanceToIntersection == fMaxRange && xOutput.m_uHitEntity == 0 && xOutput.m_iHitBoneID == -1 &&
           xOutput.m_usPolyFlags == 0 && xOutput.m_sMaterialID == MIREO_MATERIAL_NONE && !xOutput.m_pxHitAttachment;
}

std::span<Tovak_LOS_BulletHit> GetPassedBulletHits()
{
    return std::span( Tovak_LOS::s_axBulletHit ).subspan( 1 );
}

bool MaterialLetsBulletsPass( int iMaterialID )
{
    return Tovak_Material_System::LetsBulletsPass( Tovak_Material_System::GetMaterialType( iMaterialID ) );
}

Tovak_ClientEntity_PhysicalObject* FindPlayerOfBulletHit( const Tovak_LOS_BulletHit& xHit )
{
    Tovak_ClientEntity_PhysicalObject* const pxObject = Tovak_ClientEntity_PhysicalObject::FindByGuid( xHit.m_uEntity );
    return pxObject && pxObject->IsPlayer() ? pxObject : nullptr;
}

// A player who presses against a wall has an elbow or a shoulder through it. A bullet that goes through people, and ends in that
// wall, doesn't hurt him.
bool IsHitOnCoveredPlayer( const Mireo_LOS_InputData& xInput, const Tovak_LOS_BulletHit& xHit, const Tovak_LOS_BulletHit& xWall )
{
    // A hit at 4.8 before a wall at 5.0 has a depth of 0.2 and may be covered; one at 4.6 has 0.4
    // and is too far out. Below 0 the hit lies behind the wall.
    const float fDepth = xWall.GetDistance() - xHit.GetDistance();
    if ( !xHit.IsValid() || !xWall.IsValid() || fDepth < 0.0f || fDepth >= LOS_COVER_DEPTH ||
         std::abs( xWall.m_xNormal.y ) > LOS_COVER_MAX_NORMAL_Y || MaterialLetsBulletsPass( xWall.m_sMaterialID ) ||
         FindPlayerOfBulletHit( xWall ) )
        return false;

    // The sign of fnGetSide tells on which side of the wall a point lies; only the horizontal
    // offset counts.
    const Mireo_Vector_3 xImpact = xInput.GetPointAt( xWall.GetDistance() );
    const auto fnGetSide = [&]( const Mireo_Vector_3& xPoint ) {
        return Mireo_Vector_3::DotProduct( xWall.m_xNormal, ( xPoint - xImpact ).Horizontal() );
    };
    // Opposite sides give a negative product: an elbow 0.2 in front and a body 0.4 behind make
    // -0.08, so he is covered. With both in front it is positive and the hit stands.
    Tovak_ClientEntity_PhysicalObject* const pxPlayer = FindPlayerOfBulletHit( xHit );
    return pxPlayer && fnGetSide( xInput.GetPointAt( xHit.GetDistance() ) ) * fnGetSide( pxPlayer->GetPosition() ) < 0.0f;
}
}

void Tovak_LOS::ResetOutput( float fMaxDistance )
{
    s_xData = MakeClearedLOSOutput( fMaxDistance );
}

// There is a single nested output, so a second call wipes the answer of the first.
Mireo_LOS_OutputData& Tovak_LOS::GetClearedOutput( float fMaxDistance )
{
    return s_xNestedData = MakeClearedLOSOutput( fMaxDistance );
}

bool Tovak_LOS::CanHit( const Mireo_LOS_InputData& xInput, const Tovak_ClientEntity_PhysicalObject& xObject )
{
    // An unregistered object is left out because a bullet hit uses that GUID for the level.
    const uint32_t uGuid = xObject.GetGuid();
    return uGuid != xInput.m_uIgnoreEntity && uGuid != MIREO_GUID_UNREGISTERED && !xObject.IsHidden() &&
           !xObject.IsMarkedForDeletion();
}

// ---- Sight ----

const Mireo_LOS_OutputData& Tovak_LOS::TestWorldAndEntities( const Mireo_LOS_InputData& xInput, uint32_t uTarget,
                                                             bool bBlockersOnly )
{
    MIREO_ASSERT( xInput.m_xDirection.Magnitude() < 1.1f, "Please normalise direction in LOS test. Thank you." );

    ResetOutput( xInput.m_fMaxLength );
    // A wall met with unlimited length doesn't count as in reach, but its distance stays in
    // s_xData and bounds the object tests.
    const bool bWallInReach = Mireo_Module_System::LOSTest( xInput, s_xData ) && xInput.m_fMaxLength != MIREO_LOS_MAX_DISTANCE;

    // Who asks for blockers only wants to know whether the way is free. A knife must find the man before the wall.
    if ( !bWallInReach || !bBlockersOnly )
        TestEntities( xInput, s_xData, uTarget, bBlockersOnly );

    // No object was hit, so the wall decides. With a limit of 10, a wall at 6 gives m_bHitWorld
    // and entity 0; without it uTarget is filled in, although the ray touched nobody.
    if ( s_xData.m_uHitEntity == 0 )
    {
        s_xData.m_bHitWorld = bWallInReach;
        s_xData.m_uHitEntity = bWallInReach ? 0 : uTarget;
    }
    return s_xData;
}

void Tovak_LOS::TestEntities( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput, uint32_t uTarget,
                              bool bBlockersOnly )
{
    if ( s_bUsePartition )
        return Tovak_Space_Partitioning_LOS::MainWalk( xInput, xOutput, bBlockersOnly );

    Tovak_ClientEntity_PhysicalObject::s_xGameObjectList.ForEach( [&]( Tovak_ClientEntity_PhysicalObject& xObject ) {
        if ( CanHit( xInput, xObject ) && ( !bBlockersOnly || xObject.BlocksSight() || xObject.GetGuid() == uTarget ) )
            xObject.LineCheck( xInput, xOutput );
    } );
}

bool Tovak_LOS::TestEntity( const Mireo_LOS_InputData& xInput, uint32_t uGuid )
{
    ResetOutput( xInput.m_fMaxLength );
    return LineCheckEntity( xInput, uGuid );
}

// Works on s_xData as it stands, so ResetOutput must come first. An unknown GUID answers false.
bool Tovak_LOS::LineCheckEntity( const Mireo_LOS_InputData& xInput, uint32_t uGuid )
{
    Tovak_ClientEntity_PhysicalObject* const pxObject = Tovak_ClientEntity_PhysicalObject::FindByGuid( uGuid );
    return MIREO_VERIFY( pxObject, "ClientEntity is NULL" ) && pxObject->LineCheck( xInput, s_xData );
}

// ---- Bullets ----

bool Tovak_LOS::TestEntityFromPoint( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xDirection, float fOffset, float fLength,
                                     uint32_t uGuid, const Mireo_LOS_OutputData*& pxOutput )
{
    ResetOutput( fLength );
    s_bBulletTest = true;
    // With an offset of 0.1 and a length of 2 the ray starts at 2.1 and runs back to 0.1; a hit at
    // distance 0.5 is an exit at 1.6. The input is given no length here: fLength comes in through
    // ResetOutput.
    const bool bHit = LineCheckEntity( { xPoint + xDirection * ( fOffset + fLength ), -xDirection }, uGuid );
    s_bBulletTest = false;

    pxOutput = bHit ? &s_xData : nullptr;
    return bHit;
}

void Tovak_LOS::BulletLOSTest( const Mireo_LOS_InputData& xInput, bool bHumansPass, bool bBulletTest, uint32_t uIgnoreEntity )
{
    MIREO_ASSERT( xInput.m_xDirection.Magnitude() < 1.05f, "Unnormalised direction in LOS test" );
    MIREO_ASSERT( xInput.m_xDirection.Magnitude() > 0.95f, "Unnormalised direction in LOS test" );
    MIREO_ASSERT( !xInput.m_bBoundingBoxOnly, "Doing BB only LOS test for bullets!" );

    std::ranges::for_each( s_axBulletHit, &Tovak_LOS_BulletHit::Invalidate );
    s_bHumansPassBullets = bHumansPass;
    s_bBulletTest = bBulletTest;
    s_uBulletIgnoreEntity = uIgnoreEntity;

    ResetOutput( xInput.m_fMaxLength );
    // Slot 0 is filled before any object is tried, even when the level is missed, so the bullet
    // has an end in every case.
    s_xData.m_bHitWorld = Mireo_Module_System::LOSTest( xInput, s_xData );
    s_axBulletHit[0].SetFromOutput( s_xData );

    float fRange = s_xData.m_fDistanceToIntersection; // 0 from a muzzle that touches a wall
    // Built directly, since ResetOutput asserts a distance above 0 and the range may be 0 here.
    s_xData = { fRange };
    if ( s_bUsePartition )
        Tovak_Space_Partitioning_LOS::BulletWalk( xInput, fRange );
    else
        Tovak_ClientEntity_PhysicalObject::s_xGameObjectList.ForEach(
            [&]( auto& xObject ) { LOSTest( xInput, xObject, fRange ); } );

    // Objects come in no exact order: what stopped the bullet may have been found after a pane behind it.
    for ( Tovak_LOS_BulletHit& xHit : GetPassedBulletHits() )
    {
        // A pane noted at 8 goes when a later object stops the bullet at 5. As the slots keep the
        // nearest hits, such a pane can't have pushed out one that lies before the end.
        if ( xHit.GetDistance() > fRange || IsHitOnCoveredPlayer( xInput, xHit, s_axBulletHit[0] ) )
            xHit.Invalidate();
    }
    // People are in the passed slots only if they let bullets through; otherwise they stop the
    // bullet in slot 0, which isn't refined.
    if ( bHumansPass && bBulletTest )
        RefineHitsOnHumans( xInput );

    // Counted after the hits above were dropped; slot 0 is included.
    s_iNumBulletHits = static_cast<int>( std::ranges::count_if( s_axBulletHit, &Tovak_LOS_BulletHit::IsValid ) );
    MIREO_ASSERT( s_axBulletHit[0].IsValid(), "No final LOS hit" );
    MIREO_ASSERT( s_iNumBulletHits > 0, "No bullet hits" );

    // Left set, these would carry over into the next query, and a sight test could hit the dead.
    s_bBulletTest = false;
    s_bHumansPassBullets = false;
    s_uBulletIgnoreEntity = MIREO_GUID_UNREGISTERED;
}

bool Tovak_LOS::LOSTest( const Mireo_LOS_InputData& xInput, Tovak_ClientEntity_PhysicalObject& xObject, float& fMaxRange )
{
    if ( !CanHit( xInput, xObject ) || xObject.GetGuid() == s_uBulletIgnoreEntity )
        return false;

    bool bStopped = false;
    if ( !xObject.LineCheck( xInput, s_xData ) )
    {
        MIREO_ASSERT( IsClearedLOSOutput( s_xData, fMaxRange ), "Error in LOSTest" );
    }
    else if ( MIREO_VERIFY( s_xData.m_fDistanceToIntersection <= fMaxRange, "Invalid LOS result" ) )
    {
        // Must come before s_xData is cleared below, as it reads the material that was hit.
        bStopped = !PassesThrough( xObject );
        // A stop overwrites slot 0. With a wall at 20, an object at 12 replaces it and the range
        // becomes 12, so only something nearer can replace that in turn.
        const int iSlot = bStopped ? 0 : FindBulletHitSlot( s_xData.m_fDistanceToIntersection );
        if ( iSlot < TOVAK_LOS_MAX_BULLET_HITS )
            s_axBulletHit[iSlot].SetFromOutput( s_xData );
        if ( bStopped )
            fMaxRange = s_xData.m_fDistanceToIntersection;
    }
    // Clearing to the range, not to the last hit, keeps a pane at 5 from hiding a man at 9 who is
    // tried after it.
    s_xData = { fMaxRange };
    return bStopped;
}

bool Tovak_LOS::PassesThrough( const Tovak_ClientEntity_PhysicalObject& xObject )
{
    switch ( xObject.GetClassification() )
    {
    case TovakEntityClass_Rat:
    case MireoEntityClass_Glass: return true;
    // Decided by the material at the point of impact, so one object can stop a bullet in one place
    // and pass it in another.
    case MireoEntityClass_StaticObject: return MaterialLetsBulletsPass( s_xData.m_sMaterialID );
    default: return s_bHumansPassBullets && xObject.IsHuman();
    }
}

// An empty one, else that of the farthest hit, unless this one is farther still.
int Tovak_LOS::FindBulletHitSlot( float fDistance )
{
    MIREO_ASSERT( fDistance <= s_axBulletHit[0].GetDistance(), "Bad distance" );

    int iFarthest = 1;
    for ( int iSlot = 1; iSlot < TOVAK_LOS_MAX_BULLET_HITS; ++iSlot )
    {
        if ( !s_axBulletHit[iSlot].IsValid() )
            return iSlot;
        if ( s_axBulletHit[iSlot].GetDistance() > s_axBulletHit[iFarthest].GetDistance() )
            iFarthest = iSlot;
    }
    // Reached only when all four are taken. With 3, 7, 5 and 9 stored, a hit at 6 replaces the 9
    // in slot 4, while one at 11 finds no room and is dropped.
    return fDistance <= s_axBulletHit[iFarthest].GetDistance() ? iFarthest : TOVAK_LOS_MAX_BULLET_HITS;
}

void Tovak_LOS::RefineHitsOnHumans( const Mireo_LOS_InputData& xInput )
{
    for ( Tovak_LOS_BulletHit& xHit : GetPassedBulletHits() )
    {
        Tovak_ClientEntity_PhysicalObject* const pxObject =
            xHit.IsValid() ? Tovak_ClientEntity_PhysicalObject::FindByGuid( xHit.m_uEntity ) : nullptr;
        if ( pxObject && pxObject->IsHuman() )
            pxObject->RefineBulletHit( xInput, xHit );
    }
}

Mireo_Vector_3 Tovak_LOS::FindWaterSurface( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    Mireo_LOS_InputData xRay = Mireo_LOS_InputData::Between( xFrom, xTo );
    xRay.m_bMeetsUnseen = true;
    // Only the first static hit counts: if something solid lies before the water, the answer is
    // xTo.
    const Mireo_LOS_OutputData& xHit = Mireo_LOS::TestStaticLOS( xRay );
    return Tovak_Material_System::GetMaterialType( xHit.m_sMaterialID ) == TOVAK_MATERIAL_WATER
               ? xRay.GetPointAt( xHit.m_fDistanceToIntersection )
               : xTo;
}
