#pragma once

// Gadgets that choose one of a few named options. They stop at the ends; an index that names no option becomes the last.
// The lists of texts are not copied.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Stepper.h"

#include <span>

struct Tovak_Difficulty_Options;

class Tovak_Menu_Gadget_Selector : public Tovak_Menu_Gadget_Stepper
{
public:
    void Refresh() override;

protected:
    Tovak_Menu_Gadget_Selector( Mireo_Menu_Item_Text& xText, int& iIndex, size_t uCount );

    virtual const Mireo_UnicodeChar* GetOptionText( int iIndex ) const = 0;

    int& m_iIndex;
    int m_iCount;

private:
    bool Step( int iWay ) override;
    bool CanStep( int iWay ) const override { return iWay > 0 ? m_iIndex < m_iCount - 1 : m_iIndex > 0; }
};

class Tovak_Menu_Gadget_OptionSelector : public Tovak_Menu_Gadget_Selector
{
public:
    Tovak_Menu_Gadget_OptionSelector( Mireo_Menu_Item_Text& xText, int& iIndex, std::span<const int> aiTextIDs );

private:
    const Mireo_UnicodeChar* GetOptionText( int iIndex ) const final;

    std::span<const int> m_aiTextIDs;
};

class Tovak_Menu_Gadget_TextOptionSelector : public Tovak_Menu_Gadget_Selector
{
public:
    Tovak_Menu_Gadget_TextOptionSelector( Mireo_Menu_Item_Text& xText, int& iIndex,
                                          std::span<const Mireo_UnicodeChar* const> awszTexts );

    void SetTexts( std::span<const Mireo_UnicodeChar* const> awszTexts );

private:
    const Mireo_UnicodeChar* GetOptionText( int iIndex ) const final { return m_awszTexts[iIndex]; }

    std::span<const Mireo_UnicodeChar* const> m_awszTexts;
};

// A preset writes its values into the options and locks the gadgets that show them; the custom setting frees those.
class Tovak_Menu_Gadget_DifficultySelector : public Tovak_Menu_Gadget_OptionSelector
{
public:
    Tovak_Menu_Gadget_DifficultySelector( Mireo_Menu_Item_Text& xText, int& iIndex, std::span<const int> aiTextIDs,
                                          Tovak_Difficulty_Options& xOptions );

    void AddLinkedGadget( Tovak_Menu_Gadget& xGadget ) { m_apxLinkedGadgets.push_back( &xGadget ); }
    void Refresh() final;

private:
    Tovak_Difficulty_Options& m_xOptions;
    std::vector<Tovak_Menu_Gadget*> m_apxLinkedGadgets;
};

// Either way, and any data word, turns the flag over.
class Tovak_Menu_Gadget_Toggle : public Tovak_Menu_Gadget_Stepper
{
public:
    using TextIDs = std::array<int, 2>; // of false and of true; copied

    Tovak_Menu_Gadget_Toggle( Mireo_Menu_Item_Text& xText, bool& bFlag, const TextIDs& aiTextIDs );

    void Refresh() final;
    bool HandleData( int /*iData*/ ) override { return Tovak_Menu_Gadget_Stepper::HandleData( DATA_NEXT ); }

private:
    bool Step( int iWay ) override;

    bool& m_bFlag;
    TextIDs m_aiTextIDs;
};
