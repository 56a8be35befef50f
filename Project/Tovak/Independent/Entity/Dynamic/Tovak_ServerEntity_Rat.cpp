#include "Entity/Dynamic/Tovak_ServerEntity_Rat.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_DamageBlock_Type.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Damage/Tovak_Damage_System.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_Network.h"

namespace
{
using Navigation = Mireo_AI_Navigation_System;

constexpr uint32_t RAT_RECORD_VERSION = 0;
constexpr uint32_t RAT_FLAG_INITIALISED = 0x1;
constexpr uint32_t RAT_FLAG_CORPSE_FLYING = 0x2;
constexpr uint32_t RAT_FLAG_FIDGET = 0x4;

constexpr float RAT_HEALTH = 1.0f;
constexpr float RAT_BOUNCE = 0.2f;

// Metres, and metres a second.
constexpr float RAT_WANDER_SPEED = 3.0f;
constexpr float RAT_FLEE_SPEED = 4.0f;
constexpr float RAT_THREAT_RANGE = 15.0f;
constexpr float RAT_NO_TURN_DISTANCE_SQUARED = 0.1f;
constexpr float RAT_TURN_PER_METRE = 2.25f; // radians, by its speed

// Seconds.
constexpr float RAT_SHORTEST_PAUSE = 4.0f;
constexpr float RAT_LONGEST_PAUSE = 10.0f;
constexpr float RAT_FIDGET_TIME = 1.0f;
constexpr float RAT_SETTLED_PAUSE = 33.0f; // only a level sets so long a one: such a rat flees straight away from the threat

constexpr float RAT_PAUSE_CHANCE = 0.5f;
constexpr float RAT_FIDGET_CHANCE = 0.333f;
constexpr float RAT_PANIC_CHANCE = 0.05f;
constexpr float RAT_FLEE_SCORE_SPREAD = 6.0f;

constexpr float RAT_FLING_LIFT = 0.1f;
constexpr float RAT_FLING_SPEED = 6.0f; // upwards; and once to twice that along the hit

// A cheat makes rats go off like bombs; not so often that a nest of them stalls the game.
constexpr int RAT_BLAST_EFFECT = 3;
constexpr int RAT_FRAMES_BETWEEN_BLASTS = 5;
int s_iLastRatBlastFrame = 0;

bool Rat_Chance( float fChance )
{
    return Mireo_Platform_Maths::RandomUnit() < fChance;
}
}

// ---- Life ----

Tovak_ServerEntity_Rat::Tovak_ServerEntity_Rat( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), m_fSpeed( RAT_WANDER_SPEED ), m_fPauseTimer( RAT_SHORTEST_PAUSE )
{
    m_usClassification = TovakEntityClass_Rat;
    SetObjectFlag( OBJECT_SOLID, true );
    SetHealth( RAT_HEALTH );

    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_DYNAMIC );
    m_pxDynamicObject->m_bIgnore = m_pxDynamicObject->m_bNoDynamicCollision = true;
    m_pxDynamicObject->SetBounce( RAT_BOUNCE );
    SetExtentsIndex( TOVAK_BOX_RAT );
    AddToUpdateList( true );
}

Tovak_ServerEntity_Rat::~Tovak_ServerEntity_Rat()
{
    s_iNumFlyingCorpses -= m_bCorpseFlying;
}

void Tovak_ServerEntity_Rat::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( RAT_RECORD_VERSION ) <= RAT_RECORD_VERSION,
                        "Incompatible version for tovak rat chunk" ) )
        return xRecord.Fail();

    uint32_t uFlags = ( m_bInitialised ? RAT_FLAG_INITIALISED : 0 ) | ( m_bCorpseFlying ? RAT_FLAG_CORPSE_FLYING : 0 ) |
                      ( m_bFidget ? RAT_FLAG_FIDGET : 0 );
    xRecord.Field( m_xTarget, m_xRoamCentre, m_xCorpseVelocity, m_fSpeed, m_fRatOSphereRadius, m_fPauseTimer,
                   m_iCurrentWaypoint );
    xRecord.Skip( sizeof( uint32_t ) );
    xRecord.Field( m_eBehaviour, m_xCorpseRotation, m_xCorpseSpin, uFlags );
    Tovak_ServerEntity_PhysicalObject::Fields( xRecord );
    if ( !xRecord.IsReading() )
        return;

    m_bInitialised = uFlags & RAT_FLAG_INITIALISED;
    m_bFidget = uFlags & RAT_FLAG_FIDGET;
    SetCorpseFlying( IsDestroyed() && ( uFlags & RAT_FLAG_CORPSE_FLYING ) );
}

