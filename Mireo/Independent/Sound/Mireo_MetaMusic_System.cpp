/*
 * Builds a track's music by queueing pieces and handing them one at a time to Mireo_Music.
 * PlayTrack and ChangeState don't touch the player: they rewrite the queue in s_xMeta, and Update
 * tests each frame whether the next piece is due and starts it. With an empty queue, Update queues
 * the current stable state once more, so the music goes on without further calls. Pieces hold
 * indices into s_axMetaTracks, so the track list and s_xMeta must be replaced together.
 */
#include "Sound/Mireo_MetaMusic_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Sound/Mireo_Music.h"

#include <optional>

namespace
{
constexpr float METAMUSIC_PLAIN_FADE_SECONDS = 0.5f;
constexpr float METAMUSIC_BAR_LINE_GRACE_SECONDS = 0.05f; // one that has just passed still counts

struct MetaMusic_Piece
{
    int m_iTrack;
    Mireo_MetaMusicState m_eState;
};

struct MetaMusic_Playing
{
    std::span<const MetaMusic_Piece> GetQueue() const { return std::span( m_axQueue ).first( m_uQueued ); }

    std::optional<MetaMusic_Piece> m_xCurrent;
    uint32_t m_uFileHash = 0;
    // Four is the most that comes together: the old track's outro, the new one's intro, a
    // transition and the stable state it leads to.
    std::array<MetaMusic_Piece, 4> m_axQueue = {};
    size_t m_uQueued = 0;
    std::optional<float> m_fSwitchTime; // seconds into the current piece
    bool m_bAlignToBar = false;
    float m_fTimeInState = 0.0f;
};
MetaMusic_Playing s_xMeta;
std::vector<Mireo_MetaMusicTrack> s_axMetaTracks;

bool MetaMusic_IsStable( int iState )
{
    return iState == MireoMetaMusic_Ambient || iState == MireoMetaMusic_Tension || iState == MireoMetaMusic_Action;
}

// The stable state that a piece is of, or leads to. The outro has none.
Mireo_MetaMusicState MetaMusic_GetGroup( Mireo_MetaMusicState eState )
{
    switch ( eState )
    {
    case MireoMetaMusic_Tension:
    case MireoMetaMusic_AmbientToTension:
    case MireoMetaMusic_ActionToTension: return MireoMetaMusic_Tension;
    case MireoMetaMusic_Action:
    case MireoMetaMusic_AmbientToAction:
    case MireoMetaMusic_TensionToAction: return MireoMetaMusic_Action;
    default: return MireoMetaMusic_Ambient;
    }
}

// Both states must be stable and differ. The second choice of each pair is taken without a test,
// so Ambient to Ambient would give AmbientToAction.
Mireo_MetaMusicState MetaMusic_GetTransition( Mireo_MetaMusicState eFrom, Mireo_MetaMusicState eTo )
{
    if ( eFrom == MireoMetaMusic_Ambient )
        return eTo == MireoMetaMusic_Tension ? MireoMetaMusic_AmbientToTension : MireoMetaMusic_AmbientToAction;
    if ( eFrom == MireoMetaMusic_Tension )
        return eTo == MireoMetaMusic_Ambient ? MireoMetaMusic_TensionToAmbient : MireoMetaMusic_TensionToAction;
    return eTo == MireoMetaMusic_Ambient ? MireoMetaMusic_ActionToAmbient : MireoMetaMusic_ActionToTension;
}

bool MetaMusic_IsPlayingBeforeOutro()
{
    return s_xMeta.m_xCurrent && s_xMeta.m_xCurrent->m_eState != MireoMetaMusic_Outro;
}

void MetaMusic_Enqueue( int iTrack, Mireo_MetaMusicState eState )
{
    if ( MIREO_VERIFY( s_xMeta.m_uQueued < s_xMeta.m_axQueue.size(), "Queue too long" ) )
        s_xMeta.m_axQueue[s_xMeta.m_uQueued++] = { iTrack, eState };
}

// The switch time and the bar alignment belong to the first queued piece, so they are cleared when
// nothing is left and stay as long as the front does.
void MetaMusic_TruncateQueue( size_t uKept )
{
    s_xMeta.m_uQueued = std::min( s_xMeta.m_uQueued, uKept );
    if ( s_xMeta.m_uQueued > 0 )
        return;
    s_xMeta.m_fSwitchTime.reset();
    s_xMeta.m_bAlignToBar = false;
}

// The length of the queue if there is none.
size_t MetaMusic_FindInQueue( auto fnTest )
{
    return std::ranges::find_if( s_xMeta.GetQueue(), fnTest ) - s_xMeta.GetQueue().begin();
}

const Mireo_MetaMusicStateEntry& MetaMusic_GetEntry( const MetaMusic_Piece& xPiece )
{
    return s_axMetaTracks[xPiece.m_iTrack].m_axStates[xPiece.m_eState];
}

// A state's files lie side by side in the track's list: first file 3 with 2 files gives index 3 or
// 4 at random. Null makes the caller skip the piece.
const Mireo_MetaMusicFile* MetaMusic_PickStateFile( const MetaMusic_Piece& xPiece )
{
    const Mireo_MetaMusicStateEntry& xEntry = MetaMusic_GetEntry( xPiece );
    if ( xEntry.m_iNumFiles == 0 )
        return nullptr;
    const Mireo_MetaMusicFile& xFile =
        s_axMetaTracks[xPiece.m_iTrack].m_axFiles[xEntry.m_iFirstFile + ( Mireo_Random::GetValue() >> 1 ) % xEntry.m_iNumFiles];
    return xFile.m_xName.empty() ? nullptr : &xFile;
}

void MetaMusic_StopNow()
{
    Mireo_Music::Stop( METAMUSIC_PLAIN_FADE_SECONDS );
    s_xMeta = {};
}

// Starts the first queued piece that has a file and drops those before it, so a track without an
// intro goes straight to its ambient piece. If nothing playable is left, the music stops.
void MetaMusic_AdvanceQueue()
{
    while ( s_xMeta.m_uQueued > 0 )
    {
        const MetaMusic_Piece xNext = s_xMeta.m_axQueue[0];
        std::shift_left( s_xMeta.m_axQueue.begin(), s_xMeta.m_axQueue.end(), 1 );
        --s_xMeta.m_uQueued;
        const Mireo_MetaMusicFile* const pxFile = MetaMusic_PickStateFile( xNext );
        if ( !pxFile )
            continue;

        // Read before m_xCurrent changes: a cut on a bar line takes the new piece's fade, a change
        // at the end takes the old piece's lead-out.
        const float fFadeTime = s_xMeta.m_bAlignToBar ? MetaMusic_GetEntry( xNext ).m_fFadeInTime
                                : s_xMeta.m_xCurrent  ? MetaMusic_GetEntry( *s_xMeta.m_xCurrent ).m_fLeadOutTime
                                                      : METAMUSIC_PLAIN_FADE_SECONDS;
        s_xMeta.m_xCurrent = xNext;
        s_xMeta.m_fSwitchTime.reset();
        // The alignment counts for one change only. An outro may cut in on a bar line, but the
        // intro after it waits for the outro's lead-out.
        s_xMeta.m_bAlignToBar = false;
        s_xMeta.m_uFileHash = Mireo_CalculateHashID( pxFile->m_xName );
        Mireo_Music::PlayFile( pxFile->m_xName.c_str(), s_axMetaTracks[xNext.m_iTrack].m_fVolume * pxFile->m_fVolume, false,
                               fFadeTime );
        return;
    }
    MetaMusic_StopNow();
}

// At 120 beats a minute and 4 beats a bar, a bar lasts 2 seconds. Asked at 7.0, the last line is
// 6.0 and the switch comes at 8.0; asked at 6.03, the line at 6.0 is within the grace, so the
// switch is due at once. The start of the lead-out caps both.
float MetaMusic_FindSwitchTime( float fPosition )
{
    const float fLeadOutStart = Mireo_Music::GetLength() - MetaMusic_GetEntry( *s_xMeta.m_xCurrent ).m_fLeadOutTime;
    if ( !s_xMeta.m_bAlignToBar )
        return fLeadOutStart;

    const float fBar = s_axMetaTracks[s_xMeta.m_xCurrent->m_iTrack].GetBarLength();
    if ( fBar <= 0.0f )
        return fPosition;
    const float fLastLine = std::floor( fPosition / fBar ) * fBar;
    return std::min( fLeadOutStart, fLastLine + METAMUSIC_BAR_LINE_GRACE_SECONDS < fPosition ? fLastLine + fBar : fLastLine );
}

// The wait before a piece starts is not its end.
bool MetaMusic_HasPieceEnded()
{
    return Mireo_Music::GetCurrentFileHash() == 0 && !Mireo_Music::IsPlayPending();
}

bool MetaMusic_IsNextPieceDue()
{
    if ( !s_xMeta.m_xCurrent || MetaMusic_HasPieceEnded() )
        return true;
    if ( Mireo_Music::IsPlayPending() )
        return false;

    const float fPosition = Mireo_Music::GetPosition();
    // Worked out once and kept: done anew each frame, it would move on to the next line as soon as
    // the grace had passed, and a slow frame could miss the switch.
    if ( !s_xMeta.m_fSwitchTime )
        s_xMeta.m_fSwitchTime = MetaMusic_FindSwitchTime( fPosition );
    return fPosition >= *s_xMeta.m_fSwitchTime;
}

void MetaMusic_UpdateTimeInState()
{
    if ( !s_xMeta.m_xCurrent || !MetaMusic_IsStable( s_xMeta.m_xCurrent->m_eState ) )
    {
        s_xMeta.m_fTimeInState = 0.0f;
        return;
    }

    const float fLimit = s_axMetaTracks[s_xMeta.m_xCurrent->m_iTrack].m_fMaxStableTime;
    s_xMeta.m_fTimeInState += Mireo_Timers::GetFrameTime();
    if ( fLimit != 0.0f && s_xMeta.m_fTimeInState > fLimit )
    {
        Mireo_MetaMusic_System::Stop( false );
        // The stable piece plays on until its bar line. With the count still over the limit, Stop
        // would run every frame and throw the switch time away.
        s_xMeta.m_fTimeInState = 0.0f;
    }
}
}

