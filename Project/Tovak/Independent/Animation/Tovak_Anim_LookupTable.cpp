/*
 * Sorts the rows of the human animation table by posture, weapon and direction, and reads back one
 * state for each request. A container picks a block from the direction or phase flags, and the
 * block picks one of its 33 cells from posture and weapon. The order of calls matters: rows go in
 * through Insert, FillGaps then completes the empty cells, and Lookup only reads. Insert and
 * Lookup of a container must choose the block by matching rules, or a row would be stored where no
 * request finds it.
 */
#include "Animation/Tovak_Anim_LookupTable.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Assert.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>
#include <bit>

namespace
{
// TOVAK_ANIMFLAG_IN is the same bit as TOVAK_ANIMFLAG_RIGHT_LEG, so this mask has its meaning only
// for rows and requests of the in-and-out container.
constexpr uint32_t IN_AND_OUT = TOVAK_ANIMFLAG_IN | TOVAK_ANIMFLAG_OUT;

// The flags of weapons, of postures and of straight directions each follow one another, in the order of their indices.
constexpr uint32_t LookupTable_GetFlag( uint32_t uFirstFlag, int iIndex )
{
    // TOVAK_ANIMFLAG_LEFT shifted by 2 is 0x40, which is TOVAK_ANIMFLAG_FORWARD, just as
    // TOVAK_ANIMDIRECTION_FORWARD is 2.
    return uFirstFlag << iIndex;
}
// 0x100 shifted by 10 must be 0x40000. A new weapon flag has to continue the run without a hole,
// and TOVAK_NUM_WEAPON_FLAGS has to grow with it, since it sets the size of every block.
static_assert( LookupTable_GetFlag( TOVAK_ANIMFLAG_MACHINE_PISTOL, TOVAK_NUM_WEAPON_FLAGS - 1 ) == TOVAK_ANIMFLAG_ROCK,
               "Bad index conversion table" );

// Each index is checked by itself, because a bad pair can still land inside the array: posture 0
// with weapon 12 would be cell 12, which belongs to posture 1.
bool LookupTable_IsCell( int iPostureIndex, int iWeaponIndex )
{
    return MIREO_VERIFY( iPostureIndex >= 0 && iPostureIndex < TOVAK_NUM_HUMAN_POSTURES, "Error invalid posture index" ) &&
           MIREO_VERIFY( iWeaponIndex >= 0 && iWeaponIndex < TOVAK_NUM_WEAPON_FLAGS, "Error invalid weapon index" );
}

// The blocks are those of the straight directions, from the left on.
void LookupTable_InsertStraight( std::span<Tovak_Anim_LookupTable> axBlocks, const Tovak_Animation_Table_Entry& xRow )
{
    // A row with several directions goes into the block of each. With two blocks the forward and
    // back flags are not looked at, so a row that has only those is reported and kept nowhere.
    bool bInserted = false;
    for ( int iDirection = 0; iDirection < std::ssize( axBlocks ); ++iDirection )
    {
        if ( xRow.m_uFlags & LookupTable_GetFlag( TOVAK_ANIMFLAG_LEFT, iDirection ) )
        {
            axBlocks[iDirection].Insert( xRow );
            bInserted = true;
        }
    }
    MIREO_ASSERT( bInserted, "No direction flags set" );
}

int LookupTable_LookupStraight( std::span<const Tovak_Anim_LookupTable> axBlocks, int iPosture, int iItemType, uint32_t uFlags )
{
    // The walk starts at the left, so a request for left and forward together gets the left block.
    for ( int iDirection = 0; iDirection < std::ssize( axBlocks ); ++iDirection )
    {
        if ( uFlags & LookupTable_GetFlag( TOVAK_ANIMFLAG_LEFT, iDirection ) )
            return axBlocks[iDirection].Lookup( iPosture, iItemType );
    }
    MIREO_FAIL( "No direction flag set" );
    return TOVAK_ANIM_NULL;
}
}

uint32_t Tovak_Anim_LookupTable::GetWeaponFlag( int iItemType )
{
    // Besides the valid types only TOVAK_ITEM_NULL is asked of GetInfo. Any other number gets grip
    // 0, which the last line reports.
    const bool bKnown = iItemType == TOVAK_ITEM_NULL || Tovak_Inventory::IsValidType( iItemType );
    const uint32_t uGrip = bKnown ? Tovak_Inventory::GetInfo( Tovak_Item_Type{ iItemType } ).m_uGrip : 0;
    return MIREO_VERIFY( uGrip != 0, "Invalid weapon type" ) ? uGrip : TOVAK_ANIMFLAG_EMPTY_HANDS;
}

