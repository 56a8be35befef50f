// What the first local player's HUD shows.

#include "Driver/Driver.h"

#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Hud/Tovak_HUD_Optics.h"
#include "Hud/Tovak_HUD_RotatedItem.h"
#include "Hud/Tovak_HUD_TextItem.h"
#include "Hud/Tovak_HUD_ThrowArc.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Mireo_Extended_Particle.h"
#include "SpecialFX/Mireo_Skybox.h"

#include <cxxabi.h>

namespace
{
Tovak_PlayerEntity& GetHudsPlayer()
{
    Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( !pxPlayer || !pxPlayer->GetHUD() )
        throw Driver_Failure( "there is no HUD" );
    return *pxPlayer;
}

std::string GetKind( const Tovak_HUD_Item& xItem )
{
    const std::unique_ptr<char, decltype( &std::free )> szName(
        abi::__cxa_demangle( typeid( xItem ).name(), nullptr, nullptr, nullptr ), std::free );
    return std::string( szName.get() ).substr( std::strlen( "Tovak_HUD_" ) );
}

bool IsSameRegion( const Tovak_HUD_Rect& xRegion, int iWindFrame )
{
    const Tovak_HUD_Rect xFrame = Tovak_HUD_Sheets::GetWindDirection( iWindFrame, false );
    return xRegion.x == xFrame.x && xRegion.y == xFrame.y;
}

std::string Describe( const Tovak_HUD_Item& xItem )
{
    char szText[128];
    const Tovak_HUD_Rect& xPixels = xItem.GetPixels();
    if ( const auto* const pxText = dynamic_cast<const Tovak_HUD_TextItem*>( &xItem ) )
        Mireo_String::Format( szText, "'%S'", pxText->GetText() );
    else
        Mireo_String::Format( szText, "x %.0f to %.0f, y %.0f to %.0f", xPixels.x, xPixels.x + xPixels.w, xPixels.y,
                              xPixels.y + xPixels.h );

    if ( dynamic_cast<const Tovak_HUD_WindDirection*>( &xItem ) )
    {
        int iFrame = 0;
        while ( iFrame < Tovak_HUD_Sheets::LAST_WIND_FRAME && !IsSameRegion( xItem.m_xRegion, iFrame ) )
            ++iFrame;
        const int iDrift = iFrame - Tovak_HUD_Sheets::LAST_WIND_FRAME / 2;
        return std::string( "WindDirection to the " ) + ( iDrift < 0 ? "left" : iDrift > 0 ? "right" : "front" );
    }

    const auto* const pxRotated = dynamic_cast<const Tovak_HUD_RotatedItem*>( &xItem );
    const long iDegrees = pxRotated ? std::lrint( std::remainder( Mireo_Maths::RadToDeg( pxRotated->m_fAngle ), 360.0f ) ) : 0;
    return GetKind( xItem ) + ( pxRotated ? " turned " + std::to_string( iDegrees ) + ", " : " " ) + szText;
}

void CollectShown( const Tovak_HUD_Item& xItem, const std::string& xKind, std::vector<std::string>& axFound )
{
    if ( !xItem.IsShown() )
        return;
    if ( xKind.empty() || GetKind( xItem ) == xKind )
        axFound.push_back( Describe( xItem ) );
    for ( const auto& pxChild : xItem.GetChildren() )
        CollectShown( *pxChild, xKind, axFound );
}

// The running mission stands still, and only the HUD takes it for a match.
class Driver_MatchHud final : public Driver_Scene
{
public:
    explicit Driver_MatchHud( Tovak_Game_Mode_Type eMode ) : m_xPlayer( GetHudsPlayer() )
    {
        Tovak_Game_Mode::SetGameModeType( eMode );
        m_xPlayer.RebuildHUD();
    }
    ~Driver_MatchHud() override
    {
        Tovak_Game_Mode::SetGameModeType( m_eOwnMode );
        m_xPlayer.RebuildHUD();
    }

    void Update() override { m_xPlayer.GetHUD()->Update(); }
    void Render() override
    {
        Mireo_Skybox::Render();
        Mireo_Module_System::RenderModules();
        m_xPlayer.GetHUD()->Render();
    }

private:
    Tovak_PlayerEntity& m_xPlayer;
    const Tovak_Game_Mode_Type m_eOwnMode = Tovak_Game_Mode::GetGameModeType();
};
}

