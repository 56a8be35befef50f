#include "Support/Test_PeopledVillage.h"

#include "Animation/Tovak_Animation_Table.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_Os.h"
#include "Los/Tovak_Space_Partitioning_LOS.h"
#include "Mesh/Tovak_Env_System.h"
#include "Rendering/Mireo_Env_System.h"
#include "Shapes/Mireo_Shape_System.h"

Test_PeopledVillage::Test_PeopledVillage()
{
    // In the user's folder, which hides the mission's own.
    Mireo_Os::CreateFolder( "environments" );
    EXPECT_TRUE( Mireo_ChunkWriter().Save( "environments\\level01a.ent" ) );

    Tovak_Chunk_Loader::Register();
    EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( "environments\\level01a.pc" ) );
    Test_GameTemplates::ForgetGameChunks();
    Mireo_Shape_System::RefreshShapes();

    Mireo_AABB xBounds = MIREO_EMPTY_AABB;
    Tovak_Env_System::GetEnvironmentBounds( Mireo_Env_System::GetEnvironment(), xBounds );
    Tovak_Space_Partitioning_LOS::SetMapBounds( xBounds );
}

Test_Target& Test_PeopledVillage::AddSoldier( const Mireo_Vector_3& xPosition, float fHeading, int iAnimState, int iBox )
{
    Test_Target& xSoldier = Test_Target::Add( TovakEntityClass_NPC, xPosition, Tovak_Extents::GetBoxExtents( iBox ) );
    xSoldier.MoveTo( xPosition, fHeading );

    Mireo_Animation& xAnimation = xSoldier.m_xAnimation.emplace( "german_soldier1" );
    xAnimation.PlayPrimaryDefaultTween( Tovak_Animation_Table::GetAnimHash( iAnimState ), true, false );
    xAnimation.UpdatePose( xPosition, xSoldier.GetOrientation(), MIREO_POSE_ALWAYS );
    return xSoldier;
}
