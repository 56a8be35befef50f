#pragma once

// The woods around a place: single spruces behind the edge of where one can go, and pictures of many on the land beyond.

#include "Levels/Content_Land.h"

using Content_IsWooded = bool ( * )( Mireo_Vector_2 xPlace );

void Content_AddForestTree( const Content_Land& xLand, Mireo_Vector_2 xPlace, float fHeight ); // solid where one can get to it
void Content_AddReeds( const Content_Land& xLand, Mireo_Vector_2 xPlace, float fWidth, float fHeight ); // on a bank
void Content_AddTreeline( const Content_Land& xLand, Content_IsWooded pfnIsWooded );
void Content_AddGroves( const Content_Land& xLand, Content_IsWooded pfnIsWooded );
void Content_TintGroves( Content_Scene& xScene, const Content_Colour& xTint ); // they have the light of day in their picture
