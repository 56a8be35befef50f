// A game's settings as the menus show them.

#include "Game/Tovak_Game_Options.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"

namespace
{
constexpr int TEXT_MODE_COOP_NETWORK = 142;
constexpr int TEXT_MODE_DEATHMATCH = 383;
constexpr int TEXT_MODE_TEAM_DEATHMATCH = 384;
constexpr int TEXT_MODE_MANHUNT = 1538;
constexpr int TEXT_MODE_ASSASSINATION = 1539;

// Shared by every text that Options_Print makes. The next such call overwrites it, so a caller
// must use or copy one text before asking for another; two pointers kept side by side would both
// show the later text.
Mireo_UnicodeChar s_wszOptionsText[80];

template <class... Args> const Mireo_UnicodeChar* Options_Print( const Mireo_UnicodeChar* wszFormat, Args... xArguments )
{
    Mireo_String::Format( s_wszOptionsText, wszFormat, xArguments... );
    return s_wszOptionsText;
}

// 3725 seconds give 3725 / 3600 = 1, 62 % 60 = 2 and 3725 % 60 = 5, thus 01:02:05. Hours aren't
// wrapped, so 100 hours print as 100:00:00.
const Mireo_UnicodeChar* Options_PrintTime( int iSeconds )
{
    return Options_Print( u"%02d:%02d:%02d", iSeconds / 3600, iSeconds / 60 % 60, iSeconds % 60 );
}
}

// Names just the network modes. Single player and split screen end in the default, which reports a
// failure and still returns a text that can be shown.
const Mireo_UnicodeChar* Tovak_Game_Options::GetGameModeTypeName( Tovak_Game_Mode_Type eMode )
{
    switch ( eMode )
    {
    case TOVAK_GAME_MODE_COOP_NETWORK: return Mireo_LocalisedText::GetText( TEXT_MODE_COOP_NETWORK );
    case TOVAK_GAME_MODE_DEATHMATCH: return Mireo_LocalisedText::GetText( TEXT_MODE_DEATHMATCH );
    case TOVAK_GAME_MODE_TEAM_DEATHMATCH: return Mireo_LocalisedText::GetText( TEXT_MODE_TEAM_DEATHMATCH );
    case TOVAK_GAME_MODE_MANHUNT: return Mireo_LocalisedText::GetText( TEXT_MODE_MANHUNT );
    case TOVAK_GAME_MODE_ASSASSINATION: return Mireo_LocalisedText::GetText( TEXT_MODE_ASSASSINATION );
    default: MIREO_FAIL( "invalid game mode type for multiplayer" ); return u"unknown";
    }
}

const Mireo_UnicodeChar* Tovak_Game_Options::GetMissionText( const Tovak_Game_Mode_Data& xGame )
{
    // Without a text page there is no name to fetch, so dashes are returned. They are a literal
    // and leave the shared buffer alone.
    if ( !MIREO_VERIFY( Tovak_Mission_System::FindTextPage(), "Unknown mission." ) )
        return u"--------";
    // The name is passed as an argument and not as the format, so a percent sign in it is printed
    // as it stands.
    return Options_Print( u"%s", Tovak_Mission_System::GetMissionNameText( xGame.m_iMission ) );
}

const Mireo_UnicodeChar* Tovak_Game_Options::GetTimeLimitText( const Tovak_Game_Mode_Data& xGame )
{
    // A limit of 0 comes out as 00:00:00; unlike the frag limit it has no dashes of its own.
    return Options_PrintTime( GetModeOptionsConst( xGame ).m_xLimits.m_uTimeLimit );
}

const Mireo_UnicodeChar* Tovak_Game_Options::GetFragLimitText( const Tovak_Game_Mode_Data& xGame )
{
    const int iLimit = GetModeOptionsConst( xGame ).m_xLimits.m_uFragLimit;
    return iLimit == 0 ? u"--" : Options_Print( u"%d", iLimit );
}

const Mireo_UnicodeChar* Tovak_Game_Options::GetTimeRemainingText()
{
    // The cast drops any fraction, so 59.9 seconds left show as 00:00:59.
    return Options_PrintTime( static_cast<int>( Tovak_Game_Client::GetTimeRemaining() ) );
}

const Mireo_UnicodeChar* Tovak_Game_Options::GetPlayersText( const Tovak_Game_Mode_Data& xGame )
{
    // The two numbers have different sources: the count is the client's present one, the maximum
    // comes from the settings passed in.
    return Options_Print( u"%d/%d", Tovak_Game_Client::GetNumberOfClients(), xGame.m_iMaxPlayers );
}

const Mireo_UnicodeChar* Tovak_Game_Options::GetNoAddressText()
{
    return u"---.---.---:-----";
}
