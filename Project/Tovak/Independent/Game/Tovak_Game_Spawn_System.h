#pragma once

// Where an actor enters the level. In a local game at the usable spawn point with the lowest order number; in a network game at
// one that is drawn by lot, more likely the farther it is from his enemies and their view. Only the server spawns, but any
// machine may ask for a viewpoint. Main thread only.

class Tovak_ServerEntity_Actor;
class Tovak_ServerEntity_SpawnPoint;

class Tovak_Game_Spawn_System
{
public:
    static void Reset(); // when a game starts

    static void SetRespawnTime( float fSeconds ); // at least 2
    static float GetRespawnTime();
    static bool CanRespawn( const Tovak_ServerEntity_Actor& xActor ); // never in a local game

    static Tovak_ServerEntity_SpawnPoint* ChooseSpawnPointForActor( const Tovak_ServerEntity_Actor& xActor ); // or null

    // Puts him there, or else at the first free start position of the level. False: he stays where he is.
    static bool SpawnActor( Tovak_ServerEntity_Actor& xActor, bool bAllowStartPositions );

    // Where a player looks from who has no body yet; it changes every few seconds. Null in a level without such points.
    static Tovak_ServerEntity_SpawnPoint* ChooseSpawnPoint();

    static bool AreSpawnEnemies( const Tovak_ServerEntity_Actor* pxA, const Tovak_ServerEntity_Actor* pxB );
};
