/*
 * Runs the full-screen briefing, a page of text and a page with the map and objectives, both
 * before a mission and as the map in play. OpenBriefing makes the one Briefing, which borrows its
 * map and choice from a memory that lasts until another mission is opened. Update either takes
 * input or moves a fade on, then updates the menu and notes its focus. Before a mission it also
 * draws the frame; in play Render has to be called for that. Leaving only sets the page to
 * finished, which GetPage reports; Close destroys the screen.
 */
#include "Game/Tovak_Briefing_Screen.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Briefing_Map.h"
#include "Game/Tovak_Briefing_Objectives.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

namespace
{
constexpr int TEXT_MORE = 27;
constexpr int TEXT_BRIEFING_TITLE = 1476, TEXT_INTEL_TITLE = 1477;
constexpr int TEXT_LEAVE_HINT_IN_PLAY = 1478, TEXT_LEAVE_HINT = 1479, TEXT_SCROLL_HINT = 1480;

// Indexed with the page itself, so the briefing and intel pages must be 0 and 1 in
// Tovak_Info_Screen.
constexpr std::array s_aszPapers = { "\\FrontEnd\\Briefing.dds", "\\FrontEnd\\Intel.dds" }; // by page

constexpr float BRIEFING_AMBIENCE_VOLUME = 0.5f;
constexpr float BRIEFING_SPEECH_DELAY = 1.0f; // seconds

constexpr float BRIEFING_FADE_START = -1.0f, BRIEFING_FADE_END = 1.0f; // it is black at 0
// The screen takes 0.2 seconds to go black and another 0.2 to clear.
constexpr float BRIEFING_FADE_RATE = 5.0f;                             // a second
// Limits a step to about 0.25 of the fade, so that one slow frame can't jump over the dark part.
constexpr float BRIEFING_LONGEST_FADE_STEP = 0.05f;                    // seconds

constexpr float INTEL_SCROLL_RATE = 0.2f;                                    // of the screen, a second
constexpr float INTEL_PAN_RATE = 75.0f;                                      // metres a second at a full axis
constexpr float INTEL_SMALL_ZOOM_STEP = 0.05f, INTEL_LARGE_ZOOM_STEP = 0.2f; // a frame

// Places are fractions of the screen; sizes are times the menus' text scale.
struct Briefing_TextBox
{
    Mireo_ScreenRectangle m_xPlace;
    float m_fLineSpacing, m_fTextSize;
    uint32_t m_uColour;
    Mireo_Vector_2 m_xScrollHintPosition, m_xMorePosition;
    int m_iMoreFormat;
};

constexpr Briefing_TextBox BRIEFING_BOX = {
    { 0.24f, 0.22f, 0.74f, 0.7425f }, 0.85f, TOVAK_BRIEFING_TEXT_SIZE, TOVAK_BRIEFING_INK, { 0.75f, 0.74f }, { 0.63f, 0.7625f },
    TOVAK_MENU_FORMAT_TOP_LEFT
};
constexpr Briefing_TextBox INTEL_BOX = {
    { 0.075f, 0.72f, 0.845f, 0.86f }, 0.8f, 0.9487f * TOVAK_BRIEFING_TEXT_SIZE, 0xFF252722, { 0.845f, 0.738f }, { 1.0f, 0.825f },
    TOVAK_MENU_FORMAT_TOP_RIGHT
};
constexpr float INTEL_BOX_VIEW_HEIGHT = 0.13f;
constexpr int BRIEFING_BOX_FORMAT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_RECTANGLE | MIREO_TEXTFORMAT_WORDWRAP;

struct Briefing_Scroll
{
    // The lower bound is applied last: a text shorter than its box can have a negative limit, say
    // -0.05, and must still give 0. With such bounds std::clamp would be undefined.
    void MoveBy( float fBy ) { m_fOffset = std::max( std::min( m_fOffset + fBy, m_fLimit ), 0.0f ); }