void Tovak_ServerEntity_Rat::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_PhysicalObject::ReadChunk( xRecord );
    SetExtentsIndex( TOVAK_BOX_RAT );
    if ( m_bCorpseFlying )
        m_pxDynamicObject->SetVelocity( m_xCorpseVelocity );
    MIREO_ASSERT( xRecord.HasFailed() || m_fRatOSphereRadius > 0.0f, "Rat with zero sized sphere." );
}

// ---- Frame ----

void Tovak_ServerEntity_Rat::Process()
{
    if ( !m_bInitialised )
        Initialise();
    Think();
}

void Tovak_ServerEntity_Rat::Update()
{
    const Tovak_Message_Rat xUpdate = { Tovak_Message_PhysicalObject::Pack( *this ), m_eBehaviour };
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}

void Tovak_ServerEntity_Rat::Initialise()
{
    if ( !Navigation::GetWaypoint( m_iCurrentWaypoint ) || !Navigation::IsPointInWaypoint( GetPosition(), m_iCurrentWaypoint ) )
    {
        m_iCurrentWaypoint = m_iPreviousWaypoint = Navigation::FindWaypoint( GetPosition() );
        if ( !MIREO_VERIFY( m_iCurrentWaypoint != MIREO_AI_NO_WAYPOINT,
                            "Rat with no where to go!! staying here for ever and ever :(" ) )
            return;
    }

    if ( ( GetPosition() - m_xRoamCentre ).Magnitude() > m_fRatOSphereRadius )
        m_xRoamCentre = GetPosition();
    PickNewTarget();
    SetHealth( std::min( GetHealth(), RAT_HEALTH ) );
    m_bInitialised = true;
}

void Tovak_ServerEntity_Rat::Think()
{
    if ( IsInactive() )
        return;
    if ( IsDestroyed() )
        return UpdateCorpse();
    if ( !m_bInitialised )
        return;

    if ( GetPosition() != m_xTarget )
    {
        Run();
    }
    else if ( const std::optional<Mireo_Vector_3> xThreat = FindThreat() )
    {
        Flee( *xThreat );
    }
    else if ( m_fPauseTimer > 0.0f )
    {
        m_fPauseTimer -= Mireo_Timers::GetGameFrameTime();
        m_eBehaviour = m_bFidget ? TOVAK_RAT_FIDGETS : TOVAK_RAT_RESTS;
    }
    else
    {
        PickNewTarget();
    }
}

// Towards the target itself, for the last bit is run without turning.
void Tovak_ServerEntity_Rat::Run()
{
    m_eBehaviour = TOVAK_RAT_RUNS;
    if ( !TurnTowardsTarget() )
        return;

    Mireo_Vector_3 xWay = m_xTarget - GetPosition();
    const float fStep = m_fSpeed * Mireo_Timers::GetGameFrameTime();
    m_pxDynamicObject->SetPosition( fStep < xWay.Normalise() ? GetPosition() + xWay * fStep : m_xTarget );
}

bool Tovak_ServerEntity_Rat::TurnTowardsTarget()
{
    const Mireo_Vector_3 xWay = m_xTarget - GetPosition();
    if ( xWay.MagnitudeSquared() < RAT_NO_TURN_DISTANCE_SQUARED || xWay.Horizontal() == Mireo_Vector_3{} )
        return true;

    const Mireo_Vector_3 xForward = GetOrientation().GetColumn( 2 );
    const float fFacing = std::atan2( xForward.z, xForward.x );
    const float fTurn = std::remainder( std::atan2( xWay.z, xWay.x ) - fFacing, Mireo_Maths::Deg360 );
    const float fLargestTurn = m_fSpeed * RAT_TURN_PER_METRE * Mireo_Timers::GetGameFrameTime();
    if ( std::abs( fTurn ) < fLargestTurn )
    {
        m_pxDynamicObject->SetOrientationFromDirection( xWay );
        return true;
    }

    const float fHeading = fFacing + std::copysign( fLargestTurn, fTurn );
    m_pxDynamicObject->SetOrientationFromDirection( { std::cos( fHeading ), 0.0f, std::sin( fHeading ) } );
    return false;
}

void Tovak_ServerEntity_Rat::PickNewTarget()
{
    // It chooses while it still knows where it came from.
    const int iHere = m_iCurrentWaypoint;
    const Mireo_AI_Waypoint* const pxWaypoint = ChooseWaypoint();
    m_iPreviousWaypoint = iHere;
    if ( !MIREO_VERIFY( pxWaypoint, "Rat without waypoint" ) )
        return StayHere();

    m_xTarget = pxWaypoint->m_xPosition;
    m_fSpeed = RAT_WANDER_SPEED;
    if ( Rat_Chance( RAT_PAUSE_CHANCE ) )
    {
        m_bFidget = Rat_Chance( RAT_FIDGET_CHANCE );
        m_fPauseTimer = m_bFidget ? RAT_FIDGET_TIME : Mireo_Maths::RandomFloatInRange( RAT_SHORTEST_PAUSE, RAT_LONGEST_PAUSE );
    }
}

