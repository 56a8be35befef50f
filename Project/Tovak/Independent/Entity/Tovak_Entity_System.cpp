/*
 * Decides what becomes of a message whose client half doesn't exist on this machine, and names the
 * record type that replicates each class. InstallHooks hands these functions to the engine, which
 * calls them through its project hooks. A message first meets the factory for create messages,
 * then the check whether a create message must be asked for, and last the handlers that build from
 * an update or drop what is of no use; the first that returns true ends the matter. Returning true
 * therefore means "dealt with", even where the message was merely dropped, and false passes it on,
 * in the end to the engine. The class lists must agree with each other, as a class that waits for
 * its create message never reaches the code that builds from updates.
 */
#include "Entity/Tovak_Entity_System.h"

#include "Ai/Tovak_AI_Speech.h"
#include "ChunkSystem/Tovak_Chunk_Entity.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Mireo_Env_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"

// People
#include "Entity/Dynamic/Human/Tovak_ClientEntity_BadGuy.h"
#include "Entity/Tovak_Message_BadGuy.h"

// Rats
#include "Entity/Dynamic/Tovak_ClientEntity_Rat.h"
#include "Entity/Tovak_Message_Rat.h"

// Players
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Network/Tovak_Message_Player.h"

// What flies, is dropped or is carried
#include "Entity/Dynamic/Tovak_ClientEntity_DroppedObject.h"
#include "Entity/Dynamic/Tovak_ClientEntity_ProjectileObject.h"
#include "Entity/Tovak_Message_Attachment.h"
#include "Entity/Tovak_Message_Projectile.h"

// Vehicles and guns
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_MachineGunNest.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"
#include "Entity/Tovak_Message_Vehicle.h"

// The level's objects and events
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Event/Tovak_ClientEntity_EventGame.h"
#include "Entity/Event/Tovak_ClientEntity_Event_IntermittentSound.h"
#include "Entity/Event/Tovak_Message_BulletCam.h"
#include "Entity/Event/Tovak_Message_EventGame.h"
#include "Entity/Event/Tovak_Message_IntermittentSound.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_SmokeManager.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_Wind.h"
#include "Entity/Event/Volume/Tovak_Message_SmokeManager.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Static/Tovak_ClientEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ClientEntity_Building.h"
#include "Entity/Static/Tovak_ClientEntity_Crater.h"
#include "Entity/Static/Tovak_ClientEntity_Glass.h"
#include "Entity/Static/Tovak_ClientEntity_Light.h"
#include "Entity/Static/Tovak_ClientEntity_PickupObject.h"
#include "Entity/Static/Tovak_ClientEntity_StaticObject.h"
#include "Entity/Static/Tovak_ClientEntity_Tripwire.h"
#include "Entity/Static/Tovak_Fragments.h"
#include "Entity/Static/Tovak_Message_Building.h"
#include "Entity/Static/Tovak_Message_PickupObject.h"
#include "Entity/Static/Tovak_Message_StaticObject.h"
#include "Entity/Static/Tovak_Message_Tripwire.h"

