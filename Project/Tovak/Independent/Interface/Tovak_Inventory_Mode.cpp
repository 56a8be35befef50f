/*
 * Turns the player's keys into what he holds, uses or has ready, with two states that exclude each
 * other: the menu open, or an item armed. Each frame Update runs the timers, notes what has
 * changed in his hands, and then lets the item keys and after them the weapon keys act on that.
 * The choices themselves live in the weapon system, as one pointer to a weapon and one to an item;
 * this code moves them and asks for the switch. After some choices a delay holds his hands back,
 * so that a further choice can replace the first.
 */
#include "Interface/Tovak_Inventory_Mode.h"

#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

#include <utility>

namespace
{
constexpr int INVENTORY_SOUND_MENU = 3008;
constexpr int INVENTORY_SOUND_CHANGE = 3009;
constexpr int INVENTORY_SOUND_FUSE = 5306;
constexpr float INVENTORY_FUSE_VOLUME = 0.4f;
constexpr float INVENTORY_FUSE_PITCH = 1.2f;

// Seconds.
constexpr float INVENTORY_HOLD_TIME = 0.5f;
constexpr float INVENTORY_PENDING_TIME = 2.0f;
constexpr float INVENTORY_READYING_TIME = 0.15f;
constexpr float INVENTORY_FUSE_STEP = 60.0f; // also the shortest
constexpr float INVENTORY_LONGEST_FUSE = 1800.0f;
constexpr float INVENTORY_FIRST_REPEAT = 0.25f;
constexpr float INVENTORY_REPEAT = 0.1f;

// For so long his hands wait, in case he chooses again.
constexpr float INVENTORY_DELAY = 1.0f;
constexpr float INVENTORY_DELAY_CYCLING = 0.6f;
constexpr float INVENTORY_DELAY_PLANTING = 2.0f;
constexpr float INVENTORY_DELAY_LAYING_WIRE = 0.5f;

constexpr std::pair<Tovak_Action, Tovak_Item_Group> s_aeInventoryQuickKeys[] = {
    { TOVAK_ACTION_SELECT_KNIFE, TOVAK_GROUP_KNIFE },
    { TOVAK_ACTION_SELECT_PISTOL, TOVAK_GROUP_PISTOLS },
    { TOVAK_ACTION_SELECT_RIFLE, TOVAK_GROUP_RIFLES },
    { TOVAK_ACTION_SELECT_AUTOMATIC_GUN, TOVAK_GROUP_AUTOMATIC_GUNS },
    { TOVAK_ACTION_SELECT_LAUNCHER, TOVAK_GROUP_LAUNCHERS },
    { TOVAK_ACTION_SELECT_STICK_GRENADE, TOVAK_GROUP_STICK_GRENADES },
    { TOVAK_ACTION_SELECT_PINEAPPLE_GRENADE, TOVAK_GROUP_PINEAPPLES },
};

void Inventory_PlaySound( int iSound )
{
    Tovak_Sound::PlaySound( iSound, 1.0f, 1.0f );
}

void Inventory_CountDown( float& fTimer, float fSeconds )
{
    fTimer = std::max( fTimer - fSeconds, 0.0f );
}

bool Inventory_IsItem( Tovak_Item_Type eType )
{
    return Tovak_Inventory::GetList( eType ) == TOVAK_LIST_ITEMS;
}
}

void Tovak_Inventory_Mode::SetState( bool bMenuOpen, bool bArmed, float fFuseSeconds )
{
    // If both flags are set neither is taken. The fuse is brought within its limits: 30 seconds
    // become 60, and 4000 become 1800.
    const bool bLegal = MIREO_VERIFY( !( bMenuOpen && bArmed ), "Illegal inventory mode flags" );
    m_bMenuOpen = bLegal && bMenuOpen;
    m_bArmed = bLegal && bArmed;
    m_fFuseTime = std::clamp( fFuseSeconds, INVENTORY_FUSE_STEP, INVENTORY_LONGEST_FUSE );
}

// ---- Frame ----

