/*
 * Answers questions about bones, and about the names, hash ids and playing of animations, mostly
 * from constant tables. The name of a nest, rat or eye animation is found by the distance of its
 * state from the first state of its list, and its hash id is formed from that name at each call.
 * Bones are read by number from one table, with fixed answers for numbers outside it. Initialise
 * has the look-up tables built, and the questions about looping and tweening rely on
 * Tovak_Animation_Table for human states.
 */
#include "Animation/Tovak_Animation.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Random.h"

#include <span>

namespace
{
// A row's place in the table is the number of its bone. The assert after the table compares only
// the counts, so two swapped rows would still compile and send hits to the wrong limb.
struct Animation_Bone
{
    // The coarser of the two: left collar and left hand share the left arm as region, while their
    // hit locations are its upper and its lower part.
    Tovak_Body_Region m_eRegion;
    Tovak_Hit_Location m_eHitLocation;
    bool m_bMain;
};

// clang-format off
constexpr Animation_Bone s_axBones[] =
{
    { TOVAK_BODY_REGION_TORSO,     TOVAK_HIT_LOCATION_LOWER_CHEST,     false }, // root
    { TOVAK_BODY_REGION_TORSO,     TOVAK_HIT_LOCATION_LOWER_CHEST,     true  }, // pelvis
    { TOVAK_BODY_REGION_TORSO,     TOVAK_HIT_LOCATION_LOWER_CHEST,     false }, // lower spine
    { TOVAK_BODY_REGION_TORSO,     TOVAK_HIT_LOCATION_UPPER_CHEST,     true  }, // middle spine
    { TOVAK_BODY_REGION_TORSO,     TOVAK_HIT_LOCATION_UPPER_CHEST,     true  }, // chest
    { TOVAK_BODY_REGION_HEAD,      TOVAK_HIT_LOCATION_HEAD,            false }, // neck
    { TOVAK_BODY_REGION_HEAD,      TOVAK_HIT_LOCATION_HEAD,            false }, // head
    { TOVAK_BODY_REGION_HEAD,      TOVAK_HIT_LOCATION_HEAD,            false }, // face 1
    { TOVAK_BODY_REGION_HEAD,      TOVAK_HIT_LOCATION_HEAD,            false }, // face 2
    { TOVAK_BODY_REGION_HEAD,      TOVAK_HIT_LOCATION_HEAD,            false }, // face 3
    { TOVAK_BODY_REGION_HEAD,      TOVAK_HIT_LOCATION_HEAD,            false }, // face 4
    { TOVAK_BODY_REGION_LEFT_ARM,  TOVAK_HIT_LOCATION_UPPER_LEFT_ARM,  false }, // left collar
    { TOVAK_BODY_REGION_LEFT_ARM,  TOVAK_HIT_LOCATION_UPPER_LEFT_ARM,  true  }, // left upper arm
    { TOVAK_BODY_REGION_LEFT_ARM,  TOVAK_HIT_LOCATION_LOWER_LEFT_ARM,  true  }, // left forearm
    { TOVAK_BODY_REGION_LEFT_ARM,  TOVAK_HIT_LOCATION_LOWER_LEFT_ARM,  false }, // left wrist
    { TOVAK_BODY_REGION_LEFT_ARM,  TOVAK_HIT_LOCATION_LOWER_LEFT_ARM,  false }, // left hand
    { TOVAK_BODY_REGION_RIGHT_ARM, TOVAK_HIT_LOCATION_UPPER_RIGHT_ARM, false }, // right collar
    { TOVAK_BODY_REGION_RIGHT_ARM, TOVAK_HIT_LOCATION_UPPER_RIGHT_ARM, true  }, // right upper arm
    { TOVAK_BODY_REGION_RIGHT_ARM, TOVAK_HIT_LOCATION_LOWER_RIGHT_ARM, true  }, // right forearm
    { TOVAK_BODY_REGION_RIGHT_ARM, TOVAK_HIT_LOCATION_LOWER_RIGHT_ARM, false }, // right wrist
    { TOVAK_BODY_REGION_RIGHT_ARM, TOVAK_HIT_LOCATION_LOWER_RIGHT_ARM, false }, // right hand
    { TOVAK_BODY_REGION_LEFT_LEG,  TOVAK_HIT_LOCATION_UPPER_LEFT_LEG,  true  }, // left thigh
    { TOVAK_BODY_REGION_LEFT_LEG,  TOVAK_HIT_LOCATION_LOWER_LEFT_LEG,  true  }, // left shin
    { TOVAK_BODY_REGION_LEFT_LEG,  TOVAK_HIT_LOCATION_LOWER_LEFT_LEG,  false }, // left foot
    { TOVAK_BODY_REGION_RIGHT_LEG, TOVAK_HIT_LOCATION_UPPER_RIGHT_LEG, true  }, // right thigh
    { TOVAK_BODY_REGION_RIGHT_LEG, TOVAK_HIT_LOCATION_LOWER_RIGHT_LEG, true  }, // right shin
    { TOVAK_BODY_REGION_RIGHT_LEG, TOVAK_HIT_LOCATION_LOWER_RIGHT_LEG, false }, // right foot
};
// clang-format on
static_assert( std::size( s_axBones ) == TOVAK_NUM_HUMAN_BONES );

// The names follow the states from TOVAK_ANIM_NEST_REST on. One put in the middle shifts all that
// come after it to another state.
constexpr const char* s_aszNestAnims[] = { "MG42std_rest", "MG42std_death", "MG42std_2ndgunrotate", "MG42std_2ndgunpitch" };
constexpr const char* s_aszEyeAnims[] = { "eye_blue_rest", "eye_blue_left", "eye_blue_left_right", "eye_blue_right",
                                          "eye_blue_loop" };
constexpr const char* s_aszLiveRatAnims[] = { "rat_rest", "rat_run", "rat_fidget" };
constexpr const char* s_aszDeadRatAnims[] = { "ratdead_death" };

const char* Animation_GetStateName( std::span<const char* const> aszNames, int iFirstState, int iState )
{
    // The first test keeps the index from being negative. With the five eye names, the first state
    // + 4 is the last that has a name, and + 5 gives null.
    return iState >= iFirstState && iState - iFirstState < std::ssize( aszNames ) ? aszNames[iState - iFirstState] : nullptr;
}

bool Animation_IsBone( int iBone )
{
    return iBone >= 0 && iBone < TOVAK_NUM_HUMAN_BONES;
}

Animation_Bone Animation_GetBone( int iBone )
{
    // Stands before the range check, so that a hit without a bone is not reported.
    if ( iBone == TOVAK_BONE_NONE )
        return s_axBones[TOVAK_BONE_CHEST];
    // The two counts lie outside the valid values. GetGoreAttachmentType, for one, answers such a
    // hit location with TOVAK_ATTACHMENT_NULL.
    if ( !MIREO_VERIFY( Animation_IsBone( iBone ), "Invalid bone number" ) )
        return { TOVAK_NUM_BODY_REGIONS, TOVAK_NUM_GORE_POINTS, false };
    return s_axBones[iBone];
}
}

