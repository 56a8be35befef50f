#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_Hierarchy.h"
#include "Camera/Mireo_Camera.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_SortedRender.h"
#include "Support/Test_Drawing.h"

#include <deque>

namespace
{
using testing::ElementsAre;
using testing::Pair;

std::vector<std::pair<int, uint32_t>> s_axDrawn; // number and camera mask

struct Pane final : Mireo_SortedGlass
{
    Pane( int iNumber, float fZ ) : m_iNumber( iNumber ), m_fZ( fZ ) {}
    void Render( uint32_t uCameraMask ) override { s_axDrawn.emplace_back( m_iNumber, uCameraMask ); }
    Mireo_Vector_3 GetCentre() const override { return { 0, 0, m_fZ }; }

    int m_iNumber;
    float m_fZ;
};

// Two cameras, at z = 0 and z = 100. Things are numbered as they are added.
class SortedRender : public testing::Test
{
protected:
    SortedRender()
    {
        // The list is static, so it would otherwise carry over from the test before.
        s_axDrawn.clear();
        Mireo_Camera::SetNumberOfCameras( 2 );
        Mireo_Camera::SetCurrentCamera( 1 );
        Mireo_Camera::SetPosition( { 0, 0, 100 } );
    }
    ~SortedRender() override
    {
        // The cameras are global too. The second is moved back while it still exists, and then the
        // number goes down to one.
        Mireo_Camera::SetCurrentCamera( 1 );
        Mireo_Camera::SetPosition( {} );
        Mireo_Camera::SetCurrentCamera( 0 );
        Mireo_Camera::SetNumberOfCameras( 1 );
    }

    void AddPane( float fZ, uint32_t uCameraMask = 1 )
    {
        Mireo_SortedRender::AddGlass( &m_axPanes.emplace_back( m_iAdded++, fZ ), uCameraMask );
    }

    int m_iAdded = 0;
    // A deque, because the queue holds pointers and emplace_back never moves the elements already
    // in it.
    std::deque<Pane> m_axPanes;
};

TEST_F( SortedRender, TranslucentThingsGoFromBackToFrontForEachCamera )
{
    Mireo_SortedRender::Begin();
    AddPane( 10, 0b111 );
    AddPane( 70, 0b011 );
    AddPane( 3000000, 0b010 );
    Mireo_SortedRender::Flush();
    // Distances are 10 and 90 for pane 0, 70 and 30 for pane 1, and very far for pane 2. Each pair
    // of pane and camera is its own entry, so the order is far, 90, 70, 30, 10. The third bit of
    // pane 0's mask has no camera and is dropped.
    EXPECT_THAT( s_axDrawn, ElementsAre( Pair( 2, 2 ), Pair( 0, 2 ), Pair( 1, 1 ), Pair( 1, 2 ), Pair( 0, 1 ) ) );
}

class SortedSkins : public SortedRender
{
protected:
    SortedSkins()
    {
        Mireo_Animation_System::Initialise();
        for ( const char* szName : { "rigid", "skinned" } )
        {
            auto pxSkin = std::make_unique<Mireo_Hierarchy>( szName );
            pxSkin->AddBone( MIREO_BONE_NONE, {} );
            pxSkin->BuildRestPose();
            // One section for the skinned one and none for the rigid one. Both renderers below
            // record alike, so the kind shows only in the order.
            pxSkin->m_iNumberOfSections = szName[0] == 's';
            Mireo_Animation_System::AddSkin( std::move( pxSkin ) );
        }
        Mireo_Hierarchy_System::s_pfnRenderSkinnedHierarchy = Mireo_Hierarchy_System::s_pfnRenderRigidHierarchy =
            []( Mireo_Animation* pxAnimation, uint32_t uCameraMask, uint32_t, const Mireo_Vector_3&, float ) {
                s_axDrawn.emplace_back( pxAnimation->m_iOwnerId, uCameraMask );
            };
    }
    ~SortedSkins() override
    {
        Mireo_Hierarchy_System::s_pfnRenderSkinnedHierarchy = Mireo_Hierarchy_System::s_pfnRenderRigidHierarchy = nullptr;
        // Done by hand, since members are destroyed only after this body, when the animation
        // system would already be shut down.
        m_axAnimations.clear();
        Mireo_Animation_System::Shutdown();
    }

