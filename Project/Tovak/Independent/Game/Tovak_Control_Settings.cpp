#include "Game/Tovak_Control_Settings.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
enum Controls_Version : uint32_t
{
    CONTROLS_VERSION_WITH_SENSITIVITY = 1,
    CONTROLS_VERSION_WITH_THIRD_FLAG, // and a word that is gone again
    CONTROLS_VERSION_WITH_BUTTON_TIME,
    CONTROLS_VERSION = CONTROLS_VERSION_WITH_BUTTON_TIME
};
}

bool Tovak_Control_Settings::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( CONTROLS_VERSION );
    if ( !MIREO_VERIFY( uVersion <= CONTROLS_VERSION, "Unrecognised chunk Version" ) )
        return false;

    Tovak_BoundedField( xRecord, m_iControlScheme, 0, NUMBER_OF_SCHEMES - 1 );
    if ( uVersion >= CONTROLS_VERSION_WITH_SENSITIVITY )
    {
        Tovak_BoundedField( xRecord, m_fLookSensitivity, MIN_SENSITIVITY, 1.0f );
        Tovak_BoundedField( xRecord, m_fMovementResponse, 0.0f, 1.0f );
    }
    if ( uVersion == CONTROLS_VERSION_WITH_THIRD_FLAG )
        xRecord.Skip( sizeof( uint32_t ) );
    if ( uVersion >= CONTROLS_VERSION_WITH_BUTTON_TIME )
        xRecord.Field( m_fFirstPersonButtonTime, m_fSpareTime );
    Tovak_FlagWord( xRecord, { &m_bInvertLook, &m_bAlternativePitchCurve,
                               uVersion >= CONTROLS_VERSION_WITH_THIRD_FLAG ? &m_bSpareSwitch : nullptr } );
    return !xRecord.HasFailed();
}
