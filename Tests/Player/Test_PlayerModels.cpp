// The player's small parts that need no world: keys to states, the heart, and what goes on the wire.

#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Keys.h"
#include "Entity/Player/Tovak_HeartRate.h"
#include "Entity/Player/Tovak_HitDirections.h"
#include "Entity/Player/Tovak_Lean_State.h"
#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "Entity/Player/Tovak_PlayerVisibility.h"
#include "Entity/Player/Tovak_PostureInput.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_Message_Player.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Support.h"

namespace
{
// The parameter is a frame rate, so each test runs at 30, 60 and 240 frames per second and must
// meet the same numbers at each. The state under test therefore has to count seconds, not frames.
class PlayerAtRate : public testing::TestWithParam<int>
{
protected:
    template <class Step> void RunFor( float fSeconds, Step&& fnStep ) const
    {
        // Rounded to the nearest frame, not cut: 0.03 seconds at 30 frames per second are 0.9
        // frames and still give one step, where cutting would give none and a short tap would
        // vanish.
        for ( long iFrames = std::lround( fSeconds * GetParam() ); iFrames > 0; --iFrames )
            fnStep( 1.0f / GetParam() );
    }
};
INSTANTIATE_TEST_SUITE_P(, PlayerAtRate, testing::Values( 30, 60, 240 ) );
}

TEST_P( PlayerAtRate, LeansOutSlowlyAndComesBackQuickly )
{
    Tovak_Lean_State xLean;
    const auto fnHold = [&]( bool bLeft, bool bRight, float fSeconds ) {
        RunFor( fSeconds, [&]( float fStep ) { xLean.Update( bLeft, bRight, fStep ); } );
        return xLean.GetValue();
    };
    EXPECT_NEAR( fnHold( true, true, 0.2f ), -0.4f, 0.001f ); // left wins
    EXPECT_TRUE( xLean.IsInTransition() );
    // Leaning out goes at 2 per second and coming back at 1 / 0.3. From -0.4 he needs 0.4 * 0.3 =
    // 0.12 seconds, which leaves 0.08 * 2 = 0.16 for the other side. At 30 frames per second he is
    // upright at frame 3.6, so the rest of that frame must go into leaning out, or the result
    // would depend on the rate.
    EXPECT_NEAR( fnHold( false, true, 0.2f ), 0.16f, 0.001f ); // upright after 0.12 seconds, in the middle of a frame
    EXPECT_EQ( fnHold( false, true, 1.0f ), 1.0f );
    EXPECT_FALSE( xLean.IsInTransition() );
    EXPECT_NEAR( fnHold( false, false, 0.2f ), 1.0f / 3, 0.001f );
    EXPECT_EQ( fnHold( false, false, 0.2f ), 0.0f );
}

TEST_P( PlayerAtRate, TapsAndHoldsChangeThePosture )
{
    constexpr struct
    {
        TovakPosture m_eFrom;
        float m_fHeld;
        TovakPosture m_eTo;
    } axCases[] = { { TovakPosture_Standing, 0.2f, TovakPosture_Crouched }, { TovakPosture_Standing, 0.4f, TovakPosture_Prone },
                    { TovakPosture_Crouched, 0.2f, TovakPosture_Standing }, { TovakPosture_Crouched, 0.4f, TovakPosture_Prone },
                    { TovakPosture_Prone, 0.2f, TovakPosture_Crouched },    { TovakPosture_Prone, 0.4f, TovakPosture_Crouched } };
    for ( const auto& [eFrom, fHeld, eTo] : axCases )
    {
        Tovak_PostureInput xInput;
        xInput.Set( eFrom );
        const auto fnRun = [&, eBody = eFrom]( bool bHeld, float fSeconds ) {
            RunFor( fSeconds, [&]( float fStep ) { xInput.Update( false, bHeld, eBody, fStep ); } );
        };
        fnRun( false, 0.2f );
        // The first argument marks the press itself and is true for this one step; the second says
        // that the key is down. The step is a millisecond, so it hardly adds to the time held.
        xInput.Update( true, true, eFrom, 0.001f );
        fnRun( true, fHeld );
        fnRun( false, 0.1f );
        EXPECT_EQ( xInput.Get(), eTo ) << int{ eFrom } << " held " << fHeld;

        // Calling Wait before each update keeps the request alive while the body is hindered.
        // Without it, 0.7 seconds in which the body does not follow are enough for the request to
        // fall back to the posture the body has.
        RunFor( 1.0f, [&, eBody = eFrom]( float fStep ) {
            xInput.Wait();
            xInput.Update( false, false, eBody, fStep );
        } );
        EXPECT_EQ( xInput.Get(), eTo ) << "the body can't follow yet";
        fnRun( false, 0.7f );
        EXPECT_EQ( xInput.Get(), eFrom ) << "the body has refused";
    }
}

