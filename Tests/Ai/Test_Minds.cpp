// A soldier's senses and choices, on a server that shows nothing. Whole fights are in the driver's scripts.

#include "Ai/Tovak_AI_Hearing.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Team.h"
#include "Ai/Tovak_AI_Vision.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Soldiers/Test_Yard.h"
#include "Support/Test_Bytes.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
class Minds : public Test_Yard
{
protected:
    using Player = Tovak_ServerEntity_Player;

    ~Minds() override
    {
        Tovak_Sound::ResetAudibleSounds();
        Tovak_AI_Hearing::End();
        Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode::GetGameOptions() ).m_xDifficultyOptions = {};
    }

    // Facing +z.
    static Player& AddPlayer( const Mireo_Vector_3& xFeet )
    {
        Player& xPlayer = *new Player( MIREO_GUID_PLAYER_START );
        xPlayer.SetPositionAndDirection( xFeet, { 0, 0, 1 } );
        return xPlayer;
    }

    static Soldier& AddEnemy( const Mireo_Vector_3& xFeet )
    {
        Soldier& xEnemy = AddSoldier( xFeet );
        xEnemy.m_eTeam = TOVAK_TEAM_RUSSIAN;
        return xEnemy;
    }

    static Tovak_AI_Memory& GetMemory( const Soldier& xSoldier ) { return *xSoldier.GetAISystem()->GetMemory(); }

    // Only his senses run.
    static void Sense( Soldier& xSoldier, int iFrames )
    {
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
        {
            Test_Clock::Step( 60 );
            Tovak_AI_Hearing::ResetCounters();
            xSoldier.GetAISystem()->UpdateSenses();
            iFrame % 2 ? Tovak_AI_Vision::UpdateFirstPass() : Tovak_AI_Vision::UpdateSecondPass();
            Tovak_Sound::UpdateAudibleSounds();
        }
    }
};
}

TEST_F( Minds, HeSeesFarAheadHalfAsFarAsideAndNothingBehind )
{
    const struct
    {
        float m_fDegrees, m_fDistance;
        int m_iViewRange, m_ePosture;
        bool m_bSeen;
    } axCases[] = { { 0, 44, 25, 0, true },   { 0, 46, 25, 0, false },  { 0, 46, 100, 0, true },
                    { 48, 44, 25, 0, true },  { 52, 24, 25, 0, false }, { 88, 21, 25, 0, true },
                    { 95, 3, 100, 0, false }, { 0, 30, 25, 2, true },   { 0, 33, 25, 2, false } };

    for ( const auto& [fDegrees, fDistance, iViewRange, ePosture, bSeen] : axCases )
    {
        Soldier& xSoldier = AddSoldier();
        Soldier& xEnemy = AddEnemy( Tovak_AI_Ground::Turn( { 0, 0, fDistance }, Mireo_Maths::DegToRad( fDegrees ) ) );
        xEnemy.SetPosture( ePosture, false );
        xSoldier.m_iViewRange = iViewRange;
        Sense( xSoldier, 10 );
        EXPECT_EQ( GetMemory( xSoldier ).IsInSight( xEnemy.GetGuid() ), bSeen ) << fDegrees << " " << fDistance;
        delete &xSoldier;
        delete &xEnemy;
    }
}

TEST_F( Minds, LeavesHideOneWhoIsNeitherNearNorHasJustFired )
{
    auto& xBush = *new Tovak_ServerEntity_Event_ShadowVolume( 100001 );
    xBush.m_xBox = Mireo_AABB::FromMinMax( { -2, -3, 3 }, { 2, 0, 4 } );
    xBush.m_bLeaves = true;

    for ( const auto& [fDistance, bFires, bSeen] :
          { std::tuple( 4.5f, false, true ), { 8.0f, false, false }, { 8.0f, true, true } } )
    {
        Soldier& xSoldier = AddSoldier();
        Player& xPlayer = AddPlayer( { 0, 0, fDistance } );
        if ( bFires )
            GetMemory( xSoldier ).NoteShot( xPlayer.GetGuid(), xPlayer.GetPosition() );
        Sense( xSoldier, 100 );
        EXPECT_EQ( GetMemory( xSoldier ).IsInSight( xPlayer.GetGuid() ), bSeen ) << fDistance << bFires;
        delete &xSoldier;
        delete &xPlayer;
    }
}

TEST_F( Minds, ShotsFromOnePlaceShowWhereToLook )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 6; // 22 m
    Player& xPlayer = AddPlayer( { 0, 0, 26 } );
    Tovak_AI_Memory& xMemory = GetMemory( xSoldier );
    using Note = void ( Tovak_AI_Memory::* )( uint32_t, const Mireo_Vector_3& );
    constexpr Note HEARD = &Tovak_AI_Memory::NoteShot, UNHEARD = &Tovak_AI_Memory::NoteUnheardShot;

    // At the easiest level. He counts from the first that he has heard.
    for ( const auto& [pfnNote, bSeen] : { std::pair( UNHEARD, false ), { HEARD, false }, { UNHEARD, false }, { HEARD, true } } )
    {
        ( xMemory.*pfnNote )( xPlayer.GetGuid(), xPlayer.GetPosition() );
        Sense( xSoldier, 4 * 60 );
        EXPECT_EQ( GetMemory( xSoldier ).IsInSight( xPlayer.GetGuid() ), bSeen );
    }

    xPlayer.SetPosition( { 8, 0, 26 } );
    Sense( xSoldier, 7 * 60 );
    EXPECT_FALSE( GetMemory( xSoldier ).IsInSight( xPlayer.GetGuid() ) );
}

