// What a host puts into its packages, and what a client makes of them.

#include "Core/Mireo_Timers.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Support/Test_Barrel.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

#include <map>
#include <random>

using testing::ElementsAre;

namespace
{
using Bytes = std::vector<uint8_t>;
using System = Mireo_NetMsg_System;

constexpr uint16_t TINY_CLASS = MireoEntityClass_FirstOfProject; // its record is one bit

// The record of a player, in these tests.
struct Gauges
{
    uint32_t m_uSerial = 0; // only in full updates
    uint32_t m_uLevel = 0;  // in 4 bits
    float m_afValues[2] = {};

    bool operator==( const Gauges& ) const = default;
};

bool RegisterGauges( uint16_t usMsgID, uint16_t usClassification )
{
    // Answers for two classes only. For others no type is registered, which the tests of refusals
    // rely on.
    if ( usMsgID != MIREO_MSG_CLIENTUPDATE || ( usClassification != TestEntityClass_Player && usClassification != TINY_CLASS ) )
        return false;

    const bool bTiny = usClassification == TINY_CLASS;
    // Nothing here keeps the pointer; FindNetMsgObject reaches the type later by its ID and class.
    // The four fields are the serial, the level and the two floats, each counted alone.
    auto* pxType = new Mireo_NetMsg( usMsgID, usClassification, bTiny ? 1 : 4, bTiny ? 1 : sizeof( Gauges ) );
    if ( bTiny )
    {
        pxType->RegisterBitField( Mireo_FieldType_uint_bits, 0, 8, 1, 1, Mireo_Threshold_AnyChange );
    }
    else
    {
        pxType->Register( &Gauges::m_uSerial, Mireo_Threshold_ConstantValue );
        pxType->RegisterBitField( Mireo_FieldType_uint_bits, offsetof( Gauges, m_uLevel ), 32, 4, 1, Mireo_Threshold_AnyChange );
        pxType->Register( &Gauges::m_afValues, Mireo_Threshold_Magnitude, 1.0f );
    }
    pxType->EndRegistration();
    return true;
}

struct Package
{
    Bytes m_aucBytes;
    float m_fTime;
};

struct Delivery
{
    uint32_t m_uGuid;
    float m_fTime;
    Gauges m_xGauges;
};

// The one program is the host, and a client too for the packages that it is handed back.
class UpdatePackages : public testing::Test
{
protected:
    UpdatePackages()
    {
        Mireo_Entity_System::s_xProjectHooks = { .m_pfnCreateClientEntity = KeepDelivery,
                                                 .m_pfnRegisterUpdateMessage = RegisterGauges };
        Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) {
            if ( pxMessage->GetMsgID() == MIREO_MSG_UPDATE_PACKAGE )
                s_axPackages.push_back(
                    { { pxMessage->GetBytes().begin(), pxMessage->GetBytes().end() }, pxMessage->m_fSentTime } );
        };
    }
    // Runs before m_xWorld is destroyed, so the observer is gone by the time the world ends. The
    // lists are static and would otherwise pass on to the next test.
    ~UpdatePackages() override
    {
        Mireo_Network::s_pfnObserveMessage = nullptr;
        s_axPackages.clear();
        s_axDelivered.clear();
    }

    // Called as the hook that creates entities. It creates none, so later updates of the same GUID
    // come here as well and leave an entry each. The bit of a TINY_CLASS record is not read; its
    // gauges stay at zero.
    static bool KeepDelivery( const Mireo_Message* pxMessage )
    {
        Delivery& xDelivery = s_axDelivered.emplace_back( Delivery{ pxMessage->m_uFrom, pxMessage->m_fSentTime, {} } );
        return pxMessage->GetSubID() == TINY_CLASS || pxMessage->Read( xDelivery.m_xGauges );
    }

    // True when the open package has taken care of the update, even if nothing needed sending.
    // False means that the message was not taken and is left to go whole.
    template <class Record>
    static bool Offer( uint32_t uGuid, const Record& xRecord, bool bReliable = false, uint16_t usClass = TestEntityClass_Player )
    {
        Mireo_Message xMessage( MIREO_MSG_CLIENTUPDATE, usClass,
                                { reinterpret_cast<const uint8_t*>( &xRecord ), sizeof( Record ) } );
        xMessage.m_uFrom = uGuid;
        xMessage.m_bReliable = bReliable;
        return System::AddUpdateMessage( &xMessage );
    }

