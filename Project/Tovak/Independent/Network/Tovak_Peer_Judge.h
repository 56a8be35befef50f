#pragma once

// Judges what a player's machine says that he has done: could he have done it from where he stands? His machine shows his deeds
// at once, among others whom it sees a little late, and a bad line brings the news of them later still and several together. So
// what he does counts when it fits any moment of the last seconds. The body of each player on the server has one of these; the
// players of this machine are not doubted.

#include "Core/Mireo_Maths.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>

class Tovak_Weapon;
struct Tovak_LOS_BulletHit;
struct Tovak_Weapon_Message;

class Tovak_Peer_Judge
{
public:
    explicit Tovak_Peer_Judge( uint32_t uPlayer ) : m_uPlayer( uPlayer ) {}

    void Update( const Mireo_Vector_3& xFeet ); // every frame

    // A refusal is reported. The time is that of his guns: seconds of his game.
    bool MayFire( const Tovak_Weapon_Message& xShot, const Tovak_Weapon& xWeapon, float fFireTime ); // counts the shot
    bool MayReach( const Mireo_Vector_3& xPlace ) const; // with a thing that leaves his hands
    bool WasNear( const Mireo_Vector_3& xPlace ) const;  // the same, without a report

private:
    static constexpr int PLACES = 32;

    // What he has reported of one weapon. The times are those of the last shot, or earlier by as much as the next may come too
    // soon.
    struct Shots
    {
        int m_iTime = -60000; // by our clock, in milliseconds
        float m_fFireTime = -Mireo_Maths::LargeFloat;
        int m_iRoundsLeft = 0;
    };

    bool IsDoubted() const;
    bool CanHit( const Tovak_Weapon_Message& xShot, const Tovak_LOS_BulletHit& xHit ) const;
    bool TakeTime( const Tovak_Weapon& xWeapon, float fFireTime );
    int GetLongestDelay() const; // of his messages, in milliseconds

    const uint32_t m_uPlayer;
    std::array<Mireo_Vector_3, PLACES> m_axPlaces = {}; // of his chest, a ring
    int m_iNumPlaces = 0;                               // ever noted
    int m_iLastNoteTime = 0;                            // milliseconds, as the next

    uint32_t m_uMessagesHeard = 0;
    int m_iLastHeardTime = 0;
    int m_iSilence = 0; // the longest of late

    std::array<Shots, TOVAK_NUMBER_OF_ITEM_TYPES> m_axShots;
};