    float m_fOffset = 0.0f;
    float m_fLimit = 0.0f; // known once the text has been drawn
};

// What outlasts the screen.
struct Briefing_Memory
{
    Tovak_Briefing_Map m_xMap;
    Tovak_Briefing_Objectives::Choice m_xChoice = {};
};

std::optional<Briefing_Memory> s_xBriefingMemory;

// One showing of the screen, from opening to closing. The map and the choice are only referred to,
// so the memory that holds them must outlive it.
class Briefing
{
public:
    Briefing( bool bInGame, const Tovak_PlayerEntity* pxSubject, Briefing_Memory& xMemory );
    ~Briefing();

    void Update();
    void Render();

    Tovak_Info_Screen m_eMenuScreen;

private:
    bool IsFading() const { return m_fFade < BRIEFING_FADE_END; }
    void UpdateFade();
    void HandlePageKeys();
    bool IsLeft() const;
    void HandleIntelKeys();

    void RenderMap();
    void RenderIntel();
    void RenderBriefing();
    void UpdateSpeech();
    void RenderTitle() const;

    const bool m_bInGame;
    const Tovak_PlayerEntity* const m_pxSubject;
    Tovak_Briefing_Map& m_xMap;
    Tovak_Briefing_Objectives m_xObjectives;
    Tovak_MapScreenKeys m_xKeys;
    std::array<int, s_aszPapers.size()> m_aiPapers;

