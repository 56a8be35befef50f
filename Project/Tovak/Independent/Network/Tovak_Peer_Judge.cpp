#include "Network/Tovak_Peer_Judge.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Game/Tovak_Game_Core.h"
#include "Los/Tovak_LOS.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Weapons/Tovak_Bullet_Path.h"
#include "Weapons/Tovak_Weapon.h"
#include "Weapons/Tovak_Weapon_Knife.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
// A reliable message that is lost is sent again after one and a half round trips. Where each fifth is lost and the others take
// 150 ms each way, one in some thousands comes more than three seconds late.
constexpr int JUDGE_LATEST = 3000;       // milliseconds
constexpr int JUDGE_NOTE_INTERVAL = 100; // of places; they reach as far back
constexpr int JUDGE_UNEVENNESS = 50;     // of the best line, by the frames of both programs
constexpr int JUDGE_ROUND_TRIPS = 8;     // for a message that is lost five times in a row
constexpr int JUDGE_SILENCE_MEMORY = 4;  // times as long as the silence was

constexpr float JUDGE_HASTE = Tovak_Weapon::MOST_HASTE + 0.05f; // of an interval; the rest is for rounding

constexpr float JUDGE_CHEST_HEIGHT = 1.0f; // metres
constexpr float JUDGE_REACH = 3.0f;        // a body's size, and as much as others see him off his way
constexpr float JUDGE_BEFORE_HIT = 0.3f;   // a wall that somebody leans against protects him from behind only
constexpr float JUDGE_CROSSWIND = 0.5f;
constexpr float JUDGE_EDGE = 0.1f; // metres by which a bullet's height may differ between two machines

// Milliseconds. The frame's clock stands during a stall, and all that was sent meanwhile would seem to have been sent at once.
int Judge_GetTime()
{
    static const uint32_t s_uStart = Mireo_GameSpy_GT2::GetRealTime();
    return static_cast<int>( Mireo_GameSpy_GT2::GetRealTime() - s_uStart );
}

// On this machine's own screen, where things that can't run away are as on his.
bool Judge_IsThingNear( uint32_t uThing, const Mireo_Vector_3& xPlace )
{
    const Tovak_ClientEntity_PhysicalObject* const pxThing = Tovak_ClientEntity_PhysicalObject::FindByGuid( uThing );
    const Mireo_AABB* const pxBox = pxThing ? pxThing->GetWorldBox() : nullptr;
    return !pxBox || pxBox->Grown( JUDGE_REACH ).ContainsPoint( xPlace );
}

// Of walls, and of whatever stands there for everybody alike. People may have been elsewhere.
bool Judge_IsWayFree( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uTarget )
{
    Mireo_LOS_InputData xRay = Mireo_LOS_InputData::Between( xFrom, xTo );
    xRay.m_fMaxLength -= JUDGE_BEFORE_HIT;
    if ( xRay.m_fMaxLength <= 0.0f )
        return true;

    Tovak_LOS::BulletLOSTest( xRay, true, false, uTarget );
    const uint32_t uStop = Tovak_LOS::s_axBulletHit[0].m_uEntity;
    const Tovak_ClientEntity_PhysicalObject* const pxStop = Tovak_ClientEntity_PhysicalObject::FindByGuid( uStop );
    return uStop == 0 || ( pxStop && pxStop->GetVelocityPerSecond() != Mireo_Vector_3{} );
}

// What is reported of a scoped bullet is a straight line, but it flew over that in an arc, and the wind blew it aside.
bool Judge_IsArcFree( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uTarget )
{
    constexpr int LEGS = 4;
    const Mireo_Vector_3 xWay = xTo - xFrom;
    return std::ranges::any_of( std::array{ 0.0f, -JUDGE_CROSSWIND, JUDGE_CROSSWIND }, [&]( float fWind ) {
        const Mireo_Vector_3 xBend =
            Tovak_Bullet_Path::GetBend( xWay.Normalised(), xWay.Magnitude(), Tovak_Game_Core::GetFieldOfView(), fWind );
        const auto fnGetPoint = [&]( int iLeg ) {
            const float fShare = static_cast<float>( iLeg ) / LEGS;
            return xFrom + xWay * fShare - xBend * ( fShare * ( 1.0f - fShare ) );
        };
        for ( int iLeg = 0; iLeg < LEGS; ++iLeg )
        {
            if ( !Judge_IsWayFree( fnGetPoint( iLeg ), fnGetPoint( iLeg + 1 ), uTarget ) )
                return false;
        }
        return true;
    } );
}

// Who is in cover shows just above its edge, so a bullet that hits him has all but grazed that.
bool Judge_CanBulletPass( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uTarget, bool bScoped )
{
    return std::ranges::any_of( std::array{ 0.0f, JUDGE_EDGE }, [&]( float fHeight ) {
        const Mireo_Vector_3 xRise = { 0.0f, -fHeight, 0.0f };
        return Judge_IsWayFree( xFrom + xRise, xTo + xRise, uTarget ) ||
               ( bScoped && Judge_IsArcFree( xFrom + xRise, xTo + xRise, uTarget ) );
    } );
}
}

