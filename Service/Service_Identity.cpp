/*
 * Makes the service's key and certificate when they are missing, loads them into a TLS context and
 * derives the fingerprint of the key. Load writes the key first and the certificate last, so after
 * a start that broke off in between the next goes on with the key it finds. The fingerprint covers
 * the public key, not the certificate: a new certificate for the same key keeps it.
 */
#include "Service/Service_Identity.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/sha.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include <fcntl.h>
#include <unistd.h>

#include <memory>
#include <stdexcept>

namespace
{
using Key = std::unique_ptr<EVP_PKEY, decltype( &EVP_PKEY_free )>;
using Certificate = std::unique_ptr<X509, decltype( &X509_free )>;
using File = std::unique_ptr<FILE, decltype( &fclose )>;

void Check( bool bGood, const char* szWhat )
{
    if ( !bGood )
        throw std::runtime_error( std::string( "can't " ) + szWhat );
}

// The file is there whole or not at all. Nobody else may ever read it, not even before its mode could be changed.
template <class Writer> void WriteFile( const std::filesystem::path& xPath, const Writer& fnWrite )
{
    const std::filesystem::path xUnfinished = xPath.string() + ".new";
    const int iFile = open( xUnfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600 );
    const File pxFile( iFile >= 0 ? fdopen( iFile, "w" ) : nullptr, &fclose );
    // fnWrite must return 1 for success, as the PEM writers do. The text has to reach the disk
    // before the rename, or a power cut could leave the final name on an empty file.
    Check( pxFile && fnWrite( pxFile.get() ) == 1 && fflush( pxFile.get() ) == 0 && fsync( iFile ) == 0,
           ( "write " + xPath.string() ).c_str() );
    rename( xUnfinished, xPath );
}

Key ReadKey( const std::filesystem::path& xPath )
{
    const File pxFile( fopen( xPath.c_str(), "r" ), &fclose );
    Key pxKey( pxFile ? PEM_read_PrivateKey( pxFile.get(), nullptr, nullptr, nullptr ) : nullptr, &EVP_PKEY_free );
    Check( pxKey != nullptr, ( "read " + xPath.string() ).c_str() );
    return pxKey;
}

Certificate Sign( EVP_PKEY* pxKey )
{
    constexpr long lYEARS_20 = 20L * 365 * 24 * 3600;
    Certificate pxCertificate( X509_new(), &X509_free );
    X509* const px = pxCertificate.get();
    // Counted from 0, so 2 is X.509 version 3.
    X509_set_version( px, 2 );
    ASN1_INTEGER_set( X509_get_serialNumber( px ), 1 );
    X509_gmtime_adj( X509_getm_notBefore( px ), 0 );
    X509_gmtime_adj( X509_getm_notAfter( px ), lYEARS_20 );
    X509_set_pubkey( px, pxKey );
    X509_NAME* const pxName = X509_get_subject_name( px );
    const auto* const puszName = reinterpret_cast<const unsigned char*>( "vantar-service" );
    X509_NAME_add_entry_by_txt( pxName, "CN", MBSTRING_ASC, puszName, -1, -1, 0 );
    X509_set_issuer_name( px, pxName );
    // Last, because the signature covers all that was set above. The certificate is signed with
    // its own key, and so names itself as issuer.
    Check( X509_sign( px, pxKey, EVP_sha256() ) != 0, "sign the certificate" );
    return pxCertificate;
}

void MakeKey( const std::filesystem::path& xFile )
{
    const Key pxKey( EVP_EC_gen( "P-256" ), &EVP_PKEY_free );
    Check( pxKey != nullptr, "make a key" );
    WriteFile( xFile,
               [&]( FILE* px ) { return PEM_write_PrivateKey( px, pxKey.get(), nullptr, nullptr, 0, nullptr, nullptr ); } );
}
}

ssl_ctx_st* Service_Identity::Load( const std::filesystem::path& xFolder )
{
    const std::filesystem::path xKeyFile = xFolder / "key.pem";
    const std::filesystem::path xCertificateFile = xFolder / "certificate.pem";
    // A certificate without key.pem gets no new key: one made here couldn't fit it, and loading
    // fails below.
    if ( !exists( xCertificateFile ) )
    {
        if ( !exists( xKeyFile ) ) // else the first start has got no further than that
            MakeKey( xKeyFile );
        // Read back from the file, so a key left by an earlier start serves as well as a new one.
        const Certificate pxCertificate = Sign( ReadKey( xKeyFile ).get() );
        WriteFile( xCertificateFile, [&]( FILE* px ) { return PEM_write_X509( px, pxCertificate.get() ); } );
    }

    std::unique_ptr<SSL_CTX, decltype( &SSL_CTX_free )> pxContext( SSL_CTX_new( TLS_server_method() ), &SSL_CTX_free );
    SSL_CTX_set_min_proto_version( pxContext.get(), TLS1_2_VERSION );
    Check( SSL_CTX_use_certificate_chain_file( pxContext.get(), xCertificateFile.c_str() ) == 1, "use certificate.pem" );
    // After the certificate, so that OpenSSL also refuses a key that doesn't belong to it.
    Check( SSL_CTX_use_PrivateKey_file( pxContext.get(), xKeyFile.c_str(), SSL_FILETYPE_PEM ) == 1,
           "use key.pem with certificate.pem" );
    return pxContext.release();
}

std::string Service_Identity::GetFingerprint( const ssl_ctx_st* pxContext )
{
    unsigned char* pucKey = nullptr;
    // Given a null pointer to start from, OpenSSL allocates the buffer, which is freed below.
    const int iLength = i2d_X509_PUBKEY( X509_get_X509_PUBKEY( SSL_CTX_get0_certificate( pxContext ) ), &pucKey );
    Check( iLength > 0, "read the certificate's key" );
    unsigned char aucHash[SHA256_DIGEST_LENGTH];
    SHA256( pucKey, iLength, aucHash );
    OPENSSL_free( pucKey );

    // Base64 makes 4 characters of each 3 bytes begun: 32 bytes give 4 * 11 = 44, and one more is
    // for the closing zero.
    char szText[4 * ( ( SHA256_DIGEST_LENGTH + 2 ) / 3 ) + 1];
    EVP_EncodeBlock( reinterpret_cast<unsigned char*>( szText ), aucHash, SHA256_DIGEST_LENGTH );
    return std::string( "sha256//" ) + szText;
}
