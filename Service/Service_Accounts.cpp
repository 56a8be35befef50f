#include "Service/Service_Accounts.h"

#include "Service/Service_Protocol.h"
#include "Service/Service_Secret.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>
#include <ctime>
#include <stdexcept>

namespace
{
constexpr size_t ACCOUNT_MIN_NAME = 3, ACCOUNT_MAX_EMAIL = 50, ACCOUNT_MAX_PASSWORD = 64;
constexpr size_t ACCOUNT_MAX_SUGGESTIONS = 10;
constexpr int ACCOUNT_PASSWORDS_PER_MINUTE = 60; // of one address, right or wrong: each is work
constexpr int64_t ACCOUNT_TOKEN_LIFETIME_S = 7 * 24 * 60 * 60;

constexpr size_t ACCOUNT_SALT_SIZE = 16, ACCOUNT_HASH_SIZE = 32, ACCOUNT_TOKEN_SIZE = 32; // bytes

constexpr const char* s_aszAccountTables[] = {
    "CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY, email TEXT NOT NULL UNIQUE COLLATE NOCASE, salt TEXT NOT NULL, "
    "hash TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS profile (id INTEGER PRIMARY KEY, account INTEGER NOT NULL, nickname TEXT NOT NULL COLLATE "
    "NOCASE, "
    "name TEXT UNIQUE COLLATE NOCASE, UNIQUE (account, nickname))",
    "CREATE TABLE IF NOT EXISTS token (hash TEXT PRIMARY KEY, profile INTEGER NOT NULL, expires INTEGER NOT NULL)",
    "CREATE INDEX IF NOT EXISTS token_expires ON token (expires)", // each log-in looks for old ones
};

// It takes a tenth of a second and 32 MB, which is what makes guessing slow.
std::string Account_HashPassword( const std::string& xPassword, const std::string& xSalt )
{
    constexpr uint64_t COST = 32768, BLOCK_SIZE = 8, PARALLEL = 1, MAX_MEMORY = 64 << 20;
    std::string xHash( ACCOUNT_HASH_SIZE, 0 );
    if ( EVP_PBE_scrypt( xPassword.data(), xPassword.size(), reinterpret_cast<const unsigned char*>( xSalt.data() ), xSalt.size(),
                         COST, BLOCK_SIZE, PARALLEL, MAX_MEMORY, reinterpret_cast<unsigned char*>( xHash.data() ),
                         xHash.size() ) != 1 )
        throw std::runtime_error( "can't hash a password" );
    return Service_Secret::WriteHex( xHash );
}

// A token is random enough for a quick one.
std::string Account_HashToken( const std::string& xToken )
{
    std::string xHash( ACCOUNT_HASH_SIZE, 0 );
    if ( EVP_Digest( xToken.data(), xToken.size(), reinterpret_cast<unsigned char*>( xHash.data() ), nullptr, EVP_sha256(),
                     nullptr ) != 1 )
        throw std::runtime_error( "can't hash a token" );
    return Service_Secret::WriteHex( xHash );
}

bool Account_AreEqual( const std::string& xA, const std::string& xB )
{
    return xA.size() == xB.size() && CRYPTO_memcmp( xA.data(), xB.data(), xA.size() ) == 0; // takes as long for any two
}

bool Account_IsNameCharacter( char c )
{
    return ( c >= 'a' && c <= 'z' ) || ( c >= 'A' && c <= 'Z' ) || ( c >= '0' && c <= '9' ) || c == '-' || c == '_';
}

bool Account_IsName( const std::string& xName )
{
    return xName.size() >= ACCOUNT_MIN_NAME && xName.size() <= Service_Protocol::MAX_NAME &&
           std::ranges::all_of( xName, Account_IsNameCharacter );
}
}

// Somebody with an address and a password, while these are looked at.
struct Service_Accounts::Visitor
{
    std::string GetText( const char* szName ) const { return Service_Json::GetText( m_pxCall->GetQuestion(), szName ); }
    void Answer( int iCode ) const { m_pxCall->AnswerCode( iCode ); }

