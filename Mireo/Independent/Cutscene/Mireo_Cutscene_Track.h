#pragma once

// One piece of an actor's path: points with times, a curve or straight lines between them, rests at the points, and a rotation at
// each. Times are those of the cutscene; before its first the actor waits at the first point, after its last at the last.
//
//     Mireo_Cutscene_Track xWalk;
//     xWalk.SetPoints( axPoints );                       // a second apart, without rests or turns
//     xWalk.m_afKeyTimes = { 5.0f, 6.5f, 8.0f };         // whatever is changed afterwards is taken up by UpdateLengths
//     xWalk.UpdateLengths();

#include "Core/Mireo_Maths.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

class Mireo_RecordCursor;

enum Mireo_Cutscene_TrackFlags : uint32_t
{
    MIREO_CUTSCENE_TRACK_BLEND = 0x1,         // after its end it moves over to where the next track starts
    MIREO_CUTSCENE_TRACK_ROTATION_KEYS = 0x2, // they alone say where the actor looks; else it looks where it goes
    MIREO_CUTSCENE_TRACK_ROLL = 0x4,          // they give the roll only
    MIREO_CUTSCENE_TRACK_PITCH = 0x8,         // it looks up and down where the path does
    MIREO_CUTSCENE_TRACK_LOOP = 0x10,
    MIREO_CUTSCENE_TRACK_CLOSED = 0x20, // a round path: its last point is its first, and the curve goes on smoothly there
};

enum Mireo_Cutscene_PointFlags : uint32_t
{
    MIREO_CUTSCENE_POINT_LINEAR = 0x1, // straight on to the next point
};

class Mireo_Cutscene_Track
{
public:
    void SetPoints( std::span<const Mireo_Vector_3> axPoints ); // at least one
    void UpdateLengths();

    // ---- Where an actor is, and looks, at a time of the cutscene

    Mireo_Vector_3 GetPositionBlended( float fTime, const Mireo_Cutscene_Track* pxNext ) const;
    Mireo_Matrix_3x3 GetOrientationBlended( float fTime, const Mireo_Cutscene_Track* pxNext ) const;
    Mireo_Matrix_3x3 GetOrientation( float fTime ) const;
    float GetSpeed( float fTime ) const;                                                         // metres a second
    Mireo_Vector_3 GetDirectionBlended( float fTime, const Mireo_Cutscene_Track* pxNext ) const; // for what is to lead the way

    // ---- For tools that edit a track point by point

    void CopyFrom( const Mireo_Cutscene_Track& xOther ); // all but its flags
    Mireo_Matrix_3x3 GetRotationKeyMatrix( int iPoint ) const;
    void SetRotationKeyMatrix( int iPoint, const Mireo_Matrix_3x3& xRotation );

    // The path as its keys lie: without rests and loops. The same number is the time of the rotation and the metres along the
    // path where the direction is taken.
    Mireo_Matrix_3x3 GetKeyRotationRaw( float fKeyTime ) const;
    Mireo_Matrix_3x3 GetOrientationRaw( float fKeyTime ) const;

    // ---- Questions

    int GetNumberOfPoints() const { return static_cast<int>( m_afKeyTimes.size() ); }
    std::span<const Mireo_Vector_3> GetPoints() const;
    float GetFirstKeyTime() const { return m_afKeyTimes.empty() ? 0.0f : m_afKeyTimes.front(); }
    float GetEndTime() const; // the last rest included

    // ---- Record

    bool HasHoldTimes() const { return !m_afHoldTimes.empty(); }
    // Points and hold times as the header says. A failed record leaves a track of no use.
    void Fields( Mireo_RecordCursor& xRecord, int iVersion, uint32_t uPoints, bool bHoldTimes );

    std::string m_xName;
    std::vector<float> m_afKeyTimes;  // seconds, never falling
    std::vector<float> m_afHoldTimes; // seconds of rest at each point; none at all, or one for each
    std::vector<uint32_t> m_auPointFlags;
    std::vector<Mireo_Quat> m_axRotationKeys;
    uint32_t m_uFlags = 0;

private:
    float GetLocalTime( float fTime ) const; // within its own times, looped if it loops
    int FindSegment( float fValue, const std::vector<float>& afAt ) const;
    float GetFraction( float fValue, int iSegment, const std::vector<float>& afAt, const std::vector<float>& afHolds ) const;

    Mireo_Vector_3 EvaluatePosition( float fValue, const std::vector<float>& afAt, const std::vector<float>& afHolds ) const;
    Mireo_Vector_3 EvaluateSegment( int iSegment, float fFraction ) const;
    Mireo_Vector_3 GetPosition( float fDistance ) const;
    Mireo_Vector_3 GetDirection( float fDistance ) const;
    float GetDistance( float fTime ) const;
    Mireo_Matrix_3x3 GetKeyRotation( float fTime ) const;
    Mireo_Matrix_3x3 EvaluateRotation( float fLocalTime, const std::vector<float>& afHolds ) const;
    Mireo_Matrix_3x3 MakeOrientation( Mireo_Vector_3 xDirection, const Mireo_Matrix_3x3& xKeyRotation ) const;

    float GetBlend( float fTime, const Mireo_Cutscene_Track* pxNext ) const;
    float GetSegmentLength( int iSegment ) const;
    void UpdateEndPoints();
    bool IsUsable() const;

    std::vector<Mireo_Vector_3> m_axPivots; // the points, between two that only bend the curve's ends; or a single point
    std::vector<float> m_afArcLengths;      // metres to each point; none for a single one
};
