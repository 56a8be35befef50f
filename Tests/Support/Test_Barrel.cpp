/*
 * Moves a solid test object on the server and mirrors it on the client through real update
 * messages. Process shifts the server half and Update sends its record; the entity system's hook
 * leads an update to Create, which builds the client half and lets it read that same message.
 * Test_Barrels must exist before the first barrel, because it prepares the dynamics and sets the
 * hook.
 */
#include "Support/Test_Barrel.h"

#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Shapes/Mireo_Shape_System.h"

// Mireo_ServerEntity is a virtual base, so the most derived class initialises it, and a class
// derived from this one has to pass the GUID itself.
Test_ServerBarrel::Test_ServerBarrel( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xVelocity )
    : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ), m_xVelocity( xVelocity )
{
    m_usClassification = MireoEntityClass_StaticObject;
    SetObjectFlag( OBJECT_SOLID, true );
    SetHealth( 100.0f );
    // Fills m_pxDynamicObject, so the position can be set only afterwards.
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_EXTERNAL );
    m_pxDynamicObject->SetPosition( xPosition );
}

void Test_ServerBarrel::Process()
{
    Mireo_ServerEntity_PhysicalObject::Process();
    m_pxDynamicObject->SetPosition( GetPosition() + m_xVelocity * Mireo_Timers::GetGameFrameTime() );
}

void Test_ServerBarrel::Update()
{
    // The classification travels as the sub ID, by which Create knows a barrel.
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, FillClientUpdate(), m_usClassification ) );
}

bool Test_ClientBarrel::Create( const Mireo_Message* pxMessage )
{
    if ( pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE || pxMessage->GetSubID() != MireoEntityClass_StaticObject )
        return false;
    return ( new Test_ClientBarrel )->HandleMessage( pxMessage );
}

Test_ClientBarrel* Test_ClientBarrel::Find( uint32_t uGuid )
{
    // The cast also gives null for an entity of another class.
    return dynamic_cast<Test_ClientBarrel*>( Mireo_Entity_System::FindClientEntity( uGuid ) );
}

bool Test_ClientBarrel::HandleMessage( const Mireo_Message* pxMessage )
{
    // The second base sees just what the first one declines.
    return Mireo_ClientEntity_StaticObject::HandleMessage( pxMessage ) ||
           Mireo_ClientEntity_PhysicalObject::HandleMessage( pxMessage );
}

void Test_ClientBarrel::OnDestroyed()
{
    ++m_iTimesDestroyed;
    Mireo_ClientEntity_StaticObject::OnDestroyed();
}

Test_Barrels::Test_Barrels()
{
    Mireo_Dynamics_System::Initialise();
    Mireo_Dynamic_Extents::SetHandler( []( int, uint32_t, uint32_t ) { return Mireo_Dynamic_Extents::GetDefault(); } );
    // Replaces the whole struct, so other hooks set earlier go back to their defaults.
    Mireo_Entity_System::s_xProjectHooks = { .m_pfnCreateClientEntity = Test_ClientBarrel::Create };
}

Test_Barrels::~Test_Barrels()
{
    // Entities go first, since barrels hold blocks of the dynamics system that is set up anew
    // below.
    Mireo_Entity_System::Reset();
    Mireo_Shape_System::Reset();
    Mireo_Dynamic_Extents::SetHandler( nullptr );
    Mireo_Dynamics_System::Initialise();
}

Mireo_Shape& Test_Barrels::AddShape( uint32_t uHashID, uint32_t uFragmentKey )
{
    Mireo_CollisionMesh xMesh;
    xMesh.Create( { { { -1, -1, 0 }, { -1, 1, 0 }, { 1, 1, 0 }, { 1, -1, 0 } }, { { 0, 1, 2, 3 } }, {}, {} } );

    std::vector<uint8_t> aucRecord;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucRecord );
    xWriter.Write( uHashID );
    // The flags announce which parts follow, and the reader expects them in this order: mesh, then
    // fragment key.
    xWriter.Write<uint32_t>( Mireo_Shape::RECORD_LOS_MESH | Mireo_Shape::RECORD_FRAGMENT_KEY );
    xMesh.Write( xWriter );
    xWriter.Write( uFragmentKey );

    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    return *Mireo_Shape_System::AddShape( std::make_unique<Mireo_Shape>( xReader ) );
}
