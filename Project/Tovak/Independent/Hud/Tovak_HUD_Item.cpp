/*
 * Runs a tree of HUD rectangles: it lays them out in pixels, decides which are shown, and sends
 * their quads to the screen. The root owns a context with the player, the sheets and the scales,
 * and its descendants hold a pointer to it. In a frame the root's Render lays out the tree from
 * the top down, since a child's pixels come from its parent's, and then each shown item draws the
 * children below it, itself, and the children above it.
 */
#include "Hud/Tovak_HUD_Item.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"

namespace
{
constexpr float ITEM_SMALL_HUD_SCALE = 0.8f;
constexpr float ITEM_BLINK_RATE = 3.0f; // radians a second
}

void Tovak_HUD_Item::SetPlayer( Tovak_PlayerEntity* pxPlayer )
{
    // Only the first call on an item without a context makes one; later calls just exchange the
    // player for the whole tree.
    if ( !m_pxContext )
    {
        m_pxOwnContext = std::make_unique<Tovak_HUD_Context>();
        m_pxContext = m_pxOwnContext.get();
        // Zero would pass as a texture, as Draw refuses only negative numbers.
        m_pxContext->m_aiSheets.fill( MIREO_TEXTURE_NONE );
    }
    m_pxContext->m_pxPlayer = pxPlayer;
}

void Tovak_HUD_Item::Adopt( Tovak_HUD_Item& xItem )
{
    xItem.m_pxParent = this;
    // The pointer is copied as it is now: an item adopted by a parent without a context gets none
    // either.
    xItem.m_pxContext = m_pxContext;
}

void Tovak_HUD_Item::Update()
{
    if ( !m_pxContext || !m_pxContext->m_pxPlayer )
        return;
    for ( const auto& pxChild : m_apxChildren )
        pxChild->Update();
}

void Tovak_HUD_Item::Render()
{
    if ( !MIREO_VERIFY( m_pxContext, "A new item must be attached to its parent before children are added!" ) ||
         !m_pxContext->m_pxPlayer )
        return;

    if ( !m_pxParent )
    {
        // Layout has to come first, because it sets the scale and the viewport's shape that
        // Rescale multiplies by.
        Layout();
        if ( ++m_pxContext->m_iRenderCount == 1 )
            Rescale( true );
    }
    if ( !IsShown() )
        return;

    // Quads of different textures keep their order only across a flush.
    RenderChildren( false );
    if ( Draw() )
        Mireo_PlatformRender::FlushScreenQuads();
    RenderChildren( true );
}

void Tovak_HUD_Item::RenderChildren( bool bAboveParent )
{
    for ( const auto& pxChild : m_apxChildren )
    {
        if ( pxChild->m_bAboveParent == bAboveParent )
            pxChild->Render();
    }
}

void Tovak_HUD_Item::RenderMember( Tovak_HUD_Item& xMember, const Tovak_HUD_Rect& xRelative )
{
    // Done on every call, since a member isn't in m_apxChildren and gets its parent and context
    // only here. The parent has passed the test of modes already, so the member takes all of them.
    Adopt( xMember );
    xMember.m_uModes = TOVAK_HUD_ALWAYS;
    xMember.Place( xRelative, false );
    xMember.Render();
}

void Tovak_HUD_Item::Layout()
{
    if ( !m_pxParent || UsesScreenLayout() )
    {
        LayOutOnViewport();
    }
    else
    {
        const Tovak_HUD_Rect& xParent = m_pxParent->m_xPixels;
        m_xPixels = { m_xRelative.x * xParent.w + xParent.x, m_xRelative.y * xParent.h + xParent.y, m_xRelative.w * xParent.w,
                      m_xRelative.h * xParent.h };
        // Only the topmost items are corrected. Those deeper down take fractions of a width that
        // is already corrected, and would be narrowed twice.
        if ( !m_pxParent->m_pxParent || m_pxParent->UsesScreenLayout() )
            KeepShapeOnWideScreen();
    }
    for ( const auto& pxChild : m_apxChildren )
        pxChild->Layout();
}

// The layout is made for 4:3. On a wider screen an item gives the room that it doesn't need to the side where the screen's middle
// is.
void Tovak_HUD_Item::KeepShapeOnWideScreen()
{
    if ( !m_bRescale || m_xRelative.w <= 0.0f || m_xRelative.w >= 1.0f )
        return;
    // At 1920 by 1080 the scales are 1.875 and 1.40625, so a quarter of the width is room: 192
    // pixels become 144. An item at the left edge stays there, one at the right edge moves by all
    // 48, and one in the middle by 24. At 4:3 the room is zero.
    const float fRoom = m_xPixels.w * ( 1.0f - m_pxContext->m_fScreenScaleY / m_pxContext->m_fScreenScaleX );
    m_xPixels.x += fRoom * std::clamp( m_xRelative.x / ( 1.0f - m_xRelative.w ), 0.0f, 1.0f );
    m_xPixels.w -= fRoom;
}

