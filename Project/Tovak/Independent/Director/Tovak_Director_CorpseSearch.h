#pragma once

// Belongs to a director object that is made for one search: it leads a player to a body, and lets him take what is on it.

#include "Director/Tovak_Director.h"

class Tovak_Director_CorpseSearch final : public Tovak_Director
{
public:
    explicit Tovak_Director_CorpseSearch( uint32_t uObjectGuid ) : Tovak_Director( uObjectGuid ) {}

    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) override;

    bool RequestAttach( uint32_t uGuid, int iArgument ) override;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override;
    void OnActorHurt( uint32_t uGuid ) override;
    void OnActorKilled( uint32_t uGuid ) override;

    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;
};
