// The sound system as a whole, judged by what leaves the mixer. Every wave and stream is a constant, so a sample is a volume.

#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_MetaMusic.h"
#include "ChunkSystem/Mireo_Chunk_Phonons.h"
#include "ChunkSystem/Mireo_Chunk_StreamingBackgroundSound.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Timers.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "Media/Content_MovieWriter.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Sound/Mireo_MetaMusic_System.h"
#include "Sound/Mireo_Mixer.h"
#include "Sound/Mireo_ModuleReverb_System.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Phonon.h"
#include "Sound/Mireo_Sound_State.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"
#include "Sound/Tovak_Music_System.h"
#include "Sound/Tovak_Sound.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_World.h"
#include "Toolkit/Content_Wave.h"
#include "Weapons/Tovak_Item_Type.h"

using Sounds = Mireo_Sound_System;
using testing::ElementsAre;

namespace
{
constexpr int LONG = 1, SHORT = 2; // 10 s and 0.1 s
// A wave at level 0.5 comes out as 16383, so a reading of 1 is one sound at full volume. The other
// half of the 16-bit range leaves room for a second one on top without clipping.
constexpr float FULL = 16383;      // a sample of theirs

std::vector<uint8_t> MakeWave( float fSeconds, float fLevel = 0.5f )
{
    return Content_Wave( fSeconds ).Change( [=]( float, float ) { return fLevel; } ).Encode();
}

// Each test gets a running sound system with two waves loaded and a mixer that renders when Step
// asks for it, so what is heard depends on counted frames and not on real time.
class Sound : public testing::Test
{
protected:
    Sound()
    {
        Mireo_Mixer::SetManual( true );
        Mireo_FileAccess::Initialise();
        Sounds::Initialise();
        Sounds::LoadSound( MakeWave( 10 ), LONG, 0 );
        Sounds::LoadSound( MakeWave( 0.1f ), SHORT, 0 );
        Step();
    }
    ~Sound() override
    {
        // This body runs before the members go, so the sound system and file access shut down
        // while the world and the folders still exist. Camera and reverb are global and would
        // carry over into the next test.
        Sounds::Shutdown();
        Mireo_ModuleReverb_System::Reset();
        Mireo_Camera::SetPosition( {} );
        Mireo_FileAccess::Shutdown();
    }

    void Step()
    {
        // The world goes first, then Update, then Render, so that a change made before the call is
        // already in the block that is read here.
        m_xWorld.Step();
        Sounds::Update();
        // Room for 735 stereo pairs. Render is asked for SAMPLE_RATE / m_iFramesPerSecond of them,
        // so a frame rate that makes this quotient larger does not fit.
        int16_t asOut[2 * 735];
        Mireo_Mixer::Render( asOut, Mireo_Mixer::SAMPLE_RATE / m_xWorld.m_iFramesPerSecond );
        // Index 1000 is the left half of pair 500 and 1001 its right half. The block must be
        // longer than 500 pairs, which also limits how high the frame rate may be set.
        m_fLeft = asOut[1000] / FULL;
        m_fRight = asOut[1001] / FULL;
    }

    float After( float fSeconds )
    {
        // Rounded, because a product just under a whole number would lose a frame if it were cut
        // off. After( 1 / 60.0f ) is one step at 60 frames a second.
        for ( long iSteps = std::lround( fSeconds * float( m_xWorld.m_iFramesPerSecond ) ); iSteps > 0; --iSteps )
            Step();
        return m_fLeft;
    }

    void WriteStream( const std::string& xName, float fSeconds, float fShare = 1 )
    {
        // Halved so that a share of 1 reads as 1, like the waves in memory. A negative share gives
        // negative samples, by which a test can tell two streams apart in their sum.
        m_xFolders.m_xData.Write( xName, MakeWave( fSeconds, fShare / 2 ) );
    }

    void Load( std::span<const uint8_t> aucFile )
    {
        m_xFolders.m_xData.Write( "level.pc", aucFile );
        Mireo_Chunk_Loaders::LoadFile( "level.pc" );
    }

    Test_GameFolders m_xFolders;
    Test_World m_xWorld;
    float m_fLeft = 0, m_fRight = 0;
};

// A volume of 0.5 gives 0.354, which is 9 dB down. Sounds follow this curve, while music and
// background streams are expected at their plain volume.
float Gain( float fVolume ) // 30 dB a decade
{
    return std::pow( fVolume, 1.5f );
}
}

