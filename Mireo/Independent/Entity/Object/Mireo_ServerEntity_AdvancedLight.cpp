/*
 * Runs the server half of a light that can flicker, cycle and follow another object. Messages
 * switch its ON flag, Process moves it after the object that it follows, and Update sends its
 * present state. The animation and following settings go out in the create message, on request,
 * while the update carries the lamp's state and whether it is on. The update's fields must be
 * registered in the way that its struct is laid out.
 */
#include "Entity/Object/Mireo_ServerEntity_AdvancedLight.h"

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"

namespace
{
using Settings = Mireo_AdvancedLightSettings;

// Both are 4, so exactly one version is accepted.
constexpr uint32_t ADVANCED_LIGHT_OLDEST_VERSION = 4, ADVANCED_LIGHT_VERSION = 4;

// Older tools wrote colours from 0 to 1.
void RaiseUnitColour( Mireo_Vector_3& xColour )
{
    // The colour is scaled only if no component is above 1: (1, 0.5, 0) becomes (255, 127.5, 0),
    // while (200, 1, 0) stays as it is.
    if ( xColour.x <= 1.0f && xColour.y <= 1.0f && xColour.z <= 1.0f )
        xColour *= 255.0f;
}
}

Mireo_ServerEntity_AdvancedLight::Mireo_ServerEntity_AdvancedLight() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
{
    m_usClassification = MireoEntityClass_AdvancedLight;
}

void Mireo_ServerEntity_AdvancedLight::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( ADVANCED_LIGHT_VERSION );
    // A cursor that has already failed passes, so it gets no second report from here.
    if ( !MIREO_VERIFY( ( uVersion >= ADVANCED_LIGHT_OLDEST_VERSION && uVersion <= ADVANCED_LIGHT_VERSION ) ||
                            xRecord.HasFailed(),
                        "Unknown version number" ) )
        return xRecord.Fail();

    // The flags go through a local copy, so that a write puts out the four known bits and a read
    // leaves the higher bits of the member alone.
    uint32_t uFlags = m_xAdvanced.m_uFlags & Settings::ALL_FLAGS;
    m_xAdvanced.AnimationFields( xRecord );
    xRecord.Field( uFlags );
    m_xAdvanced.FollowingFields( xRecord );
    if ( xRecord.IsReading() )
    {
        m_xAdvanced.m_uFlags = ( m_xAdvanced.m_uFlags & ~Settings::ALL_FLAGS ) | ( uFlags & Settings::ALL_FLAGS );
        RaiseUnitColour( m_xAdvanced.m_xFirstColour );
        RaiseUnitColour( m_xAdvanced.m_xSecondColour );
    }
    // The lamp's part follows this class's own in the record, so this call has to stay last.
    Mireo_ServerEntity_DestructibleLight::Fields( xRecord );
}

void Mireo_ServerEntity_AdvancedLight::SendCreateMessage()
{
    // The message's Fields leaves out ON, so a client learns from the next update whether the
    // light shines.
    const Mireo_Message_AdvancedLight_Create xCreate = { FillLightUpdate(), m_xAdvanced };
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_ADVANCEDLIGHT_CLIENTCREATE, xCreate ), MIREO_DEST_CLIENT_ENTITY );
}

void Mireo_ServerEntity_AdvancedLight::RegisterUpdateMessage( uint16_t usMsgID, uint16_t usEntityClassification )
{
    using Record = Mireo_Message_AdvancedLight_Update;
    MIREO_ASSERT( usMsgID == MIREO_MSG_CLIENTUPDATE, "wrong msg ID" );
    MIREO_ASSERT( usEntityClassification == MireoEntityClass_AdvancedLight, "wrong entity classification" );
    MIREO_ASSERT( !Mireo_NetMsg::FindNetMsgObject( usMsgID, usEntityClassification ), "already exists" );

    // The count is that of the lamp's fields and one for m_ucOn: 8 + 14 + 1 = 23. A field added to
    // the update must be counted here too.
    Mireo_NetMsg* const pxType = new Mireo_NetMsg( usMsgID, usEntityClassification,
                                                   Mireo_Message_DestructibleLight_Update::NUM_FIELDS + 1, sizeof( Record ) );
    // The lamp's record is the first member of this one, so its fields keep the same offsets and
    // its own registration can be used.
    Mireo_ServerEntity_DestructibleLight::RegisterUpdateFields( *pxType );
    pxType->Register( &Record::m_ucOn, Mireo_Threshold_AnyChange );
    pxType->EndRegistration();
}

void Mireo_ServerEntity_AdvancedLight::Process()
{
    // Looked up by GUID on each call, so no pointer is kept to an object that may have gone.
    // Without one the light stays where it is.
    const Mireo_ServerEntity_PhysicalObject* const pxFollowed = s_xPhysicalObjectList.FindObject( m_xAdvanced.m_uFollowedGuid );
    if ( !pxFollowed || !m_pxDynamicObject )
        return;

    const Mireo_Matrix_3x3& xFrame =
        m_xAdvanced.HasFlag( Settings::OFFSET_TURNS ) ? pxFollowed->GetOrientation() : MIREO_IDENTITY_3X3;
    // With the object at (10, 0, 0) and an offset of (0, 2, 0), the light goes to (10, 2, 0); with
    // OFFSET_TURNS the offset is first turned by the object's orientation. The marker hash plays
    // no part here.
    m_pxDynamicObject->SetPosition( pxFollowed->GetPosition() + xFrame * m_xAdvanced.m_xOffset );
}

void Mireo_ServerEntity_AdvancedLight::Update()
{
    const Mireo_Message_AdvancedLight_Update xUpdate = { FillLightUpdate(), m_xAdvanced.HasFlag( Settings::ON ) };
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}

bool Mireo_ServerEntity_AdvancedLight::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message counts as MIREO_MSG_NONE and ends in the default, so no case needs to check
    // the pointer.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    // Sends nothing itself: the new state goes out with the next Update.
    case MIREO_MSG_ACTIVATE: m_xAdvanced.SetFlag( Settings::ON, true ); return true;
    case MIREO_MSG_DEACTIVATE: m_xAdvanced.SetFlag( Settings::ON, false ); return true;
    case MIREO_MSG_REQUEST_CLIENTCREATE: SendCreateMessage(); return true;
    default: return false;
    }
}

void Mireo_ServerEntity_AdvancedLight::UpdateCollisionExtents()
{
    Mireo_ServerEntity_PhysicalObject::UpdateCollisionExtents();
    // Set after the base class's call, so that the block ends up ignored whatever that call did to
    // it.
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bIgnore = true;
}
