/*
 * Draws the flight of a wound-up throw as particles that travel along the predicted curve. Update
 * looks for an item ready to be thrown and, if it finds one, moves the points on in flight time
 * and turns those times into positions and sizes. Drawing goes another way: GetArcParticles finds
 * a camera's arc in a static table and hands out its particles, provided that the last Update
 * found a throw. The constructor enters the arc in that table and takes the particles that the
 * destructor gives back.
 */
#include "Hud/Tovak_HUD_ThrowArc.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "Weapons/Tovak_Weapon.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr uint32_t ARC_TEMPLATE = 777;
constexpr float ARC_SECONDS_PER_POINT = 0.5f; // in which each point moves on to the next one's place
constexpr float ARC_LEAST_SIZE = 0.025f, ARC_SIZE_PER_METRE = 0.005f;

std::array<Tovak_HUD_ThrowArc*, MIREO_MAX_NO_OF_CAMERAS> s_apxArcs = {}; // by camera

// Seconds of flight to the next point: they crowd near the hand.
float Arc_GetSpacing( float fTime )
{
    // This is 0.07 at the hand and rises towards 0.5 far out.
    return 0.5f - 0.43f * std::exp( -0.3f * fTime );
}

bool Arc_IsCamera( int iCamera )
{
    return iCamera >= 0 && iCamera < MIREO_MAX_NO_OF_CAMERAS;
}
}

Tovak_HUD_ThrowArc::Tovak_HUD_ThrowArc( int iCamera ) : m_iCamera( Arc_IsCamera( iCamera ) ? iCamera : 0 )
{
    s_apxArcs[m_iCamera] = this;
    // The first time stays 0, so the next two are 0.07 and about 0.149. AdvanceTimes moves the
    // points by the same spacing.
    for ( int i = 1; i < POINTS; ++i )
        m_afTimes[i] = m_afTimes[i - 1] + Arc_GetSpacing( m_afTimes[i - 1] );

    const auto* const pxTemplate = Mireo_Extended_Particle::GetGeneratorTemplateByID( ARC_TEMPLATE );
    for ( int i = 0; pxTemplate && i < POINTS; ++i )
    {
        if ( Mireo_Extended_Particle* const pxParticle = Mireo_Extended_Particle::CreateParticle( pxTemplate ) )
        {
            pxParticle->m_uFlags |= Mireo_Extended_Particle::FLAG_ALL_CAMERAS;
            m_apxParticles.push_back( pxParticle );
        }
    }
}

Tovak_HUD_ThrowArc::~Tovak_HUD_ThrowArc()
{
    // A newer arc may have taken this camera's entry already, and then it must stay there.
    if ( s_apxArcs[m_iCamera] == this )
        s_apxArcs[m_iCamera] = nullptr;
    for ( Mireo_Extended_Particle* const pxParticle : m_apxParticles )
        Mireo_Extended_Particle_System::GetInstance().ReturnParticle( pxParticle );
}

void Tovak_HUD_ThrowArc::Update()
{
    const Tovak_Weapon* const pxItem = FindThrownItem();
    m_bVisible = pxItem != nullptr;
    if ( !pxItem )
        return;
    AdvanceTimes( Mireo_Timers::GetGameFrameTime() );
    PlaceParticles( *pxItem );
}

const Tovak_Weapon* Tovak_HUD_ThrowArc::FindThrownItem() const
{
    const Tovak_PlayerEntity& xPlayer = GetPlayer();
    const Tovak_ClientEntity_Player* const pxBody = xPlayer.GetClientEntity();
    const Tovak_Weapon_System* const pxWeapons = xPlayer.GetWeaponSystem();
    if ( Tovak_Game_Core::IsCutscenePlaying() || xPlayer.GetThrowPower() <= 0.0f || !pxBody || !pxWeapons ||
         pxBody->HasAnimFlag( TovakHuman_Slinging | TovakHuman_Unslinging ) || !pxBody->IsReadyToFire() ||
         pxWeapons->IsEquippedWeaponFiring() )
        return nullptr;

    // In the special state the equipped weapon counts, and otherwise only a rock.
    const Tovak_Weapon* const pxItem = xPlayer.IsInSpecialState() ? pxWeapons->GetEquippedWeapon()
                                       : xPlayer.IsUsingItem18()  ? pxWeapons->FindWeapon( TOVAK_ITEM_ROCK )
                                                                  : nullptr;
    return pxItem && pxItem->IsThrowable() ? pxItem : nullptr;
}

void Tovak_HUD_ThrowArc::AdvanceTimes( float fSeconds )
{
    for ( float& fTime : m_afTimes )
        fTime += fSeconds / ARC_SECONDS_PER_POINT * Arc_GetSpacing( fTime );

    m_fSecondsSinceHead += fSeconds;
    if ( m_fSecondsSinceHead > ARC_SECONDS_PER_POINT )
    {
        // The times form a ring. The point furthest out sits just before the head, so stepping
        // back makes it the new head near the hand: 0, then 24, then 23. The others keep their
        // places in the array.
        m_iHead = ( m_iHead + POINTS - 1 ) % POINTS;
        m_afTimes[m_iHead] = std::exchange( m_fSecondsSinceHead, 0.0f ) - ARC_SECONDS_PER_POINT;
    }
}

void Tovak_HUD_ThrowArc::PlaceParticles( const Tovak_Weapon& xItem )
{
    // FindThrownItem has already ruled out a null weapon system, so this must run only after it
    // has found an item.
    const Tovak_Weapon_System& xWeapons = *GetPlayer().GetWeaponSystem();
    const Mireo_Vector_3 xVelocity =
        xWeapons.GetMuzzleOrientation().GetColumn( 2 ) * ( xWeapons.GetThrowSpeedFactor() * xItem.GetLaunchSpeed() );
    for ( size_t u = 0; u < m_apxParticles.size(); ++u )
    {
        const float fTime = m_afTimes[u];
        Mireo_Extended_Particle& xParticle = *m_apxParticles[u];
        xParticle.m_xPosition = xWeapons.GetMuzzlePosition() + xVelocity * fTime;
        xParticle.m_xPosition.y += Mireo_Dynamics_System::s_fGravity * fTime * fTime / 2;
        const float fDistance = ( xParticle.m_xPosition - Mireo_Camera::GetCamera( m_iCamera ).m_xPosition ).Magnitude();
        // Size grows with distance to offset perspective: 0.025 at the camera and 0.075 at 10
        // metres.
        xParticle.m_fStartSize = ARC_LEAST_SIZE + ARC_SIZE_PER_METRE * fDistance;
    }
}

int Tovak_HUD_ThrowArc::GetArcParticles( int iCamera, Mireo_Extended_Particle** ppxParticles, float* pfKeys, int iCapacity )
{
    const Tovak_HUD_ThrowArc* const pxArc = Arc_IsCamera( iCamera ) ? s_apxArcs[iCamera] : nullptr;
    // The visible flag dates from the last Update, so the cutscene is asked about afresh.
    if ( !pxArc || !pxArc->m_bVisible || Tovak_Game_Core::IsCutscenePlaying() )
        return 0;

    const int iEarlierCamera = Mireo_Camera::GetCurrentCameraIndex();
    int iCount = 0;
    // The collecting call isn't told the camera, so the current one is switched around it and put
    // back for the caller.
    Mireo_Camera::SetCurrentCamera( iCamera );
    Mireo_Extended_Particle_System::CollectVisible( pxArc->m_apxParticles, ppxParticles, pfKeys, iCount, iCapacity );
    Mireo_Camera::SetCurrentCamera( iEarlierCamera );
    return iCount;
}
