#pragma once

// Makes a new account, tells why it couldn't be made, and stores it in the player's profile.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Online.h"

class Tovak_Menu_OnlineAccountProblem : public Tovak_Menu_Online
{
public:
    enum Problem
    {
        PROBLEM_OF_SERVICE, // its error code tells which
        PROBLEM_SHORT_NICKNAME,
        PROBLEM_PASSWORDS_DIFFER
    };

    void SetProblem( Problem eProblem ) { m_eProblem = eProblem; } // for the next visit

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    int GetReasonText() const;

    Problem m_eProblem = PROBLEM_OF_SERVICE;
    Mireo_Menu_Item_TextBox* m_pxReason = nullptr;
    Mireo_Menu_Item_Button* m_pxChoose = nullptr;
    Tovak_Menu_ListBox* m_pxNicknames = nullptr;
    std::vector<Mireo_Menu_Item*> m_apxNicknameItems; // what shows only with the list
};

class Tovak_Menu_OnlineCreateAccount : public Tovak_Menu_Online
{
public:
    ~Tovak_Menu_OnlineCreateAccount() override { m_wszPasswordAgain = {}; }

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    enum State
    {
        STATE_TYPING,
        STATE_STARTING, // until the player has seen that something happens
        STATE_CREATING,
        STATE_DONE
    };

    void SetState( State eState );
    void Create();
    void Finish( Tovak_Menu_OnlineAccountProblem::Problem eProblem );

    Text m_wszPasswordAgain = {};
    State m_eState = STATE_TYPING;
    float m_fSecondsLeft = 0.0f;
    Mireo_Menu_Item_Text* m_pxStatus = nullptr;
    Mireo_Menu_Item_Button* m_pxAccept = nullptr;
};

class Tovak_Menu_OnlineAccountStored : public Tovak_Menu_Online
{
public:
    void Build() override;
    void OnAccept() override;
};
