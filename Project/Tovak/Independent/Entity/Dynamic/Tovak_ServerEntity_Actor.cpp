#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

#include "Dynamics/Mireo_Dynamic_Object.h"

Tovak_ServerEntity_Actor::Tovak_ServerEntity_Actor()
{
    s_xGameActorList.Add( this );
}

Tovak_ServerEntity_Actor::~Tovak_ServerEntity_Actor()
{
    s_xGameActorList.Remove( this );
}

const Mireo_Vector_3& Tovak_ServerEntity_Actor::GetDynamicVelocity() const
{
    return m_pxDynamicObject->GetVelocity();
}

const Mireo_Vector_3& Tovak_ServerEntity_Actor::GetDynamicsVelocity() const
{
    return m_pxDynamicObject->GetDriveVelocity();
}

void Tovak_ServerEntity_Actor::ClearPatrolPoints()
{
    MIREO_PENDING( "actor: ClearPatrolPoints" );
}

void Tovak_ServerEntity_Actor::WidenSphereToPatrolPoints()
{
    MIREO_PENDING( "actor: WidenSphereToPatrolPoints" );
}

void Tovak_ServerEntity_Actor::SetAccuracyType( int )
{
    MIREO_PENDING( "actor: SetAccuracyType" );
}

void Tovak_ServerEntity_Actor::SetMissedShotPercent( Tovak_MissedShotRange, int )
{
    MIREO_PENDING( "actor: SetMissedShotPercent" );
}

void Tovak_ServerEntity_Actor::Process()
{
    MIREO_PENDING( "actor: Process" );
}

bool Tovak_ServerEntity_Actor::HandleMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "actor: HandleMessage" );
}

void Tovak_ServerEntity_Actor::ApplyAIModifiers( const Tovak_Message_ModifyAI& )
{
    MIREO_PENDING( "actor: ApplyAIModifiers" );
}

void Tovak_ServerEntity_Actor::SendActorUpdate() const
{
    MIREO_PENDING( "actor: SendActorUpdate" );
}

void Tovak_ServerEntity_Actor::SetWeaponTarget( uint32_t )
{
    MIREO_PENDING( "actor: SetWeaponTarget" );
}

void Tovak_ServerEntity_Actor::ApplyToDynamicObject( const Mireo_Vector_3& )
{
    MIREO_PENDING( "actor: ApplyToDynamicObject" );
}

bool Tovak_ServerEntity_Actor::SetLockingGuid( uint32_t )
{
    return MIREO_PENDING( "actor: SetLockingGuid" );
}

uint32_t Tovak_ServerEntity_Actor::GetTargetGuid() const
{
    return MIREO_PENDING( "actor: GetTargetGuid" );
}

Mireo_Vector_3 Tovak_ServerEntity_Actor::GetTargetPosition() const
{
    return MIREO_PENDING( "actor: GetTargetPosition" );
}

Mireo_Vector_3 Tovak_ServerEntity_Actor::GetHeadPosition() const
{
    return MIREO_PENDING( "actor: GetHeadPosition" );
}

bool Tovak_ServerEntity_Actor::GetMuzzlePointFromClient( Mireo_Vector_3&, Mireo_Matrix_3x3*, int ) const
{
    return MIREO_PENDING( "actor: GetMuzzlePointFromClient" );
}

int Tovak_ServerEntity_Actor::GetNavigationNode() const
{
    return MIREO_PENDING( "actor: GetNavigationNode" );
}

int Tovak_ServerEntity_Actor::GetRunSpeedForDifficulty() const
{
    return MIREO_PENDING( "actor: GetRunSpeedForDifficulty" );
}

bool Tovak_ServerEntity_Actor::IsInSphereOfInfluence( const Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "actor: IsInSphereOfInfluence" );
}

float Tovak_ServerEntity_Actor::GetRoomInSphereOfInfluence() const
{
    return MIREO_PENDING( "actor: GetRoomInSphereOfInfluence" );
}

void Tovak_ServerEntity_Actor::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "actor: Fields" );
}

void Tovak_ServerEntity_Actor::PackedFields( Mireo_RecordCursor&, int& )
{
    MIREO_PENDING( "actor: PackedFields" );
}

void Tovak_ServerEntity_Actor::OldFields( Mireo_RecordCursor&, uint32_t, int& )
{
    MIREO_PENDING( "actor: OldFields" );
}

void Tovak_ServerEntity_Actor::AnimField( Mireo_RecordCursor&, int& ) const
{
    MIREO_PENDING( "actor: AnimField" );
}

void Tovak_ServerEntity_Actor::PatrolFields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "actor: PatrolFields" );
}

void Tovak_ServerEntity_Actor::PatrolPointFields( Mireo_RecordCursor&, Tovak_PatrolPoint& ) const
{
    MIREO_PENDING( "actor: PatrolPointFields" );
}

void Tovak_ServerEntity_Actor::WeaponSystemFields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "actor: WeaponSystemFields" );
}

void Tovak_ServerEntity_Actor::AISystemFields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "actor: AISystemFields" );
}

void Tovak_ServerEntity_Actor::CheckTuningAsRead()
{
    MIREO_PENDING( "actor: CheckTuningAsRead" );
}

void Tovak_ServerEntity_Actor::UpdateDeadTime( float )
{
    MIREO_PENDING( "actor: UpdateDeadTime" );
}

void Tovak_ServerEntity_Actor::ChangeSphereOfInfluence( const Tovak_Message_ModifyAI& )
{
    MIREO_PENDING( "actor: ChangeSphereOfInfluence" );
}

void Tovak_ServerEntity_Actor::ChangeItems( const Tovak_Message_ModifyAI& )
{
    MIREO_PENDING( "actor: ChangeItems" );
}
