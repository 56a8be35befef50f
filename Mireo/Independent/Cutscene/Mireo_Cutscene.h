#pragma once

// One loaded cutscene: actors and events on a time line, with a streamed soundtrack and subtitles if it has them.
// Mireo_Cutscene_System owns it, until the engine's next reset. It has no clock of its own: whoever starts it calls Update and
// Render in each frame until IsPlaying says no. A message that it sends may stop it, start it again or start another.
//
// Tools and the loader build one with AddActor and AddEvent, the actors first. Only loading and starting allocate.

#include "Cutscene/Mireo_Cutscene_Actor.h"
#include "Cutscene/Mireo_Cutscene_Event.h"
#include "Cutscene/Mireo_NameList.h"
#include "Rendering/Mireo_Font_System.h"

#include <array>
#include <optional>

enum Mireo_Cutscene_Flags : uint32_t
{
    MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS = 0x1,
    MIREO_CUTSCENE_FLAG_LOOP = 0x2,
    MIREO_CUTSCENE_FLAG_LETTERBOX = 0x4,
    MIREO_CUTSCENE_FLAG_AUTOSTART = 0x8, // its controller starts it with the level
    MIREO_CUTSCENE_FLAG_ACTORS_NO_MODULE_TEST = 0x10,
    MIREO_CUTSCENE_FLAG_TOOLS = 0x200 // means nothing here
};

// What its frames have cost, for tools.
struct Mireo_CutsceneProfile
{
    void AddFrame(); // the last one that was drawn

    bool m_bOn = true;
    uint32_t m_uPrimitives = 0; // in all frames together
    uint32_t m_uMostPrimitives = 0;
    float m_fLowestFrameRate = 1e30f;
    float m_fFrameRates = 0.0f; // added up
    uint32_t m_uFrames = 0;
};

class Mireo_Cutscene
{
public:
    static constexpr float STEP_FRAME_TIME = -1.0f;

    explicit Mireo_Cutscene( const char* szName );
    Mireo_Cutscene( const Mireo_Cutscene& ) = delete;
    virtual ~Mireo_Cutscene(); // stops it

    // Null, with a report, for an unknown type.
    Mireo_Cutscene_Actor* AddActor( Mireo_Cutscene_ActorType eType, const char* szName );
    Mireo_Cutscene_Event* AddEvent( Mireo_CutsceneEventType eType, float fTime, const char* szTargetActor = "" );

    // For tools: gives all names back; gives back one with its path, and clears the index.
    void ReleaseNames();
    void RemoveSkinName( int& iIndex );
    void RemoveAnimationName( int& iIndex );

    // For tools: measures from now on, until it stops; the events of an actor come anew, as if it had started only now.
    void SetProfiling( bool bOn );
    void RestartActorEvents( const Mireo_Cutscene_Actor& xActor );

    // ---- Frame

    virtual void Start(); // from the beginning, also when it plays already
    virtual void Stop();
    virtual void Update( float fStep = STEP_FRAME_TIME );
    void Render();

    void Seek( float fTime );   // with its soundtrack; fires what lies between, and goes back by a new start
    void Resume( float fTime ); // the same for a loaded game, which has had the messages up to then: they aren't sent again
    void Skip();                // to its end, with all that was still to happen; one without an end just stops

    void PauseSoundTrack( bool bPause ); // with the game
    void ShowCurrentSubtitle();

    // For a machine that doesn't play it: the game still gets all of its messages.
    void FireStaticMessagesAndEnd();

    // ---- For its events

    bool IsSeeking() const { return m_eSeek != SEEK_NONE; }
    bool IsResuming() const { return m_eSeek == SEEK_RESUME; }
    bool IsWrapping() const { return m_bWrapping; } // a loop begins anew: what is kept needn't be made again
    void ShowNextSubtitle() { ++m_iCurrentSubtitle; }

    // Of camera 0, within what a picture can show. With bars the picture has the same shape on every screen; one that fills the
    // screen shows a wide one more at its sides.
    void SetFieldOfView( float fRadians ) const;
    float GetFieldOfView() const;

