// What the first local player sees, has in his hands, and is offered.

#include "Driver/Driver.h"
#include "Driver/Driver_Player.h"

#include "Animation/Mireo_Animation.h"
#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_CameraEffects.h"
#include "Camera/Tovak_Camera_Effects_System.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Interface/Tovak_Action_Prompt.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Support/Test_Support.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
template <class Record> void Send( uint16_t usMsgID, const Record& xRecord, uint32_t uTo )
{
    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( usMsgID, xRecord );
    pxMessage->m_uTo = uTo;
    pxMessage->m_uFrom = Driver_GetPlayer().GetGuid();
    Mireo_Network::SendMessage( pxMessage );
}

// What is solid has faces only on the outside: a ray leaves it, but doesn't come back.
bool IsInSolid( const Mireo_Vector_3& xFeet )
{
    constexpr float CHEST = 1.2f, REACH = 3.0f, MARGIN = 0.05f;
    const Mireo_Vector_3 xChest = xFeet - Mireo_Vector_3{ 0.0f, CHEST, 0.0f };
    for ( const Mireo_Vector_3& xWay : { Mireo_Vector_3{ 1, 0, 0 }, { -1, 0, 0 }, { 0, 0, 1 }, { 0, 0, -1 } } )
    {
        Mireo_LOS_InputData xRay = { .m_xStart = xChest, .m_xDirection = xWay, .m_fMaxLength = REACH };
        const float fLength = std::min( Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection, REACH ) - MARGIN;
        xRay = { .m_xStart = xChest + xWay * fLength, .m_xDirection = -xWay, .m_fMaxLength = fLength };
        if ( Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection < fLength )
            return true;
    }
    return false;
}

// On the first floor below a random point of the box, if a man fits there.
std::optional<Mireo_Vector_3> FindFooting( const Mireo_AABB& xRegion )
{
    Mireo_LOS_InputData xRay = { .m_xDirection = { 0.0f, 1.0f, 0.0f }, .m_fMaxLength = xRegion.GetSize().y };
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        xRay.m_xStart[iAxis] = Mireo_Maths::RandomFloatInRange( xRegion.GetMin()[iAxis], xRegion.GetMax()[iAxis] );

    const Mireo_LOS_OutputData xFloor = Mireo_LOS::TestStaticLOS( xRay );
    const Mireo_Vector_3 xFeet = xRay.GetPointAt( xFloor.m_fDistanceToIntersection - 0.1f );
    const bool bFits = Mireo_Dynamics_System::GetCollisionsAt( xFeet, *Tovak_Extents::GetBox( TOVAK_BOX_STANDING ), false );
    return xFloor.m_bHitWorld && bFits && !IsInSolid( xFeet ) ? std::optional( xFeet ) : std::nullopt;
}

bool IsLensFree( const Mireo_Vector_3& xPosition )
{
    const Mireo_Collision_Box xLens( Mireo_AABB{}.Grown( 0.14f ) );
    return xPosition.IsFinite() && Mireo_Dynamics_System::GetCollisionsAt( xPosition, xLens, true );
}
}

DRIVER_WORD( "print view", "",
             "the player's camera: mode, zoom, place from his feet, heading and pitch in degrees, his body's fade" )
{
    constexpr const char* aszModes[] = { "scope", "binoculars", "behind", "behind", "killer", "spectator", "bullet" };
    const Tovak_PlayerEntity& xPlayer = Driver_GetPlayer();
    const Mireo_CameraRecord& xCamera = xPlayer.GetCameraSystem()->GetCameraRecord();
    const Mireo_Vector_3 xOffset = xCamera.m_xPosition - xPlayer.GetClientEntity()->GetPosition();
    Driver::Print( "view %s, zoom %.1f, back %.1f, up %.1f, heading %ld, pitch %ld, body %s", aszModes[xPlayer.GetCameraMode()],
                   xPlayer.GetZoomFactor(), xOffset.Horizontal().Magnitude(), -xOffset.y,
                   std::lround( Mireo_Maths::RadToDeg( xCamera.m_xAngles.y ) ),
                   std::lround( Mireo_Maths::RadToDeg( xCamera.m_xAngles.x ) ),
                   xPlayer.IsViewedBodyOpaque() ? "solid" : "faded" );
}

