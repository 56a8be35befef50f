/*
 * Picks the animation state that fits what a human does, his posture and what he holds.
 * BuildLookupTables sorts the constant rows into tables by type, fills cells that no row claimed,
 * and links rows of equal type and flags into circles; all of it lives in one file-wide object
 * that later calls only read. SelectHumanAnim adjusts the item, visits the table of the type and,
 * for fidgets and deaths, draws from the circle. Flinches come from fixed lists and enum offsets
 * instead. GetCoverToFireFlags uses no lookup table: it turns the current state and the wish into
 * flags for the next request.
 */
#include "Animation/Tovak_Animation_Table.h"

#include "Animation/Tovak_Anim_LookupTable.h"
#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
// Relies on walk, jog and run being neighbours in Tovak_AnimType, which makes this 3. A type minus
// TOVAK_ANIMTYPE_WALK is then the index of its gait: 0, 1 or 2.
constexpr int NUMBER_OF_GAITS = TOVAK_ANIMTYPE_RUN - TOVAK_ANIMTYPE_WALK + 1;
constexpr uint32_t BOTH_SIDES = TOVAK_ANIMFLAG_LEFT | TOVAK_ANIMFLAG_RIGHT;
// Serves twice: it marks movement cells that have no row, and it is the player's answer for an
// item without flinches.
constexpr Tovak_PostureStates NO_DEFAULTS = { TOVAK_ANIM_NULL, TOVAK_ANIM_NULL, TOVAK_ANIM_NULL };
// The primary rest for each posture, which also stands in where a weapon has no cover-to-fire row.
constexpr Tovak_PostureStates PLAIN_RESTS = { TOVAK_ANIM_STAND_MACH_REST, TOVAK_ANIM_CROUCH_MACH_REST,
                                              TOVAK_ANIM_PRONE_MACH_REST };

// Fills a table before its rows come in, so that no row stands in for another weapon: what is left takes another table's cell.
constexpr int PLACEHOLDER = TOVAK_ANIM_2ND_STAND_MACH_REST;

// Written by BuildLookupTables and its helpers, and only read after that. Rest, fidget and fire
// have separate secondary tables, so a secondary row cannot take the cell of a primary one.
struct Selection_Tables
{
    // Set as the last step of the build. Until then m_aiNextEquivalent is all zeros and forms no
    // circles.
    bool m_bBuilt = false;
    Tovak_Anim_LookupTable m_xRest, m_xSecondaryRest, m_xFidget, m_xSecondaryFidget, m_xFire, m_xSecondaryFire;
    Tovak_Anim_LookupTable m_xReload, m_xAim, m_xHipAim, m_xHipFire, m_xSling, m_xUnsling, m_xDiscard, m_xMoveWeapon;
    Tovak_Anim_LookupTable_Diagonal m_axGaits[NUMBER_OF_GAITS]; // the slowest first
    Tovak_Anim_LookupTable_LeftRight m_xPivot;
    Tovak_Anim_LookupTable_ForwardBackRest m_xHugLeft, m_xHugRight;
    Tovak_Anim_LookupTable_LeftRightRest m_xHugOut;
    Tovak_Anim_LookupTable_InOut m_xCoverToFire;
    Tovak_Anim_LookupTable_LRFB m_xDeath, m_xHeadShotDeath;
    int m_aiNextEquivalent[TOVAK_NUM_ANIMS] = {}; // circles
};

Selection_Tables s_xTables;

