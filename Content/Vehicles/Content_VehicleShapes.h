#pragma once

#include "Vehicles/Content_VehicleModel.h"

namespace Content_Vehicles
{
std::vector<Model> MakeModels(); // each fits the box that the game has for its type
}
