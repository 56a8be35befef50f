#include "Animation/Tovak_Animation.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Types.h"

#include <algorithm>

namespace
{
// What the HUD calls a character: ids of the localised text.
enum Animation_NameText
{
    Unnamed = -1,
    Unknown = 1,
    GermanSoldier = 62,
    RussianSoldier = 63,
    Mechanic = 64,
    Scientist = 65,
    Dravesk = 66,
    RussianCommander = 67,
    GermanElite = 68,
    GermanMarksman = 69,
    GermanOfficer = 70,
    SecretPolice = 71,
    RussianOfficer = 72,
    RussianMarksman = 73,
    Agent = 74,
    Resistance = 75,
    ThePlayer = 76,
    RussianElite = 77,
};

struct Animation_Character
{
    Tovak_Skin_Type m_eType;
    const char* m_szSkin;
    Tovak_Team m_eSide;
    Animation_NameText m_eName;
};

// clang-format off
constexpr Animation_Character s_axCharacters[] =
{
    { TOVAK_SKIN_NULL,               nullptr,              TOVAK_TEAM_NEUTRAL, Unnamed },
    { TOVAK_SKIN_RUSSIAN_SOLDIER1,   "russian_soldier1",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_PLAYER,             "player",             TOVAK_TEAM_PLAYER,  ThePlayer },
    { TOVAK_SKIN_GERMAN_SOLDIER1,    "german_soldier1",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER2,    "german_soldier2",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER2,   "russian_soldier2",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER3,   "russian_soldier3",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_AGENT1,             "agent1",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_SS_OSKEL1,          "ss_oskel1",          TOVAK_TEAM_GERMAN,  GermanElite },
    { TOVAK_SKIN_RUSSIAN_OFFICER1,   "russian_officer1",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OSKEL1,     "russian_oskel1",     TOVAK_TEAM_RUSSIAN, RussianMarksman },
    { TOVAK_SKIN_RUSSIAN_OSKEL2,     "russian_oskel2",     TOVAK_TEAM_RUSSIAN, RussianMarksman },
    { TOVAK_SKIN_DRAVESK,            "dravesk",            TOVAK_TEAM_GERMAN,  Dravesk },
    { TOVAK_SKIN_SCIENTIST1,         "scientist1",         TOVAK_TEAM_NEUTRAL, Scientist },
    { TOVAK_SKIN_SS_OSKEL2,          "ss_oskel2",          TOVAK_TEAM_GERMAN,  GermanElite },
    { TOVAK_SKIN_SS_OSKEL3,          "ss_oskel3",          TOVAK_TEAM_GERMAN,  GermanElite },
    { TOVAK_SKIN_WOUNDED,            "wounded",            TOVAK_TEAM_NEUTRAL, Unnamed },
    { TOVAK_SKIN_SCIENTIST2,         "scientist2",         TOVAK_TEAM_NEUTRAL, Scientist },
    { TOVAK_SKIN_MECHANIC1,          "mechanic1",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC2,          "mechanic2",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_RUSSIAN_SOLDIER4,   "russian_soldier4",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER5,   "russian_soldier5",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RESISTANCE1,        "resistance1",        TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_GERMAN_OSKEL1,      "german_oskel1",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL2,      "german_oskel2",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL3,      "german_oskel3",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL4,      "german_oskel4",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL5,      "german_oskel5",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL6,      "german_oskel6",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL7,      "german_oskel7",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL8,      "german_oskel8",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL9,      "german_oskel9",      TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_GERMAN_OSKEL10,     "german_oskel10",     TOVAK_TEAM_GERMAN,  GermanMarksman },
    { TOVAK_SKIN_RUSSIAN_SOLDIER6,   "russian_soldier6",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER7,   "russian_soldier7",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER8,   "russian_soldier8",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER9,   "russian_soldier9",   TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_SOLDIER10,  "russian_soldier10",  TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_RUSSIAN_OSKEL3,     "russian_oskel3",     TOVAK_TEAM_RUSSIAN, RussianMarksman },
    { TOVAK_SKIN_RUSSIAN_OSKEL4,     "russian_oskel4",     TOVAK_TEAM_RUSSIAN, RussianMarksman },
    { TOVAK_SKIN_RUSSIAN_OSKEL5,     "russian_oskel5",     TOVAK_TEAM_RUSSIAN, RussianMarksman },
    { TOVAK_SKIN_GERMAN_SOLDIER3,    "german_soldier3",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER4,    "german_soldier4",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER5,    "german_soldier5",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER6,    "german_soldier6",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER7,    "german_soldier7",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER8,    "german_soldier8",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER9,    "german_soldier9",    TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_SOLDIER10,   "german_soldier10",   TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_GERMAN_OFFICER1,    "german_officer1",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_MECHANIC3,          "mechanic3",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC4,          "mechanic4",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC5,          "mechanic5",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_GERMAN_OFFICER2,    "german_officer2",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER3,    "german_officer3",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER4,    "german_officer4",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER5,    "german_officer5",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER2,   "russian_officer2",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER3,   "russian_officer3",   TOVAK_TEAM_RUSSIAN, RussianCommander },
    { TOVAK_SKIN_RUSSIAN_OFFICER4,   "russian_officer4",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER5,   "russian_officer5",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_NKVD1,              "NKVD1",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD2,              "NKVD2",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD3,              "NKVD3",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD4,              "NKVD4",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD5,              "NKVD5",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_SCIENTIST3,         "scientist3",         TOVAK_TEAM_NEUTRAL, Scientist },
    { TOVAK_SKIN_SCIENTIST4,         "scientist4",         TOVAK_TEAM_NEUTRAL, Scientist },
    { TOVAK_SKIN_SCIENTIST5,         "scientist5",         TOVAK_TEAM_NEUTRAL, Scientist },
    { TOVAK_SKIN_NKVD6,              "NKVD6",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD7,              "NKVD7",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD8,              "NKVD8",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD9,              "NKVD9",              TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD10,             "NKVD10",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_RESISTANCE2,        "resistance2",        TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_RESISTANCE3,        "resistance3",        TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_RESISTANCE4,        "resistance4",        TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_RESISTANCE5,        "resistance5",        TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_MECHANIC6,          "mechanic6",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC7,          "mechanic7",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC8,          "mechanic8",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC9,          "mechanic9",          TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_MECHANIC10,         "mechanic10",         TOVAK_TEAM_NEUTRAL, Mechanic },
    { TOVAK_SKIN_SS_OSKEL4,          "ss_oskel4",          TOVAK_TEAM_GERMAN,  GermanElite },
    { TOVAK_SKIN_SS_OSKEL5,          "ss_oskel5",          TOVAK_TEAM_GERMAN,  GermanElite },
    { TOVAK_SKIN_RUSSIAN_OFFICER6,   "russian_officer6",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER7,   "russian_officer7",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER8,   "russian_officer8",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER9,   "russian_officer9",   TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_RUSSIAN_OFFICER10,  "russian_officer10",  TOVAK_TEAM_RUSSIAN, RussianOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER6,    "german_officer6",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER7,    "german_officer7",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER8,    "german_officer8",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER9,    "german_officer9",    TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_GERMAN_OFFICER10,   "german_officer10",   TOVAK_TEAM_GERMAN,  GermanOfficer },
    { TOVAK_SKIN_RUSSIAN_VANTAR1,    "russian_vantar1",    TOVAK_TEAM_RUSSIAN, RussianElite },
    { TOVAK_SKIN_RUSSIAN_VANTAR2,    "russian_vantar2",    TOVAK_TEAM_RUSSIAN, RussianElite },
    { TOVAK_SKIN_RUSSIAN_VANTAR3,    "russian_vantar3",    TOVAK_TEAM_RUSSIAN, RussianElite },
    { TOVAK_SKIN_RUSSIAN_VANTAR4,    "russian_vantar4",    TOVAK_TEAM_RUSSIAN, RussianElite },
    { TOVAK_SKIN_RUSSIAN_VANTAR5,    "russian_vantar5",    TOVAK_TEAM_RUSSIAN, RussianElite },
    { TOVAK_SKIN_AGENT2,             "agent2",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT3,             "agent3",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT4,             "agent4",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT5,             "agent5",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT6,             "agent6",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT7,             "agent7",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT8,             "agent8",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT9,             "agent9",             TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_AGENT10,            "agent10",            TOVAK_TEAM_PLAYER,  Agent },
    { TOVAK_SKIN_NKVD11,             "NKVD11",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD12,             "NKVD12",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD13,             "NKVD13",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD14,             "NKVD14",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD15,             "NKVD15",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD16,             "NKVD16",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD17,             "NKVD17",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD18,             "NKVD18",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD19,             "NKVD19",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_NKVD20,             "NKVD20",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_PLAYER2,            "player2",            TOVAK_TEAM_PLAYER,  ThePlayer },
    { TOVAK_SKIN_WOUNDRESIST,        "woundresist",        TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_1ARESISTANCE4,      "1aresistance4",      TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_1ARESISTANCE5,      "1aresistance5",      TOVAK_TEAM_PLAYER,  Resistance },
    { TOVAK_SKIN_1ANKVD,             "1aNKVD",             TOVAK_TEAM_RUSSIAN, SecretPolice },
    { TOVAK_SKIN_GTANKCREW,          "GTankCrew",          TOVAK_TEAM_GERMAN,  GermanSoldier },
    { TOVAK_SKIN_RTANKCREW,          "RTankCrew",          TOVAK_TEAM_RUSSIAN, RussianSoldier },
    { TOVAK_SKIN_PILOT,              "pilot",              TOVAK_TEAM_NEUTRAL, Unknown },
};
// clang-format on
static_assert( std::size( s_axCharacters ) == TOVAK_NUM_SKIN_TYPES );
static_assert( std::ranges::all_of( s_axCharacters, []( const auto& xRow ) { return &xRow - s_axCharacters == xRow.m_eType; } ) );

const Animation_Character& Animation_GetCharacter( int iSkinType )
{
    return s_axCharacters[iSkinType > TOVAK_SKIN_NULL && iSkinType < TOVAK_NUM_SKIN_TYPES ? iSkinType : TOVAK_SKIN_NULL];
}
}

const char* Tovak_Animation::GetCharacterSkinName( int iSkinType )
{
    const char* szSkin = Animation_GetCharacter( iSkinType ).m_szSkin;
    MIREO_ASSERT( szSkin, "Invalid character type" );
    return szSkin;
}

int Tovak_Animation::GetCharacterTypeSide( int iSkinType )
{
    return Animation_GetCharacter( iSkinType ).m_eSide;
}

int Tovak_Animation::GetCharacterNameTextId( int iSkinType )
{
    const Animation_NameText eName = Animation_GetCharacter( iSkinType ).m_eName;
    return MIREO_VERIFY( eName != Unnamed, "Unhandled skin type. Update this switch" ) ? eName : Unknown;
}
