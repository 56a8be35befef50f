#pragma once

// A director who leads one human at a time through a row of steps. A derived class names the steps, gives the instructions of
// each, and says what comes after it.
//
// No step holds him for good: tasks that he can't finish, because a wall is in his way or nobody shows his animation, count as
// done after a while. When he falls, vanishes or is made inactive, the whole is broken off.

#include "Director/Tovak_Director.h"

class Tovak_ServerEntity_Player;

class Tovak_Director_Solo : public Tovak_Director
{
public:
    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) final;

    bool RequestAttach( uint32_t uGuid, int iArgument ) final;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override; // breaks off
    void OnActorHurt( uint32_t uGuid ) final { OnActorKilled( uGuid ); }
    void OnActorKilled( uint32_t uGuid ) final;

    bool IsBusy() const final { return m_uActorGuid != MIREO_GUID_UNREGISTERED; }

protected:
    using Human = Tovak_ServerEntity_Human;
    using Tovak_Director::Tovak_Director;

    // He begins with step 0.
    virtual bool Accepts( const Human& xActor ) const = 0;
    virtual PuppetStruct GetInstructions( const Human& xActor ) const = 0; // of the present step; asked again after a load
    virtual void OnStepDone( Human& xActor ) = 0;                          // in every frame of a step without tasks
    virtual void Watch( Human& /*xActor*/ ) {}                             // in every frame
    virtual void OnBrokenOff() {}                                          // he may have vanished

    void Process() final;
    void StepFields( Mireo_RecordCursor& xRecord, int iLastStep ); // for a StateFields

    void BeginStep( int iStep );
    void Release();
    void BreakOff();

    int GetStep() const { return m_iStep; }
    bool IsLeading( uint32_t uGuid ) const { return IsBusy() && uGuid == m_uActorGuid; }
    Human* FindActor() const;
    Tovak_ServerEntity_Player* FindPlayer() const; // the same, if he is one

    // He stops so many metres short of one who lies there, and faces him.
    static PuppetStruct MakeApproachToBody( const Human& xActor, const Human& xBody, float fGap );
    static bool HasReachedBody( const Human& xActor, const Human& xBody );
    static bool WillReachBody( const Human& xActor, const Human& xBody, float fGap ); // by the straight way that he is led

    // He stands still and plays it to its end, with his whole body: he neither holds his weapon as usual nor looks through it.
    static PuppetStruct MakePerformance( int eAnim, uint32_t uMoreFlags = 0 );

private:
    uint32_t m_uActorGuid = MIREO_GUID_UNREGISTERED;
    int32_t m_iStep = 0;
    bool m_bInstructed = false; // he has the instructions of that step
    float m_fStepSeconds = 0.0f;
};