DRIVER_WORD( "print hud", "[KIND]",
             "the items of the HUD that are shown, or those of one class, as AmmoText: pixels, angle, text" )
{
    std::vector<std::string> axFound;
    CollectShown( *GetHudsPlayer().GetHUD(), xArguments.HasMore() ? xArguments.Word() : "", axFound );
    for ( const std::string& xLine : axFound )
        Driver::Print( "%s", xLine.c_str() );
    if ( axFound.empty() )
        Driver::Print( "not shown" );
}

DRIVER_WORD( "print aimed", "", "the GUID of whom the player has under his scope" )
{
    const Tovak_ServerEntity_Player* const pxServerHalf = Tovak_ServerEntity_Player::FindByGuid( GetHudsPlayer().GetGuid() );
    Driver::Print( "aimed at %u", pxServerHalf ? pxServerHalf->GetAimedTarget() : MIREO_GUID_UNREGISTERED );
}

DRIVER_WORD( "print arc", "", "where the dots of a throw's arc come down to the level of the player's feet" )
{
    const Mireo_Vector_3 xFeet = GetHudsPlayer().GetPosition();
    std::array<Mireo_Extended_Particle*, 32> apxDots;
    std::array<float, apxDots.size()> afKeys;
    const int iDots =
        Tovak_HUD_ThrowArc::GetArcParticles( GetHudsPlayer().GetCameraIndex(), apxDots.data(), afKeys.data(), apxDots.size() );
    const std::span apxShown = std::span( apxDots ).first( iDots );
    std::ranges::sort( apxShown, {},
                       [&]( const auto* pxDot ) { return ( pxDot->m_xPosition - xFeet ).Horizontal().Magnitude(); } );

    const auto xBelow = std::ranges::find_if( apxShown, [&]( const auto* pxDot ) { return pxDot->m_xPosition.y > xFeet.y; } );
    if ( xBelow == apxShown.begin() || xBelow == apxShown.end() )
        throw Driver_Failure( "no arc comes down in sight" );
    const Mireo_Vector_3 xFrom = xBelow[-1]->m_xPosition, xStep = xBelow[0]->m_xPosition - xFrom;
    Driver::Print( "comes down at %s", Driver::ToText( xFrom + xStep * ( ( xFeet.y - xFrom.y ) / xStep.y ), 1 ).c_str() );
}

DRIVER_WORD( "hud", "small|large|off", "builds the player's HUD anew in that size, or has it draw nothing" )
{
    const std::string xSize = xArguments.Word();
    Tovak_PlayerEntity& xPlayer = GetHudsPlayer();
    Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( !pxProfile || ( xSize != "small" && xSize != "large" && xSize != "off" ) )
        throw Driver_Failure( "needs a profile, and one of the three words" );

    pxProfile->m_bSmallHud = xSize == "small";
    xPlayer.RebuildHUD();
    if ( xSize == "off" )
        xPlayer.GetHUD()->m_uModes = 0;
}

DRIVER_WORD( "indicate", "hit|miss HEADING", "tells the player of a shot from that direction, in degrees; it does no harm" )
{
    const bool bHit = xArguments.Word() == "hit";
    const float fHeading = Mireo_Maths::DegToRad( xArguments.Float() );
    Tovak_ImpactData xImpact;
    xImpact.m_xDirection = { -std::sin( fHeading ), 0.0f, -std::cos( fHeading ) };
    if ( bHit )
        GetHudsPlayer().AddHitIndicator( xImpact, true );
    else
        GetHudsPlayer().AddHitIndicatorAndSound( xImpact, false, true );
}

DRIVER_WORD( "hud as", "MODE", "stops the game, and shows the HUD of the game mode with that number; 0 goes on with the game" )
{
    const auto eMode = static_cast<Tovak_Game_Mode_Type>( xArguments.Int() );
    Driver::SetScene( nullptr );
    if ( eMode != TOVAK_GAME_MODE_NONE )
        Driver::SetScene( std::make_unique<Driver_MatchHud>( eMode ) );
}
