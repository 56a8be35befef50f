/*
 * Holds what the server's objects with a body share: place, look, health, animation time and the
 * messages for their damage states. Position and orientation live in the dynamic object, and the
 * rest in members. Each change of shape, skin or extents index ends in UpdateCollisionExtents,
 * which picks the collision object again. State reaches clients through FillClientUpdate and
 * SendClientUpdate, in the layout that RegisterUpdateFields describes, and records through
 * GetChunkData and SetChunkData. Damage runs from ApplyDamage to Kill, which sends the blocks set
 * for the destroyed state.
 */
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"

#include "Animation/Mireo_AnimationStatus.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"

#include <utility>

namespace
{
// Lesser changes wait for the next full update.
constexpr float OBJECT_TURN_THRESHOLD = 0.01f;
constexpr float OBJECT_MOVE_THRESHOLD = 0.01f;
// A fall from 80 to 79.5 is below this; one from 80 to 78 isn't.
constexpr float OBJECT_HEALTH_THRESHOLD = 1.0f;

// Has static storage because GetPosition returns a reference to it when there is no body; a local
// would dangle.
constexpr Mireo_Vector_3 OBJECT_ORIGIN = {};
constexpr uint32_t PHYSICAL_OBJECT_VERSION_WITH_SHADOW = 7;

// Null for an animated object, for an unset shape, and possibly for an ID the shape system doesn't
// know, so callers test the result.
const Mireo_Shape* FindShownShape( const Mireo_ServerEntity_PhysicalObject& xObject )
{
    const bool bShowsShape = !xObject.IsAnimated() && xObject.GetShapeID() != MIREO_HASH_ID_UNSET;
    return bShowsShape ? Mireo_Shape_System::GetShape( xObject.GetShapeID() ) : nullptr;
}
}

// ---- Life ----

Mireo_ServerEntity_PhysicalObject::Mireo_ServerEntity_PhysicalObject( int iExtentsIndex )
    : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ), m_uAnimFlags( MireoAnimationFlag_Loop ), m_iExtentsIndex( iExtentsIndex )
{
    s_xPhysicalObjectList.Add( this );
}

Mireo_ServerEntity_PhysicalObject::~Mireo_ServerEntity_PhysicalObject()
{
    // Leaves the list before the body goes, so UpdateAllCollisionExtents can't meet an object
    // whose body is already destroyed.
    s_xPhysicalObjectList.Remove( this );
    if ( m_pxDynamicObject )
        Mireo_Dynamics_System::DestroyBlock( m_pxDynamicObject );
}

void Mireo_ServerEntity_PhysicalObject::Fields( Mireo_RecordCursor& xRecord )
{
    using ChunkData = Mireo_PhysicalObject_ChunkData;

    const uint32_t uVersion = ChunkData::Version( xRecord );
    // A cursor that has already failed leaves the object as it is and raises no complaint about
    // its version.
    if ( xRecord.HasFailed() )
        return;

    if ( MIREO_VERIFY( uVersion >= ChunkData::OLDEST_VERSION && uVersion <= ChunkData::CURRENT_VERSION,
                       "Unknown version number" ) )
    {
        // Filled from the object first, because the same Field call serves both directions:
        // writing stores these values, reading replaces them.
        ChunkData xData = GetChunkData();
        xRecord.Field( xData );
        xRecord.CountedArray( m_axStateMessages );
        if ( xRecord.IsReading() )
            SetChunkData( xData );
    }

    // Has to follow SetChunkData, which overwrites m_uStateFlags whole. The static flag comes from
    // the object itself, not from its record.
    if ( xRecord.IsReading() && HasObjectFlag( OBJECT_STATIC ) )
        m_uStateFlags |= MIREO_OBJECT_STATE_STATIC;
    // Version 6 gets this mark, version 7 doesn't.
    if ( uVersion < PHYSICAL_OBJECT_VERSION_WITH_SHADOW )
        m_uStateFlags |= MIREO_OBJECT_STATE_OLD_RECORD;
}

Mireo_PhysicalObject_ChunkData Mireo_ServerEntity_PhysicalObject::GetChunkData() const
{
    Mireo_Quat xOrientation = Mireo_Quat::FromMatrix( GetOrientation() );
    // Rounding in the matrix can leave the quaternion slightly off unit length.
    xOrientation.Normalise();
    return { .m_xPosition = GetPosition(),
             .m_xOrientation = xOrientation,
             .m_fHealth = m_fHealth,
             .m_uShapeID = m_uShapeID,
             .m_uSkinID = m_uSkinID,
             .m_uAnimID = m_uAnimID,
             .m_uAnimWord = m_uAnimWord,
             .m_uAnimFlags = m_uAnimFlags,
             .m_iExtentsIndex = m_iExtentsIndex,
             .m_uObjectFlags = m_uObjectFlags,
             .m_uStateFlags = m_uStateFlags,
             .m_fAnimTime = m_fAnimTime };
}

