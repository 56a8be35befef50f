/*
 * A hit is entered in the records of the player who took it and then of the player who dealt it,
 * and a hit that earns enough fame may ask for the bullet camera. A networked game counts in the
 * multiplayer stats and any other in the ordinary ones, while points of fame are kept in both.
 * Victim and shooter are looked up by GUID, and either may be no player at all.
 */
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Stats.h"

namespace
{
// True when the shot is worth watching.
bool ScoreFame( const Tovak_ServerEntity_Player& xShooter, uint32_t uTarget, const Tovak_ImpactData& xImpact, bool bExplosiveHit )
{
    // The call does the scoring as well as giving the answer, so it must be made even where the
    // answer is of no use. A shooter without points of fame gives false.
    Tovak_PointsOfFame* const pxFame = xShooter.GetPointsOfFame();
    return pxFame && pxFame->ScoreKill( { xImpact.m_eWeaponType, uTarget, xImpact.HasFlag( TOVAK_IMPACT_SCOPED ),
                                          xImpact.HasFlag( TOVAK_IMPACT_HEAD_SHOT ), bExplosiveHit } );
}

void CountHitTaken( const Tovak_ServerEntity_Player& xVictim, const Tovak_ImpactData& xImpact, float fHealthLost )
{
    // This picks one set of stats, never both: the getter of the other isn't even called.
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    if ( Tovak_MP_Stats* const pxStats = bNetworked ? xVictim.GetMPStats() : nullptr )
        pxStats->TakeHit();
    if ( Tovak_Stats* const pxStats = bNetworked ? nullptr : xVictim.GetStats() )
        pxStats->TakeHit( xImpact.m_uAttacker );
    if ( Tovak_PointsOfFame* const pxFame = xVictim.GetPointsOfFame() )
        pxFame->TakeDamage( fHealthLost );
}

void CountHitDealt( const Tovak_ServerEntity_Player& xShooter, const Tovak_ServerEntity_PhysicalObject& xTarget,
                    const Tovak_ImpactData& xImpact )
{
    // Only a human hit at a point has a body region to look up. For a blast, or a bullet in a
    // crate, TOVAK_NUM_BODY_REGIONS is passed, which stands for no region.
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    // A blast meets the whole man.
    const bool bAtBone =
        xTarget.HasObjectFlag( Tovak_ServerEntity_PhysicalObject::OBJECT_HUMAN ) && !xImpact.HasFlag( TOVAK_IMPACT_AREA );
    if ( Tovak_MP_Stats* const pxStats = bNetworked ? xShooter.GetMPStats() : nullptr )
        pxStats->ScoreHit( xImpact, xTarget.GetGuid() );
    if ( Tovak_Stats* const pxStats = bNetworked ? nullptr : xShooter.GetStats() )
        pxStats->ScoreHit( xImpact, xTarget.GetGuid(),
                           bAtBone ? Tovak_Animation::GetBoneBodyRegion( xImpact.m_sBone ) : TOVAK_NUM_BODY_REGIONS );
}

// The profile of player 0 has the last word, and the mode options count only when there is no
// profile. With the option on and the profile off, the mismatch is printed and the answer is
// false.
bool IsBulletCameraWanted()
{
    const bool bInModeData = Tovak_Game_Mode::GetModeOptions().m_bBulletCamera;
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( !MIREO_VERIFY( pxProfile, "Cannot find player profile" ) )
        return bInModeData;

    if ( pxProfile->m_bBulletCamera != bInModeData )
        Mireo_DebugPrintf(
            "GameModeData and Player's profile are out of sync. Getting Bullet Cam for POV from player's profile.\n" );
    return pxProfile->m_bBulletCamera;
}

// A director moves such a one too far from where he was hit.
bool IsGettingInOrOut( const Tovak_ServerEntity_Actor& xActor )
{
    // Flags are looked up only for a human animation; with any other the actor counts as neither
    // getting in nor out.
    return Tovak_Animation_Table::IsHumanAnim( xActor.m_ePuppetAnim ) &&
           ( Tovak_Animation_Table::GetAnimFlags( xActor.m_ePuppetAnim ) & ( TOVAK_ANIMFLAG_IN | TOVAK_ANIMFLAG_OUT ) );
}
}

// The victim's side comes first because it needs no shooter: damage by somebody who isn't a player
// still counts as taken. A player hurt by his own shot is counted on both sides.
void Tovak_Damage_System::ScoreHit( const Object& xTarget, const Tovak_ImpactData& xImpact, float fHealthLost )
{
    const Tovak_ServerEntity_Player* const pxVictim = Tovak_ServerEntity_Player::FindByGuid( xTarget.GetGuid() );
    if ( pxVictim )
        CountHitTaken( *pxVictim, xImpact, fHealthLost );

    const Tovak_ServerEntity_Player* const pxShooter = Tovak_ServerEntity_Player::FindByGuid( xImpact.m_uAttacker );
    if ( !pxShooter )
    {
        if ( pxVictim && pxVictim->IsDestroyed() && Tovak_Game_Mode::IsGameNetworked() )
            Tovak_Game_Server_Network::AnnounceKill( xImpact, pxVictim->GetGuid() ); // by the grenade of one who has left
        return;
    }
    CountHitDealt( *pxShooter, xTarget, xImpact );

    const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( xTarget.GetGuid() );
    // ScoreFame has to stand before the test for a networked game, or fame would go unscored
    // there. IsBulletCameraWanted comes last, so its debug line is printed only when everything
    // else speaks for the camera.
    if ( pxActor && ScoreFame( *pxShooter, xTarget.GetGuid(), xImpact, false ) && !Tovak_Game_Mode::IsGameNetworked() &&
         !Tovak_BulletCamera::IsRunning() && !IsGettingInOrOut( *pxActor ) && IsBulletCameraWanted() )
        s_bBulletCameraRequested = true;
}

void Tovak_Damage_System::ScoreExplosiveAttachmentHit( const Object& xTarget, const Tovak_ImpactData& xImpact )
{
    const Tovak_ServerEntity_Player* const pxShooter = Tovak_ServerEntity_Player::FindByGuid( xImpact.m_uAttacker );
    // Only a scoped hit on an explosive attachment of an actor earns fame here. The answer is
    // dropped, so this way never asks for the bullet camera.
    if ( pxShooter && xTarget.HasObjectFlag( Object::OBJECT_ACTOR ) && xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) &&
         !xImpact.HasFlag( TOVAK_IMPACT_MISSED ) && IsExplosiveAttachment( xImpact.m_eAttachment, false ) )
        ScoreFame( *pxShooter, xTarget.GetGuid(), xImpact, true );
}