// Calls the function with the container that rows and requests of this type and these flags belong to. False: there is none.
bool Selection_VisitTable( int iAnimType, uint32_t uFlags, auto&& fnVisit )
{
    const bool bSecondary = uFlags & TOVAK_ANIMFLAG_SECONDARY;
    // Inserting and looking up share this switch, so a row is searched for where it was put. The
    // function is compiled for each container type below and must accept them all, which is why
    // callers pass generic lambdas.
    switch ( iAnimType )
    {
    case TOVAK_ANIMTYPE_REST: fnVisit( bSecondary ? s_xTables.m_xSecondaryRest : s_xTables.m_xRest ); break;
    case TOVAK_ANIMTYPE_FIDGET: fnVisit( bSecondary ? s_xTables.m_xSecondaryFidget : s_xTables.m_xFidget ); break;
    case TOVAK_ANIMTYPE_WALK:
    case TOVAK_ANIMTYPE_JOG:
    case TOVAK_ANIMTYPE_RUN: fnVisit( s_xTables.m_axGaits[iAnimType - TOVAK_ANIMTYPE_WALK] ); break;
    case TOVAK_ANIMTYPE_PIVOT: fnVisit( s_xTables.m_xPivot ); break;
    case TOVAK_ANIMTYPE_HUG_LEFT: fnVisit( s_xTables.m_xHugLeft ); break;
    case TOVAK_ANIMTYPE_HUG_RIGHT: fnVisit( s_xTables.m_xHugRight ); break;
    case TOVAK_ANIMTYPE_HUG_OUT: fnVisit( s_xTables.m_xHugOut ); break;
    case TOVAK_ANIMTYPE_RELOAD: fnVisit( s_xTables.m_xReload ); break;
    case TOVAK_ANIMTYPE_AIM: fnVisit( s_xTables.m_xAim ); break;
    case TOVAK_ANIMTYPE_HIP_AIM: fnVisit( s_xTables.m_xHipAim ); break;
    case TOVAK_ANIMTYPE_FIRE: fnVisit( bSecondary ? s_xTables.m_xSecondaryFire : s_xTables.m_xFire ); break;
    case TOVAK_ANIMTYPE_HIP_FIRE: fnVisit( s_xTables.m_xHipFire ); break;
    case TOVAK_ANIMTYPE_COVER_TO_FIRE: fnVisit( s_xTables.m_xCoverToFire ); break;
    case TOVAK_ANIMTYPE_DEATH:
        // The flag separates the tables both ways: a row marked as a head shot is never given for
        // a plain death request, except where a default names it.
        fnVisit( uFlags & TOVAK_ANIMFLAG_HEAD_SHOT ? s_xTables.m_xHeadShotDeath : s_xTables.m_xDeath );
        break;
    case TOVAK_ANIMTYPE_SLING: fnVisit( s_xTables.m_xSling ); break;
    case TOVAK_ANIMTYPE_UNSLING: fnVisit( s_xTables.m_xUnsling ); break;
    case TOVAK_ANIMTYPE_DISCARD: fnVisit( s_xTables.m_xDiscard ); break;
    case TOVAK_ANIMTYPE_MOVE_WEAPON: fnVisit( s_xTables.m_xMoveWeapon ); break;
    default: return false;
    }
    return true;
}

// Null for the types whose rows may be primary.
const char* Selection_GetMustBeSecondaryText( Tovak_AnimType eType )
{
    switch ( eType )
    {
    case TOVAK_ANIMTYPE_AIM: return "Aim anim should be secondary";
    case TOVAK_ANIMTYPE_HIP_AIM: return "Hip aim anim should be secondary";
    case TOVAK_ANIMTYPE_FIRE: return "Invalid fire anim";
    case TOVAK_ANIMTYPE_HIP_FIRE: return "Hip fire anim should be secondary";
    case TOVAK_ANIMTYPE_SLING: return "Sling anim should be secondary";
    case TOVAK_ANIMTYPE_UNSLING: return "Unsling anim should be secondary";
    case TOVAK_ANIMTYPE_DISCARD: return "Discard anim should be secondary";
    case TOVAK_ANIMTYPE_MOVE_WEAPON: return "Move-weapon anim should be secondary";
    default: return nullptr;
    }
}

void Selection_InsertRows()
{
    // These three tables later borrow their unclaimed cells from the secondary rest, aim and
    // secondary fire tables. Selection_FillFromOtherTables recognises those cells by the
    // placeholder, so it has to be in place before the first row arrives.
    for ( Tovak_Anim_LookupTable* pxTable : { &s_xTables.m_xMoveWeapon, &s_xTables.m_xHipAim, &s_xTables.m_xHipFire } )
        pxTable->FillGaps( { PLACEHOLDER, PLACEHOLDER, PLACEHOLDER } );
    for ( const Tovak_Animation_Table_Entry& xEntry : Tovak_Animation_Table::GetRows() )
    {
        // A row that breaks the rule is reported, but nothing here leaves it out of its table.
        if ( const char* szText = Selection_GetMustBeSecondaryText( xEntry.m_eType ) )
            MIREO_ASSERT( xEntry.m_uFlags & TOVAK_ANIMFLAG_SECONDARY, szText );
        // The result is ignored on purpose: flinch and special rows have no table, and flinches
        // are chosen by GetFlinchAnim.
        Selection_VisitTable( xEntry.m_eType, xEntry.m_uFlags, [&]( auto& xTable ) { xTable.Insert( xEntry ); } );
    }
}

