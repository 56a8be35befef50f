/*
 * Turns a cutscene time into a place, rotation, speed or direction on a path. GetLocalTime loops
 * or clamps the time, FindSegment and GetFraction make it a segment and a share of it, and the
 * share picks a spot on a line or spline. The same two steps read the arc lengths too, which is
 * how directions are found by distance. Points, key times, point flags and rotation keys run in
 * parallel. Arc lengths and outer pivots are derived, so UpdateLengths must follow a change to
 * points, point flags or the closed flag.
 */
#include "Cutscene/Mireo_Cutscene_Track.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr int TRACK_CHORDS_PER_SEGMENT = 20;      // that its length is measured by
constexpr float TRACK_DIRECTION_REACH = 0.01f;    // metres to either side of where the path's direction is asked for
constexpr float TRACK_UNIT_KEY_TOLERANCE = 0.01f; // of a rotation's squared length, after which it is brought back to 1

// Chunk versions that brought a field.
constexpr int TRACK_VERSION_KEY_TIMES = 2;
constexpr int TRACK_VERSION_START_ORIENTATION = 3;
constexpr int TRACK_VERSION_POINT_FLAGS = 4;
constexpr int TRACK_VERSION_FLAGS = 5;
constexpr int TRACK_VERSION_ROTATION_KEYS = 6; // in place of the start orientation

const std::vector<float> TRACK_NO_HOLDS;

// Through the middle two of four points.
Mireo_Vector_3 Track_EvaluateSpline( const Mireo_Vector_3* pxPivots, float fU )
{
    const Mireo_Vector_3 &xP0 = pxPivots[0], &xP1 = pxPivots[1], &xP2 = pxPivots[2], &xP3 = pxPivots[3];
    // A Catmull-Rom curve: 0 gives xP1 and 1 gives xP2. Its slope at xP1 is half of xP2 - xP0 and
    // at xP2 half of xP3 - xP1, so neighbouring curves, which share these points, join without a
    // kink.
    return xP1 + 0.5f * ( fU * ( xP2 - xP0 ) + fU * fU * ( 2.0f * xP0 - 5.0f * xP1 + 4.0f * xP2 - xP3 ) +
                          fU * fU * fU * ( 3.0f * xP1 - xP0 - 3.0f * xP2 + xP3 ) );
}

Mireo_Matrix_3x3 Track_Turn( const Mireo_Matrix_3x3& xFrom, const Mireo_Matrix_3x3& xTo, float fShare )
{
    return Mireo_Quat::Slerp( Mireo_Quat::FromMatrix( xFrom ), Mireo_Quat::FromMatrix( xTo ), fShare ).ToMatrix();
}

void Track_MakeUnit( Mireo_Quat& xRotation )
{
    // A length of about 0.995 to 1.005 is left exactly as stored. A NaN fails this comparison and
    // so goes on to the check below.
    if ( std::abs( Mireo_Quat::DotProduct( xRotation, xRotation ) - 1.0f ) <= TRACK_UNIT_KEY_TOLERANCE )
        return;
    const float fLength = xRotation.Normalise();
    if ( fLength == 0.0f || !std::isfinite( fLength ) )
        xRotation = MIREO_IDENTITY_QUAT;
}
}

// ---- The path

void Mireo_Cutscene_Track::SetPoints( std::span<const Mireo_Vector_3> axPoints )
{
    if ( !MIREO_VERIFY( !axPoints.empty(), "numberOfPoints>=1" ) )
        return;

    m_axPivots.assign( axPoints.begin(), axPoints.end() );
    if ( axPoints.size() > 1 )
    {
        // Room for the two outer pivots, which UpdateEndPoints fills. From here on point i is
        // pivot i + 1, and segment i is shaped by pivots i to i + 3.
        m_axPivots.insert( m_axPivots.begin(), Mireo_Vector_3{} );
        m_axPivots.push_back( {} );
    }
    m_afKeyTimes.resize( axPoints.size() );
    for ( size_t uPoint = 0; uPoint < axPoints.size(); ++uPoint )
        m_afKeyTimes[uPoint] = static_cast<float>( uPoint );
    m_afHoldTimes.clear();
    m_auPointFlags.assign( axPoints.size(), 0 );
    m_axRotationKeys.assign( axPoints.size(), MIREO_IDENTITY_QUAT );
    UpdateLengths();
}

