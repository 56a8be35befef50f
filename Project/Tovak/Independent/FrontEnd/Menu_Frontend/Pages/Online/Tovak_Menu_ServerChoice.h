#pragma once

// The game that the player is about to join: from the browser's list into the layer's options. For the pages that list games.

class Tovak_Menu_ServerChoice
{
public:
    static bool IsKnownGame( int iServer ); // what a server says of itself may be wrong, or of a newer game
    static void Choose( int iServer );
    static void Forget();
};
