#pragma once

// Does what the account's page has asked for: logs in, or passes on to the pages that need no log-in.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Online.h"

class Tovak_Menu_OnlineConnect : public Tovak_Menu_Online
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;

private:
    bool m_bLoggingIn = false;
    float m_fSecondsLeft = 0.0f;
};

// Why that has failed.
class Tovak_Menu_OnlineError : public Tovak_Menu_Online
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;

private:
    Mireo_Menu_Item_TextBox* m_pxReason = nullptr;
};

// Under which name it has worked, which then goes into the profile.
class Tovak_Menu_OnlineLoggedIn : public Tovak_Menu_Online
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    Mireo_Menu_Item_Text* m_pxStatus = nullptr;
    std::array<Mireo_UnicodeChar, 80> m_wszStatus = {};
    bool m_bWaiting = false; // for the name
};
