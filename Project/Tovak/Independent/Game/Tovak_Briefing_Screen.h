#pragma once

// The briefing before a mission, and the map during it: two pages, the orders and the intel. Its owner opens it, calls Update
// once a frame until IsFinished, and closes it. Before a mission Update also reads the input and presents the frame; over a
// paused game the game core does that, and calls Render. The map's view and the chosen objective last until the mission changes.
// Main thread only.

class Tovak_PlayerEntity;

enum Tovak_Info_Screen
{
    TOVAK_INFO_SCREEN_BRIEFING,
    TOVAK_INFO_SCREEN_INTEL,
    TOVAK_INFO_SCREEN_FINISHED
};

class Tovak_Briefing_Screen
{
public:
    static void Open();                                           // on the briefing of the current mission
    static void OpenAsMap( const Tovak_PlayerEntity* pxSubject ); // on the intel page; he may be null, or must outlast it
    static void Close();

    static void Update();
    static void Render();

    static void Finish(); // its owner then closes it
    static bool IsFinished() { return GetPage() == TOVAK_INFO_SCREEN_FINISHED; }
    static Tovak_Info_Screen GetPage();
};
