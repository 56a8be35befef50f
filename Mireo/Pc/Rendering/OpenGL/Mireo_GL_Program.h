#pragma once

// A linked program of the device, and its uniforms. The device counts the changes of each group of uniforms; a program remembers
// the counts it has seen, and is sent only the groups that it uses and that have moved on since.

#include "Rendering/OpenGL/Mireo_GL_Context.h"
#include "Rendering/OpenGL/Mireo_GL_States.h"

#include <string>

enum class Mireo_GL_Uniform
{
    Viewport,
    WorldViewProjection,
    WorldView,
    TextureTransforms,
    Lighting,
    TextureFactor,
    AlphaReference,
    ClearReach,
    VertexConstants,
    PixelConstants,
    Count
};

using Mireo_GL_UniformVersions = Mireo_GL_Table<Mireo_GL_Uniform, uint64_t>; // 0 is older than any

class Mireo_GL_Program
{
public:
    // A text that the driver refuses is reported. The samplers stage0 ... read the units from the first on. Leaves it in use.
    Mireo_GL_Program( const std::string& xVertexText, const std::string& xFragmentText, int iFirstUnit );

    bool IsLinked() const { return m_bLinked; }
    void Use() const;
    void UpdateUniforms( const Mireo_GL_States& xStates, const Mireo_GL_UniformVersions& auVersions ); // while in use

private:
    Mireo_GL_Object m_xObject{ Mireo_GL_Object::Kind::Program };
    bool m_bLinked = false;
    Mireo_GL_Table<Mireo_GL_Uniform, int> m_aiLocations;
    Mireo_GL_UniformVersions m_auVersions;
};
