// The chunks that only hand what they hold to its owner.

#include "WorldDrawing/Test_Stage.h"

#include "Rendering/Mireo_Platform_Texture.h"
#include "Sound/Mireo_MaterialSound_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "SpecialFX/Mireo_StaticCorona_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
// Six different numbers, so that a box read with shifted or swapped fields fails its comparison.
// Each axis gives its minimum and then its maximum: the corners are (1, 3, 5) and (2, 4, 6).
constexpr Mireo_AABB SHELTER = { 1, 2, 3, 4, 5, 6 };

class Resources : public Test_Stage
{
protected:
    // The effect tables are static and outlive a test, so they are emptied on both sides of it.
    // ~Resources runs before ~Test_Stage, thus while the systems that the base started are still
    // up.
    Resources() { Forget(); }
    ~Resources() override { Forget(); }

    static void Forget()
    {
        Mireo_Fragment_System::Reset();
        Mireo_StaticCorona_System::FreeCoronas();
        Mireo_MaterialSound_System::Reset();
    }

    static void WriteFragments( Mireo_ChunkWriter& xFile, uint32_t uKey, uint32_t uRemains )
    {
        // The integer 3 comes back as the number of copies of the first piece, and uRemains as the
        // ID of the remains, which tells two types with the same key apart.
        xFile.Begin( "FRAG", 0, 1 ).Field( uKey, 2, 50, 1.0f, 2.0f, 3.0f, 1, 3, uRemains, 0, 0, 0, 2, 1 ).End();
    }

    static std::vector<uint8_t> MakeEffects()
    {
        Mireo_ChunkWriter xFile;
        // The texture names come first, because the coronas below point into this list by index.
        xFile.Begin( "TEXT", 3, 0, { 2 } ).String( "\\tools\\arrow.dds" ).String( "\\tools\\cursor.dds" ).End();
        xFile.Begin( "WTHR", 6, 0, { 2, 0x010001, 0.5f, 0.25f, 0, 0 } )
            .Field( SHELTER, 5, 9, 1, SHELTER, 0, 4, 1 )
            .Zeros( 76 )
            .End();
        xFile.Begin( "CRNA", 0, 0, { 2 } );
        // An index of -1 stands for no texture; 1 is the second name in the list.
        for ( const int iTexture : { -1, 1 } )
            xFile.Field( 1.0f, 0.5f, 0.0f, 2.0f, iTexture, SHELTER.GetMin(), SHELTER.GetMax(), 2 );
        xFile.End();
        WriteFragments( xFile, 7, 51 );
        WriteFragments( xFile, 7, 52 );
        // Both entries are for 3 and the first is kept: its second sound is 0, where the later
        // entry would give 32. The chunk after it is passed over once sounds are loaded, so 4 is
        // not found.
        xFile.Begin( "SHSN", 0, 0, { 2 } )
            .Field( 3, 30, 0, 3, 31, 32 )
            .End()
            .Begin( "SHSN", 0, 0, { 1 } )
            .Field( 4, 40, 41 )
            .End();
        xFile.Begin( "SKYB", 4, 0, { 1.0f, 2.0f, 3.0f } ).Zeros( 4 + 7 * 4 + 4 ).End();
        xFile.Begin( "RSCF", 0, 0, { +MireoResource_SoundParameters, 0, 0 } )
            .String( "" )
            .Field( 0, 1, 9, -1.0f, 2.0f, -1.0f, 3.0f )
            .End();
        xFile.Begin( "RSCF", 0, 0, { +MireoResource_SoundMappings, 0, 0 } ).String( "" ).Field( 0, 0 ).End();
        BeginGeometry( xFile, MireoPlatformResource_ReplaceableSounds ).Field( 0, 0 ).End();
        return xFile.Finish();
    }
};
}

TEST_F( Resources, EffectsAndSoundsReachTheirOwnersAndTheFirstOfTwoCounts )
{
    LoadChunks( MakeEffects() );

    EXPECT_TRUE( Mireo_Weather_System::s_bRaining );
    EXPECT_FALSE( Mireo_Weather_System::s_bLensDrops );
    EXPECT_EQ( Mireo_Weather_System::s_xSettings.m_fSecondValue, 0.25f );
    EXPECT_EQ( Mireo_Weather_System::GetBoxes().at( 1 ).m_xBox, SHELTER );
    EXPECT_EQ( Mireo_Weather_System::GetNextBoxID(), 10u );

    EXPECT_EQ( Mireo_StaticCorona_System::GetCorona( 0 )->m_iTextureID, MIREO_TEXTURE_NONE );
    EXPECT_EQ( Mireo_StaticCorona_System::GetCorona( 1 )->m_iTextureID,
               Mireo_TextureManagement::FindTexture( "\\tools\\cursor.dds" ) );
    EXPECT_EQ( Mireo_StaticCorona_System::GetCorona( 1 )->m_xDirection, SHELTER.GetMax() );

    EXPECT_TRUE( Mireo_Fragment_System::FindFragmentType( 7 )->m_bWholeObject );
    EXPECT_EQ( Mireo_Fragment_System::FindFragmentType( 7 )->m_axPieces.at( 0 ).m_iCopies, 3 );
    EXPECT_EQ( Mireo_Fragment_System::GetRemainsPieceID( 7 ), 51u );

    EXPECT_EQ( Mireo_MaterialSound_System::GetFirstSound( 3 ), 30 );
    EXPECT_EQ( Mireo_MaterialSound_System::GetSecondSound( 3 ), 0 );
    EXPECT_EQ( Mireo_MaterialSound_System::Find( 4 ), nullptr );
}

