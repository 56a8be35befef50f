/*
 * Turns the record of a hit into bits and back, checks what arrives, and shows it on the client.
 * Encode and Decode are mirror images: they must handle the same fields in the same order with the
 * same widths, as nothing in the stream names a field. ReadImpact picks the packed or the plain
 * form by the state of the network and makes the values fit for use. ShowRemoteShot and ShowImpact
 * then work from the record alone, turning it into a shot notice, particles, a decal and a sound.
 */
#include "Damage/Tovak_Damage_Message.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Game/Tovak_Game_Core.h"
#include "Los/Tovak_LOS.h"
#include "Network/Mireo_MessageHeader.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Weapons/Tovak_Inventory.h"
#include "Weapons/Tovak_Weapon_Message.h"
#include "Weapons/Tovak_Weapon_Sender.h"

namespace
{
// The widths of the packed form.
constexpr uint32_t s_auCoordinateBits[3] = { 9, 5, 9 }; // whole metres, behind a sign
// Steps of 1/128 m, so a position loses less than 8 mm on each axis.
constexpr uint32_t PACKED_FRACTION_BITS = 7;
constexpr uint32_t PACKED_COMPONENT_BITS = 7; // of a direction, behind a sign
constexpr uint32_t PACKED_DAMAGE_BITS = 7;
constexpr uint32_t PACKED_PLAYER_BITS = 5;
constexpr uint32_t PACKED_FLAG_BITS = 16;
constexpr uint32_t PACKED_BONE_BITS = 5;
constexpr uint32_t PACKED_ATTACHMENT_BITS = 8;
constexpr uint32_t PACKED_MATERIAL_BITS = 4;
constexpr uint32_t PACKED_WEAPON_BITS = 5; // a sixth, the highest, follows last: older senders have none

constexpr float PACKED_STEPS_PER_METRE = 1 << PACKED_FRACTION_BITS;
// 127 rather than 128, so that a component of exactly 1 fits its seven bits and comes back as
// exactly 1.
constexpr float PACKED_UNIT = ( 1 << PACKED_COMPONENT_BITS ) - 1;

constexpr float IMPACT_PITCH_VARIATION = 0.15f;
constexpr float IMPACT_LONGEST_WAY_IN_WATER = 10.0f; // metres

// Also gives the largest value of a width: LowBits( ~0u, 7 ) is 127. The width must be below 32,
// or the shift is undefined.
constexpr uint32_t LowBits( uint32_t uValue, uint32_t uBits )
{
    return uValue & ( ( 1u << uBits ) - 1 );
}

// Rounds down and stops at the largest value of the width: in seven bits 16.5 becomes 16 and 300
// becomes 127. The steps must not be negative, as converting those to unsigned is undefined;
// callers pass an absolute value or test first.
void PackMagnitude( Mireo_BitPacker& xPacker, float fSteps, uint32_t uBits )
{
    xPacker.Pack( static_cast<uint32_t>( std::fmin( fSteps, static_cast<float>( LowBits( ~0u, uBits ) ) ) ), uBits );
}

// Eight bits an axis, 24 in all. A component of 0.5 is 63.5 steps, sent as 63 and read back as
// about 0.496, so a unit vector returns slightly short. A zero vector stays exactly zero, which
// ShowImpact relies on to tell that there is no normal.
void PackDirection( Mireo_BitPacker& xPacker, const Mireo_Vector_3& xDirection )
{
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        xPacker.Pack( xDirection[iAxis] < 0.0f, 1 );
        PackMagnitude( xPacker, std::abs( xDirection[iAxis] ) * PACKED_UNIT, PACKED_COMPONENT_BITS );
    }
}

Mireo_Vector_3 UnpackDirection( Mireo_BitUnpacker& xUnpacker )
{
    Mireo_Vector_3 xDirection;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        const float fSign = xUnpacker.Unpack( 1 ) ? -1.0f : 1.0f;
        xDirection[iAxis] = fSign * static_cast<float>( xUnpacker.Unpack( PACKED_COMPONENT_BITS ) ) / PACKED_UNIT;
    }
    return xDirection;
}