// The cell's own state, or else the nearest thing to it.
int Selection_FindMovement( int iGait, int iDirection, int iPosture, int iWeapon )
{
    // The range test lets the list below ask for one gait slower than the walk or one faster than
    // the run; both give TOVAK_ANIM_NULL, and the search moves on.
    const auto fnGet = [iWeapon]( int iInGait, int iInDirection, int iInPosture ) -> int {
        if ( iInGait < 0 || iInGait >= NUMBER_OF_GAITS )
            return TOVAK_ANIM_NULL;
        return s_xTables.m_axGaits[iInGait].m_axBlocks[iInDirection].Get( iInPosture, iWeapon );
    };
    // A crouch falls back on standing; standing and prone both fall back on the crouch.
    const int iNearestPosture = iPosture == TOVAK_HUMAN_POSTURE_CROUCH ? TOVAK_HUMAN_POSTURE_STAND : TOVAK_HUMAN_POSTURE_CROUCH;
    // In order of preference: the cell itself, the next slower gait, the paired direction, the
    // next faster gait, the nearest posture. The ^ 1 swaps directions in pairs, 2 with 3 for
    // instance, so the direction values must keep opposites next to each other in this way. All
    // five are looked up before the first is tested.
    for ( const int iState : { fnGet( iGait, iDirection, iPosture ), fnGet( iGait - 1, iDirection, iPosture ),
                               fnGet( iGait, iDirection ^ 1, iPosture ), fnGet( iGait + 1, iDirection, iPosture ),
                               fnGet( iGait, iDirection, iNearestPosture ) } )
    {
        if ( iState != TOVAK_ANIM_NULL )
            return iState;
    }
    const int iRest = s_xTables.m_xRest.Get( iPosture, iWeapon );
    // A cell that gets this far is reported either way: with one message if there is no rest
    // either, with the other if a rest takes its place.
    if ( MIREO_VERIFY( iRest != TOVAK_ANIM_NULL, "Error: Gap in movement anim table!!" ) )
        MIREO_FAIL( "Replacing a movement anim with a rest one!!" );
    return iRest;
}

// Works in place, so cells filled earlier serve as sources for later ones. An empty jog cell finds
// the walk of the same direction already filled and takes it; this is why the gaits are to be
// filled from the slowest up.
void Selection_FillMovementGaps( int iGait )
{
    Tovak_Anim_LookupTable_Diagonal& xGait = s_xTables.m_axGaits[iGait];
    // Gives unclaimed cells the value TOVAK_ANIM_NULL, which Selection_FindMovement takes as
    // "nothing here". A cell with its own state is its own first choice below and keeps it.
    xGait.FillGaps( NO_DEFAULTS );
    for ( int iDirection = 0; iDirection < TOVAK_NUM_ANIMDIRECTIONS; ++iDirection )
        for ( int iPosture = 0; iPosture < TOVAK_NUM_HUMAN_POSTURES; ++iPosture )
            for ( int iWeapon = 0; iWeapon < TOVAK_NUM_WEAPON_FLAGS; ++iWeapon )
                xGait.m_axBlocks[iDirection].Set( iPosture, iWeapon,
                                                  Selection_FindMovement( iGait, iDirection, iPosture, iWeapon ) );
}

// Only cells that no row claimed are changed by FillGaps. The three values stand for standing,
// crouched and prone; where no prone animation exists, as with the hugs, the crouched one is
// repeated.
void Selection_FillDefaults()
{
    s_xTables.m_xDeath.FillGaps( { TOVAK_ANIM_STAND_DEATH_B_1, TOVAK_ANIM_CROUCH_DEATH_B, TOVAK_ANIM_PRONE_DEATH_1 } );
    s_xTables.m_xHeadShotDeath.FillGaps( { TOVAK_ANIM_STAND_DEATH_B_HEAD, TOVAK_ANIM_CROUCH_DEATH_B, TOVAK_ANIM_PRONE_DEATH_2 } );
    s_xTables.m_xRest.FillGaps( PLAIN_RESTS );
    // Crouched and prone gaps get TOVAK_ANIM_NULL, so a request for a secondary rest can rightly
    // come back with nothing to play.
    s_xTables.m_xSecondaryRest.FillGaps( { TOVAK_ANIM_2ND_STAND_MACH_REST, TOVAK_ANIM_NULL, TOVAK_ANIM_NULL } );
    s_xTables.m_xReload.FillGaps(
        { TOVAK_ANIM_2ND_STAND_MACH_RELOAD, TOVAK_ANIM_2ND_STAND_MACH_RELOAD, TOVAK_ANIM_2ND_PRONE_MACH_RELOAD } );
    s_xTables.m_xSecondaryFire.FillGaps(
        { TOVAK_ANIM_2ND_STAND_MACH_FIRE, TOVAK_ANIM_2ND_STAND_MACH_FIRE, TOVAK_ANIM_2ND_PRONE_MACH_FIRE } );
    s_xTables.m_xCoverToFire.FillGaps( PLAIN_RESTS );
    s_xTables.m_xHugOut.FillGaps(
        { TOVAK_ANIM_STAND_MACH_HUGOUT_REST, TOVAK_ANIM_CROUCH_MACH_HUGOUT_REST, TOVAK_ANIM_CROUCH_MACH_HUGOUT_REST } );
    s_xTables.m_xHugLeft.FillGaps(
        { TOVAK_ANIM_STAND_MACH_HUGLEFT_REST, TOVAK_ANIM_CROUCH_MACH_HUGLEFT_REST, TOVAK_ANIM_CROUCH_MACH_HUGLEFT_REST } );
    s_xTables.m_xHugRight.FillGaps(
        { TOVAK_ANIM_STAND_MACH_HUGRIGHT_REST, TOVAK_ANIM_CROUCH_MACH_HUGRIGHT_REST, TOVAK_ANIM_CROUCH_MACH_HUGRIGHT_REST } );

    // Binoculars are at the eyes for as long as they are held.
    constexpr Tovak_PostureStates BINOCULAR_AIMS = { TOVAK_ANIM_2ND_STAND_BINOC_AIM, TOVAK_ANIM_2ND_CROUCH_BINOC_AIM,
                                                     TOVAK_ANIM_2ND_PRONE_BINOC_AIM };
    // Set replaces what the cell holds, so this must follow the FillGaps call for the same table.
    // It must also come before the move-weapon table borrows from it.
    for ( int iPosture = 0; iPosture < TOVAK_NUM_HUMAN_POSTURES; ++iPosture )
        s_xTables.m_xSecondaryRest.Set( iPosture, Tovak_Anim_LookupTable::ConvertToIndex( TOVAK_ANIMFLAG_BINOCULARS ),
                                        BINOCULAR_AIMS[iPosture] );
}

