#pragma once

// Chooses the music of a single player's mission by what happens in it: tension or battle when he is engaged, a sneaking piece
// behind a guard's back, a quiet phrase now and then. Each piece plays once, and none while another does. On the game's clock.

enum Tovak_Music_Kind
{
    TOVAK_MUSIC_ENGAGEMENT, // tension or battle
    TOVAK_MUSIC_PHRASE,
    TOVAK_MUSIC_SNEAK
};

// How well a quiet phrase would suit the players.
enum Tovak_Music_Lull
{
    TOVAK_LULL_NONE, // they have just fired, or have no enemies left
    TOVAK_LULL_ON_THE_MOVE,
    TOVAK_LULL_AT_REST
};

class Tovak_Music_System
{
public:
    // The looks at the world. Each walks all soldiers, and is taken a few times a second at most.
    struct Senses
    {
        float ( *m_pfnGetDangerLevel )();
        bool ( *m_pfnGetSneakOpportunity )();
        Tovak_Music_Lull ( *m_pfnGetLull )();
    };

    static void Reset(); // whenever a mission starts
    static void Update();
    static void Choose( int eMission, float fSeconds, const Senses& xSenses ); // what Update does, for the running game

    static bool HasDynamicMusic( int eMission );
    static void PlayRandomTrack( Tovak_Music_Kind eKind, int eMission, bool bBattle );

    // ---- Tovak_Music_System_Senses.cpp ----

    static float GetDangerLevel(); // 0 to 10; 0.55 for each enemy who fights a player
    static bool GetSneakOpportunity();
    static Tovak_Music_Lull GetLull();
};
