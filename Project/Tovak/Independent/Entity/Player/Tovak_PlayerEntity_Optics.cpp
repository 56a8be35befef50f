// Scope and binoculars: a key makes the wish, the right item comes into his hands, and then the view changes.

#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Tovak_Camera_Curves.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Approach.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "SpecialFX/Mireo_ScopeBlurEffect_System.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr float OPTICS_KEY_JUST_DOWN = 0.001f;      // seconds: a timer of 0 doesn't run
constexpr float OPTICS_RELOAD_WALKING_SPEED = 2.0f; // who goes faster while he reloads no longer wants the scope

constexpr float OPTICS_FAST_ZOOM = 4.0f;
constexpr float OPTICS_NOTCH_SECONDS = 3.0f * MIREO_APPROACH_STEP_SECONDS; // a wheel is down for one frame, however long that is
constexpr int OPTICS_ZOOM_TRAIL = 48;

// The ramp runs down in seconds. The blur goes while it falls to the sharpest point, and comes back from there to 0.
constexpr float OPTICS_BLUR_SHARPEST = 0.8f;
constexpr float OPTICS_BLUR_CLEARING = 0.25f;
constexpr float OPTICS_FULL_BLUR = 255.0f;

constexpr float OPTICS_DISTANCE_KEY_SECONDS = 3.0f;
constexpr float OPTICS_DISTANCE_SPEED = 1.8f; // metres a second

bool Optics_IsInstant()
{
    const Tovak_Difficulty_Options* const pxDifficulty = Tovak_Game_Mode::GetDifficultyOptions();
    return pxDifficulty && pxDifficulty->m_bQuickWeaponChange;
}

bool Optics_IsScopeMode( TovakFirstPersonMode eMode )
{
    return eMode >= TovakFirstPerson_ScopeWanted && eMode <= TovakFirstPerson_Scope;
}

bool Optics_IsBinocularMode( TovakFirstPersonMode eMode )
{
    return eMode >= TovakFirstPerson_BinocularsWanted && eMode <= TovakFirstPerson_Binoculars;
}

void Optics_RunKeyTimer( float& fTimer, bool bPressed, bool bHeld )
{
    if ( bPressed )
        fTimer = OPTICS_KEY_JUST_DOWN;
    if ( !bHeld )
        fTimer = 0.0f;
    if ( fTimer > 0.0f )
        fTimer += Mireo_Timers::GetFrameTime();
}

float Optics_GetButtonTime( const Tovak_ProfileData* pxProfile )
{
    const float fSeconds = pxProfile ? pxProfile->m_xControls.m_fFirstPersonButtonTime : 0.0f;
    return MIREO_VERIFY( fSeconds >= 0.0f, "Negative FP button time" ) ? fSeconds : 0.0f;
}

void Optics_RememberPresses( Tovak_PlayerEntity& xPlayer )
{
    for ( const Tovak_Action eAction : { TOVAK_ACTION_SCOPE, TOVAK_ACTION_SCOPE_2, TOVAK_ACTION_BINOCULARS } )
    {
        if ( xPlayer.IsPressed( eAction ) )
            xPlayer.m_xWish.Make( eAction );
    }
}
}

