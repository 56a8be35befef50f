#pragma once

// Belongs to a human: once he lies dead or wounded, it lets another lift him, carry him and put him down.

#include "Director/Tovak_Director.h"

class Tovak_Director_Corpse final : public Tovak_Director
{
public:
    explicit Tovak_Director_Corpse( uint32_t uBodyGuid ) : Tovak_Director( uBodyGuid ) {}

    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) override;

    bool RequestAttach( uint32_t uGuid, int iArgument ) override;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override;
    void OnActorHurt( uint32_t uGuid ) override;
    void OnActorKilled( uint32_t uGuid ) override;

    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;
};
