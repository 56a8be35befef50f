#pragma once

// The two lines that a player needs to find this service and to know it by its key. They are printed, and kept as client-settings
// in the data folder, whose appearance also says that the service is ready.

#include "Service/Service_Server.h"

namespace Service_ClientSettings
{
void Write( const Service_Server& xServer );
void Use( const Service_Server& xServer ); // puts them into the settings of the user who runs the service
}
