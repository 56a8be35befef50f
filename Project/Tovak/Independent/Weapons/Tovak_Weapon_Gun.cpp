/*
 * Drives a magazine weapon through firing, reloading, slinging and putting down, one step of its
 * state machine per Update. UpdateReady is the hub: it chooses between a shot, a reload and rest,
 * and both a finished shot and a finished reload lead back to it. m_fTimer measures the current
 * state, while m_fShotEnd keeps the end of the last shot by the game clock, so that it outlasts
 * changes of state. ChooseDamageBlock stands apart and grades a hit by shooter, weapon and range.
 */
#include "Weapons/Tovak_Weapon_Gun.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Weapons/Tovak_Weapon_System.h"

// Metres, for the players' guns.
static constexpr float GUN_RIFLE_POINT_BLANK_RANGE = 8.0f;
// Applies to a player outside networked games. At 8 metres his pistol is lethal, at 12 the base
// class decides, and at 16 the far block is used.
static constexpr float GUN_PISTOL_LETHAL_RANGE = 10.0f;
static constexpr float GUN_FULL_DAMAGE_RANGE = 15.0f; // of pistols and automatic guns

// ---- Life ----

std::span<const Tovak_Weapon_State> Tovak_Weapon_Gun::GetStates() const
{
    static constexpr Tovak_Weapon_State s_aeStates[] = {
        TOVAK_WEAPON_READY, TOVAK_WEAPON_FIRING, TOVAK_WEAPON_RELOAD_START, TOVAK_WEAPON_RELOADING, TOVAK_WEAPON_RELOAD_END,
        TOVAK_WEAPON_EMPTY, TOVAK_WEAPON_SLUNG,  TOVAK_WEAPON_UNSLINGING,   TOVAK_WEAPON_SLINGING,  TOVAK_WEAPON_PUTTING_DOWN
    };
    // The span only points at the array, which must therefore be static to outlive the call.
    return s_aeStates;
}

void Tovak_Weapon_Gun::OnAdded()
{
    Tovak_Weapon::OnAdded();
    m_iLoadedRounds = 0;
}

void Tovak_Weapon_Gun::WriteState( Tovak_ItemRecord& xRecord ) const
{
    Tovak_Weapon::WriteState( xRecord );
    // The record has one byte for this, so a magazine may hold at most 255 rounds.
    xRecord.m_ucLoadedRounds = static_cast<uint8_t>( m_iLoadedRounds );
}

void Tovak_Weapon_Gun::ReadState( const Tovak_ItemRecord& xRecord )
{
    Tovak_Weapon::ReadState( xRecord );
    SetLoadedRounds( xRecord.m_ucLoadedRounds );
}

// ---- Frame ----

void Tovak_Weapon_Gun::Update()
{
    // The timer stands still at rest, so waiting doesn't build up time that Fire would credit to
    // the next shot.
    if ( !IsReady() && !IsSlung() && m_eState != TOVAK_WEAPON_EMPTY )
        m_fTimer += Mireo_Timers::GetGameFrameTime();

    switch ( m_eState )
    {
    case TOVAK_WEAPON_READY: UpdateReady(); break;
    case TOVAK_WEAPON_FIRING: UpdateFiring(); break;
    case TOVAK_WEAPON_RELOAD_START:
        if ( m_fTimer > m_xInfo.m_fReloadStartTime )
            SetState( TOVAK_WEAPON_RELOADING );
        break;
    case TOVAK_WEAPON_RELOADING:
        if ( m_fTimer > m_xInfo.m_fReloadLoopTime && m_xParent.CanReload() )
            LoadRounds();
        break;
    case TOVAK_WEAPON_RELOAD_END:
        if ( m_fTimer > m_xInfo.m_fReloadEndTime )
            SetState( TOVAK_WEAPON_READY );
        break;
    case TOVAK_WEAPON_EMPTY:
        // Ready is only a way through with an empty magazine: the next UpdateReady starts the
        // reload, or returns to empty if the parent doesn't allow one.
        if ( GetAmmoInInventory() > 0 )
            SetState( TOVAK_WEAPON_READY );
        break;
    case TOVAK_WEAPON_UNSLINGING:
        if ( HasFinishedUnslinging() )
            Rest();
        break;
    case TOVAK_WEAPON_PUTTING_DOWN:
        if ( HasFinishedPuttingDown() && !m_xParent.IsKeptLowered() )
        {
            m_xParent.SetItemToDrop( m_eType );
            SetState( TOVAK_WEAPON_EMPTY );
        }
        break;
    default: UpdateSlinging(); break;
    }
}

