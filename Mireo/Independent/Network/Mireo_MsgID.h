#pragma once

// What a message is about, and where it goes. All these numbers are stored in levels and sent to peers: they never change.

#include <cstdint>

// The engine's ids. A message's sub id is 0 or the entity classification whose record it carries.
enum Mireo_MsgID : uint16_t
{
    MIREO_MSG_NONE = 0,

    // To entities
    MIREO_MSG_DESTRUCT = 2,
    MIREO_MSG_ACTIVATE = 3,
    MIREO_MSG_DEACTIVATE = 4,
    MIREO_MSG_TRIGGERED = 5,
    MIREO_MSG_ENABLE_OUTPUT = 6,  // the index of a splitter's output
    MIREO_MSG_DISABLE_OUTPUT = 7, // the same
    MIREO_MSG_CHANGE_ANIMATION = 8,
    MIREO_MSG_GLASS_BREAK = 9,
    MIREO_MSG_UNTRIGGERED = 10,
    MIREO_MSG_RESET_TRIGGER = 14,
    MIREO_MSG_SWITCH_ON = 15,
    MIREO_MSG_SWITCH_OFF = 16,
    MIREO_MSG_TEMPLATE_INPUT = 17,  // a key of an entity template's first table
    MIREO_MSG_TEMPLATE_OUTPUT = 18, // of its second
    MIREO_MSG_CLIENTUPDATE = 20,    // the update record of the class that the sub id names

    // The network's own
    MIREO_MSG_BATCH = 21,                // packed messages in a row
    MIREO_MSG_UPDATE_PACKAGE = 22,       // the changed fields of many update records
    MIREO_MSG_REQUEST_CLIENTCREATE = 23, // a client asks a server half for its create message
    MIREO_MSG_PLAYER_GUID = 24,          // the GUID that the server gives a joining player
    MIREO_MSG_IGNORED = 27,
    MIREO_MSG_SESSION_DATA = 28,
    MIREO_MSG_PLAYER_CREATED = 29, // the GUID of a new networked object
    MIREO_MSG_PLAYER_LEFT = 30,    // Mireo_Message_PlayerLeft

    // To entities, most of them to client halves
    MIREO_MSG_CUTSCENE_PROFILE = 31,
    MIREO_MSG_CUTSCENE_START_PROFILING = 32,
    MIREO_MSG_CUTSCENE_START = 33,
    MIREO_MSG_GLASS_CRACK = 35,
    MIREO_MSG_GLASS_SMASH = 36,
    MIREO_MSG_GLASS_CLIENTCREATE = 37,
    MIREO_MSG_PICKUP_CLIENTUPDATE = 38,
    MIREO_MSG_PICKUP_COLLECTED = 39,
    MIREO_MSG_ADVANCEDLIGHT_CLIENTCREATE = 40,
    MIREO_MSG_DOOR_CLIENTCREATE = 41, // no longer supported
    MIREO_MSG_LIFT_CLIENTCREATE = 42, // no longer supported
    MIREO_MSG_SWITCH_CLIENTCREATE = 43,

    // To clients
    MIREO_MSG_CREATE_BEAM = 44,
    MIREO_MSG_MUSIC = 45,           // Mireo_Message_Music
    MIREO_MSG_METAMUSIC = 46,       // Mireo_Message_MetaMusic
    MIREO_MSG_METAMUSIC_STATE = 47, // one byte
    MIREO_MSG_CREATE_EXPLOSION = 48,

    // To players
    MIREO_MSG_POSITION_CONFIRMED = 49,
    MIREO_MSG_POSITION_CORRECTION = 50,
    MIREO_MSG_CHAT_ALL = 55,     // Mireo_Message_Chat
    MIREO_MSG_CHAT_TEAM = 56,    // Mireo_Message_Chat
    MIREO_MSG_CHAT_PRIVATE = 57, // Mireo_Message_PrivateChat

    MIREO_MSG_ENGINE_COUNT = 58,
    MIREO_MSG_PROJECT_START = 0x8000 // the game's ids, and its sub ids too
};

// A message's To when it is not a GUID. "Sender" is the entity or player whose GUID is the message's From.
enum Mireo_MsgDestination : uint32_t
{
    MIREO_DEST_SERVER = 0,        // the server's handler, wherever that is
    MIREO_DEST_LOCAL_CLIENT = 1,  // this machine's client handler
    MIREO_DEST_CLIENT_ENTITY = 2, // the sender's client half, on every machine
    MIREO_DEST_PLAYER = 3,        // the sender's networked object, on the machine where he plays
    MIREO_DEST_LOCAL_PLAYER = 4,  // the sender's networked object on this machine
    MIREO_DEST_ALL_PLAYERS = 5,   // every networked object; from a server, on every machine
    MIREO_DEST_OTHER_PLAYERS = 6, // the same, but for the sender's

    // Only the server may use these. They end in client handlers.
    MIREO_DEST_SERVER_AND_ALL_CLIENTS = 7,
    MIREO_DEST_ALL_CLIENTS = 8,
    MIREO_DEST_REMOTE_CLIENTS = 9,
    MIREO_DEST_OTHER_CLIENTS = 10, // every machine where the sender does not play
    MIREO_DEST_PLAYERS_CLIENT = 11 // the machine where he does
};

// A message's From when a machine speaks, not an entity.
inline constexpr uint32_t MIREO_FROM_SERVER = 0;
inline constexpr uint32_t MIREO_FROM_CLIENT = 1;

inline constexpr uint32_t MIREO_GUID_PLAYER_START = 1000; // the lowest of all GUIDs
