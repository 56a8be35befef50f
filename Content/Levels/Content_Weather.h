#pragma once

// What hangs in a level's air: mist, the halos of its lamps, and the rooms that would keep a rain out. A mission collects it, and
// the level writes it.

#include "Levels/Content_Land.h"
#include "SpecialFX/Mireo_StaticCorona_System.h"
#include "SpecialFX/Tovak_SmokeVolume.h"

#include <functional>

class Mireo_ChunkWriter;

inline constexpr const char* CONTENT_HALO_TEXTURE = "\\specialfx\\halo.dds";

class Content_Weather
{
public:
    explicit Content_Weather( const Content_Land& xLand ) : m_xLand( xLand ) {}

    // It lies on the ground or the water, wherever in the area fnLies( place ) says. Smoke managers know it by the id.
    void AddMist( uint32_t uID, const Content_Rectangle& xArea, const std::function<bool( Mireo_Vector_2 )>& fnLies );
    void AddHalos();       // for the lamps of the scene
    bool m_bRains = false; // from the start

    // While the level's own list of textures holds.
    void Write( Mireo_ChunkWriter& xFile, std::span<const Mireo_AABB> axRooms, int iHaloTextureIndex ) const;

private:
    void WriteShelters( Mireo_ChunkWriter& xFile, std::span<const Mireo_AABB> axRooms ) const;

    const Content_Land& m_xLand;
    std::vector<Tovak_SmokeVolume> m_axMists;
    std::vector<Mireo_StaticCorona> m_axHalos;
};
