#pragma once

// Belongs to a tripwire: the player sets its charge, walks off with the wire, and stakes its end. Unless he gets that far the
// tripwire goes, and he keeps the item.

#include "Director/Tovak_Director_Solo.h"

class Tovak_ServerEntity_Tripwire;

class Tovak_Director_Tripwire final : public Tovak_Director_Solo
{
public:
    explicit Tovak_Director_Tripwire( uint32_t uTripwireGuid ) : Tovak_Director_Solo( uTripwireGuid ) {}

    Tovak_Action_Type GetAction( bool /*bAskerIsFree*/ ) const override { return {}; } // none

    // He wants to stake the wire here. Nothing happens if it would be too short, or run through something.
    void ActionStep( uint32_t uPlayerGuid, int iArgument );
    void Cancel() { BreakOff(); }

private:
    enum Step
    {
        STEP_CHARGE,
        STEP_WALK,
        STEP_STAKE
    };

    bool Accepts( const Human& xActor ) const override;
    PuppetStruct GetInstructions( const Human& xActor ) const override;
    void OnStepDone( Human& xActor ) override;
    void Watch( Human& xActor ) override;
    void OnBrokenOff() override;

    Tovak_ServerEntity_Tripwire* FindWire() const;
};
