/*
 * Keeps the level's coronas and mirrors each into a glow sprite that does the drawing.
 * AllocateCoronas makes them with default values; a caller then fills one through GetCorona and
 * passes it to UpdateCorona, which creates the sprite when needed and copies the fields over.
 */
#include "SpecialFX/Mireo_StaticCorona_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"

void Mireo_StaticCorona::Fields( Mireo_RecordCursor& xRecord )
{
    // The sprite's handle is left out, as it means something only while the game runs.
    xRecord.Field( m_fRed, m_fGreen, m_fBlue, m_fSize, m_iTextureID, m_xPosition, m_xDirection, m_uFlags );
}

void Mireo_StaticCorona_System::AllocateCoronas( int iCount )
{
    MIREO_ASSERT( s_pxCoronas.empty(), "Coronas have already been allocated" );
    FreeCoronas();
    s_pxCoronas.resize( iCount );
}

void Mireo_StaticCorona_System::FreeCoronas()
{
    // The sprites go first, because the handles to them are lost with the vector.
    for ( Mireo_StaticCorona& xCorona : s_pxCoronas )
        Mireo_GlowSprite_System::Release( xCorona.m_iGlowSprite );
    s_pxCoronas = std::vector<Mireo_StaticCorona>();
}

Mireo_StaticCorona* Mireo_StaticCorona_System::GetCorona( int iIndex )
{
    // The range has to be tested first, since the second test reads the element.
    if ( !MIREO_VERIFY( iIndex >= 0 && iIndex < GetNumberOfCoronas(), "" ) ||
         !MIREO_VERIFY( !( s_pxCoronas[iIndex].m_uFlags & Mireo_StaticCorona::FLAG_NOT_ALLOCATED ),
                        "Trying to access invalid corona" ) )
        return nullptr;
    return &s_pxCoronas[iIndex];
}

void Mireo_StaticCorona_System::UpdateCorona( Mireo_StaticCorona& xCorona )
{
    // A reference, so a new handle stays in the corona and the next update reuses the same sprite.
    int& iHandle = xCorona.m_iGlowSprite;
    // Without a texture there is nothing to show, so the corona gives up its sprite.
    if ( xCorona.m_iTextureID == MIREO_TEXTURE_NONE )
        return Mireo_GlowSprite_System::Release( iHandle );

    if ( iHandle == MIREO_INVALID_HANDLE )
        iHandle = Mireo_GlowSprite_System::Create();
    Mireo_GlowSprite* const pxSprite = Mireo_GlowSprite_System::GetGlowSprite( iHandle );
    if ( !pxSprite )
        return;

    pxSprite->SetPosition( xCorona.m_xPosition );
    pxSprite->m_xDirection = xCorona.m_xDirection;
    pxSprite->m_fSize = xCorona.m_fSize;
    pxSprite->m_iTextureID = xCorona.m_iTextureID;
    Mireo_GlowSprite_System::SetColour( iHandle, xCorona.m_fRed, xCorona.m_fGreen, xCorona.m_fBlue );
    Mireo_GlowSprite_System::SetDirectional( iHandle, xCorona.m_uFlags & Mireo_StaticCorona::FLAG_DIRECTIONAL );
    Mireo_GlowSprite_System::SetNoDistanceLimit( iHandle, xCorona.m_uFlags & Mireo_StaticCorona::FLAG_NO_DISTANCE_LIMIT );
}
