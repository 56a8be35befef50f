// The handles of the streams.

#include "Sound/Mireo_Sound_State.h"

#include "Core/Mireo_Assert.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

// No stream at all is no mistake.
static bool Sound_IsStream( int iStream )
{
    // The invalid handle is turned away quietly, any other that is not active is reported. The
    // functions below can thus be called for a stream that failed to open.
    return iStream != MIREO_INVALID_HANDLE && MIREO_VERIFY( g_xSoundState.m_xStreams.IsActive( iStream ), "invalid handle" );
}

int Mireo_Sound_System::CreateStreamingSound( const char* szFile, Mireo_Sound_Category eCategory )
{
    int iStream;
    // The handle is taken first because the platform opens the stream under that number. If
    // opening fails it has to be given back, or each missing file would use up a place for good.
    if ( !MIREO_VERIFY( g_xSoundState.m_xStreams.AllocateHandle( iStream ), "Too many streaming sounds" ) )
        return MIREO_INVALID_HANDLE;
    if ( !MIREO_VERIFY( Mireo_PlatformSound::PlatformOpenStream( iStream, szFile, eCategory ),
                        "Unable to find streaming sound" ) )
    {
        g_xSoundState.m_xStreams.ReleaseHandle( iStream );
        return MIREO_INVALID_HANDLE;
    }
    // The number may have belonged to an earlier stream that was destroyed while playing, and
    // destroying does not clear the flag.
    g_xSoundState.m_abStreamPlaying[iStream] = false;
    return iStream;
}

void Mireo_Sound_System::PlayStreamingSound( int iStream, bool bLooping )
{
    if ( !Sound_IsStream( iStream ) )
        return;
    Mireo_PlatformSound::PlatformPlayStream( iStream, bLooping );
    // The flag follows the calls to play and stop. It is not asked from the platform, so a stream
    // that runs out by itself does not change it here; PlatformHasStreamFinished tells of that.
    g_xSoundState.m_abStreamPlaying[iStream] = true;
}

void Mireo_Sound_System::StopStreamingSound( int iStream )
{
    if ( !Sound_IsStream( iStream ) )
        return;
    Mireo_PlatformSound::PlatformStopStream( iStream );
    g_xSoundState.m_abStreamPlaying[iStream] = false;
}

void Mireo_Sound_System::DestroyStreamingSound( int iStream )
{
    if ( !Sound_IsStream( iStream ) )
        return;
    // Closed before the handle is released, so that the number cannot go to a new stream while the
    // old one is open.
    Mireo_PlatformSound::PlatformCloseStream( iStream );
    g_xSoundState.m_xStreams.ReleaseHandle( iStream );
}

bool Mireo_Sound_System::IsStreamingSoundPlaying( int iStream )
{
    return Sound_IsStream( iStream ) && g_xSoundState.m_abStreamPlaying[iStream];
}

void Mireo_Sound_System::PlatformPauseStream( int iStream )
{
    // The playing flag is left alone, so a paused stream still counts as playing.
    if ( Sound_IsStream( iStream ) )
        Mireo_PlatformSound::PlatformPauseStream( iStream );
}

void Mireo_Sound_System::PlatformResumeStream( int iStream )
{
    if ( Sound_IsStream( iStream ) )
        Mireo_PlatformSound::PlatformResumeStream( iStream );
}

void Mireo_Sound_System::PlatformSetStreamVolume( int iStream, float fVolume )
{
    if ( Sound_IsStream( iStream ) )
        Mireo_PlatformSound::PlatformSetStreamVolume( iStream, fVolume );
}

// On this machine it is as soon as it is open, and nobody is to wait for one that is not.
bool Mireo_Sound_System::PlatformIsStreamReady( int )
{
    return true;
}

bool Mireo_Sound_System::PlatformHasStreamFinished( int iStream )
{
    // No stream at all counts as not finished, so a caller that waits for the end has to check its
    // handle as well.
    return Sound_IsStream( iStream ) && Mireo_PlatformSound::PlatformHasStreamFinished( iStream );
}

float Mireo_Sound_System::PlatformGetStreamPosition( int iStream )
{
    // Zero is also the answer when there is no stream, so it cannot be told apart from the very
    // beginning.
    return Sound_IsStream( iStream ) ? Mireo_PlatformSound::PlatformGetStreamPosition( iStream ) : 0.0f;
}

void Mireo_Sound_System::PlatformSetStreamPosition( int iStream, float fSeconds )
{
    if ( Sound_IsStream( iStream ) )
        Mireo_PlatformSound::PlatformSetStreamPosition( iStream, fSeconds );
}

float Mireo_Sound_System::PlatformGetStreamLength( int iStream )
{
    return Sound_IsStream( iStream ) ? Mireo_PlatformSound::PlatformGetStreamLength( iStream ) : 0.0f;
}

// The music is told, or it would wait for ever for the end of a piece that stands still.
void Mireo_Sound_System::StopAllStreamingSounds()
{
    Mireo_Music::Stop( 0.0f );
    // The background streams are closed, not just stopped. A slot that kept its stopped stream
    // would still count as in use, and the next selection would leave it as it is and never start
    // it again.
    Mireo_StreamingBackgroundSound_System::CloseSlots();
    // What is left is stopped but stays open: the handles still belong to those who created them.
    g_xSoundState.m_xStreams.ForEachActive( StopStreamingSound );
}
