// Every tag that the engine knows.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "ChunkSystem/Mireo_Chunk_Cutscene.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "ChunkSystem/Mireo_Chunk_MetaMusic.h"
#include "ChunkSystem/Mireo_Chunk_ModuleReverb.h"
#include "ChunkSystem/Mireo_Chunk_Navigation.h"
#include "ChunkSystem/Mireo_Chunk_Phonons.h"
#include "ChunkSystem/Mireo_Chunk_ResourceFile.h"
#include "ChunkSystem/Mireo_Chunk_StreamingBackgroundSound.h"
#include "Core/Mireo_Assert.h"

#include <algorithm>

namespace
{
// For what only the editing tools read.
bool SkipChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    // Returns without reading from the cursor or reporting anything, so a tag with this loader
    // passes quietly. The tag still has a row of its own, because a tag without one makes FindRow
    // return null, and that would make a chunk for the tools look like an unknown one. The row
    // also keeps the count of extra words: 4 for ENTT, 1 for MTNM.
    return false;
}

// The opposite of SkipChunk for a chunk that isn't loaded: the row makes ATBL a known tag with 2
// extra words, but meeting one is reported as an error. Replacing this with SkipChunk would hide
// that such data reached the engine.
bool RefuseAnimTableChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    // The report doesn't depend on the header or the body: neither parameter has a name, so every
    // ATBL chunk ends here whatever its version or size.
    MIREO_FAIL( "Anim table not supported" );
    return false;
}

// Serves the LVIS row in the same way, with a message of its own, so that the report tells which
// kind of data was met.
bool RefuseLightVisibilityChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    // Reports first and returns false afterwards, so where MIREO_FAIL lets execution go on, the
    // chunk still counts as not loaded.
    MIREO_FAIL( "shouldn't be loading light visibilities outside Tools" );
    return false;
}
}

