#pragma once

// Where one job puts its files, and finds the texts that it writes from. Whatever goes wrong is noted here and the job simply
// goes on; the run fails at its end. A job's files are its own: the run fails, too, when two jobs write the same name, for chance
// would decide which file the game gets.
//
// Names may be spelled as the program does, in either case and with either slash. They are written in lower case.

#include "Toolkit/Content_Dds.h"

#include <filesystem>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Content_Output
{
public:
    Content_Output( std::filesystem::path xTextFolder, std::filesystem::path xGameFolder );

    std::string ReadText( std::string_view szName );

    // Below the game folder. No bytes count as a failure, of whatever was to make them.
    void Write( std::string_view szName, std::span<const uint8_t> aucBytes );

    // A texture's name, "\village\wall.dds", whose extension doesn't matter: the file is a .dds below the graphics folder.
    void WriteTexture( std::string_view szName, std::span<const uint8_t> aucDds );
    void WriteTexture( std::string_view szName, const Content_Image& xImage, Content_TextureFormat eFormat,
                       Content_Mips eMips = CONTENT_MIPS_ALL );

    // The file written last, under one more name. Takes no room where the disk knows hard links.
    void Repeat( std::string_view szName );
    void RepeatTexture( std::string_view szName );

    void Fail( std::string_view szMessage );
    const std::vector<std::string>& GetFailures() const { return m_axFailures; }
    const std::set<std::filesystem::path>& GetWritten() const { return m_axWritten; }

private:
    std::filesystem::path MakeRoom( std::string_view szName );

    std::filesystem::path m_xTextFolder, m_xGameFolder, m_xLastWritten;
    std::set<std::filesystem::path> m_axWritten;
    std::vector<std::string> m_axFailures;
};
