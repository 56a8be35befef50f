// Which animation a human, an attachable or a vehicle plays.

#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Game/Tovak_Game_Types.h"
#include "Support/Test_Support.h"
#include "Weapons/Tovak_Item_Type.h"

#include <set>

using Table = Tovak_Animation_Table;
using Vehicle = Tovak_Animation_Vehicle;
using testing::ElementsAre;

namespace
{
constexpr int STAND = TOVAK_HUMAN_POSTURE_STAND, CROUCH = TOVAK_HUMAN_POSTURE_CROUCH, PRONE = TOVAK_HUMAN_POSTURE_PRONE;
constexpr uint32_t LEFT = TOVAK_ANIMFLAG_LEFT, RIGHT = TOVAK_ANIMFLAG_RIGHT, FORWARD = TOVAK_ANIMFLAG_FORWARD,
                   BACK = TOVAK_ANIMFLAG_BACK;
constexpr uint32_t IN = TOVAK_ANIMFLAG_IN, OUT = TOVAK_ANIMFLAG_OUT, SECONDARY = TOVAK_ANIMFLAG_SECONDARY;

class AnimationTables : public testing::Test
{
protected:
    AnimationTables() { Tovak_Animation::Initialise(); }

    static std::set<int> Collect( const std::function<int()>& fnChoose )
    {
        std::set<int> aiStates;
        for ( int iTry = 0; iTry < 200; ++iTry )
            aiStates.insert( fnChoose() );
        return aiStates;
    }
};
}