namespace
{
// Their updates don't say enough to build them.
constexpr uint16_t s_ausBuiltFromCreateMessage[] = { MireoEntityClass_StaticObject,   MireoEntityClass_PickupObject,
                                                     MireoEntityClass_AdvancedLight,  MireoEntityClass_Door,
                                                     MireoEntityClass_Lift,           TovakEntityClass_NPC,
                                                     TovakEntityClass_Player,         TovakEntityClass_Building,
                                                     TovakEntityClass_Tripwire,       TovakEntityClass_Dropped_Object,
                                                     TovakEntityClass_Planted_Object, TovakEntityClass_RuntimePickup,
                                                     TovakEntityClass_SmokeManager,   TovakEntityClass_AssassinationTarget };

// The record has GetNumFields and RegisterFields.
template <class Record> bool RegisterRecord( uint16_t usMsgID, uint16_t usClassification )
{
    // One pair of message and class may have only one record type, so a class that is listed
    // twice, or registered twice, is caught here.
    MIREO_ASSERT( !Mireo_NetMsg::FindNetMsgObject( usMsgID, usClassification ), "already exists" );
    // The field count and the size of the record are fixed on construction, before RegisterFields
    // describes the fields; EndRegistration has to come after the last of them.
    Mireo_NetMsg* const pxType = new Mireo_NetMsg( usMsgID, usClassification, Record::GetNumFields(), sizeof( Record ) );
    Record::RegisterFields( *pxType );
    pxType->EndRegistration();
    // Always true, so that RegisterUpdateMessage can return the call itself as its "registered"
    // answer.
    return true;
}

// A machine that is still on its way into a game builds nothing, for the server may yet be in another level; and until the match
// is played, nothing but players.
bool IsReadyForClientHalf( const Mireo_Message* pxMessage )
{
    // The host, and a game without an external network, have no joining to wait for, so nothing is
    // held back there.
    if ( Mireo_Network::IsServer() || !Mireo_Network::IsExternalNetworkActive() )
        return true;
    // Both halves of the test matter: even a player is refused before the game is joined. Once it
    // is joined but not yet being played, a message with the sub id 0x8002 passes, while one for
    // an NPC, 0x8001, does not.
    return Tovak_Game_Client::IsGameJoined() &&
           ( pxMessage->GetSubID() == TovakEntityClass_Player || Tovak_Game_Client_Network::IsGamePlaying() );
}

// Serves the classes that share the general create message and differ only by sub id. A class that
// is added to s_ausBuiltFromCreateMessage needs a case here, or a create message of its own in
// Tovak_ClientEntity_Factory; otherwise its updates ask for a create message that builds nothing.
bool CreateFromCreateMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetSubID() )
    {
    case MireoEntityClass_StaticObject: Tovak_ClientEntity_StaticObject::Create( pxMessage ); return true;
    case MireoEntityClass_PickupObject: Tovak_ClientEntity_PickupObject::Create( pxMessage ); return true;
    case TovakEntityClass_NPC: Tovak_ClientEntity_BadGuy::Create( pxMessage ); return true;
    case TovakEntityClass_Player: Tovak_ClientEntity_Player::CreateFromMessage( pxMessage ); return true;
    case TovakEntityClass_Building: Tovak_ClientEntity_Building::Create( pxMessage ); return true;
    case TovakEntityClass_Tripwire: Tovak_ClientEntity_Tripwire::Create( pxMessage ); return true;
    case TovakEntityClass_Dropped_Object: Tovak_ClientEntity_DroppedObject::Create( pxMessage ); return true;
    case TovakEntityClass_Planted_Object: Tovak_ClientEntity_PlantedObject::Create( pxMessage ); return true;
    case TovakEntityClass_RuntimePickup: Tovak_ClientEntity_RuntimePickup::Create( pxMessage ); return true;
    case TovakEntityClass_SmokeManager: Tovak_ClientEntity_SmokeManager::Create( pxMessage ); return true;
    case TovakEntityClass_AssassinationTarget: Tovak_ClientEntity_AssassinationTarget::Create( pxMessage ); return true;
    // The false lets the message run on through the later steps. They have no case for a create
    // message either, so it ends with the engine.
    default: MIREO_FAIL( "unhandled object Class in Tovak_ClientEntity_Factory()." ); return false;
    }
}

// Runs only after RequestClientCreate has declined the message, so a class that also stood in
// s_ausBuiltFromCreateMessage would never get here. For those listed below, the update that found
// no client half is itself what the new one is built from, and nothing is asked of the server.
bool CreateFromClientUpdate( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetSubID() )
    {
    case MireoEntityClass_DestructibleLight: Tovak_ClientEntity_DestructibleLight::Create( pxMessage ); return true;
    // All that is thrown or fired shares one client class. The same nine classes share
    // Tovak_Message_Projectile in RegisterUpdateMessage, so a new one belongs in both lists.
    case TovakEntityClass_StickGrenade:
    case TovakEntityClass_Rock:
    case TovakEntityClass_SmokeGrenade:
    case TovakEntityClass_PineappleGrenade:
    case TovakEntityClass_Rocket:
    case TovakEntityClass_Shell:
    case TovakEntityClass_TBomb:
    case TovakEntityClass_TNT:
    case TovakEntityClass_ReloadableRocket: Tovak_ClientEntity_ProjectileObject::Create( pxMessage ); return true;
    // One client class for all of these, though their updates differ: the tank has a record of its
    // own, and the armoured car has none.
    case TovakEntityClass_Tank:
    case TovakEntityClass_Truck:
    case TovakEntityClass_Train:
    case TovakEntityClass_Motorbike:
    case TovakEntityClass_Car:
    case TovakEntityClass_Halftrack:
    case TovakEntityClass_TaxiPlane:
    case TovakEntityClass_Launcher:
    case TovakEntityClass_ArmouredCar:
    case TovakEntityClass_Artillery: Tovak_ClientEntity_Vehicle::Create( pxMessage ); return true;
    case TovakEntityClass_Wind: Tovak_ClientEntity_Wind::Create( pxMessage ); return true;
    case TovakEntityClass_IntermittentSound:
    case TovakEntityClass_MaskingSound: Tovak_ClientEntity_Event_IntermittentSound::Create( pxMessage ); return true;
    case TovakEntityClass_GameEvent: Tovak_ClientEntity_EventGame::Create( pxMessage ); return true;
    case TovakEntityClass_Crater: Tovak_ClientEntity_Crater::Create( pxMessage ); return true;
    // Kept apart from the vehicles, with its own client class and its own record.
    case TovakEntityClass_MachineGunNest: Tovak_ClientEntity_MachineGunNest::Create( pxMessage ); return true;
    case TovakEntityClass_BulletCam: Tovak_ClientEntity_BulletCam::Create( pxMessage ); return true;
    case TovakEntityClass_Rat: Tovak_ClientEntity_Rat::Create( pxMessage ); return true;
    // Not an error: the class is simply not the game's to build from an update, and the engine
    // gets the message.
    default: return false;
    }
}

