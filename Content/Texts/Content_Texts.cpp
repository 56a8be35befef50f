/*
 * Reads lists of keyed texts and packs them into chunk files. Content_Texts_Read turns a source
 * into a map from key to UTF-16 text and checks its characters; the makers lay that map out by
 * number, by hash id or as bare words, and Content_WriteTexts says which source becomes which
 * file. Content_GetSpokenText takes a single text through the same reader. Faults in a source go
 * to Content_Output::Fail, and reading goes on when that call returns.
 */
#include "Texts/Content_Texts.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Core/Mireo_HashID.h"
#include "Menus/Content_Font.h"

#include <charconv>
#include <map>
#include <sstream>

namespace
{
constexpr uint32_t TEXTS_LANGUAGE_ENGLISH = 0;
constexpr uint32_t TEXTS_MOST_NUMBERED = 10000; // in a file: a mistyped number could ask for any amount
// Codes from Unicode's private use area; they pass the check without the font being asked.
constexpr char16_t TEXTS_FIRST_ICON = 0xE801, TEXTS_LAST_ICON = 0xEFFF;

using Content_Texts_List = std::map<std::string, std::u16string>; // by key
}

// The whole of szDigits must be a number that fits 32 bits. from_chars stops at the first foreign
// character, so "12a" is caught by comparing pcEnd, while an empty string or an overflow shows in
// eError. A sign or a "0x" in front is refused too.
static std::optional<uint32_t> Content_Texts_ParseNumber( std::string_view szDigits, int iBase )
{
    uint32_t uNumber = 0;
    const auto [pcEnd, eError] = std::from_chars( szDigits.begin(), szDigits.end(), uNumber, iBase );
    return eError == std::errc() && pcEnd == szDigits.end() ? std::optional( uNumber ) : std::nullopt;
}

// Takes one character, in UTF-8 or as an escape, from the front; 0 for what is neither.
static char16_t Content_Texts_TakeCharacter( std::string_view& szText )
{
    // substr cuts the count to what is left, so a sequence that breaks off at the end of the text
    // takes no more than there is.
    const auto fnTake = [&]( size_t uCount ) {
        const std::string_view szTaken = szText.substr( 0, uCount );
        szText.remove_prefix( szTaken.size() );
        return szTaken;
    };
    // szText must not be empty here; the loop in Content_Texts_Read sees to that.
    const uint8_t ucFirst = fnTake( 1 )[0];
    if ( ucFirst == '\\' )
    {
        const std::string_view szKind = fnTake( 1 );
        if ( szKind == "u" )
        {
            return char16_t( Content_Texts_ParseNumber( fnTake( 4 ), 16 ).value_or( 0 ) );
        }
        return szKind == "n" ? u'\n' : szKind == "s" ? u' ' : szKind == "\\" ? u'\\' : 0;
    }
    const int iBytes = std::countl_one( ucFirst ); // 0 for plain ASCII
    // A lone continuation byte has one leading 1, and a sequence of four bytes would not fit a
    // char16_t.
    if ( iBytes == 1 || iBytes > 3 )
    {
        return 0;
    }
    // The shift binds before the &, so the mask keeps the payload bits: 0xC3 begins two bytes and
    // leaves 3, and 0xA9 after it adds 0x29, which makes 0xE9.
    char16_t cLetter = ucFirst & 0x7F >> iBytes;
    // For plain ASCII the count would be -1, which as a size_t would take the whole rest of the
    // text.
    for ( const char cByte : fnTake( std::max( iBytes - 1, 0 ) ) )
    {
        cLetter = char16_t( cLetter << 6 | ( cByte & 0x3F ) );
    }
    return cLetter;
}

static bool Content_Texts_CanBeShown( char16_t cLetter )
{
    return cLetter == u'\n' || Content_IsInFont( cLetter ) || ( cLetter >= TEXTS_FIRST_ICON && cLetter <= TEXTS_LAST_ICON );
}

static Content_Texts_List Content_Texts_Read( Content_Output& xOutput, const std::string& xFile )
{
    Content_Texts_List xTexts;
    std::istringstream xLines( xOutput.ReadText( xFile ) );
    for ( std::string xLine; std::getline( xLines, xLine ); )
    {
        if ( xLine.empty() || xLine[0] == '#' )
        {
            continue;
        }
        // A line without a blank is all key: find gives npos, and substr then takes the whole
        // line.
        const std::string xKey = xLine.substr( 0, xLine.find( ' ' ) );
        std::u16string xText;
        std::string_view szRest = xLine;
        // npos is cut to the line's length, so that a key alone gets an empty text.
        szRest.remove_prefix( std::min( xLine.find_first_not_of( ' ', xKey.size() ), xLine.size() ) );
        while ( !szRest.empty() )
        {
            xText += Content_Texts_TakeCharacter( szRest );
        }
        if ( !std::ranges::all_of( xText, Content_Texts_CanBeShown ) )
        {
            xOutput.Fail( xFile + ": text " + xKey + " has a character that the font lacks" );
        }
        // emplace keeps the first text when a key comes again.
        if ( !xTexts.emplace( xKey, xText ).second )
        {
            xOutput.Fail( xFile + ": text " + xKey + " is there twice" );
        }
    }
    return xTexts;
}

