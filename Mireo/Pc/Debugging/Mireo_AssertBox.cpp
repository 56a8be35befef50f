#include "Debugging/Mireo_AssertBox.h"

namespace
{
Mireo_AssertBox::Hook s_pfnAssertBoxHook = nullptr;
}

void Mireo_AssertBox::SetHook( Hook pfnHook )
{
    s_pfnAssertBoxHook = pfnHook;
}
