#pragma once

// The game's answers to the entity system: which client half a message builds, and which record replicates a class.
//
// Some client halves can be built from any update of their server half. The others need its create message: when an update comes
// first, as on a machine that has joined late, it is dropped and the create message is asked for. Keeps no state.

#include <cstdint>

class Mireo_Message;

class Tovak_Entity_System
{
public:
    static void InstallHooks();

    // For a message whose client half is missing. False leaves it to the engine.
    static bool CreateClientEntityFromMessage( const Mireo_Message* pxMessage );

    static bool NeedsCreateMessage( const Mireo_Message* pxMessage );
    static bool RequestClientCreate( const Mireo_Message* pxMessage ); // false when none is needed

    static bool RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification ); // false leaves it to the engine

    // None: the engine's will do.
    static float GetHeartbeatOverride( uint16_t /*usMsgID*/, uint16_t /*usClassification*/ ) { return 0.0f; }
};

// Builds the client half that a create message names. Also true for a message that comes too early, and is dropped.
bool Tovak_ClientEntity_Factory( const Mireo_Message* pxMessage );