void Tovak_Inventory_Mode::Update()
{
    if ( !GetWeapons() )
        return;

    UpdateReadying();
    if ( Tovak_Game_Core::IsPaused() || Tovak_Game_Core::s_bInputHeld )
        return;

    bool bUseKey, bLongHold;
    Tovak_Platform_Core::UpdateTapOrHold( m_fUseKeyTimer, m_pxOwner->GetKey( TOVAK_ACTION_USE_ITEM ), bUseKey, bLongHold,
                                          INVENTORY_HOLD_TIME );
    if ( IsOpen() && ( m_pxOwner->IsInFirstPersonMode() || !m_pxOwner->IsAlive() ) )
        Close();
    if ( !m_pxOwner->IsAlive() )
        return;

    Inventory_CountDown( m_fSwitchDelay, Mireo_Timers::GetFrameTime() );
    Inventory_CountDown( m_fPendingTime, Mireo_Timers::GetGameFrameTime() );

    // Must be read first: NoteChangedItems overwrites it, and FillEmptyHands needs to know what he
    // held a frame ago.
    const Tovak_Item_Type eHeldBefore = m_eHeldType;
    NoteChangedItems();

    // Who follows his bullet is in no view of his own, but still has the scope up.
    if ( m_pxOwner->IsInFirstPersonMode() || m_pxOwner->GetOptics().m_eFPMode == TovakFirstPerson_Scope )
        return;

    // While he carries a body the keys are still asked, but the weapon they find isn't taken,
    // since UpdateHands doesn't run then.
    const Tovak_Item_Type eQuickSelect = HandleQuickKeys();
    if ( m_pxOwner->IsCarryingCorpse() )
    {
        for ( const Tovak_Action eAction :
              { TOVAK_ACTION_INVENTORY, TOVAK_ACTION_INVENTORY_NEXT, TOVAK_ACTION_INVENTORY_PREVIOUS } )
        {
            if ( m_pxOwner->IsPressed( eAction ) )
                m_pxOwner->m_xWish.Make( eAction ); // for when the body is off his shoulder
        }
    }
    else
    {
        // The item keys come first, so UpdateHands works on the state they leave. A quick key in
        // the same frame closes a menu that has just been opened.
        HandleItemKeys( bUseKey );
        UpdateHands( eQuickSelect, eHeldBefore );
    }
}

// A weapon that he asks for closes the menu, or takes the place of the item in his hand.
void Tovak_Inventory_Mode::UpdateHands( Tovak_Item_Type eQuickSelect, Tovak_Item_Type eHeldBefore )
{
    if ( eQuickSelect != TOVAK_ITEM_NULL && m_bArmed )
    {
        // The weapon goes before Close, because Close brings back the chosen weapon only while an
        // item is still held.
        SelectWeapon( eQuickSelect );
        return Close();
    }
    // There is no return here: with the menu gone, the weapon keys below can take the quick choice
    // in place of the weapon that Close may have selected.
    if ( eQuickSelect != TOVAK_ITEM_NULL && m_bMenuOpen )
        Close();

    if ( m_bArmed && m_eArmedType == TOVAK_ITEM_BOMB )
    {
        HandleFuseKeys();
    }
    else if ( IsOpen() )
    {
        HandleMenuKeys();
    }
    else if ( !m_pxOwner->IsDirectorActionPending() && !m_pxOwner->IsUsingItem18() &&
              !m_pxOwner->GetOptics().m_bAdjustingDistance )
    {
        HandleWeaponKeys( eQuickSelect );
        FillEmptyHands( eHeldBefore );
    }
    GetWeapons()->m_bHoldEquipped = IsSwitchDelayActive();
}

// For a moment the commands tell a distant server that the item needs no taking out.
void Tovak_Inventory_Mode::UpdateReadying()
{
    if ( !IsReadying() )
        return;

    const Tovak_Weapon* const pxWeapon = GetWeapons()->GetEquippedWeapon();
    // In frames of 0.04 seconds the 0.15 goes to 0.11, 0.07, 0.03 and then below zero, so the
    // fourth frame ends it. Another weapon in his hands, or a game that isn't networked, ends it
    // at once.
    m_fReadyingTime -= Mireo_Timers::GetGameFrameTime();
    if ( m_fReadyingTime < 0.0f || !Tovak_Game_Mode::IsGameNetworked() || !m_pxOwner->IsAlive() || !pxWeapon ||
         pxWeapon->GetType() != m_eReadyingType || !pxWeapon->IsReady() )
        m_eReadyingType = TOVAK_ITEM_NULL;
}

