#pragma once

// Where physical objects get their collision shapes from.

class Mireo_Collision_Object;

class Mireo_Dynamic_Extents
{
public:
    // A box the size of a standing man, with its origin between his feet.
    static const Mireo_Collision_Object* GetDefault();
};
