#include "Network/Tovak_Message_Player.h"

#include "Camera/Tovak_LocalCamera_System.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_NetMsg.h"

#include <cstddef>

namespace
{
// m_usTargetAndSpeed
constexpr unsigned RECORD_TARGET_BITS = 10; // counted from MIREO_GUID_UNREGISTERED: enough for the players
constexpr unsigned RECORD_TARGET_MASK = ( 1u << RECORD_TARGET_BITS ) - 1;
constexpr float RECORD_SPEED_STEPS = 6.4f; // for a metre a second
constexpr float RECORD_TOP_SPEED = 9.9999f;

// m_usStatus
enum Record_Status : unsigned
{
    STATUS_IN_CAMERA_VOLUME = 0x01,
    STATUS_FIRST_PERSON = 0x02,
    STATUS_HUD_ICON = 0x04,
    STATUS_HUD_ICON_BLINKS = 0x08,
    STATUS_SPAWN_PROTECTED = 0x10,
    STATUS_LIMITED_TURN = 0x20
};
constexpr unsigned RECORD_WALL_HUG_SHIFT = 6;
constexpr unsigned RECORD_WALL_HUG_MASK = 0xF;
constexpr unsigned RECORD_CONCEALMENT_SHIFT = 10;
constexpr float RECORD_CONCEALMENT_STEPS = 16.0f;

constexpr float RECORD_PITCH_THRESHOLD = Mireo_Maths::DegToRad( 1.0f );
constexpr float RECORD_HEADING_THRESHOLD = 3.8e-5f; // a degree as well: quaternions are compared by 1 - cos( half the angle )
constexpr float RECORD_MOVE_THRESHOLD = 0.02f;
constexpr float RECORD_POINT_THRESHOLD = 0.01f;
constexpr uint32_t RECORD_HEALTH_BITS = 7;
constexpr uint32_t RECORD_PITCH_BITS = 8;
constexpr float RECORD_LEAST_LIVING_HEALTH = 1.0f; // less might arrive as 0

template <class T> constexpr uint32_t RECORD_BITS = sizeof( T ) * uMIREO_NETMSG_BITS_PER_BYTE;

uint16_t Record_PackTargetAndSpeed( uint32_t uTarget, float fSpeed )
{
    // In a co-operative game it may well be a soldier. The others then just don't see him look that way.
    const uint32_t uOffset = uTarget - MIREO_GUID_UNREGISTERED;
    const bool bFits = uOffset <= RECORD_TARGET_MASK;
    MIREO_ASSERT( bFits || !Tovak_Game_Mode::IsGameNetworked() || Tovak_Game_Mode::IsGameCoop(), "Target GUID is not a player." );

    const auto uSpeed = static_cast<unsigned>( std::min( fSpeed, RECORD_TOP_SPEED ) * RECORD_SPEED_STEPS );
    return static_cast<uint16_t>( ( bFits ? uOffset : 0 ) | uSpeed << RECORD_TARGET_BITS );
}
}

