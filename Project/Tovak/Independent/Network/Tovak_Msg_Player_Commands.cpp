/*
 * Turns a player's wishes for one step of time into small whole numbers and carries them in two
 * forms. The setters scale and clamp floats into the stored integers. Fields hands over the whole
 * record, while Pack squeezes it into 96 bits and leaves out the time bomb delay and the guid,
 * which Unpack sets to their defaults. Pack and Unpack must name the values in the same order and
 * with the same widths. Neither Fields nor Unpack judges the values, so IsValid has to be asked
 * afterwards.
 */
#include "Network/Tovak_Msg_Player_Commands.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t COMMAND_TIME_BITS = 14;
constexpr uint32_t COMMAND_AXIS_BITS = 8;
constexpr uint32_t COMMAND_YAW_BITS = 16;
constexpr uint32_t COMMAND_FLAG_BITS = 22;
constexpr uint32_t COMMAND_ITEM_BITS = 6;
constexpr uint32_t COMMAND_POSTURE_BITS = 2;
// 14 + 24 + 16 + 22 + 18 + 2 makes 96 bits, which is 12 bytes without a gap. To widen one field,
// narrow another or change PACKED_SIZE.
static_assert( COMMAND_TIME_BITS + 3 * COMMAND_AXIS_BITS + COMMAND_YAW_BITS + COMMAND_FLAG_BITS + 3 * COMMAND_ITEM_BITS +
                   COMMAND_POSTURE_BITS ==
               Tovak_Msg_Player_Commands::PACKED_SIZE * 8 );

constexpr float COMMAND_MAX_MILLISECONDS = ( 1 << COMMAND_TIME_BITS ) - 1;
constexpr float COMMAND_SHORTEST_FUSE_SECONDS = 60.0f;
constexpr float COMMAND_LONGEST_FUSE_SECONDS = 1800.0f;

// Towards zero. What is not a number becomes 0.
template <class Stored> Stored Command_Quantise( float fValue, float fLimit )
{
    // Half of the walk axis, 1.05 of 2.1, gives 0.5 * 127 = 63.5 and is stored as 63. The lowest
    // result for int8_t is -127, not -128, so both directions reach equally far.
    const float fShare = std::isnan( fValue ) ? 0.0f : std::clamp( fValue / fLimit, -1.0f, 1.0f );
    return static_cast<Stored>( fShare * std::numeric_limits<Stored>::max() );
}

template <class Stored> void Command_PackSigned( Mireo_BitPacker& xPacker, Stored xValue )
{
    // Shifts the range to begin at zero, so that no sign has to be packed: for int8_t, -128
    // becomes 0, -63 becomes 65 and 127 becomes 255.
    xPacker.Pack( xValue - std::numeric_limits<Stored>::min(), sizeof( Stored ) * 8 );
}

template <class Stored> void Command_UnpackSigned( Mireo_BitUnpacker& xReader, Stored& xValue )
{
    // Undoes the shift, 65 - 128 = -63. The cast to int comes first, so that the sum is signed and
    // can fall below zero.
    xValue =
        static_cast<Stored>( static_cast<int>( xReader.Unpack( sizeof( Stored ) * 8 ) ) + std::numeric_limits<Stored>::min() );
}
}

void Tovak_Msg_Player_Commands::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_usFrameTime, m_cWalkAxis, m_cStrafeAxis, m_cOrientX );
    // The fields so far take 2 + 3 = 5 bytes; one more brings the 16-bit yaw to an even offset.
    xRecord.Skip( 1 );
    xRecord.Field( m_sOrientY, m_fTimeBombDelay, m_uFlags, m_ucHeldItem, m_aucSlots, m_ePosture, m_uRequestOperateGuid );
}