TEST_F( Sound, IsHeardByItsDistanceAndBearing )
{
    constexpr float FAR_EAR = 0.251f, HALF_WAY = 0.501f; // -12 and -6 dB
    struct Case
    {
        Mireo_Vector_3 m_xPosition;
        float m_fHeading, m_fLeft, m_fRight;
    };
    // The sound is full up to 2 units and silent from 10, so at 6 it has ( 10 - 6 ) / ( 10 - 2 ) =
    // 0.5 of its volume. Straight to one side the far ear loses 12 dB, at 45 degrees half of that.
    // Inside the inner range the loss shrinks with the distance: 6 dB at 1 unit, none at 0. Front
    // and back sound alike, and a position that is not a number must give silence.
    const Case axCases[] = { { { 0, 0, 0 }, 0, 1, 1 },          { { 0, 0, 6 }, 0, Gain( 0.5f ), Gain( 0.5f ) },
                             { { 0, 0, -2 }, 0, 1, 1 },         { { 0, 0, 10 }, 0, 0, 0 },
                             { { 2, 0, 0 }, 0, FAR_EAR, 1 },    { { 1, 0, 0 }, 0, HALF_WAY, 1 },
                             { { 0, 0, 2 }, 90, 1, FAR_EAR },   { { -1.4142f, 0, -1.4142f }, 0, 1, HALF_WAY },
                             { { -2, 0, 0 }, 180, FAR_EAR, 1 }, { { NAN, 0, 0 }, 0, 0, 0 } };
    int iSound = Sounds::PlayLooping3DSound( LONG, &axCases[0].m_xPosition, 10, 2 );
    for ( const Case& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0, Mireo_Maths::DegToRad( xCase.m_fHeading ), 0 } );
        Sounds::SetSoundPosition( iSound, xCase.m_xPosition );
        Step();
        EXPECT_NEAR( m_fLeft, xCase.m_fLeft, 0.01f );
        EXPECT_NEAR( m_fRight, xCase.m_fRight, 0.01f );
    }

    // A box that is long along z, turned to lie along x.
    Sounds::SetSoundPosition( iSound, { 6, 0, 0 } );
    Sounds::SetSoundPanning( iSound, false );
    // At x = 6 the sound is beyond the 4 units that the outer box reaches along x. Turned by 90
    // degrees, the box reaches 10 units that way, and ( 10 - 6 ) / ( 10 - 2 ) = 0.5 is left.
    // Panning is off because the left ear, which is read, would be the far one.
    Sounds::SetSoundBoxRanges( iSound, { 2, 2, 2 }, { 4, 4, 10 } );
    Sounds::SetSoundUseBoxRanges( iSound, true );
    EXPECT_EQ( After( 0.1f ), 0 );
    Sounds::SetSoundOrientation( iSound, Mireo_Quat::FromAxisAngle( Mireo_Maths::Deg90, { 0, 1, 0 } ) );
    Sounds::SetSoundUseOrientation( iSound, true );
    EXPECT_NEAR( After( 0.1f ), Gain( 0.5f ), 0.01f );
    Sounds::DestroySound( iSound );
}

TEST_F( Sound, SinksToAFifthWhenItsModuleLeavesThePicture )
{
    m_xWorld.AddFloor( -10, 10, -10, 10 ).Build();
    Mireo_Module_System::GetModule( 0 ).m_ucVisible = 1;
    // About 1.4 units from the camera, within the inner range of 2, and straight ahead in x.
    // Neither distance nor panning takes anything away, so what changes below comes from the
    // module.
    const Mireo_Vector_3 xPosition = { 0, -1, 1 };
    int iSound = Sounds::PlayLooping3DSound( LONG, &xPosition, 10, 2 );
    EXPECT_NEAR( After( 0.1f ), 1, 0.01f );
    Mireo_Module_System::GetModule( 0 ).m_ucVisible = 0;
    // The volume falls by 3 a second: 0.1 s takes it from 1 to 0.7. After 0.3 s it would be 0.1,
    // but it stops at 0.2.
    EXPECT_NEAR( After( 0.1f ), Gain( 0.7f ), 0.01f );
    EXPECT_NEAR( After( 0.2f ), Gain( 0.2f ), 0.01f );
    Sounds::DestroySound( iSound );
}

