#pragma once

// What a user tells the lobby to do, and what he hears on his stream of events. An event has its name in "event"; JOINED and
// REFUSED also have their command's "number". He is in one room at a time, and hears of that one only.
//
//     command   with it                     what comes of it
//     ROOMS     -                           ROOMS, and again whenever its numbers change while he is in no room
//     JOIN      room                        JOINED and USERS, then a GAME for each that was made in the room; or REFUSED
//     STAGE     -                           the same for a staging room of his own; JOINED has the "ticket" of its heartbeats
//     ENTER     game                        the same for another's
//     SAY       text                        SAID to all in the room, himself too
//     TELL      what, parameters            TOLD to the others; in his own staging room only, as the next
//     START     -                           STARTED to the others. From now on nobody enters.
//
//     event     with it
//     WELCOME   token, for his commands
//     NAME_USED -, and the stream ends
//     ROOMS     rooms: id, name, waiting, capacity, games, playing
//     JOINED    ticket
//     REFUSED   -, and he is in no room
//     USERS     users, host
//     CAME, LEFT name
//     SAID      name, text
//     TOLD      what, parameters
//     STARTED   -
//     GAME      id, address, nat (whether the way there must be negotiated), keys; again when any of it has changed
//     GONE      id

namespace Service_LobbyProtocol
{
inline constexpr char ROOMS[] = "rooms", JOIN[] = "join", STAGE[] = "stage", ENTER[] = "enter", SAY[] = "say", TELL[] = "tell",
                      START[] = "start";

inline constexpr char WELCOME[] = "welcome", NAME_USED[] = "name used", JOINED[] = "joined", REFUSED[] = "refused",
                      USERS[] = "users", CAME[] = "came", LEFT[] = "left", SAID[] = "said", TOLD[] = "told", GAME[] = "game",
                      GONE[] = "gone", STARTED[] = "started";

// Keys of a game that the lobby reads.
inline constexpr char KEY_ROOM[] = "groupid", KEY_STATE[] = "gamemode", KEY_TICKET[] = "ticket", KEY_PLAYERS[] = "numplayers",
                      KEY_MAX_PLAYERS[] = "maxplayers";
inline constexpr char STATE_STAGING[] = "openstaging", STATE_PLAYING[] = "openplaying";

inline constexpr int MAX_NICKNAME = 31; // printable characters of 7 bits
inline constexpr int MAX_ROOMS = 16;
inline constexpr int MAX_SAID = 768; // bytes of UTF-8
}
