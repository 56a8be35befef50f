#include "Cutscene/Mireo_Cutscene_Event.h"

#include "Core/Mireo_Assert.h"

std::unique_ptr<Mireo_Cutscene_Event> Mireo_Cutscene_Event::Create( Mireo_CutsceneEventType, Mireo_Cutscene& )
{
    return MIREO_PENDING( "create" );
}

void Mireo_Cutscene_Event::Reset()
{
    MIREO_PENDING( "reset" );
}

void Mireo_Cutscene_Event::SetTarget( const char* )
{
    MIREO_PENDING( "set target" );
}

void Mireo_Cutscene_Event::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_AnimationEvent::ReleaseNames()
{
    MIREO_PENDING( "release names" );
}

void Mireo_Cutscene_AnimationEvent::LoadResources()
{
    MIREO_PENDING( "load resources" );
}

void Mireo_Cutscene_AnimationEvent::Reset()
{
    MIREO_PENDING( "reset" );
}

void Mireo_Cutscene_AnimationEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_AnimationEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_TimedAnimationEvent::Reset()
{
    MIREO_PENDING( "reset" );
}

void Mireo_Cutscene_TimedAnimationEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_TimedAnimationEvent::Update()
{
    MIREO_PENDING( "update" );
}

void Mireo_Cutscene_TimedAnimationEvent::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_TimedAnimationEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_TimeScaleEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_TimeScaleEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_FieldOfViewEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_FieldOfViewEvent::Update()
{
    MIREO_PENDING( "update" );
}

void Mireo_Cutscene_FieldOfViewEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_StaticMessageEvent::ReleaseNames()
{
    MIREO_PENDING( "release names" );
}

void Mireo_Cutscene_StaticMessageEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_StaticMessageEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_LoopBackEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_LoopBackEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_AttachmentEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_AttachmentEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_SubtitleEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_BeamEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_BeamEvent::Update()
{
    MIREO_PENDING( "update" );
}

void Mireo_Cutscene_BeamEvent::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_BeamEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_FadeEvent::Fire()
{
    MIREO_PENDING( "fire" );
}

void Mireo_Cutscene_FadeEvent::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_FadeEvent::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}
