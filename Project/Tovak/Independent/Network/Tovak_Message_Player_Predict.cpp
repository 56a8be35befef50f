#include "Network/Tovak_Message_Player.h"

#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
constexpr float PREDICT_LONGEST_SILENCE_SECONDS = 2.0f; // after that he is shown where the server last had him
constexpr float PREDICT_TIMER_TOLERANCE = 0.0001f;      // so that two sixtieths make a thirtieth
constexpr float PREDICT_CUT_SECONDS = 0.001f;           // at most, of a command's time: it has whole milliseconds

// They are set in one frame only, which need not be one whose command is stored.
constexpr uint32_t PREDICT_ONE_FRAME_FLAGS = TovakCommand_StartPosition | TovakCommand_NextTarget;

using Predict_Package = Tovak_CommandState::UpdatePackage;

bool Predict_CanMove( const Tovak_ClientEntity_Player& xBody )
{
    return !xBody.IsDead() && !xBody.IsHidden() && !xBody.IsCarried();
}

void Predict_NoteResult( Predict_Package& xPackage, const Mireo_Dynamic_Object& xBlock, const Tovak_MoveState& xMove )
{
    xPackage.m_xPredictedPosition = xBlock.GetPosition();
    xPackage.m_xDriveVelocity = xBlock.GetDriveVelocity();
    xPackage.m_xContacts = xBlock;
    xPackage.m_xMove = xMove;
}

// How many packages ago that one was opened.
std::optional<size_t> Predict_FindPackage( Tovak_CommandState::Prediction& xPrediction, uint16_t usSequence )
{
    const uint16_t usAge = static_cast<uint16_t>( xPrediction.GetPackage( 0 ).m_usSequence - usSequence );
    if ( usAge >= xPrediction.m_axPackages.size() || !xPrediction.GetPackage( usAge ).m_bHasBeenSent )
        return std::nullopt;
    return usAge;
}
}

void Tovak_Message_Player::ResetCommandState( Tovak_PlayerEntity& xPlayer )
{
    Tovak_CommandState& xState = *xPlayer.m_pxCommands;
    xState.m_xPrediction = {};
    xState.m_fLastArrivalTime = Mireo_Timers::GetNetworkTime();
}

void Tovak_Message_Player::UpdateCommands( Tovak_PlayerEntity& xPlayer )
{
    Tovak_ClientEntity_Player* const pxBody = xPlayer.GetClientEntity();
    if ( !pxBody )
    {
        xPlayer.m_pxCommands->m_fLastArrivalTime = Mireo_Timers::GetNetworkTime();
        return;
    }

    Tovak_Msg_Player_Commands xCommand = BuildCommand( xPlayer );
    if ( Tovak_Game_Mode::IsGameNetworked() )
    {
        if ( Mireo_Network::IsPlayingOnInternet() && !Mireo_Network::IsServer() && pxBody->GetDynamicObject() )
            return Predict( xPlayer, *pxBody, xCommand );
        xCommand.SetFrameTime( Mireo_Timers::GetFrameTime() );
        if ( !Mireo_Network::IsServer() ) // several at once would all be taken with the foothold that he has in one frame there
            Mireo_Network::ForceSendNextFrame();
    }
    xPlayer.SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_PLAYER_INPUT, xCommand ), xPlayer.GetGuid() );
}