TEST_F( Minds, AHideFromWhichShotsKeepComingIsFiredAtThoughNobodyIsSeen )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 1; // 9 m
    xSoldier.m_fSphereOfInfluenceRadius = 2;
    const Player& xPlayer = AddPlayer( { 0, 0, 30 } );
    for ( const bool bFires : { false, false, true } ) // at the easiest level
    {
        GetMemory( xSoldier ).NoteShot( xPlayer.GetGuid(), xPlayer.GetPosition() );
        GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HEARD_SHOT );
        Run( 6 );
        EXPECT_EQ( xSoldier.GetAISystem()->GetMind()->m_xFiring.GetBurstsFired() > 0, bFires );
    }
    EXPECT_FALSE( GetMemory( xSoldier ).IsInSight( xPlayer.GetGuid() ) );
}

TEST_F( Minds, UnderFireFromAHideWhoHasNoCoverGetsOutOfTheLight )
{
    auto& xNight = *new Tovak_ServerEntity_Event_ShadowVolume( 100001 );
    xNight.m_xBox = Mireo_AABB::FromMinMax( { 2, -3, -2 }, { 6, 1, 2 } );
    xNight.m_fAmount = 0.65f;
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 1; // 9 m
    const Player& xPlayer = AddPlayer( { 0, 0, 45 } );
    for ( int iShot = 0; iShot < 10; ++iShot )
    {
        GetMemory( xSoldier ).NoteShot( xPlayer.GetGuid(), xPlayer.GetPosition() );
        xSoldier.GetAISystem()->NoteLineOfFire( { 0, 0, 1 } );
        Run( 3 );
    }
    EXPECT_TRUE( xNight.IsInside( xSoldier.GetPosition() ) );
}

TEST_F( Minds, ABulletTellsWhoeverIsNearWhereItCameFromAndHeStaysOnHisGuard )
{
    const Player& xPlayer = AddPlayer( { -100, 0, 0 } );
    Soldier &xNear = AddSoldier( { 0, 0, 7 } ), &xFar = AddSoldier( { 0, 0, 9 } );
    Soldier &xPassed = AddSoldier( { -50, 0, 2 } ), &xAside = AddSoldier( { -50, 0, 4 } );
    Tovak_AI_Hearing::NoteBullet( { .m_xDirection = { 1, 0, 0 }, .m_uAttacker = xPlayer.GetGuid() } );
    Run( 0.1f );
    for ( const Soldier* const pxCalm : { &xFar, &xAside } )
    {
        EXPECT_EQ( pxCalm->m_eAIAliveState, BADGUY_AI_ALIVE_STATE_IDLE );
        EXPECT_FALSE( pxCalm->HasPlayerNoticed() );
    }
    for ( const Soldier* const pxWarned : { &xNear, &xPassed } )
    {
        EXPECT_EQ( pxWarned->m_eAIAliveState, BADGUY_AI_ALIVE_STATE_ALERTED );
        EXPECT_TRUE( pxWarned->HasPlayerNoticed() );
    }
    EXPECT_THAT( xNear.GetAISystem()->GetThreatDirection(), Test_IsNear( { -1, 0, 0 } ) );

    // A hit that nobody notices is no reason.
    Hit( AddSoldier( { 0, 0, 20 } ), { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 10, .m_uAttacker = xPlayer.GetGuid() } );
    EXPECT_TRUE( xNear.GetAISystem()->GetMind()->IsOnGuard() );
    EXPECT_FALSE( xFar.GetAISystem()->GetMind()->IsOnGuard() );
}

TEST_F( Minds, WhoHasHeardAShotIsNoLongerUnaware )
{
    const Soldier& xSoldier = AddSoldier();
    const Player& xPlayer = AddPlayer( { 100, 0, 0 } );
    Run( 0.1f );
    EXPECT_FALSE( xSoldier.HasPlayerNoticed() );
    GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HEARD_SHOT );
    GetMemory( xSoldier ).TakeCurrentRecord();
    Run( 0.1f );
    EXPECT_TRUE( xSoldier.HasPlayerNoticed() );
}

TEST_F( Minds, UnderFireFromOneWhomHeDoesNotSeeHeStaysDownAndThenGoesThere )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 1;
    const Player& xPlayer = AddPlayer( { 30, 0, 0 } );
    for ( int iShot = 0; iShot < 2; ++iShot )
    {
        Tovak_AI_Hearing::NoteBullet( { .m_xDirection = { -1, 0, 0 }, .m_uAttacker = xPlayer.GetGuid() } );
        Run( 5 );
    }
    EXPECT_LT( xSoldier.GetPosition().x, 1 );
    Run( 8 );
    EXPECT_GT( xSoldier.GetPosition().x, 10 );
}

