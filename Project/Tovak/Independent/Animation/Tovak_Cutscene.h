#pragma once

// Every cutscene of the game. While one with a soundtrack plays, all other sounds wait; subtitles are the player's choice.

#include "Cutscene/Mireo_Cutscene.h"

class Tovak_Cutscene final : public Mireo_Cutscene
{
public:
    static void Install(); // at start-up

    using Mireo_Cutscene::Mireo_Cutscene;

    void Start() override;
    void Stop() override;
    void Update( float fStep = STEP_FRAME_TIME ) override;

    static bool IsAlwaysSubtitled( const char* szSoundTrack ); // some are hard to follow without

private:
    void ShowSubtitle( const Mireo_UnicodeChar* wszText ) override;

    bool m_bAlwaysSubtitled = false;
};
