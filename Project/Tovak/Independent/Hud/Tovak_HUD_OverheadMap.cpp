/*
 * Draws the map and its markers afresh in each frame, clipped to the map's window. Draw first
 * chooses the view, on which all later steps rely, then narrows the viewport and paints from the
 * bottom up: picture, areas, charges and pickups, targets, players. A world position becomes a
 * point on the picture through the mission's map, and a pixel through the view. A single marker
 * item serves for all icons, so it is filled in and rendered before the next one needs it. Quads
 * are flushed around each change of viewport, because they are drawn with the one in force at that
 * time.
 */
#include "Hud/Tovak_HUD_OverheadMap.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Tovak_ClientEntity_ProjectileObject.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Static/Tovak_ClientEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ClientEntity_PickupObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_Map.h"
#include "Game/Tovak_Mission_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_TextureManagement.h"

namespace
{
// In pixels of the reference screen.
constexpr Tovak_HUD_Rect OVERHEAD_SMALL = { 864, 32, 128, 128 }, OVERHEAD_MEDIUM = { 800, 32, 192, 192 };
constexpr Tovak_HUD_Rect OVERHEAD_LARGE = { 736, 32, 256, 256 }, OVERHEAD_FULL = { 0, 0, 1024, 768 };

// At a height of 768 the picture is 576 pixels wide and high. The full window holds all of it,
// while the small one shows 128 of the 576, less than a quarter across.
constexpr float OVERHEAD_PICTURE_SIZE = 0.75f; // of the viewport's height, in every window
// The top byte is alpha: about half, so the game shows through the picture.
constexpr uint32_t OVERHEAD_PICTURE_COLOUR = 0x80FFFFFF;
// A marker swells with the size of a cosine, which repeats every pi radians: one pulse takes about
// 1.57 seconds.
constexpr float OVERHEAD_PULSE_RATE = 2.0f; // radians a second

constexpr int OVERHEAD_MAX_AREAS = 16, OVERHEAD_MAX_OBJECTS = 64, OVERHEAD_MAX_TARGETS = 16;
// Marker sizes are shares of the viewport's height: at 768 a pickup is 24 pixels high, a charge
// pulses between 30 and 42, and a target between 42 and 54.
constexpr float OVERHEAD_PICKUP_SIZE = 0.03125f;
constexpr float OVERHEAD_CHARGE_SIZE = 0.0390625f, OVERHEAD_CHARGE_PULSE = 0.0546875f;
constexpr float OVERHEAD_PERSON_SIZE = 0.0546875f, OVERHEAD_TARGET_PULSE = 0.0703125f, OVERHEAD_PLAYER_PULSE = 0.09375f;

bool Overhead_IsPresent( const Tovak_ClientEntity_PhysicalObject& xObject )
{
    return !xObject.IsHidden() && xObject.GetHealth() > 0.0f;
}

// In radians: 0 along +z, growing towards +x, so that facing +x gives half of pi. Pitch doesn't
// matter, as y is left out.
float Overhead_GetHeading( const Tovak_ClientEntity_PhysicalObject& xObject )
{
    const Mireo_Vector_3 xForward = xObject.GetOrientation().GetColumn( 2 );
    return std::atan2( xForward.x, xForward.z );
}

uint32_t Overhead_GetObjectColour( const Tovak_ClientEntity_PhysicalObject& xObject, Tovak_Item_Type eType, bool bOwn,
                                   int iViewersTeam )
{
    const int iTeam = xObject.GetTeam();
    // TOVAK_ITEM_NULL stands for something that can't be picked up, such as a charge; the mode
    // isn't asked about it.
    const bool bMayTake = eType != TOVAK_ITEM_NULL && Tovak_Game_Mode::IsInteractionAllowed( iViewersTeam, eType, iTeam );
    return Tovak_Game_Mode::GetPickupMarkerColour( iTeam, eType, bMayTake, Tovak_Game_Mode::AreOpponents( iViewersTeam, iTeam ),
                                                   !Overhead_IsPresent( xObject ), bOwn );
}
}

// The map turns against the player's heading, which keeps whatever lies ahead of him at the top of
// the window. The picture's size comes from the viewport and not from the window, so a larger
// window shows more of the map, not a larger one.
Tovak_HUD_MapView Tovak_HUD_MapView::Make( const Tovak_HUD_Rect& xWindow, const Tovak_HUD_Rect& xViewport, float fScreenScale,
                                           Mireo_Vector_2 xCentre, float fHeading )
{
    return { { xWindow.x * fScreenScale, xWindow.y * fScreenScale, xWindow.w * fScreenScale, xWindow.h * fScreenScale },
             xCentre,
             xViewport.h * OVERHEAD_PICTURE_SIZE,
             -fHeading };
}