void Tovak_Msg_Player_Commands::Pack( Mireo_BitPacker& xPacker ) const
{
    MIREO_ASSERT( m_fTimeBombDelay == DEFAULT_TIME_BOMB_DELAY, "time bomb delay changed" );
    MIREO_ASSERT( m_uRequestOperateGuid == MIREO_GUID_UNREGISTERED, "m_uRequestOperateGuid changed" );

    xPacker.Pack( m_usFrameTime, COMMAND_TIME_BITS );
    Command_PackSigned( xPacker, m_cWalkAxis );
    Command_PackSigned( xPacker, m_cStrafeAxis );
    Command_PackSigned( xPacker, m_cOrientX );
    Command_PackSigned( xPacker, m_sOrientY );
    xPacker.Pack( m_uFlags, COMMAND_FLAG_BITS );
    for ( const uint8_t ucItem : { m_ucHeldItem, m_aucSlots[0], m_aucSlots[1] } )
        xPacker.Pack( ucItem, COMMAND_ITEM_BITS );
    xPacker.Pack( m_ePosture, COMMAND_POSTURE_BITS );
}

void Tovak_Msg_Player_Commands::Unpack( Mireo_BitUnpacker& xReader )
{
    *this = {};
    m_usFrameTime = static_cast<uint16_t>( xReader.Unpack( COMMAND_TIME_BITS ) );
    Command_UnpackSigned( xReader, m_cWalkAxis );
    Command_UnpackSigned( xReader, m_cStrafeAxis );
    Command_UnpackSigned( xReader, m_cOrientX );
    Command_UnpackSigned( xReader, m_sOrientY );
    m_uFlags = xReader.Unpack( COMMAND_FLAG_BITS );
    for ( uint8_t* const pucItem : { &m_ucHeldItem, &m_aucSlots[0], &m_aucSlots[1] } )
        *pucItem = static_cast<uint8_t>( xReader.Unpack( COMMAND_ITEM_BITS ) );
    m_ePosture = static_cast<TovakPosture>( xReader.Unpack( COMMAND_POSTURE_BITS ) );
}

void Tovak_Msg_Player_Commands::SetFrameTime( float fSeconds )
{
    // Cut to whole milliseconds before the check, so 0.0167 s counts as 16, and a rounding error
    // just below zero is not reported.
    const float fMilliseconds = std::trunc( fSeconds * 1000.0f );
    MIREO_ASSERT( fMilliseconds >= 0.0f && fMilliseconds <= COMMAND_MAX_MILLISECONDS, "too long frame time" );
    m_usFrameTime = static_cast<uint16_t>( std::clamp( fMilliseconds, 0.0f, COMMAND_MAX_MILLISECONDS ) );
}

void Tovak_Msg_Player_Commands::SetAxes( float fWalk, float fStrafe )
{
    MIREO_ASSERT( std::abs( fWalk ) <= MAX_WALK_AXIS, "walk axis too big" );
    MIREO_ASSERT( std::abs( fStrafe ) <= MAX_STRAFE_AXIS, "strafe axis too big" );
    m_cWalkAxis = Command_Quantise<int8_t>( fWalk, MAX_WALK_AXIS );
    m_cStrafeAxis = Command_Quantise<int8_t>( fStrafe, MAX_STRAFE_AXIS );
}

void Tovak_Msg_Player_Commands::SetOrient( float fPitch, float fYaw )
{
    MIREO_ASSERT( std::abs( fPitch ) <= MAX_PITCH, "orient x out of range" );
    MIREO_ASSERT( std::abs( fYaw ) <= Mireo_Maths::Deg180, "orient Y not in range -180,180" );
    m_cOrientX = Command_Quantise<int8_t>( fPitch, MAX_PITCH );
    m_sOrientY = Command_Quantise<int16_t>( fYaw, Mireo_Maths::Deg180 );
}

bool Tovak_Msg_Player_Commands::IsValid() const
{
    // A packed command can fail only by an item or its posture: 14 bits can't exceed 16383, and
    // Unpack leaves the fuse at 600 s. A fuse that is not a number fails both comparisons.
    return std::max( { m_ucHeldItem, m_aucSlots[0], m_aucSlots[1] } ) < TOVAK_NUMBER_OF_ITEM_TYPES &&
           m_ePosture < TovakPosture_Count && m_usFrameTime <= COMMAND_MAX_MILLISECONDS &&
           m_fTimeBombDelay >= COMMAND_SHORTEST_FUSE_SECONDS && m_fTimeBombDelay <= COMMAND_LONGEST_FUSE_SECONDS;
}
