#pragma once

// How weapons and damage send a record: they speak for an entity, or for nobody, without being one.

#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

struct Tovak_Weapon_Sender
{
    // False when the pool is empty, and nothing was sent.
    template <class Record> bool Send( uint16_t usMsgID, const Record& xRecord ) const
    {
        return Send( Mireo_Network::CreateMessage( usMsgID, xRecord ) );
    }

    bool Send( Mireo_Message* pxMessage ) const
    {
        if ( !pxMessage )
            return false;
        pxMessage->m_uFrom = m_uFrom;
        pxMessage->m_uTo = m_uTo;
        pxMessage->m_bReliable = m_bReliable;
        Mireo_Network::SendMessage( pxMessage );
        return true;
    }

    uint32_t m_uFrom;
    uint32_t m_uTo;
    bool m_bReliable = true;
};
