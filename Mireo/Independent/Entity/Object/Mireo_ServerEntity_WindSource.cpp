/*
 * Keeps every wind source in one list and adds up their winds at a point. A source's wind is
 * worked out by the same record that Update sends to its client half. The plain directional source
 * changes its strength in Process by walking through two tables of measured wind, while the volume
 * holds the middle of its two strengths. The directional source that last ran Process while active
 * is also remembered, for GetDirectionalWind.
 */
#include "Entity/Object/Mireo_ServerEntity_WindSource.h"

#include "Core/Mireo_Timers.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr uint32_t WIND_SOURCE_VERSION = 1;
constexpr uint32_t WIND_SOURCE_VERSION_WITH_POSITION = 1;
constexpr uint32_t DIRECTIONAL_WIND_VERSION = 1;
constexpr uint32_t DIRECTIONAL_WIND_VERSION_WITH_GUSTS = 1;
constexpr uint32_t WIND_VOLUME_VERSION = 0;

// A measured wind: its speed, which is 13 when it is at its usual, and how much it flutters.
// clang-format off
constexpr float s_afGustSpeeds[] = { 15, 12, 11, 13, 12, 12, 10, 13, 15, 12, 13, 12, 14, 18, 19, 13, 16, 17, 16, 13,
                                     17, 14, 14, 10, 15, 17, 18, 12, 16, 17, 16, 17, 13, 13, 18, 19, 18, 18, 23 };
constexpr float s_afGustFlutter[] = { 5,  8,  6,  5,  6,  3,  5,  5,  3,  8,  5,  5, 10,  8,  7,  7,  6,  3,  5,  8,
                                      8, 11,  8, 10,  7, 11,  4,  8,  9,  8,  4,  6,  9, 10,  8,  5,  7,  7,  5 };
// clang-format on
static_assert( std::size( s_afGustSpeeds ) == 39 && std::size( s_afGustFlutter ) == 39 );

constexpr float GUST_USUAL_SPEED = 13.0f;
constexpr float GUST_LEAST_PACE = 5.0f;
constexpr float GUST_PHASE_RATE = 0.05f;
// One entry lasts 31.25 units of phase, and all 39 last 1218.75 before the table repeats.
constexpr float GUST_ENTRIES_PER_PHASE = 0.032f;
constexpr float GUST_FLUTTER_RATE = 0.15f;
constexpr float GUST_FLUTTER_SHARE = 0.0375f;
constexpr float GUST_RANGE_SHARE = 0.07f;
constexpr float GUST_LOWEST_SHARE = 0.5f; // of the least strength
constexpr float GUST_HIGHEST_SHARE = 1.5f;

// Blends neighbouring entries, the last one into the first. Phase 100 gives place 3.2, so the
// speeds 13 and 12 blend to 12.8.
float SampleGustTable( std::span<const float> afTable, float fPhase )
{
    const float fPlace = std::fmod( fPhase * GUST_ENTRIES_PER_PHASE, static_cast<float>( afTable.size() ) );
    // The phase starts at -6 and fmod keeps the sign, so the place starts below 0; max holds the
    // entry at 0 until it has passed that.
    const size_t uEntry = static_cast<size_t>( std::max( fPlace, 0.0f ) );
    return Mireo_Maths::Lerp( afTable[uEntry], afTable[( uEntry + 1 ) % afTable.size()], fPlace - static_cast<float>( uEntry ) );
}

void StrengthField( Mireo_RecordCursor& xRecord, float& fStrength )
{
    xRecord.Field( fStrength );
    // Cut only on reading; a strength is written as it stands.
    if ( xRecord.IsReading() )
        fStrength = std::clamp( fStrength, 0.0f, Mireo_ServerEntity_WindSource::MAX_STRENGTH );
}

// The sources share one message ID, and the classification tells their records apart.
template <class Record> void SendWindUpdate( const Mireo_Entity& xSource, const Record& xRecord )
{
    xSource.SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xRecord, xSource.GetClassification() ),
                         MIREO_DEST_CLIENT_ENTITY );
}
}

// ---- Any source ----

Mireo_ServerEntity_WindSource::Mireo_ServerEntity_WindSource( bool bActive, float fStrength )
    : Mireo_ServerEntity_Activatable( bActive ), m_fStrength( fStrength )
{
    AddToUpdateList( true );
    s_xSourceList.Add( this );
}

Mireo_ServerEntity_WindSource::~Mireo_ServerEntity_WindSource()
{
    // Otherwise GetTotalWind would go on calling a source that no longer exists.
    s_xSourceList.Remove( this );
}

void Mireo_ServerEntity_WindSource::OnDestruct()
{
    Destroy(); // or its client half would blow on
}

void Mireo_ServerEntity_WindSource::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );
    const uint32_t uVersion = xRecord.Version( WIND_SOURCE_VERSION );
    if ( !MIREO_VERIFY( uVersion <= WIND_SOURCE_VERSION, "Unrecognised chunk version" ) )
        return xRecord.Fail();

    StrengthField( xRecord, m_fStrength );
    // A version 0 record has no position, and the present one stays.
    if ( uVersion >= WIND_SOURCE_VERSION_WITH_POSITION )
        xRecord.Field( m_xPosition );
}

Mireo_Vector_3 Mireo_ServerEntity_WindSource::GetTotalWind( const Mireo_Vector_3& xPoint )
{
    Mireo_Vector_3 xWind = {};
    // Inactive sources are asked too; their record carries the active flag.
    s_xSourceList.ForEach( [&]( const Mireo_ServerEntity_WindSource& xSource ) { xWind += xSource.GetWind( xPoint ); } );
    return xWind;
}

// ---- Directional ----

