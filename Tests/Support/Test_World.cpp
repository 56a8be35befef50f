#include "Support/Test_World.h"

#include "Dynamics/Mireo_Dynamics_System.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Module_System.h"

namespace
{
// Corners as Mireo_AABB::GetCorner numbers them; each face looks outwards.
constexpr int s_aaiSolidFaces[6][4] = { { 0, 1, 5, 4 }, { 1, 3, 7, 5 }, { 0, 2, 3, 1 },
                                        { 6, 7, 3, 2 }, { 0, 4, 6, 2 }, { 4, 5, 7, 6 } };

std::array<Mireo_Vector_3, 8> GetCorners( const Mireo_AABB& xBox )
{
    std::array<Mireo_Vector_3, 8> axCorners;
    for ( int iCorner = 0; iCorner < 8; ++iCorner )
        axCorners[iCorner] = xBox.GetCorner( iCorner );
    return axCorners;
}
}

Test_World::Test_World()
{
    Mireo_Dynamics_System::Initialise();
    Mireo_Dynamics_System::s_fGravity = GRAVITY;
}

Test_World::~Test_World()
{
    Mireo_Dynamics_System::Initialise();
    Mireo_Env_System::Reset();
    Mireo_Module_System::Shutdown();
}

Test_World& Test_World::BeginModule( const Mireo_Vector_3& xPosition, const Mireo_EnvModule& xRecord )
{
    m_axModules.push_back( { xPosition, xRecord } );
    return *this;
}

Test_World& Test_World::LinkTo( std::vector<uint16_t> ausModules )
{
    GetOpenModule().m_ausLinks = std::move( ausModules );
    return *this;
}

Test_World& Test_World::AddPolygon( const std::vector<Mireo_Vector_3>& axCorners, Test_Surface xSurface )
{
    Module& xModule = GetOpenModule();
    Mireo_CollisionGeometry& xGeometry = xModule.m_xGeometry;
    const auto fnAddVertex = [&]( size_t uCorner ) {
        if ( uCorner == axCorners.size() )
            return Mireo_CollisionPoly::NO_VERTEX;
        xGeometry.m_axVertices.push_back( axCorners[uCorner] - xModule.m_xPosition );
        return static_cast<uint16_t>( xGeometry.m_axVertices.size() - 1 );
    };
    xGeometry.m_axPolys.push_back( { fnAddVertex( 0 ), fnAddVertex( 1 ), fnAddVertex( 2 ), fnAddVertex( 3 ) } );
    xGeometry.m_ausPolyFlags.push_back( xSurface.m_usFlags );
    xGeometry.m_asPolyMaterials.push_back( xSurface.m_sMaterialID );
    return *this;
}

Test_World& Test_World::AddFloor( float fMinX, float fMaxX, float fMinZ, float fMaxZ, float fY, Test_Surface xSurface )
{
    return AddPolygon( { { fMinX, fY, fMinZ }, { fMaxX, fY, fMinZ }, { fMaxX, fY, fMaxZ }, { fMinX, fY, fMaxZ } }, xSurface );
}

Test_World& Test_World::AddWall( float fX, float fMinZ, float fMaxZ, float fHeight, Test_Surface xSurface )
{
    return AddPolygon( { { fX, -fHeight, fMinZ }, { fX, -fHeight, fMaxZ }, { fX, 0, fMaxZ }, { fX, 0, fMinZ } }, xSurface );
}

Test_World& Test_World::AddBox( const Mireo_AABB& xBox, Test_Surface xSurface )
{
    return AddSolid( GetCorners( xBox ), xSurface );
}

Test_World& Test_World::AddRamp( const Mireo_AABB& xBox, Test_Surface xSurface )
{
    std::array<Mireo_Vector_3, 8> axCorners = GetCorners( xBox );
    axCorners[0].y = axCorners[4].y = xBox.MaxY; // the top corners of the low end
    return AddSolid( axCorners, xSurface );
}

Test_World& Test_World::AddStairs( const Mireo_AABB& xBox, int iSteps, Test_Surface xSurface )
{
    const Mireo_Vector_3 xStep = xBox.GetSize() / static_cast<float>( iSteps );
    for ( int iStep = 0; iStep < iSteps; ++iStep )
    {
        const float fBottom = xBox.MaxY - iStep * xStep.y;
        AddBox( { xBox.MinX + iStep * xStep.x, xBox.MaxX, fBottom - xStep.y, fBottom, xBox.MinZ, xBox.MaxZ }, xSurface );
    }
    return *this;
}

