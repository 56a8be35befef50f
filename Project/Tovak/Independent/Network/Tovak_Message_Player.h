#pragma once

// All that travels between a player's machine and the server: his commands one way, the state of his body the other, and the step
// of movement that a command stands for.
//
// In a local game, on a LAN and on the host each frame's command goes to the server half as it is. A player who has joined over
// the Internet predicts instead: he takes the steps himself, 30 a second, and sends them in packages, each with the two before it
// in case those were lost. The server takes the same steps, and either confirms where they led or corrects it; then he takes the
// later ones again from there.

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Mireo_PosAndOriInterpolator.h"
#include "Entity/Player/Tovak_PlayerMovement.h"
#include "Entity/Tovak_Message_Human.h"
#include "Network/Tovak_Msg_Player_Commands.h"

#include <array>
#include <span>

class Mireo_Message;
class Tovak_ClientEntity_Player;
class Tovak_PlayerEntity;
class Tovak_ServerEntity_Player;
struct Tovak_Control_Settings;

inline constexpr int TOVAK_PLAYER_MAX_COMMANDS_IN_UPDATE_PACKAGE = 4;

struct Tovak_CommandList
{
    std::span<const Tovak_Msg_Player_Commands> Get() const { return std::span( m_axCommands ).first( m_uCount ); }

    std::array<Tovak_Msg_Player_Commands, TOVAK_PLAYER_MAX_COMMANDS_IN_UPDATE_PACKAGE> m_axCommands;
    size_t m_uCount = 0;
};

// TOVAK_MSG_PLAYER_UPDATE_PACKAGE. Reading fails for more commands than a package holds, and for one that isn't valid.
struct Tovak_Message_PlayerPackage
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xPredictedPosition = {};
    uint16_t m_usSequence = 0;
    std::array<Tovak_CommandList, 3> m_axCommands; // its own, those of the package before, and of the one before that
};

// MIREO_MSG_POSITION_CORRECTION
struct Tovak_Message_PositionCorrection
{
    static bool IsSamePlace( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB )
    {
        return xA.IsWithinDistanceSquared( xB, 1e-6f );
    }

    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xVelocity = {};
    bool m_bOnGround = false;
    uint16_t m_usSequence = 0; // of the package that led there
};

// The server's side of a player who sends packages.
struct Tovak_RemoteTrack
{
    Mireo_PosAndOriInterpolator m_xPath; // his body moves in jumps, as the packages come; the others are shown this
    float m_fPathTime = 0.0f;            // of its newest place, by this machine's clock
    float m_fLastSentTime = 0.0f;
    uint16_t m_usLastSequence = UINT16_MAX;
    float m_fCommandClock = 0.0f; // the network time up to which his commands have moved him
};

// A local player's side.
struct Tovak_CommandState
{
    static constexpr float COMMAND_SECONDS = 1.0f / 30.0f;
    static constexpr float PACKAGE_SECONDS = 0.1f;
    static constexpr int FASTEST_SPEED_STEP = 3;

    struct UpdatePackage
    {
        Tovak_CommandList m_xCommands;
        uint16_t m_usSequence = 0;
        bool m_bHasBeenSent = false;

        // How he stood after the last of them.
        Mireo_Vector_3 m_xPredictedPosition = {};
        Mireo_Vector_3 m_xDriveVelocity = {};
        Mireo_Dynamic_Flags m_xContacts;
        Tovak_MoveState m_xMove;
    };

    struct Prediction
    {
        UpdatePackage& GetPackage( size_t uAge ) { return m_axPackages[( m_uOpenPackage - uAge ) % m_axPackages.size()]; }

        std::array<UpdatePackage, 16> m_axPackages; // a ring
        size_t m_uOpenPackage = 0;
        Tovak_MoveState m_xMove;
        float m_fSecondsSinceCommand = 0.0f;
        float m_fSecondsSincePackage = 0.0f;
        uint32_t m_uUnsentFlags = 0; // of frames between two commands
    };

    int32_t m_iSpeedStep = FASTEST_SPEED_STEP;
    float m_fPlantKeyTimer = 0.0f;
    bool m_bAimHelpLatched = false;
    float m_fSecondsSinceAimHelp = Mireo_Maths::LargeFloat;

    Prediction m_xPrediction;
    float m_fLastServerTime = 0.0f;  // when the server sent its newest answer
    float m_fLastArrivalTime = 0.0f; // and when that came, both by the network clock
    int m_iCorrections = 0;          // that have moved him
};

