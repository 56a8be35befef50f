#pragma once

// What the server half of a smoke manager tells its client halves. Alphas and speeds lie between 0 and 1.

#include "Core/Mireo_RecordCursor.h"

class Mireo_NetMsg;

// MIREO_MSG_CLIENTUPDATE
struct Tovak_Message_SmokeManager
{
    static uint16_t PackUnit( float fValue ) { return static_cast<uint16_t>( std::clamp( fValue, 0.0f, 1.0f ) * UINT16_MAX ); }
    static float UnpackUnit( uint16_t usValue ) { return static_cast<float>( usValue ) / UINT16_MAX; }

    static constexpr uint32_t GetNumFields() { return 2; }
    static void RegisterFields( Mireo_NetMsg& xType );

    uint16_t m_usTargetAlpha = 0;
    uint16_t m_usChangeSpeed = 0;
};

// TOVAK_MSG_CLIENTCREATE
struct Tovak_Message_SmokeManager_Create
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint16_t m_usCurrentAlpha = 0;
    Tovak_Message_SmokeManager m_xUpdate;
    std::vector<uint32_t> m_auVolumes;
};
