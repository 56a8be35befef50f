/*
 * Brings up the static drawing systems for one test and closes them after it. Tests write chunks
 * in memory and pass them to LoadChunks, so textures and walls enter by way of the loaders, while
 * modules are built directly. DrawLevel works out which modules each camera sees and draws them
 * with whatever the test adds; At then finds the pixel where a point of the world ended up. At
 * also changes the current camera, which matters to a test that sets up cameras afterwards.
 */
#pragma once

// A small level with a camera at the origin, looking along +z, and the means to put geometry before it.

#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_ResourceFile.h"
#include "ChunkSystem/Mireo_Platform_Chunk_ResourceFile.h"
#include "Light/Mireo_Lighting_System.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Mireo_SpecialFX_Manager.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"
#include "Support/Test_World.h"

inline constexpr uint32_t TEST_BLACK = 0xFF000000;

class Test_Stage : public Test_Render, public Test_DrawingSystems, public Test_World
{
protected:
    Test_Stage() : Test_Render( 160, 120 )
    {
        Mireo_Lighting_System::Initialise();
        Mireo_SpecialFX_Manager::Initialise();
        // AddMaterial creates materials by their index in the file, so the table that converts
        // these indices gets its size first.
        Mireo_Material_System::SetConversionArraySize( MIREO_MAX_NO_OF_MATERIALS );
        UseCameras( 1 );
    }
    ~Test_Stage() override
    {
        // The number of cameras is static, so a test that used two must not leave them to the next
        // one.
        UseCameras( 1 );
        Mireo_Shape_System::Shutdown();
        Mireo_SpecialFX_Manager::Shutdown();
        Mireo_Lighting_System::Shutdown();
    }

    // All look the same way; two share the screen, one above the other.
    static void UseCameras( int iNumber )
    {
        Mireo_Camera::SetNumberOfCameras( iNumber );
        // Counts down so that camera 0 is the current one at the end.
        for ( int iCamera = iNumber - 1; iCamera >= 0; --iCamera )
        {
            Mireo_Camera::SetCurrentCamera( iCamera );
            Mireo_Camera::GetCurrentCamera() = {};
            // With two cameras each view has half the height, and camera 1 starts at 0.5. Each is
            // then twice as wide for its height, which the 2 passed with the field of view makes
            // up for.
            Mireo_Camera::SetViewport( 1, 1.0f / iNumber, 0, static_cast<float>( iCamera ) / iNumber );
            Mireo_Camera::SetFieldOfView( Mireo_Maths::Deg90, static_cast<float>( iNumber ) );
        }
    }

    // Gives its index in the file's list. Its texture is one row of texels.
    int AddMaterial( const std::vector<uint32_t>& auTexels, uint32_t uFlags = 0 )
    {
        *Mireo_Material_System::GetMaterial( Mireo_Material_System::CreateMaterialForOriginalIndex(
            m_iMaterials ) ) = { Test_AddTexture( static_cast<int>( auTexels.size() ), auTexels ), uFlags };
        // The count goes on across the files of one test, so the first material of a second file
        // is not 0 again.
        return m_iMaterials++;
    }

    // As a resource, under its full name.
    void LoadTexture( const char* szName, const std::vector<uint32_t>& auTexels, int iWidth = 1 ) const
    {
        const std::vector<uint8_t> aucPicture = Test_MakePictureFile( iWidth, auTexels );
        Mireo_ChunkWriter xFile;
        // The size has to be that of the picture, as a texture resource of size 0 is reported and
        // skipped.
        xFile.Begin( "RSCF", 0, 0, { +MireoResource_Texture, 0, aucPicture.size() } ).String( szName ).Bytes( aucPicture );
        LoadChunks( xFile.End().Finish() );
    }

    static Mireo_ChunkWriter& BeginGeometry( Mireo_ChunkWriter& xFile, Mireo_PlatformResourceType eType )
    {
        // Leaves the chunk open: the caller adds the content and ends it.
        return xFile.Begin( "RSCF", 1, 0, { +MireoResource_Platform, +eType, 0 } ).String( "geometry" );
    }

    static Mireo_Photon& AddLamp( const Mireo_Vector_3& xPosition, float fRange, const Mireo_Vector_3& xColour )
    {
        Mireo_Photon& xLamp = *Mireo_Photon::Create();
        xLamp.m_xPosition = xPosition;
        xLamp.m_fRange = fRange;
        xLamp.m_xColour = xColour;
        return xLamp;
    }

