#pragma once

// The fixed collision boxes of people, vehicles and small things, and the choice of any entity's collision shape. All that is
// handed out here lives as long as the program, or as the shape that it belongs to.

#include <cstdint>

class Mireo_Collision_Object;
struct Mireo_AABB;

// Levels store these numbers, also some that have no name.
enum Tovak_Extents_Box : int32_t
{
    TOVAK_BOX_NONE = -1,
    TOVAK_BOX_STANDING = 0,
    TOVAK_BOX_CROUCHED = 1,
    TOVAK_BOX_PRONE = 2,
    TOVAK_BOX_GUN_NEST = 16, // one for each type
    TOVAK_BOX_CASING = 25,
    TOVAK_BOX_PICKUP = 30,
    TOVAK_BOX_BULKY_PICKUP = 32,
    TOVAK_BOX_RAT = 41,
    TOVAK_NUM_BOXES
};

class Tovak_Extents
{
public:
    // An index out of range is reported, and gives the standing man's.
    static const Mireo_Collision_Object* GetBox( int iBBIndex );
    static const Mireo_AABB& GetBoxExtents( int iBBIndex );

    static int GetPostureBoxIndex( int iPosture );
    static int GetGunNestBoxIndex( int iNestType );
    static int GetVehicleBoxIndex( int iVehicleType ); // a wreck has that of its vehicle; TOVAK_BOX_NONE, with a report

    // The engine's extents handler. The first of: a vehicle's own mesh, the box, the shape's, the standing man's.
    static const Mireo_Collision_Object* GetEntityExtents( int iBBIndex, uint32_t uShapeHashID, uint32_t uGuid );
};
