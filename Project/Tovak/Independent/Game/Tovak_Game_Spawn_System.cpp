#include "Game/Tovak_Game_Spawn_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Game_Spawn_System::Reset()
{
    MIREO_PENDING( "reset" );
}

void Tovak_Game_Spawn_System::SetRespawnTime( float )
{
    MIREO_PENDING( "set respawn time" );
}

float Tovak_Game_Spawn_System::GetRespawnTime()
{
    return MIREO_PENDING( "get respawn time" );
}

bool Tovak_Game_Spawn_System::CanRespawn( const Tovak_ServerEntity_Actor& )
{
    return MIREO_PENDING( "can respawn" );
}

Tovak_ServerEntity_SpawnPoint* Tovak_Game_Spawn_System::ChooseSpawnPointForActor( const Tovak_ServerEntity_Actor& )
{
    return MIREO_PENDING( "choose spawn point for actor" );
}

bool Tovak_Game_Spawn_System::SpawnActor( Tovak_ServerEntity_Actor&, bool )
{
    return MIREO_PENDING( "spawn actor" );
}

Tovak_ServerEntity_SpawnPoint* Tovak_Game_Spawn_System::ChooseSpawnPoint()
{
    return MIREO_PENDING( "choose spawn point" );
}

bool Tovak_Game_Spawn_System::AreSpawnEnemies( const Tovak_ServerEntity_Actor*, const Tovak_ServerEntity_Actor* )
{
    return MIREO_PENDING( "are spawn enemies" );
}
