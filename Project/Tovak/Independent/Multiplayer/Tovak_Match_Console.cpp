/*
 * Looks up how long a numbered match message stays on screen and with which style bits. The table
 * pairs ranges of message types with a style, and the one function searches it from the top and
 * falls back to a plain style. Nothing here changes at run time, so a new message type needs at
 * most a new row.
 */
#include "Multiplayer/Tovak_Match_Console.h"

#include "Multiplayer/Tovak_ConsoleMessage_System.h"

#include <algorithm>

namespace
{
constexpr uint32_t MATCH_BLINK = TOVAK_CONSOLE_STYLE_BLINK;
constexpr uint32_t MATCH_FADE = TOVAK_CONSOLE_STYLE_FADE_OUT;

// clang-format off
constexpr struct
{
    // Both ends are inclusive. The ranges don't overlap, so the order of the rows doesn't affect
    // the result.
    int m_iFirst, m_iLast;
    Tovak_Match_LineStyle m_xStyle;
} s_axMatchLineStyles[] =
{   // types      seconds, style
    {  26,  26, { 10.0f, 0 } },
    {  28,  29, { 10.0f, 0 } },
    {  32,  33, {  5.0f, MATCH_FADE } },
    {  34,  34, { 10.0f, 0 } },
    {  37,  38, { 10.0f, 0 } },
    {  39,  41, {  5.0f, MATCH_FADE } },
    {  42,  45, { 10.0f, 0 } },
    {  46,  46, {  5.0f, MATCH_FADE } },
    {  47,  47, { 10.0f, 0 } },
    {  48,  48, {  5.0f, MATCH_FADE } },
    {  49,  49, { 10.0f, 0 } },
    {  50,  50, {  5.0f, MATCH_FADE } },
    {  53,  60, {  3.0f, MATCH_FADE } },
    {  62,  62, {  5.0f, MATCH_FADE } },
    { 100, 100, {  3.0f, MATCH_FADE } },
    { 101, 101, {  5.0f, MATCH_FADE | MATCH_BLINK } },
    { 102, 103, {  4.0f, MATCH_FADE } },
    { 104, 104, {  2.0f, MATCH_FADE } },
    { 105, 105, {  4.0f, MATCH_BLINK } },
    { 106, 107, {  4.0f, MATCH_FADE } },
    { 108, 108, {  5.0f, MATCH_FADE | MATCH_BLINK } },
    { 109, 120, {  4.0f, MATCH_FADE } },
    { 121, 122, {  5.0f, MATCH_FADE } },
};
// clang-format on
constexpr Tovak_Match_LineStyle s_xOtherMatchLines = { 3.0f, 0 };
}

// Type 61 lies between the rows 53 to 60 and 62, so it finds none and gets 3 seconds without fade
// or blink.
Tovak_Match_LineStyle Tovak_GetMatchLineStyle( int iType )
{
    const auto* const pxRow = std::ranges::find_if(
        s_axMatchLineStyles, [=]( const auto& xRow ) { return iType >= xRow.m_iFirst && iType <= xRow.m_iLast; } );
    return pxRow != std::end( s_axMatchLineStyles ) ? pxRow->m_xStyle : s_xOtherMatchLines;
}
