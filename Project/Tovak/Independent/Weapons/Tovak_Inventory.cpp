/*
 * Counts what its owner carries and keeps the types in use in an ordered ring, with pointers to
 * the chosen weapon, the chosen item, the equipped one and the next. The objects are made at the
 * start and kept, and m_abListed says which are in use. AddItems and RemoveItems change the counts
 * and bring types into the ring or out of it, which also mends the pointers. A type without an
 * object has only a count, and one whose deletion is delayed keeps its place with a count of 0.
 */
#include "Weapons/Tovak_Inventory.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Weapon_System.h"

// Version 12340 has long item records and no pointers, 12341 short records and no pointers, 12342
// short records and pointers.
static constexpr uint16_t INVENTORY_VERSION_LONG_RECORDS = 12340;
static constexpr uint16_t INVENTORY_VERSION_WITH_POINTERS = 12342;
static constexpr uint16_t INVENTORY_VERSION_CURRENT = INVENTORY_VERSION_WITH_POINTERS;

static bool CheckItemType( Tovak_Item_Type eType )
{
    return MIREO_VERIFY( eType > TOVAK_ITEM_NULL && eType < TOVAK_NUMBER_OF_ITEM_TYPES, "Invalid type" );
}

static bool CheckInventoryPtr( Tovak_Inventory_Ptr ePtr )
{
    return MIREO_VERIFY( ePtr >= 0 && ePtr < TOVAK_NUM_INVENTORY_PTRS, "Invalid ptr enum" );
}

static Tovak_ItemRecord ReadLongItemRecord( Mireo_RecordCursor& xRecord )
{
    // The bytes skipped lie between the fields of the long layout; without the skips all that
    // follows would be read from the wrong place.
    Tovak_ItemRecord xItem;
    xRecord.FieldAs<uint8_t>( xItem.m_eType );
    xRecord.Skip( 1 );
    xRecord.Field( xItem.m_usCount, xItem.m_ucLoadedRounds );
    xRecord.Skip( 3 );
    xRecord.Field( xItem.m_uState, xItem.m_fTimer );
    return xItem;
}

// ---- Life ----