// Must run after Selection_FillDefaults, so that the tables borrowed from already hold their
// defaults.
void Selection_FillFromOtherTables()
{
    // Both sides take the same rest: a weapon without a pivot row stands still while it turns.
    for ( Tovak_Anim_LookupTable& xSide : s_xTables.m_xPivot.m_axBlocks )
    {
        xSide.FillGapsFrom( s_xTables.m_xRest );
        MIREO_ASSERT( !xSide.HasGaps(), "No rest anim" );
    }
    s_xTables.m_xMoveWeapon.FillGapsFrom( s_xTables.m_xSecondaryRest, PLACEHOLDER );
    // The aim table gets no defaults, so a weapon with neither a hip aim nor an aim row shows up
    // in the assertion below.
    s_xTables.m_xHipAim.FillGapsFrom( s_xTables.m_xAim, PLACEHOLDER );
    MIREO_ASSERT( !s_xTables.m_xHipAim.HasGaps(), "No weapon aim anim" );
    s_xTables.m_xHipFire.FillGapsFrom( s_xTables.m_xSecondaryFire, PLACEHOLDER );
    MIREO_ASSERT( !s_xTables.m_xHipFire.HasGaps(), "No weapon fire anim" );
}

// Links each state to the next higher one of the same type and flags, wrapping round at the end.
// If only 4, 9 and 12 match, the links run 4 to 9 to 12 and back to 4. The vehicle type is not
// compared.
void Selection_LinkEquivalents()
{
    const auto axRows = Tovak_Animation_Table::GetRows();
    for ( const Tovak_Animation_Table_Entry& xRow : axRows )
    {
        int iNext = xRow.m_eState;
        // Ends at the latest after a full round, when the row meets itself; a row without equals
        // therefore links to itself.
        do
            iNext = ( iNext + 1 ) % TOVAK_NUM_ANIMS;
        while ( axRows[iNext].m_eType != xRow.m_eType || axRows[iNext].m_uFlags != xRow.m_uFlags );
        s_xTables.m_aiNextEquivalent[xRow.m_eState] = iNext;
    }
}

// Gives 0 to uCount - 1: a random value of 27 is halved to 13, and with a count of 4 the result is
// 1. The count must not be 0, as the remainder would be undefined.
size_t Selection_PickRandom( size_t uCount )
{
    return ( Mireo_Random::GetValue() >> 1 ) % uCount;
}

// Both hands are full. TOVAK_ANIM_NULL where that makes no difference.
int Selection_GetBucketAnim( int iAnimType, int ePosture, uint32_t uRequestFlags )
{
    // The assertion only reports; the switch does not look at the posture and answers as if he
    // were not prone.
    MIREO_ASSERT( ePosture != TOVAK_HUMAN_POSTURE_PRONE, "Can't use bucket/crate whilst prone!" );
    switch ( iAnimType )
    {
    case TOVAK_ANIMTYPE_REST:
        // A primary rest goes on to the ordinary table; only the secondary part has to show the
        // load.
        return uRequestFlags & TOVAK_ANIMFLAG_SECONDARY ? TOVAK_ANIM_2ND_STAND_BUCKET_REST : TOVAK_ANIM_NULL;
    // With the hands full he cannot reload, aim or fire, so each of these requests just keeps the
    // load held.
    case TOVAK_ANIMTYPE_RELOAD:
    case TOVAK_ANIMTYPE_AIM:
    case TOVAK_ANIMTYPE_HIP_AIM:
    case TOVAK_ANIMTYPE_FIRE:
    case TOVAK_ANIMTYPE_HIP_FIRE:
    case TOVAK_ANIMTYPE_MOVE_WEAPON: return TOVAK_ANIM_2ND_STAND_BUCKET_REST;
    case TOVAK_ANIMTYPE_DISCARD: return TOVAK_ANIM_2ND_STAND_PAN_DISCARD;
    default: return TOVAK_ANIM_NULL;
    }
}

