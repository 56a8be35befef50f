#pragma once

// The models of the vehicles, each with its wrecks, parts and animations in a file of its own, and the way into a level.

#include "Animation/Tovak_Vehicle_Type.h"
#include "Levels/Content_Mission.h"

class Tovak_ServerEntity_MachineGunNest;
class Tovak_ServerEntity_Vehicle;

void Content_WriteVehicles( Content_Output& xOutput );

// Of one that Content_Mission::Add has made. There are models for TIGER, OPEL, GERMAN_ARMOUREDCAR, AAGUN, KUBELWAGEN, MOTORBIKE1,
// GHALFTRACK, BM13, TAXIPLANE and TRAIN. A goal of the kind "patrol" sets it going along the route, if its driver's seat is
// taken.
void Content_PlaceVehicle( Content_Mission& xMission, Tovak_ServerEntity_Vehicle& xVehicle, Tovak_Vehicle_Type eType,
                           const Content_Spot& xSpot, float fHeading, std::initializer_list<Content_Spot> axRoute = {} );

// They sit in it from the start, the driver first, and enter the world with it.
void Content_ManVehicle( Content_Mission& xMission, Tovak_ServerEntity_Vehicle& xVehicle,
                         const std::vector<Tovak_ServerEntity_BadGuy*>& apxCrew );
void Content_PlaceNest( Content_Mission& xMission, Tovak_ServerEntity_MachineGunNest& xNest, const Content_Spot& xSpot,
                        float fHeading );

// A file of tracks for tanks, which a level Needs: one ring. Its points are the world's, on the ground, 10 to 20 m apart.
std::vector<uint8_t> Content_MakeTrackRing( std::span<const Mireo_Vector_3> axPoints );
