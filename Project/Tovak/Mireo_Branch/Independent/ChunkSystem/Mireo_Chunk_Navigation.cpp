#include "ChunkSystem/Mireo_Chunk_Navigation.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Navigation::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    Mireo_AI_Navigation_System::FreeWaypointStorage();
    if ( !MIREO_VERIFY( xHeader.m_iVersion == VERSION, "Unrecognised navigation chunk version %d", xHeader.m_iVersion ) )
        return false;

    Mireo_AI_Navigation_Data xData;
    xData.Fields( xBody, xHeader.m_auExtra[0], xHeader.m_auExtra[1] );
    return MIREO_VERIFY( !xBody.HasFailed() && Mireo_AI_Navigation_System::SetData( std::move( xData ) ),
                         "Damaged navigation chunk" );
}

void Mireo_Chunk_Navigation::Write( Mireo_ChunkWriter& xFile, Mireo_AI_Navigation_Data xData )
{
    MIREO_ASSERT( xData.IsSound(), "Writing navigation data that can't be loaded" );

    xFile.Begin( "NAV1", VERSION, 0, { xData.m_axWaypoints.size(), xData.m_axCoverPoints.size() } );
    xData.Fields( xFile.GetCursor(), xData.m_axWaypoints.size(), xData.m_axCoverPoints.size() );
    xFile.End();
}