void Tovak_HUD_Item::LayOutOnViewport()
{
    const auto [fWidth, fHeight, fX, fY] = Mireo_Camera::GetCurrentCamera().m_xViewport;
    const auto fScreenWidth = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    const auto fScreenHeight = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    m_xPixels = { fScreenWidth * fX, fScreenHeight * fY, fScreenWidth * fWidth, fScreenHeight * fHeight };

    const Tovak_ProfileData* const pxProfile = m_pxContext->m_pxPlayer ? GetPlayer().GetProfile() : nullptr;
    const bool bSmall = pxProfile && pxProfile->m_bSmallHud && Tovak_Game_Mode::GetNumberOfLocalPlayers() == 1;
    m_pxContext->m_fViewportWidth = fWidth;
    m_pxContext->m_fViewportHeight = fHeight;
    // A full screen gives 1, a half of it about 0.79, a quarter with both sides halved 0.5. The
    // small HUD counts only for a single local player.
    m_pxContext->m_fScale = ( bSmall ? ITEM_SMALL_HUD_SCALE : 1.0f ) * std::sqrt( ( fWidth * fWidth + fHeight * fHeight ) / 2 );
    m_pxContext->m_fScreenScaleX = fScreenWidth / REFERENCE_WIDTH;
    m_pxContext->m_fScreenScaleY = fScreenHeight / REFERENCE_HEIGHT;
}

void Tovak_HUD_Item::Rescale( bool bAdjustY )
{
    if ( m_bRescale )
    {
        const float fScale = m_pxContext->m_fScale;
        const float fShape = m_pxContext->m_fViewportWidth / m_pxContext->m_fViewportHeight;
        // Needs the old height, so it comes before the next step. In a viewport of full width and
        // half height, an item at 0.7 with height 0.2 moves to about 0.589 and grows to 0.316 of
        // the viewport; its lower edge stays near 0.9.
        if ( bAdjustY )
            m_xRelative.y -= ( fShape - 1.0f ) * fScale * m_xRelative.h * m_xRelative.y;
        m_xRelative.h *= fScale * fShape;
        m_xRelative.w *= fScale;
        if ( m_pxParent )
            return; // its children shrink with it
    }
    for ( const auto& pxChild : m_apxChildren )
        pxChild->Rescale( true );
}

void Tovak_HUD_Item::Place( const Tovak_HUD_Rect& xRelative, bool bAdjustY )
{
    // The rectangle is replaced before it is rescaled, so calling this in every frame doesn't
    // shrink the item further.
    m_xRelative = xRelative;
    if ( m_bRescale )
        Rescale( bAdjustY );
    Layout();
}

bool Tovak_HUD_Item::IsShown() const
{
    const Tovak_PlayerEntity& xPlayer = GetPlayer();
    // Exactly one of first and third person is set, and the scope goes before the binoculars. An
    // item without modes is never shown.
    const int iModes = xPlayer.IsInScopeMode()       ? TOVAK_HUD_FIRST_PERSON | TOVAK_HUD_SCOPE
                       : xPlayer.IsInBinocularMode() ? TOVAK_HUD_FIRST_PERSON | TOVAK_HUD_BINOCULARS
                                                     : TOVAK_HUD_THIRD_PERSON;
    return ( m_uModes & iModes ) && IsVisible();
}

void Tovak_HUD_Item::SetAlpha( int iAlpha )
{
    // Without the clamp a value above 255 would lose its high bits in the shift: 256 would become
    // transparent.
    m_uColour = ( m_uColour & 0xFFFFFF ) | static_cast<uint32_t>( std::clamp( iAlpha, 0, 255 ) ) << 24;
}

void Tovak_HUD_Item::SetMode( Tovak_HUD_Mode eMode, bool bShown )
{
    m_uModes = static_cast<uint8_t>( bShown ? m_uModes | eMode : m_uModes & ~eMode );
}

int Tovak_HUD_Item::GetBlinkingAlpha()
{
    // The cosine's absolute value repeats every third of pi, about 1.05 seconds. All callers read
    // the same clock and so blink together.
    return static_cast<int>( std::lrint( std::abs( std::cos( ITEM_BLINK_RATE * Mireo_Timers::GetTotalGameTime() ) ) * 254.0f ) );
}

void Tovak_HUD_Item::SetPicture( const Tovak_HUD_Picture& xPicture )
{
    m_iTexture = m_pxContext->m_aiSheets[xPicture.m_eSheet];
    m_xRegion = xPicture.m_xRegion;
}

bool Tovak_HUD_Item::Draw()
{
    // Without a texture only the item's own picture is left out; Render still goes on to the
    // children above it.
    if ( m_iTexture < 0 )
        return false;
    DrawQuad();
    return true;
}

void Tovak_HUD_Item::DrawQuad()
{
    DrawRegion( m_xPixels, m_xRegion );
}

Mireo_ScreenQuad Tovak_HUD_Item::MakeQuad( const Tovak_HUD_Rect& xPixels, const Tovak_HUD_Rect& xRegion ) const
{
    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = m_iTexture;
    xQuad.SetColour( m_uColour );
    xQuad.SetTextureCoordinates( xRegion.x, xRegion.y, xRegion.w, xRegion.h );
    xQuad.SetRectangle( xPixels.x, xPixels.y, xPixels.w, xPixels.h );
    return xQuad;
}

void Tovak_HUD_Item::DrawRegion( const Tovak_HUD_Rect& xPixels, const Tovak_HUD_Rect& xRegion ) const
{
    Mireo_ScreenQuad xQuad = MakeQuad( xPixels, xRegion );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}
