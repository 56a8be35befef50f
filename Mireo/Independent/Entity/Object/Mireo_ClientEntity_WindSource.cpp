/*
 * Builds the client's wind sources from network updates and adds up their wind. Create picks the
 * class by the message's sub ID and hands the new source the same message as its first. From
 * construction to destruction a source stands in one shared list, which GetTotalWind walks.
 * Directional sources also share a pointer to the one last updated, which GetDirectionalWind asks.
 */
#include "Entity/Object/Mireo_ClientEntity_WindSource.h"

#include "Network/Mireo_Message.h"

namespace
{
template <class Record> void ReadWindUpdate( const Mireo_Message& xMessage, Record& xRecord )
{
    // Read into a local first, so that a message that can't be read leaves the last good record in
    // place.
    if ( Record xRead; MIREO_VERIFY( xMessage.Read( xRead ), "Invalid wind update" ) )
        xRecord = xRead;
}
}

Mireo_ClientEntity_WindSource::Mireo_ClientEntity_WindSource( uint16_t usClassification )
{
    m_usClassification = usClassification;
    s_xSourceList.Add( this );
}

Mireo_ClientEntity_WindSource::~Mireo_ClientEntity_WindSource()
{
    s_xSourceList.Remove( this );
}

// The message must not be null: its sub ID is read before HandleMessage makes its own check.
void Mireo_ClientEntity_WindSource::Create( const Mireo_Message* pxMessage )
{
    Mireo_ClientEntity_WindSource* pxSource = nullptr;
    switch ( pxMessage->GetSubID() )
    {
    case MireoEntityClass_DirectionalWindVolume: pxSource = new Mireo_ClientEntity_DirectionalWindVolume; break;
    case MireoEntityClass_PointWindSource: pxSource = new Mireo_ClientEntity_PointWindSource; break;
    default: pxSource = new Mireo_ClientEntity_DirectionalWindSource; break;
    }
    pxSource->HandleMessage( pxMessage );
}

bool Mireo_ClientEntity_WindSource::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Mireo_ClientEntity::HandleMessage( pxMessage );

    ApplyUpdate( *pxMessage );
    return true;
}

Mireo_Vector_3 Mireo_ClientEntity_WindSource::GetTotalWind( const Mireo_Vector_3& xPoint )
{
    Mireo_Vector_3 xWind = {};
    s_xSourceList.ForEach( [&]( const Mireo_ClientEntity_WindSource& xSource ) { xWind += xSource.GetWind( xPoint ); } );
    return xWind;
}

Mireo_ClientEntity_DirectionalWindSource::~Mireo_ClientEntity_DirectionalWindSource()
{
    // Another source may have been updated since, and must stay. Once cleared, the directional
    // wind is zero until some directional source gets an update.
    if ( s_pxLevelsSource == this )
        s_pxLevelsSource = nullptr;
}

Mireo_Vector_3 Mireo_ClientEntity_DirectionalWindSource::GetDirectionalWind()
{
    return s_pxLevelsSource ? s_pxLevelsSource->GetWind( {} ) : Mireo_Vector_3{};
}

void Mireo_ClientEntity_DirectionalWindSource::ApplyUpdate( const Mireo_Message& xMessage )
{
    s_pxLevelsSource = this;
    ReadWindUpdate( xMessage, m_xRecord );
}

void Mireo_ClientEntity_DirectionalWindVolume::ApplyUpdate( const Mireo_Message& xMessage )
{
    ReadWindUpdate( xMessage, m_xRecord );
}

void Mireo_ClientEntity_PointWindSource::ApplyUpdate( const Mireo_Message& xMessage )
{
    ReadWindUpdate( xMessage, m_xRecord );
}
