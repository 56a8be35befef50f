/*
 * Plays an animated character in a cutscene. The record gives indices into the cutscene's lists of
 * names; Start makes an animation object from the skin's name, events add to it through the Play
 * and Add methods, and Stop throws it away or empties it for the next loop. Draw advances it by
 * the time since the last Draw, which m_fLastAnimTimer keeps, and the delays of new animations
 * count from that same moment. Attachments start after all actors, and are rendered once the
 * character has its pose.
 */
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Animation_System.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Attachment.h"

namespace
{
constexpr uint32_t ACTOR_MAX_ATTACHMENTS = 4096;

// Chunk versions that brought a field.
constexpr int ACTOR_VERSION_PATHS = 2;   // of skin and animation, as long as they went by name
constexpr int ACTOR_VERSION_INDICES = 3; // in place of the names
constexpr int ACTOR_VERSION_START_FLAGS = 4;
constexpr int ACTOR_VERSION_SPARE_START_FLAGS = 5; // only the first two mean anything
constexpr int ACTOR_VERSION_START_DELAY = 7;
constexpr int ACTOR_VERSION_ATTACHMENTS = 8;
constexpr int ACTOR_VERSION_ACTOR_FLAGS = 9;

uint32_t Actor_AddedFlags( uint32_t uFlags, bool bAutoRemove )
{
    // Without bAutoRemove the caller's flags go through as they are, even if they hold that bit
    // already.
    return bAutoRemove ? uFlags | MireoAnimationFlag_AutoRemove : uFlags;
}

// Loads the first file that there is, and gives its path: the last one tried.
std::string Actor_LoadFile( const std::string& xPath, const std::string& xUsualPath, const std::string& xOwnPath )
{
    // A path that is known rules out the other two, even when its file doesn't load. The result
    // doesn't tell of a failure, so the callers look for the skin or animation afterwards.
    if ( !xPath.empty() )
    {
        Mireo_Chunk_Loaders::LoadFile( xPath.c_str() );
        return xPath;
    }
    if ( Mireo_Chunk_Loaders::LoadFile( xUsualPath.c_str() ) || xOwnPath.empty() )
        return xUsualPath;
    Mireo_Chunk_Loaders::LoadFile( xOwnPath.c_str() );
    return xOwnPath;
}
}

Mireo_Cutscene_HierarchyActor::Mireo_Cutscene_HierarchyActor( Mireo_Cutscene& xCutscene )
    : Mireo_Cutscene_Actor( MIREO_CUTSCENE_ACTOR_HIERARCHY, xCutscene )
{
}

// It is defined here, where the animation and attachment types are complete, as a unique_ptr needs
// that to delete them.
Mireo_Cutscene_HierarchyActor::~Mireo_Cutscene_HierarchyActor() = default;

// ---- For tools

void Mireo_Cutscene_HierarchyActor::ReleaseNames()
{
    // Both take the index by reference and clear it, so the actor no longer refers to the slots
    // that it gave back.
    Cutscene.RemoveAnimationName( m_iAnimationIndex );
    Cutscene.RemoveSkinName( m_iSkinIndex );
    for ( const auto& pxAttachment : m_apxAttachments )
        pxAttachment->ReleaseNames();
}

void Mireo_Cutscene_HierarchyActor::LoadResources()
{
    const std::string& xSkin = GetSkinName();
    if ( !xSkin.empty() && !Mireo_Animation_System::FindSkin( xSkin.c_str() ) )
    {
        const std::string& xDirectory = Cutscene.CutsceneDirectory;
        // A skin "Guard" of a cutscene in "Intro" is looked for as "Characters\Guard\Guard.mro",
        // then as "Cutscenes\Intro\Props\Guard.mro".
        const std::string xPath =
            Actor_LoadFile( Cutscene.m_xSkinPaths.GetName( m_iSkinIndex ), "Characters\\" + xSkin + "\\" + xSkin + ".mro",
                            xDirectory.empty() ? "" : "Cutscenes\\" + xDirectory + "\\Props\\" + xSkin + ".mro" );
        // The path is kept only once the skin is really there; otherwise a wrong one would stop
        // the next attempt from trying both places.
        if ( Mireo_Animation_System::FindSkin( xSkin.c_str() ) )
            Cutscene.m_xSkinPaths.SetName( m_iSkinIndex, xPath );
    }
    LoadAnimation( m_iAnimationIndex );
}