void Tovak_Weapon_Gun::UpdateReady()
{
    // A shot goes before a reload when both are requested.
    if ( m_xParent.IsPrimaryFireRequested() && m_iLoadedRounds > 0 )
        return Fire();

    // An empty magazine asks for rounds by itself, a partly filled one only on request, and a full
    // one not at all.
    const bool bWantsRounds = m_iLoadedRounds == 0 ||
                              ( m_xParent.IsReloadRequested() && m_iLoadedRounds < Tovak_Inventory::GetMagazineSize( m_eType ) );
    SetState( bWantsRounds && GetAmmoInInventory() > 0 && m_xParent.CanReload() ? TOVAK_WEAPON_RELOAD_START : GetRestingState() );
}

void Tovak_Weapon_Gun::UpdateFiring()
{
    // A bullet gun that has fired its last round needn't wait out the interval, so its reload can
    // start at once. Other kinds of round wait.
    const bool bShotIsOver = m_fTimer > GetFireInterval() || ( m_iLoadedRounds == 0 && GetRoundType() == TOVAK_ROUND_BULLET );
    if ( !bShotIsOver || ( m_xParent.IsTriggerHeld() && m_iLoadedRounds > 0 ) )
        return;

    m_eState = TOVAK_WEAPON_READY; // the timer runs on: the next shot takes over what is beyond the interval
    UpdateReady();
}

void Tovak_Weapon_Gun::LoadRounds()
{
    // With a magazine of 30, 10 rounds loaded and 50 in the inventory, the first pass loads 20.
    // The state stays the same, so after another loop time the next pass finds nothing to load and
    // ends the reload.
    const int iRounds = std::min( Tovak_Inventory::GetMagazineSize( m_eType ) - m_iLoadedRounds, GetAmmoInInventory() );
    if ( iRounds == 0 )
        return SetState( TOVAK_WEAPON_RELOAD_END );

    m_fTimer = 0.0f;
    m_iLoadedRounds += iRounds;
    m_xParent.RemoveItems( Tovak_Inventory::GetAmmoType( m_eType ), iRounds, TOVAK_ITEM_ACTION_DROP );
}

// ---- Events ----

void Tovak_Weapon_Gun::Fire()
{
    const float fInterval = GetFireInterval();
    // Time beyond the interval counts towards this shot, which keeps the rate exact. With an
    // interval of 0.1 and a timer at 0.13, the shot starts at 0.03 and ends 0.07 from now, if
    // MOST_HASTE allows that much. The upper bound keeps a long frame from making the next shot
    // come too soon.
    m_fTimer = std::clamp( m_fTimer - fInterval, 0.0f, MOST_HASTE * fInterval );
    m_eState = TOVAK_WEAPON_FIRING;
    m_fShotEnd = Mireo_Timers::GetTotalGameTime() + fInterval - m_fTimer;
    m_xParent.Fire();

    // A player's machine may have finished reloading before his server half has.
    if ( m_iLoadedRounds > 0 )
        --m_iLoadedRounds;
    else if ( MIREO_VERIFY( IsOnServerPlayer() && GetAmmoInInventory() > 0, "No ammo!" ) )
        m_xParent.RemoveItems( Tovak_Inventory::GetAmmoType( m_eType ), 1, TOVAK_ITEM_ACTION_DROP );
}

