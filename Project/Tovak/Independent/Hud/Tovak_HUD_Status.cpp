/*
 * Reads the player's state afresh for each sign and turns it into a region, a size or an alpha.
 * The visibility tests decide whether a sign has something to show, and the drawing methods set up
 * the picture before handing over to the base item.
 */
#include "Hud/Tovak_HUD_Status.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Interface/Tovak_Action_Prompt.h"

namespace
{
constexpr int STATUS_PERCENT_PER_LEVEL = 25;
constexpr Tovak_HUD_Rect STATUS_PERCENTAGE_PLACE = { 1.4f, 0.67f };
constexpr float STATUS_ORDER_WIDTH = 0.0585938f, STATUS_ORDER_HEIGHT = 0.078125f;
constexpr float STATUS_BLINK_SECONDS = 1.0f;
constexpr int STATUS_DIM_ALPHA = 127;

// Without a body the player counts as not hugging a wall.
TovakWallHug Status_GetWallHug( const Tovak_PlayerEntity& xPlayer )
{
    const Tovak_ClientEntity_Player* const pxBody = xPlayer.GetClientEntity();
    return pxBody ? pxBody->GetWallHugState() : TovakWallHug_None;
}

// Null means that there is no order to give. Otherwise the pointer is to a static constant, so it
// stays valid.
const Tovak_HUD_Rect* Status_GetOrderIcon( const Tovak_PlayerEntity& xPlayer )
{
    switch ( xPlayer.GetActionPrompt().GetOffer().m_aeTypes[TovakActionClass_Action] )
    {
    case TovakAction_OrderHostageToFollow:
    case TovakAction_OrderFriendToFollow: return &Tovak_HUD_Sheets::ORDER_TO_FOLLOW;
    case TovakAction_OrderHostageToWait:
    case TovakAction_OrderFriendToWait: return &Tovak_HUD_Sheets::ORDER_TO_WAIT;
    default: return nullptr;
    }
}
}

bool Tovak_HUD_StanceIcon::IsVisible() const
{
    return GetPlayer().IsInFirstPersonMode() || Status_GetWallHug( GetPlayer() ) != TovakWallHug_None;
}

bool Tovak_HUD_StanceIcon::Draw()
{
    const TovakWallHug eWallHug = Status_GetWallHug( GetPlayer() );
    const TovakPosture ePosture = GetPlayer().GetPosture();
    // The posture indexes POSTURES below, so a bad one leaves the picture as it was.
    if ( !MIREO_VERIFY( ePosture < TovakPosture_Count, "Found a unknown posture" ) )
        return Tovak_HUD_Item::Draw();

    const Tovak_HUD_Picture& xPicture =
        eWallHug != TovakWallHug_None ? Tovak_HUD_Sheets::WALL_HUG : Tovak_HUD_Sheets::POSTURES[ePosture];
    SetPicture( xPicture );
    // Starts at the right edge and runs left, which mirrors the picture: WALL_HUG becomes x
    // 0.6015625 with width -0.109375.
    if ( eWallHug >= TovakWallHug_Right )
        m_xRegion = { m_xRegion.x + m_xRegion.w, m_xRegion.y, -m_xRegion.w, m_xRegion.h };

    const Tovak_ClientEntity_Player* const pxBody = GetPlayer().GetClientEntity();
    // Concealment 0 gives 255, 0.5 gives 127 and 1 gives 0. Without a body the icon is opaque.
    SetAlpha( static_cast<int>( ( 1.0f - ( pxBody ? pxBody->GetStatus().m_fConcealment : 0.0f ) ) * 255.0f ) );
    // The pictures differ in width, so the size is set again while the position is kept.
    Place( { m_xRelative.x, m_xRelative.y, xPicture.m_fWidth, xPicture.m_fHeight }, false );
    return Tovak_HUD_Item::Draw();
}

bool Tovak_HUD_LevelMeter::IsVisible() const
{
    return !Tovak_Game_Mode::IsGameNetworked() && Status_GetWallHug( GetPlayer() ) == TovakWallHug_None;
}

bool Tovak_HUD_LevelMeter::Draw()
{
    const int iLevel = GetPlayer().GetVisibilityLevel();
    // Level 3 reads 75%.
    m_xPercentage.FormatText( u"%d%%", iLevel * STATUS_PERCENT_PER_LEVEL );
    RenderMember( m_xPercentage, STATUS_PERCENTAGE_PLACE );
    m_xRegion = Tovak_HUD_Sheets::GetConcealment( iLevel );
    return Tovak_HUD_Item::Draw();
}

bool Tovak_HUD_ActionIcon::IsVisible() const
{
    return GetPlayer().GetOptics().m_bAdjustingDistance;
}

bool Tovak_HUD_StateIcon::IsVisible() const
{
    return Status_GetOrderIcon( GetPlayer() ) != nullptr;
}

bool Tovak_HUD_StateIcon::Draw()
{
    // Needs IsVisible to hold, since the pointer is null without an order.
    m_xRegion = *Status_GetOrderIcon( GetPlayer() );
    Place( { m_xRelative.x, m_xRelative.y, STATUS_ORDER_WIDTH, STATUS_ORDER_HEIGHT }, false );
    return Tovak_HUD_Item::Draw();
}

void Tovak_HUD_BlinkIcon::Update()
{
    // While blinking, dim for the first half second and bright for the second. An icon that is
    // shown without blinking stays dim.
    SetAlpha( GetPlayer().IsHudIconBlinking() && m_fTimer >= STATUS_BLINK_SECONDS / 2 ? 255 : STATUS_DIM_ALPHA );
    // The remainder is carried over: 0.98 and a frame of 0.05 give 0.03.
    m_fTimer = std::fmod( m_fTimer + Mireo_Timers::GetGameFrameTime(), STATUS_BLINK_SECONDS );
}

bool Tovak_HUD_BlinkIcon::IsVisible() const
{
    return GetPlayer().IsHudIconShown();
}
