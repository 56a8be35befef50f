/*
 * Takes in the messages sent to a player's server entity and turns them into movement, weapon use,
 * aim help, respawns and teleports. HandleMessage sorts them by ID, and a command goes through
 * HandleInput to the living or the dead branch. For the living, movement comes before weapons,
 * because the muzzle is placed from the position the move has just given. Turning him from the
 * server is a small exchange: SendFacing sets m_bFacingPending, MoveBy ignores his own turning
 * while it is set, and his machine's answer clears it. Y points down throughout, so raising
 * something means subtracting from y.
 */
#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Interface/Tovak_Action_Manager.h"
#include "Interface/Tovak_Auto_Targeting_System.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Message_Player.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
constexpr float INPUT_MUZZLE_HEIGHT = 1.8f;
constexpr float INPUT_LONGEST_DEATH = 60.0f; // seconds, until the mission fails without a key
constexpr float INPUT_NARROWEST_VIEW = 0.01f;
constexpr float INPUT_POSTURE_NEWS_SECONDS = 0.8f; // beside the way there and back, when some updates are lost

constexpr float INPUT_WIDE_CONE = Mireo_Maths::Deg90;
constexpr float INPUT_USUAL_CONE = Mireo_Maths::DegToRad( 30.0f );
constexpr float INPUT_NARROW_CONE = Mireo_Maths::DegToRad( 7.5f );
constexpr float INPUT_TARGET_HOLD_SECONDS = 0.5f;

constexpr Mireo_Vector_3 TELEPORT_SEARCH_HALF_SIZE = { 3.5f, 2.5f, 3.5f };
// With y pointing down, a level floor has a normal of -1. The limit of -0.9 lets slopes of up to
// about 26 degrees count as floor.
constexpr float TELEPORT_FLOOR_NORMAL_Y = -0.9f; // at most
constexpr float TELEPORT_CLEARANCE = 0.075f;
constexpr int TELEPORT_TRIES_A_POLYGON = 4;
constexpr float TELEPORT_NEAR_SPAWN_POINT = 50.0f;
constexpr size_t TELEPORT_MAX_SPAWN_POINTS = 64;

bool Teleport_Fits( const Mireo_Dynamic_Object& xBody, const Mireo_Vector_3& xPlace )
{
    return Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPlace, *xBody.GetCollisionObject(), xBody.GetId() );
}

// On a slope the ground is higher at the edge of his box than under his middle, and would hold him.
Mireo_Vector_3 Teleport_FindRoomAbove( const Mireo_Dynamic_Object& xBody, const Mireo_Vector_3& xPlace )
{
    // Eleven tries, since both step 0 and step 10 count: from the place itself up to 0.25 above
    // it. If none fits, the place comes back unchanged, so a result from here is no proof that
    // there is room.
    constexpr float STEP = 0.025f;
    constexpr int STEPS = 10;
    for ( int iStep = 0; iStep <= STEPS; ++iStep )
    {
        const Mireo_Vector_3 xRaised = xPlace - Mireo_Vector_3{ 0.0f, STEP * static_cast<float>( iStep ), 0.0f };
        if ( Teleport_Fits( xBody, xRaised ) )
            return xRaised;
    }
    return xPlace;
}