void Tovak_Weapon_Gun::ResetState()
{
    // A reload in its loop or its end is broken off, but keeps the rounds already loaded. One that
    // is only starting goes on.
    if ( !IsReady() && m_eState != TOVAK_WEAPON_RELOAD_START && m_eState != TOVAK_WEAPON_EMPTY )
        Rest();
}

// He may have put it away during a shot, and that takes as long as ever.
void Tovak_Weapon_Gun::Rest()
{
    SetState( GetRestingState() );
    const float fSecondsLeft = m_fShotEnd - Mireo_Timers::GetTotalGameTime();
    if ( IsReady() && fSecondsLeft > 0.0f )
    {
        m_eState = TOVAK_WEAPON_FIRING;
        // Sets the timer as if the shot had never been interrupted: with an interval of 1.0 and
        // 0.4 seconds left it becomes 0.6.
        m_fTimer = GetFireInterval() - fSecondsLeft;
    }
}

void Tovak_Weapon_Gun::SetLoadedRounds( int iRounds )
{
    m_iLoadedRounds = std::clamp( iRounds, 0, Tovak_Inventory::GetMagazineSize( m_eType ) );
}

// ---- Questions ----

bool Tovak_Weapon_Gun::IsFiring() const
{
    return m_eState == TOVAK_WEAPON_FIRING || ( IsReady() && m_fTimer > GetFireInterval() );
}

bool Tovak_Weapon_Gun::CanPutDown() const
{
    // A gun that is empty while there is ammunition for it still has a reload to come, and can't
    // be put down.
    return ( IsReady() || m_eState == TOVAK_WEAPON_EMPTY ) && ( m_iLoadedRounds > 0 || GetAmmoInInventory() == 0 );
}

Tovak_DamageBlock_Type Tovak_Weapon_Gun::ChooseDamageBlock( float fRange, uint16_t usImpactFlags ) const
{
    if ( Tovak_Inventory::IsPistol( m_eType ) && !MIREO_VERIFY( fRange >= 0.0f, "Invalid pistol range" ) )
        return TOVAK_BLOCK_AI_PISTOL;

    const bool bPlayer = m_xParent.IsPlayer();
    const bool bLonePlayer = bPlayer && !Tovak_Game_Mode::IsGameNetworked();
    if ( IsScoped() )
    {
        // Here this covers everyone but a lone player, so computer-controlled shooters and
        // networked players alike.
        if ( !bLonePlayer && Tovak_Mission_System::GetCurrentMission() == Tovak_Mission_System::TUTORIAL_MISSION )
            return TOVAK_BLOCK_FIRST_MISSION_RIFLE;
        if ( bLonePlayer && fRange <= GUN_RIFLE_POINT_BLANK_RANGE && !( usImpactFlags & TOVAK_IMPACT_SCOPED ) )
            return TOVAK_BLOCK_RIFLE_POINT_BLANK;
    }
    else if ( bPlayer && Tovak_Inventory::IsAutomaticGun( m_eType ) )
    {
        if ( fRange > GUN_FULL_DAMAGE_RANGE )
            return TOVAK_BLOCK_AUTOMATIC_FAR;
        if ( !bLonePlayer )
            return TOVAK_BLOCK_AUTOMATIC_NETWORKED;
    }
    else if ( bPlayer && Tovak_Inventory::IsPistol( m_eType ) )
    {
        if ( fRange > GUN_FULL_DAMAGE_RANGE )
            return TOVAK_BLOCK_PISTOL_FAR;
        if ( bLonePlayer && fRange <= GUN_PISTOL_LETHAL_RANGE )
            return TOVAK_BLOCK_LETHAL;
    }
    // Whatever no case above has claimed, such as a lone player's automatic gun at 15 metres or
    // less.
    return Tovak_Weapon::ChooseDamageBlock( fRange, usImpactFlags );
}
