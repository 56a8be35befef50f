#pragma once

// Music that is put together from pieces, and follows what happens in the level. A track has pieces for each state; they are
// queued, and played one after the other by Mireo_Music. A stable state goes on with another of its pieces until it is left,
// on a bar line and through the piece that leads over. When other music is played, it gives up. Tracks last until Reset.

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

class Mireo_RecordCursor;

// In chunks and messages.
enum Mireo_MetaMusicState : uint8_t
{
    MireoMetaMusic_Intro,
    MireoMetaMusic_Outro,
    MireoMetaMusic_Ambient,
    MireoMetaMusic_AmbientToTension,
    MireoMetaMusic_AmbientToAction,
    MireoMetaMusic_Tension,
    MireoMetaMusic_TensionToAmbient,
    MireoMetaMusic_TensionToAction,
    MireoMetaMusic_Action,
    MireoMetaMusic_ActionToAmbient,
    MireoMetaMusic_ActionToTension,
    MireoMetaMusic_Count
};

struct Mireo_MetaMusicStateEntry
{
    int32_t m_iFirstFile = 0, m_iNumFiles = 0;
    float m_fFadeInTime = 0.0f;  // seconds, when it cuts in on a bar line
    float m_fLeadOutTime = 0.0f; // before the end of a piece the next is called
};

struct Mireo_MetaMusicFile
{
    std::string m_xName = {};
    float m_fVolume = 1.0f;
};

struct Mireo_MetaMusicTrack
{
    // A state that names files beyond the list is reported, and has none.
    void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    bool HasStateFiles( Mireo_MetaMusicState eState ) const { return m_axStates[eState].m_iNumFiles > 0; }
    float GetBarLength() const { return m_fTempo != 0.0f ? 60.0f / m_fTempo * m_fBeatsPerBar : 0.0f; }

    std::string m_xName = {};
    uint32_t m_uTrackHash = 0;
    float m_fMaxStableTime = 0.0f; // seconds in one stable state, then it ends; 0: no limit
    float m_fTempo = 0.0f;         // beats a minute; 0: it has no bars
    float m_fBeatsPerBar = 4.0f;
    float m_fVolume = 1.0f;
    std::array<Mireo_MetaMusicStateEntry, MireoMetaMusic_Count> m_axStates = {};
    std::vector<Mireo_MetaMusicFile> m_axFiles = {};
};

// What plays, or is queued to: enough to begin it anew.
struct Mireo_MetaMusicCue
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uTrackHash = 0; // 0 while there is none, and while it ends
    Mireo_MetaMusicState m_eState = MireoMetaMusic_Ambient;
};

class Mireo_MetaMusic_System
{
public:
    static void Reset();
    static void Update();

    static void SetTracks( std::vector<Mireo_MetaMusicTrack> axTracks );
    static std::span<const Mireo_MetaMusicTrack> GetTracks();
    static int FindTrackByHash( uint32_t uTrackHash ); // -1 for none

    // Unless at once, the track that plays has its outro first.
    static void PlayTrackByHash( uint32_t uTrackHash, bool bAtOnce );
    static void PlayTrack( int iTrack, bool bAtOnce );
    static void Stop( bool bAtOnce );
    static void ChangeState( uint8_t ucDestinationState ); // a stable one

    static Mireo_MetaMusicCue GetCue();
    static void Resume( const Mireo_MetaMusicCue& xCue );
};
