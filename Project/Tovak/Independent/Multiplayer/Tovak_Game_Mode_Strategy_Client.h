#pragma once

// What a game mode means on every machine that plays it: who is a friend, where the compass points, what the player is told to
// do. This class's own answers are those of single player and co-operative play; each network mode overrides what it does
// otherwise. Tovak_Game_Client_Network::GetStrategy gives that of the running game.

#include "Core/Mireo_Types.h"
#include "Game/Tovak_Game_Types.h"

class Mireo_Message;
class Tovak_ClientEntity_Player;
struct Mireo_Vector_3;

class Tovak_Game_Mode_Strategy_Client
{
public:
    virtual ~Tovak_Game_Mode_Strategy_Client() = default;

    // A mode without one of its own is reported, and gets that of single player.
    static Tovak_Game_Mode_Strategy_Client& Get( Tovak_Game_Mode_Type eMode );

    virtual void Start() {}
    virtual void Update() {}                                                          // each frame of play
    virtual bool HandleMessage( const Mireo_Message& /*xMessage*/ ) { return false; } // true when it was the mode's own

    // The nearest team mates, unless the mode says otherwise. Gives how many, 0 to 2.
    virtual int GetMarkerPositions( const Tovak_ClientEntity_Player& xPlayer, Mireo_Vector_3& xFirst,
                                    Mireo_Vector_3& xSecond ) const;
    virtual const Mireo_UnicodeChar* GetObjectiveText() const { return nullptr; } // the first local player's
    virtual bool HasEscaped( const Tovak_ClientEntity_Player& /*xWatching*/ ) const { return false; }
    virtual bool IsInSecondRole( uint32_t /*uPlayer*/ ) const { return true; }
    virtual bool IsFriendly( const Tovak_ClientEntity_Player& /*xLocal*/, const Tovak_ClientEntity_Player& /*xOther*/ ) const
    {
        return true;
    }
};