    // ---- Questions

    bool IsPlaying() const { return m_bPlaying; }
    bool HasEnd() const { return m_fLength > 0.0f && !HasFlag( MIREO_CUTSCENE_FLAG_LOOP ); }
    bool IsBeforeEnd( float fTime ) const { return !HasEnd() || m_fLength > fTime; }
    bool HasFlag( Mireo_Cutscene_Flags eFlag ) const { return m_uFlags & eFlag; }
    bool HasSoundTrack() const { return !SoundTrackName.empty(); }
    bool HoldsCamera() const;
    int GetCurrentSubtitle() const { return m_iCurrentSubtitle; } // -1 before the first
    Mireo_Cutscene_Actor* FindActor( const char* szName ) const;  // ignoring case; null when there is none
    const std::optional<Mireo_CutsceneProfile>& GetProfile() const { return m_xProfile; } // the last; nothing if it has none

    // ---- Record: what follows the name, type and server flag

    void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    std::string CutsceneName;
    std::string CutsceneDirectory; // under "Cutscenes\", where tools look for its files
    std::string SoundTrackName;
    float m_fLength = 0.0f; // seconds; 0: it has no end
    uint32_t m_uFlags = MIREO_CUTSCENE_FLAG_LETTERBOX | MIREO_CUTSCENE_FLAG_TOOLS;
    uint16_t m_usEndMessageBlock = MIREO_STATICMESSAGE_EMPTYBLOCK;
    float m_fInitialFOV = Mireo_Maths::DegToRad( 75.0f ); // radians; 0: the camera's own
    std::vector<uint32_t> m_auSubtitleIDs;                // 0: no text
    std::array<uint32_t, 3> m_auHeaderWords = {};         // the tools' own

    // The files that LoadResources reads; a path belongs to the name with the same index.
    Mireo_NameList m_xSkinNames, m_xSkinPaths, m_xAnimationNames, m_xAnimationPaths;

    std::vector<std::unique_ptr<Mireo_Cutscene_Actor>> m_apxActors;
    std::vector<std::unique_ptr<Mireo_Cutscene_Event>> m_apxEvents; // events name others by their slot; one may be empty

    float Timer = 0.0f; // seconds since its start

protected:
    // In the rectangle's lines, centred.
    static constexpr int SUBTITLE_FORMAT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_CENTRE |
                                           MIREO_TEXTFORMAT_VERTICALCENTRE | MIREO_TEXTFORMAT_WORDWRAP |
                                           MIREO_TEXTFORMAT_RECTANGLE;
    virtual void ShowSubtitle( const Mireo_UnicodeChar* wszText );

private:
    enum Seeking : uint8_t
    {
        SEEK_NONE,
        SEEK_FIRE,
        SEEK_RESUME
    };

    static void RemoveNames( int& iIndex, Mireo_NameList& xNames, Mireo_NameList& xPaths );
    void TakeLengthFromTracks();
    void StartSoundTrack();
    void HoldSoundTrack();
    float GetSoundTrackTime();
    void StopSoundTrack();

    void AdvanceTimer( float fStep );
    void UpdateActors();
    void UpdateEvents();
    void SeekAs( Seeking eSeek, float fTime );
    void End();
    void SendEndMessage() const;

    template <class Visit> void ForEachEvent( Visit&& fnVisit )
    {
        for ( const auto& pxEvent : m_apxEvents )
        {
            if ( pxEvent )
                fnVisit( *pxEvent );
        }
    }
    void SoundTrackField( Mireo_RecordCursor& xRecord );

    bool m_bPlaying = false;
    bool m_bUpdatedSinceStart = false;
    bool m_bWaitingForSoundTrack = false;
    bool m_bWrapping = false;
    Seeking m_eSeek = SEEK_NONE;
    int m_iCurrentSubtitle = -1;
    int m_iSoundTrack = MIREO_INVALID_HANDLE;
    std::optional<Mireo_CutsceneProfile> m_xProfile;
    uint32_t m_uStartsAndStops = 0; // whoever calls out notices by it that the cutscene isn't what it was
};