// A coordinate is one field, with the fraction in its highest bits and the sign in its lowest.
void PackCoordinate( Mireo_BitPacker& xPacker, float fValue, uint32_t uWholeBits )
{
    // The limit is just below the whole range: 65535 steps, or 511.99 m, for nine whole bits, and
    // 4095 steps, or 31.99 m, for five.
    const float fMostSteps = static_cast<float>( LowBits( ~0u, uWholeBits + PACKED_FRACTION_BITS ) );
    const auto uSteps = static_cast<uint32_t>( std::fmin( std::abs( fValue ) * PACKED_STEPS_PER_METRE, fMostSteps ) );
    // With nine whole bits, -3.5 is 448 steps: 3 whole metres and a fraction of 64. The magnitude
    // is 64 << 9 | 3 = 32771, and the sign makes the field 65543.
    const uint32_t uMagnitude = LowBits( uSteps, PACKED_FRACTION_BITS ) << uWholeBits | uSteps >> PACKED_FRACTION_BITS;
    xPacker.Pack( uMagnitude << 1 | ( fValue < 0.0f ), 1 + uWholeBits + PACKED_FRACTION_BITS );
}

float UnpackCoordinate( Mireo_BitUnpacker& xUnpacker, uint32_t uWholeBits )
{
    const uint32_t uField = xUnpacker.Unpack( 1 + uWholeBits + PACKED_FRACTION_BITS );
    // For the field 65543, dropping the sign and keeping nine bits gives 3; shifting by ten gives
    // 64, which is 0.5 m. The lowest bit is set, so the result is -3.5.
    const float fMagnitude = static_cast<float>( LowBits( uField >> 1, uWholeBits ) ) +
                             static_cast<float>( uField >> ( 1 + uWholeBits ) ) / PACKED_STEPS_PER_METRE;
    return uField & 1 ? -fMagnitude : fMagnitude;
}

// -1 is none.
void PackOptional( Mireo_BitPacker& xPacker, int iValue, uint32_t uBits )
{
    xPacker.Pack( iValue >= 0, 1 );
    // The value has to fit the width, since only its low bits travel.
    if ( iValue >= 0 )
        xPacker.Pack( LowBits( iValue, uBits ), uBits );
}

int UnpackOptional( Mireo_BitUnpacker& xUnpacker, uint32_t uBits )
{
    return xUnpacker.Unpack( 1 ) ? static_cast<int>( xUnpacker.Unpack( uBits ) ) : -1;
}

float GetBulletHoleSize( Tovak_Item_Type eWeapon )
{
    MIREO_ASSERT( Tovak_Inventory::IsBulletGun( eWeapon ), "Unhandled weapon type, update this switch" );
    return Tovak_Inventory::IsRifle( eWeapon ) ? 1.2f : Tovak_Inventory::IsAutomaticGun( eWeapon ) ? 1.75f : 1.0f;
}

// The faster a gun fires, the fewer of its impacts are heard.
bool DrawAudibility( const Tovak_ImpactData& xImpact )
{
    // The chance is this gun's fire interval as a share of the Springfield's: a gun with a quarter
    // of that interval is heard about once in four impacts.
    return xImpact.HasFlag( TOVAK_IMPACT_ALWAYS_AUDIBLE ) ||
           Mireo_Platform_Maths::RandomUnit() < Tovak_Inventory::GetFireInterval( xImpact.m_eWeaponType, true ) /
                                                    Tovak_Inventory::GetFireInterval( TOVAK_ITEM_SPRINGFIELD, true );
}
}

// ---- The records ----

void Tovak_ImpactData::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xDirection, m_xNormal, m_fDamage, m_uAttacker, m_usFlags, m_sBone );
    xRecord.FieldAs<int16_t>( m_eAttachment );
    xRecord.Field( m_ucMaterial );
    xRecord.FieldAs<uint8_t>( m_eWeaponType );
}

void Tovak_Damage_Message::Fields( Mireo_RecordCursor& xRecord )
{
    // The excepted player travels in this form only; the packed form carries just the impact.
    xRecord.Field( m_xImpact, m_uExceptForPlayer );
}

void Tovak_Message_Decal::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xNormal, m_eKind );
}

void Tovak_Message_Explosion::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_fRadius, m_iKind );
}

void Tovak_Message_ItemLoss::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_eType, m_iBone );
}

