#pragma once

// The root of everything that has an identity and receives messages. An entity is a server half, which owns the state, and a
// client half, which shows it; both carry the same GUID.
//
// An entity is made with new, enters its lists by itself, and from then on belongs to the entity system. To be rid of it, mark
// it: it is hidden from every lookup at once, and deleted at the end of the entity pass. An owner may also delete it outright.
// Others keep its GUID, not its address. Main thread only.

#include "Core/Mireo_Types.h"
#include "Entity/Mireo_EntityClass.h"
#include "Network/Mireo_MsgID.h"

class Mireo_Message;

// Below these lie the players, from MIREO_GUID_PLAYER_START on.
// clang-format off
inline constexpr uint32_t MIREO_GUID_TOOLSCREATEDENTITY_START = 100000;   // the level's entity file, and run-time activatables
inline constexpr uint32_t MIREO_GUID_TOOLS_ENTITYFILE_END     = 149999;
inline constexpr uint32_t MIREO_GUID_TOOLS_CUTSCENEFILE_START = 150000;
inline constexpr uint32_t MIREO_GUID_TOOLS_CUTSCENEFILE_END   = 199999;
inline constexpr uint32_t MIREO_GUID_TOOLSCREATEDENTITY_END   = MIREO_GUID_TOOLS_CUTSCENEFILE_END;
inline constexpr uint32_t MIREO_GUID_GAMECREATEDENTITY_START  = 200000;   // made at run time
inline constexpr uint32_t MIREO_GUID_LAST                     = 0xFFFFFF; // the most that a message header carries
// clang-format on

class Mireo_Entity
{
public:
    Mireo_Entity( const Mireo_Entity& ) = delete;
    Mireo_Entity& operator=( const Mireo_Entity& ) = delete;
    virtual ~Mireo_Entity();

    virtual void MarkForDeletion();
    void Destroy(); // marks this entity, and the client halves of its GUID on all machines

    // Every frame: all server halves, marked ones too, and the client halves that are in the client process list.
    virtual void Process() {}

    // True when the message was handled. Here only the destruct is; any other is reported.
    virtual bool HandleMessage( const Mireo_Message* pxMessage );

    // Routes a message from the pool at once, whatever the delay, and frees it. MIREO_GUID_UNREGISTERED addresses the sender
    // itself. Null, which an empty pool gives, sends nothing.
    void SendMessage( Mireo_Message* pxMessage, uint32_t uTo, float fDelay = 0.0f ) const;
    void SendReliably( Mireo_Message* pxMessage, uint32_t uTo = MIREO_DEST_CLIENT_ENTITY ) const; // what is said only once

    uint32_t GetGuid() const { return m_uGuid; }
    uint16_t GetClassification() const { return m_usClassification; }
    bool IsMarkedForDeletion() const { return m_iDeletionSlot != MIREO_INVALID_HANDLE; }

protected:
    explicit Mireo_Entity( uint32_t uGuid = MIREO_GUID_UNREGISTERED ) : m_uGuid( uGuid ) {}

    uint32_t m_uGuid; // must not change once the entity is in a list
    uint16_t m_usClassification = MireoEntityClass_NotSet;

private:
    friend class Mireo_Entity_System;

    int m_iDeletionSlot = MIREO_INVALID_HANDLE; // its place among those that wait to be deleted
};
