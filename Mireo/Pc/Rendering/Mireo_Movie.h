#pragma once

// A film, or a streamed sound, played from its file. Its owner services it once per frame of the game:
//
//     if ( pxMovie->IsFrameDue() ) { pxMovie->DoFrame(); pxMovie->CopyToBuffer( ... ); pxMovie->NextFrame(); }
//
// The clock is the sound that the mixer has played (silence, for a film without any), so the picture follows the sound, and
// nothing moves unless the mixer runs. What is damaged in a file plays as silence and a standing picture. Main thread only.

#include <memory>
#include <string>

class Mireo_Movie
{
public:
    static constexpr int NORMAL_VOLUME = 32768;

    // Whatever extension the name has, the file is its ".bik", else its ".avi", ".ogg" or ".wav".
    static bool Find( const char* szName, std::string& xPath );

    // Null when the file is missing or unreadable. Not paused: the sound starts with the first DoFrame.
    static std::unique_ptr<Mireo_Movie> Open( const char* szName );
    ~Mireo_Movie();

    void SetLooping( bool bLooping ); // lets the sound run on into the next round, so that no gap is heard
    void Pause( bool bPaused );
    void GoTo( float fSeconds );
    void SetVolume( int iVolume );

    bool IsFrameDue() const; // false while paused, and when the current frame is done already
    void DoFrame();          // decodes picture and sound; when it is late, first moves on to the frame that is due
    void CopyToBuffer( void* pBits, int iPitch ); // the picture done last, top row first, in bytes B, G, R, 255
    void NextFrame();                             // after the last frame comes the first

    bool IsSoundCutShort() const; // a file of sound only has turned out to hold less than it states

    int GetWidth() const; // 0 for sound only
    int GetHeight() const;
    int GetNumFrames() const;
    int GetCurrentFrame() const;      // 1 to GetNumFrames
    float GetSecondsPerFrame() const; // 1/30 for sound only

private:
    struct State;

    explicit Mireo_Movie( std::unique_ptr<State> pxState );

    std::unique_ptr<State> m_pxState;
};
