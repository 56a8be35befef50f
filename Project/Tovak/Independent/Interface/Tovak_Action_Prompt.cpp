/*
 * Holds the server's newest offer and turns it into lines on the screen and into requests.
 * HandleOffer stores an offer, which stays in m_xOffer until another replaces it. HudPass then
 * stacks the lines downwards from m_fTop, with DrawLine moving m_fNextLine on, and reads two keys
 * afterwards. A request carries just the time stamp and the class of the offer, so m_xOffer has to
 * be the offer that the texts describe.
 */
#include "Interface/Tovak_Action_Prompt.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Human.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Game/Tovak_ProfileData.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Interface/Tovak_TextOverWorld.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Mireo_Font_System.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

#include <utility>

namespace
{
// Numbers of localised texts. Where a line names a key and an item, the key phrase is passed
// first, so the text has to take its arguments in that order.
enum PromptText
{
    PROMPT_ROUNDS = 794,
    PROMPT_ONE_ROUND = 795,
    PROMPT_SWAP_BY_TAP = 813,
    PROMPT_PLANT = 818,
    PROMPT_SET_FUSE = 819,
    PROMPT_USE = 820,
    PROMPT_TAKE_OUT = 821,
    PROMPT_PLANT_HERE = 822,
    PROMPT_KEEP_FOR_OBJECTIVE = 823,
    PROMPT_BACK_TO_MENU = 824,
    PROMPT_GIVE_UP = 826,
    PROMPT_OBJECTIVE = 827
};

// Read with GetPcText, not from the table that the numbers above belong to.
constexpr int PROMPT_PC_TEXT_THROW = 12;

// As stored in the profile. GetHintLevel checks the value against the first and the last of these,
// so a new level belongs between them.
enum PromptHints
{
    PROMPT_HINTS_ALL,
    PROMPT_HINTS_SOME,
    PROMPT_HINTS_NONE
};

constexpr float PROMPT_HOLD_SECONDS = 0.5f;
// In this language the fuse line gets its two keys in the opposite order.
constexpr unsigned int PROMPT_LANGUAGE_WITH_KEYS_SWAPPED = 3;

constexpr int PROMPT_FORMAT = MIREO_TEXTFORMAT_WORDWRAP | MIREO_TEXTFORMAT_VIEWPORT | MIREO_TEXTFORMAT_RECTANGLE;
constexpr float PROMPT_TEXT_SIZE = 0.5f;
constexpr float PROMPT_LINE_SPACING = 1.2f;
constexpr float PROMPT_SHADOW_OFFSET = 0.0009f; // of the screen, at a scale of 1
constexpr uint32_t PROMPT_COLOUR = 0xFFFFFFFF;
constexpr uint32_t PROMPT_SHADOW_COLOUR = 0xFF000000;

// A missing text is reported and replaced by a blank, so Format gets no null. The blank also keeps
// the result from being empty, which DrawOffer would take for a text not built yet and build again
// in each frame.
template <class... Args> void Prompt_Format( std::span<Mireo_UnicodeChar> awcText, int iTextID, Args&&... axArguments )
{
    const Mireo_UnicodeChar* const wszFormat = Mireo_LocalisedText::GetText( iTextID );
    Mireo_String::Format( awcText, MIREO_VERIFY( wszFormat, "NULL action string" ) ? wszFormat : u" ", axArguments... );
}

const Mireo_UnicodeChar* Prompt_Describe( Tovak_Item_Type eType )
{
    return Tovak_Inventory::GetItemDescription( eType );
}

bool Prompt_IsSwap( Tovak_Action_Type eType )
{
    return Tovak_Action_Info::Get( eType ).m_eKind == Tovak_Action_Info::KIND_SWAP;
}

// These give up what is in his hands, the other swaps what he carries slung. RequestItemAction
// needs a different call for each.
bool Prompt_IsSwapOfHeld( Tovak_Action_Type eType )
{
    return eType == TovakAction_SwapHeldForPickup || eType == TovakAction_SwapHeldWithBody;
}
}

