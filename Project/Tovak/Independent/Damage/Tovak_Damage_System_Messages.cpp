/*
 * On the server, damage events become messages to one client or to all of them, and on the clients
 * the handlers check each message and turn it into shots, blasts and decals. An impact has two
 * ways out: as a plain record when no external network is active, otherwise bit-packed. The
 * handlers run their checks before any effect is made, so a message that fails one shows nothing.
 */
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_BitPacker.h"
#include "Damage/Tovak_Damage_System.h"
#include "Rendering/Mireo_Env_System.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Weapons/Tovak_Weapon_Sender.h"

static constexpr uint32_t PACKED_IMPACT_ROOM = 52; // bytes

// The tests run left to right, so a null message is never dereferenced and a foreign ID is never
// read as a Record. After false, xRecord must not be used.
template <class Record> static bool ReadDamageMessage( const Mireo_Message* pxMessage, uint16_t usMsgID, Record& xRecord )
{
    return MIREO_VERIFY( pxMessage && pxMessage->GetMsgID() == usMsgID && pxMessage->Read( xRecord ), "Unhandled message" );
}

// ---- On the server ----

void Tovak_Damage_System::SendImpactMessage( const Tovak_ImpactData& xImpact, uint32_t uTarget )
{
    // A registered target sends the impact to that entity's client alone; MIREO_GUID_UNREGISTERED
    // sends it to all clients.
    const Tovak_Weapon_Sender xSender = { uTarget,
                                          uTarget != MIREO_GUID_UNREGISTERED ? MIREO_DEST_CLIENT_ENTITY : MIREO_DEST_ALL_CLIENTS,
                                          false };
    if ( !Mireo_Network::IsExternalNetworkActive() )
    {
        xSender.Send( TOVAK_MSG_IMPACT, Tovak_Damage_Message{ xImpact } );
        return;
    }

    // The packer is kept between calls, so it must be reset before Encode, or bits of the previous
    // impact would go out with this one.
    static Mireo_BitPacker s_xPacker( PACKED_IMPACT_ROOM );
    s_xPacker.Reset();
    Tovak_Damage_Message::Encode( xImpact, s_xPacker );
    if ( Mireo_Message* const pxMessage = Mireo_Network::AllocateMessage( TOVAK_MSG_IMPACT, s_xPacker.GetData().size() ) )
    {
        pxMessage->CopyData( s_xPacker.GetData() );
        xSender.Send( pxMessage );
    }
}

void Tovak_Damage_System::SendDecalMessage( const Tovak_Message_Decal& xDecal )
{
    Tovak_Weapon_Sender{ MIREO_GUID_UNREGISTERED, MIREO_DEST_ALL_CLIENTS, false }.Send( TOVAK_MSG_DECAL, xDecal );
}

void Tovak_Damage_System::SendExplosionMessage( const Mireo_Vector_3& xPosition, float fRadius, int iExplosionKind )
{
    MIREO_ASSERT( fRadius > 0.0f, "Explosion has no blast radius!" );
    Tovak_Weapon_Sender{ MIREO_GUID_UNREGISTERED, MIREO_DEST_ALL_CLIENTS }.Send(
        TOVAK_MSG_EXPLOSION, Tovak_Message_Explosion{ xPosition, fRadius, iExplosionKind } );
}

void Tovak_Damage_System::SendKilledMessage( uint32_t uKilledPlayer, uint32_t uKiller )
{
    Tovak_Weapon_Sender{ uKilledPlayer, MIREO_DEST_PLAYERS_CLIENT }.Send( TOVAK_MSG_PLAYER_KILLER, uKiller );
}

void Tovak_Damage_System::SendItemLossMessage( Tovak_Item_Type eType, int iBone, uint32_t uPlayer )
{
    Tovak_Weapon_Sender{ uPlayer, MIREO_DEST_PLAYERS_CLIENT }.Send( TOVAK_MSG_ITEM_SHOT_OFF,
                                                                    Tovak_Message_ItemLoss{ eType, iBone } );
}

// ---- On the clients ----

void Tovak_Damage_System::HandleImpactMessage( const Mireo_Message* pxMessage )
{
    Tovak_ImpactData xImpact;
    // A client without an environment drops the impact without a report, before anything is read
    // from it.
    if ( !MIREO_VERIFY( pxMessage && pxMessage->GetMsgID() == TOVAK_MSG_IMPACT, "Unhandled message" ) ||
         !Mireo_Env_System::GetEnvironment() ||
         !MIREO_VERIFY( Tovak_Damage_Message::ReadImpact( *pxMessage, xImpact ), "Invalid impact message" ) )
        return;

    Tovak_Damage_Message::ShowRemoteShot( xImpact );
    Tovak_Damage_Message::ShowImpact( xImpact );
}

void Tovak_Damage_System::HandleExplosionMessage( const Mireo_Message* pxMessage )
{
    Tovak_Message_Explosion xExplosion;
    if ( ReadDamageMessage( pxMessage, TOVAK_MSG_EXPLOSION, xExplosion ) )
        Tovak_SpecialFX::CreateBlast( xExplosion.m_xPosition, xExplosion.m_iKind );
}

void Tovak_Damage_System::HandleDecalMessage( const Mireo_Message* pxMessage )
{
    Tovak_Message_Decal xDecal;
    // TOVAK_NUM_DECAL_KINDS itself is refused. Normalise works on the record's own normal, so
    // AddDecal below gets the normalised one; a result that is zero, subnormal, infinite or NaN
    // drops the decal.
    if ( !ReadDamageMessage( pxMessage, TOVAK_MSG_DECAL, xDecal ) ||
         !MIREO_VERIFY( xDecal.m_eKind >= 0 && xDecal.m_eKind < TOVAK_NUM_DECAL_KINDS, "Invalid decal kind" ) ||
         !std::isnormal( xDecal.m_xNormal.Normalise() ) )
        return;

    const bool bScorch = xDecal.m_eKind == TOVAK_DECAL_SCORCH || xDecal.m_eKind == TOVAK_DECAL_LARGE_SCORCH;
    // The size is drawn here and not taken from the message, so one decal may differ a little in
    // size between clients.
    const float fSize = bScorch ? Mireo_Maths::RandomFloatInRange( 2.0f, 2.5f ) : Mireo_Maths::RandomFloatInRange( 1.0f, 1.3f );
    Mireo_Decal_System::AddDecal( xDecal.m_xPosition, xDecal.m_xNormal, xDecal.m_eKind, fSize );
}