std::optional<Mireo_Vector_3> Teleport_FindFloor( const Mireo_Dynamic_Object& xBody,
                                                  std::vector<Mireo_CollisionTriangle> axPolygons )
{
    // A random start, with the order kept, so that the first polygon is not favoured each time.
    // The list must not be empty, or the range would run from 0 to -1; OnTeleportRequest comes
    // here only when it has found triangles.
    std::ranges::rotate( axPolygons,
                         axPolygons.begin() + Mireo_Maths::RandomIntInRange( 0, static_cast<int>( axPolygons.size() ) - 1 ) );
    for ( const auto& [axCorners, xNormal] : axPolygons )
    {
        // The slope test is part of the loop's condition, so a polygon that is too steep gets no
        // try at all.
        for ( int iTry = 0; iTry < TELEPORT_TRIES_A_POLYGON && xNormal.y <= TELEPORT_FLOOR_NORMAL_Y; ++iTry )
        {
            const float fB = Mireo_Maths::RandomFloatInRange( 0.0f, 1.0f );
            const float fC = Mireo_Maths::RandomFloatInRange( 0.0f, 1.0f );
            // Two weights that add up to more than 1 would land outside the triangle, so the
            // offset is divided by their sum. Weights of 0.8 and 0.6 become about 0.57 and 0.43, a
            // point on the edge opposite the first corner, while 0.2 and 0.3 stay as they are.
            const Mireo_Vector_3 xOffset = ( axCorners[1] - axCorners[0] ) * fB + ( axCorners[2] - axCorners[0] ) * fC;
            const Mireo_Vector_3 xPlace =
                axCorners[0] + xOffset / std::max( fB + fC, 1.0f ) - Mireo_Vector_3{ 0.0f, TELEPORT_CLEARANCE, 0.0f };
            if ( Teleport_Fits( xBody, xPlace ) )
                return xPlace;
        }
    }
    return std::nullopt;
}

// Any that is near, or else the nearest.
std::optional<Mireo_Vector_3> Teleport_FindSpawnPoint( const Mireo_Dynamic_Object& xBody, const Mireo_Vector_3& xGoal )
{
    std::vector<Mireo_Vector_3> axPlaces;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( const Tovak_ServerEntity_SpawnPoint& xPoint ) {
        // The limit counts only points where he fits, so blocked ones do not use it up.
        if ( axPlaces.size() < TELEPORT_MAX_SPAWN_POINTS && Teleport_Fits( xBody, xPoint.m_xPosition ) )
            axPlaces.push_back( xPoint.m_xPosition );
    } );
    if ( axPlaces.empty() )
        return std::nullopt;

    // Near points all get the key 0 below, and min returns the first of equals, so it is this
    // random start that varies the choice. With distances of 30, 45 and 80, a start at the second
    // gives the order 45, 80, 30 and picks 45. If all are 50 or more away, the order matters only
    // between equal distances.
    std::ranges::rotate( axPlaces,
                         axPlaces.begin() + Mireo_Maths::RandomIntInRange( 0, static_cast<int>( axPlaces.size() ) - 1 ) );
    return std::ranges::min( axPlaces, {}, [&]( const Mireo_Vector_3& xPlace ) {
        const float fDistance = ( xPlace - xGoal ).Magnitude();
        return fDistance < TELEPORT_NEAR_SPAWN_POINT ? 0.0f : fDistance;
    } );
}
}

bool Tovak_ServerEntity_Player::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message gets an ID of its own, so that the switch can run without reading from it; it
    // ends in the default branch.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case TOVAK_MSG_PLAYER_INPUT: OnInputMessage( *pxMessage ); return true;
    case TOVAK_MSG_PLAYER_UPDATE_PACKAGE: Tovak_Message_Player::OnUpdatePackage( *this, *pxMessage ); return true;
    // What was still on its way when he was taken out of play has nothing to do with his new kit.
    case TOVAK_MSG_FIRE:
        // The message counts as handled even when it is ignored, so it does not go on to the base
        // class.
        if ( !IsInactive() )
            m_pxWeaponSystem->HandleFireMessage( pxMessage );
        return true;
    case TOVAK_MSG_DROP_ITEM:
        if ( !IsInactive() )
            m_pxWeaponSystem->HandleDropMessage( pxMessage );
        return true;
    case TOVAK_MSG_ITEM_ACTION:
        if ( !IsInactive() )
            m_pxWeaponSystem->HandleItemActionMessage( pxMessage );
        return true;
    case TOVAK_MSG_ACTION_REQUEST: return m_pxActionManager->HandleRequest( pxMessage );
    case TOVAK_MSG_PLAYER_HIDDEN_MODE:
        if ( uint32_t uModes = 0; MIREO_VERIFY( pxMessage->Read( uModes ), "pxData" ) )
            SetHiddenModeFlags( uModes );
        return true;
    case TOVAK_MSG_PLAYER_FOV:
        // The angle counts only outside networked games. The clamp keeps it above zero: 0 becomes
        // 0.01, and anything wider than half a turn becomes Pi.
        if ( float fAngle = 0.0f; MIREO_VERIFY( pxMessage->Read( fAngle ), "pxData" ) && !Tovak_Game_Mode::IsGameNetworked() )
            m_fFieldOfView = std::clamp( fAngle, INPUT_NARROWEST_VIEW, Mireo_Maths::Pi );
        return true;
    case TOVAK_MSG_RESPAWN_REQUEST: OnRespawnRequest( *pxMessage ); return true;
    // His machine has answered SendFacing, so the pending flag no longer keeps MoveBy from turning
    // him by his commands.
    case TOVAK_MSG_PLAYER_FACING: m_bFacingPending = false; return true;
    case TOVAK_MSG_TELEPORT: OnTeleportRequest( *pxMessage ); return true;
    default: return Tovak_ServerEntity_Actor::HandleMessage( pxMessage );
    }
}

