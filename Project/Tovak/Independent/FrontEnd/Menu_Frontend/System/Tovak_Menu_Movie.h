#pragma once

// A movie over the whole screen, of the splash or of the front end. Start; then Render, which is a whole frame, once per pass of
// the main loop until IsFinished; then Finish. One plays at a time, for they share their texture.

#include "Core/Mireo_Types.h"

class Tovak_Menu_Movie
{
public:
    bool Start( const char* szName ); // of a file in "Video", without extension; false when it can't be played
    void Render() const;
    bool IsFinished() const; // any key ends it
    void Finish();           // harmless when nothing plays

private:
    int m_iMovie = MIREO_INVALID_HANDLE;
    int m_iTextureID = MIREO_TEXTURE_NONE;
};
