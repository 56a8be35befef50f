#pragma once

// The front end's hub of options, and the pages of plain settings, which also serve over a paused game.

#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"
#include "Game/Tovak_Control_Settings.h"

class Tovak_Menu_Options : public Tovak_Menu
{
public:
    void Build() override;
    void OnLayerClosed( bool bCancelled ) override;
    void HandleDataElement( int iData ) override;
};

// A step is heard at once. However the page ends, the profile's volumes hold afterwards.
class Tovak_Menu_Audio : public Tovak_Menu
{
public:
    explicit Tovak_Menu_Audio( bool bInGame ) : m_xProfile( bInGame ) {}
    ~Tovak_Menu_Audio() override { ApplyKeptVolumes(); }

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;
    void ExitItems( bool bBack ) override;

private:
    struct Volumes
    {
        float m_fSound, m_fMusic;
    };

    void ApplyKeptVolumes();

    Tovak_Menu_EditedProfile m_xProfile;
    Volumes m_xEdited = {};
    std::optional<Volumes> m_xKept; // the profile's, during a visit
};

class Tovak_Menu_GameSettings : public Tovak_Menu
{
public:
    static constexpr size_t NUMBER_OF_SWITCHES = 8;

    explicit Tovak_Menu_GameSettings( bool bInGame ) : m_xProfile( bInGame ) {}

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;

private:
    Tovak_Menu_EditedProfile m_xProfile;
    std::array<bool, NUMBER_OF_SWITCHES> m_abSwitches = {};
    int m_iHintLevel = 0;
};

// The mouse. What is for other controllers has no row, and stays as it is.
class Tovak_Menu_ControlSettings : public Tovak_Menu
{
public:
    explicit Tovak_Menu_ControlSettings( bool bInGame ) : m_xProfile( bInGame ) {}

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;

private:
    Tovak_Menu_EditedProfile m_xProfile;
    Tovak_Control_Settings m_xEdited;
};

// The filter of bad language and, in the front end, the use of an online account.
class Tovak_Menu_OptionToggles : public Tovak_Menu
{
public:
    explicit Tovak_Menu_OptionToggles( bool bInGame ) : m_xProfile( bInGame ) {}

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;

private:
    Tovak_Menu_EditedProfile m_xProfile;
    bool m_bProfanityFilter = true;
    bool m_bUseAccount = true;
};
