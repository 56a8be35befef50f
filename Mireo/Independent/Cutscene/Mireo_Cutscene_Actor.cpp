/*
 * Moves the actors of a cutscene along their tracks. For each frame, Update finds the track that
 * the cutscene's timer has reached, blends a position from it and leaves the turn to the virtual
 * UpdateOrientation; Render then decides whether there is anything to show, and Draw shows it. The
 * camera looks at a target instead, if there is one with tracks, and passes the result on to the
 * engine's camera. The track index only goes forward, so Start has to come before the timer goes
 * back.
 */
#include "Cutscene/Mireo_Cutscene_Actor.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Entity/Mireo_Entity_System.h"

namespace
{
// Chunk versions that brought a field.
constexpr int ACTOR_VERSION_GUID = 5;
constexpr int ACTOR_VERSION_SHAPE_FLAGS = 10;
}

std::unique_ptr<Mireo_Cutscene_Actor> Mireo_Cutscene_Actor::Create( Mireo_Cutscene_ActorType eType, Mireo_Cutscene& xCutscene )
{
    // There is no default case: a number from outside the enum falls through to the report and to
    // null.
    switch ( eType )
    {
    case MIREO_CUTSCENE_ACTOR_CAMERA: return std::make_unique<Mireo_Cutscene_CameraActor>( xCutscene );
    case MIREO_CUTSCENE_ACTOR_TARGET: return std::make_unique<Mireo_Cutscene_Actor>( eType, xCutscene );
    case MIREO_CUTSCENE_ACTOR_HIERARCHY: return std::make_unique<Mireo_Cutscene_HierarchyActor>( xCutscene );
    case MIREO_CUTSCENE_ACTOR_SHAPE: return std::make_unique<Mireo_Cutscene_ShapeActor>( xCutscene );
    }
    MIREO_FAIL( "Unknown actor type" );
    return nullptr;
}

// ---- Frame

void Mireo_Cutscene_Actor::Start()
{
    // Update never steps back, so without this a restart would go on with the last track it had
    // reached.
    m_iCurrentTrack = 0;
    m_bAttached = false;
}

void Mireo_Cutscene_Actor::Update()
{
    if ( m_axTracks.empty() )
        return;

    // One long step can pass several tracks: if they begin at 0, 4 and 6 seconds, a timer of 7
    // takes the index from 0 to 2. At exactly 4 the second one is current already. The first is
    // current even before its first key.
    while ( GetNextTrack() && Cutscene.Timer >= GetNextTrack()->GetFirstKeyTime() )
        ++m_iCurrentTrack;
    // The position has to be there before the orientation, as the camera works out its direction
    // from it.
    m_xPosition = GetCurrentTrack()->GetPositionBlended( Cutscene.Timer, GetNextTrack() );
    UpdateOrientation();
}

void Mireo_Cutscene_Actor::UpdateOrientation()
{
    m_xOrientation = GetTrackOrientation();
}

Mireo_Matrix_3x3 Mireo_Cutscene_Actor::GetTrackOrientation() const
{
    return GetCurrentTrack()->GetOrientationBlended( Cutscene.Timer, GetNextTrack() );
}

void Mireo_Cutscene_Actor::Render()
{
    // Whoever holds an attached actor calls Draw itself, and so gets past the test for hidden ones
    // too.
    if ( !m_bHidden && !m_bAttached && !m_axTracks.empty() )
        Draw();
}

// ---- Questions

const Mireo_Cutscene_Track* Mireo_Cutscene_Actor::GetCurrentTrack() const
{
    // The index isn't tested against the size, so no tracks may be taken away between Start and
    // the last question.
    return m_axTracks.empty() ? nullptr : &m_axTracks[m_iCurrentTrack];
}

const Mireo_Cutscene_Track* Mireo_Cutscene_Actor::GetNextTrack() const
{
    // The sizes are compared as signed numbers; without tracks this is 1 < 0, and gives null.
    return m_iCurrentTrack + 1 < std::ssize( m_axTracks ) ? &m_axTracks[m_iCurrentTrack + 1] : nullptr;
}

Mireo_Vector_3 Mireo_Cutscene_Actor::GetStartPoint() const
{
    // The second test runs only if the first has passed, as front() of an empty list is undefined.
    const bool bHasPoint = MIREO_VERIFY( !m_axTracks.empty(), "NumberOfTracks > 0" ) &&
                           MIREO_VERIFY( !m_axTracks.front().GetPoints().empty(), "pxStartTrack->NumberOfPivots > 0" );
    return bHasPoint ? m_axTracks.front().GetPoints().front() : Mireo_Vector_3{};
}

