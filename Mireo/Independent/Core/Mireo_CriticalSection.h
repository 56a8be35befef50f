#pragma once

// The lock that guards the free list of the message pool. The thread that holds it may enter again. It works from before the
// first constructor of a global object until after the last destructor.

class Mireo_CriticalSection
{
public:
    static void Enter();
    static void Leave();

    // Holds the lock for as long as it lives.
    class Lock
    {
    public:
        Lock() { Enter(); }
        ~Lock() { Leave(); }
        Lock( const Lock& ) = delete;
        Lock& operator=( const Lock& ) = delete;
    };
};