void Tovak_Message_Player::Predict( Tovak_PlayerEntity& xPlayer, Tovak_ClientEntity_Player& xBody,
                                    const Tovak_Msg_Player_Commands& xCommand )
{
    Tovak_CommandState::Prediction& xPrediction = xPlayer.m_pxCommands->m_xPrediction;
    xPrediction.m_uUnsentFlags |= xCommand.m_uFlags & PREDICT_ONE_FRAME_FLAGS;
    xPrediction.m_fSecondsSinceCommand += Mireo_Timers::GetFrameTime();
    xPrediction.m_fSecondsSincePackage += Mireo_Timers::GetFrameTime();

    if ( xPrediction.m_fSecondsSinceCommand >= Tovak_CommandState::COMMAND_SECONDS - PREDICT_TIMER_TOLERANCE )
    {
        Tovak_Msg_Player_Commands xStored = xCommand;
        xStored.SetFrameTime( std::exchange( xPrediction.m_fSecondsSinceCommand, 0.0f ) );
        xStored.m_uFlags |= std::exchange( xPrediction.m_uUnsentFlags, 0 );
        StoreCommand( xPlayer, xBody, xStored );
    }
    if ( xPrediction.m_fSecondsSincePackage >= Tovak_CommandState::PACKAGE_SECONDS - PREDICT_TIMER_TOLERANCE )
    {
        xPrediction.m_fSecondsSincePackage = 0.0f;
        SendUpdatePackage( xPlayer, xBody );
    }
}

void Tovak_Message_Player::StoreCommand( Tovak_PlayerEntity& xPlayer, Tovak_ClientEntity_Player& xBody,
                                         const Tovak_Msg_Player_Commands& xCommand )
{
    Tovak_CommandState& xState = *xPlayer.m_pxCommands;
    Tovak_CommandList& xList = xState.m_xPrediction.GetPackage( 0 ).m_xCommands;
    if ( !MIREO_VERIFY(
             xList.m_uCount < xList.m_axCommands.size(),
             "more client updates per second than available storage. Need to reduce framerate or increase update rate" ) )
    {
        return;
    }
    xList.m_axCommands[xList.m_uCount++] = xCommand;

    if ( !Predict_CanMove( xBody ) ||
         Mireo_Timers::GetNetworkTime() - xState.m_fLastArrivalTime > PREDICT_LONGEST_SILENCE_SECONDS )
    {
        xBody.EndPrediction();
        xState.m_xPrediction.m_xMove = {};
        return;
    }

    if ( !xBody.BeginPrediction() )
        return;
    TakeStep( xPlayer, xBody, xCommand );
    xBody.ShowPrediction( xCommand.GetSeconds() + PREDICT_CUT_SECONDS );
}

void Tovak_Message_Player::TakeStep( Tovak_PlayerEntity& xPlayer, const Tovak_ClientEntity_Player& xBody,
                                     const Tovak_Msg_Player_Commands& xCommand )
{
    Tovak_MoveRules xRules;
    xRules.m_fSeconds = xCommand.GetSeconds();
    xRules.m_fIndoorFactor = xPlayer.m_xState.m_fIndoorFactor;
    xRules.m_bCarrying = xBody.IsCarryingCorpse();

    Mireo_Dynamic_Object& xBlock = *xBody.GetDynamicObject();
    ExecuteCommand( xPlayer.GetGuid(), xBlock, xCommand, xRules, xPlayer.m_pxCommands->m_xPrediction.m_xMove );
    Mireo_Dynamics_System::UpdateInternetPlayer( xBlock, xRules.m_fSeconds );
}

void Tovak_Message_Player::SendUpdatePackage( Tovak_PlayerEntity& xPlayer, const Tovak_ClientEntity_Player& xBody )
{
    Tovak_CommandState::Prediction& xPrediction = xPlayer.m_pxCommands->m_xPrediction;
    Predict_Package& xPackage = xPrediction.GetPackage( 0 );
    xPackage.m_bHasBeenSent = true;
    Predict_NoteResult( xPackage, *xBody.GetDynamicObject(), xPrediction.m_xMove );

    const Tovak_Message_PlayerPackage xRecord = { xPackage.m_xPredictedPosition,
                                                  xPackage.m_usSequence,
                                                  { xPackage.m_xCommands, xPrediction.GetPackage( 1 ).m_xCommands,
                                                    xPrediction.GetPackage( 2 ).m_xCommands } };
    if ( Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_PLAYER_UPDATE_PACKAGE, xRecord ) )
    {
        pxMessage->m_uTo = pxMessage->m_uFrom = xPlayer.GetGuid();
        pxMessage->m_fSentTime = Mireo_Timers::GetNetworkTime() + Mireo_Timers::GetFrameTime(); // when it really leaves
        Mireo_Network::SendMessage( pxMessage, true, false );
        Mireo_Network::ForceSendNextFrame();
    }

    ++xPrediction.m_uOpenPackage;
    xPrediction.GetPackage( 0 ) = {};
    xPrediction.GetPackage( 0 ).m_usSequence = static_cast<uint16_t>( xRecord.m_usSequence + 1 );
}

