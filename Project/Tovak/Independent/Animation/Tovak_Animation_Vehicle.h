#pragma once

class Tovak_Animation_Vehicle
{
public:
    static void BuildVehicleAnimTables();
};
