#pragma once

// A line to the online service that the settings name, over HTTPS. Each user has his own. Only Wait blocks; the rest returns at
// once, and Think does the work, every frame.
//
//     s_xLink.Ask( Service_Protocol::ACCOUNT_LOGIN, { { "email", xAddress }, { "password", xPassword } } );
//     ...
//     s_xLink.Think();
//     if ( const std::optional<Service_Json::Json> xAnswer = s_xLink.Receive() )
//         TakeLogin( Service_Json::GetNumber( *xAnswer, "code", Service_Protocol::REFUSED ) );
//     else if ( s_xLink.HasFailed() )
//         ...
//
// Questions are sent one at a time, in order, and so are their answers. After a failure - no service, a wrong key, silence, an
// HTTP error, an answer that is no JSON object - everything still waiting is dropped, and the next question begins anew.

#include "Service/Service_Json.h"

#include <deque>
#include <memory>
#include <optional>
#include <string>

class Mireo_NetTransfer;

class Mireo_NetLink
{
public:
    using Json = Service_Json::Json;

    // The settings: "OnlineService", host:port, and "OnlineServiceKey", "sha256//...". With a key only a service that has it is
    // spoken to; without one its certificate must be good.
    static bool IsServiceSet();
    static bool IsServiceOnThisMachine();
    static std::string GetServiceAddress(); // "https://host:port", without an end

    // The address of a GET that says which game asks.
    static std::string AddGame( const char* szPath, const char* szGameName, int iVersion );

    Mireo_NetLink();
    ~Mireo_NetLink(); // closes it
    Mireo_NetLink( const Mireo_NetLink& ) = delete;
    Mireo_NetLink& operator=( const Mireo_NetLink& ) = delete;

    void Ask( const std::string& xPath, const Json& xQuestion );    // an answer follows
    void Get( const std::string& xPathAndQuestion );                // the same, for what is asked by GET
    void Listen( const std::string& xPath, const Json& xQuestion ); // events follow, until either side closes. Then it failed.
    void Close();                                                   // drops everything; harmless when there is nothing

    void Think();
    void Wait( int iMilliseconds ); // thinks until nothing is on its way, or something has arrived, or for that long

    std::optional<Json> Receive(); // the next answer or event, always an object
    bool IsBusy() const;           // something is on its way
    bool HasFailed() const;        // since the last question
    bool IsPutOff() const;         // it has, for now: too much is asked of the service

private:
    struct Question
    {
        std::string m_xPath;
        std::string m_xBody; // none: a GET
        bool m_bEvents = false;
    };

    void Queue( Question xQuestion );
    void SendNext();
    void TakeLines();
    void Take( const std::string& xText );
    void Fail();

    std::unique_ptr<Mireo_NetTransfer> m_pxTransfer; // once there was a question
    std::deque<Question> m_axQuestions;              // the first is on its way
    std::deque<Json> m_axAnswers;
    bool m_bFailed = false;
    bool m_bPutOff = false;
};
