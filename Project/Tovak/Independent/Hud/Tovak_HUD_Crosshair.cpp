/*
 * Lays out the crosshair afresh each time it is drawn. Draw finds the place, settles the spread
 * and the colour, and sets the children before the crosshair itself. The crosshair's size is
 * multiplied by the spread and that of its children divided by it, so both steps must be given the
 * same spread.
 */
#include "Hud/Tovak_HUD_Crosshair.h"

#include "Camera/Mireo_Camera.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr Mireo_Vector_2 CROSSHAIR_MIDDLE = { 0.5f, 0.5f };
constexpr uint32_t CROSSHAIR_RED = 0xFFFF0000, CROSSHAIR_GREY = 0xFF7F7F7F;
constexpr float CROSSHAIR_PIXELS = 1500.0f / 50.5f; // on the reference screen, at a spread of 1
constexpr float CROSSHAIR_WIDEST_SPREAD_WITH_DOT = 1.15f;
constexpr float CROSSHAIR_LOCKED_SPREAD = 0.7f; // share that is left, and the least

// Middle and size of each child at a spread of 1.
constexpr float CROSSHAIR_ARM_OFFSET = 0.3529412f, CROSSHAIR_ARM_DEPTH = 0.29f;
// In fractions of the crosshair, measured from its middle, and in the order of its children. The
// top arm reaches from about -0.50 to -0.21.
constexpr Tovak_HUD_Rect CROSSHAIR_PARTS[] = { { 0.0f, 0.0f, 0.2f, 0.2f },
                                               { 0.0f, -CROSSHAIR_ARM_OFFSET, 1.0f, CROSSHAIR_ARM_DEPTH },
                                               { 0.0f, CROSSHAIR_ARM_OFFSET, 1.0f, CROSSHAIR_ARM_DEPTH },
                                               { -CROSSHAIR_ARM_OFFSET, 0.0f, CROSSHAIR_ARM_DEPTH, 1.0f },
                                               { CROSSHAIR_ARM_OFFSET, 0.0f, CROSSHAIR_ARM_DEPTH, 1.0f } };
}

bool Tovak_HUD_Crosshair::IsVisible() const
{
    return GetPlayer().IsReadyToAim();
}

bool Tovak_HUD_Crosshair::Draw()
{
    const Mireo_Vector_2 xPosition = FindPosition();
    if ( xPosition.x < 0.0f || xPosition.x > 1.0f || xPosition.y < 0.0f || xPosition.y > 1.0f )
        return false; // the arms stay where they were

    const float fWeaponSpread = GetPlayer().GetCrosshairSpread();
    // Rounded to hundredths, so that smaller changes don't make the arms tremble.
    float fSpread = std::rint( fWeaponSpread * 100.0f ) / 100.0f;
    // Locked, a spread of 2 becomes 1.4, and one of 0.8 becomes 0.7.
    if ( IsLocked() )
        fSpread = CROSSHAIR_LOCKED_SPREAD * std::max( fSpread, 1.0f );

    m_uColour = ChooseColour();
    // The dot goes by the weapon's own spread: at 2 it is hidden, even if the lock narrows the
    // arms.
    PlaceParts( fSpread, fWeaponSpread <= CROSSHAIR_WIDEST_SPREAD_WITH_DOT );
    const float fPixels = CROSSHAIR_PIXELS * fSpread;
    Place( { xPosition.x, xPosition.y, fPixels / REFERENCE_WIDTH, fPixels / REFERENCE_HEIGHT }, true );
    return false;
}

// Its place is its middle, and must stay where the bullet goes.
void Tovak_HUD_Crosshair::KeepShapeOnWideScreen()
{
    // Only the width changes. With scales of 2 across and 1.5 down it shrinks to three quarters,
    // and x stays.
    m_xPixels.w *= GetContext().m_fScreenScaleY / GetContext().m_fScreenScaleX;
}

bool Tovak_HUD_Crosshair::IsLocked() const
{
    return GetPlayer().GetTargetGuid() != MIREO_GUID_UNREGISTERED &&
           GetPlayer().GetClientEntity()->HasAnimFlag( TovakHuman_LookAtTarget );
}

// The middle serves if there is no target, no aim point, or a point that isn't in front of the
// camera. The projection overwrites the point with its place on the screen.
Mireo_Vector_2 Tovak_HUD_Crosshair::FindPosition() const
{
    Mireo_Vector_3 xPoint;
    if ( GetPlayer().GetTargetGuid() == MIREO_GUID_UNREGISTERED || !GetPlayer().GetClientEntity()->GetAimPoint( xPoint ) )
        return CROSSHAIR_MIDDLE;
    Mireo_Camera::ProjectToScreen( xPoint, false );
    return xPoint.z > 0.0f ? Mireo_Vector_2{ xPoint.x, xPoint.y } : CROSSHAIR_MIDDLE;
}

// Grey comes before everything else, a lock included.
uint32_t Tovak_HUD_Crosshair::ChooseColour() const
{
    const Tovak_Aim& xAim = GetPlayer().GetAim();
    if ( !xAim.m_bClear )
        return CROSSHAIR_GREY;
    const bool bSilentKill = xAim.m_bEnemyNear && GetPlayer().GetWeaponSystem()->GetEquippedType() == TOVAK_ITEM_P38;
    return IsLocked() || bSilentKill ? CROSSHAIR_RED : WHITE;
}

// The spread must be above 0. At 1 the crosshair measures 29.7 pixels and an arm is 0.29 of it,
// 8.6 deep; at 2 it measures 59.4 and the arm 0.145, again 8.6. The arm's offset isn't divided and
// so doubles, from 10.5 to 21 pixels.
void Tovak_HUD_Crosshair::PlaceParts( float fSpread, bool bDotShown )
{
    for ( size_t u = 0; u < std::size( CROSSHAIR_PARTS ); ++u )
    {
        const Tovak_HUD_Rect& xPart = CROSSHAIR_PARTS[u];
        const float fWidth = xPart.w / fSpread, fHeight = xPart.h / fSpread;
        Tovak_HUD_Item& xChild = *GetChildren()[u];
        xChild.m_xRelative = { xPart.x - fWidth / 2, xPart.y - fHeight / 2, fWidth, fHeight };
        xChild.m_uColour = m_uColour;
    }
    // Must follow the loop: the colour set there brings full alpha, which is also how the dot
    // comes back.
    if ( !bDotShown )
        GetChildren().front()->SetAlpha( 0 );
}

void Tovak_HUD_PixelAlignedItem::DrawQuad()
{
    const Tovak_ProfileData* const pxProfile = GetPlayer().GetProfile();
    const bool bShrunk =
        Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_COOP_LOCAL || ( pxProfile && pxProfile->m_bSmallHud );
    // Whole pixels plus a half: y always gets the half, x only with the small HUD or in local
    // cooperative play. A width of 8.6 becomes 8.
    DrawRegion( { std::trunc( m_xPixels.x ) + ( bShrunk ? 0.5f : 0.0f ), std::trunc( m_xPixels.y ) + 0.5f,
                  std::trunc( m_xPixels.w ), std::trunc( m_xPixels.h ) },
                m_xRegion );
}