int Tovak_Anim_LookupTable::ConvertToIndex( uint32_t uWeaponFlag )
{
    // The cell is counted from one bit, so no weapon, two weapons or a flag of another group are
    // refused. The answer is then 0, which is the machine pistol's index and not a NULL value.
    if ( !MIREO_VERIFY( std::has_single_bit( uWeaponFlag ) && ( uWeaponFlag & TOVAK_ANIMFLAG_EVERY_WEAPON ),
                        "Invalid weapon flag" ) )
        return 0;
    // For TOVAK_ANIMFLAG_PISTOL, 0x400 / 0x100 is 4, which has two zero bits below its set bit:
    // index 2.
    return std::countr_zero( uWeaponFlag / TOVAK_ANIMFLAG_MACHINE_PISTOL );
}

Tovak_AnimDirection Tovak_Anim_LookupTable::ConvertDirectionToIndex( uint32_t uFlags )
{
    const bool bLeft = uFlags & TOVAK_ANIMFLAG_LEFT;
    const bool bRight = uFlags & TOVAK_ANIMFLAG_RIGHT;
    const bool bForward = uFlags & TOVAK_ANIMFLAG_FORWARD;
    const bool bBack = uFlags & TOVAK_ANIMFLAG_BACK;
    // Past these checks at least one direction is set and no two are opposite, so the cases below
    // need no further tests.
    if ( !MIREO_VERIFY( uFlags & TOVAK_ANIMFLAG_EVERY_DIRECTION, "No direction flags set" ) ||
         !MIREO_VERIFY( !( bLeft && bRight ), "Can't set both left and right flags." ) ||
         !MIREO_VERIFY( !( bForward && bBack ), "Can't set both forwards and backwards flags." ) )
        return TOVAK_ANIMDIRECTION_NONE;

    if ( bForward )
        return bLeft    ? TOVAK_ANIMDIRECTION_LEFT_FORWARD
               : bRight ? TOVAK_ANIMDIRECTION_RIGHT_FORWARD
                        : TOVAK_ANIMDIRECTION_FORWARD;
    if ( bBack )
        return bLeft ? TOVAK_ANIMDIRECTION_LEFT_BACK : bRight ? TOVAK_ANIMDIRECTION_RIGHT_BACK : TOVAK_ANIMDIRECTION_BACK;
    // Neither forward nor back is set here, so what isn't left must be right.
    return bLeft ? TOVAK_ANIMDIRECTION_LEFT : TOVAK_ANIMDIRECTION_RIGHT;
}

void Tovak_Anim_LookupTable::Insert( const Tovak_Animation_Table_Entry& xRow )
{
    for ( int iPosture = 0; iPosture < TOVAK_NUM_HUMAN_POSTURES; ++iPosture )
    {
        // A row may name several postures and then fills cells in each. One that names none
        // changes nothing, and isn't reported.
        if ( xRow.m_uFlags & LookupTable_GetFlag( TOVAK_ANIMFLAG_STAND, iPosture ) )
            InsertForPosture( iPosture, xRow );
    }
}

void Tovak_Anim_LookupTable::InsertForPosture( int iPostureIndex, const Tovak_Animation_Table_Entry& xRow )
{
    for ( int iWeapon = 0; iWeapon < TOVAK_NUM_WEAPON_FLAGS; ++iWeapon )
    {
        const uint32_t uWeaponFlag = LookupTable_GetFlag( TOVAK_ANIMFLAG_MACHINE_PISTOL, iWeapon );
        const bool bStandsIn = ( xRow.m_uFlags & TOVAK_ANIMFLAG_MACHINE_PISTOL ) ||
                               ( ( xRow.m_uFlags & TOVAK_ANIMFLAG_GRENADE ) && uWeaponFlag == TOVAK_ANIMFLAG_EMPTY_HANDS );
        if ( ( xRow.m_uFlags & uWeaponFlag ) || ( bStandsIn && Get( iPostureIndex, iWeapon ) == TOVAK_ANIM_NULL ) )
            Set( iPostureIndex, iWeapon, xRow.m_eState );
    }
}

int Tovak_Anim_LookupTable::Set( int iPostureIndex, int iWeaponIndex, int iState )
{
    if ( !LookupTable_IsCell( iPostureIndex, iWeaponIndex ) )
        return TOVAK_ANIM_NULL;
    // Cells lie posture by posture: prone (2) with the pistol (2) is 2 * 11 + 2 = 24. States are
    // kept in 16 bits, so one above 32767 would not come back unchanged.
    return m_aiCells[iPostureIndex * TOVAK_NUM_WEAPON_FLAGS + iWeaponIndex] = static_cast<int16_t>( iState );
}

