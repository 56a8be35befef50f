#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Tovak_CameraEffects.h"
#include "Camera/Tovak_Camera_System.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Core.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Network/Tovak_Message_Player.h"
#include "Weapons/Tovak_Weapon.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

#include <algorithm>
#include <bitset>

namespace
{
constexpr uint32_t PLAYER_RECORD_VERSION = 0;

// Places in the word of flags.
enum PlayerRecord_Flag
{
    RECORD_HOLDING_BREATH,
    RECORD_MENU_OPEN,
    RECORD_ARMED,
    RECORD_PRIMARY_USE = 4,
    RECORD_DIRECTOR_ACTION_PENDING,
    RECORD_LEANING,
    RECORD_LEAN_LEFT,
    RECORD_LEAN_RIGHT,
    RECORD_HUD_ICON,
    RECORD_HUD_ICON_BLINKS,
    RECORD_SWAY_RESET_PENDING,
    RECORD_FIRE_KEY_RELEASED,
    RECORD_FIRST_PERSON_MODE,                         // four bits
    RECORD_THROW_POWER = RECORD_FIRST_PERSON_MODE + 4 // seven bits; 0 in older games
};
constexpr uint32_t RECORD_FIRST_PERSON_MODE_MASK = 0xF;
constexpr uint32_t RECORD_FULL_THROW_POWER = 0x7F;
static_assert( TovakFirstPerson_NumberOfModes - 1 <= RECORD_FIRST_PERSON_MODE_MASK, "FP mode overran available bits" );

Tovak_Item_Type PlayerRecord_CheckItem( Tovak_Item_Type eType )
{
    return Tovak_Inventory::IsValidType( eType ) ? eType : TOVAK_ITEM_NULL;
}
}

Tovak_PlayerEntity* Tovak_PlayerEntity::LoadFromChunk( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::FindPlayerByGuid( uGuid );
    if ( !MIREO_VERIFY( pxPlayer, "No player entity found!" ) )
        return nullptr;

    pxPlayer->Restart();
    pxPlayer->Fields( xRecord );
    if ( MIREO_VERIFY( !xRecord.HasFailed(), "Load failed: damaged player record" ) )
        pxPlayer->m_xState.m_bViewLoaded = true;
    else
        pxPlayer->Restart();
    pxPlayer->SendHiddenModes();
    return pxPlayer;
}

bool Tovak_PlayerEntity::WriteEntityRecord( Mireo_SaveBlock& xBlock )
{
    if ( !MIREO_VERIFY( m_pxCameraSystem, "Save failed: no camera system" ) )
        return false;

    return xBlock.AddChunk( Mireo_Chunk_Entity::TAG, 0, [this]( Mireo_RecordCursor& xRecord ) {
        xRecord.Write( GetGuid() );
        xRecord.Write( uint32_t{ GetClassification() } );
        Fields( xRecord );
    } );
}

void Tovak_PlayerEntity::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Marker( PLAYER_RECORD_VERSION ), "Invalid chunk version in player entity" ) )
        return xRecord.Fail();

    // A change of item that is under way is finished after loading. The server's half, which saves what is in his hands, may
    // still have the former one there when this half takes out the next.
    const Tovak_Weapon* const pxInHands = m_pxWeaponSystem->GetEquippedWeapon();
    const bool bChanging = m_pxWeaponSystem->IsHoldingSecondItem() || ( pxInHands && pxInHands->IsUnslinging() );
    Tovak_Item_Type eNextItem = bChanging ? m_pxWeaponSystem->GetHeldItemType() : TOVAK_ITEM_NULL;
    float fFuseSeconds = m_pxInventoryMode->GetFuseTime();
    uint32_t uPosture = GetPosture();
    int32_t iPlayerNumber = m_iPlayerNumber; // not read back: it is his camera
    uint32_t uFlags = PackRecordFlags();

    xRecord.Field( m_xState.m_fHealth, m_xAim.m_fElevation, m_xState.m_xView.m_fPitch, m_xState.m_xView.m_fYaw );
    xRecord.Field( m_xState.m_fBreathSeconds, m_xFire.m_fHoldTimer, fFuseSeconds, m_xState.m_xPosition, uPosture );
    xRecord.Field( m_xOptics.m_eItemToRestore, eNextItem, m_xState.m_iDeaths, m_pxCommands->m_iSpeedStep, iPlayerNumber );
    xRecord.Field( m_uHiddenModes, m_xViewing.m_uKillerGuid, uFlags );
    xRecord.Field( *m_pxCameraSystem, *m_pxCameraEffects, *m_xHeartRate );
    if ( !xRecord.IsReading() )
        return;

    m_xState.m_fHealthLastFrame = m_xState.m_fHealth;
    m_xState.m_xPreviousPosition = m_xState.m_xPosition;
    m_xState.m_xView.m_fYaw = std::remainder( m_xState.m_xView.m_fYaw, Mireo_Maths::Deg360 );
    m_xState.m_fBreathSeconds = std::max( m_xState.m_fBreathSeconds, 0.0f );
    m_xState.m_eItemToReselect = PlayerRecord_CheckItem( eNextItem );
    m_xOptics.m_eItemToRestore = PlayerRecord_CheckItem( m_xOptics.m_eItemToRestore );
    m_pxCommands->m_iSpeedStep = std::clamp( m_pxCommands->m_iSpeedStep, 0, Tovak_CommandState::FASTEST_SPEED_STEP );
    m_uHiddenModes &= TovakHiddenMode_All;
    SetPosture( MIREO_VERIFY( uPosture < TovakPosture_Count, "Invalid posture" ) ? static_cast<TovakPosture>( uPosture )
                                                                                 : TovakPosture_Standing );
    UnpackRecordFlags( uFlags, fFuseSeconds );
}