void Mireo_Cutscene_Track::UpdateEndPoints()
{
    const size_t uPoints = m_afKeyTimes.size();
    Mireo_Vector_3* const pxPivots = m_axPivots.data();
    if ( ( m_uFlags & MIREO_CUTSCENE_TRACK_CLOSED ) && uPoints > 2 )
    {
        // With the last point lying on the first, both ends get the same two neighbours, so the
        // slope is equal where the path closes.
        pxPivots[0] = pxPivots[uPoints - 1];
        pxPivots[uPoints + 1] = pxPivots[2];
    }
    else
    {
        // An open end is mirrored: points at 0 and 3 on an axis put the outer pivot at -3. With
        // only two points the spline becomes the straight line between them.
        pxPivots[0] = 2.0f * pxPivots[1] - pxPivots[2];
        pxPivots[uPoints + 1] = 2.0f * pxPivots[uPoints] - pxPivots[uPoints - 1];
    }
}

void Mireo_Cutscene_Track::UpdateLengths()
{
    if ( m_axPivots.size() <= 1 )
        return;

    // First, because the outer pivots bend the first and last segments and so change their
    // lengths.
    UpdateEndPoints();
    m_afArcLengths.assign( m_afKeyTimes.size(), 0.0f );
    // Running sums: segments of 3 and 4 metres give 0, 3 and 7.
    for ( size_t uPoint = 1; uPoint < m_afArcLengths.size(); ++uPoint )
        m_afArcLengths[uPoint] = m_afArcLengths[uPoint - 1] + GetSegmentLength( static_cast<int>( uPoint ) - 1 );
}

float Mireo_Cutscene_Track::GetSegmentLength( int iSegment ) const
{
    const Mireo_Vector_3* const pxPivots = &m_axPivots[iSegment];
    if ( m_auPointFlags[iSegment] & MIREO_CUTSCENE_POINT_LINEAR )
        return ( pxPivots[2] - pxPivots[1] ).Magnitude();

    // The curve is measured by straight chords, so the sum comes out a little short on a bend.
    float fLength = 0.0f;
    Mireo_Vector_3 xLast = pxPivots[1];
    for ( int iChord = 1; iChord <= TRACK_CHORDS_PER_SEGMENT; ++iChord )
    {
        const Mireo_Vector_3 xNext =
            Track_EvaluateSpline( pxPivots, static_cast<float>( iChord ) / static_cast<float>( TRACK_CHORDS_PER_SEGMENT ) );
        fLength += ( xNext - xLast ).Magnitude();
        xLast = xNext;
    }
    return fLength;
}

// ---- Places on it: by time, with rests, or by distance, without

// The first that ends there or later; one more than there are beyond the last.
int Mireo_Cutscene_Track::FindSegment( float fValue, const std::vector<float>& afAt ) const
{
    // Needs at least one entry. With times 5, 6.5 and 8, a value of 6.5 still belongs to segment
    // 0, 7 to segment 1, and 9 gives 2, which is no segment: callers clamp first or test for it.
    return static_cast<int>( std::find_if( afAt.begin() + 1, afAt.end(), [=]( float fEnd ) { return fValue <= fEnd; } ) -
                             ( afAt.begin() + 1 ) );
}

// 0 while it rests at the segment's first point.
float Mireo_Cutscene_Track::GetFraction( float fValue, int iSegment, const std::vector<float>& afAt,
                                         const std::vector<float>& afHolds ) const
{
    // The rest comes out of the segment's own time: keys at 5 and 6.5 with a rest of 0.5 leave 1
    // second of travel, so 6 gives 0.5. Where the rest fills the segment, or two keys share a
    // time, the result stays 0 and nothing is divided by zero.
    const float fStart = afAt[iSegment] + ( afHolds.empty() ? 0.0f : afHolds[iSegment] );
    const float fDuration = afAt[iSegment + 1] - fStart;
    return fDuration > 0.0f && fValue > fStart ? ( fValue - fStart ) / fDuration : 0.0f;
}

Mireo_Vector_3 Mireo_Cutscene_Track::EvaluateSegment( int iSegment, float fFraction ) const
{
    const Mireo_Vector_3* const pxPivots = &m_axPivots[iSegment];
    return m_auPointFlags[iSegment] & MIREO_CUTSCENE_POINT_LINEAR ? Mireo_Maths::Lerp( pxPivots[1], pxPivots[2], fFraction )
                                                                  : Track_EvaluateSpline( pxPivots, fFraction );
}

