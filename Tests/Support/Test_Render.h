#pragma once

// For tests that draw: a window that no screen shows, with the render device running in it.
//
//     class Quads : public Test_Render {};
//     TEST_F( Quads, CoverTheirPixels )
//     {
//         const Test_Picture xPicture = DrawFrame( [] { ... } );
//         EXPECT_THAT( xPicture.At( 2, 3 ), Test_IsColour( 0xFFFF0000 ) );
//         Test_KeepPicture( xPicture, "quads" );
//     }

#include "Rendering/Direct3D8.h"
#include "Support/Test_Picture.h"
#include "Support/Test_Support.h"

// Window and device for as long as the object lives. Every frame starts black.
class Test_RenderWindow
{
public:
    Test_RenderWindow( int iWidth, int iHeight );
    ~Test_RenderWindow();
    Test_RenderWindow( const Test_RenderWindow& ) = delete;
    Test_RenderWindow& operator=( const Test_RenderWindow& ) = delete;

private:
    int m_iEarlierWidth, m_iEarlierHeight;
};

class Test_Render : public testing::Test
{
protected:
    explicit Test_Render( int iWidth = 640, int iHeight = 480 ) : m_xWindow( iWidth, iHeight ) {}
    void SetUp() override; // fails the test when there is no device

    static Direct3DDevice8& Device();

    // Runs the drawing between BeginFrame and EndFrame, and gives what the player then sees.
    static Test_Picture DrawFrame( const std::function<void()>& fnDraw );

private:
    Test_RenderWindow m_xWindow;
};

// Matches a pixel none of whose four channels is further off than the tolerance.
testing::Matcher<uint32_t> Test_IsColour( uint32_t uExpected, int iTolerance = 2 );

// Saves NAME.png in the folder that the variable VANTAR_PICTURES names; nothing without it.
void Test_KeepPicture( const Test_Picture& xPicture, const std::string& xName );
