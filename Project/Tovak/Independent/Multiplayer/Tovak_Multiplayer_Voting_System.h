#pragma once

// Votes to change the map or to remove a player.

class Tovak_Multiplayer_Voting_System
{
public:
    static void Reset();
    static void RemoveAllVotes();
};