    // Starts at the end, so that the first page opens without a fade.
    float m_fFade = BRIEFING_FADE_END;
    Briefing_Scroll m_xBriefingScroll, m_xIntelScroll;
    int m_iSpeech = MIREO_INVALID_HANDLE;
    float m_fSpeechDelay = BRIEFING_SPEECH_DELAY;
};

std::optional<Briefing> s_xBriefing;

bool IsPressed( const Tovak_MapScreenKeys::Pair& aiKeys )
{
    return std::ranges::any_of( aiKeys, Mireo_Input_System::IsKeyPressed );
}

float GetHeld( int iKey, int iOppositeKey )
{
    return static_cast<float>( Mireo_Input_System::IsKeyDown( iKey ) - Mireo_Input_System::IsKeyDown( iOppositeKey ) );
}

void PrintLine( const Mireo_UnicodeChar* wszText, const Mireo_Vector_2& xPosition, float fTextSize, int iFormat )
{
    Mireo_Font_System::PrintWide( xPosition.x, xPosition.y, fTextSize * Mireo_Menu_Screen::GetTextScale(), TOVAK_BRIEFING_INK,
                                  iFormat, wszText );
}

// Must use the same box, spacing, size and format as RenderText, or the scroll limits wouldn't fit
// the wrapped text.
float MeasureText( const Briefing_TextBox& xBox, const Mireo_UnicodeChar* wszText )
{
    return Mireo_Font_System::GetTextHeightInRectangle(
        wszText, &xBox.m_xPlace, xBox.m_fLineSpacing, xBox.m_fTextSize * Mireo_Menu_Screen::GetTextScale(), BRIEFING_BOX_FORMAT );
}

void RenderText( const Briefing_TextBox& xBox, const Mireo_UnicodeChar* wszText, const Briefing_Scroll& xScroll )
{
    constexpr float MORE_SIZE = 1.05f, NOTHING_LEFT = 0.001f;
    constexpr float SCROLL_HINT_SCALE = 0.8f; // on any screen
    Mireo_Font_System::DrawTextInRectangle( wszText, &xBox.m_xPlace, 0.0f, -xScroll.m_fOffset, xBox.m_fLineSpacing,
                                            xBox.m_fTextSize * Mireo_Menu_Screen::GetTextScale(), xBox.m_uColour,
                                            BRIEFING_BOX_FORMAT );
    // The small margin keeps rounding in the summed offset from showing this at the very end of
    // the text.
    if ( xScroll.m_fLimit > xScroll.m_fOffset + NOTHING_LEFT )
        PrintLine( Mireo_LocalisedText::GetText( TEXT_MORE ), xBox.m_xMorePosition, MORE_SIZE * xBox.m_fTextSize,
                   xBox.m_iMoreFormat );
    if ( xScroll.m_fLimit > NOTHING_LEFT )
        Mireo_Font_System::PrintWide( xBox.m_xScrollHintPosition.x, xBox.m_xScrollHintPosition.y, SCROLL_HINT_SCALE,
                                      TOVAK_BRIEFING_INK, TOVAK_MENU_FORMAT_TOP_LEFT,
                                      Mireo_LocalisedText::GetText( TEXT_SCROLL_HINT ) );
}

Briefing::Briefing( bool bInGame, const Tovak_PlayerEntity* pxSubject, Briefing_Memory& xMemory )
    : m_eMenuScreen( bInGame ? TOVAK_INFO_SCREEN_INTEL : TOVAK_INFO_SCREEN_BRIEFING ), m_bInGame( bInGame ),
      m_pxSubject( pxSubject ), m_xMap( xMemory.m_xMap ), m_xObjectives( xMemory.m_xChoice )
{
    Tovak_Platform_Core::OpenMapMenu();
    Mireo_Menu_System::s_iSelectSound = TOVAK_MENU_SOUND_SELECT;
    Tovak_Platform_Core::SetMapScreenKeys( m_xKeys, Tovak_PlayerKeyConfig::GetPlayerKeyTable()[TOVAK_ACTION_MAP_OR_SCORES] );

    Mireo_StreamingBackgroundSound_System::SetVolumeScale( BRIEFING_AMBIENCE_VOLUME );
    Mireo_Sound_System::SetGlobalPitch( false, 1.0f );
    // An id of 0 means that there is no speech; m_iSpeech then stays invalid, which UpdateSpeech
    // checks. In play the sound data isn't loaded here.
    if ( const int iSpeech = Tovak_Mission_Data::GetSecondTextId(); iSpeech != 0 )
    {
        if ( !bInGame )
            Mireo_Sound_System::LoadSoundData( iSpeech );
        m_iSpeech = Mireo_Sound_System::CreateSound( iSpeech );
    }

    std::ranges::transform( s_aszPapers, m_aiPapers.begin(), []( const char* szPaper ) {
        return Mireo_TextureManagement::FindOrAddTexture( szPaper, MIREO_TEXTURE_GROUP_DEFAULT );
    } );
    m_xMap.FindTextures();
    Mireo_TextureManagement::LoadTextures();
    // In play without a subject the map goes to the world's origin. In the other cases it stays
    // where it was last left.
    if ( bInGame && !pxSubject )
        m_xMap.CentreOn( {} );
}

Briefing::~Briefing()
{
    // Its pictures go with the level: in play the map is opened again and again.
    Mireo_Sound_System::DestroySound( m_iSpeech );
    Mireo_StreamingBackgroundSound_System::SetVolumeScale( 1.0f );
    Mireo_Sound_System::SetGlobalPitch( true, 1.0f );
}

void Briefing::Update()
{
    if ( !m_bInGame )
    {
        Mireo_Input_System::Update();
        Mireo_Sound_System::Update();
    }

    // Taken before the fade moves, so the frame that ends a fade takes no input yet.
    const bool bTakesInput = !IsFading();
    if ( bTakesInput )
        HandlePageKeys();
    else
        UpdateFade();
    // The page is checked here too, as HandlePageKeys may just have left the screen.
    if ( bTakesInput && m_eMenuScreen == TOVAK_INFO_SCREEN_INTEL )
        HandleIntelKeys();
    // The menu is updated on both pages and during a fade, but takes input only on the intel page.
    // Its last button can call Finish from in here, so the page is tested again before drawing.
    Mireo_Menu_System::Update( bTakesInput && m_eMenuScreen == TOVAK_INFO_SCREEN_INTEL );
    m_xObjectives.NoteFocus();

    if ( !m_bInGame && m_eMenuScreen != TOVAK_INFO_SCREEN_FINISHED )
    {
        Mireo_PlatformRender::BeginFrame();
        Render();
        Mireo_PlatformRender::EndFrame();
    }
}

void Briefing::UpdateFade()
{
    const float fStep = BRIEFING_FADE_RATE * std::min( Mireo_Timers::GetFrameTime(), BRIEFING_LONGEST_FADE_STEP );
    // Goes on only in the step that reaches or crosses 0: from -0.1, a step of 0.25 gives 0.15. A
    // finished screen must stay so, or the swap below would bring a page back.
    if ( std::exchange( m_fFade, m_fFade + fStep ) >= 0.0f || m_fFade < 0.0f || m_eMenuScreen == TOVAK_INFO_SCREEN_FINISHED )
        return;

    // Set back to exactly 0, so that one frame is wholly black as the pages are swapped. The page
    // that comes up starts at the top of its text.
    m_fFade = 0.0f;
    const bool bToIntel = m_eMenuScreen == TOVAK_INFO_SCREEN_BRIEFING;
    m_eMenuScreen = bToIntel ? TOVAK_INFO_SCREEN_INTEL : TOVAK_INFO_SCREEN_BRIEFING;
    ( bToIntel ? m_xIntelScroll : m_xBriefingScroll ) = {};
}

void Briefing::HandlePageKeys()
{
    // With two pages, next and previous come to the same. The page itself changes later, in
    // UpdateFade, when the screen is black.
    if ( IsPressed( m_xKeys.m_aiNextPage ) || IsPressed( m_xKeys.m_aiPreviousPage ) )
    {
        Mireo_Sound_System::PlayOneShotSound( TOVAK_MENU_SOUND_MOVE, 1.0f );
        m_fFade = BRIEFING_FADE_START;
    }
    else if ( IsLeft() )
    {
        Mireo_Sound_System::PlayOneShotSound( TOVAK_MENU_SOUND_MOVE, 1.0f );
        m_eMenuScreen = TOVAK_INFO_SCREEN_FINISHED;
    }
    else if ( m_eMenuScreen == TOVAK_INFO_SCREEN_BRIEFING )
    {
        const int iPages = IsPressed( m_xKeys.m_aiScrollDown ) - IsPressed( m_xKeys.m_aiScrollUp );
        m_xBriefingScroll.MoveBy( static_cast<float>( iPages ) * BRIEFING_BOX.m_xPlace.GetHeight() );
    }
}

bool Briefing::IsLeft() const
{
    return m_bInGame ? IsPressed( m_xKeys.m_aiLeaveInPlay ) || Mireo_Input_System::IsKeyPressed( MireoKey_Escape )
                     : IsPressed( m_xKeys.m_aiLeaveInFrontEnd );
}

// Of the scroll keys the second are the list's.
void Briefing::HandleIntelKeys()
{
    const float fSeconds = Mireo_Timers::GetFrameTime();
    // Called even with no key held, which brings the offset back into range when the focus has
    // moved to a shorter text.
    m_xIntelScroll.MoveBy( GetHeld( m_xKeys.m_aiScrollDown[0], m_xKeys.m_aiScrollUp[0] ) * INTEL_SCROLL_RATE * fSeconds );
    // The two pairs add up, so holding both zooms by 0.25 a frame.
    m_xMap.Zoom( GetHeld( m_xKeys.m_aiZoomIn[0], m_xKeys.m_aiZoomOut[0] ) * INTEL_SMALL_ZOOM_STEP +
                 GetHeld( m_xKeys.m_aiZoomIn[1], m_xKeys.m_aiZoomOut[1] ) * INTEL_LARGE_ZOOM_STEP );
    m_xMap.Pan( Mireo_Input_System::GetAxis( m_xKeys.m_iPanAxisX ) * INTEL_PAN_RATE * fSeconds,
                Mireo_Input_System::GetAxis( m_xKeys.m_iPanAxisZ ) * INTEL_PAN_RATE * fSeconds );

    // The selected objective is the last one that had the focus, so this works from the way out
    // too.
    if ( Mireo_Input_System::IsKeyPressed( m_xKeys.m_iCentreOnObjective ) && m_xObjectives.GetSelected() )
        m_xMap.CentreOn( m_xObjectives.GetSelected()->m_pxGoal->GetGoalPosition() );
    // Without a subject, as before a mission, the first player stands in, if there is one.
    const Tovak_PlayerEntity* const pxPlayer = m_pxSubject ? m_pxSubject : Tovak_Game_Core::GetPlayer( 0 );
    if ( Mireo_Input_System::IsKeyPressed( m_xKeys.m_iCentreOnPlayer ) && pxPlayer )
        m_xMap.CentreOn( pxPlayer->GetPosition() );
}

void Briefing::Render()
{
    // A finished screen has no paper: its value must not be used as an index into m_aiPapers.
    if ( m_eMenuScreen == TOVAK_INFO_SCREEN_FINISHED )
        return;

    const bool bIntel = m_eMenuScreen == TOVAK_INFO_SCREEN_INTEL;
    Mireo_PlatformRender::SetFullScreenViewport();
    if ( bIntel )
        RenderMap();
    Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, TOVAK_MENU_COLOUR_WHITE, m_aiPapers[m_eMenuScreen] );
    Mireo_PlatformRender::FlushScreenQuads();

    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    bIntel ? RenderIntel() : RenderBriefing();
    RenderTitle();
    Mireo_PlatformRender::FlushScreenQuads();

