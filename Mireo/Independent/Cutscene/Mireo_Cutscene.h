#pragma once

// One loaded cutscene: actors and events on a time line. Mireo_Cutscene_System owns it, until the engine's next reset.

class Mireo_Cutscene_Actor;

class Mireo_Cutscene
{
public:
    void Start(); // from the beginning, also when it plays already
    void Stop();
    void Skip(); // to its end, with all that was still to happen
    bool HoldsCamera() const;

    bool IsPlaying() const;
    Mireo_Cutscene_Actor* FindActor( const char* szName ) const; // ignoring case; null when there is none
};