TEST_F( Minds, HeHearsWhoFallsCloseBehindHim )
{
    for ( const auto& [fDistance, iViewRange, bHeard] :
          { std::tuple( 3.0f, 100, true ), { 5.0f, 100, false }, { 3.0f, 0, false } } ) // the last one sleeps
    {
        Soldier &xSoldier = AddSoldier(), &xComrade = AddSoldier( { 0, 0, -fDistance } );
        xSoldier.m_iViewRange = iViewRange;
        Hit( xComrade, { .m_fDamage = 500 } );
        Sense( xSoldier, 30 );
        EXPECT_EQ( xSoldier.GetAISystem()->GetMind()->HasFoundBody( xComrade.GetGuid() ), bHeard ) << fDistance << iViewRange;
        Mireo_Entity_System::Reset();
    }
}

TEST_F( Minds, WhereTwoHaveJustFallenNobodyFollowsThem )
{
    for ( const int iFallen : { 1, 2 } )
    {
        Soldier& xSoldier = AddSoldier();
        xSoldier.m_iViewRange = 1;
        const Player& xPlayer = AddPlayer( { 20, 0, 0 } );
        for ( int iBody = 0; iBody < iFallen; ++iBody )
            Hit( AddSoldier( { 16, 0, 3.0f + iBody } ), { .m_fDamage = 500 } );

        GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HINT );
        Run( 8 );
        EXPECT_EQ( xSoldier.GetPosition().x > 10, iFallen < 2 );
        Mireo_Entity_System::Reset();
    }
}

TEST_F( Minds, WhereOneHasFallenAGrenadeGoesFirst )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 1;
    xSoldier.GetWeaponSystem()->AddItems( TOVAK_ITEM_STICK_GRENADE, 1 );
    const Player& xPlayer = AddPlayer( { 20, 0, 0 } );
    Hit( AddSoldier( { 16, 0, 3 } ), { .m_fDamage = 500 } );

    GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HINT );
    const Tovak_AI_Alerted& xAlerted = xSoldier.GetAISystem()->GetMind()->m_xAlerted;
    for ( int iStep = 0; iStep < 50 && !xAlerted.IsAboutToThrow(); ++iStep )
        Run( 0.1f );
    EXPECT_TRUE( xAlerted.IsAboutToThrow() );
}

TEST_F( Minds, WhereHeMayNotGoHeStaysDownAndWatchesHoweverOftenHeHearsOfIt )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 1;
    xSoldier.m_fSphereOfInfluenceRadius = 5;
    const Player& xPlayer = AddPlayer( { 20, 0, 0 } );
    const auto fnHear = [&]( int iTimes ) {
        float fWalked = 0;
        for ( int i = 0; i < iTimes; ++i )
        {
            const Mireo_Vector_3 xGuess = xPlayer.GetPosition() + Mireo_Vector_3{ 0, 0, i % 2 ? 3.0f : -3.0f };
            GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xGuess, TOVAK_AI_RECORD_HINT );
            const Mireo_Vector_3 xBefore = xSoldier.GetPosition();
            Run( 0.5f );
            fWalked += ( xSoldier.GetPosition() - xBefore ).Magnitude();
        }
        return fWalked;
    };

    fnHear( 10 );
    EXPECT_LT( fnHear( 10 ), 0.5f );
    EXPECT_EQ( xSoldier.GetPosture(), TOVAK_HUMAN_POSTURE_CROUCH );
}

TEST_F( Minds, FromBehindAWallHeLooksOutForHimWithinHisPost )
{
    Soldier& xSoldier = AddSoldier( BEHIND_WALL );
    xSoldier.m_fSphereOfInfluenceRadius = 5;
    const Player& xPlayer = AddPlayer( BEHIND_WALL + Mireo_Vector_3{ 0, 0, 30 } );
    const auto fnSeesThePlace = [&] {
        return Tovak_AI_Vision::IsLineClear( xSoldier.GetHeadPosition(), xPlayer.GetHeadPosition(), xSoldier.GetGuid(),
                                             xPlayer.GetGuid() );
    };
    EXPECT_FALSE( fnSeesThePlace() );
    for ( int i = 0; i < 10 && !fnSeesThePlace(); ++i )
    {
        GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HINT );
        Run( 2 );
    }
    EXPECT_TRUE( fnSeesThePlace() ) << xSoldier.GetPosition().x;
}

TEST_F( Minds, OnHisSearchHeTurnsToAnEnemyOfWhomHeHearsCloseBehindHim )
{
    Soldier& xSoldier = AddSoldier();
    const Player& xPlayer = AddPlayer( { -2, 0, 0 } );
    const auto fnFacesHim = [&] { return xSoldier.GetAISystem()->GetMovement()->IsFacing( xPlayer.GetPosition(), 45 ); };
    GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), { 20, 0, 0 }, TOVAK_AI_RECORD_HINT );
    for ( int iStep = 0; iStep < 50 && xSoldier.GetPosition().x < 2; ++iStep )
        Run( 0.1f );
    EXPECT_FALSE( fnFacesHim() );

    GetMemory( xSoldier )
        .ShareRecord( Tovak_AI_MemoryRecord::Now( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HINT ) );
    Run( 0.7f );
    EXPECT_TRUE( fnFacesHim() ) << xSoldier.GetPosition().x;
}

