#pragma once

// The smallest whole pair of entity halves. The server half slides at a steady speed, is saved, and sends all that can be seen of
// it in every Update; the client half is made by the first of those. Test_EntityWorld installs the hooks.

#include "Entity/Mireo_Entity_Renderable.h"
#include "Entity/Mireo_Entity_System.h"

inline constexpr uint16_t TestEntityClass_Crate = MireoEntityClass_FirstOfProject + 0x5C; // the last that can travel

struct Test_CrateUpdate
{
    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
    Mireo_Vector_3 m_xPosition = {};
    float m_fHealth = 100.0f;
};
static_assert( sizeof( Test_CrateUpdate ) == 32 );

class Test_ServerCrate : public virtual Mireo_ServerEntity
{
public:
    explicit Test_ServerCrate( uint32_t uGuid = MIREO_GUID_UNREGISTERED );
    static bool Create( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord ); // false for other classes
    static Test_ServerCrate* Find( uint32_t uGuid );

    void Process() override;
    void Update() override;

    Test_CrateUpdate m_xState;
    Mireo_Vector_3 m_xVelocity = {}; // units a second
    int m_iUpdatesSent = 0;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};

class Test_ClientCrate : public Mireo_Entity_Renderable
{
public:
    Test_ClientCrate() { m_usClassification = TestEntityClass_Crate; }
    static bool Create( const Mireo_Message* pxMessage ); // false for any message but a crate's update
    static Test_ClientCrate* Find( uint32_t uGuid );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Render() override { ++m_iTimesRendered; }

    Test_CrateUpdate m_xState; // as last received
    int m_iUpdatesReceived = 0;
    int m_iTimesRendered = 0;
};

// Those of a game that has nothing but crates.
Mireo_ProjectEntityHooks Test_GetCrateHooks();
