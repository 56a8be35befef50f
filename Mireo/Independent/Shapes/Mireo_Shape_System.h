#pragma once

// Owns the loaded shapes, from their chunks until Reset, and finds them by hash id. One beyond the limit is reported and deleted.

#include "Shapes/Mireo_Shape.h"

inline constexpr uint32_t MIREO_MAX_SHAPES = 300;

class Mireo_Shape_System
{
public:
    static void Initialise() { Shutdown(); }
    static void Shutdown();
    static void Reset() { Shutdown(); } // no instance may be used afterwards until it is given a shape again

    static Mireo_Shape* AddShape( std::unique_ptr<Mireo_Shape> pxShape ); // null when there is no room
    static void RemoveShape( const Mireo_Shape* pxShape );                // deletes it; the last takes its place
    static void SetShapeData( uint32_t uHashID, uint32_t uFlags, const Mireo_AABB* pxCustomBox );
    static void RefreshShapes(); // once the level has loaded

    static Mireo_Shape* GetShape( uint32_t uHashID ); // null for one that isn't loaded
    static std::span<const std::unique_ptr<Mireo_Shape>> GetShapes() { return { m_apxShapes, m_uNumShapes }; }

private:
    static inline std::unique_ptr<Mireo_Shape> m_apxShapes[MIREO_MAX_SHAPES];
    static inline uint32_t m_uNumShapes = 0;
};
