#pragma once

// Belongs to a tripwire: the player sets its charge, walks off with the wire, and stakes its end.

#include "Director/Tovak_Director.h"

class Tovak_Director_Tripwire final : public Tovak_Director
{
public:
    explicit Tovak_Director_Tripwire( uint32_t uTripwireGuid ) : Tovak_Director( uTripwireGuid ) {}

    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) override;

    bool RequestAttach( uint32_t uGuid, int iArgument ) override;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override;
    void OnActorHurt( uint32_t uGuid ) override;
    void OnActorKilled( uint32_t uGuid ) override;

    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;

    void ActionStep( uint32_t uPlayerGuid, int iArgument ); // he wants to stake the wire here
    void Cancel();
};
