#pragma once

// The shapes of what can be moved or broken, which every level holds: each with its origin at its foot, and with the pieces and
// the remains that it breaks into. Besides those that are named here: a building's four parts, the bullet camera's bullet,
// casings and a tank's shell.

#include "Core/Mireo_HashID.h"

class Content_Output;
class Mireo_ChunkWriter;

inline constexpr const char* CONTENT_SHAPE_CRATE = "Objects/crate/crate.mro";
inline constexpr const char* CONTENT_SHAPE_SHELLS = "Objects/crate/shells.mro"; // a gun's, in a crate of the same size
inline constexpr const char* CONTENT_SHAPE_BARREL = "Objects/barrel/barrel.mro";
inline constexpr const char* CONTENT_SHAPE_LAMP = "Objects/lamp/lamp.mro";
inline constexpr const char* CONTENT_SHAPE_HAND_LAMP = "Objects/lamp/handlamp.mro";      // hangs from its ring, along z
inline constexpr const char* CONTENT_SHAPE_BEAM = "Objects/lamp/beam.mro";               // of a searchlight, along z
inline constexpr const char* CONTENT_SHAPE_SEARCHLIGHT = "Objects/lamp/searchlight.mro"; // its housing, about its bulb
inline constexpr const char* CONTENT_SHAPE_BULB = "Objects/lamp/bulb.mro";               // about its origin
inline constexpr const char* CONTENT_SHAPE_BELL = "Objects/bell/bell.mro";               // hangs from its origin
inline constexpr const char* CONTENT_SHAPE_CRATER = "Objects/crater/crater.mro";
inline constexpr const char* CONTENT_SHAPE_SNOW_HEAPS = "Objects/crater/snow.mro";
inline constexpr float CONTENT_SNOW_HEAPS_DEPTH = 0.3f; // so far below the ground they are placed
inline constexpr const char* CONTENT_SHAPE_FALLEN_SLABS = "Objects/crater/slabs.mro";
inline constexpr const char* CONTENT_SHAPE_GATE = "Objects/gate/gate.mro";          // 2 m wide, 2.4 m high
inline constexpr const char* CONTENT_SHAPE_GATE_ACROSS = "Objects/gate/across.mro"; // along z: a door's box doesn't turn with it
inline constexpr float CONTENT_GATE_DISTANCE = 0.65f; // metres that people keep from a gate; its posts must be as deep

inline constexpr const char* CONTENT_PANE_TEXTURE = "\\objects\\pane.dds";

void Content_WriteObjectShapes( Mireo_ChunkWriter& xFile ); // after the level's materials
void Content_WritePaneTexture( Content_Output& xOutput );