TEST_P( PlayerAtRate, ATapRightAfterAChangeOfPostureIsIgnored )
{
    Tovak_PostureInput xInput;
    const auto fnRun = [&]( bool bHeld, float fSeconds ) {
        RunFor( fSeconds, [&]( float fStep ) { xInput.Update( false, bHeld, TovakPosture_Crouched, fStep ); } );
    };
    // One input goes through the three rounds. The first tap makes him crouch; the second comes
    // less than a tenth of a second after the first was released and changes nothing; the third,
    // after a longer pause, makes him stand again.
    for ( const auto& [fPause, eThen] :
          { std::pair{ 0.2f, TovakPosture_Crouched }, { 0.04f, TovakPosture_Crouched }, { 0.2f, TovakPosture_Standing } } )
    {
        fnRun( false, fPause );
        xInput.Update( true, true, TovakPosture_Standing, 0.001f );
        fnRun( true, 0.03f );
        fnRun( false, 0.04f );
        EXPECT_EQ( xInput.Get(), eThen );
    }
}

TEST_P( PlayerAtRate, TheHeartCalmsFasterTheLowerHeLies )
{
    for ( const auto& [ePosture, fTimeConstant] : { std::pair{ TovakPosture_Standing, 18.75f }, { TovakPosture_Prone, 12.5f } } )
    {
        Tovak_HeartRate xHeart( 60.0f, 0.3f, 50.0f );
        xHeart.SetFallTime( 25.0f );
        int iBeats = 0, iSecondBeats = 0;
        const auto fnStep = [&, eNow = ePosture]( float fStep ) {
            xHeart.Update( eNow, fStep );
            iBeats += xHeart.HasBeaten();
            iSecondBeats += xHeart.HasBeatenAgain();
        };
        RunFor( 10.8f, fnStep );
        EXPECT_EQ( iBeats, 10 );
        EXPECT_EQ( iSecondBeats, 11 );

        xHeart.SetTarget( 200.0f );
        RunFor( 10.0f, fnStep );
        // After 10 seconds of a rise with a time constant of 50, the rate has made up 1 - e^-0.2 =
        // 18% of the way from 60 to 200, about 25.4 beats. One time constant of falling then
        // leaves 25.4 / e = 9.3 above 60.
        const float fExcess = 140.0f * ( 1.0f - std::exp( -10.0f / 50.0f ) );
        EXPECT_NEAR( xHeart.GetRate(), 60.0f + fExcess, 0.05f );
        xHeart.SetTarget( 60.0f );
        RunFor( fTimeConstant, fnStep );
        EXPECT_NEAR( xHeart.GetRate(), 60.0f + fExcess / std::exp( 1.0f ), 0.05f );
    }
}

TEST( PlayerVisibility, FollowsLightPostureMovementAndCover )
{
    constexpr struct
    {
        Tovak_PlayerVisibility::Circumstances m_xNow;
        float m_fVisibility, m_fExposure;
    } axCases[] = { { {}, 0.6f, 1.0f },
                    { { .m_fSpeed = 7.0f }, 1.0f, 1.0f },
                    { { .m_ePosture = TovakPosture_Crouched, .m_fShadow = 0.4f }, 0.384f, 0.6f },
                    { { .m_fShadow = 0.14f }, 0.558f, 0.8f },
                    { { .m_ePosture = TovakPosture_Prone, .m_fShadow = 1.0f }, 0.0f, 0.4f },
                    { { .m_fShadow = 1.0f, .m_bHuggingWall = true }, 0.5f, 0.4f },
                    { { .m_ePosture = TovakPosture_Prone, .m_bLightingMission = true }, 0.36f, 0.8f } };
    for ( const auto& [xNow, fVisibility, fExposure] : axCases )
    {
        Tovak_PlayerVisibility xSampler;
        // A sampler that has no past takes the first circumstances over at once, so a step of 0.01
        // seconds is enough. Later updates approach the new value gradually, as the checks after
        // this loop show.
        xSampler.Update( xNow, 0.01f );
        EXPECT_NEAR( xSampler.GetVisibilityTowards( 0.0f ), fVisibility, 0.001f );
        EXPECT_NEAR( xSampler.GetExposureTowards( 0.0f ), fExposure, 0.001f ) << fVisibility;
        EXPECT_LE( xSampler.GetVisibilityTowards( 0.7f ), 0.3001f );
        EXPECT_NEAR( xSampler.GetExposureTowards( 0.7f ), 0.4f, 0.001f );
    }

    Tovak_PlayerVisibility xSampler;
    xSampler.Update( {}, 0.01f );
    xSampler.Update( { .m_fShadow = 1.0f }, 2.0f );
    // Two seconds are one time constant here: full shadow has a target of 0, and 1/e of the 0.6 is
    // left, about 0.22.
    EXPECT_NEAR( xSampler.GetVisibility(), 0.6f / std::exp( 1.0f ), 0.001f ) << "stepping into shadow hides him only by and by";

    Tovak_PlayerVisibility xLoaded;
    // ContinueFrom gives the sampler a past. Without it the first update would jump to the value
    // for full shadow, or in the next case to the 1.0 of a runner, as in the table above.
    xLoaded.ContinueFrom( 0.8f );
    xLoaded.Update( { .m_fShadow = 1.0f }, 0.01f );
    EXPECT_NEAR( xLoaded.GetExposureTowards( 0.0f ), 0.8f, 0.001f ) << "nor does loading a game";

    Tovak_PlayerVisibility xLoadedAtARun;
    xLoadedAtARun.ContinueFrom( 1.0f );
    xLoadedAtARun.Update( { .m_fSpeed = 7.0f }, 0.01f );
    EXPECT_NEAR( xLoadedAtARun.GetVisibility(), 0.6f, 0.001f ) << "nor is he seen at once who saved while he ran";
}

