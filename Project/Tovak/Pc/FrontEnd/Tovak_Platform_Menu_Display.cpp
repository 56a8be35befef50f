/*
 * Edits a copy of the profile's graphics options and tries it on the render device. OnEnter takes
 * the snapshots that the rest relies on, LoadValues fits the options to the device, and
 * FollowChoices, run by each Update, keeps size, preset and detail rows in step with the gadgets.
 * Accept and apply arrive in HandleDataElement, which asks first if the device differs;
 * HandleDialogReturn then applies the values or lets FallBack look for lesser ones. The profile is
 * written in OnAccept alone, and ExitItems restores the device when the player goes back.
 */
#include "FrontEnd/Tovak_Platform_Menu_Display.h"

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

#include <algorithm>
#include <cmath>

namespace
{
// The first two are data elements too.
enum Display_Dialog
{
    DISPLAY_ACCEPT,
    DISPLAY_APPLY,
    DISPLAY_REFUSED
};

constexpr int DISPLAY_TEXT_QUESTION = 326, DISPLAY_TEXT_REFUSED = 329; // titles; each body is the next text
// The last preset index stands for the player's own mix. ApplyPreset isn't called for it, and only
// with it can the detail rows be changed.
constexpr int DISPLAY_OWN_PRESET = Tovak_Graphics_Options::NUMBER_OF_PRESETS - 1;
constexpr int DISPLAY_MAX_ANISOTROPY = 16;
constexpr int DISPLAY_BRIGHTNESS_STEP = 2;
constexpr float DISPLAY_TOLERANCE = 0.075f; // the mean of a mode's relative errors in shape and in width

constexpr int s_aiQualityTexts[Tovak_Graphics_Options::NUMBER_OF_PRESETS] = { 390, 389, 388, 387, 391 };
constexpr int s_aiTextureTexts[Tovak_Graphics_Options::MAX_TEXTURE_DETAIL + 1] = { 372, 373, 374 };
// Levels run from 0 to the maximum inclusive, hence one text more. Build offers only as many of
// them as the device supports.
constexpr int s_aiAntialiasingTexts[Tovak_Graphics_Options::MAX_ANTIALIASING + 1] = { 394, 395, 396, 397, 398 };
constexpr Tovak_Menu_Gadget_Toggle::TextIDs DISPLAY_SHAPE_TEXTS = { 392, 393 };

// clang-format off
constexpr struct
{
    // The row is picked with the bool m_bListIsWide, so 4:3 has to stay first and 16:9 second.
    float m_fHeightPerWidth;
    // The widths rise, because FallBack counts on a lower index meaning a smaller picture.
    int m_aiWidths[Tovak_Platform_Menu_Display::MAX_USUAL_RESOLUTIONS];
} s_axScreenShapes[] =
{
    { 0.75f,   { 640,  800, 1024, 1280, 1600 } },
    { 0.5625f, { 800, 1024, 1280, 1600, 1920 } },
};

// Accept and apply are data operations, so they reach HandleDataElement and can be held up by a
// question. Back cancels the layer directly.
constexpr Tovak_Menu_Button s_axDisplayButtons[] =
{   // place          which                   caption              operation                                     callbacks
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, Tovak_Menu_Operation::Data( DISPLAY_ACCEPT ), AS_FORWARD },
    { PLACE_POSITION, BUTTON_POSITION_CENTRE, 11,                  Tovak_Menu_Operation::Data( DISPLAY_APPLY ) },
    { PLACE_STANDARD, STANDARD_BUTTON_BACK,   CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_CANCEL_LAYER,                   AS_BACK },
};
// clang-format on

int Display_GetMaxAnisotropy()
{
    return int( std::min<uint32_t>( Mireo_Direct3D::GetMaxAnisotropy(), DISPLAY_MAX_ANISOTROPY ) );
}

int Display_GetMaxAntialiasing()
{
    // Stops at the first level that isn't supported: with 1, 2 and 4 supported the result is 2.
    // That keeps the offered levels without a gap from 0 up.
    int iLevel = 0;
    while ( iLevel < Tovak_Graphics_Options::MAX_ANTIALIASING && Mireo_Direct3D::IsMultiSampleTypeSupported( iLevel + 1 ) )
        ++iLevel;
    return iLevel;
}

