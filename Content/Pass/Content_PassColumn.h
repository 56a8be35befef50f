#pragma once

// The column that comes down the pass: two trucks full of men, and a tank behind them. What is left of it attacks the hut.

#include "Damage/Tovak_DamageBlock_Type.h"
#include "Levels/Content_Mission.h"

void Content_AddPassBlast( Content_Mission& x, const Mireo_Vector_3& xGround, Tovak_DamageBlock_Type eBlock,
                           Content_Mission::Event xWhen, Tovak_Item_Type eSetOffWith = TOVAK_ITEM_NULL );

// What a blast leaves. Until then it isn't there.
void Content_AddPassRemains( Content_Mission& x, const char* szShape, const Mireo_Vector_3& xGround, float fHeading,
                             Content_Mission::Event xWhen );

struct Content_PassColumn
{
    Content_Mission::Event m_xAtBridge;    // the first truck, a few seconds from the gallery
    Content_Mission::Event m_xPastGallery; // a truck has got through, and drives on to the hut
    Content_Mission::Event m_xThrough;     // and has come there
    Content_Mission::Event m_xAttack;      // the men leave the trucks
    Content_Mission::Event m_xOnFoot;      // and have to walk: no truck has got past the gallery
    Content_Mission::Event m_xStopped;     // both trucks are wrecks, or nobody is left who came in them
    Content_Mission::Event m_xFewLeft;     // of the men: they come for the player
    Content_Mission::Event m_xOneLeft;
    Content_Mission::Event m_xNobodyLeft;
    Content_Mission::Event m_xTankComes;   // and can be seen
    Content_Mission::Event m_xOnlyTank;    // is left, and has come as far as it will
    Content_Mission::Event m_xTankBurnt;   // but not by the guns of our own column
    Content_Mission::Event m_xTankShelled; // by them
    Content_Mission::Event m_xBeaten;      // nobody is left, and the tank burns
    const Mireo_ServerEntity* m_pxTank;
    const Mireo_ServerEntity* m_pxMen; // as a team
};

// The gallery may have come down before the column is there, or on top of it, or never.
Content_PassColumn Content_AddPassColumn( Content_Mission& x, Content_Mission::Event xComing, Content_Mission::Event xCollapsed );