TEST_F( Sound, SixOfAKindPlayWithoutAllocatingAndAllHandlesComeHome )
{
    Sounds::MapSound( 20, SHORT );
    Sounds::MapSound( 21, 20 );
    // An ID that has a wave refuses a second one and keeps the first. The silence 0.15 s after the
    // shots shows that SHORT is not 5 s long now.
    EXPECT_FALSE( Sounds::LoadSound( MakeWave( 5 ), SHORT, 0 ) );

    const uint64_t ullAllocations = Test_CountAllocations();
    // The first six are accepted and the last two refused.
    for ( int i = 0; i < 8; ++i )
        EXPECT_EQ( Sounds::PlayOneShotSound( SHORT, 0.1f ), i < 6 );
    // 21 leads through 20 to the same wave, yet it still plays, so the limit of six is not counted
    // by the wave. That makes seven sounds in the sum below.
    EXPECT_TRUE( Sounds::PlayOneShotSound( 21, 0.1f ) );
    EXPECT_EQ( Test_CountAllocations(), ullAllocations );
    EXPECT_NEAR( After( 0.05f ), 7 * Gain( 0.1f ), 0.01f );
    EXPECT_EQ( After( 0.1f ), 0 );
    // Nobody destroys a one-shot sound. Its handle must come back by itself once the wave has
    // ended, or the handles would run out.
    EXPECT_EQ( g_xSoundState.m_xHandles.GetNumActive(), 0 );

    // The table already holds the waves and mappings from above, so as many new IDs as it has
    // places cannot all fit. The surplus must be reported and not written past the end.
    for ( int iSoundID = 100; iSoundID < 100 + int( MIREO_MAX_NUMBER_OF_LOADED_SOUNDS ); ++iSoundID )
        Sounds::MapSound( iSoundID, SHORT );
    EXPECT_REPORT( "No more space!" );
}

TEST_F( Sound, APauseHoldsWhatPlaysAndRevivesNothing )
{
    const Mireo_Vector_3 xFar = { 0, 0, 50 };
    // The first has played to its end before the pause, and the second loops 40 units out of
    // range. Both handles belong to the test, which destroys them at the end.
    int aiSounds[] = { Sounds::CreateSound( SHORT ), Sounds::PlayLooping3DSound( LONG, &xFar, 10, 2 ) };
    Sounds::PlaySound( aiSounds[0], false );
    EXPECT_EQ( After( 0.2f ), 0 );
    Sounds::PlayOneShotSound( SHORT, 0.25f );

    Sounds::PauseAllSounds();
    // The loop comes into range during the pause and must still wait for the resume.
    Mireo_Camera::SetPosition( xFar );
    EXPECT_EQ( After( 1 ), 0 );
    Sounds::ResumeAllSounds();
    // The 1 is the loop, now in range. The one-shot is still heard after a pause ten times its
    // length, so paused time does not use it up. The finished sound would add another 1 if the
    // resume revived it.
    EXPECT_NEAR( After( 0.05f ), 1 + Gain( 0.25f ), 0.01f );

    Mireo_Camera::SetPosition( {} );
    After( 0.3f );
    // Out of range a loop is stopped and not just turned down, though its handle stays valid and
    // it can start again.
    EXPECT_FALSE( Sounds::IsSoundPlaying( aiSounds[1] ) );
    std::ranges::for_each( aiSounds, Sounds::DestroySound );
}

TEST_F( Sound, SlowMotionStretchesAndTheMasterVolumeScales )
{
    Mireo_Timers::SetTimeScale( 0.25f );
    Sounds::PlayOneShotSound( SHORT, 1 );
    Sounds::SetCategoryVolume( MIREO_SOUND_CATEGORY_MASTER, 0.5f );
    // At a quarter of the speed the 0.1 s wave lasts 0.4 s: still heard at 0.35 s, over at 0.45 s.
    EXPECT_NEAR( After( 0.35f ), Gain( 0.5f ), 0.01f );
    EXPECT_EQ( After( 0.1f ), 0 );
}