// Emptying a text is enough to have it built again, whatever key m_aiKeysInTexts still notes for
// it.
void Tovak_Action_Prompt::Reset()
{
    m_xOffer = {};
    m_axTexts = {};
    m_fActionKeyTimer = m_fItemKeyTimer = 0.0f;
    m_bRequested = false;
}

// An outdated offer returns true as well, since the message was of this kind and is dealt with.
// False is for a null, a different or an unreadable message.
bool Tovak_Action_Prompt::HandleOffer( const Mireo_Message* pxMessage )
{
    Tovak_Action_Offer xOffer;
    if ( !pxMessage || pxMessage->GetMsgID() != TOVAK_MSG_ACTION_OFFER || !pxMessage->Read( xOffer ) )
        return false;
    // Keeps a late message from undoing a newer one: with 12.0 stored, an offer of 11.8 is
    // dropped, but another of 12.0 is taken.
    if ( xOffer.m_fTimestamp < m_xOffer.m_fTimestamp )
        return true;

    // The wording of a swap depends on whether a search is offered too.
    if ( !xOffer.IsSameAs( m_xOffer ) )
        m_axTexts = {};
    // Stored even where the texts can stay, because SendRequest answers with this time stamp and
    // the server remembers just its latest offers.
    m_xOffer = xOffer;
    return true;
}

// The keys work even when Draw shows nothing: the hint level hides the lines, not the actions.
void Tovak_Action_Prompt::HudPass()
{
    Draw();
    HandleKeys();
}

// ---- Drawing ----

void Tovak_Action_Prompt::Draw()
{
    // Set before the early return, so that GetNextLine gives the top when nothing is drawn.
    m_fNextLine = m_fTop;
    // The helpers below use the weapon system without a test of their own, so this check has to
    // stay ahead of them.
    if ( Tovak_Game_Core::IsPaused() || GetHintLevel() == PROMPT_HINTS_NONE || !m_xOwner.GetWeaponSystem() )
        return;

    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    // Comes before IsAllowed is asked, so the objective stays on the screen while, say, a wound
    // bars him from acting.
    DrawObjective();
    if ( IsLayingWire() )
        DrawText( PROMPT_GIVE_UP, GetKeyPhrase( TOVAK_ACTION_USE, false ).data() );

    // While he lays a wire the first question fails and the second succeeds, which leaves him the
    // key for the stake as the one further line.
    if ( !IsAllowed( false ) )
    {
        if ( IsAllowed( true ) )
            DrawPlantKey();
        return;
    }

    DrawPlacing();
    DrawFuseKeys();
    DrawPlantKey();
    DrawUseKey();
    // Item and Special can both show a line. They share one key, and a tap or a hold tells them
    // apart.
    for ( const Tovak_Action_Class eClass : { TovakActionClass_Action, TovakActionClass_Item, TovakActionClass_Special } )
        DrawOffer( eClass );
}

// The one that the compass points to.
void Tovak_Action_Prompt::DrawObjective()
{
    if ( m_xOwner.m_iObjectiveMarker == Tovak_PlayerEntity::NO_OBJECTIVE_MARKER || m_xOwner.IsInFirstPersonMode() ||
         Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance )
        return;

    // The number shown is the place among the visible objectives, from 1. With the second of three
    // hidden and the third marked, it is 2.
    int iCount = 0, iMarked = 0;
    for ( int iObjective = 0; iObjective < Tovak_Mission_Data::GetNumberOfObjectives(); ++iObjective )
    {
        const Tovak_Mission_Goal* const pxGoal = Tovak_Mission_Data::GetObjective( iObjective )->m_pxGoal;
        if ( pxGoal->m_eKind != TOVAK_GOAL_OBJECTIVE || !pxGoal->IsVisible() )
            continue;
        ++iCount;
        // No break here: if several goals matched, the last would count. iMarked stays 0 when none
        // does, and then no line is drawn.
        if ( pxGoal->m_bMarkerShown && pxGoal->m_iOrder == m_xOwner.m_iObjectiveMarker )
            iMarked = iCount;
    }
    if ( iMarked != 0 )
        DrawText( PROMPT_OBJECTIVE, iMarked );
}