// From 0 to the highest number. One without a text reads "#123", so that whoever meets it in the game knows what to write.
static std::vector<std::u16string> Content_Texts_ReadNumbered( Content_Output& xOutput, const std::string& xFile )
{
    std::vector<std::u16string> axTexts;
    for ( const auto& [xKey, xText] : Content_Texts_Read( xOutput, xFile ) )
    {
        // What is no number becomes the limit itself, so that one test refuses it along with those
        // that are too high.
        const uint32_t uNumber = Content_Texts_ParseNumber( xKey, 10 ).value_or( TEXTS_MOST_NUMBERED );
        if ( uNumber >= TEXTS_MOST_NUMBERED )
        {
            xOutput.Fail( xFile + ": " + xKey + " is no number below " + std::to_string( TEXTS_MOST_NUMBERED ) );
            continue;
        }
        // The map sorts its keys as strings, 10 before 2, so the list may grow past a number
        // before its text comes. Key 3 on an empty list makes #0 to #3, and the last is then
        // overwritten.
        while ( axTexts.size() <= uNumber )
        {
            const std::string xMissing = std::to_string( axTexts.size() );
            axTexts.push_back( u'#' + std::u16string( xMissing.begin(), xMissing.end() ) );
        }
        axTexts[uNumber] = xText;
    }
    return axTexts;
}

// No number is written beside a text: its place in the chunk is its number, which is why gaps must
// be filled.
static std::vector<uint8_t> Content_Texts_MakeTable( Content_Output& xOutput, const char* szFile )
{
    const std::vector<std::u16string> axTexts = Content_Texts_ReadNumbered( xOutput, szFile );
    Mireo_ChunkWriter xFile;
    xFile.Begin( "LTXT", 3, 0, { axTexts.size() } );
    for ( const std::u16string& xText : axTexts )
    {
        xFile.WideText( xText );
    }
    return xFile.End().Finish();
}

static std::vector<uint8_t> Content_Texts_MakePage( Content_Output& xOutput, const char* szFile, const char* szPage )
{
    const std::vector<std::u16string> axTexts = Content_Texts_ReadNumbered( xOutput, szFile );
    Mireo_ChunkWriter xFile;
    xFile.Begin( "PTXT", 5, 0, { Mireo_CalculateHashID( szPage ), axTexts.size() } )
        .U32( TEXTS_LANGUAGE_ENGLISH )
        .String( szPage );
    for ( const std::u16string& xText : axTexts )
    {
        xFile.WideText( xText );
    }
    return xFile.End().Finish();
}

static std::vector<uint8_t> Content_Texts_MakeHashed( Content_Output& xOutput, const char* szFile )
{
    const Content_Texts_List xTexts = Content_Texts_Read( xOutput, szFile );
    Mireo_ChunkWriter xFile;
    xFile.Begin( "HTXT", 0, 0, { xTexts.size() } );
    for ( const auto& [xName, xText] : xTexts )
    {
        // strtoul with base 16 accepts the 0x in front. Entries follow the order of their keys,
        // not of their hash ids.
        const uint32_t uHashID = xName.starts_with( "0x" ) ? uint32_t( std::strtoul( xName.c_str(), nullptr, 16 ) )
                                                           : Mireo_CalculateHashID( xName.c_str() );
        xFile.U32( uHashID ).WideText( xText );
    }
    return xFile.End().Finish();
}

static std::vector<uint8_t> Content_Texts_MakeChatFilter( Content_Output& xOutput, const char* szFile )
{
    const Content_Texts_List xWords = Content_Texts_Read( xOutput, szFile );
    Mireo_ChunkWriter xFile;
    xFile.Begin( "RUDE", 1, 0, { xWords.size() } );
    // The key is the word itself, so a word ends at the first blank; a text after it is checked
    // but not written.
    for ( const auto& [xWord, xNothing] : xWords )
    {
        xFile.String( xWord );
    }
    return xFile.End().Finish();
}

void Content_WriteTexts( Content_Output& xOutput )
{
    xOutput.Write( "Text/English.mro", Content_Texts_MakeTable( xOutput, "English.txt" ) );
    xOutput.Write( "Text/SM_Eng.mro", Content_Texts_MakePage( xOutput, "English_Missions.txt", "TOVAK_MISSION" ) );
    xOutput.Write( "Text/PC_Text_Eng.mro", Content_Texts_MakePage( xOutput, "English_PC.txt", "PC" ) );
    xOutput.Write( "Text/RadioEng.mro", Content_Texts_MakeHashed( xOutput, "English_Hashed.txt" ) );
    xOutput.Write( "Text/SSpk_Eng.mro", Content_Texts_MakePage( xOutput, "English_Speech.txt", "TOVAK_SPOKEN_ID" ) );
    xOutput.Write( "Text/BndWrds.mro", Content_Texts_MakeChatFilter( xOutput, "ChatFilter.txt" ) );
}

std::string Content_GetSpokenText( Content_Output& xOutput, const std::string& xFile, const std::string& xKey )
{
    // A missing key gets an empty text from operator[], and so ends in the same failure as a text
    // of nothing but icons.
    const std::u16string xText = Content_Texts_Read( xOutput, xFile )[xKey];
    std::string xSpoken;
    for ( const char16_t cLetter : xText )
    {
        // Whatever lies beyond ASCII is dropped, not just icons; a new line stays.
        if ( cLetter < 0x80 )
            xSpoken += char( cLetter );
    }
    if ( xSpoken.empty() )
        xOutput.Fail( xFile + ": text " + xKey + " is to be spoken, and isn't there" );
    return xSpoken;
}
