#pragma once

// The base of gadgets that show their value in a text item, and step it with the left and right keys and with their arrows. The
// value is the page's, and outlives the gadget.

#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"

class Mireo_Menu_Item_Text;

class Tovak_Menu_Gadget_Stepper : public Tovak_Menu_Gadget
{
public:
    bool HandleData( int iData ) override;
    void HandleInput( uint32_t uAction ) override;

    bool IsArrowLive( Tovak_Menu_Direction eDirection ) const override;
    Mireo_Menu_Item* GetValueItem() const override { return m_pxItem; }

protected:
    // The complaint is reported for a data word that is no arrow's; with null it is just ignored.
    Tovak_Menu_Gadget_Stepper( Mireo_Menu_Item_Text& xText, const char* szComplaint );

    // The way is -1 for left and 1 for right. Step is true for a change that the player is to notice; Refresh follows it.
    virtual bool Step( int iWay ) = 0;
    virtual bool CanStep( int /*iWay*/ ) const { return true; }

    void Show( const Mireo_UnicodeChar* wszText ); // copied
    template <class Number> void Show( const Mireo_UnicodeChar* wszFormat, Number xValue )
    {
        Text awcText;
        Mireo_String::Format( awcText, wszFormat, xValue );
        Show( awcText.data() );
    }

private:
    using Text = std::array<Mireo_UnicodeChar, 80>;

    Mireo_Menu_Item_Text& m_xText;
    const char* m_szComplaint;
    Text m_wszText{};
};
