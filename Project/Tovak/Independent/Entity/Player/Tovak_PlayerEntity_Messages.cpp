#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_BuildingVolume.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Hud/Tovak_WeaponPickupCache.h"
#include "Interface/Tovak_Action_Prompt.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Message_Player.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr int PLAYER_SOUND_FIRST_WHIZ = 4106;
constexpr int PLAYER_SOUND_LAST_WHIZ = 4118;
constexpr float PLAYER_WHIZ_PITCH_VARIATION = 0.2f;
}

bool Tovak_PlayerEntity::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;
    if ( !m_pxCameraSystem && pxMessage->GetMsgID() != TOVAK_MSG_PLAYER_FACING ) // between two games; that one needs its answer
        return true;

    const Mireo_Message& xMessage = *pxMessage;
    switch ( xMessage.GetMsgID() )
    {
    case MIREO_MSG_POSITION_CONFIRMED: Tovak_Message_Player::OnPositionConfirmed( *this, xMessage ); return true;
    case MIREO_MSG_POSITION_CORRECTION: Tovak_Message_Player::OnPositionCorrection( *this, xMessage ); return true;
    case TOVAK_MSG_INVENTORY_ADD: OnInventoryAdd( xMessage ); return true;
    case TOVAK_MSG_INVENTORY_ITEM: OnInventoryItem( xMessage ); return true;
    case TOVAK_MSG_ITEM_SHOT_OFF: OnItemShotOff( xMessage ); return true;
    case TOVAK_MSG_RESPAWN_RESET: OnRespawnReset( xMessage ); return true;
    case TOVAK_MSG_PLAYER_KILLER: OnKiller( xMessage ); return true;
    case TOVAK_MSG_PLAYER_FACING: OnFacing( xMessage ); return true;
    case TOVAK_MSG_PLAYER_POSTURE: OnPosture( xMessage ); return true;
    case TOVAK_MSG_DIRECTOR_ACTION_DONE: m_xState.m_bDirectorActionPending = false; return true;
    case TOVAK_MSG_DECREMENT_PLANTABLE: DecrementPlantable( xMessage ); return true;
    case TOVAK_MSG_RESPAWN_REFUSED: m_xState.m_bRespawnRefused = xMessage.GetReader().Read<uint8_t>() != 0; return true;
    case TOVAK_MSG_ACTION_OFFER: return m_pxActionPrompt->HandleOffer( pxMessage );
    case TOVAK_MSG_SHOW_PAUSE_SCREEN:
        if ( Tovak_Game_Client_Network::IsGamePlaying() )
            Tovak_Game_Core::RequestGameInfoMenu( TOVAK_PAUSE_REQUEST_OPEN );
        return true;
    default: return m_pxConsoles->HandleMessage( xMessage ) || Mireo_NetworkedObject::HandleMessage( pxMessage );
    }
}

// ---- What he carries ----

void Tovak_PlayerEntity::OnInventoryAdd( const Mireo_Message& xMessage )
{
    Tovak_Message_InventoryAdd xAdded;
    if ( !MIREO_VERIFY( xMessage.Read( xAdded ) && Tovak_Inventory::IsValidType( xAdded.m_eType ), "Invalid item type" ) )
        return;

    m_pxWeaponSystem->AddItems( xAdded.m_eType, xAdded.m_uNumber, xAdded.m_ePlacement, xAdded.m_iLoadedRounds );
    if ( xAdded.m_ePlacement == TOVAK_PLACEMENT_PICKED_UP )
        m_pxPickupCache->Add( xAdded.m_eType, std::min<uint32_t>( xAdded.m_uNumber, UINT16_MAX ), xAdded.m_iLoadedRounds );
}

void Tovak_PlayerEntity::OnInventoryItem( const Mireo_Message& xMessage )
{
    Tovak_Message_InventoryItem xState;
    if ( !MIREO_VERIFY( xMessage.Read( xState ) && Tovak_Inventory::IsValidType( xState.m_xItem.m_eType ), "Invalid item type" ) )
        return;

    m_pxWeaponSystem->HandleInventoryItemState( xState.m_ePlacement, xState.m_xItem );
    if ( xState.m_ePlacement == TOVAK_PLACEMENT_PICKED_UP )
        m_pxPickupCache->Add( xState.m_xItem.m_eType, xState.m_xItem.m_usCount, xState.m_xItem.m_ucLoadedRounds );
}

void Tovak_PlayerEntity::OnItemShotOff( const Mireo_Message& xMessage )
{
    const Tovak_Item_Type eType = xMessage.GetReader().Read<Tovak_Item_Type>();
    if ( MIREO_VERIFY( Tovak_Inventory::IsValidType( eType ), "Invalid item type" ) &&
         MIREO_VERIFY( m_pxWeaponSystem->GetNumber( eType ) > 0, "Failed to remove item" ) )
    {
        m_pxWeaponSystem->SendItemAction( eType, 1, TOVAK_ITEM_ACTION_DROP );
    }
}