void Mireo_MetaMusicTrack::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Text( m_xName );
    xRecord.Field( m_uTrackHash, m_fMaxStableTime, m_fTempo, m_fBeatsPerBar );
    if ( iVersion > 0 )
        xRecord.Field( m_fVolume );
    for ( Mireo_MetaMusicStateEntry& xState : m_axStates )
        xRecord.Field( xState.m_iFirstFile, xState.m_iNumFiles, xState.m_fFadeInTime, xState.m_fLeadOutTime );

    m_axFiles.resize( xRecord.Count( m_axFiles.size(), sizeof( uint32_t ) ) );
    for ( Mireo_MetaMusicFile& xFile : m_axFiles )
    {
        xRecord.Text( xFile.m_xName );
        if ( iVersion > 0 )
            xRecord.Field( xFile.m_fVolume );
    }

    // This has to wait until the number of files is known. The sum is taken in 64 bits because two
    // large 32-bit values could overflow. First file 3 with 2 files needs a list of at least 5; a
    // negative count fails as well.
    for ( Mireo_MetaMusicStateEntry& xState : m_axStates )
    {
        const bool bWithinList = xState.m_iFirstFile >= 0 && xState.m_iNumFiles > 0 &&
                                 int64_t{ xState.m_iFirstFile } + xState.m_iNumFiles <= std::ssize( m_axFiles );
        if ( !MIREO_VERIFY( bWithinList || xState.m_iNumFiles == 0, "iIndex>=0 && iIndex<m_iNumberOfFiles" ) )
            xState.m_iNumFiles = 0;
    }
}

