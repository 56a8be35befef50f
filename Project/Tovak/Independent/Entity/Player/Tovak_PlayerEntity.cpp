#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

void Tovak_PlayerEntity::UpdateCamera()
{
    MIREO_PENDING( "move the player's camera" );
}

void Tovak_PlayerEntity::SendCommands()
{
    MIREO_PENDING( "send the player's input to his server half" );
}

void Tovak_PlayerEntity::Render()
{
    MIREO_PENDING( "draw the player's HUD" );
}

Mireo_Vector_3 Tovak_PlayerEntity::GetPosition() const
{
    return MIREO_PENDING( "give the position of the player's body" );
}

Tovak_ClientEntity_Player* Tovak_PlayerEntity::GetClientEntity() const
{
    return MIREO_PENDING( "find the client player with this player's GUID" );
}

int Tovak_PlayerEntity::GetCameraIndex() const
{
    return MIREO_PENDING( "the engine camera that this player's camera system drives" );
}

Tovak_ConsoleMessage_System* Tovak_PlayerEntity::GetMessageConsole() const
{
    return MIREO_PENDING( "the console for this player's general messages" );
}