// ---- His commands ----

void Tovak_ServerEntity_Player::OnInputMessage( const Mireo_Message& xMessage )
{
    // This comes before the command is read, so the remote track ends even if the command turns
    // out to be invalid.
    Tovak_Message_Player::DestroyRemoteTrack( *this );
    if ( Tovak_Msg_Player_Commands xCommand; MIREO_VERIFY( xMessage.Read( xCommand ) && xCommand.IsValid(), "pxData" ) )
        HandleInput( xCommand );
}

void Tovak_ServerEntity_Player::HandleInput( const Tovak_Msg_Player_Commands& xCommand )
{
    m_bInputReceived = true;
    // Being inactive counts as dead only in a networked game. Otherwise he must take the living
    // branch, because that is where TovakCommand_Present makes him active again.
    if ( IsDestroyed() || ( IsInactive() && Tovak_Game_Mode::IsGameNetworked() ) )
        HandleInputWhileDead( xCommand );
    else
        HandleInputWhileAlive( xCommand );
}

void Tovak_ServerEntity_Player::HandleInputWhileAlive( const Tovak_Msg_Player_Commands& xCommand )
{
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    m_bActionKey = xCommand.Has( TovakCommand_ActionKey );
    // The tap is only ever added here, never cleared, so a short press survives later commands
    // that come without the key.
    m_bActionKeyTapped |= m_bActionKey;
    m_bPrimaryUse = xCommand.Has( TovakCommand_PrimaryUse );
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_BINOCULARS] = xCommand.Has( TovakCommand_Binoculars );
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_LEANING] = xCommand.Has( TovakCommand_Leaning );
    m_fAimPitch = std::max( xCommand.GetPitch(), -xCommand.MAX_PITCH );
    // In a networked game the delay in the command is ignored and everyone gets the default.
    m_fTimeBombDelay = bNetworked ? xCommand.DEFAULT_TIME_BOMB_DELAY : xCommand.m_fTimeBombDelay;

    // A machine that predicts has only the command's time to go by.
    MoveBy( bNetworked ? HoldToPace( xCommand ) : xCommand,
            bNetworked ? xCommand.GetSeconds() : Mireo_Timers::GetGameFrameTime() );
    HandleWeaponInput( xCommand );
    // While he carries a corpse or is carried himself, the posture in the command is overruled and
    // he stands.
    const TovakPosture ePosture =
        m_uCarriedCorpseGuid == MIREO_GUID_UNREGISTERED && !IsCarried() ? xCommand.m_ePosture : TovakPosture_Standing;
    SetPosture( ePosture, true );
    HandleAimHelpInput( xCommand );
    if ( !bNetworked )
    {
        Plant( xCommand );
        if ( xCommand.Has( TovakCommand_StartPosition ) )
            MoveToStartPosition();
    }

    // This follows MoveBy, so a locked player is stopped after his command has been carried out.
    // The three flags in the other branch keep their last values for as long as he is locked.
    if ( IsLocked() )
    {
        StopMovement();
    }
    else
    {
        m_bFirstPerson = xCommand.Has( TovakCommand_FirstPerson );
        m_abBehaviourFlag[TOVAK_BEHAVIOUR_WEAPON_RAISED] = xCommand.Has( TovakCommand_WeaponRaised );
        m_abBehaviourFlag[TOVAK_BEHAVIOUR_ROCK_RAISED] = xCommand.Has( TovakCommand_RockRaised );
    }

    if ( bNetworked )
        return;
    if ( IsInactive() && xCommand.Has( TovakCommand_Present ) )
        SetInactive( false );
    // HandleInput sends no destroyed player here, so this test is about what the steps above may
    // have done to him.
    if ( !IsDestroyed() )
        PushPlayerClear();
}