// Only aiming and firing have versions with the pan; another state, TOVAK_ANIM_NULL included,
// comes back unchanged.
int Selection_GetPanWithRockAnim( int iRockState )
{
    switch ( iRockState )
    {
    case TOVAK_ANIM_2ND_STAND_ROCK_AIM: return TOVAK_ANIM_2ND_STAND_PAN_ROCK_AIM;
    case TOVAK_ANIM_2ND_STAND_ROCK_FIRE: return TOVAK_ANIM_2ND_STAND_PAN_ROCK_FIRE;
    case TOVAK_ANIM_2ND_CROUCH_ROCK_AIM: return TOVAK_ANIM_2ND_CROUCH_PAN_ROCK_AIM;
    case TOVAK_ANIM_2ND_CROUCH_ROCK_FIRE: return TOVAK_ANIM_2ND_CROUCH_PAN_ROCK_FIRE;
    case TOVAK_ANIM_2ND_PRONE_ROCK_AIM: return TOVAK_ANIM_2ND_PRONE_PAN_ROCK_AIM;
    case TOVAK_ANIM_2ND_PRONE_ROCK_FIRE: return TOVAK_ANIM_2ND_PRONE_PAN_ROCK_FIRE;
    default: return iRockState;
    }
}

void Selection_ReportTypeWithoutTable( int iAnimType )
{
    if ( iAnimType == TOVAK_ANIMTYPE_FLINCH )
        MIREO_FAIL( "Should call special function for flinch anims" );
    else if ( iAnimType == TOVAK_ANIMTYPE_SPECIAL )
        MIREO_FAIL( "No support for weapon/posture mods for special anims" );
    else
        MIREO_FAIL( "Unknown basic anim type" );
}