    if ( IsFading() )
    {
        // A fade of 0 gives 255, fully black; 0.5 and -0.5 both give 127.5, rounded to 128. Only
        // the top byte is set, so the colour is black.
        const auto uAlpha = static_cast<uint32_t>( std::lround( ( 1.0f - std::abs( m_fFade ) ) * 255.0f ) );
        Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, uAlpha << 24 );
        Mireo_PlatformRender::FlushScreenQuads();
    }
}

void Briefing::RenderMap()
{
    m_xMap.RenderPicture();
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        m_xMap.RenderPlayers( m_pxSubject ? m_pxSubject->GetGuid() : MIREO_GUID_UNREGISTERED );
    for ( const Tovak_Briefing_Objectives::Line& xLine : m_xObjectives.GetLines() )
        m_xMap.RenderObjective( *xLine.m_pxObjective->m_pxGoal, m_xObjectives.IsFocused( xLine ) );
}

void Briefing::RenderIntel()
{
    const std::span axLines = m_xObjectives.GetLines();
    if ( axLines.empty() )
        return;

    Mireo_Menu_System::RenderCurrentMenu();
    // The buttons' words have to be out before the strokes that cross them off.
    Mireo_PlatformRender::FlushScreenQuads();
    for ( int iLine = 0; iLine < std::ssize( axLines ); ++iLine )
    {
        const Tovak_Mission_Goal& xGoal = *axLines[iLine].m_pxObjective->m_pxGoal;
        if ( !xGoal.IsOpen() )
            m_xMap.RenderCrossOff( iLine, Tovak_Briefing_Objectives::GetLineY( iLine ), xGoal.m_bCompleted );
    }

    if ( const Mireo_UnicodeChar* const wszText = m_xObjectives.GetFocusedText() )
    {
        // Negative when the text is lower than the view, which MoveBy turns into an offset of 0. A
        // text 0.2 high can scroll by 0.07.
        m_xIntelScroll.m_fLimit = MeasureText( INTEL_BOX, wszText ) - INTEL_BOX_VIEW_HEIGHT;
        RenderText( INTEL_BOX, wszText, m_xIntelScroll );
    }
}

