/*
 * Shows a tripwire as the server's messages describe it. OnStateMessage turns away unreadable
 * records and handles withdrawal and setting off; ApplyWire stores the ends, carrier and team, and
 * ShowWire makes the beam anew. This object owns the beam by its ID and destroys it when the wire
 * is hidden, set off or destructed. Once set off, the wire gets no beam again.
 */
#include "Entity/Static/Tovak_ClientEntity_Tripwire.h"

#include "Animation/Mireo_AnimationStatus.h"
#include "Animation/Tovak_Animation.h"
#include "Entity/Static/Tovak_Message_Tripwire.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Beam_System.h"

#include <utility>

namespace
{
constexpr int TRIPWIRE_CLICK_SOUND = 5303;
constexpr float TRIPWIRE_WIDTH = 0.015f;                          // metres
constexpr Mireo_Vector_3 TRIPWIRE_TO_PIN = { 0.0f, 0.09f, 0.0f }; // the grenade is lower than a post
constexpr Mireo_BeamTemplate::Colour TRIPWIRE_COLOUR = { 0.6f, 0.57f, 0.5f, 0.8f };
// Full and zero life have the same width, so the wire doesn't get thinner.
constexpr Mireo_BeamTemplate TRIPWIRE_BEAM = { .m_fWidthAtFullLife = TRIPWIRE_WIDTH,
                                               .m_fWidthAtZeroLife = TRIPWIRE_WIDTH,
                                               .m_afStartColourAtFullLife = TRIPWIRE_COLOUR,
                                               .m_afEndColourAtFullLife = TRIPWIRE_COLOUR };
}

Tovak_ClientEntity_Tripwire::Tovak_ClientEntity_Tripwire()
{
    m_usClassification = TovakEntityClass_Tripwire;
}

Tovak_ClientEntity_Tripwire::~Tovak_ClientEntity_Tripwire()
{
    RemoveWire();
}

void Tovak_ClientEntity_Tripwire::Create( const Mireo_Message* pxMessage )
{
    auto* const pxWire = new Tovak_ClientEntity_Tripwire;
    pxWire->Start( pxMessage );
    if ( Mireo_Dynamic_Object* const pxBlock = pxWire->GetDynamicObject() )
        pxBlock->m_bNoDynamicCollision = true;
}

void Tovak_ClientEntity_Tripwire::Render()
{
    // Equal ends also hold before the first message, when both are zero.
    if ( m_xStakeEnd == m_xGrenadeEnd ) // it is still in his hand
        return;

    Tovak_ClientEntity_StaticObject::Render();
    // The stake has an animation only once ApplyWire has set it up.
    if ( !IsHidden() && m_xStake.GetAnimation() )
        m_xStake.Render();
}

void Tovak_ClientEntity_Tripwire::OnStateMessage( const Mireo_Message& xMessage )
{
    Tovak_Message_Tripwire xUpdate;
    // The ends are checked only after a successful read. A record that fails either test changes
    // nothing.
    if ( !ReadUpdate( xMessage, xUpdate ) ||
         !MIREO_VERIFY( xUpdate.m_xStakeEnd.IsFinite() && xUpdate.m_xGrenadeEnd.IsFinite(), "Invalid tripwire update" ) )
        return;
    // Even a withdrawn one must have a place from its creation on.
    if ( ( xUpdate.m_uState & Tovak_Message_Tripwire::STATE_WITHDRAWN ) && xMessage.GetMsgID() != TOVAK_MSG_CLIENTCREATE )
        return SetHidden( true, xMessage.m_fSentTime );

    // The exchange runs only if the flag is set, and nothing clears m_bSetOff afterwards. Two
    // messages with state 0x2 give true, then false, so the click comes once.
    const bool bNewlySetOff = ( xUpdate.m_uState & Tovak_Message_Tripwire::STATE_SET_OFF ) && !std::exchange( m_bSetOff, true );
    xUpdate.m_xStatic.Apply( *this, xMessage.m_fSentTime );
    // m_bSetOff is already up to date here, so ShowWire makes no beam for a wire that has gone
    // off.
    ApplyWire( xUpdate, xMessage.m_fSentTime );
    // A wire that had gone off before this client half was made stays silent.
    if ( bNewlySetOff && xMessage.GetMsgID() != TOVAK_MSG_CLIENTCREATE )
        OnSetOff();
}

void Tovak_ClientEntity_Tripwire::ApplyWire( const Tovak_Message_Tripwire& xUpdate, float fTime )
{
    // Guards the wire's own fields by the time sent, so a late message can't put back old ends or
    // an old carrier.
    if ( !TakeIfNewer( m_fWireTime, fTime ) )
        return;

    m_xStakeEnd = xUpdate.m_xStakeEnd;
    m_xGrenadeEnd = xUpdate.m_xGrenadeEnd;
    m_uCarrierGuid = xUpdate.m_uCarrierGuid;
    if ( xUpdate.m_uTeam != TOVAK_TEAM_NEUTRAL ) // only whole messages carry it
        SetTeam( static_cast<Tovak_Team>( xUpdate.m_uTeam % TOVAK_NUMBER_OF_TEAMS ), fTime );
    ShowWire();

    // The stake is set up once, by the first accepted message without a carrier. Its animation
    // marks that as done.
    if ( m_uCarrierGuid != MIREO_GUID_UNREGISTERED || m_xStake.GetAnimation() )
        return;
    m_xStake.SetSkinAndAnimation( Tovak_Animation::GetAttachableHash( TOVAK_ATTACHMENT_TRIPBOMB_STAKE ),
                                  Tovak_Animation::GetAttachmentRestAnim( TOVAK_ATTACHMENT_TRIPBOMB_STAKE ),
                                  MireoAnimationFlag_Loop, 0.0f );
    // Y grows downwards, so the stake's origin lies WIRE_HEIGHT below the wire's end.
    m_xStake.SetPositionAndOrientation( m_xStakeEnd + Mireo_Vector_3{ 0.0f, Tovak_ServerEntity_Tripwire::WIRE_HEIGHT, 0.0f },
                                        MIREO_IDENTITY_3X3 );
}

void Tovak_ClientEntity_Tripwire::OnSetOff()
{
    RemoveWire();
    Tovak_Sound::PlaySoundAtPosition( TRIPWIRE_CLICK_SOUND, m_xGrenadeEnd );
}

// Anew each time: a beam keeps the direction that it was made with.
void Tovak_ClientEntity_Tripwire::ShowWire()
{
    RemoveWire();
    // Tested after the removal, so a hidden or spent wire is left without a beam.
    if ( IsHidden() || m_bSetOff )
        return;
    // If no beam could be made, the ID stays empty and RemoveWire has nothing to do.
    if ( const Mireo_Beam* const pxBeam =
             Mireo_Beam_System::CreateBeam( m_xStakeEnd, m_xGrenadeEnd + TRIPWIRE_TO_PIN, TRIPWIRE_BEAM ) )
        m_uBeamID = pxBeam->m_uBeamID;
}

void Tovak_ClientEntity_Tripwire::RemoveWire()
{
    // The exchange empties the ID as it hands it over, so a second call, such as the destructor's
    // after OnHide, destroys nothing.
    if ( m_uBeamID )
        Mireo_Beam_System::DestroyBeam( *std::exchange( m_uBeamID, std::nullopt ) );
}
