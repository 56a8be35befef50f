#pragma once

// What the server half of a physical object tells its client halves, and what a level or a save holds of it.

#include "Core/Mireo_HashID.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"

// Stored in files and sent to peers.
enum Mireo_PhysicalObjectState : uint32_t
{
    MIREO_OBJECT_STATE_OLD_RECORD = 0x1, // it was read from a record before version 7
    MIREO_OBJECT_STATE_STATIC = 0x2,     // it stays where it is first placed
    MIREO_OBJECT_STATE_OWNERS = 0x4,     // handed on to the shape instance
};

// MIREO_MSG_CLIENTUPDATE. The record of a derived class has this one as its first member.
struct Mireo_Message_PhysicalObject_Update
{
    static constexpr uint32_t NUM_FIELDS = 8;

    bool IsSound() const; // it may come from a peer, and carry any bits

    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
    Mireo_Vector_3 m_xPosition = {};
    float m_fHealth = 0.0f;
    uint32_t m_uShapeOrSkinID = MIREO_HASH_ID_UNSET; // a skin while there is an animation
    uint32_t m_uAnimID = MIREO_HASH_ID_UNSET;
    int32_t m_iAnimFlags = 0;
    float m_fAnimTime = 0.0f; // seconds since the animation began
    uint32_t m_uStateFlags = 0;
};
static_assert( sizeof( Mireo_Message_PhysicalObject_Update ) == 52 );

// MIREO_MSG_CHANGE_ANIMATION, to either half.
struct Mireo_Message_PhysicalObject_ChangeAnimation
{
    uint32_t m_uAnimID = MIREO_HASH_ID_UNSET;
    uint32_t m_uAnimWord = 0; // only carried
    uint32_t m_uAnimFlags = 0;
    float m_fTweenTime = 0.0f; // seconds

    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uAnimID, m_uAnimWord, m_uAnimFlags, m_fTweenTime ); }
};

// MIREO_MSG_PICKUP_CLIENTUPDATE
struct Mireo_Message_PickupObject_Update
{
    Mireo_Message_PhysicalObject_Update m_xObject;
    uint32_t m_uItem = 0;
};
static_assert( sizeof( Mireo_Message_PickupObject_Update ) == 56 );

// MIREO_MSG_PICKUP_COLLECTED
struct Mireo_Message_PickupObject_Collected
{
    uint32_t m_uCollector = MIREO_GUID_UNREGISTERED;
    uint32_t m_uCollectAnimID = MIREO_HASH_ID_UNSET;
    bool m_bRemove = false;

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_uCollector, m_uCollectAnimID );
        xRecord.ByteFlag( m_bRemove );
        xRecord.Skip( 3 );
    }
};

// How a lamp shines.
struct Mireo_LampSettings
{
    static constexpr uint32_t SAVED_FLAGS = 0x7;

    float m_fRange = 8.0f;                                 // metres
    Mireo_Vector_3 m_xColour = { 128.0f, 128.0f, 128.0f }; // red, green and blue, 0 to 255
    float m_fBrightness = 1.0f;
    Mireo_AABB m_xBox = {};
    float m_fGlowSetting = 0.5f;
    uint32_t m_uGlowTexture = MIREO_HASH_ID_UNSET;
    uint8_t m_ucFlags = 0;
    uint8_t m_aucUnused[3] = {};
};

// MIREO_MSG_CLIENTUPDATE of a lamp. The records of the advanced light begin with it.
struct Mireo_Message_DestructibleLight_Update
{
    static constexpr uint32_t NUM_FIELDS = Mireo_Message_PhysicalObject_Update::NUM_FIELDS + 14;

    Mireo_Message_PhysicalObject_Update m_xObject;
    Mireo_LampSettings m_xLight;
};
static_assert( sizeof( Mireo_Message_DestructibleLight_Update ) == 108 );

// MIREO_MSG_CLIENTUPDATE of a switch.
struct Mireo_Message_Switch_Update
{
    static constexpr uint32_t FLAG_USED_WHILE_DISABLED = 0x2;

    Mireo_Message_PhysicalObject_Update m_xObject;
    float m_fTimeSinceUse = 0.0f; // seconds
    uint32_t m_uSwitchFlags = 0;
};
static_assert( sizeof( Mireo_Message_Switch_Update ) == 60 );

// MIREO_MSG_SWITCH_CLIENTCREATE
struct Mireo_Message_Switch_Create
{
    Mireo_Message_Switch_Update m_xUpdate;
    int32_t m_iUseSoundID = 0; // 0: none
    int32_t m_iLockedSoundID = 0;
};
static_assert( sizeof( Mireo_Message_Switch_Create ) == 68 );

// A physical object's part of an entity record, between its version and its table of state messages. Both halves read it.
struct Mireo_PhysicalObject_ChunkData
{
    static constexpr uint32_t OLDEST_VERSION = 6;
    static constexpr uint32_t CURRENT_VERSION = 7;

    static uint32_t Version( Mireo_RecordCursor& xRecord ); // reports one that is too new
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT; // no longer than 1, whatever the record held
    float m_fHealth = 0.0f;
    uint32_t m_uShapeID = MIREO_HASH_ID_UNSET;
    uint32_t m_uSkinID = MIREO_HASH_ID_UNSET;
    uint32_t m_uAnimID = MIREO_HASH_ID_UNSET;
    uint32_t m_uAnimWord = 0;
    uint32_t m_uAnimFlags = 0;
    int32_t m_iExtentsIndex = -1;
    uint32_t m_uObjectFlags = 0;
    uint32_t m_uStateFlags = 0;
    float m_fAnimTime = 0.0f;
};
