/*
 * Sets up the server half of a cutscene with its GUID, name and flags.
 */
#include "Entity/Mireo_ServerEntity_CutsceneController.h"

#include "Core/Mireo_Assert.h"

// The base class registers the entity and puts it in the update list. The name must not be null,
// since a std::string is made from it; that copy lets the caller's text go afterwards.
Mireo_ServerEntity_CutsceneController::Mireo_ServerEntity_CutsceneController( uint32_t uGuid, const char* szCutsceneName,
                                                                              uint32_t uFlags )
    : Mireo_ServerEntity( uGuid ), m_xCutsceneName( szCutsceneName ), m_uFlags( uFlags )
{
}

void Mireo_ServerEntity_CutsceneController::Process()
{
    MIREO_PENDING( "process" );
}

bool Mireo_ServerEntity_CutsceneController::HandleMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "handle message" );
}

void Mireo_ServerEntity_CutsceneController::WriteChunk( Mireo_RecordCursor& )
{
    MIREO_PENDING( "write chunk" );
}

bool Mireo_ServerEntity_CutsceneController::IsPlaying()
{
    return MIREO_PENDING( "is playing" );
}

void Mireo_ServerEntity_CutsceneController::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}
