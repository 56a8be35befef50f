#pragma once

// The player's account with the online service: logging in, making one, and what belongs to it. Start an operation, call Update
// every frame, and look at IsPending; then the answers below hold. Each operation is under way at most once, and ends within ten
// seconds, with MIREO_GSGP_LOGIN_FAILED if the service is silent. The password is sent and forgotten: what remains of a log-in is
// a token, for the statistics. Main thread only.

#include "Core/Mireo_Types.h"

#include <span>
#include <string>
#include <vector>

enum Mireo_GameSpy_GP_Code : int
{
    MIREO_GSGP_OK = 0,
    MIREO_GSGP_NO_NAME = 2,
    MIREO_GSGP_PENDING = 5, // it is under way already
    MIREO_GSGP_PUT_OFF = 6, // another try may work in a minute

    MIREO_GSGP_NICKNAME_UNKNOWN = 258,
    MIREO_GSGP_EMAIL_UNKNOWN = 259,
    MIREO_GSGP_PASSWORD_UNKNOWN = 260,
    MIREO_GSGP_LOGIN_FAILED = 263,
    MIREO_GSGP_PROFILE_EXISTS = 513,
    MIREO_GSGP_PASSWORD_WRONG = 514, // of an account that exists
    MIREO_GSGP_UNIQUE_NICKNAME_INVALID = 515,
    MIREO_GSGP_UNIQUE_NICKNAME_TAKEN = 516
};

class Mireo_GameSpy_GP
{
public:
    static constexpr int NO_PROFILE = -1;
    static constexpr size_t NICKNAME_SIZE = 31, EMAIL_SIZE = 51, PASSWORD_SIZE = 31; // terminators included
    static constexpr size_t MAX_SUGGESTIONS = 10;

    enum Operation : unsigned int
    {
        LOGIN = 1 << 0,
        CREATE = 1 << 1,
        REGISTER_NICKNAME = 1 << 2,
        SUGGEST_NICKNAMES = 1 << 3,
        PROFILE_INFO = 1 << 4,
        ANY_OPERATION = ~0u
    };

    struct ProfileInfo
    {
        std::string m_xNickname, m_xUniqueNickname, m_xEmail;
    };

    // ---- Life. Nobody is logged in after any of them. ----

    static void Initialise();
    static void Shutdown();
    static void Restart(); // whether or not it was initialised

    static void Update();

    // ---- Operations ----

    static void Login( const Mireo_UnicodeChar* wszNickname, const Mireo_UnicodeChar* wszEmail,
                       const Mireo_UnicodeChar* wszPassword );
    static void CreateProfile( const Mireo_UnicodeChar* wszNickname, const Mireo_UnicodeChar* wszEmail,
                               const Mireo_UnicodeChar* wszPassword ); // also logs in; the nickname is to be the unique one too
    static void RegisterUniqueNick( const Mireo_UnicodeChar* wszNickname );
    static Mireo_GameSpy_GP_Code SuggestUniqueNicks( const Mireo_UnicodeChar* wszNickname );
    static Mireo_GameSpy_GP_Code RequestProfileInfo( int iProfile );

    // ---- Answers ----

    static bool IsPending( unsigned int uOperations = ANY_OPERATION );
    static Mireo_GameSpy_GP_Code GetErrorCode(); // of the last operation that failed
    static bool IsLoggedIn();
    static bool IsProfileCreated();
    static bool HasUniqueNickname();
    static int GetCurrentProfileID(); // NO_PROFILE when nobody is logged in
    static const std::string& GetToken();
    static const ProfileInfo* GetProfileInfo();                    // null until it has come
    static const std::vector<std::u16string>* GetSuggestedNicks(); // likewise

    static inline bool s_bInitialised = false;
};