// Only ever lowers a value or switches glow off, so cutting options twice gives the same as
// cutting them once. LoadValues and NeedsApplying compare options in this cut form.
Tovak_Graphics_Options Display_CutToDevice( Tovak_Graphics_Options xOptions )
{
    xOptions.m_iAnisotropy = std::min( xOptions.m_iAnisotropy, Display_GetMaxAnisotropy() );
    xOptions.m_iAntialiasing = std::min( xOptions.m_iAntialiasing, Display_GetMaxAntialiasing() );
    xOptions.m_bGlow &= Mireo_FullScreenSFX_System::IsGlowSupported();
    return xOptions;
}

Tovak_Graphics_Options Display_WithItsPreset( Tovak_Graphics_Options xOptions )
{
    // The preset comes before the cut, since it may ask for more than the device can do. The
    // player's own mix keeps its details and is only cut.
    if ( xOptions.m_iPreset != DISPLAY_OWN_PRESET )
        xOptions.ApplyPreset( xOptions.m_iPreset );
    return Display_CutToDevice( xOptions );
}

// Of equally good ones the first; none when even that is too far off.
std::optional<D3DDISPLAYMODE> Display_FindMode( int iWidth, float fHeightPerWidth )
{
    std::optional<D3DDISPLAYMODE> xBest;
    // With no usable mode this stays at 1, which is above the tolerance, so nothing is returned.
    float fBestError = 1.0f;
    for ( uint32_t uMode = 0; uMode < Mireo_Direct3D::GetNumValidVideoModes(); ++uMode )
    {
        const D3DDISPLAYMODE xMode = Mireo_Direct3D::GetVideoMode( uMode );
        if ( xMode.Format != Mireo_Direct3D::GetDisplayFormat() || xMode.Width < Tovak_Graphics_Options::MIN_WIDTH ||
             xMode.Height < Tovak_Graphics_Options::MIN_HEIGHT )
            continue;

        // For 4:3, a mode of 1280 x 1024 gives 1280 / 1024 * 0.75 = 0.9375, a shape error of
        // 0.0625. If 1280 was the wanted width, the mean is 0.03125, so the mode passes unless a
        // closer one exists.
        const float fShapeError = std::abs( 1.0f - float( xMode.Width ) / float( xMode.Height ) * fHeightPerWidth );
        const float fError = ( fShapeError + float( std::abs( xMode.Width - iWidth ) ) / float( iWidth ) ) / 2;
        if ( fError < fBestError )
        {
            fBestError = fError;
            xBest = xMode;
        }
    }
    return fBestError <= DISPLAY_TOLERANCE ? xBest : std::nullopt;
}
}