DRIVER_WORD( "print hands", "",
             "the player's equipped item, its rounds and number, the chosen item, the item menu, and a throw's power" )
{
    const Tovak_PlayerEntity& xPlayer = Driver_GetPlayer();
    const Tovak_Weapon_System& xWeapons = *xPlayer.GetWeaponSystem();
    const Tovak_Inventory_Mode& xMode = xPlayer.GetInventoryMode();
    const Tovak_Item_Type eChosen = xWeapons.GetInventory().GetPointerItemType( TOVAK_PTR_ITEM );
    const auto fnCount = [&]( Tovak_Item_Type eType ) { return eType == TOVAK_ITEM_NULL ? 0 : xWeapons.GetNumber( eType ); };
    Driver::Print( "hands %d x%d, loaded %d, %s, item %d x%d, menu %s, fuse %.0f, power %.1f", xWeapons.GetEquippedType(),
                   fnCount( xWeapons.GetEquippedType() ), xWeapons.GetEquippedLoadedRounds(),
                   xPlayer.IsInSpecialState() || xPlayer.IsUsingItem18() ? "raised" : "lowered", eChosen, fnCount( eChosen ),
                   xMode.IsMenuOpen() ? "open"
                   : xMode.IsArmed()  ? "armed"
                                      : "closed",
                   xMode.GetFuseTime(), xPlayer.GetThrowPower() );
}

DRIVER_WORD( "print offer", "", "the numbers of the three context actions that the player is offered, and the items concerned" )
{
    const Tovak_Action_Offer& xOffer = Driver_GetPlayer().GetActionPrompt().GetOffer();
    Driver::Print( "offer %d %d %d, item %d for %d, rounds %d", xOffer.m_aeTypes[0], xOffer.m_aeTypes[1], xOffer.m_aeTypes[2],
                   xOffer.m_eItem, xOffer.m_eOtherItem, xOffer.m_usAmount );
}

DRIVER_WORD( "print sway", "FRAMES", "runs so many frames, and tells how far the scope has swayed: mean and highest, in degrees" )
{
    const int iFrames = xArguments.Int();
    float fSquares = 0.0f;
    float fHighest = 0.0f;
    for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
    {
        Driver::Frame();
        const Mireo_Vector_2& xSway = Driver_GetPlayer().GetCameraEffects().GetSwayOffset();
        fSquares += xSway.MagnitudeSquared();
        fHighest = std::max( fHighest, -xSway.y );
    }
    Driver::Print( "sway %.2f, up %.1f", Mireo_Maths::RadToDeg( std::sqrt( fSquares / iFrames ) ),
                   Mireo_Maths::RadToDeg( fHighest ) );
}

DRIVER_WORD( "look", "HEADING PITCH", "turns the player's view, in degrees" )
{
    Tovak_View& xView = Driver_GetPlayer().GetCameraSystem()->m_xView;
    xView.m_fYaw = Mireo_Maths::DegToRad( xArguments.Float() );
    xView.m_fPitch = Mireo_Maths::DegToRad( xArguments.Float() );
}

DRIVER_WORD( "pickup", "ITEM X Y Z", "lays the item with that number there, for the player to find" )
{
    const Tovak_Item_Type eItem{ xArguments.Int() };
    if ( !Tovak_ServerEntity_RuntimePickup::Spawn( eItem, xArguments.Vector(), MIREO_IDENTITY_3X3, TOVAK_TEAM_NEUTRAL, nullptr,
                                                   MIREO_GUID_UNREGISTERED, Tovak_ServerEntity_RuntimePickup::ENDLESS_LIFE ) )
        throw Driver_Failure( "it can't be laid" );
}

DRIVER_WORD( "try views", "N X Y Z X Y Z",
             "places the player's camera for so many random places in that box, and random views, and turns it" )
{
    const int iViews = xArguments.Int();
    Mireo_AABB xRegion = MIREO_EMPTY_AABB;
    xRegion.AddPoint( xArguments.Vector() );
    xRegion.AddPoint( xArguments.Vector() );

    Tovak_PlayerEntity& xPlayer = Driver_GetPlayer();
    Tovak_Camera_System& xCamera = *xPlayer.GetCameraSystem();
    int iPushedIn = 0, iInWalls = 0, iRestless = 0;
    for ( int iView = 0, iTriesLeft = 100 * iViews; iView < iViews; )
    {
        if ( --iTriesLeft < 0 )
            throw Driver_Failure( "there is no room to stand" );
        const std::optional<Mireo_Vector_3> xFeet = FindFooting( xRegion );
        if ( !xFeet )
            continue;

        ++iView;
        xPlayer.GetClientEntity()->SetPositionAndOrientation( *xFeet, MIREO_IDENTITY_3X3 );
        xCamera.m_xView = { Mireo_Maths::RandomFloatInRange( -1.3f, 1.3f ), Mireo_Maths::RandomFloatInRange( -3.14f, 3.14f ) };
        xCamera.ForgetPlacement();
        xCamera.Update();
        iPushedIn +=
            ( xCamera.GetPosition() - *xFeet ).Horizontal().Magnitude() < 1.0f && std::abs( xCamera.m_xView.m_fPitch ) < 0.5f;
        iInWalls += !IsLensFree( xCamera.GetPosition() );

        constexpr float SETTLED_AFTER = 1.5f; // seconds
        for ( float fSeconds = 0.0f; fSeconds < SETTLED_AFTER; fSeconds += Mireo_Timers::GetFrameTime() )
            xCamera.Update();
        const Mireo_Vector_3 xSettled = xCamera.GetPosition();
        xCamera.Update();
        iRestless += ( xCamera.GetPosition() - xSettled ).Magnitude() > 0.01f;

        const float fTurn = Mireo_Maths::RandomFloatInRange( -3.0f, 3.0f ) * Mireo_Timers::GetFrameTime();
        for ( float fSeconds = 0.0f; fSeconds < 1.0f; fSeconds += Mireo_Timers::GetFrameTime() )
        {
            xCamera.m_xView.m_fYaw += fTurn;
            xCamera.Update();
            iInWalls += !IsLensFree( xCamera.GetPosition() );
        }
    }
    Driver::Print( "views: %d in walls, %d restless, %s pushed in by one", iInWalls, iRestless,
                   iPushedIn > iViews / 200 ? "many" : "few" );
}