    Service_Server::Call m_pxCall;
    int64_t m_lAccount = 0; // 0: the address is new
    std::string m_xSalt, m_xHash;
    bool m_bPasswordRight = false;
};

Service_Accounts::Service_Accounts( Service_Server& xServer ) : m_xServer( xServer ), m_xStore( xServer.GetStore() )
{
    for ( const char* szTable : s_aszAccountTables )
        m_xStore.Run( szTable );

    using namespace Service_Protocol;
    xServer.Serve( ACCOUNT_CREATE, [this]( const auto& pxCall ) { Create( pxCall ); } );
    xServer.Serve( ACCOUNT_LOGIN, [this]( const auto& pxCall ) { Login( pxCall ); } );
    xServer.Serve( ACCOUNT_UNIQUE, [this]( const auto& pxCall ) { SetUniqueName( *pxCall ); } );
    xServer.Serve( ACCOUNT_SUGGEST, [this]( const auto& pxCall ) { SuggestNames( *pxCall ); } );
    xServer.Serve( ACCOUNT_PROFILE, [this]( const auto& pxCall ) { Describe( *pxCall ); } );
}

// ---- With a password ----

void Service_Accounts::Create( const Service_Server::Call& pxCall )
{
    const auto& xQuestion = pxCall->GetQuestion();
    const std::string xEmail = Service_Json::GetText( xQuestion, "email" );
    if ( xEmail.size() > ACCOUNT_MAX_EMAIL || xEmail.find( '@' ) == std::string::npos )
        return pxCall->AnswerCode( Service_Protocol::LOGIN_FAILED );
    if ( Service_Json::GetText( xQuestion, "password" ).empty() )
        return pxCall->AnswerCode( Service_Protocol::PASSWORD_WRONG );
    if ( !Account_IsName( Service_Json::GetText( xQuestion, "unique" ) ) ||
         !Account_IsName( Service_Json::GetText( xQuestion, "nickname" ) ) )
        return pxCall->AnswerCode( Service_Protocol::UNIQUE_INVALID );
    CheckPassword( pxCall, &Service_Accounts::FinishCreate );
}

void Service_Accounts::Login( const Service_Server::Call& pxCall )
{
    CheckPassword( pxCall, &Service_Accounts::FinishLogin );
}

void Service_Accounts::CheckPassword( const Service_Server::Call& pxCall, void ( Service_Accounts::*pfnThen )( const Visitor& ) )
{
    if ( !MayGuess( *pxCall ) || !m_xServer.MayTry( pxCall->GetCaller(), "password", ACCOUNT_PASSWORDS_PER_MINUTE ) )
        return pxCall->Refuse( Service_Call::TOO_MUCH );

    const auto pxVisitor = std::make_shared<Visitor>();
    pxVisitor->m_pxCall = pxCall;
    std::string xPassword = pxVisitor->GetText( "password" );
    if ( xPassword.size() > ACCOUNT_MAX_PASSWORD )
        return pxCall->Refuse( Service_Call::MAKES_NO_SENSE );
    const auto axFound = m_xStore.Run( "SELECT id, salt, hash FROM account WHERE email = ?", { pxVisitor->GetText( "email" ) } );
    if ( !axFound.empty() )
    {
        pxVisitor->m_lAccount = axFound.front().GetNumber( 0 );
        pxVisitor->m_xSalt = axFound.front().GetText( 1 );
    }
    else
    {
        pxVisitor->m_xSalt = Service_Secret::Make( ACCOUNT_SALT_SIZE ); // an unknown address must take as long as a known one
    }
    const std::string xStored = axFound.empty() ? std::string() : axFound.front().GetText( 2 );

    const auto fnWork = [pxVisitor, xPassword, xStored] {
        pxVisitor->m_xHash = Account_HashPassword( xPassword, pxVisitor->m_xSalt );
        pxVisitor->m_bPasswordRight = Account_AreEqual( pxVisitor->m_xHash, xStored );
    };
    const auto fnThen = [this, pxVisitor, pfnThen] {
        if ( MayGuess( *pxVisitor->m_pxCall ) ) // again, for many guesses may have been under way together
            ( this->*pfnThen )( *pxVisitor );
        else
            pxVisitor->m_pxCall->Refuse( Service_Call::TOO_MUCH );
    };
    if ( !m_xServer.WorkAside( fnWork, fnThen ) )
        pxCall->Refuse( Service_Call::TOO_BUSY );
}