TEST_F( Sound, AReplaceableOneIsReadWhenAskedFor )
{
    std::vector<uint8_t> aucFile = MakeWave( 1 );
    // Twelve bytes in front of the wave make sure that the offset given to SetReplaceableSound is
    // used. Read from the start of the file, this would be no wave.
    aucFile.insert( aucFile.begin(), 12, 0 );
    m_xFolders.m_xData.Write( "speech.mro", aucFile );
    Mireo_DirectSound::InitialiseReplaceableSounds( "speech.mro" );
    ASSERT_TRUE( Mireo_DirectSound::SetReplaceableSound( 30, 12, uint32_t( aucFile.size() - 12 ) ) );
    // Asking for LONG, which is loaded already, counts as success too.
    EXPECT_TRUE( Sounds::LoadSoundData( 30 ) && Sounds::LoadSoundData( LONG ) && Sounds::PlayOneShotSound( 30, 1 ) );
    EXPECT_NEAR( After( 0.1f ), 1, 0.01f );

    Sounds::Reset();
    EXPECT_FALSE( Sounds::IsSoundLoaded( 30 ) );
}

TEST_F( Sound, OnePieceFadesOutAndTheNextComesHalfASecondLater )
{
    WriteStream( "sounds/music/suspens1.wav", 1 );
    WriteStream( "sounds/music/tension1.wav", 4 );
    // A sixty-fourth is exact in binary, so a countdown meets 0 itself, where sixtieths end a
    // little to one side of it. The second round starts from silence, since the first ends with no
    // track.
    for ( const int iRate : { 60, 64 } ) // at 64 every wait ends at exactly 0
    {
        m_xWorld.m_iFramesPerSecond = iRate;
        Mireo_Music::Play( 1, true, 0 );
        EXPECT_EQ( After( 0.4f ), 0 );
        // The wave is 1 s long, so hearing it at about 2.9 s means that it has looped.
        EXPECT_NEAR( After( 3 ), 1, 0.01f );

        Mireo_Music::Play( 5, false, 2 );
        EXPECT_EQ( Mireo_Music::GetCurrentTrack(), 5u );
        // The old piece fades over 2 s and is at half after one. At 2.25 s the fade is over and
        // the half second of silence runs. At 3 s the new piece is 0.5 s into its own fade of 2 s,
        // which gives 0.25.
        EXPECT_NEAR( After( 1 ), 0.5f, 0.03f );
        EXPECT_EQ( After( 1.25f ), 0 );
        EXPECT_NEAR( After( 0.75f ), 0.25f, 0.03f );
        Mireo_Music::Pause( true );
        EXPECT_EQ( After( 5 ), 0 );
        Mireo_Music::Resume( true );
        // Half a second was heard before the pause, so this is 3.5 s into a piece of 4 s. The five
        // seconds of pause do not count, and one second more takes it past its end.
        EXPECT_NEAR( After( 3 ), 1, 0.01f );
        EXPECT_EQ( After( 1 ), 0 );
        EXPECT_EQ( Mireo_Music::GetCurrentTrack(), 0u );
    }
    Mireo_Music::Play( 137, false, 0 );
    EXPECT_REPORT( "no music track 137" );
}

TEST_F( Sound, APieceGoesOnFromItsCueUnlessItIsNearlyOver )
{
    WriteStream( "sounds/music/tension1.wav", 9 );
    Mireo_Music::Play( 5, false, 0 );
    After( 3.5f );
    const Mireo_MusicCue xCue = Mireo_Music::GetCue();
    // Of the 3.5 s the first half second is the wait before the piece, which leaves 3.
    EXPECT_NEAR( xCue.m_fPosition, 3, 0.1f );

    Mireo_Music::Play( xCue, 0 );
    EXPECT_EQ( Mireo_Music::GetCue().m_fPosition, xCue.m_fPosition ); // also while it is still to begin
    After( 2.5f );
    // The piece went on from 3 and is now at about 5 of 9 s. With 4 s left there is no cue to
    // return to, where with 6 s left there was.
    EXPECT_EQ( Mireo_Music::GetCue().m_uTrack, 0u );
    // About 8.5 s into the piece, and a second later it is over. Had it begun at 0 again, it would
    // still be heard then.
    EXPECT_NEAR( After( 3.5f ), 1, 0.01f );
    EXPECT_EQ( After( 1 ), 0 );
}

