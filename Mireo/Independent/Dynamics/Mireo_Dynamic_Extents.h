#pragma once

// Where physical objects get their collision shapes from: the game keeps them, and sets the handler at start-up.

#include <cstdint>

class Mireo_Collision_Object;

class Mireo_Dynamic_Extents
{
public:
    // The shape's hash id is unset for an animated object. What is returned must outlive its use by the entity.
    using Handler = const Mireo_Collision_Object* (*)( int iExtentsIndex, uint32_t uShapeID, uint32_t uGuid );

    static void SetHandler( Handler pfnHandler ) { s_pfnHandler = pfnHandler; }
    static const Mireo_Collision_Object* GetExtents( int iExtentsIndex, uint32_t uShapeID, uint32_t uGuid );

    // A box the size of a standing man, with its origin between his feet.
    static const Mireo_Collision_Object* GetDefault();

private:
    static inline Handler s_pfnHandler = nullptr;
};
