/*
 * Keeps a fixed table of collision boxes and decides which box or mesh stands for an entity. The
 * index getters turn a posture, a gun nest type or a vehicle type into a row number, and GetBox
 * turns a row number into the box, so the order of the rows is the contract between them.
 * GetEntityExtents tries its sources one after another and ends with a box that is always there,
 * so its callers get no null. Wrong indices are reported through MIREO_VERIFY and then replaced by
 * a usable value.
 */
#include "Entity/Tovak_Extents.h"

#include "Animation/Mireo_Hierarchy.h"
#include "Animation/Tovak_AnimFlags.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Animation/Tovak_Vehicle_Type.h"
#include "Core/Mireo_Assert.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Shapes/Mireo_Shape_System.h"

#include <algorithm>

namespace
{
// Ties a vehicle type to a row of the box table. Types may share a row, as IS_2 and IS_2_WINTER
// share 34.
struct ExtentsVehicle
{
    // The search key. It is compared with what GetLiveVehicleType returns, so a type which that
    // call turns into another needs no row of its own.
    int m_iLiveType;
    // A row number in s_axExtentsBoxes, written by hand, so it must be changed along with any move
    // of rows there.
    int m_iBox;
};

// clang-format off
const Mireo_Collision_Box s_axExtentsBoxes[] =
{   //    MinX      MaxX       top    bottom      MinZ      MaxZ     metres from the origin
    {  -0.300f,   0.300f,  -1.800f,   0.000f,  -0.300f,   0.300f }, //  0 standing
    {  -0.300f,   0.300f,  -1.296f,   0.000f,  -0.300f,   0.300f }, //  1 crouched
    {  -0.300f,   0.300f,  -0.450f,   0.000f,  -0.300f,   0.300f }, //  2 prone
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, //  3 a small item
    {  -2.160f,   2.160f,  -2.900f,   0.000f,  -3.900f,   4.250f }, //  4 T34
    {  -1.120f,   1.120f,  -3.000f,   0.000f,  -5.300f,   2.400f }, //  5 for levels to choose
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, //  6 a small item
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, //  7 a small item
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, //  8 a small item
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, //  9 a small item
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, // 10 a small item
    {  -2.500f,   2.500f,  -3.750f,   0.000f,  -4.330f,   4.780f }, // 11 KINGTIGER
    {  -1.120f,   1.120f,  -3.000f,   0.000f,  -5.300f,   2.400f }, // 12 for levels to choose
    {  -1.040f,   1.040f,  -1.700f,   0.000f,  -2.400f,   2.400f }, // 13 KUBELWAGEN
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, // 14 a small item
    {  -5.000f,   4.000f,  -9.300f,   0.000f,  -4.000f,   4.000f }, // 15 for levels to choose
    {  -0.300f,   0.300f,  -1.000f,   0.000f,  -0.850f,   1.000f }, // 16 a gun nest
    {  -0.300f,   0.300f,  -1.000f,   0.000f,  -0.850f,   1.000f }, // 17 a gun nest
    {  -2.340f,   2.340f,  -3.800f,   0.000f,  -4.500f,   3.710f }, // 18 TIGER
    {  -1.400f,   1.400f,  -2.700f,   0.000f,  -2.800f,   3.300f }, // 19 for levels to choose
    {  -1.750f,   1.750f,  -3.500f,   0.000f, -23.500f,  15.000f }, // 20 TRAIN
    {  -2.700f,   2.700f,  -3.500f,   0.000f, -76.200f,   5.100f }, // 21 L4TRAIN
    {  -0.100f,   0.100f,  -0.100f,   0.100f,  -0.100f,   0.100f }, // 22 a small item
    {  -1.120f,   1.120f,  -2.300f,   0.000f,  -3.150f,   3.150f }, // 23 RHALFTRACK
    {  -1.240f,   1.240f,  -3.880f,   0.000f,  -4.300f,   3.500f }, // 24 RTRUCK
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, // 25 a small item
    {  -1.190f,   1.190f,  -3.000f,   0.000f,  -4.300f,   3.400f }, // 26 OPEL
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, // 27 a small item
    { -12.000f,  12.000f,  -4.500f,   0.000f,  -8.000f,   8.300f }, // 28 TAXIPLANE
    {  -0.080f,   0.080f,  -0.080f,   0.080f,  -0.080f,   0.080f }, // 29 a small item
    {  -0.130f,   0.130f,  -0.130f,   0.130f,  -0.130f,   0.130f }, // 30 a small item
    {  -0.965f,   0.965f,  -1.550f,   0.000f,  -1.100f,   1.600f }, // 31 MOTORBIKE1
    {  -0.130f,   0.130f,   0.000f,   0.500f,  -0.130f,   0.130f }, // 32 a small item
    {  -1.300f,   1.300f,  -4.200f,   0.000f,  -4.400f,   3.350f }, // 33 BM13
    {  -1.900f,   1.900f,  -3.450f,   0.000f,  -4.550f,   4.340f }, // 34 IS_2, IS_2_WINTER
    {  -1.040f,   1.040f,  -1.700f,   0.000f,  -2.400f,   2.400f }, // 35 BA20
    {  -1.040f,   1.040f,  -3.200f,   0.000f,  -3.400f,   3.400f }, // 36 GERMAN_ARMOUREDCAR, GERMAN_ARMOUREDCAR_CAMO
    {  -1.040f,   1.040f,  -1.900f,   0.000f,  -2.400f,   2.400f }, // 37 KUBELWAGEN_CLOSED
    {  -2.200f,   2.200f,  -2.000f,   0.000f,  -1.950f,   3.500f }, // 38 ARTILLERY
    {  -2.000f,   2.000f,  -4.000f,   0.000f,  -2.000f,   2.000f }, // 39 AAGUN
    {  -1.170f,   1.170f,  -2.550f,   0.000f,  -3.600f,   3.600f }, // 40 GHALFTRACK
    {  -0.250f,   0.250f,  -0.380f,   0.000f,  -0.250f,   0.250f }, // 41 rat
};
// TOVAK_NUM_BOXES follows the rat's 41 and is therefore 42, for rows 0 to 41. Only the count is
// checked, not the order: a row put in the middle would shift all later ones, although levels and
// the table below refer to them by number.
static_assert( std::size( s_axExtentsBoxes ) == TOVAK_NUM_BOXES );

// Searched from the front by type, so the order of the rows is free, and of two rows with the same
// type the first would win.
constexpr ExtentsVehicle s_axExtentsVehicles[] =
{
    { TOVAK_VEHICLE_T34,                      4 },
    { TOVAK_VEHICLE_KINGTIGER,               11 },
    { TOVAK_VEHICLE_KUBELWAGEN,              13 },
    { TOVAK_VEHICLE_TIGER,                   18 },
    { TOVAK_VEHICLE_TRAIN,                   20 },
    { TOVAK_VEHICLE_RHALFTRACK,              23 },
    { TOVAK_VEHICLE_L4TRAIN,                 21 },
    { TOVAK_VEHICLE_RTRUCK,                  24 },
    { TOVAK_VEHICLE_OPEL,                    26 },
    { TOVAK_VEHICLE_TAXIPLANE,               28 },
    { TOVAK_VEHICLE_MOTORBIKE1,              31 },
    { TOVAK_VEHICLE_BM13,                    33 },
    { TOVAK_VEHICLE_IS_2,                    34 },
    { TOVAK_VEHICLE_IS_2_WINTER,             34 },
    { TOVAK_VEHICLE_BA20,                    35 },
    { TOVAK_VEHICLE_GERMAN_ARMOUREDCAR,      36 },
    { TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_CAMO, 36 },
    { TOVAK_VEHICLE_KUBELWAGEN_CLOSED,       37 },
    { TOVAK_VEHICLE_ARTILLERY,               38 },
    { TOVAK_VEHICLE_AAGUN,                   39 },
    { TOVAK_VEHICLE_GHALFTRACK,              40 },
};
// clang-format on
}