TEST_F( Sound, TheMetaMusicLeadsFromStateToState )
{
    // Each state is as loud as its number says, and has two seconds: two bars.
    Mireo_MetaMusicTrack xTrack = { .m_xName = "track", .m_uTrackHash = 7, .m_fMaxStableTime = 12, .m_fTempo = 240 };
    // Action gets no file, which the change of state further down relies on.
    for ( int iState = 0; iState < MireoMetaMusic_Action; ++iState )
    {
        xTrack.m_axFiles.push_back( { std::to_string( iState ) + ".wav" } );
        xTrack.m_axStates[iState] = { iState, 1 };
        WriteStream( xTrack.m_axFiles.back().m_xName, 2, float( iState + 1 ) / 10 );
    }
    Mireo_ChunkWriter xFile;
    Mireo_Chunk_MetaMusic::Write( xFile, std::span( &xTrack, 1 ) );
    Load( xFile.Finish() );

    // Notes a state when sound follows silence, so a piece that is repeated counts again, and two
    // pieces without a gap between them would count as one. Silence reads as -1, because state 0
    // already has a level of 0.1.
    const auto fnListen = [&]( float fSeconds ) {
        std::vector<int> aiStates;
        for ( int iHeard = -1; ( fSeconds -= 0.1f ) > 0; )
        {
            const int iBefore = std::exchange( iHeard, int( std::lround( After( 0.1f ) * 10 ) ) - 1 );
            if ( iHeard >= 0 && iBefore < 0 )
                aiStates.push_back( iHeard );
        }
        return aiStates;
    };
    Mireo_MetaMusic_System::PlayTrackByHash( 7, false );
    EXPECT_THAT( fnListen( 5.8f ), ElementsAre( MireoMetaMusic_Intro, MireoMetaMusic_Ambient, MireoMetaMusic_Ambient ) );

    // It has no action, so tension takes its place: from the bar line in the middle of the piece on.
    Mireo_MetaMusic_System::ChangeState( MireoMetaMusic_Action );
    // The second ambient piece began about 0.3 s ago and its bar line is at 1 s. It is therefore
    // still heard after 0.5 s, and after 1 s the gap before the next piece has come.
    EXPECT_NEAR( After( 0.5f ), 0.3f, 0.01f );
    EXPECT_EQ( After( 0.5f ), 0 );
    EXPECT_THAT( fnListen( 4 ), ElementsAre( MireoMetaMusic_AmbientToTension, MireoMetaMusic_Tension ) );
    // With no further ChangeState the track has to wind down by itself within these 20 s.
    EXPECT_EQ( fnListen( 20 ).back(), MireoMetaMusic_Outro );

    // Other music takes over for good.
    Mireo_MetaMusic_System::PlayTrackByHash( 7, false );
    Mireo_MetaMusic_System::ChangeState( MireoMetaMusic_Tension );
    // Tension is asked for before the intro is heard. The intro still plays, but the ambient piece
    // is left out.
    EXPECT_THAT( fnListen( 4 ), ElementsAre( MireoMetaMusic_Intro, MireoMetaMusic_AmbientToTension ) );
    Mireo_Music::PlayFile( "7.wav", 1, false, 0 );
    // The file lasts 2 s and is not looped, so the rest of the 8 s would show the track if it came
    // back.
    EXPECT_THAT( fnListen( 8 ), ElementsAre( 7 ) );
}

TEST_F( Sound, PhononsPlayOnceRepeatedlyOrWithoutEnd )
{
    struct Case
    {
        Mireo_PhononSettings m_xSettings;
        int m_iPlaysInTenSeconds, m_iPlaysAfterComingBack;
    };
    // Without a pause between repeats there is no silence to count from, so an endless phonon
    // counts as one play. In the last case the delay of 3 s leaves room for three plays. The five
    // after coming back show that the delay is not waited for again, since plays 2 s apart would
    // fit at most four times into the remaining 7 s.
    const Case axCases[] = { { {}, 1, 0 },
                             { { .m_bRestartInRange = true }, 1, 1 },
                             { { .m_bStartEnabled = false }, 0, 0 },
                             { { .m_bRepeat = true }, 1, 1 },
                             { { .m_fMinInterval = 2, .m_fMaxInterval = 2, .m_fInitialDelay = 3, .m_bRepeat = true }, 3, 5 } };
    const auto fnCountPlays = [&] {
        int iPlays = 0;
        for ( int iStep = 0; iStep < 600; ++iStep )
        {
            // Read before After overwrites m_fLeft. A play is counted on the first frame that is
            // heard after a silent one.
            const bool bWasSilent = m_fLeft == 0;
            iPlays += After( 1 / 60.0f ) > 0 && bWasSilent;
        }
        Mireo_Camera::SetPosition( { 20, 0, 0 } );
        EXPECT_EQ( After( 1 ), 0 );
        Mireo_Camera::SetPosition( {} );
        return iPlays;
    };
    for ( Case xCase : axCases )
    {
        xCase.m_xSettings.m_eSoundID = SHORT;
        Mireo_ChunkWriter xFile;
        Mireo_Chunk_Phonons::Write( xFile, std::span( &xCase.m_xSettings, 1 ) );
        Load( xFile.Finish() );
        EXPECT_EQ( fnCountPlays(), xCase.m_iPlaysInTenSeconds );
        EXPECT_EQ( fnCountPlays(), xCase.m_iPlaysAfterComingBack );
        // Otherwise this case's phonon would sound along with the next one.
        Mireo_Phonon::Reset();
    }
}

