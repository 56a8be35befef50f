/*
 * Keeps a lamp's light settings on the server and carries them into its record and its client
 * updates. Construction and destruction keep s_xLightList in step with the lamps that exist.
 * Fields moves m_xLight to or from the record, while Update sends it behind the physical object's
 * state. RegisterUpdateFields describes that same message to the network, so a change to the
 * layout of Mireo_LampSettings touches both paths.
 */
#include "Entity/Object/Mireo_ServerEntity_DestructibleLight.h"

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"

#include <cstddef>

namespace
{
constexpr uint32_t DESTRUCTIBLE_LIGHT_OLDEST_VERSION = 4, DESTRUCTIBLE_LIGHT_VERSION = 4;
}

Mireo_ServerEntity_DestructibleLight::Mireo_ServerEntity_DestructibleLight() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
{
    m_usClassification = MireoEntityClass_DestructibleLight;
    SetObjectFlag( OBJECT_SOLID, true );
    SetObjectFlag( OBJECT_DESTRUCTIBLE_LIGHT, true );
    // Out of the way until Fields has found a shape or skin to show.
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bIgnore = true;
    s_xLightList.Add( this );
}

Mireo_ServerEntity_DestructibleLight::~Mireo_ServerEntity_DestructibleLight()
{
    s_xLightList.Remove( this );
}

void Mireo_ServerEntity_DestructibleLight::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( DESTRUCTIBLE_LIGHT_VERSION );
    // A cursor that has already failed passes this test, so one failure isn't reported a second
    // time as a bad version.
    if ( !MIREO_VERIFY( ( uVersion >= DESTRUCTIBLE_LIGHT_OLDEST_VERSION && uVersion <= DESTRUCTIBLE_LIGHT_VERSION ) ||
                            xRecord.HasFailed(),
                        "Unknown version number" ) )
        return xRecord.Fail();

    // Widened to 32 bits for the record. Bits outside SAVED_FLAGS aren't written, and reading
    // clears them in the lamp.
    uint32_t uFlags = m_xLight.m_ucFlags & Mireo_LampSettings::SAVED_FLAGS;
    xRecord.Field( m_xLight.m_xColour, m_xLight.m_fRange, m_xLight.m_fBrightness, m_xLight.m_xBox, m_xLight.m_fGlowSetting,
                   m_xLight.m_uGlowTexture, uFlags );
    if ( !xRecord.IsReading() )
        return;

    m_xLight.m_ucFlags = static_cast<uint8_t>( uFlags & Mireo_LampSettings::SAVED_FLAGS );
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bIgnore = ( IsAnimated() ? m_uSkinID : m_uShapeID ) == MIREO_HASH_ID_UNSET;
}

void Mireo_ServerEntity_DestructibleLight::Update()
{
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, FillLightUpdate(), m_usClassification ) );
}

void Mireo_ServerEntity_DestructibleLight::RegisterUpdateFields( Mireo_NetMsg& xType )
{
    using Light = Mireo_LampSettings;
    constexpr uint32_t START = offsetof( Mireo_Message_DestructibleLight_Update, m_xLight );
    // Counts floats by offset: were m_uGlowTexture at byte 40, this would give 10. It holds only
    // while everything before it is a float without padding.
    constexpr uint32_t FLOATS = offsetof( Light, m_uGlowTexture ) / sizeof( float ); // all that stands before it

    Mireo_ServerEntity_PhysicalObject::RegisterUpdateFields( xType );
    xType.RegisterField( Mireo_FieldType_float, START, 32, FLOATS, Mireo_Threshold_AnyChange );
    xType.RegisterField( Mireo_FieldType_uint, START + offsetof( Light, m_uGlowTexture ), 32, 1, Mireo_Threshold_AnyChange );
    xType.RegisterField( Mireo_FieldType_uchar, START + offsetof( Light, m_ucFlags ), 8, 1, Mireo_Threshold_AnyChange );
}
