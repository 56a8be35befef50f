#pragma once

// A title and a text in a frame, with the buttons that its menu id calls for. Tovak_Menu_System sets the texts and opens it, and
// hands the answer to the page below. The notices of interrupts are dialogs too; their buttons end the interrupt.

#include "Core/Mireo_Maths.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

#include <string>

class Mireo_Menu_Item_TextBox;
class Tovak_Menu_Item_Frame;

class Tovak_Menu_Dialog : public Tovak_Menu
{
public:
    void Build() override;
    void SetTexts( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody ); // copies them; null is empty

    void OnEnter( bool bBack ) override;
    void OnExit() override;

    void HandleInput( uint32_t uAction ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

protected:
    void AddTitleAndBody( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize );
    std::vector<Mireo_Menu_Item_Button*> AddOwnButtons(); // from left to right, and linked so

    Mireo_Menu_Item_TextBox* m_pxBody = nullptr;
    Tovak_Menu_Item_Frame* m_pxFrame = nullptr;

private:
    void AddScrollBar();

    struct Texts
    {
        std::u16string m_xTitle, m_xBody;
    };

    Texts m_xTexts;
    std::vector<Texts> m_axVisits; // one per layer that shows it: a notice may ask its question above another of the same kind
    Mireo_Menu_Item_Text* m_pxTitle = nullptr;
    Tovak_Menu_Gadget* m_pxScrollBar = nullptr; // notices have none
};

// Its frame is as high as its text needs.
class Tovak_Menu_DialogSized : public Tovak_Menu_Dialog
{
public:
    void OnEnter( bool bBack ) override;
};
