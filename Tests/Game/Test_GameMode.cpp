/*
 * Checks the answers that the rules of the current game mode give: who is an opponent, who may
 * take what, what a profile changes, and which colours a player is shown. Each test sets the mode
 * and then asks static methods, mostly with team numbers. Mode, current mission and profile slots
 * are shared state behind those answers, so a call late in a test depends on the last ones set.
 */
#include "Game/Test_Records.h"
#include "Weapons/Tovak_Item_Type.h"

namespace
{
using Mode = Tovak_Game_Mode;
using GameMode = Test_Records;

constexpr Tovak_Game_Mode_Type SINGLE = TOVAK_GAME_MODE_SINGLE_PLAYER;
constexpr Tovak_Game_Mode_Type DEATHMATCH = TOVAK_GAME_MODE_DEATHMATCH;
constexpr Tovak_Game_Mode_Type TEAMS = TOVAK_GAME_MODE_TEAM_DEATHMATCH;
constexpr Tovak_Game_Mode_Type MANHUNT = TOVAK_GAME_MODE_MANHUNT;
constexpr Tovak_Game_Mode_Type ASSASSINATION = TOVAK_GAME_MODE_ASSASSINATION;
}

TEST_F( GameMode, AnswersAsSinglePlayerUntilItIsSet )
{
    EXPECT_EQ( Mode::GetGameModeType(), SINGLE );
    EXPECT_EQ( Mode::GetDifficultyOptions(), nullptr );
    // Two questions were asked but only one report is expected.
    EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( testing::HasSubstr( "Game Mode Not Set!!!" ) ) );

    // The cast makes a mode that no branch handles: it must count as not networked and be
    // reported.
    Mode::SetGameModeType( Tovak_Game_Mode_Type( 12 ) );
    EXPECT_FALSE( Mode::IsGameNetworked() );
    EXPECT_REPORT( "game mode not handled." );
}

TEST_F( GameMode, TakesOnlyTheSentModeFromAServer )
{
    SetMode( SINGLE );
    Tovak_Game_Mode_Data xSent( ASSASSINATION );
    xSent.m_iMission = 40;
    xSent.m_xAssassination.m_iEscapePoints = 1;
    xSent.m_axModes[TOVAK_MULTIPLAYER_TYPE_ASSASSINATION].m_iGrenades = 7;
    // The copy is taken between two groups of changes. Those above belong to the mode being sent
    // and must arrive; the two below belong to other modes and must be dropped.
    const Tovak_Game_Mode_Data xExpected = xSent;
    xSent.m_axModes[TOVAK_MULTIPLAYER_TYPE_DEATHMATCH].m_iGrenades = 7;
    xSent.m_xManhunt.m_iFirstRoleTeam = 0;

    Mode::ApplyServerSettings( xSent );
    EXPECT_EQ( Mode::GetGameOptions(), xExpected );
    // Settings that come from a server don't count as changes of his own.
    EXPECT_FALSE( Mode::GetSettingsChanges().m_bAnyChanged );
}

TEST_F( GameMode, KnowsWhoFightsWhom )
{
    // In TEAMS, 1 and 2 are on the same side and 3 is against them, while 0 fights nobody. In
    // DEATHMATCH even two players with the same number are opponents.
    const std::tuple<Tovak_Game_Mode_Type, int, int, bool> axCases[] = {
        { SINGLE, 1, 2, true },     { SINGLE, 1, 1, false }, { SINGLE, 0, 2, false },
        { DEATHMATCH, 2, 2, true }, { TEAMS, 2, 2, false },  { TEAMS, 1, 3, true },
        { TEAMS, 1, 2, false },     { TEAMS, 0, 3, false },  { MANHUNT, 3, 2, true },
    };
    for ( const auto& [eMode, iA, iB, bOpponents] : axCases )
    {
        SetMode( eMode );
        EXPECT_EQ( Mode::AreOpponents( iA, iB ), bOpponents ) << eMode << ": " << iA << ", " << iB;
    }
    // The mode is still MANHUNT from the last case. An unknown team has no opponents, and the
    // question is reported.
    EXPECT_FALSE( Mode::AreOpponents( 4, 2 ) );
    EXPECT_REPORT( "team not recognised." );
}

TEST_F( GameMode, KnowsWhoMayPickUpWhat )
{
    // Mode, own team, item, team of the item's owner, and the answer. Cases that differ in one
    // value show what decides: in TEAMS, team 2 may take a dogtag of team 3 but not one of its
    // own. Team 2 in MANHUNT may take the MP40 but not the Springfield, and for team 3 in
    // ASSASSINATION it is the other way round.
    const std::tuple<Tovak_Game_Mode_Type, int, Tovak_Item_Type, int, bool> axCases[] = {
        { SINGLE, 0, TOVAK_ITEM_MP40, 2, true },
        { SINGLE, 1, TOVAK_ITEM_NULL, 2, false },
        { DEATHMATCH, 1, TOVAK_ITEM_DOGTAG, 1, true },
        { DEATHMATCH, 2, TOVAK_ITEM_MP40, 1, false },
        { TEAMS, 2, TOVAK_ITEM_DOGTAG, 3, true },
        { TEAMS, 2, TOVAK_ITEM_DOGTAG, 2, false },
        { TEAMS, 2, TOVAK_ITEM_SPRINGFIELD, 2, true },
        { MANHUNT, 2, TOVAK_ITEM_SPRINGFIELD, 2, false },
        { MANHUNT, 2, TOVAK_ITEM_MP40, 2, true },
        { ASSASSINATION, 3, TOVAK_ITEM_MP40, 2, false },
        { ASSASSINATION, 3, TOVAK_ITEM_SPRINGFIELD, 2, true },
        { ASSASSINATION, 3, TOVAK_ITEM_DOGTAG, 3, false },
    };
    for ( const auto& [eMode, iTeam, eItem, iOwner, bAllowed] : axCases )
    {
        SetMode( eMode );
        EXPECT_EQ( Mode::IsInteractionAllowed( iTeam, eItem, iOwner ), bAllowed ) << eMode << ": " << iTeam << ", " << eItem;
    }
}

