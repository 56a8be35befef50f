// Who enters a match has time to look round: no enemy who enters with him has him in his sights.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_LOS.h"
#include "Pass/Content_PassArena.h"
#include "Rendering/Mireo_Env_System.h"
#include "Sawmill/Content_SawmillArena.h"
#include "Support/Test_Engine.h"
#include "Support/Test_GameTemplates.h"
#include "Village/Content_VillageArena.h"

namespace
{
class Arenas : public testing::Test, private Test_GameTemplates, private Test_Engine
{
protected:
    Arenas() { Tovak_Chunk_Loader::Register(); }

    static const Mireo_Env& Load( const char* szLevel )
    {
        // The levels are loaded one after another in the same test, so the last one has to go
        // first.
        Mireo_Core::Reset();
        EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( szLevel ) );
        ForgetGameChunks();
        return *Mireo_Env_System::GetEnvironment();
    }
};

bool AreEnemies( Tovak_Team eA, Tovak_Team eB )
{
    // Starts of TOVAK_TEAM_PLAYER are enemies of each other but of no other team. Any other two
    // are enemies if their teams differ.
    return eA == TOVAK_TEAM_PLAYER ? eB == TOVAK_TEAM_PLAYER : eB != TOVAK_TEAM_PLAYER && eA != eB;
}

bool CanShoot( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xAt )
{
    // Heights are negative because y points down.
    constexpr Mireo_Vector_3 EYES = { 0, -1.5f, 0 }, CHEST = { 0, -1, 0 }; // a start lies a little above the ground
    const Mireo_Vector_3 xWay = xAt + CHEST - xFrom - EYES;
    // The direction has length 1, so both sides are distances: the shot is free if the first thing
    // hit lies beyond the chest.
    return Mireo_LOS::TestStaticLOS( { xFrom + EYES, xWay.Normalised() } ).m_fDistanceToIntersection > xWay.Magnitude();
}
}

TEST_F( Arenas, NobodyEntersInAnEnemysSights )
{
    const std::pair<const char*, std::span<const Content_Start>> axArenas[] = {
        { "environments\\mp_01a.pc", Content_GetMatchStarts() },
        { "environments\\mp_02a.pc", Content_GetSawmillMatchStarts() },
        { "environments\\mp_08d.pc", Content_GetPassMatchStarts() },
    };
    for ( const auto& [szLevel, axStarts] : axArenas )
    {
        const Mireo_Env& xEnvironment = Load( szLevel );
        // Stops the test on a mismatch, since the loops use one index for the team in the list and
        // the place in the level.
        ASSERT_EQ( xEnvironment.GetNumberOfStartPositions(), std::ssize( axStarts ) );
        for ( int i = 0; i < std::ssize( axStarts ); ++i )
        {
            // Both orders of a pair are tried, because a ray from eyes to chest isn't the same the
            // other way round.
            for ( int j = 0; j < std::ssize( axStarts ); ++j )
                EXPECT_FALSE( i != j && AreEnemies( axStarts[i].m_eTeam, axStarts[j].m_eTeam ) &&
                              CanShoot( xEnvironment.GetStartPosition( i ), xEnvironment.GetStartPosition( j ) ) )
                    << szLevel << ": start " << i << " sees " << j;
        }
    }
}
