#include "Core/Tovak_Windows.h"

int main()
{
    Tovak_Windows::MainLoop();
    return 0;
}
