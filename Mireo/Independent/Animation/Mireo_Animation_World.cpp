// What an object asks of the level, and remembers: its modules, the ground below it, its light.

#include "Animation/Mireo_Animation.h"

#include "Animation/Mireo_HierarchyAnim.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Mireo_Module_System.h"

#include <algorithm>
#include <utility>

namespace
{
// Squared metres that an object may move before its answers are looked for again.
constexpr float MODULE_CACHE_REACH_SQUARED = 0.01f;
// Squared, so this is 1 mm of movement, where the modules above are kept for 10 cm.
constexpr float GROUND_CACHE_REACH_SQUARED = 1e-6f;

// The ray starts a little higher, for feet that have sunk into the floor.
constexpr float GROUND_RAY_LIFT = 0.1f;

bool IsModuleSeenByCurrentCamera( uint16_t usModule )
{
    return Mireo_Module_System::IsModuleVisible( usModule, Mireo_Camera::GetCurrentCameraBit() );
}

float FindGroundOffset( const Mireo_Vector_3& xPosition, float fMaxDistance )
{
    // A maximum distance of 0 stands for no limit of the caller's own, and becomes
    // MIREO_LOS_MAX_DISTANCE.
    return Mireo_LOS::FindGround( xPosition, GROUND_RAY_LIFT, fMaxDistance != 0 ? fMaxDistance : MIREO_LOS_MAX_DISTANCE )
        .m_fDistanceToIntersection;
}
}

// The cache holds which modules the object touches, not whether they are seen: that is asked again
// for the current camera on each call. The modules are searched again once the object has moved
// more than 10 cm and the frame set by the last search has come. A count of 0 means there is no
// usable list, so the search runs every time.
bool Mireo_Animation::IsInVisibleModule( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    if ( !Skin )
        return false;
    // Without modules there is nothing to cull by, so a skinned object counts as visible.
    if ( !Mireo_Module_System::IsInitialised() )
        return true;

    if ( m_iNumberOfCachedModules > 0 &&
         ( xPosition.IsWithinDistanceSquared( m_xModuleTestPosition, MODULE_CACHE_REACH_SQUARED ) ||
           Mireo_Timers::GetFrameCounter() < m_iNextModuleTestFrame ) )
        return std::any_of( m_asVisibleModules, m_asVisibleModules + m_iNumberOfCachedModules, IsModuleSeenByCurrentCamera );

    return FindModules( xPosition, xOrientation );
}

// Fills the cache, and tells whether the current camera sees any of the modules.
bool Mireo_Animation::FindModules( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    // An animation may reach far outside the rest pose, so its own box is preferred when it has
    // one.
    const Mireo_HierarchyAnim* pxPrimary = m_xPrimary.m_pxAnimation;
    const Mireo_AABB& xBox = pxPrimary && pxPrimary->m_pxBoundingBox ? *pxPrimary->m_pxBoundingBox : Skin->m_xBoundingBox;

    bool bVisible = false;
    int iTouched = 0;
    Mireo_Module_System::QueryModuleTree( xBox.Transformed( xOrientation, xPosition ), [&]( uint16_t usModule ) {
        if ( Mireo_Module_System::IsModuleExcluded( usModule ) )
            return true;

        bVisible = bVisible || IsModuleSeenByCurrentCamera( usModule );
        if ( iTouched < MAX_CACHED_MODULES )
            m_asVisibleModules[iTouched] = usModule;
        // Up to MAX_CACHED_MODULES the search goes on, to fill the list. One module more and the
        // list is of no use, so from then on it continues just until a visible module turns up.
        return ++iTouched <= MAX_CACHED_MODULES || !bVisible;
    } );

    // A cut-off list could miss the one visible module and hide the object, so too many modules
    // are stored as none.
    m_iNumberOfCachedModules = iTouched <= MAX_CACHED_MODULES ? iTouched : 0;
    m_xModuleTestPosition = xPosition;
    // The stagger shortens the first interval and is then 0, so objects created together don't
    // keep searching in the same frame.
    m_iNextModuleTestFrame = Mireo_Timers::GetFrameCounter() + MODULE_TEST_INTERVAL - std::exchange( m_iModuleTestStagger, 0 );
    return bVisible;
}

void Mireo_Animation::SetGroundTest( const Mireo_Vector_3& xPosition, bool bEnabled )
{
    // Dropping the offset costs nothing here: the ray is cast when GetGroundHeight next needs it.
    if ( bEnabled != m_bGroundTest || !xPosition.IsWithinDistanceSquared( m_xLastPosition, GROUND_CACHE_REACH_SQUARED ) )
        m_fGroundOffset.reset();
    m_bGroundTest = bEnabled;
    m_xLastPosition = xPosition;
}

// An attached object has the ground of its parent, up to the top of the chain. The offset is kept
// until SetGroundTest drops it, so fMaxDistance matters just on the call that casts the ray. With
// the test off the offset is 0 and the height is the object's own y.
float Mireo_Animation::GetGroundHeight( float* pfOffset, float fMaxDistance )
{
    if ( m_pxParent )
        return m_pxParent->GetGroundHeight( pfOffset, fMaxDistance );

    if ( !m_fGroundOffset )
        m_fGroundOffset = m_bGroundTest ? FindGroundOffset( m_xLastPosition, fMaxDistance ) : 0;
    if ( pfOffset )
        *pfOffset = *m_fGroundOffset;
    return m_xLastPosition.y + *m_fGroundOffset;
}

void Mireo_Animation::UpdateLighting()
{
    if ( m_pxParent )
        return m_pxParent->UpdateLighting();

    // A finished solution needs no box, so the pose isn't asked for.
    if ( GetPhotons().IsComplete() )
        return GetPhotons().Apply();

    if ( const Mireo_TweenStorage* pxPose = GetValidPose() )
    {
        Mireo_AABB xBox = Skin->m_xBoundingBox;
        // The rest box follows the root bone but isn't turned. With the root at rest at (0, 1, 0),
        // now posed at (0, 1, 2), and an unturned object at (10, 0, 0), it moves by (10, 0, 2).
        xBox.Translate( m_xOrientationQuat.RotateVector( pxPose->m_pxPose[0].m_xPosition ) + m_xLastPosition -
                        Skin->BoneRestPosition[0] );
        UpdateLightingForBox( xBox, false );
    }
}

void Mireo_Animation::UpdateLightingForBox( const Mireo_AABB& xBox, bool bReset )
{
    Mireo_LightingSolution& xPhotons = GetPhotons();
    if ( bReset )
        xPhotons.Invalidate();

    if ( xPhotons.IsComplete() )
        xPhotons.Apply();
    else if ( Skin )
        xPhotons.Update( xBox, xBox.GetCentre(), true, true, MIREO_LIGHTING_SOLUTION_MAX_PHOTON );
}

// The solution is made and initialised on first use, so go through here and not to m_pxPhotons.
Mireo_LightingSolution& Mireo_Animation::GetPhotons()
{
    if ( !m_pxPhotons )
        m_pxPhotons.emplace().Init( true, true );
    return *m_pxPhotons;
}
