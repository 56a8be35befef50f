#pragma once

// Belongs to a player of a co-operative game: it lets a team-mate bring him back.

#include "Director/Tovak_Director.h"

class Tovak_Director_Resuscitate final : public Tovak_Director
{
public:
    explicit Tovak_Director_Resuscitate( uint32_t uPlayerGuid ) : Tovak_Director( uPlayerGuid ) {}

    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) override;

    bool RequestAttach( uint32_t uGuid, int iArgument ) override;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override;
    void OnActorHurt( uint32_t uGuid ) override;
    void OnActorKilled( uint32_t uGuid ) override;

    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;
};
