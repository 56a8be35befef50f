/*
 * Lets a dropped item fall, turns it towards a flat lie and, once it has touched something, pushes
 * it off edges and fits a long gun to the ground under both its ends. Drop starts the fall and
 * leaves one step pending, which UpdateAll or Process takes, whichever comes first. PlanSettling
 * and OnLanded work out an axis and an angle; Settle turns the body by them a little each frame.
 * An angle of exactly 0 means that no turn is left, and the landing waits for that.
 */
#include "Entity/Dynamic/Tovak_ServerEntity_DroppedObject.h"

#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Message_Projectile.h"
#include "Game/Tovak_Game_Mode.h"
#include "Los/Tovak_LOS.h"
#include "Network/Mireo_Network.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
constexpr uint32_t DROPPED_VERSION = 0;
constexpr float DROPPED_HEALTH = 100.0f;
constexpr float DROPPED_NETWORK_LIFE = 60.0f; // seconds
constexpr float DROPPED_FIRST_STEP = 0.1f;    // seconds of its fall at once: its client half is shown so much behind
constexpr float DROPPED_SETTLE_RATE = 3.0f;   // radians a second
constexpr float DROPPED_SETTLED_ANGLE = 0.03f;
constexpr float DROPPED_HALF_GUN = 0.45f;                     // metres
constexpr float DROPPED_MUZZLE = 0.75f, DROPPED_BUTT = 0.35f; // metres from its middle
constexpr float DROPPED_STEEPEST = 0.42f;                     // metres up or down to its end: stairs
constexpr float DROPPED_STEP_REACH = 0.5f;                    // metres up and down from its middle
constexpr float DROPPED_HANGING = 0.25f;                      // metres
constexpr float DROPPED_SLIP = 0.015f;                        // metres
constexpr int DROPPED_MOST_SLIPS = 60;                        // frames; then it is wedged in
// Y grows downwards, so subtracting this goes up and a greater y lies deeper.
constexpr Mireo_Vector_3 DROPPED_DOWN = { 0.0f, 1.0f, 0.0f };

// A round thing may lie with any side up: this is its long axis, in its own frame. A gun, which lies on its side, has none.
std::optional<Mireo_Vector_3> GetRollingAxis( Tovak_Item_Type eType )
{
    if ( Tovak_Inventory::IsRocketLauncher( eType ) || eType == TOVAK_ITEM_USED_LAUNCHER )
        return Mireo_Vector_3{ 0.0f, 2.0f, -1.0f }.Normalised();
    if ( Tovak_Inventory::IsThrownFromHand( eType ) || Tovak_Inventory::IsPlantable( eType ) )
        return Mireo_Vector_3{ 0.0f, -1.0f, 0.0f };
    // Without a long axis PlanSettling goes by the third column of the orientation and has
    // LayOnItsSide choose a side as well.
    return std::nullopt;
}
}

// ---- Life ----

Tovak_ServerEntity_DroppedObject::Tovak_ServerEntity_DroppedObject( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ),
      Tovak_ServerEntity_PickupObject( uGuid, MIREO_DYNAMIC_BLOCK_NONE ),
      m_fLife( Tovak_Game_Mode::IsGameNetworked() ? DROPPED_NETWORK_LIFE : 0.0f )
{
    // Mireo_ServerEntity and Mireo_ServerEntity_StaticObject are virtual bases: their arguments
    // come from this constructor, and those the pickup's constructor names for them are not used.
    m_usClassification = TovakEntityClass_Dropped_Object;
    s_xDroppedList.Add( this );

    // The pickup was told to make no block, so that this one can be a moving one. The pointer is
    // tested after this, here and in the frame code.
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_DYNAMIC );
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bSkipFlaggedPolys = m_pxDynamicObject->m_bNoDynamicCollision = m_pxDynamicObject->m_bFreeBody = true;
    SetExtentsIndex( TOVAK_BOX_PICKUP );
    SetHealth( DROPPED_HEALTH );
}

Tovak_ServerEntity_DroppedObject::~Tovak_ServerEntity_DroppedObject()
{
    s_xDroppedList.Remove( this );
}