bool Service_Accounts::MayGuess( const Service_Call& xCall )
{
    return m_xServer.HasTries( xCall.GetCaller(), "wrong password", Service_Protocol::WRONG_PASSWORDS_PER_MINUTE );
}

void Service_Accounts::AnswerWrong( const Visitor& xVisitor, int iCode )
{
    m_xServer.MayTry( xVisitor.m_pxCall->GetCaller(), "wrong password", Service_Protocol::WRONG_PASSWORDS_PER_MINUTE );
    xVisitor.Answer( iCode );
}

// Somebody who has an account gets a further profile.
void Service_Accounts::FinishCreate( const Visitor& xVisitor )
{
    const std::string xEmail = xVisitor.GetText( "email" ), xNickname = xVisitor.GetText( "nickname" );
    int64_t lAccount = xVisitor.m_lAccount;
    if ( lAccount != 0 && !xVisitor.m_bPasswordRight )
        return AnswerWrong( xVisitor, Service_Protocol::PASSWORD_WRONG );
    if ( lAccount == 0 && !m_xStore.Run( "SELECT id FROM account WHERE email = ?", { xEmail } ).empty() )
        return xVisitor.Answer( Service_Protocol::PROFILE_EXISTS ); // made while this one was worked on
    if ( !m_xStore.Run( "SELECT id FROM profile WHERE account = ? AND nickname = ?", { lAccount, xNickname } ).empty() )
        return xVisitor.Answer( Service_Protocol::PROFILE_EXISTS );
    if ( IsNameTaken( xVisitor.GetText( "unique" ) ) )
        return xVisitor.Answer( Service_Protocol::UNIQUE_TAKEN );

    if ( lAccount == 0 )
    {
        m_xStore.Run( "INSERT INTO account (email, salt, hash) VALUES (?, ?, ?)",
                      { xEmail, xVisitor.m_xSalt, xVisitor.m_xHash } );
        lAccount = m_xStore.GetLastId();
    }
    m_xStore.Run( "INSERT INTO profile (account, nickname, name) VALUES (?, ?, ?)",
                  { lAccount, xNickname, xVisitor.GetText( "unique" ) } );
    const int64_t lProfile = m_xStore.GetLastId();
    xVisitor.m_pxCall->Answer(
        { { "code", Service_Protocol::DONE }, { "profile", lProfile }, { "token", MakeToken( lProfile ) } } );
}

void Service_Accounts::FinishLogin( const Visitor& xVisitor )
{
    const auto axFound = m_xStore.Run( "SELECT id, name FROM profile WHERE account = ? AND nickname = ?",
                                       { xVisitor.m_lAccount, xVisitor.GetText( "nickname" ) } );
    if ( !xVisitor.m_bPasswordRight || axFound.empty() )
        return AnswerWrong( xVisitor, Service_Protocol::LOGIN_FAILED );
    const int64_t lProfile = axFound.front().GetNumber( 0 );
    xVisitor.m_pxCall->Answer( { { "code", Service_Protocol::DONE },
                                 { "profile", lProfile },
                                 { "unique", axFound.front().GetText( 1 ) },
                                 { "token", MakeToken( lProfile ) } } );
}

// ---- With a token, or nothing ----