void Mireo_MetaMusicCue::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uTrackHash );
    xRecord.FieldAs<uint32_t>( m_eState );
}

void Mireo_MetaMusic_System::Reset()
{
    SetTracks( {} );
}

void Mireo_MetaMusic_System::Update()
{
    const uint32_t uPlayingHash = Mireo_Music::GetCurrentFileHash();
    // Another file is open in the player, so the state is dropped without a stop, which would
    // silence that music. A playing hash of 0 proves nothing, since a piece that waits to start
    // gives 0 too.
    if ( s_xMeta.m_uFileHash != 0 && uPlayingHash != 0 && uPlayingHash != s_xMeta.m_uFileHash )
    {
        s_xMeta = {};
        return;
    }

    if ( s_xMeta.m_uQueued > 0 )
    {
        if ( MetaMusic_IsNextPieceDue() )
            MetaMusic_AdvanceQueue();
    }
    else if ( s_xMeta.m_xCurrent && MetaMusic_IsStable( s_xMeta.m_xCurrent->m_eState ) )
    {
        // Queued long before it is due, so that the switch can come at the lead-out of the current
        // piece instead of after its end.
        MetaMusic_Enqueue( s_xMeta.m_xCurrent->m_iTrack, s_xMeta.m_xCurrent->m_eState );
        s_xMeta.m_bAlignToBar = false;
    }
    else if ( MetaMusic_HasPieceEnded() )
    {
        s_xMeta = {};
    }
    MetaMusic_UpdateTimeInState();
}