// The type has to be set before the box is chosen from it; the constructor had put in the ordinary
// pickup box until then.
Tovak_ServerEntity_DroppedObject* Tovak_ServerEntity_DroppedObject::Drop( Tovak_Item_Type eType, int iLoadedRounds,
                                                                          const Mireo_Vector_3& xPosition,
                                                                          const Mireo_Matrix_3x3& xOrientation )
{
    auto* const pxDropped = new Tovak_ServerEntity_DroppedObject( MIREO_GUID_UNREGISTERED );
    pxDropped->SetItemType( eType );
    pxDropped->SetExtentsIndex( GetExtentsIndexOfItem( eType ) );
    pxDropped->Place( xPosition, xOrientation );
    pxDropped->SetLoadedRounds( iLoadedRounds );
    if ( pxDropped->m_pxDynamicObject )
        pxDropped->m_pxDynamicObject->SetVelocity( DROPPED_DOWN * DROP_SPEED );
    pxDropped->m_bStepPending = true;
    return pxDropped;
}

// The order of the fields is the layout of the record. On a wrong version it returns before the
// first of them, so they keep their values and the pickup's part is not reached either.
void Tovak_ServerEntity_DroppedObject::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( Tovak_OpenRecordPart( xRecord, DROPPED_VERSION ), "Bad chunk version number" ) )
        return;

    xRecord.Field( m_iLoadedRounds, m_fPickupDelay, m_fSettleAngle, m_xSettleAxis );
    Tovak_FlagWord( xRecord, { &m_bSettlingPlanned } );
    Tovak_ServerEntity_PickupObject::Fields( xRecord );
}

void Tovak_ServerEntity_DroppedObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_PickupObject::ReadChunk( xRecord );
    m_uStateFlags &= ~MIREO_OBJECT_STATE_STATIC; // it may still be falling
    // The constructor may have given it a minute; 0 takes that away, so a loaded one does not
    // expire.
    m_fLife = 0.0f;
    // Normalise returns the length it found. An axis of length zero, or one that is not finite,
    // cannot be turned about, so the turn is given up.
    if ( !std::isnormal( m_xSettleAxis.Normalise() ) )
        m_fSettleAngle = 0.0f;
}

int Tovak_ServerEntity_DroppedObject::GetExtentsIndexOfItem( Tovak_Item_Type eType )
{
    return eType == TOVAK_ITEM_BUCKET || eType == TOVAK_ITEM_FOODCRATE ? TOVAK_BOX_BULKY_PICKUP : TOVAK_BOX_PICKUP;
}

// ---- Frame ----

void Tovak_ServerEntity_DroppedObject::UpdateAll()
{
    s_xDroppedList.ForEach( []( Tovak_ServerEntity_DroppedObject& xDropped ) { xDropped.StepDynamics(); } );
}

void Tovak_ServerEntity_DroppedObject::StepDynamics()
{
    // The flag is cleared even if there is no body, so one drop gives one step at most: after
    // UpdateAll has taken it, the call in Process does nothing.
    if ( !std::exchange( m_bStepPending, false ) || !m_pxDynamicObject )
        return;

    float fStep = DROPPED_FIRST_STEP * Mireo_Timers::GetTimeScale();
    const float fFrame = Mireo_Timers::GetGameFrameTime();
    // A step shorter than the frame is raised to the next multiple above it: 0.1 in a frame of
    // 0.25 gives floor( 2.5 ) + 1 = 3 steps, so 0.3. In a frame of 0.033 it stays 0.1. A time
    // scale of 0 must skip the division.
    if ( fStep > 0.0f && fStep < fFrame )
        fStep *= std::floor( fFrame / fStep ) + 1.0f;
    Mireo_Dynamics_System::UpdateDynamicObject( *m_pxDynamicObject, fStep );
}

void Tovak_ServerEntity_DroppedObject::Process()
{
    StepDynamics();
    if ( !m_bSettlingPlanned && Tovak_ClientEntity_PhysicalObject::FindByGuid( m_uGuid ) ) // the turn is there to be seen
        PlanSettling();
    // The first turn has to be over, as OnLanded measures from the present orientation and may set
    // a new angle. It also uses the body without a test, and relies on this one.
    if ( m_bSettlingPlanned && !m_bLanded && m_pxDynamicObject && m_pxDynamicObject->m_bCollided && m_fSettleAngle == 0.0f )
        OnLanded();

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_fPickupDelay = std::max( m_fPickupDelay - fSeconds, 0.0f );
    Settle( fSeconds );

    // Tested before the subtraction: afterwards a life that has just run out would be 0, which
    // stands for no end.
    const bool bExpires = m_fLife > 0.0f && m_fLife <= fSeconds;
    m_fLife = std::max( m_fLife - fSeconds, 0.0f );
    if ( bExpires || GetPosition().y > Tovak_ServerEntity_ProjectileObject::LOST_DEPTH )
        Destroy();
    Tovak_ServerEntity_PickupObject::Process();
}

