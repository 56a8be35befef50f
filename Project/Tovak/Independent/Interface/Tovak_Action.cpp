/*
 * Describes the action types and converts offers and requests to and from their network records.
 * Each Fields method serves both directions, so reader and writer share one layout, and the checks
 * at its end guard what arrives. The comparisons tell whether an offer has really changed, leaving
 * its time aside.
 */
#include "Interface/Tovak_Action.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

const Tovak_Action_Info& Tovak_Action_Info::Get( Tovak_Action_Type eType )
{
    // clang-format off
    static constexpr Tovak_Action_Info s_axInfos[] =
    { //  kind                 text  hold
        { KIND_NULL,             -1, false }, // None
        { KIND_ATTACH,          797, false }, // PickUpCorpse
        { KIND_DETACH,          799, false }, // DropCorpse
        { KIND_ATTACH,          798, false }, // PickUpWounded
        { KIND_DETACH,          800, false }, // DropWounded
        { KIND_ORDER,           801, false }, // OrderHostageToFollow
        { KIND_ORDER,           802, false }, // OrderHostageToWait
        { KIND_ORDER,           803, false }, // OrderFriendToFollow
        { KIND_ORDER,           804, false }, // OrderFriendToWait
        { KIND_ATTACH,          805, false }, // Mount
        { KIND_DETACH,          806, false }, // Dismount
        { KIND_ATTACH,          807, false }, // Disarm
        { KIND_DETACH,          808, false }, // StopDisarming
        { KIND_ATTACH,          809, false }, // Resuscitate
        { KIND_DETACH,          810, false }, // StopResuscitating
        { KIND_DETACH,          811, false }, // StopSearching
        { KIND_PICK_UP,         812, false }, // PickUp
        { KIND_SWAP,            814, true  }, // SwapHeldForPickup
        { KIND_TAKE_FROM_BODY,  815, false }, // TakeFromBody
        { KIND_SWAP,            814, true  }, // SwapHeldWithBody
        { KIND_SWAP,            814, true  }, // SwapSlungForPickup
        { KIND_SWAP,            814, true  }, // SwapSlungWithBody
        { KIND_TAKE_AMMO,       812, false }, // TakeAmmo
        { KIND_SEARCH_BODY,     816, true  }, // SearchBody
    };
    // clang-format on
    static_assert( std::size( s_axInfos ) == TovakAction_Count, "one row per type, in enum order" );

    // A type out of range gets the row of the null action, so callers always have a valid
    // reference.
    return s_axInfos[MIREO_VERIFY( eType < TovakAction_Count, "Invalid action type" ) ? eType : TovakAction_None];
}

void Tovak_Action_Offer::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fTimestamp, m_usAmount, m_aeTypes );
    // The enum goes out as a single byte, so the item types must stay below 256. With the skip the
    // record comes to 12 bytes: 4 for the time, 2 for the amount, 3 for the types, 2 for the items
    // and 1 unused.
    xRecord.FieldAs<uint8_t>( m_eItem );
    xRecord.FieldAs<uint8_t>( m_eOtherItem );
    xRecord.Skip( 1 );

    // The types index the table in Get, so a bad value must be refused before the offer is used.
    if ( std::ranges::max( m_aeTypes ) >= TovakAction_Count || std::max( m_eItem, m_eOtherItem ) >= TOVAK_NUMBER_OF_ITEM_TYPES )
        xRecord.Fail();
}

bool Tovak_Action_Offer::IsSameInClass( const Tovak_Action_Offer& xOther, Tovak_Action_Class eClass ) const
{
    // The item fields describe only the item action and are ignored for the other classes. Targets
    // aren't compared, so two pickups with equal contents count as the same here.
    return m_aeTypes[eClass] == xOther.m_aeTypes[eClass] &&
           ( eClass != TovakActionClass_Item ||
             ( m_eItem == xOther.m_eItem && m_eOtherItem == xOther.m_eOtherItem && m_usAmount == xOther.m_usAmount ) );
}

bool Tovak_Action_Offer::IsSameAs( const Tovak_Action_Offer& xOther ) const
{
    // Here the targets count too: a second rifle of the same type and rounds makes a new offer.
    return m_aeTypes == xOther.m_aeTypes && m_auTargets == xOther.m_auTargets && IsSameInClass( xOther, TovakActionClass_Item );
}

void Tovak_Action_Request::Fields( Mireo_RecordCursor& xRecord )
{
    constexpr uint8_t BIT_ACTION = 0x1, BIT_SPECIAL = 0x2, BIT_HELD = 0x4;

    // The item class has no bit of its own and is what remains when neither class bit is set. A
    // held special request is 0x6, a tapped item request 0.
    uint8_t ucBits = ( m_eClass == TovakActionClass_Action ? BIT_ACTION : 0 ) |
                     ( m_eClass == TovakActionClass_Special ? BIT_SPECIAL : 0 ) | ( m_bHeld ? BIT_HELD : 0 );
    xRecord.Field( m_fTimestamp, ucBits );
    xRecord.Skip( 3 );
    // The members are already right when writing. When reading, the bits have just been replaced
    // by those of the record and are unpacked below.
    if ( !xRecord.IsReading() )
        return;

    const bool bAction = ucBits & BIT_ACTION;
    const bool bSpecial = ucBits & BIT_SPECIAL;
    MIREO_ASSERT( !( bAction && bSpecial ), "Action and special flags both set" );
    m_eClass = bAction ? TovakActionClass_Action : bSpecial ? TovakActionClass_Special : TovakActionClass_Item;
    m_bHeld = ucBits & BIT_HELD;
}
