/*
 * Answers questions about a human animation state from its row in a constant table. Two helpers
 * turn a state number into a row or, failing that, into an empty row of no type and no flags, so
 * the questions built on them need little error handling of their own. A state is then judged by
 * its type, its flags, its place in a run of neighbouring states, or a mix of these. The runs
 * depend on the order of the Tovak_AnimState values, so adding or moving a state there can change
 * answers here. Nothing is written, so calls may come in whatever order.
 */
#include "Animation/Tovak_Animation_Table.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <initializer_list>

namespace
{
// Stands for every state that has no row: of no kind, and without flags.
constexpr Tovak_Animation_Table_Entry s_xNoRow = { TOVAK_ANIM_NULL, nullptr, static_cast<Tovak_AnimType>( -1 ), 0 };

// The state is itself the index, which works only while the rows stand in state order. The range
// test comes first because indexing a std::span is not bounds-checked. TOVAK_ANIM_NULL passes in
// silence, other numbers outside the table are reported, and both get the empty row.
const Tovak_Animation_Table_Entry& AnimationTable_GetRow( int eIndex )
{
    if ( Tovak_Animation_Table::IsHumanAnim( eIndex ) )
        return Tovak_Animation_Table::GetRows()[eIndex];
    MIREO_ASSERT( eIndex == TOVAK_ANIM_NULL, "Invalid anim index" );
    return s_xNoRow;
}

// For questions that make sense only about a real state: TOVAK_ANIM_NULL is reported here too,
// where AnimationTable_GetRow lets it pass.
const Tovak_Animation_Table_Entry& AnimationTable_GetRowStrictly( int iState )
{
    return MIREO_VERIFY( Tovak_Animation_Table::IsHumanAnim( iState ), "Invalid anim type" )
               ? Tovak_Animation_Table::GetRows()[iState]
               : s_xNoRow;
}

// Takes plain ints, so it serves for lists of states and, in UsesCrouchedSecondaryPosture, for
// lists of types. No row is read, so a number outside the table is simply not found.
bool AnimationTable_IsAmong( int iValue, std::initializer_list<int> aiValues )
{
    return std::ranges::find( aiValues, iValue ) != aiValues.end();
}

// Both ends count.
bool AnimationTable_IsBetween( int iState, int iFirst, int iLast )
{
    return iState >= iFirst && iState <= iLast;
}

// One of the given flags is enough, which lets IsVehicleTransferAnim ask for "in or out" with a
// single call.
bool AnimationTable_IsVehicleAnimWith( int iState, uint32_t uFlags )
{
    // Answered before the strict lookup below, which would report it.
    if ( iState == TOVAK_ANIM_NULL )
        return false;
    const Tovak_Animation_Table_Entry& xRow = AnimationTable_GetRowStrictly( iState );
    // The in and out flags are also used on cover-to-fire rows (see IsReverseDirection), so the
    // flags alone do not prove a vehicle animation.
    return xRow.m_eVehicleType != TOVAK_VEHICLE_NULL && ( xRow.m_uFlags & uFlags );
}
}

uint32_t Tovak_Animation_Table::GetAnimHash( int iState )
{
    return AnimationTable_GetRow( iState ).m_uNameHash;
}

// Searches the rows from the first to the last, so the cost grows with the number of animations.
int Tovak_Animation_Table::GetAnimFromHash( uint32_t uHash )
{
    for ( const Tovak_Animation_Table_Entry& xRow : GetRows() )
    {
        if ( xRow.m_uNameHash == uHash )
            return xRow.m_eState;
    }
    // An unset hash means that no animation was named and gives TOVAK_ANIM_NULL quietly; a hash
    // that was set but fits no row is reported.
    MIREO_ASSERT( uHash == MIREO_HASH_ID_UNSET, "Couldn't convert hash to anim" );
    return TOVAK_ANIM_NULL;
}

const char* Tovak_Animation_Table::GetAnimName( int iState )
{
    const char* szName = AnimationTable_GetRow( iState ).m_szName;
    // The empty row has no name, so the state number must tell its two causes apart:
    // TOVAK_ANIM_NULL reads "Null", a number outside the table "Invalid".
    return szName ? szName : iState == TOVAK_ANIM_NULL ? "Null" : "Invalid";
}

