#pragma once

// Plays for the first local player. He may know where everybody is, but acts only through Driver_Hands, and shoots only at whom
// he can see. Whatever takes too long is a Driver_Failure; dying is a Driver_Death. When the mission is won he stops.

#include "Core/Mireo_HashID.h"
#include "Driver/Driver.h"
#include "Entity/Player/Tovak_Player_Types.h"
#include "Weapons/Tovak_Item_Type.h"

struct Driver_Death : Driver_Failure
{
    Driver_Death() : Driver_Failure( "he has died" ) {}
};

class Driver_Marksman
{
public:
    using Place = std::function<Mireo_Vector_3()>;
    using Condition = std::function<bool()>;

    static bool IsDown( uint32_t uGuid ); // dead or wounded, destroyed or gone

    static void Wait( float fSeconds, const Condition& fnMet );

    static void TakePosture( TovakPosture ePosture );
    static void Select( Tovak_Item_Type eItem ); // a weapon comes into his hands; an item is armed, or used up

    // By the waypoints, until he is there or the condition holds. A fighter stops to shoot at whoever he sees.
    static void Walk( const Place& fnGoal, bool bFighter, const Condition& fnEnough );

    static void AimAt( const Place& fnPoint ); // with the scope he allows for drop and wind

    // Through the scope, until the target is down. Each shot waits for the condition. With a marker of its model he hits nothing
    // else of it.
    static void Shoot( uint32_t uTarget, const Condition& fnMayFire, uint32_t uMarkerHash = MIREO_HASH_ID_UNSET );

    static void Fight( float fSeconds );
};