void Tovak_Inventory_Mode::NoteChangedItems()
{
    const Tovak_Item_Type eHeld = GetWeapons()->GetHeldItemType();
    if ( eHeld != m_eHeldType && eHeld != TOVAK_ITEM_NULL && m_eHeldType != TOVAK_ITEM_NULL )
        Inventory_PlaySound( INVENTORY_SOUND_CHANGE );
    m_eHeldType = eHeld;
    if ( Tovak_Inventory::GetList( eHeld ) == TOVAK_LIST_WEAPONS )
        GetWeapons()->SetPointerSlot( TOVAK_LIST_WEAPONS, eHeld ); // the next one is counted from it

    const Tovak_Item_Type eChosen = GetChosen( TOVAK_PTR_ITEM );
    // m_eArmedType follows the chosen item even when nothing is armed. If the choice moves while
    // an item is armed, that item is no longer the one he would use, so the mode closes.
    if ( eChosen != m_eArmedType && m_eArmedType != TOVAK_ITEM_NULL )
    {
        if ( m_bArmed )
            Close();
        if ( eChosen != TOVAK_ITEM_NULL )
            Inventory_PlaySound( INVENTORY_SOUND_CHANGE );
    }
    m_eArmedType = eChosen;
}

Tovak_Item_Type Tovak_Inventory_Mode::HandleQuickKeys()
{
    const auto pxKey = std::ranges::find_if( s_aeInventoryQuickKeys, [this]( const auto& xKey ) {
        return m_pxOwner->IsAsked( xKey.first, !m_pxOwner->IsCarryingCorpse() );
    } );
    if ( pxKey == std::end( s_aeInventoryQuickKeys ) || !GetWeapons() )
        return TOVAK_ITEM_NULL;
    // The knife is returned without a look at whether he has one. In the other groups the lowest
    // type number that he owns wins.
    if ( pxKey->second == TOVAK_GROUP_KNIFE )
        return TOVAK_ITEM_KNIFE;

    for ( int iType = TOVAK_ITEM_NULL + 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        const Tovak_Item_Type eType{ iType };
        if ( Tovak_Inventory::GetSlotGroup( eType ) == pxKey->second && GetWeapons()->GetNumber( eType ) > 0 )
            return eType;
    }
    Inventory_PlaySound( INVENTORY_SOUND_MENU ); // he has none
    return TOVAK_ITEM_NULL;
}

void Tovak_Inventory_Mode::HandleItemKeys( bool bUseKey )
{
    const bool bLayingWire =
        m_pxOwner->IsDirectorActionPending() && GetWeapons()->GetEquippedType() == TOVAK_ITEM_TRIPWIRE_GRENADE;
    const Tovak_InventoryKeys xKeys = { m_pxOwner->GetKey( TOVAK_ACTION_INVENTORY ), m_pxOwner->GetKey( TOVAK_ACTION_USE ),
                                        m_pxOwner->GetKey( TOVAK_ACTION_FIRE ) };
    if ( Tovak_Platform_Core::IsInventoryKeyPressed( xKeys, bLayingWire ) || m_pxOwner->m_xWish.Grant( TOVAK_ACTION_INVENTORY ) )
    {
        ToggleMenu();
    }
    else if ( bUseKey && m_bMenuOpen )
    {
        ChooseFromMenu();
    }
    else if ( bUseKey && m_bArmed && UseChosenItem() )
    {
        Close();
    }
}

void Tovak_Inventory_Mode::ToggleMenu()
{
    // With a bomb armed the key leads back to the menu instead of closing it, with no sound and no
    // change to his hands.
    if ( m_bArmed && m_eArmedType == TOVAK_ITEM_BOMB )
        return ShowMenu();

    m_pxOwner->SetHoldBreath( false );
    m_pxOwner->m_xWish.End();
    if ( IsOpen() )
        return Close();

    // When carried or seated he can't open the menu, but he can still close it, since that is
    // dealt with above.
    const Tovak_ClientEntity_Player* const pxBody = m_pxOwner->GetClientEntity();
    if ( pxBody && ( pxBody->IsCarried() || pxBody->HasAnimFlag( TovakHuman_Seated ) ) )
        return;
    if ( GetChosen( TOVAK_PTR_ITEM ) != TOVAK_ITEM_NULL )
        OpenMenu();
    else
        Inventory_PlaySound( INVENTORY_SOUND_MENU );
}

