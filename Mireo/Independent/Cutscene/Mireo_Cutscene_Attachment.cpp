#include "Cutscene/Mireo_Cutscene_Attachment.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment_Corona.h"
#include "Core/Mireo_Assert.h"

std::unique_ptr<Mireo_Cutscene_Attachment> Mireo_Cutscene_Attachment::Create( Mireo_Cutscene_AttachmentType,
                                                                              Mireo_Cutscene_HierarchyActor& )
{
    return MIREO_PENDING( "create" );
}

void Mireo_Cutscene_Attachment::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_Attachment::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_Attachment::SetActive( bool )
{
    MIREO_PENDING( "set active" );
}

void Mireo_Cutscene_Attachment::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

bool Mireo_Cutscene_Attachment::GetMarkerTransform( Mireo_Vector_3&, Mireo_Matrix_3x3& ) const
{
    return MIREO_PENDING( "get marker transform" );
}

Mireo_Cutscene_AnimationAttachment::Mireo_Cutscene_AnimationAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_ANIMATION, xActor )
{
}

Mireo_Cutscene_AnimationAttachment::~Mireo_Cutscene_AnimationAttachment() {}

void Mireo_Cutscene_AnimationAttachment::ReleaseNames()
{
    MIREO_PENDING( "release names" );
}

void Mireo_Cutscene_AnimationAttachment::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_AnimationAttachment::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_AnimationAttachment::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_AnimationAttachment::OnActiveChanged()
{
    MIREO_PENDING( "on active changed" );
}

Mireo_Cutscene_ShapeAttachment::Mireo_Cutscene_ShapeAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_SHAPE, xActor )
{
}

void Mireo_Cutscene_ShapeAttachment::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_ShapeAttachment::Render()
{
    MIREO_PENDING( "render" );
}

void Mireo_Cutscene_ShapeAttachment::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

Mireo_Cutscene_ActorAttachment::Mireo_Cutscene_ActorAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_ACTOR, xActor )
{
}

void Mireo_Cutscene_ActorAttachment::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_ActorAttachment::Render()
{
    MIREO_PENDING( "render" );
}

void Mireo_Cutscene_ActorAttachment::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_ActorAttachment::OnActiveChanged()
{
    MIREO_PENDING( "on active changed" );
}

Mireo_Cutscene_EntityAttachment::Mireo_Cutscene_EntityAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_ENTITY, xActor )
{
}

void Mireo_Cutscene_EntityAttachment::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_EntityAttachment::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_EntityAttachment::Render()
{
    MIREO_PENDING( "render" );
}

void Mireo_Cutscene_EntityAttachment::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_EntityAttachment::OnActiveChanged()
{
    MIREO_PENDING( "on active changed" );
}

void Mireo_Cutscene_EntityAttachment::Follow()
{
    MIREO_PENDING( "follow" );
}

Mireo_Cutscene_CoronaAttachment::Mireo_Cutscene_CoronaAttachment( Mireo_Cutscene_HierarchyActor& xActor )
    : Mireo_Cutscene_Attachment( MIREO_CUTSCENE_ATTACHMENT_CORONA, xActor )
{
}

Mireo_Cutscene_CoronaAttachment::~Mireo_Cutscene_CoronaAttachment() {}

void Mireo_Cutscene_CoronaAttachment::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}

void Mireo_Cutscene_CoronaAttachment::OnActiveChanged()
{
    MIREO_PENDING( "on active changed" );
}
