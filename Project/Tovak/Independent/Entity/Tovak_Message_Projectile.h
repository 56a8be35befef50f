/*
 * Lays out the update records of two kinds of loose object. A projectile's record starts with the
 * whole physical object record and adds velocity and owner. A dropped object's is smaller and
 * carries only turn, place and one state byte. GetNumFields counts what RegisterFields registers,
 * so the two must change together.
 */
#pragma once

// What the server halves of projectiles and dropped objects tell their client halves: MIREO_MSG_CLIENTUPDATE.

#include "Entity/Tovak_Message_PhysicalObject.h"

class Tovak_ServerEntity_ProjectileObject;

struct Tovak_Message_Projectile
{
    static Tovak_Message_Projectile Pack( const Tovak_ServerEntity_ProjectileObject& xProjectile );

    static constexpr uint32_t GetNumFields() { return Tovak_Message_PhysicalObject::GetNumFields() + 2; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_PhysicalObject m_xObject;
    Mireo_Vector_3 m_xVelocity = {};
    uint8_t m_ucOwner = 0; // counted from MIREO_GUID_UNREGISTERED: only players fit
    uint8_t m_aucUnused[3] = {};
};
// 56 bytes of object, 12 of velocity, the owner and three spare bytes.
static_assert( sizeof( Tovak_Message_Projectile ) == 72 );

struct Tovak_Message_DroppedObject
{
    bool IsSound() const { return Mireo_Message_PhysicalObject_Update{ m_xOrientation, m_xPosition }.IsSound(); }

    static constexpr uint32_t GetNumFields() { return 3; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
    Mireo_Vector_3 m_xPosition = {};
    uint8_t m_ucInactive = 0;
    uint8_t m_aucUnused[3] = {};
};
static_assert( sizeof( Tovak_Message_DroppedObject ) == 32 );