void Tovak_Damage_Message::Encode( const Tovak_ImpactData& xImpact, Mireo_BitPacker& xPacker )
{
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        PackCoordinate( xPacker, xImpact.m_xPosition[iAxis], s_auCoordinateBits[iAxis] );

    PackDirection( xPacker, xImpact.m_xDirection );
    // A normal equal to the direction costs this one bit instead of 24 more.
    xPacker.Pack( xImpact.m_xNormal != xImpact.m_xDirection, 1 );
    if ( xImpact.m_xNormal != xImpact.m_xDirection )
        PackDirection( xPacker, xImpact.m_xNormal );

    // A bit and then seven, the same layout as PackOptional, which is why Decode can read it with
    // UnpackOptional. The fraction is lost: a damage of 0.5 arrives as 0.
    xPacker.Pack( xImpact.m_fDamage > 0.0f, 1 );
    if ( xImpact.m_fDamage > 0.0f )
        PackMagnitude( xPacker, xImpact.m_fDamage, PACKED_DAMAGE_BITS );

    // The subtraction is unsigned, so a GUID below the first player's wraps to a huge number,
    // fails the test and is sent in full. Only the 32 GUIDs from the first player's on take the
    // short form.
    const uint32_t uPlayer = xImpact.m_uAttacker - MIREO_GUID_PLAYER_START;
    const bool bSmallAttacker = uPlayer == LowBits( uPlayer, PACKED_PLAYER_BITS );
    xPacker.Pack( bSmallAttacker, 1 );
    if ( bSmallAttacker )
        xPacker.Pack( uPlayer, PACKED_PLAYER_BITS );
    else
        Mireo_MessageHeader::WriteGuid( xImpact.m_uAttacker, xPacker );

    xPacker.Pack( xImpact.m_usFlags, PACKED_FLAG_BITS );
    PackOptional( xPacker, xImpact.m_sBone, PACKED_BONE_BITS );
    PackOptional( xPacker, xImpact.m_eAttachment, PACKED_ATTACHMENT_BITS );
    xPacker.Pack( LowBits( xImpact.m_ucMaterial, PACKED_MATERIAL_BITS ), PACKED_MATERIAL_BITS );
    xPacker.Pack( LowBits( xImpact.m_eWeaponType, PACKED_WEAPON_BITS ), PACKED_WEAPON_BITS );
    // Weapon 37 is sent as 5 in the low five bits and then a 1 here; Decode puts them together as
    // 5 | 32.
    xPacker.Pack( xImpact.m_eWeaponType >> PACKED_WEAPON_BITS & 1, 1 );
}

Tovak_ImpactData Tovak_Damage_Message::Decode( Mireo_BitUnpacker& xUnpacker )
{
    Tovak_ImpactData xImpact;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        xImpact.m_xPosition[iAxis] = UnpackCoordinate( xUnpacker, s_auCoordinateBits[iAxis] );

    xImpact.m_xDirection = UnpackDirection( xUnpacker );
    // The condition reads its bit before either branch runs, so the stream stays in step. Without
    // a normal of its own the hit takes over the direction as already unpacked, and the two are
    // equal again.
    xImpact.m_xNormal = xUnpacker.Unpack( 1 ) ? UnpackDirection( xUnpacker ) : xImpact.m_xDirection;
    // No damage unpacks as -1, which is raised to 0 here.
    xImpact.m_fDamage = static_cast<float>( std::max( UnpackOptional( xUnpacker, PACKED_DAMAGE_BITS ), 0 ) );
    xImpact.m_uAttacker = xUnpacker.Unpack( 1 ) ? MIREO_GUID_PLAYER_START + xUnpacker.Unpack( PACKED_PLAYER_BITS )
                                                : Mireo_MessageHeader::ReadGuid( xUnpacker );

    xImpact.m_usFlags = static_cast<uint16_t>( xUnpacker.Unpack( PACKED_FLAG_BITS ) );
    xImpact.m_sBone = static_cast<int16_t>( UnpackOptional( xUnpacker, PACKED_BONE_BITS ) );
    xImpact.m_eAttachment = Tovak_Attachment_Type{ UnpackOptional( xUnpacker, PACKED_ATTACHMENT_BITS ) };
    xImpact.m_ucMaterial = static_cast<uint8_t>( xUnpacker.Unpack( PACKED_MATERIAL_BITS ) );

    uint32_t uWeapon = xUnpacker.Unpack( PACKED_WEAPON_BITS );
    // A message that ends here decodes as an item below 32 instead of reading past its end.
    if ( xUnpacker.GetNumBitsRemaining() > 0 )
        uWeapon |= xUnpacker.Unpack( 1 ) << PACKED_WEAPON_BITS;
    xImpact.m_eWeaponType = static_cast<Tovak_Item_Type>( uWeapon );
    return xImpact;
}

