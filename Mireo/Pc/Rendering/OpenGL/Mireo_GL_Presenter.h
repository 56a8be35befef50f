#pragma once

// Puts the back buffer before the player: upright, as large as fits with its shape kept, and through the gamma ramp. With a
// neutral ramp that is a plain copy. It leaves bindings and switches as it needed them; the device sets its own again.

#include "Core/Mireo_Windows.h"
#include "Rendering/OpenGL/Mireo_GL_Program.h"
#include "Rendering/OpenGL/Mireo_GL_Texture.h"

class Mireo_GL_Presenter
{
public:
    Mireo_GL_Presenter();
    void SetRamp( const D3DGAMMARAMP& xRamp );

    // Into a window of that size, or into a target that stands for one: there, as in a window, row 0 is the bottom row.
    void Show( const Mireo_GL_Texture& xPicture, const Mireo_GL_Texture* pxTarget, int iWidth, int iHeight );

private:
    void DrawThroughRamp( const Mireo_GL_Texture& xPicture, const Mireo_Windows::Rectangle& xPlace );

    bool m_bRampIsNeutral = true;
    Mireo_GL_Texture m_xRamp;
    std::optional<Mireo_GL_Program> m_oxProgram; // compiled when first needed: most players never change the gamma
    Mireo_GL_Object m_xSampler{ Mireo_GL_Object::Kind::Sampler };
    Mireo_GL_Object m_xNoVertices{ Mireo_GL_Object::Kind::VertexArray };
};