TEST_F( Minds, WhileHeWatchesAHideHeTurnsToTheEnemysStepsBehindHim )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_iViewRange = 1;
    xSoldier.m_fSphereOfInfluenceRadius = 2;
    const Player& xPlayer = AddPlayer( { 0, 0, 30 } );
    for ( int iShot = 0; iShot < 3; ++iShot )
    {
        GetMemory( xSoldier ).NoteShot( xPlayer.GetGuid(), xPlayer.GetPosition() );
        GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_HEARD_SHOT );
        Run( 2 );
    }

    for ( const float fSteps : { 27.0f, -12.0f } )
    {
        GetMemory( xSoldier ).AddStimulus( xPlayer.GetGuid(), { 0, 0, fSteps }, TOVAK_AI_RECORD_HEARD_MOVEMENT );
        Run( 1 );
        EXPECT_TRUE( xSoldier.GetAISystem()->GetMovement()->IsFacing( { 0, 0, fSteps }, 45 ) ) << fSteps;
    }
}

TEST_F( Minds, OneWhoHasGoneIsRememberedWhereHeWasLastSeenAndThenForgotten )
{
    Soldier& xSoldier = AddSoldier();
    Soldier& xEnemy = AddEnemy( { 0, 0, 10 } );
    Sense( xSoldier, 10 );
    xEnemy.SetPosition( { 0, 0, -10 } );

    Tovak_AI_MemoryRecord xRecord;
    Sense( xSoldier, 50 * 60 );
    ASSERT_TRUE( GetMemory( xSoldier ).GetActorRecord( xEnemy.GetGuid(), xRecord ) );
    EXPECT_EQ( xRecord.m_eKind, TOVAK_AI_RECORD_ENEMY_LOST );
    EXPECT_EQ( xRecord.m_xPosition.z, 10.0f );

    Sense( xSoldier, 11 * 60 );
    EXPECT_FALSE( GetMemory( xSoldier ).HoldsActor( xEnemy.GetGuid() ) );
}

TEST_F( Minds, WhatHeHearsDependsOnLoudnessEarsAndWhoMadeIt )
{
    enum Source
    {
        PLAYER,
        UNHEARD_PLAYER,
        PLAYERS_STONE,
        COMRADE
    };
    enum Answer
    {
        NOTHING,
        WONDERS,
        ALARMED
    };
    const struct
    {
        Source m_eSource;
        int m_iLoudness;
        float m_fDistance;
        int m_iHearingRange;
        Answer m_eAnswer;
    } axCases[] = {
        { PLAYER, 1, 1.4f, 100, NOTHING }, { PLAYER, 2, 3, 100, ALARMED },         { PLAYER, 2, 7, 100, WONDERS },
        { PLAYER, 2, 9, 100, NOTHING },    { PLAYER, 2, 9, 200, WONDERS },         { PLAYER, 4, 199, 100, ALARMED },
        { PLAYER, 4, 201, 100, NOTHING },  { UNHEARD_PLAYER, 4, 5, 100, NOTHING }, { PLAYERS_STONE, 3, 2, 100, WONDERS },
        { COMRADE, 3, 2, 100, NOTHING },   { COMRADE, 4, 30, 100, ALARMED },       { COMRADE, 4, 81, 100, NOTHING },
        { PLAYER, 4, 13, 0, ALARMED },     { PLAYER, 4, 15, 0, NOTHING },          { PLAYER, 3, 2, 0, NOTHING }
    };

    for ( const auto& [eSource, iLoudness, fDistance, iHearingRange, eAnswer] : axCases )
    {
        SCOPED_TRACE( testing::Message() << eSource << " " << iLoudness << " " << fDistance );
        Tovak_Sound::ResetAudibleSounds();
        Tovak_AI_Hearing::Reset();
        Soldier& xSoldier = AddSoldier();
        xSoldier.m_iHearingRange = iHearingRange;

        const Mireo_Vector_3 xPlace = { 0, 0, -fDistance };
        Soldier& xComrade = AddSoldier( xPlace );
        Player& xPlayer = AddPlayer( eSource == PLAYERS_STONE ? Mireo_Vector_3{ 0, 0, -30 } : xPlace );
        xPlayer.SetHiddenModeFlags( eSource == UNHEARD_PLAYER ? TovakHiddenMode_Unheard : 0u );
        Tovak_Sound::ReportAudibleSound(
            { 0.2f, iLoudness, eSource == COMRADE ? xComrade.GetGuid() : xPlayer.GetGuid(), xPlace, TOVAK_SID_NOISE } );
        Sense( xSoldier, 2 );

        Tovak_AI_Memory& xMemory = GetMemory( xSoldier );
        EXPECT_EQ( xMemory.HoldsActor( xPlayer.GetGuid() ), eSource == PLAYER && eAnswer != NOTHING );
        EXPECT_EQ( xMemory.TakeCurrentRecord().IsValid() ? ALARMED
                   : xMemory.TakeSuspicion().IsValid()   ? WONDERS
                                                         : NOTHING,
                   eAnswer );

        // The sound is in the list for a while yet.
        Sense( xSoldier, 10 );
        EXPECT_FALSE( xMemory.GetCurrentRecord().IsValid() || xMemory.GetSuspicion().IsValid() );
        for ( Mireo_ServerEntity* const pxEntity : std::initializer_list<Mireo_ServerEntity*>{ &xSoldier, &xComrade, &xPlayer } )
            delete pxEntity;
    }
}