uint32_t Tovak_Animation_Table::GetAnimFlags( int iState )
{
    return AnimationTable_GetRowStrictly( iState ).m_uFlags;
}

bool Tovak_Animation_Table::IsAnimOfType( int iState, int iAnimType )
{
    // The empty row's type is -1, so asking for type -1 with TOVAK_ANIM_NULL would compare equal;
    // the range test makes that false. The row is fetched first, so a bad number is still
    // reported.
    return AnimationTable_GetRow( iState ).m_eType == iAnimType && IsHumanAnim( iState );
}

bool Tovak_Animation_Table::IsSecondaryAnim( int iState )
{
    return AnimationTable_GetRow( iState ).m_uFlags & TOVAK_ANIMFLAG_SECONDARY;
}

// A special rest that does not carry the rest type has to be added to this list, which
// IsSecondaryRestAnim relies on as well.
bool Tovak_Animation_Table::IsRestAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_REST ) ||
           AnimationTable_IsAmong( iState,
                                   { TOVAK_ANIM_STAND_POSE_REST, TOVAK_ANIM_CROUCH_POSE_REST, TOVAK_ANIM_2ND_POSE_MACH_REST,
                                     TOVAK_ANIM_2ND_POSE_PISTOL_REST, TOVAK_ANIM_2ND_POSE_RIFLE_REST } );
}

bool Tovak_Animation_Table::IsSecondaryRestAnim( int iState )
{
    return IsRestAnim( iState ) && IsSecondaryAnim( iState );
}

// The ranges take in whatever lies between their ends: a state placed between the first and the
// third sentry fidget becomes a fidget without a change here.
bool Tovak_Animation_Table::IsFidgetAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_FIDGET ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_STAND_MACH_SENTRYFIDGET_F1, TOVAK_ANIM_STAND_MACH_SENTRYFIDGET_F3 ) ||
           AnimationTable_IsAmong( iState, { TOVAK_ANIM_SPECIAL_FIDGET_SCRATCHBACK, TOVAK_ANIM_SPECIAL_FIDGET_SCRATCHHEAD,
                                             TOVAK_ANIM_SPECIAL_FIDGET_TIESHOELACES } ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_CROUCH_POSE_FORWARD, TOVAK_ANIM_SPECIAL_CROUCH_POSE_RIGHT ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_STAND_POSE_FORWARD, TOVAK_ANIM_SPECIAL_STAND_POSE_RIGHT ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_CROUCH_MACH_POSE_1, TOVAK_ANIM_SPECIAL_STAND_RIFLE_POSE_2 );
}

bool Tovak_Animation_Table::IsMovementAnim( int iState )
{
    const Tovak_Animation_Table_Entry& xRow = AnimationTable_GetRow( iState );
    switch ( xRow.m_eType )
    {
    case TOVAK_ANIMTYPE_WALK:
    case TOVAK_ANIMTYPE_JOG:
    case TOVAK_ANIMTYPE_RUN: return true;
    // A hug type covers both moving and resting rows; a direction flag marks the moving ones.
    case TOVAK_ANIMTYPE_HUG_LEFT:
    case TOVAK_ANIMTYPE_HUG_RIGHT:
    case TOVAK_ANIMTYPE_HUG_OUT: return xRow.m_uFlags & TOVAK_ANIMFLAG_EVERY_DIRECTION;
    default:
        return iState == TOVAK_ANIM_STAND_MACH_SENTRYWALK_F ||
               AnimationTable_IsBetween( iState, TOVAK_ANIM_WOUNDED_LEFT_ARM, TOVAK_ANIM_WOUNDED_TORSO ) ||
               AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_TRIPWIRE_WALK_B, TOVAK_ANIM_SPECIAL_TRIPWIRE_WALK_R );
    }
}

bool Tovak_Animation_Table::IsPivotAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_PIVOT );
}

bool Tovak_Animation_Table::IsReloadAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_RELOAD );
}

