// The passes over the whole picture.

#include "Rendering/Mireo_Direct3D.h"
#include "SpecialFX/Mireo_Platform_FullScreenSFX_System.h"
#include "Support/Test_Allocations.h"
#include "Support/Test_Render.h"

namespace
{
class FullScreenPasses : public Test_Render
{
};

// A mission starts with a reset, and the trail is first seen in the middle of it.
TEST_F( FullScreenPasses, TheTrailsCopyIsMadeAnewWithTheDevice )
{
    uint64_t uAllocations = 0;
    const auto fnDrawTrail = [&] {
        const uint64_t uBefore = Test_CountAllocations();
        Mireo_Platform_FullScreenSFX_System::RenderTrail( 0, true );
        uAllocations = Test_CountAllocations() - uBefore;
    };
    DrawFrame( fnDrawTrail );
    EXPECT_GT( uAllocations, 0u );

    ASSERT_TRUE( Mireo_Direct3D::Reset( true ) );
    DrawFrame( fnDrawTrail );
    EXPECT_EQ( uAllocations, 0u );
}
}
