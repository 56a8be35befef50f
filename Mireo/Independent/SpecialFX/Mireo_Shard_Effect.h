#pragma once

// The shards of one pane. Each is three points that its edges hold together: they fly, bounce off the level and come to rest,
// and all fade out together.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <array>
#include <span>

struct Mireo_Shard
{
    struct Corner
    {
        Mireo_Vector_3 m_xPosition;
        Mireo_Vector_3 m_xVelocity;
        Mireo_Vector_2 m_xTextureCoordinates;
        float m_fEdgeLength; // to the next corner
    };

    void Move( float fSeconds );

    std::array<Corner, 3> m_axCorners = {};
    float m_fLife = 5.0f;  // seconds
    float m_fDelay = 0.0f; // until it moves; once it lies still, all its life

private:
    void KeepShape( float fSeconds );
    void ShareVelocities();
};

class Mireo_Shard_Effect
{
public:
    static constexpr size_t MAX_SHARDS_PER_EFFECT = 64;

    // It copies the shards, and measures their edges.
    void Initialise( std::span<const Mireo_Shard> axShards, float fFadeTime, uint32_t uColour, int iTextureID );

    void Update();
    void Render() const;

    bool IsReadyToBeDestroyed() const { return m_uNumberOfActiveShards == 0; }
    std::span<const Mireo_Shard> GetShards() const { return std::span( m_axShards ).first( m_uNumberOfActiveShards ); }

private:
    void MeasureBox();

    std::array<Mireo_Shard, MAX_SHARDS_PER_EFFECT> m_axShards;
    size_t m_uNumberOfActiveShards = 0;
    Mireo_AABB m_xBox = MIREO_EMPTY_AABB;
    float m_fFadeTime = 0.0f;
    float m_fUnspentTime = 0.0f;
    uint32_t m_uColour = 0;
    int m_iTextureID = MIREO_TEXTURE_NONE;
};
