#pragma once

// Gathers the messages for one machine, so that those of a tick leave in one datagram. A full buffer is sent early; nothing is
// ever lost in it, and its messages keep their order.

#include <cstdint>

class Mireo_Message;

inline constexpr uint32_t MIREO_NETWORK_MESSAGE_BUFFER_SIZE = 1280;

class Mireo_MessageBuffer
{
public:
    Mireo_MessageBuffer( int iMachine, bool bReliable ) : m_iMachine( iMachine ), m_bReliable( bReliable ) {}

    void Append( const Mireo_Message& xMessage ); // from another thread than the main one, it is sent at once
    void Flush();                                 // one message as it is, several as a batch

private:
    void Send( const Mireo_Message& xMessage ) const;

    uint8_t m_aucData[MIREO_NETWORK_MESSAGE_BUFFER_SIZE] = {};
    uint32_t m_uPosition = 0;
    uint32_t m_uMsgCount = 0;
    int m_iMachine;
    bool m_bReliable;
};

class Mireo_MachineBuffers
{
public:
    explicit Mireo_MachineBuffers( int iMachine ) : m_xUnreliable( iMachine, false ), m_xReliable( iMachine, true ) {}

    void Append( const Mireo_Message& xMessage );
    void Flush();

private:
    Mireo_MessageBuffer m_xUnreliable;
    Mireo_MessageBuffer m_xReliable;
};
