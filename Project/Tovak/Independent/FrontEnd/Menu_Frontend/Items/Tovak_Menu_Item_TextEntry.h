#pragma once

// Texts that are being typed, with a blinking caret. They only show: a gadget edits the text, and tells them where the caret is.
// Each is made on its page by Create, for the caret is an item of its own.

#include "Menus/Mireo_Menu_Item_Sprite.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"

class Mireo_Menu;
class Tovak_Menu_Gadget;

class Tovak_Menu_Item_Caret : public Mireo_Menu_Item_Sprite
{
public:
    Tovak_Menu_Item_Caret();

    void Update() override;
    void Render() override;

private:
    float m_fBlinkPhase = 0.0f; // 0 to 1; it shows in the first half
};

// What a gadget needs of any kind of entry.
class Tovak_Menu_Entry
{
public:
    using Filter = bool ( * )( Mireo_UnicodeChar wcCharacter, int iIndex ); // true when the character is allowed there

    // The index counts the characters before the caret. Call it whenever that, or the text, has changed.
    void PlaceCaret( int iCaret, float fWidth, float fHeight, bool bShow );

    // Removes what the filter refuses, and keeps the caret between the same characters.
    void FilterText( Mireo_UnicodeChar* wszText, int& iCaret ) const;

    Mireo_Menu_Item* GetCaretItem() const { return m_pxCaret; }

    Filter m_pfnFilter = nullptr;
    Tovak_Menu_Gadget* m_pxGadget = nullptr; // set by the gadget

protected:
    ~Tovak_Menu_Entry() = default;

    template <class Entry> static Entry* AddWithCaret( Mireo_Menu& xMenu );
    virtual Mireo_Vector_2 FindCaret() = 0; // its left edge, and the middle of its line

    int m_iCaret = 0;

private:
    Tovak_Menu_Item_Caret* m_pxCaret = nullptr;
};

// One line. Extents that it is given are the box that the text is aligned in and cut to, and in which it scrolls to keep the
// caret in view while the entry or its gadget is selected. Without them it lies on its position, as any text does.
class Tovak_Menu_Item_TextEntry : public Mireo_Menu_Item_Text, public Tovak_Menu_Entry
{
public:
    static Tovak_Menu_Item_TextEntry* Create( Mireo_Menu& xMenu );

    void Render() override;

    float GetScroll() const; // by how much the text is moved to the right

    bool m_bShowBox = false; // the box is drawn, for an entry that stands free on its page

private:
    void DrawText( const Mireo_Vector_2& xOffset, uint32_t uColour ) const override;
    Mireo_Vector_2 FindCaret() override;
    bool HasClipBox() const;
    float GetUnscrolledCaretX() const;
};

class Tovak_Menu_Item_PasswordEntry : public Tovak_Menu_Item_TextEntry
{
public:
    static Tovak_Menu_Item_PasswordEntry* Create( Mireo_Menu& xMenu );

private:
    const Mireo_UnicodeChar* GetShownText() const override; // an asterisk for each character
};

// Wrapped in its box, which scrolls to the caret's line.
class Tovak_Menu_Item_MultiLineEntry : public Mireo_Menu_Item_TextBox, public Tovak_Menu_Entry
{
public:
    static Tovak_Menu_Item_MultiLineEntry* Create( Mireo_Menu& xMenu );

private:
    Mireo_Vector_2 FindCaret() override;
};
