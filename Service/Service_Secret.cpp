/*
 * Turns random bytes from OpenSSL into lowercase hexadecimal text, twice as long as the bytes
 * asked for.
 */
#include "Service/Service_Secret.h"

#include <openssl/rand.h>

#include <stdexcept>

std::string Service_Secret::WriteHex( const std::string& xBytes )
{
    std::string xText;
    // Unsigned, so that a byte from 128 up can't give a negative index: 175 becomes "af".
    for ( const unsigned char ucByte : xBytes )
        for ( const int iDigit : { ucByte >> 4, ucByte & 15 } )
            xText += "0123456789abcdef"[iDigit];
    return xText;
}

std::string Service_Secret::Make( size_t uBytes )
{
    std::string xBytes( uBytes, 0 );
    if ( RAND_bytes( reinterpret_cast<unsigned char*>( xBytes.data() ), int( uBytes ) ) != 1 )
        throw std::runtime_error( "no random numbers" );
    return WriteHex( xBytes );
}
