#pragma once

// Fetches the online score pages.
class Mireo_GameSpy_HTTP
{
public:
    static void Initialise();
    static void Shutdown();
};