// Pickups have a second kind of update, with its own message id. NeedsCreateMessage doesn't look
// for that id, so this one builds the client half at once, while a plain MIREO_MSG_CLIENTUPDATE
// for the same pickup is dropped and answered with a request.
bool CreateFromPickupUpdate( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetSubID() )
    {
    case TovakEntityClass_Dropped_Object: Tovak_ClientEntity_DroppedObject::Create( pxMessage ); return true;
    case TovakEntityClass_RuntimePickup: Tovak_ClientEntity_RuntimePickup::Create( pxMessage ); return true;
    case TovakEntityClass_Planted_Object: Tovak_ClientEntity_PlantedObject::Create( pxMessage ); return true;
    // Every other sub id counts as an ordinary pickup, so this function never returns false.
    default: Tovak_ClientEntity_PickupObject::Create( pxMessage ); return true;
    }
}

// Who speaks as soon as he is there, as after a load, is heard from where the server has him.
void SpeakWithoutClientHalf( const Mireo_Message& xMessage )
{
    // Looks among the server halves, so the line is played only on a machine that has the
    // speaker's. Without one the message isn't even read, and nothing is heard.
    const auto* const pxSpeaker = Tovak_ServerEntity_PhysicalObject::FindByGuid( xMessage.m_uFrom );
    if ( Tovak_Message_Speech xSpeech; pxSpeaker && xMessage.Read( xSpeech ) )
        Tovak_AI_Speech::PlayLine( xSpeech, xMessage.m_uFrom, pxSpeaker->GetPosition() );
}

// The last step before the engine. Each message id falls into one of three groups: those that
// build a client half, those that are acted on without one, and those that are swallowed, with or
// without a report.
bool HandleWithoutClientHalf( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_CLIENTUPDATE: return CreateFromClientUpdate( pxMessage );
    case MIREO_MSG_PICKUP_CLIENTUPDATE: return CreateFromPickupUpdate( pxMessage );
    case MIREO_MSG_GLASS_CLIENTCREATE: Tovak_ClientEntity_Glass::Create( pxMessage ); return true;
    // There is no client half to remove, as the pickup was taken before this machine had built it.
    // What remains is to note its GUID as destroyed.
    case MIREO_MSG_PICKUP_COLLECTED: Mireo_Entity_System::NoteDestroyedGuid( pxMessage->m_uFrom ); return true;

    // This and the muzzle flash messages are reported because something is lost with them, but
    // they still count as dealt with, so the engine doesn't see them.
    case TOVAK_MSG_INVENTORY_ADD: MIREO_FAIL( "Client add item message lost!" ); return true;
    case TOVAK_MSG_FIRE_NOTIFY:
    case TOVAK_MSG_FIRE_NOTIFY_TRACER: MIREO_FAIL( "Muzzleflash message ignored" ); return true;
    case TOVAK_MSG_SPEECH: SpeakWithoutClientHalf( *pxMessage ); return true;

    // Of no use to a client half that is built later.
    case TOVAK_MSG_ATTACHMENT_CLIENTUPDATE:
    // These return true without a report: to arrive before the client half is normal for them.
    // Were they left out, they would fall to the default and go on to the engine.
    case TOVAK_MSG_CORPSE_CARRIED:
    case TOVAK_MSG_IMPACT:
    case TOVAK_MSG_PLAY_SOUND:
    case TOVAK_MSG_STOP_FIRING: // a game that was saved in the middle of a burst
    case TOVAK_MSG_TELEPORT:
    case TOVAK_MSG_VEHICLE_PASSENGER: return true;

    default: return false;
    }
}
}