void Tovak_PlayerEntity::UpdateFirstPersonMode()
{
    const bool bBulletCamera = Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance;
    if ( !m_pxCameraSystem || !m_pxWeaponSystem || Tovak_Game_Core::IsPaused() )
        return;

    TovakFirstPersonMode& eMode = m_xOptics.m_eFPMode;
    const bool bWasInScope = Optics_IsScopeMode( eMode );
    if ( bBulletCamera )
    {
        if ( bWasInScope )
            Optics_RememberPresses( *this ); // he has seen enough of it
        return;
    }

    const bool bMayUse = MayUseOptics();
    const TovakFirstPersonMode eBefore = eMode = bMayUse ? eMode : TovakFirstPerson_None;

    bool bLeaving = bMayUse && HandleOpticsKeys();
    if ( !bMayUse )
        Optics_RememberPresses( *this ); // for when a body is off his shoulder
    const bool bChangedByKey = eMode != eBefore;

    if ( Optics_IsScopeMode( eMode ) )
    {
        eMode = AdvanceScope();
    }
    else if ( Optics_IsBinocularMode( eMode ) )
    {
        const bool bRaising = eMode == TovakFirstPerson_BinocularsRaising;
        eMode = AdvanceBinoculars();
        bLeaving |= bRaising && eMode == TovakFirstPerson_None;
    }

    if ( bChangedByKey )
    {
        m_xOptics.m_fKeyTimer = 0.0f;
        m_pxInventoryMode->Close();
    }
    ShowOptics();

    if ( bLeaving )
        RestoreFormerItem();
    if ( eMode == TovakFirstPerson_ScopeLeaving || eMode == TovakFirstPerson_BinocularsLeaving )
        eMode = TovakFirstPerson_None;

    HandleZoomKeys();
}

bool Tovak_PlayerEntity::MayUseOptics() const
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    return IsAlive() && !IsDirectorActionPending() && !( pxBody && pxBody->GetAnimRequestFlag() ) &&
           ( !IsRestricted( TovakRestriction_NoFire ) || IsInFirstPersonMode() );
}

// The scope's keys let a throw go for who winds one up. A press that was still meant to end a film lowers the scope, but doesn't
// raise it, unless he keeps the key down.
Tovak_PlayerEntity::OpticsKey Tovak_PlayerEntity::ReadScopeKeys()
{
    OpticsKey xScope;
    for ( const Tovak_Action eAction : { TOVAK_ACTION_SCOPE, TOVAK_ACTION_SCOPE_2 } )
    {
        if ( GetKey( eAction ) == GetKey( TOVAK_ACTION_POWER_THROW ) && IsWindingUpThrow() )
            continue;
        if ( IsKept( eAction ) && !Optics_IsScopeMode( m_xOptics.m_eFPMode ) )
        {
            if ( IsPressed( eAction ) )
                m_xOptics.m_eKeptKey = eAction;
            continue;
        }
        if ( m_xOptics.m_eKeptKey == eAction )
        {
            m_xOptics.m_eKeptKey.reset();
            if ( IsHeld( eAction ) )
                m_xWish.Make( eAction );
        }
        const bool bAsked = IsAsked( eAction, true );
        xScope.m_bAsked |= bAsked;
        xScope.m_bHeld |= bAsked || IsHeld( eAction );
    }
    return xScope;
}

// A press lowers what is raised; holding a key for the profile's time raises. True when he lowers something.
bool Tovak_PlayerEntity::HandleOpticsKeys()
{
    const bool bForbidden = IsRestricted( TovakRestriction_NoOptics );
    const bool bBinocularsAsked = IsAsked( TOVAK_ACTION_BINOCULARS, true );
    const bool bBinocularsHeld = bBinocularsAsked || IsHeld( TOVAK_ACTION_BINOCULARS );
    const bool bBinocularsPressed = bBinocularsAsked || ( bForbidden && IsInBinocularMode() );
    const auto [bScopeAsked, bScopeHeld] = ReadScopeKeys();
    const bool bScopePressed = bScopeAsked || ( bForbidden && IsInScopeMode() );
    Optics_RunKeyTimer( m_xOptics.m_fKeyTimer, bScopePressed || bBinocularsPressed, bScopeHeld || bBinocularsHeld );

    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    const bool bRaise = m_xOptics.m_fKeyTimer > Optics_GetButtonTime( GetProfile() ) && bScopeHeld != bBinocularsHeld &&
                        !bForbidden && !( pxBody && pxBody->HasAnimFlag( TovakHuman_PuppetBit15 ) );

    TovakFirstPersonMode& eMode = m_xOptics.m_eFPMode;
    const bool bInScope = Optics_IsScopeMode( eMode );
    const bool bInBinoculars = Optics_IsBinocularMode( eMode );
    if ( bRaise && ( bScopeHeld ? !bInScope : !bInBinoculars ) )
    {
        WantOptics( bScopeHeld );
        return false;
    }

    if ( !( bInScope && bScopePressed ) && !( bInBinoculars && bBinocularsPressed ) )
        return false;
    if ( bInBinoculars )
        ResetFireState();
    eMode = !Optics_IsInstant() ? TovakFirstPerson_None
            : bInScope          ? TovakFirstPerson_ScopeLeaving
                                : TovakFirstPerson_BinocularsLeaving;
    return true;
}

