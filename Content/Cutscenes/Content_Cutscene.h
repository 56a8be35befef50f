#pragma once

// Short cuts for building the program's cutscenes. Places are the world's; headings are degrees, clockwise from the north.

#include "Animation/Tovak_AnimStates.h"
#include "Animation/Tovak_Skin_Type.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Cutscene/Mireo_Cutscene_Attachment.h"

#include <initializer_list>
#include <span>

// A point of a way, and when it is reached. Where it looks, how far it leans to the right and how far down it looks matter only
// to some tracks.
struct Content_Step
{
    float m_fTime;
    Mireo_Vector_3 m_xPoint;
    float m_fHeading = 0;
    float m_fRoll = 0;
    float m_fDown = 0;
};

// The flags are Mireo_Cutscene_TrackFlags.
Mireo_Cutscene_Track& Content_AddTrack( Mireo_Cutscene_Actor& xActor, uint32_t uFlags, std::span<const Content_Step> axSteps );
inline Mireo_Cutscene_Track& Content_AddTrack( Mireo_Cutscene_Actor& xActor, uint32_t uFlags,
                                               std::initializer_list<Content_Step> axSteps )
{
    return Content_AddTrack( xActor, uFlags, std::span( axSteps.begin(), axSteps.size() ) );
}

int Content_NameAnimation( Mireo_Cutscene& xCutscene, const std::string& xAnimation );
int Content_NameAnimation( Mireo_Cutscene& xCutscene, int iState ); // of the game's table

// He plays the animation from the start, over and over.
Mireo_Cutscene_HierarchyActor& Content_AddCharacter( Mireo_Cutscene& xCutscene, const char* szName, const std::string& xSkin,
                                                     int iAnimation );

template <class T>
T& Content_AddEvent( Mireo_Cutscene& xCutscene, Mireo_CutsceneEventType eType, float fTime, const char* szActor = "" )
{
    return static_cast<T&>( *xCutscene.AddEvent( eType, fTime, szActor ) );
}

template <class T>
T& Content_AddAttachment( Mireo_Cutscene_HierarchyActor& xActor, Mireo_Cutscene_AttachmentType eType, const char* szMarker,
                          const char* szName )
{
    auto& xAttachment = static_cast<T&>( *xActor.AddAttachment( eType ) );
    xAttachment.m_xMarkerName = szMarker;
    xAttachment.m_xName = szName;
    return xAttachment;
}

// What he holds or wears plays its "_rest".
void Content_AddHeldThing( Mireo_Cutscene_HierarchyActor& xActor, const char* szMarker, const std::string& xThing );
void Content_AddEyes( Mireo_Cutscene_HierarchyActor& xActor, const std::string& xThing ); // or he would look like a statue
