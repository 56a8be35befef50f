#pragma once

// Tells players whether the service has room for them, and how the world sees their address.

#include "Service/Service_Server.h"

class Service_Status
{
public:
    explicit Service_Status( Service_Server& xServer );
};