void Tovak_Platform_Menu_Display::Build()
{
    // The real size texts aren't known before OnEnter, so the column is made wide enough for four
    // digits a side and for the longest quality text.
    constexpr const Mireo_UnicodeChar* awszWIDEST[] = { u"9999 x 9999" };
    Tovak_Menu_OptionRows xRows(
        *this, 0.0f,
        std::max( Tovak_Menu_Text_System::GetWidestString( awszWIDEST, TOVAK_MENU_TEXT_SIZE_COMPACT ),
                  Tovak_Menu_Text_System::GetWidestText( s_aiQualityTexts, TOVAK_MENU_TEXT_SIZE_COMPACT ) ) );
    using Number = Tovak_Menu_Gadget_Numerical;
    using Selector = Tovak_Menu_Gadget_OptionSelector;
    using Toggle = Tovak_Menu_Gadget_Toggle;

    // Starts without texts; BuildResolutionList hands them over through this pointer, so Build has
    // to come before OnEnter.
    m_pxResolution =
        xRows.Add<Tovak_Menu_Gadget_TextOptionSelector>( 2, 1, m_iResolution, std::span( m_awszResolutionTexts ).first( 0 ) );
    xRows.Add<Toggle>( 3, 2, m_xEdited.m_bWidescreen, DISPLAY_SHAPE_TEXTS );
    xRows.Add<Number>( 4, 3, m_xEdited.m_iBrightness,
                       Number::Range{ 0, Tovak_Graphics_Options::MAX_BRIGHTNESS, DISPLAY_BRIGHTNESS_STEP } );
    xRows.Add<Selector>( 5, 4, m_xEdited.m_iPreset, s_aiQualityTexts );
    // A braced list is evaluated from left to right, so the rows are added in the order they stand
    // here. FollowChoices locks and unlocks everything in this list.
    m_apxDetails = { xRows.Add<Selector>( 6, 5, m_xEdited.m_iTextureDetail, s_aiTextureTexts ),
                     xRows.Add<Selector>( 7, 6, m_xEdited.m_iAntialiasing,
                                          std::span( s_aiAntialiasingTexts ).first( Display_GetMaxAntialiasing() + 1 ) ),
                     xRows.Add<Number>( 8, 7, m_xEdited.m_iAnisotropy, Number::Range{ 0, Display_GetMaxAnisotropy(), 1 } ),
                     xRows.Add<Toggle>( 9, 8, m_xEdited.m_bShadows, xRows.OFF_ON ) };

    const bool bGlow = Mireo_FullScreenSFX_System::IsGlowSupported();
    if ( bGlow )
        m_apxDetails.push_back( xRows.Add<Toggle>( 10, 9, m_xEdited.m_bGlow, xRows.OFF_ON ) );
    // Without the glow row this one moves up from 11 to 10 and leaves no gap; the lower page
    // height below belongs to the same case.
    m_apxDetails.push_back( xRows.Add<Toggle>( bGlow ? 11 : 10, 10, m_xEdited.m_bExtra, xRows.OFF_ON ) );
    xRows.Finish( s_axDisplayButtons, 0.15f, bGlow ? 0.65f : 0.6f, 0.8f );
}

// ---- A visit ----

void Tovak_Platform_Menu_Display::OnEnter( bool bBack )
{
    // Kept unfitted, so that Update can put back exactly this while nothing is edited and the
    // layer doesn't count as changed.
    m_xLayerAtEntry = Tovak_Menu_System::GetOptionsForMenu().m_xProfile.m_xGraphics;
    // Begins with the profile's values, because ReadFromDevice fills in only what the device can
    // report and leaves the preset, for one, alone.
    m_xDeviceAtEntry = m_xProfile.Get().m_xGraphics;
    m_xDeviceAtEntry.ReadFromDevice();
    m_xLastWorking = m_xDeviceAtEntry;
    m_bDeviceChanged = false;

    LoadValues( m_xProfile.Get().m_xGraphics );
    // Has to follow LoadValues: cutting to the device and snapping to a listed size may change
    // values, and that mustn't pass for an edit by the player.
    m_xFirstShown = m_xEdited;
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Platform_Menu_Display::Update()
{
    FollowChoices();

    // The menu system asks before it discards a layer that has changed.
    Tovak_Menu_System::GetOptionsForMenu().m_xProfile.m_xGraphics = m_xEdited == m_xFirstShown ? m_xLayerAtEntry : m_xEdited;
    Tovak_Menu::Update();
}

void Tovak_Platform_Menu_Display::OnAccept()
{
    // An attempt on the device counts as a change even if the values shown are back at the first
    // ones.
    if ( m_xEdited == m_xFirstShown && !m_bDeviceChanged )
        return;
    m_xProfile.Get().m_xGraphics = m_xEdited;
    m_xProfile.Save();
}

void Tovak_Platform_Menu_Display::ExitItems( bool bBack )
{
    // Also true after a refused attempt, because that has already changed other settings of the
    // device.
    if ( bBack && m_bDeviceChanged )
        m_xDeviceAtEntry.ApplyToDeviceOrTell();
    Tovak_Menu::ExitItems( bBack );
}

void Tovak_Platform_Menu_Display::HandleDataElement( int iData )
{
    if ( iData != DISPLAY_ACCEPT && iData != DISPLAY_APPLY )
        return;

    // Brings size and details in line with the gadgets, so that the comparison below doesn't
    // depend on an Update having come in between.
    FollowChoices();
    // The data element doubles as the dialog's id, which tells HandleDialogReturn whether the page
    // should close afterwards. Apply does nothing when the device already matches.
    if ( NeedsApplying() )
        Tovak_Menu_System::StartDialogById( DISPLAY_TEXT_QUESTION, DISPLAY_TEXT_QUESTION + 1, iData, TOVAK_MENU_DIALOG_YES_NO );
    else if ( iData == DISPLAY_ACCEPT )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_LAYER );
}

