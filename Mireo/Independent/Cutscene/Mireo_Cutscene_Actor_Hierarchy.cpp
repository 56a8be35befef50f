#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Cutscene/Mireo_Cutscene_Attachment.h"

Mireo_Cutscene_HierarchyActor::Mireo_Cutscene_HierarchyActor( Mireo_Cutscene& xCutscene )
    : Mireo_Cutscene_Actor( MIREO_CUTSCENE_ACTOR_HIERARCHY, xCutscene )
{
}

Mireo_Cutscene_HierarchyActor::~Mireo_Cutscene_HierarchyActor() {}

void Mireo_Cutscene_HierarchyActor::ReleaseNames()
{
    MIREO_PENDING( "release names" );
}

void Mireo_Cutscene_HierarchyActor::LoadResources()
{
    MIREO_PENDING( "load resources" );
}

void Mireo_Cutscene_HierarchyActor::LoadAnimation( int )
{
    MIREO_PENDING( "load animation" );
}

void Mireo_Cutscene_HierarchyActor::Start()
{
    MIREO_PENDING( "start" );
}

void Mireo_Cutscene_HierarchyActor::StartAttachments()
{
    MIREO_PENDING( "start attachments" );
}

void Mireo_Cutscene_HierarchyActor::Stop()
{
    MIREO_PENDING( "stop" );
}

void Mireo_Cutscene_HierarchyActor::Update( float )
{
    MIREO_PENDING( "update" );
}

void Mireo_Cutscene_HierarchyActor::Render()
{
    MIREO_PENDING( "render" );
}

void Mireo_Cutscene_HierarchyActor::PlayPrimaryByIndex( int, float, uint32_t, float )
{
    MIREO_PENDING( "play primary by index" );
}

void Mireo_Cutscene_HierarchyActor::PlayPrimaryRangeByIndex( int, float, float, float, uint32_t, float )
{
    MIREO_PENDING( "play primary range by index" );
}

int Mireo_Cutscene_HierarchyActor::AddAnimationByIndex( int, float, uint32_t, float, float, bool )
{
    return MIREO_PENDING( "add animation by index" );
}

int Mireo_Cutscene_HierarchyActor::AddAnimationRangeByIndex( int, float, float, float, uint32_t, float, float, bool )
{
    return MIREO_PENDING( "add animation range by index" );
}

void Mireo_Cutscene_HierarchyActor::RemoveAnimation( int )
{
    MIREO_PENDING( "remove animation" );
}

Mireo_Cutscene_Attachment* Mireo_Cutscene_HierarchyActor::AddAttachment( int )
{
    return MIREO_PENDING( "add attachment" );
}

void Mireo_Cutscene_HierarchyActor::SetAttachmentActive( int, bool )
{
    MIREO_PENDING( "set attachment active" );
}

Mireo_Vector_3 Mireo_Cutscene_HierarchyActor::GetPosition() const
{
    return MIREO_PENDING( "get position" );
}

const std::string& Mireo_Cutscene_HierarchyActor::GetSkinName() const
{
    MIREO_PENDING( "get skin name" );
    static const std::string s_xNone;
    return s_xNone;
}

void Mireo_Cutscene_HierarchyActor::Fields( Mireo_RecordCursor&, int )
{
    MIREO_PENDING( "fields" );
}
