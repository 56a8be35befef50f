#pragma once

// The reverb type of each of the level's modules, from its chunk until Reset. Type 0 is no reverb.

struct Mireo_Vector_3;

class Mireo_ModuleReverb_System
{
public:
    static constexpr int NOT_SET = -1; // the default holds there

    static void Initialise() { Reset(); }
    static void Shutdown() { Reset(); }
    static void Reset();

    static void SetDefaultReverb( int iType );
    static void AllocateModuleReverbs( int iNumberOfModules );
    static void SetModuleReverb( int iModule, int iType );

    static int GetModuleReverb( int iModule );
    static int GetReverbAtPosition( const Mireo_Vector_3& xPosition );
};