// The playing state goes first, as its indices refer to the old list. Music that already sounds is
// not stopped here.
void Mireo_MetaMusic_System::SetTracks( std::vector<Mireo_MetaMusicTrack> axTracks )
{
    s_xMeta = {};
    s_axMetaTracks = std::move( axTracks );
}

std::span<const Mireo_MetaMusicTrack> Mireo_MetaMusic_System::GetTracks()
{
    return s_axMetaTracks;
}

int Mireo_MetaMusic_System::FindTrackByHash( uint32_t uTrackHash )
{
    const auto xFound = std::ranges::find( s_axMetaTracks, uTrackHash, &Mireo_MetaMusicTrack::m_uTrackHash );
    return xFound != s_axMetaTracks.end() ? static_cast<int>( xFound - s_axMetaTracks.begin() ) : -1;
}

void Mireo_MetaMusic_System::PlayTrackByHash( uint32_t uTrackHash, bool bAtOnce )
{
    const int iTrack = FindTrackByHash( uTrackHash );
    if ( MIREO_VERIFY( iTrack >= 0, "Failed to find music track to play from hash value" ) )
        PlayTrack( iTrack, bAtOnce );
}

void Mireo_MetaMusic_System::PlayTrack( int iTrack, bool bAtOnce )
{
    if ( !MIREO_VERIFY( iTrack >= 0 && iTrack < std::ssize( s_axMetaTracks ), "There is no meta-music track %d", iTrack ) )
        return;

    // Asked for again, it only stays.
    if ( MetaMusic_IsPlayingBeforeOutro() && s_xMeta.m_xCurrent->m_iTrack == iTrack )
    {
        // Cuts the queue from the first outro or foreign piece on, which calls off a stop or a
        // change of track that hasn't come yet.
        MetaMusic_TruncateQueue( MetaMusic_FindInQueue( [=]( const MetaMusic_Piece& xPiece ) {
            return xPiece.m_iTrack != iTrack || xPiece.m_eState == MireoMetaMusic_Outro;
        } ) );
        s_xMeta.m_fTimeInState = 0.0f;
        return;
    }
    if ( std::ranges::count( s_xMeta.GetQueue(), iTrack, &MetaMusic_Piece::m_iTrack ) > 0 )
        return;

    MetaMusic_TruncateQueue( 0 );
    // At once leaves out only the outro: the intro still waits for a bar line of the piece that
    // plays.
    if ( !bAtOnce && MetaMusic_IsPlayingBeforeOutro() )
        MetaMusic_Enqueue( s_xMeta.m_xCurrent->m_iTrack, MireoMetaMusic_Outro );
    MetaMusic_Enqueue( iTrack, MireoMetaMusic_Intro );
    MetaMusic_Enqueue( iTrack, MireoMetaMusic_Ambient );
    s_xMeta.m_bAlignToBar = true;
}

