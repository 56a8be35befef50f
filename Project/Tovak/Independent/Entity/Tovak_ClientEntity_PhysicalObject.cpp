/*
 * Holds the client half of a game object: it takes in the server's messages, keeps a physics block
 * where the server half has none to lend, and shows damage. HandleMessage sends each message to
 * its reader, and those that carry state are judged by their sent time, since they may arrive late
 * or out of order. Process then copies the resulting place, shape and visibility into the block.
 * Questions about collision go to the object's own block first and otherwise to the server half's.
 */
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_Message_PhysicalObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Tovak_MsgID.h"
#include "Shapes/Mireo_Shape.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Fragment_System.h"

namespace
{
constexpr float CLIENT_OBJECT_FRAGMENT_SPEED = 4.0f; // metres a second: the pieces land within a few steps
}

// ---- Life ----

Tovak_ClientEntity_PhysicalObject::Tovak_ClientEntity_PhysicalObject()
{
    s_xGameObjectList.Add( this );
    // Both lists hold a bare pointer to this object, so the destructor has to take it out of both.
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
}

Tovak_ClientEntity_PhysicalObject::~Tovak_ClientEntity_PhysicalObject()
{
    Tovak_Space_Partitioning_ObjectMap::RemoveItem( m_uPartitionItem );
    // Only its own block is destroyed; one found through GetServersDynamicObject belongs to the
    // server half.
    if ( m_pxOwnDynamicObject )
        Mireo_Dynamics_System::DestroyBlock( m_pxOwnDynamicObject );
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
    s_xGameObjectList.Remove( this );
}

void Tovak_ClientEntity_PhysicalObject::CreateDynamics( MIREO_DYNAMIC_BLOCK_TYPE eType )
{
    // Where a server half with a block is present, that block serves both halves. Only an object
    // that has its own dynamics gets a second one.
    if ( !HasOwnDynamics() && GetServersDynamicObject() )
        return;

    Mireo_Dynamics_System::CreateBlock( m_pxOwnDynamicObject, eType );
    if ( !m_pxOwnDynamicObject )
        return;

    // Needs the block, which both calls use without a test. The extents go first, so that the
    // block has its collision object when it is placed.
    UpdateExtents();
    UpdateDynamics();
}

void Tovak_ClientEntity_PhysicalObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    // The server half's data stands first in the record, at a fixed size. Without this skip the
    // base class would read it as its own.
    xRecord.Skip( Tovak_ServerEntity_PhysicalObject::ChunkData::SIZE );
    Mireo_ClientEntity_PhysicalObject::ReadChunk( xRecord );
}

// ---- Frame ----

void Tovak_ClientEntity_PhysicalObject::Process()
{
    // An object with its own dynamics is left out: its block is not made to follow the entity
    // here.
    if ( m_pxOwnDynamicObject && !HasOwnDynamics() )
        UpdateDynamics();
    m_bNotYetUpdated = false;
}

// Only what has changed is set: a turn makes the world box anew.
void Tovak_ClientEntity_PhysicalObject::UpdateDynamics()
{
    Mireo_Dynamic_Object& xBlock = *m_pxOwnDynamicObject;
    // Compares with what UpdateExtents noted last time, so the collision object is looked up again
    // only after a change of number or shape. Vehicles are the exception and look it up each
    // frame.
    const bool bOtherExtents =
        m_iBlocksExtentsIndex != GetExtentsIndex() || m_uBlocksShapeID != m_xShapeInstance.GetShapeHashID();
    if ( bOtherExtents || IsVehicle() ) // a wreck has its vehicle's number, but a mesh of its own
        UpdateExtents();
    if ( xBlock.GetOrientation() != GetOrientation() )
        xBlock.SetOrientation( GetOrientation() );
    if ( xBlock.GetPosition() != GetPosition() )
        xBlock.SetPosition( GetPosition() );

    const Mireo_Shape* const pxShape = m_xShapeInstance.GetShape();
    // The block stays in place but is ignored while the object is hidden, isn't solid, or has a
    // shape that is flagged as having no collision. An object without a shape is judged by the
    // first two alone.
    xBlock.m_bIgnore =
        IsHidden() || !IsSolidWhereShown() || ( pxShape && ( pxShape->GetFlags() & MIREO_SHAPE_DATA_FLAGS_NO_COLLISION ) );
}

void Tovak_ClientEntity_PhysicalObject::UpdateExtents()
{
    m_iBlocksExtentsIndex = GetExtentsIndex();
    m_uBlocksShapeID = m_xShapeInstance.GetShapeHashID();
    m_pxOwnDynamicObject->SetCollisionObject( GetExtents() );
}

void Tovak_ClientEntity_PhysicalObject::Render()
{
    // IsHiddenInCutscene has a say only while a camera cutscene is running.
    if ( !Mireo_Cutscene_System::s_bCameraCutsceneActive || !IsHiddenInCutscene() )
        Mireo_ClientEntity_PhysicalObject::Render();
}

