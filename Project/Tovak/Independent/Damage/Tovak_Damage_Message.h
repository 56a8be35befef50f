#pragma once

// The record of one hit, and its way from the server's damage system to the clients.

#include "Animation/Tovak_Attachment_Type.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Weapons/Tovak_Item_Type.h"

class Mireo_BitPacker;
class Mireo_BitUnpacker;
class Mireo_Message;
class Mireo_RecordCursor;

// They reach peers.
enum Tovak_ImpactFlag : uint16_t
{
    TOVAK_IMPACT_BULLET = 0x1,
    TOVAK_IMPACT_PROJECTILE = 0x2,
    TOVAK_IMPACT_AREA = 0x4,
    TOVAK_IMPACT_KNIFE = 0x8,
    TOVAK_IMPACT_QUIET = 0x10, // the AI doesn't hear it
    TOVAK_IMPACT_HEAD_SHOT = 0x20,
    TOVAK_IMPACT_MISSED = 0x40,
    TOVAK_IMPACT_FIRE = 0x80,
    TOVAK_IMPACT_BUILDING_BLAST = 0x100,
    TOVAK_IMPACT_KILL_OUTRIGHT = 0x200,
    TOVAK_IMPACT_SCOPED = 0x400,
    TOVAK_IMPACT_ALWAYS_AUDIBLE = 0x800,
    TOVAK_IMPACT_NO_FRIENDLY_SCALE = 0x1000,
    TOVAK_IMPACT_FIRST_OF_BULLET = 0x2000, // the client shows a remote shooter's shot
    TOVAK_IMPACT_KILLING = 0x4000,
    TOVAK_IMPACT_NO_DECAL = 0x8000
};

struct Tovak_ImpactData
{
    void Fields( Mireo_RecordCursor& xRecord );

    bool HasFlag( Tovak_ImpactFlag eFlag ) const { return m_usFlags & eFlag; }

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = {};
    Mireo_Vector_3 m_xNormal = {}; // may be zero
    float m_fDamage = 0.0f;
    uint32_t m_uAttacker = MIREO_GUID_UNREGISTERED;
    uint16_t m_usFlags = 0;
    int16_t m_sBone = -1;
    Tovak_Attachment_Type m_eAttachment = TOVAK_ATTACHMENT_NULL;
    uint8_t m_ucMaterial = 0;
    Tovak_Item_Type m_eWeaponType = TOVAK_ITEM_NULL;
};

// TOVAK_MSG_IMPACT, while no other machine is connected; else it is packed.
struct Tovak_Damage_Message
{
    void Fields( Mireo_RecordCursor& xRecord );

    static bool ReadImpact( const Mireo_Message& xMessage, Tovak_ImpactData& xImpact ); // either form; false for a damaged one

    // The packed form. What lies beyond its ranges is brought to their ends: 512 m across, 32 m up and down, a damage of 127.
    static void Encode( const Tovak_ImpactData& xImpact, Mireo_BitPacker& xPacker );
    static Tovak_ImpactData Decode( Mireo_BitUnpacker& xUnpacker );

    // With the first hit of a bullet, the shot of a player who plays elsewhere. Every receiver calls it, before its OnDamage.
    static void ShowRemoteShot( const Tovak_ImpactData& xImpact );
    static void ShowImpact( const Tovak_ImpactData& xImpact ); // dust, bullet hole and sound

    Tovak_ImpactData m_xImpact;
    uint32_t m_uExceptForPlayer = MIREO_GUID_UNREGISTERED;
};

// The templates of the marks that damage leaves. They reach peers.
enum Tovak_Decal_Kind : int32_t
{
    TOVAK_DECAL_BULLET_HOLE,
    TOVAK_DECAL_SCORCH,
    TOVAK_DECAL_LARGE_SCORCH,
    TOVAK_DECAL_BLOOD,
    TOVAK_NUM_DECAL_KINDS = 11
};

// TOVAK_MSG_DECAL
struct Tovak_Message_Decal
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xNormal = {};
    Tovak_Decal_Kind m_eKind = TOVAK_DECAL_BULLET_HOLE;
};

// TOVAK_MSG_EXPLOSION
struct Tovak_Message_Explosion
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xPosition = {};
    float m_fRadius = 0.0f; // only carried
    int32_t m_iKind = 0;    // the effect's template
};

// TOVAK_MSG_ITEM_SHOT_OFF. TOVAK_MSG_PLAYER_KILLER holds just the killer's GUID.
struct Tovak_Message_ItemLoss
{
    void Fields( Mireo_RecordCursor& xRecord );

    Tovak_Item_Type m_eType = TOVAK_ITEM_NULL;
    int32_t m_iBone = -1;
};
