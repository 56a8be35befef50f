/*
 * Turns a vehicle type and an animation state into the hash of an animation name, and ties wrecks
 * to the vehicles they came from. Two constant tables drive it: one row for each vehicle type, and
 * one for each state with the classes that have it. GetVehicleAnim fills a table of hashes on
 * first use and reads from it afterwards; the names behind the hashes come from
 * MakeVehicleAnimName, which goes from wreck to live vehicle to base vehicle before it joins model
 * name and suffix. The hash table, its flag and the name buffer are the only state that changes.
 */
#include "Animation/Tovak_Animation_Vehicle.h"

#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_Hierarchy.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_String.h"

#include <algorithm>

namespace
{
// One row of the model table. Its position must equal m_eType, because lookups index the table
// with the type directly.
struct Vehicle_Model
{
    Tovak_Vehicle_Type m_eType;
    // Null marks a type without a model. GetVehicleSkin then gives null, and no animation hashes
    // are built for the row.
    const char* m_szName;
    Tovak_Vehicle_Class m_eClass;
    // TOVAK_VEHICLE_NULL means that the row is no wreck. Where it is set, it names a live type and
    // never another wreck, so one step is enough to get from a wreck to its vehicle.
    Tovak_Vehicle_Type m_eWreckOf = TOVAK_VEHICLE_NULL;
    // Tells a tank's four wrecks apart. Other wrecks leave it at front, which also keeps them on
    // the plain death state in GetVehicleDeathAnim.
    Tovak_Vehicle_DeathDirection m_eDirection = TOVAK_VEHICLE_DEATH_FRONT;
};

// clang-format off
constexpr Vehicle_Model s_axModels[] =
{   // type                                  model                      class                               wreck of                   hit from
    { TOVAK_VEHICLE_T34,                     "T34",                     TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_OPEL_DEAD,               "opel_dead",               TOVAK_VEHICLE_CLASS_TRUCK,          TOVAK_VEHICLE_OPEL },
    { TOVAK_VEHICLE_KINGTIGER,               "Kingtiger",               TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_RTRUCK_DEAD,             "rtruck_dead",             TOVAK_VEHICLE_CLASS_TRUCK,          TOVAK_VEHICLE_RTRUCK },
    { TOVAK_VEHICLE_KINGTIGER_DEAD,          "Kingtiger_dead",          TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_KINGTIGER,   TOVAK_VEHICLE_DEATH_FRONT },
    { TOVAK_VEHICLE_KUBELWAGEN,              "kubelwagen",              TOVAK_VEHICLE_CLASS_CAR },
    { TOVAK_VEHICLE_TIGER,                   "tiger",                   TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_TIGER_DEAD,              "tiger_dead",              TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_TIGER,       TOVAK_VEHICLE_DEATH_FRONT },
    { TOVAK_VEHICLE_UNUSED_8,                nullptr,                   TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_UNUSED_9,                nullptr,                   TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_T34_DEAD,                "T34_dead",                TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_T34,         TOVAK_VEHICLE_DEATH_FRONT },
    { TOVAK_VEHICLE_TRAIN,                   "Train",                   TOVAK_VEHICLE_CLASS_TRAIN },
    { TOVAK_VEHICLE_RHALFTRACK,              "rhalftrack",              TOVAK_VEHICLE_CLASS_HALFTRACK },
    { TOVAK_VEHICLE_L4TRAIN,                 "L4Train",                 TOVAK_VEHICLE_CLASS_TRAIN },
    { TOVAK_VEHICLE_RTRUCK,                  "Rtruck",                  TOVAK_VEHICLE_CLASS_TRUCK },
    { TOVAK_VEHICLE_OPEL,                    "Opel",                    TOVAK_VEHICLE_CLASS_TRUCK },
    { TOVAK_VEHICLE_TAXIPLANE,               "taxiplane",               TOVAK_VEHICLE_CLASS_PLANE },
    { TOVAK_VEHICLE_MOTORBIKE1,              "motorbike1",              TOVAK_VEHICLE_CLASS_MOTORBIKE },
    { TOVAK_VEHICLE_BM13,                    "bm13",                    TOVAK_VEHICLE_CLASS_ROCKET_LAUNCHER },
    { TOVAK_VEHICLE_IS_2,                    "IS_2",                    TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_IS_2_WINTER,             "IS_2_winter",             TOVAK_VEHICLE_CLASS_TANK },
    { TOVAK_VEHICLE_UNUSED_21,               nullptr,                   TOVAK_VEHICLE_CLASS_HALFTRACK },
    { TOVAK_VEHICLE_BA20,                    "ba20",                    TOVAK_VEHICLE_CLASS_ARMOURED_CAR },
    { TOVAK_VEHICLE_GERMAN_ARMOUREDCAR,      "german_armouredcar",      TOVAK_VEHICLE_CLASS_ARMOURED_CAR },
    { TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_CAMO, "german_armouredcar_camo", TOVAK_VEHICLE_CLASS_ARMOURED_CAR },
    { TOVAK_VEHICLE_UNUSED_25,               nullptr,                   TOVAK_VEHICLE_CLASS_HALFTRACK },
    { TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_DEAD, "german_armouredcar_dead", TOVAK_VEHICLE_CLASS_ARMOURED_CAR,   TOVAK_VEHICLE_GERMAN_ARMOUREDCAR },
    { TOVAK_VEHICLE_TIGER_DEAD_BACK,         "tiger_dead_back",         TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_TIGER,       TOVAK_VEHICLE_DEATH_BACK },
    { TOVAK_VEHICLE_TIGER_DEAD_LEFT,         "tiger_dead_left",         TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_TIGER,       TOVAK_VEHICLE_DEATH_LEFT },
    { TOVAK_VEHICLE_TIGER_DEAD_RIGHT,        "tiger_dead_right",        TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_TIGER,       TOVAK_VEHICLE_DEATH_RIGHT },
    { TOVAK_VEHICLE_KUBELWAGEN_CLOSED,       "kubelwagen_closed",       TOVAK_VEHICLE_CLASS_CAR },
    { TOVAK_VEHICLE_ARTILLERY,               "artillery",               TOVAK_VEHICLE_CLASS_TOWED_GUN },
    { TOVAK_VEHICLE_AAGUN,                   "aagun",                   TOVAK_VEHICLE_CLASS_TOWED_GUN },
    { TOVAK_VEHICLE_AAGUN_DEAD,              "aagun_dead",              TOVAK_VEHICLE_CLASS_TOWED_GUN,      TOVAK_VEHICLE_AAGUN },
    { TOVAK_VEHICLE_GHALFTRACK,              "ghalftrack",              TOVAK_VEHICLE_CLASS_HALFTRACK },
    { TOVAK_VEHICLE_ARTILLERY_DEAD,          "artillery_dead",          TOVAK_VEHICLE_CLASS_TOWED_GUN,      TOVAK_VEHICLE_ARTILLERY },
    { TOVAK_VEHICLE_KINGTIGER_DEAD_BACK,     "kingtiger_dead_back",     TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_KINGTIGER,   TOVAK_VEHICLE_DEATH_BACK },
    { TOVAK_VEHICLE_KINGTIGER_DEAD_LEFT,     "kingtiger_dead_left",     TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_KINGTIGER,   TOVAK_VEHICLE_DEATH_LEFT },
    { TOVAK_VEHICLE_KINGTIGER_DEAD_RIGHT,    "kingtiger_dead_right",    TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_KINGTIGER,   TOVAK_VEHICLE_DEATH_RIGHT },
    { TOVAK_VEHICLE_T34_DEAD_BACK,           "t34_dead_back",           TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_T34,         TOVAK_VEHICLE_DEATH_BACK },
    { TOVAK_VEHICLE_T34_DEAD_LEFT,           "t34_dead_left",           TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_T34,         TOVAK_VEHICLE_DEATH_LEFT },
    { TOVAK_VEHICLE_T34_DEAD_RIGHT,          "t34_dead_right",          TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_T34,         TOVAK_VEHICLE_DEATH_RIGHT },
    { TOVAK_VEHICLE_IS_2_DEAD,               "IS_2_dead",               TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2,        TOVAK_VEHICLE_DEATH_FRONT },
    { TOVAK_VEHICLE_IS_2_DEAD_BACK,          "IS_2_dead_back",          TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2,        TOVAK_VEHICLE_DEATH_BACK },
    { TOVAK_VEHICLE_IS_2_DEAD_LEFT,          "IS_2_dead_left",          TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2,        TOVAK_VEHICLE_DEATH_LEFT },
    { TOVAK_VEHICLE_IS_2_DEAD_RIGHT,         "IS_2_dead_right",         TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2,        TOVAK_VEHICLE_DEATH_RIGHT },
    { TOVAK_VEHICLE_IS_2_WINTER_DEAD,        "IS_2_winter_dead",        TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2_WINTER, TOVAK_VEHICLE_DEATH_FRONT },
    { TOVAK_VEHICLE_IS_2_WINTER_DEAD_BACK,   "IS_2_winter_dead_back",   TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2_WINTER, TOVAK_VEHICLE_DEATH_BACK },
    { TOVAK_VEHICLE_IS_2_WINTER_DEAD_LEFT,   "IS_2_winter_dead_left",   TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2_WINTER, TOVAK_VEHICLE_DEATH_LEFT },
    { TOVAK_VEHICLE_IS_2_WINTER_DEAD_RIGHT,  "IS_2_winter_dead_right",  TOVAK_VEHICLE_CLASS_TANK,           TOVAK_VEHICLE_IS_2_WINTER, TOVAK_VEHICLE_DEATH_RIGHT },
};
// clang-format on
static_assert( std::size( s_axModels ) == TOVAK_NUM_VEHICLE_TYPES );
// Checks at compile time that each row stands at the index of its own type, so a row added in the
// wrong place stops the build instead of giving a vehicle its neighbour's model.
static_assert( std::ranges::all_of( s_axModels, []( const auto& xRow ) { return &xRow - s_axModels == xRow.m_eType; } ) );

// Stands in for a type out of range, so that Vehicle_GetModel can always return a reference. Its
// null name and null class make the later steps end in null results.
constexpr Vehicle_Model s_xNoModel = { TOVAK_VEHICLE_NULL, nullptr, TOVAK_VEHICLE_CLASS_NULL };

// One bit for each class, at the position of the class's value, so that a state can list its
// classes in one mask. Trains have no name of their own here and so get only the states marked
// EveryClass.
enum Vehicle_ClassBit : uint32_t
{
    Tanks = 1 << TOVAK_VEHICLE_CLASS_TANK,
    Trucks = 1 << TOVAK_VEHICLE_CLASS_TRUCK,
    Motorbikes = 1 << TOVAK_VEHICLE_CLASS_MOTORBIKE,
    Cars = 1 << TOVAK_VEHICLE_CLASS_CAR,
    Halftracks = 1 << TOVAK_VEHICLE_CLASS_HALFTRACK,
    Planes = 1 << TOVAK_VEHICLE_CLASS_PLANE,
    RocketLaunchers = 1 << TOVAK_VEHICLE_CLASS_ROCKET_LAUNCHER,
    ArmouredCars = 1 << TOVAK_VEHICLE_CLASS_ARMOURED_CAR,
    TowedGuns = 1 << TOVAK_VEHICLE_CLASS_TOWED_GUN,
    // Sets all bits below the number of classes: ten classes, for example, would give 0x3FF.
    EveryClass = ( 1 << TOVAK_NUM_VEHICLE_CLASSES ) - 1
};

// One row for each state, found at state - FIRST_STATE. The row with a null suffix has an empty
// mask, so the class test turns it away before the suffix could be formatted.
struct Vehicle_Anim
{
    // Need not be unique: tanks and armoured cars both use "2ndturretrotate" under different
    // states. Their masks don't overlap, so one vehicle never sees both.
    const char* m_szSuffix;
    uint32_t m_uClasses;
};

// By state. Which doors there are depends on the seats.
// clang-format off
constexpr Vehicle_Anim s_axAnims[] =
{
    { "rest",                     EveryClass },
    { "forward",                  EveryClass },
    { "forward_shake",            Trucks | Motorbikes | Cars },
    { nullptr,                    0 },
    { "death",                    EveryClass },
    { "death_back",               Tanks },
    { "death_left",               Tanks },
    { "death_right",              Tanks },
    { "2ndwheelturn",             Trucks | Motorbikes | Cars | Halftracks | RocketLaunchers | ArmouredCars },
    { "2ndwheelforward",          Trucks | Motorbikes | Cars | Halftracks | RocketLaunchers },
    { "2ndwheelleft",             Tanks | Halftracks },
    { "2ndwheelright",            Tanks | Halftracks },
    { "2ndturretrotate",          Tanks },
    { "2ndturretpitch",           Tanks },
    { "2ndmachgunfrontrotate",    Tanks },
    { "2ndmachgunfrontpitch",     Tanks },
    { "recoil_front",             Tanks | TowedGuns },
    { "recoil_back",              Tanks },
    { "recoil_left",              Tanks },
    { "recoil_right",             Tanks },
    { "2ndrotorturn",             Planes },
    { "2ndturretrotate",          ArmouredCars },
    { "2ndturretpitch",           ArmouredCars },
    { "2ndhatchopen",             Tanks },
    { "2nd_backdoor_open",        Trucks | Halftracks },
    { "2nd_door_driver_enter",    EveryClass },
    { "2nd_door_driver_exit",     EveryClass },
    { "2nd_door_passenger_enter", EveryClass },
    { "2nd_door_passenger_exit",  EveryClass },
    { "2nd_door_rpass1_enter",    EveryClass },
    { "2nd_door_rpass1_exit",     EveryClass },
    { "2nd_door_rpass2_enter",    EveryClass },
    { "2nd_door_rpass2_exit",     EveryClass },
};
// clang-format on
constexpr int FIRST_STATE = TOVAK_ANIM_VEHICLE_START + 1;
// Proves only that the number of rows fits the states. The order has to be kept by hand, in step
// with the state enum.
static_assert( std::size( s_axAnims ) == TOVAK_ANIM_VEHICLE_END - FIRST_STATE );

// Includes the closing zero. The longest base name, "german_armouredcar", has 18 characters and
// the longest suffix, "2nd_door_passenger_enter", has 24, so with the underscore no name goes
// beyond 43. Check this again when adding longer ones.
constexpr size_t VEHICLE_MAX_ANIMATION_NAME = 100;

bool s_bVehicleAnimsInitialised = false;
// Wrecks and variants have full rows of their own, holding the hashes of their base vehicle, so a
// read needs no detour through the base type.
uint32_t s_aauAnimHashes[TOVAK_NUM_VEHICLE_TYPES][std::size( s_axAnims )];

bool Vehicle_IsType( int iType )
{
    return iType >= 0 && iType < TOVAK_NUM_VEHICLE_TYPES;
}

// Both ends of the enum range are markers and not states: START is left out by FIRST_STATE and END
// by the strict comparison.
bool Vehicle_IsState( int iState )
{
    return iState >= FIRST_STATE && iState < TOVAK_ANIM_VEHICLE_END;
}

const Vehicle_Model& Vehicle_GetModel( int iType )
{
    return MIREO_VERIFY( Vehicle_IsType( iType ), "Invalid vehicle type" ) ? s_axModels[iType] : s_xNoModel;
}

// Doesn't check the state, so callers must have passed it through Vehicle_IsState. The null class
// is ruled out first and never reaches the shift.
bool Vehicle_ClassHasState( Tovak_Vehicle_Class eClass, int iState )
{
    return eClass != TOVAK_VEHICLE_CLASS_NULL && ( s_axAnims[iState - FIRST_STATE].m_uClasses & ( 1u << eClass ) );
}

// What is played in place of the states that all vehicles take but not all have.
int Vehicle_GetPlayedState( Tovak_Vehicle_Class eClass, int iState )
{
    // Reverse always plays as forward; the shake falls back to forward only for classes without
    // one, so a truck keeps it and a tank doesn't.
    if ( iState == TOVAK_ANIM_VEHICLE_REVERSE ||
         ( iState == TOVAK_ANIM_VEHICLE_FORWARD_SHAKE && !Vehicle_ClassHasState( eClass, iState ) ) )
        iState = TOVAK_ANIM_VEHICLE_FORWARD;
    // Must come after the swap above: a towed gun asked for reverse first gets forward and then,
    // here, rest.
    if ( ( eClass == TOVAK_VEHICLE_CLASS_TRAIN && iState == TOVAK_ANIM_VEHICLE_DEATH ) ||
         ( eClass == TOVAK_VEHICLE_CLASS_TOWED_GUN && iState == TOVAK_ANIM_VEHICLE_FORWARD ) )
        return TOVAK_ANIM_VEHICLE_REST;
    return iState;
}

// Of the turning; that of the pitching follows it.
int Vehicle_GetTurretState( int iType, int iGun )
{
    switch ( Tovak_Animation_Vehicle::GetVehicleAnimClass( iType ) )
    {
    case TOVAK_VEHICLE_CLASS_TANK:
        // Gun 0 is the turret and gun 1 the machine gun; a tank has no state for any other number.
        // An armoured car ignores the number and always gives its turret.
        return iGun == 0   ? TOVAK_ANIM_TANK_SECONDARY_TURRET_ROTATE
               : iGun == 1 ? TOVAK_ANIM_TANK_SECONDARY_MACHGUN_ROTATE
                           : TOVAK_ANIM_NULL;
    case TOVAK_VEHICLE_CLASS_ARMOURED_CAR: return TOVAK_ANIM_ARMOUREDCAR_SECONDARY_TURRET_ROTATE;
    default: return TOVAK_ANIM_NULL;
    }
}

// Gives 0 when there is no skin, so two types without skins count as equal here.
int Vehicle_CountBones( int iType )
{
    const Mireo_Hierarchy* pxSkin = Tovak_Animation_Vehicle::GetVehicleSkin( iType );
    return pxSkin ? pxSkin->NumberOfBones : 0;
}
}

