#pragma once

// The whole engine, without the game, on the sample game's files for as long as the object lives.

#include "Core/Mireo_Core.h"
#include "Core/Mireo_Windows.h"
#include "Support/Test_GameFolders.h"

class Test_Engine
{
public:
    Test_Engine()
    {
        Mireo_Os::SetFolders( Test_GetSampleGame(), m_xFolders.m_xUser.GetPath() );
        Mireo_Windows::CreateMainWindow( false, 640, 480 );
        Mireo_Core::Initialise();
        Mireo_Core::Reset();
    }
    ~Test_Engine()
    {
        Mireo_Core::Shutdown();
        Mireo_Windows::DestroyMainWindow();
    }

    Test_GameFolders m_xFolders;
};