void Briefing::RenderBriefing()
{
    if ( const Mireo_UnicodeChar* const wszText = Tovak_Mission_Data::GetMissionDescription() )
    {
        const float fPage = BRIEFING_BOX.m_xPlace.GetHeight();
        // Rounded up to whole pages: a text 1.2 high takes 3 pages of 0.5225, so the limit is 2
        // pages, 1.045, and each step lands on the top of a page.
        m_xBriefingScroll.m_fLimit = ( std::ceil( MeasureText( BRIEFING_BOX, wszText ) / fPage ) - 1.0f ) * fPage;
        RenderText( BRIEFING_BOX, wszText, m_xBriefingScroll );
    }
    // Called from the drawing of this page, so the speech neither starts nor repeats while the
    // intel page is up; one that is already playing isn't stopped.
    UpdateSpeech();
}

// It starts again whenever it has ended.
void Briefing::UpdateSpeech()
{
    if ( m_iSpeech == MIREO_INVALID_HANDLE || Mireo_Sound_System::IsSoundPlaying( m_iSpeech ) )
        return;
    // Counts down only before the first playing. It isn't set again, so repeats follow without the
    // pause.
    if ( m_fSpeechDelay >= 0.0f )
    {
        m_fSpeechDelay -= Mireo_Timers::GetFrameTime();
        return;
    }

    // One that has ended keeps its voice, and doesn't play again.
    const int iSpeech = Mireo_Sound_System::GetSoundId( m_iSpeech );
    // The sound's id had to be read before this, while the handle still stood for a sound.
    Mireo_Sound_System::DestroySound( m_iSpeech );
    m_iSpeech = Mireo_Sound_System::CreateSound( iSpeech );
    Mireo_Sound_System::PlaySound( m_iSpeech, false );
}

