#pragma once

// Reads a chunked file, plain or packed, and hands each chunk to the loader of its tag (Mireo_Chunk_Loaders_Table.cpp).
// Main thread only. A loader may load another file, but only two files can be open at a time.
//
// A loader gets the header with the tag's extra words, and a cursor over the body that can't leave it. The bytes live until
// the loader returns. What it answers:
//     true    "I have read all of it"; bytes that are left over are reported
//     false   "skip the rest", without a report
// Whatever the answer, a cursor that has failed is reported and ends the reading of the file. Chunks before it stay loaded.

#include "ChunkSystem/Mireo_ChunkHeader.h"

#include <string>

class Mireo_ProgressBar;

using Mireo_ChunkLoader = bool( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody );

class Mireo_Chunk_Loaders
{
public:
    // False for a file that is missing or no chunked file at all. Damage further on is reported, and the result is still true.
    static bool LoadFile( const char* szPath );
    static bool LoadFileWithFlag( const char* szPath, int iFlag );
    static bool LoadFromHandle( int iHandle ); // the caller closes it

    // Of the last of those loads and the files that it has named: the first that could not be read to its end. Else empty.
    static const std::string& GetDamagedFile();

    // For the game's own tags, which have no extra words. False from the callback is reported as an unknown tag.
    static void SetUnknownChunkCallback( Mireo_ChunkLoader* pfnCallback );

    // While the outermost file is read the bar runs from its present value to fEndValue. pfnRedraw, if any, draws behind it.
    static void SetLoadingBar( Mireo_ProgressBar* pxBar, float fEndValue, void ( *pfnRedraw )( float fProgress ) );
    static void ClearLoadingBar();
    static void SetTotalLoadSize( uint32_t uBytes );

    // For loaders: the name by which the file that is being read was opened.
    static const char* GetCurrentFileName();

private:
    struct Row
    {
        uint32_t m_uTag;
        int m_iExtraWords;
        Mireo_ChunkLoader* m_pfnLoad;
    };
    static const Row* FindRow( uint32_t uTag );

    static bool ReadChunks( int iHandle );
    static bool ReadChunk( int iHandle, uint32_t uTag );

    static Mireo_ChunkLoader LoadFileInfoChunk;

    // Mireo_Chunk_Loaders_Text.cpp
    static Mireo_ChunkLoader LoadLocalTextChunk;
    static Mireo_ChunkLoader LoadLocalTextPageChunk;
    static Mireo_ChunkLoader LoadHashedTextChunk;

    // Mireo_Chunk_Loaders_BadWords.cpp
    static Mireo_ChunkLoader LoadBadWordsChunk;

    // Mireo_Chunk_Loaders_Textures.cpp
    static Mireo_ChunkLoader LoadFontChunk;
    static Mireo_ChunkLoader LoadMaterialChunk;
    static Mireo_ChunkLoader LoadTextureNamesChunk;
    static Mireo_ChunkLoader LoadTextureFlagsChunk;
    static Mireo_ChunkLoader LoadTiledTextureChunk;

    // Mireo_Chunk_Loaders_Environment.cpp
    static Mireo_ChunkLoader LoadEnvironmentChunk;
    static Mireo_ChunkLoader LoadModuleLinkingChunk;
    static Mireo_ChunkLoader LoadStartPositionChunk;

    // Mireo_Chunk_Loaders_Skins.cpp
    static Mireo_ChunkLoader LoadSkinChunk;
    static Mireo_ChunkLoader LoadSkinLODChunk;
    static Mireo_ChunkLoader LoadCompressedAnimChunk;
    static Mireo_ChunkLoader LoadUncompressedAnimChunk;
    static Mireo_ChunkLoader LoadSectionBBsChunk;
    static Mireo_ChunkLoader LoadSkinSoundsChunk;
    static Mireo_ChunkLoader LoadMarkerPointsChunk;
    static Mireo_ChunkLoader LoadBodyPartChunk;
    static Mireo_ChunkLoader LoadDeathAnimFileNamesChunk;

    // Mireo_Chunk_Loaders_Lights.cpp
    static Mireo_ChunkLoader LoadLightChunk;
    static Mireo_ChunkLoader LoadFogChunk;

    // Mireo_Chunk_Loaders_Effects.cpp
    static Mireo_ChunkLoader LoadSkyboxChunk;
    static Mireo_ChunkLoader LoadWeatherChunk;
    static Mireo_ChunkLoader LoadRainChunk;
    static Mireo_ChunkLoader LoadCoronaChunk;
    static Mireo_ChunkLoader LoadFragmentChunk;
    static Mireo_ChunkLoader LoadExplosionTemplatesChunk;
    static Mireo_ChunkLoader LoadParticleTemplatesChunk;

    // Mireo_Chunk_Loaders_Shapes.cpp
    static Mireo_ChunkLoader LoadShapeChunk;
    static Mireo_ChunkLoader LoadShapeDataChunk;
    static Mireo_ChunkLoader LoadShapeSoundsChunk;
};
