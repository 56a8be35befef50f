/*
 * Holds one constant row for each menu id: how to create its page, its texts, what the Escape key
 * does, which sets of menus it belongs to, where back and next lead, and its picture. A row's
 * position equals its id, which is checked while compiling, so Find is a bounds check and an
 * index. GetAll hands out the whole table for those who must go through it. Nothing here creates a
 * page: a row only carries the address of a function that does, and the caller owns the page which
 * that function returns.
 */
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Catalogue.h"

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_HostSettings.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Chat.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_GameInfo.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Scoreboard.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_SkinSelect.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_TeamSelect.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Vote.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MissionRotation.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Campaign.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Difficulty.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_InGame_Options.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Intermap.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionScoreList.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionScores.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionSelect.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_PointsOfFame.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Statistics.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Summary.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_PostMissionContinue.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_PostMissionPass.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Reentry.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_GroupRoom.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_GroupRoomSelect.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_JoinGame.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_JoinPassword.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_NetworkPages.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineAccount.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineChooseNickname.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineConnect.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineCreateAccount.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineScoreTable.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerDetails.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerFilter.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_StagingRoom.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_StartStagedGame.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Controls.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Credits.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Dialog.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_DialogTextEntry.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Main.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Options.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_PlayerToggles.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileCreate.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileName.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSelect.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSummary.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_RecordsChoice.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_SaveSlots.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_SkinSelect.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Title.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_WarRecord.h"
#include "FrontEnd/Tovak_Platform_Menu_Display.h"
#include "FrontEnd/Tovak_Platform_Menu_OnlineCheck.h"
#include "FrontEnd/Tovak_Platform_Menu_Transit.h"

