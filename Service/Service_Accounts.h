#pragma once

// Who the players are. An account is an e-mail address and a password; it has profiles, each with a nickname of its own, and a
// unique one by which the score tables know it. Who logs in gets a token, which stands for his password from then on.
//
// Only what proves a password or a token is kept, never either of them.

#include "Service/Service_Server.h"

#include <optional>

class Service_Accounts
{
public:
    explicit Service_Accounts( Service_Server& xServer );

    std::optional<int64_t> FindProfileByToken( const std::string& xToken ); // the profile that was logged in

private:
    struct Visitor;

    void Create( const Service_Server::Call& pxCall );
    void Login( const Service_Server::Call& pxCall );
    void SetUniqueName( Service_Call& xCall );
    void SuggestNames( Service_Call& xCall );
    void Describe( Service_Call& xCall );

    // Works the password out beside the loop, and then calls on with whether it is the account's.
    void CheckPassword( const Service_Server::Call& pxCall, void ( Service_Accounts::*pfnThen )( const Visitor& ) );
    bool MayGuess( const Service_Call& xCall );             // his address hasn't been wrong too often
    void AnswerWrong( const Visitor& xVisitor, int iCode ); // and counts it
    void FinishCreate( const Visitor& xVisitor );
    void FinishLogin( const Visitor& xVisitor );

    bool IsNameTaken( const std::string& xName, int64_t lFor = 0 ); // his own isn't: the answer may have been lost
    std::string MakeToken( int64_t lProfile );

    Service_Server& m_xServer;
    Service_Store& m_xStore;
};