Tovak_Inventory::Tovak_Inventory( Tovak_Weapon_System& xWeaponSystem ) : m_xWeaponSystem( xWeaponSystem )
{
    for ( int iType = 0; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
        m_apxItems[iType] = Tovak_Inventory_Item::Create( Type{ iType }, xWeaponSystem );
}

Tovak_Inventory::~Tovak_Inventory() = default;

void Tovak_Inventory::Reset()
{
    // The item objects aren't told; they stay until AddToList takes them up again.
    m_ausNumbers = {};
    m_abListed = {};
    m_uNumListed = 0;
    m_aePointers = {};
}

void Tovak_Inventory::Fields( Mireo_RecordCursor& xRecord )
{
    if ( xRecord.IsReading() )
        ReadData( xRecord );
    else
        WriteData( xRecord );
}

void Tovak_Inventory::WriteData( Mireo_RecordCursor& xRecord ) const
{
    xRecord.Write( INVENTORY_VERSION_CURRENT );
    // The reader goes by this number, so it must match the records written below: listed types
    // with a count, then counted types that aren't listed. A listed type at 0 is in neither.
    xRecord.Write( static_cast<uint16_t>( TOVAK_NUMBER_OF_ITEM_TYPES - std::ranges::count( m_ausNumbers, 0 ) ) );
    for ( const Type eType : m_aePointers )
        xRecord.Write( static_cast<uint8_t>( eType ) );

    // Ring order matters in the record: for anyone but a player, reading appends the items one by
    // one and so restores it.
    for ( const Type eType : GetListedTypes() )
    {
        Tovak_ItemRecord xItem;
        m_apxItems[eType]->WriteState( xItem );
        if ( xItem.m_usCount > 0 )
            xRecord.Write( xItem );
    }
    for ( int iType = 0; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        if ( m_ausNumbers[iType] > 0 && !m_abListed[iType] )
            xRecord.Write( Tovak_ItemRecord{ .m_usCount = m_ausNumbers[iType], .m_eType = Type{ iType } } );
    }
}

void Tovak_Inventory::ReadData( Mireo_RecordCursor& xRecord )
{
    Reset();

    const auto usVersion = xRecord.Read<uint16_t>();
    const auto usNumItems = xRecord.Read<uint16_t>();
    MIREO_ASSERT( usVersion <= INVENTORY_VERSION_CURRENT && usVersion >= INVENTORY_VERSION_LONG_RECORDS,
                  "Invalid version for inventory data" );
    // TOVAK_ITEM_NULL can't be held, so a full inventory has one type fewer than the enum.
    MIREO_ASSERT( usNumItems < TOVAK_NUMBER_OF_ITEM_TYPES, "Too many items in inventory" );

    std::array<uint8_t, TOVAK_NUM_INVENTORY_PTRS> aucPointers = {};
    if ( usVersion >= INVENTORY_VERSION_WITH_POINTERS )
        xRecord.Field( aucPointers );

    for ( int iItem = 0; iItem < usNumItems; ++iItem )
    {
        const Tovak_ItemRecord xItem =
            usVersion <= INVENTORY_VERSION_LONG_RECORDS ? ReadLongItemRecord( xRecord ) : xRecord.Read<Tovak_ItemRecord>();
        if ( xRecord.HasFailed() )
            return;
        RestoreItem( xItem );
    }

    // The record has the pointers before the items, but they are set last, because SetPointer
    // refuses a type that isn't held yet.
    for ( int iPtr = 0; iPtr < TOVAK_NUM_INVENTORY_PTRS; ++iPtr )
        SetPointer( Tovak_Inventory_Ptr{ iPtr }, Type{ aucPointers[iPtr] } );
}

void Tovak_Inventory::RestoreItem( const Tovak_ItemRecord& xItem )
{
    const Type eType = xItem.m_eType;
    // A helmet's record is read and then dropped; RandomiseAttachments gives him one again if his
    // head has a model.
    if ( !CheckItemType( eType ) || !MIREO_VERIFY( GetNumber( eType ) == 0, "Multiple copies of inventory item" ) ||
         eType == TOVAK_ITEM_HELMET )
        return;

    AddItems( eType, xItem.m_usCount, 0 );
    if ( Tovak_Inventory_Item* const pxItem = FindItem( eType ) )
        pxItem->ReadState( xItem );
    else
        MIREO_ASSERT( GetList( eType ) == TOVAK_LIST_NULL, "Error missing inventory item" );
}

// ---- Counts ----

void Tovak_Inventory::AddItems( Type eType, uint32_t uNumber, int iLoadedRounds )
{
    if ( !CheckItemType( eType ) || uNumber == 0 )
        return;

    // The limit is the players' alone: theirs is 0 for a soldier's rifle and helmet, and for a tank's shells.
    int64_t iNumber = int64_t{ m_ausNumbers[eType] } + uNumber;
    // The sum is made in 64 bits so that it can't wrap before it is cut: 3 held and 2 more with a
    // limit of 4 make 4.
    if ( m_xWeaponSystem.IsPlayer() && Tovak_Game_Mode::IsGameNetworked() )
        iNumber = std::min<int64_t>( iNumber, GetMaxCarry( eType ) );
    if ( !MIREO_VERIFY( iNumber < 65536, "Short overflowed" ) )
        iNumber = UINT16_MAX;

    // Rounds are loaded only with the first of a kind, so further ones don't refill the weapon he
    // has. A limit of 0 leaves the count at 0 and the type out of the ring.
    if ( m_ausNumbers[eType] == 0 && iNumber > 0 && m_apxItems[eType] )
    {
        AddToList( eType );
        Tovak_Weapon* const pxWeapon = m_apxItems[eType]->GetWeapon();
        if ( iLoadedRounds == TOVAK_FULL_MAGAZINE )
            iLoadedRounds = GetMagazineSize( eType );
        if ( pxWeapon && iLoadedRounds != 0 && MIREO_VERIFY( iLoadedRounds > 0, "Invalid number of loaded rounds" ) )
            pxWeapon->SetLoadedRounds( iLoadedRounds );
    }
    m_ausNumbers[eType] = static_cast<uint16_t>( iNumber );
}

void Tovak_Inventory::RemoveItems( Type eType, uint32_t uNumber, bool bNoNotify )
{
    if ( !CheckItemType( eType ) )
        return;

    const uint16_t usTaken = static_cast<uint16_t>( std::min<uint32_t>( uNumber, m_ausNumbers[eType] ) );
    if ( usTaken == 0 )
        return;

    m_ausNumbers[eType] -= usTaken;
    // This comes before the count is tested, so that a type whose supply is made good needn't
    // leave the ring.
    if ( !bNoNotify && m_xWeaponSystem.HasUnlimitedSupply( eType ) )
        m_xWeaponSystem.AddItems( eType, usTaken );
    if ( m_ausNumbers[eType] == 0 )
        RemoveFromList( eType, false );
}

void Tovak_Inventory::DiscardEmptyItem( Type eType )
{
    // Forces out a type whose item had delayed its deletion; while any are left it does nothing.
    if ( CheckItemType( eType ) && m_ausNumbers[eType] == 0 )
        RemoveFromList( eType, true );
}

int Tovak_Inventory::GetNumber( Type eType ) const
{
    return CheckItemType( eType ) ? m_ausNumbers[eType] : 0;
}

int Tovak_Inventory::GetGroupCount( Tovak_Item_Group eGroup ) const
{
    int iCount = 0;
    for ( const Type eType : GetListedTypes() )
    {
        // Groups below TOVAK_GROUP_LAUNCHERS give 0, so in GetPickupAmount holding one of their
        // types doesn't bar another.
        if ( eGroup >= TOVAK_GROUP_LAUNCHERS && GetSlotGroup( eType ) == eGroup )
            iCount += m_ausNumbers[eType];
    }
    return iCount;
}

Tovak_Item_Type Tovak_Inventory::GetHeldItemOfGroup( Type eType ) const
{
    const Tovak_Item_Group eGroup = GetSlotGroup( eType );
    // All types are searched, not just the listed ones, and the lowest number wins, which may be
    // eType itself. For the lower groups the loop ends at once.
    for ( int iOther = 0; iOther < TOVAK_NUMBER_OF_ITEM_TYPES && eGroup >= TOVAK_GROUP_LAUNCHERS; ++iOther )
    {
        if ( m_ausNumbers[iOther] > 0 && GetSlotGroup( Type{ iOther } ) == eGroup )
            return Type{ iOther };
    }
    return TOVAK_ITEM_NULL;
}

int Tovak_Inventory::GetPickupAmount( Type eType, int iOffered ) const
{
    if ( iOffered <= 0 || eType == TOVAK_ITEM_DOGTAG || !CheckItemType( eType ) || GetGroupCount( GetSlotGroup( eType ) ) > 0 )
        return 0;

    const int iRoom = ( m_xWeaponSystem.IsPlayer() ? GetMaxCarry( eType ) : GetAICarry( eType ) ) - m_ausNumbers[eType];
    if ( iRoom >= iOffered )
        return iOffered;
    // A part is taken only if it makes at least a magazine. With a limit of 60, magazines of 10
    // and 30 offered, 40 held leaves room for 20, which are taken; 55 held leaves 5, and none are.
    return iRoom < GetAmmoMagazineSize( eType ) ? 0 : iRoom;
}

// ---- The list ----

void Tovak_Inventory::AddToList( Type eType )
{
    if ( m_abListed[eType] ) // its deletion was delayed: it goes on as it is
        return;

    // The place is found with the old number of entries; then the list grows by one, and what lies
    // from there on moves up to free it.
    const auto xPlace = m_aeOrder.begin() + FindInsertPosition( eType );
    std::shift_right( xPlace, m_aeOrder.begin() + ++m_uNumListed, 1 );
    *xPlace = eType;
    m_abListed[eType] = true;
    m_apxItems[eType]->OnAdded();

    const auto FillIfEmpty = [this]( Tovak_Inventory_Ptr ePtr, bool bFits, Type eWith ) {
        if ( bFits && m_aePointers[ePtr] == TOVAK_ITEM_NULL )
            m_aePointers[ePtr] = eWith;
    };
    FillIfEmpty( TOVAK_PTR_WEAPON, GetList( eType ) == TOVAK_LIST_WEAPONS, eType );
    FillIfEmpty( TOVAK_PTR_ITEM, GetList( eType ) == TOVAK_LIST_ITEMS, eType );
    FillIfEmpty( TOVAK_PTR_EQUIPPED, eType == TOVAK_ITEM_EMPTYHANDS, eType );
    FillIfEmpty( TOVAK_PTR_NEXT, true, m_aePointers[TOVAK_PTR_EQUIPPED] );
}

// The list is a ring, so the place before its first entry is its end.
size_t Tovak_Inventory::FindInsertPosition( Type eType ) const
{
    if ( !m_xWeaponSystem.IsPlayer() )
        return m_uNumListed;

    const Tovak_Item_Group eGroup = GetSlotGroup( eType );
    for ( size_t uPlace = 0; uPlace < m_uNumListed; ++uPlace )
    {
        const Tovak_Item_Group eAfter = GetSlotGroup( m_aeOrder[uPlace] );
        const Tovak_Item_Group eBefore = GetSlotGroup( m_aeOrder[( uPlace + m_uNumListed - 1 ) % m_uNumListed] );
        const bool bWraps = eBefore < eAfter;
        // Groups fall along the ring, and a new type goes between neighbours that enclose its
        // group. At the seam, where the lowest meets the highest, it fits if it is beyond either.
        // With groups 5, 3, 1 a 2 goes before the 1; a 6 goes to the seam, which is the end, and
        // the ring reads 5, 3, 1, 6.
        if ( bWraps ? eBefore >= eGroup || eGroup >= eAfter : eBefore >= eGroup && eGroup >= eAfter )
            return uPlace > 0 ? uPlace : m_uNumListed;
    }
    return m_uNumListed;
}

void Tovak_Inventory::RemoveFromList( Type eType, bool bForce )
{
    if ( !m_abListed[eType] || ( !bForce && m_apxItems[eType]->IsDeletionDelayed() ) )
        return;

    // The type leaves the ring before the pointers are refilled, so that neither FindFirstHeld nor
    // the test for empty hands can give it back to them.
    m_abListed[eType] = false;
    m_uNumListed = std::remove( m_aeOrder.begin(), m_aeOrder.begin() + m_uNumListed, eType ) - m_aeOrder.begin();

    if ( std::ranges::count( m_aePointers, eType ) == 0 )
        return;

    const auto Refill = [&]( Tovak_Inventory_Ptr ePtr, Type eWith ) {
        if ( m_aePointers[ePtr] == eType || m_aePointers[ePtr] == TOVAK_ITEM_NULL )
            m_aePointers[ePtr] = eWith;
    };
    Refill( TOVAK_PTR_WEAPON, FindFirstHeld( TOVAK_LIST_WEAPONS ) );
    Refill( TOVAK_PTR_ITEM, FindFirstHeld( TOVAK_LIST_ITEMS ) );
    Refill( TOVAK_PTR_EQUIPPED, m_abListed[TOVAK_ITEM_EMPTYHANDS] ? TOVAK_ITEM_EMPTYHANDS : TOVAK_ITEM_NULL );
    // The next pointer copies the equipped one, so it has to come last.
    Refill( TOVAK_PTR_NEXT, m_aePointers[TOVAK_PTR_EQUIPPED] );
}

Tovak_Item_Type Tovak_Inventory::FindFirstHeld( Tovak_Item_List eList ) const
{
    for ( const Type eType : GetListedTypes() )
    {
        if ( m_ausNumbers[eType] > 0 && GetList( eType ) == eList )
            return eType;
    }
    return TOVAK_ITEM_NULL;
}

// The type itself when there is no other.
Tovak_Item_Type Tovak_Inventory::FindNeighbour( Type eType, Tovak_Item_List eList, bool bForward ) const
{
    const std::span<const Type> aeListed = GetListedTypes();
    const size_t uStart = std::ranges::find( aeListed, eType ) - aeListed.begin();
    // The other entries are looked at once each, beginning beside eType. A type that isn't listed
    // gets the size as its start, which ends the loop at once. Going back adds the size less the
    // step, so no index is negative: from place 0 of 4 the first is 3.
    for ( size_t uStep = 1; uStep < aeListed.size() && uStart < aeListed.size(); ++uStep )
    {
        const Type eOther = aeListed[( uStart + ( bForward ? uStep : aeListed.size() - uStep ) ) % aeListed.size()];
        if ( m_ausNumbers[eOther] > 0 && GetList( eOther ) == eList )
            return eOther;
    }
    return eType;
}

// ---- Objects and pointers ----

Tovak_Inventory_Item* Tovak_Inventory::FindItem( Type eType ) const
{
    // An unlisted type may have an object too, but it isn't given out. One with a delayed deletion
    // is, even at a count of 0.
    return IsValidType( eType ) && m_abListed[eType] ? m_apxItems[eType].get() : nullptr;
}

Tovak_Item_Type Tovak_Inventory::GetPointerItemType( Tovak_Inventory_Ptr ePtr ) const
{
    return CheckInventoryPtr( ePtr ) ? m_aePointers[ePtr] : TOVAK_ITEM_NULL;
}

void Tovak_Inventory::SetPointer( Tovak_Inventory_Ptr ePtr, Type eType )
{
    if ( !CheckInventoryPtr( ePtr ) )
        return;
    // Only the next pointer can be emptied. A type that isn't held is passed over in silence and
    // the pointer keeps what it has.
    if ( eType == TOVAK_ITEM_NULL ? ePtr == TOVAK_PTR_NEXT : FindItem( eType ) && m_ausNumbers[eType] > 0 )
        m_aePointers[ePtr] = eType;
}

void Tovak_Inventory::CycleList( Tovak_Item_List eList, bool bForward )
{
    if ( MIREO_VERIFY( eList == TOVAK_LIST_WEAPONS || eList == TOVAK_LIST_ITEMS, "Invalid list" ) )
        StepPointer( eList == TOVAK_LIST_WEAPONS ? TOVAK_PTR_WEAPON : TOVAK_PTR_ITEM, eList, bForward );
}

void Tovak_Inventory::StepPointer( Tovak_Inventory_Ptr ePtr, Tovak_Item_List eList, bool bForward )
{
    // The pointer stays where it is if its type isn't listed or nothing else of eList is held.
    if ( CheckInventoryPtr( ePtr ) )
        m_aePointers[ePtr] = FindNeighbour( m_aePointers[ePtr], eList, bForward );
}

Tovak_Inventory_Item* Tovak_Inventory::PeekNextItem( bool bForward ) const
{
    // The pointer itself doesn't move. With a single item the result is that item, and with no
    // listed one under the pointer it is null.
    return FindItem( FindNeighbour( m_aePointers[TOVAK_PTR_ITEM], TOVAK_LIST_ITEMS, bForward ) );
}
