#pragma once

class Tovak_Windows
{
public:
    static void MainLoop();
};
