#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Tovak_Msg_Player_Commands.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

bool Tovak_PlayerEntity::IsHeld( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::IsKeyDown( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsPressed( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::IsKeyPressed( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsReleased( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::IsKeyReleased( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsKept( Tovak_Action eAction ) const
{
    return Mireo_Input_System::IsKeyKept( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsAsked( Tovak_Action eAction, bool bPossible )
{
    if ( !IsPressed( eAction ) )
        return bPossible && m_xWish.Grant( eAction );

    if ( !bPossible )
        m_xWish.Make( eAction );
    else if ( !m_xWish.Is( TOVAK_ACTION_RELOAD ) || !KeepsGun( eAction ) ) // who lowers it reloads all the same
        m_xWish.End();
    return bPossible;
}

float Tovak_PlayerEntity::GetAxis( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::GetAxis( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsMapKeyHeld() const
{
    return Tovak_Platform_Core::IsKeyDown( MireoKey_F1 );
}

const Tovak_ProfileData* Tovak_PlayerEntity::GetProfile() const
{
    return Tovak_Game_Mode::GetPlayerProfile( m_iLocalIndex );
}

int Tovak_PlayerEntity::GetPostureIndex( bool bCrouchedAsStanding ) const
{
    return bCrouchedAsStanding && GetPosture() == TovakPosture_Crouched ? TovakPosture_Standing : GetPosture();
}

bool Tovak_PlayerEntity::IsInSpecialState() const
{
    switch ( m_xOptics.m_eFPMode )
    {
    case TovakFirstPerson_ScopeRaising:
    case TovakFirstPerson_Scope:
    case TovakFirstPerson_BinocularsRaising:
    case TovakFirstPerson_Binoculars: return true;
    default: return m_xFire.m_fHoldTimer > 0.0f && m_xFire.m_bPrimaryUse;
    }
}

// Until it has left his hand: the key's part in it is over when his arm begins to swing.
bool Tovak_PlayerEntity::IsUsingItem18() const
{
    const Tovak_Weapon* const pxRock = m_pxWeaponSystem ? m_pxWeaponSystem->FindWeapon( TOVAK_ITEM_ROCK ) : nullptr;
    return ( m_xFire.m_fHoldTimer > 0.0f && !m_xFire.m_bPrimaryUse ) || ( pxRock && pxRock->IsWindingUp() );
}

Tovak_ClientEntity_Player* Tovak_PlayerEntity::GetClientEntity() const
{
    return Tovak_ClientEntity_Player::FindByGuid( GetGuid() );
}

Tovak_ConsoleMessage_System* Tovak_PlayerEntity::GetMessageConsole() const
{
    return &m_pxConsoles->m_xMessages;
}

float Tovak_PlayerEntity::GetAimPitch() const
{
    constexpr float MAX_PITCH = Tovak_Msg_Player_Commands::MAX_PITCH;
    return std::clamp( IsInFirstPersonMode() ? GetView().m_fPitch : m_xAim.m_fElevation, -MAX_PITCH, MAX_PITCH );
}

bool Tovak_PlayerEntity::IsCarryingCorpse() const
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    return pxBody && pxBody->IsCarryingCorpse();
}

bool Tovak_PlayerEntity::IsBusy() const
{
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();

    // An automatic gun is always up; were that to count, he could never put one down.
    const bool bOnlyHolding = m_pxWeaponSystem && Tovak_Inventory::IsAutomaticGun( m_pxWeaponSystem->GetEquippedType() ) &&
                              !IsHeld( TOVAK_ACTION_FIRE );
    return IsInFirstPersonMode() || ( IsInSpecialState() && !bOnlyHolding ) ||
           ( pxBody && pxBody->HasAnimFlag( TovakHuman_PuppetBit15 ) ) ||
           ( m_pxWeaponSystem && m_pxWeaponSystem->IsExplosiveNeededForObjective() );
}

TovakCameraMode Tovak_PlayerEntity::GetCameraMode() const
{
    return m_pxCameraSystem ? m_pxCameraSystem->GetMode() : TovakCamera_ThirdPerson;
}

float Tovak_PlayerEntity::GetZoomFactor() const
{
    return m_pxCameraSystem ? m_pxCameraSystem->GetZoomFactor() : 1.0f;
}

Tovak_Item_Type Tovak_PlayerEntity::GetScopedRifleType() const
{
    for ( const Tovak_Item_Type eRifle : { TOVAK_ITEM_SPRINGFIELD, TOVAK_ITEM_NAGAN_SCOPE, TOVAK_ITEM_MAUSER_SCOPE } )
    {
        if ( m_pxWeaponSystem && m_pxWeaponSystem->GetNumber( eRifle ) > 0 )
            return eRifle;
    }
    return TOVAK_ITEM_NULL;
}

uint32_t Tovak_PlayerEntity::GetTargetGuid() const
{
    return m_pxWeaponSystem ? m_pxWeaponSystem->GetTarget() : MIREO_GUID_UNREGISTERED;
}

float Tovak_PlayerEntity::GetCrosshairSpread() const
{
    return m_pxWeaponSystem ? m_pxWeaponSystem->GetRecoilFactor() * ( m_pxWeaponSystem->GetMovementPenalty() + 1.0f ) : 1.0f;
}