void Tovak_Anim_LookupTable::FillGaps( const Tovak_PostureStates& aiDefaults )
{
    for ( size_t uCell = 0; uCell < m_aiCells.size(); ++uCell )
    {
        // Dividing by the number of weapons gives back the posture: 24 / 11 is 2, prone. All
        // weapons of a posture share one default.
        if ( m_aiCells[uCell] == TOVAK_ANIMINDEX_NULL )
            m_aiCells[uCell] = static_cast<int16_t>( aiDefaults[uCell / TOVAK_NUM_WEAPON_FLAGS] );
    }
}

void Tovak_Anim_LookupTable::FillGapsFrom( const Tovak_Anim_LookupTable& xOther, int iGap )
{
    for ( size_t uCell = 0; uCell < m_aiCells.size(); ++uCell )
    {
        // If the other block has a gap in the same cell, the gap remains, so FillGaps is still
        // needed afterwards.
        if ( m_aiCells[uCell] == iGap )
            m_aiCells[uCell] = xOther.m_aiCells[uCell];
    }
}

int Tovak_Anim_LookupTable::Get( int iPostureIndex, int iWeaponIndex ) const
{
    if ( !LookupTable_IsCell( iPostureIndex, iWeaponIndex ) )
        return TOVAK_ANIM_NULL;
    return m_aiCells[iPostureIndex * TOVAK_NUM_WEAPON_FLAGS + iWeaponIndex];
}

int Tovak_Anim_LookupTable::Lookup( int iPosture, int iItemType ) const
{
    // TOVAK_HUMAN_POSTURE_NONE is -1 and ends here, before the item is converted.
    if ( !MIREO_VERIFY( iPosture >= 0 && iPosture < TOVAK_NUM_HUMAN_POSTURES, "Invalid posture lookup index" ) )
        return TOVAK_ANIM_NULL;
    return Get( iPosture, ConvertToIndex( GetWeaponFlag( iItemType ) ) );
}

bool Tovak_Anim_LookupTable::HasGaps() const
{
    // After FillGaps this can be true only if one of the defaults was itself TOVAK_ANIMINDEX_NULL.
    return std::ranges::count( m_aiCells, TOVAK_ANIMINDEX_NULL ) > 0;
}

void Tovak_Anim_LookupTable_LRFB::Insert( const Tovak_Animation_Table_Entry& xRow )
{
    LookupTable_InsertStraight( m_axBlocks, xRow );
}

int Tovak_Anim_LookupTable_LRFB::Lookup( int iPosture, int iItemType, uint32_t uFlags ) const
{
    return LookupTable_LookupStraight( m_axBlocks, iPosture, iItemType, uFlags );
}

void Tovak_Anim_LookupTable_Diagonal::Insert( const Tovak_Animation_Table_Entry& xRow )
{
    // Unlike in the containers of straight directions, a row goes into one block only, for left
    // with forward is a direction of its own. A row with opposite directions is reported and
    // dropped.
    const Tovak_AnimDirection eDirection = Tovak_Anim_LookupTable::ConvertDirectionToIndex( xRow.m_uFlags );
    if ( eDirection != TOVAK_ANIMDIRECTION_NONE )
        m_axBlocks[eDirection].Insert( xRow );
}

void Tovak_Anim_LookupTable_Diagonal::FillGaps( const Tovak_PostureStates& aiDefaults )
{
    // The diagonals must borrow before the defaults are written. Afterwards they would have no
    // gaps left, and would keep the default where forward or back has a state of its own.
    for ( const int iDiagonal : { TOVAK_ANIMDIRECTION_LEFT_FORWARD, TOVAK_ANIMDIRECTION_RIGHT_FORWARD } )
        m_axBlocks[iDiagonal].FillGapsFrom( m_axBlocks[TOVAK_ANIMDIRECTION_FORWARD] );
    for ( const int iDiagonal : { TOVAK_ANIMDIRECTION_LEFT_BACK, TOVAK_ANIMDIRECTION_RIGHT_BACK } )
        m_axBlocks[iDiagonal].FillGapsFrom( m_axBlocks[TOVAK_ANIMDIRECTION_BACK] );
    // The base's method is hidden, not overridden: a call through the base type would skip the
    // borrowing above.
    Tovak_Anim_LookupTable_Set::FillGaps( aiDefaults );
}