    // A frame of the host's without its tick. The package is open afterwards.
    static void Pass( int iMSecs )
    {
        // Step takes frames per second, so 100 ms is asked for as 10 and 25 ms as 40. The division
        // is one of integers: only divisors of 1000 come out exactly.
        Test_Clock::Step( 1000 / iMSecs );
        System::BeginPackage();
    }

    // No bytes when nothing was sent.
    static Package Close()
    {
        s_axPackages.clear();
        System::SendPackage();
        return s_axPackages.empty() ? Package{} : s_axPackages[0];
    }

    static Package Tick( const Gauges& xGauges, uint32_t uGuid = 1002 )
    {
        Pass( 100 );
        EXPECT_TRUE( Offer( uGuid, xGauges ) );
        return Close();
    }

    static std::vector<Delivery> Receive( const Package& xPackage )
    {
        System::ProcessPacketOnClient( xPackage.m_aucBytes, xPackage.m_fTime );
        return std::exchange( s_axDelivered, {} );
    }

    static std::vector<Mireo_NetMsg_EntrySummary> Summarise( const Package& xPackage )
    {
        // Room for 255 entries, then cut to the number found. A package without bytes is not
        // summarised at all.
        std::vector<Mireo_NetMsg_EntrySummary> axEntries( 255 );
        axEntries.resize( xPackage.m_aucBytes.empty() ? 0 : System::SummarisePackage( xPackage.m_aucBytes, axEntries ) );
        return axEntries;
    }

    // A letter for each entry: full, delta, time offset.
    static std::string Spell( const Package& xPackage )
    {
        std::string xLetters;
        for ( const Mireo_NetMsg_EntrySummary& xEntry : Summarise( xPackage ) )
            xLetters += xEntry.m_bTimeOffset ? 't' : xEntry.m_bFullUpdate ? 'F' : 'd';
        return xLetters.empty() ? "." : xLetters;
    }

    static std::string SpellTicks( int iTicks, const Gauges& xGauges )
    {
        std::string xLetters;
        while ( iTicks-- > 0 )
            xLetters += Spell( Tick( xGauges ) );
        return xLetters;
    }

    static inline std::vector<Package> s_axPackages;
    static inline std::vector<Delivery> s_axDelivered;
    std::optional<Test_EntityWorld> m_xWorld{ Test_EntityWorld::HOST };
};
}

TEST_F( UpdatePackages, AChangeGoesOutFourTimesAndEverythingAtTheHeartbeat )
{
    EXPECT_EQ( Spell( Tick( {} ) ), "F" );
    EXPECT_EQ( SpellTicks( 4, { .m_uLevel = 1 } ), "FFFd" ); // that may have been lost
    EXPECT_THAT( Tick( { .m_uLevel = 1, .m_afValues = { 0, 2.5f } } ).m_aucBytes,
                 ElementsAre( 0x01, 0x02, 0x18, 0x00, 0x01, 0x02, 0x07, 0x80 ) );
    // The serial does not count as a change and 0.9 is less than 1 away from 0, so only the 2.5
    // sent on the tick before is repeated, three times more.
    const Gauges xLast = { .m_uSerial = 5, .m_uLevel = 1, .m_afValues = { 0.9f, 2.5f } };
    EXPECT_EQ( SpellTicks( 8, xLast ), "ddd....." );
    // The full update comes again on the 51st tick, five seconds after the first: 1 + 4 + 1 + 8 +
    // 36 = 50 ticks lie before it.
    EXPECT_EQ( SpellTicks( 38, xLast ), std::string( 36, '.' ) + "F." );

    System::RemoveEntity( 1002 );
    EXPECT_EQ( SpellTicks( 2, {} ), "F." );
}

