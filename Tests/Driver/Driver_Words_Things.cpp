// The level's objects and events, and the bullet camera.

#include "Driver/Driver.h"

#include "Core/Mireo_Os.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Cache.h"
#include "Driver/Driver_Things.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_Building.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Network.h"
#include "Support/Test_MenuTexts.h"

std::map<std::string, Driver_Thing> Driver_Thing::GetAll()
{
    const char* const szLevel = Tovak_Mission_System::GetLevelFileName( Tovak_Mission_System::GetCurrentMission() );
    std::vector<unsigned char> aucFile;
    if ( !szLevel || !Mireo_Os::ReadFile( ( std::string( "environments\\" ) + szLevel + ".names" ).c_str(), aucFile ) )
        throw Driver_Failure( "the level has no names" );

    std::map<std::string, Driver_Thing> xThings;
    std::istringstream xLines( std::string( aucFile.begin(), aucFile.end() ) );
    for ( std::string xLine; std::getline( xLines, xLine ); )
    {
        if ( xLine.starts_with( '#' ) )
            continue;
        Driver_Arguments xWords( xLine );
        const std::string xName = xWords.Word();
        xThings[xName] = { static_cast<uint32_t>( xWords.Int() ), xWords.Vector() };
    }
    return xThings;
}

Driver_Thing Driver_Thing::Find( const std::string& xName )
{
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Client::GetClients().GetActiveClients() )
    {
        const Tovak_ClientEntity_Player* const pxBody = Tovak_ClientEntity_Player::FindByGuid( xClient.m_uGuid );
        if ( pxBody && Test_Narrow( xClient.m_wszName ) == xName )
            return { xClient.m_uGuid, pxBody->GetPosition() };
    }

    const auto* const pxCharge =
        Tovak_ServerEntity_PlantedObject::s_xPlantedList.FindIf( []( const auto& x ) { return x.IsArmed(); } );
    if ( xName == "planted" && pxCharge )
        return { pxCharge->GetGuid(), pxCharge->GetPosition() };

    const auto xThings = GetAll();
    if ( !xThings.contains( xName ) )
        throw Driver_Failure( "nothing is called " + xName );
    return xThings.at( xName );
}

namespace
{
std::map<std::string, std::string> s_xRememberedThings;

std::string DescribeSeen( uint32_t uGuid )
{
    const auto* const pxShown = Tovak_ClientEntity_PhysicalObject::FindByGuid( uGuid );
    if ( !pxShown || pxShown->IsHidden() )
        return "unseen";
    return ( pxShown->GetHealth() > 0 ? "seen whole at " : "seen broken at " ) + Driver::ToText( pxShown->GetPosition(), 1 );
}

std::string DescribeBody( const Tovak_ServerEntity_PhysicalObject& xBody )
{
    std::string xText = std::string( xBody.IsInactive() ? " inactive" : " active" ) + ", health " +
                        std::to_string( std::lround( xBody.GetHealth() ) ) + ", at " + Driver::ToText( xBody.GetPosition(), 1 );
    if ( const auto* pxBuilding = Tovak_ServerEntity_Building::FindByGuid( xBody.GetGuid() ) )
    {
        xText += ", parts ";
        for ( const uint8_t ucState : pxBuilding->GetDamageStates() )
            xText += std::to_string( ucState );
    }
    return xText + ", " + DescribeSeen( xBody.GetGuid() );
}

std::string Describe( uint32_t uGuid )
{
    if ( const auto* pxBody = Tovak_ServerEntity_PhysicalObject::FindByGuid( uGuid ) )
        return DescribeBody( *pxBody );

    Mireo_ServerEntity* const pxEntity = Mireo_Entity_System::FindEntity( uGuid );
    const auto* const pxSwitched = dynamic_cast<Mireo_ServerEntity_Activatable*>( pxEntity );
    const Tovak_ServerEntity_Event* const pxEvent = Tovak_ServerEntity_Event::FindByGuid( uGuid );
    if ( !pxSwitched )
        return pxEntity ? " there" : " gone";
    return std::string( pxSwitched->IsActive() ? " active" : " inactive" ) +
           ( pxEvent && pxEvent->HasFired() ? ", has fired" : "" );
}
}

