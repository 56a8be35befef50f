#pragma once

// What the game and its online service say to each other over HTTPS: requests, codes and limits, for both sides.
//
// A question is a POST with one JSON object of up to MAX_QUESTION bytes; its answer is one JSON object, with "code" 0 when it was
// done. What is marked GET has its question in the address, and what is marked "text" answers no JSON. A question that makes no
// sense gets an HTTP status of 400 and up, which the game takes like a broken line. No password or token stands in an address.
//
// Read values with the functions of Service_Json.h: a peer may leave out or mistype any of them.

namespace Service_Protocol
{
// ---- Requests ----

// GET game, version          "open": true, or false while it is busy; "address": the caller's own, "203.0.113.7"
inline constexpr char STATUS[] = "/status";
// version                    "servers": [ { "id", "address", "nat", "keys" } ], each as in the lobby's event GAME
inline constexpr char SERVERS[] = "/servers";
// GET game, version          "available", and if so "version" and "url", where the updater gets it
inline constexpr char PATCH[] = "/patch";

// nickname                   a stream of events, which is the user's presence in the lobby: closing it is leaving
inline constexpr char LOBBY[] = "/lobby";
// token, number, command     nothing more; what comes of it is told on his stream of events
inline constexpr char LOBBY_DO[] = "/lobby/do";

// email, password, nickname, unique      "profile", "token"
inline constexpr char ACCOUNT_CREATE[] = "/account/create";
// email, password, nickname              "profile", "token", "unique"
inline constexpr char ACCOUNT_LOGIN[] = "/account/login";
// token, unique                          gives the profile its unique nickname
inline constexpr char ACCOUNT_UNIQUE[] = "/account/unique";
// unique                                 "names": free ones like it
inline constexpr char ACCOUNT_SUGGEST[] = "/account/suggest";
// profile; token for one's own           "nickname", "unique"; "email" only of one's own
inline constexpr char ACCOUNT_PROFILE[] = "/account/profile";

// text                       the report of a completed mission
inline constexpr char SNAPSHOT[] = "/snapshot";
// GET, text                  the score tables
inline constexpr char SCORE_MISSION[] = "/mission.asp";
inline constexpr char SCORE_TOTAL[] = "/score.asp";

// ---- Codes ----

enum Code : int
{
    DONE = 0,
    REFUSED = 1, // for no reason that has a code of its own

    LOGIN_FAILED = 263,   // whatever was wrong, so that nobody learns which addresses have an account
    PROFILE_EXISTS = 513, // address, password and nickname are all known
    PASSWORD_WRONG = 514,
    UNIQUE_INVALID = 515,
    UNIQUE_TAKEN = 516,
};

// ---- Limits ----

inline constexpr int DEFAULT_PORT = 3650; // TCP for HTTPS, UDP for game servers and NAT negotiation
inline constexpr int MAX_QUESTION = 8192; // bytes
inline constexpr int MAX_NAME = 20;       // letters, digits, "-" and "_"
inline constexpr int MAX_USERS_IN_ROOM = 64;
inline constexpr int MAX_SERVERS = 512;
inline constexpr int HEARTBEAT_S = 20;
inline constexpr int WRONG_PASSWORDS_PER_MINUTE = 5; // of one address
inline constexpr int EMPTY_EVENT_INTERVAL_S = 10;    // a stream is never silent for longer
inline constexpr int STREAM_SILENCE_S = 30;          // after which the game gives it up
}