TEST_F( UpdatePackages, WhatWasIdleIsShownStandingUntilJustBefore )
{
    const Gauges xFirst = { 7, 3, { 1, 2 } }, xSecond = { 7, 3, { 1, 9 } };
    ASSERT_EQ( Receive( Tick( xFirst ) ).size(), 1u );
    EXPECT_EQ( SpellTicks( 3, xFirst ), "..." );

    const Package xPackage = Tick( xSecond );
    const std::vector<Delivery> axDelivered = Receive( xPackage );
    ASSERT_EQ( axDelivered.size(), 2u );
    EXPECT_TRUE( axDelivered[0].m_xGauges == xFirst && axDelivered[1].m_xGauges == xSecond );
    // The old record comes again, dated one frame before the new one, so the client knows that
    // nothing moved during the three silent ticks.
    EXPECT_FLOAT_EQ( axDelivered[0].m_fTime, xPackage.m_fTime - 0.1f );
    EXPECT_EQ( axDelivered[1].m_fTime, xPackage.m_fTime );
    EXPECT_EQ( Receive( Tick( xSecond ) ).size(), 1u );
}

TEST_F( UpdatePackages, EntriesCarryTheTimeOfTheirFrameAndStrangersAreSkipped )
{
    // Four full updates that the client does not see. The next entry for 1031 is then a delta to a
    // record it does not have.
    for ( uint32_t uLevel = 0; uLevel < 4; ++uLevel ) // all lost
        Tick( { .m_uLevel = uLevel }, 1031 );
    // The package takes the time of its first entry's frame, 0.4 + 0.02 + 0.02 = 0.44. The entries
    // offered 20 + 25 ms later follow a time offset and are dated 45 ms after it.
    Pass( 20 );
    Pass( 20 );
    Offer( 1031, Gauges{ .m_uLevel = 4 } );
    Offer( 1032, Gauges{} );
    Pass( 20 );
    Pass( 25 );
    Offer( 100000, Gauges{} );
    Offer( MIREO_GUID_LAST, uint8_t{ 1 }, false, TINY_CLASS );
    const Package xPackage = Close();
    EXPECT_EQ( Spell( xPackage ), "dFtFF" );
    EXPECT_EQ( Summarise( xPackage )[0].m_uBits, 3u + 5 + ( 5 + 4 ) + 5 + 1 );
    EXPECT_NEAR( xPackage.m_fTime, 0.44f, 1e-4f );

    std::map<uint32_t, long> xMSecs;
    for ( const Delivery& xDelivery : Receive( xPackage ) )
        xMSecs[xDelivery.m_uGuid] = std::lrint( ( xDelivery.m_fTime - xPackage.m_fTime ) * 1000 );
    // 1031 is missing: its delta had nothing to build on and was passed over, while the entries
    // behind it were still read.
    EXPECT_EQ( xMSecs, ( std::map<uint32_t, long>{ { 1032, 0 }, { 100000, 45 }, { MIREO_GUID_LAST, 45 } } ) );
}

TEST_F( UpdatePackages, EntitiesThatAppearInTheFirstMomentsAreSentAtOnceAndBeatApart )
{
    std::map<int, int> xFullUpdatesAtTick;
    for ( int iTick = 0; iTick < 60; ++iTick )
    {
        Pass( 100 );
        for ( uint32_t uGuid = 2000; uGuid < 2040; ++uGuid )
            Offer( uGuid, Gauges{} );
        if ( const int iFull = std::ranges::count( Spell( Close() ), 'F' ) )
            xFullUpdatesAtTick[iTick] = iFull;
    }
    // All 40 go at once on tick 0. Their next full updates are spread over six ticks, 1 + 8 + 8 +
    // 8 + 8 + 7 = 40, so each entity beats once after 4.5 to 5 seconds and no single package has
    // to hold them all.
    EXPECT_EQ( xFullUpdatesAtTick,
               ( std::map<int, int>{ { 0, 40 }, { 45, 1 }, { 46, 8 }, { 47, 8 }, { 48, 8 }, { 49, 8 }, { 50, 7 } } ) );
}