void Tovak_Entity_System::InstallHooks()
{
    // Assigns the whole set of hooks at once, so a hook that isn't named here goes back to its
    // default. Designated initialisers must keep the order in which the engine declares the
    // members.
    Mireo_Entity_System::s_xProjectHooks = { .m_pfnCreateClientEntity = CreateClientEntityFromMessage,
                                             .m_pfnRegisterUpdateMessage = RegisterUpdateMessage,
                                             .m_pfnGetHeartbeatOverride = GetHeartbeatOverride,
                                             .m_pfnCreateEntity = Tovak_Chunk_Entity::CreateEntity,
                                             .m_pfnGetCreateFlags = Tovak_Chunk_Entity::GetCreateFlags };
    // The fragment system keeps its hook in a place of its own, apart from the entity system's
    // set.
    Mireo_Fragment_System::s_pfnCreateFragmentObject = Tovak_Fragments::CreateFragmentObject;
}

// The entry point from the engine, and the only function here that accepts a null message: the
// ones it calls read the message without a check.
bool Tovak_Entity_System::CreateClientEntityFromMessage( const Mireo_Message* pxMessage )
{
    // A destruct is the engine's even when everything else is dropped, for it blocks the GUID.
    if ( !pxMessage || pxMessage->GetMsgID() == MIREO_MSG_DESTRUCT )
        return false;
    // Without an environment there is nothing to put an entity into, so the message is dropped.
    // True keeps the engine from taking it up instead.
    if ( !Mireo_Env_System::GetEnvironment() )
        return true;

    // The order decides. An NPC's update is no create message, so the factory declines it; its
    // class is in the list, so a request goes out and the chain stops. A tank's update passes both
    // steps and is built as a vehicle in the third.
    return Tovak_ClientEntity_Factory( pxMessage ) || RequestClientCreate( pxMessage ) || HandleWithoutClientHalf( pxMessage );
}

// Goes by message id first; only TOVAK_MSG_CLIENTCREATE then needs the sub id to tell the classes
// apart.
bool Tovak_ClientEntity_Factory( const Mireo_Message* pxMessage )
{
    // This holds back every kind of message, not just create messages, as all of them come through
    // here first. With false instead of true, an early update would go on to the next step and
    // send a request, or build a client half too soon.
    if ( !IsReadyForClientHalf( pxMessage ) )
        return true;

    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_CLIENTCREATE: return CreateFromCreateMessage( pxMessage );
    // Advanced lights have a create message of their own, which is why they are in
    // s_ausBuiltFromCreateMessage but have no case in CreateFromCreateMessage.
    case MIREO_MSG_ADVANCEDLIGHT_CLIENTCREATE: Tovak_ClientEntity_AdvancedLight::Create( pxMessage ); return true;
    case MIREO_MSG_DOOR_CLIENTCREATE: MIREO_FAIL( "Doors no longer supported" ); return true;
    // Unlike the door's, this message is not held here: after the report it passes the later
    // steps, which don't know it, and goes to the engine.
    case MIREO_MSG_LIFT_CLIENTCREATE: MIREO_FAIL( "Lifts no longer supported" ); return false;
    default: return false;
    }
}

// Expects a message that isn't null, and only answers the question; sending is left to
// RequestClientCreate.
bool Tovak_Entity_System::NeedsCreateMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    // For an update the class decides. The two player messages below need the create message
    // whatever their sub id, as neither can build a client half.
    case MIREO_MSG_CLIENTUPDATE: return std::ranges::count( s_ausBuiltFromCreateMessage, pxMessage->GetSubID() ) > 0;
    case TOVAK_MSG_RESPAWN_RESET:
    case TOVAK_MSG_PLAYER_POSTURE: return true;
    default: return false;
    }
}

// Nothing records that a request is under way: each further update that comes before the client
// half exists sends another. The update itself isn't kept, so the client half starts from what the
// create message says.
bool Tovak_Entity_System::RequestClientCreate( const Mireo_Message* pxMessage )
{
    if ( !NeedsCreateMessage( pxMessage ) )
        return false;

    Mireo_Message* const pxRequest = Mireo_Network::AllocateMessage( MIREO_MSG_REQUEST_CLIENTCREATE );
    if ( MIREO_VERIFY( pxRequest, "ERROR - Could not create RequestCreateMsg" ) )
    {
        // The request goes back to the entity that sent the update, for its GUID is all that is
        // needed to find the server half.
        pxRequest->m_uTo = pxMessage->m_uFrom;
        Mireo_Network::SendMessage( pxRequest );
    }
    // True even if no message could be allocated. The update is dropped then too, and the next one
    // tries again.
    return true;
}

