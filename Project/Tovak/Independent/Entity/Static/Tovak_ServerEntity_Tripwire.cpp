/*
 * Runs a tripwire through its three states: being laid, armed and set off. Create starts one at a
 * player's feet with a director, which moves the posts and then calls Arm or Cancel. While it is
 * armed, Process tests the humans against the wire; the first who trips it starts a short delay,
 * after which Kill removes the object and detonates the grenade. Each change of the wire or its
 * state asks for an update, so that the client halves can follow.
 */
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Director/Tovak_Director_Tripwire.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_Message_Tripwire.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Extents.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
constexpr float TRIPWIRE_DELAY_SECONDS = 0.3f;
// Compared with a squared speed, which saves the root: 0.01 stands for a speed of 0.1.
constexpr float TRIPWIRE_MOVING_SPEED_SQUARED = 0.01f;
constexpr int TRIPWIRE_EXPLOSION_KIND = 2; // a pineapple grenade's
}

// ---- Life ----

Tovak_ServerEntity_Tripwire::Tovak_ServerEntity_Tripwire( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ),
      Tovak_ServerEntity_StaticObject( uGuid, MIREO_DYNAMIC_BLOCK_EXTERNAL )
{
    m_usClassification = TovakEntityClass_Tripwire;
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bNoDynamicCollision = true;
    SetExtentsIndex( TOVAK_BOX_PICKUP );
    SetSkinAndAnimation( Tovak_Animation::GetAttachableHash( TOVAK_ATTACHMENT_TRIPBOMB ),
                         Tovak_Animation::GetAttachmentRestAnim( TOVAK_ATTACHMENT_TRIPBOMB ) );
    s_xTripwireList.Add( this );
}

Tovak_ServerEntity_Tripwire::~Tovak_ServerEntity_Tripwire()
{
    s_xTripwireList.Remove( this );
}

Tovak_ServerEntity_Tripwire* Tovak_ServerEntity_Tripwire::Create( uint32_t uOwnerGuid, const Mireo_Vector_3& xPosition )
{
    auto* const pxWire = new Tovak_ServerEntity_Tripwire( MIREO_GUID_UNREGISTERED );
    // The director doesn't exist yet, so SetFirstPost moves the physics block directly. This must
    // stay ahead of the line that makes the director.
    pxWire->SetFirstPost( xPosition );
    // The wire begins with no length, until SetWireEnd draws it out.
    pxWire->m_xWireEnd = pxWire->m_xWireStart;
    pxWire->m_uOwnerGuid = pxWire->m_uCarrierGuid = uOwnerGuid;
    pxWire->m_pxDirector = std::make_unique<Tovak_Director_Tripwire>( pxWire->GetGuid() );
    if ( const auto* pxOwner = Tovak_ServerEntity_PhysicalObject::FindByGuid( uOwnerGuid ) )
        pxWire->m_eTeam = pxOwner->m_eTeam;
    return pxWire;
}

void Tovak_ServerEntity_Tripwire::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xWireStart, m_xWireEnd, m_uCarrierGuid, m_uOwnerGuid );
    // The order of these fields is the record's layout: a field that is moved or put in between
    // makes older records unreadable.
    Tovak_CheckedField( xRecord, m_eState, STATE_BEING_LAID, STATE_SET_OFF );
    xRecord.Field( m_fSecondsLeft );
    Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

void Tovak_ServerEntity_Tripwire::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_StaticObject::ReadChunk( xRecord );
    // A loaded wire has no director that could bring it to its second post.
    if ( m_eState == STATE_BEING_LAID )
        MarkForDeletion();
}

void Tovak_ServerEntity_Tripwire::SendCreateMessage()
{
    Mireo_Message* const pxMessage =
        Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, Tovak_Message_Tripwire::Pack( *this ), m_usClassification );
    // CreateMessage may give null, hence the test. The create message is marked reliable; the
    // updates are not.
    if ( pxMessage )
        pxMessage->m_bReliable = true;
    SendClientUpdate( pxMessage );
}

// ---- Frame ----

void Tovak_ServerEntity_Tripwire::Process()
{
    if ( !CanUpdate() || IsInactive() || IsMarkedForDeletion() )
        return;

    Tovak_ServerEntity_StaticObject::Process();
    // The time is only counted down once the wire is set off. With 0.3 s and frames of 0.1 s that
    // takes about three frames, and until then neither branch does anything, as IsArmed is false
    // by now.
    if ( IsSetOff() && ( m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime() ) <= 0.0f )
        Kill();
    else if ( IsArmed() &&
              Tovak_ServerEntity_Human::s_xHumanList.FindIf( [&]( auto& xHuman ) { return IsTrippedBy( xHuman ); } ) )
        SetOff();
}

