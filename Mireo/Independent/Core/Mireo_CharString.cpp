/*
 * Reserves memory for the owned text, compares it and splits it as a path.
 */
#include "Core/Mireo_CharString.h"

#include "Core/Mireo_String.h"

#include <algorithm>
#include <new>

bool Mireo_CharString::Reserve( size_t uMoreBytes )
{
    // The subtraction can't wrap round, as a sum with a huge request could.
    if ( uMoreBytes > m_xText.max_size() - m_xText.capacity() )
        return false;
    try
    {
        // The room is added to the capacity, not to the length, so repeated calls keep growing the
        // memory.
        m_xText.reserve( m_xText.capacity() + uMoreBytes );
        return true;
    }
    catch ( const std::bad_alloc& )
    {
        return false;
    }
}

bool Mireo_CharString::EqualsIgnoreCase( std::string_view xOther ) const
{
    return Mireo_String::EqualsIgnoreCase( m_xText, xOther );
}

void Mireo_CharString::SplitPath( Mireo_CharString* pxDirectory, Mireo_CharString* pxName, Mireo_CharString* pxExtension ) const
{
    const size_t uSeparator = m_xText.find_last_of( "\\/" );
    const bool bHasDirectory = uSeparator != std::string::npos;

    // A dot in the name of a folder begins no extension.
    const std::string xFile = m_xText.substr( bHasDirectory ? uSeparator + 1 : 0 );
    const size_t uDot = xFile.rfind( '.' );

    // The name and the extension are cut from the copy in xFile, so overwriting this string here
    // does them no harm.
    if ( pxDirectory )
        pxDirectory->m_xText = m_xText.substr( 0, bHasDirectory ? uSeparator : 0 );
    // Without a dot the whole file name is taken; ".cfg" gives an empty name and the extension
    // "cfg".
    if ( pxName )
        pxName->m_xText = xFile.substr( 0, uDot );
    if ( pxExtension )
        pxExtension->m_xText = uDot == std::string::npos ? "" : xFile.substr( uDot + 1 );
}