TEST_F( AnimationTables, AHumanGetsTheRowForWhatHeDoesOrTheNearestToIt )
{
    // clang-format off
    constexpr struct { const char* m_szWhy; int m_iType, m_iPosture, m_iItem; uint32_t m_uFlags; int m_iExpected; } s_axCases[] =
    {
        { "the later row wins",         TOVAK_ANIMTYPE_WALK,          STAND,  TOVAK_ITEM_MP40,             FORWARD,             TOVAK_ANIM_STAND_MACH_WALK_PLAYER_F },
        { "the first row stands in",    TOVAK_ANIMTYPE_WALK,          STAND,  TOVAK_ITEM_MAUSER,           FORWARD,             TOVAK_ANIM_STAND_MACH_WALK_F },
        { "diagonal from straight",     TOVAK_ANIMTYPE_JOG,           STAND,  TOVAK_ITEM_MAUSER,           LEFT | BACK,         TOVAK_ANIM_STAND_MACH_JOG_B },
        { "a diagonal of its own",      TOVAK_ANIMTYPE_WALK,          PRONE,  TOVAK_ITEM_KNIFE,            RIGHT | BACK,        TOVAK_ANIM_PRONE_PISTOL_WALK_RB },
        { "from the slower gait",       TOVAK_ANIMTYPE_RUN,           CROUCH, TOVAK_ITEM_MP40,             BACK,                TOVAK_ANIM_CROUCH_MACH_JOG_B },
        { "from two gaits down",        TOVAK_ANIMTYPE_RUN,           PRONE,  TOVAK_ITEM_ROCKET_LAUNCHER,  FORWARD,             TOVAK_ANIM_PRONE_PAN_WALK_F },
        { "no arms for this",           TOVAK_ANIMTYPE_REST,          PRONE,  TOVAK_ITEM_MP40,             SECONDARY,           TOVAK_ANIM_NULL },
        { "grenade for empty hands",    TOVAK_ANIMTYPE_REST,          CROUCH, TOVAK_ITEM_NULL,             SECONDARY,           TOVAK_ANIM_2ND_CROUCH_GRENADE_REST },
        { "binoculars stay up",         TOVAK_ANIMTYPE_REST,          CROUCH, TOVAK_ITEM_BINOCULARS,       SECONDARY,           TOVAK_ANIM_2ND_CROUCH_BINOC_AIM },
        { "own row",                    TOVAK_ANIMTYPE_AIM,           CROUCH, TOVAK_ITEM_SPRINGFIELD,      0,                   TOVAK_ANIM_2ND_CROUCH_RIFLE_AIM },
        { "own row from the hip",       TOVAK_ANIMTYPE_HIP_AIM,       CROUCH, TOVAK_ITEM_SPRINGFIELD,      0,                   TOVAK_ANIM_2ND_CROUCH_RIFLE_HIPAIM },
        { "the aim for the hip",        TOVAK_ANIMTYPE_HIP_AIM,       STAND,  TOVAK_ITEM_LUGER,            0,                   TOVAK_ANIM_2ND_STAND_PISTOL_AIM },
        { "the fire for the hip",       TOVAK_ANIMTYPE_HIP_FIRE,      PRONE,  TOVAK_ITEM_MG42,             0,                   TOVAK_ANIM_2ND_PRONE_MG42_FIRE },
        { "firing is never primary",    TOVAK_ANIMTYPE_FIRE,          STAND,  TOVAK_ITEM_LUGER,            0,                   TOVAK_ANIM_NULL },
        { "the rest for carrying",      TOVAK_ANIMTYPE_MOVE_WEAPON,   STAND,  TOVAK_ITEM_ONESHOT_LAUNCHER, 0,                   TOVAK_ANIM_2ND_STAND_PAN_REST },
        { "a rock",                     TOVAK_ANIMTYPE_AIM,           STAND,  TOVAK_ITEM_MAUSER,           TOVAK_ANIMFLAG_ROCK, TOVAK_ANIM_2ND_STAND_ROCK_AIM },
        { "a rock beside a launcher",   TOVAK_ANIMTYPE_AIM,           STAND,  TOVAK_ITEM_ONESHOT_LAUNCHER, TOVAK_ANIMFLAG_ROCK, TOVAK_ANIM_2ND_STAND_PAN_ROCK_AIM },
        { "hands full",                 TOVAK_ANIMTYPE_RELOAD,        STAND,  TOVAK_ITEM_BUCKET,           0,                   TOVAK_ANIM_2ND_STAND_BUCKET_REST },
        { "hands full, legs free",      TOVAK_ANIMTYPE_REST,          CROUCH, TOVAK_ITEM_FOODCRATE,        0,                   TOVAK_ANIM_CROUCH_MACH_REST },
        { "along a wall",               TOVAK_ANIMTYPE_HUG_RIGHT,     STAND,  TOVAK_ITEM_P38,              BACK,                TOVAK_ANIM_STAND_MACH_HUGRIGHT_B },
        { "at a wall, by default",      TOVAK_ANIMTYPE_HUG_OUT,       PRONE,  TOVAK_ITEM_P38,              0,                   TOVAK_ANIM_CROUCH_MACH_HUGOUT_REST },
        { "back into cover",            TOVAK_ANIMTYPE_COVER_TO_FIRE, CROUCH, TOVAK_ITEM_MAUSER,           RIGHT | IN,          TOVAK_ANIM_CROUCH_MACH_COVERTOFIRE_IN_R },
        { "a head shot, by default",    TOVAK_ANIMTYPE_DEATH,         STAND,  TOVAK_ITEM_MAUSER,           LEFT | TOVAK_ANIMFLAG_HEAD_SHOT, TOVAK_ANIM_STAND_DEATH_B_HEAD },
    };
    // clang-format on
    for ( const auto& [szWhy, iType, iPosture, iItem, uFlags, iExpected] : s_axCases )
        EXPECT_STREQ( Table::GetAnimName( Table::SelectHumanAnim( iType, iPosture, iItem, uFlags ) ),
                      Table::GetAnimName( iExpected ) )
            << szWhy;
}

TEST_F( AnimationTables, ABadRequestIsReportedAndGivesNoAnimation )
{
    constexpr struct
    {
        int m_iType, m_iPosture;
        uint32_t m_uFlags;
        const char* m_szReport;
    } s_axCases[] = {
        { TOVAK_ANIMTYPE_WALK, STAND, LEFT | RIGHT, "both left and right" },
        { TOVAK_ANIMTYPE_WALK, STAND, 0, "No direction flags" },
        { TOVAK_ANIMTYPE_PIVOT, STAND, FORWARD, "No direction flag" },
        { TOVAK_ANIMTYPE_COVER_TO_FIRE, STAND, LEFT | IN | OUT, "both IN and OUT" },
        { TOVAK_ANIMTYPE_REST, TOVAK_NUM_HUMAN_POSTURES, 0, "Invalid posture" },
        { TOVAK_ANIMTYPE_FLINCH, STAND, 0, "special function" },
        { -1, STAND, 0, "Unknown basic anim type" },
    };
    for ( const auto& [iType, iPosture, uFlags, szReport] : s_axCases )
    {
        EXPECT_EQ( Table::SelectHumanAnim( iType, iPosture, TOVAK_ITEM_MP40, uFlags ), TOVAK_ANIM_NULL );
        EXPECT_REPORT( szReport );
    }

    EXPECT_FALSE( Table::IsDeathAnim( TOVAK_ANIM_NULL ) || Table::IsVehicleEnterAnim( TOVAK_ANIM_NULL ) );
    EXPECT_NO_REPORTS();
    EXPECT_STREQ( Table::GetAnimName( TOVAK_NUM_ANIMS ), "Invalid" );
    EXPECT_REPORT( "Invalid anim index" );
    EXPECT_FALSE( Tovak_Animation::IsAnimToPlayLooped( TOVAK_ANIM_NEST_REST ) );
    EXPECT_REPORT( "Invalid anim" );
}

