#pragma once

// A texture, which is also the surface of its level 0. Every colour surface is one: the back buffer and the cursor's picture too.
// Formats without alpha store it all the same, for masking it costs time in software: it is ignored wherever it would be read.

#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Image.h"
#include "Rendering/OpenGL/Mireo_GL_Context.h"

class Mireo_GL_DepthSurface final : public D3DSurface
{
public:
    Mireo_GL_DepthSurface( int iWidth, int iHeight, int iSamples );

    int GetWidth() const override { return m_iWidth; }
    int GetHeight() const override { return m_iHeight; }
    const Mireo_GL_Object& GetObject() const { return m_xObject; }

private:
    Mireo_GL_Object m_xObject{ Mireo_GL_Object::Kind::Renderbuffer };
    int m_iWidth, m_iHeight;
};

class Mireo_GL_Texture final : public D3DTexture, public D3DSurface, public std::enable_shared_from_this<Mireo_GL_Texture>
{
public:
    // Textures are filled on a unit that no stage uses, so filling one disturbs nothing.
    static constexpr int SPARE_UNIT = D3D_TEXTURE_STAGES;

    Mireo_GL_Texture( int iWidth, int iHeight, D3DFMT eFormat, Mireo_GL_PoolTicket pxTicket ); // one level, black
    Mireo_GL_Texture( Mireo_Image xPicture, bool bMayStayPacked );                             // empty until Fill

    void Fill(); // with its picture, the first time

    int GetWidth() const override { return m_iWidth; }
    int GetHeight() const override { return m_iHeight; }
    int GetLevelCount() const override { return m_iLevels; }
    D3DSurfacePtr GetSurfaceLevel( int iLevel ) override;
    D3DResult LockRect( int iLevel, D3DLOCKED_RECT& xRect ) override;
    void UnlockRect( int iLevel ) override;
    void SetLOD( int iLevel ) override;
    int GetLOD() const override { return m_iLargestShownLevel; }

    // Lets it be drawn into. False when the driver can't. This and the next three change the bound framebuffers.
    bool MakeTarget( int iSamples, const Mireo_GL_DepthSurface* pxDepth );
    void BindForDrawing() const;
    void BindForReading() const; // with all that was drawn resolved into the texture
    std::vector<D3DCOLOR> ReadPixels();

    void BindToUnit( int iUnit ) const;
    const Mireo_GL_Object& GetObject() const { return m_xObject; }
    bool HasAlpha() const { return m_bHasAlpha; }
    bool IsTarget() const { return m_oxFramebuffer.has_value(); }
    int GetSamples() const { return m_iSamples; }

private:
    Mireo_GL_Object m_xObject{ Mireo_GL_Object::Kind::Texture };
    Mireo_GL_PoolTicket m_pxTicket;
    int m_iWidth, m_iHeight;
    int m_iLevels = 1;
    int m_iLargestShownLevel = 0;
    bool m_bHasAlpha = true;

    std::optional<Mireo_Image> m_oxPicture; // that it has not been filled with yet
    bool m_bMayStayPacked = false;

    bool m_bLockable = false;
    std::vector<D3DCOLOR> m_auLockedTexels; // made at the first lock, and kept: a film locks in every frame

    int m_iSamples = 0;
    std::optional<Mireo_GL_Object> m_oxFramebuffer;
    std::optional<Mireo_GL_Object> m_oxSamples; // of a multisampled target, which is drawn into in place of the texture
    std::optional<Mireo_GL_Object> m_oxSampleFramebuffer;
};
