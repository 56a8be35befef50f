/*
 * The part that all weapons share: a state, the seconds spent in it, and answers that depend on
 * the type, on whether the owner is a player and on whether the game is networked. SetState zeroes
 * the timer, and the timed tests count from there. Slinging and putting down end only when both
 * the timer and the owner's body agree. GetStates, which each kind supplies, decides which states
 * it has and how records number them.
 */
#include "Weapons/Tovak_Weapon.h"

#include "Core/Mireo_Assert.h"
#include "Damage/Tovak_DamageBlock_System.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Weapon_System.h"

// Seconds.
static constexpr float WEAPON_PUT_DOWN_TIME = 0.6f;
static constexpr float WEAPON_BODY_WAIT_TIME = 0.4f; // for a body that doesn't begin the motion
static constexpr float WEAPON_EARLY_RELOAD_TIME = 0.6f;
static constexpr float WEAPON_RELOAD_CANCEL_TIME = 0.09f; // so soon, CanSwitch still counts it as ready

static constexpr float WEAPON_NETWORKED_THROW_SPEED = 10.0f; // metres a second
static constexpr int WEAPON_RELOAD_SOUND = 4020;

// Overtime is how long ago the motion was due to end; before that the body isn't even looked up.
// An owner without a body has only the timer to wait for.
static bool HasBodyFinished( const Tovak_Weapon_System& xOwner, float fOvertime, uint32_t uMotionFlags,
                             bool ( Tovak_ClientEntity_Human::*pfnIsDone )() const )
{
    if ( fOvertime <= 0.0f )
        return false;
    const Tovak_ClientEntity_Human* const pxBody = Tovak_ClientEntity_Human::FindByGuid( xOwner.GetOwnerGuid() );
    // A body that shows none of the flags gets a little longer to begin. Putting down, due after
    // 0.6 seconds, then ends once 1.0 has passed, so the weapon can't hang in the state.
    return !pxBody || ( pxBody->*pfnIsDone )() || ( !pxBody->HasAnimFlag( uMotionFlags ) && fOvertime > WEAPON_BODY_WAIT_TIME );
}

// ---- Life ----

Tovak_Weapon::Tovak_Weapon( Tovak_Item_Type eType, Tovak_Weapon_System& xParent )
    : Tovak_Inventory_Item( eType, xParent ), m_xInfo( Tovak_Weapon_Info::Get( eType ) )
{
}

void Tovak_Weapon::WriteState( Tovak_ItemRecord& xRecord ) const
{
    Tovak_Inventory_Item::WriteState( xRecord );
    const std::span<const Tovak_Weapon_State> aeStates = GetStates();
    xRecord.m_fTimer = m_fTimer;
    // The place in this kind's own list, not the value of the enum, so the order of that list must
    // not change between writing and reading. A state missing from it gives the size of the list,
    // which ReadState turns down.
    xRecord.m_uState = static_cast<uint32_t>( std::ranges::find( aeStates, m_eState ) - aeStates.begin() );
}

void Tovak_Weapon::ReadState( const Tovak_ItemRecord& xRecord )
{
    const std::span<const Tovak_Weapon_State> aeStates = GetStates();
    if ( MIREO_VERIFY( xRecord.m_uState < aeStates.size(), "Invalid state" ) )
        SetState( aeStates[xRecord.m_uState] );
    else
        SetState( HasState( TOVAK_WEAPON_EMPTY ) ? TOVAK_WEAPON_EMPTY : TOVAK_WEAPON_READY );

    // Has to come after SetState, which zeroes the timer. A negative time or NaN leaves it at 0.
    if ( MIREO_VERIFY( xRecord.m_fTimer >= 0.0f, "Invalid timer" ) )
        m_fTimer = xRecord.m_fTimer;
}

// ---- Frame ----

