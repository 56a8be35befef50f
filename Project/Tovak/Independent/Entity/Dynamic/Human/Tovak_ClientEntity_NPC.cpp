#include "Entity/Dynamic/Human/Tovak_ClientEntity_NPC.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Mode.h"

namespace
{
constexpr float LOOK_JUMP_DISTANCE = 3.0f; // metres
constexpr float LOOK_POINT_RATE = 5.0f;    // of the way that is left, in a second

// Radians, and radians a second.
constexpr float LOOK_MAX_YAW = Mireo_Maths::DegToRad( 35.0f );
constexpr float LOOK_MAX_PITCH = Mireo_Maths::Pi / 4.0f;
constexpr float LOOK_SLOWEST_YAW_RATE = Mireo_Maths::Pi / 4.0f;
constexpr float LOOK_AIMING_YAW_SCALE = 8.0f;
constexpr float LOOK_PITCH_RATE = Mireo_Maths::Pi;

// Seconds between two twitches.
constexpr float TWITCH_SHORTEST_PAUSE = 5.0f;
constexpr float TWITCH_LONGEST_PAUSE = 10.0f;

// A twitch is a flinch without its first jolt: it starts this far in.
// clang-format off
//                                                                 head    torso   arms            legs
constexpr float s_afTwitchStarts[TOVAK_NUM_BODY_REGIONS]             = { 0.15f,  0.15f,  0.2f,  0.2f,   0.2f,  0.2f   };
constexpr float s_afProneTwitchStartsBack[TOVAK_NUM_BODY_REGIONS]    = { 0.275f, 0.3f,   0.15f, 0.373f, 0.25f, 0.164f };
constexpr float s_afProneTwitchStartsForward[TOVAK_NUM_BODY_REGIONS] = { 0.168f, 0.168f, 0.15f, 0.373f, 0.25f, 0.164f };
// clang-format on

// Pitch and yaw of a unit vector.
Mireo_Vector_3 Look_GetAngles( const Mireo_Vector_3& xDirection )
{
    return { std::asin( std::clamp( -xDirection.y, -1.0f, 1.0f ) ), std::atan2( xDirection.x, xDirection.z ), 0.0f };
}
}

Tovak_ClientEntity_NPC::Tovak_ClientEntity_NPC()
{
    m_usClassification = TovakEntityClass_NPC;
}

// ---- The head ----

void Tovak_ClientEntity_NPC::SetLookTarget( const Mireo_Vector_3& xTarget, float fTime )
{
    if ( !xTarget.IsFinite() || !TakeIfNewer( m_fLookTargetTime, fTime ) )
        return;

    m_xLookTarget = xTarget;
    m_bLookTargetActive = xTarget != Mireo_Vector_3{};
    if ( m_bLookTargetActive &&
         ( m_xLookPoint == Mireo_Vector_3{} || ( xTarget - m_xLookPoint ).Magnitude() > LOOK_JUMP_DISTANCE ) )
        m_xLookPoint = xTarget;
}

void Tovak_ClientEntity_NPC::UpdateHeadLook( bool /*bRelax*/ )
{
    // The head of a dead man lies as his animation has it.
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    Mireo_Vector_3 xChange = -m_xLookAngles;
    if ( m_bLookTargetActive && !IsDead() )
    {
        m_xLookPoint = Mireo_Maths::Lerp( m_xLookPoint, m_xLookTarget, std::min( LOOK_POINT_RATE * fSeconds, 1.0f ) );
        xChange = Look_GetAngles( GetLookDirection() ) - Look_GetAngles( GetHeadDirection() );
        xChange.y = std::remainder( xChange.y, Mireo_Maths::Deg360 );
    }

    const float fYawStep =
        std::max( std::abs( xChange.y ), LOOK_SLOWEST_YAW_RATE ) * fSeconds * ( IsWeaponRaised() ? LOOK_AIMING_YAW_SCALE : 1.0f );
    const float fPitchStep = LOOK_PITCH_RATE * fSeconds;
    m_xLookAngles.y = std::clamp( m_xLookAngles.y + std::clamp( xChange.y, -fYawStep, fYawStep ), -LOOK_MAX_YAW, LOOK_MAX_YAW );
    m_xLookAngles.x =
        std::clamp( m_xLookAngles.x + std::clamp( xChange.x, -fPitchStep, fPitchStep ), -LOOK_MAX_PITCH, LOOK_MAX_PITCH );
    ApplyLookAngles();
}

