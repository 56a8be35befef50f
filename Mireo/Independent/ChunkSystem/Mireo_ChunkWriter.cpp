#include "ChunkSystem/Mireo_ChunkWriter.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "FileAccess/Mireo_Huffman.h"

namespace
{
constexpr size_t WORD_BYTES = sizeof( uint32_t );
constexpr size_t CHUNK_SIZE_OFFSET = WORD_BYTES; // behind the tag
}

Mireo_ChunkWriter::Mireo_ChunkWriter()
{
    Array( MIREO_FILE_SIGNATURE );
}

Mireo_ChunkWriter& Mireo_ChunkWriter::FileInfo()
{
    Begin( "FNFO", MIREO_CHUNK_FILEINFO_VERSION );
    m_uTotalOffset = GetSize();
    return U32( 0 ).End();
}

Mireo_ChunkWriter& Mireo_ChunkWriter::Begin( const char ( &szTag )[5], int iVersion, uint32_t uFlags,
                                             std::initializer_list<Word> axExtra )
{
    if ( !MIREO_VERIFY( !m_uChunkStart, "Chunk '%s' begins inside another", szTag ) )
        m_xCursor.Fail();
    m_uChunkStart = GetSize();
    Field( Mireo_ChunkHeader{ .m_uTag = Mireo_ChunkTag( szTag ), .m_iVersion = iVersion, .m_uFlags = uFlags } );
    for ( const Word xWord : axExtra )
        U32( xWord.m_uBits );
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::SetExtraWord( int iWord, Word xValue )
{
    m_xCursor.Patch( GetChunkStart() + Mireo_ChunkHeader::SIZE + iWord * WORD_BYTES, xValue.m_uBits );
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::End()
{
    const size_t uStart = GetChunkStart();
    m_xCursor.Patch( uStart + CHUNK_SIZE_OFFSET, GetSize() - uStart );
    m_uChunkStart.reset();
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::Zeros( size_t uCount )
{
    m_xCursor.Skip( uCount );
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::Pad()
{
    return Zeros( ( GetChunkStart() - GetSize() ) % WORD_BYTES );
}

Mireo_ChunkWriter& Mireo_ChunkWriter::String( std::string_view xText )
{
    m_xCursor.WriteText( xText );
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::FixedString( std::string_view xText, size_t uSize )
{
    std::string xField( xText );
    m_xCursor.FixedText( xField, uSize );
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::WideText( std::u16string_view xText )
{
    std::u16string xField( xText );
    m_xCursor.CountedText( xField );
    return *this;
}

Mireo_ChunkWriter& Mireo_ChunkWriter::BeginSized()
{
    m_auSizeOffsets.push_back( GetSize() );
    return U32( 0 );
}

Mireo_ChunkWriter& Mireo_ChunkWriter::EndSized()
{
    if ( !MIREO_VERIFY( !m_auSizeOffsets.empty(), "No sized stretch is open" ) )
    {
        m_xCursor.Fail();
        return *this;
    }
    const size_t uOffset = m_auSizeOffsets.back();
    m_auSizeOffsets.pop_back();
    m_xCursor.Patch( uOffset, GetSize() - uOffset - WORD_BYTES );
    return *this;
}

std::vector<uint8_t> Mireo_ChunkWriter::Finish( Form eForm ) const
{
    if ( !MIREO_VERIFY( !m_uChunkStart && m_auSizeOffsets.empty() && !m_xCursor.HasFailed(), "The chunk file is not complete" ) )
        return {};

    std::vector<uint8_t> aucFile = m_aucBytes;
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    xFile.Write( MIREO_CHUNK_TAG_END );
    if ( m_uTotalOffset )
        xFile.Patch( *m_uTotalOffset, aucFile.size() );
    if ( eForm == PACKED )
        return HuffmanCompression( aucFile );
    return aucFile;
}

bool Mireo_ChunkWriter::Save( const char* szName, Form eForm ) const
{
    const std::vector<uint8_t> aucFile = Finish( eForm );
    return !aucFile.empty() && Mireo_Os::WriteFile( szName, aucFile.data(), aucFile.size() );
}

size_t Mireo_ChunkWriter::GetChunkStart()
{
    if ( !MIREO_VERIFY( m_uChunkStart, "No chunk is open" ) )
        m_xCursor.Fail();
    return m_uChunkStart.value_or( 0 );
}