// The player flinches with the upper body only, by what he holds.
const Tovak_PostureStates& Selection_GetPlayerFlinches( int iItemType, bool bAiming, bool bRifleAtTheRun, bool bPanWithRock )
{
    // The lists are static because a reference to one of them is returned and must outlive the
    // call.
    static constexpr Tovak_PostureStates PAN_WITH_ROCK = { TOVAK_ANIM_2ND_PLAYER_STAND_ROCK_PAN_AIM_FLINCH,
                                                           TOVAK_ANIM_2ND_PLAYER_CROUCH_ROCK_PAN_AIM_FLINCH,
                                                           TOVAK_ANIM_2ND_PLAYER_PRONE_ROCK_PAN_AIM_FLINCH };
    static constexpr Tovak_PostureStates ROCK = { TOVAK_ANIM_2ND_PLAYER_STAND_ROCK_AIM_FLINCH,
                                                  TOVAK_ANIM_2ND_PLAYER_CROUCH_ROCK_AIM_FLINCH,
                                                  TOVAK_ANIM_2ND_PLAYER_PRONE_ROCK_AIM_FLINCH };
    static constexpr Tovak_PostureStates GRENADE = { TOVAK_ANIM_2ND_PLAYER_STAND_GRENADE_AIM_FLINCH,
                                                     TOVAK_ANIM_2ND_PLAYER_CROUCH_GRENADE_AIM_FLINCH,
                                                     TOVAK_ANIM_2ND_PLAYER_PRONE_GRENADE_AIM_FLINCH };
    static constexpr Tovak_PostureStates PAN_REST = { TOVAK_ANIM_2ND_PLAYER_STAND_PAN_REST_FLINCH,
                                                      TOVAK_ANIM_2ND_PLAYER_CROUCH_PAN_REST_FLINCH,
                                                      TOVAK_ANIM_2ND_PLAYER_PRONE_PAN_REST_FLINCH };
    static constexpr Tovak_PostureStates PAN_AIM = { TOVAK_ANIM_2ND_PLAYER_STAND_PAN_AIM_FLINCH,
                                                     TOVAK_ANIM_2ND_PLAYER_CROUCH_PAN_AIM_FLINCH,
                                                     TOVAK_ANIM_2ND_PLAYER_PRONE_PAN_AIM_FLINCH };
    static constexpr Tovak_PostureStates PISTOL_REST = { TOVAK_ANIM_2ND_PLAYER_STAND_PISTOL_REST_FLINCH,
                                                         TOVAK_ANIM_2ND_PLAYER_CROUCH_PISTOL_REST_FLINCH,
                                                         TOVAK_ANIM_2ND_PLAYER_PRONE_PISTOL_REST_FLINCH };
    static constexpr Tovak_PostureStates PISTOL_AIM = { TOVAK_ANIM_2ND_PLAYER_STAND_PISTOL_AIM_FLINCH,
                                                        TOVAK_ANIM_2ND_PLAYER_CROUCH_PISTOL_AIM_FLINCH,
                                                        TOVAK_ANIM_2ND_PLAYER_PRONE_PISTOL_AIM_FLINCH };
    static constexpr Tovak_PostureStates MACH_REST = { TOVAK_ANIM_2ND_PLAYER_STAND_MACH_REST_FLINCH,
                                                       TOVAK_ANIM_2ND_PLAYER_CROUCH_MACH_REST_FLINCH,
                                                       TOVAK_ANIM_2ND_PLAYER_PRONE_MACH_REST_FLINCH };
    static constexpr Tovak_PostureStates MACH_AIM = { TOVAK_ANIM_2ND_PLAYER_STAND_MACH_AIM_FLINCH,
                                                      TOVAK_ANIM_2ND_PLAYER_CROUCH_MACH_AIM_FLINCH,
                                                      TOVAK_ANIM_2ND_PLAYER_PRONE_MACH_AIM_FLINCH };
    static constexpr Tovak_PostureStates RIFLE_REST = { TOVAK_ANIM_2ND_PLAYER_STAND_RIFLE_REST_FLINCH,
                                                        TOVAK_ANIM_2ND_PLAYER_CROUCH_RIFLE_REST_FLINCH,
                                                        TOVAK_ANIM_2ND_PLAYER_PRONE_RIFLE_REST_FLINCH };
    static constexpr Tovak_PostureStates RIFLE_AIM = { TOVAK_ANIM_2ND_PLAYER_STAND_RIFLE_AIM_FLINCH,
                                                       TOVAK_ANIM_2ND_PLAYER_CROUCH_RIFLE_AIM_FLINCH,
                                                       TOVAK_ANIM_2ND_PLAYER_PRONE_RIFLE_AIM_FLINCH };

    // The grip decides, not the item itself, so items held in the same way share their flinches.
    const Tovak_Item_Info& xInfo = Tovak_Inventory::GetInfo( Tovak_Item_Type{ iItemType } );
    switch ( xInfo.m_uGrip )
    {
    case TOVAK_ANIMFLAG_PAN: return bPanWithRock ? PAN_WITH_ROCK : bAiming ? PAN_AIM : PAN_REST;
    // Something held like a grenade but not listed as a weapon gives no flinch.
    case TOVAK_ANIMFLAG_GRENADE: return xInfo.m_eList == TOVAK_LIST_WEAPONS ? GRENADE : NO_DEFAULTS;
    // Rocks have no resting flinch, so bAiming makes no difference here.
    case TOVAK_ANIMFLAG_ROCK: return bPanWithRock ? PAN_WITH_ROCK : ROCK;
    case TOVAK_ANIMFLAG_PISTOL: return bAiming ? PISTOL_AIM : PISTOL_REST;
    case TOVAK_ANIMFLAG_RIFLE:
        // A rifle carried at the run uses the machine pistol's lists: not aiming gives MACH_REST,
        // not RIFLE_REST.
        if ( !bRifleAtTheRun )
            return bAiming ? RIFLE_AIM : RIFLE_REST;
        [[fallthrough]];
    case TOVAK_ANIMFLAG_MACHINE_PISTOL:
    case TOVAK_ANIMFLAG_MG42: return bAiming ? MACH_AIM : MACH_REST;
    default: return NO_DEFAULTS;
    }
}

// Everybody else flinches with the whole body, by where he was hit.
int Selection_GetBodyFlinch( int iPosture, Tovak_Body_Region eRegion, bool bForward )
{
    // Prone has a single flinch row to start from, whatever was hit and from whichever side.
    if ( iPosture == TOVAK_HUMAN_POSTURE_PRONE )
        return TOVAK_ANIM_PRONE_FLINCH_E3_CHEST;
    const int iChest = iPosture == TOVAK_HUMAN_POSTURE_STAND
                           ? ( bForward ? TOVAK_ANIM_STAND_FLINCH_E3_CHEST_F : TOVAK_ANIM_STAND_FLINCH_E3_CHEST )
                           : ( bForward ? TOVAK_ANIM_CROUCH_FLINCH_E3_CHEST_F : TOVAK_ANIM_CROUCH_FLINCH_E3_CHEST );
    // The limbs' rows follow the chest's, in the order of their regions.
    static_assert( TOVAK_ANIM_STAND_FLINCH_E3_RLEG - TOVAK_ANIM_STAND_FLINCH_E3_CHEST ==
                   TOVAK_BODY_REGION_RIGHT_LEG - TOVAK_BODY_REGION_TORSO );
    // The region is an offset from the chest: two regions after the torso gives the row two after
    // the chest's. The head has no row here and uses the chest's. The static_assert covers only
    // the standing rows, so the other three sets have to be kept in the same order by hand.
    return eRegion == TOVAK_BODY_REGION_HEAD ? iChest : iChest + eRegion - TOVAK_BODY_REGION_TORSO;
}
}

