#pragma once

// Judges what a player's machine says that he has done: could he have done it from where he stands? His machine shows his deeds
// at once, among others whom it sees a little late, and a bad line brings the news of them later still and several together. So
// what he does counts when it fits any moment of the last seconds. The body of each player on the server has one of these; the
// players of this machine are not doubted.

#include "Core/Mireo_Maths.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>

class Tovak_Weapon;
struct Tovak_Weapon_Message;

class Tovak_Peer_Judge
{
public:
    explicit Tovak_Peer_Judge( uint32_t uPlayer ) : m_uPlayer( uPlayer ) {}

    void Update( const Mireo_Vector_3& xFeet ); // every frame

    // A refusal is reported.
    bool MayFire( const Tovak_Weapon_Message& xShot, const Tovak_Weapon& xWeapon, float fSentTime ); // counts the shot
    bool MayReach( const Mireo_Vector_3& xPlace ) const; // with a thing that leaves his hands
    static bool MayVote( uint32_t uPlayer );

private:
    static constexpr int PLACES = 32;

    bool IsDoubted() const;
    bool WasNear( const Mireo_Vector_3& xPlace ) const;
    bool TakeTime( const Tovak_Weapon& xWeapon, float fSentTime );

    const uint32_t m_uPlayer;
    std::array<Mireo_Vector_3, PLACES> m_axPlaces = {}; // of his chest, a ring
    int m_iNumPlaces = 0;                               // ever noted
    int m_iLastNoteTime = 0;                            // milliseconds, as the next

    // By the shots that he has reported, when he can fire the next: by his clock, and by ours in milliseconds.
    float m_fNextShot = 0.0f;
    int m_iNextShot = 0;
    std::array<uint8_t, TOVAK_NUMBER_OF_ITEM_TYPES> m_aucRounds = {}; // that each gun can have left before he must reload it
};