TEST_F( Minds, AComradesShotTellsOfTheEnemyAndTheNextAtTheSamePlaceNothingNew )
{
    Soldier &xSoldier = AddSoldier(), &xMarksman = AddSoldier( { 0, 0, -60 } );
    Player& xPlayer = AddPlayer( {} );
    Mireo_Vector_3 xGuess = {};
    for ( const auto& [fEast, bSameGuess] : { std::pair( 60.0f, false ), { 60.0f, true }, { 30.0f, false } } )
    {
        xPlayer.SetPosition( { fEast, 0, 0 } );
        xMarksman.GetAISystem()->SetTargetRecord(
            Tovak_AI_MemoryRecord::Now( xPlayer.GetGuid(), xPlayer.GetPosition(), TOVAK_AI_RECORD_ENEMY_SEEN ) );
        Tovak_Sound::ReportAudibleSound( { 0.2f, 4, xMarksman.GetGuid(), xMarksman.GetPosition(), TOVAK_SID_NOISE } );
        Sense( xSoldier, 2 );

        const Tovak_AI_MemoryRecord xLearnt = GetMemory( xSoldier ).TakeCurrentRecord();
        EXPECT_EQ( xLearnt.m_uGuid, xPlayer.GetGuid() );
        EXPECT_LT( ( xLearnt.m_xPosition - xPlayer.GetPosition() ).Magnitude(), 7.0f );
        EXPECT_EQ( std::exchange( xGuess, xLearnt.m_xPosition ) == xLearnt.m_xPosition, bSameGuess ) << fEast;
        Sense( xSoldier, 60 );
    }
}

TEST_F( Minds, AMaskedShotIsHeardByNobodyButABlastIs )
{
    auto& xBell = *new Tovak_ServerEntity_Event_MaskingSound( 100001, true );
    xBell.m_xPosition = { 0, 0, 30 };
    xBell.m_aiSoundIDs = { TOVAK_SID_NOISE };
    xBell.m_fMinPause = xBell.m_fMaxPause = 0.1f;
    xBell.m_fLength = 60;
    xBell.m_fRange = 10;
    Run( 0.5f );

    Soldier& xSoldier = AddSoldier();
    for ( const auto& [iLoudness, fNorth, bHeard] : { std::tuple( 4, 25.0f, false ), { 4, 15.0f, true }, { 5, 26.0f, true } } )
    {
        Tovak_Sound::ReportAudibleSound( { 0.0f, iLoudness, MIREO_GUID_UNREGISTERED, { 0, 0, fNorth }, TOVAK_SID_NOISE } );
        Sense( xSoldier, 3 );
        EXPECT_EQ( GetMemory( xSoldier ).TakeCurrentRecord().IsValid(), bHeard ) << fNorth;
    }

    // Nor does a noise cover a shot that is fired beside him.
    Soldier& xNear = AddSoldier( { 0, 0, 18 } );
    Tovak_Sound::ReportAudibleSound( { 0.0f, 4, MIREO_GUID_UNREGISTERED, { 0, 0, 26 }, TOVAK_SID_NOISE } );
    Sense( xNear, 3 );
    EXPECT_TRUE( GetMemory( xNear ).TakeCurrentRecord().IsValid() );

    // The third from one place is heard, but not of one who moves on after each.
    Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode::GetGameOptions() ).m_xDifficultyOptions.m_iAILevel = 2;
    for ( const auto& [fStep, bHeard] : { std::pair( 7.0f, false ), { 0.0f, true } } )
    {
        for ( int iShot = 0; iShot < 3; ++iShot )
        {
            Tovak_Sound::ReportAudibleSound(
                { 0.0f, 4, MIREO_GUID_UNREGISTERED, { 0, 0, 38 - fStep * iShot }, TOVAK_SID_NOISE } );
            Sense( xSoldier, 60 );
            EXPECT_EQ( GetMemory( xSoldier ).TakeCurrentRecord().IsValid(), iShot == 2 && bHeard ) << fStep << " " << iShot;
        }
    }
}