bool Tovak_Damage_Message::ReadImpact( const Mireo_Message& xMessage, Tovak_ImpactData& xImpact )
{
    Tovak_Damage_Message xRecord;
    if ( Mireo_Network::IsExternalNetworkActive() )
    {
        Mireo_BitUnpacker xUnpacker( xMessage.GetBytes() );
        xRecord.m_xImpact = Decode( xUnpacker );
        // The decoded values mean nothing until this has been asked, so it comes before they are
        // copied out.
        if ( xUnpacker.HasFailed() )
            return false;
    }
    else if ( !xMessage.Read( xRecord ) )
    {
        return false;
    }

    xImpact = xRecord.m_xImpact;
    // Four bits can hold a number that is no material, and the hit is still worth showing with the
    // default one. A weapon number out of range makes the whole hit unusable instead. By then
    // xImpact has been written, so callers must heed the result.
    if ( xImpact.m_ucMaterial >= TOVAK_NUM_MATERIAL_TYPES )
        xImpact.m_ucMaterial = TOVAK_MATERIAL_DEFAULT;
    return xImpact.m_eWeaponType < TOVAK_NUMBER_OF_ITEM_TYPES;
}

// ---- Showing ----

void Tovak_Damage_Message::ShowRemoteShot( const Tovak_ImpactData& xImpact )
{
    // A bullet may cause several hits, and the flag keeps it to one shot. A shooter who is found
    // among this machine's players needs no notice from here.
    if ( !xImpact.HasFlag( TOVAK_IMPACT_FIRST_OF_BULLET ) || Tovak_Game_Core::FindPlayerByGuid( xImpact.m_uAttacker ) )
        return;

    const Tovak_Weapon_Sender xSender = { xImpact.m_uAttacker, MIREO_DEST_LOCAL_CLIENT, false };
    const Tovak_Message_FireNotify xShot = { xImpact.m_eWeaponType };
    if ( Tovak_Inventory::IsAutomaticGun( xImpact.m_eWeaponType ) )
        xSender.Send( TOVAK_MSG_FIRE_NOTIFY_TRACER, Tovak_Message_FireNotifyTracer{ xShot, xImpact.m_xPosition } );
    else
        xSender.Send( TOVAK_MSG_FIRE_NOTIFY, xShot );
}

void Tovak_Damage_Message::ShowImpact( const Tovak_ImpactData& xImpact )
{
    const Tovak_Material_Type eMaterial{ xImpact.m_ucMaterial };
    // A hit on water may be recorded below the surface. The search runs from 10 m back along the
    // path to the hit, so that splash and sound come from the surface.
    const Mireo_Vector_3 xPosition =
        eMaterial == TOVAK_MATERIAL_WATER
            ? Tovak_LOS::FindWaterSurface( xImpact.m_xPosition - xImpact.m_xDirection * IMPACT_LONGEST_WAY_IN_WATER,
                                           xImpact.m_xPosition )
            : xImpact.m_xPosition;
    Tovak_SpecialFX::CreateImpactExplosion( xPosition, xImpact.m_xDirection, eMaterial );

    const bool bHasNormal = xImpact.m_xNormal != Mireo_Vector_3{};
    const bool bMissed = xImpact.HasFlag( TOVAK_IMPACT_MISSED );
    // Past this point a hit has a normal or is a miss. Particles need neither, so they were made
    // first.
    if ( !bHasNormal && !bMissed )
        return;

    int iSoundID = 0;
    int iLastSoundID = 0;
    if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) )
    {
        // The test for a normal also keeps a zero vector from being normalised.
        if ( bHasNormal && eMaterial != TOVAK_MATERIAL_WATER && !xImpact.HasFlag( TOVAK_IMPACT_NO_DECAL ) )
            Mireo_Decal_System::AddDecal( xImpact.m_xPosition, xImpact.m_xNormal.Normalised(), TOVAK_DECAL_BULLET_HOLE,
                                          GetBulletHoleSize( xImpact.m_eWeaponType ) );
        // Drawn after the decal, so an impact that isn't heard still leaves its hole.
        if ( !DrawAudibility( xImpact ) )
            return;
        Tovak_Material_System::GetMaterialSound( eMaterial, iSoundID, iLastSoundID );
        Tovak_Sound::PlayRandomSoundAtPosition( iSoundID, iLastSoundID, xPosition, IMPACT_PITCH_VARIATION );
    }
    else if ( xImpact.HasFlag( TOVAK_IMPACT_KNIFE ) && !bMissed && DrawAudibility( xImpact ) &&
              Tovak_Game_Core::FindPlayerByGuid( xImpact.m_uAttacker ) ) // only he hears it
    {
        Tovak_Material_System::GetRicochetSound( eMaterial, iSoundID, iLastSoundID );
        Tovak_Sound::PlayKnifeSound( iSoundID, iLastSoundID, xImpact.m_xPosition, xImpact.m_uAttacker, IMPACT_PITCH_VARIATION );
    }
}