const char* Tovak_Animation_Vehicle::GetVehicleName( int iType )
{
    return Vehicle_GetModel( iType ).m_szName;
}

// Looks up the type's own model and not its base, so a wreck gets the wreck's skin.
const Mireo_Hierarchy* Tovak_Animation_Vehicle::GetVehicleSkin( int iType )
{
    const char* szName = GetVehicleName( iType );
    return szName ? Mireo_Animation_System::FindSkin( szName ) : nullptr;
}

Tovak_Vehicle_Class Tovak_Animation_Vehicle::GetVehicleAnimClass( int iType )
{
    return Vehicle_GetModel( iType ).m_eClass;
}

// Checks the range itself and reports nothing, which lets IsDeadVehicleType be asked about any
// number. TIGER_DEAD_LEFT gives TIGER, and TIGER gives TIGER.
int Tovak_Animation_Vehicle::GetLiveVehicleType( int iType )
{
    return Vehicle_IsType( iType ) && s_axModels[iType].m_eWreckOf != TOVAK_VEHICLE_NULL ? s_axModels[iType].m_eWreckOf : iType;
}

// Searches the table for the wreck of a live type. A TIGER hit from the left gives
// TIGER_DEAD_LEFT, an OPEL gives OPEL_DEAD from any side, and a MOTORBIKE1, which has no wreck,
// gives itself.
int Tovak_Animation_Vehicle::GetDeathModel( int iLiveType, int iDirection )
{
    if ( !MIREO_VERIFY( iDirection >= 0 && iDirection < TOVAK_NUM_VEHICLE_DEATH_DIRECTIONS, "Bad vehicle death model" ) )
        iDirection = TOVAK_VEHICLE_DEATH_FRONT;
    for ( const Vehicle_Model& xModel : s_axModels )
    {
        // The test for a wreck matters when iLiveType is TOVAK_VEHICLE_NULL: every live row holds
        // that value in m_eWreckOf and would match without it. The direction counts only for
        // tanks, as the other classes have one wreck at most.
        if ( IsDeadVehicleType( xModel.m_eType ) && xModel.m_eWreckOf == iLiveType &&
             ( xModel.m_eDirection == iDirection || xModel.m_eClass != TOVAK_VEHICLE_CLASS_TANK ) )
            return xModel.m_eType;
    }
    return iLiveType;
}

