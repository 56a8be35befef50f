#include "Support/Test_Picture.h"

#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"

#include <zlib.h>

#include <fstream>
#include <string_view>

namespace
{
using Png_Bytes = std::vector<uint8_t>;

void Png_AppendWord( Png_Bytes& aucBytes, uint32_t uWord )
{
    for ( int iShift = 24; iShift >= 0; iShift -= 8 )
        aucBytes.push_back( static_cast<uint8_t>( uWord >> iShift ) );
}

void Png_AppendChunk( Png_Bytes& aucFile, std::string_view xTag, const Png_Bytes& aucBody )
{
    Png_AppendWord( aucFile, static_cast<uint32_t>( aucBody.size() ) );
    const size_t uStart = aucFile.size();
    aucFile.insert( aucFile.end(), xTag.begin(), xTag.end() );
    aucFile.insert( aucFile.end(), aucBody.begin(), aucBody.end() );
    Png_AppendWord( aucFile, static_cast<uint32_t>( crc32_z( 0, &aucFile[uStart], aucFile.size() - uStart ) ) );
}

Png_Bytes Png_MakeHeader( const Test_Picture& xPicture )
{
    Png_Bytes aucHeader;
    Png_AppendWord( aucHeader, xPicture.m_iWidth );
    Png_AppendWord( aucHeader, xPicture.m_iHeight );
    for ( const uint8_t ucField : { 8, 6, 0, 0, 0 } ) // 8 bits a channel, RGBA, deflated, plain filters, not interlaced
        aucHeader.push_back( ucField );
    return aucHeader;
}

// Empty on failure.
Png_Bytes Png_PackRows( const Test_Picture& xPicture )
{
    Png_Bytes aucRows( xPicture.m_auPixels.size() * 4 + xPicture.m_iHeight );
    uint8_t* pucNext = aucRows.data();
    const uint32_t* puPixel = xPicture.m_auPixels.data();
    for ( int iY = 0; iY < xPicture.m_iHeight; ++iY )
    {
        *pucNext++ = 0; // no filter
        for ( int iX = 0; iX < xPicture.m_iWidth; ++iX, ++puPixel )
            for ( const int iShift : { 16, 8, 0, 24 } )
                *pucNext++ = static_cast<uint8_t>( *puPixel >> iShift );
    }

    uLongf uSize = compressBound( aucRows.size() );
    Png_Bytes aucPacked( uSize );
    const bool bPacked = compress2( aucPacked.data(), &uSize, aucRows.data(), aucRows.size(), Z_BEST_SPEED ) == Z_OK;
    aucPacked.resize( bPacked ? uSize : 0 );
    return aucPacked;
}
}

Test_Picture Test_Picture::FromScreen()
{
    if ( !Mireo_Direct3D::D3DDevice )
        return {};
    const D3DPRESENT_PARAMETERS& xParameters = Mireo_Direct3D::GetPresentParameters();
    return { xParameters.BackBufferWidth, xParameters.BackBufferHeight, Mireo_Direct3D::D3DDevice->ReadPresentedPixels() };
}

bool Test_Picture::SavePng( const std::filesystem::path& xPath ) const
{
    if ( m_iWidth <= 0 || m_iHeight <= 0 || m_auPixels.size() != static_cast<size_t>( m_iWidth ) * m_iHeight )
        return false;
    const Png_Bytes aucRows = Png_PackRows( *this );
    if ( aucRows.empty() )
        return false;

    Png_Bytes aucFile = { 0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n' };
    Png_AppendChunk( aucFile, "IHDR", Png_MakeHeader( *this ) );
    Png_AppendChunk( aucFile, "IDAT", aucRows );
    Png_AppendChunk( aucFile, "IEND", {} );

    std::error_code xIgnored; // a missing folder shows when the file is opened
    std::filesystem::create_directories( xPath.parent_path(), xIgnored );
    std::ofstream xFile( xPath, std::ios::binary );
    xFile.write( reinterpret_cast<const char*>( aucFile.data() ), static_cast<std::streamsize>( aucFile.size() ) );
    xFile.close();
    return !xFile.fail();
}
