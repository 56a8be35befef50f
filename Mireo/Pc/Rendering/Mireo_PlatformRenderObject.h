#pragma once

// The meshes of shapes, found by the shape's hash id, and their drawing. The table is emptied between levels; a mesh that is
// there already, or for which there is no room, is reported and left out.

#include "Rendering/Mireo_StripBuffers.h"

class Mireo_Shape;
class Mireo_ShapeInstance;

struct Mireo_ObjectStrip
{
    static constexpr uint32_t VERTEX_SIZE = 32; // position, normal, texture coordinates

    bool IsDrawable() const { return m_xBuffers.IsDrawable() && m_xStrip.m_uNumberOfTriangles > 0; }

    Mireo_StripBuffers m_xBuffers;
    Mireo_PartStrip m_xStrip;
    float m_fSwitchDistance = 0.0f; // from which it stands in for the level of detail above it
    const Mireo_ObjectStrip* m_pxNextLowerStrip = nullptr;
};

class Mireo_PlatformRenderObject
{
public:
    static constexpr int MAX_STRIPS = 256;

    static void Initialise();
    static void Shutdown();

    // From a resource. Its lower level of detail must have been loaded before it.
    static void LoadStrip( Mireo_RecordCursor& xRecord, bool bHasLevelsOfDetail );
    static Mireo_ObjectStrip* CreateStrip( uint32_t uHashID );

    static const Mireo_ObjectStrip* FindStrip( uint32_t uHashID ); // reported when there is none
    static int GetMaterial( const Mireo_Shape& xShape );           // MIREO_MATERIAL_NONE then

    // For the current camera; zooming in brings things nearer.
    static const Mireo_ObjectStrip& ChooseLevelOfDetail( const Mireo_ObjectStrip& xTopStrip, const Mireo_Vector_3& xPosition );

    // In the current camera, which is set up. The colour word holds the opacity and the ambient light.
    static void DrawObject( const Mireo_Shape& xShape, Mireo_ShapeInstance& xInstance, uint32_t uColour );
    static void DrawShadow( const Mireo_ObjectStrip& xStrip, const Mireo_Vector_3& xShadowPoint,
                            const Mireo_Matrix_3x3& xOrientation );

    static void WarmUp(); // draws every strip in every way that it can be drawn
};