// Picks the record by message id and class together. Only two message ids are the game's concern
// here; for any other the answer is false, whatever the class.
bool Tovak_Entity_System::RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification )
{
    // Attachments come before the switch because their record is the same for every class that can
    // carry them.
    if ( usMsgID == TOVAK_MSG_ATTACHMENT_CLIENTUPDATE )
        return RegisterRecord<Tovak_Message_Attachment>( usMsgID, usClassification );
    if ( usMsgID != MIREO_MSG_CLIENTUPDATE )
        return false;

    // clang-format off
    switch ( usClassification )
    {
    // People
    case TovakEntityClass_NPC:                 return RegisterRecord<Tovak_Message_BadGuy>( usMsgID, usClassification );

    // Rats
    case TovakEntityClass_Rat:                 return RegisterRecord<Tovak_Message_Rat>( usMsgID, usClassification );

    // Players
    case TovakEntityClass_Player:              return RegisterRecord<Tovak_Message_Player>( usMsgID, usClassification );

    // What flies, and what is dropped
    case TovakEntityClass_StickGrenade:
    // This group shares a record as it shares a client class. A dropped object has a different
    // one, and its client half is built from a create message.
    case TovakEntityClass_Rock:
    case TovakEntityClass_SmokeGrenade:
    case TovakEntityClass_PineappleGrenade:
    case TovakEntityClass_Rocket:
    case TovakEntityClass_Shell:
    case TovakEntityClass_TBomb:
    case TovakEntityClass_TNT:
    case TovakEntityClass_ReloadableRocket:    return RegisterRecord<Tovak_Message_Projectile>( usMsgID, usClassification );
    case TovakEntityClass_Dropped_Object:      return RegisterRecord<Tovak_Message_DroppedObject>( usMsgID, usClassification );

    // Vehicles and guns. The armoured car's updates travel whole.
    case TovakEntityClass_Truck:
    case TovakEntityClass_Train:
    case TovakEntityClass_Motorbike:
    case TovakEntityClass_Car:
    case TovakEntityClass_Halftrack:
    case TovakEntityClass_TaxiPlane:
    case TovakEntityClass_Launcher:
    case TovakEntityClass_Artillery:           return RegisterRecord<Tovak_Message_Vehicle>( usMsgID, usClassification );
    // Separate from the group above although the client class is the same, so a field that is
    // added to Tovak_Message_Vehicle doesn't by itself say anything about the tank's record.
    case TovakEntityClass_Tank:                return RegisterRecord<Tovak_Message_Tank>( usMsgID, usClassification );
    case TovakEntityClass_MachineGunNest:      return RegisterRecord<Tovak_Message_MachineGunNest>( usMsgID, usClassification );

    // The level's objects and events
    case MireoEntityClass_StaticObject:
    // An assassination target uses the static object's record but has its own client class, so a
    // change to that record touches both.
    case TovakEntityClass_AssassinationTarget: return RegisterRecord<Tovak_Message_StaticObject>( usMsgID, usClassification );
    case MireoEntityClass_PickupObject:
    case TovakEntityClass_RuntimePickup:       return RegisterRecord<Tovak_Message_PickupObject>( usMsgID, usClassification );
    case TovakEntityClass_Building:            return RegisterRecord<Tovak_Message_Building>( usMsgID, usClassification );
    case TovakEntityClass_Tripwire:            return RegisterRecord<Tovak_Message_Tripwire>( usMsgID, usClassification );
    case TovakEntityClass_SmokeManager:        return RegisterRecord<Tovak_Message_SmokeManager>( usMsgID, usClassification );
    case TovakEntityClass_Wind:                return RegisterRecord<Tovak_Message_Wind>( usMsgID, usClassification );
    case TovakEntityClass_IntermittentSound:   return RegisterRecord<Tovak_Message_IntermittentSound>( usMsgID, usClassification );
    case TovakEntityClass_GameEvent:           return RegisterRecord<Tovak_Message_EventGame>( usMsgID, usClassification );
    case TovakEntityClass_BulletCam:           return RegisterRecord<Tovak_Message_BulletCam>( usMsgID, usClassification );

    // Also reached by classes that CreateFromClientUpdate does build: the destructible light, the
    // masking sound, the crater and the armoured car. Having no record here doesn't mean that a
    // class has no updates.
    default: return false;
    }
    // clang-format on
}