TEST_F( Sound, ARoomTakesOverFromTheOutdoorsAndGivesBack )
{
    WriteStream( "out.wav", 1, 1 );
    // The room's stream is negative, so the sign of the sum tells which of the two is louder.
    WriteStream( "in.wav", 1, -1 );
    const Mireo_AABB xRoom = { 10, 20, -5, 5, -5, 5 }, xNextRoom = { 22, 30, -5, 5, -5, 5 };
    Mireo_ChunkWriter xFile;
    Mireo_Chunk_StreamingBackgroundSound::Write(
        xFile, { "out.wav",
                 0.8f,
                 { { "in.wav", 0.5f, xRoom, xRoom.Grown( 4 ) }, { "in.wav", 0.5f, xNextRoom, xNextRoom.Grown( 4 ) } } } );
    Load( xFile.Finish() );

    // Half of 0.8 after a quarter of a second: the stream fades in over half a second.
    EXPECT_NEAR( After( 0.25f ), 0.4f, 0.04f );
    for ( const auto& [fX, fHeard] :
          { std::pair{ 0.0f, 0.8f }, { 8, 0.4f - 0.25f }, { 15, -0.5f }, { 25, -0.5f }, { 40, 0.8f } } )
    {
        Mireo_Camera::SetPosition( { fX, 0, 0 } );
        EXPECT_NEAR( After( 1.3f ), fHeard, 0.02f ) << fX;
    }
    Sounds::s_bAmbientSoundsSuppressed = true;
    EXPECT_EQ( After( 0.1f ), 0 );
}

TEST_F( Sound, DamagedWavesAndChunksDoNoHarm )
{
    m_xWorld.AddFloor( -10, 10, -10, 10 ).Build();
    // A wave may be refused, but one that is accepted must also survive being played. It is kept
    // tiny so that much of the damage falls on the header.
    Test_Fuzz( MakeWave( 0.002f ), 500, [&]( std::span<const uint8_t> aucWave ) {
        if ( !Sounds::LoadSound( aucWave, 40, 0 ) )
            return;
        Sounds::PlayOneShotSound( 40, 1 );
        After( 0.04f );
        // Frees ID 40, which would refuse the next wave while it still has one.
        Sounds::Reset();
    } );

    // The resets above have unloaded the fixture's waves as well, and the phonons need this one.
    Sounds::LoadSound( MakeWave( 0.01f ), SHORT, 0 );
    WriteStream( "a.wav", 0.05f );
    Mireo_PhononSettings axPhonons[] = { { .m_eSoundID = SHORT, .m_bRepeat = true },
                                         { .m_eSoundID = SHORT, .m_bUseBoxRanges = true } };
    Mireo_MetaMusicTrack xTrack = { .m_uTrackHash = 7, .m_axStates = { { { 0, 1 } } }, .m_axFiles = { { "a.wav" } } };
    Mireo_ChunkWriter xFile;
    Mireo_Chunk_Phonons::Write( xFile, axPhonons );
    Mireo_Chunk_MetaMusic::Write( xFile, std::span( &xTrack, 1 ) );
    Mireo_Chunk_StreamingBackgroundSound::Write( xFile,
                                                 { "", 1, { { "a.wav", 1, { 1, 2, 1, 2, 1, 2 }, { -3, 3, -3, 3, -3, 3 } } } } );
    xFile.Begin( "MRVB", 0, 0, { 1, 2 } ).I32( 3 ).End();
    Load( xFile.Finish() );
    Mireo_Camera::SetPosition( { 0, -1, 0 } );
    Step();
    // The undamaged file has to load without a report first, so that the damage below is done to
    // chunks that work.
    EXPECT_EQ( Mireo_DirectSound::GetReverb().m_fTime, 1000 );
    EXPECT_NO_REPORTS();

    Test_Fuzz( xFile.Finish(), 300, [&]( std::span<const uint8_t> aucFile ) {
        // Each round starts empty, so that nothing from the file before is left to play. The
        // damaged track may be missing when it is asked for by its hash, and that must do no harm
        // either.
        Sounds::Reset();
        Mireo_ModuleReverb_System::Reset();
        Sounds::LoadSound( MakeWave( 0.01f ), SHORT, 0 );
        Load( aucFile );
        Mireo_MetaMusic_System::PlayTrackByHash( 7, false );
        After( 0.04f );
    } );
}