void Test_World::Build()
{
    const int iNumModules = static_cast<int>( m_axModules.size() );
    Mireo_Env& xEnvironment = *Mireo_Env_System::CreateEnvironment( "test" );
    xEnvironment.CreateModuleRecords( iNumModules );
    Mireo_Module_System::AllocateModules( iNumModules );
    for ( int iModule = 0; iModule < iNumModules; ++iModule )
    {
        auto pxMesh = std::make_unique<Mireo_CollisionMesh>();
        pxMesh->Create( m_axModules[iModule].m_xGeometry );
        Mireo_AABB xBox = pxMesh->m_xAABB;
        xBox.MinY -= SKY_HEIGHT;
        pxMesh->SetAABB( xBox );

        xEnvironment.SetModuleRecord( iModule, m_axModules[iModule].m_xRecord );
        Mireo_Module_System::GetModule( iModule ).m_xPosition = m_axModules[iModule].m_xPosition;
        Mireo_Module_System::GetModule( iModule ).m_pxCollisionMesh = std::move( pxMesh );
    }

    Mireo_Module_System::CreateModules();
    for ( int iModule = 0; iModule < iNumModules; ++iModule )
        Mireo_Module_System::SetModuleLinks( iModule, m_axModules[iModule].m_ausLinks );
    Mireo_Module_System::MarkLinksLoaded();
}

Mireo_Dynamic_Object& Test_World::AddBlock( MIREO_DYNAMIC_BLOCK_TYPE eType, const Mireo_Vector_3& xPosition,
                                            const Mireo_Collision_Object* pxShape )
{
    Mireo_Dynamic_Object* pxBlock = nullptr;
    Mireo_Dynamics_System::CreateBlock( pxBlock, eType );
    pxBlock->SetPosition( xPosition );
    if ( pxShape )
        pxBlock->SetCollisionObject( pxShape );
    return *pxBlock;
}

Mireo_Dynamic_Object& Test_World::AddSoldier( const Mireo_Vector_3& xPosition )
{
    Mireo_Dynamic_Object& xSoldier = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, xPosition - Mireo_Vector_3{ 0.0f, 0.001f, 0.0f } );
    xSoldier.m_bCanStep = true;
    xSoldier.m_bWalker = true;
    return xSoldier;
}

void Test_World::Step()
{
    Test_Clock::StepTicks( Mireo_Os::COUNTER_FREQUENCY / m_iFramesPerSecond );
    Mireo_Dynamics_System::Update();
}

void Test_World::RunFor( float fSeconds, const std::function<void()>& fnBeforeFrame )
{
    for ( long lFramesLeft = std::lround( fSeconds * m_iFramesPerSecond ); lFramesLeft > 0; --lFramesLeft )
    {
        if ( fnBeforeFrame )
            fnBeforeFrame();
        Step();
    }
}

void Test_World::Walk( Mireo_Dynamic_Object& xBody, const Mireo_Vector_3& xVelocity, float fSeconds )
{
    RunFor( fSeconds, [&] { xBody.SetDriveVelocity( xVelocity ); } );
    xBody.SetDriveVelocity( {} );
}

Test_World::Module& Test_World::GetOpenModule()
{
    return m_axModules.empty() ? m_axModules.emplace_back() : m_axModules.back();
}

Test_World& Test_World::AddSolid( const std::array<Mireo_Vector_3, 8>& axCorners, Test_Surface xSurface )
{
    for ( const auto& [iA, iB, iC, iD] : s_aaiSolidFaces )
    {
        // Of a ramp's corners some fall together.
        std::vector axFace = { axCorners[iA], axCorners[iB], axCorners[iC], axCorners[iD] };
        axFace.erase( std::unique( axFace.begin(), axFace.end() ), axFace.end() );
        if ( axFace.back() == axFace.front() )
            axFace.pop_back();
        if ( axFace.size() >= 3 )
            AddPolygon( axFace, xSurface );
    }
    return *this;
}