TEST_F( UpdatePackages, AfterAMessageHasGoneWholeTheClientsCopyIsPutRight )
{
    const Gauges xUsual = { .m_uLevel = 3 };
    // Each case makes Offer fail and gives the entries of the five ticks after it. The first
    // leaves out Pass, so no package is open; the second is reliable; in the third, 16 does not
    // fit into four bits.
    const std::pair<std::function<bool()>, const char*> axCases[] = {
        { [] { return Offer( 1002, Gauges{ .m_uLevel = 4 } ); }, "FFFd." }, // between two packages; it is new
        { [] { return Pass( 100 ), Offer( 1002, Gauges{ .m_uLevel = 4 }, true ); }, "Fddd." },
        { [] { return Pass( 100 ), Offer( 1002, Gauges{ .m_uLevel = 16 } ); }, "dddd." },
    };
    Receive( Tick( xUsual ) );
    for ( const auto& [fnOffer, szEntries] : axCases )
    {
        EXPECT_EQ( SpellTicks( 1, xUsual ), "." );
        EXPECT_FALSE( fnOffer() );
        EXPECT_EQ( Spell( Close() ), "." );

        // Nothing has changed since the last entry, but the client half has seen something else.
        const Package xNext = Tick( xUsual );
        EXPECT_EQ( Spell( xNext ) + SpellTicks( 4, xUsual ), szEntries );
        EXPECT_EQ( Receive( xNext ).size(), 1u );
    }
    EXPECT_REPORT( "value out of range" );

    Pass( 100 );
    // Refused in turn: a class without a type, no proper GUID, and an int of 4 bytes where the
    // record has 16.
    EXPECT_FALSE( Offer( 1002, Gauges{}, false, MireoEntityClass_Glass ) );
    EXPECT_FALSE( Offer( MIREO_GUID_UNREGISTERED, Gauges{} ) );
    EXPECT_FALSE( Offer( 1002, 0 ) );
    EXPECT_REPORT( "data size do not match" );
}

TEST_F( UpdatePackages, AFullPackageTakesNoMoreAndArrivesIntact )
{
    // Each entry comes in a frame of its own, so time offsets take up room too. The counter is
    // raised only when an offer was taken, so the loop ends at the first refusal and uTaken is the
    // number that went in.
    const auto fnFill = [&]( const auto& fnOffer ) {
        uint32_t uTaken = 0;
        do
            Pass( 1 );
        while ( fnOffer( uTaken ) && ++uTaken );

        const Package xPackage = Close();
        EXPECT_LE( xPackage.m_aucBytes.size(), 1024u );
        EXPECT_GE( Receive( xPackage ).size(), uTaken );
        return xPackage.m_aucBytes;
    };

    // The first filling ends for want of bytes, the second at 255 entries: one entity whose bit
    // flips each time costs very little.
    EXPECT_GT( fnFill( []( uint32_t u ) { return Offer( MIREO_GUID_LAST - u, Gauges{} ); } ).size(), 990u );
    EXPECT_EQ( fnFill( []( uint32_t u ) { return Offer( 1000, uint8_t( u % 2 ), false, TINY_CLASS ); } )[0], 255 );
}

TEST_F( UpdatePackages, OneCrowdedPackageDoesNotCrowdTheNext )
{
    // How many of these entities are left to go whole. They tremble, but by less than is worth sending.
    auto fnOfferAll = [fTremble = 0.0f]( uint32_t uFirstGuid ) mutable {
        int iLeft = 0;
        // Thirteen calls add up to 0.13, far below the threshold of 1, so no tremble is sent once
        // an entity is known.
        fTremble += 0.01f;
        for ( uint32_t uGuid = uFirstGuid; uGuid < uFirstGuid + 200; ++uGuid )
            iLeft += !Offer( uGuid, Gauges{ .m_afValues = { fTremble, 0 } } );
        return iLeft;
    };
    // One package cannot hold all 200: the records alone take 32 + 4 + 64 = 100 bits each, 2500
    // bytes in all against 1024. Ten ticks let the rest follow.
    for ( int iTick = 0; iTick < 10; ++iTick )
        Pass( 100 ), fnOfferAll( 2000 ), Close();

    Pass( 100 );
    fnOfferAll( 3000 );
    // The newcomers have filled the package, so none of the 200 is taken, even though nothing of
    // theirs has changed enough to be sent.
    ASSERT_EQ( fnOfferAll( 2000 ), 200 );
    Close();

    Pass( 100 );
    // Being refused has not made them due for an entry. Otherwise all 200 would crowd this package
    // in turn.
    EXPECT_EQ( fnOfferAll( 2000 ), 0 );
    EXPECT_EQ( Spell( Close() ), "." );
}