// His own machine keeps him to the pace of his posture, and on the spot while he lies down, gets up or throws; but there all that
// begins and ends at another time. So he may be too fast for as long as news takes; then he must first have been up for as long
// again, or an altered program could always be.
Tovak_Msg_Player_Commands Tovak_ServerEntity_Player::HoldToPace( Tovak_Msg_Player_Commands xCommand )
{
    const Tovak_ClientEntity_Player* const pxShown = Tovak_ClientEntity_Player::FindByGuid( GetGuid() );
    // The posture is still the one from before this command, as SetPosture runs only after the
    // move. If no client entity is found, he counts as not rooted and gets the pace of his
    // posture.
    const Tovak_Pace xPace =
        pxShown && pxShown->IsRootedByAnimation() ? Tovak_Pace{} : Tovak_Pace::Get( static_cast<TovakPosture>( GetPosture() ) );
    const float fWalk = std::clamp( xCommand.GetWalk(), -xPace.m_fBackwards, xPace.m_fForwards );
    const float fStrafe = std::clamp( xCommand.GetStrafe(), -xPace.GetSideways(), xPace.GetSideways() );
    // The exact comparison is sound, because clamp returns a value within its limits unchanged.
    // Any difference means that he asked for more than his pace.
    if ( fWalk == xCommand.GetWalk() && fStrafe == xCommand.GetStrafe() )
    {
        // Ping is scaled from milliseconds to seconds. A ping of 200 gives 0.2 + 0.8, so he can
        // save up at most 1 second of haste.
        const float fNewsSeconds = Mireo_Network::GetPlayerPing( GetGuid() ) * 0.001f + INPUT_POSTURE_NEWS_SECONDS;
        // Only time within the pace and not prone is saved up; lying down neither adds to it nor
        // takes from it.
        if ( GetPosture() != TOVAK_HUMAN_POSTURE_PRONE )
            m_fHasteSeconds = std::min( m_fHasteSeconds + xCommand.GetSeconds(), fNewsSeconds );
        return xCommand;
    }

    // Each command that is too fast uses up its own length. With 1 second saved, one of 0.05
    // seconds leaves 0.95 and passes unchanged. The max gives exactly 0 once the rest is used up,
    // so the test below works, and the command that uses up the last of it is already held back.
    m_fHasteSeconds = std::max( m_fHasteSeconds - xCommand.GetSeconds(), 0.0f );
    if ( m_fHasteSeconds == 0.0f )
        xCommand.SetAxes( fWalk, fStrafe );
    return xCommand;
}

