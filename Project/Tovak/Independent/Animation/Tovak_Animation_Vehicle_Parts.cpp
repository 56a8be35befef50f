/*
 * Ties the parts of a vehicle that can be hit to their marker names, hit ids and attachments. A
 * part is known by its row in the table of its vehicle class, and the tables are constant, so no
 * state is kept. A vehicle type leads to its class, the class to a table and the row to the rest;
 * going back, a hit id is searched for in the same table. For attachments the live type then picks
 * the model, while tanks add the part number to their first attachment. The order of the rows is
 * therefore what callers and masks rely on.
 */
#include "Animation/Tovak_Animation_Vehicle.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <span>

namespace
{
// A part has no number of its own: its row in the class table is the number that callers pass as
// iPart. Moving a row shifts the part numbers and crippling bits of the rows behind it.
struct Vehicle_Part
{
    const char* m_szMarker;
    Tovak_Attachment_Type m_eHitId;
    // Becomes the bit of this row in GetCripplingPartMask(); a row that leaves it out stays false.
    bool m_bCripples = false;
};
constexpr bool Cripples = true;

// clang-format off
constexpr Vehicle_Part s_axTankParts[] =
{
    { "trackl",       TOVAK_HIT_TRACK_LEFT },
    { "trackr",       TOVAK_HIT_TRACK_RIGHT },
    { "drum",         TOVAK_HIT_DRUM },
    { "cap",          TOVAK_HIT_DRUM_CAP },
    { "viewer",       TOVAK_HIT_VIEWER,             Cripples },
};
// The wheels are parts 0 to 3, so the crippling mask is binary 1111, or 15.
constexpr Vehicle_Part s_axTruckParts[] =
{
    { "frontwheell",  TOVAK_HIT_FRONT_WHEEL_LEFT,   Cripples },
    { "frontwheelr",  TOVAK_HIT_FRONT_WHEEL_RIGHT,  Cripples },
    { "backwheell",   TOVAK_HIT_BACK_WHEEL_LEFT,    Cripples },
    { "backwheelr",   TOVAK_HIT_BACK_WHEEL_RIGHT,   Cripples },
    { "fueltanks",    TOVAK_HIT_FUEL_TANKS },
    { "cap",          TOVAK_HIT_FUEL_CAP },
};
// There is a cap but no row for fuel tanks, so GetParentPart() finds no parent for this cap.
constexpr Vehicle_Part s_axMotorbikeParts[] =
{
    { "frontwheel",   TOVAK_HIT_FRONT_WHEEL,        Cripples },
    { "backwheel",    TOVAK_HIT_BACK_WHEEL,         Cripples },
    { "sidewheel",    TOVAK_HIT_SIDE_WHEEL,         Cripples },
    { "cap",          TOVAK_HIT_FUEL_CAP },
};
// The number of rows is also the wheel limit of TOVAK_VEHICLE_BA20 in GetPartAttachment(); a row
// added here would give that type a fifth wheel.
constexpr Vehicle_Part s_axCarParts[] =
{
    { "frontwheell",  TOVAK_HIT_FRONT_WHEEL_LEFT,   Cripples },
    { "frontwheelr",  TOVAK_HIT_FRONT_WHEEL_RIGHT,  Cripples },
    { "backwheell",   TOVAK_HIT_BACK_WHEEL_LEFT,    Cripples },
    { "backwheelr",   TOVAK_HIT_BACK_WHEEL_RIGHT,   Cripples },
};
// No row here or in the three tables below cripples, so the masks of these four classes are 0.
constexpr Vehicle_Part s_axHalftrackParts[] =
{
    { "frontwheell",  TOVAK_HIT_FRONT_WHEEL_LEFT },
    { "frontwheelr",  TOVAK_HIT_FRONT_WHEEL_RIGHT },
    { "trackl",       TOVAK_HIT_TRACK_LEFT },
    { "trackr",       TOVAK_HIT_TRACK_RIGHT },
};
constexpr Vehicle_Part s_axPlaneParts[] =
{
    { "frontrotor",   TOVAK_HIT_FRONT_ROTOR },
    { "leftrotor",    TOVAK_HIT_LEFT_ROTOR },
    { "rightrotor",   TOVAK_HIT_RIGHT_ROTOR },
    { "frontwheell",  TOVAK_HIT_FRONT_WHEEL_LEFT },
    { "frontwheelr",  TOVAK_HIT_FRONT_WHEEL_RIGHT },
    { "backwheel",    TOVAK_HIT_BACK_WHEEL },
    { "glass",        TOVAK_HIT_GLASS },
    { "doorglass",    TOVAK_HIT_DOOR_GLASS },
};
constexpr Vehicle_Part s_axRocketLauncherParts[] =
{
    { "frontwheell",  TOVAK_HIT_FRONT_WHEEL_LEFT },
    { "frontwheelr",  TOVAK_HIT_FRONT_WHEEL_RIGHT },
    { "backwheell",   TOVAK_HIT_BACK_WHEEL_LEFT },
    { "backwheelr",   TOVAK_HIT_BACK_WHEEL_RIGHT },
    { "backwheelml",  TOVAK_HIT_SECOND_WHEEL_LEFT },
    { "backwheelmr",  TOVAK_HIT_SECOND_WHEEL_RIGHT },
};
// The first four rows are the wheels of the car table in the same order, and the BA20 case counts
// on that.
constexpr Vehicle_Part s_axArmouredCarParts[] =
{
    { "frontwheell",  TOVAK_HIT_FRONT_WHEEL_LEFT },
    { "frontwheelr",  TOVAK_HIT_FRONT_WHEEL_RIGHT },
    { "backwheell",   TOVAK_HIT_BACK_WHEEL_LEFT },
    { "backwheelr",   TOVAK_HIT_BACK_WHEEL_RIGHT },
    { "frontwheelml", TOVAK_HIT_SECOND_WHEEL_LEFT },
    { "frontwheelmr", TOVAK_HIT_SECOND_WHEEL_RIGHT },
    { "backwheelml",  TOVAK_HIT_THIRD_WHEEL_LEFT },
    { "backwheelmr",  TOVAK_HIT_THIRD_WHEEL_RIGHT },
};
// clang-format on

// By class.
constexpr std::span<const Vehicle_Part> s_aaxParts[TOVAK_NUM_VEHICLE_CLASSES] = {
    s_axTankParts,           s_axTruckParts,       {}, s_axMotorbikeParts, s_axCarParts, s_axHalftrackParts, s_axPlaneParts,
    s_axRocketLauncherParts, s_axArmouredCarParts, {}
};

// The null class is caught before it can serve as an index. Such a type gets an empty span, as
// does a class with an empty entry, and lookups in it find nothing.
std::span<const Vehicle_Part> Parts_OfType( int iType )
{
    const Tovak_Vehicle_Class eClass = Tovak_Animation_Vehicle::GetVehicleAnimClass( iType );
    return eClass != TOVAK_VEHICLE_CLASS_NULL ? s_aaxParts[eClass] : std::span<const Vehicle_Part>();
}

// A number outside the table, negative ones included, gives nullptr without a report; callers for
// whom that is an error add their own check. The result points into the constant tables, so it
// stays valid.
const Vehicle_Part* Parts_Find( int iType, int iPart )
{
    const std::span axParts = Parts_OfType( iType );
    return iPart >= 0 && iPart < std::ssize( axParts ) ? &axParts[iPart] : nullptr;
}

// Among the attachables each wheel is followed by its blown self, and the parts of a tank stand in the order of their numbers.
int Parts_GetWheel( Tovak_Attachment_Type eWheel, bool bDestroyed )
{
    return eWheel + bDestroyed;
}

// Only the left track is named for each tank, as the rest follows from the part number. A new tank
// needs a case here, and attachments numbered in the order of s_axTankParts with the destroyed
// viewer right after the intact one.
int Parts_GetFirstTankAttachment( int iLiveType )
{
    switch ( iLiveType )
    {
    case TOVAK_VEHICLE_T34: return TOVAK_ATTACHMENT_T34_TRACKL;
    case TOVAK_VEHICLE_KINGTIGER: return TOVAK_ATTACHMENT_KINGTIGER_TRACKL;
    case TOVAK_VEHICLE_TIGER: return TOVAK_ATTACHMENT_TIGER_TRACKL;
    case TOVAK_VEHICLE_IS_2: return TOVAK_ATTACHMENT_IS_2_TRACKL;
    case TOVAK_VEHICLE_IS_2_WINTER: return TOVAK_ATTACHMENT_IS_2_WINTER_TRACKL;
    default: MIREO_FAIL( "Unknown tank type" ); return TOVAK_ATTACHMENT_NULL;
    }
}

// The drum, part 2, is iFirst + 2. The viewer, part 4, is iFirst + 4 while intact and iFirst + 5
// once destroyed, which works only as long as it is the last row.
int Parts_GetTankAttachment( int iType, int iPart, bool bDestroyed )
{
    const int iFirst = Parts_GetFirstTankAttachment( Tovak_Animation_Vehicle::GetLiveVehicleType( iType ) );
    const Vehicle_Part* pxPart = Parts_Find( iType, iPart );
    // An unknown tank has been reported by then, so the part number is checked only if there is a
    // first attachment.
    if ( iFirst == TOVAK_ATTACHMENT_NULL || !MIREO_VERIFY( pxPart, "Bad tank attach index" ) )
        return TOVAK_ATTACHMENT_NULL;

    switch ( pxPart->m_eHitId )
    {
    case TOVAK_HIT_VIEWER: return iFirst + iPart + bDestroyed; // the dead view slot comes last
    case TOVAK_HIT_DRUM:
    case TOVAK_HIT_DRUM_CAP: return bDestroyed ? TOVAK_ATTACHMENT_NULL : iFirst + iPart;
    // This leaves the tracks. They go by the vehicle type and not by bDestroyed: a destroyed track
    // keeps its attachment until the type is a dead one.
    default: return Tovak_Animation_Vehicle::IsDeadVehicleType( iType ) ? TOVAK_ATTACHMENT_NULL : iFirst + iPart;
    }
}

bool Parts_IsFrontWheel( int iHitId )
{
    return iHitId == TOVAK_HIT_FRONT_WHEEL_LEFT || iHitId == TOVAK_HIT_FRONT_WHEEL_RIGHT;
}

// Front wheels are tested first, so the wider wheel test below stands for the back ones. Whatever
// is neither a wheel nor the fuel tanks is taken for the cap, so a new row in s_axTruckParts needs
// a test ahead of the last line.
int Parts_GetTruckAttachment( bool bOpel, int iHitId, bool bDestroyed )
{
    if ( Parts_IsFrontWheel( iHitId ) )
        return Parts_GetWheel( bOpel ? TOVAK_ATTACHMENT_OPEL_FWHEEL : TOVAK_ATTACHMENT_RTRUCK_FWHEEL, bDestroyed );
    if ( Tovak_Animation_Vehicle::IsWheelHitId( iHitId ) )
        return Parts_GetWheel( bOpel ? TOVAK_ATTACHMENT_OPEL_BWHEEL : TOVAK_ATTACHMENT_RTRUCK_BWHEEL, bDestroyed );
    if ( bDestroyed )
        return TOVAK_ATTACHMENT_NULL;
    if ( iHitId == TOVAK_HIT_FUEL_TANKS )
        return bOpel ? TOVAK_ATTACHMENT_OPEL_FUELTANKS : TOVAK_ATTACHMENT_RTRUCK_FUELTANKS;
    return bOpel ? TOVAK_ATTACHMENT_OPEL_CAP : TOVAK_ATTACHMENT_RTRUCK_CAP;
}

// The tracks have one attachment whether destroyed or not; bDestroyed counts for the front wheels
// alone.
int Parts_GetHalftrackAttachment( bool bGerman, int iHitId, bool bDestroyed )
{
    if ( iHitId == TOVAK_HIT_TRACK_LEFT )
        return bGerman ? TOVAK_ATTACHMENT_GHALFTRACK_L : TOVAK_ATTACHMENT_RHALFTRACK_LTRACK;
    if ( iHitId == TOVAK_HIT_TRACK_RIGHT )
        return bGerman ? TOVAK_ATTACHMENT_GHALFTRACK_R : TOVAK_ATTACHMENT_RHALFTRACK_RTRACK;
    return Parts_GetWheel( bGerman ? TOVAK_ATTACHMENT_GHALFTRACK_FWHEEL : TOVAK_ATTACHMENT_RHALFTRACK_FWHEEL, bDestroyed );
}

// No destroyed state is asked for, so a broken part keeps its attachment number. The three rotors
// share one through the default case, where a new row without a case would end up too.
int Parts_GetPlaneAttachment( int iHitId )
{
    switch ( iHitId )
    {
    case TOVAK_HIT_FRONT_WHEEL_LEFT: return TOVAK_ATTACHMENT_TAXIPLANE_WHEELL;
    case TOVAK_HIT_FRONT_WHEEL_RIGHT: return TOVAK_ATTACHMENT_TAXIPLANE_WHEELR;
    case TOVAK_HIT_BACK_WHEEL: return TOVAK_ATTACHMENT_TAXIPLANE_BACKWHEEL;
    case TOVAK_HIT_GLASS: return TOVAK_ATTACHMENT_TAXIPLANE_GLASS;
    case TOVAK_HIT_DOOR_GLASS: return TOVAK_ATTACHMENT_TAXIPLANE_DOOR_GLASS;
    default: return TOVAK_ATTACHMENT_TAXIPLANE_ROTOR;
    }
}
}

