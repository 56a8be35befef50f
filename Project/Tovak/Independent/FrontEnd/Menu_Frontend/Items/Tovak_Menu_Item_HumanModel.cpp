#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"

static constexpr float MODEL_CAPTION_MARGIN = 0.02f;
static constexpr Tovak_Menu_Cell::Style MODEL_CAPTION_STYLE = { TOVAK_MENU_FORMAT_TOP_CENTRE | MIREO_TEXTFORMAT_WORDWRAP, 1.0f };

Tovak_Menu_Item_HumanModel::Tovak_Menu_Item_HumanModel( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
    : m_xSize( xSize )
{
    m_xPosition = xPosition;
}

void Tovak_Menu_Item_HumanModel::RenderOverlay()
{
    MIREO_PENDING( "build, light, turn and draw the character, and the picture that lies over it" );
    DrawCaption();
}

void Tovak_Menu_Item_HumanModel::DrawCaption() const
{
    Mireo_ScreenRectangle xBox = GetExtents();
    const float fLines = float( m_xCaption.GetLineCount( xBox, MODEL_CAPTION_STYLE ) );
    xBox.m_fTop = xBox.m_fBottom - MODEL_CAPTION_MARGIN - fLines * Tovak_Menu_Cell::GetLineHeight( MODEL_CAPTION_STYLE.m_fSize );
    m_xCaption.Draw( xBox, MODEL_CAPTION_STYLE, TOVAK_MENU_COLOUR_WHITE );
}