// Turns about the window's middle, so m_xCentre stays there at any angle. With the full map on
// 1024 by 768, the point { 0.75, 0.5 } is 0.25 * 576 = 144 pixels right of the middle, at { 656,
// 384 }.
Mireo_Vector_2 Tovak_HUD_MapView::ToPixels( Mireo_Vector_2 xOnPicture ) const
{
    const Mireo_Vector_2 xOffset = ( xOnPicture - m_xCentre ) * m_fSize;
    return Mireo_Vector_2{ m_xWindow.x + m_xWindow.w / 2, m_xWindow.y + m_xWindow.h / 2 } +
           Tovak_HUD_RotatedItem::Turn( xOffset, m_fAngle );
}

// Members are initialised in the order of their declaration: m_xMap must stay ahead of
// m_iMapTexture, which reads the bitmap's name from it. The map remains that of the mission
// current at this moment.
Tovak_HUD_OverheadMap::Tovak_HUD_OverheadMap()
    : m_xMap( Tovak_Mission_Map::Get( Tovak_Mission_System::GetCurrentMission() ) ),
      m_iMapTexture( Mireo_TextureManagement::FindOrAddTexture( m_xMap.m_szBitmap, MIREO_TEXTURE_GROUP_DEFAULT ) )
{
    Mireo_TextureManagement::LoadTextures();
}

bool Tovak_HUD_OverheadMap::IsVisible() const
{
    const Tovak_ClientEntity_Player* const pxBody = GetPlayer().GetClientEntity();
    // Draw uses the body without a test of its own and relies on this one.
    return pxBody && !pxBody->IsHidden() && !( Tovak_Game_Mode::GetHudOption() & TOVAK_HUD_MAP_HIDDEN );
}

bool Tovak_HUD_OverheadMap::Draw()
{
    const Tovak_ClientEntity_Player& xBody = *GetPlayer().GetClientEntity();
    ChooseView( xBody );
    ClipTo( m_xView.m_xWindow );

    constexpr Mireo_Vector_2 axWhole[] = { { 0, 0 }, { 1, 0 }, { 1, 1 }, { 0, 1 } };
    DrawArea( axWhole, m_iMapTexture, OVERHEAD_PICTURE_COLOUR );
    // A dead player still sees the picture and the players, but no areas, objects or targets.
    if ( !xBody.IsDead() )
    {
        DrawAreas( xBody );
        DrawObjects( xBody );
        DrawTargets();
    }
    DrawPlayers( xBody );

    // The last markers must go out while the window still clips them. SetupCamera then applies the
    // camera's own viewport, which ClipTo has already put back.
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_PlatformRender::SetupCamera();
    return false;
}

// The map key goes before the options, small before medium, and large is what remains. On 1920 by
// 1080, with scales of 1.875 and 1.40625, the reference screen gains 1024 / 3 = 341.3 units: the
// small window moves from x 864 to 1205.3, which is pixel 1695, and the full one widens to 1365.3,
// which is all 1920.
void Tovak_HUD_OverheadMap::ChooseView( const Tovak_ClientEntity_Player& xBody )
{
    const uint32_t uOptions = Tovak_Game_Mode::GetHudOption();
    Tovak_HUD_Rect xWindow = GetPlayer().IsMapKeyHeld()        ? OVERHEAD_FULL
                             : uOptions & TOVAK_HUD_MAP_SMALL  ? OVERHEAD_SMALL
                             : uOptions & TOVAK_HUD_MAP_MEDIUM ? OVERHEAD_MEDIUM
                                                               : OVERHEAD_LARGE;

    // A wider screen is the reference screen with more room on the left.
    const float fScale = GetContext().m_fScreenScaleY;
    ( GetPlayer().IsMapKeyHeld() ? xWindow.w : xWindow.x ) += OVERHEAD_FULL.w * ( GetContext().m_fScreenScaleX / fScale - 1.0f );
    // The whole map has its own middle in the window's and isn't turned; the small windows follow
    // the player's place and heading.
    if ( GetPlayer().IsMapKeyHeld() )
        m_xView = Tovak_HUD_MapView::Make( xWindow, m_xPixels, fScale, { 0.5f, 0.5f }, 0.0f );
    else
        m_xView = Tovak_HUD_MapView::Make( xWindow, m_xPixels, fScale, m_xMap.ToPicture( xBody.GetPosition() ),
                                           Overhead_GetHeading( xBody ) );
}

