#pragma once

// The haloes around the level's lamps, from its corona chunk until FreeCoronas. Each is shown by a glow sprite.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <vector>

class Mireo_RecordCursor;

struct Mireo_StaticCorona
{
    static constexpr size_t RECORD_SIZE = 48;

    // As files store them.
    enum Flags : uint32_t
    {
        FLAG_DIRECTIONAL = 0x1,
        FLAG_NO_DISTANCE_LIMIT = 0x2,
        FLAG_NOT_ALLOCATED = 0x80000000,
    };

    void Fields( Mireo_RecordCursor& xRecord ); // in a file the texture is an index into the file's list

    float m_fRed = 1.0f, m_fGreen = 1.0f, m_fBlue = 1.0f;
    float m_fSize = 0.5f; // half its width
    int m_iTextureID = MIREO_TEXTURE_NONE;
    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = { 0.0f, 0.0f, 1.0f };
    uint32_t m_uFlags = FLAG_DIRECTIONAL;
    int m_iGlowSprite = MIREO_INVALID_HANDLE;
};

class Mireo_StaticCorona_System
{
public:
    static void AllocateCoronas( int iCount ); // a second call is reported, and replaces the first
    static void FreeCoronas();

    static int GetNumberOfCoronas() { return static_cast<int>( s_pxCoronas.size() ); }
    static Mireo_StaticCorona* GetCorona( int iIndex );      // null, and reported, when there is no such one
    static void UpdateCorona( Mireo_StaticCorona& xCorona ); // after its fields have changed

private:
    static inline std::vector<Mireo_StaticCorona> s_pxCoronas;
};