// Hip aiming counts as aiming, so a caller that must tell the two apart has to ask IsHipAimAnim as
// well.
bool Tovak_Animation_Table::IsAimAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_AIM ) || IsHipAimAnim( iState ) ||
           AnimationTable_IsAmong( iState, { TOVAK_ANIM_2ND_STAND_MACH_HIGHAIM, TOVAK_ANIM_2ND_POSE_MACH_AIM,
                                             TOVAK_ANIM_2ND_POSE_PISTOL_AIM, TOVAK_ANIM_2ND_POSE_RIFLE_AIM } );
}

bool Tovak_Animation_Table::IsHipAimAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_HIP_AIM );
}

// Hip fire counts as fire, whereas the cover-to-fire type does not and has its own question.
bool Tovak_Animation_Table::IsFireAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_FIRE ) || IsAnimOfType( iState, TOVAK_ANIMTYPE_HIP_FIRE ) ||
           AnimationTable_IsAmong( iState, { TOVAK_ANIM_2ND_STAND_MACH_HIGHFIRE, TOVAK_ANIM_2ND_POSE_MACH_FIRE,
                                             TOVAK_ANIM_2ND_POSE_PISTOL_FIRE, TOVAK_ANIM_2ND_POSE_RIFLE_FIRE } );
}

bool Tovak_Animation_Table::IsCoverToFireAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_COVER_TO_FIRE );
}

// The kinds overlap: TOVAK_ANIM_SPECIAL_CORPSE_DOWN is also a corpse animation and
// TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_DEATH also a wounded one. GetRandomDeathAnim checks its pick
// with this method.
bool Tovak_Animation_Table::IsDeathAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_DEATH ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_CORPSE_LIFT, TOVAK_ANIM_SPECIAL_CORPSE_LOWER ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_VEHICLE_DRIVER_DEATH, TOVAK_ANIM_SPECIAL_TANK_BURNING_DEATH ) ||
           AnimationTable_IsAmong( iState, { TOVAK_ANIM_SPECIAL_CORPSE_DOWN, TOVAK_ANIM_SPECIAL_STAND_WOUNDED_DEATH,
                                             TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_DEATH, TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_DEATH,
                                             TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_DEATH } );
}

bool Tovak_Animation_Table::IsFlinchAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_FLINCH ) || iState == TOVAK_ANIM_2ND_SPECIAL_MOTORBIKE1_DRIVER_FLINCH;
}

bool Tovak_Animation_Table::IsSlingAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_SLING );
}

bool Tovak_Animation_Table::IsUnslingAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_UNSLING );
}

bool Tovak_Animation_Table::IsDiscardAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_DISCARD );
}

bool Tovak_Animation_Table::IsMoveWeaponAnim( int iState )
{
    return IsAnimOfType( iState, TOVAK_ANIMTYPE_MOVE_WEAPON );
}

bool Tovak_Animation_Table::IsVehicleTransferAnim( int iState )
{
    return AnimationTable_IsVehicleAnimWith( iState, TOVAK_ANIMFLAG_IN | TOVAK_ANIMFLAG_OUT );
}

bool Tovak_Animation_Table::IsVehicleEnterAnim( int iState )
{
    return AnimationTable_IsVehicleAnimWith( iState, TOVAK_ANIMFLAG_IN );
}

bool Tovak_Animation_Table::IsVehicleLeaveAnim( int iState )
{
    return AnimationTable_IsVehicleAnimWith( iState, TOVAK_ANIMFLAG_OUT );
}

// Goes by state number and not by type, so a row of the run type outside these two ranges is not
// counted, though IsMovementAnim counts it.
bool Tovak_Animation_Table::IsRunAnim( int iState )
{
    return AnimationTable_IsBetween( iState, TOVAK_ANIM_STAND_MACH_RUN_F, TOVAK_ANIM_STAND_MACH_RUN_R ) ||
           AnimationTable_IsBetween( iState, TOVAK_ANIM_CROUCH_MACH_RUN_F, TOVAK_ANIM_CROUCH_MACH_RUN_R );
}

bool Tovak_Animation_Table::IsCorpseAnim( int iState )
{
    return AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_CORPSE_WALK, TOVAK_ANIM_SPECIAL_CORPSE_LOWER ) ||
           iState == TOVAK_ANIM_SPECIAL_CORPSE_DOWN;
}

