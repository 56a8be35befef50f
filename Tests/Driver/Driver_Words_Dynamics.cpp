// Plain bodies that fall and walk in a level. They are drawn as their boxes.

#include "Driver/Driver_Level.h"

#include "Dynamics/Mireo_Dynamics_System.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <map>

namespace
{
constexpr uint32_t OUTLINE_COLOUR = 0xFFFFFF00;
constexpr float BALL_BOUNCE = 0.3f;

const Mireo_Collision_Box& GetShape( const std::string& xKind )
{
    static const std::map<std::string, Mireo_Collision_Box> s_xShapes = {
        { "box", { -0.25f, 0.25f, -0.5f, 0, -0.25f, 0.25f } },
        { "ball", { -0.1f, 0.1f, -0.2f, 0, -0.1f, 0.1f } },
        { "soldier", { -0.3f, 0.3f, -1.8f, 0, -0.3f, 0.3f } },
        { "crouching", { -0.32f, 0.32f, -1.2f, 0, -0.32f, 0.32f } }, // wider: it sinks into a wall that he stood against
    };
    if ( !s_xShapes.contains( xKind ) )
        throw Driver_Failure( "there is no such kind of body" );
    return s_xShapes.at( xKind );
}

class DynamicBody : public Driver_LevelItem
{
public:
    DynamicBody( const std::string& xKind, const Mireo_Vector_3& xPosition ) : m_xKind( xKind )
    {
        const Mireo_Collision_Box& xShape = GetShape( xKind );
        Mireo_Dynamics_System::CreateBlock( m_pxBlock, MIREO_DYNAMIC_BLOCK_DYNAMIC );
        m_pxBlock->SetCollisionObject( &xShape );
        m_pxBlock->SetPosition( xPosition );
        m_pxBlock->m_bFreeBody = xKind == "ball";
        m_pxBlock->m_bWalker = m_pxBlock->m_bCanStep = xKind != "ball" && xKind != "box";
        m_pxBlock->SetBounce( xKind == "ball" ? BALL_BOUNCE : 0.0f );
    }
    ~DynamicBody() override { Mireo_Dynamics_System::DestroyBlock( m_pxBlock ); }

    void Update() override { m_xPreviousPosition = m_pxBlock->GetPosition(); }

    void Render() override
    {
        Mireo_PlatformRender::SetupCamera();
        const Mireo_AABB& xBox = m_pxBlock->GetWorldBox();
        for ( int iCorner = 0; iCorner < 8; ++iCorner )
            for ( const int iAxisBit : { 1, 2, 4 } )
                if ( !( iCorner & iAxisBit ) )
                    Mireo_Direct3D::DrawLine3D( xBox.GetCorner( iCorner ), xBox.GetCorner( iCorner | iAxisBit ), OUTLINE_COLOUR );
    }

    bool IsAtRest() const
    {
        constexpr float fCREEP = 0.001f; // metres a frame; a loose thing is never put to rest altogether
        return m_pxBlock->m_bOnGround && m_pxBlock->GetPosition().IsWithinDistanceSquared( m_xPreviousPosition, fCREEP * fCREEP );
    }

    std::string m_xKind;
    Mireo_Dynamic_Object* m_pxBlock = nullptr;

private:
    Mireo_Vector_3 m_xPreviousPosition = {};
};

DynamicBody& ReadBody( Driver_Arguments& xArguments )
{
    return Driver_Level::Get().GetNumbered<DynamicBody>( xArguments.Int() );
}
}

DRIVER_WORD( "drop", "KIND X Y Z", "lets a box, a ball or a soldier go in the level; they are numbered from 0" )
{
    const std::string xKind = xArguments.Word();
    Driver_Level::Get().Add<DynamicBody>( xKind, xArguments.Vector() );
}

DRIVER_WORD( "walk", "N DX DZ", "drives that body at so many metres a second, from now on" )
{
    DynamicBody& xBody = ReadBody( xArguments );
    xBody.m_pxBlock->SetDriveVelocity( { xArguments.Float(), 0.0f, xArguments.Float() } );
}

DRIVER_WORD( "posture", "N KIND", "gives that body the box of a soldier, or of one who is crouching" )
{
    DynamicBody& xBody = ReadBody( xArguments );
    xBody.m_xKind = xArguments.Word();
    xBody.m_pxBlock->SetCollisionObject( &GetShape( xBody.m_xKind ) );
}

DRIVER_WORD( "until rest", "N FRAMES", "runs until that body lies still on something" )
{
    const DynamicBody& xBody = ReadBody( xArguments );
    const int iFrames = xArguments.Int();
    Driver::Frame();
    Driver::RunUntil( iFrames - 1, [&] { return xBody.IsAtRest(); } );
}

DRIVER_WORD( "print bodies", "", "where each dropped body is" )
{
    for ( int iNumber = 0; const DynamicBody* pxBody : Driver_Level::Get().GetAll<DynamicBody>() )
        Driver::Print( "body %d %s at %s, %s", iNumber++, pxBody->m_xKind.c_str(),
                       Driver::ToText( pxBody->m_pxBlock->GetPosition(), 1 ).c_str(), pxBody->IsAtRest() ? "at rest" : "moving" );
}