void Mireo_MetaMusic_System::Stop( bool bAtOnce )
{
    MetaMusic_TruncateQueue( 0 ); // also a track that was asked for in this very frame
    if ( bAtOnce && s_xMeta.m_xCurrent )
    {
        MetaMusic_StopNow();
    }
    else if ( MetaMusic_IsPlayingBeforeOutro() )
    {
        MetaMusic_Enqueue( s_xMeta.m_xCurrent->m_iTrack, MireoMetaMusic_Outro );
        s_xMeta.m_bAlignToBar = true;
    }
}

void Mireo_MetaMusic_System::ChangeState( uint8_t ucDestinationState )
{
    // A trigger may start a track and name its state in one frame: then the track is only queued yet.
    if ( ( !s_xMeta.m_xCurrent && s_xMeta.m_uQueued == 0 ) ||
         !MIREO_VERIFY( MetaMusic_IsStable( ucDestinationState ), "Destination state must be ambient , tension or action" ) )
        return;

    s_xMeta.m_fTimeInState = 0.0f;
    // The track queued last is the one meant, so after PlayTrack the change applies to the new
    // track.
    const int iTrack = s_xMeta.m_uQueued > 0 ? s_xMeta.GetQueue().back().m_iTrack : s_xMeta.m_xCurrent->m_iTrack;
    const Mireo_MetaMusicTrack& xTrack = s_axMetaTracks[iTrack];
    const Mireo_MetaMusicState eWanted{ ucDestinationState },
        eTo = xTrack.HasStateFiles( eWanted ) ? eWanted : MireoMetaMusic_Tension;
    if ( !xTrack.HasStateFiles( eTo ) )
        return;

    Mireo_MetaMusicState eFrom = MireoMetaMusic_Ambient;
    if ( MetaMusic_IsPlayingBeforeOutro() && s_xMeta.m_xCurrent->m_iTrack == iTrack )
    {
        const Mireo_MetaMusicState eNow = s_xMeta.m_xCurrent->m_eState;
        eFrom = MetaMusic_GetGroup( eNow );
        MetaMusic_TruncateQueue( 0 );
        // Only a stable piece is left on a bar line. A transition plays to its lead-out: a change
        // to Action during AmbientToTension queues TensionToAction and Action behind it.
        s_xMeta.m_bAlignToBar = MetaMusic_IsStable( eNow ) && eNow != eTo;
    }
    else
    {
        const size_t uIntro = MetaMusic_FindInQueue( [=]( const MetaMusic_Piece& xPiece ) {
            return xPiece.m_iTrack == iTrack && xPiece.m_eState == MireoMetaMusic_Intro;
        } );
        if ( uIntro == s_xMeta.m_uQueued )
            return;
        // The intro leads to Ambient, so the way on starts there. With the old track's outro in
        // front, a change to Tension gives outro, intro, AmbientToTension, Tension.
        MetaMusic_TruncateQueue( uIntro + 1 );
    }

    if ( eFrom != eTo )
        MetaMusic_Enqueue( iTrack, MetaMusic_GetTransition( eFrom, eTo ) );
    MetaMusic_Enqueue( iTrack, eTo );
}

// The last queued piece tells where the music is heading: with AmbientToTension and Tension
// queued, the cue is Tension. An outro in last place gives an empty cue, which Resume ignores.
Mireo_MetaMusicCue Mireo_MetaMusic_System::GetCue()
{
    const std::optional<MetaMusic_Piece> xLast = s_xMeta.m_uQueued > 0 ? s_xMeta.GetQueue().back() : s_xMeta.m_xCurrent;
    if ( !xLast || !MetaMusic_IsStable( xLast->m_eState ) )
        return {};
    return { s_axMetaTracks[xLast->m_iTrack].m_uTrackHash, xLast->m_eState };
}

void Mireo_MetaMusic_System::Resume( const Mireo_MetaMusicCue& xCue )
{
    if ( xCue.m_uTrackHash == 0 )
        return;
    PlayTrackByHash( xCue.m_uTrackHash, false );
    // Comes second because it needs the track to be playing or queued; it replaces the ambient
    // piece behind the intro with the way to the cued state.
    ChangeState( xCue.m_eState );
}