void Mireo_Cutscene_HierarchyActor::LoadAnimation( int iAnimation )
{
    const std::string &xSkin = GetSkinName(), &xAnimation = Cutscene.m_xAnimationNames.GetName( iAnimation );
    // The skin's name is needed even for an animation, as it is part of the usual path. One that
    // is loaded already is left alone, and its path isn't touched.
    if ( xSkin.empty() || xAnimation.empty() || Mireo_Animation_System::FindAnimationByName( xAnimation.c_str() ) )
        return;

    const std::string& xDirectory = Cutscene.CutsceneDirectory;
    const std::string xPath = Actor_LoadFile( Cutscene.m_xAnimationPaths.GetName( iAnimation ),
                                              "Characters\\" + xSkin + "\\Anims\\" + xAnimation + ".mro",
                                              xDirectory.empty() ? "" : "Cutscenes\\" + xDirectory + "\\" + xAnimation + ".mro" );
    if ( Mireo_Animation_System::FindAnimationByName( xAnimation.c_str() ) )
        Cutscene.m_xAnimationPaths.SetName( iAnimation, xPath );
}

// ---- Frame

void Mireo_Cutscene_HierarchyActor::Start()
{
    Mireo_Cutscene_Actor::Start();
    // The indices come from a record or from tools, so they are checked before a name is looked up
    // with them.
    Cutscene.m_xSkinNames.CheckIndex( m_iSkinIndex );
    Cutscene.m_xAnimationNames.CheckIndex( m_iAnimationIndex );
    if ( GetSkinName().empty() )
        return;

    // An object that Stop has kept for a loop is used again, with its skin and settings.
    if ( !m_pxAnimation )
    {
        m_pxAnimation = std::make_unique<Mireo_Animation>( GetSkinName().c_str() );
        m_pxAnimation->m_bAdvanceBeforePose = true;
    }
    // From here on a null object stands for a character that can't be shown, and the other methods
    // need test nothing else.
    if ( !m_pxAnimation->Skin )
    {
        m_pxAnimation.reset(); // its skin has been reported
        return;
    }
    // The timer begins anew as well. With the old value the first Draw would see time run
    // backwards.
    m_fLastAnimTimer = 0.0f;

    const std::string& xAnimation = Cutscene.m_xAnimationNames.GetName( m_iAnimationIndex );
    if ( !xAnimation.empty() )
    {
        // This one starts at once, without a tween, and the flag below keeps Draw from leaving out
        // its first picture.
        m_pxAnimation->PlayPrimaryRaw( xAnimation.c_str(), m_uStartFlags, 0.0f, m_fStartDelay );
        m_bAnimationStarted = true;
    }
}

// This is apart from Start because every actor's Start clears m_bAttached: the mark on an actor
// that started later would be lost again.
void Mireo_Cutscene_HierarchyActor::StartAttachments()
{
    for ( const auto& pxAttachment : m_apxAttachments )
        pxAttachment->Start();
}

void Mireo_Cutscene_HierarchyActor::Stop()
{
    // The attachments stop while the animation object still exists.
    for ( const auto& pxAttachment : m_apxAttachments )
        pxAttachment->Stop();

    // A loop that begins with an animation can go on with the same object, and so allocates nothing.
    if ( m_pxAnimation && Cutscene.IsWrapping() && m_iAnimationIndex != MIREO_NO_NAME )
        m_pxAnimation->RemoveAllAnimations();
    else
        m_pxAnimation.reset();
}

void Mireo_Cutscene_HierarchyActor::Draw()
{
    // There is no object without a skin, or after a full stop; the attachments aren't rendered
    // then either.
    if ( !m_pxAnimation )
        return;
    // Without a start animation, the first picture of all would come before his first event.
    if ( !std::exchange( m_bAnimationStarted, true ) )
        return;

    // The speed is set before Update so that it counts for this step. A holder can draw an actor
    // that has no track, which Render wouldn't, hence the test.
    if ( const Mireo_Cutscene_Track* const pxTrack = GetCurrentTrack() )
        m_pxAnimation->SetMovementSpeed( pxTrack->GetSpeed( Cutscene.Timer ) );

    uint32_t uPoseFlags = MIREO_POSE_ALWAYS;
    if ( Cutscene.HasFlag( MIREO_CUTSCENE_FLAG_ACTORS_NO_MODULE_TEST ) )
        uPoseFlags |= MIREO_POSE_NO_MODULE_TEST;
    if ( m_uActorFlags & FLAG_TILTED_PARENT )
        uPoseFlags |= MIREO_POSE_TILTED_PARENT;
    MIREO_ASSERT( Cutscene.Timer >= m_fLastAnimTimer, "Cutscene->Timer>=LastAnimTimer" );
    // The step is the time since the last Draw, not the frame's: with the last at 2.0 and the
    // timer at 2.5 it is 0.5, so a character that was hidden in between catches up. The lower
    // limit keeps a timer that went back from running the animation backwards.
    m_pxAnimation->Update( m_xPosition, m_xOrientation, std::max( Cutscene.Timer - m_fLastAnimTimer, 0.0f ), uPoseFlags );
    m_fLastAnimTimer = Cutscene.Timer;

    // This follows Update, so what the attachments take from the character belongs to this frame.
    for ( const auto& pxAttachment : m_apxAttachments )
        pxAttachment->Render();
}

