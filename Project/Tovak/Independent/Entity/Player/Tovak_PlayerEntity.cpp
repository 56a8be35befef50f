#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

Tovak_PlayerEntity::Tovak_PlayerEntity( int iLocalIndex ) : m_iLocalIndex( iLocalIndex ) {}

Tovak_PlayerEntity::~Tovak_PlayerEntity()
{
    --s_iNumberOfPlayerEntities;
}

bool Tovak_PlayerEntity::HandleMessage( const Mireo_Message* pxMessage )
{
    return Mireo_NetworkedObject::HandleMessage( pxMessage );
}

void Tovak_PlayerEntity::Restart()
{
    MIREO_PENDING( "the local player: Restart" );
}

void Tovak_PlayerEntity::Release()
{
    MIREO_PENDING( "the local player: Release" );
}

Tovak_PlayerEntity* Tovak_PlayerEntity::LoadFromChunk( uint32_t, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "the local player: LoadFromChunk" );
}

void Tovak_PlayerEntity::PrepareToSave()
{
    MIREO_PENDING( "the local player: PrepareToSave" );
}

void Tovak_PlayerEntity::WriteEntityRecord( Mireo_ChunkWriter& )
{
    MIREO_PENDING( "the local player: WriteEntityRecord" );
}

uint32_t Tovak_PlayerEntity::GetChunkSize()
{
    return MIREO_PENDING( "the local player: GetChunkSize" );
}

void Tovak_PlayerEntity::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "the local player: Fields" );
}

void Tovak_PlayerEntity::Process()
{
    MIREO_PENDING( "the local player: Process" );
}

void Tovak_PlayerEntity::SendCommands()
{
    MIREO_PENDING( "the local player: SendCommands" );
}

void Tovak_PlayerEntity::Render()
{
    MIREO_PENDING( "the local player: Render" );
}

void Tovak_PlayerEntity::SetPositionAndOrientation( const Mireo_Vector_3&, const Mireo_Matrix_3x3& )
{
    MIREO_PENDING( "the local player: SetPositionAndOrientation" );
}

void Tovak_PlayerEntity::SetMultiplayerState( Tovak_MultiplayerPlayerState )
{
    MIREO_PENDING( "the local player: SetMultiplayerState" );
}

void Tovak_PlayerEntity::SetHoldBreath( bool )
{
    MIREO_PENDING( "the local player: SetHoldBreath" );
}

void Tovak_PlayerEntity::SetHudIcon( bool, bool )
{
    MIREO_PENDING( "the local player: SetHudIcon" );
}

void Tovak_PlayerEntity::ToggleFlag( TovakHiddenMode )
{
    MIREO_PENDING( "the local player: ToggleFlag" );
}

void Tovak_PlayerEntity::SendHiddenModes() const
{
    MIREO_PENDING( "the local player: SendHiddenModes" );
}

void Tovak_PlayerEntity::AddHitIndicator( const Tovak_ImpactData&, bool )
{
    MIREO_PENDING( "the local player: AddHitIndicator" );
}

void Tovak_PlayerEntity::AddHitIndicatorAndSound( const Tovak_ImpactData&, bool, bool )
{
    MIREO_PENDING( "the local player: AddHitIndicatorAndSound" );
}

void Tovak_PlayerEntity::PutAwayHeldItem()
{
    MIREO_PENDING( "the local player: PutAwayHeldItem" );
}

void Tovak_PlayerEntity::PutAwayHeldItemAndQueue( Tovak_Item_Type )
{
    MIREO_PENDING( "the local player: PutAwayHeldItemAndQueue" );
}

void Tovak_PlayerEntity::DropSlungWeapon( Tovak_Item_Type )
{
    MIREO_PENDING( "the local player: DropSlungWeapon" );
}

Tovak_ClientEntity_Player* Tovak_PlayerEntity::GetClientEntity() const
{
    return MIREO_PENDING( "the local player: GetClientEntity" );
}

Tovak_ConsoleMessage_System* Tovak_PlayerEntity::GetMessageConsole() const
{
    return MIREO_PENDING( "the local player: GetMessageConsole" );
}

bool Tovak_PlayerEntity::IsCarryingCorpse() const
{
    return MIREO_PENDING( "the local player: IsCarryingCorpse" );
}

bool Tovak_PlayerEntity::IsBusy() const
{
    return MIREO_PENDING( "the local player: IsBusy" );
}

TovakCameraMode Tovak_PlayerEntity::GetCameraMode() const
{
    return MIREO_PENDING( "the local player: GetCameraMode" );
}

float Tovak_PlayerEntity::GetZoomFactor() const
{
    return MIREO_PENDING( "the local player: GetZoomFactor" );
}

Tovak_Item_Type Tovak_PlayerEntity::GetScopedRifleType() const
{
    return MIREO_PENDING( "the local player: GetScopedRifleType" );
}

uint32_t Tovak_PlayerEntity::GetTargetGuid() const
{
    return MIREO_PENDING( "the local player: GetTargetGuid" );
}

float Tovak_PlayerEntity::GetCrosshairSpread() const
{
    return MIREO_PENDING( "the local player: GetCrosshairSpread" );
}