// Takes a class, where the other methods here take a vehicle type.
int Tovak_Animation_Vehicle::GetVehiclePartCount( int iClass )
{
    if ( !MIREO_VERIFY( iClass >= 0 && iClass < TOVAK_NUM_VEHICLE_CLASSES, "Unrecognised vehicle class" ) )
        return 0;
    return static_cast<int>( s_aaxParts[iClass].size() );
}

const char* Tovak_Animation_Vehicle::GetPartMarkerName( int iType, int iPart )
{
    const Vehicle_Part* pxPart = Parts_Find( iType, iPart );
    return pxPart ? pxPart->m_szMarker : nullptr;
}

// A part that the type lacks is reported here, while GetPartMarkerName() quietly gives nullptr for
// it.
int Tovak_Animation_Vehicle::GetPartHitId( int iType, int iPart )
{
    const Vehicle_Part* pxPart = Parts_Find( iType, iPart );
    return MIREO_VERIFY( pxPart, "Couldn't find the LOS attachment ID" ) ? pxPart->m_eHitId : TOVAK_ATTACHMENT_NULL;
}

// The reverse of GetPartHitId(). The null tests stand before the checks, so a null id or type
// gives no report. A valid id without a row in the class is no error either: TOVAK_HIT_DRUM is
// part 2 of a tank and no part of a truck.
int Tovak_Animation_Vehicle::GetPartOfHitId( int iType, int iHitId )
{
    if ( iHitId == TOVAK_ATTACHMENT_NULL || iType == TOVAK_VEHICLE_NULL ||
         !MIREO_VERIFY( iHitId > TOVAK_ATTACHMENT_NULL && iHitId < TOVAK_MAX_ATTACHMENT_TYPE, "Invalid LOS attachment type" ) ||
         !MIREO_VERIFY( GetVehicleAnimClass( iType ) != TOVAK_VEHICLE_CLASS_NULL, "Invalid vehicle class" ) )
        return TOVAK_VEHICLE_PART_NONE;

    const std::span axParts = Parts_OfType( iType );
    const auto pxFound = std::ranges::find( axParts, iHitId, &Vehicle_Part::m_eHitId );
    return pxFound != axParts.end() ? static_cast<int>( pxFound - axParts.begin() ) : TOVAK_VEHICLE_PART_NONE;
}