void Tovak_Inventory_Mode::ChooseFromMenu()
{
    const Tovak_Inventory_Item* const pxItem = GetWeapons()->GetInventory().GetPointer( TOVAK_PTR_ITEM );
    // What can't be armed is used on the spot if it heals, and the menu closes either way. After
    // healing, Close arms an item that he still has equipped: with a mine in his hands, the mine
    // is ready again.
    if ( !pxItem || GetWeapons()->GetNumber( pxItem->GetType() ) == 0 || !IsArmable( pxItem->GetType() ) )
        return Close( UseChosenItem() );

    m_pxOwner->OnItemChosen();

    // The rock is thrown with the left hand, so what he holds stays where it is.
    if ( pxItem->GetType() == TOVAK_ITEM_ROCK )
    {
        HideMenu();
        Arm();
        m_pxOwner->SetPrimaryUse( false );
        return;
    }

    // Close must come before Arm, as it clears both flags, and before SelectItem, as it may select
    // his weapon, which the item then replaces. An item without an attachment model is armed with
    // his hands left as Close set them.
    Close();
    Arm();
    if ( pxItem->HasAttachmentModel() )
    {
        GetWeapons()->SelectItem( pxItem->GetType(), false );
        m_pxOwner->SetPrimaryUse( true );
    }
}

bool Tovak_Inventory_Mode::UseChosenItem()
{
    const Tovak_Inventory_Item* const pxItem = GetWeapons()->GetInventory().GetPointer( TOVAK_PTR_ITEM );
    if ( !pxItem || !pxItem->IsHealingItem() || GetWeapons()->GetNumber( pxItem->GetType() ) == 0 )
        return false;

    GetWeapons()->SendItemAction( pxItem->GetType(), 1, TOVAK_ITEM_ACTION_USE );
    return true;
}

void Tovak_Inventory_Mode::HandleFuseKeys()
{
    const bool bLess = m_pxOwner->IsHeld( TOVAK_ACTION_LEAN_LEFT );
    float fSteps = m_pxOwner->IsPressed( TOVAK_ACTION_LEAN_RIGHT )  ? 1.0f
                   : m_pxOwner->IsPressed( TOVAK_ACTION_LEAN_LEFT ) ? -1.0f
                                                                    : 0.0f;
    m_fRepeatTime -= Mireo_Timers::GetFrameTime();
    // A press steps at once and starts the longer first wait. With both keys up the wait is kept
    // at its full 0.25 seconds.
    if ( fSteps != 0.0f || !( bLess || m_pxOwner->IsHeld( TOVAK_ACTION_LEAN_RIGHT ) ) )
    {
        m_fRepeatTime = INVENTORY_FIRST_REPEAT;
    }
    else if ( m_fRepeatTime < 0.0f )
    {
        // The overrun is carried over to keep the pace: from -0.02 the next wait is 0.08. After a
        // very long frame it starts at 0, so missed steps don't pile up. With both keys held the
        // fuse gets shorter.
        m_fRepeatTime = std::max( m_fRepeatTime + INVENTORY_REPEAT, 0.0f );
        fSteps = bLess ? -1.0f : 1.0f;
    }

    const float fFuse = std::clamp( m_fFuseTime + fSteps * INVENTORY_FUSE_STEP, INVENTORY_FUSE_STEP, INVENTORY_LONGEST_FUSE );
    // At a limit the clamp gives the old value back, so a step from 1800 towards 1860 makes no
    // sound.
    if ( std::exchange( m_fFuseTime, fFuse ) != fFuse )
        Tovak_Sound::PlaySound( INVENTORY_SOUND_FUSE, INVENTORY_FUSE_VOLUME, INVENTORY_FUSE_PITCH );
}

