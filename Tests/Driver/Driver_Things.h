#pragma once

// The things and places of the running level by the names that the content tool has written beside it.

#include "Core/Mireo_Maths.h"

#include <map>
#include <string>

struct Driver_Thing
{
    static std::map<std::string, Driver_Thing> GetAll();
    static Driver_Thing Find( const std::string& xName ); // also a player, or the charge that is "planted"; else a failure

    uint32_t m_uGuid = 0; // MIREO_GUID_UNREGISTERED for a mere place
    Mireo_Vector_3 m_xPoint = {};
};
