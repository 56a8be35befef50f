#pragma once

// What is found at a sawmill only. Each stands about its site and faces the front.

#include "Levels/Content_Site.h"

// Open to the front, with the saw in its middle. A log lies ready on the carriage.
void Content_AddSawHall( const Content_Site& xSite );
inline constexpr Mireo_Vector_3 CONTENT_SAW = { 1.5f, 1.35f, -1 }; // the hub of its blade

// Stairs lead up to the platform round the tank, from the back.
void Content_AddWaterTower( const Content_Site& xSite );
inline constexpr float CONTENT_WATER_TOWER_PLATFORM = 6.6f;

// Both ends are open, and a gap in the back wall.
void Content_AddDryingShed( const Content_Site& xSite );

void Content_AddLogStack( const Content_Site& xSite ); // logs lie along x
void Content_AddPlankStack( const Content_Site& xSite );

// A dam along z, which holds a river back that comes from the left. People pass through a lock beside it, whose two gateways are
// open here: gates belong into them.
void Content_AddDam( const Content_Site& xSite );
inline constexpr float CONTENT_LOCK_GATES[] = { -5, 5 }; // their places along x, at the site's own z

void Content_AddSearchlightStand( const Content_Site& xSite );
inline constexpr float CONTENT_SEARCHLIGHT_HEIGHT = 3.4f;

void Content_AddLampPost( const Content_Site& xSite ); // without its lamp
inline constexpr Mireo_Vector_3 CONTENT_LAMP_POST_HOOK = { 0, 3.25f, -0.75f };