// ---- Animations. The next Draw advances them by the time since the last; a delay that is less than nothing makes up for the
// part of it that lies before their start.

void Mireo_Cutscene_HierarchyActor::PlayPrimaryByHash( uint32_t uHash, float fTime, uint32_t uFlags, float fTweenDuration )
{
    MIREO_ASSERT( Cutscene.Timer >= fTime, "Cutscene->Timer>=fTime" );
    // For an event at 3.0, with the last Draw at 2.9 and the timer at 3.02, the delay is 0.1. The
    // next Draw advances by 0.12, which uses up the delay and leaves 0.02 of the animation played,
    // just the time since the event.
    if ( m_pxAnimation )
        m_pxAnimation->PlayPrimary( uHash, uFlags, fTweenDuration, fTime - m_fLastAnimTimer );
}

void Mireo_Cutscene_HierarchyActor::PlayPrimaryByIndex( int iAnimation, float fTime, uint32_t uFlags, float fTweenDuration )
{
    // A name comes back only if there is an animation object as well, so that needs no test of its
    // own here.
    if ( const char* const szName = GetPlayableName( iAnimation, fTime ) )
        m_pxAnimation->PlayPrimaryRaw( szName, uFlags, fTweenDuration, fTime - m_fLastAnimTimer );
}

void Mireo_Cutscene_HierarchyActor::PlayPrimaryRangeByIndex( int iAnimation, float fTime, float fStart, float fEnd,
                                                             uint32_t uFlags, float fTweenDuration )
{
    if ( const char* const szName = GetPlayableName( iAnimation, fTime ) )
    {
        // This call takes no delay, so it is set right after, when the animation that it belongs
        // to exists.
        m_pxAnimation->PlayPrimaryFromTimeByName( szName, fStart, fEnd, uFlags, fTweenDuration );
        m_pxAnimation->SetDelay( fTime - m_fLastAnimTimer );
    }
}

int Mireo_Cutscene_HierarchyActor::AddAnimationByIndex( int iAnimation, float fTime, uint32_t uFlags, float fWeight,
                                                        float fTweenDuration, bool bAutoRemove )
{
    const char* const szName = GetPlayableName( iAnimation, fTime );
    const int iHandle = szName ? m_pxAnimation->AddAnimationRecordByName(
                                     szName, fWeight, Actor_AddedFlags( uFlags, bAutoRemove ), fTime - m_fLastAnimTimer )
                               : MIREO_INVALID_HANDLE;
    // The tween can be set only by handle, and so only after the animation has been added.
    if ( iHandle != MIREO_INVALID_HANDLE )
        m_pxAnimation->SetTweenDuration( fTweenDuration, iHandle );
    // The caller keeps this for RemoveAnimation; an invalid handle says that nothing was added.
    return iHandle;
}

int Mireo_Cutscene_HierarchyActor::AddAnimationRangeByIndex( int iAnimation, float fTime, float fStart, float fEnd,
                                                             uint32_t uFlags, float fWeight, float fTweenDuration,
                                                             bool bAutoRemove )
{
    const char* const szName = GetPlayableName( iAnimation, fTime );
    const int iHandle =
        szName ? m_pxAnimation->AddAnimationByName( szName, fWeight, fStart, fEnd, Actor_AddedFlags( uFlags, bAutoRemove ) )
               : MIREO_INVALID_HANDLE;
    if ( iHandle != MIREO_INVALID_HANDLE )
    {
        // The handle matters here: without it the delay wouldn't be directed at the animation just
        // added.
        m_pxAnimation->SetDelay( fTime - m_fLastAnimTimer, iHandle );
        m_pxAnimation->SetTweenDuration( fTweenDuration, iHandle );
    }
    return iHandle;
}

void Mireo_Cutscene_HierarchyActor::RemoveAnimation( int iHandle )
{
    // A missing object is reported here, while the Play and Add methods pass over it in silence. A
    // handle means nothing once Stop has thrown its object away.
    if ( MIREO_VERIFY( m_pxAnimation, "Animation" ) )
        m_pxAnimation->RemoveAnimation( iHandle );
}

const char* Mireo_Cutscene_HierarchyActor::GetPlayableName( int iAnimation, float fTime ) const
{
    MIREO_ASSERT( Cutscene.Timer >= fTime, "Cutscene->Timer>=fTime" );
    const std::string& xName = Cutscene.m_xAnimationNames.GetName( iAnimation );
    // The text belongs to the cutscene's list of names, so it is for use at once, before that list
    // changes.
    return m_pxAnimation && !xName.empty() ? xName.c_str() : nullptr;
}

