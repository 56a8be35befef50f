#pragma once

// What a player wants in one step of time: TOVAK_MSG_PLAYER_INPUT as it stands, and packed in TOVAK_MSG_PLAYER_UPDATE_PACKAGE.
// It says how things should be, not what has changed, so a lost one costs nothing but its movement.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Entity/Player/Tovak_Player_Types.h"
#include "Weapons/Tovak_Item_Type.h"

class Mireo_BitPacker;
class Mireo_BitUnpacker;
class Mireo_RecordCursor;

enum TovakCommand : uint32_t
{
    TovakCommand_ActionKey = 1u << 0, // fire; for the dead, "go on"
    TovakCommand_Reload = 1u << 1,
    TovakCommand_PrimaryUse = 1u << 2,
    TovakCommand_CycleTargets = 1u << 3,
    TovakCommand_ReadyItem = 1u << 4,
    TovakCommand_NextTarget = 1u << 5,
    TovakCommand_WideCone = 1u << 6,
    TovakCommand_FirstPerson = 1u << 7,
    TovakCommand_WeaponRaised = 1u << 8,
    TovakCommand_RockRaised = 1u << 9,
    TovakCommand_Leaning = 1u << 10,
    TovakCommand_NarrowCone = 1u << 11,
    TovakCommand_StartPosition = 1u << 12,
    TovakCommand_AimHelpOff = 1u << 13,
    TovakCommand_AimHelpOn = 1u << 14,
    TovakCommand_Sling = 1u << 15,
    TovakCommand_LeanLeft = 1u << 16,
    TovakCommand_LeanRight = 1u << 17,
    TovakCommand_Binoculars = 1u << 18,
    TovakCommand_Present = 1u << 19,
    TovakCommand_Throw = 1u << 20,
    TovakCommand_Drop = 1u << 21,

    // Never in a network game: a packed command has no room for them.
    TovakCommand_Plant = 1u << 22,
    TovakCommand_DirectorAct = 1u << 23,
    TovakCommand_DirectorLeave = 1u << 24
};

struct Tovak_Msg_Player_Commands
{
    static constexpr uint32_t PACKED_SIZE = 12;
    static constexpr float MAX_WALK_AXIS = 2.1f;
    static constexpr float MAX_STRAFE_AXIS = 1.9f;
    static constexpr float MAX_PITCH = 1.3f;
    static constexpr float DEFAULT_TIME_BOMB_DELAY = 600.0f; // seconds; the only one that a packed command can have

    void Fields( Mireo_RecordCursor& xRecord );
    void Pack( Mireo_BitPacker& xPacker ) const;
    void Unpack( Mireo_BitUnpacker& xReader );

    // A value outside its range is reported, and clamped.
    void SetFrameTime( float fSeconds );
    void SetAxes( float fWalk, float fStrafe );
    void SetOrient( float fPitch, float fYaw );
    void SetFlag( TovakCommand eFlag, bool bOn = true ) { m_uFlags = bOn ? m_uFlags | eFlag : m_uFlags & ~eFlag; }

    bool IsValid() const; // ask before using one that a peer has sent
    bool Has( TovakCommand eFlag ) const { return m_uFlags & eFlag; }
    float GetSeconds() const { return m_usFrameTime * 0.001f; }
    float GetWalk() const { return m_cWalkAxis * ( MAX_WALK_AXIS / INT8_MAX ); }
    float GetStrafe() const { return m_cStrafeAxis * ( MAX_STRAFE_AXIS / INT8_MAX ); }
    float GetPitch() const { return m_cOrientX * ( MAX_PITCH / INT8_MAX ); }
    float GetYaw() const { return m_sOrientY * ( Mireo_Maths::Pi / INT16_MAX ); }
    Tovak_Item_Type GetHeldItem() const { return static_cast<Tovak_Item_Type>( m_ucHeldItem ); }

    bool operator==( const Tovak_Msg_Player_Commands& ) const = default;

    uint16_t m_usFrameTime = 0; // milliseconds
    int8_t m_cWalkAxis = 0;
    int8_t m_cStrafeAxis = 0;
    int8_t m_cOrientX = 0;
    int16_t m_sOrientY = 0;
    float m_fTimeBombDelay = DEFAULT_TIME_BOMB_DELAY;
    uint32_t m_uFlags = 0;
    uint8_t m_ucHeldItem = TOVAK_ITEM_NULL;
    uint8_t m_aucSlots[2] = {}; // the chosen weapon, the chosen item
    TovakPosture m_ePosture = TovakPosture_Standing;
    uint32_t m_uRequestOperateGuid = MIREO_GUID_UNREGISTERED; // without effect
};