bool Tovak_Animation_Table::IsWoundedAnim( int iState )
{
    return AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_STAND_WOUNDED_FALL, TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_DEATH );
}

bool Tovak_Animation_Table::IsWoundedFallAnim( int iState )
{
    return AnimationTable_IsAmong( iState, { TOVAK_ANIM_SPECIAL_STAND_WOUNDED_FALL, TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_FALL,
                                             TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_FALL } );
}

bool Tovak_Animation_Table::IsWoundedLoopAnim( int iState )
{
    return AnimationTable_IsAmong( iState, { TOVAK_ANIM_SPECIAL_STAND_WOUNDED_LOOP, TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_LOOP,
                                             TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_LOOP } );
}

bool Tovak_Animation_Table::IsPostureChangeAnim( int iState )
{
    return AnimationTable_IsBetween( iState, TOVAK_ANIM_SPECIAL_STAND_TOCROUCH, TOVAK_ANIM_SPECIAL_PRONE_PAN_TOCROUCH );
}

bool Tovak_Animation_Table::IsAnimLooped( int iState )
{
    const Tovak_Animation_Table_Entry& xRow = AnimationTable_GetRowStrictly( iState );
    switch ( xRow.m_eType )
    {
    case TOVAK_ANIMTYPE_REST:
    case TOVAK_ANIMTYPE_WALK:
    case TOVAK_ANIMTYPE_JOG:
    case TOVAK_ANIMTYPE_RUN:
    case TOVAK_ANIMTYPE_PIVOT:
    case TOVAK_ANIMTYPE_HUG_LEFT:
    case TOVAK_ANIMTYPE_HUG_RIGHT:
    case TOVAK_ANIMTYPE_HUG_OUT:
    case TOVAK_ANIMTYPE_MOVE_WEAPON: return true;
    // A secondary fidget does not loop even if its row has the looped flag; IsAnimToPlayHeldAtEnd
    // holds it at its end instead.
    case TOVAK_ANIMTYPE_FIDGET: return ( xRow.m_uFlags & TOVAK_ANIMFLAG_LOOPED ) && !( xRow.m_uFlags & TOVAK_ANIMFLAG_SECONDARY );
    case TOVAK_ANIMTYPE_FIRE:
    case TOVAK_ANIMTYPE_HIP_FIRE:
    case TOVAK_ANIMTYPE_COVER_TO_FIRE:
    case TOVAK_ANIMTYPE_SPECIAL: return xRow.m_uFlags & TOVAK_ANIMFLAG_LOOPED;
    default: return false;
    }
}

bool Tovak_Animation_Table::IsAnimToPlayHeldAtEnd( int iState )
{
    const Tovak_Animation_Table_Entry& xRow = AnimationTable_GetRowStrictly( iState );
    switch ( xRow.m_eType )
    {
    // These stay in their last pose whatever their flags say; for the types further down the flags
    // decide.
    case TOVAK_ANIMTYPE_AIM:
    case TOVAK_ANIMTYPE_HIP_AIM:
    case TOVAK_ANIMTYPE_SLING:
    case TOVAK_ANIMTYPE_UNSLING:
    case TOVAK_ANIMTYPE_DISCARD: return true;
    case TOVAK_ANIMTYPE_FIDGET:
    case TOVAK_ANIMTYPE_FLINCH: return xRow.m_uFlags & ( TOVAK_ANIMFLAG_SECONDARY | TOVAK_ANIMFLAG_HELD_AT_END );
    default: return xRow.m_uFlags & TOVAK_ANIMFLAG_HELD_AT_END;
    }
}

// The scales stand in the order standing, crouched, prone: a speed of 5 becomes 3 when crouched.
// Prone gives 0, and so does an unknown posture after a report.
float Tovak_Animation_Table::GetPostureSpeedScale( int iPosture )
{
    constexpr float SCALES[TOVAK_NUM_HUMAN_POSTURES] = { 1.0f, 0.6f, 0.0f };
    return MIREO_VERIFY( iPosture >= 0 && iPosture < TOVAK_NUM_HUMAN_POSTURES, "Unknown posture" ) ? SCALES[iPosture] : 0.0f;
}