void Tovak_ServerEntity_Rat::Flee( const Mireo_Vector_3& xThreat )
{
    const int iHere = m_iCurrentWaypoint;
    ChooseFleeWaypoint( xThreat );
    if ( m_iCurrentWaypoint == iHere )
        ChooseWaypoint();
    if ( Rat_Chance( RAT_PANIC_CHANCE ) )
        ChooseWaypoint();
    if ( m_fPauseTimer < RAT_SETTLED_PAUSE )
        ChooseWaypoint();
    m_iPreviousWaypoint = iHere;

    const Mireo_AI_Waypoint* const pxWaypoint = Navigation::GetWaypoint( m_iCurrentWaypoint );
    if ( !MIREO_VERIFY( pxWaypoint, "Rat with no waypoint!" ) )
        return StayHere();
    m_xTarget = pxWaypoint->m_xPosition;
    m_fSpeed = RAT_FLEE_SPEED;
    m_fPauseTimer = -Mireo_Timers::GetGameFrameTime();
}

void Tovak_ServerEntity_Rat::StayHere()
{
    m_xTarget = GetPosition();
    m_fPauseTimer = RAT_LONGEST_PAUSE;
}

// Any neighbour, but seldom the one that it came from. It becomes the current one.
const Mireo_AI_Waypoint* Tovak_ServerEntity_Rat::ChooseWaypoint()
{
    if ( !MIREO_VERIFY( Navigation::GetWaypoint( m_iCurrentWaypoint ), "Unknown Waypoint" ) )
        return nullptr;

    const std::span axConnections = Navigation::GetConnections( m_iCurrentWaypoint );
    const auto iEligible = static_cast<int>( std::ranges::count_if(
        axConnections, [&]( const Mireo_AI_Connection& xConnection ) { return FindWithinSphere( xConnection.m_usWaypoint ); } ) );
    if ( iEligible == 0 )
        m_xRoamCentre = GetPosition();

    int iToPass = iEligible > 1 ? Mireo_Maths::RandomIntInRange( 0, iEligible - 1 ) : 0;
    for ( const Mireo_AI_Connection& xConnection : axConnections.first( iEligible > 0 ? axConnections.size() : 0 ) )
    {
        const bool bWayBack = iToPass > 0 && xConnection.m_usWaypoint == m_iPreviousWaypoint;
        if ( ( bWayBack || FindWithinSphere( xConnection.m_usWaypoint ) ) && iToPass-- == 0 )
        {
            m_iCurrentWaypoint = xConnection.m_usWaypoint;
            break;
        }
    }
    return Navigation::GetWaypoint( m_iCurrentWaypoint );
}

// Of the neighbours one that is far from the threat, give or take.
void Tovak_ServerEntity_Rat::ChooseFleeWaypoint( const Mireo_Vector_3& xThreat )
{
    const std::span axConnections = Navigation::GetConnections( m_iCurrentWaypoint );
    float fBestScore = 0.0f;
    for ( const Mireo_AI_Connection& xConnection : axConnections )
    {
        const Mireo_AI_Waypoint* const pxWaypoint = FindWithinSphere( xConnection.m_usWaypoint );
        if ( !pxWaypoint || ( axConnections.size() > 1 && xConnection.m_usWaypoint == m_iPreviousWaypoint ) )
            continue;

        const float fScore = Mireo_Maths::RandomFloatInRange( 1.0f, RAT_FLEE_SCORE_SPREAD ) *
                             ( pxWaypoint->m_xPosition - xThreat ).MagnitudeSquared();
        if ( fScore > fBestScore && ( pxWaypoint->m_xPosition - GetPosition() ).MagnitudeSquared() <= fScore )
        {
            fBestScore = fScore;
            m_iCurrentWaypoint = xConnection.m_usWaypoint;
        }
    }
}

