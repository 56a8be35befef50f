#pragma once

// Events that go to a caller, one JSON object a line, for as long as he stays. He hears an empty line when there is nothing to
// say, so that he can tell a quiet service from a broken line. Who doesn't read is cut off.

#include "Service/Service_Json.h"

#include <functional>
#include <memory>
#include <string>

struct event;
struct evhttp_connection;
struct evhttp_request;

class Service_Stream
{
public:
    // fnOnClosed is called from the loop, never from Send, when the caller has gone or is cut off; not after Close.
    static std::shared_ptr<Service_Stream> Open( evhttp_request* pxRequest, std::function<void()> fnOnClosed );
    ~Service_Stream();
    Service_Stream( const Service_Stream& ) = delete;
    Service_Stream& operator=( const Service_Stream& ) = delete;

    void Send( const Service_Json::Json& xEvent ) { SendLine( Service_Json::Write( xEvent ) ); }
    void SendLine( const std::string& xEvent ); // one that is written already, for it goes to many
    void Close();                               // once what was sent has left

private:
    Service_Stream( evhttp_request* pxRequest, std::function<void()> fnOnClosed );

    static void OnConnectionClosed( evhttp_connection* pxConnection, void* pThis );

    evhttp_request* m_pxRequest; // null once closed
    std::function<void()> m_fnOnClosed;
    event* m_pxTimer = nullptr;
    std::shared_ptr<Service_Stream> m_pxSelf; // until the connection has gone, whoever else holds it
};
