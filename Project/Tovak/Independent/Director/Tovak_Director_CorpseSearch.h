#pragma once

// Belongs to a director object that is made for one search: it leads a player to a body, and lets him take what is on it. However
// that ends, the object goes.

#include "Director/Tovak_Director_Solo.h"

class Tovak_Director_CorpseSearch final : public Tovak_Director_Solo
{
public:
    Tovak_Director_CorpseSearch( uint32_t uObjectGuid, uint32_t uBodyGuid )
        : Tovak_Director_Solo( uObjectGuid ), m_uBodyGuid( uBodyGuid )
    {
    }

    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;
    static bool CanBegin( const Human& xActor, const Human& xBody ); // no wall or counter keeps him from it

private:
    enum Step
    {
        STEP_APPROACH,
        STEP_SEARCH
    };

    bool Accepts( const Human& xActor ) const override;
    PuppetStruct GetInstructions( const Human& xActor ) const override;
    void OnStepDone( Human& xActor ) override;
    void Watch( Human& xActor ) override;
    void OnBrokenOff() override;

    Human* FindBody() const; // null unless he still lies there

    uint32_t m_uBodyGuid;
};