// Maps a tag to its row, which holds the number of extra header words and the loader. That number
// has to match what the loader reads from m_auExtra: PTXT has 2, and LoadLocalTextPageChunk takes
// the page key from index 0 and the number of texts from index 1. A tag has four characters, hence
// the space at the end of "FOG ". The largest count has to equal MAX_EXTRA_WORDS, which STPS sets
// with its 12: a row with 13, or the loss of STPS, stops the build until the constant follows.
const Mireo_Chunk_Loaders::Row* Mireo_Chunk_Loaders::FindRow( uint32_t uTag )
{
    // clang-format off
    static constexpr Row s_axRows[] =
    {   //                 extra words  loader                                           what the extra words hold
        { Mireo_ChunkTag( "ENTI" ),  2, Mireo_Chunk_Entity::Load                   }, // GUID, classification
        { Mireo_ChunkTag( "ENTT" ),  4, SkipChunk                                  },
        { Mireo_ChunkTag( "SMSG" ),  1, Mireo_Chunk_Entity::LoadStaticMessages     }, // blocks

        { Mireo_ChunkTag( "EMOD" ),  1, LoadEnvironmentChunk                       }, // modules
        { Mireo_ChunkTag( "MLIN" ),  1, LoadModuleLinkingChunk                     }, // modules
        { Mireo_ChunkTag( "STPS" ), 12, LoadStartPositionChunk                     }, // orientation (9), position (3)

        { Mireo_ChunkTag( "LTXT" ),  1, LoadLocalTextChunk                         }, // texts
        { Mireo_ChunkTag( "PTXT" ),  2, LoadLocalTextPageChunk                     }, // page key, texts
        { Mireo_ChunkTag( "HTXT" ),  1, LoadHashedTextChunk                        }, // texts
        { Mireo_ChunkTag( "RUDE" ),  1, LoadBadWordsChunk                          }, // words

        { Mireo_ChunkTag( "FONT" ),  0, LoadFontChunk                              },
        { Mireo_ChunkTag( "MTRL" ),  1, LoadMaterialChunk                          }, // materials
        { Mireo_ChunkTag( "MTNM" ),  1, SkipChunk                                  },
        { Mireo_ChunkTag( "TEXT" ),  1, LoadTextureNamesChunk                      }, // textures
        { Mireo_ChunkTag( "TXFL" ),  1, LoadTextureFlagsChunk                      }, // textures
        { Mireo_ChunkTag( "TTXT" ),  1, LoadTiledTextureChunk                      }, // tiles

        { Mireo_ChunkTag( "HSKN" ),  2, LoadSkinChunk                              }, // sections, bones
        { Mireo_ChunkTag( "HSKL" ),  0, LoadSkinLODChunk                           },
        { Mireo_ChunkTag( "HCAN" ),  7, LoadCompressedAnimChunk                    }, // bones, three values, keys, offsets, markers
        { Mireo_ChunkTag( "HANM" ),  0, LoadUncompressedAnimChunk                  },
        { Mireo_ChunkTag( "HSBB" ),  0, LoadSectionBBsChunk                        },
        { Mireo_ChunkTag( "HSND" ),  1, LoadSkinSoundsChunk                        }, // sounds
        { Mireo_ChunkTag( "HMPT" ),  1, LoadMarkerPointsChunk                      }, // marker points
        { Mireo_ChunkTag( "HBPT" ),  0, LoadBodyPartChunk                          },
        { Mireo_ChunkTag( "DAFN" ),  1, LoadDeathAnimFileNamesChunk                }, // names
        { Mireo_ChunkTag( "ATBL" ),  2, RefuseAnimTableChunk                       },

        { Mireo_ChunkTag( "LITE" ),  4, LoadLightChunk                             }, // lights, three lighting values
        { Mireo_ChunkTag( "LVIS" ),  1, RefuseLightVisibilityChunk                 },
        { Mireo_ChunkTag( "FOG " ),  0, LoadFogChunk                               },

        { Mireo_ChunkTag( "SKYB" ),  3, LoadSkyboxChunk                            }, // three sky values
        { Mireo_ChunkTag( "WTHR" ),  6, LoadWeatherChunk                           }, // records, flag bytes, two values, two unused
        { Mireo_ChunkTag( "AEPR" ),  0, LoadRainChunk                              },
        { Mireo_ChunkTag( "CRNA" ),  1, LoadCoronaChunk                            }, // coronas
        { Mireo_ChunkTag( "FRAG" ),  0, LoadFragmentChunk                          },
        { Mireo_ChunkTag( "EXPT" ),  0, LoadExplosionTemplatesChunk                },
        { Mireo_ChunkTag( "AEPT" ),  0, LoadParticleTemplatesChunk                 },

        { Mireo_ChunkTag( "MMUS" ),  1, Mireo_Chunk_MetaMusic::Load                }, // tracks
        { Mireo_ChunkTag( "MRVB" ),  2, Mireo_Chunk_ModuleReverb::Load             }, // modules, the level's reverb
        { Mireo_ChunkTag( "PHON" ),  1, Mireo_Chunk_Phonons::Load                  }, // phonons
        { Mireo_ChunkTag( "SBSN" ),  3, Mireo_Chunk_StreamingBackgroundSound::Load }, // sounds, unused, volume

        { Mireo_ChunkTag( "RSCF" ),  3, Mireo_Chunk_ResourceFile::Load             }, // type, parameter, data size
        { Mireo_ChunkTag( "RSFL" ),  1, SkipChunk                                  },
        { Mireo_ChunkTag( "SHAP" ),  0, LoadShapeChunk                             },
        { Mireo_ChunkTag( "SHPD" ),  0, LoadShapeDataChunk                         },
        { Mireo_ChunkTag( "SHSN" ),  1, LoadShapeSoundsChunk                       }, // records
        { Mireo_ChunkTag( "FNFO" ),  0, LoadFileInfoChunk                          },

        { Mireo_ChunkTag( "CUTS" ),  5, Mireo_Chunk_Cutscene::LoadCutscene         },
        { Mireo_ChunkTag( "CTAC" ),  2, Mireo_Chunk_Cutscene::LoadActor            },
        { Mireo_ChunkTag( "CTAT" ),  1, Mireo_Chunk_Cutscene::LoadAttachment       },
        { Mireo_ChunkTag( "CTEV" ),  2, Mireo_Chunk_Cutscene::LoadEvent            },
        { Mireo_ChunkTag( "CTTR" ),  1, Mireo_Chunk_Cutscene::LoadTrack            },
        { Mireo_ChunkTag( "NAV1" ),  2, Mireo_Chunk_Navigation::Load               },

        { Mireo_ChunkTag( "CMGD" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MSLD" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MSPF" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MSMG" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MSMI" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "NORM" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "SNDN" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MSHP" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MTXT" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "ENGU" ),  0, SkipChunk                                  },
        { Mireo_ChunkTag( "MSHV" ),  0, SkipChunk                                  },
    };
    // clang-format on
    static_assert( std::ranges::max( s_axRows, {}, &Row::m_iExtraWords ).m_iExtraWords == Mireo_ChunkHeader::MAX_EXTRA_WORDS );

    // A linear search that compares the m_uTag of each row, so the rows can stand in any order and
    // are grouped for the reader only. Tags have to be unique: with two rows for one tag, the
    // upper one would win and the lower one would never be reached. The search over an array gives
    // a plain pointer, which can be returned as it is. Since the table is static, that pointer
    // stays valid for the whole run and nobody has to free it.
    const Row* pxRow = std::ranges::find( s_axRows, uTag, &Row::m_uTag );
    // When nothing matches, the search gives the end of the array, which must not be dereferenced,
    // so it becomes null here. Callers have to test for null before they use the loader or the
    // word count. Null means an unknown tag only: a skipped or refused one, such as RSFL or LVIS,
    // gives a real row.
    return pxRow != std::end( s_axRows ) ? pxRow : nullptr;
}
