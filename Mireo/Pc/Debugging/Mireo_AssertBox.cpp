/*
 * Shows a failed check in a box and turns the answer into a verdict. Both questions go through one
 * helper, which calls the hook when one is set and opens the box directly otherwise. Abort leads
 * to the debugger if one is attached, and if not to a second box that offers to quit.
 */
#include "Debugging/Mireo_AssertBox.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"

#include <cstdlib>
#include <span>

namespace
{
// The order counts: the second button is answered with ANSWER_SECOND, and so on.
constexpr const char* s_aszFailureButtons[] = { "Abort", "Retry", "Ignore" };
constexpr Mireo_Os::Answer ANSWER_RETRY = Mireo_Os::ANSWER_SECOND, ANSWER_IGNORE = Mireo_Os::ANSWER_THIRD;

constexpr const char* s_aszQuitButtons[] = { "Yes", "No" };
constexpr Mireo_Os::Answer ANSWER_YES = Mireo_Os::ANSWER_FIRST;

Mireo_AssertBox::Hook s_pfnAssertBoxHook = nullptr;

Mireo_Os::Answer ShowAssertBox( const char* szCaption, const char* szText, std::span<const char* const> aszButtons,
                                Mireo_Os::Icon eIcon )
{
    // Stays so if the hook returns without calling Show. In the first box that has the effect of
    // Abort, in the second that of No.
    Mireo_Os::Answer eAnswer = Mireo_Os::ANSWER_NONE;
    const auto Show = [&] {
        eAnswer = Mireo_Os::ShowBox( szCaption, szText, aszButtons.data(), int( aszButtons.size() ), eIcon );
    };
    if ( s_pfnAssertBoxHook )
        s_pfnAssertBoxHook( Show );
    else
        Show();
    return eAnswer;
}
}

void Mireo_AssertBox::SetHook( Hook pfnHook )
{
    s_pfnAssertBoxHook = pfnHook;
}

Mireo_AssertBox::Verdict Mireo_AssertBox::Ask( const char* szReport )
{
    const std::string xText = szReport + std::string( "\r\nNOTE: selecting Abort will copy this information to the clipboard." );
    const Mireo_Os::Answer eAnswer = ShowAssertBox( "Assertion Fired!", xText.c_str(), s_aszFailureButtons, Mireo_Os::ICON_STOP );
    if ( eAnswer == ANSWER_RETRY )
        return VERDICT_GO_ON;
    if ( eAnswer == ANSWER_IGNORE )
        return VERDICT_IGNORE;

    // Reached by Abort, and by whatever else is neither Retry nor Ignore.
    Mireo_CopyTextToClipboard( szReport );
    if ( Mireo_Os::IsDebuggerAttached() )
        return VERDICT_BREAK;
    if ( ShowAssertBox( "Assertion recovery", "Would you like to quit now?", s_aszQuitButtons, Mireo_Os::ICON_QUESTION ) ==
         ANSWER_YES )
        std::_Exit( EXIT_FAILURE ); // no destructors: what they would work on has just failed a check
    return VERDICT_GO_ON;
}