void Tovak_Peer_Judge::Update( const Mireo_Vector_3& xFeet )
{
    const int iNow = Judge_GetTime();
    if ( m_iNumPlaces == 0 ) // before he came he was not silent
        m_iLastHeardTime = iNow;
    const uint32_t uMessages = Mireo_Network::GetNumberOfMessagesFrom( Mireo_Network::FindMachineOfPlayer( m_uPlayer ) );
    if ( std::exchange( m_uMessagesHeard, uMessages ) != uMessages )
    {
        const int iSilence = iNow - std::exchange( m_iLastHeardTime, iNow );
        m_iSilence = std::max( iSilence, m_iSilence - iSilence / JUDGE_SILENCE_MEMORY );
    }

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

bool Tovak_Peer_Judge::MayFire( const Tovak_Weapon_Message& xShot, const Tovak_Weapon& xWeapon, float fFireTime )
{
    if ( !IsDoubted() )
        return true;
    if ( !MIREO_VERIFY( !xShot.IsScoped() || xWeapon.IsScoped(), "a scoped shot without a scope" ) ||
         !MayReach( xShot.m_xOrigin ) )
        return false;

    return std::ranges::all_of( xShot.GetHits(), [&]( const auto& xHit ) { return CanHit( xShot, xHit ); } ) &&
           MIREO_VERIFY( TakeTime( xWeapon, fFireTime ), "more shots than he has had time for" );
}

bool Tovak_Peer_Judge::CanHit( const Tovak_Weapon_Message& xShot, const Tovak_LOS_BulletHit& xHit ) const
{
    if ( xHit.m_uEntity == 0 || xHit.m_uEntity == MIREO_GUID_UNREGISTERED )
        return true;
    if ( !MIREO_VERIFY( xShot.m_eWeaponType != TOVAK_ITEM_KNIFE || xHit.GetDistance() <= Tovak_Weapon_Knife::LUNGE_RANGE,
                        "a strike beyond his reach" ) )
        return false;

    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( xHit.m_uEntity );
    if ( pxPlayer && pxPlayer->IsDestroyed() ) // he can't be harmed, and lies elsewhere on each machine
        return true;

    const Mireo_Vector_3 xWound = xShot.m_xOrigin + xShot.m_xDirection * xHit.GetDistance();
    if ( !MIREO_VERIFY( pxPlayer ? pxPlayer->GetPlayerWeaponSystem().GetJudge().WasNear( xWound )
                                 : Judge_IsThingNear( xHit.m_uEntity, xWound ),
                        "a hit on what was not there" ) )
        return false;
    return MIREO_VERIFY( Judge_CanBulletPass( xShot.m_xOrigin, xWound, xHit.m_uEntity, xShot.IsScoped() ),
                         "a hit through a wall" );
}

// On a bad line the news of several shots may come together, but each bears the time at which it was fired. Who forges that is
// held to the pace of the weapon, too: he may be as far behind with his reports as his line can hold them up, but never ahead.
bool Tovak_Peer_Judge::TakeTime( const Tovak_Weapon& xWeapon, float fFireTime )
{
    Shots& xLast = m_axShots[xWeapon.GetType()];
    if ( fFireTime < xLast.m_fFireTime ) // his clock was set anew
        xLast.m_fFireTime = Shots{}.m_fFireTime;

    const int iNow = Judge_GetTime();
    const float fInterval = xWeapon.GetFireInterval();
    const auto fnHasPassed = [&]( float fSeconds ) {
        return fFireTime - xLast.m_fFireTime >= fSeconds && iNow - xLast.m_iTime >= static_cast<int>( fSeconds * 1000.0f );
    };

    const bool bReloaded = fnHasPassed( xWeapon.GetReloadTime() );
    const int iRounds = bReloaded ? Tovak_Inventory::GetMagazineSize( xWeapon.GetType() )
                                  : std::max( xLast.m_iRoundsLeft, xWeapon.GetLoadedRounds() );
    if ( iRounds == 0 || !fnHasPassed( fInterval ) )
        return false;

    const float fSpent = bReloaded ? xWeapon.GetReloadTime() : fInterval;
    xLast.m_iTime = std::max( xLast.m_iTime + static_cast<int>( fSpent * 1000.0f ), iNow - GetLongestDelay() );
    xLast.m_fFireTime = std::max( xLast.m_fFireTime + fSpent, fFireTime - JUDGE_HASTE * fInterval );
    xLast.m_iRoundsLeft = iRounds - 1;
    return true;
}

int Tovak_Peer_Judge::GetLongestDelay() const
{
    const int iSilence = std::max( m_iSilence, Judge_GetTime() - m_iLastHeardTime );
    const int iPing = static_cast<int>( Mireo_Network::GetPlayerPing( m_uPlayer ) );
    return std::min( JUDGE_UNEVENNESS + JUDGE_ROUND_TRIPS * iPing + iSilence, JUDGE_LATEST );
}

bool Tovak_Peer_Judge::MayReach( const Mireo_Vector_3& xPlace ) const
{
    return !IsDoubted() || MIREO_VERIFY( WasNear( xPlace ), "a deed where he was not" );
}
