#pragma once

// Reads what a peer says. A value that is missing, of another type or out of range reads as the default, so that no message can
// do more harm than an empty one.

#include <nlohmann/json.hpp>

#include <limits>
#include <string>

namespace Service_Json
{
using Json = nlohmann::json;

inline const Json& Find( const Json& xObject, const char* szName )
{
    static const Json s_xNothing;
    const auto xFound = xObject.is_object() ? xObject.find( szName ) : xObject.end();
    return xFound != xObject.end() ? *xFound : s_xNothing;
}

inline std::string GetText( const Json& xObject, const char* szName, const std::string& xDefault = {} )
{
    const Json& xValue = Find( xObject, szName );
    return xValue.is_string() ? xValue.get_ref<const std::string&>() : xDefault;
}

inline int GetNumber( const Json& xObject, const char* szName, int iDefault = 0 )
{
    const Json& xValue = Find( xObject, szName );
    if ( !xValue.is_number_integer() )
        return iDefault;
    const bool bHuge = xValue.is_number_unsigned() && xValue.get<uint64_t>() > std::numeric_limits<int>::max();
    const auto lValue = bHuge ? std::numeric_limits<int64_t>::max() : xValue.get<int64_t>();
    return lValue == static_cast<int>( lValue ) ? static_cast<int>( lValue ) : iDefault;
}

inline bool GetFlag( const Json& xObject, const char* szName )
{
    const Json& xValue = Find( xObject, szName );
    return xValue.is_boolean() && xValue.get<bool>();
}

// For a loop over its elements, which may be of any type themselves; empty for what is no list.
inline const Json& GetList( const Json& xObject, const char* szName )
{
    static const Json s_xEmpty = Json::array();
    const Json& xValue = Find( xObject, szName );
    return xValue.is_array() ? xValue : s_xEmpty;
}

// Broken UTF-8 is replaced, not refused.
inline std::string Write( const Json& xValue )
{
    return xValue.dump( -1, ' ', false, Json::error_handler_t::replace );
}
}