void Tovak_Action_Prompt::DrawPlacing()
{
    const Tovak_Weapon_System& xWeapons = *m_xOwner.GetWeaponSystem();
    // Being at the right place wins over the reminder to keep the explosive, so just one of the
    // two texts appears.
    const bool bHere = m_xOwner.CanPlantAtObjective();
    if ( !m_xOwner.IsInSpecialState() && ( bHere || xWeapons.IsExplosiveNeededForObjective() ) )
        DrawText( bHere ? PROMPT_PLANT_HERE : PROMPT_KEEP_FOR_OBJECTIVE, Prompt_Describe( xWeapons.GetHeldItemType() ) );
}

void Tovak_Action_Prompt::DrawFuseKeys()
{
    if ( !m_xOwner.GetInventoryMode().IsArmed() || m_xOwner.GetWeaponSystem()->GetHeldItemType() != TOVAK_ITEM_BOMB )
        return;

    // Kept in a local because both calls below point into it. This key comes as a whole phrase and
    // the other as a bare name, so the two are not interchangeable in the text.
    const Text xLess = GetKeyPhrase( TOVAK_ACTION_LEAN_LEFT, false );
    const Mireo_UnicodeChar* const wszMore =
        Tovak_PlayerKeyConfig::GetKeyName( m_xOwner.GetKey( TOVAK_ACTION_LEAN_RIGHT ), true );
    if ( Mireo_LocalisedText::GetLanguage() == PROMPT_LANGUAGE_WITH_KEYS_SWAPPED )
        DrawText( PROMPT_SET_FUSE, wszMore, xLess.data() );
    else
        DrawText( PROMPT_SET_FUSE, xLess.data(), wszMore );
    DrawText( PROMPT_BACK_TO_MENU, GetKeyPhrase( TOVAK_ACTION_INVENTORY, false ).data() );
}

void Tovak_Action_Prompt::DrawPlantKey()
{
    const Tovak_Weapon_System& xWeapons = *m_xOwner.GetWeaponSystem();
    Tovak_Item_Type eType = xWeapons.GetHeldItemType();
    // While the wire is being laid, the next thing to place is the stake. During another pending
    // director action the grenade counts as no item at all.
    if ( eType == TOVAK_ITEM_TRIPWIRE_GRENADE && m_xOwner.IsDirectorActionPending() )
        eType = IsLayingWire() ? TOVAK_ITEM_STAKE : TOVAK_ITEM_NULL;

    // An explosive that an objective needs gets no plant line elsewhere; DrawPlacing tells him to
    // keep it instead.
    if ( m_xOwner.GetInventoryMode().IsArmed() && !m_xOwner.IsInSpecialState() &&
         ( Tovak_Inventory::IsPlantable( eType ) || eType == TOVAK_ITEM_STAKE ) &&
         ( !xWeapons.IsExplosiveNeededForObjective() || m_xOwner.CanPlantAtObjective() ) )
        DrawText( PROMPT_PLANT, GetKeyPhrase( TOVAK_ACTION_USE_ITEM, true ).data(), Prompt_Describe( eType ) );
}

