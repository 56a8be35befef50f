/*
 * Checks how far a load moves the progress bar and when it has it drawn. Attach gives the loader
 * the bar, the value to end at and a callback that records each drawn progress in s_afDrawn. Files
 * are padded to round sizes with AddFiller, so that the expected values are simple fractions.
 */
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Menus/Mireo_ProgressBar.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_Render.h"

using testing::ElementsAre;
using testing::FloatEq;

namespace
{
constexpr uint32_t FILL_COLOUR = 0xFF20C040;

std::vector<float> s_afDrawn;

// Fills the file up to that size.
Mireo_ChunkWriter& AddFiller( Mireo_ChunkWriter& xFile, size_t uSize )
{
    xFile.Begin( "MSHV" );
    // The header is already counted here: after the file info it ends at 8 + 20 + 16 = 44, so a
    // size of 25000 takes 24956 zeros. The size asked for must not be below that end, or the
    // unsigned difference wraps.
    return xFile.Zeros( uSize - xFile.GetSize() ).End();
}

class LoadingBar : public Test_Render, public Test_GameFolders
{
protected:
    LoadingBar()
    {
        m_xBar.SetPosition( 0.25f, 0.5f );
        m_xBar.SetSize( 0.5f, 0.05f );
        m_xBar.SetBorder( 3.0f, 3.0f );
        m_xBar.SetFillColour( FILL_COLOUR );
    }
    // The loader was given the address of m_xBar, so it must let go before the member is
    // destroyed.
    ~LoadingBar() override
    {
        Mireo_Chunk_Loaders::ClearLoadingBar();
        Mireo_Chunk_Loaders::SetUnknownChunkCallback( nullptr );
    }

    void Attach( float fEndValue )
    {
        s_afDrawn.clear();
        Mireo_Chunk_Loaders::SetLoadingBar( &m_xBar, fEndValue, []( float fProgress ) { s_afDrawn.push_back( fProgress ); } );
    }

    Mireo_ProgressBar m_xBar;
};
}

TEST_F( LoadingBar, FollowsTheOutermostFileAndIsDrawnWhenItHasMoved )
{
    Mireo_Chunk_Loaders::SetUnknownChunkCallback(
        []( const Mireo_ChunkHeader&, Mireo_RecordCursor& ) { return Mireo_Chunk_Loaders::LoadFile( "inner" ); } );
    Mireo_ChunkWriter xInner, xOuter;
    ASSERT_TRUE( AddFiller( xInner.FileInfo(), 50000 ).Save( "inner" ) );
    AddFiller( xOuter.FileInfo(), 25000 ).Begin( "nest" ).End();
    AddFiller( xOuter, 50000 );
    // Leaves room for the four zeros that end the file, which make it 100000 bytes.
    AddFiller( xOuter, 100000 - 4 );

    for ( const Mireo_ChunkWriter::Form eForm : { Mireo_ChunkWriter::PLAIN, Mireo_ChunkWriter::PACKED } )
    {
        ASSERT_TRUE( xOuter.Save( "outer", eForm ) );
        Attach( 0.6f );
        m_xBar.SetPercentage( 0.2f ); // where the bar stands when the load begins is what counts
        Mireo_Chunk_Loaders::LoadFile( "outer" );
        // The way from 0.2 to 0.6 is 0.4 long: a quarter of the file gives 0.3, half gives 0.4.
        // The last drawing comes four bytes before the end, hence the tolerance. The inner file
        // and the tiny chunks add no drawing.
        EXPECT_THAT( s_afDrawn, ElementsAre( FloatEq( 0.3f ), FloatEq( 0.4f ), testing::FloatNear( 0.6f, 0.001f ) ) );
        EXPECT_FLOAT_EQ( m_xBar.GetPercentage(), 0.6f );
    }

    // The fill runs from x = 160 to 480, and its edge is at 352.
    const Test_Picture xPicture = Test_Picture::FromScreen();
    Test_KeepPicture( xPicture, "loading-bar" );
    const std::pair<int, uint32_t> axPixels[] = { { 155, 0xFFFFFFFF },  { 158, 0xFF000000 }, { 161, FILL_COLOUR },
                                                  { 350, FILL_COLOUR }, { 354, 0xFF000000 }, { 484, 0xFFFFFFFF } };
    for ( const auto& [iX, uColour] : axPixels )
        EXPECT_THAT( xPicture.At( iX, 250 ), Test_IsColour( uColour ) ) << iX;
}

TEST_F( LoadingBar, StaysInItsBoundsWhateverTheTotal )
{
    Mireo_ChunkWriter xFile;
    ASSERT_TRUE( AddFiller( xFile, 1000 ).Save( "file" ) );
    Attach( 1.0f );

    Mireo_Chunk_Loaders::SetTotalLoadSize( 0 );
    Mireo_Chunk_Loaders::LoadFile( "file" );
    EXPECT_THAT( s_afDrawn, testing::IsEmpty() );
    EXPECT_NO_REPORTS();

    Mireo_Chunk_Loaders::SetTotalLoadSize( 500 );
    // The load passes twice the stated total, so the progress is held at 1 and reported.
    Mireo_Chunk_Loaders::LoadFile( "file" );
    EXPECT_THAT( s_afDrawn, ElementsAre( 1.0f ) );
    EXPECT_REPORT( "invalid progress" );
}