void Tovak_Inventory_Mode::HandleMenuKeys()
{
    const bool bForward = m_pxOwner->IsPressed( TOVAK_ACTION_LEAN_RIGHT );
    if ( m_pxOwner->IsDirectorActionPending() || !( bForward || m_pxOwner->IsPressed( TOVAK_ACTION_LEAN_LEFT ) ) )
        return;

    // An armed item is first turned back into a menu choice. Were it still armed, NoteChangedItems
    // would find the pointer moved in the next frame and close the mode.
    ShowMenu();
    GetWeapons()->CycleSlungWeapon( TOVAK_LIST_ITEMS, bForward );
}

void Tovak_Inventory_Mode::HandleWeaponKeys( Tovak_Item_Type eQuickSelect )
{
    if ( eQuickSelect != TOVAK_ITEM_NULL )
        return SelectWeapon( eQuickSelect );

    const bool bForward = m_pxOwner->IsAsked( TOVAK_ACTION_INVENTORY_PREVIOUS, true );
    if ( bForward || m_pxOwner->IsAsked( TOVAK_ACTION_INVENTORY_NEXT, true ) )
    {
        GetWeapons()->CycleSlungWeapon( TOVAK_LIST_WEAPONS, bForward );
        m_fSwitchDelay = INVENTORY_DELAY_CYCLING;
        m_pxOwner->OnItemChosen();
    }
}

// The delay leaves time for the item that he has put his last one down for.
void Tovak_Inventory_Mode::FillEmptyHands( Tovak_Item_Type eHeldBefore )
{
    Tovak_Weapon_System_Client& xWeapons = *GetWeapons();
    if ( xWeapons.GetHeldItemType() == TOVAK_ITEM_EMPTYHANDS )
    {
        // If an item has left his hands, he gets the weapon that was chosen before. If it was a
        // weapon, he gets the best one with ammunition, and the chosen one only when there is
        // none.
        const Tovak_Item_Type eBest = Inventory_IsItem( eHeldBefore ) ? TOVAK_ITEM_NULL : xWeapons.FindBestWeaponWithAmmo();
        m_fSwitchDelay = INVENTORY_DELAY;
        xWeapons.SelectItem( eBest != TOVAK_ITEM_NULL ? eBest : GetChosen( TOVAK_PTR_WEAPON ), false );
    }

    // A queued item is taken once its time hasn't run out, nothing is equipped, and it is there in
    // his inventory. The exchange empties the queue, so it is taken only once.
    if ( m_ePendingType != TOVAK_ITEM_NULL && m_fPendingTime > 0.0f && xWeapons.GetEquippedType() == TOVAK_ITEM_EMPTYHANDS &&
         xWeapons.GetNumber( m_ePendingType ) > 0 )
        TakeAtOnce( std::exchange( m_ePendingType, TOVAK_ITEM_NULL ) );
}

// ---- Events ----

void Tovak_Inventory_Mode::OpenMenu()
{
    if ( m_bMenuOpen )
        return;

    // Close has the sound through HideMenu, so only the other branch plays it. ShowMenu comes last
    // because Close clears the flag that it sets.
    if ( m_bArmed )
        Close();
    else
        Inventory_PlaySound( INVENTORY_SOUND_MENU );
    ShowMenu();
}

void Tovak_Inventory_Mode::ShowMenu()
{
    m_bMenuOpen = true;
    m_bArmed = false;
}

void Tovak_Inventory_Mode::HideMenu()
{
    if ( IsOpen() )
        Inventory_PlaySound( INVENTORY_SOUND_MENU );
    m_bMenuOpen = m_bArmed = false;
}

void Tovak_Inventory_Mode::Arm()
{
    // Close may just have moved the item pointer. Without this note NoteChangedItems would take
    // that for a change in the next frame and close what was armed.
    if ( !m_bArmed && GetWeapons() )
        m_eArmedType = GetChosen( TOVAK_PTR_ITEM );
    m_bMenuOpen = false;
    m_bArmed = true;
}