// ---- Attachments

Mireo_Cutscene_Attachment* Mireo_Cutscene_HierarchyActor::AddAttachment( Mireo_Cutscene_AttachmentType eType )
{
    auto pxAttachment = Mireo_Cutscene_Attachment::Create( eType, *this );
    // The pointer stays good when more attachments are added, as the vector moves only the
    // unique_ptrs. An unknown type adds nothing and gives null.
    return pxAttachment ? m_apxAttachments.emplace_back( std::move( pxAttachment ) ).get() : nullptr;
}

void Mireo_Cutscene_HierarchyActor::SetAttachmentActive( int iAttachmentID, bool bActive )
{
    // The first attachment with this ID is taken, and an ID that nobody has is ignored.
    const auto itFound = std::ranges::find( m_apxAttachments, iAttachmentID, &Mireo_Cutscene_Attachment::m_iAttachmentID );
    if ( itFound != m_apxAttachments.end() )
        ( *itFound )->SetActive( bActive );
}

// ---- Questions

Mireo_Vector_3 Mireo_Cutscene_HierarchyActor::GetPosition() const
{
    Mireo_Vector_3 xRoot;
    // An animation can carry the character away from its track, so the root's offset is turned by
    // the orientation and added: at (10, 0, 0), unturned, with a root at (0, 0, 2), he is at (10,
    // 0, 2). Without a root the track's position counts.
    return m_pxAnimation && m_pxAnimation->GetRootPosition( &xRoot ) ? m_xPosition + m_xOrientation * xRoot : m_xPosition;
}

const std::string& Mireo_Cutscene_HierarchyActor::GetSkinName() const
{
    return Cutscene.m_xSkinNames.GetName( m_iSkinIndex );
}

void Mireo_Cutscene_HierarchyActor::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Actor::Fields( xRecord, iVersion );
    if ( iVersion >= ACTOR_VERSION_INDICES )
        xRecord.Field( m_iSkinIndex, m_iAnimationIndex );
    else
        ReadNames( xRecord, iVersion );

    if ( iVersion >= ACTOR_VERSION_START_FLAGS )
        xRecord.Field( m_uStartFlags );
    // Only records of exactly this version are masked; in later ones the further bits are kept.
    if ( iVersion == ACTOR_VERSION_SPARE_START_FLAGS )
        m_uStartFlags &= MireoAnimationFlag_Loop | MireoAnimationFlag_Tween;
    if ( iVersion >= ACTOR_VERSION_START_DELAY )
        xRecord.Field( m_fStartDelay );
    if ( iVersion >= ACTOR_VERSION_ATTACHMENTS )
    {
        // In writing this is the real number; in reading the record replaces it. The attachments
        // themselves aren't read here, so m_uNumberOfAttachments tells how many the record has
        // announced.
        uint32_t uAttachments = static_cast<uint32_t>( m_apxAttachments.size() );
        xRecord.Field( uAttachments );
        // A damaged count fails the record instead of announcing up to four billion attachments.
        // It is stored all the same, so ask the record whether it has failed before using it.
        if ( uAttachments > ACTOR_MAX_ATTACHMENTS )
            xRecord.Fail();
        m_uNumberOfAttachments = uAttachments;
    }
    if ( iVersion >= ACTOR_VERSION_ACTOR_FLAGS )
        xRecord.Field( m_uActorFlags );
}

void Mireo_Cutscene_HierarchyActor::ReadNames( Mireo_RecordCursor& xRecord, int iVersion )
{
    // The texts stand in a fixed order: skin, animation, then from version 2 on the path of each.
    // Adding the names gives the indices that newer records hold directly.
    m_iSkinIndex = Cutscene.m_xSkinNames.AddName( xRecord.ReadText() );
    m_iAnimationIndex = Cutscene.m_xAnimationNames.AddName( xRecord.ReadText() );
    if ( iVersion < ACTOR_VERSION_PATHS )
        return;

    // The path is read before the test, so the cursor moves past it even when there is no name to
    // keep it for. Otherwise the next read would take the skin's path for the animation's.
    if ( const char* const szPath = xRecord.ReadText(); m_iSkinIndex != MIREO_NO_NAME )
        Cutscene.m_xSkinPaths.SetName( m_iSkinIndex, szPath );
    if ( const char* const szPath = xRecord.ReadText(); m_iAnimationIndex != MIREO_NO_NAME )
        Cutscene.m_xAnimationPaths.SetName( m_iAnimationIndex, szPath );
}