int Tovak_Animation_Vehicle::GetBaseVehicleType( int iType )
{
    // Wrecks are resolved first, so the cases below need only live types: IS_2_WINTER_DEAD becomes
    // IS_2_WINTER and then IS_2.
    const int iLiveType = GetLiveVehicleType( iType );
    switch ( iLiveType )
    {
    case TOVAK_VEHICLE_RTRUCK: return TOVAK_VEHICLE_OPEL;
    case TOVAK_VEHICLE_IS_2_WINTER: return TOVAK_VEHICLE_IS_2;
    case TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_CAMO: return TOVAK_VEHICLE_GERMAN_ARMOUREDCAR;
    case TOVAK_VEHICLE_KUBELWAGEN_CLOSED: return TOVAK_VEHICLE_KUBELWAGEN;
    default: return iLiveType;
    }
}

bool Tovak_Animation_Vehicle::IsDifferentVehicleModel( int iType, int iOtherType )
{
    if ( iType == TOVAK_VEHICLE_NULL || iOtherType == TOVAK_VEHICLE_NULL )
        return false;
    // Either difference is enough. A wreck and its live vehicle share a base, so for them the bone
    // count alone decides.
    return Vehicle_CountBones( iType ) != Vehicle_CountBones( iOtherType ) ||
           GetBaseVehicleType( iType ) != GetBaseVehicleType( iOtherType );
}

