#pragma once

// An animation record: rotation keys and offsets for each bone of a skeleton, with markers and sound events. It fits every skin
// with as many bones. Times within it run from 0 to 1, whatever its duration. A record that is played must outlive its slot;
// those of Mireo_Animation_System live until the next reset.
//
// To build one in code: set NumberOfBones and m_fDuration, fill BoneAnims, call MakeCompressedKeyFrames.

#include "Core/Mireo_CharString.h"
#include "Core/Mireo_Maths.h"

#include <optional>
#include <vector>

class Mireo_RecordCursor;

struct Mireo_BoneKeyFrame
{
    Mireo_Quat m_xRotation = MIREO_IDENTITY_QUAT; // within the parent bone
    float m_fTime = 0;
};

// The exact keys of one bone, by ascending time. Without keys the animation leaves the bone alone.
struct Mireo_BoneAnim
{
    void Allocate( int iNumberOfKeyFrames, bool bSinglePosition ); // unturned keys at time 0, positions at the origin

    std::vector<Mireo_BoneKeyFrame> KeyFrames;
    std::vector<Mireo_Vector_3> Positions; // one, or one for each key
};

// Where a bone's keys and offsets lie in the record's arrays. All zero for a bone that is left alone.
struct Mireo_CompressedBoneAnim
{
    uint16_t m_uNumberOfKeyFrames = 0;
    uint16_t m_uFirstKeyFrameIndex = 0;
    uint16_t m_uNumberOfBoneOffsets = 0; // 1, or the number of keys
    uint16_t m_uFirstBoneOffsetIndex = 0;
};

// Bits that the game reads: once when a point is passed (start = end), or all the while within a range.
struct Mireo_AnimMarker
{
    uint32_t m_uBits = 0;
    float m_fStart = 0;
    float m_fEnd = 0;

    void Fields( Mireo_RecordCursor& xRecord );
};

struct Mireo_AnimSoundEvent
{
    float m_fTime = 0;
    int m_iKey = 0; // into the sounds of the skin that plays it

    void Fields( Mireo_RecordCursor& xRecord );
};

class Mireo_HierarchyAnim
{
public:
    static constexpr float KEY_TIME_STEPS = 65535;

    explicit Mireo_HierarchyAnim( const char* szName = "" );

    void SetName( const char* szName );
    void SetBoundingBox( const Mireo_AABB* pxBox ); // copied; null for none

    // Both pack BoneAnims; false, with a report and nothing changed, if those don't fit. The second allocates nothing, and so
    // needs as many keys and offsets as before.
    bool MakeCompressedKeyFrames();
    bool RemakeCompressedKeyFrames();

    const char* GetName() const { return m_xName.GetString(); }
    bool HasCompressedKeyFrames() const { return !m_puKeyFrames.empty(); }
    int GetNumberOfTracks() const { return NumberOfBones + m_bHasRootOffsetBone; }

    Mireo_CharString m_xName;
    uint32_t m_uNameHash = 0;
    int NumberOfBones = 1;
    float m_fDuration = 0;             // seconds, at normal speed
    float m_fMovementSpeed = 0;        // metres a second along z at which the feet don't slide
    float m_fLoopStart = 0;            // where a loop goes on after the end
    bool m_bAdditive = false;          // added to the pose, at full strength, in place of being blended into it
    bool m_bHasRootOffsetBone = false; // a track behind those of the bones, whose offsets move the whole model

    std::vector<Mireo_BoneAnim> BoneAnims; // one for each track, in a record built in code; else empty
    std::vector<float> m_pxBoneLengths;    // of the skeleton it was made on, to fit offsets to another; or empty
    std::vector<Mireo_AnimMarker> m_pxMarkers;
    std::vector<Mireo_AnimSoundEvent> m_pxSoundEvents;

    std::vector<Mireo_CompressedBoneAnim> m_pxCompressedBoneAnims; // one for each track
    std::vector<uint32_t> m_puKeyFrames;                           // see Mireo_Hierarchy_System::PackKeyFrame
    std::vector<uint16_t> m_puKeyTimes;                            // one for each key, in KEY_TIME_STEPS
    std::vector<Mireo_Vector_3> m_pxBoneOffsets;

    std::optional<Mireo_AABB> m_pxBoundingBox; // holds the model throughout
    float m_fRadius = 0;                       // half its diagonal

private:
    struct Totals
    {
        size_t m_uKeys = 0;
        size_t m_uOffsets = 0;
    };
    std::optional<Totals> CountBoneAnims() const;
    void PackBoneAnims();
};