namespace
{
// Gives the constructors of all pages one shape, a function without parameters that returns the
// base class, so that a constant table can hold their addresses. Constructor arguments are part of
// the template and thus fixed while compiling: Create<Tovak_Menu_Audio, false> and
// Create<Tovak_Menu_Audio, true> are two functions, one for the front end's row and one for the
// game's. T must derive from Tovak_Menu, whose virtual destructor lets the page be deleted through
// the base.
template <class T, auto... Args> std::unique_ptr<Tovak_Menu> Create()
{
    // The page isn't told its id here, and its m_eMenuId is still TOVAK_MENU_NONE when it returns.
    // The id has to be set before Build, which looks up texts by it. It is also what tells pages
    // of one class apart: seven rows create a Tovak_Menu_ProfileSelect, from
    // TOVAK_MENU_PROFILE_SELECT_SINGLE to TOVAK_MENU_PROFILE_SELECT_RECORD, and four a
    // Tovak_Menu_HostSettings.
    return std::make_unique<T>( Args... );
}

// Short names for the columns.
constexpr int NO_TEXTS = Tovak_Menu_Info::NO_TEXTS;
// The key's kind is a column of its own and doesn't follow from the others:
// TOVAK_MENU_PROFILE_SUMMARY names the main menu as both back and next, and yet has STAYS. Rows
// without a class have it too. The column is a default, handed out by Tovak_Menu::GetBackKeyKind;
// that function is virtual, so a page can answer differently from its row.
constexpr Tovak_Menu_BackKey STAYS = TOVAK_MENU_BACK_KEY_NOTHING;
// For pages whose values are to be kept when the player leaves with Escape: OnAccept, where a page
// stores its values in the options, belongs to the way forwards only. That is why the audio page
// and its like name TOVAK_MENU_OPTIONS as back and as next: both ways end on the same page, but
// they differ in what is stored. Changing such a row to BACK would change whether edits survive,
// not where the key leads.
constexpr Tovak_Menu_BackKey ACCEPTS = TOVAK_MENU_BACK_KEY_FORWARD;
// The kind belongs to the row and not to the class. TOVAK_MENU_HOST_SETTINGS and
// TOVAK_MENU_INGAME_HOST_SETTINGS create the same page from the same texts, but the first has BACK
// and the second ACCEPTS. A row can have BACK and no back menu, as TOVAK_MENU_PROFILE_NAME does;
// the page's m_eBackMenu, read on entry before OnEnter, is then the place for a target.
constexpr Tovak_Menu_BackKey BACK = TOVAK_MENU_BACK_KEY_BACK;
// The sets are bits in a mask, so one row can serve several: TOVAK_MENU_PC_TRANSIT is in FRONT |
// POST. A mask of 0 puts a row in no set, and that is independent of the class column:
// TOVAK_MENU_DIFFICULTY_BASE has a class and 0. A new page needs its bit here as well as its
// class.
constexpr unsigned int FRONT = TOVAK_MENU_SET_FRONT_END;
// Settings pages that exist both here and in the front end have two ids, with the same class and
// texts but another constructor argument. Six pairs are built this way, such as TOVAK_MENU_AUDIO
// with false and TOVAK_MENU_AUDIO_INGAME with true. The front end's rows lead back and on to
// TOVAK_MENU_OPTIONS, while the game's rows leave both columns empty. A change to the texts or the
// key of one usually has to be made to its partner too.
constexpr unsigned int GAME = TOVAK_MENU_SET_IN_GAME;
// Several pages are shared with the game through GAME | INTERMAP, the summary, the statistics and
// the loading page among them. Saving isn't shared, because its way out differs:
// TOVAK_MENU_INGAME_SAVE leads back and on to TOVAK_MENU_INGAME, and TOVAK_MENU_INTERMAP_SAVE to
// TOVAK_MENU_INTERMAP. The same class serves both, with false for the first and true for the
// second.
constexpr unsigned int INTERMAP = TOVAK_MENU_SET_INTERMAP;
// The rows already lay down a path here: TOVAK_MENU_MISSION_ONLINE_SCORES has
// TOVAK_MENU_POST_MISSION_PASS as next, and that has TOVAK_MENU_POSTMISSION_CONTINUE, from which
// back leads to TOVAK_MENU_POSTMISSION_SUMMARY. The summary and statistics classes get false here
// and true in the game's rows. The points of fame and the online scores are in the front end's set
// as well, so changes to them show in both places.
constexpr unsigned int POST = TOVAK_MENU_SET_POST_MISSION;
// Two pages have this bit alone, TOVAK_MENU_REENTRY_NOTICE and TOVAK_MENU_REENTRY_TERMINATED; the
// rest of the set comes from the rows with ALL. Both leave back and next empty and have STAYS, so
// their rows offer no way out, and moving on is up to the pages.
constexpr unsigned int REENTRY = TOVAK_MENU_SET_REENTRY;
// For dialogs and notices, which may have to appear over a page of whichever set is open. Thirteen
// of their fourteen rows use it as it stands; the text entry has ALL & ~INTERMAP, which takes the
// one bit out and keeps the other four. A further set would have to be added here too, or its
// pages would have no dialogs.
constexpr unsigned int ALL = FRONT | GAME | INTERMAP | POST | REENTRY;

// clang-format off
constexpr Tovak_Menu_Info s_axCatalogue[] =
{
    //id                                     class                                              texts     Escape   sets             back                              next                               picture
    { TOVAK_MENU_NONE,                       nullptr,                                           95,       STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_TITLE,                      Create<Tovak_Menu_Title>,                          93,       STAYS,   FRONT,           {},                               {},                                "\\splash\\frontscr" },
    { TOVAK_MENU_MAIN,                       Create<Tovak_Menu_Main>,                           96,       STAYS,   FRONT,           {},                               {},                                "\\splash\\frontsc2" },
    { TOVAK_MENU_CAMPAIGN,                   Create<Tovak_Menu_Campaign>,                       110,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                nullptr },
    { TOVAK_MENU_MP_ENTRY,                   Create<Tovak_Menu_NetworkPage>,                    113,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                nullptr },
    { TOVAK_MENU_OPTIONS,                    Create<Tovak_Menu_Options>,                        121,      BACK,    FRONT,           TOVAK_MENU_PROFILE_SUMMARY,       TOVAK_MENU_PROFILE_SUMMARY,        nullptr },
    { TOVAK_MENU_CREDITS,                    Create<Tovak_Menu_Credits>,                        133,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                nullptr },
    { TOVAK_MENU_CONTINUE,                   Create<Tovak_Menu_Continue>,                       134,      BACK,    FRONT,           TOVAK_MENU_CAMPAIGN,              {},                                nullptr },
    { TOVAK_MENU_LOAD_GAME,                  Create<Tovak_Menu_FrontendLoadGame>,               135,      BACK,    FRONT,           TOVAK_MENU_MISSION_SELECT,        {},                                nullptr },
    { TOVAK_MENU_JOIN_GAME,                  Create<Tovak_Menu_JoinGame>,                       146,      BACK,    FRONT,           TOVAK_MENU_MP_ENTRY,              {},                                nullptr },
    { TOVAK_MENU_NETWORK_WAIT,               Create<Tovak_Menu_NetworkPage>,                    163,      BACK,    FRONT,           TOVAK_MENU_MP_ENTRY,              {},                                nullptr },
    { TOVAK_MENU_UNUSED_11,                  nullptr,                                           168,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_NETWORK_START,              Create<Tovak_Menu_NetworkStart>,                   169,      BACK,    FRONT,           TOVAK_MENU_MP_ENTRY,              {},                                nullptr },
    { TOVAK_MENU_HOST_SETTINGS,              Create<Tovak_Menu_HostSettings>,                   170,      BACK,    FRONT,           TOVAK_MENU_MP_ENTRY,              TOVAK_MENU_MISSION_ROTATION,       nullptr },
    { TOVAK_MENU_SERVER_DETAILS,             Create<Tovak_Menu_ServerDetails>,                  263,      BACK,    FRONT,           TOVAK_MENU_JOIN_GAME,             {},                                nullptr },
    { TOVAK_MENU_SERVER_FILTER,              Create<Tovak_Menu_ServerFilter>,                   281,      ACCEPTS, FRONT,           TOVAK_MENU_JOIN_GAME,             TOVAK_MENU_JOIN_GAME,              nullptr },
    { TOVAK_MENU_UNUSED_16,                  nullptr,                                           288,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_SKIN_SELECT,                Create<Tovak_Menu_SkinSelect>,                     290,      ACCEPTS, FRONT,           {},                               {},                                "\\splash\\profskin" },
    { TOVAK_MENU_UNUSED_18,                  nullptr,                                           301,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_19,                  nullptr,                                           302,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_MISSION_SELECT,             Create<Tovak_Menu_MissionSelect>,                  303,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                "\\splash\\Menu25" },
    { TOVAK_MENU_MISSION_ROTATION,           Create<Tovak_Menu_MissionRotation>,                306,      BACK,    FRONT,           TOVAK_MENU_HOST_SETTINGS,         {},                                nullptr },
    { TOVAK_MENU_UNUSED_22,                  nullptr,                                           311,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_23,                  nullptr,                                           314,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_PC_DISPLAY,                 Create<Tovak_Platform_Menu_Display, false>,        315,      ACCEPTS, FRONT,           TOVAK_MENU_OPTIONS,               TOVAK_MENU_OPTIONS,                nullptr },
    { TOVAK_MENU_AUDIO,                      Create<Tovak_Menu_Audio, false>,                   331,      ACCEPTS, FRONT,           TOVAK_MENU_OPTIONS,               TOVAK_MENU_OPTIONS,                nullptr },
    { TOVAK_MENU_DISPLAY,                    Create<Tovak_Menu_OptionToggles, false>,           1502,     ACCEPTS, FRONT,           TOVAK_MENU_OPTIONS,               TOVAK_MENU_OPTIONS,                nullptr },
    { TOVAK_MENU_CONTROLS,                   Create<Tovak_Menu_Controls, false>,                335,      ACCEPTS, FRONT,           TOVAK_MENU_OPTIONS,               TOVAK_MENU_OPTIONS,                nullptr },
    { TOVAK_MENU_CONTROL_SETTINGS,           Create<Tovak_Menu_ControlSettings, false>,         1455,     ACCEPTS, FRONT,           TOVAK_MENU_OPTIONS,               TOVAK_MENU_OPTIONS,                nullptr },
    { TOVAK_MENU_GAME_SETTINGS,              Create<Tovak_Menu_GameSettings, false>,            336,      ACCEPTS, FRONT,           TOVAK_MENU_OPTIONS,               TOVAK_MENU_OPTIONS,                nullptr },
    { TOVAK_MENU_DIFFICULTY_BASE,            Create<Tovak_Menu_DifficultyBase>,                 352,      ACCEPTS, 0,               {},                               {},                                nullptr },
    { TOVAK_MENU_DIFFICULTY,                 Create<Tovak_Menu_Difficulty>,                     352,      BACK,    FRONT,           TOVAK_MENU_MISSION_SELECT,        {},                                nullptr },
    { TOVAK_MENU_PROFILE_SUMMARY,            Create<Tovak_Menu_ProfileSummary>,                 399,      STAYS,   FRONT,           TOVAK_MENU_MAIN,                  TOVAK_MENU_MAIN,                   "\\splash\\profedit" },
    { TOVAK_MENU_PROFILE_SELECT_SINGLE,      Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                "\\splash\\profsel" },
    { TOVAK_MENU_PROFILE_SELECT_MANAGE,      Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  TOVAK_MENU_PC_TRANSIT,             "\\splash\\profsel" },
    { TOVAK_MENU_PROFILE_SELECT_ONLINE,      Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                "\\splash\\profsel" },
    { TOVAK_MENU_PROFILE_SELECT_COOP1,       Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                "\\splash\\profsel" },
    { TOVAK_MENU_PROFILE_SELECT_COOP2,       Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_PROFILE_SELECT_COOP1,  {},                                "\\splash\\profsel" },
    { TOVAK_MENU_PROFILE_SELECT_NETWORK,     Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                "\\splash\\profsel" },
    { TOVAK_MENU_PROFILE_SELECT_RECORD,      Create<Tovak_Menu_ProfileSelect>,                  409,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  {},                                "\\splash\\profsel" },
    { TOVAK_MENU_UNUSED_40,                  nullptr,                                           425,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_PROFILE_RENAME,             Create<Tovak_Menu_ProfileName>,                    426,      ACCEPTS, FRONT,           {},                               {},                                nullptr },
    { TOVAK_MENU_PROFILE_NAME,               Create<Tovak_Menu_ProfileName>,                    426,      BACK,    FRONT,           {},                               TOVAK_MENU_PROFILE_SUMMARY,        nullptr },
    { TOVAK_MENU_PROFILE_CREATE,             Create<Tovak_Menu_ProfileCreate>,                  426,      BACK,    FRONT,           {},                               {},                                nullptr },
    { TOVAK_MENU_WAR_RECORD,                 Create<Tovak_Menu_WarRecord>,                      432,      BACK,    FRONT,           TOVAK_MENU_RECORDS_CHOICE,        {},                                nullptr },
    { TOVAK_MENU_PC_NETWORK_ENTRY,           Create<Tovak_Platform_Menu_Transit>,               95,       STAYS,   FRONT,           {},                               TOVAK_MENU_PC_ONLINE_CHECK,        nullptr },
    { TOVAK_MENU_UNUSED_46,                  nullptr,                                           437,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_47,                  nullptr,                                           466,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_PC_ONLINE_CHECK,            Create<Tovak_Platform_Menu_OnlineCheck>,           452,      BACK,    FRONT,           TOVAK_MENU_MAIN,                  TOVAK_MENU_PROFILE_SELECT_NETWORK, nullptr },
    { TOVAK_MENU_UNUSED_49,                  nullptr,                                           95,       STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_50,                  nullptr,                                           0,        STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_51,                  nullptr,                                           459,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_52,                  nullptr,                                           459,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_53,                  nullptr,                                           729,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_54,                  nullptr,                                           95,       STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_55,                  nullptr,                                           95,       STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_56,                  nullptr,                                           731,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_OK,                  Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_YES_NO,              Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_TEXT_ENTRY,          Create<Tovak_Menu_DialogTextEntry>,                95,       ACCEPTS, ALL & ~INTERMAP, {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_WAIT,                Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_CONFIRM,             Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_THREE_CHOICE,        Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_YES_NO_CUSTOM,       Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_QUESTION,            Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_NOTICE_A,                   Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_NOTICE_B,                   Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_NOTICE_C,                   Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_NOTICE_D,                   Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_DIALOG_SIZED,               Create<Tovak_Menu_DialogSized>,                    95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_NOTICE_E,                   Create<Tovak_Menu_Dialog>,                         95,       STAYS,   ALL,             {},                               {},                                nullptr },
    { TOVAK_MENU_INGAME,                     Create<Tovak_Menu_InGame_Main>,                    473,      BACK,    GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_INGAME_SUMMARY,             Create<Tovak_Menu_Mission_Summary, true>,          631,      BACK,    GAME | INTERMAP, TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_INGAME_STATISTICS,          Create<Tovak_Menu_Mission_Statistics, true>,       511,      BACK,    GAME | INTERMAP, {},                               {},                                nullptr },
    { TOVAK_MENU_INGAME_POINTS_OF_FAME,      Create<Tovak_Menu_Mission_PointsOfFame, true>,     525,      BACK,    GAME | INTERMAP, {},                               {},                                nullptr },
    { TOVAK_MENU_MP_SCOREBOARD,              Create<Tovak_Menu_MP_Scoreboard>,                  530,      BACK,    GAME,            TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_MP_TEAM_SCOREBOARD,         Create<Tovak_Menu_MP_Scoreboard>,                  572,      BACK,    GAME,            TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_MP_GAME_INFO,               Create<Tovak_Menu_MP_GameInfo>,                    639,      BACK,    GAME,            TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_INGAME_HOST_SETTINGS,       Create<Tovak_Menu_HostSettings>,                   170,      ACCEPTS, GAME,            TOVAK_MENU_INGAME_OPTIONS,        TOVAK_MENU_INGAME_OPTIONS,         nullptr },
    { TOVAK_MENU_INGAME_OPTIONS,             Create<Tovak_Menu_InGame_Options>,                 121,      BACK,    GAME,            TOVAK_MENU_INGAME,                TOVAK_MENU_INGAME,                 nullptr },
    { TOVAK_MENU_AUDIO_INGAME,               Create<Tovak_Menu_Audio, true>,                    331,      ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_PC_INGAME_DISPLAY,          Create<Tovak_Platform_Menu_Display, true>,         315,      ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_CONTROLS_INGAME,            Create<Tovak_Menu_Controls, true>,                 335,      ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_CONTROL_SETTINGS_INGAME,    Create<Tovak_Menu_ControlSettings, true>,          1455,     ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_INGAME_SAVE,                Create<Tovak_Menu_SaveGame, false>,                588,      BACK,    GAME,            TOVAK_MENU_INGAME,                TOVAK_MENU_INGAME,                 nullptr },
    { TOVAK_MENU_INGAME_LOAD,                Create<Tovak_Menu_LoadGame>,                       606,      BACK,    GAME | INTERMAP, TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_MP_TEAM_SELECT,             Create<Tovak_Menu_MP_TeamSelect>,                  612,      ACCEPTS, GAME,            TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_MP_SKIN_SELECT,             Create<Tovak_Menu_MP_SkinSelect>,                  290,      ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_INGAME_TOGGLES,             Create<Tovak_Menu_PlayerToggles>,                  619,      ACCEPTS, GAME,            TOVAK_MENU_INGAME,                TOVAK_MENU_INGAME,                 nullptr },
    { TOVAK_MENU_MP_CHAT,                    Create<Tovak_Menu_MP_Chat>,                        95,       BACK,    GAME,            TOVAK_MENU_INGAME,                {},                                nullptr },
    { TOVAK_MENU_MP_VOTE,                    Create<Tovak_Menu_MP_Vote>,                        95,       BACK,    GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_MP_HOST_MISSIONS,           Create<Tovak_Menu_MP_HostMissions>,                95,       BACK,    GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_92,                  nullptr,                                           728,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_93,                  nullptr,                                           NO_TEXTS, STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_94,                  nullptr,                                           NO_TEXTS, STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_PC_SAVE_LOAD_GATE,          Create<Tovak_Platform_Menu_Transit>,               302,      STAYS,   GAME | INTERMAP, {},                               {},                                nullptr },
    { TOVAK_MENU_GAME_SETTINGS_INGAME,       Create<Tovak_Menu_GameSettings, true>,             336,      ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_97,                  nullptr,                                           731,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_DISPLAY_INGAME,             Create<Tovak_Menu_OptionToggles, true>,            1502,     ACCEPTS, GAME,            {},                               {},                                nullptr },
    { TOVAK_MENU_INTERMAP,                   Create<Tovak_Menu_Intermap>,                       653,      STAYS,   INTERMAP,        {},                               {},                                nullptr },
    { TOVAK_MENU_INTERMAP_SAVE,              Create<Tovak_Menu_SaveGame, true>,                 588,      BACK,    INTERMAP,        TOVAK_MENU_INTERMAP,              TOVAK_MENU_INTERMAP,               nullptr },
    { TOVAK_MENU_PC_TRANSIT_101,             Create<Tovak_Platform_Menu_Transit>,               302,      STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_UNUSED_102,                 nullptr,                                           1,        STAYS,   0,               {},                               {},                                nullptr },
    { TOVAK_MENU_PC_TRANSIT,                 Create<Tovak_Platform_Menu_Transit>,               302,      STAYS,   FRONT | POST,    {},                               {},                                nullptr },
    { TOVAK_MENU_ONLINE_CONNECT,             Create<Tovak_Menu_OnlineConnect>,                  95,       BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        {},                                nullptr },
    { TOVAK_MENU_ONLINE_CREATE_ACCOUNT,      Create<Tovak_Menu_OnlineCreateAccount>,            95,       BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        {},                                nullptr },
    { TOVAK_MENU_ONLINE_ACCOUNT,             Create<Tovak_Menu_OnlineAccount>,                  95,       BACK,    FRONT,           TOVAK_MENU_MAIN,                  TOVAK_MENU_PC_TRANSIT,             nullptr },
    { TOVAK_MENU_ONLINE_ERROR,               Create<Tovak_Menu_OnlineError>,                    95,       BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        {},                                nullptr },
    { TOVAK_MENU_ONLINE_LOGGED_IN,           Create<Tovak_Menu_OnlineLoggedIn>,                 95,       BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        TOVAK_MENU_PC_TRANSIT,             nullptr },
    { TOVAK_MENU_ONLINE_ACCOUNT_PROBLEM,     Create<Tovak_Menu_OnlineAccountProblem>,           95,       BACK,    FRONT,           TOVAK_MENU_ONLINE_CREATE_ACCOUNT, {},                                nullptr },
    { TOVAK_MENU_ONLINE_ACCOUNT_STORED,      Create<Tovak_Menu_OnlineAccountStored>,            95,       BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        TOVAK_MENU_MISSION_SELECT,         nullptr },
    { TOVAK_MENU_ONLINE_CHOOSE_NICKNAME,     Create<Tovak_Menu_OnlineChooseNickname>,           95,       STAYS,   FRONT,           TOVAK_MENU_ONLINE_CONNECT,        {},                                nullptr },
    { TOVAK_MENU_POSTMISSION_SUMMARY,        Create<Tovak_Menu_Mission_Summary, false>,         631,      BACK,    POST,            {},                               {},                                "\\splash\\oldmenu1" },
    { TOVAK_MENU_POSTMISSION_STATISTICS,     Create<Tovak_Menu_Mission_Statistics, false>,      511,      BACK,    POST,            {},                               {},                                "\\splash\\oldmenu1" },
    { TOVAK_MENU_POSTMISSION_POINTS_OF_FAME, Create<Tovak_Menu_Mission_PointsOfFame, false>,    525,      BACK,    FRONT | POST,    {},                               {},                                "\\splash\\oldmenu1" },
    { TOVAK_MENU_UNUSED_115,                 nullptr,                                           95,       STAYS,   0,               {},                               {},                                "\\splash\\oldmenu1" },
    { TOVAK_MENU_MISSION_ONLINE_SCORES,      Create<Tovak_Menu_MissionScores>,                  1483,     STAYS,   FRONT | POST,    TOVAK_MENU_POSTMISSION_SUMMARY,   TOVAK_MENU_POST_MISSION_PASS,      nullptr },
    { TOVAK_MENU_POSTMISSION_CONTINUE,       Create<Tovak_Menu_PostMissionContinue>,            662,      STAYS,   POST,            TOVAK_MENU_POSTMISSION_SUMMARY,   {},                                "\\splash\\oldmenu1" },
    { TOVAK_MENU_POST_MISSION_PASS,          Create<Tovak_Menu_PostMissionPass>,                95,       STAYS,   POST,            {},                               TOVAK_MENU_POSTMISSION_CONTINUE,   "\\splash\\oldmenu1" },
    { TOVAK_MENU_UNUSED_119,                 nullptr,                                           302,      STAYS,   0,               {},                               {},                                "\\splash\\oldmenu1" },
    { TOVAK_MENU_REENTRY_NOTICE,             Create<Tovak_Menu_ReentryNotice>,                  507,      STAYS,   REENTRY,         {},                               {},                                nullptr },
    { TOVAK_MENU_REENTRY_TERMINATED,         Create<Tovak_Menu_ReentryTerminated>,              507,      STAYS,   REENTRY,         {},                               {},                                nullptr },
    { TOVAK_MENU_GROUP_ROOM_SELECT,          Create<Tovak_Menu_GroupRoomSelect>,                1064,     BACK,    FRONT,           TOVAK_MENU_MAIN,                  TOVAK_MENU_GROUP_ROOM,             nullptr },
    { TOVAK_MENU_GROUP_ROOM,                 Create<Tovak_Menu_GroupRoom>,                      1058,     BACK,    FRONT,           TOVAK_MENU_GROUP_ROOM_SELECT,     {},                                nullptr },
    { TOVAK_MENU_STAGING_ROOM,               Create<Tovak_Menu_StagingRoom>,                    1197,     BACK,    FRONT,           TOVAK_MENU_GROUP_ROOM,            {},                                nullptr },
    { TOVAK_MENU_STAGING_SETTINGS,           Create<Tovak_Menu_HostSettings>,                   170,      ACCEPTS, FRONT,           {},                               {},                                nullptr },
    { TOVAK_MENU_STAGING_MISSION_ROTATION,   Create<Tovak_Menu_MissionRotation>,                306,      ACCEPTS, FRONT,           {},                               {},                                nullptr },
    { TOVAK_MENU_START_STAGED_GAME,          Create<Tovak_Menu_StartStagedGame>,                1,        BACK,    FRONT,           TOVAK_MENU_STAGING_ROOM,          {},                                nullptr },
    { TOVAK_MENU_INTERNET_HOST_SETTINGS,     Create<Tovak_Menu_HostSettings>,                   170,      BACK,    FRONT,           TOVAK_MENU_GROUP_ROOM,            TOVAK_MENU_INTERNET_MISSION_ROTATION, nullptr },
    { TOVAK_MENU_INTERNET_MISSION_ROTATION,  Create<Tovak_Menu_MissionRotation>,                306,      BACK,    FRONT,           TOVAK_MENU_INTERNET_HOST_SETTINGS, TOVAK_MENU_STAGING_ROOM,          nullptr },
    { TOVAK_MENU_JOIN_PASSWORD,              Create<Tovak_Menu_JoinPassword>,                   95,       STAYS,   FRONT,           {},                               {},                                nullptr },
    { TOVAK_MENU_RECORDS_CHOICE,             Create<Tovak_Menu_RecordsChoice>,                  1507,     BACK,    FRONT,           TOVAK_MENU_PROFILE_SELECT_ONLINE, {},                                nullptr },
    { TOVAK_MENU_ONLINE_SCORE_TABLE,         Create<Tovak_Menu_OnlineScoreTable>,               1514,     BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        {},                                nullptr },
    { TOVAK_MENU_ONLINE_MISSION_SCORES,      Create<Tovak_Menu_MissionScoreList>,               432,      BACK,    FRONT,           TOVAK_MENU_ONLINE_ACCOUNT,        {},                                nullptr },
};
// clang-format on

constexpr bool HasOneRowPerId()
{
    // Goes through the table while compiling, with iExpected as the id that the present row should
    // have. It starts at 0, so the check also demands that TOVAK_MENU_NONE, the first row, has the
    // value 0. The table's length comes from its rows and isn't declared, so both the order and
    // the number have to be checked.
    int iExpected = 0;
    for ( const Tovak_Menu_Info& xRow : s_axCatalogue )
    {
        // Compares first and counts up after. With the rows of TOVAK_MENU_TITLE and
        // TOVAK_MENU_MAIN swapped, row 1 would hold id 2, and 2 != 1 ends the check. A row left
        // out in the middle shows in the same way, as the row after it moves up into its place; so
        // does a row entered twice.
        if ( xRow.m_eId != iExpected++ )
            return false;
    }
    // Catches what the loop can't see: if the last row were missing, all the others would still
    // match, but iExpected would end one below TOVAK_MENU_COUNT.
    return iExpected == TOVAK_MENU_COUNT;
}
// Find depends on this, since it indexes by id and doesn't compare m_eId. With a row out of place
// it would quietly give another page's class, texts and targets; this way the build stops instead.
// A new id needs its row at the same position as in the enum. Ids without a page keep a row with a
// null class for the same reason: removing one would shift the rows after it.
static_assert( HasOneRowPerId(), "one row per menu id, in enum order" );
}

// The result points into the constant table, so it stays valid for as long as the program runs and
// isn't the caller's to delete. A row that is found needn't have a page: for TOVAK_MENU_NONE and
// the ids that merely hold a place, the class is null, and whoever wants to create the page must
// check that separately.
const Tovak_Menu_Info* Tovak_Menu_Catalogue::Find( int iMenuId )
{
    // Takes a plain int, so both ends are checked before the index is used: -1 and
    // TOVAK_MENU_COUNT give null, 0 gives the row of TOVAK_MENU_NONE. Callers that pass a number
    // from elsewhere must expect null; Tovak_Menu::GetBackKeyKind can do without the check because
    // it passes a page's own id.
    return iMenuId >= 0 && iMenuId < TOVAK_MENU_COUNT ? &s_axCatalogue[iMenuId] : nullptr;
}

// For going through all menus, for instance to pick those of one set by their bits. The span
// includes the rows without a class and those that are in no set, so a caller that creates pages
// has to skip them. A row's index in the span is its id.
std::span<const Tovak_Menu_Info> Tovak_Menu_Catalogue::GetAll()
{
    // The array turns into a span that knows its length, so nobody has to pass TOVAK_MENU_COUNT
    // along. Nothing is copied: the span refers to the table itself, which is static and constant,
    // and may be kept after the call.
    return s_axCatalogue;
}