// For the item that is chosen in the menu, or the stone that he has taken from it.
void Tovak_Action_Prompt::DrawUseKey()
{
    const Tovak_Inventory_Mode& xMode = m_xOwner.GetInventoryMode();
    const Tovak_Inventory& xInventory = m_xOwner.GetWeaponSystem()->GetInventory();
    const Tovak_Inventory_Item* const pxItem = xInventory.GetPointer( TOVAK_PTR_ITEM );
    // A chosen type of which he has none left counts as no choice. This is the one hint that needs
    // the fullest level.
    if ( GetHintLevel() != PROMPT_HINTS_ALL || !xMode.IsOpen() || !pxItem || xInventory.GetNumber( pxItem->GetType() ) == 0 )
        return;

    const Tovak_Item_Type eType = pxItem->GetType();
    const auto fnDraw = [&]( int iTextID, Tovak_Action eAction ) {
        DrawText( iTextID, GetKeyPhrase( eAction, false ).data(), Prompt_Describe( eType ) );
    };
    // The first case that fits wins. A healing item at full health falls through to the others.
    // The stone is named apart because it may be taken out even without an attachment model.
    if ( pxItem->IsHealingItem() && m_xOwner.GetHealth() < Tovak_PlayerEntity::FULL_HEALTH )
        fnDraw( PROMPT_USE, TOVAK_ACTION_USE_ITEM );
    else if ( xMode.IsMenuOpen() && Tovak_Inventory_Mode::IsArmable( eType ) &&
              ( pxItem->HasAttachmentModel() || eType == TOVAK_ITEM_ROCK ) )
        fnDraw( PROMPT_TAKE_OUT, TOVAK_ACTION_USE_ITEM );
    else if ( xMode.IsArmed() && eType == TOVAK_ITEM_ROCK )
        DrawThrowKeys( eType );
}

// One winds it up, and the other lets it fly.
void Tovak_Action_Prompt::DrawThrowKeys( Tovak_Item_Type eType )
{
    Text xText;
    // DrawText can't be used, as the format comes from the other table. The key phrase is a
    // temporary, and its pointer holds until the end of this statement, which is long enough for
    // Format.
    Mireo_String::Format(
        xText, Tovak_Platform_Core::GetPcText( PROMPT_PC_TEXT_THROW ), GetKeyPhrase( TOVAK_ACTION_FIRE, true ).data(),
        Tovak_PlayerKeyConfig::GetKeyName( m_xOwner.GetKey( TOVAK_ACTION_POWER_THROW ), true ), Prompt_Describe( eType ) );
    DrawLine( xText.data() );
}

void Tovak_Action_Prompt::DrawOffer( Tovak_Action_Class eClass )
{
    // An impossible swap loses its line but stays in the offer, so the line returns once he can do
    // it again.
    if ( !IsOffered( eClass ) || ( eClass == TovakActionClass_Item && !IsItemActionPossible() ) )
        return;

    // He may have bound another key meanwhile.
    const int iKey = m_xOwner.GetKey( eClass == TovakActionClass_Action ? TOVAK_ACTION_USE : TOVAK_ACTION_TAKE_ITEM );
    // The exchange has to come first. Behind the test for an empty text it would be skipped on the
    // first build, the old key would stay noted, and the text would be built again in the next
    // frame.
    if ( std::exchange( m_aiKeysInTexts[eClass], iKey ) != iKey || m_axTexts[eClass][0] == 0 )
        BuildText( eClass );
    DrawLine( m_axTexts[eClass].data() );
}

