#pragma once

// A whole pair of physical halves. The server half is solid, has 100 health and the default box, and slides at a steady speed; it
// sends the engine's own update record. Test_Barrels sets up what they need.

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Object/Mireo_ClientEntity_StaticObject.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"
#include "Support/Test_EntityWorld.h"

class Mireo_Shape;

class Test_ServerBarrel : public virtual Mireo_ServerEntity_PhysicalObject
{
public:
    explicit Test_ServerBarrel( const Mireo_Vector_3& xPosition = {}, const Mireo_Vector_3& xVelocity = {} );

    void Process() override;
    void Update() override;

    Mireo_Vector_3 m_xVelocity; // units a second
};

class Test_ClientBarrel : public Mireo_ClientEntity_StaticObject
{
public:
    static bool Create( const Mireo_Message* pxMessage ); // false for any message but a barrel's update
    static Test_ClientBarrel* Find( uint32_t uGuid );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    int m_iTimesDestroyed = 0;
    std::vector<float> m_afOtherHealthChanges;

protected:
    void OnDestroyed() override;
    void OnHealthChanged( float fHealth ) override { m_afOtherHealthChanges.push_back( fHealth ); }
};

// Turns the Test_EntityWorld that exists into a game of barrels, and deletes all entities when it goes.
class Test_Barrels
{
public:
    Test_Barrels();
    ~Test_Barrels();
    Test_Barrels( const Test_Barrels& ) = delete;
    Test_Barrels& operator=( const Test_Barrels& ) = delete;

    // Rays hit it as a square that faces -z, from -1 to 1 on x and y. It is not drawn.
    static Mireo_Shape& AddShape( uint32_t uHashID, uint32_t uFragmentKey = 0 );
};