void Tovak_ServerEntity_Player::MoveBy( const Tovak_Msg_Player_Commands& xCommand, float fSeconds )
{
    const PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    // The time is refilled with every command while he is locked and runs down at the end of this
    // method, so limited turning goes on for a while after the lock has ended.
    if ( IsLocked() )
        m_fLimitedTurnSeconds = LIMITED_TURN_SECONDS;

    Tovak_MoveRules xRules;
    xRules.m_fSeconds = fSeconds;
    xRules.m_fIndoorFactor = m_fIndoorFactor;
    xRules.m_bCarrying = m_uCarriedCorpseGuid != MIREO_GUID_UNREGISTERED;
    // Until his machine has answered, his commands still carry the old direction and would undo
    // the facing the server gave him.
    xRules.m_bMayTurn = xOrders.HasFlag( TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL ) && !m_bFacingPending;
    xRules.m_bMayMove = xOrders.HasFlag( TOVAK_PUPPET_ALLOW_POSITION_CONTROL ) && !IsPlayingLandAnim();
    xRules.m_bKeepDesired = xOrders.HasFlag( TOVAK_PUPPET_USE_POSITION );
    xRules.m_bLimitedTurn = m_fLimitedTurnSeconds > 0.0f;
    if ( xOrders.HasFlag( TOVAK_PUPPET_LAYING_WIRE ) )
    {
        // It may have gone since his last update, by a blast or a load.
        const Tovak_ServerEntity_PhysicalObject* const pxTripwire =
            Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uLockingGuid );
        // Without the tripwire he is tethered to the spot where he stands.
        xRules.m_xTether = pxTripwire ? pxTripwire->GetPosition() : GetPosition();
    }
    if ( !Tovak_Game_Mode::IsGameNetworked() )
    {
        // The rules take the change in lean and not the lean itself, so the old value must be kept
        // before the update.
        const float fLeanBefore = m_xLean.GetValue();
        m_xLean.Update( xCommand.Has( TovakCommand_LeanLeft ), xCommand.Has( TovakCommand_LeanRight ), fSeconds );
        xRules.m_fLeanChange = m_xLean.GetValue() - fLeanBefore;
    }

    m_xMove.m_xDesired = m_xPuppetVelocity; // a director may have written it
    Tovak_Message_Player::ExecuteCommand( GetGuid(), *m_pxDynamicObject, xCommand, xRules, m_xMove );
    // Copied back so that both hold the same velocity after the move, and the copy above picks up
    // only what was written in between.
    m_xPuppetVelocity = m_xMove.m_xDesired;
    m_fLimitedTurnSeconds = std::max( m_fLimitedTurnSeconds - fSeconds, 0.0f );
}

// His machine has done the changing of hands, with all its waiting: here they only follow.
void Tovak_ServerEntity_Player::ChooseItems( const Tovak_Msg_Player_Commands& xCommand )
{
    m_pxWeaponSystem->SetPointerSlot( TOVAK_LIST_WEAPONS, static_cast<Tovak_Item_Type>( xCommand.m_aucSlots[0] ) );
    m_pxWeaponSystem->SetPointerSlot( TOVAK_LIST_ITEMS, static_cast<Tovak_Item_Type>( xCommand.m_aucSlots[1] ) );
    m_pxWeaponSystem->SelectItem( xCommand.GetHeldItem(), true );
    // Cleared by every command and set again by DropHeldWeapon later in the same one, so after a
    // drop it lasts until the next command chooses its items.
    m_pxWeaponSystem->m_bKeepLowered = false;
}

void Tovak_ServerEntity_Player::HandleWeaponInput( const Tovak_Msg_Player_Commands& xCommand )
{
    m_pxWeaponSystem->SetMuzzleOrientation( Mireo_Euler_3{ m_fAimPitch, xCommand.GetYaw(), 0.0f }.ToMatrix() );
    m_pxWeaponSystem->SetMuzzlePosition( GetPosition() - Mireo_Vector_3{ 0.0f, INPUT_MUZZLE_HEIGHT, 0.0f } );
    // This is asked for before the items are chosen, so it meets the weapon that the previous
    // command left in his hands.
    if ( xCommand.Has( TovakCommand_Reload ) )
        m_pxWeaponSystem->RequestReload();
    ChooseItems( xCommand );

    Tovak_Weapon* const pxHeld = m_pxWeaponSystem->GetEquippedWeapon();
    if ( !pxHeld )
        return;

    // The server may have equipped something other than what his machine shows, so readying and
    // dropping are done only when both agree.
    const bool bSameItem = pxHeld->GetType() == xCommand.GetHeldItem();
    if ( xCommand.Has( TovakCommand_Sling ) )
        pxHeld->Sling( true );
    if ( xCommand.Has( TovakCommand_ReadyItem ) && bSameItem )
        pxHeld->ResetState();
    if ( xCommand.Has( TovakCommand_Drop ) )
        DropHeldWeapon( *pxHeld, bSameItem );
    if ( xCommand.Has( TovakCommand_Throw ) )
    {
        // A rock is looked up by its type and need not be the item in his hands; it may also be
        // missing, hence the null test below.
        Tovak_Weapon* const pxThrown =
            xCommand.Has( TovakCommand_RockRaised ) ? m_pxWeaponSystem->FindWeapon( TOVAK_ITEM_ROCK ) : pxHeld;
        if ( pxThrown && !pxThrown->IsFiring() )
            pxThrown->StartWindUp();
    }
}