void Tovak_Action_Prompt::BuildText( Tovak_Action_Class eClass )
{
    const Tovak_Action_Type eType = m_xOffer.m_aeTypes[eClass];
    const Tovak_Action_Info& xInfo = Tovak_Action_Info::Get( eType );
    // When a search is offered too, a hold of the key goes to the search, so the swap is worded
    // for a tap. RequestItemAction accepts the tap under the same condition.
    const bool bSwapByTap = Prompt_IsSwap( eType ) && IsOffered( TovakActionClass_Special );
    const Text xKey = GetKeyPhrase( eClass == TovakActionClass_Action ? TOVAK_ACTION_USE : TOVAK_ACTION_TAKE_ITEM,
                                    xInfo.m_bHold && !bSwapByTap );

    Text& xText = m_axTexts[eClass];
    // A swap names what he gives up before what he gets. A text for another action gets fewer
    // arguments and must not ask for more.
    if ( Prompt_IsSwap( eType ) )
        Prompt_Format( xText, bSwapByTap ? PROMPT_SWAP_BY_TAP : xInfo.m_iTextID, xKey.data(),
                       Prompt_Describe( m_xOffer.m_eOtherItem ), Prompt_Describe( m_xOffer.m_eItem ) );
    else if ( eType == TovakAction_PickUp || eType == TovakAction_TakeAmmo )
        Prompt_Format( xText, xInfo.m_iTextID, xKey.data(), Prompt_Describe( m_xOffer.m_eItem ) );
    else
        Prompt_Format( xText, xInfo.m_iTextID, xKey.data() );

    // TakeAmmo is left out, since its item is the ammunition and not a gun. An amount of 1 has its
    // own text, while 0 uses the plural one.
    if ( ( Prompt_IsSwap( eType ) || eType == TovakAction_PickUp ) && Tovak_Inventory::IsFirearm( m_xOffer.m_eItem ) )
    {
        // A copy, because Format would otherwise read from the buffer that it is writing.
        const Text xOffered = xText;
        Text xRounds;
        Prompt_Format( xRounds, m_xOffer.m_usAmount == 1 ? PROMPT_ONE_ROUND : PROMPT_ROUNDS, m_xOffer.m_usAmount );
        Mireo_String::Format( xText, u"%s %s", xOffered.data(), xRounds.data() );
    }
}

template <class... Args> void Tovak_Action_Prompt::DrawText( int iTextID, Args&&... axArguments )
{
    Text xText;
    Prompt_Format( xText, iTextID, axArguments... );
    DrawLine( xText.data() );
}

void Tovak_Action_Prompt::DrawLine( const Mireo_UnicodeChar* wszText )
{
    // At a world text scale of 1 this gives 0.5, and the shadow is then shifted by 0.0009 / 0.5 =
    // 0.0018.
    const float fScale = PROMPT_TEXT_SIZE * Tovak_GetTextOverWorldScale();
    const auto fnDraw = [&]( float fOffset, uint32_t uColour ) {
        // The width sets where a line wraps. The height is a whole screen, so that it doesn't
        // limit a long text.
        const Mireo_ScreenRectangle xArea = { m_fLeft + fOffset, m_fNextLine + fOffset, m_fRight + 2.0f * fOffset,
                                              m_fNextLine + 1.0f + 2.0f * fOffset };
        Mireo_Font_System::DrawTextInRectangle( wszText, &xArea, 0.0f, 0.0f, PROMPT_LINE_SPACING, fScale, uColour,
                                                PROMPT_FORMAT );
    };
    // The shadow goes first so that the text covers it.
    fnDraw( PROMPT_SHADOW_OFFSET / fScale, PROMPT_SHADOW_COLOUR );
    fnDraw( 0.0f, PROMPT_COLOUR );
    // Taken after the unshifted draw. In the other order the next line would start from the end of
    // the shadow, and the lines would creep apart.
    m_fNextLine = Mireo_Font_System::s_fTextEndY;
}

// ---- Keys ----

