#include "Support/Test_Target.h"

#include "Animation/Tovak_Animation_Posable.h"
#include "Core/Mireo_LOS.h"
#include "Entity/Mireo_Entity_System.h"
#include "Los/Tovak_LOS.h"

// As a client human does it: first the box that holds him in any pose.
static bool HitsPosedHuman( const Test_Target& xMan, const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    constexpr Mireo_AABB REACH = { -1.5f, 1.5f, -2.0f, 0.0f, -1.5f, 1.5f };
    float fToBox = 0.0f;
    return Mireo_LOS::IntersectSegmentBox( REACH, xInput.m_xStart - xMan.GetPosition(), xInput.m_xDirection, &fToBox ) &&
           fToBox < xOutput.m_fDistanceToIntersection &&
           Tovak_Animation_Posable::LOSTest( *xMan.m_xAnimation, xMan.GetPosition(), xMan.GetOrientation(), xInput, xOutput );
}

Test_Target::Test_Target( uint16_t usClassification, const Mireo_AABB& xBox ) : m_xHitBox( xBox ), m_xBody( xBox )
{
    m_usClassification = usClassification;
}

Test_Target& Test_Target::Add( uint16_t usClassification, const Mireo_Vector_3& xPosition, const Mireo_AABB& xBox )
{
    static uint32_t s_uNextGuid = MIREO_GUID_GAMECREATEDENTITY_START * 2; // clear of those that server halves get
    const Mireo_Entity_System::PendingClientGuid xPending( s_uNextGuid++ );
    Test_Target* const pxTarget = new Test_Target( usClassification, xBox );
    pxTarget->MoveTo( xPosition );
    pxTarget->CreateDynamics( pxTarget->IsHuman() ? MIREO_DYNAMIC_BLOCK_DYNAMIC : MIREO_DYNAMIC_BLOCK_EXTERNAL );
    return *pxTarget;
}

void Test_Target::MoveTo( const Mireo_Vector_3& xPosition, float fHeading )
{
    SetPositionAndOrientation( xPosition, Mireo_Euler_3{ 0.0f, fHeading, 0.0f }.ToMatrix() );
    Process();
}

bool Test_Target::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    ++m_iTimesTested;
    if ( m_fnWhenTested )
        m_fnWhenTested();
    if ( m_bDead && !Tovak_LOS::s_bBulletTest )
        return false;

    const bool bHit = m_xAnimation ? HitsPosedHuman( *this, xInput, xOutput )
                                   : m_xHitBox.LOSTest( GetPosition(), GetOrientation(), xInput, xOutput );
    if ( bHit )
        xOutput.m_uHitEntity = GetGuid();
    return bHit;
}

bool Test_Target::RefineBulletHit( const Mireo_LOS_InputData&, Tovak_LOS_BulletHit& xHit )
{
    if ( m_bOnlyGrazed )
        xHit.Invalidate();
    return m_bOnlyGrazed;
}
