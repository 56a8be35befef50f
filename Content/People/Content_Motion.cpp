// A motion is sampled, and of each bone's samples those are kept without which it would stray visibly.
//
// A key word holds no turn between 0 and 5 degrees. So a sample is only kept if its word is nearer to the truth than playing
// through it would be; slight movements then glide between the turns that there are, and don't jump. And a bone is fitted within
// its parent as that will really be played, so that what the spine is off by doesn't reach the muzzle.

#include "People/Content_Motion.h"

#include "Animation/Mireo_Hierarchy_System.h"

#include <algorithm>

namespace Content_People
{
namespace
{
constexpr int STEPS = 40;
constexpr float TURN_TOLERANCE = Mireo_Maths::DegToRad( 0.4f ), PLACE_TOLERANCE = 0.001f;
constexpr float FLESH = 0.27f; // metres: no part of a person is further from every joint

using Track = std::array<Mireo_BonePose, STEPS + 1>;

// In tolerances.
float GetDifference( const Mireo_BonePose& xA, const Mireo_BonePose& xB )
{
    const Mireo_Quat xTurn = Mireo_Quat::MultiplyConjugate( xA.m_xRotation, xB.m_xRotation );
    return 2 * Mireo_Vector_3{ xTurn.x, xTurn.y, xTurn.z }.Magnitude() / TURN_TOLERANCE +
           ( xA.m_xPosition - xB.m_xPosition ).Magnitude() / PLACE_TOLERANCE;
}

class TrackFitter
{
public:
    explicit TrackFitter( const Track& axExact ) : m_axExact( axExact ), m_axStored( axExact )
    {
        for ( Mireo_BonePose& x : m_axStored )
            x.m_xRotation = Mireo_Hierarchy_System::UnpackKeyFrame( Mireo_Hierarchy_System::PackKeyFrame( x.m_xRotation ) );
        Keep( 0 );
        Fit( 0, STEPS );

        const auto IsInPlace = [&]( const Mireo_Vector_3& x ) {
            return x.IsWithinDistanceSquared( m_xKeys.Positions[0], PLACE_TOLERANCE * PLACE_TOLERANCE / 100 );
        };
        if ( std::ranges::all_of( m_xKeys.Positions, IsInPlace ) )
            m_xKeys.Positions.resize( 1 );
    }

    Mireo_BoneAnim m_xKeys;
    Track m_axPlayed;

private:
    void Keep( int iStep )
    {
        m_axPlayed[iStep] = m_axStored[iStep];
        m_xKeys.KeyFrames.push_back( { m_axExact[iStep].m_xRotation, float( iStep ) / STEPS } );
        m_xKeys.Positions.push_back( m_axExact[iStep].m_xPosition );
    }

    // The first is kept already.
    void Fit( int iFirst, int iLast )
    {
        int iWorst = iFirst;
        float fWorst = 1;
        for ( int i = iFirst + 1; i < iLast; ++i )
        {
            m_axPlayed[i] =
                Mireo_BonePose::Blend( m_axStored[iFirst], m_axStored[iLast], float( i - iFirst ) / float( iLast - iFirst ) );
            const float fGain = GetDifference( m_axPlayed[i], m_axExact[i] ) - GetDifference( m_axStored[i], m_axExact[i] );
            if ( fGain > fWorst )
            {
                fWorst = fGain;
                iWorst = i;
            }
        }
        if ( iWorst == iFirst )
            return Keep( iLast );
        Fit( iFirst, iWorst );
        Fit( iWorst, iLast );
    }

    const Track& m_axExact;
    Track m_axStored;
};

// Replaces the bone in every sample by where it will be when the keys are played.
Mireo_BoneAnim FitBone( int iBone, std::span<const Bones> axExact, std::span<Bones> axPlayed )
{
    const int iParent = GetParent( iBone );
    Track axInParent;
    for ( int i = 0; i <= STEPS; ++i )
    {
        axInParent[i] = axExact[i][iBone];
        if ( iBone != ROOT )
        {
            axInParent[i] = { ( axExact[i][iParent].Inverse() * axExact[i][iBone] ).m_xPosition,
                              axPlayed[i][iParent].m_xRotation.Conjugate() * axExact[i][iBone].m_xRotation };
        }
    }
    const TrackFitter xFitter( axInParent );
    for ( int i = 0; i <= STEPS; ++i )
        axPlayed[i][iBone] = iBone == ROOT ? xFitter.m_axPlayed[i] : axPlayed[i][iParent] * xFitter.m_axPlayed[i];
    return xFitter.m_xKeys;
}
}

Motion::Motion( float fSeconds, std::vector<KeyPose> axKeys )
    : Motion( fSeconds, [axKeys = std::move( axKeys )]( float fTime ) { return Sequence( axKeys, fTime ); } )
{
}

Motion Motion::Reversed() const
{
    Motion xReversed = *this;
    xReversed.m_fnPose = [fnPose = m_fnPose]( float fTime ) { return fnPose( 1 - fTime ); };
    for ( Mireo_AnimMarker& xMarker : xReversed.m_axMarkers )
        xMarker = { xMarker.m_uBits, 1 - xMarker.m_fEnd, 1 - xMarker.m_fStart };
    return xReversed;
}

Motion Motion::Heard( uint32_t uNoise, float fTime ) const
{
    Motion xHeard = *this;
    xHeard.m_axMarkers.push_back( { uNoise, fTime, fTime } );
    return xHeard;
}

Mireo_HierarchyAnim Record( const char* szName, const Motion& xMotion )
{
    std::vector<Bones> axExact;
    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    for ( int i = 0; i <= STEPS; ++i )
    {
        for ( const Mireo_BonePose& xBone : axExact.emplace_back( xMotion.m_fnPose( float( i ) / STEPS ).Solve() ) )
            xBox.AddPoint( xBone.m_xPosition );
    }
    xBox = xBox.Grown( FLESH );

    Mireo_HierarchyAnim xRecord( szName );
    xRecord.NumberOfBones = NUMBER_OF_BONES;
    xRecord.m_fDuration = xMotion.m_fSeconds;
    xRecord.m_fMovementSpeed = xMotion.m_fSpeed;
    xRecord.m_pxMarkers = xMotion.m_axMarkers;
    xRecord.SetBoundingBox( &xBox );

    std::vector<Bones> axPlayed = axExact;
    for ( int iBone = 0; iBone < NUMBER_OF_BONES; ++iBone )
        xRecord.BoneAnims.push_back( xMotion.m_uBones >> iBone & 1 ? FitBone( iBone, axExact, axPlayed ) : Mireo_BoneAnim() );
    xRecord.MakeCompressedKeyFrames();
    return xRecord;
}
}
