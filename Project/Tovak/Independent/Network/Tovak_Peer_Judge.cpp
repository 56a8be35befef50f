#include "Network/Tovak_Peer_Judge.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
constexpr uint32_t JUDGE_VOTER_SECONDS = 60; // here, so that no stranger comes only to vote

// A reliable message that is lost is sent again after one and a half round trips. Where each fifth is lost and the others take
// 150 ms each way, one in some thousands comes more than three seconds late.
constexpr int JUDGE_LATEST = 3000;                 // milliseconds
constexpr int JUDGE_NOTE_INTERVAL = 100;           // of places; they reach as far back
constexpr int JUDGE_SHOT_LEEWAY = 4000;            // the same, and half a reload, which is heard of late as well
constexpr float JUDGE_CLOCK_TOLERANCE = 0.3f;      // seconds by which his clock may be led to ours between two shots
constexpr float JUDGE_OTHER_CLOCK = 5.0f;          // by as much it was set anew
constexpr float JUDGE_CHEST_HEIGHT = 1.0f;         // metres
constexpr float JUDGE_REACH = 3.0f;                // a body's size, and as much as others see him off his way
constexpr float JUDGE_KNIFE_REACH = 2.05f;         // from hand to wound
constexpr float JUDGE_BEFORE_HIT = 0.3f;           // a wall that somebody leans against protects him from behind only
constexpr float JUDGE_BULLET_CURVE = 1.3e-5f;      // the height of its arc at half way, per metre squared
constexpr float JUDGE_BULLET_CURVE_IN_WIND = 0.5f; // of that height, to either side

// On this machine's own screen, where things that can't run away are as on his.
bool Judge_IsThingNear( uint32_t uThing, const Mireo_Vector_3& xPlace )
{
    const Tovak_ClientEntity_PhysicalObject* const pxThing = Tovak_ClientEntity_PhysicalObject::FindByGuid( uThing );
    const Mireo_AABB* const pxBox = pxThing ? pxThing->GetWorldBox() : nullptr;
    return !pxBox || pxBox->Grown( JUDGE_REACH ).ContainsPoint( xPlace );
}

bool Judge_IsWayFree( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    Mireo_LOS_InputData xRay = { .m_xStart = xFrom, .m_xDirection = xTo - xFrom };
    xRay.m_fMaxLength = xRay.m_xDirection.Normalise() - JUDGE_BEFORE_HIT;
    return xRay.m_fMaxLength <= 0.0f || !Mireo_LOS::TestStaticLOS( xRay ).m_bHitWorld;
}

// What is reported of a scoped bullet is a straight line, but it flew over that in an arc, and the wind blew it aside.
bool Judge_IsArcFree( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    const Mireo_Vector_3 xWay = xTo - xFrom;
    const float fHeight = xWay.MagnitudeSquared() * JUDGE_BULLET_CURVE;
    const Mireo_Vector_3 xSide = Mireo_Vector_3{ xWay.z, 0.0f, -xWay.x }.Normalised() * JUDGE_BULLET_CURVE_IN_WIND;
    return std::ranges::any_of( std::array{ 0.0f, -1.0f, 1.0f }, [&]( float fWind ) {
        const Mireo_Vector_3 xTop = xFrom + xWay * 0.5f + ( xSide * fWind - Mireo_Vector_3{ 0.0f, 1.0f, 0.0f } ) * fHeight;
        return Judge_IsWayFree( xFrom, xTop ) && Judge_IsWayFree( xTop, xTo );
    } );
}
}

void Tovak_Peer_Judge::Update( const Mireo_Vector_3& xFeet )
{
    const int iNow = Mireo_Timers::GetMSecsSinceStart();
    if ( m_iNumPlaces > 0 && iNow - m_iLastNoteTime < JUDGE_NOTE_INTERVAL )
        return;
    static_assert( PLACES * JUDGE_NOTE_INTERVAL >= JUDGE_LATEST );
    m_axPlaces[m_iNumPlaces++ % PLACES] = xFeet - Mireo_Vector_3{ 0.0f, JUDGE_CHEST_HEIGHT, 0.0f };
    m_iLastNoteTime = iNow;
}

bool Tovak_Peer_Judge::IsDoubted() const
{
    return Mireo_Network::FindMachineOfPlayer( m_uPlayer ) > MIREO_LOCAL_MACHINE;
}