void Tovak_ServerEntity_Rat::UpdateCorpse()
{
    if ( !m_bCorpseFlying )
        return;

    Mireo_Dynamic_Object& xBlock = *m_pxDynamicObject;
    m_xCorpseVelocity = xBlock.GetVelocity();
    const bool bDown = xBlock.m_bOnGround || xBlock.m_bOnFlatGround;
    if ( bDown && m_xCorpseRotation.x == 0.0f && m_xCorpseRotation.z == 0.0f )
        return SetCorpseFlying( false );

    if ( !xBlock.m_bBlockedByWall )
        m_xCorpseRotation += m_xCorpseSpin * Mireo_Timers::GetGameFrameTime();
    if ( bDown )
        m_xCorpseRotation.x = m_xCorpseRotation.z = 0.0f;
    xBlock.SetOrientationFromEuler( { m_xCorpseRotation.x, m_xCorpseRotation.y, m_xCorpseRotation.z } );
}

// ---- Events ----

void Tovak_ServerEntity_Rat::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t /*uExceptForPlayer*/ )
{
    if ( IsDestroyed() && ( m_bCorpseFlying || s_iNumFlyingCorpses < MAX_FLYING_CORPSES ) &&
         ( xImpact.HasFlag( TOVAK_IMPACT_PROJECTILE ) || xImpact.HasFlag( TOVAK_IMPACT_AREA ) ||
           xImpact.HasFlag( TOVAK_IMPACT_BULLET ) ) )
        Fling( xImpact.m_xDirection );

    const int iFrame = Mireo_Timers::GetFrameCounter();
    if ( !Tovak_Game_Mode::IsGameNetworked() && Tovak_Game_Mode::IsCheatFlag4Active() &&
         iFrame > s_iLastRatBlastFrame + RAT_FRAMES_BETWEEN_BLASTS )
    {
        s_iLastRatBlastFrame = iFrame;
        Tovak_Damage_System::Detonate( GetPosition(), TOVAK_BLOCK_BOMB, RAT_BLAST_EFFECT, TOVAK_ITEM_BOMB, GetGuid() );
    }
}

void Tovak_ServerEntity_Rat::Kill()
{
    SetHealth( 0.0f );
}

void Tovak_ServerEntity_Rat::Fling( const Mireo_Vector_3& xDirection )
{
    const auto fnUpTo = []( float fLimit ) { return Mireo_Maths::RandomFloatInRange( 0.0f, fLimit ); };
    const Mireo_Vector_3 xAway =
        Mireo_Vector_3{ xDirection.x, std::min( xDirection.y, -RAT_FLING_LIFT ), xDirection.z }.Normalised();
    m_xCorpseVelocity = xAway * ( RAT_FLING_SPEED + fnUpTo( RAT_FLING_SPEED ) ) - Mireo_Vector_3{ 0.0f, RAT_FLING_SPEED, 0.0f };
    m_xCorpseSpin =
        m_xCorpseVelocity + Mireo_Vector_3{ fnUpTo( RAT_FLING_SPEED ), fnUpTo( RAT_FLING_SPEED ), fnUpTo( RAT_FLING_SPEED ) };

    // A corpse that is shot again still remembers the ground.
    Mireo_Dynamic_Object& xBlock = *m_pxDynamicObject;
    xBlock.m_bOnGround = xBlock.m_bOnFlatGround = xBlock.m_bBlockedByWall = false;
    xBlock.SetPosition( GetPosition() - Mireo_Vector_3{ 0.0f, RAT_FLING_LIFT, 0.0f } );
    xBlock.SetVelocity( m_xCorpseVelocity );
    SetCorpseFlying( true );
}

void Tovak_ServerEntity_Rat::SetCorpseFlying( bool bFlying )
{
    s_iNumFlyingCorpses += bFlying - std::exchange( m_bCorpseFlying, bFlying );
    m_pxDynamicObject->m_bIgnore = !bFlying;
}

// ---- Questions ----

std::optional<Mireo_Vector_3> Tovak_ServerEntity_Rat::FindThreat() const
{
    std::optional<Mireo_Vector_3> xThreat;
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        if ( !xThreat && !xPlayer.IsDestroyed() && !( xPlayer.GetStatusBit1() && xPlayer.GetStatusBit2() ) &&
             xPlayer.GetPosition().IsWithinDistanceSquared( GetPosition(), RAT_THREAT_RANGE * RAT_THREAT_RANGE ) )
            xThreat = xPlayer.GetPosition();
    } );
    return xThreat;
}

const Mireo_AI_Waypoint* Tovak_ServerEntity_Rat::FindWithinSphere( int iWaypoint ) const
{
    const Mireo_AI_Waypoint* const pxWaypoint = Navigation::GetWaypoint( iWaypoint );
    return pxWaypoint &&
                   pxWaypoint->m_xPosition.IsWithinDistanceSquared( m_xRoamCentre, m_fRatOSphereRadius * m_fRatOSphereRadius )
               ? pxWaypoint
               : nullptr;
}