void Tovak_Weapon::UpdateSlinging()
{
    // An empty weapon that has become held again goes to slung, from where it can be taken into
    // the hands as usual.
    if ( ( IsSlinging() && HasFinishedSlinging() ) || ( m_eState == TOVAK_WEAPON_EMPTY && IsHeld() ) )
        SetSlung();
    else if ( IsUnslinging() && HasFinishedUnslinging() )
        SetState( TOVAK_WEAPON_READY );
}

void Tovak_Weapon::UpdatePuttingDown( Tovak_Item_Type eDropped )
{
    // The state itself isn't tested, so the caller must make sure that the weapon is being put
    // down; otherwise the timer of another state would count. While the owner is kept lowered and
    // still holds some, it waits.
    if ( !HasFinishedPuttingDown() || ( m_xParent.IsKeptLowered() && IsHeld() ) )
        return;
    m_xParent.SetItemToDrop( eDropped );
    SetState( TOVAK_WEAPON_EMPTY );
}

bool Tovak_Weapon::IsWeaponAnimationDone( float fOvertime ) const
{
    // One test serves both ways, so either flag counts as the motion having begun.
    return HasBodyFinished( m_xParent, fOvertime, TovakHuman_Slinging | TovakHuman_Unslinging,
                            &Tovak_ClientEntity_Human::IsWeaponAnimationDone );
}

bool Tovak_Weapon::HasFinishedPuttingDown() const
{
    return HasBodyFinished( m_xParent, m_fTimer - WEAPON_PUT_DOWN_TIME, TovakHuman_PuttingDown,
                            &Tovak_ClientEntity_Human::IsPutDownAnimationDone );
}

// ---- Events ----

void Tovak_Weapon::SetState( Tovak_Weapon_State eState )
{
    m_eState = eState;
    m_fTimer = 0.0f;
}

void Tovak_Weapon::Sling( bool bForce )
{
    // Force breaks off firing or reloading, but not a sling under way, whose timer would start
    // again, nor a weapon that is already slung.
    if ( IsReady() || ( bForce && !IsSlinging() && !IsSlung() ) )
        SetState( TOVAK_WEAPON_SLINGING );
}

void Tovak_Weapon::PutDown( bool bForce )
{
    // Force only overrides CanPutDown. A kind without the state still refuses, and a second call
    // doesn't restart the timer.
    if ( !HasState( TOVAK_WEAPON_PUTTING_DOWN ) || IsPuttingDownOnly() || ( !bForce && !CanPutDown() ) )
        return;
    MIREO_ASSERT( !IsSlung() && !IsSlinging(), "Possible bad weapon state" );
    SetState( TOVAK_WEAPON_PUTTING_DOWN );
}

// ---- Its state ----

bool Tovak_Weapon::HasState( Tovak_Weapon_State eState ) const
{
    return std::ranges::count( GetStates(), eState ) > 0;
}

bool Tovak_Weapon::IsOnServerPlayer() const
{
    return m_xParent.IsOnServer() && m_xParent.IsPlayer();
}

int Tovak_Weapon::GetAmmoInInventory() const
{
    return m_xParent.GetNumber( Tovak_Inventory::GetAmmoType( m_eType ) );
}

bool Tovak_Weapon::IsEarlyInReload() const
{
    // The timer counts from the start of this state, so the later stages of a reload are never
    // early.
    return m_eState == TOVAK_WEAPON_RELOAD_START && m_fTimer < WEAPON_EARLY_RELOAD_TIME;
}

bool Tovak_Weapon::CanSwitch() const
{
    // A reload that has only just begun may be given up for another weapon; after 0.09 seconds it
    // no longer may.
    return IsReady() || m_eState == TOVAK_WEAPON_EMPTY ||
           ( m_eState == TOVAK_WEAPON_RELOAD_START && m_fTimer < WEAPON_RELOAD_CANCEL_TIME );
}

// ---- Its type ----

