#pragma once

// What the server half of a person, vehicle or gun nest tells its client halves, and what level events tell it.

#include "Animation/Tovak_AnimStates.h"
#include "Entity/Tovak_Message_PhysicalObject.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ClientEntity_Actor;
class Tovak_ServerEntity_Actor;

// The animations asked of a body. The requested one travels only while the other two are empty.
struct Tovak_ActorAnims
{
    uint32_t Pack() const;
    static Tovak_ActorAnims Unpack( uint32_t uWord ); // what is no human's state becomes none
    bool operator==( const Tovak_ActorAnims& ) const = default;

    int m_eDeath = TOVAK_ANIM_NULL;
    int m_eRequested = TOVAK_ANIM_NULL;
    int m_ePuppet = TOVAK_ANIM_NULL;
    bool m_bAttached = false; // a director leads him
};

// The first member of the record of every actor.
struct Tovak_Message_Actor
{
    static Tovak_Message_Actor Pack( const Tovak_ServerEntity_Actor& xActor );
    void Apply( Tovak_ClientEntity_Actor& xActor, float fTime ) const;

    static constexpr uint32_t GetNumFields() { return Tovak_Message_PhysicalObject::GetNumFields() + 2; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_PhysicalObject m_xObject;
    uint32_t m_uAnims = 0; // Tovak_ActorAnims
    uint32_t m_uSound = 0; // 22 bits of id, 10 of volume; played with every record that has one
};
static_assert( sizeof( Tovak_Message_Actor ) == 64 );

// TOVAK_MSG_MODIFY_AI. Numbers are added to what he has. As it is made, it only sets his delays to normal.
struct Tovak_Message_ModifyAI
{
    enum Switch : int32_t
    {
        SWITCH_OFF = -1,
        SWITCH_KEEP = 0,
        SWITCH_ON = 1
    };

    void Fields( Mireo_RecordCursor& xRecord );

    float m_fAggression = 0.0f;
    float m_fSphereRadius = 0.0f;
    int32_t m_iAccuracyType = 0;
    float m_fRunSpeed = 0.0f;
    float m_fViewRange = 0.0f;
    float m_fHearingRange = 0.0f;
    float m_afMissedShotPercent[4] = {};
    Switch m_eNoChase = SWITCH_KEEP;
    Switch m_eEventSwitch = SWITCH_KEEP;
    float m_fSkill = 0.0f;
    float m_fHealth = 0.0f;
    float m_fDelayScale = 1.0f; // the new one
    int32_t m_aiItems[TOVAK_ITEM_TYPES_IN_RECORDS] = {}; // by type
    Mireo_Vector_3 m_xSphereCentre = {};
    bool m_bSetSphere = false; // centre and radius are the new ones
};
