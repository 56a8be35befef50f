#pragma once

// Lets the player type into a buffer of the page's, through an entry item of one line or of several. The up and down keys go on
// moving between items; Return activates the forward item, where there is one.

#include "Core/Mireo_Types.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"

#include <span>

class Mireo_Menu_Item_Text;
class Tovak_Menu_Entry;

class Tovak_Menu_Gadget_TextEntry : public Tovak_Menu_Gadget
{
public:
    template <class Item> explicit Tovak_Menu_Gadget_TextEntry( Item* pxItem ) : Tovak_Menu_Gadget_TextEntry( *pxItem, *pxItem )
    {
    }
    Tovak_Menu_Gadget_TextEntry( Mireo_Menu_Item_Text& xText, Tovak_Menu_Entry& xEntry );

    // Both put the caret at the end. The buffer's last place is the terminator's; a longer text is cut.
    void SetBuffer( std::span<Mireo_UnicodeChar> awcBuffer );
    void SetText( const Mireo_UnicodeChar* wszText );

    // The text may be asked for in a dialog too, which answers the page under this number. The page hands the answer on.
    void SetPrompt( int iDialog, int iTitleTextID, int iBodyTextID ) { m_xPrompt = { iDialog, iTitleTextID, iBodyTextID }; }
    void OpenPrompt() const;
    void TakePromptedText( int iAnswer ); // a Tovak_Menu_Answer

    void Refresh() override;
    void OnMenuEnter() override;
    void OnFocus() override { MoveCaretToEnd(); }
    void Update() override;
    void HandleInput( uint32_t uAction ) override;
    Mireo_Menu_Item* GetValueItem() const override { return m_pxItem; }

    Mireo_Menu_Item* m_pxForwardItem = nullptr;
    bool m_bReadOnly = false;

private:
    struct Prompt
    {
        int m_iDialog;
        int m_iTitleTextID;
        int m_iBodyTextID;
    };

    void MoveCaretToEnd();
    bool IsTyping() const;
    int GetLength() const;

    Mireo_Menu_Item_Text& m_xText;
    Tovak_Menu_Entry& m_xEntry;
    std::span<Mireo_UnicodeChar> m_awcBuffer;
    int m_iCaret = 0;
    Prompt m_xPrompt{};
};