bool Tovak_Peer_Judge::WasNear( const Mireo_Vector_3& xPlace ) const
{
    return std::ranges::any_of( std::span( m_axPlaces ).first( std::min( m_iNumPlaces, PLACES ) ), [&]( const auto& xOwn ) {
        return xOwn.IsWithinDistanceSquared( xPlace, JUDGE_REACH * JUDGE_REACH );
    } );
}

bool Tovak_Peer_Judge::MayFire( const Tovak_Weapon_Message& xShot, const Tovak_Weapon& xWeapon, float fSentTime )
{
    if ( !IsDoubted() )
        return true;
    if ( !MIREO_VERIFY( !xShot.IsScoped() || xWeapon.IsScoped(), "a scoped shot without a scope" ) ||
         !MayReach( xShot.m_xOrigin ) )
        return false;

    const bool bStrike = xWeapon.GetRoundType() == TOVAK_ROUND_MELEE;
    for ( const Tovak_LOS_BulletHit& xHit : xShot.GetHits() )
    {
        if ( !MIREO_VERIFY( !bStrike || xHit.GetDistance() <= JUDGE_KNIFE_REACH, "a strike beyond his reach" ) )
            return false;

        const Tovak_ServerEntity_Player* const pxTarget = Tovak_ServerEntity_Player::FindByGuid( xHit.m_uEntity );
        if ( pxTarget && pxTarget->IsDestroyed() ) // he can't be harmed, and lies elsewhere on each machine
            continue;

        const Mireo_Vector_3 xWound = xShot.m_xOrigin + xShot.m_xDirection * xHit.GetDistance();
        if ( !MIREO_VERIFY( pxTarget ? pxTarget->GetPlayerWeaponSystem().GetJudge().WasNear( xWound )
                                     : Judge_IsThingNear( xHit.m_uEntity, xWound ),
                            "a hit on what was not there" ) )
            return false;
        const bool bReached = !pxTarget || Judge_IsWayFree( xShot.m_xOrigin, xWound ) ||
                              ( xShot.IsScoped() && Judge_IsArcFree( xShot.m_xOrigin, xWound ) );
        if ( !MIREO_VERIFY( bReached, "a hit through a wall" ) )
            return false;
    }
    return MIREO_VERIFY( TakeTime( xWeapon, fSentTime ), "more shots than he has had time for" );
}

// On a bad line the news of several shots may come together, but each bears the time at which it was sent. Who forges that is
// held to the pace of the weapon, too: he may be as far behind with his reports as the line can hold them up, but never ahead.
bool Tovak_Peer_Judge::TakeTime( const Tovak_Weapon& xWeapon, float fSentTime )
{
    const float fInterval = xWeapon.GetFireInterval();
    float fReload = 0.0f;
    int iRounds = 1;
    if ( Tovak_Inventory::IsFirearm( xWeapon.GetType() ) )
    {
        iRounds = std::max<int>( m_aucRounds[xWeapon.GetType()], xWeapon.GetLoadedRounds() );
        if ( iRounds == 0 )
        {
            fReload = xWeapon.GetInfo().m_fReloadStartTime + xWeapon.GetInfo().m_fReloadLoopTime;
            iRounds = Tovak_Inventory::GetMagazineSize( xWeapon.GetType() );
        }
    }

    const int iNow = Mireo_Timers::GetMSecsSinceStart();
    const int iNextShot =
        std::max( m_iNextShot, iNow - JUDGE_SHOT_LEEWAY ) + static_cast<int>( ( fInterval + fReload ) * 1000.0f );
    const float fEarly = m_fNextShot - fSentTime;
    if ( iNextShot > iNow || ( fEarly > JUDGE_CLOCK_TOLERANCE && fEarly < JUDGE_OTHER_CLOCK ) )
        return false;

    m_iNextShot = iNextShot;
    m_fNextShot = fSentTime + std::clamp( fEarly, 0.0f, JUDGE_CLOCK_TOLERANCE ) + fInterval;
    m_aucRounds[xWeapon.GetType()] = static_cast<uint8_t>( iRounds - 1 );
    return true;
}

bool Tovak_Peer_Judge::MayReach( const Mireo_Vector_3& xPlace ) const
{
    return !IsDoubted() || MIREO_VERIFY( WasNear( xPlace ), "a deed where he was not" );
}

bool Tovak_Peer_Judge::MayVote( uint32_t uPlayer )
{
    return Mireo_GameSpy_GT2::GetPlayerOrigin( uPlayer ).m_uSecondsHere >= JUDGE_VOTER_SECONDS;
}
