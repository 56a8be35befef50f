#pragma once

// A request that waits for its answer. It may be kept for a while: when the caller has gone meanwhile, his answer is dropped.

#include "Service/Service_Json.h"
#include "Service/Service_Stream.h"

#include <functional>
#include <memory>
#include <string>

struct evhttp_request;

class Service_Call
{
public:
    using Json = Service_Json::Json;

    static constexpr int MAKES_NO_SENSE = 400, FALSE_TOKEN = 403, TOO_MUCH = 429, TOO_BUSY = 503; // for Refuse

    explicit Service_Call( evhttp_request* pxRequest );
    ~Service_Call(); // one that nobody has answered says 500
    Service_Call( const Service_Call& ) = delete;
    Service_Call& operator=( const Service_Call& ) = delete;

    const Json& GetQuestion() const { return m_xQuestion; } // an object. The values of a GET are all texts.
    bool IsGood() const { return m_xQuestion.is_object(); } // only the core sees others
    std::string GetPath() const { return m_xPath; }
    uint32_t GetCaller() const { return m_uCaller; } // IPv4, in this machine's byte order
    std::string GetCallerText() const;

    // One of these, once.
    void Answer( const Json& xAnswer );
    void AnswerCode( int iCode ) { Answer( { { "code", iCode } } ); }
    void AnswerText( const std::string& xText );
    void Refuse( int iStatus ); // of HTTP
    std::shared_ptr<Service_Stream> AnswerEvents( std::function<void()> fnOnClosed );

private:
    void ReadQuestion();
    void Reply( int iStatus, const char* szType, const std::string& xBody );

    evhttp_request* m_pxRequest; // null once answered
    std::string m_xPath;
    Json m_xQuestion;
    uint32_t m_uCaller = 0;
};
