// The word list of the chat filter.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_HashID.h"
#include "Core/Mireo_RecordCursor.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

bool Mireo_Chunk_Loaders::LoadBadWordsChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !xBody.CheckCount( xHeader.m_auExtra[0], sizeof( uint32_t ) ) )
        return false;

    for ( uint32_t uLeft = xHeader.m_auExtra[0]; uLeft > 0; --uLeft )
    {
        // Only the hash of a word is handed on, not its text. An empty word is read past and not
        // added, but still uses up its place in the count.
        if ( const char* const szWord = xBody.ReadText(); *szWord )
            Mireo_Multiplayer_Comms_System::AddFilteredWord( Mireo_CalculateHashID( szWord ) );
    }
    return true;
}