Tovak_Message_Player Tovak_Message_Player::Pack( const Tovak_ServerEntity_Player& xPlayer )
{
    Tovak_Message_Player xRecord;
    xRecord.m_xHuman = Tovak_Message_Human::Pack( xPlayer );

    Mireo_Message_PhysicalObject_Update& xObject = xRecord.m_xHuman.m_xActor.m_xObject.m_xObject;
    if ( xPlayer.m_pxRemoteTrack && !xPlayer.IsDestroyed() )
    {
        Mireo_Vector_3 xVelocity;
        xPlayer.m_pxRemoteTrack->m_xPath.GetPositionAndVelocity( xObject.m_xPosition, xVelocity );
    }
    if ( Tovak_Game_Mode::IsGameNetworked() )
    {
        xObject.m_fHealth =
            xPlayer.IsDestroyed() ? 0.0f : std::clamp( xObject.m_fHealth, RECORD_LEAST_LIVING_HEALTH, xPlayer.FULL_HEALTH );
    }

    const bool bInCameraVolume =
        Tovak_LocalCamera_System::FindCameraVolume( xPlayer.GetPosition(), xRecord.m_xCameraViewVector, xRecord.m_fCameraHeight );
    const auto fnBit = []( bool bOn, Record_Status eBit ) { return bOn ? eBit : 0u; };
    xRecord.m_usStatus = static_cast<uint16_t>(
        fnBit( bInCameraVolume, STATUS_IN_CAMERA_VOLUME ) | fnBit( xPlayer.IsFirstPerson(), STATUS_FIRST_PERSON ) |
        fnBit( xPlayer.m_bHudIcon, STATUS_HUD_ICON ) | fnBit( xPlayer.m_bHudIconBlinks, STATUS_HUD_ICON_BLINKS ) |
        fnBit( xPlayer.GetSpawnProtection() > 0.0f, STATUS_SPAWN_PROTECTED ) |
        fnBit( xPlayer.m_fLimitedTurnSeconds > 0.0f, STATUS_LIMITED_TURN ) | xPlayer.GetWallHugState() << RECORD_WALL_HUG_SHIFT |
        std::lround( xPlayer.GetConcealment() * RECORD_CONCEALMENT_STEPS ) << RECORD_CONCEALMENT_SHIFT );

    xRecord.m_xPerceivedPosition = xPlayer.GetVisibilityObject().GetPosition();
    xRecord.m_fPitch = xPlayer.GetAimPitch();
    xRecord.m_usTargetAndSpeed = Record_PackTargetAndSpeed( xRecord.m_xHuman.m_uTarget, xPlayer.m_xPuppetVelocity.Magnitude() );
    xRecord.m_ucMultiplayerState = xPlayer.GetMultiplayerState();
    return xRecord;
}

uint32_t Tovak_Message_Player::GetTargetGuid() const
{
    return Tovak_Game_Mode::IsGameNetworked() ? MIREO_GUID_UNREGISTERED + ( m_usTargetAndSpeed & RECORD_TARGET_MASK )
                                              : m_xHuman.m_uTarget;
}

void Tovak_Message_Player::Apply( Tovak_ClientEntity_Player& xPlayer, float fTime ) const
{
    const unsigned uWallHug = m_usStatus >> RECORD_WALL_HUG_SHIFT & RECORD_WALL_HUG_MASK;
    if ( !MIREO_VERIFY( uWallHug < TovakWallHug_Count && m_ucMultiplayerState < TovakPlayer_NumberOfStates &&
                            m_xCameraViewVector.IsFinite() && std::isfinite( m_fCameraHeight ) && std::isfinite( m_fPitch ),
                        "Invalid player update" ) )
    {
        return;
    }

    Tovak_Message_Human xHuman = m_xHuman;
    xHuman.m_uTarget = GetTargetGuid();
    xHuman.Apply( xPlayer, fTime );

    Tovak_ClientEntity_Player::Status xStatus;
    xStatus.m_eWallHug = static_cast<TovakWallHug>( uWallHug );
    xStatus.m_eMultiplayerState = static_cast<Tovak_MultiplayerPlayerState>( m_ucMultiplayerState );
    xStatus.m_fConcealment = ( m_usStatus >> RECORD_CONCEALMENT_SHIFT ) / RECORD_CONCEALMENT_STEPS;
    xStatus.m_fSpeed = ( m_usTargetAndSpeed >> RECORD_TARGET_BITS ) / RECORD_SPEED_STEPS;
    if ( m_usStatus & STATUS_IN_CAMERA_VOLUME )
        xStatus.m_xCameraVolume = { m_xCameraViewVector, m_fCameraHeight };
    xStatus.m_bSpawnProtected = m_usStatus & STATUS_SPAWN_PROTECTED;
    xStatus.m_bLimitedTurn = m_usStatus & STATUS_LIMITED_TURN;
    xStatus.m_bHudIcon = m_usStatus & STATUS_HUD_ICON;
    xStatus.m_bHudIconBlinks = m_usStatus & STATUS_HUD_ICON_BLINKS;
    xPlayer.SetStatus( xStatus, fTime );
    xPlayer.SetPitch( m_fPitch, m_usStatus & STATUS_FIRST_PERSON, fTime );
}

