/*
 * Gives a server object its place in the lists, its recorded fields, its answers to messages and
 * its reports to the client halves. Whether it blocks others hangs on the game flags: SetInactive
 * changes them, then UpdateSolidity carries the result over to the dynamics block, as it does
 * after ReadChunk. Teleports and sounds go out as messages of their own. Without a dynamics block
 * the object can't be moved from here, and solidity is left alone.
 */
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

#include "Animation/Tovak_AnimStates.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Director/Tovak_Director.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Message_PhysicalObject.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

#include <utility>

namespace
{
constexpr float GAME_OBJECT_START_HEALTH = 100.0f;
}

// ---- Life ----

Tovak_ServerEntity_PhysicalObject::Tovak_ServerEntity_PhysicalObject()
{
    SetHealth( GAME_OBJECT_START_HEALTH );
    s_xGameObjectList.Add( this );
}

Tovak_ServerEntity_PhysicalObject::~Tovak_ServerEntity_PhysicalObject()
{
    SetInActiveObjectList( false );
    s_xGameObjectList.Remove( this );
}

void Tovak_ServerEntity_PhysicalObject::SetInActiveObjectList( bool bListed )
{
    // A repeated call changes nothing, so the object is not listed twice, nor removed when it
    // isn't there. The destructor relies on that.
    if ( std::exchange( m_bInActiveObjectList, bListed ) == bListed )
        return;

    if ( bListed )
        s_xActiveObjectList.Add( this );
    else
        s_xActiveObjectList.Remove( this );
}

void Tovak_ServerEntity_PhysicalObject::Fields( Mireo_RecordCursor& xRecord )
{
    // This class's part lies first in the record. After a failure the engine's part is not tried.
    GameFields( xRecord );
    if ( !xRecord.HasFailed() )
        Mireo_ServerEntity_PhysicalObject::Fields( xRecord );
}

void Tovak_ServerEntity_PhysicalObject::GameFields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord, ChunkData::CURRENT_VERSION ) )
        return;

    Tovak_CheckedField( xRecord, m_eTeam, TOVAK_TEAM_NEUTRAL, TOVAK_TEAM_RUSSIAN );
    xRecord.Field( m_uGameFlags, m_uNotifyGuid, m_uLinkedGuid, m_uThirdGuid );
    Tovak_CheckedField( xRecord, m_iResistanceType, 0, TOVAK_NUM_RESISTANCE_TYPES - 1 );
    // An unused word, which brings the part to ChunkData::SIZE: eight words with the version.
    xRecord.Skip( sizeof( uint32_t ) );
}

void Tovak_ServerEntity_PhysicalObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_PhysicalObject::ReadChunk( xRecord );
    // Has to follow the reading, since IsNonSolid goes by the flags that it brings in.
    UpdateSolidity();
}

bool Tovak_ServerEntity_PhysicalObject::ResetForMultiplayer()
{
    // Remains that nothing collides with have taken it out of the dynamics; reading does so again if its whole shape is such.
    if ( m_pxDynamicObject && IsDestroyed() )
        m_pxDynamicObject->m_bIgnore = m_bTakenOutOfDynamics = false;
    return Mireo_ServerEntity_PhysicalObject::ResetForMultiplayer();
}

// ---- Frame ----

void Tovak_ServerEntity_PhysicalObject::Process()
{
    // Leaves out the engine's whole step during a camera cutscene, unless the object says that it
    // updates then.
    if ( CanUpdate() )
        Mireo_ServerEntity_PhysicalObject::Process();
}

bool Tovak_ServerEntity_PhysicalObject::CanUpdate() const
{
    return !Mireo_Cutscene_System::s_bCameraCutsceneActive || UpdatesDuringCutscene();
}

// ---- Events ----

bool Tovak_ServerEntity_PhysicalObject::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message counts as MIREO_MSG_NONE and so ends up with the engine's handler.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_ACTIVATE: SetInactive( false ); return true;
    case MIREO_MSG_DEACTIVATE: SetInactive( true ); return true;
    case MIREO_MSG_REQUEST_CLIENTCREATE: SendCreateMessage(); return true;
    default: return Mireo_ServerEntity_PhysicalObject::HandleMessage( pxMessage );
    }
}

void Tovak_ServerEntity_PhysicalObject::SetInactive( bool bInactive )
{
    m_uGameFlags = bInactive ? m_uGameFlags | FLAG_INACTIVE : m_uGameFlags & ~FLAG_INACTIVE;
    // After the flag, which IsNonSolid looks at.
    UpdateSolidity();
    RequestOneUpdate();
}