bool Tovak_ServerEntity_Tripwire::IsTrippedBy( const Tovak_ServerEntity_Human& xHuman ) const
{
    // A human of another team always counts. One of the wire's own team counts only if he is
    // hostile to it and is not the owner, so a player can walk through his own wire as long as he
    // stays in his team.
    const bool bStranger = xHuman.m_eTeam != m_eTeam || ( xHuman.GetGuid() != m_uOwnerGuid && xHuman.IsHostileToTeam( m_eTeam ) );
    // The cheap tests come first. The last one also guards the use of his block below.
    if ( xHuman.GetVelocity().MagnitudeSquared() < TRIPWIRE_MOVING_SPEED_SQUARED || !bStranger || !xHuman.IsSolid() ||
         xHuman.IsInactive() || !xHuman.GetDynamicObject() )
        return false;

    float fShareOfWire = 0.0f;
    // The share is measured in lengths of the wire from its first post, so a hit beyond 1 lies
    // past the second post. On a wire of 2 m, 0.5 is a hit after 1 m and counts; 1.5 would be 3 m
    // away and doesn't.
    return Mireo_LOS::IntersectSegmentBox( xHuman.GetDynamicObject()->GetWorldBox(), m_xWireStart, m_xWireEnd - m_xWireStart,
                                           &fShareOfWire ) &&
           fShareOfWire <= 1.0f;
}

void Tovak_ServerEntity_Tripwire::Update()
{
    SendClientUpdate(
        Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_Tripwire::Pack( *this ), m_usClassification ) );
}

// ---- Events ----

void Tovak_ServerEntity_Tripwire::SetFirstPost( const Mireo_Vector_3& xFoot )
{
    // Up is negative y here: a foot at y = 2.0 puts the wire at 1.85.
    m_xWireStart = xFoot - Mireo_Vector_3{ 0.0f, WIRE_HEIGHT, 0.0f };
    if ( m_pxDirector ) // its client halves may know it already
        SetPosition( xFoot );
    else if ( m_pxDynamicObject )
        m_pxDynamicObject->SetPosition( xFoot );
    RequestOneUpdate();
}

void Tovak_ServerEntity_Tripwire::SetWireEnd( const Mireo_Vector_3& xEnd )
{
    m_xWireEnd = xEnd;
    RequestOneUpdate();
}

void Tovak_ServerEntity_Tripwire::Arm()
{
    // Keeps a wire that is already set off from being armed again.
    if ( m_eState != STATE_BEING_LAID )
        return;

    m_eState = STATE_ARMED;
    // From here on nobody holds the second post, so Kill finds no layer to tell that his action is
    // done.
    m_uCarrierGuid = MIREO_GUID_UNREGISTERED;
    RequestOneUpdate();
}

void Tovak_ServerEntity_Tripwire::Cancel()
{
    if ( !IsMarkedForDeletion() )
        Destroy();
}

void Tovak_ServerEntity_Tripwire::SetOff()
{
    // State and time are set before Update, which packs the message from this object as it stands.
    m_eState = STATE_SET_OFF;
    m_fSecondsLeft = TRIPWIRE_DELAY_SECONDS;
    Update(); // at once: the click is all the warning that there is
}

// It is gone before it blows up: the blast may well reach it again, through another explosive.
void Tovak_ServerEntity_Tripwire::Kill()
{
    if ( IsMarkedForDeletion() )
        return;

    // One who was still laying it has spent it all the same.
    if ( Tovak_ServerEntity_Player* const pxLayer = Tovak_ServerEntity_Player::FindByGuid( m_uCarrierGuid ) )
        pxLayer->SendDirectorActionDone( true, TOVAK_ITEM_TRIPWIRE_GRENADE );

    Destroy();
    Mireo_ServerEntity_PhysicalObject::Kill();
    // A linked GUID, if there is one, goes to the blast as its owner, in place of the one who laid
    // the wire.
    DetonateGrenade( m_xWireStart, m_uLinkedGuid != MIREO_GUID_UNREGISTERED ? m_uLinkedGuid : m_uOwnerGuid );
}

void Tovak_ServerEntity_Tripwire::DetonateGrenade( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid )
{
    Tovak_Damage_System::Detonate( xPosition, TOVAK_BLOCK_TRIPWIRE, TRIPWIRE_EXPLOSION_KIND, TOVAK_ITEM_TRIPWIRE_GRENADE,
                                   uOwnerGuid );
}

// ---- Questions ----

int Tovak_ServerEntity_Tripwire::GetMaterialID() const
{
    return TOVAK_RESISTANCE_PLANTED;
}

int Tovak_ServerEntity_Tripwire::GetMaterialIDForDirection( const Mireo_Vector_3& ) const
{
    return TOVAK_RESISTANCE_PLANTED_BLAST;
}