void Tovak_Inventory_Mode::Close( bool bRearm )
{
    HideMenu();
    Tovak_Weapon_System_Client* const pxWeapons = GetWeapons();
    if ( !pxWeapons )
        return;

    const Tovak_Item_Type eEquipped = pxWeapons->GetEquippedType();
    if ( bRearm && Inventory_IsItem( eEquipped ) && pxWeapons->GetNumber( eEquipped ) > 0 )
    {
        // The item in his hands becomes the chosen one, since the menu may have moved the choice
        // to another.
        pxWeapons->SetPointerSlot( TOVAK_LIST_ITEMS, eEquipped );
        return Arm();
    }

    const Tovak_Item_Type eHeld = pxWeapons->GetHeldItemType();
    if ( !m_pxOwner->IsAlive() || !Inventory_IsItem( eHeld ) )
        return;

    m_fSwitchDelay = !m_pxOwner->IsDirectorActionPending()  ? INVENTORY_DELAY
                     : eHeld == TOVAK_ITEM_TRIPWIRE_GRENADE ? INVENTORY_DELAY_LAYING_WIRE
                                                            : INVENTORY_DELAY_PLANTING;
    pxWeapons->SelectItem( GetChosen( TOVAK_PTR_WEAPON ), false );
    // Set here as well, since Update can return before it reaches UpdateHands, as it does in first
    // person.
    pxWeapons->m_bHoldEquipped = true;
}

void Tovak_Inventory_Mode::SelectWeapon( Tovak_Item_Type eType )
{
    GetWeapons()->SelectItem( eType, false );
    m_pxOwner->OnItemChosen();
}

void Tovak_Inventory_Mode::TakeAtOnce( Tovak_Item_Type eType )
{
    if ( !GetWeapons() || GetWeapons()->GetNumber( eType ) == 0 )
        return;

    // Must be done before SelectItem, while the former weapon is still the equipped one.
    if ( Tovak_Weapon* const pxFormer = GetWeapons()->GetEquippedWeapon() )
        pxFormer->SetSlung();
    GetWeapons()->SelectItem( eType, true );
    ReadyItem( eType );
}

void Tovak_Inventory_Mode::ReadyItem( Tovak_Item_Type eType )
{
    Tovak_Weapon* const pxWeapon = GetWeapons() ? GetWeapons()->GetEquippedWeapon() : nullptr;
    if ( pxWeapon && pxWeapon->GetType() == eType && pxWeapon->IsSlung() )
        pxWeapon->ResetState();
    // Set even if the weapon isn't in his hands yet; UpdateReadying drops it at its next call when
    // another type is equipped.
    m_eReadyingType = eType;
    m_fReadyingTime = INVENTORY_READYING_TIME;
}

void Tovak_Inventory_Mode::QueueEquip( Tovak_Item_Type eType )
{
    m_ePendingType = eType;
    m_fPendingTime = INVENTORY_PENDING_TIME;
}

void Tovak_Inventory_Mode::PutAway()
{
    // Otherwise FillEmptyHands could put the queued item into the hands that have just been
    // emptied.
    m_ePendingType = TOVAK_ITEM_NULL;
    if ( GetWeapons() )
        GetWeapons()->DropItemsToEmptyHands();
}

void Tovak_Inventory_Mode::RestoreHeld()
{
    m_ePendingType = TOVAK_ITEM_NULL;
    if ( !GetWeapons() )
        return;

    // Binoculars give way to what the optics have remembered, and empty hands get the chosen
    // weapon. Anything else he holds stays.
    const Tovak_Item_Type eHeld = GetWeapons()->GetHeldItemType();
    if ( eHeld == TOVAK_ITEM_BINOCULARS )
        GetWeapons()->SelectItem( m_pxOwner->GetOptics().m_eItemToRestore, false );
    else if ( eHeld == TOVAK_ITEM_NULL || eHeld == TOVAK_ITEM_EMPTYHANDS )
        GetWeapons()->SelectItem( GetChosen( TOVAK_PTR_WEAPON ), false );
}

// ---- Questions ----

bool Tovak_Inventory_Mode::IsArmable( Tovak_Item_Type eType )
{
    return Tovak_Inventory::IsPlantable( eType ) || eType == TOVAK_ITEM_ROCK || eType == TOVAK_ITEM_HELMET;
}

Tovak_Weapon_System_Client* Tovak_Inventory_Mode::GetWeapons() const
{
    return m_pxOwner->GetWeaponSystem();
}

// Callers must have tested GetWeapons for null, because this follows the pointer without asking.
Tovak_Item_Type Tovak_Inventory_Mode::GetChosen( Tovak_Inventory_Ptr ePointer ) const
{
    return GetWeapons()->GetInventory().GetPointerItemType( ePointer );
}
