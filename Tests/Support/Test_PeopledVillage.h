#pragma once

// The engine with the sample village loaded, but none of its entities, and the object map fitted to it, for as long as this
// lives.

#include "Support/Test_Engine.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_GameTemplates.h"
#include "Support/Test_Target.h"

class Test_PeopledVillage
{
public:
    Test_PeopledVillage();

    // One of the sample game's soldiers, posed at the start of that animation.
    static Test_Target& AddSoldier( const Mireo_Vector_3& xPosition, float fHeading, int iAnimState,
                                    int iBox = TOVAK_BOX_STANDING );

private:
    Test_GameTemplates m_xTemplates;
    Test_Engine m_xEngine;
    Test_EntityWorld m_xEntities;
};