bool Tovak_Animation_Table::ArePosturesDisjoint( int iState, int iOtherState )
{
    // Equality is tested first because two rows without posture flags would otherwise count as
    // disjoint, even a row and itself.
    if ( iState == iOtherState || !MIREO_VERIFY( IsHumanAnim( iState ) && IsHumanAnim( iOtherState ), "Invalid human anim" ) )
        return false;
    // Standing against crouched shares no flag and gives true; standing against a row marked for
    // both gives false.
    return !( GetAnimFlags( iState ) & GetAnimFlags( iOtherState ) & TOVAK_ANIMFLAG_EVERY_POSTURE );
}

bool Tovak_Animation_Table::IsReverseDirection( int iState, uint32_t uRequestFlags )
{
    // Fetched before the range test so that a bad number is reported, while TOVAK_ANIM_NULL gives
    // a quiet false.
    const Tovak_Animation_Table_Entry& xRow = AnimationTable_GetRow( iState );
    if ( !IsHumanAnim( iState ) )
        return false;
    // Here the opposites are in and out, not the sides. If the request has both, "in" decides; if
    // it has neither, the answer is false.
    if ( xRow.m_eType == TOVAK_ANIMTYPE_COVER_TO_FIRE )
    {
        if ( uRequestFlags & TOVAK_ANIMFLAG_IN )
            return xRow.m_uFlags & TOVAK_ANIMFLAG_OUT;
        return ( uRequestFlags & TOVAK_ANIMFLAG_OUT ) && ( xRow.m_uFlags & TOVAK_ANIMFLAG_IN );
    }

    // One shared direction rules out a reversal: forward and left against a row of forward and
    // right ends here.
    if ( uRequestFlags & xRow.m_uFlags & TOVAK_ANIMFLAG_EVERY_DIRECTION )
        return false;
    // A side outranks forward and back: a request for forward and left against a row that has only
    // back gives false, since only right is looked for.
    if ( uRequestFlags & TOVAK_ANIMFLAG_LEFT )
        return xRow.m_uFlags & TOVAK_ANIMFLAG_RIGHT;
    if ( uRequestFlags & TOVAK_ANIMFLAG_RIGHT )
        return xRow.m_uFlags & TOVAK_ANIMFLAG_LEFT;
    if ( uRequestFlags & TOVAK_ANIMFLAG_FORWARD )
        return xRow.m_uFlags & TOVAK_ANIMFLAG_BACK;
    return MIREO_VERIFY( uRequestFlags & TOVAK_ANIMFLAG_BACK, "No direction specified" ) &&
           ( xRow.m_uFlags & TOVAK_ANIMFLAG_FORWARD );
}

bool Tovak_Animation_Table::UsesCrouchedSecondaryPosture( int iPrimaryState, int iSecondaryType, bool bPlayer )
{
    const bool bHoldsWeapon =
        AnimationTable_IsAmong( iSecondaryType, { TOVAK_ANIMTYPE_AIM, TOVAK_ANIMTYPE_HIP_AIM, TOVAK_ANIMTYPE_FIRE,
                                                  TOVAK_ANIMTYPE_HIP_FIRE, TOVAK_ANIMTYPE_MOVE_WEAPON } );
    // Resting arms follow the crouched posture for the player only; types outside the list never
    // do.
    if ( !bHoldsWeapon && !( bPlayer && iSecondaryType == TOVAK_ANIMTYPE_REST ) )
        return false;
    if ( AnimationTable_IsBetween( iPrimaryState, TOVAK_ANIM_STAND_MACH_WALK_PLAYER_B, TOVAK_ANIM_STAND_MACH_WALK_PLAYER_R ) )
        return MIREO_VERIFY( bPlayer, "NPCs shouldn't be playing player walk anims" );
    // The first range runs from the jog to the pivot and includes every state numbered between
    // them.
    return AnimationTable_IsBetween( iPrimaryState, TOVAK_ANIM_STAND_MACH_JOG_B, TOVAK_ANIM_STAND_MACH_PIVOT_R ) ||
           AnimationTable_IsBetween( iPrimaryState, TOVAK_ANIM_CROUCH_MACH_WALK_B, TOVAK_ANIM_CROUCH_MACH_WALK_R );
}