float Mireo_Cutscene_Actor::GetEndTime() const
{
    // This relies on the order of the tracks: the last in the list is taken for the last in time.
    return m_axTracks.empty() ? 0.0f : m_axTracks.back().GetEndTime();
}

void Mireo_Cutscene_Actor::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Text( ActorName );
    if ( iVersion >= ACTOR_VERSION_GUID )
        xRecord.Field( m_uGuid );
    // A failed read may have left anything in the GUID, so it mustn't raise the counters.
    if ( xRecord.IsReading() && !xRecord.HasFailed() && m_uGuid != MIREO_GUID_UNREGISTERED )
        Mireo_Entity_System::RaiseToolsGuidCounters( m_uGuid );
}

// ---- The camera

Mireo_Cutscene_CameraActor::Mireo_Cutscene_CameraActor( Mireo_Cutscene& xCutscene )
    : Mireo_Cutscene_Actor( MIREO_CUTSCENE_ACTOR_CAMERA, xCutscene )
{
}

void Mireo_Cutscene_CameraActor::Start()
{
    Mireo_Cutscene_Actor::Start();
    // The first target in the list wins. The pointer is a plain one, looked up at every start, so
    // the actors must stay in the list while this plays.
    const auto itTarget = std::ranges::find( Cutscene.m_apxActors, MIREO_CUTSCENE_ACTOR_TARGET, &Mireo_Cutscene_Actor::m_eType );
    m_pxTarget = itTarget == Cutscene.m_apxActors.end() ? nullptr : itTarget->get();
}

void Mireo_Cutscene_CameraActor::Update()
{
    // The base class tests this too, but would come back here, and the camera would be moved to a
    // position that no track has given.
    if ( m_axTracks.empty() )
        return;

    Mireo_Cutscene_Actor::Update();
    Mireo_Camera::SetCurrentCamera( 0 ); // the one that is shown while a cutscene holds the picture
    Mireo_Camera::SetPosition( m_xPosition );
    Mireo_Camera::SetOrientation( m_xOrientation );
}

void Mireo_Cutscene_CameraActor::UpdateOrientation()
{
    if ( !m_pxTarget || m_pxTarget->m_axTracks.empty() )
        return Mireo_Cutscene_Actor::UpdateOrientation();

    // The target answers with the position from its own last Update, so the order of the two
    // decides whether that is this frame's.
    const Mireo_Vector_3 xToTarget = m_pxTarget->GetPosition() - m_xPosition;
    if ( xToTarget == Mireo_Vector_3{} )
        return; // it stays as it was, with its roll

    m_xOrientation = Mireo_Platform_Maths::MatrixFromDirection( xToTarget );
    // A direction says nothing about roll, so that is taken from the track's own orientation, as
    // its angle about z. Multiplied on the right, it turns the camera about its own z axis and
    // leaves that axis where it points.
    if ( GetCurrentTrack()->m_uFlags & MIREO_CUTSCENE_TRACK_ROLL )
    {
        const float fRoll = Mireo_Euler_3::FromMatrix( GetTrackOrientation() ).z;
        m_xOrientation = m_xOrientation * Mireo_Euler_3{ 0.0f, 0.0f, fRoll }.ToMatrix();
    }
}

// ---- Shapes

Mireo_Cutscene_ShapeActor::Mireo_Cutscene_ShapeActor( Mireo_Cutscene& xCutscene )
    : Mireo_Cutscene_Actor( MIREO_CUTSCENE_ACTOR_SHAPE, xCutscene )
{
}

void Mireo_Cutscene_ShapeActor::Start()
{
    Mireo_Cutscene_Actor::Start();
    // Shape and shadow flag are handed over here, so a change to either shows from the next start.
    m_xShape.SetShape( m_uShapeHashID );
    m_xShape.SetFlag( Mireo_ShapeInstance::FLAG_NO_SHADOW, m_uShapeFlags & FLAG_NO_SHADOW );
}

void Mireo_Cutscene_ShapeActor::Draw()
{
    m_xShape.SetPositionAndOrientation( m_xPosition, m_xOrientation );
    m_xShape.Render();
}

void Mireo_Cutscene_ShapeActor::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Actor::Fields( xRecord, iVersion );
    xRecord.Field( m_uShapeHashID );
    // An older record has no flags; a new actor then keeps 0, and FLAG_NO_SHADOW stays off.
    if ( iVersion >= ACTOR_VERSION_SHAPE_FLAGS )
        xRecord.Field( m_uShapeFlags );
}