// The order matters. The rows come first, as all later steps fill around them; the gaits then run
// from slow to fast; the defaults must be in before other tables borrow them. The flag comes last,
// since GetRandomEquivalent takes it as proof that the circles are complete.
void Tovak_Animation_Table::BuildLookupTables()
{
    if ( s_xTables.m_bBuilt )
        return;
    Selection_InsertRows();
    for ( int iGait = 0; iGait < NUMBER_OF_GAITS; ++iGait )
        Selection_FillMovementGaps( iGait );
    Selection_FillDefaults();
    Selection_FillFromOtherTables();
    Selection_LinkEquivalents();
    s_xTables.m_bBuilt = true;
}

// The choice goes from the special case to the general one: a rock replaces the item, a bucket or
// crate may settle the matter without a table, and otherwise the table for the type answers.
int Tovak_Animation_Table::SelectHumanAnim( int iAnimType, int iPosture, int iItemType, uint32_t uRequestFlags )
{
    const bool bRock = uRequestFlags & TOVAK_ANIMFLAG_ROCK;
    // Has to be worked out before the item is replaced by the rock on the next lines, since the
    // launcher would no longer be known.
    const bool bPanWithRock = bRock && ( iItemType == TOVAK_ITEM_ONESHOT_LAUNCHER || iItemType == TOVAK_ITEM_ROCKET_LAUNCHER );
    if ( bRock )
        iItemType = TOVAK_ITEM_ROCK;

    int iState = TOVAK_ANIM_NULL;
    // A rock request has already replaced the item, so a man with a bucket who throws a rock does
    // not come in here.
    if ( iItemType == TOVAK_ITEM_BUCKET || iItemType == TOVAK_ITEM_FOODCRATE )
        iState = Selection_GetBucketAnim( iAnimType, iPosture, uRequestFlags );
    // TOVAK_ANIM_NULL means that the load makes no difference, and the ordinary lookup goes ahead.
    if ( iState != TOVAK_ANIM_NULL )
        return iState;

    // The plain tables know only posture and item; the others also need the flags to choose a
    // direction, or in and out. The two calls differ in their arguments, so the choice must be
    // made at compile time.
    const auto fnLookUp = [&]<class Table>( const Table& xTable ) {
        if constexpr ( std::is_same_v<Table, Tovak_Anim_LookupTable> )
            iState = xTable.Lookup( iPosture, iItemType );
        else
            iState = xTable.Lookup( iPosture, iItemType, uRequestFlags );
    };
    // A type without a table is reported and leaves iState at TOVAK_ANIM_NULL, which is then
    // returned.
    if ( !Selection_VisitTable( iAnimType, uRequestFlags, fnLookUp ) )
        Selection_ReportTypeWithoutTable( iAnimType );

    // A cell holds just one state, so variety comes from its circle of equals.
    if ( iAnimType == TOVAK_ANIMTYPE_FIDGET || iAnimType == TOVAK_ANIMTYPE_DEATH )
        return GetRandomEquivalent( iState );
    return bPanWithRock ? Selection_GetPanWithRockAnim( iState ) : iState;
}

// The player and all others part ways here: his flinch follows from the item and is fixed, theirs
// follows from the bone and is varied at random.
int Tovak_Animation_Table::GetFlinchAnim( int iPosture, int iItemType, uint32_t uRequestFlags, int iBone, bool bAiming,
                                          bool bRifleAtTheRun, bool bPanWithRock )
{
    // The posture later serves as an index into the player's list, so it has to be checked first.
    if ( !MIREO_VERIFY( iPosture >= 0 && iPosture < TOVAK_NUM_HUMAN_POSTURES, "Invalid posture" ) )
        return TOVAK_ANIM_NULL;
    const Tovak_Body_Region eRegion = Tovak_Animation::GetBoneBodyRegion( iBone );
    // A bone that belongs to no region causes no flinch. This holds for the player too, although
    // his flinch does not depend on the region.
    if ( eRegion == TOVAK_NUM_BODY_REGIONS )
        return TOVAK_ANIM_NULL;
    if ( uRequestFlags & TOVAK_ANIMFLAG_PLAYER )
        return Selection_GetPlayerFlinches( iItemType, bAiming, bRifleAtTheRun, bPanWithRock )[iPosture];
    return GetRandomEquivalent( Selection_GetBodyFlinch( iPosture, eRegion, uRequestFlags & TOVAK_ANIMFLAG_FORWARD ) );
}