// Players send more often than anybody else, so their share of the human's record is packed tighter than a soldier's.
void Tovak_Message_Player::RegisterFields( Mireo_NetMsg& xType )
{
    using Object = Mireo_Message_PhysicalObject_Update;
    using Human = Tovak_Message_Human;
    constexpr float MAX_PITCH = Tovak_Msg_Player_Commands::MAX_PITCH;
    const auto fnRegisterBits = [&xType]( uint32_t uOffset, uint32_t uBits ) {
        xType.RegisterBitField( Mireo_FieldType_uint_bits, uOffset, RECORD_BITS<uint8_t>, uBits, 1, Mireo_Threshold_AnyChange );
    };

    xType.RegisterField( Mireo_FieldType_UprightQuat, offsetof( Object, m_xOrientation ), RECORD_BITS<Mireo_Quat>, 1,
                         Mireo_Threshold_Magnitude, RECORD_HEADING_THRESHOLD );
    xType.RegisterField( Mireo_FieldType_CompressedPosition, offsetof( Object, m_xPosition ), RECORD_BITS<Mireo_Vector_3>, 1,
                         Mireo_Threshold_Magnitude, RECORD_MOVE_THRESHOLD );
    xType.RegisterCompressedFloatField( Mireo_FieldType_CompressedFloat, offsetof( Object, m_fHealth ), RECORD_BITS<float>,
                                        RECORD_HEALTH_BITS, 0.0f, Tovak_ServerEntity_Player::FULL_HEALTH, 1,
                                        Mireo_Threshold_AnyChange );
    xType.Register( &Object::m_uShapeOrSkinID, Mireo_Threshold_ConstantValue );
    xType.Register( &Object::m_uAnimID, Mireo_Threshold_ConstantValue );
    xType.Register( &Object::m_iAnimFlags, Mireo_Threshold_ConstantValue );
    xType.Register( &Object::m_fAnimTime, Mireo_Threshold_ConstantValue );
    xType.Register( &Object::m_uStateFlags, Mireo_Threshold_ConstantValue );
    xType.Register( &Tovak_Message_PhysicalObject::m_ucState, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Actor::m_uAnims, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Actor::m_uSound, Mireo_Threshold_AnyChange );

    fnRegisterBits( offsetof( Human, m_ucSkin ), std::bit_width( TOVAK_NUM_SKIN_TYPES - 1u ) );
    fnRegisterBits( offsetof( Human, m_ucShotSide ), 1 );
    fnRegisterBits( offsetof( Human, m_ucPosture ), std::bit_width( TovakPosture_Count - 1u ) );
    fnRegisterBits( offsetof( Human, m_ucItem ), std::bit_width( TOVAK_NUMBER_OF_ITEM_TYPES - 1u ) );
    xType.Register( &Human::m_uFlags, Mireo_Threshold_AnyChange );
    xType.Register( &Human::m_uTarget, Mireo_Threshold_ConstantValue );
    xType.Register( &Human::m_uCarrier, Mireo_Threshold_AnyChange );
    xType.Register( &Human::m_uCorpse, Mireo_Threshold_AnyChange );

    xType.Register( &Tovak_Message_Player::m_xPerceivedPosition, Mireo_Threshold_Magnitude, RECORD_POINT_THRESHOLD );
    xType.Register( &Tovak_Message_Player::m_xCameraViewVector, Mireo_Threshold_Magnitude, RECORD_POINT_THRESHOLD );
    xType.Register( &Tovak_Message_Player::m_fCameraHeight, Mireo_Threshold_Magnitude, RECORD_POINT_THRESHOLD );
    xType.RegisterCompressedFloatField( Mireo_FieldType_CompressedFloat, offsetof( Tovak_Message_Player, m_fPitch ),
                                        RECORD_BITS<float>, RECORD_PITCH_BITS, -MAX_PITCH, MAX_PITCH, 1,
                                        Mireo_Threshold_Magnitude, RECORD_PITCH_THRESHOLD );
    xType.Register( &Tovak_Message_Player::m_usTargetAndSpeed, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Player::m_usStatus, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Player::m_ucMultiplayerState, Mireo_Threshold_AnyChange );
}