TEST( PlayerHits, ShotsFromOneDirectionShareAMarkerAndTheOldestGivesWay )
{
    Tovak_HitDirections xHits;
    const auto fnShootFrom = [&]( float fHeading ) { xHits.Add( { -std::sin( fHeading ), 0.0f, -std::cos( fHeading ) } ); };
    const auto fnCount = [&] { return std::ranges::count_if( xHits.GetMarkers(), &Tovak_HitDirections::Marker::IsShown ); };

    fnShootFrom( 3.1f );
    // 3.1 and -3.1 lie on either side of the seam at Pi, 0.08 radians apart, although their
    // difference as numbers is 6.2. Comparing the plain angles would give two markers.
    fnShootFrom( -3.1f );
    EXPECT_EQ( fnCount(), 1 );
    fnShootFrom( 3.1f - Mireo_Maths::Pi );
    EXPECT_EQ( fnCount(), 2 ) << "the opposite direction is another";

    xHits.Update( 1.5f );
    for ( int iShot = 0; iShot < 9; ++iShot )
        fnShootFrom( 0.3f + 0.2f * iShot );
    // Nine shots 0.2 radians apart get a marker each. The two early ones are now 2.5 seconds old
    // and gone, while the nine at 1 second are still shown. Had a new shot pushed out a young
    // marker instead of an old one, fewer would be left.
    xHits.Update( 1.0f );
    EXPECT_EQ( fnCount(), 9 );
}

TEST( PlayerKeys, GlyphsNameActionsByDecimalDigits )
{
    const auto fnFind = []( char16_t wcGlyph ) { return Tovak_PlayerKeyConfig::FindActionOfGlyph( wcGlyph, TOVAK_GLYPH_TAP ); };
    // The last two hexadecimal digits are read as a decimal number: 0xE910 means 10, not 16.
    // 0xE90A has a digit that is not decimal, and 0xE955 is past the last action.
    EXPECT_EQ( fnFind( 0xE901 ), TOVAK_ACTION_LOOK_AXIS );
    EXPECT_EQ( fnFind( 0xE910 ), TOVAK_ACTION_INVENTORY );
    EXPECT_EQ( fnFind( 0xE954 ), TOVAK_ACTION_POWER_THROW );
    for ( const char16_t wcNone : { 0xE900, 0xE90A, 0xE955, 0xEB01 } )
        EXPECT_EQ( fnFind( wcNone ), std::nullopt );

    // The first name is compared after a second call, so GetKeyName must not hand out one buffer
    // that the next call overwrites.
    const char16_t* const wszFirst = Tovak_PlayerKeyConfig::GetKeyName( 'a', true );
    Tovak_PlayerKeyConfig::GetKeyName( 'b', true );
    EXPECT_EQ( std::u16string( wszFirst ), u"'a'" );
    EXPECT_EQ( std::u16string( Tovak_PlayerKeyConfig::GetKeyName( '\'', true ) ), u"\"'\"" );
}