uint32_t Tovak_PlayerEntity::PackRecordFlags() const
{
    std::bitset<32> xFlags = m_xOptics.m_eFPMode << RECORD_FIRST_PERSON_MODE;
    xFlags[RECORD_HOLDING_BREATH] = m_xState.m_bHoldingBreath;
    xFlags[RECORD_MENU_OPEN] = m_pxInventoryMode->IsMenuOpen();
    xFlags[RECORD_ARMED] = m_pxInventoryMode->IsArmed();
    xFlags[RECORD_PRIMARY_USE] = m_xFire.m_bPrimaryUse;
    xFlags[RECORD_DIRECTOR_ACTION_PENDING] = m_xState.m_bDirectorActionPending;
    xFlags[RECORD_LEANING] = m_xLean.IsLeaning();
    xFlags[RECORD_LEAN_LEFT] = m_xLean.IsLeft();
    xFlags[RECORD_LEAN_RIGHT] = m_xLean.IsRight();
    xFlags[RECORD_HUD_ICON] = m_xState.m_bHudIcon;
    xFlags[RECORD_HUD_ICON_BLINKS] = m_xState.m_bHudIconBlinks;
    xFlags[RECORD_SWAY_RESET_PENDING] = m_xViewing.m_bSwayResetPending;
    xFlags[RECORD_FIRE_KEY_RELEASED] = m_xFire.m_bKeyReleased;
    const auto uThrowPower = static_cast<uint32_t>( m_pxWeaponSystem->m_fThrowPower * RECORD_FULL_THROW_POWER );
    return static_cast<uint32_t>( xFlags.to_ulong() ) | std::min( uThrowPower, RECORD_FULL_THROW_POWER ) << RECORD_THROW_POWER;
}

void Tovak_PlayerEntity::UnpackRecordFlags( uint32_t uFlags, float fFuseSeconds )
{
    const std::bitset<32> xFlags = uFlags;
    m_xState.m_bHoldingBreath = xFlags[RECORD_HOLDING_BREATH];
    m_pxInventoryMode->SetState( xFlags[RECORD_MENU_OPEN], xFlags[RECORD_ARMED], fFuseSeconds );
    m_xFire.m_bPrimaryUse = xFlags[RECORD_PRIMARY_USE];
    m_xState.m_bDirectorActionPending = xFlags[RECORD_DIRECTOR_ACTION_PENDING];
    m_xLean.SetFromFlags( xFlags[RECORD_LEANING], xFlags[RECORD_LEAN_LEFT], xFlags[RECORD_LEAN_RIGHT] );
    SetHudIcon( xFlags[RECORD_HUD_ICON], xFlags[RECORD_HUD_ICON_BLINKS] );
    m_xViewing.m_bSwayResetPending = xFlags[RECORD_SWAY_RESET_PENDING];
    m_xFire.m_bKeyReleased = xFlags[RECORD_FIRE_KEY_RELEASED];
    if ( const uint32_t uThrowPower = uFlags >> RECORD_THROW_POWER & RECORD_FULL_THROW_POWER )
        m_pxWeaponSystem->m_fThrowPower = static_cast<float>( uThrowPower ) / RECORD_FULL_THROW_POWER;

    const uint32_t uMode = uFlags >> RECORD_FIRST_PERSON_MODE & RECORD_FIRST_PERSON_MODE_MASK;
    if ( MIREO_VERIFY( uMode < TovakFirstPerson_NumberOfModes, "Invalid FP mode" ) )
        m_xOptics.m_eFPMode = static_cast<TovakFirstPersonMode>( uMode );
}
