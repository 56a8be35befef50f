#pragma once

// The column that comes down the pass: two trucks full of men, and a tank behind them. What is left of it attacks the hut.

#include "Levels/Content_Mission.h"

struct Content_PassColumn
{
    Content_Mission::Event m_xStopped; // both trucks are wrecks, or nobody is left who came in them
    Content_Mission::Event m_xAttack;  // the men leave the trucks
    Content_Mission::Event m_xBeaten;  // nobody is left, and the tank burns
};

// The gallery may have come down before the column is there, or on top of it, or never.
Content_PassColumn Content_AddPassColumn( Content_Mission& x, Content_Mission::Event xComing, Content_Mission::Event xCollapsed );