// Until the next SetupCamera.
void Tovak_HUD_OverheadMap::ClipTo( const Tovak_HUD_Rect& xPixels ) const
{
    const auto fWidth = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    const auto fHeight = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    const Mireo_Viewport xOwn = Mireo_Camera::GetCurrentCamera().m_xViewport;

    // Whatever was queued before the map must not be cut off at its window.
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_Camera::SetViewport( xPixels.w / fWidth, xPixels.h / fHeight, xPixels.x / fWidth, xPixels.y / fHeight );
    Mireo_PlatformRender::SetupCamera();
    // This changes just the camera's record. The narrowed viewport was applied by the SetupCamera
    // above and holds until the next one, so nobody who reads the camera later finds the map's
    // window in it.
    Mireo_Camera::SetViewport( xOwn );
}

// The corners go round from the top left by the top right, in step with the texture's own; in
// another order the picture would be mirrored or twisted.
void Tovak_HUD_OverheadMap::DrawArea( std::span<const Mireo_Vector_2, 4> axOnPicture, int iTexture, uint32_t uColour ) const
{
    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = iTexture;
    xQuad.SetColour( uColour );
    xQuad.SetTextureCoordinates( 0.0f, 0.0f, 1.0f, 1.0f );
    for ( size_t u = 0; u < axOnPicture.size(); ++u )
    {
        // Each corner is turned by itself, which lets the quad stand at an angle.
        const Mireo_Vector_2 xCorner = m_xView.ToPixels( axOnPicture[u] );
        xQuad.m_afX[u] = xCorner.x;
        xQuad.m_afY[u] = xCorner.y;
    }
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    // Put out at once, so that whatever is drawn next lies on top.
    Mireo_PlatformRender::FlushScreenQuads();
}

void Tovak_HUD_OverheadMap::DrawAreas( const Tovak_ClientEntity_Player& xBody ) const
{
    int iAreas = 0;
    Tovak_ServerEntity_MultiplayerVolume::s_xVolumeList.ForEach( [&]( const Tovak_ServerEntity_MultiplayerVolume& xZone ) {
        const Tovak_OrientedVolume& xVolume = xZone.m_xVolume;
        const uint32_t uColour = Tovak_Game_Mode::GetMapAreaColour( xBody.GetTeam(), xVolume.m_iKind );
        // Areas without a colour don't count towards the limit; from the 17th coloured one on they
        // are left out.
        if ( uColour == 0 || ++iAreas > OVERHEAD_MAX_AREAS )
            return;

        // Takes a corner in the volume's own axes: with half sizes of 10 and 5, ( 1, -1 ) is { 10,
        // 0, -5 }, which is then turned with the volume and moved to its centre. Height plays no
        // part in the offset.
        const auto fnCorner = [&]( float fX, float fZ ) {
            return m_xMap.ToPicture( xVolume.m_xCentre + xVolume.m_xOrientation.RotateVector(
                                                             { fX * xVolume.m_xHalfSize.x, 0.0f, fZ * xVolume.m_xHalfSize.z } ) );
        };
        const Mireo_Vector_2 axCorners[] = { fnCorner( -1, 1 ), fnCorner( 1, 1 ), fnCorner( 1, -1 ), fnCorner( -1, -1 ) };
        DrawArea( axCorners, MIREO_TEXTURE_NONE, uColour );
    } );
}

// Charges and pickups share one limit, and charges come first. Only markers really drawn count,
// since DrawMarker's false adds 0.
void Tovak_HUD_OverheadMap::DrawObjects( const Tovak_ClientEntity_Player& xBody )
{
    int iObjects = 0;
    Tovak_ClientEntity_ProjectileObject::s_xProjectileList.ForEach( [&]( const Tovak_ClientEntity_ProjectileObject& xCharge ) {
        if ( xCharge.GetClassification() != TovakEntityClass_TNT || iObjects == OVERHEAD_MAX_OBJECTS )
            return;
        const uint32_t uColour =
            Overhead_GetObjectColour( xCharge, TOVAK_ITEM_NULL, xCharge.GetOwnerGuid() == xBody.GetGuid(), xBody.GetTeam() );
        iObjects +=
            DrawMarker( xCharge, { Tovak_HUD_Sheets::RADAR_CHARGE, OVERHEAD_CHARGE_SIZE, OVERHEAD_CHARGE_PULSE }, uColour );
    } );

    Tovak_ClientEntity_PickupObject::s_xPickupList.ForEach( [&]( const Tovak_ClientEntity_PickupObject& xPickup ) {
        const Tovak_Item_Type eType = xPickup.GetItemType();
        const bool bOwn = xPickup.GetOwnerGuid() == xBody.GetGuid();
        // His own pickups are left out, but for dog tags; so are planted objects, whoever owns
        // them.
        if ( xPickup.GetClassification() == TovakEntityClass_Planted_Object || ( bOwn && eType != TOVAK_ITEM_DOGTAG ) ||
             iObjects == OVERHEAD_MAX_OBJECTS )
            return;
        iObjects += DrawMarker( xPickup, { Tovak_HUD_Sheets::GetPickupRadarIcon( eType ), OVERHEAD_PICKUP_SIZE, 0.0f },
                                Overhead_GetObjectColour( xPickup, eType, bOwn, xBody.GetTeam() ) );
    } );
}

