/*
 * Gives each of the Los tests a fresh level and entity world, and two ways to ask. Look tests
 * sight and Shoot fires a bullet; both update the map first, while a test that calls Tovak_LOS
 * itself has to see to that on its own. A bullet's hits stay in static slots, which
 * Test_GetBulletHits checks and turns into GUIDs by distance.
 */
#pragma once

// A shooting range: a level 128 metres square, so that cells are one metre, with a wall across it at x = 20 that faces the
// origin.

#include "Los/Tovak_LOS.h"
#include "Los/Tovak_Space_Partitioning_LOS.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"
#include "Support/Test_Target.h"
#include "Support/Test_World.h"

using Test_Map = Tovak_Space_Partitioning_ObjectMap;

// What a bullet has hit, nearest first.
inline std::vector<uint32_t> Test_GetBulletHits()
{
    // Slot 0 holds the last hit, so the slots are not in order of distance and have to be sorted.
    // At least one must be valid, for back() needs an element; a shot into the sky leaves one too.
    std::vector<Tovak_LOS_BulletHit> axHits;
    std::ranges::copy_if( Tovak_LOS::s_axBulletHit, std::back_inserter( axHits ), &Tovak_LOS_BulletHit::IsValid );
    std::ranges::sort( axHits, {}, &Tovak_LOS_BulletHit::m_fDistance );
    EXPECT_EQ( Tovak_LOS::s_iNumBulletHits, std::ssize( axHits ) );
    EXPECT_EQ( axHits.back().m_fDistance, Tovak_LOS::s_axBulletHit[0].m_fDistance ) << "the first slot holds the last hit";

    std::vector<uint32_t> auGuids;
    std::ranges::transform( axHits, std::back_inserter( auGuids ), &Tovak_LOS_BulletHit::m_uEntity );
    return auGuids;
}

class Test_Range : public testing::Test
{
protected:
    static constexpr float WALL = 20.0f;
    static constexpr uint32_t NOBODY = MIREO_GUID_UNREGISTERED;
    static constexpr uint32_t THE_LEVEL = MIREO_GUID_UNREGISTERED; // in a bullet's hit
    static constexpr Mireo_AABB BOUNDS = { -64, 64, -50, 0, -64, 64 };
    static constexpr Mireo_AABB CRATE = { 0, 1, -2, 0, -0.5f, 0.5f };
    static constexpr Mireo_AABB SLOPE = { 10, 12, -2, 0, 40, 44 };
    static constexpr Mireo_LOS_InputData DOWN_THE_RANGE = { { 0, -1, 0 }, { 1, 0, 0 } };

    Test_Range()
    {
        m_xLevel.AddFloor( -64, 64, -64, 64 ).AddWall( WALL, -5, 5, 3 ).AddRamp( SLOPE ).Build();
        Tovak_Space_Partitioning_LOS::SetMapBounds( BOUNDS );
    }
    // The switch is static and would outlive a test that leaves it off.
    ~Test_Range() override { Tovak_LOS::s_bUsePartition = true; }

    static Test_Target& AddCrate( float fX, float fZ = 0 )
    {
        return Test_Target::Add( MireoEntityClass_StaticObject, { fX, 0, fZ }, CRATE );
    }
    static Test_Target& AddPane( float fX ) { return Test_Target::Add( MireoEntityClass_Glass, { fX, 0, 0 }, TEST_PANE ); }
    static Test_Target& AddSoldier( float fX )
    {
        return Test_Target::Add( TovakEntityClass_NPC, { fX, 0, 0 }, TEST_STANDING_MAN );
    }

    // Both bring the map up to date first.
    static uint32_t Look( const Mireo_LOS_InputData& xRay = DOWN_THE_RANGE )
    {
        Test_Map::Update();
        // NOBODY is passed as the target, which comes back when no object is in the way.
        return Tovak_LOS::TestWorldAndEntities( xRay, NOBODY, false ).m_uHitEntity;
    }
    static std::vector<uint32_t> Shoot( const Mireo_LOS_InputData& xRay = DOWN_THE_RANGE, bool bScoped = false,
                                        uint32_t uIgnore = NOBODY )
    {
        Test_Map::Update();
        Tovak_LOS::BulletLOSTest( xRay, bScoped, bScoped, uIgnore );
        return Test_GetBulletHits();
    }

    Test_World m_xLevel;
    // Declared last, so the entities go before the level does.
    Test_EntityWorld m_xEntities;
};
