#pragma once

// The whole engine, without the game, on the sample game's files for as long as the object lives. It draws nothing, for unpacking the
// pictures takes longer than most tests: SetDropDraws( false ) on the device changes that.

#include "Core/Mireo_Core.h"
#include "Core/Mireo_Windows.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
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
        Mireo_Direct3D::D3DDevice->SetDropDraws( true );
    }
    ~Test_Engine()
    {
        Mireo_Core::Shutdown();
        Mireo_Windows::DestroyMainWindow();
    }

    Test_GameFolders m_xFolders;
};