const Mireo_Collision_Object* Tovak_Extents::GetBox( int iBBIndex )
{
    // The result is used as well as reported: both -1, which is TOVAK_BOX_NONE, and 42 end up at
    // row 0. Whoever means "no box" by -1 must test for it before the call.
    const bool bKnown = MIREO_VERIFY( iBBIndex >= 0 && iBBIndex < TOVAK_NUM_BOXES, "Invalid iBBIndex" );
    // Points into the static table, so the caller must not delete it.
    return &s_axExtentsBoxes[bKnown ? iBBIndex : TOVAK_BOX_STANDING];
}

const Mireo_AABB& Tovak_Extents::GetBoxExtents( int iBBIndex )
{
    // Heights are negative upwards: the standing man reaches from -1.8 at the top to 0 at his
    // feet, which makes him 1.8 metres tall.
    return GetBox( iBBIndex )->m_xAABB;
}

int Tovak_Extents::GetPostureBoxIndex( int iPosture )
{
    const bool bKnown = MIREO_VERIFY( iPosture >= 0 && iPosture < TOVAK_NUM_HUMAN_POSTURES, "Unknown posture" );
    // The posture is added straight to the standing row, so postures must be numbered in the order
    // of the rows. Posture 2 gives 0 + 2 = 2, the prone box.
    return TOVAK_BOX_STANDING + ( bKnown ? iPosture : 0 );
}