TEST_F( AnimationTables, EquivalentRowsTakeTurns )
{
    EXPECT_THAT( Collect( [] { return Table::SelectHumanAnim( TOVAK_ANIMTYPE_DEATH, STAND, TOVAK_ITEM_NULL, FORWARD ); } ),
                 ElementsAre( TOVAK_ANIM_STAND_DEATH_F_1, TOVAK_ANIM_STAND_DEATH_F_2, TOVAK_ANIM_STAND_DEATH_F_3 ) );
    EXPECT_EQ( Collect( Table::GetRandomDeathAnim ).size(), 16u );
}

// Peers send the hash, so two different names must never share one.
TEST_F( AnimationTables, AHashLeadsBackToTheFirstRowOfItsName )
{
    for ( const Tovak_Animation_Table_Entry& xRow : Table::GetRows() )
        EXPECT_STREQ( Table::GetAnimName( Table::GetAnimFromHash( Table::GetAnimHash( xRow.m_eState ) ) ), xRow.m_szName );
    EXPECT_EQ( Table::GetAnimFromHash( Table::GetAnimHash( TOVAK_ANIM_SPECIAL_OPEL_RPASS6_ENTER ) ),
               TOVAK_ANIM_SPECIAL_OPEL_RPASS1_ENTER );
    for ( int iType = 0; iType < TOVAK_NUM_ATTACHMENT_TYPES; ++iType )
        EXPECT_STREQ( Tovak_Animation::GetAttachableName(
                          Tovak_Animation::GetAttachableFromHash( Tovak_Animation::GetAttachableHash( iType ) ) ),
                      Tovak_Animation::GetAttachableName( iType ) );
}

// Several kinds are stretches of the table, which a row put in the wrong place would spoil.
TEST_F( AnimationTables, TheKindOfARowAgreesWithItsName )
{
    // clang-format off
    const std::pair<bool ( * )( int ), const char*> axKinds[] =
    {
        { Table::IsRunAnim,           "_run_[flr]$" },
        { Table::IsAimAnim,           "aim$" },
        { Table::IsFireAnim,          "2nd_.*fire$" },
        { Table::IsFlinchAnim,        "flinch" },
        { Table::IsDeathAnim,         "death|_corpse_(lift|drop|lower|down)" },
        { Table::IsCorpseAnim,        "_corpse_" },
        { Table::IsWoundedAnim,       "_special_.*_wounded_" },
        { Table::IsWoundedFallAnim,   "_wounded_fall" },
        { Table::IsWoundedLoopAnim,   "_wounded_loop" },
        { Table::IsPostureChangeAnim, "_to(stand|crouch|prone)" },
        { Table::IsVehicleEnterAnim,  "_enter$" },
        { Table::IsVehicleLeaveAnim,  "_exit$" },
    };
    // clang-format on
    for ( const auto& [pfnIsOfKind, szPattern] : axKinds )
    {
        const testing::Matcher<std::string> xNamedSo = testing::ContainsRegex( szPattern );
        for ( const Tovak_Animation_Table_Entry& xRow : Table::GetRows() )
            EXPECT_EQ( pfnIsOfKind( xRow.m_eState ), xNamedSo.Matches( xRow.m_szName ) ) << xRow.m_szName << ", " << szPattern;
    }
}