TEST_F( Minds, TheBestTargetIsOneInSightAndThenTheWeightiest )
{
    Soldier& xSoldier = AddSoldier();
    const Soldier &xNear = AddEnemy( { 0, 0, -10 } ), &xArmed = AddEnemy( { 0, 0, 40 } ), &xHeard = AddEnemy( { 2, 0, 0 } );
    const Soldier& xComrade = AddSoldier( { -2, 0, 0 } );
    const Player& xPlayer = AddPlayer( { 25, 0, 0 } );
    xArmed.GetWeaponSystem()->AddItems( TOVAK_ITEM_ONESHOT_LAUNCHER, 1 );

    Tovak_AI_Memory& xMemory = GetMemory( xSoldier );
    const auto fnChoose = [&]( const Tovak_AI_TargetParams& xParams, uint32_t uLeaveOut = MIREO_GUID_UNREGISTERED ) {
        bool bVisible = false;
        Tovak_AI_MemoryRecord xBest;
        xMemory.ChooseBestTarget( xParams, bVisible, xBest, uLeaveOut );
        return xBest.m_uGuid;
    };

    xMemory.AddStimulus( xHeard.GetGuid(), xHeard.GetPosition(), TOVAK_AI_RECORD_HEARD_SHOT );
    EXPECT_EQ( fnChoose( {} ), xHeard.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_bAllowRemembered = false } ), MIREO_GUID_UNREGISTERED );

    for ( const Tovak_ServerEntity_Human* const pxSeen :
          std::initializer_list<const Tovak_ServerEntity_Human*>{ &xNear, &xArmed, &xComrade, &xPlayer } )
        xMemory.NoteSighting( pxSeen->GetGuid(), pxSeen->GetPosition() );
    EXPECT_EQ( fnChoose( {} ), xNear.GetGuid() );
    EXPECT_EQ( fnChoose( {}, xNear.GetGuid() ), xPlayer.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_fPlayerWeight = 20 } ), xPlayer.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_fPlayerWeight = 20, .m_bIgnorePlayers = true } ), xNear.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_bIgnoreSoldiers = true } ), xPlayer.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_fLauncherWeight = 100 } ), xArmed.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_fInFrontWeight = 40 } ), xArmed.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_uCurrentTarget = xPlayer.GetGuid(), .m_fCurrentTargetWeight = 30 } ), xPlayer.GetGuid() );
    EXPECT_EQ( fnChoose( { .m_fHumanWeight = Tovak_AI_TargetParams::NEVER } ), MIREO_GUID_UNREGISTERED );
}

TEST_F( Minds, HeMissesTheMoreTheFartherHisTargetIs )
{
    Soldier& xSoldier = AddSoldier();
    std::ranges::copy( std::array{ 10.0f, 20.0f, 40.0f, 60.0f }, xSoldier.m_afMissedShotValue );
    const float fNearby = Tovak_AI_Firing::GetMissChance( xSoldier, 2.5f );

    // All levels but the hardest are easy near by, too.
    Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode::GetGameOptions() ).m_xDifficultyOptions.m_iAILevel = 3;
    const float fFarthest = Tovak_AI_Firing::GetMissChance( xSoldier, 30 );
    EXPECT_GT( fFarthest, 0.0f );
    EXPECT_GT( fNearby, Tovak_AI_Firing::GetMissChance( xSoldier, 10 ) );

    for ( const auto& [fDistance, fPercent] :
          { std::pair( 0.0f, 0 ), { 2.5f, 5 }, { 5, 10 }, { 7.5f, 15 }, { 10, 20 }, { 25, 50 }, { 40, 60 } } )
        EXPECT_NEAR( Tovak_AI_Firing::GetMissChance( xSoldier, fDistance ), fFarthest * fPercent / 60, 1e-5f ) << fDistance;

    // A hit in the head counts twice: one who kneels behind an edge must still be better off than in the open.
    for ( const float fDistance : { 2.5f, 10.0f, 30.0f } )
        EXPECT_LT( 2 * ( 1 - Tovak_AI_Firing::GetMissChance( xSoldier, fDistance, true ) ),
                   1 - Tovak_AI_Firing::GetMissChance( xSoldier, fDistance ) )
            << fDistance;

    // The level is the player's, and not his comrades'.
    xSoldier.m_eTeam = AddPlayer( { 60, 0, 0 } ).m_eTeam;
    EXPECT_NEAR( Tovak_AI_Firing::GetMissChance( xSoldier, 30 ), 0.6f, 1e-5f );
}

TEST_F( Minds, OnlyAComradeOnTheLineAndBeforeTheTargetIsInTheWay )
{
    const Soldier &xSoldier = AddSoldier(), &xEnemy = AddEnemy( { 0, 0, 20 } );
    const std::tuple<Mireo_Vector_3, int, bool> axCases[] = { { { 0.4f, 0, 10 }, 0, true },
                                                              { { 0.7f, 0, 10 }, 0, false },
                                                              { { 0, 0, 10 }, 2, false },
                                                              { { 0, 0, 22 }, 0, false },
                                                              { { 0, 0, -2 }, 0, false } };
    for ( const auto& [xPlace, ePosture, bInTheWay] : axCases )
    {
        Soldier& xComrade = AddSoldier( xPlace, ePosture );
        EXPECT_EQ( xSoldier.GetAISystem()->IsFriendInLineOfFire( { 0, -1.5f, 0.5f }, xEnemy.GetGuid() ), bInTheWay )
            << xPlace.x << " " << xPlace.z;
        delete &xComrade;
    }
}

TEST_F( Minds, AShotGoesWhereHeAimedThoughHeLowersHisGunAsHePullsTheTrigger )
{
    Soldier& xSoldier = AddSoldier( UNDER_TABLE - Mireo_Vector_3{ 0, 0, 3 } );
    Tovak_AI_Firing& xFiring = xSoldier.GetAISystem()->GetMind()->m_xFiring;
    const Player& xPlayer = AddPlayer( UNDER_TABLE + Mireo_Vector_3{ 0, -1.7f, 0 } ); // on it
    for ( int i = 0; i < 600 && xFiring.GetBurstsFired() == 0; ++i )
    {
        GetMemory( xSoldier ).NoteSighting( xPlayer.GetGuid(), xPlayer.GetPosition(), false );
        Run( 1.0f / 60 );
    }
    xFiring.Lower();
    xFiring.PointMuzzle();
    EXPECT_LT( xSoldier.GetWeaponSystem()->GetMuzzleOrientation().GetColumn( 2 ).y, -0.2f );
}