Mireo_Vector_3 Mireo_Cutscene_Track::EvaluatePosition( float fValue, const std::vector<float>& afAt,
                                                       const std::vector<float>& afHolds ) const
{
    if ( m_axPivots.size() == 1 )
        return m_axPivots.front();

    fValue = std::clamp( fValue, afAt.front(), afAt.back() );
    const int iSegment = FindSegment( fValue, afAt );
    return EvaluateSegment( iSegment, GetFraction( fValue, iSegment, afAt, afHolds ) );
}

Mireo_Vector_3 Mireo_Cutscene_Track::GetPosition( float fDistance ) const
{
    // The share of a segment's length serves as the spline's parameter, so distances within a bend
    // are approximate. GetDistance uses the same share, so a time turned into metres still leads
    // to its own spot on the curve.
    return EvaluatePosition( fDistance, m_afArcLengths, TRACK_NO_HOLDS );
}

float Mireo_Cutscene_Track::GetEndTime() const
{
    return m_afKeyTimes.empty() ? 0.0f : m_afKeyTimes.back() + ( HasHoldTimes() ? m_afHoldTimes.back() : 0.0f );
}

std::span<const Mireo_Vector_3> Mireo_Cutscene_Track::GetPoints() const
{
    return m_axPivots.size() <= 1 ? std::span( m_axPivots ) : std::span( m_axPivots ).subspan( 1, m_afKeyTimes.size() );
}

float Mireo_Cutscene_Track::GetLocalTime( float fTime ) const
{
    const float fStart = GetFirstKeyTime(), fEnd = GetEndTime(), fSpan = fEnd - fStart;
    // Only times past the end wrap; earlier ones wait at the start. For keys from 5 to 8 without a
    // last rest, 12.5 becomes 5 + fmod( 7.5, 3 ) = 6.5. A span of 0 would make fmod give NaN.
    if ( fTime > fEnd && ( m_uFlags & MIREO_CUTSCENE_TRACK_LOOP ) && fSpan > 0.0f )
        fTime = fStart + std::fmod( fTime - fStart, fSpan );
    return std::clamp( fTime, fStart, fEnd );
}

float Mireo_Cutscene_Track::GetDistance( float fTime ) const
{
    if ( m_axPivots.size() == 1 )
        return 0.0f;

    const float fLocal = GetLocalTime( fTime );
    // In the last rest FindSegment would give an index past the last segment.
    if ( fLocal >= m_afKeyTimes.back() )
        return m_afArcLengths.back();
    const int iSegment = FindSegment( fLocal, m_afKeyTimes );
    return Mireo_Maths::Lerp( m_afArcLengths[iSegment], m_afArcLengths[iSegment + 1],
                              GetFraction( fLocal, iSegment, m_afKeyTimes, m_afHoldTimes ) );
}

float Mireo_Cutscene_Track::GetSpeed( float fTime ) const
{
    if ( m_axPivots.size() == 1 )
        return 0.0f;

    const float fLocal = GetLocalTime( fTime );
    const int iSegment = FindSegment( fLocal, m_afKeyTimes );
    if ( iSegment == GetNumberOfPoints() - 1 )
        return 0.0f;

    const float fStart = m_afKeyTimes[iSegment] + ( HasHoldTimes() ? m_afHoldTimes[iSegment] : 0.0f );
    const float fDuration = m_afKeyTimes[iSegment + 1] - fStart;
    if ( fLocal < fStart || fDuration <= 0.0f )
        return 0.0f;
    // The average over the travel time alone: 6 metres between keys at 5 and 6.5 with a rest of
    // 0.5 are 6 metres a second.
    return ( m_afArcLengths[iSegment + 1] - m_afArcLengths[iSegment] ) / fDuration;
}

// ---- Directions