TEST_F( GameMode, TheProfileRulesLocalGamesOnly )
{
    SetMode( SINGLE );
    AddProfile( u"Ann" ).m_bAimHelp = false;
    // It is this profile's name that switches its cheats on. The reference is kept so that the
    // flags can be changed while the profile is in play.
    Tovak_ProfileData& xCheat = AddProfile( u"dornwik" );
    EXPECT_EQ( Mode::GetDamageScale(), 1.0f ); // nobody plays yet

    // Gives the first player the second profile, so the answers below come from the one with the
    // cheats and not from the one without aim help.
    Tovak_Game_Client::s_aiProfileSlots = { 1, 0 };
    Tovak_Mission_System::SetCurrentMissionId( 4 );
    EXPECT_EQ( Mode::GetDamageScale(), 0.0f );
    EXPECT_TRUE( Mode::IsCheatFlag2Active() && !Mode::IsCheatFlag1Active() && Mode::IsDifficultyBonusBlocked() );
    EXPECT_TRUE( Mode::IsAutoTargetingAllowed( 1000 ) );
    // 1000 is the last distance allowed.
    EXPECT_FALSE( Mode::IsAutoTargetingAllowed( 1001 ) );
    Tovak_Mission_System::SetCurrentMissionId( 7 );
    // The same distance is refused in another mission, so the mission has a say as well as the
    // profile.
    EXPECT_FALSE( Mode::IsAutoTargetingAllowed( 1000 ) );

    xCheat.m_uNameCheats = 0;
    EXPECT_FALSE( Mode::IsDifficultyBonusBlocked() );
    // Cheats used during the mission block the bonus by themselves, even with those of the name
    // gone.
    xCheat.m_bCheatsInMission = true;
    EXPECT_TRUE( Mode::IsDifficultyBonusBlocked() );

    // Sets the cheats of the name again. Without them, the network game below would have nothing
    // to ignore.
    xCheat.CheckNameFlags();
    SetMode( DEATHMATCH );
    // Mission 4 allowed auto-targeting in the single-player game, so a refusal now can only come
    // from the mode.
    Tovak_Mission_System::SetCurrentMissionId( 4 );
    EXPECT_EQ( Mode::GetDamageScale(), 0.5f );
    EXPECT_FALSE( Mode::AreCheatsActive() || Mode::IsDifficultyBonusBlocked() || Mode::IsAutoTargetingAllowed( 1000 ) );
}

TEST_F( GameMode, ColoursGiveAwayNoMoreThanTheRulesAllow )
{
    SetMode( TEAMS );
    // Colours have their alpha in the top byte, so this is a half transparent red. A plain 0 has
    // no alpha either and shows nothing.
    EXPECT_EQ( Mode::GetPlayerMarkerColour( 3, false, true, false, false ), 0x80C00000 );
    EXPECT_EQ( Mode::GetPlayerMarkerColour( 2, true, false, false, false ), 0u );
    EXPECT_EQ( Mode::GetPlayerMarkerColour( 3, false, false, true, true ), 0u );
    EXPECT_EQ( Mode::GetPickupMarkerColour( 2, TOVAK_ITEM_DOGTAG, false, true, false, false ), 0xFF00FF00 );
    EXPECT_EQ( Mode::GetPickupMarkerColour( 2, TOVAK_ITEM_NULL, true, true, false, false ), 0u );
    EXPECT_EQ( Mode::GetPickupMarkerColour( 2, TOVAK_ITEM_MP40, false, false, false, false ), 0u );
    EXPECT_EQ( Mode::GetTeamColour( 3, true ), 0xFFFF8080 );
    EXPECT_EQ( Mode::GetMapAreaColour( 2, TOVAK_MAP_AREA_MARKED ), 0u );

    SetMode( DEATHMATCH );
    EXPECT_EQ( Mode::GetPlayerMarkerColour( 1, true, false, false, true ), 0xFFFFFFFF );
    // Only the colour is compared here; the mask leaves the alpha open.
    EXPECT_EQ( Mode::GetPickupMarkerColour( 1, TOVAK_ITEM_NULL, false, false, false, true ) & 0xFFFFFF, 0xFFFF00u );
    // A count of 1000 lives is shown as dashes and not as a number.
    EXPECT_EQ( std::u16string( Mode::GetLivesText( 1000 ) ), u"---" );

    SetMode( ASSASSINATION );
    // Team 3 loses its colour here when the flag is set, though in TEAMS the same question gave
    // 0xFFFF8080.
    EXPECT_EQ( Mode::GetTeamColour( 3, true ), 0u );
    EXPECT_EQ( Mode::GetTeamColour( 3, false ), 0xFFFF8080 );
    EXPECT_EQ( Mode::GetScoreRowColour( 3, true ), 0xA0FF8080 );
    // The area is marked for team 2 and not for team 3, so each side sees only the part that
    // concerns it.
    EXPECT_EQ( Mode::GetMapAreaColour( 2, TOVAK_MAP_AREA_NO_BODYGUARDS ), 0xB0800000 );
    EXPECT_EQ( Mode::GetMapAreaColour( 3, TOVAK_MAP_AREA_NO_BODYGUARDS ), 0u );
}