void Tovak_ServerEntity_PhysicalObject::UpdateSolidity()
{
    if ( !m_pxDynamicObject )
        return;

    if ( IsNonSolid() )
    {
        // Remembers whether the block was in the dynamics before. On a second call m_bIgnore is
        // already true, and the |= keeps the first answer. A block that was ignored from the start
        // leaves it false, and so is not put back below.
        m_bTakenOutOfDynamics |= !m_pxDynamicObject->m_bIgnore;
        m_pxDynamicObject->m_bIgnore = true;
    }
    else if ( std::exchange( m_bTakenOutOfDynamics, false ) )
    {
        m_pxDynamicObject->m_bIgnore = false;
    }
}

void Tovak_ServerEntity_PhysicalObject::SetPosition( const Mireo_Vector_3& xPosition )
{
    if ( !m_pxDynamicObject )
        return;

    m_pxDynamicObject->SetPosition( xPosition );
    SendTeleport();
}

void Tovak_ServerEntity_PhysicalObject::SetPositionAndDirection( const Mireo_Vector_3& xPosition,
                                                                 const Mireo_Vector_3& xDirection )
{
    // Turned before it is moved, so that the one teleport message sent by SetPosition carries
    // both.
    if ( m_pxDynamicObject )
        m_pxDynamicObject->SetOrientationFromDirection( xDirection );
    SetPosition( xPosition );
}

void Tovak_ServerEntity_PhysicalObject::SendTeleport() const
{
    // The direction is read back from the orientation's third column, so a plain SetPosition,
    // which leaves the turn alone, sends one too.
    const Tovak_Message_Teleport xTeleport = { GetPosition(), GetOrientation().GetColumn( 2 ) };

    // A static client half hears of its place from nothing else.
    SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_TELEPORT, xTeleport ) );
}

void Tovak_ServerEntity_PhysicalObject::SendPlaySound( int iSoundID, float fVolume, float fInner, float fOuter,
                                                       int iRangeClass ) const
{
    // Sound 0 and silence are not worth a message.
    if ( iSoundID == 0 || fVolume <= 0.0f )
        return;

    MIREO_ASSERT( fInner <= fOuter, "Invalid sound radius" );
    const Tovak_Message_PlaySound xSound = { iSoundID, fVolume, fInner, fOuter, iRangeClass };
    SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_PLAY_SOUND, xSound ), MIREO_DEST_CLIENT_ENTITY );
}

void Tovak_ServerEntity_PhysicalObject::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t /*uExceptForPlayer*/ )
{
    // First: the change of shape asks for updates too, and would get them for good for an object that is in no update list.
    RequestOneUpdate();
    // A hit that doesn't kill ends here, with nothing but the update. The shape and the linked
    // Guid change on the killing one.
    if ( !xImpact.HasFlag( TOVAK_IMPACT_KILLING ) )
        return;

    MIREO_ASSERT( IsDestroyed(), "Not dead!" );
    SwitchToBrokenShape();
    SetLinkedGuid( xImpact.m_uAttacker );
}

void Tovak_ServerEntity_PhysicalObject::Kill()
{
    // Once it is marked for deletion, a further kill has no effect.
    if ( !IsMarkedForDeletion() )
        Mireo_ServerEntity_PhysicalObject::Kill();
}

void Tovak_ServerEntity_PhysicalObject::NotifyAndClear()
{
    // Cleared first: the receiver may well damage this object in its turn.
    const uint32_t uReceiver = std::exchange( m_uNotifyGuid, MIREO_GUID_UNREGISTERED );
    // A second touch finds the Guid unregistered and sends nothing.
    if ( uReceiver != MIREO_GUID_UNREGISTERED )
        SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_TRIGGERED ), uReceiver );
}

// ---- Questions ----

bool Tovak_ServerEntity_PhysicalObject::IsHostileToTeam( int iTeam ) const
{
    return IsAlwaysHostile() || Tovak_Game_Mode::AreOpponents( m_eTeam, iTeam );
}

Mireo_Vector_3 Tovak_ServerEntity_PhysicalObject::GetTargetPosition() const
{
    // The object's position need not be the middle of its body, so the centre of the box is
    // preferred when there is a block.
    return m_pxDynamicObject ? m_pxDynamicObject->GetWorldBox().GetCentre() : GetPosition();
}

bool Tovak_ServerEntity_PhysicalObject::IsDirectorBusy() const
{
    const Tovak_Director* const pxDirector = GetDirector();
    return pxDirector && pxDirector->IsBusy();
}

uint32_t Tovak_ServerEntity_PhysicalObject::ConvertAnimToHash( int iAnim ) const
{
    MIREO_ASSERT( iAnim == TOVAK_ANIM_NULL, "Object has no animation %d", iAnim );
    return MIREO_HASH_ID_UNSET;
}

int Tovak_ServerEntity_PhysicalObject::ConvertHashToAnim( uint32_t uHash ) const
{
    MIREO_ASSERT( uHash == MIREO_HASH_ID_UNSET, "Object has no animation with hash %x", uHash );
    return TOVAK_ANIM_NULL;
}
