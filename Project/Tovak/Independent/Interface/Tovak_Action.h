#pragma once

// What a player can do where he stands: at most one action of each class. The server offers them, and his machine answers.

#include "Core/Mireo_Types.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>

class Mireo_RecordCursor;

enum Tovak_Action_Class
{
    TovakActionClass_Action, // on the action key
    TovakActionClass_Item,   // both on the item key
    TovakActionClass_Special,
    TovakActionClass_Count
};

// Sent to peers. Directors answer with those of the first class.
enum Tovak_Action_Type : uint8_t
{
    TovakAction_None,

    TovakAction_PickUpCorpse,
    TovakAction_DropCorpse,
    TovakAction_PickUpWounded,
    TovakAction_DropWounded,
    TovakAction_OrderHostageToFollow,
    TovakAction_OrderHostageToWait,
    TovakAction_OrderFriendToFollow,
    TovakAction_OrderFriendToWait,
    TovakAction_Mount,
    TovakAction_Dismount,
    TovakAction_Disarm,
    TovakAction_StopDisarming,
    TovakAction_Resuscitate,
    TovakAction_StopResuscitating,
    TovakAction_StopSearching,

    TovakAction_PickUp,
    TovakAction_SwapHeldForPickup,
    TovakAction_TakeFromBody,
    TovakAction_SwapHeldWithBody,
    TovakAction_SwapSlungForPickup,
    TovakAction_SwapSlungWithBody,
    TovakAction_TakeAmmo,

    TovakAction_SearchBody,

    TovakAction_Count
};

struct Tovak_Action_Info
{
    // What the server does about it.
    enum Kind : uint8_t
    {
        KIND_NULL,
        KIND_ATTACH,
        KIND_DETACH,
        KIND_ORDER,
        KIND_PICK_UP,
        KIND_SWAP,
        KIND_TAKE_FROM_BODY,
        KIND_TAKE_AMMO,
        KIND_SEARCH_BODY
    };

    static const Tovak_Action_Info& Get( Tovak_Action_Type eType );

    Kind m_eKind;
    int m_iTextID; // of its prompt; -1 for none
    bool m_bHold;  // the prompt asks to hold the key
};

// The record of TOVAK_MSG_ACTION_OFFER. The targets stay on the server.
struct Tovak_Action_Offer
{
    void Fields( Mireo_RecordCursor& xRecord ); // fails the cursor for an unknown type

    bool IsEmpty() const { return m_aeTypes == decltype( m_aeTypes ){}; }
    bool IsSameInClass( const Tovak_Action_Offer& xOther, Tovak_Action_Class eClass ) const;
    bool IsSameAs( const Tovak_Action_Offer& xOther ) const; // but for the time

    float m_fTimestamp = 0.0f; // on the server's clock; it names the offer
    std::array<Tovak_Action_Type, TovakActionClass_Count> m_aeTypes = {};
    std::array<uint32_t, TovakActionClass_Count> m_auTargets = { MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED,
                                                                 MIREO_GUID_UNREGISTERED };

    // Of the item action.
    Tovak_Item_Type m_eItem = TOVAK_ITEM_NULL;
    Tovak_Item_Type m_eOtherItem = TOVAK_ITEM_NULL; // what a swap gives up
    uint16_t m_usAmount = 0;                        // the rounds in an offered firearm
};

// The record of TOVAK_MSG_ACTION_REQUEST.
struct Tovak_Action_Request
{
    void Fields( Mireo_RecordCursor& xRecord );

    float m_fTimestamp = 0.0f; // the offer's, exactly
    Tovak_Action_Class m_eClass = TovakActionClass_Item;
    bool m_bHeld = false; // the key; else it was tapped
};