void Tovak_Animation_Vehicle::BuildVehicleAnimTables()
{
    if ( s_bVehicleAnimsInitialised )
        return;
    s_bVehicleAnimsInitialised = true;
    for ( const Vehicle_Model& xModel : s_axModels )
    {
        // The name is tested in the loop condition so that unused types are skipped; for them
        // MakeVehicleAnimName would report a missing name. Each name is hashed at once, before the
        // next call overwrites the shared buffer.
        for ( int iState = FIRST_STATE; xModel.m_szName && iState < TOVAK_ANIM_VEHICLE_END; ++iState )
            s_aauAnimHashes[xModel.m_eType][iState - FIRST_STATE] =
                Mireo_CalculateHashID( MakeVehicleAnimName( xModel.m_eType, iState ) );
    }
}

// Builds the name from the base vehicle and the state that is really played. TIGER_DEAD_LEFT in
// reverse gives "tiger_forward", and RTRUCK shaking gives "Opel_forward_shake".
const char* Tovak_Animation_Vehicle::MakeVehicleAnimName( int iType, int iState )
{
    if ( iState == TOVAK_ANIM_NULL )
        return nullptr;
    if ( !MIREO_VERIFY( Vehicle_IsState( iState ), "Unknown vehicle anim" ) )
    {
        MIREO_FAIL( "Requested invalid vehicle anim" );
        return nullptr;
    }

    const Vehicle_Model& xBase = Vehicle_GetModel( GetBaseVehicleType( iType ) );
    iState = Vehicle_GetPlayedState( xBase.m_eClass, iState );
    // The silent tests come first, so a missing name is reported only for a state that the class
    // has. Door states close the table, so one lower bound finds them all; they are open to every
    // class there, and IsDoorAnimValid decides for the vehicle.
    if ( !Vehicle_ClassHasState( xBase.m_eClass, iState ) ||
         ( iState >= TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER && !IsDoorAnimValid( xBase.m_eType, iState ) ) ||
         !MIREO_VERIFY( xBase.m_szName, "Unable to make anim name" ) )
        return nullptr;

    static char s_szName[VEHICLE_MAX_ANIMATION_NAME];
    Mireo_String::Format( s_szName, "%s_%s", xBase.m_szName, s_axAnims[iState - FIRST_STATE].m_szSuffix );
    return s_szName;
}

