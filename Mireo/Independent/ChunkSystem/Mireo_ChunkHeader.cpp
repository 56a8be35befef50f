#include "ChunkSystem/Mireo_ChunkHeader.h"

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"

bool Mireo_BeginsWithSignature( std::span<const uint8_t> aucFile, std::string_view xSignature )
{
    const std::string_view xFile( reinterpret_cast<const char*>( aucFile.data() ), aucFile.size() );
    return Mireo_String::EqualsIgnoreCase( xFile.substr( 0, xSignature.size() ), xSignature );
}

bool Mireo_HasFileSignature( std::span<const uint8_t> aucFile )
{
    constexpr std::string_view LETTERS = MIREO_FILE_SIGNATURE.substr( 0, MIREO_FILE_SIGNATURE.find( ' ' ) );
    return aucFile.size() >= MIREO_FILE_SIGNATURE_SIZE && Mireo_BeginsWithSignature( aucFile, LETTERS );
}

void Mireo_ChunkHeader::Fields( Mireo_RecordCursor& xRecord, int iExtraWords )
{
    xRecord.Field( m_uTag, m_uSize, m_iVersion, m_uFlags );
    xRecord.Array( std::span( m_auExtra ).first( iExtraWords ) );
}

float Mireo_ChunkHeader::GetExtraFloat( int iWord ) const
{
    return Mireo_RecordCursor::Reader( &m_auExtra[iWord], sizeof( float ) ).Read<float>();
}