TEST_F( UpdatePackages, DamageEndsAPackageAndLeavesTheClientsCopyAlone )
{
    const Gauges xKnown = { 7, 3, { 1, 2 } };
    Receive( Tick( xKnown ) );

    Bytes aucTooLong = { 0x01, 0x02, 0x18, 0x00, 0x01, 0x02, 0x07, 0x80 };
    // One byte over the limit. The start is that of a good package, so the length alone is at
    // fault.
    aucTooLong.resize( 1025 );
    const std::pair<Bytes, const char*> axCases[] = {
        { {}, "zero data size" },
        { aucTooLong, "too much data received" },
        { { 0x01, 0x02, 0x18, 0x00, 0x01 }, "invalid unpack amount" },
        { { 0x01, 0x02, 0x20, 0x00 }, "invalid field index" },
        { { 0x01, 0x02, 0x0F, 0xFC, 0x00 }, "full update value found mid-data" },
        { { 0x01, 0x02, 0x18, 0x00, 0x06, 0x03, 0xFF, 0x80 }, "is not finite" },
        { { 0x01, 0x43, 0x00, 0xF8 }, "failed to register message on client" },
        { { 0x01, 0x21, 0xF0 }, "update of no entity" },
    };
    for ( const auto& [aucBytes, szReport] : axCases )
    {
        EXPECT_THAT( Receive( { aucBytes, 1.0f } ), testing::IsEmpty() ) << szReport;
        EXPECT_REPORT( szReport );
    }

    const std::vector<Delivery> axDelivered = Receive( Tick( { 7, 4, { 1, 2 } } ) );
    ASSERT_EQ( axDelivered.size(), 1u );
    EXPECT_TRUE( axDelivered[0].m_xGauges == ( Gauges{ 7, 4, { 1, 2 } } ) );
}

TEST_F( UpdatePackages, AHostCannotFillAClientWithRecordsOfNothing )
{
    // A hundred packages of a hundred new entities each. The client delivers them all but keeps no
    // more than 4096 records.
    for ( uint32_t uGuid = 2000; uGuid < 12000; )
    {
        Pass( 100 );
        for ( int iEntry = 0; iEntry < 100; ++iEntry )
            Offer( uGuid++, uint8_t{}, false, TINY_CLASS );
        ASSERT_EQ( Receive( Close() ).size(), 100u );
    }
    EXPECT_LE( Mireo_NetMsg::FindNetMsgObject( MIREO_MSG_CLIENTUPDATE, TINY_CLASS )->m_xReceiverRecords.size(), 4096u );
}

TEST_F( UpdatePackages, TheEndOfAnObjectsHealthIsSentReliablyOnce )
{
    // Static because the observer is a plain function pointer and cannot capture. It is set to 0
    // below for a test that runs again in the same process.
    static int s_iReliable;
    s_iReliable = 0;
    Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) { s_iReliable += pxMessage->m_bReliable; };
    const Test_Barrels xBarrels;
    auto* pxBarrel = new Test_ServerBarrel;

    // The second number is the running total. The health goes 100, 50, 0, 0, 9, 0: it reaches its
    // end twice, and the blow of 0 in between sends nothing new.
    for ( const auto& [fDamage, iReliable] : { std::pair{ 50.0f, 0 }, { 50.0f, 1 }, { 0.0f, 1 }, { -9.0f, 1 }, { 9.0f, 2 } } )
    {
        pxBarrel->ApplyDamage( fDamage );
        m_xWorld->RunFrames( 18 );
        EXPECT_EQ( s_iReliable, iReliable );
    }
}

// ---- A game of barrels, recorded on the host and played back on a client ----

namespace
{
class RecordedGame : public UpdatePackages
{
protected:
    using State = Mireo_Message_PhysicalObject_Update;

    static constexpr int SECONDS_OF_ACTION = 10;

