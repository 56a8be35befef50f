#pragma once

// The server human's half of what he wears: kit drawn by lot for his army and rank, and the weapons that he holds but hasn't in
// his hands. It is sent to his client half when it changes, and once a second.

#include "Weapons/Tovak_Attachment.h"

class Mireo_RecordCursor;
class Tovak_ServerEntity_Human;
class Tovak_Weapon_System;

class Tovak_Attachment_Server : public Tovak_Attachment
{
public:
    static constexpr int NUM_RANDOM_POINTS = 4; // head, pack and the two pouches

    explicit Tovak_Attachment_Server( uint32_t uOwner ) : Tovak_Attachment( uOwner ) {}

    void Fields( Mireo_RecordCursor& xRecord );

    // After his record has been read. Without bApply he keeps the kit that he has; either way he holds a helmet if he wears one.
    void RandomiseAttachments( bool bApply );

    // Every frame. While initialising, nothing is sent.
    void UpdateWeaponAttachments( Tovak_ServerEntity_Human& xHuman, bool bInitialising = false, bool bNoTimer = false );

    // What is out of range is reported.
    void SetPoint( int iPoint, uint32_t uModel );
    void SetEyeColour( int iEye, int iColour );
    void SetGorePoint( int iGorePoint );
    void ClearGorePoints();
    void MarkChanged() { m_bChanged = true; }

    bool GetRandomFlag( int iPoint ) const { return m_abRandom[iPoint]; }

private:
    void UnpackBits( uint32_t uBits, uint16_t usVersion );
    uint32_t PackBits() const;
    void ShowWeapons( const Tovak_Weapon_System& xWeapons );
    void ShowHelmet( const Tovak_Weapon_System& xWeapons );
    void Send( const Tovak_ServerEntity_Human& xHuman );

    std::array<bool, NUM_RANDOM_POINTS> m_abRandom = { true, true, true, true };
    bool m_bChanged = true;
    float m_fResendTimer = 0.0f; // seconds left
};