TEST_F( Minds, FaceToFaceHeStandsStillForNoSecondShot )
{
    Soldier& xSoldier = AddSoldier( { 8, 0, 0 } );
    const Player& xPlayer = AddPlayer( { 8, 0, 6 } );
    for ( int i = 0; i < 60 && xSoldier.GetAISystem()->GetMind()->m_xFiring.GetBurstsFired() < 2; ++i )
    {
        GetMemory( xSoldier ).NoteSighting( xPlayer.GetGuid(), xPlayer.GetPosition(), false );
        Run( 0.1f );
    }
    EXPECT_GT( std::abs( xSoldier.GetPosition().x - 8 ), 0.5f );
}

TEST_F( Minds, TwoWhoMeetWhereThereIsNoRoomBothGetThrough )
{
    const Mireo_AI_Waypoint axPassage[] = { { { 0, 0, 0 }, 0.1f }, { { 10, 0, 0 }, 0.1f } };
    const Mireo_AI_Link axLinks[] = { { 0, 1 } };
    Mireo_AI_Navigation_System::SetData( Mireo_AI_Navigation_Data::FromLists( axPassage, axLinks ) );

    Soldier &xFirst = AddSoldier( { 0, 0, 0 } ), &xSecond = AddSoldier( { 10, 0, 0 } );
    xFirst.GetAISystem()->GetMovement()->StartMove( Tovak_AI_MovementRequest( { 10, 0, 0 } ) );
    xSecond.GetAISystem()->GetMovement()->StartMove( Tovak_AI_MovementRequest( { 0, 0, 0 } ) );
    Run( 5 );

    EXPECT_NEAR( xFirst.GetPosition().x, 10, 0.4f );
    EXPECT_NEAR( xSecond.GetPosition().x, 0, 0.4f );
    EXPECT_FALSE( xFirst.GetDynamicObject()->m_bNoDynamicCollision || xSecond.GetDynamicObject()->m_bNoDynamicCollision );
}

TEST_F( Minds, BehindOneWhoFightsInAPassageTheOthersWaitUntilItIsFree )
{
    const Mireo_AI_Waypoint axPassage[] = { { { 0, 0, 0 }, 0.1f }, { { 10, 0, 0 }, 0.1f } };
    const Mireo_AI_Link axLinks[] = { { 0, 1 } };
    Mireo_AI_Navigation_System::SetData( Mireo_AI_Navigation_Data::FromLists( axPassage, axLinks ) );

    Soldier& xFighter = AddSoldier( { 5, 0, 0 } );
    GetMemory( xFighter ).AddStimulus( AddPlayer( { 5, 0, 20 } ).GetGuid(), { 5, 0, 20 }, TOVAK_AI_RECORD_ENEMY_SEEN );
    Soldier* const apxOthers[] = { &AddSoldier( { 0, 0, 0 } ), &AddSoldier( { -2, 0, 0 } ) };
    for ( Soldier* const pxOther : apxOthers )
    {
        pxOther->m_iViewRange = pxOther->m_iHearingRange = -1;
        pxOther->EnterAlerted();
        pxOther->GetAISystem()->GetMovement()->StartMove( Tovak_AI_MovementRequest( { 10, 0, 0 } ) );
    }
    Run( 3 );
    EXPECT_NEAR( apxOthers[0]->GetPosition().x, 4.4f, 0.1f );
    EXPECT_NEAR( apxOthers[1]->GetPosition().x, 3.6f, 0.1f );

    delete &xFighter;
    Run( 2 );
    EXPECT_GT( apxOthers[1]->GetPosition().x, 6.0f );
}

TEST_F( Minds, AWalkThatAnObstacleBarsEndsInFailure )
{
    // The table's top is lower than his head.
    const Mireo_AI_Waypoint axThrough[] = { { UNDER_TABLE - Mireo_Vector_3{ 4, 0, 0 }, 0.2f },
                                            { UNDER_TABLE + Mireo_Vector_3{ 4, 0, 0 }, 0.2f } };
    const Mireo_AI_Link axLinks[] = { { 0, 1 } };
    Mireo_AI_Navigation_System::SetData( Mireo_AI_Navigation_Data::FromLists( axThrough, axLinks ) );

    Tovak_AI_Movement& xMovement = *AddSoldier( axThrough[0].m_xPosition ).GetAISystem()->GetMovement();
    xMovement.StartMove( Tovak_AI_MovementRequest( axThrough[1].m_xPosition ) );
    Run( 2 );
    EXPECT_TRUE( xMovement.IsMoving() );
    Run( 12 );
    EXPECT_FALSE( xMovement.IsMoving() );
    EXPECT_EQ( xMovement.GetOutcome(), Tovak_AI_Movement::Outcome::FAILED );
}