uint32_t Tovak_Animation_Vehicle::GetVehicleAnim( int iType, int iState )
{
    // The null state and null type leave quietly, before the reports. The name test also guards
    // the array access below, since a type out of range has no name either.
    if ( iState == TOVAK_ANIM_NULL || iType == TOVAK_VEHICLE_NULL ||
         !MIREO_VERIFY( Vehicle_IsState( iState ), "Requested invalid vehicle anim" ) ||
         !MIREO_VERIFY( GetVehicleName( iType ), "Unable to find base vehicle type" ) )
        return MIREO_HASH_ID_UNSET;
    BuildVehicleAnimTables();
    return s_aauAnimHashes[iType][iState - FIRST_STATE];
}

// Tries the states in order and returns the lowest one with this hash. States that play the same
// animation can't be told apart: for a TRAIN, the hash of death comes back as rest.
int Tovak_Animation_Vehicle::GetVehicleAnimFromHash( int iType, uint32_t uHash )
{
    if ( iType == TOVAK_VEHICLE_NULL || uHash == MIREO_HASH_ID_UNSET )
        return TOVAK_ANIM_NULL;
    for ( int iState = FIRST_STATE; iState < TOVAK_ANIM_VEHICLE_END; ++iState )
    {
        if ( GetVehicleAnim( iType, iState ) == uHash )
            return iState;
    }
    MIREO_FAIL( "Unable to find anim from hash" );
    return TOVAK_ANIM_NULL;
}