void Tovak_PlayerEntity::WantOptics( bool bScope )
{
    TovakFirstPersonMode& eMode = m_xOptics.m_eFPMode;
    if ( bScope && GetScopedRifleType() == TOVAK_ITEM_NULL )
        return;

    if ( !Optics_IsScopeMode( eMode ) && !Optics_IsBinocularMode( eMode ) )
        m_xOptics.m_eItemToRestore = m_pxWeaponSystem->GetSwitchTargetType();
    eMode = bScope ? TovakFirstPerson_ScopeWanted : TovakFirstPerson_BinocularsWanted;
}

TovakFirstPersonMode Tovak_PlayerEntity::AdvanceScope()
{
    const TovakFirstPersonMode eMode = m_xOptics.m_eFPMode;
    const Tovak_Item_Type eEquipped = m_pxWeaponSystem->GetEquippedType();
    const auto fnIsHeld = [&] { return Tovak_Inventory::IsScopedRifle( m_pxWeaponSystem->GetHeldItemType() ); };
    if ( !fnIsHeld() || m_pxWeaponSystem->IsHoldingSecondItem() )
    {
        if ( eMode != TovakFirstPerson_ScopeWanted )
            return TovakFirstPerson_None;
        if ( !fnIsHeld() )
            TakeForOptics( Tovak_Inventory::IsScopedRifle( eEquipped ) ? eEquipped : GetScopedRifleType() );
        else if ( Optics_IsInstant() ) // he has chosen it before, but his hands aren't free yet
            TakeForOptics( m_xOptics.m_eItemToRestore = m_pxWeaponSystem->GetHeldItemType() );
        return fnIsHeld() || Tovak_Inventory::IsScopedRifle( eEquipped ) ? eMode : TovakFirstPerson_None;
    }

    if ( Optics_IsInstant() )
        return TovakFirstPerson_Scope;

    const bool bReloading = m_pxWeaponSystem->IsEquippedWeaponReloading();
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    if ( eMode == TovakFirstPerson_ScopeRaising && pxBody )
    {
        if ( bReloading )
            return pxBody->GetVelocity().Magnitude() > OPTICS_RELOAD_WALKING_SPEED ? TovakFirstPerson_None : eMode;
        return pxBody->IsReadyToFire() ? TovakFirstPerson_Scope : eMode;
    }
    return eMode == TovakFirstPerson_Scope && !bReloading ? eMode : TovakFirstPerson_ScopeRaising;
}

TovakFirstPersonMode Tovak_PlayerEntity::AdvanceBinoculars()
{
    const TovakFirstPersonMode eMode = m_xOptics.m_eFPMode;
    const bool bEquipped = m_pxWeaponSystem->GetEquippedType() == TOVAK_ITEM_BINOCULARS;
    if ( !bEquipped || m_pxWeaponSystem->IsHoldingSecondItem() )
    {
        if ( eMode != TovakFirstPerson_BinocularsWanted )
            return TovakFirstPerson_None;
        TakeForOptics( TOVAK_ITEM_BINOCULARS );
        return bEquipped || m_pxWeaponSystem->GetHeldItemType() == TOVAK_ITEM_BINOCULARS ? eMode : TovakFirstPerson_None;
    }

    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    const bool bRaised = eMode == TovakFirstPerson_Binoculars ||
                         ( eMode == TovakFirstPerson_BinocularsRaising && pxBody && pxBody->IsReadyToFire() );
    return bRaised || Optics_IsInstant() ? TovakFirstPerson_Binoculars : TovakFirstPerson_BinocularsRaising;
}