// ---- Events ----

bool Tovak_ClientEntity_PhysicalObject::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message is treated as MIREO_MSG_NONE and so ends in the default case, where the base
    // class gets it. The cases above it can therefore use the pointer without a test. They return
    // true even if the content can't be read: the message was meant for this object and goes no
    // further.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_CLIENTUPDATE:
    case TOVAK_MSG_CLIENTCREATE: OnUpdateMessage( *pxMessage ); return true;
    case TOVAK_MSG_IMPACT: OnImpactMessage( *pxMessage ); return true;
    case TOVAK_MSG_PLAY_SOUND: OnPlaySoundMessage( *pxMessage ); return true;
    case TOVAK_MSG_TELEPORT: OnTeleportMessage( *pxMessage ); return true;
    case TOVAK_MSG_SPEECH:
        if ( Tovak_Message_Speech xSpeech; ReadUpdate( *pxMessage, xSpeech ) )
            Tovak_AI_Speech::PlayLine( xSpeech, GetGuid(), GetPosition() );
        return true;
    default: return Mireo_ClientEntity_PhysicalObject::HandleMessage( pxMessage );
    }
}

void Tovak_ClientEntity_PhysicalObject::OnUpdateMessage( const Mireo_Message& xMessage )
{
    Tovak_Message_PhysicalObject xUpdate;
    if ( ReadUpdate( xMessage, xUpdate ) )
        xUpdate.Apply( *this, xMessage.m_fSentTime );
}

void Tovak_ClientEntity_PhysicalObject::OnImpactMessage( const Mireo_Message& xMessage )
{
    Tovak_ImpactData xImpact;
    // A message that can't be read shows nothing at all, neither the shot nor its damage.
    if ( !MIREO_VERIFY( Tovak_Damage_Message::ReadImpact( xMessage, xImpact ), "Invalid impact message" ) )
        return;
    Tovak_Damage_Message::ShowRemoteShot( xImpact );
    OnDamage( xImpact );
}

void Tovak_ClientEntity_PhysicalObject::OnPlaySoundMessage( const Mireo_Message& xMessage ) const
{
    Tovak_Message_PlaySound xSound;
    if ( !ReadUpdate( xMessage, xSound ) )
        return;

    Tovak_Sound::PlaySoundAtPosition( xSound.m_iSoundID, GetPosition(),
                                      { .m_fVolume = xSound.m_fVolume,
                                        .m_fOuterRange = xSound.m_fOuter,
                                        .m_fInnerRange = xSound.m_fInner,
                                        .m_iRangeClass = xSound.m_iRangeClass } );
}

void Tovak_ClientEntity_PhysicalObject::OnTeleportMessage( const Mireo_Message& xMessage )
{
    Tovak_Message_Teleport xTeleport;
    // The content is read first; a teleport older than the place already known is then dropped.
    if ( !ReadUpdate( xMessage, xTeleport ) || HasNewerPlace( xMessage.m_fSentTime ) )
        return;
    // Sets the place at once, without a glide from the old one.
    SetPositionAndOrientation( xTeleport.m_xPosition, Mireo_Platform_Maths::MatrixFromDirection( xTeleport.m_xDirection ) );

    // The host's clock may be ahead of ours, and what it told just before is on the way.
    if ( m_xPosAndOriInterpolator )
        m_xPosAndOriInterpolator->AddSample( xTeleport.m_xPosition, GetLastReportedOrientationQuat(), xMessage.m_fSentTime );
}

// A teleport is sent again until it arrives. By then he may have run on for seconds, and it would throw him back.
bool Tovak_ClientEntity_PhysicalObject::HasNewerPlace( float fTime ) const
{
    // Without an interpolator no teleport counts as late. With one, a teleport sent at 10.0 is
    // dropped once an update from 12.5 has come in, but one sent at exactly 12.5 still counts.
    return m_xPosAndOriInterpolator && fTime < m_fPositionTime;
}

void Tovak_ClientEntity_PhysicalObject::ApplyClientUpdate( const Mireo_Message_PhysicalObject_Update& xUpdate, float fTime )
{
    // Being late costs an update only its position and orientation; the rest is still passed on.
    // With a last time of 20.0 and a tolerance of 0.5, an update from 19.6 keeps its position and
    // one from 19.4 loses it.
    const bool bWithPosition =
        MIREO_VERIFY( fTime >= m_fPositionTime - Tovak_Game_Client::s_fOldUpdateTolerance,
                      "Old Update Received. Position and orientation will be ignored (messes up the interpolator)." );
    // The maximum keeps a late update that was let through from turning the time back.
    m_fPositionTime = std::max( m_fPositionTime, fTime );
    ApplyUpdate( xUpdate, fTime, bWithPosition );
}

