/*
 * Reads and writes a cutscene as a run of chunks. LoadCutscene makes the cutscene, stores it and
 * sets s_xCurrent; the other loaders add what they read to the cutscene or actor held there, so
 * the order of the chunks carries the structure. Each loader fills an object of its own and hands
 * it over only when it was read whole, so a damaged one is dropped and the file goes on. Write
 * keeps the same order, with an actor followed at once by its tracks and attachments.
 */
#include "ChunkSystem/Mireo_Chunk_Cutscene.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Cutscene/Mireo_Cutscene_Attachment.h"
#include "Cutscene/Mireo_Cutscene_System.h"

namespace
{
constexpr uint32_t CUTSCENECHUNK_MAX_SLOTS = 4096; // of actors, events, tracks: a header could ask for any number
constexpr uint32_t CUTSCENECHUNK_HAS_HOLD_TIMES = 0x1;

// Versions from which the head holds a type word and, after it, a server word. A version 4 head
// goes straight from the name to the fields, version 5 has one word between them and version 6 has
// two.
constexpr int CUTSCENECHUNK_VERSION_TYPE = 5;
constexpr int CUTSCENECHUNK_VERSION_SERVER_FLAG = 6;

// What the next chunk belongs to, and how many more there may be.
struct CutsceneChunk_Context
{
    Mireo_Cutscene* m_pxCutscene = nullptr;
    uint32_t m_uActorsLeft = 0;
    uint32_t m_uEventsLeft = 0;
    // Null when the last actor couldn't be read, so that its tracks and attachments don't end up
    // on the actor before it.
    Mireo_Cutscene_Actor* m_pxActor = nullptr;
    uint32_t m_uTracksLeft = 0;
};
CutsceneChunk_Context s_xCurrent;

// The slot is spent even if the chunk then proves damaged, so the count follows the chunks in the
// file and not the objects made. At 0 it stays there instead of wrapping round.
bool CutsceneChunk_TakeSlot( uint32_t& uLeft )
{
    if ( uLeft == 0 )
        return false;
    --uLeft;
    return true;
}

// Calls fnRead with a copy of the body's cursor, whose failure therefore doesn't end the file.
template <class Read> bool CutsceneChunk_Read( Mireo_RecordCursor& xBody, const char* szWhat, Read&& fnRead )
{
    // ReadChunk ends the file when the body's own cursor has failed. Here only the copy fails, so
    // the loader can return false and the next chunk is still read.
    Mireo_RecordCursor xCopy = xBody;
    fnRead( xCopy );
    if ( !MIREO_VERIFY( !xCopy.HasFailed() && !xCopy.HasReadNonFinite(), "Damaged %s of a cutscene in %s.", szWhat,
                        Mireo_Chunk_Loaders::GetCurrentFileName() ) )
        return false;

    // Moves the body on past what was read, since ReadChunk compares its position with the size in
    // the header.
    xBody = xCopy;
    return true;
}

// The newest known version, with a report, in place of a newer one.
int CutsceneChunk_GetVersion( const Mireo_ChunkHeader& xHeader, int iNewest )
{
    MIREO_ASSERT( xHeader.m_iVersion <= iNewest, "Unknown chunk version" );
    return std::min( xHeader.m_iVersion, iNewest );
}

void CutsceneChunk_WriteActor( Mireo_Cutscene_Actor& xActor, Mireo_ChunkWriter& xFile )
{
    xFile.Begin( "CTAC", MIREO_CHUNK_ACTOR_VERSION, 0, { static_cast<int>( xActor.m_eType ), xActor.m_axTracks.size() } );
    xActor.Fields( xFile.GetCursor(), MIREO_CHUNK_ACTOR_VERSION );
    xFile.End();

    for ( Mireo_Cutscene_Track& xTrack : xActor.m_axTracks )
    {
        // The points are counted in the header, not by the track's fields: LoadTrack passes that
        // word on to Fields, which is told the number from outside in both directions.
        const uint32_t uPoints = static_cast<uint32_t>( xTrack.GetNumberOfPoints() );
        xFile.Begin( "CTTR", MIREO_CHUNK_CUTSCENETRACK_VERSION, xTrack.HasHoldTimes() ? CUTSCENECHUNK_HAS_HOLD_TIMES : 0,
                     { uPoints } );
        xTrack.Fields( xFile.GetCursor(), MIREO_CHUNK_CUTSCENETRACK_VERSION, uPoints, xTrack.HasHoldTimes() );
        xFile.End();
    }

    Mireo_Cutscene_HierarchyActor* const pxCarrier = xActor.AsHierarchyActor();
    if ( !pxCarrier )
        return;
    for ( const auto& pxAttachment : pxCarrier->m_apxAttachments )
    {
        xFile.Begin( "CTAT", MIREO_CHUNK_CUTSCENEATTACHMENT_VERSION, 0, { static_cast<int>( pxAttachment->m_eType ) } );
        pxAttachment->Fields( xFile.GetCursor(), MIREO_CHUNK_CUTSCENEATTACHMENT_VERSION );
        xFile.End();
    }
}
}

