/*
 * Turns, fades and draws what lies on the compass disc. Update works out angles and visibility
 * from the player's view, the time and the goals, and the drawing uses them later; the direction
 * markers do this while drawing, because one item draws several. A heading in the world becomes an
 * angle on the disc when the player's yaw is taken from it, so what lies straight ahead is at the
 * top.
 */
#include "Hud/Tovak_HUD_Compass.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"

namespace
{
constexpr int COMPASS_LAST_SECONDS = 30;                       // of a match: the clock blinks
constexpr float COMPASS_MARKER_ANGLE = 0.6f * Mireo_Maths::Pi; // from straight up, on its picture
constexpr float COMPASS_MARKER_ALPHA = 128.0f;

// One million is the square of 1000 metres: between goals closer than that to the player, distance
// never outweighs a place in the list.
constexpr float COMPASS_ORDER_WEIGHT = 1000000.0f; // square metres that one place in the list of objectives is worth
constexpr float COMPASS_NEAR_DISTANCE = 8.0f, COMPASS_NEAR_HEIGHT = 2.5f; // metres
constexpr float COMPASS_BLINK_SECONDS = 0.4f;

// Height is left out, and the root isn't drawn, so compare the result with squares.
float Compass_GetLevelDistanceSquared( const Mireo_Vector_3& xOffset )
{
    return xOffset.x * xOffset.x + xOffset.z * xOffset.z;
}

const auto& Compass_GetMarkers( const Tovak_PlayerEntity& xPlayer, bool bNearMisses )
{
    return ( bNearMisses ? xPlayer.GetNearMissDirections() : xPlayer.GetHitDirections() ).GetMarkers();
}
}

// Plus the yaw, whereas markers and pointers subtract it. This angle goes into
// BuildRotatedTextureQuad and not into the drawing of the base class.
void Tovak_HUD_CompassRose::Update()
{
    m_fAngle = GetPlayer().GetView().m_fYaw;
}

