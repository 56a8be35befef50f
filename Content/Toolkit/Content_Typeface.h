#pragma once

// Lettering as shapes, to be moved, turned and filled like any other. An object belongs to one thread.

#include "Toolkit/Content_Shape.h"

#include <memory>
#include <string_view>

enum Content_Face
{
    CONTENT_FACE_SANS,
    CONTENT_FACE_SANS_BOLD,
    CONTENT_FACE_SERIF,
    CONTENT_FACE_SERIF_BOLD,
};

struct Content_Lettering
{
    float m_fSize = 16;   // the em, in texels; capitals are 0.73 of it high
    float m_fSpacing = 0; // added between letters, in ems
    float m_fStretch = 1; // below 1: narrow letters
};

class Content_Typeface
{
public:
    explicit Content_Typeface( Content_Face eFace ); // reports a font file that can't be read, and then has no letters
    ~Content_Typeface();

    float GetWidth( std::u16string_view wszText, const Content_Lettering& xLettering ) const;

    // One line, whose base line starts at the origin or has its middle there.
    Content_Shape Write( std::u16string_view wszText, const Content_Lettering& xLettering ) const;
    Content_Shape WriteCentred( std::u16string_view wszText, const Content_Lettering& xLettering ) const;

private:
    struct Library;

    float LayOut( std::u16string_view wszText, const Content_Lettering& xLettering, Content_Shape* pxShape ) const;

    std::unique_ptr<Library> m_pxLibrary;
};