void Mireo_Chunk_Cutscene::ForgetCurrent()
{
    s_xCurrent = {};
}

bool Mireo_Chunk_Cutscene::LoadCutscene( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // Done before anything can fail: if this head is refused, the actors and events after it are
    // refused too and don't join the cutscene before.
    ForgetCurrent();
    MIREO_ASSERT( xHeader.m_iVersion != 7,
                  "This cutscene version no longer supported. (unless really , really , really needed)." );
    const int iVersion = CutsceneChunk_GetVersion( xHeader, MIREO_CHUNK_CUTSCENE_VERSION );
    const uint32_t uActors = xHeader.m_auExtra[0], uEvents = xHeader.m_auExtra[1];

    std::unique_ptr<Mireo_Cutscene> pxCutscene;
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) {
        pxCutscene = Mireo_Cutscene_System::CreateCutscene( xRecord.ReadText() );
        const int32_t iType = iVersion >= CUTSCENECHUNK_VERSION_TYPE ? xRecord.Read<int32_t>() : 0;
        if ( iVersion >= CUTSCENECHUNK_VERSION_SERVER_FLAG )
            xRecord.Skip( sizeof( uint32_t ) );
        pxCutscene->Fields( xRecord, iVersion );
        // Failing the record here lets CutsceneChunk_Read report a bad head like any other damage.
        // A count of 4096 still passes, 4097 doesn't.
        if ( !MIREO_VERIFY( iType == 0, "Unknown cutscene type" ) || uActors > CUTSCENECHUNK_MAX_SLOTS ||
             uEvents > CUTSCENECHUNK_MAX_SLOTS )
            xRecord.Fail();
    };
    // A cutscene refused here, as damaged or because its name is taken, goes with the unique_ptr;
    // the one already stored stays as it is.
    if ( !CutsceneChunk_Read( xBody, "head", fnRead ) ||
         !MIREO_VERIFY( !Mireo_Cutscene_System::Find( pxCutscene->CutsceneName.c_str() ), "This cutscene already exists" ) )
        return false;

    // Words 0 and 1 are the counts used above. The rest are not interpreted here, just kept so
    // that Write can put them back.
    std::copy_n( xHeader.m_auExtra + 2, pxCutscene->m_auHeaderWords.size(), pxCutscene->m_auHeaderWords.begin() );
    s_xCurrent = { .m_pxCutscene = Mireo_Cutscene_System::StoreCutscene( std::move( pxCutscene ) ),
                   .m_uActorsLeft = uActors,
                   .m_uEventsLeft = uEvents };
    return s_xCurrent.m_pxCutscene != nullptr;
}

bool Mireo_Chunk_Cutscene::LoadActor( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    s_xCurrent.m_pxActor = nullptr;
    if ( !s_xCurrent.m_pxCutscene ||
         !MIREO_VERIFY( CutsceneChunk_TakeSlot( s_xCurrent.m_uActorsLeft ), "NextActorIndex<CurrentCutscene->NumberOfActors" ) )
        return false;

    auto pxActor =
        Mireo_Cutscene_Actor::Create( static_cast<Mireo_Cutscene_ActorType>( xHeader.m_auExtra[0] ), *s_xCurrent.m_pxCutscene );
    const int iVersion = CutsceneChunk_GetVersion( xHeader, MIREO_CHUNK_ACTOR_VERSION );
    if ( !pxActor || !CutsceneChunk_Read( xBody, "actor", [&]( auto& xRecord ) { pxActor->Fields( xRecord, iVersion ); } ) )
        return false;

    // The vector holds owning pointers, so the actor stays where it is when the vector grows, and
    // m_pxActor remains good for the tracks and attachments that follow.
    s_xCurrent.m_pxActor = s_xCurrent.m_pxCutscene->m_apxActors.emplace_back( std::move( pxActor ) ).get();
    s_xCurrent.m_uTracksLeft = xHeader.m_auExtra[1];
    return true;
}

bool Mireo_Chunk_Cutscene::LoadTrack( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !s_xCurrent.m_pxCutscene || !MIREO_VERIFY( s_xCurrent.m_pxActor, "CurrentActor" ) ||
         !MIREO_VERIFY( CutsceneChunk_TakeSlot( s_xCurrent.m_uTracksLeft ), "NextTrackIndex<CurrentActor->NumberOfTracks" ) )
        return false;

    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_CUTSCENETRACK_VERSION, "incompatible cutscene track chunk version" );
    Mireo_Cutscene_Track xTrack;
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) {
        xTrack.Fields( xRecord, std::min( xHeader.m_iVersion, MIREO_CHUNK_CUTSCENETRACK_VERSION ), xHeader.m_auExtra[0],
                       xHeader.m_uFlags & CUTSCENECHUNK_HAS_HOLD_TIMES );
    };
    if ( !CutsceneChunk_Read( xBody, "track", fnRead ) )
        return false;

    // Files older than version 6 get the actor's default flags on top of whatever flags Fields has
    // set.
    if ( xHeader.m_iVersion < MIREO_CHUNK_CUTSCENETRACK_VERSION )
        xTrack.m_uFlags |= s_xCurrent.m_pxActor->GetDefaultTrackFlags();
    s_xCurrent.m_pxActor->m_axTracks.push_back( std::move( xTrack ) );
    return true;
}

