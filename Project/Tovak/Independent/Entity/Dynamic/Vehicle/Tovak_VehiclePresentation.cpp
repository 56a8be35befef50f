/*
 * Keeps the constant sound and smoke settings of the vehicles, a row for each class, and hands out
 * a row by reference. The class itself is the index, so the rows must follow the order of
 * Tovak_Vehicle_Class. The static_assert notices a missing or extra row, but not two that are
 * swapped. Within a row, the sounds follow Tovak_EngineSound, with the track last.
 */
#include "Entity/Dynamic/Vehicle/Tovak_VehiclePresentation.h"

// clang-format off
static constexpr Tovak_VehiclePresentation s_axVehiclePresentations[] =
{   //  idle   far drive   far track   drive  far  idle   volume  a m/s   most   pitch  a m/s  trail exhaust  death              burning
    { { 7000, 7001, 7002, 7003, 7004 },   50,  65, 1.0f,   0.60f,  0.2f, 1.00f,  0.95f, 0.12f,    32, 1,      { 292, 310, 311 }, { 298, 317, 318 } }, // tank
    { { 7020, 7022, 7021, 7023,    0 },   40, 100, 1.0f,   0.35f,  0.1f, 0.75f,  1.00f, 0.06f,    33, 2,      { 291, 313, 314 }, { 297, 315, 316 } }, // truck
    { { 7040,    0, 7041,    0,    0 },  100, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.10f,    36, 5,      { 293, 293, 293 }, { 299, 299, 299 } }, // train
    { { 7080, 7082, 7081, 7083,    0 },  100, 200, 0.5f,   0.45f,  0.1f, 0.75f,  1.00f, 0.06f,    35, 4,      { 289, 289, 289 }, { 295, 295, 295 } }, // motorbike
    { { 7100, 7102, 7101, 7103,    0 },   50, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.06f,    34, 3,      { 288, 288, 288 }, { 294, 294, 294 } }, // car
    { { 7120, 7122, 7121, 7123,    0 },   50, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.06f,    37, 6,      { 290, 308, 309 }, { 296, 296, 296 } }, // halftrack
    { {    0,    0, 7141, 7143,    0 },   60, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.09f,     0, 0,      {},                {}                }, // plane
    { { 7020,    0, 7021,    0,    0 },   50, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.06f,    33, 2,      { 291, 313, 314 }, { 297, 297, 297 } }, // launcher
    { { 7060,    0, 7061,    0,    0 },   50, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.06f,    38, 7,      { 300, 304, 305 }, { 301, 301, 301 } }, // armoured car
    { {    0,    0,    0,    0,    0 },   60, 100, 1.0f,   0.45f,  0.1f, 0.75f,  1.00f, 0.09f,     0, 0,      {},                {}                }, // artillery: by type
};
// clang-format on
static_assert( std::size( s_axVehiclePresentations ) == TOVAK_NUM_VEHICLE_CLASSES );

// The idle share scales both ranges: a tank is heard driving within 50 and 65 m, so idling within
// 0.2 of that, 10 and 13 m.
const Tovak_VehiclePresentation& Tovak_VehiclePresentation::Get( Tovak_Vehicle_Class eKind )
{
    // There is no range check: eKind must be one of the classes with a row. The reference stays
    // valid as long as the program runs.
    return s_axVehiclePresentations[eKind];
}