void Briefing::RenderTitle() const
{
    const Mireo_UnicodeChar* wszHint = Mireo_LocalisedText::GetText( m_bInGame ? TEXT_LEAVE_HINT_IN_PLAY : TEXT_LEAVE_HINT );
    // Key codes are filled in for a particular player; without a subject the hint is shown as it
    // stands.
    if ( m_pxSubject )
        wszHint = Tovak_ConsoleMessage_System::ExpandKeyCodes( wszHint, m_pxSubject );

    if ( m_eMenuScreen == TOVAK_INFO_SCREEN_INTEL )
    {
        constexpr float SIZE = 0.9f * TOVAK_BRIEFING_TEXT_SIZE;
        PrintLine( Mireo_LocalisedText::GetText( TEXT_INTEL_TITLE ), { 0.625f, 0.59f }, SIZE, TOVAK_MENU_FORMAT_TOP_LEFT );
        PrintLine( wszHint, { 0.625f, 0.555f }, SIZE, TOVAK_MENU_FORMAT_TOP_LEFT );
        return;
    }
    PrintLine( Mireo_LocalisedText::GetText( TEXT_BRIEFING_TITLE ), { 0.75f, 0.81f }, TOVAK_BRIEFING_TEXT_SIZE,
               TOVAK_MENU_FORMAT_TOP_RIGHT );
    PrintLine( wszHint, { 0.75f, 0.85f }, TOVAK_BRIEFING_TEXT_SIZE, TOVAK_MENU_FORMAT_TOP_RIGHT );
}

void OpenBriefing( bool bInGame, const Tovak_PlayerEntity* pxSubject )
{
    // Comes first because the old Briefing still refers to the memory that may be replaced below.
    Tovak_Briefing_Screen::Close();
    const int eMission = Tovak_Mission_System::GetCurrentMission();
    if ( !s_xBriefingMemory || s_xBriefingMemory->m_xMap.GetMission() != eMission )
        s_xBriefingMemory.emplace( Briefing_Memory{ Tovak_Briefing_Map( eMission ) } );
    // Must come before the Briefing is made, whose list sets itself as the current menu.
    Mireo_Menu_System::Shutdown();
    s_xBriefing.emplace( bInGame, pxSubject, *s_xBriefingMemory );
}
}

void Tovak_Briefing_Screen::Open()
{
    OpenBriefing( false, nullptr );
}

void Tovak_Briefing_Screen::OpenAsMap( const Tovak_PlayerEntity* pxSubject )
{
    OpenBriefing( true, pxSubject );
}

void Tovak_Briefing_Screen::Close()
{
    s_xBriefing.reset();
}

void Tovak_Briefing_Screen::Update()
{
    if ( s_xBriefing )
        s_xBriefing->Update();
}

void Tovak_Briefing_Screen::Render()
{
    if ( s_xBriefing )
        s_xBriefing->Render();
}

void Tovak_Briefing_Screen::Finish()
{
    if ( s_xBriefing )
        s_xBriefing->m_eMenuScreen = TOVAK_INFO_SCREEN_FINISHED;
}

Tovak_Info_Screen Tovak_Briefing_Screen::GetPage()
{
    // Without a screen this gives the briefing page, not the finished one, so a caller has to look
    // before it calls Close.
    return s_xBriefing ? s_xBriefing->m_eMenuScreen : TOVAK_INFO_SCREEN_BRIEFING;
}
