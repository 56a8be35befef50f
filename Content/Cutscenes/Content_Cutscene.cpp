/*
 * Fills in the parts of a cutscene that the scene builders have in common: tracks, characters and
 * the things fixed to them. Skins and animations go into name tables of the cutscene, and actors
 * and attachments keep only the index. An index therefore belongs to the cutscene whose table gave
 * it.
 */
#include "Cutscenes/Content_Cutscene.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Toolkit/Content_Shape.h"

namespace
{
Mireo_Quat Cutscene_GetRotation( const Content_Step& xStep )
{
    const Mireo_Vector_2 xAhead = Content_Polar( Mireo_Maths::DegToRad( xStep.m_fHeading ), 1 ),
                         xDown = Content_Polar( Mireo_Maths::DegToRad( xStep.m_fDown ), 1 );
    // The y axis points down, so a positive m_fDown looks down. Heading 90 with no tilt gives { 1,
    // 0, 0 }, which is east; heading 0 gives { 0, 0, 1 }, north.
    const Mireo_Vector_3 xDirection = { xAhead.y * xDown.x, xDown.y, xAhead.x * xDown.x };
    // A direction says nothing of the lean, so the roll comes in as a matrix of its own.
    return Mireo_Quat::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( xDirection ) *
                                   Mireo_Euler_3{ 0, 0, Mireo_Maths::DegToRad( xStep.m_fRoll ) }.ToMatrix() );
}
}

Mireo_Cutscene_Track& Content_AddTrack( Mireo_Cutscene_Actor& xActor, uint32_t uFlags, std::span<const Content_Step> axSteps )
{
    std::vector<Mireo_Vector_3> axPoints;
    for ( const Content_Step& xStep : axSteps )
        axPoints.push_back( xStep.m_xPoint );

    Mireo_Cutscene_Track& xTrack = xActor.m_axTracks.emplace_back();
    xTrack.m_uFlags = uFlags;
    // The keys are indexed below without being sized here, so the points must be set first.
    xTrack.SetPoints( axPoints );
    for ( size_t u = 0; u < axSteps.size(); ++u )
    {
        xTrack.m_afKeyTimes[u] = axSteps[u].m_fTime;
        xTrack.m_axRotationKeys[u] = Cutscene_GetRotation( axSteps[u] );
    }
    xTrack.UpdateLengths();
    return xTrack;
}

int Content_NameAnimation( Mireo_Cutscene& xCutscene, const std::string& xAnimation )
{
    return xCutscene.m_xAnimationNames.AddName( xAnimation );
}

int Content_NameAnimation( Mireo_Cutscene& xCutscene, int iState )
{
    return Content_NameAnimation( xCutscene, std::string( Tovak_Animation_Table::GetAnimName( iState ) ) );
}

Mireo_Cutscene_HierarchyActor& Content_AddCharacter( Mireo_Cutscene& xCutscene, const char* szName, const std::string& xSkin,
                                                     int iAnimation )
{
    Mireo_Cutscene_HierarchyActor& xActor = *xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_HIERARCHY, szName )->AsHierarchyActor();
    xActor.m_iSkinIndex = xCutscene.m_xSkinNames.AddName( xSkin );
    // An index from Content_NameAnimation for this same cutscene, not a state number of the game's
    // table.
    xActor.m_iAnimationIndex = iAnimation;
    xActor.m_uStartFlags = MireoAnimationFlag_Loop;
    return xActor;
}

void Content_AddHeldThing( Mireo_Cutscene_HierarchyActor& xActor, const char* szMarker, const std::string& xThing )
{
    // One word names the attachment, its skin and its animation: "springfield" plays
    // "springfield_rest".
    auto& xHeld = Content_AddAttachment<Mireo_Cutscene_AnimationAttachment>( xActor, MIREO_CUTSCENE_ATTACHMENT_ANIMATION,
                                                                             szMarker, xThing.c_str() );
    xHeld.m_iSkinIndex = xActor.Cutscene.m_xSkinNames.AddName( xThing );
    xHeld.m_iAnimationIndex = Content_NameAnimation( xActor.Cutscene, xThing + "_rest" );
}

void Content_AddEyes( Mireo_Cutscene_HierarchyActor& xActor, const std::string& xThing )
{
    for ( const char* szMarker : { "eyel", "eyer" } )
        Content_AddHeldThing( xActor, szMarker, xThing );
}