    static Test_Picture DrawLevel( const std::function<void()>& fnDrawMore = [] {} )
    {
        for ( int iCamera = Mireo_Camera::GetNumberOfCameras() - 1; iCamera >= 0; --iCamera )
        {
            Mireo_Camera::SetCurrentCamera( iCamera );
            // Done for each camera before the frame, since RenderModules relies on what is found
            // here.
            Mireo_Module_System::UpdateVisibleModules();
        }
        return DrawFrame( [&] {
            Mireo_Module_System::RenderModules();
            fnDrawMore();
        } );
    }

    // What a camera shows of a point of the world.
    static uint32_t At( const Test_Picture& xPicture, Mireo_Vector_3 xPoint, int iCamera = 0 )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        // This overwrites the point, hence the parameter by value, with a place from 0 to 1 inside
        // the view. For camera 1 of two, a y of 0.5 becomes 0.5 + 0.5 * 0.5 = 0.75 of the picture,
        // row 90 of 120.
        Mireo_Camera::ProjectToScreen( xPoint, false );
        const Mireo_Viewport& xView = Mireo_Camera::GetCurrentCamera().m_xViewport;
        return xPicture.At( static_cast<int>( xPoint.x * xPicture.m_iWidth ),
                            static_cast<int>( ( xView.m_fY + xPoint.y * xView.m_fHeight ) * xPicture.m_iHeight ) );
    }

    // The vertices of a strip that faces -z, in so many slices; a place with depth leans back. Gives fnWriteVertex position and
    // texture coordinates.
    static void WriteSheet( const Mireo_AABB& xPlace, int iSlices, auto fnWriteVertex )
    {
        // There is one edge more than there are slices, with two vertices each in zigzag order, so
        // strip indices can simply count up. iSlices must be at least 1, since it divides. With
        // MinY equal to MaxY the sheet lies flat, as a floor.
        for ( int iEdge = 0; iEdge <= iSlices; ++iEdge )
        {
            const float fU = static_cast<float>( iEdge ) / iSlices, fX = Mireo_Maths::Lerp( xPlace.MinX, xPlace.MaxX, fU );
            fnWriteVertex( Mireo_Vector_3{ fX, xPlace.MinY, xPlace.MaxZ }, Mireo_Vector_2{ fU, 0 } );
            fnWriteVertex( Mireo_Vector_3{ fX, xPlace.MaxY, xPlace.MinZ }, Mireo_Vector_2{ fU, 1 } );
        }
    }

    // Each is a module's only strip, with buffers of its own.
    struct Wall
    {
        Mireo_AABB m_xPlace = { -4, 4, -3, 3, 5, 5 };
        int m_iMaterial = MIREO_MATERIAL_NONE;
        uint32_t m_uColour = 0xFF808080;
    };
    static std::vector<uint8_t> MakeWalls( const std::vector<Wall>& axWalls )
    {
        // 100 slices give 202 vertices and, as a strip, 200 triangles.
        constexpr int iSLICES = 100, iVERTICES = 2 * iSLICES + 2;
        const int iWalls = static_cast<int>( axWalls.size() );
        Mireo_ChunkWriter xFile;
        BeginGeometry( xFile, MireoPlatformResource_Modules ).Field( iWalls, iWalls, iWalls );
        for ( int iWall = 0; iWall < iWalls; ++iWall )
            xFile.Field( 1, iWall, iWall );
        for ( const Wall& xWall : axWalls )
            xFile.Field( iVERTICES - 2, 0, xWall.m_iMaterial, 0, iVERTICES );
        for ( const Wall& xWall : axWalls )
        {
            xFile.Field( iVERTICES, iVERTICES );
            WriteSheet( xWall.m_xPlace, iSLICES, [&]( const Mireo_Vector_3& xPosition, const Mireo_Vector_2& xUV ) {
                xFile.Field( xPosition, Mireo_Vector_3{ 0, 0, -1 }, xWall.m_uColour, xUV );
            } );
            for ( uint16_t usIndex = 0; usIndex < iVERTICES; ++usIndex )
                xFile.U16( usIndex );
        }
        return xFile.End().Finish();
    }

    // So many modules, each around the camera; their floor lies at y = 3.
    void BuildModules( int iNumber )
    {
        // The modules share one extent, so the camera stands within each of them.
        for ( int iModule = 0; iModule < iNumber; ++iModule )
            BeginModule().AddFloor( -10, 10, -10, 10, 3 );
        Build();
    }

    static uint64_t CountPrograms() { return Device().GetStatistics().m_uProgramsBuilt; }

private:
    int m_iMaterials = 0;
};