TEST_F( AnimationTables, AFlinchGoesByTheBoneOrForThePlayerByWhatHeHolds )
{
    const auto Soldier = []( int iPosture, uint32_t uFlags, int iBone ) {
        return Table::GetFlinchAnim( iPosture, TOVAK_ITEM_MP40, uFlags, iBone, false, false, false );
    };
    EXPECT_EQ( Soldier( STAND, 0, TOVAK_BONE_HEAD ), TOVAK_ANIM_STAND_FLINCH_E3_CHEST );
    EXPECT_EQ( Soldier( CROUCH, FORWARD, TOVAK_BONE_RIGHT_SHIN ), TOVAK_ANIM_CROUCH_FLINCH_E3_RLEG_F );
    EXPECT_EQ( Soldier( STAND, FORWARD, TOVAK_BONE_LEFT_HAND ), TOVAK_ANIM_STAND_FLINCH_E3_LARM_F );
    EXPECT_EQ( Soldier( PRONE, 0, TOVAK_BONE_NONE ), TOVAK_ANIM_PRONE_FLINCH_E3_CHEST );
    EXPECT_EQ( Soldier( STAND, 0, TOVAK_NUM_HUMAN_BONES ), TOVAK_ANIM_NULL );
    EXPECT_REPORT( "Invalid bone number" );

    const auto Player = []( int iItem, bool bAtTheRun ) {
        return Table::GetFlinchAnim( CROUCH, iItem, TOVAK_ANIMFLAG_PLAYER, TOVAK_BONE_CHEST, true, bAtTheRun, false );
    };
    EXPECT_EQ( Player( TOVAK_ITEM_NAGAN, false ), TOVAK_ANIM_2ND_PLAYER_CROUCH_RIFLE_AIM_FLINCH );
    EXPECT_EQ( Player( TOVAK_ITEM_NAGAN, true ), TOVAK_ANIM_2ND_PLAYER_CROUCH_MACH_AIM_FLINCH );
    EXPECT_EQ( Player( TOVAK_ITEM_KNIFE, false ), TOVAK_ANIM_NULL );
}

TEST_F( AnimationTables, LeaningOutOnTheOtherSideGoesThroughCover )
{
    int iState = TOVAK_ANIM_NULL;
    std::vector<int> aiPlayed;
    for ( const uint32_t uSide : { LEFT, LEFT, LEFT, RIGHT, RIGHT, RIGHT, 0u } )
    {
        const uint32_t uFlags = Table::GetCoverToFireFlags( iState, false, true, uSide );
        iState = aiPlayed.emplace_back( Table::SelectHumanAnim( TOVAK_ANIMTYPE_COVER_TO_FIRE, STAND, TOVAK_ITEM_MP40, uFlags ) );
    }
    EXPECT_THAT( aiPlayed, ElementsAre( TOVAK_ANIM_STAND_MACH_COVERTOFIRE_OUT_L, TOVAK_ANIM_STAND_MACH_COVERTOFIRE_REST_L,
                                        TOVAK_ANIM_STAND_MACH_COVERTOFIRE_REST_L, TOVAK_ANIM_STAND_MACH_COVERTOFIRE_IN_L,
                                        TOVAK_ANIM_STAND_MACH_COVERTOFIRE_OUT_R, TOVAK_ANIM_STAND_MACH_COVERTOFIRE_REST_R,
                                        TOVAK_ANIM_STAND_MACH_COVERTOFIRE_IN_R ) );
    EXPECT_EQ( Table::GetCoverToFireFlags( iState, false, true, 0 ), 0u );
    EXPECT_EQ( Table::GetCoverToFireFlags( iState, false, false, LEFT ), RIGHT | IN ) << "a movement is played to its end";
    EXPECT_EQ( Table::GetCoverToFireFlags( iState, true, true, RIGHT ), RIGHT ) << "swapped, it has just come out";
}

