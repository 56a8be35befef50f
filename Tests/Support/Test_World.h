#pragma once

// A tiny level of floors, boxes and ramps, with bodies in it. It is the engine's loaded level from Build until the object goes.
//
//     Test_World xWorld;
//     xWorld.AddFloor( -10, 10, -10, 10 ).AddBox( { 2, 4, -0.3f, 0, -5, 5 } ).Build();       // a kerb: up is -y
//     Mireo_Dynamic_Object& xMan = xWorld.AddSoldier( { 0, 0, 0 } );
//     xWorld.Walk( xMan, { 3, 0, 0 }, 1.0f );

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Rendering/Mireo_Env.h"
#include "Support/Test_Clock.h"
#include "Support/Test_Vectors.h"

#include <functional>
#include <vector>

struct Test_Surface
{
    uint16_t m_usFlags = 0;
    int16_t m_sMaterialID = MIREO_MATERIAL_NONE;
};

class Test_World
{
public:
    static constexpr float GRAVITY = 9.81f;
    // A module's box reaches so far above its polygons, for rays and cameras to start in.
    static constexpr float SKY_HEIGHT = 50.0f;

    Test_World();
    ~Test_World();
    Test_World( const Test_World& ) = delete;
    Test_World& operator=( const Test_World& ) = delete;

    // What follows goes into a new module; the first needs no call. All coordinates are the world's, wherever the module lies.
    Test_World& BeginModule( const Mireo_Vector_3& xPosition = {}, const Mireo_EnvModule& xRecord = {} );
    Test_World& LinkTo( std::vector<uint16_t> ausModules );

    // Three corners or four; it faces (B - A) x (C - A).
    Test_World& AddPolygon( const std::vector<Mireo_Vector_3>& axCorners, Test_Surface xSurface = {} );
    Test_World& AddFloor( float fMinX, float fMaxX, float fMinZ, float fMaxZ, float fY = 0.0f, Test_Surface xSurface = {} );
    // A wall is one quad that faces -x.
    Test_World& AddWall( float fX, float fMinZ, float fMaxZ, float fHeight, Test_Surface xSurface = {} );
    Test_World& AddBox( const Mireo_AABB& xBox, Test_Surface xSurface = {} );

    // Both rise along +x, from the bottom of the box to its top.
    Test_World& AddRamp( const Mireo_AABB& xBox, Test_Surface xSurface = {} );
    Test_World& AddStairs( const Mireo_AABB& xBox, int iSteps, Test_Surface xSurface = {} );

    void Build();

    // Without a shape a block is as large as a standing man. A soldier is put just clear of the ground that the position is on.
    Mireo_Dynamic_Object& AddBlock( MIREO_DYNAMIC_BLOCK_TYPE eType, const Mireo_Vector_3& xPosition,
                                    const Mireo_Collision_Object* pxShape = nullptr );
    Mireo_Dynamic_Object& AddSoldier( const Mireo_Vector_3& xPosition );

    // Frames of the engine's clock and of the dynamics, at m_iFramesPerSecond.
    void Step();
    void RunFor( float fSeconds, const std::function<void()>& fnBeforeFrame = {} );
    void Walk( Mireo_Dynamic_Object& xBody, const Mireo_Vector_3& xVelocity, float fSeconds ); // and stops

    int m_iFramesPerSecond = 60;

private:
    struct Module
    {
        Mireo_Vector_3 m_xPosition = {};
        Mireo_EnvModule m_xRecord = {};
        Mireo_CollisionGeometry m_xGeometry = {};
        std::vector<uint16_t> m_ausLinks = {};
    };

    Module& GetOpenModule();
    Test_World& AddSolid( const std::array<Mireo_Vector_3, 8>& axCorners, Test_Surface xSurface );

    Test_Clock m_xClock;
    std::vector<Module> m_axModules;
};
