/*
 * Answers the calls of Mireo_Os for the user's settings file and for passwords in the keyring,
 * which it reaches through libsecret. Nothing is cached: GetSetting() opens the file anew, and the
 * password calls wait for the keyring. Storing, erasing and loading meet at the same entry because
 * they share one schema and the owner's Base64 text as its attribute.
 */
#include "Core/Mireo_Os.h"

#include "Core/Mireo_Os_Paths.h"

#include <libsecret/secret.h>

#include <cstring>
#include <filesystem>
#include <fstream>

namespace
{
// The keyring takes nothing but UTF-8; owners and passwords are 8-bit texts of any kind.
std::string ToBase64( const char* szText )
{
    const std::unique_ptr<char, decltype( &g_free )> szCoded(
        g_base64_encode( reinterpret_cast<const guchar*>( szText ), std::strlen( szText ) ), g_free );
    return szCoded.get();
}

constexpr const char* PASSWORD_OWNER_ATTRIBUTE = "profile";

const SecretSchema* GetPasswordSchema()
{
    // The zeroed rest matters: the first attribute without a name ends the list.
    static const SecretSchema s_xSchema = [] {
        SecretSchema xSchema = {};
        xSchema.name = "vantar-oskel.Password";
        xSchema.attributes[0] = { PASSWORD_OWNER_ATTRIBUTE, SECRET_SCHEMA_ATTRIBUTE_STRING };
        return xSchema;
    }();
    return &s_xSchema;
}
}

std::string Mireo_Os::GetSetting( const char* szKey )
{
    // With the '=' in the prefix, the key "Name" doesn't match "Names=x". The first line that fits
    // wins.
    const std::string xStart = szKey + std::string( "=" );
    std::ifstream xFile( std::filesystem::path( Mireo_GetOwnFolder( "XDG_CONFIG_HOME", ".config" ) ) / "settings" );
    for ( std::string xLine; std::getline( xFile, xLine ); )
    {
        if ( !xLine.starts_with( xStart ) )
            continue;
        if ( xLine.ends_with( '\r' ) )
            xLine.pop_back();
        return xLine.substr( xStart.size() );
    }
    return {};
}

bool Mireo_Os::StorePassword( const char* szOwner, const char* szPassword )
{
    const std::string xOwner = ToBase64( szOwner );
    GError* pxError = nullptr;
    if ( *szPassword )
    {
        secret_password_store_sync( GetPasswordSchema(), SECRET_COLLECTION_DEFAULT, "Vantar Oskel online account",
                                    ToBase64( szPassword ).c_str(), nullptr, &pxError, PASSWORD_OWNER_ATTRIBUTE, xOwner.c_str(),
                                    nullptr );
    }
    else
    {
        secret_password_clear_sync( GetPasswordSchema(), nullptr, &pxError, PASSWORD_OWNER_ATTRIBUTE, xOwner.c_str(), nullptr );
    }
    // The returned flag won't do: clearing also returns false when there was nothing to erase,
    // which counts as done here.
    const bool bDone = !pxError;
    g_clear_error( &pxError );
    return bDone;
}

std::string Mireo_Os::LoadPassword( const char* szOwner )
{
    const std::unique_ptr<char, decltype( &secret_password_free )> szCoded(
        secret_password_lookup_sync( GetPasswordSchema(), nullptr, nullptr, PASSWORD_OWNER_ATTRIBUTE, ToBase64( szOwner ).c_str(),
                                     nullptr ),
        secret_password_free );
    if ( !szCoded || std::strlen( szCoded.get() ) < 2 ) // the decoder complains of less
        return {};
    gsize uLength = 0;
    // Writes no terminator, so the length must go along: "YWJj" becomes "abc" with uLength 3, and
    // the old 'j' still follows.
    g_base64_decode_inplace( szCoded.get(), &uLength );
    return { szCoded.get(), uLength };
}
