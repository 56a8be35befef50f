#pragma once

// Trees, bushes and grass: cut-out pictures, around a dense core where there would else be many layers of them. Only trunks are
// solid. Each plant grows from its site, and takes its chance from where that is.

#include "Levels/Content_Site.h"

enum Content_Species
{
    CONTENT_SPECIES_LIME,
    CONTENT_SPECIES_APPLE,
    CONTENT_SPECIES_POPLAR,
    CONTENT_SPECIES_BUSH,
};

void Content_AddTree( const Content_Site& xSite, Content_Species eSpecies, float fHeight );

void Content_AddSpruce( const Content_Site& xSite, float fHeight );  // for a distance
void Content_AddConifer( const Content_Site& xSite, float fHeight ); // to walk and lie under

// One picture of many spruces between two points, to be seen from afar and from the front only. The haze is 0 to 1.
void Content_AddGrove( const Content_Site& xSite, const Mireo_Vector_3& xLeft, const Mireo_Vector_3& xRight, float fHaze );

inline constexpr float CONTENT_TUFT_ROOTS = 0.15f; // of its width, below its site
void Content_AddTuft( const Content_Site& xSite, const Content_Picture& xPicture, float fWidth, float fHeight );
