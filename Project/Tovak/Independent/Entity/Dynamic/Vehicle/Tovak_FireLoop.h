#pragma once

// The sound of a pistol or an automatic weapon that keeps firing. The shots of a local player, and of any pistol, sound as they
// are fired; for all others the loop goes on by itself at the weapon's rate, until it is stopped or a second passes without news.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ClientEntity_Actor;

class Tovak_FireLoop
{
public:
    explicit Tovak_FireLoop( const Tovak_ClientEntity_Actor& xOwner ) : m_xOwner( xOwner ) {}
    ~Tovak_FireLoop();
    Tovak_FireLoop( const Tovak_FireLoop& ) = delete;
    Tovak_FireLoop& operator=( const Tovak_FireLoop& ) = delete;

    // Both ignore what is older than the last start or stop.
    void Start( int eWeaponType, int iMuzzle, const Mireo_Vector_3& xMuzzle, float fTime );
    void Stop( float fTime );

    void Update();

    int GetWeaponType() const { return m_eWeaponType; } // TOVAK_ITEM_NULL: it is silent

private:
    bool GoesOnByItself() const;
    void PlayShot( const Mireo_Vector_3& xMuzzle );

    const Tovak_ClientEntity_Actor& m_xOwner;
    float m_fTime = 0.0f;
    int m_iSound = MIREO_INVALID_HANDLE;
    int m_eWeaponType = TOVAK_ITEM_NULL;
    int m_iMuzzle = 0;
    float m_fPitch = 1.0f;
    float m_fVolume = 1.0f;
    float m_fTimeSinceNotified = 0.0f;
    float m_fTimeToNextShot = 0.0f;
};
