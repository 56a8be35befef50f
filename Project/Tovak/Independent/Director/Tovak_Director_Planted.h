#pragma once

// Belongs to a charge: it leads the player through putting it on the ground, and then arms it or cancels it. Only his own machine
// takes the item from him, when it hears that he has succeeded.

#include "Director/Tovak_Director_Solo.h"

class Tovak_Director_Planted final : public Tovak_Director_Solo
{
public:
    explicit Tovak_Director_Planted( uint32_t uObjectGuid ) : Tovak_Director_Solo( uObjectGuid ) {}

    Tovak_Action_Type GetAction( bool /*bAskerIsFree*/ ) const override { return {}; } // none

    // The same for a tripwire's grenade.
    static int GetPlantingAnim( const Human& xActor );
    static Mireo_Vector_3 FindGround( const Tovak_ServerEntity_Player& xPlayer ); // below his hand, or else at his feet

private:
    bool Accepts( const Human& xActor ) const override;
    PuppetStruct GetInstructions( const Human& xActor ) const override;
    void OnStepDone( Human& xActor ) override;
    void OnBrokenOff() override;
};
