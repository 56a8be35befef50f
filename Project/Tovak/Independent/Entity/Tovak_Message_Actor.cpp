/*
 * Packs a server actor into a network record and plays such a record back on a client actor. Two
 * of its words are shared: one holds two animation states with two flags, the other a sound id
 * with its volume. Packing and unpacking must agree bit for bit, so both use the same constants.
 * Apply goes from the physical object's part to the animations and then the sound.
 */
#include "Entity/Tovak_Message_Actor.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Network/Mireo_NetMsg.h"
#include "Sound/Tovak_Sound.h"

namespace
{
constexpr uint32_t ACTOR_ANIMS_ATTACHED = 0x1;
constexpr uint32_t ACTOR_ANIMS_FIRST_IS_DEATH = 0x2;
constexpr int ACTOR_ANIMS_FIRST_SHIFT = 2;
constexpr int ACTOR_ANIMS_PUPPET_SHIFT = 17;
// Fifteen bits for each state: the first lies in bits 2 to 16 and the puppet's in 17 to 31, so the
// word is full.
constexpr uint32_t ACTOR_ANIMS_STATE_MASK = 0x7FFF;

constexpr int ACTOR_SOUND_ID_BITS = 22;
constexpr uint32_t ACTOR_SOUND_ID_LIMIT = 0xFFFF;
constexpr float ACTOR_SOUND_FULL_VOLUME = 1023.0f;

uint32_t PackAnimState( int eState, int iShift )
{
    // The mask comes before the shift, so a negative or large state cannot spill into its
    // neighbour.
    return ( static_cast<uint32_t>( eState ) & ACTOR_ANIMS_STATE_MASK ) << iShift;
}

int UnpackAnimState( uint32_t uWord, int iShift )
{
    const int eState = static_cast<int>( uWord >> iShift & ACTOR_ANIMS_STATE_MASK );
    return Tovak_Animation_Table::IsHumanAnim( eState ) ? eState : TOVAK_ANIM_NULL;
}
}

uint32_t Tovak_ActorAnims::Pack() const
{
    const bool bDeath = m_eDeath != TOVAK_ANIM_NULL;
    // One slot serves death and request. With only a puppet animation it carries the empty death
    // state, and as the death bit is clear, Unpack reads that as an empty request.
    const int eFirst = bDeath || m_ePuppet != TOVAK_ANIM_NULL ? m_eDeath : m_eRequested;
    return ( m_bAttached ? ACTOR_ANIMS_ATTACHED : 0 ) | ( bDeath ? ACTOR_ANIMS_FIRST_IS_DEATH : 0 ) |
           PackAnimState( eFirst, ACTOR_ANIMS_FIRST_SHIFT ) | PackAnimState( m_ePuppet, ACTOR_ANIMS_PUPPET_SHIFT );
}

Tovak_ActorAnims Tovak_ActorAnims::Unpack( uint32_t uWord )
{
    Tovak_ActorAnims xAnims = { .m_ePuppet = UnpackAnimState( uWord, ACTOR_ANIMS_PUPPET_SHIFT ),
                                .m_bAttached = ( uWord & ACTOR_ANIMS_ATTACHED ) != 0 };
    ( uWord & ACTOR_ANIMS_FIRST_IS_DEATH ? xAnims.m_eDeath : xAnims.m_eRequested ) =
        UnpackAnimState( uWord, ACTOR_ANIMS_FIRST_SHIFT );
    return xAnims;
}

Tovak_Message_Actor Tovak_Message_Actor::Pack( const Tovak_ServerEntity_Actor& xActor )
{
    // The order is that of the members; three are plain ints, so a swap would still compile.
    const Tovak_ActorAnims xAnims = { xActor.m_eDeathAnimToPlay, xActor.m_eRequestedAnim, xActor.m_ePuppetAnim,
                                      xActor.IsLocked() };
    // The sound stays 0 here, which Apply takes as none.
    return { .m_xObject = Tovak_Message_PhysicalObject::Pack( xActor ), .m_uAnims = xAnims.Pack() };
}

void Tovak_Message_Actor::Apply( Tovak_ClientEntity_Actor& xActor, float fTime ) const
{
    m_xObject.Apply( xActor, fTime );

    const Tovak_ActorAnims xAnims = Tovak_ActorAnims::Unpack( m_uAnims );
    xActor.SetAnimRequest( xAnims.m_eDeath, xAnims.m_eRequested, xAnims.m_ePuppet, fTime );
    xActor.SetAnimRequestFlag( xAnims.m_bAttached, fTime );

    const uint32_t uSoundID = m_uSound & ( ( 1u << ACTOR_SOUND_ID_BITS ) - 1 );
    // The field could hold larger ids, but those from 0xFFFF up are ignored.
    if ( uSoundID != 0 && uSoundID < ACTOR_SOUND_ID_LIMIT )
    {
        // The upper ten bits reach 1023, so 1023 gives 1.0 and 512 about 0.5.
        const float fVolume = static_cast<float>( m_uSound >> ACTOR_SOUND_ID_BITS ) / ACTOR_SOUND_FULL_VOLUME;
        Tovak_Sound::PlaySoundAtPosition( static_cast<int>( uSoundID ), xActor.GetPosition(), { .m_fVolume = fVolume } );
    }
}

void Tovak_Message_Actor::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_PhysicalObject::RegisterFields( xType );
    xType.Register( &Tovak_Message_Actor::m_uAnims, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Actor::m_uSound, Mireo_Threshold_AnyChange );
}

void Tovak_Message_ModifyAI::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fAggression, m_fSphereRadius, m_iAccuracyType, m_fRunSpeed, m_fViewRange, m_fHearingRange,
                   m_afMissedShotPercent, m_eNoChase, m_eEventSwitch, m_fSkill, m_fHealth, m_fDelayScale, m_aiItems,
                   m_xSphereCentre );
    xRecord.ByteFlag( m_bSetSphere );
    // Fills the flag's byte up to four.
    xRecord.Skip( 3 );
}
