#include "Cutscene/Mireo_Cutscene_Actor.h"

#include "Core/Mireo_Assert.h"

std::unique_ptr<Mireo_Cutscene_Actor> Mireo_Cutscene_Actor::Create( Mireo_Cutscene_ActorType, Mireo_Cutscene& )
{
    return MIREO_PENDING( "create" );
}

void Mireo_Cutscene_Actor::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_Actor::Update( float )
{
    MIREO_PENDING( "update" );
}

float Mireo_Cutscene_Actor::GetEndTime() const
{
    return MIREO_PENDING( "get end time" );
}

const Mireo_Cutscene_Track* Mireo_Cutscene_Actor::GetCurrentTrack() const
{
    return MIREO_PENDING( "get current track" );
}

void Mireo_Cutscene_Actor::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_Actor::UpdatePosition()
{
    MIREO_PENDING( "update position" );
}

void Mireo_Cutscene_Actor::UpdateOrientation()
{
    MIREO_PENDING( "update orientation" );
}

const Mireo_Cutscene_Track* Mireo_Cutscene_Actor::GetNextTrack() const
{
    return MIREO_PENDING( "get next track" );
}

Mireo_Cutscene_CameraActor::Mireo_Cutscene_CameraActor( Mireo_Cutscene& xCutscene )
    : Mireo_Cutscene_Actor( MIREO_CUTSCENE_ACTOR_CAMERA, xCutscene )
{
}

void Mireo_Cutscene_CameraActor::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_CameraActor::Update( float )
{
    MIREO_PENDING( "update" );
}

Mireo_Cutscene_ShapeActor::Mireo_Cutscene_ShapeActor( Mireo_Cutscene& xCutscene )
    : Mireo_Cutscene_Actor( MIREO_CUTSCENE_ACTOR_SHAPE, xCutscene )
{
}

void Mireo_Cutscene_ShapeActor::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_ShapeActor::Update( float )
{
    MIREO_PENDING( "update" );
}

void Mireo_Cutscene_ShapeActor::Render()
{
    MIREO_PENDING( "render" );
}

void Mireo_Cutscene_ShapeActor::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}