void Tovak_Platform_Menu_Display::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // This dialog only informs; FallBack has done its work before it opens.
    if ( iDialog == DISPLAY_REFUSED )
        return;
    if ( iDialog != DISPLAY_ACCEPT && iDialog != DISPLAY_APPLY )
        return Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );

    const bool bConfirmed = eAnswer == TOVAK_MENU_ANSWER_ACCEPTED;
    // After a refusal the page stays open even on accept, so that the player sees the settings
    // that were used instead.
    if ( bConfirmed && !ApplyValues() )
    {
        FallBack();
        Tovak_Menu_System::StartDialogById( DISPLAY_TEXT_REFUSED, DISPLAY_TEXT_REFUSED + 1, DISPLAY_REFUSED,
                                            TOVAK_MENU_DIALOG_OK );
    }
    else if ( iDialog == DISPLAY_ACCEPT )
    {
        // A no to accept drops the whole layer. A no to apply comes past here and leaves the page
        // open with the edits kept.
        Tovak_Menu_System::DoOperation( bConfirmed ? TOVAK_MENU_OP_ACCEPT_LAYER : TOVAK_MENU_OP_CANCEL_LAYER );
    }
}

// ---- The values ----

void Tovak_Platform_Menu_Display::LoadValues( const Tovak_Graphics_Options& xOptions )
{
    m_xEdited = Display_CutToDevice( xOptions );
    // A preset whose details don't match the stored ones is shown as the player's own mix, for
    // example one with shadows switched off by hand. The range test comes first, so that an index
    // that is too high never reaches ApplyPreset.
    if ( m_xEdited.m_iPreset > DISPLAY_OWN_PRESET || m_xEdited != Display_WithItsPreset( m_xEdited ) )
        m_xEdited.m_iPreset = DISPLAY_OWN_PRESET;

    BuildResolutionList();
    // Sums the relative errors of both sides. For 1152 x 864, a listed 1024 x 768 scores 0.125 +
    // 0.125 = 0.25 and 1280 x 1024 scores 0.1 + 0.156 = 0.256, so the first is chosen.
    const auto fnDistance = [this]( const Resolution& xSize ) {
        return std::abs( float( m_xEdited.m_iWidth ) / float( xSize.m_iWidth ) - 1.0f ) +
               std::abs( float( m_xEdited.m_iHeight ) / float( xSize.m_iHeight ) - 1.0f );
    };
    m_iResolution = int( std::ranges::min_element( m_axResolutions, {}, fnDistance ) - m_axResolutions.begin() );
    FollowChoices();
}