bool Tovak_ClientEntity_NPC::IsLookingAt( float fTolerance ) const
{
    return GetLookDirection().IsWithinDistanceSquared( GetHeadDirection(), fTolerance );
}

Mireo_Vector_3 Tovak_ClientEntity_NPC::GetHeadDirection() const
{
    const Mireo_Euler_3 xTrunk = { m_xAimAngles.x, m_xAimAngles.y, 0.0f };
    const Mireo_Euler_3 xHead = { m_xLookAngles.x, m_xLookAngles.y, 0.0f };
    return GetOrientation() * ( xTrunk.ToMatrix() * xHead.ToMatrix().GetColumn( 2 ) );
}

Mireo_Vector_3 Tovak_ClientEntity_NPC::GetLookDirection() const
{
    return ( m_xLookPoint - GetHeadPoint() ).Normalised();
}

// ---- Pain ----

void Tovak_ClientEntity_NPC::OnDamage( const Tovak_ImpactData& xImpact )
{
    if ( !xImpact.HasFlag( TOVAK_IMPACT_MISSED ) )
        StartFlinch( xImpact.m_sBone );
    Tovak_ClientEntity_Human::OnDamage( xImpact );
}

void Tovak_ClientEntity_NPC::StartFlinch( int iBone )
{
    if ( iBone < 0 || iBone >= TOVAK_NUM_HUMAN_BONES || Tovak_Game_Mode::AreTeamMates( GetTeam(), TOVAK_TEAM_PLAYER ) )
        return;
    m_iFlinchBone = iBone;
    RestartFlinchTimer();
}

void Tovak_ClientEntity_NPC::RestartFlinchTimer()
{
    m_fFlinchTimer = 0.0f;
    m_fFlinchDelay = Mireo_Maths::RandomFloatInRange( TWITCH_SHORTEST_PAUSE, TWITCH_LONGEST_PAUSE );
}

void Tovak_ClientEntity_NPC::UpdateFlinch()
{
    if ( m_iFlinchBone == TOVAK_BONE_NONE || IsFlinching() || IsFidgeting() )
        return;
    m_fFlinchTimer += Mireo_Timers::GetGameFrameTime();
    if ( m_fFlinchTimer < m_fFlinchDelay || IsDead() || IsHidden() || IsWounded() || m_bAnimRequestFlag )
        return;
    RestartFlinchTimer();

    const bool bForward = Mireo_Maths::RandomIntInRange( 0, 1 );
    const int eState = Tovak_Animation_Table::GetFlinchAnim( GetPosture(), GetEquippedWeapon(),
                                                             bForward ? TOVAK_ANIMFLAG_FORWARD : TOVAK_ANIMFLAG_BACK,
                                                             m_iFlinchBone, false, false, false );
    const Tovak_Body_Region eRegion = GetBoneBodyRegion( m_iFlinchBone );
    if ( eState == TOVAK_ANIM_NULL || eRegion == TOVAK_NUM_BODY_REGIONS ||
         !MIREO_VERIFY( !Tovak_Animation_Table::IsSecondaryAnim( eState ), "Found a secondary flinch anim for an NPC" ) )
        return;

    if ( Tovak_ServerEntity_BadGuy* const pxServerHalf = Tovak_ServerEntity_BadGuy::FindByGuid( GetGuid() ) )
        pxServerHalf->NotePainTwitch();
    const auto& afStarts = GetPosture() != TOVAK_HUMAN_POSTURE_PRONE ? s_afTwitchStarts
                           : bForward                                ? s_afProneTwitchStartsForward
                                                                     : s_afProneTwitchStartsBack;
    PlayPrimaryAnim( eState, false, false, DEFAULT_BLEND_TIME, afStarts[eRegion] );
}