TEST_F( AnimationTables, AnAttachablesAnimationsAreNamedAfterIt )
{
    EXPECT_EQ( Tovak_Animation::GetAttachmentSlingAnim( TOVAK_ATTACHMENT_SPRINGFIELD, PRONE ),
               Mireo_CalculateHashID( "springfield_prone_sling" ) );
    EXPECT_EQ( Tovak_Animation::GetAttachmentDiscardAnim( TOVAK_ATTACHMENT_LUGER, CROUCH ),
               Mireo_CalculateHashID( "luger_discard" ) );
    EXPECT_EQ( Tovak_Animation::GetAttachmentSlingAnim( TOVAK_ATTACHMENT_ROCK, STAND ), MIREO_HASH_ID_UNSET );
    EXPECT_EQ( Tovak_Animation::GetAttachmentProneRestAnim( TOVAK_ATTACHMENT_NAGAN ),
               Mireo_CalculateHashID( "nagan_rest_prone" ) );
    EXPECT_EQ( Tovak_Animation::GetAttachmentCorpseRestAnim( TOVAK_ATTACHMENT_NAGAN ), Mireo_CalculateHashID( "nagan_rest" ) );
    EXPECT_EQ( Tovak_Animation::GetAttachmentRestAnim( TOVAK_NUM_ATTACHMENT_TYPES ), MIREO_HASH_ID_UNSET );
    EXPECT_REPORT( "Invalid attachment type" );
}

TEST_F( AnimationTables, OnlyTheArmiesMindWhatTheirMenWear )
{
    EXPECT_TRUE( Tovak_Animation::IsSkinValidForTeam( TOVAK_SKIN_NKVD1, TOVAK_TEAM_RUSSIAN ) );
    EXPECT_FALSE( Tovak_Animation::IsSkinValidForTeam( TOVAK_SKIN_PLAYER, TOVAK_TEAM_RUSSIAN ) );
    EXPECT_FALSE( Tovak_Animation::IsSkinValidForTeam( TOVAK_SKIN_SCIENTIST1, TOVAK_TEAM_GERMAN ) );
    EXPECT_TRUE( Tovak_Animation::IsSkinValidForTeam( TOVAK_SKIN_SCIENTIST1, TOVAK_TEAM_PLAYER ) );
    EXPECT_REPORT( "Skin not valid for multiplayer" );
}

TEST_F( AnimationTables, AVehiclePlaysTheAnimationsOfItsBaseType )
{
    constexpr struct
    {
        int m_iType, m_iState;
        const char* m_szName;
    } s_axCases[] = {
        { TOVAK_VEHICLE_RTRUCK_DEAD, TOVAK_ANIM_VEHICLE_FORWARD_SHAKE, "Opel_forward_shake" },
        { TOVAK_VEHICLE_T34, TOVAK_ANIM_VEHICLE_FORWARD_SHAKE, "T34_forward" },
        { TOVAK_VEHICLE_TRAIN, TOVAK_ANIM_VEHICLE_DEATH, "Train_rest" },
        { TOVAK_VEHICLE_ARTILLERY, TOVAK_ANIM_VEHICLE_REVERSE, "artillery_rest" },
        { TOVAK_VEHICLE_IS_2_WINTER_DEAD_LEFT, TOVAK_ANIM_TANK_DEATH_LEFT, "IS_2_death_left" },
        { TOVAK_VEHICLE_OPEL, TOVAK_ANIM_TANK_DEATH_LEFT, nullptr },
        { TOVAK_VEHICLE_KUBELWAGEN_CLOSED, TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_RPASS2_EXIT, "kubelwagen_2nd_door_rpass2_exit" },
        { TOVAK_VEHICLE_KUBELWAGEN, TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_RPASS2_ENTER, nullptr },
        { TOVAK_VEHICLE_OPEL, TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_RPASS1_EXIT, nullptr },
        { TOVAK_VEHICLE_GHALFTRACK, TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_EXIT, nullptr },
    };
    for ( const auto& [iType, iState, szName] : s_axCases )
    {
        EXPECT_STREQ( Vehicle::MakeVehicleAnimName( iType, iState ), szName );
        EXPECT_EQ( Vehicle::GetVehicleAnim( iType, iState ), Mireo_CalculateHashID( szName ) );
    }
    EXPECT_EQ( Vehicle::GetVehicleAnimFromHash( TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_CAMO,
                                                Vehicle::GetTurretPitchAnim( TOVAK_VEHICLE_GERMAN_ARMOUREDCAR_CAMO, 1 ) ),
               TOVAK_ANIM_ARMOUREDCAR_SECONDARY_TURRET_PITCH );
    EXPECT_EQ( Vehicle::GetVehicleDeathAnim( Vehicle::GetDeathModel( TOVAK_VEHICLE_T34, TOVAK_VEHICLE_DEATH_LEFT ) ),
               TOVAK_ANIM_TANK_DEATH_LEFT );
    EXPECT_EQ( Vehicle::GetDeathModel( TOVAK_VEHICLE_RTRUCK, TOVAK_VEHICLE_DEATH_BACK ), TOVAK_VEHICLE_RTRUCK_DEAD );
    EXPECT_EQ( Vehicle::GetVehicleAnim( TOVAK_NUM_VEHICLE_TYPES, TOVAK_ANIM_VEHICLE_REST ), MIREO_HASH_ID_UNSET );
    EXPECT_REPORT( "Invalid vehicle type" );
}

