/*
 * Keeps a pane's static body in line with its record and sends the pane's creation, cracks and
 * breaking to the clients. m_xPane is the master: FitBody copies its size and place into the body
 * after reading and in every Process. Break and Smash differ in the message they build and meet in
 * Shatter, which marks the pane for deletion. That mark makes later hits do nothing.
 */
#include "Entity/Object/Mireo_ServerEntity_Glass.h"

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Network/Mireo_Network.h"

#include <utility>

namespace
{
constexpr Mireo_Message_Glass_Break GLASS_BREAK_WHEN_KILLED = { .m_fStrength = 0.05f, .m_fSide = 1.0f };
}

Mireo_ServerEntity_Glass::Mireo_ServerEntity_Glass( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = MireoEntityClass_Glass;
    SetObjectFlag( OBJECT_SOLID, true );
    SetObjectFlag( OBJECT_GLASS, true );
    // The body is given the address of a member, so a new size set in m_xPanel later reaches it
    // without another call here.
    if ( m_pxDynamicObject )
        m_pxDynamicObject->SetCollisionObject( &m_xPanel );
    AddToUpdateList( false );
    s_xGlassList.Add( this );
}

Mireo_ServerEntity_Glass::~Mireo_ServerEntity_Glass()
{
    s_xGlassList.Remove( this );
}

void Mireo_ServerEntity_Glass::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPane );
    if ( xRecord.IsReading() && !xRecord.HasFailed() )
        FitBody();
}

void Mireo_ServerEntity_Glass::Process()
{
    FitBody();
}

// Only what has changed is set: any change of a static body has their tree rebuilt.
void Mireo_ServerEntity_Glass::FitBody()
{
    const Mireo_Rectangle3D& xRectangle = m_xPane.m_xRectangle;
    // The panel takes the size even without a body; the bounding box is recomputed only if the
    // size has changed.
    const bool bResized = m_xPanel.SetPanelSize( xRectangle.m_fWidth, xRectangle.m_fHeight );
    if ( !m_pxDynamicObject )
        return;

    if ( bResized )
        m_pxDynamicObject->UpdateBoundingBox();
    if ( GetOrientation() != xRectangle.m_xOrientation )
        m_pxDynamicObject->SetOrientation( xRectangle.m_xOrientation );
    // Compared with the pane and not with the last value set, so a body moved by other means is
    // put back.
    if ( GetPosition() != xRectangle.m_xOrigin )
        m_pxDynamicObject->SetPosition( xRectangle.m_xOrigin );
}

void Mireo_ServerEntity_Glass::Update()
{
    // Only the first Update sends the create message; later ones send nothing, as a pane has no
    // regular update.
    if ( !std::exchange( m_bSentCreate, true ) )
        SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_GLASS_CLIENTCREATE ), MIREO_DEST_CLIENT_ENTITY );
}

bool Mireo_ServerEntity_Glass::HandleMessage( const Mireo_Message* pxMessage )
{
    // Other messages aren't passed on to the physical object's handler. A break that can't be read
    // changes nothing but still counts as handled.
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) || pxMessage->GetMsgID() != MIREO_MSG_GLASS_BREAK )
        return false;

    if ( Mireo_Message_Glass_Break xBreak; MIREO_VERIFY( pxMessage->Read( xBreak ), "Invalid glass break" ) )
        Break( xBreak.m_fStrength, xBreak.m_fSide );
    return true;
}

void Mireo_ServerEntity_Glass::Kill()
{
    // The physical object's Kill isn't called, so no damage state blocks are sent from here.
    SetHealth( 0.0f );
    Break( GLASS_BREAK_WHEN_KILLED.m_fStrength, GLASS_BREAK_WHEN_KILLED.m_fSide );
}

void Mireo_ServerEntity_Glass::Break( float fStrength, float fSide )
{
    // Two breaks in one frame send one message, as the first has already marked the pane.
    if ( !IsMarkedForDeletion() )
        Shatter( Mireo_Network::CreateMessage( MIREO_MSG_GLASS_BREAK, Mireo_Message_Glass_Break{ fStrength, fSide } ) );
}

void Mireo_ServerEntity_Glass::Crack( const Mireo_Vector_3& xPoint ) const
{
    if ( !IsMarkedForDeletion() )
        SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_GLASS_CRACK, m_xPane.GetPaneCoordinates( xPoint ) ),
                     MIREO_DEST_CLIENT_ENTITY );
}

void Mireo_ServerEntity_Glass::Smash( const Mireo_Vector_3& xPoint, float fSpeed, const Mireo_Vector_3& xDirection )
{
    const Mireo_Message_Glass_Smash xSmash = { m_xPane.GetPaneCoordinates( xPoint ), fSpeed, xDirection };
    if ( !IsMarkedForDeletion() )
        Shatter( Mireo_Network::CreateMessage( MIREO_MSG_GLASS_SMASH, xSmash ) );
}

// Reliably: nothing else ever tells a client that the pane is gone.
void Mireo_ServerEntity_Glass::Shatter( Mireo_Message* pxMessage )
{
    SendReliably( pxMessage );
    MarkForDeletion();
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bIgnore = true; // at once: what has broken it flies on
}
