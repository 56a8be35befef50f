#pragma once

// The chunks of a cutscene. They follow one another: the cutscene, each actor with its tracks and attachments, the events. Names
// of actors are looked up while the events are read.
//
//     CUTS   extra words: actors, events, three of the tools'
//     CTAC   extra words: type, tracks
//     CTTR   extra word: points; flag 0x1: with hold times
//     CTAT   extra word: type
//     CTEV   extra words: type, time

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_ChunkWriter;
class Mireo_Cutscene;

inline constexpr int MIREO_CHUNK_CUTSCENE_VERSION = 12;
inline constexpr int MIREO_CHUNK_ACTOR_VERSION = 10;
inline constexpr int MIREO_CHUNK_CUTSCENETRACK_VERSION = 6;
inline constexpr int MIREO_CHUNK_CUTSCENEATTACHMENT_VERSION = 1;
inline constexpr int MIREO_CHUNK_CUTSCENEEVENT_VERSION = 7;

class Mireo_Chunk_Cutscene
{
public:
    static Mireo_ChunkLoader LoadCutscene;
    static Mireo_ChunkLoader LoadActor;
    static Mireo_ChunkLoader LoadAttachment;
    static Mireo_ChunkLoader LoadEvent;
    static Mireo_ChunkLoader LoadTrack;

    // Later chunks have nothing to belong to until the next cutscene. For whoever deletes the cutscenes.
    static void ForgetCurrent();

    static void Write( Mireo_Cutscene& xCutscene, Mireo_ChunkWriter& xFile ); // all of them, in the newest versions
};