int Tovak_Extents::GetGunNestBoxIndex( int iNestType )
{
    const bool bKnown = MIREO_VERIFY( iNestType >= 0 && iNestType < TOVAK_NUM_NEST_TYPES, "Unknown gun nest" );
    // Each nest type needs its own row directly after the last: type 1 gives 16 + 1 = 17. Row 18
    // already belongs to the TIGER, so there is no room for a third type.
    return TOVAK_BOX_GUN_NEST + ( bKnown ? iNestType : 0 );
}

int Tovak_Extents::GetVehicleBoxIndex( int iVehicleType )
{
    // The type is mapped to its live one first and then compared with m_iLiveType of each row. If
    // none matches, the result is the end of the table.
    const ExtentsVehicle* const pxRow = std::ranges::find(
        s_axExtentsVehicles, Tovak_Animation_Vehicle::GetLiveVehicleType( iVehicleType ), &ExtentsVehicle::m_iLiveType );
    // The end pointer must not be read, so the row is opened only after the check. The -1 given
    // otherwise is what GetEntityExtents takes as "no box".
    return MIREO_VERIFY( pxRow != std::end( s_axExtentsVehicles ), "No BB defined for vehicle" ) ? pxRow->m_iBox : TOVAK_BOX_NONE;
}

const Mireo_Collision_Object* Tovak_Extents::GetEntityExtents( int iBBIndex, uint32_t uShapeHashID, uint32_t uGuid )
{
    // The guid may belong to something that is no vehicle, or to a vehicle without a type yet.
    // Both skip the mesh and go on to the box.
    if ( const auto* const pxVehicle = Tovak_ServerEntity_Vehicle::FindByGuid( uGuid );
         pxVehicle && pxVehicle->GetVehicleType() != TOVAK_VEHICLE_NULL )
    {
        // Here the type is passed as it is, not through the live type as for the boxes, so a wreck
        // is asked for its own skin.
        const Mireo_Hierarchy* const pxSkin = Tovak_Animation_Vehicle::GetVehicleSkin( pxVehicle->GetVehicleType() );
        // A missing skin is passed over in silence, while a skin without a collision mesh is
        // reported. In both cases the search goes on below.
        if ( pxSkin && MIREO_VERIFY( pxSkin->GetCollisionObject(), "No collision mesh for vehicle" ) )
            return pxSkin->GetCollisionObject();
    }

    // Any number but -1 ends the search here, even a wrong one: 99 is reported and gives the
    // standing box, and the shape is not asked.
    if ( iBBIndex != TOVAK_BOX_NONE )
        return GetBox( iBBIndex );

    // Without a hash there is nothing to look up, so the shape system is not called.
    const Mireo_Shape* const pxShape =
        uShapeHashID != MIREO_HASH_ID_UNSET ? Mireo_Shape_System::GetShape( uShapeHashID ) : nullptr;
    const Mireo_Collision_Object* const pxExtents = pxShape ? pxShape->GetCollisionObject() : nullptr;
    // Reached with a null when there is no shape, or when the shape has no collision object.
    return pxExtents ? pxExtents : GetBox( TOVAK_BOX_STANDING );
}
