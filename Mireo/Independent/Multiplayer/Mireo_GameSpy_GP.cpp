/*
 * Talks to the account service: each operation sends a JSON question over one link, and the
 * results land in one shared state that the getters read. Answers carry no mark of their question,
 * so Presence_Ask queues the kind of each one and Update pairs every answer with the oldest kind
 * waiting. Initialise has to come first, and Update must be called again and again, or nothing is
 * received. A login or a new profile supplies the token that later questions send along. When the
 * link fails, all waiting questions are answered with an error.
 */
#include "Multiplayer/Mireo_GameSpy_GP.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "Network/Mireo_NetLink.h"
#include "Service/Service_Protocol.h"

#include <deque>
#include <optional>

using Json = Mireo_NetLink::Json;

namespace
{
struct Presence_State
{
    std::deque<Mireo_GameSpy_GP::Operation> m_aeRequests; // answered in this order
    // Keeps the latest failure; a later success does not clear it, only Initialise or Shutdown
    // does.
    Mireo_GameSpy_GP_Code m_eError = MIREO_GSGP_OK;
    bool m_bProfileCreated = false;
    bool m_bUniqueNickname = false;
    int m_iProfile = Mireo_GameSpy_GP::NO_PROFILE;
    std::string m_xToken;
    // Empty until an answer has come, which is how the getters tell no answer from an answer.
    std::optional<Mireo_GameSpy_GP::ProfileInfo> m_xInfo;
    std::optional<std::vector<std::u16string>> m_axSuggestions;
};

Presence_State s_xPresence;
std::unique_ptr<Mireo_NetLink> s_pxPresenceLink;

template <size_t uSize> std::string Presence_Narrow( const Mireo_UnicodeChar* wszText )
{
    // The array has the size of the field the text is meant for. Format must leave it terminated,
    // as the string is made from the bare pointer.
    std::array<char, uSize> acText;
    Mireo_String::Format( acText, "%S", wszText );
    return acText.data();
}

const char* Presence_GetErrorText( int iCode )
{
    switch ( iCode )
    {
    case MIREO_GSGP_PUT_OFF: return "Put off";
    case MIREO_GSGP_LOGIN_FAILED: return "Login failed";
    case MIREO_GSGP_PROFILE_EXISTS: return "Profile already exists";
    case MIREO_GSGP_PASSWORD_WRONG: return "Invalid password";
    case MIREO_GSGP_UNIQUE_NICKNAME_INVALID: return "Uniquenick invalid";
    case MIREO_GSGP_UNIQUE_NICKNAME_TAKEN: return "Uniquenick in use";
    default: return "Unhandled error";
    }
}

void Presence_Ask( Mireo_GameSpy_GP::Operation eOperation, const char* szPath, const Json& xQuestion )
{
    // Without this the link would be null. A refused question is not queued either, so IsPending
    // stays false for it.
    if ( !MIREO_VERIFY( Mireo_GameSpy_GP::s_bInitialised, "Mireo_GameSpy_GP not initialised" ) )
        return;
    s_pxPresenceLink->Ask( szPath, xQuestion );
    // One entry for each question sent, in the same order; a question sent without one would shift
    // every later answer to the wrong operation.
    s_xPresence.m_aeRequests.push_back( eOperation );
}

Json Presence_MakeCredentials( const Mireo_UnicodeChar* wszNickname, const Mireo_UnicodeChar* wszEmail,
                               const Mireo_UnicodeChar* wszPassword )
{
    return { { "nickname", Presence_Narrow<Mireo_GameSpy_GP::NICKNAME_SIZE>( wszNickname ) },
             { "email", Presence_Narrow<Mireo_GameSpy_GP::EMAIL_SIZE>( wszEmail ) },
             { "password", Presence_Narrow<Mireo_GameSpy_GP::PASSWORD_SIZE>( wszPassword ) } };
}

// ---- Answers ----

bool Presence_TakeLogin( const Json& xAnswer )
{
    s_xPresence.m_iProfile = Service_Json::GetNumber( xAnswer, "profile", Mireo_GameSpy_GP::NO_PROFILE );
    s_xPresence.m_xToken = Service_Json::GetText( xAnswer, "token" );
    s_xPresence.m_bUniqueNickname = !Service_Json::GetText( xAnswer, "unique" ).empty();
    // An answer without a profile number counts as a failed login, even if its code says done.
    return s_xPresence.m_iProfile != Mireo_GameSpy_GP::NO_PROFILE;
}

void Presence_TakeSuggestions( const Json& xAnswer )
{
    // Replaces any older list at once, so even a failed answer leaves an empty list rather than
    // none, and the caller can stop waiting.
    std::vector<std::u16string>& axNames = s_xPresence.m_axSuggestions.emplace();
    for ( const Json& xName : Service_Json::GetList( xAnswer, "names" ) )
    {
        // Entries that are not text are passed over, as is everything after MAX_SUGGESTIONS names.
        if ( !xName.is_string() || axNames.size() == Mireo_GameSpy_GP::MAX_SUGGESTIONS )
            continue;
        std::array<Mireo_UnicodeChar, Mireo_GameSpy_GP::NICKNAME_SIZE> awcName;
        Mireo_String::Format( awcName, u"%S", xName.get<std::string>() );
        axNames.emplace_back( awcName.data() );
    }
}

void Presence_TakeAnswer( Mireo_GameSpy_GP::Operation eOperation, const Json& xAnswer )
{
    // An answer without a code counts as a failed login.
    const int iCode = Service_Json::GetNumber( xAnswer, "code", Service_Protocol::LOGIN_FAILED );
    bool bDone = iCode == Service_Protocol::DONE;
    switch ( eOperation )
    {
    // Presence_TakeLogin runs only after a good code, so a login refused by its code leaves the
    // earlier profile and token alone.
    case Mireo_GameSpy_GP::LOGIN: bDone = bDone && Presence_TakeLogin( xAnswer ); break;
    case Mireo_GameSpy_GP::CREATE:
        bDone = bDone && Presence_TakeLogin( xAnswer );
        // One result settles both, because CreateProfile asks for the nickname as the unique name
        // too.
        s_xPresence.m_bProfileCreated = s_xPresence.m_bUniqueNickname = bDone;
        // Asked for straight away, with the token just received; the request joins the queue that
        // Update is working through.
        if ( bDone )
            Mireo_GameSpy_GP::RequestProfileInfo( s_xPresence.m_iProfile );
        break;
    case Mireo_GameSpy_GP::REGISTER_NICKNAME: s_xPresence.m_bUniqueNickname = bDone; break;
    // Suggestions and profile info return early and so never set the error code. A failed info
    // request shows as one that is no longer pending while GetProfileInfo still gives null.
    case Mireo_GameSpy_GP::SUGGEST_NICKNAMES: Presence_TakeSuggestions( xAnswer ); return;
    case Mireo_GameSpy_GP::PROFILE_INFO:
        if ( bDone )
            s_xPresence.m_xInfo = { Service_Json::GetText( xAnswer, "nickname" ), Service_Json::GetText( xAnswer, "unique" ),
                                    Service_Json::GetText( xAnswer, "email" ) };
        return;
    case Mireo_GameSpy_GP::ANY_OPERATION: break;
    }
    if ( bDone )
        return;
    // The code can say done and the login still fail for want of a profile number. Passing that
    // code on would make the failure look like a success, so MIREO_GSGP_LOGIN_FAILED takes its
    // place.
    s_xPresence.m_eError = Mireo_GameSpy_GP_Code( iCode != Service_Protocol::DONE ? iCode : MIREO_GSGP_LOGIN_FAILED );
    Mireo_DebugPrintf( "online account: %s (%d)\n", Presence_GetErrorText( s_xPresence.m_eError ), s_xPresence.m_eError );
}
}

