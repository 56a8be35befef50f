#pragma once

// Shows the key of one action. Return or a click makes it wait for another; Escape ends that without a change. From then until
// the new key is let go the page takes no input, so that the key does nothing else.

#include "Core/Mireo_Types.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

// A page of such gadgets.
class Tovak_Menu_KeyPage : public Tovak_Menu
{
public:
    // Every action that has the key gets the replacement: no key is to do two things.
    virtual void SwapKey( int iKey, int iReplacement ) = 0;
};

class Tovak_Menu_Gadget_KeyBinding : public Tovak_Menu_Gadget
{
public:
    Tovak_Menu_Gadget_KeyBinding( Mireo_Menu_Item_Text& xText, Tovak_Menu_KeyPage& xPage, int& iKey );

    void Refresh() final;
    void OnMenuExit() override { SetState( IDLE ); }
    void Update() override;
    void HandleInput( uint32_t uAction ) override;
    Mireo_Menu_Item* GetValueItem() const override { return m_pxItem; }

private:
    enum State
    {
        IDLE,
        WAITING_FOR_KEY,
        WAITING_FOR_RELEASE
    };

    void SetState( State eState );
    void TakePressedKey();

    Mireo_Menu_Item_Text& m_xText;
    Tovak_Menu_KeyPage& m_xPage;
    int& m_iKey;
    State m_eState = IDLE;
    int m_iLastKey = 0; // that ended the wait
    std::array<Mireo_UnicodeChar, 80> m_wszText{};
};