// As a record: MIREO_MSG_CLIENTUPDATE and TOVAK_MSG_CLIENTCREATE of a player.
struct Tovak_Message_Player
{
    // ---- The record: Tovak_Message_Player.cpp ----

    static Tovak_Message_Player Pack( const Tovak_ServerEntity_Player& xPlayer );
    void Apply( Tovak_ClientEntity_Player& xPlayer, float fTime ) const;
    uint32_t GetTargetGuid() const;

    static constexpr uint32_t GetNumFields() { return Tovak_Message_Human::GetNumFields() + 7; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_Human m_xHuman;
    Mireo_Vector_3 m_xPerceivedPosition = {};
    Mireo_Vector_3 m_xCameraViewVector = {};
    float m_fCameraHeight = 0.0f;
    float m_fPitch = 0.0f;
    uint16_t m_usTargetAndSpeed = 0;
    uint16_t m_usStatus = 0;
    uint8_t m_ucMultiplayerState = 0;
    uint8_t m_aucUnused[3] = {};

    // ---- From keys to commands: _Build.cpp ----

    static Tovak_Msg_Player_Commands BuildCommand( Tovak_PlayerEntity& xPlayer ); // once a frame: it also turns his view

    // ---- One step: _Step.cpp. It sets orientation and drive velocity; the dynamics then move the body. ----

    static void ExecuteCommand( uint32_t uGuid, Mireo_Dynamic_Object& xBody, const Tovak_Msg_Player_Commands& xCommand,
                                const Tovak_MoveRules& xRules, Tovak_MoveState& xState );

    // ---- Sending and predicting: _Predict.cpp ----

    static void UpdateCommands( Tovak_PlayerEntity& xPlayer );
    static void ResetCommandState( Tovak_PlayerEntity& xPlayer );
    static bool OnPositionConfirmed( Tovak_PlayerEntity& xPlayer, const Mireo_Message& xMessage ); // false: it is old news
    static void OnPositionCorrection( Tovak_PlayerEntity& xPlayer, const Mireo_Message& xMessage );

    // ---- The server's side of packages: _Package.cpp ----

    static void CreateRemoteTrack( Tovak_ServerEntity_Player& xPlayer );
    static void DestroyRemoteTrack( Tovak_ServerEntity_Player& xPlayer );
    static void ResetRemoteTrack( Tovak_ServerEntity_Player& xPlayer ); // to where he is; nothing without one
    static void OnUpdatePackage( Tovak_ServerEntity_Player& xPlayer, const Mireo_Message& xMessage );

private:
    static void BuildItems( const Tovak_PlayerEntity& xPlayer, Tovak_Msg_Player_Commands& xCommand );
    static void BuildActionFlags( Tovak_PlayerEntity& xPlayer, Tovak_Msg_Player_Commands& xCommand );
    static void BuildPlantingFlags( Tovak_PlayerEntity& xPlayer, Tovak_Msg_Player_Commands& xCommand );
    static void BuildAimHelpFlags( Tovak_PlayerEntity& xPlayer, int iScheme, Tovak_Msg_Player_Commands& xCommand );
    static void BuildMoveAxes( Tovak_PlayerEntity& xPlayer, const Tovak_Control_Settings& xControls,
                               Tovak_Msg_Player_Commands& xCommand );
    static void BuildOrientation( Tovak_PlayerEntity& xPlayer, const Tovak_Control_Settings& xControls );

    static void Predict( Tovak_PlayerEntity& xPlayer, Tovak_ClientEntity_Player& xBody,
                         const Tovak_Msg_Player_Commands& xCommand );
    static void StoreCommand( Tovak_PlayerEntity& xPlayer, Tovak_ClientEntity_Player& xBody,
                              const Tovak_Msg_Player_Commands& xCommand );
    static void TakeStep( Tovak_PlayerEntity& xPlayer, const Tovak_ClientEntity_Player& xBody,
                          const Tovak_Msg_Player_Commands& xCommand );
    static void SendUpdatePackage( Tovak_PlayerEntity& xPlayer, const Tovak_ClientEntity_Player& xBody );

    static float RunCommands( Tovak_ServerEntity_Player& xPlayer, const Tovak_CommandList& xCommands ); // gives their seconds
    static void ExtendPath( Tovak_ServerEntity_Player& xPlayer, float fSeconds );
};
static_assert( sizeof( Tovak_Message_Player ) == 124 );