bool Mireo_Chunk_Cutscene::LoadAttachment( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !s_xCurrent.m_pxCutscene || !MIREO_VERIFY( s_xCurrent.m_pxActor, "CurrentActor" ) )
        return false;
    Mireo_Cutscene_HierarchyActor* const pxCarrier = s_xCurrent.m_pxActor->AsHierarchyActor();
    // Attachments are limited by the carrier's own number, not by s_xCurrent. As the size of the
    // list is compared, one that can't be read uses up no place, unlike an actor, track or event.
    if ( !MIREO_VERIFY( pxCarrier, "CurrentActor->IsHierarchyActor()" ) ||
         !MIREO_VERIFY( pxCarrier->m_apxAttachments.size() < pxCarrier->m_uNumberOfAttachments,
                        "Error finding next attachment" ) )
        return false;

    auto pxAttachment =
        Mireo_Cutscene_Attachment::Create( static_cast<Mireo_Cutscene_AttachmentType>( xHeader.m_auExtra[0] ), *pxCarrier );
    const int iVersion = CutsceneChunk_GetVersion( xHeader, MIREO_CHUNK_CUTSCENEATTACHMENT_VERSION );
    if ( !pxAttachment ||
         !CutsceneChunk_Read( xBody, "attachment", [&]( auto& xRecord ) { pxAttachment->Fields( xRecord, iVersion ); } ) )
        return false;

    pxCarrier->m_apxAttachments.push_back( std::move( pxAttachment ) );
    return true;
}

bool Mireo_Chunk_Cutscene::LoadEvent( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !s_xCurrent.m_pxCutscene ||
         !MIREO_VERIFY( CutsceneChunk_TakeSlot( s_xCurrent.m_uEventsLeft ), "NextEventIndex<CurrentCutscene->NumberOfEvents" ) )
        return false;

    // Others name events by their place, so one that can't be read leaves an empty one.
    std::unique_ptr<Mireo_Cutscene_Event>& pxSlot = s_xCurrent.m_pxCutscene->m_apxEvents.emplace_back();
    // pxSlot refers into m_apxEvents, so nothing may add another event until the slot is filled
    // below.
    auto pxEvent =
        Mireo_Cutscene_Event::Create( static_cast<Mireo_CutsceneEventType>( xHeader.m_auExtra[0] ), *s_xCurrent.m_pxCutscene );
    const int iVersion = CutsceneChunk_GetVersion( xHeader, MIREO_CHUNK_CUTSCENEEVENT_VERSION );
    if ( !pxEvent || !CutsceneChunk_Read( xBody, "event", [&]( auto& xRecord ) { pxEvent->Fields( xRecord, iVersion ); } ) )
        return false;

    // The time is in the second extra word of the header, and is set after Fields so that it has
    // the last say.
    pxEvent->m_fTime = xHeader.GetExtraFloat( 1 );
    pxSlot = std::move( pxEvent );
    return true;
}

void Mireo_Chunk_Cutscene::Write( Mireo_Cutscene& xCutscene, Mireo_ChunkWriter& xFile )
{
    const auto& auWords = xCutscene.m_auHeaderWords;
    xFile.Begin( "CUTS", MIREO_CHUNK_CUTSCENE_VERSION, 0,
                 { xCutscene.m_apxActors.size(), xCutscene.m_apxEvents.size(), auWords[0], auWords[1], auWords[2] } );
    xFile.String( xCutscene.CutsceneName ).I32( 0 ).I32( 0 ); // the usual type, and no server's
    xCutscene.Fields( xFile.GetCursor(), MIREO_CHUNK_CUTSCENE_VERSION );
    xFile.End();

    for ( const auto& pxActor : xCutscene.m_apxActors )
        CutsceneChunk_WriteActor( *pxActor, xFile );
    for ( const auto& pxEvent : xCutscene.m_apxEvents )
    {
        // LoadEvent leaves an empty entry for an event it couldn't read, and there is no type or
        // time in it to write.
        if ( !MIREO_VERIFY( pxEvent, "A cutscene with a damaged event can't be written." ) )
            continue;
        xFile.Begin( "CTEV", MIREO_CHUNK_CUTSCENEEVENT_VERSION, 0, { static_cast<int>( pxEvent->m_eType ), pxEvent->m_fTime } );
        pxEvent->Fields( xFile.GetCursor(), MIREO_CHUNK_CUTSCENEEVENT_VERSION );
        xFile.End();
    }
}