TEST_F( Sound, AStreamThatIsCutShortFallsSilentWithAReport )
{
    std::vector<uint8_t> aucWave = Content_MovieWriter::EncodeWav(
        std::vector<int16_t>( 4 * Mireo_Mixer::SAMPLE_RATE * Mireo_Mixer::CHANNELS, int16_t( FULL ) ) );
    m_xFolders.m_xData.Write( "whole.wav", aucWave );
    // The header still announces 4 s, but the data ends just before 2 s.
    aucWave.resize( aucWave.size() / 2 );
    m_xFolders.m_xData.Write( "half.wav", aucWave );

    Mireo_Music::PlayFile( "whole.wav", 1, true, 0 );
    // The looped piece of 4 s has passed its seam by now, and reaching the end of a whole file is
    // no damage.
    EXPECT_NEAR( After( 6 ), 1, 0.01f );
    EXPECT_NO_REPORTS();

    Mireo_Music::PlayFile( "half.wav", 1, false, 0 );
    // With the half second of wait this is 1.5 s into the data, and the next reading at 2.5 s is
    // past its end. The track is checked once the announced 4 s are over too. The damage is
    // reported once and not on each frame.
    EXPECT_NEAR( After( 2 ), 1, 0.01f );
    EXPECT_EQ( After( 1 ), 0 );
    After( 2 );
    EXPECT_EQ( Mireo_Music::GetCurrentFileHash(), 0u );
    EXPECT_THAT( Test_TakeReports(), ElementsAre( testing::HasSubstr( "half.wav is damaged" ) ) );
}

TEST_F( Sound, TheMissionsMusicFollowsTheDanger )
{
    // Static, so that the callback can read it without a capture.
    static float s_fDanger;
    const auto fnIsBattle = []( uint32_t uTrack ) { return uTrack >= 125 && uTrack <= 130; };
    const auto fnIsTension = []( uint32_t uTrack ) { return uTrack >= 88 && uTrack <= 92; };
    const auto fnTrackAfter = []( float fSeconds, float fDanger, int eMission = 9 ) {
        s_fDanger = fDanger;
        // An eighth is exact in binary, so 20 s are exactly 160 calls. The mixer does not run
        // here: the track is known as soon as it is chosen.
        for ( ; fSeconds > 0; fSeconds -= 0.125f )
            Tovak_Music_System::Choose( eMission, 0.125f,
                                        { [] { return s_fDanger; }, [] { return false; }, [] { return TOVAK_LULL_NONE; } } );
        return Mireo_Music::GetCurrentTrack();
    };

    Tovak_Music_System::Reset();
    // Low danger brings no music however long it lasts, and mission 8 has none even in high
    // danger.
    EXPECT_EQ( fnTrackAfter( 20, 0.55f ), 0u );
    EXPECT_EQ( fnTrackAfter( 20, 1.65f, 8 ), 0u );
    // Danger must last for more than 2 s. Once chosen, tension stays even when the danger has
    // gone.
    EXPECT_EQ( fnTrackAfter( 2, 1.1f ), 0u );
    EXPECT_PRED1( fnIsTension, fnTrackAfter( 0.5f, 1.1f ) );
    EXPECT_PRED1( fnIsTension, fnTrackAfter( 10, 0 ) );
    Mireo_Music::Stop( 0 );

    for ( int iBattle = 0; iBattle < 2; ++iBattle )
    {
        // After a piece the next one waits between 155 and 175 s, whatever the danger. Battle
        // music outlives the danger by 5 s and is gone half a second later.
        EXPECT_EQ( fnTrackAfter( 155, 1.65f ), 0u );
        EXPECT_PRED1( fnIsBattle, fnTrackAfter( 20, 1.65f ) );
        EXPECT_PRED1( fnIsBattle, fnTrackAfter( 5, 0 ) );
        EXPECT_EQ( fnTrackAfter( 0.5f, 0 ), 0u );
    }
    // After two battles in a row it is tension's turn, though the danger is the same as before.
    EXPECT_PRED1( fnIsTension, fnTrackAfter( 180, 1.65f ) );
}