DRIVER_WORD( "tell", "NAME MESSAGE", "to that thing of the level: activate, deactivate, trigger, untrigger, reset or destruct" )
{
    static const std::map<std::string, uint16_t> xMessages = {
        { "activate", MIREO_MSG_ACTIVATE },     { "deactivate", MIREO_MSG_DEACTIVATE }, { "trigger", MIREO_MSG_TRIGGERED },
        { "untrigger", MIREO_MSG_UNTRIGGERED }, { "reset", MIREO_MSG_RESET_TRIGGER },   { "destruct", MIREO_MSG_DESTRUCT }
    };
    const uint32_t uGuid = Driver_Thing::Find( xArguments.Word() ).m_uGuid;
    const auto xMessage = xMessages.find( xArguments.Word() );
    if ( xMessage == xMessages.end() || !Mireo_Entity_System::FindEntity( uGuid ) )
        throw Driver_Failure( "there is no such message, or the thing is gone" );

    Mireo_Message* const pxMessage = Mireo_Network::AllocateMessage( xMessage->second );
    pxMessage->m_uTo = uGuid;
    Mireo_Network::SendMessage( pxMessage );
}

DRIVER_WORD( "print thing", "NAME", "the state of that thing of the level, and what is seen of it" )
{
    const std::string xName = xArguments.Word();
    Driver::Print( "%s:%s", xName.c_str(), Describe( Driver_Thing::Find( xName ).m_uGuid ).c_str() );
}

DRIVER_WORD( "print seen", "NAME", "what this machine shows of that thing of the level, whether it hosts the game or not" )
{
    const std::string xName = xArguments.Word();
    Driver::Print( "%s: %s", xName.c_str(), DescribeSeen( Driver_Thing::Find( xName ).m_uGuid ).c_str() );
}

DRIVER_WORD( "note things", "", "keeps what `print thing` would say of each, for `print differences`" )
{
    s_xRememberedThings.clear();
    for ( const auto& [xName, xThing] : Driver_Thing::GetAll() )
    {
        if ( !Tovak_ServerEntity_Actor::FindByGuid( xThing.m_uGuid ) )
            s_xRememberedThings[xName] = Describe( xThing.m_uGuid );
    }
}

DRIVER_WORD( "print differences", "", "the things that are not as they were noted; people and vehicles don't count" )
{
    const auto xThings = Driver_Thing::GetAll();
    std::string xNames;
    for ( const auto& [xName, xThen] : s_xRememberedThings )
    {
        if ( Describe( xThings.at( xName ).m_uGuid ) != xThen )
            xNames += " " + xName;
    }
    Driver::Print( "differences:%s", xNames.empty() ? " none" : xNames.c_str() );
}

DRIVER_WORD( "print charges", "", "how many triggers still wait for TNT, for a bomb, and for either" )
{
    using Trigger = Tovak_ServerEntity_VolumeTrigger;
    Driver::Print( "charges wanted: %d %d %d", Trigger::GetTypeCounter( TOVAK_TRIGGER_TNT ),
                   Trigger::GetTypeCounter( TOVAK_TRIGGER_BOMB ), Trigger::GetTypeCounter( TOVAK_TRIGGER_EITHER_EXPLOSIVE ) );
}

DRIVER_WORD( "print bulletcam", "[GUID]",
             "whether the bullet camera runs, the game's speed, and whether his reaction still waits" )
{
    const auto* const pxView = Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance;
    const bool bWaits = xArguments.HasMore() && Tovak_Damage_Cache::FindWaitingImpact( xArguments.Int() );
    Driver::Print( "bullet camera %s, speed %.2f, %s%s", Tovak_BulletCamera::IsRunning() ? "on" : "off",
                   Mireo_Timers::GetTimeScale(),
                   pxView ? ( "seen from " + Driver::ToText( pxView->GetCameraPosition(), 1 ) ).c_str() : "unseen",
                   bWaits ? ", reaction waits" : "" );
}