void Tovak_PlayerEntity::DecrementPlantable( const Mireo_Message& xMessage )
{
    m_xState.m_bDirectorActionPending = false;
    const Tovak_Item_Type eType = xMessage.GetReader().Read<Tovak_Item_Type>();
    if ( MIREO_VERIFY( Tovak_Inventory::IsPlantable( eType ), "Plantable not equipped" ) &&
         MIREO_VERIFY( m_pxWeaponSystem->GetNumber( eType ) > 0, "Can't decrement plantable ammo" ) )
    {
        m_pxWeaponSystem->SendItemAction( eType, 1, TOVAK_ITEM_ACTION_DROP );
    }
}

void Tovak_PlayerEntity::PutAwayHeldItem()
{
    Tovak_Weapon* const pxHeld = m_pxWeaponSystem && !IsBusy() ? m_pxWeaponSystem->GetEquippedWeapon() : nullptr;
    if ( pxHeld && Tovak_Inventory::IsTwoHandedItem( pxHeld->GetType() ) )
        pxHeld->PutDown( false );
}

void Tovak_PlayerEntity::PutAwayHeldItemAndQueue( Tovak_Item_Type eNext )
{
    if ( !m_pxWeaponSystem || IsBusy() )
        return;

    PutAwayHeldItem();
    m_pxInventoryMode->QueueEquip( eNext );
}

void Tovak_PlayerEntity::DropSlungWeapon( Tovak_Item_Type eType )
{
    if ( m_pxWeaponSystem && !IsBusy() && Tovak_Inventory::IsTwoHandedItem( eType ) )
        m_pxWeaponSystem->RequestDropSlungWeapon( eType );
}

// ---- Death and spawning ----

void Tovak_PlayerEntity::OnKiller( const Mireo_Message& xMessage )
{
    uint32_t uKiller = MIREO_GUID_UNREGISTERED;
    if ( !MIREO_VERIFY( xMessage.Read( uKiller ), "Invalid killer message" ) )
        return;

    m_xViewing.m_uKillerGuid = uKiller;
    if ( Tovak_Game_Mode::IsGameNetworked() && Tovak_Game_Client_Network::IsFriendlyPlayer( uKiller ) )
        m_xViewing.m_uSpectateTargetGuid = uKiller;
}

void Tovak_PlayerEntity::OnRespawnReset( const Mireo_Message& xMessage )
{
    Tovak_Message_Player::OnPositionConfirmed( *this, xMessage ); // what the server said before this is void
    m_xViewing.m_uKillerGuid = MIREO_GUID_UNREGISTERED;
    SetPosture( GetPosture() );
    if ( IsAlive() && !Tovak_Game_Mode::IsGameNetworked() )
        return;

    Tovak_Message_Player::ResetCommandState( *this );
    SetHoldBreath( false );
    m_pxInventoryMode->Close();
    if ( Tovak_ClientEntity_Player* const pxBody = GetClientEntity() )
        pxBody->HandleMessage( &xMessage );
    m_pxWeaponSystem->Reset();
    m_xFire = {};
    m_xWish = {};

    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    SendToBody( Mireo_Network::CreateMessage( TOVAK_MSG_RESPAWN_REQUEST, int32_t{ pxProfile ? pxProfile->m_iSkin : 0 } ) );
}

void Tovak_PlayerEntity::OnFacing( const Mireo_Message& xMessage )
{
    if ( Mireo_Vector_3 xDirection; xMessage.Read( xDirection ) )
    {
        Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
        SetPositionAndOrientation( pxBody ? pxBody->GetPosition() : GetPosition(),
                                   Mireo_Platform_Maths::MatrixFromDirection( xDirection ) );

        // He may just have been teleported, and with the host's clock ahead of ours, older news would take him back.
        if ( pxBody )
            pxBody->SetNewPositionAndOrientation( pxBody->GetPosition(), pxBody->GetLastReportedOrientationQuat(),
                                                  xMessage.m_fSentTime );
    }
    SendToBody( Mireo_Network::AllocateMessage( TOVAK_MSG_PLAYER_FACING ) );
}

void Tovak_PlayerEntity::OnPosture( const Mireo_Message& xMessage )
{
    TovakPosture ePosture = TovakPosture_Standing;
    if ( !MIREO_VERIFY( xMessage.Read( ePosture ) && ePosture < TovakPosture_Count, "Invalid posture" ) )
        return;

    SetPosture( ePosture );
    if ( Tovak_ClientEntity_Player* const pxBody = GetClientEntity() )
        pxBody->HandleMessage( &xMessage );
}

