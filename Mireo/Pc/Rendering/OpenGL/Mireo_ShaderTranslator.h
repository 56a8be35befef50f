#pragma once

// Turns the text of a shader into GLSL, a statement for each instruction. The result is a function Run with its inputs and
// constants, to be set into the frame of Mireo_GL_ProgramKey: for vertices "void Run()", which writes oPos, oD0 and oT0 to oT3;
// for pixels "vec4 Run()", which reads diffuse and calls Sample0() to Sample3().
//
//   vs.1.1   mov add mul mad max min dp3 dp4 rsq frc m4x4 m4x3 m3x3; v0-v7, r0-r11, c0-c127, c[a0.x + n]; oFog is dropped
//   ps.1.1   tex mov add mul mad dp3, with _x2 and _sat; v0, t0-t3, r0, r1, c0-c7
//
// Sources take a minus and a swizzle, whose last letter repeats; destinations take a mask. Comments start with ; or //.

#include <cstdint>
#include <string>
#include <string_view>

class Mireo_ShaderTranslator
{
public:
    // False, with the first faulty line's number and its fault in xError.
    static bool Translate( std::string_view xText, bool bTrustIndices, std::string& xFunction, std::string& xError );

    // The stages that a translated pixel shader reads, a bit for each.
    static uint32_t GetSampledStages( std::string_view xFunction );
};