DRIVER_WORD( "damage camera", "N", "loads so many damaged copies of the player's saved camera, and places it after each" )
{
    Tovak_Camera_System& xCamera = *Driver_GetPlayer().GetCameraSystem();
    std::vector<uint8_t> aucSound;
    Mireo_RecordCursor::Writer( aucSound ).Field( xCamera );

    int iLost = 0;
    Test_Fuzz( aucSound, xArguments.Int(), [&]( std::span<const uint8_t> aucBytes ) {
        Mireo_RecordCursor::Reader( aucBytes ).Field( xCamera );
        xCamera.Update();
        iLost += !xCamera.GetPosition().IsFinite() || !xCamera.GetOrientation().GetColumn( 2 ).IsFinite() ||
                 !( xCamera.GetCameraRecord().m_fHalfFieldOfView > 0.0f );
    } );
    Mireo_RecordCursor::Reader( aucSound ).Field( xCamera );
    Driver::Print( "camera of %zu bytes, lost %d times", aucSound.size(), iLost );
}

DRIVER_WORD( "overlay", "TYPE OPERATION",
             "sends what a camera effect of the level would: operation 1 fades from black, 2 to black" )
{
    const Tovak_Msg_CameraEffect xEffect = { Tovak_Camera_Overlay{ xArguments.Int() },
                                             Tovak_Camera_Operation{ xArguments.Int() } };
    Send( TOVAK_MSG_CAMERA_EFFECT, xEffect, MIREO_DEST_ALL_CLIENTS );
}

DRIVER_WORD( "print corpses", "", "the dead who have not been faded out" )
{
    std::vector<uint32_t> auShown;
    Tovak_ClientEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ClientEntity_Human& xHuman ) {
        if ( xHuman.IsDead() && xHuman.GetBody() && xHuman.GetBody()->m_fAlpha > 0.5f )
            auShown.push_back( xHuman.GetGuid() );
    } );
    std::ranges::sort( auShown );
    std::string xLine = "corpses";
    for ( const uint32_t uGuid : auShown )
        xLine += " " + std::to_string( uGuid );
    Driver::Print( "%s", xLine.c_str() );
}

DRIVER_WORD( "answer late", "FRAMES", "asks for the item that the player is offered now, after so many frames" )
{
    const Tovak_Action_Request xRequest = { .m_fTimestamp = Driver_GetPlayer().GetActionPrompt().GetOffer().m_fTimestamp };
    for ( int iFrames = xArguments.Int(); iFrames > 0; --iFrames )
        Driver::Frame();
    Send( TOVAK_MSG_ACTION_REQUEST, xRequest, Driver_GetPlayer().GetGuid() );
}

DRIVER_WORD( "stock", "GUID ITEM COUNT", "puts so many of the item with that number into a soldier's pockets; a gun is loaded" )
{
    const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( xArguments.Int() );
    const Tovak_Item_Type eItem{ xArguments.Int() };
    if ( !pxActor || !pxActor->GetWeaponSystem() || !Tovak_Inventory::IsValidType( eItem ) )
        throw Driver_Failure( "there is no such soldier, or no such item" );
    pxActor->GetWeaponSystem()->AddItems( eItem, xArguments.Int(), TOVAK_PLACEMENT_NONE, TOVAK_FULL_MAGAZINE );
}
