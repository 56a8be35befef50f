#pragma once

// Finds the wall next to a point from a fan of horizontal rays against the level, for hugging it.

#include "Core/Mireo_Maths.h"
#include "Entity/Player/Tovak_Player_Types.h"

#include <optional>

struct Tovak_WallSegment
{
    Mireo_Vector_3 m_xStart = {};
    Mireo_Vector_3 m_xEnd = {};
    float m_fDistance = 0.0f; // from the point to its line
};

class Tovak_WallRecognition
{
public:
    static constexpr int MAX_RAYS = 16;
    static constexpr float REACH_HEIGHT = 1.2f; // above his feet: a lower wall is none to hug
    static constexpr float REACH = 0.7f;
    static constexpr float MOVING_SPEED = 0.1f; // metres a second

    // The nearest straight stretch that at least two neighbouring rays hit.
    static std::optional<Tovak_WallSegment> RecogniseWall( const Mireo_Vector_3& xPoint, uint32_t uIgnore, float fRayLength,
                                                           int iRays );

    // 0 with his back to the wall, negative with the wall on his left, pi facing it.
    static float GetWallAngle( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xForward, const Tovak_WallSegment& xWall );

    // How one stands at a wall at that angle; none when he faces it.
    static TovakWallHug GetStandingHug( float fWallAngle );
    static TovakWallHug GetStandingHug( TovakWallHug eHug );

    // The same hug for one who goes that way with that orientation.
    static TovakWallHug GetMovingHug( TovakWallHug eHug, const Mireo_Vector_3& xVelocity, const Mireo_Matrix_3x3& xOrientation );
    static TovakWallHug GetReversedHug( TovakWallHug eMovingHug );
};