Mireo_Vector_3 Mireo_Cutscene_Track::GetDirection( float fDistance ) const
{
    if ( m_axPivots.size() == 1 )
        return m_axRotationKeys.front().ToMatrix().GetColumn( 2 );
    return ( GetPosition( fDistance + TRACK_DIRECTION_REACH ) - GetPosition( fDistance - TRACK_DIRECTION_REACH ) ).Normalised();
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::EvaluateRotation( float fLocalTime, const std::vector<float>& afHolds ) const
{
    const int iSegment = m_axPivots.size() == 1 ? 0 : FindSegment( fLocalTime, m_afKeyTimes );
    // True for a single point, and in the last rest, where no further key is left to turn to.
    if ( iSegment == GetNumberOfPoints() - 1 )
        return m_axRotationKeys.back().ToMatrix();
    return Mireo_Quat::Slerp( m_axRotationKeys[iSegment], m_axRotationKeys[iSegment + 1],
                              GetFraction( fLocalTime, iSegment, m_afKeyTimes, afHolds ) )
        .ToMatrix();
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetKeyRotation( float fTime ) const
{
    return EvaluateRotation( GetLocalTime( fTime ), m_afHoldTimes );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetKeyRotationRaw( float fKeyTime ) const
{
    return EvaluateRotation( std::clamp( fKeyTime, m_afKeyTimes.front(), m_afKeyTimes.back() ), TRACK_NO_HOLDS );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetOrientation( float fTime ) const
{
    return MakeOrientation( GetDirection( GetDistance( fTime ) ), GetKeyRotation( fTime ) );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetOrientationRaw( float fKeyTime ) const
{
    return MakeOrientation( GetDirection( fKeyTime ), GetKeyRotationRaw( fKeyTime ) );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::MakeOrientation( Mireo_Vector_3 xDirection, const Mireo_Matrix_3x3& xKeyRotation ) const
{
    // Comes first, so that rotation keys win over pitch and roll.
    if ( m_uFlags & MIREO_CUTSCENE_TRACK_ROTATION_KEYS )
        return xKeyRotation;

    if ( !( m_uFlags & MIREO_CUTSCENE_TRACK_PITCH ) )
    {
        xDirection = xDirection.Horizontal();
        // A path that goes straight up or down has no horizontal part, and MatrixFromDirection
        // would be given a zero vector.
        if ( xDirection.Normalise() == 0.0f )
            xDirection = { 1.0f, 0.0f, 0.0f };
    }

    const Mireo_Matrix_3x3 xAlongPath = Mireo_Platform_Maths::MatrixFromDirection( xDirection );
    if ( !( m_uFlags & MIREO_CUTSCENE_TRACK_ROLL ) )
        return xAlongPath;

    Mireo_Euler_3 xAngles = Mireo_Euler_3::FromMatrix( xAlongPath );
    xAngles.z = Mireo_Euler_3::FromMatrix( xKeyRotation ).z;
    return xAngles.ToMatrix();
}

// ---- With the next track

// How far it has gone over to the next track's start, 0 to 1.
float Mireo_Cutscene_Track::GetBlend( float fTime, const Mireo_Cutscene_Track* pxNext ) const
{
    const float fEnd = GetEndTime();
    // An end at 8 and a next start at 10 give 0.5 at 9 and 1 from 10 on. If the next track starts
    // no later than this one ends, there is no gap to divide by and the blend stays 0.
    if ( !( m_uFlags & MIREO_CUTSCENE_TRACK_BLEND ) || !pxNext || fTime <= fEnd || fEnd >= pxNext->GetFirstKeyTime() )
        return 0.0f;
    return std::min( ( fTime - fEnd ) / ( pxNext->GetFirstKeyTime() - fEnd ), 1.0f );
}

Mireo_Vector_3 Mireo_Cutscene_Track::GetPositionBlended( float fTime, const Mireo_Cutscene_Track* pxNext ) const
{
    // The track's own place still loops or waits at the end while the blend grows, as GetBlend
    // works with the time as given.
    const Mireo_Vector_3 xOwn = EvaluatePosition( GetLocalTime( fTime ), m_afKeyTimes, m_afHoldTimes );
    const float fBlend = GetBlend( fTime, pxNext );
    // Asked at its first key time and without a track after it, the next one gives its first point
    // and the recursion ends there.
    return fBlend == 0.0f ? xOwn
                          : Mireo_Maths::Lerp( xOwn, pxNext->GetPositionBlended( pxNext->GetFirstKeyTime(), nullptr ), fBlend );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetOrientationBlended( float fTime, const Mireo_Cutscene_Track* pxNext ) const
{
    const Mireo_Matrix_3x3 xOwn = GetOrientation( fTime );
    const float fBlend = GetBlend( fTime, pxNext );
    return fBlend == 0.0f ? xOwn : Track_Turn( xOwn, pxNext->GetOrientation( pxNext->GetFirstKeyTime() ), fBlend );
}

Mireo_Vector_3 Mireo_Cutscene_Track::GetDirectionBlended( float fTime, const Mireo_Cutscene_Track* pxNext ) const
{
    const Mireo_Vector_3 xOwn = GetDirection( GetDistance( fTime ) );
    const float fBlend = GetBlend( fTime, pxNext );
    const Mireo_Vector_3 xNext = fBlend == 0.0f ? xOwn : pxNext->GetDirection( pxNext->GetDistance( pxNext->GetFirstKeyTime() ) );
    // Holds when there is no blend as well. Otherwise the turn goes through rotations, because a
    // plain mix of opposite directions would pass through zero length.
    if ( xNext == xOwn )
        return xOwn;
    return Track_Turn( Mireo_Platform_Maths::MatrixFromDirection( xOwn ), Mireo_Platform_Maths::MatrixFromDirection( xNext ),
                       fBlend )
        .GetColumn( 2 );
}

// ---- For tools

void Mireo_Cutscene_Track::CopyFrom( const Mireo_Cutscene_Track& xOther )
{
    const uint32_t uOwnFlags = m_uFlags;
    *this = xOther;
    m_uFlags = uOwnFlags;
    UpdateLengths(); // the ends of a closed path bend otherwise
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetRotationKeyMatrix( int iPoint ) const
{
    return MIREO_VERIFY( iPoint >= 0 && iPoint < GetNumberOfPoints(), "Track point index out of range" )
               ? m_axRotationKeys[iPoint].ToMatrix()
               : MIREO_IDENTITY_3X3;
}

void Mireo_Cutscene_Track::SetRotationKeyMatrix( int iPoint, const Mireo_Matrix_3x3& xRotation )
{
    if ( MIREO_VERIFY( iPoint >= 0 && iPoint < GetNumberOfPoints(), "Track point index out of range" ) )
        m_axRotationKeys[iPoint] = Mireo_Quat::FromMatrix( xRotation );
}

// ---- Record

void Mireo_Cutscene_Track::Fields( Mireo_RecordCursor& xRecord, int iVersion, uint32_t uPoints, bool bHoldTimes )
{
    xRecord.Text( m_xName );
    if ( xRecord.IsReading() )
    {
        const std::vector<Mireo_Vector_3> axPoints = xRecord.ReadArray<Mireo_Vector_3>( uPoints );
        if ( axPoints.empty() )
            return xRecord.Fail();
        // Also sets what older versions lack: keys a second apart, no rests, no point flags and
        // identity rotations. The fields read below replace these.
        SetPoints( axPoints );
    }
    else
    {
        xRecord.WriteArray( GetPoints() );
    }

    if ( iVersion >= TRACK_VERSION_KEY_TIMES )
        xRecord.Array( m_afKeyTimes, uPoints );
    // These versions hold one matrix for the whole track, and it goes to the first point; the
    // others keep their identity.
    if ( iVersion >= TRACK_VERSION_START_ORIENTATION && iVersion < TRACK_VERSION_ROTATION_KEYS )
        m_axRotationKeys.front() = Mireo_Quat::FromMatrix( xRecord.Read<Mireo_Matrix_3x3>() );
    if ( iVersion >= TRACK_VERSION_POINT_FLAGS )
    {
        xRecord.Array( m_auPointFlags, uPoints );
        if ( bHoldTimes )
            xRecord.Array( m_afHoldTimes, uPoints );
    }
    if ( iVersion >= TRACK_VERSION_FLAGS )
        xRecord.Field( m_uFlags );
    if ( iVersion >= TRACK_VERSION_ROTATION_KEYS )
        xRecord.Array( m_axRotationKeys, uPoints );

    if ( !xRecord.IsReading() || xRecord.HasFailed() )
        return;
    std::ranges::for_each( m_axRotationKeys, Track_MakeUnit );
    // Again after SetPoints, since point flags and the closed flag can have been read meanwhile,
    // and before IsUsable, which looks at the lengths.
    UpdateLengths();
    if ( !IsUsable() )
        xRecord.Fail();
}

bool Mireo_Cutscene_Track::IsUsable() const
{
    // Equal neighbouring times pass, as GetFraction copes with them. The lengths are running sums,
    // so an infinite or NaN coordinate in one segment shows in the last sum.
    return std::ranges::is_sorted( m_afKeyTimes ) && std::ranges::none_of( m_afHoldTimes, []( float f ) { return f < 0.0f; } ) &&
           ( m_afArcLengths.empty() || std::isfinite( m_afArcLengths.back() ) );
}