bool Tovak_Message_Player::OnPositionConfirmed( Tovak_PlayerEntity& xPlayer, const Mireo_Message& xMessage )
{
    Tovak_CommandState& xState = *xPlayer.m_pxCommands;
    if ( xMessage.m_fSentTime <= xState.m_fLastServerTime )
        return false;

    xState.m_fLastServerTime = xMessage.m_fSentTime;
    xState.m_fLastArrivalTime = Mireo_Timers::GetNetworkTime();
    return true;
}

void Tovak_Message_Player::OnPositionCorrection( Tovak_PlayerEntity& xPlayer, const Mireo_Message& xMessage )
{
    Tovak_Message_PositionCorrection xCorrection;
    if ( !MIREO_VERIFY( xMessage.Read( xCorrection ), "Invalid position correction" ) ||
         !OnPositionConfirmed( xPlayer, xMessage ) )
        return;
    Tovak_ClientEntity_Player* const pxActor = xPlayer.GetClientEntity();
    if ( !MIREO_VERIFY( pxActor, "pxActor" ) || !Predict_CanMove( *pxActor ) )
        return;
    Mireo_Dynamic_Object* const pxBlock = pxActor->BeginPrediction();
    if ( !MIREO_VERIFY( pxBlock, "no dyn block" ) )
        return;

    Tovak_CommandState& xState = *xPlayer.m_pxCommands;
    Tovak_CommandState::Prediction& xPrediction = xState.m_xPrediction;
    const std::optional<size_t> uAge = Predict_FindPackage( xPrediction, xCorrection.m_usSequence );
    if ( !uAge ) // after a gap in the line it may be older than all that are kept
    {
        ++xState.m_iCorrections;
        return pxActor->Teleport( xCorrection.m_xPosition, pxActor->GetOrientation() );
    }

    // An earlier correction may have put this package right since it was sent.
    Predict_Package& xPackage = xPrediction.GetPackage( *uAge );
    if ( Tovak_Message_PositionCorrection::IsSamePlace( xCorrection.m_xPosition, xPackage.m_xPredictedPosition ) )
        return;

    ++xState.m_iCorrections;
    xPrediction.m_xMove = xPackage.m_xMove;
    pxBlock->m_bCollided = xPackage.m_xContacts.m_bCollided;
    pxBlock->m_bOnFlatGround = xPackage.m_xContacts.m_bOnFlatGround;
    pxBlock->m_bBlockedByWall = xPackage.m_xContacts.m_bBlockedByWall;
    pxBlock->m_bSteppingUp = false;
    pxBlock->m_bOnGround = xCorrection.m_bOnGround;
    pxBlock->SetPosition( xCorrection.m_xPosition );
    pxBlock->SetVelocity( xCorrection.m_xVelocity );
    pxBlock->SetDriveVelocity( xPackage.m_xDriveVelocity );
    xPackage.m_xPredictedPosition = xCorrection.m_xPosition;

    for ( size_t uLater = *uAge; uLater-- > 0; )
    {
        Predict_Package& xLater = xPrediction.GetPackage( uLater );
        for ( const Tovak_Msg_Player_Commands& xCommand : xLater.m_xCommands.Get() )
            TakeStep( xPlayer, *pxActor, xCommand );
        Predict_NoteResult( xLater, *pxBlock, xPrediction.m_xMove );
    }
}
