#pragma once

// What the service proves itself with: a key and a certificate in its data folder, made at the first start. An operator may put a
// certificate that others vouch for in their place.

#include <filesystem>
#include <string>

struct ssl_ctx_st;

namespace Service_Identity
{
// Both throw std::runtime_error. The caller frees the context.
ssl_ctx_st* Load( const std::filesystem::path& xFolder );
std::string GetFingerprint( const ssl_ctx_st* pxContext ); // "sha256//...", which players pin
}
