#pragma once

// Asks whoever sits at the machine what to do about a failed check. The assertion handler calls it unless it is silent.

#include <functional>

class Mireo_AssertBox
{
public:
    enum Verdict
    {
        VERDICT_GO_ON,  // and report the place again
        VERDICT_IGNORE, // the place stays quiet
        VERDICT_BREAK   // stop in the debugger
    };

    // Makes way for a box, calls the function that shows it, and takes the screen back. The window sets it, so that a program
    // without one needs neither graphics nor input for its checks.
    using Hook = void ( * )( const std::function<void()>& fnShowBox );
    static void SetHook( Hook pfnHook );

    // Doesn't return when the answer is to quit.
    static Verdict Ask( const char* szReport );
};