void Tovak_PlayerEntity::TakeForOptics( Tovak_Item_Type eType )
{
    if ( eType == TOVAK_ITEM_NULL || m_pxWeaponSystem->GetNumber( eType ) == 0 )
        return;

    if ( Optics_IsInstant() && eType != m_pxWeaponSystem->GetEquippedType() )
        m_pxInventoryMode->TakeAtOnce( eType );
    else
        m_pxWeaponSystem->SelectItem( eType, false );
}

void Tovak_PlayerEntity::RestoreFormerItem()
{
    const Tovak_Item_Type eFormerItem = m_xOptics.m_eItemToRestore;
    if ( Optics_IsInstant() && eFormerItem != TOVAK_ITEM_NULL && eFormerItem != m_pxWeaponSystem->GetEquippedType() )
        m_pxInventoryMode->TakeAtOnce( eFormerItem );
}

bool Tovak_PlayerEntity::KeepsGun( Tovak_Action eAction ) const
{
    if ( eAction != TOVAK_ACTION_SCOPE && eAction != TOVAK_ACTION_SCOPE_2 )
        return eAction == TOVAK_ACTION_LOWER_WEAPON;

    const Tovak_Item_Type eGun = m_pxWeaponSystem->GetHeldItemType();
    return Tovak_Inventory::IsScopedRifle( eGun ) &&
           ( !Optics_IsInstant() || m_xOptics.m_eFPMode == TovakFirstPerson_None || m_xOptics.m_eItemToRestore == eGun );
}

// With instant changes the view doesn't wait for the hands.
void Tovak_PlayerEntity::ShowOptics()
{
    const TovakFirstPersonMode eMode = m_xOptics.m_eFPMode;
    if ( Optics_IsInstant() ? eMode == TovakFirstPerson_None
                            : eMode != TovakFirstPerson_Scope && eMode != TovakFirstPerson_Binoculars )
    {
        if ( IsInFirstPersonMode() )
            m_pxCameraSystem->RestoreThirdPerson();
        return;
    }

    const TovakCameraMode eView = eMode <= TovakFirstPerson_ScopeLeaving ? TovakCamera_Scope : TovakCamera_Binoculars;
    if ( GetCameraMode() == eView )
        return;

    if ( GetCameraMode() == TovakCamera_ThirdPerson )
        FaceTarget();
    m_pxCameraSystem->SetMode( eView );
    StartScopeBlur();
}

// He finds in the lens whom his aim help had picked.
void Tovak_PlayerEntity::FaceTarget()
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    const auto* const pxTarget = pxBody ? Tovak_ClientEntity_PhysicalObject::FindByGuid( pxBody->GetLookTargetGuid() ) : nullptr;
    if ( !pxTarget )
        return;

    const Mireo_Euler_3 xAngles = Mireo_Euler_3::FromMatrix(
        Mireo_Platform_Maths::MatrixFromDirection( pxTarget->GetTargetPoint() - pxBody->GetHeadPoint() ) );
    m_pxCameraSystem->ForgetPlacement();
    m_pxCameraSystem->m_xView = m_xState.m_xView = { .m_fPitch = xAngles.x, .m_fYaw = xAngles.y };
}

