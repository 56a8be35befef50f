// Saving and loading by key.

#include "Game/Tovak_Game_Core.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Scoring/Tovak_PointsOfFame.h"

namespace
{
constexpr int TEXT_GAME_SAVED = 600;
constexpr int TEXT_GAME_NOT_SAVED = 602;
constexpr int TEXT_LAST_FREE_SAVE = 605;
constexpr int TEXT_NO_QUICK_SAVE = 1695;
constexpr int TEXT_LEVEL_HAS_CHANGED = 1719;
constexpr int TEXT_SIZE_REFUSED = 1697;
// These two are indices for GetPcText, a different table from the numbers above, which go to
// Mireo_LocalisedText.
constexpr int PC_TEXT_GAME_LOADED = 0;
constexpr int PC_TEXT_LOADING = 1;

constexpr float NOTICE_SECONDS = 3.0f;
constexpr float WARNING_SECONDS = 5.0f;
constexpr float CHANGED_LEVEL_SECONDS = 15.0f;
constexpr float WARNING_DELAY = 2.0f;
// Alpha comes first, then red, green and blue: 0xFFFF0000 is opaque red.
constexpr uint32_t NOTICE_WHITE = 0xFFFFFFFF;
constexpr uint32_t NOTICE_RED = 0xFFFF0000;
constexpr uint32_t NOTICE_YELLOW = 0xFFFFFF80;

// Without a first player or a message console the text is silently dropped.
void TellFirstPlayer( const Mireo_UnicodeChar* wszText, uint32_t uColour, float fSeconds = NOTICE_SECONDS, float fDelay = 0.0f )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( Tovak_ConsoleMessage_System* const pxConsole = pxPlayer ? pxPlayer->GetMessageConsole() : nullptr )
        pxConsole->AddLine( wszText, fSeconds, uColour, TOVAK_CONSOLE_STYLE_FADE_OUT, fDelay );
}

// Of an earlier visit to this mission, at the same level of difficulty.
bool HasEarlierQuickSave()
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( !pxProfile )
        return false;
    const auto xInfo = Tovak_Save_Game::FindQuickSave( pxProfile->m_iIndex, Tovak_Game_Mode::GetGameModeType() );
    return xInfo && xInfo->m_iMission == Tovak_Mission_System::GetCurrentMission() &&
           xInfo->m_iDifficulty == Tovak_Game_Mode::GetGameOptions().GetDifficultyLevel();
}

bool RequestEarlierQuickSave()
{
    // HasEarlierQuickSave is true only with a profile, so it must stay on the left: it guards the
    // pointer used on the right.
    return HasEarlierQuickSave() && Tovak_Save_Game::RequestSavedGame( Tovak_Game_Mode::GetPlayerProfile( 0 )->m_iIndex,
                                                                       TOVAK_QUICK_SAVE_SLOT, Tovak_Game_Mode::GetGameOptions() );
}
}

void Tovak_Game_Core::HandleQuickSaveKeys()
{
    if ( IsPaused() )
        return;

    // Video mode keys are handled here too, and therefore not while the game is paused.
    if ( !Tovak_Platform_Core::HandleVideoModeKeys() )
        TellFirstPlayer( Mireo_LocalisedText::GetText( TEXT_SIZE_REFUSED ), NOTICE_RED );
    const bool bBulletCamera = Tovak_BulletCamera::IsRunning();
    const bool bSave = Tovak_Platform_Core::IsQuickSavePressed() || s_bSavePending;
    const bool bLoad = Tovak_Platform_Core::IsQuickLoadPressed();
    const bool bMustWait = bBulletCamera || Tovak_Core_Save_Data::IsPlayerFalling();
    // A save asked for during the bullet camera or a fall is kept and tried again at each call.
    // Pressed in mid-fall, it stays pending until the first call after landing, when bMustWait is
    // false and QuickSave runs. A load in the meantime cancels it, and a pause merely delays it.
    s_bSavePending = bSave && !bLoad && bMustWait;
    if ( bLoad )
        QuickLoad();
    else if ( bSave && !bMustWait && !Tovak_Mission_State::IsMissionWon() ) // then there is nothing left to save
        QuickSave();

    if ( !bBulletCamera && !IsCutscenePlaying() ) // nothing else may slow the game down for longer than a frame
        Mireo_Timers::SetTimeScale( 1.0f );
}

bool Tovak_Game_Core::QuickSave()
{
    Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( !Tovak_Save_Game::QuickSave( pxProfile ) )
    {
        TellFirstPlayer( Mireo_LocalisedText::GetText( TEXT_GAME_NOT_SAVED ), NOTICE_RED );
        return false;
    }

    // Tested for equality, so the warning comes when the count stands exactly at FREE_SAVES and
    // not at every save beyond it. It is added before the ordinary notice but carries a delay of
    // 2, so that the notice shows first.
    if ( pxProfile && pxProfile->m_iSavesInMission == Tovak_PointsOfFame::FREE_SAVES )
        TellFirstPlayer( Mireo_LocalisedText::GetText( TEXT_LAST_FREE_SAVE ), NOTICE_YELLOW, WARNING_SECONDS, WARNING_DELAY );
    TellFirstPlayer( Mireo_LocalisedText::GetText( TEXT_GAME_SAVED ), NOTICE_WHITE );
    return true;
}

// Looks at the same two sources as QuickLoad, so the two must be changed together.
bool Tovak_Game_Core::CanQuickLoad()
{
    return Tovak_Core_Save_Data::HasQuickSave() || HasEarlierQuickSave();
}

// Only requests the load; true means that it was requested, not that it is done. The quick save
// held by Tovak_Core_Save_Data goes first, and one from an earlier visit is tried only without it.
bool Tovak_Game_Core::QuickLoad()
{
    if ( Tovak_Core_Save_Data::HasQuickSave() )
    {
        Tovak_Mission_State::RequestLoad();
        Tovak_Core_Save_Data::s_eLoadState = TOVAK_LOAD_IN_GAME_THIS_MISSION;
        Tovak_Core_Save_Data::s_eLoadMission = Tovak_Mission_System::GetCurrentMission();
    }
    else if ( !RequestEarlierQuickSave() )
    {
        TellFirstPlayer( Mireo_LocalisedText::GetText( TEXT_NO_QUICK_SAVE ), NOTICE_RED );
        return false;
    }

    TellFirstPlayer( Tovak_Platform_Core::GetPcText( PC_TEXT_LOADING ), NOTICE_WHITE );
    return true;
}

void Tovak_Game_Core::AnnounceGameLoaded()
{
    TellFirstPlayer( Tovak_Platform_Core::GetPcText( PC_TEXT_GAME_LOADED ), NOTICE_WHITE );
}

void Tovak_Game_Core::AnnounceChangedLevel()
{
    // The flag is read and cleared in one step, so the notice comes once for each changed level.
    // It is cleared even if there is no console to show it.
    if ( std::exchange( Tovak_Core_Save_Data::s_bLevelHasChanged, false ) )
        TellFirstPlayer( Mireo_LocalisedText::GetText( TEXT_LEVEL_HAS_CHANGED ), NOTICE_YELLOW, CHANGED_LEVEL_SECONDS );
}