TEST_F( AnimationTables, AVehiclesPartsAreShownWholeOrDestroyed )
{
    const auto Show = []( int iType, bool bDestroyed ) {
        std::string xNames;
        for ( int iPart = 0; iPart < Vehicle::GetVehiclePartCount( Vehicle::GetVehicleAnimClass( iType ) ); ++iPart )
        {
            EXPECT_EQ( Vehicle::GetPartOfHitId( iType, Vehicle::GetPartHitId( iType, iPart ) ), iPart );
            const char* szName = Tovak_Animation::GetAttachableName( Vehicle::GetPartAttachment( iType, iPart, bDestroyed ) );
            xNames += std::string( iPart ? " " : "" ) + ( szName ? szName : "-" );
        }
        return xNames;
    };
    EXPECT_EQ( Show( TOVAK_VEHICLE_T34, true ), "t34_trackl t34_trackr - - t34_viewslot_dead" );
    EXPECT_EQ( Show( TOVAK_VEHICLE_TIGER_DEAD_BACK, false ), "- - tiger_drum tiger_cap tiger_viewslot" );
    EXPECT_EQ( Show( TOVAK_VEHICLE_OPEL_DEAD, false ),
               "Opel_fwheel Opel_fwheel Opel_bwheel Opel_bwheel Opel_fueltanks Opel_cap" );
    EXPECT_EQ( Show( TOVAK_VEHICLE_GHALFTRACK, true ),
               "ghalftrack_fwheel_blown ghalftrack_fwheel_blown ghalftrack_L ghalftrack_R" );
    EXPECT_EQ( Show( TOVAK_VEHICLE_BA20, false ), "ba20_wheel ba20_wheel ba20_wheel ba20_wheel - - - -" );
    EXPECT_EQ( Vehicle::GetCripplingPartMask( TOVAK_VEHICLE_MOTORBIKE1 ), 0x7u );
    EXPECT_EQ( Vehicle::GetParentPart( TOVAK_VEHICLE_OPEL, 5 ), 4 );
}

// The two tables were drawn up apart.
TEST_F( AnimationTables, EverySeatIsEnteredAndLeftByRowsOfItsOwnVehicle )
{
    std::set<int> aiUsed;
    for ( int iType = 0; iType < TOVAK_NUM_VEHICLE_TYPES; ++iType )
        for ( int iSeat = 0; iSeat < Vehicle::GetSeatCount( iType ); ++iSeat )
            for ( const bool bEntering : { true, false } )
            {
                const int iState = Vehicle::GetSeatTransferAnim( iType, iSeat, bEntering );
                if ( iState == TOVAK_ANIM_NULL )
                    continue;
                SCOPED_TRACE( Table::GetAnimName( iState ) );
                aiUsed.insert( iState );
                EXPECT_EQ( Table::GetRows()[iState].m_eVehicleType, Vehicle::GetBaseVehicleType( iType ) );
                EXPECT_EQ( Table::IsVehicleEnterAnim( iState ), bEntering );
                const int iDoor = Vehicle::GetSeatDoorAnim( iType, iSeat, bEntering );
                EXPECT_TRUE( iDoor == TOVAK_ANIM_NULL || Vehicle::GetVehicleAnim( iType, iDoor ) != MIREO_HASH_ID_UNSET );
            }
    for ( int iState = 0; iState < TOVAK_NUM_ANIMS; ++iState )
        EXPECT_EQ( aiUsed.contains( iState ), Table::IsVehicleTransferAnim( iState ) ) << Table::GetAnimName( iState );
    EXPECT_EQ( Vehicle::GetSeatDoorAnim( TOVAK_VEHICLE_OPEL, 2, true ), TOVAK_ANIM_VEHICLE_SECONDARY_BACKDOOR_OPEN );
}