uint16_t Tovak_Weapon::GetRoundFlags() const
{
    // Indexed by Tovak_Round_Type, so the entries must keep the order of that enum, and a new
    // round type needs one here.
    constexpr uint16_t ausFlagOfRound[] = { 0, TOVAK_IMPACT_BULLET, TOVAK_IMPACT_PROJECTILE, TOVAK_IMPACT_KNIFE };
    return ausFlagOfRound[GetRoundType()] | ( IsSilenced() ? TOVAK_IMPACT_QUIET : 0 );
}

float Tovak_Weapon::GetLaunchSpeed() const
{
    // In a networked game whatever is thrown from the hand or can be planted gets the same speed,
    // whatever its own record says.
    const bool bExplosiveByHand = Tovak_Inventory::IsThrownFromHand( m_eType ) || Tovak_Inventory::IsPlantable( m_eType );
    return bExplosiveByHand && Tovak_Game_Mode::IsGameNetworked() ? WEAPON_NETWORKED_THROW_SPEED : m_xInfo.m_fLaunchSpeed;
}

float Tovak_Weapon::GetAccuracy() const
{
    return m_xParent.IsPlayer() ? m_xInfo.m_fAccuracy : m_xInfo.m_fAIAccuracy;
}

float Tovak_Weapon::GetFireInterval() const
{
    return Tovak_Inventory::GetFireInterval( m_eType, m_xParent.IsPlayer() );
}

float Tovak_Weapon::GetReloadTime() const
{
    if ( !Tovak_Inventory::IsFirearm( m_eType ) )
        return GetFireInterval();
    const float fBefore = GetRoundType() == TOVAK_ROUND_BULLET ? 0.0f : GetFireInterval(); // an empty gun is loaded at once
    // With an interval of 1 second, a start of 0.5 and a loop of 2, a gun that fires projectiles
    // takes 3.5 seconds and one that fires bullets 2.5. The end of the reload isn't counted.
    return fBefore + m_xInfo.m_fReloadStartTime + m_xInfo.m_fReloadLoopTime;
}

int Tovak_Weapon::GetFireSoundId() const
{
    return Tovak_Inventory::GetFireSoundId( m_eType );
}

int Tovak_Weapon::GetReloadSoundId() const
{
    return Tovak_Inventory::IsFirearm( m_eType ) ? WEAPON_RELOAD_SOUND : 0;
}

const Tovak_DamageBlock& Tovak_Weapon::GetDamageBlock( float fRange, uint16_t usImpactFlags ) const
{
    // The choice is virtual, so a kind can let range and impact flags decide while the lookup
    // stays here.
    return Tovak_DamageBlock_System::GetDamageBlock( ChooseDamageBlock( fRange, usImpactFlags ) );
}

// Range and flags make no difference here, only whether a player holds it.
Tovak_DamageBlock_Type Tovak_Weapon::ChooseDamageBlock( float, uint16_t ) const
{
    return m_xParent.IsPlayer() ? m_xInfo.m_eBlock : m_xInfo.m_eAIBlock;
}

bool Tovak_Weapon::IsNotBulletWeapon() const
{
    return !Tovak_Inventory::IsFirearm( m_eType );
}

bool Tovak_Weapon::IsSilenced() const
{
    // The first two are quiet for everyone; a scoped weapon only in a player's hands with the
    // cheat on.
    return m_eType == TOVAK_ITEM_P38 || m_eType == TOVAK_ITEM_KNIFE ||
           ( IsScoped() && m_xParent.IsPlayer() && Tovak_Game_Mode::IsCheatFlag2Active() );
}

bool Tovak_Weapon::IsUsingTracer() const
{
    return Tovak_Inventory::IsAutomaticGun( m_eType );
}

bool Tovak_Weapon::HasRecoilBuildUp() const
{
    // Automatic guns build it up in every game, scoped weapons and pistols only in a networked
    // one.
    return Tovak_Inventory::IsAutomaticGun( m_eType ) ||
           ( ( IsScoped() || Tovak_Inventory::IsPistol( m_eType ) ) && Tovak_Game_Mode::IsGameNetworked() );
}
