#pragma once

// One movie and the texture that it plays into. Owned by Mireo_MovieToTexture_System.

#include "Rendering/Direct3D8_Types.h"

class Mireo_Movie;

class Mireo_MovieStream
{
public:
    // Null, with a report, when there is no such film or no texture can be made for it.
    static std::unique_ptr<Mireo_MovieStream> Open( int iTextureID, const char* szPath, bool bLoop, bool bHoldLastFrame );
    ~Mireo_MovieStream();

    void Update(); // shows the frame that is due, if one is

    int GetTextureID() const { return m_iTextureID; }
    bool IsFinished() const { return m_bFinished; }

private:
    Mireo_MovieStream() = default;
    void CopyFrame();

    std::unique_ptr<Mireo_Movie> m_pxMovie;
    D3DTexturePtr m_pxTexture; // shared with the table, where a level's end or another movie may put one of another size
    int m_iTextureID = 0;
    bool m_bLoop = false;
    bool m_bHoldLastFrame = false;
    bool m_bFinished = false;
};
