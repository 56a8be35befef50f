#pragma once

// The picture: size, brightness and quality. Nothing reaches the device before the player has confirmed it, and a cancelled page
// leaves the device as it found it. When a size is refused, the nearest settings that work are used and shown.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"
#include "Game/Tovak_Graphics_Options.h"

class Tovak_Platform_Menu_Display : public Tovak_Menu
{
public:
    static constexpr size_t MAX_USUAL_RESOLUTIONS = 5;
    static constexpr size_t MAX_RESOLUTIONS = MAX_USUAL_RESOLUTIONS + 1; // the last is the desktop's own

    explicit Tovak_Platform_Menu_Display( bool bInGame ) : m_xProfile( bInGame ) {}

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void OnAccept() override;
    void ExitItems( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    struct Resolution
    {
        bool operator==( const Resolution& ) const = default;

        int m_iWidth, m_iHeight;
    };

    void LoadValues( const Tovak_Graphics_Options& xOptions );
    void BuildResolutionList();
    void FollowChoices(); // what the chosen shape, size and preset mean for the other values
    bool NeedsApplying() const;
    bool ApplyValues();
    void FallBack();

    Tovak_Menu_EditedProfile m_xProfile;
    Tovak_Graphics_Options m_xEdited;
    Tovak_Graphics_Options m_xFirstShown;
    Tovak_Graphics_Options m_xLayerAtEntry;
    Tovak_Graphics_Options m_xDeviceAtEntry;
    Tovak_Graphics_Options m_xLastWorking;
    bool m_bDeviceChanged = false; // in this visit

    std::vector<Resolution> m_axResolutions; // never empty during a visit
    std::array<Tovak_Menu_Cell, MAX_RESOLUTIONS> m_axResolutionTexts;
    std::array<const Mireo_UnicodeChar*, MAX_RESOLUTIONS> m_awszResolutionTexts = {};
    int m_iResolution = 0;
    bool m_bListIsWide = false;

    Tovak_Menu_Gadget_TextOptionSelector* m_pxResolution = nullptr;
    std::vector<Tovak_Menu_Gadget*> m_apxDetails; // those that a preset decides
};
