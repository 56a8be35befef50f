#pragma once

// A piece of a player's HUD, and through it all the pieces below it: a rectangle that is placed in its parent, shown in some of
// the camera's modes, and drawn before or after that parent. Tovak_HUD builds the tree; its player updates and renders the root
// once a frame. An item is drawn only when all its ancestors are.
//
// The root lays the tree out in every Render, and rescales it in the first. An item that later gives itself a new rectangle
// rescales that itself.

#include "Core/Mireo_Types.h"
#include "Hud/Tovak_HUD_Sheets.h"

#include <memory>
#include <span>
#include <vector>

class Tovak_PlayerEntity;
struct Mireo_ScreenQuad;

enum Tovak_HUD_Mode : uint8_t
{
    TOVAK_HUD_FIRST_PERSON = 1, // scope and binoculars
    TOVAK_HUD_THIRD_PERSON = 2, // every other mode
    TOVAK_HUD_SCOPE = 4,
    TOVAK_HUD_BINOCULARS = 8,
    TOVAK_HUD_ALWAYS = 15
};

// Shared by a tree.
struct Tovak_HUD_Context
{
    Tovak_PlayerEntity* m_pxPlayer = nullptr; // without one nothing is updated or drawn
    std::array<int, TOVAK_NUMBER_OF_SHEETS> m_aiSheets = {};
    int m_iRifle = Tovak_HUD_Sheets::NO_RIFLE; // whose picture was last asked for
    int m_iRenderCount = 0;

    // From the root's layout.
    float m_fViewportWidth = 1.0f, m_fViewportHeight = 1.0f; // fractions of the screen
    float m_fScale = 1.0f;                                   // of rescaled items, and of all text
    float m_fScreenScaleX = 1.0f, m_fScreenScaleY = 1.0f;    // the screen's size over the reference screen's
};

class Tovak_HUD_Item
{
public:
    static constexpr float REFERENCE_WIDTH = 1024.0f, REFERENCE_HEIGHT = 768.0f; // pixels
    static constexpr uint32_t WHITE = 0xFFFFFFFF;

    // ---- Life ----

    Tovak_HUD_Item() = default;
    Tovak_HUD_Item( const Tovak_HUD_Item& ) = delete;
    virtual ~Tovak_HUD_Item() = default;

    void SetPlayer( Tovak_PlayerEntity* pxPlayer ); // makes it a root

    template <class T, class... Args> T& AddChild( Args&&... axArguments )
    {
        auto pxChild = std::make_unique<T>( std::forward<Args>( axArguments )... );
        T& xChild = *pxChild;
        Adopt( xChild );
        m_apxChildren.push_back( std::move( pxChild ) );
        return xChild;
    }

    // ---- Frame ----

    virtual void Update(); // reads the game; this one only passes the call on to the children
    virtual void Render(); // into the current camera's viewport

    void Layout();
    void Rescale( bool bAdjustY ); // for a split screen or a small HUD; each call shrinks it again

    // ---- Questions ----

    virtual bool IsVisible() const { return !m_pxExclusiveWith || !m_pxExclusiveWith->IsVisible(); }
    virtual bool UsesScreenLayout() const { return false; } // it fills the viewport, like the root
    bool IsShown() const;                                   // visible, and meant for the camera's mode

    Tovak_HUD_Context& GetContext() const { return *m_pxContext; }
    Tovak_PlayerEntity& GetPlayer() const { return *m_pxContext->m_pxPlayer; }
    std::span<const std::unique_ptr<Tovak_HUD_Item>> GetChildren() const { return m_apxChildren; }
    const Tovak_HUD_Rect& GetPixels() const { return m_xPixels; }

    void SetAlpha( int iAlpha );
    int GetAlpha() const { return static_cast<int>( m_uColour >> 24 ); }
    void SetMode( Tovak_HUD_Mode eMode, bool bShown );

    Tovak_HUD_Rect m_xRelative; // fractions of the parent
    int m_iTexture = MIREO_TEXTURE_NONE;
    Tovak_HUD_Rect m_xRegion;
    uint32_t m_uColour = WHITE; // ARGB
    uint8_t m_uModes = 0;       // of Tovak_HUD_Mode
    bool m_bRescale = false;
    bool m_bAboveParent = false;
    const Tovak_HUD_Item* m_pxExclusiveWith = nullptr; // it is hidden while that one is visible

protected:
    static int GetBlinkingAlpha();

    void RenderMember( Tovak_HUD_Item& xMember, const Tovak_HUD_Rect& xRelative ); // an item that is no child, as if it were one
    void SetPicture( const Tovak_HUD_Picture& xPicture );
    void Place( const Tovak_HUD_Rect& xRelative, bool bAdjustY ); // rescaled and laid out at once
    virtual void KeepShapeOnWideScreen();                         // of what lies on the screen itself

    virtual bool Draw(); // its own picture; true when something was drawn
    virtual void DrawQuad();
    Mireo_ScreenQuad MakeQuad( const Tovak_HUD_Rect& xPixels, const Tovak_HUD_Rect& xRegion ) const;
    void DrawRegion( const Tovak_HUD_Rect& xPixels, const Tovak_HUD_Rect& xRegion ) const;

    Tovak_HUD_Item* m_pxParent = nullptr;
    Tovak_HUD_Rect m_xPixels;

private:
    void Adopt( Tovak_HUD_Item& xItem );
    void LayOutOnViewport();
    void RenderChildren( bool bAboveParent );

    Tovak_HUD_Context* m_pxContext = nullptr;
    std::unique_ptr<Tovak_HUD_Context> m_pxOwnContext; // a root's
    std::vector<std::unique_ptr<Tovak_HUD_Item>> m_apxChildren;
};
