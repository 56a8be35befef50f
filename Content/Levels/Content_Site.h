#pragma once

// A place in a scene, and the tools to build there. A site has axes of its own: x to the right, y UP, z away from somebody who
// stands in front of it. Lengths are metres; turns are degrees, clockwise as seen from above.

#include "Levels/Content_Scene.h"

enum Content_Sides : unsigned
{
    CONTENT_FRONT = 1,
    CONTENT_RIGHT = 2,
    CONTENT_BACK = 4,
    CONTENT_LEFT = 8,
    CONTENT_TOP = 16,
    CONTENT_BOTTOM = 32,

    CONTENT_AROUND = CONTENT_FRONT | CONTENT_RIGHT | CONTENT_BACK | CONTENT_LEFT,
    CONTENT_STANDING = CONTENT_AROUND | CONTENT_TOP,
    CONTENT_ALL_SIDES = CONTENT_STANDING | CONTENT_BOTTOM,
    CONTENT_ON_WALL = CONTENT_ALL_SIDES & ~CONTENT_BACK,
};

class Content_Random;

class Content_Site
{
public:
    using Outline = std::initializer_list<Mireo_Vector_2>; // radius and height, from the bottom up

    Content_Site( Content_Scene& xScene, const Mireo_Vector_3& xWorldOrigin ) : m_pxScene( &xScene ), m_xOrigin( xWorldOrigin ) {}

    [[nodiscard]] Content_Site At( const Mireo_Vector_3& xOrigin, float fTurn = 0 ) const;
    [[nodiscard]] Content_Site Turned( float fTurn ) const { return At( {}, fTurn ); }
    Mireo_Vector_3 ToWorld( const Mireo_Vector_3& xPoint ) const { return m_xOrigin + DirectionToWorld( xPoint ); }
    Mireo_Vector_3 DirectionToWorld( const Mireo_Vector_3& xDirection ) const;
    Content_Random GetChance() const; // of this place: the same whatever else stands in the level

    // Upright, facing the front.
    static Content_Corners GetCorners( const Content_Rectangle& xArea, float fZ );

    // The grain of wood runs across the first edge; but along it where that is the long side of a single board.
    void AddFace( const Content_Finish& xFinish, const Content_Corners& axCorners ) const;
    void AddPicture( const Content_Finish& xFinish, const Content_Corners& axCorners, const Content_Picture& xPicture ) const;
    void AddWall( const Content_Finish& xFinish, const Content_Rectangle& xArea, float fZ,
                  std::span<const Content_Rectangle> axHoles = {} ) const;

    // A block is a box out of true; its corners are numbered as those of a Mireo_AABB.
    void AddBlock( const Content_Finish& xFinish, const std::array<Mireo_Vector_3, 8>& axCorners, unsigned uSides ) const;
    void AddBox( const Content_Finish& xFinish, const Mireo_AABB& xBox, unsigned uSides = CONTENT_STANDING ) const;
    void AddBeam( const Content_Finish& xFinish, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fWidth,
                  float fDepth, unsigned uSides = CONTENT_AROUND ) const; // its top and bottom are its ends

    // A thin beam for half the cost: it is lit as if it were round. The end that it rises to may be pointed; else both are open.
    void AddPole( const Content_Finish& xFinish, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fWidth, int iSides,
                  bool bPointed = false ) const;

    // Turned about the y axis: smooth, with a picture wrapped round it if one is given; or of flat faces, one of them in front.
    void AddRound( const Content_Finish& xFinish, Outline axOutline, int iSides,
                   const Content_Picture* pxPicture = nullptr ) const;
    void AddFaceted( const Content_Finish& xFinish, Outline axOutline, int iSides,
                     const Content_Picture* pxPicture = nullptr ) const;
    Content_Mesh MakeRound( Content_Surface eSurface, Outline axOutline, int iSides,
                            const Content_Picture* pxPicture = nullptr ) const;

    void AddSolid( Content_Surface eSurface, const Content_Corners& axCorners, uint16_t usFlags = 0 ) const; // unseen
    void AddLamp( const Mireo_Vector_3& xPosition, float fRange, const std::optional<Mireo_AABB>& xRoom = {} ) const;
    void AddVault( const Mireo_AABB& xBelow ) const; // out of doors: no rain falls below it

    Content_Scene& GetScene() const { return *m_pxScene; }

private:
    Mireo_AABB BoxToWorld( const Mireo_AABB& xBox ) const; // around it
    Content_Corners CornersToWorld( const Content_Corners& axCorners ) const;
    Content_Panel MakePanel( const Content_Finish& xFinish, const Content_Corners& axCorners ) const;

    Content_Scene* m_pxScene;
    Mireo_Vector_3 m_xOrigin;
    float m_fHeading = 0;
    Mireo_Vector_2 m_xAhead = { 0, 1 }; // x and z of the world
};