void Mireo_ServerEntity_PhysicalObject::SetChunkData( const Mireo_PhysicalObject_ChunkData& xData )
{
    if ( m_pxDynamicObject )
    {
        m_pxDynamicObject->SetPosition( xData.m_xPosition );
        m_pxDynamicObject->SetOrientation( xData.m_xOrientation.ToMatrix() );
    }
    m_fHealth = xData.m_fHealth;
    m_uShapeID = xData.m_uShapeID;
    m_uSkinID = xData.m_uSkinID;
    m_uAnimID = xData.m_uAnimID;
    m_uAnimWord = xData.m_uAnimWord;
    m_uAnimFlags = xData.m_uAnimFlags;
    // Comes after the shape and skin, because it looks up the extents from them; earlier, it would
    // fit the body to the old look.
    SetExtentsIndex( xData.m_iExtentsIndex );

    // Of the object flags only this one is taken from the record. The others stay as the object's
    // own kind has set them.
    SetObjectFlag( OBJECT_SOLID, xData.m_uObjectFlags & OBJECT_SOLID );
    m_uStateFlags = xData.m_uStateFlags;
    m_fAnimTime = xData.m_fAnimTime;
}

void Mireo_ServerEntity_PhysicalObject::SetShape( uint32_t uShapeID )
{
    m_uShapeID = uShapeID;
    // Cleared before the extents are looked up, so that no old skin or animation has a say in
    // them. The animation flags and time are left alone.
    m_uSkinID = m_uAnimID = MIREO_HASH_ID_UNSET;
    m_uAnimWord = 0;
    UpdateCollisionExtents();
}

void Mireo_ServerEntity_PhysicalObject::SetSkinAndAnimation( uint32_t uSkinID, uint32_t uAnimID )
{
    m_uSkinID = uSkinID;
    m_uAnimID = uAnimID;
    // The shape ID keeps its old value; the lookup passes an unset ID in its place for an animated
    // object.
    UpdateCollisionExtents();
}

void Mireo_ServerEntity_PhysicalObject::SetExtentsIndex( int iExtentsIndex )
{
    m_iExtentsIndex = iExtentsIndex;
    UpdateCollisionExtents();
}

void Mireo_ServerEntity_PhysicalObject::UpdateCollisionExtents()
{
    // A pane brings its own shape.
    if ( m_usClassification == MireoEntityClass_Glass || !m_pxDynamicObject )
        return;

    const Mireo_Shape* const pxShape = FindShownShape( *this );
    // A shape marked as having no collision takes the body out of the way, and the collision
    // object it had stays in place.
    if ( pxShape && ( pxShape->GetFlags() & MIREO_SHAPE_DATA_FLAGS_NO_COLLISION ) )
    {
        m_pxDynamicObject->m_bIgnore = true;
        return;
    }
    // The index and the shape together choose the extents; an animated object has just its index
    // and GUID to go by.
    m_pxDynamicObject->SetCollisionObject(
        Mireo_Dynamic_Extents::GetExtents( m_iExtentsIndex, IsAnimated() ? MIREO_HASH_ID_UNSET : m_uShapeID, m_uGuid ) );
}

void Mireo_ServerEntity_PhysicalObject::UpdateAllCollisionExtents()
{
    // The call is virtual, so a kind with its own UpdateCollisionExtents, such as the advanced
    // light, gets that one.
    s_xPhysicalObjectList.ForEach( []( Mireo_Collidable& xObject ) { xObject.UpdateCollisionExtents(); } );
}

// ---- Frame ----

void Mireo_ServerEntity_PhysicalObject::Process()
{
    // The time just grows; it isn't wrapped at the animation's length here.
    if ( IsAnimated() )
        m_fAnimTime += Mireo_Timers::GetGameFrameTime();
}

Mireo_Message_PhysicalObject_Update Mireo_ServerEntity_PhysicalObject::FillClientUpdate() const
{
    // Shape and skin share one field, as only one of them is shown. An object that isn't animated
    // sends 0 as its flags, even though m_uAnimFlags starts out as looping.
    return { .m_xOrientation = Mireo_Quat::FromMatrix( GetOrientation() ),
             .m_xPosition = GetPosition(),
             .m_fHealth = m_fHealth,
             .m_uShapeOrSkinID = IsAnimated() ? m_uSkinID : m_uShapeID,
             .m_uAnimID = m_uAnimID,
             .m_iAnimFlags = IsAnimated() ? static_cast<int32_t>( m_uAnimFlags ) : 0,
             .m_fAnimTime = m_fAnimTime,
             .m_uStateFlags = m_uStateFlags };
}

