#pragma once

// The briefing before a mission, and the map during it. Its owner opens it, calls Update once a frame until IsFinished, and
// closes it. Before a mission Update also reads the input and presents the frame. Main thread only.

class Tovak_PlayerEntity;

class Tovak_Briefing_Screen
{
public:
    static void Open();                                          // on the briefing of the current mission
    static void OpenAsMap( const Tovak_PlayerEntity* pxPlayer ); // over a paused game, which reads the input and presents
    static void Close();

    static void Update();
    static void Render();

    static void Finish(); // its owner then closes it
    static bool IsFinished();
};