void Tovak_PlayerEntity::HandleZoomKeys()
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    const bool bIn = IsHeld( TOVAK_ACTION_ZOOM_IN ) || IsHeld( TOVAK_ACTION_ZOOM_IN_FAST );
    const bool bOut = IsHeld( TOVAK_ACTION_ZOOM_OUT ) || IsHeld( TOVAK_ACTION_ZOOM_OUT_FAST );
    if ( bIn == bOut || !IsInFirstPersonMode() || !pxBody || pxBody->IsHidden() )
        return;

    const Tovak_Action eFast = bIn ? TOVAK_ACTION_ZOOM_IN_FAST : TOVAK_ACTION_ZOOM_OUT_FAST;
    const bool bFast = IsHeld( eFast );
    const Tovak_Action eAction = bFast ? eFast : bIn ? TOVAK_ACTION_ZOOM_IN : TOVAK_ACTION_ZOOM_OUT;
    const int iKey = GetKey( eAction );
    const bool bNotch =
        iKey == MireoKey_WheelForward || iKey == MireoKey_WheelBackward || IsPressed( eAction ); // a tap is one, too
    const float fInput = ( bIn ? 1.0f : -1.0f ) * ( bFast ? OPTICS_FAST_ZOOM : 1.0f );
    if ( m_pxCameraSystem->UpdateZoom( fInput, bNotch ? OPTICS_NOTCH_SECONDS : Mireo_Timers::GetFrameTime() ) &&
         s_iNumberOfPlayerEntities == 1 )
    {
        StartScopeBlur();
        Tovak_Platform_Core::SetScreenEffectFlags( true, OPTICS_ZOOM_TRAIL );
    }
}

void Tovak_PlayerEntity::StartScopeBlur()
{
    if ( !Tovak_Platform_Core::AreScreenEffectsWanted() )
        return;

    // To the place on the ramp's other side where the blur is as strong.
    float& fRamp = m_xOptics.m_fBlurRamp;
    m_xOptics.m_bBlurOn = true;
    if ( fRamp < OPTICS_BLUR_SHARPEST )
        fRamp = OPTICS_BLUR_SHARPEST + ( 1.0f - fRamp / OPTICS_BLUR_SHARPEST ) * OPTICS_BLUR_CLEARING;
}

void Tovak_PlayerEntity::UpdateScopeBlur()
{
    if ( s_iNumberOfPlayerEntities > 1 )
        return;

    float& fRamp = m_xOptics.m_fBlurRamp;
    if ( IsInFirstPersonMode() )
    {
        fRamp = std::max( fRamp - Mireo_Timers::GetGameFrameTime(), 0.0f );
        const float fShare = fRamp < OPTICS_BLUR_SHARPEST ? 1.0f - fRamp / OPTICS_BLUR_SHARPEST
                                                          : ( fRamp - OPTICS_BLUR_SHARPEST ) / OPTICS_BLUR_CLEARING;
        Mireo_ScopeBlurEffect_System::SetBlurStrength( GetCameraIndex(),
                                                       static_cast<int>( OPTICS_FULL_BLUR * Tovak_SmootherStep( fShare ) ) );
    }
    else
    {
        m_xOptics.m_bBlurOn = false;
        fRamp = 0.0f;
    }
    Mireo_ScopeBlurEffect_System::SetEnabled( m_xOptics.m_bBlurOn );
}

// While its key is held, and has been for a while, the zoom keys move the third-person camera.
void Tovak_PlayerEntity::UpdateCameraDistance()
{
    if ( !m_pxCameraSystem || IsInFirstPersonMode() || !IsAlive() )
        return;

    const bool bHeld = IsHeld( TOVAK_ACTION_CAMERA_DISTANCE );
    Optics_RunKeyTimer( m_xOptics.m_fDistanceKeyTimer, IsPressed( TOVAK_ACTION_CAMERA_DISTANCE ), bHeld );
    m_xOptics.m_bAdjustingDistance = m_xOptics.m_fDistanceKeyTimer > OPTICS_DISTANCE_KEY_SECONDS;
    if ( !m_xOptics.m_bAdjustingDistance )
        return;

    const float fWay = IsHeld( TOVAK_ACTION_ZOOM_IN ) ? -1.0f : IsHeld( TOVAK_ACTION_ZOOM_OUT ) ? 1.0f : 0.0f;
    m_pxCameraSystem->SetDistance( m_pxCameraSystem->GetDistance() +
                                   fWay * OPTICS_DISTANCE_SPEED * Mireo_Timers::GetFrameTime() );
}