void Tovak_Action_Prompt::HandleKeys()
{
    // Cleared on each pass, before any return, so HasRequested speaks of the latest pass alone.
    m_bRequested = false;
    if ( !Tovak_Platform_Core::IsInputAllowed() )
    {
        // Or a key that was down when the chat line opened would count as tapped when it closes.
        m_fActionKeyTimer = m_fItemKeyTimer = 0.0f;
        return;
    }

    bool bActionKey, bActionHeld, bItemKey, bItemHeld;
    // Both timers follow their keys before IsAllowed is asked, so they don't go stale while
    // actions are barred.
    Tovak_Platform_Core::UpdateTapOrHold( m_fActionKeyTimer, m_xOwner.GetKey( TOVAK_ACTION_USE ), bActionKey, bActionHeld,
                                          PROMPT_HOLD_SECONDS );
    Tovak_Platform_Core::UpdateTapOrHold( m_fItemKeyTimer, m_xOwner.GetKey( TOVAK_ACTION_TAKE_ITEM ), bItemKey, bItemHeld,
                                          PROMPT_HOLD_SECONDS );
    if ( !IsAllowed( false ) || !m_xOwner.GetWeaponSystem() )
        return;

    // Firing ends a search as well, so that he needn't find the use key first.
    const bool bStopsToFire =
        m_xOffer.m_aeTypes[TovakActionClass_Action] == TovakAction_StopSearching && m_xOwner.IsHeld( TOVAK_ACTION_FIRE );
    // At most one branch runs in a pass, and the order settles conflicts. A hold of the item key
    // searches if it can, and otherwise takes the item. A wish made with busy hands is tried again
    // on later passes, if the same item is still offered. Only a hold that has found no other use
    // puts away what he holds, and not a scoped rifle.
    if ( IsOffered( TovakActionClass_Action ) && ( bActionKey || bStopsToFire ) )
        SendRequest( TovakActionClass_Action, bActionHeld );
    else if ( IsOffered( TovakActionClass_Special ) && bItemHeld )
        SendRequest( TovakActionClass_Special, true );
    else if ( IsOffered( TovakActionClass_Item ) && bItemKey )
        RequestItemAction( bItemHeld );
    else if ( m_xOwner.m_xWish.Is( TOVAK_ACTION_TAKE_ITEM ) && m_xOffer.m_eItem == m_eWishedItem && IsItemActionPossible() )
        RequestItemAction( true );
    else if ( bItemHeld && !Tovak_Inventory::IsScopedRifle( m_xOwner.GetWeaponSystem()->GetEquippedType() ) )
        m_xOwner.PutAwayHeldItem();
}

// A swap needs a hold, unless the hold searches. He gives his own up here; the server waits for that.
void Tovak_Action_Prompt::RequestItemAction( bool bHeld )
{
    const Tovak_Action_Type eType = m_xOffer.m_aeTypes[TovakActionClass_Item];
    if ( Prompt_IsSwap( eType ) && !bHeld && !IsOffered( TovakActionClass_Special ) )
        return;
    // Noting the item keeps the wish from being spent on something else that is offered later.
    // HandleKeys repeats it as a hold, so it passes the test above.
    if ( !IsItemActionPossible() )
    {
        m_eWishedItem = m_xOffer.m_eItem;
        return m_xOwner.m_xWish.Make( TOVAK_ACTION_TAKE_ITEM );
    }

    // Ended before the request goes out, or HandleKeys could send it again on the next pass.
    m_xOwner.m_xWish.End();
    if ( Prompt_IsSwapOfHeld( eType ) )
        m_xOwner.PutAwayHeldItemAndQueue( m_xOffer.m_eItem );
    else if ( Prompt_IsSwap( eType ) )
        m_xOwner.DropSlungWeapon( m_xOffer.m_eOtherItem );
    SendRequest( TovakActionClass_Item, bHeld );
}

void Tovak_Action_Prompt::SendRequest( Tovak_Action_Class eClass, bool bHeld )
{
    // The item and the target are not sent: the server looks them up in its own copy of the offer
    // with this time stamp.
    Mireo_Message* const pxMessage =
        Mireo_Network::CreateMessage( TOVAK_MSG_ACTION_REQUEST, Tovak_Action_Request{ m_xOffer.m_fTimestamp, eClass, bHeld } );
    if ( !MIREO_VERIFY( pxMessage, "No message allocated" ) )
        return;

    const Tovak_Action_Type eType = m_xOffer.m_aeTypes[eClass];
    const Tovak_Action_Info::Kind eKind = Tovak_Action_Info::Get( eType ).m_eKind;
    // Stopping a search is a detach too, but it doesn't count as needing his hands.
    m_bRequested = eKind == Tovak_Action_Info::KIND_ATTACH || eKind == Tovak_Action_Info::KIND_SEARCH_BODY ||
                   ( eKind == Tovak_Action_Info::KIND_DETACH && eType != TovakAction_StopSearching );

    Mireo_Network::SendReliably( pxMessage, m_xOwner.GetGuid(), m_xOwner.GetGuid() );
}