void Service_Accounts::SetUniqueName( Service_Call& xCall )
{
    const std::optional<int64_t> lProfile = FindProfileByToken( Service_Json::GetText( xCall.GetQuestion(), "token" ) );
    const std::string xName = Service_Json::GetText( xCall.GetQuestion(), "unique" );
    if ( !lProfile )
        return xCall.Refuse( Service_Call::FALSE_TOKEN );
    if ( !Account_IsName( xName ) )
        return xCall.AnswerCode( Service_Protocol::UNIQUE_INVALID );
    if ( IsNameTaken( xName, *lProfile ) )
        return xCall.AnswerCode( Service_Protocol::UNIQUE_TAKEN );
    m_xStore.Run( "UPDATE profile SET name = ? WHERE id = ?", { xName, *lProfile } );
    xCall.AnswerCode( Service_Protocol::DONE );
}

void Service_Accounts::SuggestNames( Service_Call& xCall )
{
    std::string xStem = Service_Json::GetText( xCall.GetQuestion(), "unique" );
    std::erase_if( xStem, []( char c ) { return !Account_IsNameCharacter( c ); } );
    if ( xStem.size() < ACCOUNT_MIN_NAME )
        xStem += "Player";
    xStem.resize( std::min<size_t>( xStem.size(), Service_Protocol::MAX_NAME - 4 ) );

    // Small numbers first; where those are long taken, larger ones will do.
    Service_Json::Json axNames = Service_Json::Json::array();
    for ( int iTry = 0, iNumber = 1; iTry < 40 && axNames.size() < ACCOUNT_MAX_SUGGESTIONS; ++iTry )
    {
        const std::string xName = iTry == 0 ? xStem : xStem + std::to_string( iNumber );
        iNumber += iTry < 12 ? 1 : 317;
        if ( !IsNameTaken( xName ) )
            axNames.push_back( xName );
    }
    xCall.Answer( { { "code", Service_Protocol::DONE }, { "names", axNames } } );
}

void Service_Accounts::Describe( Service_Call& xCall )
{
    const int64_t lProfile = Service_Json::GetNumber( xCall.GetQuestion(), "profile", -1 );
    const auto axFound = m_xStore.Run( "SELECT nickname, name, email FROM profile JOIN account ON account.id = profile.account "
                                       "WHERE profile.id = ?",
                                       { lProfile } );
    if ( axFound.empty() )
        return xCall.AnswerCode( Service_Protocol::REFUSED );

    Service_Json::Json xAnswer = { { "code", Service_Protocol::DONE },
                                   { "nickname", axFound.front().GetText( 0 ) },
                                   { "unique", axFound.front().GetText( 1 ) } };
    if ( FindProfileByToken( Service_Json::GetText( xCall.GetQuestion(), "token" ) ) == lProfile )
        xAnswer["email"] = axFound.front().GetText( 2 );
    xCall.Answer( xAnswer );
}

// ---- Tokens and names ----

std::optional<int64_t> Service_Accounts::FindProfileByToken( const std::string& xToken )
{
    const auto axFound = m_xStore.Run( "SELECT profile FROM token WHERE hash = ? AND expires > ?",
                                       { Account_HashToken( xToken ), int64_t( std::time( nullptr ) ) } );
    return axFound.empty() ? std::nullopt : std::optional( axFound.front().GetNumber( 0 ) );
}

std::string Service_Accounts::MakeToken( int64_t lProfile )
{
    const int64_t lNow = std::time( nullptr );
    const std::string xToken = Service_Secret::Make( ACCOUNT_TOKEN_SIZE );
    m_xStore.Run( "DELETE FROM token WHERE expires <= ?", { lNow } );
    m_xStore.Run( "INSERT INTO token (hash, profile, expires) VALUES (?, ?, ?)",
                  { Account_HashToken( xToken ), lProfile, lNow + ACCOUNT_TOKEN_LIFETIME_S } );
    return xToken;
}

bool Service_Accounts::IsNameTaken( const std::string& xName, int64_t lFor )
{
    return !m_xStore.Run( "SELECT id FROM profile WHERE name = ? AND id <> ?", { xName, lFor } ).empty();
}