// ---- Life ----

void Mireo_GameSpy_GP::Initialise()
{
    if ( !MIREO_VERIFY( !s_bInitialised, "Mireo_GameSpy_GP already initialised." ) )
        return;
    s_pxPresenceLink = std::make_unique<Mireo_NetLink>();
    s_xPresence = {};
    s_bInitialised = true;
}

void Mireo_GameSpy_GP::Shutdown()
{
    if ( !MIREO_VERIFY( s_bInitialised, "Mireo_GameSpy_GP not currently initialised so cannot shut down" ) )
        return;
    s_pxPresenceLink.reset();
    // Questions still waiting are forgotten here, without being answered by an error.
    s_xPresence = {};
    s_bInitialised = false;
}

void Mireo_GameSpy_GP::Restart()
{
    // Works in either state, and ends any login, since the profile and token are cleared.
    if ( s_bInitialised )
        Shutdown();
    Initialise();
}

void Mireo_GameSpy_GP::Update()
{
    // With no question waiting, the link is not driven at all.
    if ( !s_bInitialised || s_xPresence.m_aeRequests.empty() )
        return;

    s_pxPresenceLink->Think();
    while ( !s_xPresence.m_aeRequests.empty() )
    {
        const std::optional<Json> xAnswer = s_pxPresenceLink->Receive();
        if ( !xAnswer )
            break;
        const Operation eOperation = s_xPresence.m_aeRequests.front();
        // Removed before it is handled, because handling may add to the queue: with CREATE and
        // SUGGEST_NICKNAMES waiting, a successful creation leaves SUGGEST_NICKNAMES and then
        // PROFILE_INFO.
        s_xPresence.m_aeRequests.pop_front();
        Presence_TakeAnswer( eOperation, *xAnswer );
    }

    // The link has dropped them all.
    if ( s_pxPresenceLink->HasFailed() )
    {
        const Json xAnswer = { { "code", s_pxPresenceLink->IsPutOff() ? MIREO_GSGP_PUT_OFF : MIREO_GSGP_LOGIN_FAILED } };
        // The queue is emptied first and its old content walked through, so nothing is pending any
        // more while the failures are handled. A waiting login sets the error code, waiting
        // suggestions become an empty list.
        for ( const Operation eOperation : std::exchange( s_xPresence.m_aeRequests, {} ) )
            Presence_TakeAnswer( eOperation, xAnswer );
    }
}