// Only caps hang on another part. On a tank the cap is part 3 and its parent the drum, part 2; on
// a truck they are parts 5 and 4.
int Tovak_Animation_Vehicle::GetParentPart( int iType, int iPart )
{
    const Vehicle_Part* pxPart = Parts_Find( iType, iPart );
    if ( !pxPart || !IsCapHitId( pxPart->m_eHitId ) )
        return TOVAK_VEHICLE_PART_NONE;
    return GetPartOfHitId( iType, pxPart->m_eHitId == TOVAK_HIT_DRUM_CAP ? TOVAK_HIT_DRUM : TOVAK_HIT_FUEL_TANKS );
}

// Bit n stands for part n, so a table can have 32 rows at most. Only the viewer counts on a tank,
// which gives 1 << 4 = 16.
uint32_t Tovak_Animation_Vehicle::GetCripplingPartMask( int iType )
{
    const std::span axParts = Parts_OfType( iType );
    uint32_t uMask = 0;
    for ( size_t uPart = 0; uPart < axParts.size(); ++uPart )
        uMask |= uint32_t{ axParts[uPart].m_bCripples } << uPart;
    return uMask;
}

int Tovak_Animation_Vehicle::GetPartAttachment( int iType, int iPart, bool bDestroyed )
{
    // Tanks go first because their attachments are counted from the part number, while the others
    // are chosen by hit id.
    if ( GetVehicleAnimClass( iType ) == TOVAK_VEHICLE_CLASS_TANK )
        return Parts_GetTankAttachment( iType, iPart, bDestroyed );
    const Vehicle_Part* pxPart = Parts_Find( iType, iPart );
    if ( !pxPart )
        return TOVAK_ATTACHMENT_NULL;

    const int iHitId = pxPart->m_eHitId;
    // A wreck uses the case of its live type; what has become of the part is told by bDestroyed.
    switch ( GetLiveVehicleType( iType ) )
    {
    case TOVAK_VEHICLE_OPEL: return Parts_GetTruckAttachment( true, iHitId, bDestroyed );
    case TOVAK_VEHICLE_RTRUCK: return Parts_GetTruckAttachment( false, iHitId, bDestroyed );
    case TOVAK_VEHICLE_GHALFTRACK: return Parts_GetHalftrackAttachment( true, iHitId, bDestroyed );
    case TOVAK_VEHICLE_RHALFTRACK: return Parts_GetHalftrackAttachment( false, iHitId, bDestroyed );
    case TOVAK_VEHICLE_TAXIPLANE: return Parts_GetPlaneAttachment( iHitId );
    case TOVAK_VEHICLE_MOTORBIKE1:
        return IsCapHitId( iHitId ) ? TOVAK_ATTACHMENT_MOTORBIKE1_CAP
                                    : Parts_GetWheel( TOVAK_ATTACHMENT_MOTORBIKE1_FWHEEL, bDestroyed );
    case TOVAK_VEHICLE_KUBELWAGEN:
    case TOVAK_VEHICLE_KUBELWAGEN_CLOSED: return Parts_GetWheel( TOVAK_ATTACHMENT_KUBELWAGEN_WHEEL, bDestroyed );
    case TOVAK_VEHICLE_BM13:
        // Both pairs of back wheels fail the front wheel test and so share one attachment.
        return Parts_GetWheel( Parts_IsFrontWheel( iHitId ) ? TOVAK_ATTACHMENT_BM13_FWHEEL : TOVAK_ATTACHMENT_BM13_BWHEEL,
                               bDestroyed );
    case TOVAK_VEHICLE_GERMAN_ARMOUREDCAR:
    case TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_CAMO: return Parts_GetWheel( TOVAK_ATTACHMENT_GERMAN_ARMOUREDCAR_WHEEL, bDestroyed );
    case TOVAK_VEHICLE_BA20: // has only the four outer wheels of its class
        // Parts 0 to 3 pass; parts 4 to 7 of the class table have no attachment on this type.
        return iPart < std::ssize( s_axCarParts ) ? Parts_GetWheel( TOVAK_ATTACHMENT_BA20_WHEEL, bDestroyed )
                                                  : TOVAK_ATTACHMENT_NULL;
    default: return TOVAK_ATTACHMENT_NULL;
    }
}
