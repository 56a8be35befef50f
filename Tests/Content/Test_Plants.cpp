#include "Levels/Content_Plants.h"

// Whoever stands below the boughs is seen there, and must be by soldiers, too.
TEST( ContentPlants, ConifersHideNobodyBelowTheirBoughs )
{
    for ( const float fHeight : { 3.0f, 6.0f, 12.0f } )
    {
        Content_Scene xScene;
        Content_AddConifer( { xScene, {} }, fHeight );
        float fLowestBough = -fHeight;
        for ( const Content_Piece& xPiece : xScene.m_axPieces )
            if ( xPiece.m_xFinish.m_eSurface == CONTENT_SURFACE_SPRIGS )
                for ( const auto& xVertex : xPiece.m_xMesh.m_axVertices )
                    fLowestBough = std::max( fLowestBough, xVertex.m_xPosition.y );
        EXPECT_FALSE( xScene.m_axCrowns.empty() );
        for ( const Mireo_AABB& xLeaves : xScene.m_axCrowns )
            EXPECT_LT( xLeaves.MaxY, fLowestBough ) << fHeight;
    }
}
