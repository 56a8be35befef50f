// What the first local player sees, has in his hands, and is offered.

#include "Driver/Driver.h"

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_CameraEffects.h"
#include "Camera/Tovak_Camera_System.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Interface/Tovak_Action_Prompt.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
Tovak_PlayerEntity& GetViewer()
{
    Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( !pxPlayer || !pxPlayer->GetCameraSystem() || !pxPlayer->GetClientEntity() )
        throw Driver_Failure( "nobody plays" );
    return *pxPlayer;
}
}

DRIVER_WORD( "print view", "",
             "the player's camera: mode, zoom, place from his feet, heading and pitch in degrees, his body's fade" )
{
    constexpr const char* aszModes[] = { "scope", "binoculars", "behind", "behind", "killer", "spectator", "bullet" };
    const Tovak_PlayerEntity& xPlayer = GetViewer();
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
    const Tovak_PlayerEntity& xPlayer = GetViewer();
    const Tovak_Weapon_System& xWeapons = *xPlayer.GetWeaponSystem();
    const Tovak_Inventory_Mode& xMode = xPlayer.GetInventoryMode();
    const Tovak_Item_Type eChosen = xWeapons.GetInventory().GetPointerItemType( TOVAK_PTR_ITEM );
    Driver::Print( "hands %d x%d, loaded %d, %s, item %d x%d, menu %s, fuse %.0f, power %.1f", xWeapons.GetEquippedType(),
                   xWeapons.GetNumber( xWeapons.GetEquippedType() ), xWeapons.GetEquippedLoadedRounds(),
                   xPlayer.IsInSpecialState() || xPlayer.IsUsingItem18() ? "raised" : "lowered", eChosen,
                   xWeapons.GetNumber( eChosen ),
                   xMode.IsMenuOpen() ? "open"
                   : xMode.IsArmed()  ? "armed"
                                      : "closed",
                   xMode.GetFuseTime(), xPlayer.GetThrowPower() );
}

DRIVER_WORD( "print offer", "", "the numbers of the three context actions that the player is offered, and the items concerned" )
{
    const Tovak_Action_Offer& xOffer = GetViewer().GetActionPrompt().GetOffer();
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
        const Mireo_Vector_2& xSway = GetViewer().GetCameraEffects().GetSwayOffset();
        fSquares += xSway.MagnitudeSquared();
        fHighest = std::max( fHighest, -xSway.y );
    }
    Driver::Print( "sway %.2f, up %.1f", Mireo_Maths::RadToDeg( std::sqrt( fSquares / iFrames ) ),
                   Mireo_Maths::RadToDeg( fHighest ) );
}