int Tovak_Anim_LookupTable_Diagonal::Lookup( int iPosture, int iItemType, uint32_t uFlags ) const
{
    const Tovak_AnimDirection eDirection = Tovak_Anim_LookupTable::ConvertDirectionToIndex( uFlags );
    return eDirection != TOVAK_ANIMDIRECTION_NONE ? m_axBlocks[eDirection].Lookup( iPosture, iItemType ) : TOVAK_ANIM_NULL;
}

void Tovak_Anim_LookupTable_LeftRight::Insert( const Tovak_Animation_Table_Entry& xRow )
{
    LookupTable_InsertStraight( m_axBlocks, xRow );
}

int Tovak_Anim_LookupTable_LeftRight::Lookup( int iPosture, int iItemType, uint32_t uFlags ) const
{
    return LookupTable_LookupStraight( m_axBlocks, iPosture, iItemType, uFlags );
}

template <uint32_t FIRST, uint32_t SECOND>
void Tovak_Anim_LookupTable_PairRest<FIRST, SECOND>::Insert( const Tovak_Animation_Table_Entry& xRow )
{
    // Three separate tests, not a chain: a row with both flags goes into both blocks.
    if ( xRow.m_uFlags & FIRST )
        m_axBlocks[Block_First].Insert( xRow );
    if ( xRow.m_uFlags & SECOND )
        m_axBlocks[Block_Second].Insert( xRow );
    if ( !( xRow.m_uFlags & ( FIRST | SECOND ) ) )
        m_axBlocks[Block_Rest].Insert( xRow );
}

template <uint32_t FIRST, uint32_t SECOND>
int Tovak_Anim_LookupTable_PairRest<FIRST, SECOND>::Lookup( int iPosture, int iItemType, uint32_t uFlags ) const
{
    // A request with both flags gets the first block.
    const Block eBlock = uFlags & FIRST ? Block_First : uFlags & SECOND ? Block_Second : Block_Rest;
    return m_axBlocks[eBlock].Lookup( iPosture, iItemType );
}

// The members of the template are defined in this file, so only the pairs instantiated here can be
// linked from elsewhere. A new pair needs a line of its own.
template class Tovak_Anim_LookupTable_PairRest<TOVAK_ANIMFLAG_LEFT, TOVAK_ANIMFLAG_RIGHT>;
template class Tovak_Anim_LookupTable_PairRest<TOVAK_ANIMFLAG_FORWARD, TOVAK_ANIMFLAG_BACK>;

void Tovak_Anim_LookupTable_InOut::Insert( const Tovak_Animation_Table_Entry& xRow )
{
    // The phase chooses one of three containers, and that one then wants a left or right flag from
    // the row.
    const uint32_t uPhase = xRow.m_uFlags & IN_AND_OUT;
    if ( MIREO_VERIFY( uPhase != IN_AND_OUT, "Shouldn't set both IN and OUT flags." ) )
        ( uPhase == TOVAK_ANIMFLAG_IN ? m_xIn : uPhase == TOVAK_ANIMFLAG_OUT ? m_xOut : m_xRest ).Insert( xRow );
}

void Tovak_Anim_LookupTable_InOut::FillGaps( const Tovak_PostureStates& aiDefaults )
{
    for ( const int iSide : { TOVAK_ANIMDIRECTION_LEFT, TOVAK_ANIMDIRECTION_RIGHT } )
    {
        // Left borrows from left and right from right. As with the diagonals, this must come
        // before the defaults close the gaps.
        m_xIn.m_axBlocks[iSide].FillGapsFrom( m_xOut.m_axBlocks[iSide] );
        m_xRest.m_axBlocks[iSide].FillGapsFrom( m_xOut.m_axBlocks[iSide] );
    }
    for ( Tovak_Anim_LookupTable_LeftRight* pxPhase : { &m_xOut, &m_xRest, &m_xIn } )
        pxPhase->FillGaps( aiDefaults );
}

int Tovak_Anim_LookupTable_InOut::Lookup( int iPosture, int iItemType, uint32_t uFlags ) const
{
    // A request with neither flag goes to m_xRest. It must name a side too, or the chosen
    // container reports it and gives TOVAK_ANIM_NULL.
    const uint32_t uPhase = uFlags & IN_AND_OUT;
    if ( !MIREO_VERIFY( uPhase != IN_AND_OUT, "Don't set both IN and OUT." ) )
        return TOVAK_ANIM_NULL;
    return ( uPhase == TOVAK_ANIMFLAG_IN    ? m_xIn
             : uPhase == TOVAK_ANIMFLAG_OUT ? m_xOut
                                            : m_xRest )
        .Lookup( iPosture, iItemType, uFlags );
}
