/*
 * Packs the exact keys of an animation into compact arrays that its tracks share. CountBoneAnims
 * checks the tracks and adds up their sizes before anything is changed; PackBoneAnims then writes
 * keys, times and offsets one track after the other and notes where each begins.
 * MakeCompressedKeyFrames sizes the arrays between these two steps, while
 * RemakeCompressedKeyFrames insists that the sizes still match and writes over the old contents.
 */
#include "Animation/Mireo_HierarchyAnim.h"

#include "Animation/Mireo_Hierarchy_System.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_RecordCursor.h"

#include <algorithm>

// Meant for a bone without keys or positions. With bSinglePosition one offset serves all the keys.
void Mireo_BoneAnim::Allocate( int iNumberOfKeyFrames, bool bSinglePosition )
{
    MIREO_ASSERT( KeyFrames.empty() && Positions.empty(), "Already initialised" );
    KeyFrames.assign( iNumberOfKeyFrames, {} );
    Positions.assign( bSinglePosition ? 1 : iNumberOfKeyFrames, {} );
}

void Mireo_AnimMarker::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uBits, m_fStart, m_fEnd );
}

void Mireo_AnimSoundEvent::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fTime, m_iKey );
}

Mireo_HierarchyAnim::Mireo_HierarchyAnim( const char* szName )
{
    SetName( szName );
}

// Change the name through here, or the hash no longer belongs to it.
void Mireo_HierarchyAnim::SetName( const char* szName )
{
    m_uNameHash = Mireo_CalculateHashID( szName );
    m_xName = szName;
}

// Without a box the radius is 0, so the two always change together.
void Mireo_HierarchyAnim::SetBoundingBox( const Mireo_AABB* pxBox )
{
    m_fRadius = pxBox ? pxBox->GetSize().Magnitude() / 2 : 0;
    m_pxBoundingBox = pxBox ? std::optional( *pxBox ) : std::nullopt;
}

bool Mireo_HierarchyAnim::MakeCompressedKeyFrames()
{
    // A record that is already packed goes through RemakeCompressedKeyFrames instead.
    MIREO_ASSERT( !HasCompressedKeyFrames(), "already has compressed keyframes - will cause memory leak" );
    const std::optional<Totals> xTotals = CountBoneAnims();
    if ( !xTotals )
        return false;

    m_puKeyFrames.resize( xTotals->m_uKeys );
    m_puKeyTimes.resize( xTotals->m_uKeys );
    m_pxBoneOffsets.resize( xTotals->m_uOffsets );
    PackBoneAnims();
    return true;
}

bool Mireo_HierarchyAnim::RemakeCompressedKeyFrames()
{
    if ( !MIREO_VERIFY( HasCompressedKeyFrames(), "Should have called MakeCompressedKeyFrames before this" ) )
        return false;

    const std::optional<Totals> xTotals = CountBoneAnims();
    // Equal totals are enough: keys may have moved from one track to another, since the start of
    // each track is worked out again.
    if ( !xTotals ||
         !MIREO_VERIFY( xTotals->m_uKeys == m_puKeyFrames.size(),
                        "Error - RemakeCompressedKeyFrames only works if the number of key frames hasn't changed" ) ||
         !MIREO_VERIFY( xTotals->m_uOffsets == m_pxBoneOffsets.size(),
                        "Error - RemakeCompressedKeyFrames only works if the number of bone offsets hasn't changed" ) )
        return false;

    PackBoneAnims();
    return true;
}

// Nothing when the tracks are incomplete, or more than 16-bit indices reach.
std::optional<Mireo_HierarchyAnim::Totals> Mireo_HierarchyAnim::CountBoneAnims() const
{
    // The root offset track counts as well: 20 bones with one need 21 entries in BoneAnims.
    if ( !MIREO_VERIFY( std::ssize( BoneAnims ) == GetNumberOfTracks(), "Anim %s needs keys for each of its tracks.",
                        GetName() ) )
        return std::nullopt;

    Totals xTotals;
    for ( const Mireo_BoneAnim& xBone : BoneAnims )
    {
        const size_t uKeys = xBone.KeyFrames.size();
        const size_t uOffsets = xBone.Positions.size();
        // A bone without keys takes no space, and its positions aren't looked at.
        if ( uKeys == 0 )
            continue;
        // The totals so far are where this track would begin, and that start is what must fit 16
        // bits, not the sum. Tracks of 40000 and 30000 keys pass, the second starting at 40000; a
        // third with keys would start at 70000 and is refused.
        if ( !MIREO_VERIFY( uKeys <= UINT16_MAX, "too many keyframes" ) ||
             !MIREO_VERIFY( xTotals.m_uKeys <= UINT16_MAX && xTotals.m_uOffsets <= UINT16_MAX, "too many anim frames" ) ||
             !MIREO_VERIFY( uOffsets == 1 || uOffsets == uKeys, "Anim %s needs one position, or one for each key.", GetName() ) )
            return std::nullopt;

        xTotals.m_uKeys += uKeys;
        xTotals.m_uOffsets += uOffsets;
    }
    return xTotals;
}

// The arrays must already have the sizes from CountBoneAnims, and tracks without keys must be
// skipped in both, or the writes run past the end.
void Mireo_HierarchyAnim::PackBoneAnims()
{
    m_pxCompressedBoneAnims.assign( BoneAnims.size(), {} );

    size_t uKey = 0;
    size_t uOffset = 0;
    for ( size_t uTrack = 0; uTrack < BoneAnims.size(); ++uTrack )
    {
        const Mireo_BoneAnim& xBone = BoneAnims[uTrack];
        if ( xBone.KeyFrames.empty() )
            continue;

        // If track 0 has 3 keys with one position and track 1 has 2 keys with 2 positions, their
        // entries are 3, 0, 1, 0 and 2, 3, 2, 1.
        m_pxCompressedBoneAnims[uTrack] = { static_cast<uint16_t>( xBone.KeyFrames.size() ), static_cast<uint16_t>( uKey ),
                                            static_cast<uint16_t>( xBone.Positions.size() ), static_cast<uint16_t>( uOffset ) };
        for ( const Mireo_BoneKeyFrame& xKey : xBone.KeyFrames )
        {
            m_puKeyFrames[uKey] = Mireo_Hierarchy_System::PackKeyFrame( xKey.m_xRotation );
            // Clamping keeps the product within 16 bits. The cast rounds down: 0.5 becomes 32767
            // and 1 becomes 65535.
            m_puKeyTimes[uKey++] = static_cast<uint16_t>( std::clamp( xKey.m_fTime, 0.0f, 1.0f ) * KEY_TIME_STEPS );
        }
        for ( const Mireo_Vector_3& xPosition : xBone.Positions )
            m_pxBoneOffsets[uOffset++] = xPosition;
    }
}
