// Cutscenes with a soundtrack, and the sounds that wait for it.

#include "Animation/Tovak_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Event.h"
#include "Sound/Mireo_Sound_State.h"
#include "Support/Test_Engine.h"
#include "Support/Test_Support.h"

namespace
{
class CutsceneSoundtracks : public testing::Test
{
protected:
    static void Prepare( Mireo_Cutscene& xCutscene )
    {
        xCutscene.SoundTrackName = "sounds\\music\\menu1.wav";
        xCutscene.m_fLength = 1.0f;
    }

    static float GetSoundTrackTime()
    {
        float fSeconds = -1;
        g_xSoundState.m_xStreams.ForEachActive(
            [&]( int iStream ) { fSeconds = Mireo_Sound_System::PlatformGetStreamPosition( iStream ); } );
        return fSeconds;
    }
    static bool AreWorldSoundsOff() { return Mireo_Sound_System::s_bAmbientSoundsSuppressed; }

private:
    Test_Engine m_xEngine;
};
}

TEST_F( CutsceneSoundtracks, PictureAndSoundBeginTogetherUnlessItIsSkipped )
{
    Tovak_Cutscene xSpoken( "spoken" );
    Prepare( xSpoken );
    xSpoken.Start();
    for ( const float fExpected : { 0.0f, 0.0f, 0.1f, 0.2f } )
    {
        xSpoken.Update( 0.1f );
        EXPECT_FLOAT_EQ( xSpoken.Timer, fExpected );
    }

    // A loaded one goes on with the words that belong to the picture, which has been slow for a while.
    const auto fnSetSpeed = [&]( float fTime, float fScale ) {
        static_cast<Mireo_Cutscene_TimeScaleEvent&>( *xSpoken.AddEvent( MCET_TimeScale, fTime ) ).m_fTimeScale = fScale;
    };
    fnSetSpeed( 0.6f, 1.0f );
    fnSetSpeed( 0.5f, 0.25f );
    xSpoken.Start();
    xSpoken.Resume( 0.7f );
    EXPECT_NEAR( GetSoundTrackTime(), 0.7f + 0.3f, 0.04f );
    xSpoken.Update( 0.1f );
    xSpoken.Update( 0.1f );
    EXPECT_FLOAT_EQ( xSpoken.Timer, 0.8f );
    xSpoken.Start();
    xSpoken.Skip();
    EXPECT_FALSE( xSpoken.IsPlaying() );
}

TEST_F( CutsceneSoundtracks, TheWorldIsSilentUntilTheLastHasEnded )
{
    Tovak_Cutscene xFirst( "first" ), xSecond( "second" ), xSilent( "silent" );
    Prepare( xFirst );
    Prepare( xSecond );
    xFirst.Start();
    xSecond.Start();
    EXPECT_REPORT( "Cutscene already playing that uses a soundtrack?" );
    xSilent.Start();
    xSilent.Stop();
    xFirst.Stop();
    EXPECT_TRUE( AreWorldSoundsOff() );
    xSecond.Stop();
    EXPECT_FALSE( AreWorldSoundsOff() );

    Mireo_Sound_System::s_bAmbientSoundsSuppressed = true; // as while a level loads
    xFirst.Stop();
    EXPECT_TRUE( AreWorldSoundsOff() );
    Mireo_Sound_System::s_bAmbientSoundsSuppressed = false;
}

TEST_F( CutsceneSoundtracks, SomeAreAlwaysSubtitled )
{
    EXPECT_TRUE( Tovak_Cutscene::IsAlwaysSubtitled( "sounds\\cuts_ge\\M4A01.wav" ) );
    EXPECT_FALSE( Tovak_Cutscene::IsAlwaysSubtitled( "sounds\\cutscene\\m4a01b.wav" ) );
    EXPECT_FALSE( Tovak_Cutscene::IsAlwaysSubtitled( "" ) );
}