void Mireo_ServerEntity_PhysicalObject::SendClientUpdate( Mireo_Message* pxUpdate )
{
    // Returns before the exchange below, so a missing message doesn't use up the moment of
    // destruction.
    if ( !pxUpdate )
        return;

    const bool bWasDestroyed = std::exchange( m_bLastUpdateWasDestroyed, IsDestroyed() );
    // Only the update that first shows it destroyed is made reliable: alive, destroyed, destroyed
    // goes out as unreliable, reliable, unreliable. A message already marked reliable stays so,
    // and an object that recovers gets another reliable one at its next destruction.
    pxUpdate->m_bReliable |= IsDestroyed() && !bWasDestroyed;
    SendMessage( pxUpdate, MIREO_DEST_CLIENT_ENTITY );
}

void Mireo_ServerEntity_PhysicalObject::RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification )
{
    using Record = Mireo_Message_PhysicalObject_Update;
    MIREO_ASSERT( usMsgID == MIREO_MSG_CLIENTUPDATE, "invalid msg ID" );
    // One layout per message ID and class; a second registration for the same pair is a mistake.
    MIREO_ASSERT( !Mireo_NetMsg::FindNetMsgObject( usMsgID, usClassification ), "already exists" );

    Mireo_NetMsg* const pxType = new Mireo_NetMsg( usMsgID, usClassification, Record::NUM_FIELDS, sizeof( Record ) );
    // A static call, so it registers this class's fields alone. A kind with more fields needs a
    // registration of its own that calls its own version.
    RegisterUpdateFields( *pxType );
    pxType->EndRegistration();
}

void Mireo_ServerEntity_PhysicalObject::RegisterUpdateFields( Mireo_NetMsg& xType )
{
    using Record = Mireo_Message_PhysicalObject_Update;
    // Small turns and moves are held back by their thresholds, whereas a new shape, animation or
    // flag counts at any change. Each field of the update needs its line here.
    xType.Register( &Record::m_xOrientation, Mireo_Threshold_Magnitude, OBJECT_TURN_THRESHOLD );
    xType.Register( &Record::m_xPosition, Mireo_Threshold_Magnitude, OBJECT_MOVE_THRESHOLD );
    xType.Register( &Record::m_fHealth, Mireo_Threshold_Magnitude, OBJECT_HEALTH_THRESHOLD );
    xType.Register( &Record::m_uShapeOrSkinID, Mireo_Threshold_AnyChange );
    xType.Register( &Record::m_uAnimID, Mireo_Threshold_AnyChange );
    xType.Register( &Record::m_iAnimFlags, Mireo_Threshold_AnyChange );
    xType.Register( &Record::m_fAnimTime, Mireo_Threshold_ConstantValue );
    xType.Register( &Record::m_uStateFlags, Mireo_Threshold_AnyChange );
}

// ---- Events ----

bool Mireo_ServerEntity_PhysicalObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_DESTRUCT: OnDestructMessage(); return true;
    case MIREO_MSG_CHANGE_ANIMATION: OnChangeAnimationMessage( *pxMessage ); return true;
    default: return Mireo_ServerEntity::HandleMessage( pxMessage );
    }
}

void Mireo_ServerEntity_PhysicalObject::OnDestructMessage()
{
    // One of its blocks may well hold a destruct for the object itself.
    if ( std::exchange( m_bDestructing, true ) )
        return;
    // The blocks go out before Destroy, while their receivers can still find the object by its
    // GUID.
    SendDamageStateMessages( DAMAGE_STATE_DESTROYED );
    Destroy();
}

void Mireo_ServerEntity_PhysicalObject::OnChangeAnimationMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_PhysicalObject_ChangeAnimation xChange;
    // A message of the wrong size is dropped and the running animation goes on.
    if ( !MIREO_VERIFY( xMessage.Read( xChange ), "MH: serious error. data size has changed" ) )
        return;

    MIREO_ASSERT( IsAnimated(), "can't change from no animation" );
    ChangeAnimation( xChange.m_uAnimID, xChange.m_uAnimWord, xChange.m_uAnimFlags, xChange.m_fTweenTime );
}

