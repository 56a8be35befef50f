#pragma once

// Belongs to a player of a co-operative game: it lets a team-mate bring him back. The helper ends by stepping away, for the dead
// man gets up only when he has room.

#include "Director/Tovak_Director_Solo.h"

class Tovak_Director_Resuscitate final : public Tovak_Director_Solo
{
public:
    explicit Tovak_Director_Resuscitate( uint32_t uPlayerGuid ) : Tovak_Director_Solo( uPlayerGuid ) {}

    bool RequestDetach( uint32_t uGuid, int iArgument ) override; // once the needle is in, it is too late to call it off
    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;

private:
    // They stand in records.
    enum Step
    {
        STEP_APPROACH,
        STEP_INJECT,
        STEP_MAKE_ROOM
    };

    bool Accepts( const Human& xActor ) const override;
    PuppetStruct GetInstructions( const Human& xActor ) const override;
    void OnStepDone( Human& xActor ) override;
    void Watch( Human& xActor ) override;
    void OnBrokenOff() override;
    void StateFields( Mireo_RecordCursor& xRecord ) override { StepFields( xRecord, STEP_MAKE_ROOM ); }

    Tovak_ServerEntity_Player* FindPatient() const; // null unless he still needs it
};