// On a bad line he may ask for what he has lost here already, by dying or in the last round.
void Tovak_ServerEntity_Player::DropHeldWeapon( Tovak_Weapon& xHeld, bool bAsAsked )
{
    // Only a two-handed item can be dropped, and only if it is the one his machine meant. A
    // mismatch is expected with an external network, so the assertion lets it pass there, and the
    // request is ignored.
    const bool bMayDrop = bAsAsked && Tovak_Inventory::IsTwoHandedItem( xHeld.GetType() );
    MIREO_ASSERT( bMayDrop || Mireo_Network::IsExternalNetworkActive(), "Ignoring drop weapon request" );
    if ( !bMayDrop )
        return;

    if ( xHeld.IsSlinging() || xHeld.IsSlung() ) // his machine has it in his hands again
        xHeld.ResetState();
    xHeld.PutDown( true );
    m_pxWeaponSystem->m_bKeepLowered = true;
}

void Tovak_ServerEntity_Player::HandleAimHelpInput( const Tovak_Msg_Player_Commands& xCommand )
{
    Tovak_Auto_Targeting_System& xFinder = *m_pxAimHelp;
    xFinder.m_bOn |= xCommand.Has( TovakCommand_AimHelpOn );
    // If a command asks for both cones, the wide one wins.
    xFinder.m_fCone = xCommand.Has( TovakCommand_WideCone )     ? INPUT_WIDE_CONE
                      : xCommand.Has( TovakCommand_NarrowCone ) ? INPUT_NARROW_CONE
                                                                : INPUT_USUAL_CONE;
    if ( xCommand.Has( TovakCommand_CycleTargets ) )
    {
        xFinder.StartCycling();
        if ( xCommand.Has( TovakCommand_NextTarget ) )
        {
            xFinder.CycleNext();
            // A step to the next target takes away the hold time. Cycling without a step leaves it
            // as it was, and the first command without cycling sets it back to half a second.
            xFinder.m_fHoldTime = 0.0f;
        }
    }
    else
    {
        xFinder.StopCycling();
        xFinder.m_fHoldTime = INPUT_TARGET_HOLD_SECONDS;
    }
    // Applied last, so that off wins when a command holds both on and off. With neither, the state
    // stays as it was.
    xFinder.m_bOn &= !xCommand.Has( TovakCommand_AimHelpOff );
}

void Tovak_ServerEntity_Player::HandleInputWhileDead( const Tovak_Msg_Player_Commands& xCommand )
{
    ChooseItems( xCommand );
    const bool bKey = xCommand.Has( TovakCommand_ActionKey );

    if ( Tovak_Game_Mode::IsGameNetworked() && !Tovak_Game_Mode::IsGameCoop() )
    {
        // The flag is set by OnRespawnRequest and must outlast the two calls below, so it is kept
        // here and put back after them.
        const bool bReady = m_bReady;
        ForgetMovement();
        StopMovement();
        m_bReady = bReady;
    }
    else if ( IsAnyPlayerAlive() )
    {
        if ( !m_bReviveRequested )
            LieStill();
    }
    else
    {
        // With everyone dead, what counts is the time since the latest death, which is the
        // smallest of all the dead times. Players dead for 70 and 20 seconds give 20, so without
        // the key the mission goes on for another 40. With the key, EARLIEST_GIVING_UP is the
        // limit instead.
        float fSinceLastDeath = m_fDeadTime;
        s_xPlayerList.ForEach( [&]( Tovak_ServerEntity_Player& xPlayer ) {
            xPlayer.LieStill();
            fSinceLastDeath = std::min( fSinceLastDeath, xPlayer.m_fDeadTime );
        } );
        if ( fSinceLastDeath > ( bKey ? EARLIEST_GIVING_UP : INPUT_LONGEST_DEATH ) && !Tovak_Mission_State::IsMissionEnding() )
            Tovak_Mission_State::SetMissionFailed( Tovak_Mission_State::MESSAGE_PLAYER_DEAD, 0.0f );
    }
    m_bActionKey = bKey;
    m_bActionKeyTapped |= bKey;
}

// ---- Other requests ----

