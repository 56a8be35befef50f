/*
 * Takes a pickup from available, through its collect animation, to either gone or available again.
 * Collect tells the client half, sets the state and loads the timer with the animation's length;
 * Process counts that timer down and then removes the pickup or puts its idle animation back.
 * While it is available, Process hands each frame to UpdateAvailable, which the derived class
 * supplies. Without a collect animation Collect settles everything in the same call.
 */
#include "Entity/Object/Mireo_ServerEntity_PickupObject.h"

#include "Animation/Mireo_AnimationStatus.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Core/Mireo_Timers.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"

namespace
{
// A record of version 0 holds the item alone, version 1 adds the collect animation and version 2
// its word.
constexpr uint32_t PICKUP_VERSION = 2;
constexpr uint32_t PICKUP_VERSION_WITH_COLLECT_ANIM = 1;
constexpr uint32_t PICKUP_VERSION_WITH_COLLECT_ANIM_WORD = 2;
constexpr float PICKUP_TWEEN_SECONDS = 0.2f;
}

Mireo_ServerEntity_PickupObject::Mireo_ServerEntity_PickupObject() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
{
    m_usClassification = MireoEntityClass_PickupObject;
    // The static object's constructor has already run, so its classification is replaced above,
    // while its OBJECT_STATIC flag stays beside this one.
    SetObjectFlag( OBJECT_PICKUP, true );
}

void Mireo_ServerEntity_PickupObject::Setup( uint32_t uItem, uint32_t uShapeID, uint32_t uSkinID, uint32_t uAnimID,
                                             uint32_t uAnimWord, uint32_t uCollectAnimID, uint32_t uCollectAnimWord )
{
    m_uItem = uItem;
    m_uCollectAnimID = uCollectAnimID;
    m_uCollectAnimWord = uCollectAnimWord;
    if ( uAnimID == MIREO_HASH_ID_UNSET )
        return SetShape( uShapeID );

    // Both are stored by hand, since SetSkinAndAnimation takes neither.
    m_uAnimWord = uAnimWord;
    m_uShapeID = uShapeID;
    SetSkinAndAnimation( uSkinID, uAnimID );
}

void Mireo_ServerEntity_PickupObject::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( PICKUP_VERSION );
    if ( !MIREO_VERIFY( uVersion <= PICKUP_VERSION, "serious error: unknown pickup version" ) )
        return xRecord.Fail();

    // An older record lacks one or both of these, and what Setup gave must not survive the load:
    // after a version 1 record the word is 0.
    if ( xRecord.IsReading() )
    {
        m_uCollectAnimID = MIREO_HASH_ID_UNSET;
        m_uCollectAnimWord = 0;
    }
    xRecord.Field( m_uItem );
    if ( uVersion >= PICKUP_VERSION_WITH_COLLECT_ANIM )
        xRecord.Field( m_uCollectAnimID );
    if ( uVersion >= PICKUP_VERSION_WITH_COLLECT_ANIM_WORD )
        xRecord.Field( m_uCollectAnimWord );
}

void Mireo_ServerEntity_PickupObject::Process()
{
    switch ( m_eState )
    {
    case STATE_GONE: MIREO_ASSERT( IsMarkedForDeletion(), "invalid pickup state" ); return;
    case STATE_AVAILABLE:
        if ( !IsMarkedForDeletion() && !IsDestroyed() )
            UpdateAvailable();
        return;
    case STATE_COLLECTED_TO_GO:
    case STATE_COLLECTED_TO_COME_BACK: break;
    }

    // Only a timer below 0 ends the wait: 1 second at 0.25 a frame reaches 0 in the fourth frame
    // and finishes in the fifth. A timer that starts at 0 finishes in the first frame that takes
    // any time.
    m_fTimer -= Mireo_Timers::GetGameFrameTime();
    if ( m_fTimer >= 0.0f )
        return;
    if ( m_eState == STATE_COLLECTED_TO_GO )
        return Remove();

    if ( m_uIdleAnimID != MIREO_HASH_ID_UNSET )
        ChangeAnimation( m_uIdleAnimID, m_uAnimWord, MireoAnimationFlag_Tween, PICKUP_TWEEN_SECONDS );
    // UpdateAvailable gets its first call in the next frame, not in this one.
    m_eState = STATE_AVAILABLE;
}

// Replaces the static object's rule of sending once: this sends at every call, with the item
// behind the physical object's fields.
void Mireo_ServerEntity_PickupObject::Update()
{
    const Mireo_Message_PickupObject_Update xUpdate = { FillClientUpdate(), m_uItem };
    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( MIREO_MSG_PICKUP_CLIENTUPDATE, xUpdate, m_usClassification );
    MIREO_ASSERT( pxMessage, "pxMessage" );
    SendMessage( pxMessage, MIREO_DEST_CLIENT_ENTITY );
}

void Mireo_ServerEntity_PickupObject::RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification )
{
    using Record = Mireo_Message_PickupObject_Update;
    MIREO_ASSERT( usMsgID == MIREO_MSG_PICKUP_CLIENTUPDATE, "invalid msg ID" );
    MIREO_ASSERT( !Mireo_NetMsg::FindNetMsgObject( usMsgID, usClassification ), "already exists" );

    // The count covers the physical object's fields and the item; another field here has to raise
    // it.
    Mireo_NetMsg* const pxType =
        new Mireo_NetMsg( usMsgID, usClassification, Mireo_Message_PhysicalObject_Update::NUM_FIELDS + 1, sizeof( Record ) );
    RegisterUpdateFields( *pxType );
    pxType->Register( &Record::m_uItem, Mireo_Threshold_AnyChange );
    pxType->EndRegistration();
}

bool Mireo_ServerEntity_PickupObject::Collect( const Mireo_Entity* pxCollector, bool bRemove )
{
    // First: once it is destroyed, no client half is left to hear of it.
    const Mireo_Message_PickupObject_Collected xCollected = { pxCollector ? pxCollector->GetGuid() : MIREO_GUID_UNREGISTERED,
                                                              m_uCollectAnimID, bRemove };
    SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_PICKUP_COLLECTED, xCollected ) );

    if ( m_uCollectAnimID == MIREO_HASH_ID_UNSET )
    {
        // When it is to stay, the state is left alone, so an available pickup can be collected
        // again at once.
        if ( bRemove )
            Remove();
        return true;
    }

    // A second call during the collect animation must not take that animation for the idle one. It
    // does restart the timer, and its bRemove decides the ending.
    if ( m_eState == STATE_AVAILABLE )
        m_uIdleAnimID = m_uAnimID;
    m_eState = bRemove ? STATE_COLLECTED_TO_GO : STATE_COLLECTED_TO_COME_BACK;
    const Mireo_HierarchyAnim* const pxAnim = Mireo_Animation_System::FindAnimation( m_uCollectAnimID );
    m_fTimer = pxAnim ? pxAnim->m_fDuration : 0.0f;
    if ( MIREO_VERIFY( pxAnim, "failed to find collect anim" ) )
        ChangeAnimation( m_uCollectAnimID, m_uCollectAnimWord, MireoAnimationFlag_Tween, PICKUP_TWEEN_SECONDS );
    return true;
}

void Mireo_ServerEntity_PickupObject::Remove()
{
    Destroy();
    // From here on Process neither counts down nor calls UpdateAvailable, and only checks that
    // deletion is pending.
    m_eState = STATE_GONE;
}