    // For both cameras.
    void AddSkin( const char* szSkin, const Mireo_Material& xMaterial, float fZ = 0, float fAlpha = 1 )
    {
        Mireo_Animation& xAnimation = m_axAnimations.emplace_back( szSkin );
        xAnimation.m_iOwnerId = m_iAdded++;
        xAnimation.m_fAlpha = fAlpha;
        // A material for each skin, so that texture and flags can differ between skins of the same
        // name.
        xAnimation.m_iMaterialOverride = Mireo_Material_System::CreateMaterial();
        *Mireo_Material_System::GetMaterial( xAnimation.m_iMaterialOverride ) = xMaterial;
        Mireo_SortedRender::AddAnimatedSkin( &xAnimation, { 0, 0, fZ }, MIREO_IDENTITY_3X3, 0b11, 0, {}, 1 );
    }

    Test_DrawingSystems m_xSystems;
    std::deque<Mireo_Animation> m_axAnimations;
};

TEST_F( SortedSkins, OpaqueOnesComeFirstByKindAndTextureAndOnceForAllCameras )
{
    Mireo_SortedRender::Begin();
    AddPane( 3000000 );
    AddSkin( "rigid", { 1, MIREO_MATERIAL_FLAG_ADDITIVE }, 10 );
    AddSkin( "skinned", { 1 }, 80, 0.5f );
    AddSkin( "rigid", { 7 } );
    AddSkin( "skinned", { 9, MIREO_MATERIAL_FLAG_SELF_LIT } );
    AddSkin( "rigid", { MIREO_TEXTURE_NONE } );
    Mireo_SortedRender::Flush();
    // Opaque skins are drawn once with both camera bits: skinned before rigid, and among the rigid
    // ones no texture before texture 7. An additive flag or an alpha below 1 puts a skin among the
    // translucent things, sorted with the pane at distances of 90, 80, 20 and 10.
    EXPECT_THAT( s_axDrawn, ElementsAre( Pair( 4, 3 ), Pair( 5, 3 ), Pair( 3, 3 ), Pair( 0, 1 ), Pair( 1, 2 ), Pair( 2, 1 ),
                                         Pair( 2, 2 ), Pair( 1, 1 ) ) );
}

TEST_F( SortedSkins, TheyFillTheStorageBeforeTheQueue )
{
    Mireo_SortedRender::Begin();
    // Fewer than the 640 places in the queue, so it is the storage for skin details that runs out.
    // All 400 must still be drawn.
    for ( int i = 0; i < 400; ++i )
        AddSkin( "rigid", { i } );
    EXPECT_REPORT( "Not enough space to store details" );
    Mireo_SortedRender::Flush();
    EXPECT_EQ( s_axDrawn.size(), 400u );
}

TEST_F( SortedRender, TiesAreSettledByTheOrderOfAdding )
{
    Mireo_SortedRender::Begin();
    for ( const float fZ : { 2000000.0f, 3000000.0f, 9000000.0f, 2000000.0f } ) // all count as equally far
        AddPane( fZ );
    Mireo_SortedRender::Flush();
    // The result is fixed for a given order of adding, but it isn't that order itself.
    EXPECT_THAT( s_axDrawn, ElementsAre( Pair( 2, 1 ), Pair( 0, 1 ), Pair( 1, 1 ), Pair( 3, 1 ) ) );
}

TEST_F( SortedRender, AFullQueueIsDrawnEarlyAndNothingIsLost )
{
    Mireo_SortedRender::Begin();
    for ( int i = 0; i < MIREO_SORTEDRENDER_QUEUESIZE + 2; ++i )
        AddPane( static_cast<float>( i ) );
    EXPECT_REPORT( "Too many items to sort this frame" );
    EXPECT_EQ( s_axDrawn.size(), 640u );
    Mireo_SortedRender::Flush();
    ASSERT_EQ( s_axDrawn.size(), 642u );
    // The first 640 went out back to front, ending with the nearest, pane 0. The last two were
    // sorted by themselves, so pane 641 follows although it is farther away than all before it.
    EXPECT_THAT( std::vector( s_axDrawn.begin() + 639, s_axDrawn.end() ),
                 ElementsAre( Pair( 0, 1 ), Pair( 641, 1 ), Pair( 640, 1 ) ) );
}

TEST_F( SortedRender, NothingIsTakenOrDrawnOutsideAPass )
{
    AddPane( 1 );
    EXPECT_REPORT( "m_bActive" );
    Mireo_SortedRender::Flush();
    EXPECT_REPORT( "m_bActive" );
    EXPECT_THAT( s_axDrawn, testing::IsEmpty() );
}
}