void Tovak_ServerEntity_DroppedObject::PlanSettling()
{
    // Set before anything can return, so the ground is looked for once. If no turn comes of it,
    // HasSettled is true from here on.
    m_bSettlingPlanned = true;
    const Mireo_LOS_OutputData& xGround = Mireo_LOS::FindGround( GetPosition() );
    if ( !xGround.m_bHitWorld )
        return;

    const Mireo_Vector_3 xNormal = xGround.m_xHitNormal;
    const std::optional<Mireo_Vector_3> xRollingAxis = GetRollingAxis( GetItemType() );
    const Mireo_Vector_3 xAxis = xRollingAxis ? GetOrientation() * *xRollingAxis : GetOrientation().GetColumn( 2 );
    // Takes away the part that points along the normal. With the axis ( 0, 0.6, 0.8 ) over level
    // ground, normal ( 0, -1, 0 ), this leaves ( 0, 0, 0.8 ), or ( 0, 0, 1 ) once normalised.
    Mireo_Vector_3 xAlong = xAxis - xNormal * Mireo_Vector_3::DotProduct( xAxis, xNormal );
    // An axis that stands straight on the ground has no direction along it, so no turn is planned.
    if ( !std::isnormal( xAlong.Normalise() ) )
        return;
    if ( !xRollingAxis )
        return LayOnItsSide( xAlong, xNormal );

    Mireo_Vector_3 xHinge = Mireo_Vector_3::CrossProduct( xAxis, xAlong );
    const float fCosine = Mireo_Vector_3::DotProduct( xAxis, xAlong );
    // Rounding can bring the cosine to 1 or past it, where acos gives no usable angle; it lies
    // flat then anyway. A cosine of 0.8 gives 0.64 radians, about 0.2 seconds of turning.
    if ( std::abs( fCosine ) < 1.0f && std::isnormal( xHinge.Normalise() ) )
    {
        m_xSettleAxis = xHinge;
        m_fSettleAngle = std::acos( fCosine );
    }
}

// How far below its middle, or below a place beside that.
float Tovak_ServerEntity_DroppedObject::FindGround( const Mireo_Vector_3& xAside ) const
{
    // Starts half a metre up, so that ground higher than its middle is found too. A hit after 0.6
    // metres means ground 0.1 below the middle; a negative result means ground above it.
    const Mireo_Vector_3 xAbove = GetPosition() + xAside - DROPPED_DOWN * DROPPED_STEP_REACH;
    const Mireo_LOS_InputData xRay = { xAbove, DROPPED_DOWN, m_uGuid, 2.0f * DROPPED_STEP_REACH };
    return Tovak_LOS::TestWorldAndEntities( xRay, MIREO_GUID_UNREGISTERED, true ).m_fDistanceToIntersection - DROPPED_STEP_REACH;
}