// ---- Operations ----

void Mireo_GameSpy_GP::Login( const Mireo_UnicodeChar* wszNickname, const Mireo_UnicodeChar* wszEmail,
                              const Mireo_UnicodeChar* wszPassword )
{
    Presence_Ask( LOGIN, Service_Protocol::ACCOUNT_LOGIN, Presence_MakeCredentials( wszNickname, wszEmail, wszPassword ) );
}

void Mireo_GameSpy_GP::CreateProfile( const Mireo_UnicodeChar* wszNickname, const Mireo_UnicodeChar* wszEmail,
                                      const Mireo_UnicodeChar* wszPassword )
{
    Json xQuestion = Presence_MakeCredentials( wszNickname, wszEmail, wszPassword );
    // Copied after narrowing, so both names are the same to the letter.
    xQuestion["unique"] = xQuestion["nickname"];
    Presence_Ask( CREATE, Service_Protocol::ACCOUNT_CREATE, xQuestion );
}

void Mireo_GameSpy_GP::RegisterUniqueNick( const Mireo_UnicodeChar* wszNickname )
{
    // Uses the token of the last login, so that answer must have arrived before this is called.
    Presence_Ask( REGISTER_NICKNAME, Service_Protocol::ACCOUNT_UNIQUE,
                  { { "token", s_xPresence.m_xToken }, { "unique", Presence_Narrow<NICKNAME_SIZE>( wszNickname ) } } );
}

Mireo_GameSpy_GP_Code Mireo_GameSpy_GP::SuggestUniqueNicks( const Mireo_UnicodeChar* wszNickname )
{
    if ( IsPending( SUGGEST_NICKNAMES ) )
        return MIREO_GSGP_PENDING;
    if ( !wszNickname )
        return MIREO_GSGP_NO_NAME;
    // Until the new answer comes GetSuggestedNicks gives null, and a pointer it gave before is no
    // longer valid.
    s_xPresence.m_axSuggestions.reset();
    Presence_Ask( SUGGEST_NICKNAMES, Service_Protocol::ACCOUNT_SUGGEST,
                  { { "unique", Presence_Narrow<NICKNAME_SIZE>( wszNickname ) } } );
    return MIREO_GSGP_OK;
}

Mireo_GameSpy_GP_Code Mireo_GameSpy_GP::RequestProfileInfo( int iProfile )
{
    // Also true shortly after a profile was created, since that sends this request by itself.
    if ( IsPending( PROFILE_INFO ) )
        return MIREO_GSGP_PENDING;
    s_xPresence.m_xInfo.reset();
    Presence_Ask( PROFILE_INFO, Service_Protocol::ACCOUNT_PROFILE,
                  { { "profile", iProfile }, { "token", s_xPresence.m_xToken } } );
    return MIREO_GSGP_OK;
}

// ---- Answers ----

bool Mireo_GameSpy_GP::IsPending( unsigned int uOperations )
{
    // Operations are bits, so several can be asked about at once: LOGIN | CREATE is true while
    // either one waits.
    return std::ranges::any_of( s_xPresence.m_aeRequests, [=]( Operation eOperation ) { return eOperation & uOperations; } );
}

Mireo_GameSpy_GP_Code Mireo_GameSpy_GP::GetErrorCode()
{
    return s_xPresence.m_eError;
}

bool Mireo_GameSpy_GP::IsLoggedIn()
{
    return s_xPresence.m_iProfile != NO_PROFILE;
}

bool Mireo_GameSpy_GP::IsProfileCreated()
{
    return s_xPresence.m_bProfileCreated;
}

bool Mireo_GameSpy_GP::HasUniqueNickname()
{
    return s_xPresence.m_bUniqueNickname;
}

int Mireo_GameSpy_GP::GetCurrentProfileID()
{
    return s_xPresence.m_iProfile;
}

const std::string& Mireo_GameSpy_GP::GetToken()
{
    // Refers to the shared state itself, so the text changes with the next login and is emptied by
    // Shutdown.
    return s_xPresence.m_xToken;
}

const Mireo_GameSpy_GP::ProfileInfo* Mireo_GameSpy_GP::GetProfileInfo()
{
    // Points into the shared state: valid until the next RequestProfileInfo, Initialise or
    // Shutdown, so it should be fetched anew and not kept.
    return s_xPresence.m_xInfo ? &*s_xPresence.m_xInfo : nullptr;
}

const std::vector<std::u16string>* Mireo_GameSpy_GP::GetSuggestedNicks()
{
    return s_xPresence.m_axSuggestions ? &*s_xPresence.m_axSuggestions : nullptr;
}