// Lists the sizes of the chosen shape and resets the choice to the first. A usual width without a
// mode near enough is left out.
void Tovak_Platform_Menu_Display::BuildResolutionList()
{
    m_bListIsWide = m_xEdited.m_bWidescreen;
    m_axResolutions.clear();
    const auto& xShape = s_axScreenShapes[m_bListIsWide];
    for ( const int iWidth : xShape.m_aiWidths )
    {
        if ( const std::optional<D3DDISPLAYMODE> xMode = Display_FindMode( iWidth, xShape.m_fHeightPerWidth ) )
            m_axResolutions.push_back( { xMode->Width, xMode->Height } );
    }
    const D3DDISPLAYMODE xLargest = Mireo_Direct3D::GetLargestMode();
    if ( xLargest.Width >= Tovak_Graphics_Options::MIN_WIDTH && xLargest.Height >= Tovak_Graphics_Options::MIN_HEIGHT &&
         Tovak_Graphics_Options::IsWide( xLargest.Width, xLargest.Height ) == m_bListIsWide )
    {
        const Resolution xLast = { xLargest.Width, xLargest.Height };
        // Taken out before it is added, so the largest mode stands in the list once and at the
        // end.
        std::erase( m_axResolutions, xLast );
        m_axResolutions.push_back( xLast );
    }
    // FollowChoices indexes the list without a test, so the current screen size fills one that
    // would be empty.
    if ( m_axResolutions.empty() )
        m_axResolutions.push_back( { Mireo_PlatformRender::GetScreenWidth(), Mireo_PlatformRender::GetScreenHeight() } );

    for ( size_t u = 0; u < m_axResolutions.size(); ++u )
    {
        // The pointers passed to the gadget lead into these member cells, so they are fetched
        // again after each Print.
        m_axResolutionTexts[u].Print( u"%d x %d", m_axResolutions[u].m_iWidth, m_axResolutions[u].m_iHeight );
        m_awszResolutionTexts[u] = m_axResolutionTexts[u].Get();
    }
    // The old index may lie beyond the new list. LoadValues looks for the nearest size afterwards;
    // a change of shape stays at the first.
    m_iResolution = 0;
    m_pxResolution->SetTexts( std::span( m_awszResolutionTexts ).first( m_axResolutions.size() ) );
}

// Can be called at any time after the first LoadValues. It must run after each change of shape,
// size or preset, because m_xEdited holds the resulting values and not just the choices.
void Tovak_Platform_Menu_Display::FollowChoices()
{
    if ( m_xEdited.m_bWidescreen != m_bListIsWide )
        BuildResolutionList();
    m_xEdited.m_iWidth = m_axResolutions[m_iResolution].m_iWidth;
    m_xEdited.m_iHeight = m_axResolutions[m_iResolution].m_iHeight;
    m_xEdited = Display_WithItsPreset( m_xEdited );

    for ( Tovak_Menu_Gadget* const pxDetail : m_apxDetails )
    {
        // Under a preset the rows still show its values but can't be changed.
        pxDetail->SetSelectable( m_xEdited.m_iPreset == DISPLAY_OWN_PRESET );
        pxDetail->SetEnabled( m_xEdited.m_iPreset == DISPLAY_OWN_PRESET );
    }
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->Refresh();
}

// ---- The device ----

bool Tovak_Platform_Menu_Display::NeedsApplying() const
{
    // Starts from the edited values, so whatever the device can't report compares equal and only a
    // real difference on the device leads to a question.
    Tovak_Graphics_Options xShown = m_xEdited;
    xShown.ReadFromDevice();
    return Display_CutToDevice( xShown ) != m_xEdited;
}

bool Tovak_Platform_Menu_Display::ApplyValues()
{
    // Set before the attempt, since ApplyToDevice changes shadows, gamma and more before the video
    // mode can be refused.
    m_bDeviceChanged = true;
    if ( !m_xEdited.ApplyToDevice() )
        return false;
    // Copied afterwards, because ApplyToDevice may have lowered the antialiasing in m_xEdited.
    m_xLastWorking = m_xEdited;
    return true;
}

// Steps down through the sizes first and then, at the smallest, through the presets. From size 2
// and preset 4 it tries sizes 1 and 0, then presets 3, 2, 1 and 0, and stops at the first that
// works.
void Tovak_Platform_Menu_Display::FallBack()
{
    for ( int* const piChoice : { &m_iResolution, &m_xEdited.m_iPreset } )
    {
        while ( *piChoice > 0 )
        {
            --*piChoice;
            FollowChoices();
            if ( ApplyValues() )
                return;
        }
    }
    // If even the last working values are refused, the page shows what the device reports.
    if ( !m_xLastWorking.ApplyToDevice() )
        m_xLastWorking.ReadFromDevice();
    LoadValues( m_xLastWorking );
}