void Tovak_HUD_CompassRose::DrawQuad()
{
    Mireo_ScreenQuad xQuad = BuildRotatedTextureQuad();
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

// The hands go in whole steps, since the divisions drop the remainder. With 3725 seconds the
// second hand is at 5 of 60 (30 degrees), the minute hand at 62 % 60 = 2 (12 degrees) and the hour
// hand at 1 of 12 (30 degrees).
void Tovak_HUD_Clock::Update()
{
    const auto iSeconds = static_cast<int>( Tovak_Game_Client::GetTimeRemaining() );
    // Without a limit the time counts up, and the clock would blink at the start of a match; hence
    // the test of the limit.
    const bool bBlinks =
        Tovak_Game_Mode::IsGameNetworked() && Tovak_Game_Mode::GetRoundTimeLimit() != 0 && iSeconds < COMPASS_LAST_SECONDS;
    // The alpha is asked for once, in the capture, so the three hands blink together.
    const auto fnSet = [iAlpha = bBlinks ? GetBlinkingAlpha() : 255]( Tovak_HUD_RotatedItem& xHand, int iSteps,
                                                                      int iStepsRound ) {
        xHand.m_fAngle = static_cast<float>( iSteps % iStepsRound ) * Mireo_Maths::Deg360 / static_cast<float>( iStepsRound );
        xHand.SetAlpha( iAlpha );
    };
    fnSet( *m_pxSeconds, iSeconds, 60 );
    fnSet( *m_pxMinutes, iSeconds / 60, 60 );
    fnSet( *m_pxHours, iSeconds / 3600, 12 );
}

void Tovak_HUD_HealthBar::DrawQuad()
{
    const auto [fX, fY, fWidth, fHeight] = m_xPixels;
    // The lost part grows from the top down, and the rest fills what remains: at a quarter of full
    // health it takes 0.75 of the height. The clamp keeps both parts inside the bar if health is
    // below zero or above full.
    const float fLost = fHeight * std::clamp( 1.0f - GetPlayer().GetHealth() / Tovak_PlayerEntity::FULL_HEALTH, 0.0f, 1.0f );
    DrawRegion( { fX, fY, fWidth, fLost }, Tovak_HUD_Sheets::HEALTH_LOST );
    DrawRegion( { fX, fY + fLost, fWidth, fHeight - fLost }, Tovak_HUD_Sheets::HEALTH_LEFT );
}

bool Tovak_HUD_DirectionMarkers::IsVisible() const
{
    return std::ranges::any_of( Compass_GetMarkers( GetPlayer(), m_bNearMisses ), &Tovak_HitDirections::Marker::IsShown );
}

// The item's angle and alpha are only scratch values here, set anew for each marker just before
// the base class draws it.
void Tovak_HUD_DirectionMarkers::DrawQuad()
{
    for ( const Tovak_HitDirections::Marker& xMarker : Compass_GetMarkers( GetPlayer(), m_bNearMisses ) )
    {
        if ( !xMarker.IsShown() )
            continue;
        // The picture shows its mark 108 degrees from straight up, so it is turned back by as
        // much.
        m_fAngle = xMarker.m_fHeading - GetPlayer().GetView().m_fYaw - COMPASS_MARKER_ANGLE;
        // Fades evenly from 128 to 0; with half the time left it is 64.
        SetAlpha( static_cast<int>( xMarker.m_fTimeLeft / Tovak_HitDirections::MARKER_SECONDS * COMPASS_MARKER_ALPHA ) );
        Tovak_HUD_RotatedItem::DrawQuad();
    }
}

void Tovak_HUD_ObjectivePointer::Update()
{
    if ( Tovak_Game_Mode::IsGameNetworked() )
        PointToTarget();
    else
        PointToObjective();
}

// The call answers how many positions there are: the first pointer needs one, the second two.
// While the player has no body, the pointer stays as it was.
void Tovak_HUD_ObjectivePointer::PointToTarget()
{
    const Tovak_ClientEntity_Player* const pxBody = GetPlayer().GetClientEntity();
    if ( !pxBody )
        return;

    Mireo_Vector_3 xFirst = {}, xSecond = {};
    m_bVisible = Tovak_Game_Client_Network::GetMarkerPositions( *pxBody, xFirst, xSecond ) > ( m_bSecond ? 1 : 0 );
    // In a match both pointers use this picture.
    m_xRegion = Tovak_HUD_Sheets::SECOND_POINTER;
    PointTo( m_bSecond ? xSecond : xFirst );
}

void Tovak_HUD_ObjectivePointer::PointToObjective()
{
    const Tovak_Mission_Goal* const pxGoal = ChooseObjective();
    // Only the first pointer reports its goal to the player; the second would overwrite it.
    if ( !m_bSecond )
        GetPlayer().m_iObjectiveMarker = pxGoal ? pxGoal->m_iOrder : Tovak_PlayerEntity::NO_OBJECTIVE_MARKER;
    if ( !pxGoal )
    {
        m_bVisible = false;
        return;
    }

    PointTo( pxGoal->GetGoalPosition() );
    const Mireo_Vector_3 xOffset = pxGoal->GetGoalPosition() - GetPlayer().GetPosition();
    // The goal is near only if both distances are small: one that is straight above by 3 metres
    // still counts as far.
    if ( Compass_GetLevelDistanceSquared( xOffset ) >= COMPASS_NEAR_DISTANCE * COMPASS_NEAR_DISTANCE ||
         std::abs( xOffset.y ) >= COMPASS_NEAR_HEIGHT )
    {
        // Far away the pointer is steady. As the timer is cleared, it stays visible for a full 0.4
        // seconds after he comes near, before it first goes out.
        m_fBlinkTimer = 0.0f;
        m_bVisible = true;
    }
    else if ( ( m_fBlinkTimer += Mireo_Timers::GetGameFrameTime() ) > COMPASS_BLINK_SECONDS )
    {
        m_fBlinkTimer = 0.0f;
        m_bVisible = !m_bVisible;
    }
}

// The first in the list's order; of several in the same place, the nearest.
const Tovak_Mission_Goal* Tovak_HUD_ObjectivePointer::ChooseObjective() const
{
    const Tovak_Mission_Goal* pxBest = nullptr;
    float fBestScore = Mireo_Maths::LargeFloat;
    for ( int i = 0; i < Tovak_Mission_Data::GetNumberOfObjectives(); ++i )
    {
        const Tovak_Mission_Goal& xGoal = *Tovak_Mission_Data::GetObjective( i )->m_pxGoal;
        if ( xGoal.m_eKind != ( m_bSecond ? TOVAK_GOAL_OTHER_OBJECTIVE : TOVAK_GOAL_OBJECTIVE ) || !xGoal.IsMarkerShown() )
            continue;
        // Order 1 at 900 metres scores 1,810,000 and order 2 at 10 metres 2,000,100, so the first
        // wins. With equal scores the goal found earlier stays. Null if no goal of this kind shows
        // its marker.
        const float fScore = Compass_GetLevelDistanceSquared( xGoal.GetGoalPosition() - GetPlayer().GetPosition() ) +
                             static_cast<float>( xGoal.m_iOrder ) * COMPASS_ORDER_WEIGHT;
        if ( fScore < fBestScore )
        {
            fBestScore = fScore;
            pxBest = &xGoal;
        }
    }
    return pxBest;
}

void Tovak_HUD_ObjectivePointer::PointTo( const Mireo_Vector_3& xPosition )
{
    const Mireo_Vector_3 xOffset = xPosition - GetPlayer().GetPosition();
    // Heading 0 is along +z and 90 degrees along +x. If the goal lies towards +x and the yaw is 90
    // degrees, the angle is 0 and the pointer is upright.
    m_fAngle = std::atan2( xOffset.x, xOffset.z ) - GetPlayer().GetView().m_fYaw;
}