TEST_F( Resources, AFragmentTypeBeyondTheLimitIsLeftOut )
{
    Mireo_ChunkWriter xFile;
    // Counting up to and including the limit writes one type too many. Each key is also its own
    // remains ID, so the lookup of 99 proves that the right entry came back.
    for ( int iKey = 0; iKey <= MIREO_MAX_FRAGMENT_TYPES; ++iKey )
        WriteFragments( xFile, iKey, iKey );
    LoadChunks( xFile.Finish() );
    EXPECT_REPORT( "Maximum number of fragment types" );
    EXPECT_EQ( Mireo_Fragment_System::GetRemainsPieceID( 99 ), 99u );
    EXPECT_EQ( Mireo_Fragment_System::FindFragmentType( MIREO_MAX_FRAGMENT_TYPES ), nullptr );
}

TEST_F( Resources, ATextureIsLoadedOnceAndNeedsAName )
{
    LoadTexture( "\\graphics\\a.dds", { 1, 2 }, 2 );
    LoadTexture( "\\graphics\\a.dds", { 1 } );
    // The second picture is one texel wide, so a width of 2 shows that the first one stands. The
    // lookup leaves out the leading \graphics.
    EXPECT_EQ( Mireo_Platform_Texture::Get( Mireo_TextureManagement::FindTexture( "\\a.dds" ) )->GetWidth(), 2 );

    const int iTextures = Mireo_TextureManagement::GetNumberOfTextures();
    LoadTexture( "   a.dds", { 1 } );
    EXPECT_EQ( Mireo_TextureManagement::GetNumberOfTextures(), iTextures );
}

TEST_F( Resources, WhatCannotBeTakenIsSkippedAndNamedFilesAreReadInTheirPlace )
{
    // The sounds read first are the ones kept. So 11 means that the named file was read at the
    // place of its resource, and 22 that the resource was skipped and reading went on behind it.
    const auto fnWriteSounds = []( Mireo_ChunkWriter& xFile, int iSound ) -> Mireo_ChunkWriter& {
        return xFile.Begin( "SHSN", 0, 0, { 1 } ).Field( 1, iSound, 0 ).End();
    };
    Mireo_ChunkWriter xInner;
    WriteFile( "inner.mro", fnWriteSounds( xInner, 11 ).Finish() );

    const struct
    {
        uint32_t m_uType, m_uSubtype;
        const char* m_szReport;
        int m_iSound;
    } axCases[] = {
        { MireoResource_File, 0, nullptr, 11 },
        { MireoResource_Unused, 0, nullptr, 22 },
        { MireoResource_Platform, MireoPlatformResource_Unused, nullptr, 22 },
        { MireoResource_Platform, 6, "Unrecognised resource file subtype.", 22 },
        { 7, 0, "Unknown Resource Type", 22 },
        { MireoResource_Texture, 0, "Resource file texture inner.mro is of 0 size.", 22 },
    };
    for ( const auto& xCase : axCases )
    {
        // Without this the sounds of the case before would still be there and turn the new ones
        // away.
        Forget();
        Mireo_ChunkWriter xFile;
        xFile.Begin( "RSCF", 0, 0, { xCase.m_uType, xCase.m_uSubtype, 0 } ).String( "inner.mro" ).End();
        LoadChunks( fnWriteSounds( xFile, 22 ).Finish() );
        EXPECT_EQ( Mireo_MaterialSound_System::GetFirstSound( 1 ), xCase.m_iSound );
        if ( xCase.m_szReport )
        {
            EXPECT_REPORT( xCase.m_szReport );
        }
        EXPECT_NO_REPORTS();
    }
}

TEST_F( Resources, DamagedChunksDoNoHarm )
{
    Test_Fuzz( MakeEffects(), 400, [&]( auto aucFile ) {
        // Entries left from one damaged file would make those of the next count as duplicates, and
        // less of the reading would be tried.
        Forget();
        LoadChunks( aucFile );
    } );
}
