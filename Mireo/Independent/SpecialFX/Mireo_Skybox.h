#pragma once

// The sky: a textured cube around each camera, and behind it, where the cube's textures let it through, a dome of drifting cloud.
// The level's sky chunk sets it up. Render comes first in a frame and covers the whole picture; after a change it loads the
// textures, so the first one belongs to the level's loading. Reset forgets the textures and keeps the rest.

#include "Core/Mireo_Maths.h"

#include <array>
#include <string>

class Mireo_Skybox
{
public:
    enum Texture
    {
        FACE_BELOW,
        FACE_MIN_Z,
        FACE_MAX_X,
        FACE_MAX_Z,
        FACE_MIN_X,
        FACE_ABOVE,
        NUMBER_OF_FACES,

        TEXTURE_DOME = NUMBER_OF_FACES,
        TEXTURE_SECOND_DOME, // loaded, and never drawn
        NUMBER_OF_TEXTURES
    };

    static void Initialise();
    static void Reset();
    static void Shutdown() { Reset(); }

    static void SetColour( float fRed, float fGreen, float fBlue ); // 0 to 255; the cube's textures are multiplied by it
    static void SetRotation( float fAngle );                        // about the vertical axis
    static void SetTextureName( const char* szName, int iIndex );   // null or empty for none

    static void Render(); // for every active camera; nothing while frames start black

    static const Mireo_Vector_3& GetColour() { return s_xColour; }
    static float GetRotation() { return s_fRotation; }
    static const std::string& GetTextureName( Texture eTexture ) { return s_axTextureNames[eTexture]; }

    static inline bool s_bDomeLayer = true;

    // For pictures that were made for another layout of the cube. The second goes before the first.
    static inline bool s_bFirstFaceOrientation = false;  // the face below is mirrored; those at max x and max z are upside down
    static inline bool s_bSecondFaceOrientation = false; // the face at max x is mirrored

private:
    static constexpr Mireo_Vector_3 DEFAULT_COLOUR = { 40.0f, 40.0f, 40.0f };

    static inline bool s_bDirty = true;
    static inline Mireo_Vector_3 s_xColour = DEFAULT_COLOUR;
    static inline float s_fRotation = 0.0f;
    static inline std::array<std::string, NUMBER_OF_TEXTURES> s_axTextureNames;
};