Mireo_ServerEntity_DirectionalWindSource::Mireo_ServerEntity_DirectionalWindSource( uint32_t uGuid, bool bActive,
                                                                                    float fStrength )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_WindSource( bActive, fStrength ), m_fMinStrength( fStrength ),
      m_fMaxStrength( fStrength )
{
    m_usClassification = MireoEntityClass_DirectionalWindSource;
}

Mireo_ServerEntity_DirectionalWindSource::~Mireo_ServerEntity_DirectionalWindSource()
{
    // GetDirectionalWind then gives no wind until another active source has run Process.
    if ( s_pxLevelsSource == this )
        s_pxLevelsSource = nullptr;
}

void Mireo_ServerEntity_DirectionalWindSource::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_WindSource::Fields( xRecord );
    const uint32_t uVersion = xRecord.Version( DIRECTIONAL_WIND_VERSION );
    if ( !MIREO_VERIFY( uVersion <= DIRECTIONAL_WIND_VERSION, "Unrecognised chunk buffer version" ) )
        return xRecord.Fail();

    xRecord.Field( m_xDirection );
    if ( uVersion < DIRECTIONAL_WIND_VERSION_WITH_GUSTS )
    {
        // With equal strengths the gusts have no range to work on, and only the flutter moves the
        // wind.
        m_fMinStrength = m_fMaxStrength = m_fStrength;
        return;
    }
    xRecord.Field( m_uSpareWord, m_fGustiness );
    StrengthField( xRecord, m_fMinStrength );
    StrengthField( xRecord, m_fMaxStrength );
}

void Mireo_ServerEntity_DirectionalWindSource::Process()
{
    // An inactive source keeps its strength and phase, and does not become the level's source.
    if ( !m_bActive )
        return;

    // With several active, the last one processed counts. A volume overrides Process and so never
    // gets here.
    s_pxLevelsSource = this;
    const float fLowest = m_fMinStrength * GUST_LOWEST_SHARE;
    const float fMiddle = ( m_fMinStrength + m_fMaxStrength ) / 2;
    // Stronger wind runs through the tables faster. With strengths 10 and 20, the lowest is 5, and
    // a wind of 15 moves the phase by 0.5 a second. The least pace keeps it moving, at 0.25 a
    // second, when the wind is down at its lowest.
    m_fGustPhase += std::max( m_fStrength - fLowest, GUST_LEAST_PACE ) * GUST_PHASE_RATE * Mireo_Timers::GetGameFrameTime();

    const float fFlutter = std::sin( m_fGustPhase * GUST_FLUTTER_RATE ) * SampleGustTable( s_afGustFlutter, m_fGustPhase );
    const float fGust = SampleGustTable( s_afGustSpeeds, m_fGustPhase ) - GUST_USUAL_SPEED;
    // With strengths 10 and 20 the middle is 15. A table speed of 23 is 10 above the usual and
    // adds 10 * 10 * 0.07 = 7, which makes 22; a flutter of 8 swings that by up to 8 * 15 * 0.0375
    // = 4.5 either way. The limits below are then 5 and 30.
    const float fWind =
        fMiddle + fFlutter * fMiddle * GUST_FLUTTER_SHARE + fGust * ( m_fMaxStrength - m_fMinStrength ) * GUST_RANGE_SHARE;
    // Not std::clamp, which is undefined when its limits cross, as they do once the least strength
    // is over three times the greatest.
    m_fStrength = fWind < fLowest ? fLowest : std::min( fWind, m_fMaxStrength * GUST_HIGHEST_SHARE );
}

void Mireo_ServerEntity_DirectionalWindSource::Update()
{
    SendWindUpdate( *this, GetRecord() );
}

Mireo_Vector_3 Mireo_ServerEntity_DirectionalWindSource::GetDirectionalWind()
{
    // The point does not matter to a source that blows everywhere, so the origin will do.
    return s_pxLevelsSource ? s_pxLevelsSource->GetWind( {} ) : Mireo_Vector_3{};
}

// ---- In a box ----

Mireo_ServerEntity_DirectionalWindVolume::Mireo_ServerEntity_DirectionalWindVolume( uint32_t uGuid, bool bActive,
                                                                                    float fStrength )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_DirectionalWindSource( uGuid, bActive, fStrength )
{
    // Set after the directional constructor has put in its own, or updates would go out as that
    // kind.
    m_usClassification = MireoEntityClass_DirectionalWindVolume;
}

void Mireo_ServerEntity_DirectionalWindVolume::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_DirectionalWindSource::Fields( xRecord );
    if ( !MIREO_VERIFY( xRecord.Version( WIND_VOLUME_VERSION ) <= WIND_VOLUME_VERSION, "Unrecognised chunk buffer version" ) )
        return xRecord.Fail();
    // The box follows the whole directional part, here as in the message.
    xRecord.Field( m_xBox );
}

void Mireo_ServerEntity_DirectionalWindVolume::Update()
{
    SendWindUpdate( *this, Mireo_Message_WindVolume{ GetRecord(), m_xBox } );
}

Mireo_Vector_3 Mireo_ServerEntity_DirectionalWindVolume::GetWind( const Mireo_Vector_3& xPoint ) const
{
    // Asks the record that Update sends, so the box is tested in one place.
    return Mireo_Message_WindVolume{ GetRecord(), m_xBox }.GetWind( xPoint );
}

// ---- From a point ----

Mireo_ServerEntity_PointWindSource::Mireo_ServerEntity_PointWindSource( uint32_t uGuid, bool bActive, float fStrength )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_WindSource( bActive, fStrength )
{
    m_usClassification = MireoEntityClass_PointWindSource;
}

void Mireo_ServerEntity_PointWindSource::Update()
{
    SendWindUpdate( *this, GetRecord() );
}