void Tovak_ClientEntity_PhysicalObject::SetHidden( bool bHidden, float fTime )
{
    // Hiding, director, wounds and team each have a time of their own, so news of one doesn't make
    // a message about another look old.
    if ( TakeIfNewer( m_fHiddenTime, fTime ) )
        SetVisible( !bHidden );
}

void Tovak_ClientEntity_PhysicalObject::SetDirectorBusy( bool bBusy, float fTime )
{
    if ( TakeIfNewer( m_fDirectorBusyTime, fTime ) )
        m_bDirectorBusy = bBusy;
}

void Tovak_ClientEntity_PhysicalObject::SetWounded( bool bWounded, float fTime )
{
    if ( TakeIfNewer( m_fWoundedTime, fTime ) )
        m_bWounded = bWounded;
}

void Tovak_ClientEntity_PhysicalObject::SetTeam( Tovak_Team eTeam, float fTime )
{
    if ( TakeIfNewer( m_fTeamTime, fTime ) )
        m_eTeam = eTeam;
}

void Tovak_ClientEntity_PhysicalObject::SetVisible( bool bVisible )
{
    // Visible and hidden are opposites, so two different values mean that nothing changes: asked
    // to show (true) while not hidden (false), it returns. OnShow and OnHide thus run only on a
    // real change.
    if ( bVisible != IsHidden() )
        return;

    SetRenderableFlag( RENDERABLE_HIDDEN, !bVisible );
    if ( bVisible )
        OnShow();
    else
        OnHide();
}

void Tovak_ClientEntity_PhysicalObject::OnDamage( const Tovak_ImpactData& xImpact )
{
    Tovak_Damage_Message::ShowImpact( xImpact );
    // The pieces are made from the current shape and fly along the shot's direction. Without a
    // shape, or for an object that is kept whole, only the impact is shown.
    if ( xImpact.HasFlag( TOVAK_IMPACT_KILLING ) && !IsKeptWholeWhenKilled() && m_xShapeInstance.HasShape() )
        Mireo_Fragment_System::SpawnFragmentsFromShapeInstance( m_xShapeInstance, &xImpact.m_xDirection,
                                                                CLIENT_OBJECT_FRAGMENT_SPEED );
}

// ---- Questions ----

Mireo_Dynamic_Object* Tovak_ClientEntity_PhysicalObject::GetDynamicObject() const
{
    // Null when neither half has a block; the callers here test for that.
    return m_pxOwnDynamicObject ? m_pxOwnDynamicObject : GetServersDynamicObject();
}

// Looked up each time: the server half may go first, or change its block.
Mireo_Dynamic_Object* Tovak_ClientEntity_PhysicalObject::GetServersDynamicObject() const
{
    const Mireo_ServerEntity_PhysicalObject* const pxServerHalf =
        Mireo_ServerEntity_PhysicalObject::s_xPhysicalObjectList.FindObject( GetGuid() );
    return pxServerHalf ? pxServerHalf->GetDynamicObject() : nullptr;
}

const Mireo_Collision_Object* Tovak_ClientEntity_PhysicalObject::GetCollisionObject() const
{
    // With a block in each half it would collide with itself.
    MIREO_ASSERT( !m_pxOwnDynamicObject || HasOwnDynamics() || !GetServersDynamicObject(), "dynamic object mismatch" );

    const Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
    return pxBlock ? pxBlock->GetCollisionObject() : nullptr;
}

const Mireo_AABB* Tovak_ClientEntity_PhysicalObject::GetWorldBox() const
{
    // The result points into the block, which may belong to the server half, so it should be used
    // at once and not kept.
    const Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
    return pxBlock ? &pxBlock->GetWorldBox() : nullptr;
}

const Mireo_Collision_Object* Tovak_ClientEntity_PhysicalObject::GetExtents() const
{
    const Mireo_Shape* const pxShape = m_xShapeInstance.GetShape();
    // An object without a shape is looked up with an unset hash, so its extents can depend only on
    // its number and GUID.
    return Tovak_Extents::GetEntityExtents( GetExtentsIndex(), pxShape ? pxShape->GetHashID() : MIREO_HASH_ID_UNSET, GetGuid() );
}

bool Tovak_ClientEntity_PhysicalObject::GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int ) const
{
    // A plain object has no muzzle. This and the next two answers give its own place instead, and
    // false.
    return AnswerWithOwnPlace( xPosition, pxOrientation );
}

bool Tovak_ClientEntity_PhysicalObject::GetMuzzleBackPoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const
{
    return AnswerWithOwnPlace( xPosition, pxOrientation );
}

bool Tovak_ClientEntity_PhysicalObject::GetEjectPoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const
{
    return AnswerWithOwnPlace( xPosition, pxOrientation );
}

bool Tovak_ClientEntity_PhysicalObject::AnswerWithOwnPlace( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const
{
    // Position and orientation are filled in although the answer is false, so a caller who ignores
    // the result still has usable values. The orientation may be left out with null.
    xPosition = GetPosition();
    if ( pxOrientation )
        *pxOrientation = GetOrientation();
    return false;
}