void Tovak_HUD_OverheadMap::DrawTargets()
{
    int iTargets = 0;
    Tovak_ClientEntity_AssassinationTarget::s_xTargetList.ForEach( [&]( const Tovak_ClientEntity_AssassinationTarget& xTarget ) {
        // Those hidden or without health are passed over before the count, so they take no place
        // from the others.
        if ( Overhead_IsPresent( xTarget ) && ++iTargets <= OVERHEAD_MAX_TARGETS )
            DrawMarker( xTarget, { Tovak_HUD_Sheets::RADAR_TARGET, OVERHEAD_PERSON_SIZE, OVERHEAD_TARGET_PULSE }, WHITE );
    } );
}

void Tovak_HUD_OverheadMap::DrawPlayers( const Tovak_ClientEntity_Player& xBody )
{
    // Players pulse only on the full map; in the window a pulse size of 0 keeps them steady.
    const Marker xMarker = { Tovak_HUD_Sheets::RADAR_PLAYER, OVERHEAD_PERSON_SIZE,
                             GetPlayer().IsMapKeyHeld() ? OVERHEAD_PLAYER_PULSE : 0.0f };
    Tovak_ClientEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ClientEntity_Player& xOther ) {
        const bool bOpponent = Tovak_Game_Mode::AreOpponents( xBody.GetTeam(), xOther.GetTeam() );
        // The viewer is in this list too, and the mode is told which one he is. It also decides
        // about the dead and the hidden, by a colour of 0.
        const uint32_t uColour = Tovak_Game_Mode::GetPlayerMarkerColour( xOther.GetTeam(), bOpponent, xOther.IsDead(),
                                                                         xOther.IsHidden(), &xOther == &xBody );
        // In the turning window the viewer's heading and the view's angle cancel out, so his own
        // marker points up. On the full map the angle is 0 and each marker shows the plain
        // heading.
        DrawMarker( xOther, xMarker, uColour, Overhead_GetHeading( xOther ) + m_xView.m_fAngle );
    } );
}

// Of its colour only the alpha counts: markers are drawn at full brightness. False for a colour of 0, which hides it.
bool Tovak_HUD_OverheadMap::DrawMarker( const Tovak_ClientEntity_PhysicalObject& xObject, const Marker& xMarker, uint32_t uColour,
                                        float fAngle )
{
    if ( uColour == 0 )
        return false;

    // The guid's low byte shifts the phase, so that markers side by side don't all swell together.
    const float fPhase = static_cast<float>( xObject.GetGuid() & 0xFF ) + OVERHEAD_PULSE_RATE * Mireo_Timers::GetTotalGameTime();
    // Without a pulse size the blend stays at 0, which gives the plain size rather than a
    // shrinking one.
    const float fHeight = Mireo_Maths::Lerp( xMarker.m_fSize, xMarker.m_fPulseSize,
                                             xMarker.m_fPulseSize > 0.0f ? std::abs( std::cos( fPhase ) ) : 0.0f );

    m_xMarker.m_iTexture = GetContext().m_aiSheets[TOVAK_SHEET_RADAR];
    m_xMarker.m_xRegion = Tovak_HUD_Sheets::GetRadarIcon( xMarker.m_iIcon );
    m_xMarker.m_uColour = uColour | 0xFFFFFF;
    m_xMarker.m_fAngle = fAngle;

    // The height is a share of the viewport's height, the width one of its width, hence the last
    // factor: a square icon of 0.0546875 on 1024 by 768 gets a width of 0.041, and both are 42
    // pixels.
    const float fWidth = fHeight * m_xMarker.m_xRegion.w / m_xMarker.m_xRegion.h * m_xPixels.h / m_xPixels.w;
    const Mireo_Vector_2 xPlace = m_xView.ToPixels( m_xMap.ToPicture( xObject.GetPosition() ) );
    // From pixels back to shares of this item's own area, less half the size, so that the icon's
    // middle lies on the spot.
    RenderMember( m_xMarker, { ( xPlace.x - m_xPixels.x ) / m_xPixels.w - fWidth / 2,
                               ( xPlace.y - m_xPixels.y ) / m_xPixels.h - fHeight / 2, fWidth, fHeight } );
    return true;
}