    // Twenty rest, four wander about; now and then one is hurt or changes its shape. Then all rest for five seconds.
    RecordedGame()
    {
        const Test_Barrels xBarrels;
        std::vector<Test_ServerBarrel*> apxBarrels;
        for ( int iBarrel = 0; iBarrel < 24; ++iBarrel )
        {
            apxBarrels.push_back( new Test_ServerBarrel( { 2.0f * iBarrel, 0, 0 } ) );
            m_xWorld->RunFrames( 1 );
        }

        for ( int iStep = 0; iStep < 2 * SECONDS_OF_ACTION; ++iStep )
        {
            for ( int iMover = 0; iMover < 4; ++iMover )
                apxBarrels[iMover]->m_xVelocity = { std::sin( 1.0f * iStep + iMover ), 0, 2.0f };
            // In 20 steps barrels 0 to 19 are hurt and 23 down to 4 change shape, once each. With
            // 24 barrels there may be no more than 24 steps, or the index runs out.
            apxBarrels[iStep]->ApplyDamage( 7.0f );
            apxBarrels[23 - iStep]->SetShape( iStep + 1 );
            m_xWorld->RunFrames( 30 );
        }
        m_uPackagesOfAction = s_axPackages.size();

        for ( Test_ServerBarrel* pxBarrel : apxBarrels )
            pxBarrel->m_xVelocity = {};
        // Six frames more than five seconds at 60 frames, so a full update of each barrel falls
        // into this part, which the loss test delivers complete.
        m_xWorld->RunFrames( 5 * 60 + 6 );
        for ( const Test_ServerBarrel* pxBarrel : apxBarrels )
            m_xFinalStates[pxBarrel->GetGuid()] = pxBarrel->FillClientUpdate();
    }

    // The old world is destroyed before the new one is built. The packages are static and the
    // final states are members here, so both survive.
    void BecomeClient() { m_xWorld.emplace( Test_EntityWorld::JOINED ); }

    void ExpectFinalStates() const
    {
        for ( const auto& [uGuid, xState] : m_xFinalStates )
        {
            const Test_ClientBarrel* pxShown = Test_ClientBarrel::Find( uGuid );
            ASSERT_TRUE( pxShown ) << uGuid;
            EXPECT_EQ( pxShown->GetLastReportedPosition(), xState.m_xPosition );
            EXPECT_EQ( pxShown->GetHealth(), xState.m_fHealth );
            EXPECT_EQ( pxShown->GetShapeInstance().GetShapeHashID(), xState.m_uShapeOrSkinID );
        }
    }

    size_t m_uPackagesOfAction = 0;
    std::map<uint32_t, State> m_xFinalStates;
};
}

TEST_F( RecordedGame, AClientEndsWithTheHostsStatesFiveSecondsAfterItsLastLoss )
{
    // The default seed gives the same losses on each run. At 100 percent only the packages of the
    // rest arrive, so the client has to build up all states from the full updates in them.
    std::minstd_rand xRandom;
    for ( const unsigned int uLossPercent : { 0, 20, 20, 20, 90, 100 } )
    {
        BecomeClient();
        const Test_Barrels xBarrels;
        for ( size_t uPackage = 0; uPackage < s_axPackages.size(); ++uPackage )
        {
            if ( uPackage >= m_uPackagesOfAction || xRandom() % 100 >= uLossPercent )
                Receive( s_axPackages[uPackage] );
        }
        ExpectFinalStates();
    }
}

TEST_F( RecordedGame, DamagedPackagesAreSurvived )
{
    BecomeClient();
    const Test_Barrels xBarrels;
    for ( const size_t uPackage : { size_t{ 0 }, size_t{ 2 }, size_t{ 20 }, m_uPackagesOfAction - 1 } )
    {
        Test_Fuzz( s_axPackages[uPackage].m_aucBytes, 500, [fTime = 0.0f]( std::span<const uint8_t> aucPackage ) mutable {
            // Package time and clock advance together by a tenth of a second. Rendering afterwards
            // makes use of whatever values got through.
            System::ProcessPacketOnClient( aucPackage, fTime += 0.1f );
            Test_Clock::Step( 10 );
            Mireo_Entity_System::s_xRenderableEntities.ForEach( []( Mireo_Entity_Renderable& xEntity ) { xEntity.Render(); } );
            // Damaged bytes can name new entities, which would pile up without this.
            if ( Mireo_Entity_System::s_xClientEntities.GetCount() > 50 )
                Mireo_Entity_System::Reset();
        } );
    }
}