// Its box may lie on an edge or on a rail, with nothing under it on one side.
std::optional<Mireo_Vector_3> Tovak_ServerEntity_DroppedObject::FindWayOff() const
{
    constexpr int DIRECTIONS = 8;
    std::array<Mireo_Vector_3, DIRECTIONS> axWays;
    std::array<bool, DIRECTIONS> abCarried = {};
    // With ground close below its middle, a place 0.2 metres aside may be up to 0.45 lower and
    // still carry it, as on a slope of 45 degrees. If the middle hangs free, the limit stays 0.25
    // all round.
    const float fSlope = FindGround( {} ) < DROPPED_HANGING ? 1.0f : 0.0f; // it may lie on one, or hang over the next step
    for ( int i = 0; i < DIRECTIONS; ++i )
    {
        const float fAngle = Mireo_Maths::Deg360 * static_cast<float>( i ) / DIRECTIONS;
        axWays[i] = { std::sin( fAngle ), 0.0f, std::cos( fAngle ) };
        for ( const float fReach : { 0.1f, 0.2f } )
            abCarried[i] |= FindGround( axWays[i] * fReach ) < DROPPED_HANGING + fSlope * fReach;
    }

    // 1 towards what carries it, 0 across.
    const auto fnGetSupport = [&]( const Mireo_Vector_3& xWay ) {
        // -1 is the least that two unit vectors can give, and it remains if no way is carried.
        float fMost = -1.0f;
        for ( int i = 0; i < DIRECTIONS; ++i )
            fMost = abCarried[i] ? std::max( fMost, Mireo_Vector_3::DotProduct( xWay, axWays[i] ) ) : fMost;
        return fMost;
    };
    const Mireo_Vector_3& xOff = *std::ranges::min_element( axWays, {}, fnGetSupport );
    // The way and its two neighbours at 45 degrees must all be uncarried, since a carried
    // neighbour gives 0.7; one at a right angle gives 0 and does not matter. With nothing carried
    // at all, no way is better than another.
    return std::ranges::count( abCarried, true ) > 0 && fnGetSupport( xOff ) < 0.1f ? std::optional( xOff ) : std::nullopt;
}

// The level way nearest to its own in which no wall is between its ends: through a thin one they would show.
Mireo_Vector_3 Tovak_ServerEntity_DroppedObject::FindWayWithRoom() const
{
    constexpr int TURNS = 12; // of half a circle
    const Mireo_Vector_3 xOwn = GetOrientation().GetColumn( 2 ).Horizontal().Normalised();
    const Mireo_Vector_3 xAbove = GetPosition() - DROPPED_DOWN * DROPPED_STEEPEST; // it may lie over a step
    const auto fnIsFree = [&]( const Mireo_Vector_3& xWay, float fLength ) {
        return Mireo_LOS::TestStaticLOS( { xAbove, xWay, m_uGuid, fLength } ).m_fDistanceToIntersection >= fLength;
    };
    for ( int i = 0; i <= TURNS; ++i )
    {
        // Tries 0, 15, -15, 30, -30 degrees and so on up to 90 either way, so the first free way
        // is the one with the least turn. Both 90 and -90 are tried because the two ends differ in
        // length.
        const float fTurn = static_cast<float>( i % 2 ? i + 1 : -i ) * ( Mireo_Maths::Pi / 2 / TURNS );
        const Mireo_Vector_3 xWay = Mireo_Quat::FromAxisAngle( fTurn, DROPPED_DOWN ).RotateVector( xOwn );
        if ( fnIsFree( xWay, DROPPED_MUZZLE ) && fnIsFree( -xWay, DROPPED_BUTT ) )
            return xWay;
    }
    return xOwn;
}

// It may have come down on a step, which is level below its middle only.
void Tovak_ServerEntity_DroppedObject::OnLanded()
{
    if ( m_iSlips < DROPPED_MOST_SLIPS )
    {
        if ( const std::optional<Mireo_Vector_3> xOff = FindWayOff() )
        {
            // Friction takes the more of a velocity the longer the frame is: at 30 a second it would hold it where it is.
            ++m_iSlips;
            // Moved by hand only if no wall is within half a gun's length; 60 slips come to 0.9
            // metres at most. The velocity is set either way.
            if ( !Mireo_LOS::TestStaticLOS( { GetPosition(), *xOff, m_uGuid, DROPPED_HALF_GUN } ).m_bHitWorld )
                m_pxDynamicObject->SetPosition( GetPosition() + *xOff * DROPPED_SLIP );
            // Leaves m_bLanded false, so Process comes back here in a later frame to look again.
            return m_pxDynamicObject->SetVelocity( *xOff + DROPPED_DOWN );
        }
    }

    // From here on the landing is not repeated, even if no turn comes of it. Things other than
    // long guns keep the lie that PlanSettling gave them.
    m_bLanded = true;
    if ( !Tovak_Inventory::IsLongGun( GetItemType() ) )
        return;
    const float fHere = FindGround( {} );
    const Mireo_Vector_3 xHalf = FindWayWithRoom() * DROPPED_HALF_GUN;
    Mireo_Vector_3 xAlong = {};
    // Both ends are made to point the same way before they are added. Ground 0.1 lower in front
    // and 0.1 higher behind gives ( 0.45, 0.1 ) twice, a pitch of about 12 degrees. If neither end
    // counts, the sum is zero and the gun stays as it is.
    for ( const Mireo_Vector_3& xEnd : { -xHalf, xHalf } )
    {
        // Over an edge an end finds no ground, and in a wall or a rail it is none to lie on: it follows the other.
        if ( const float fThere = FindGround( xEnd );
             fThere < DROPPED_STEP_REACH && std::abs( fThere - fHere ) < DROPPED_STEEPEST )
            xAlong +=
                ( xEnd + DROPPED_DOWN * ( fThere - fHere ) ) * std::copysign( 1.0f, Mireo_Vector_3::DotProduct( xEnd, xHalf ) );
    }
    if ( !std::isnormal( xAlong.Normalise() ) )
        return;
    const Mireo_Vector_3 xGround = Mireo_LOS::FindGround( GetPosition() ).m_xHitNormal;
    // The gun's direction need not lie in the plane below its middle, so the normal is made square
    // to it: LayOnItsSide builds a rotation from the two.
    Mireo_Vector_3 xNormal = xGround - xAlong * Mireo_Vector_3::DotProduct( xGround, xAlong );
    if ( std::isnormal( xNormal.Normalise() ) )
        LayOnItsSide( xAlong, xNormal );
}

