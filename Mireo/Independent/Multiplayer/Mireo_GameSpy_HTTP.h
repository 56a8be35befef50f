#pragma once

// Fetches the online score pages, one at a time, into memory. Start a download, then Update every frame until IsDownloadComplete.
// Main thread only.

#include <cstdint>
#include <string>

class Mireo_GameSpy_HTTP
{
public:
    enum Result
    {
        RESULT_DONE = 0,
        RESULT_REFUSED = 1,
        RESULT_FAILED = 2,
        RESULT_BROKEN_LINE = 11 // worth another try
    };

    static void Initialise(); // a second call does nothing
    static void Shutdown();   // drops the download, and the data that nobody has freed
    static void Update();

    static std::string GetScoreAddress(); // the setting "ScoreAddress", else that of the online service; with its slash

    static bool StartDownload( const std::string& xAddress ); // https only; false while one is on its way
    static bool IsDownloadComplete();
    static bool HasErrorOccurred();
    static int GetResult();
    static float GetProgress(); // 0 to 1; -1 while the size is unknown

    // Of the last download, when it is complete. The data has no terminating zero.
    static const char* GetData();
    static uint32_t GetDataSize();
    static void FreeData();
};
