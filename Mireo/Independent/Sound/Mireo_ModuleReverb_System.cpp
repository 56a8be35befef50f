/*
 * Looks up the reverb for a position through the module that contains it, and falls back to the
 * level's default. AllocateModuleReverbs must run before SetModuleReverb, and only once between
 * resets.
 */
#include "Sound/Mireo_ModuleReverb_System.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Module_System.h"

namespace
{
struct ModuleReverb_Level
{
    // One entry a module, NOT_SET until it is given a type. Empty means that the level has no such
    // data, which is no error: lookups then give the default without a report.
    std::vector<int> m_aiTypes;
    int m_iDefaultType = 0;
};
ModuleReverb_Level s_xReverb;

bool ModuleReverb_CheckModule( int iModule )
{
    return MIREO_VERIFY( iModule >= 0 && iModule < std::ssize( s_xReverb.m_aiTypes ),
                         "iModule>=0 && iModule<s_iNumberOfModules" );
}
}

void Mireo_ModuleReverb_System::Reset()
{
    s_xReverb = {};
}

void Mireo_ModuleReverb_System::SetDefaultReverb( int iType )
{
    s_xReverb.m_iDefaultType = iType;
}

void Mireo_ModuleReverb_System::AllocateModuleReverbs( int iNumberOfModules )
{
    if ( MIREO_VERIFY( s_xReverb.m_aiTypes.empty(), "Module reverb data already allocated" ) )
        s_xReverb.m_aiTypes.assign( iNumberOfModules, NOT_SET );
}

void Mireo_ModuleReverb_System::SetModuleReverb( int iModule, int iType )
{
    if ( ModuleReverb_CheckModule( iModule ) )
        s_xReverb.m_aiTypes[iModule] = iType;
}

int Mireo_ModuleReverb_System::GetModuleReverb( int iModule )
{
    return !s_xReverb.m_aiTypes.empty() && ModuleReverb_CheckModule( iModule ) ? s_xReverb.m_aiTypes[iModule] : NOT_SET;
}

int Mireo_ModuleReverb_System::GetReverbAtPosition( const Mireo_Vector_3& xPosition )
{
    // The table is indexed by module number, so with a count that differs from the module
    // system's, no entry could be relied on.
    if ( s_xReverb.m_aiTypes.empty() ||
         !MIREO_VERIFY( std::ssize( s_xReverb.m_aiTypes ) == Mireo_Module_System::GetNumberOfModules(),
                        "Incorrect number of modules in reverb system" ) )
        return s_xReverb.m_iDefaultType;

    const int iModule = Mireo_Module_System::GetModuleOfPoint( xPosition );
    const int iType = iModule != MIREO_NO_MODULE ? GetModuleReverb( iModule ) : NOT_SET;
    return iType != NOT_SET ? iType : s_xReverb.m_iDefaultType;
}