TEST( PlayerKeys, MouseButtonsDoNothingElseThanWhatThePlayerGivesThem )
{
    constexpr struct
    {
        Tovak_Action m_eAction;
        int m_iKey, m_iScope, m_iPosture, m_iThrow; // the last three as they are in play
    } axCases[] = {
        { TOVAK_ACTION_FIRE, MireoKey_MouseLeft, MireoKey_MouseRight, MireoKey_MouseMiddle, MireoKey_MouseRight },
        { TOVAK_ACTION_FIRE, MireoKey_MouseRight, MireoKey_MouseLeft, MireoKey_MouseMiddle, MireoKey_MouseLeft },
        { TOVAK_ACTION_FIRE, MireoKey_MouseMiddle, MireoKey_MouseRight, MireoKey_None, MireoKey_MouseRight },
        { TOVAK_ACTION_HOLD_BREATH, MireoKey_MouseRight, MireoKey_None, MireoKey_MouseMiddle, MireoKey_MouseRight },
    };
    for ( const auto& xCase : axCases )
    {
        Tovak_PlayerKeyConfig xKeys;
        xKeys.m_aiKeys[xCase.m_eAction] = xCase.m_iKey;
        // m_aiKeys holds the player's choice, and GetKeysInPlay derives the working table from it.
        // With FIRE on the right button, scope and throw move to the left one; with FIRE on the
        // middle one, the posture is left without a key. Holding the breath on the right button
        // takes it from the scope but not from the throw.
        const Tovak_PlayerKeyConfig::Table aiKeys = xKeys.GetKeysInPlay();
        EXPECT_EQ( aiKeys[TOVAK_ACTION_SCOPE_2], xCase.m_iScope );
        EXPECT_EQ( aiKeys[TOVAK_ACTION_POSTURE_2], xCase.m_iPosture );
        EXPECT_EQ( aiKeys[TOVAK_ACTION_POWER_THROW], xCase.m_iThrow );
    }
}

TEST( PlayerCommands, PackIntoTwelveBytesAndBack )
{
    Tovak_Msg_Player_Commands xCommand;
    xCommand.SetFrameTime( 0.0335f );
    xCommand.SetAxes( 2.1f, -1.9f );
    xCommand.SetOrient( 0.0f, -Mireo_Maths::Pi );
    xCommand.m_uFlags = TovakCommand_Drop | TovakCommand_ActionKey;
    xCommand.m_ucHeldItem = TOVAK_ITEM_DOGTAG;
    xCommand.m_aucSlots[1] = 1;
    xCommand.m_ePosture = TovakPosture_Prone;

    Mireo_BitPacker xPacker( 16 );
    xCommand.Pack( xPacker );
    // The exact bytes are the agreement between client and server. A changed order or width could
    // still pass the way there and back below, since both ends change together, but it fails here.
    EXPECT_THAT( xPacker.GetData(),
                 testing::ElementsAre( 0x00, 0x87, 0xFC, 0x06, 0x00, 0x00, 0x06, 0x00, 0x00, 0x19, 0xC0, 0x06 ) );

    Mireo_BitUnpacker xReader( xPacker.GetData() );
    Tovak_Msg_Player_Commands xBack;
    xBack.Unpack( xReader );
    EXPECT_EQ( xBack, xCommand );

    const std::vector<uint8_t> aucPlain = Test_Pack( xCommand );
    ASSERT_EQ( aucPlain.size(), 24 );
    EXPECT_EQ( aucPlain[19], TovakPosture_Prone );
}

TEST( PlayerCommands, APackageFromAPeerIsCheckedWhole )
{
    Tovak_Message_PlayerPackage xPackage = { { 1, 2, 3 }, 65535, {} };
    xPackage.m_axCommands[0].m_uCount = 4;
    xPackage.m_axCommands[2].m_uCount = 1;
    xPackage.m_axCommands[2].m_axCommands[0].m_cWalkAxis = -7;
    const std::vector<uint8_t> aucSound = Test_Pack( xPackage );
    ASSERT_EQ( aucSound.size(), 16 + 5 * 12 );

    Tovak_Message_PlayerPackage xRead;
    const auto fnRead = [&]( std::span<const uint8_t> aucBytes ) { return Mireo_Message( 0, 0, aucBytes ).Read( xRead = {} ); };
    ASSERT_TRUE( fnRead( aucSound ) );
    EXPECT_EQ( xRead.m_axCommands[2].Get()[0].m_cWalkAxis, -7 );

    std::vector<uint8_t> aucFiveInOne = aucSound;
    aucFiveInOne[14] = 5;
    aucFiveInOne[15] = 0;
    EXPECT_FALSE( fnRead( aucFiveInOne ) );
    std::vector<uint8_t> aucNoSuchPosture = aucSound;
    // The last byte ends with the posture of the last command. Setting both low bits gives 3,
    // which is no posture, and one bad command is enough to refuse the package.
    aucNoSuchPosture.back() |= 3;
    EXPECT_FALSE( fnRead( aucNoSuchPosture ) );

    Test_Fuzz( aucSound, 2000, [&]( std::span<const uint8_t> aucDamaged ) {
        // A damaged package may still be a legal one, so being read is no failure. What must hold
        // is that a package which is accepted contains valid commands throughout.
        if ( !fnRead( aucDamaged ) )
            return;
        for ( const Tovak_CommandList& xList : xRead.m_axCommands )
            EXPECT_TRUE( std::ranges::all_of( xList.Get(), &Tovak_Msg_Player_Commands::IsValid ) );
    } );
}
