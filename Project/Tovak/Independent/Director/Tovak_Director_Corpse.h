#pragma once

// Belongs to a human: once he lies dead or wounded, it lets another lift him, carry him and put him down. From the lifting on the
// body is attached to it as well, and plays its half of each motion.

#include "Director/Tovak_Director_Solo.h"

class Tovak_Director_Corpse final : public Tovak_Director_Solo
{
public:
    explicit Tovak_Director_Corpse( uint32_t uBodyGuid ) : Tovak_Director_Solo( uBodyGuid ) {}

    void GetPuppetInstructions( Human& xHuman, PuppetStruct& xInstructions ) override;
    bool RequestDetach( uint32_t uGuid, int bDrop ) override; // else he lowers it gently
    Tovak_Action_Type GetAction( bool bAskerIsFree ) const override;
    bool IsInReachOf( const Human& xAsker ) const override;

private:
    // They stand in records.
    enum Step
    {
        STEP_APPROACH,
        STEP_LIFT,
        STEP_CARRY,
        STEP_LOWER,
        STEP_DROP
    };

    bool Accepts( const Human& xActor ) const override;
    PuppetStruct GetInstructions( const Human& xActor ) const override;
    void OnStepDone( Human& xActor ) override;
    void Watch( Human& xActor ) override;
    void OnBrokenOff() override;
    void StateFields( Mireo_RecordCursor& xRecord ) override { StepFields( xRecord, STEP_DROP ); }

    void Lift( Human& xCarrier, Human& xBody );
    void PutDown();
    void ShowBody( const Human& xBody, int eAnim );

    Human* FindBody() const;
    Human* FindLooseBody() const; // null unless he is there to be lifted
    bool IsBodyAloft() const { return GetStep() != STEP_APPROACH; }
    int ChooseBodyAnim() const;

    int m_eBodyAnim = -1; // as his client halves were last told
};
