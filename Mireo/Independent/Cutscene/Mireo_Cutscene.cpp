#include "Cutscene/Mireo_Cutscene.h"

#include "Core/Mireo_Assert.h"

Mireo_Cutscene::Mireo_Cutscene( const char* szName ) : CutsceneName( szName ) {}

Mireo_Cutscene::~Mireo_Cutscene() {}

Mireo_Cutscene_Actor* Mireo_Cutscene::AddActor( Mireo_Cutscene_ActorType, const char* )
{
    return MIREO_PENDING( "add actor" );
}

Mireo_Cutscene_Event* Mireo_Cutscene::AddEvent( Mireo_CutsceneEventType, float, const char* )
{
    return MIREO_PENDING( "add event" );
}

void Mireo_Cutscene::ReleaseNames()
{
    MIREO_PENDING( "release names" );
}

void Mireo_Cutscene::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene::Update( float )
{
    MIREO_PENDING( "update" );
}

void Mireo_Cutscene::Render()
{
    MIREO_PENDING( "render" );
}

void Mireo_Cutscene::Seek( float )
{
    MIREO_PENDING( "seek" );
}

void Mireo_Cutscene::Resume( float )
{
    MIREO_PENDING( "resume" );
}

void Mireo_Cutscene::Skip()
{
    MIREO_PENDING( "skip" );
}

void Mireo_Cutscene::ShowCurrentSubtitle()
{
    MIREO_PENDING( "show current subtitle" );
}

void Mireo_Cutscene::FireStaticMessagesAndEnd()
{
    MIREO_PENDING( "fire static messages and end" );
}

void Mireo_Cutscene::SetFieldOfView( float )
{
    MIREO_PENDING( "set field of view" );
}

bool Mireo_Cutscene::IsBeforeEnd( float ) const
{
    return MIREO_PENDING( "is before end" );
}

bool Mireo_Cutscene::HoldsCamera() const
{
    return MIREO_PENDING( "holds camera" );
}

Mireo_Cutscene_Actor* Mireo_Cutscene::FindActor( const char* ) const
{
    return MIREO_PENDING( "find actor" );
}

void Mireo_Cutscene::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene::ShowSubtitle( const Mireo_UnicodeChar* )
{
    MIREO_PENDING( "show subtitle" );
}