TEST_F( Sound, AVolumeGadgetIsHeardWhileItIsChanged )
{
    Sounds::MapSound( Tovak_Menu_Gadget_Volume::SAMPLE_SOUND, SHORT );
    WriteStream( "sounds/music/suspens1.wav", 10 );
    Mireo_Music::Play( 1, false, 0 );
    After( 1 );

    float fVolume = 1;
    Mireo_Menu_Item_Text xText;
    Tovak_Menu_Gadget_Volume xGadget( xText, fVolume, MIREO_SOUND_CATEGORY_MUSIC );
    for ( int iStep = 0; iStep < 10; ++iStep )
    {
        xGadget.HandleData( Tovak_Menu_Gadget::DATA_PREVIOUS );
        xGadget.Update();
        Step();
    }
    // Ten steps down take the volume from 1 to 0.5. The music follows it directly and the sample
    // by Gain, and the samples do not pile up although the volume changed several times.
    EXPECT_NEAR( m_fLeft, 0.5f + Gain( 0.5f ), 0.01f ); // the music, and one sample
    EXPECT_NEAR( After( 0.2f ), 0.5f, 0.01f );
}

TEST_F( Sound, ShotsCarryByTheirKindAndTheLevelsScales )
{
    constexpr int RIFLE = 4001, CANNON = 4007;
    Sounds::MapSound( RIFLE, SHORT );
    Sounds::MapSound( CANNON, SHORT );
    const auto fnHear = [&]( int iSoundID, Tovak_Item_Type eItem, float fDistance, bool bOwn, bool bFirstPerson ) {
        // The shot before must have ended, or its 0.1 s would be added to this one.
        After( 0.2f );
        Tovak_Sound::PlayWeaponFireSound( iSoundID, eItem, { 0, 0, fDistance }, bOwn, bFirstPerson );
        return After( 0.05f );
    };
    // One's own rifle in first person is full at any distance, here 50. Seen from outside it has
    // 0.9, and someone else's three quarters of that, 0.675. A shell is still heard at 900 units,
    // and the first-person rule does not lift it to 1.
    EXPECT_NEAR( fnHear( RIFLE, TOVAK_ITEM_SPRINGFIELD, 50, true, true ), 1, 0.01f );
    EXPECT_NEAR( fnHear( RIFLE, TOVAK_ITEM_SPRINGFIELD, 0.5f, true, false ), Gain( 0.9f ), 0.01f );
    EXPECT_NEAR( fnHear( RIFLE, TOVAK_ITEM_SPRINGFIELD, 0.5f, false, false ), Gain( 0.675f ), 0.035f );
    EXPECT_NEAR( fnHear( CANNON, TOVAK_ITEM_SHELL, 900, true, true ), Gain( 0.3f ), 0.01f );
    EXPECT_EQ( fnHear( RIFLE, TOVAK_ITEM_SPRINGFIELD, 10.5f, true, false ), 0 );
    Tovak_Sound::SetRangeScales( TOVAK_SOUND_RANGE_WEAPONS, 1, 2 );
    // Twice the outer range brings the rifle back at 10.5 units, where half of its 0.9 is left.
    EXPECT_NEAR( fnHear( RIFLE, TOVAK_ITEM_SPRINGFIELD, 10.5f, true, false ), Gain( 0.45f ), 0.01f );
}

TEST_F( Sound, TheChatFiltersWordsAreRead )
{
    Mireo_ChunkWriter xFile;
    // The word asked for comes last, so the reader must get past strings of other lengths to find
    // it.
    Load( xFile.Begin( "RUDE", 1, 0, { 3 } ).String( "drat" ).String( "" ).String( "fiddlesticks" ).End().Finish() );
    EXPECT_TRUE( Mireo_Multiplayer_Comms_System::IsFilteredWord( Mireo_CalculateHashID( "fiddlesticks" ) ) );
    EXPECT_FALSE( Mireo_Multiplayer_Comms_System::IsFilteredWord( Mireo_CalculateHashID( "" ) ) );
}