// Draws from a fixed list and so works before BuildLookupTables. Each of the 16 entries is equally
// likely, which makes 10 in 16 deaths standing, 4 crouched and 2 prone; an entry listed twice
// would come up twice as often.
int Tovak_Animation_Table::GetRandomDeathAnim()
{
    static constexpr int DEATHS[] = {
        TOVAK_ANIM_STAND_DEATH_F_1, TOVAK_ANIM_STAND_DEATH_F_2, TOVAK_ANIM_STAND_DEATH_F_3, TOVAK_ANIM_PRONE_DEATH_1,
        TOVAK_ANIM_STAND_DEATH_L,   TOVAK_ANIM_STAND_DEATH_R,   TOVAK_ANIM_STAND_DEATH_R_1, TOVAK_ANIM_PRONE_DEATH_2,
        TOVAK_ANIM_STAND_DEATH_B_1, TOVAK_ANIM_STAND_DEATH_B_2, TOVAK_ANIM_STAND_DEATH_B_3, TOVAK_ANIM_STAND_DEATH_B_4,
        TOVAK_ANIM_CROUCH_DEATH_F,  TOVAK_ANIM_CROUCH_DEATH_L,  TOVAK_ANIM_CROUCH_DEATH_R,  TOVAK_ANIM_CROUCH_DEATH_B,
    };
    const int iState = DEATHS[Selection_PickRandom( std::size( DEATHS ) )];
    return MIREO_VERIFY( IsDeathAnim( iState ), "Random death table contains non-death anims" ) ? iState : TOVAK_ANIM_NULL;
}

int Tovak_Animation_Table::GetRandomEquivalent( int iState )
{
    if ( iState == TOVAK_ANIM_NULL || !MIREO_VERIFY( IsHumanAnim( iState ), "Invalid anim index" ) )
        return TOVAK_ANIM_NULL;
    // Before the build every link is 0: from state 5 the walk would go to 0 and stay there, never
    // getting back to 5, and the loop below would not end.
    if ( !s_xTables.m_bBuilt )
        return iState;

    // The first walk round the circle counts its members, the state itself included.
    size_t uEquivalents = 1;
    for ( int iOther = s_xTables.m_aiNextEquivalent[iState]; iOther != iState; iOther = s_xTables.m_aiNextEquivalent[iOther] )
        ++uEquivalents;
    // Takes 0 to uEquivalents - 1 steps, so the given state can be drawn as well. In a circle of
    // 4, 9 and 12, two steps from 9 end at 4. A state without equals draws no random number.
    for ( size_t uSteps = uEquivalents > 1 ? Selection_PickRandom( uEquivalents ) : 0; uSteps > 0; --uSteps )
        iState = s_xTables.m_aiNextEquivalent[iState];
    return iState;
}

// Called again as each animation goes on or ends, it leads through the sequence out, hold, in. To
// change sides he first has to go back in: leaning out left while right is asked for gives left
// and in, and once that has finished, right and out.
uint32_t Tovak_Animation_Table::GetCoverToFireFlags( int iCurrentState, bool bSwapInAndOut, bool bCurrentFinished,
                                                     uint32_t uRequestFlags )
{
    const uint32_t uDirection = uRequestFlags & BOTH_SIDES;
    MIREO_ASSERT( uDirection != ( TOVAK_ANIMFLAG_LEFT | TOVAK_ANIMFLAG_RIGHT ), "Both left and right set!" );
    // Without a side there is nothing to lean out to, and 0 stands for staying in cover.
    const uint32_t uLeanOut = uDirection ? uDirection | TOVAK_ANIMFLAG_OUT : 0;
    if ( iCurrentState == TOVAK_ANIM_NULL )
        return uLeanOut;
    if ( !MIREO_VERIFY( IsHumanAnim( iCurrentState ), "Invalid anim state" ) )
        return 0;

    const uint32_t uCurrentFlags = GetAnimFlags( iCurrentState );
    const uint32_t uSide = uCurrentFlags & BOTH_SIDES;
    // The current row must have exactly one side, because the answers below carry it on.
    if ( !MIREO_VERIFY( uSide != 0 && uSide != BOTH_SIDES, "Bad direction flags on anim" ) )
        return 0;

    // A movement is always played to its end.
    const bool bGoingIn = uCurrentFlags & ( bSwapInAndOut ? TOVAK_ANIMFLAG_OUT : TOVAK_ANIMFLAG_IN );
    // Swapping exchanges how the current row's two flags are read, so a row marked "out" counts as
    // going in. The flags returned are not swapped.
    const bool bGoingOut = uCurrentFlags & ( bSwapInAndOut ? TOVAK_ANIMFLAG_IN : TOVAK_ANIMFLAG_OUT );
    // Once he is back in cover, the side may change freely, so the new wish is followed from here.
    if ( bGoingIn )
        return bCurrentFinished ? uLeanOut : uSide | TOVAK_ANIMFLAG_IN;
    if ( bGoingOut && !bCurrentFinished )
        return uSide | TOVAK_ANIMFLAG_OUT;
    // He is now fully out, or holds a row marked neither in nor out. If the side asked for is the
    // current one he stays, and the side alone is returned; for the other side or none he goes
    // back in on the side where he is.
    return uSide == uDirection ? uSide : uSide | TOVAK_ANIMFLAG_IN;
}
