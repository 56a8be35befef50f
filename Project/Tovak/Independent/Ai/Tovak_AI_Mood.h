#pragma once

// What a soldier's face shows. It follows from what is happening to him, and changes nothing of what he does.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Part.h"

class Tovak_AI_Mood : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Update();

private:
    Tovak_AI_Stopwatch m_xSinceNoEnemy;
};