TEST_F( Minds, AHostageWaitsFollowsAndLeavesNoLinkBehind )
{
    Soldier& xSoldier = AddSoldier( { 0, 0, 1 } );
    Player& xPlayer = AddPlayer( { 0, 0, 0 } );
    xPlayer.SetHiddenModeFlags( TovakHiddenMode_Unheard );
    const auto fnOrder = [&] {
        xPlayer.m_bHostageSlotSwap = true;
        xSoldier.OnTakenHostage();
    };

    xSoldier.OnTakenHostage();
    EXPECT_EQ( xSoldier.m_eAIAliveState, BADGUY_AI_ALIVE_STATE_IDLE );
    xPlayer.m_abBehaviourFlag[TOVAK_BEHAVIOUR_WEAPON_RAISED] = true;
    xSoldier.OnTakenHostage();
    ASSERT_EQ( xPlayer.m_uHostageGuid, xSoldier.GetGuid() );

    xPlayer.SetPosition( { 16, 0, 0 } );
    Run( 3 );
    EXPECT_LT( xSoldier.GetPosition().x, 1.0f );
    EXPECT_TRUE( xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] );
    EXPECT_EQ( xSoldier.GetEquippedItemType(), TOVAK_ITEM_EMPTYHANDS );

    fnOrder();
    Run( 7 );
    EXPECT_NEAR( xSoldier.GetPosition().x, 14.0f, 0.3f );
    fnOrder();
    EXPECT_EQ( xPlayer.m_uSecondHostageGuid, MIREO_GUID_UNREGISTERED );

    // Left alone, he goes free, and for his captor.
    xPlayer.SetPosition( { -30, 0, 0 } );
    Run( 10.5f );
    EXPECT_TRUE( xSoldier.GetAISystem()->GetMind()->m_xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH ) );
    EXPECT_EQ( xPlayer.m_uHostageGuid, MIREO_GUID_UNREGISTERED );

    xSoldier.EnterTakenHostage( xPlayer.GetGuid() );
    fnOrder();
    delete &xSoldier;
    EXPECT_EQ( xPlayer.m_uHostageGuid, MIREO_GUID_UNREGISTERED );
    EXPECT_EQ( xPlayer.m_uSecondHostageGuid, MIREO_GUID_UNREGISTERED );
}

TEST_F( Minds, ASpeakerSaysOneLineAtATimeAndNotTheSameTooSoon )
{
    Tovak_AI_Speech::End();
    AddPlayer( { 30, 0, 0 } );
    const Soldier &xFirst = AddSoldier(), &xSecond = AddSoldier( { 2, 0, 0 } ), &xFarOff = AddSoldier( { -60, 0, 0 } );
    const auto fnSays = []( const Soldier& xSpeaker, Tovak_AI_SpeechEntry eEntry ) {
        Tovak_AI_Speech::Say( eEntry, xSpeaker.GetGuid() );
        return Tovak_AI_Speech::IsSpeaking( xSpeaker.GetGuid() );
    };
    const auto fnWait = []( int iSeconds ) {
        for ( int iFrame = 0; iFrame < 10 * iSeconds; ++iFrame, Tovak_AI_Speech::Update() )
            Test_Clock::Step( 10 );
    };

    EXPECT_FALSE( fnSays( xFarOff, TOVAK_SPEECH_ENEMY_SEEN ) );
    EXPECT_TRUE( fnSays( xFirst, TOVAK_SPEECH_ENEMY_SEEN ) );
    EXPECT_FALSE( fnSays( xSecond, TOVAK_SPEECH_ENEMY_SEEN ) );
    fnWait( 3 );
    EXPECT_FALSE( fnSays( xFirst, TOVAK_SPEECH_ENEMY_SEEN ) );
    EXPECT_TRUE( fnSays( xSecond, TOVAK_SPEECH_ENEMY_SEEN ) );

    // What he could not say is not used up.
    Tovak_AI_Speech::Say( TOVAK_SPEECH_GRENADE, xSecond.GetGuid() );
    EXPECT_TRUE( fnSays( xFirst, TOVAK_SPEECH_GRENADE ) );
    Tovak_AI_Speech::End();
}

TEST_F( Minds, ALoadedTeamFreesWhomItHadLocked )
{
    Soldier& xMember = AddSoldier();
    xMember.Lock();
    xMember.GotoPosition( { 20, 0, 0 } );

    Tovak_AI_Team& xTeam = *new Tovak_AI_Team( 100001 );
    xTeam.m_auMemberGuids = { 100500, xMember.GetGuid() };
    const std::vector<uint8_t> aucRecord = Test_Save( xTeam );
    delete &xTeam;
    ASSERT_TRUE( Mireo_Chunk_Entity::Create<Tovak_AI_Team>( 100001, Mireo_RecordCursor::Reader( aucRecord ) ) );

    Run( 0.1f );
    EXPECT_FALSE( xMember.m_bLocked );
    EXPECT_EQ( xMember.m_eAIAliveState, BADGUY_AI_ALIVE_STATE_ALERTED );
}

TEST_F( Minds, APartOfAnotherVersionIsSteppedOver )
{
    Tovak_AI_System& xAI = *AddSoldier().GetAISystem();
    Test_Bytes aucRecord = Test_Pack( xAI, 77u );
    EXPECT_EQ( aucRecord.size() % 4, 0u );

    ++aucRecord[0];
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    xReader.Field( xAI );
    EXPECT_REPORT( "Unrecognised chunk version in AI System" );
    EXPECT_EQ( xReader.Read<uint32_t>(), 77u );
}