// A saved game has put him where he was already, and knows where he was looking.
void Tovak_PlayerEntity::OnBodyCreated( const Tovak_ClientEntity_Player& xBody )
{
    if ( std::exchange( m_xState.m_bViewLoaded, false ) )
    {
        // Else the camera would leap back from him, and come in again.
        m_xState.m_fIndoorFactor = Tovak_ClientEntity_BuildingVolume::IsPointInside( GetPosition() ) ? 1.0f : 0.0f;
        return;
    }

    SetPositionAndOrientation( xBody.GetPosition(), xBody.GetOrientation() );
    SetPosture( static_cast<TovakPosture>( xBody.GetPosture() ) );
}

void Tovak_PlayerEntity::SetPositionAndOrientation( Mireo_Vector_3 xPosition, Mireo_Matrix_3x3 xOrientation )
{
    const Mireo_Euler_3 xAngles = Mireo_Euler_3::FromMatrix( xOrientation );
    m_xState.m_xPosition = m_xState.m_xPreviousPosition = xPosition;
    m_xState.m_xView = { xAngles.x, xAngles.y };
    if ( m_pxCameraSystem )
    {
        m_pxCameraSystem->m_xView = m_xState.m_xView;
        m_pxCameraSystem->ForgetPlacement();
    }
    if ( Tovak_ClientEntity_Player* const pxBody = GetClientEntity() )
        pxBody->Teleport( xPosition, xOrientation );
}

// The click that has closed a menu is no shot, though it be a double one. A grenade that he was winding up stays in his hand.
void Tovak_PlayerEntity::OnPauseEnded()
{
    constexpr float DOUBLE_CLICK_SECONDS = 0.3f; // between them
    const int iKey = GetKey( TOVAK_ACTION_FIRE );
    m_xWish.End();
    if ( m_pxWeaponSystem && Tovak_Inventory::IsThrownFromHand( m_pxWeaponSystem->GetEquippedType() ) )
        Mireo_Input_System::GiveBackKey( iKey );
    else if ( IsHeld( TOVAK_ACTION_FIRE ) )
        Mireo_Input_System::KeepKey( iKey, DOUBLE_CLICK_SECONDS, MIREO_KEY_TIME_RUNS_OUT );
}

void Tovak_PlayerEntity::OnItemChosen()
{
    ResetFireState();
    m_xWish.End();
    m_xOptics.m_eFPMode = TovakFirstPerson_None;
}

// ---- For the HUD ----

void Tovak_PlayerEntity::SetHudIcon( bool bShown, bool bBlinking )
{
    m_xState.m_bHudIcon = bShown;
    m_xState.m_bHudIconBlinks = bBlinking;
}

void Tovak_PlayerEntity::AddHitIndicator( const Tovak_ImpactData& xImpact, bool bIndicate )
{
    CountHit( m_xState.m_xHits, xImpact, bIndicate );
}

void Tovak_PlayerEntity::AddHitIndicatorAndSound( const Tovak_ImpactData& xImpact, bool bScoped, bool bIndicate )
{
    CountHit( m_xState.m_xNearMisses, xImpact, bIndicate );
    if ( !bScoped && Mireo_Maths::RandomIntInRange( 0, 1 ) == 0 )
        return;

    const int iSound = Mireo_Maths::RandomIntInRange( PLAYER_SOUND_FIRST_WHIZ, PLAYER_SOUND_LAST_WHIZ );
    const float fPitch = 1.0f + Mireo_Maths::RandomFloatInRange( -PLAYER_WHIZ_PITCH_VARIATION, PLAYER_WHIZ_PITCH_VARIATION );
    Tovak_Sound::PlaySoundAtPosition( iSound, GetPosition(), { .m_fPitch = fPitch } );
}

void Tovak_PlayerEntity::CountHit( Tovak_HitDirections& xDirections, const Tovak_ImpactData& xImpact, bool bIndicate )
{
    m_xState.m_fSecondsSinceHit = 0.0f;
    if ( Tovak_Game_Mode::IsGameNetworked() &&
         ++m_xState.m_iHitCounter > Tovak_Game_Mode::GetModeOptions().m_iHitsBetweenIndicators )
        m_xState.m_iHitCounter = 0;
    if ( bIndicate && m_xState.m_iHitCounter == 0 )
        xDirections.Add( xImpact.m_xDirection );
}

// ---- To his server half ----

void Tovak_PlayerEntity::ToggleFlag( TovakHiddenMode eMode )
{
    m_uHiddenModes ^= eMode;
    SendHiddenModes();
}

// They count in local games only, where it is known whether he has a body yet.
void Tovak_PlayerEntity::SendHiddenModes() const
{
    if ( Tovak_ServerEntity_Player::FindByGuid( GetGuid() ) )
        SendToBody( Mireo_Network::CreateMessage( TOVAK_MSG_PLAYER_HIDDEN_MODE, m_uHiddenModes ) );
}

void Tovak_PlayerEntity::SendToBody( Mireo_Message* pxMessage ) const
{
    SendReliably( pxMessage, GetGuid() );
}