void Tovak_Animation::Initialise()
{
    Tovak_Animation_Table::BuildLookupTables();
    Tovak_Animation_Vehicle::BuildVehicleAnimTables();
    // GetAttachmentRestAnim would build this table at its first call anyway. Done here, the work
    // falls before play.
    BuildRestAnimTable();
}

const char* Tovak_Animation::GetGunNestName( int iNestType )
{
    MIREO_ASSERT( iNestType >= 0 && iNestType < TOVAK_NUM_NEST_TYPES, "Invalid nest type" );
    // TOVAK_NEST_WITHOUT_MODEL passes the check and still gives null, so a caller must expect null
    // from a valid type.
    return iNestType == TOVAK_NEST_MG42 ? "MG42std" : nullptr;
}

const char* Tovak_Animation::GetGunNestAnimName( int iNestType, int iState )
{
    // A nest without a name has no animations either, whatever the state.
    return GetGunNestName( iNestType ) ? Animation_GetStateName( s_aszNestAnims, TOVAK_ANIM_NEST_REST, iState ) : nullptr;
}

uint32_t Tovak_Animation::GetGunNestAnimHash( int iNestType, int iState )
{
    return Mireo_CalculateHashID( GetGunNestAnimName( iNestType, iState ) );
}

int Tovak_Animation::GetGunNestAnimFromHash( int iNestType, uint32_t uHash )
{
    // Without a nest or a hash there is nothing to find, which is no error. A hash that fits none
    // of the states is reported below.
    if ( iNestType == TOVAK_NEST_NULL || uHash == MIREO_HASH_ID_UNSET )
        return TOVAK_ANIM_NULL;
    // The bounds are markers and no states themselves, so both are left out. Every step forms and
    // hashes a name again, which makes this way dearer than the one from state to hash.
    for ( int iState = TOVAK_ANIM_NEST_START + 1; iState < TOVAK_ANIM_NEST_END; ++iState )
    {
        if ( GetGunNestAnimHash( iNestType, iState ) == uHash )
            return iState;
    }
    MIREO_FAIL( "Unable to find anim from hash" );
    return TOVAK_ANIM_NULL;
}