void Tovak_ServerEntity_Player::OnRespawnRequest( const Mireo_Message& xMessage )
{
    // This is set before the skin is looked at, so a skin that is unreadable or not allowed does
    // not cost him his respawn; he just keeps the one he has.
    m_bReady = m_bRespawnRequested = true;

    Tovak_Skin_Type eSkin = TOVAK_SKIN_NULL;
    if ( Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH && xMessage.Read( eSkin ) &&
         Tovak_Animation::IsSkinValidForMultiplayer( eSkin ) )
    {
        m_eCharacterType = eSkin;
        CheckTeamSkin();
    }
}

// The level may send him somewhere, but no client may.
void Tovak_ServerEntity_Player::OnTeleportRequest( const Mireo_Message& xMessage )
{
    Tovak_Message_Teleport xTeleport;
    if ( !MIREO_VERIFY( xMessage.m_iSourceMachine == MIREO_LOCAL_MACHINE && xMessage.Read( xTeleport ),
                        "Invalid teleport request" ) )
        return;

    // The box is 7 by 5 by 7 around the goal. The call below fetches what this one gathered, so
    // nothing that gathers triangles may come between them.
    Mireo_Dynamics_System::GetLevelTrianglesInBox( Mireo_AABB::FromCentre( xTeleport.m_xPosition, TELEPORT_SEARCH_HALF_SIZE ) );
    const std::span<const Mireo_CollisionTriangle> axNear = Mireo_Dynamics_System::GetGatheredTriangles();
    const bool bOverNothing = axNear.empty();
    const std::optional<Mireo_Vector_3> xPlace = bOverNothing
                                                     ? Teleport_FindSpawnPoint( *m_pxDynamicObject, xTeleport.m_xPosition )
                                                     : Teleport_FindFloor( *m_pxDynamicObject, { axNear.begin(), axNear.end() } );
    // Over nothing and without a free spawn point, the request is dropped. If there is ground but
    // no room on it, he stays where he is and still takes the new direction.
    if ( xPlace || !bOverNothing )
        Teleport( xPlace.value_or( GetPosition() ), xTeleport.m_xDirection );
}

void Tovak_ServerEntity_Player::Teleport( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection )
{
    ForgetMovement();
    // A place that already fits is used as it is, at step 0. The raising is for places nobody has
    // tested, such as his own position when no floor was found.
    SetPositionAndDirection( Teleport_FindRoomAbove( *m_pxDynamicObject, xPosition ), xDirection );
    Tovak_Message_Player::ResetRemoteTrack( *this );
    SendFacing(); // or his next command would turn him back
}

// ---- To his machine ----

// The flag comes first: on the host the answer arrives within the call.
void Tovak_ServerEntity_Player::SendFacing()
{
    // Set after the send, the flag would overwrite the host's answer and stay set with no further
    // answer on its way.
    m_bFacingPending = true;
    m_fFacingSentTime = Mireo_Timers::GetTotalGameTime();
    SendToOwnMachine( Mireo_Network::CreateMessage( TOVAK_MSG_PLAYER_FACING, GetOrientation().GetColumn( 2 ) ) );
}

void Tovak_ServerEntity_Player::SendDirectorActionDone( bool bDecrementAmmo, Tovak_Item_Type eType )
{
    MIREO_ASSERT( !( bDecrementAmmo && eType == TOVAK_ITEM_NULL ), "Trying to decrement, but ammo type not set" );
    SendToOwnMachine( bDecrementAmmo ? Mireo_Network::CreateMessage( TOVAK_MSG_DECREMENT_PLANTABLE, eType )
                                     : Mireo_Network::AllocateMessage( TOVAK_MSG_DIRECTOR_ACTION_DONE ) );
    // With the flag gone, MoveBy no longer tethers him to the tripwire.
    m_xCurrentPuppetInstructions.ClearFlags( TOVAK_PUPPET_LAYING_WIRE );
}

// All of these are said once only.
void Tovak_ServerEntity_Player::SendToOwnMachine( Mireo_Message* pxMessage, uint32_t uTo ) const
{
    MIREO_ASSERT( pxMessage, "Failed to create message" );
    SendReliably( pxMessage, uTo );
}