// On whichever side is nearer.
void Tovak_ServerEntity_DroppedObject::LayOnItsSide( const Mireo_Vector_3& xAlong, const Mireo_Vector_3& xNormal )
{
    const Mireo_Vector_3 xAcross = Mireo_Vector_3::CrossProduct( xNormal, xAlong );
    const float fSide = Mireo_Vector_3::DotProduct( GetOrientation().GetColumn( 1 ), xAcross ) < 0.0f ? -1.0f : 1.0f;
    // Two columns change sign together, so it stays a rotation and not a mirror image on either
    // side.
    const Mireo_Matrix_3x3 xLying = Mireo_Matrix_3x3::FromColumns( xNormal * -fSide, xAcross * fSide, xAlong );

    const Mireo_Quat xTurn = Mireo_Quat::FromMatrix( xLying * GetOrientation().Transposed() );
    // A quaternion and its negative are the same turn; a positive w picks the short one. With w =
    // -0.6 it would be 254 degrees, with the signs changed it is 106.
    Mireo_Vector_3 xHinge = Mireo_Vector_3{ xTurn.x, xTurn.y, xTurn.z } * std::copysign( 1.0f, xTurn.w );
    const float fHalfSine = xHinge.Normalise();
    if ( !std::isnormal( fHalfSine ) ) // it lies so already
        return;
    m_xSettleAxis = xHinge;
    m_fSettleAngle = 2.0f * std::atan2( fHalfSine, std::abs( xTurn.w ) );
}

void Tovak_ServerEntity_DroppedObject::Settle( float fSeconds )
{
    if ( m_fSettleAngle == 0.0f || !m_pxDynamicObject )
        return;

    const float fStep = std::clamp( m_fSettleAngle, -DROPPED_SETTLE_RATE * fSeconds, DROPPED_SETTLE_RATE * fSeconds );
    m_fSettleAngle -= fStep;
    // The last bit is dropped, not turned: at 0.02 seconds a frame, 0.08 goes to 0.02 and then to
    // 0. The tests elsewhere compare with exactly 0.
    if ( std::abs( m_fSettleAngle ) < DROPPED_SETTLED_ANGLE )
        m_fSettleAngle = 0.0f;
    // The turn is multiplied from the left, so its axis is in world space, as both planners give
    // it.
    m_pxDynamicObject->SetOrientation( Mireo_Quat::FromAxisAngle( fStep, m_xSettleAxis ).ToMatrix() * GetOrientation() );
}

void Tovak_ServerEntity_DroppedObject::Update()
{
    if ( IsMarkedForDeletion() )
        return;
    const Tovak_Message_DroppedObject xUpdate = { Mireo_Quat::FromMatrix( GetOrientation() ), GetPosition(),
                                                  IsHiddenFromClients() };
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ), MIREO_DEST_CLIENT_ENTITY );
}
