#pragma once

// Tells players that the service is there, how the world sees their address, and whether their game is out of date.

#include "Service/Service_Server.h"

class Service_Status
{
public:
    explicit Service_Status( Service_Server& xServer );
};
