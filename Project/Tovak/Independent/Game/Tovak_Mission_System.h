#pragma once

// The fixed table of missions (the campaign, then the multiplayer maps), and which of them is the current one. A mission's id is
// its row. TOVAK_MISSION_NULL has harmless answers of its own; an id outside the table is reported and gets those too.

#include "Core/Mireo_Types.h"
#include "Game/Tovak_Game_Types.h"

struct Mireo_LocalisedTextPage;

enum Tovak_Mission_Flag : uint32_t
{
    TOVAK_MISSION_PLATFORM_PC = 0x1,
    TOVAK_MISSION_PLATFORMS = 0xF, // a bit each
    TOVAK_MISSION_SINGLE_PLAYER = 0x10,
    TOVAK_MISSION_COOP = 0x20,
    TOVAK_MISSION_DEATHMATCH = 0x40,
    TOVAK_MISSION_TEAM_DEATHMATCH = 0x80,
    TOVAK_MISSION_VARIANT = 0x100,    // another version of a mission
    TOVAK_MISSION_FOLLOW_ON = 0x200,  // the next one starts without a briefing
    TOVAK_MISSION_LIGHTING = 0x400,   // the player's visibility heeds it
    TOVAK_MISSION_SELECTABLE = 0x800, // the first of an operation
    TOVAK_MISSION_ROLE_MODES = 0x1000 // manhunt and assassination
};

// Texts are indices into the page "TOVAK_MISSION", all but the second text.
struct Tovak_Mission_Table_Row
{
    const char* m_szLevelFile;
    int m_eMission;
    int m_iOperation; // -1: none
    int m_iDescriptionText;
    int m_iSecondText; // for the briefing; 0: none
    int m_iObjectiveTexts;
    int m_iNameText;
    int m_iTitleText; // of its operation
    uint32_t m_uFlags;
    int m_eNextMission;
};

class Tovak_Mission_System
{
public:
    static constexpr int TUTORIAL_MISSION = 2; // the first of the campaign, which is gentler
    static constexpr int SECRET_MISSION = 3;   // a variant, which the menus put after the campaign
    static constexpr int LAST_CAMPAIGN_ROW = 34;
    static constexpr int FIRST_MAP_ROW = 38; // of the multiplayer maps

    // ---- The current mission ----

    static void SetCurrentMission( int eMission );                          // builds its objectives from the loaded level
    static void SetCurrentMissionId( int eMission );                        // only names it, as do the next two
    static void SetMissionForPlatform( uint32_t uPlatforms, int eMission ); // none, when it isn't made for them
    static void AdvanceMission( uint32_t uPlatforms );                      // from none to the first
    static void FreeMissionData();
    static void ReloadMissionData(); // after a saved game was loaded

    static int GetCurrentMission() { return s_eCurrentMission; }
    static int GetDirectNextMission();     // its follow-on, if it has one
    static bool IsCurrentMissionFlag400(); // TOVAK_MISSION_LIGHTING

    // ---- The table. A mode mask is made of Tovak_Game_Mode_Type; what isn't found is TOVAK_MISSION_NULL. ----

    // Once, at start-up. A mission whose level the game folder lacks is not for this platform any more, and the road leads past
    // it.
    static void LeaveOutAbsentLevels();

    static bool IsMission( int eMission ) { return eMission >= 0 && eMission < TOVAK_NUMBER_OF_MISSIONS; }
    static bool CheckMissionOrNull( int eMission ); // reports any other

    static const char* GetLevelFileName( int eMission );
    static uint32_t GetMissionFlags( int eMission );
    static int GetOperationNumber( int eMission );
    static uint32_t GetMissionModeMask( int eMission ); // these two report TOVAK_MISSION_NULL as well
    static bool IsMissionAvailableInMode( int eMission, uint32_t uModeMask );

    static int GetFirstSelectableMission( uint32_t uModeMask );
    static int GetNextSelectableMission( int eMission, uint32_t uModeMask ); // none after one with a follow-on
    static int FindLastMission( uint32_t uPlatforms );                       // of the campaign, variants aside
    static int FindLastVariantMission( uint32_t uPlatforms );

    // ---- Texts; null while their page isn't loaded ----

    static int GetDescriptionTextId( int eMission );
    static int GetSecondTextId( int eMission );
    static int GetObjectiveTextBase( int eMission );
    static int GetMissionNameTextId( int eMission );
    static int GetMissionTitleTextId( int eMission );

    static const Mireo_LocalisedTextPage* FindTextPage();
    static const Mireo_UnicodeChar* GetMissionNameText( int eMission );
    static const Mireo_UnicodeChar* GetMissionText( int eMission );    // the title
    static const Mireo_UnicodeChar* GetLoadingCaption( int eMission ); // never null; valid until the next call

private:
    static const Tovak_Mission_Table_Row& GetRow( int eMission ); // Tovak_Mission_System_Table.cpp
    static int FindLastOfCampaign( uint32_t uPlatforms, bool bVariant );

    static inline int s_eCurrentMission = TOVAK_MISSION_NULL;
};