// ---- Questions ----

bool Tovak_Action_Prompt::IsAllowed( bool bHeldItemOnly ) const
{
    if ( Tovak_Game_Core::IsPaused() || Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance || !m_xOwner.IsAlive() ||
         m_xOwner.IsInFirstPersonMode() )
        return false;

    const Tovak_ClientEntity_Player* const pxBody = m_xOwner.GetClientEntity();
    if ( pxBody && ( pxBody->IsHidden() || pxBody->IsWounded() ) )
        return false;
    // While he lays a wire the answer is bHeldItemOnly itself; otherwise the parameter has no
    // effect, and a pending director action forbids everything. A player without a body gets this
    // second answer.
    return pxBody && pxBody->HasAnimFlag( TovakHuman_LayingWire ) ? bHeldItemOnly : !m_xOwner.IsDirectorActionPending();
}

bool Tovak_Action_Prompt::IsLayingWire() const
{
    const Tovak_ClientEntity_Player* const pxBody = m_xOwner.GetClientEntity();
    // Stricter than the test in IsAllowed, which goes by the animation flag alone.
    return m_xOwner.IsDirectorActionPending() && pxBody && pxBody->HasAnimFlag( TovakHuman_LayingWire );
}

// What a swap gives up may have moved since it was offered.
bool Tovak_Action_Prompt::IsItemActionPossible() const
{
    const Tovak_Action_Type eType = m_xOffer.m_aeTypes[TovakActionClass_Item];
    if ( !Prompt_IsSwap( eType ) )
        return true;

    // Not tested for null: Draw and HandleKeys return before this when there is no weapon system.
    const Tovak_Weapon_System& xWeapons = *m_xOwner.GetWeaponSystem();
    const Tovak_Item_Type eOwn = m_xOffer.m_eOtherItem;
    if ( !Tovak_Inventory::IsTwoHandedItem( eOwn ) || m_xOwner.IsBusy() )
        return false;
    // The item must still be in his hands. If he has switched to another since the offer, the swap
    // waits for a new offer or for him to switch back.
    if ( Prompt_IsSwapOfHeld( eType ) )
        return xWeapons.GetEquippedType() == eOwn && xWeapons.CanPutDownEquipped();
    // The reverse case: he must still have the item, but not in his hands, or it would no longer
    // be the slung one.
    return xWeapons.GetEquippedType() != eOwn && xWeapons.GetNumber( eOwn ) > 0;
}

int Tovak_Action_Prompt::GetHintLevel() const
{
    const Tovak_ProfileData* const pxProfile = m_xOwner.GetProfile();
    // A missing profile is accepted quietly and a level out of range is reported. Both give the
    // middle level, which drops just the line of DrawUseKey.
    if ( !pxProfile || !MIREO_VERIFY( pxProfile->m_iHintLevel >= PROMPT_HINTS_ALL && pxProfile->m_iHintLevel <= PROMPT_HINTS_NONE,
                                      "Invalid hint level" ) )
        return PROMPT_HINTS_SOME;
    return pxProfile->m_iHintLevel;
}

// Returned by value, so a caller that needs the pointer beyond one statement has to keep the
// array.
Tovak_Action_Prompt::Text Tovak_Action_Prompt::GetKeyPhrase( Tovak_Action eAction, bool bHold ) const
{
    const int iKey = m_xOwner.GetKey( eAction );
    Text xPhrase;
    Prompt_Format( xPhrase, Tovak_PlayerKeyConfig::GetPromptFormat( iKey, bHold ),
                   Tovak_PlayerKeyConfig::GetKeyName( iKey, true ) );
    return xPhrase;
}
