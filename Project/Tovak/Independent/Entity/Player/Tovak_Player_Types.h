#pragma once

// The numbers that a player's controller, his two bodies and his camera share. They reach files and peers, so they never change.

#include <cstdint>

enum TovakPosture : uint8_t
{
    TovakPosture_Standing,
    TovakPosture_Crouched,
    TovakPosture_Prone,
    TovakPosture_Count
};

// Only network games leave limbo.
enum Tovak_MultiplayerPlayerState : uint8_t
{
    TovakPlayer_Limbo,
    TovakPlayer_Spectate,
    TovakPlayer_Playing,
    TovakPlayer_Dying,
    TovakPlayer_Deadcam,
    TovakPlayer_Respawning,
    TovakPlayer_NumberOfStates
};

enum TovakCameraMode : int32_t
{
    TovakCamera_Scope,
    TovakCamera_Binoculars,
    TovakCamera_ThirdPerson,
    TovakCamera_ThirdPersonSecond,
    TovakCamera_LookAt,
    TovakCamera_Spectator,
    TovakCamera_External,
    TovakCamera_NumberOfModes
};

// The way into and out of the scope and the binoculars.
enum TovakFirstPersonMode : uint8_t
{
    TovakFirstPerson_None,
    TovakFirstPerson_ScopeWanted,
    TovakFirstPerson_ScopeRaising,
    TovakFirstPerson_Scope,
    TovakFirstPerson_ScopeLeaving,
    TovakFirstPerson_BinocularsWanted,
    TovakFirstPerson_BinocularsRaising,
    TovakFirstPerson_Binoculars,
    TovakFirstPerson_BinocularsLeaving,
    TovakFirstPerson_NumberOfModes
};

// What a player of a network game may not do while he is not playing.
enum TovakRestriction : uint32_t
{
    TovakRestriction_NoOptics = 0x02,
    TovakRestriction_NoFire = 0x08,
    TovakRestriction_NoActions = 0x10,
    TovakRestriction_NoMoving = 0x20,
    TovakRestriction_NoLooking = 0x40
};

// The cheats that one player has switched on. Single player only.
enum TovakHiddenMode : uint32_t
{
    TovakHiddenMode_Invulnerable = 0x01,
    TovakHiddenMode_Unheard = 0x02,
    TovakHiddenMode_Unseen = 0x04,
    TovakHiddenMode_UnlimitedAmmo = 0x08,
    TovakHiddenMode_UnlimitedExplosives = 0x10,
    TovakHiddenMode_All = 0x1F
};

// Three for each side that the wall may be on: he stands, or moves along it one way or the other.
enum TovakWallHug : uint8_t
{
    TovakWallHug_None,
    TovakWallHug_Left,
    TovakWallHug_LeftForwards,
    TovakWallHug_LeftBackwards,
    TovakWallHug_Behind,
    TovakWallHug_BehindLeftwards,
    TovakWallHug_BehindRightwards,
    TovakWallHug_Right,
    TovakWallHug_RightForwards,
    TovakWallHug_RightBackwards,
    TovakWallHug_Count
};

// Radians; a pitch below 0 looks down.
struct Tovak_View
{
    float m_fPitch = 0.0f;
    float m_fYaw = 0.0f;
};