// A vehicle without such a gun needs no test here, because GetVehicleAnim answers the null state
// with an unset hash.
uint32_t Tovak_Animation_Vehicle::GetTurretRotateAnim( int iType, int iGun )
{
    return GetVehicleAnim( iType, Vehicle_GetTurretState( iType, iGun ) );
}

uint32_t Tovak_Animation_Vehicle::GetTurretPitchAnim( int iType, int iGun )
{
    const int iRotateState = Vehicle_GetTurretState( iType, iGun );
    // Relies on each pitch state directly following its rotate state. Null is tested before the 1
    // is added, as the sum would no longer be recognised as null.
    return iRotateState != TOVAK_ANIM_NULL ? GetVehicleAnim( iType, iRotateState + 1 ) : MIREO_HASH_ID_UNSET;
}

int Tovak_Animation_Vehicle::GetVehicleDeathAnim( int iType )
{
    // Keeps the death states in step with the directions, front 0 to right 3, so the direction can
    // simply be added. TIGER_DEAD_LEFT adds 2 and lands on the "death_left" state.
    static_assert( TOVAK_ANIM_TANK_DEATH_RIGHT - TOVAK_ANIM_VEHICLE_DEATH == TOVAK_VEHICLE_DEATH_RIGHT );
    return TOVAK_ANIM_VEHICLE_DEATH + static_cast<int>( Vehicle_GetModel( iType ).m_eDirection );
}

bool Tovak_Animation_Vehicle::IsVehicleDeathAnim( int iState )
{
    // Both ends belong to the range, which takes in the plain death and the tanks' other three. A
    // state inserted between them would count as a death too.
    return iState >= TOVAK_ANIM_VEHICLE_DEATH && iState <= TOVAK_ANIM_TANK_DEATH_RIGHT;
}

bool Tovak_Animation_Vehicle::IsRecoilAnim( int iState )
{
    // Works by range like the deaths. Towed guns have only the front recoil, the first of the
    // four.
    return iState >= TOVAK_ANIM_VEHICLE_RECOIL_FRONT && iState <= TOVAK_ANIM_TANK_RECOIL_RIGHT;
}

bool Tovak_Animation_Vehicle::IsVehicleExitAnim( int iState )
{
    return iState == TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN || iState == TOVAK_ANIM_VEHICLE_SECONDARY_BACKDOOR_OPEN;
}
