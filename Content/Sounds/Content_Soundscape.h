#pragma once

// What a level sounds like without anybody in it, and the music that its triggers call up.

#include "Sound/Mireo_MetaMusic_System.h"
#include "Sound/Mireo_Phonon.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

class Mireo_ChunkWriter;

struct Content_Soundscape
{
    // A loop, until it is given intervals. It has its GUID; the reference holds until the next is added.
    Mireo_PhononSettings& AddPhonon( int iSoundID, const Mireo_Vector_3& xPosition, float fInnerRange, float fOuterRange );

    void Write( Mireo_ChunkWriter& xFile ); // before the entities, which switch the phonons

    std::vector<Mireo_PhononSettings> m_axPhonons;
    Mireo_StreamingBackgroundSet m_xBackground;
    std::vector<Mireo_MetaMusicTrack> m_axTracks;
};
