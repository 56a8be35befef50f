#pragma once

// A bar beside a list or a text box that shows which part of it is in view; a click into it jumps there. Its position is its top
// left corner. Tovak_Menu_Gadget_ScrollBar steps it, and hides it while all is in view.

#include "Menus/Mireo_Menu_Item.h"

#include <optional>

class Mireo_Menu_Item_TextBox;
class Mireo_Menu_ListBox;
class Mireo_Menu_ScrollList;

class Tovak_Menu_Item_ScrollBar : public Mireo_Menu_Item
{
public:
    void SetSize( float fWidth, float fHeight ) { m_xExtents = { fWidth, fHeight }; }

    void Render() override;
    void Activate() override;

    // By a row or a line; true when that changed anything.
    virtual bool StepForward() = 0;
    virtual bool StepBack() = 0;
    virtual void ScrollToTop() = 0; // a list box only as far as keeps its selection in view

    virtual bool HasSomethingToScroll() const = 0;
    bool IsStepped() const override { return true; }
    float GetWidth() const override { return m_xExtents.x; }
    float GetHeight() const override { return m_xExtents.y; }

protected:
    struct Thumb
    {
        float m_fOffset; // from the top of the bar
        float m_fHeight;
    };

    virtual void JumpTo( float fShare ) = 0; // 0 at the top, 1 at the bottom
    virtual std::optional<Thumb> GetThumb() const = 0;
    Thumb GetListThumb( float fShareBefore, float fShareInView ) const;

private:
    Mireo_Vector_2 m_xExtents{};
};

class Tovak_Menu_Item_TextScrollBar : public Tovak_Menu_Item_ScrollBar
{
public:
    explicit Tovak_Menu_Item_TextScrollBar( Mireo_Menu_Item_TextBox& xTextArea ) : m_xTextArea( xTextArea ) {}

    bool StepForward() override { return Scroll( 1.0f ); }
    bool StepBack() override { return Scroll( -1.0f ); }
    void ScrollToTop() override;
    bool HasSomethingToScroll() const override;

private:
    bool Scroll( float fLines );
    void JumpTo( float fShare ) override;
    std::optional<Thumb> GetThumb() const override;

    Mireo_Menu_Item_TextBox& m_xTextArea;
};

// Moves the selection.
class Tovak_Menu_Item_ListBoxScrollBar : public Tovak_Menu_Item_ScrollBar
{
public:
    explicit Tovak_Menu_Item_ListBoxScrollBar( Mireo_Menu_ListBox& xListBox ) : m_xListBox( xListBox ) {}

    bool StepForward() override;
    bool StepBack() override;
    void ScrollToTop() override;
    bool HasSomethingToScroll() const override;

private:
    void JumpTo( float fShare ) override;
    std::optional<Thumb> GetThumb() const override;

    Mireo_Menu_ListBox& m_xListBox;
};

// Moves the focus.
class Tovak_Menu_Item_ScrollListScrollBar : public Tovak_Menu_Item_ScrollBar
{
public:
    explicit Tovak_Menu_Item_ScrollListScrollBar( Mireo_Menu_ScrollList& xList ) : m_xList( xList ) {}

    bool StepForward() override;
    bool StepBack() override;
    void ScrollToTop() override;
    bool HasSomethingToScroll() const override;

private:
    void JumpTo( float fShare ) override;
    std::optional<Thumb> GetThumb() const override;

    Mireo_Menu_ScrollList& m_xList;
};