const char* Tovak_Animation::GetRatName( int iRatType )
{
    if ( !MIREO_VERIFY( iRatType >= 0 && iRatType < TOVAK_NUM_RAT_TYPES, "Invalid Rat type" ) )
        return nullptr;
    return iRatType == TOVAK_RAT_LIVE ? "rat" : "ratdead";
}

const char* Tovak_Animation::GetRatAnimName( int iRatType, int iState )
{
    if ( !GetRatName( iRatType ) )
        return nullptr;
    // The dead rat's list has a single name, so every state but TOVAK_ANIM_RAT_DEATH gives null
    // for it.
    return iRatType == TOVAK_RAT_LIVE ? Animation_GetStateName( s_aszLiveRatAnims, TOVAK_ANIM_RAT_REST, iState )
                                      : Animation_GetStateName( s_aszDeadRatAnims, TOVAK_ANIM_RAT_DEATH, iState );
}

uint32_t Tovak_Animation::GetEyeAnimHash( int iState )
{
    return Mireo_CalculateHashID( Animation_GetStateName( s_aszEyeAnims, TOVAK_ANIM_EYE_REST, iState ) );
}

int Tovak_Animation::GetRandomEyeAnim()
{
    // The lowest bit of the random number is dropped, and the remainder picks one of the five
    // names: 27 becomes 13, 13 % 5 is 3, and TOVAK_ANIM_EYE_REST + 3 is "eye_blue_right".
    return TOVAK_ANIM_EYE_REST + static_cast<int>( ( Mireo_Random::GetValue() >> 1 ) % std::size( s_aszEyeAnims ) );
}

Tovak_Body_Region Tovak_Animation::GetBoneBodyRegion( int iBone )
{
    // Neck and face give TOVAK_BODY_REGION_HEAD as well, though IsHeadBone accepts only
    // TOVAK_BONE_HEAD.
    return Animation_GetBone( iBone ).m_eRegion;
}

Tovak_Hit_Location Tovak_Animation::GetBoneHitLocation( int iBone )
{
    return Animation_GetBone( iBone ).m_eHitLocation;
}

bool Tovak_Animation::IsMainBone( int iBone )
{
    // Reads the table without Animation_GetBone, so a number out of range is simply false, without
    // a report.
    return Animation_IsBone( iBone ) && s_axBones[iBone].m_bMain;
}

bool Tovak_Animation::IsAnimToPlayLooped( int iState )
{
    // To have no animation is a normal case, and must not reach the assert below.
    if ( iState == TOVAK_ANIM_NULL )
        return false;
    if ( Tovak_Animation_Table::IsHumanAnim( iState ) )
        return Tovak_Animation_Table::IsAnimLooped( iState );
    // The order of the vehicle states decides: those before TOVAK_ANIM_VEHICLE_DEATH loop, that
    // one and all after it do not. A new state must be added on the proper side.
    if ( iState > TOVAK_ANIM_VEHICLE_START && iState < TOVAK_ANIM_VEHICLE_END )
        return iState < TOVAK_ANIM_VEHICLE_DEATH;
    // Only eyes are left by now. States of nests and rats are not meant to be asked about here.
    MIREO_ASSERT( iState > TOVAK_ANIM_EYE_START && iState < TOVAK_ANIM_EYE_END, "Invalid anim" );
    return iState == TOVAK_ANIM_EYE_REST || iState == TOVAK_ANIM_EYE_LOOP;
}

bool Tovak_Animation::IsAnimToPlayPlainTween( int iState )
{
    return !Tovak_Animation_Table::IsCorpseAnim( iState );
}