void Mireo_ServerEntity_PhysicalObject::ChangeAnimation( uint32_t uAnimID, uint32_t uAnimWord, uint32_t uAnimFlags,
                                                         float fTweenTime )
{
    MIREO_ASSERT( m_uAnimID != MIREO_HASH_ID_UNSET, "can't change anim if no anim is already playing" );
    m_uAnimID = uAnimID;
    m_uAnimFlags = uAnimFlags;
    // The new animation starts from its beginning. The tween time is only passed on to the client
    // halves; the server keeps none of it.
    m_fAnimTime = 0.0f;

    const Mireo_Message_PhysicalObject_ChangeAnimation xChange = { uAnimID, uAnimWord, uAnimFlags, fTweenTime };
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CHANGE_ANIMATION, xChange ), MIREO_DEST_CLIENT_ENTITY );
}

void Mireo_ServerEntity_PhysicalObject::ApplyDamage( float fAmount )
{
    // A negative amount heals: -20 takes 50 to 70, with no upper limit here. Healing also reaches
    // objects that aren't solid or are already destroyed, which damage does not.
    const bool bHurts = fAmount > 0.0f;
    if ( bHurts && ( !IsSolid() || IsDestroyed() ) )
        return;

    m_fHealth -= fAmount;
    if ( bHurts && IsDestroyed() )
    {
        // Damage of 25 at health 10 would leave -15; it is set to 0 before Kill. The test above
        // turns away further damage, so Kill isn't run again for it.
        m_fHealth = 0.0f;
        Kill();
    }
}

void Mireo_ServerEntity_PhysicalObject::SetHealth( float fHealth )
{
    // Setting zero doesn't kill: no blocks are sent and Kill isn't called. That is left to the
    // caller, as in the glass pane's Kill.
    MIREO_ASSERT( fHealth >= 0.0f, "Invalid health" );
    m_fHealth = fHealth;
}

void Mireo_ServerEntity_PhysicalObject::Kill()
{
    // Set here as well, because Kill can be called without any damage before it.
    m_fHealth = 0.0f;
    SendDamageStateMessages( DAMAGE_STATE_DESTROYED );
}

bool Mireo_ServerEntity_PhysicalObject::SwitchToBrokenShape()
{
    const Mireo_Shape* const pxShape = FindShownShape( *this );
    // A key of 0 means that the shape has no fragments. In this case, as when no piece remains,
    // the object keeps its shape and the caller gets false.
    if ( !pxShape || pxShape->GetFragmentKey() == 0 )
        return false;

    const uint32_t uRemains = Mireo_Fragment_System::GetRemainsPieceID( pxShape->GetFragmentKey() );
    if ( uRemains == MIREO_HASH_ID_UNSET )
        return false;

    // SetShape also fits the collision to the remains; the update then shows them to the clients.
    SetShape( uRemains );
    RequestUpdate();
    return true;
}

void Mireo_ServerEntity_PhysicalObject::SendDamageStateMessages( uint16_t usState )
{
    // By index: a receiver may have the object read its record again.
    for ( size_t uEntry = 0; uEntry < m_axStateMessages.size(); ++uEntry )
    {
        // A copy, since the blocks sent may replace the array while the loop runs. The size is
        // read again on each turn for the same reason.
        const StateMessage xEntry = m_axStateMessages[uEntry];
        if ( xEntry.m_usState == usState && xEntry.m_usBlockID != MIREO_STATICMESSAGE_EMPTYBLOCK )
            Mireo_StaticMessage_System::SendBlock( xEntry.m_usBlockID, m_uGuid );
    }
}

// ---- Questions ----

bool Mireo_ServerEntity_PhysicalObject::IsSolid() const
{
    // The flag itself isn't cleared by destruction, so an object whose health is restored is solid
    // again unless it is marked for deletion.
    return HasObjectFlag( OBJECT_SOLID ) && !IsDestroyed() && !IsMarkedForDeletion();
}

const Mireo_Vector_3& Mireo_ServerEntity_PhysicalObject::GetPosition() const
{
    return m_pxDynamicObject ? m_pxDynamicObject->GetPosition() : OBJECT_ORIGIN;
}

const Mireo_Matrix_3x3& Mireo_ServerEntity_PhysicalObject::GetOrientation() const
{
    return m_pxDynamicObject ? m_pxDynamicObject->GetOrientation() : MIREO_IDENTITY_3X3;
}

bool Mireo_ServerEntity_PhysicalObject::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const
{
    // An object can be left out of its own line check, for instance when the line starts inside
    // it.
    if ( xInput.m_uIgnoreEntity == m_uGuid || !m_pxDynamicObject )
        return false;

    const Mireo_Collision_Object* const pxShape = m_pxDynamicObject->GetCollisionObject();
    if ( !pxShape || !pxShape->LOSTest( GetPosition(), GetOrientation(), xInput, xOutput ) )
        return false;

    // Set only on a hit. Solidity and m_bIgnore aren't looked at here, so a caller that cares has
    // to test them.
    xOutput.m_uHitEntity = m_uGuid;
    return true;
}
