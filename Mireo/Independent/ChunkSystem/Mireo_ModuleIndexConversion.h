#pragma once

// For chunks that hold something for each of the level's modules. One that was made for another number of modules belongs to
// another export of the level, and none of its indices means anything.

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Module_System.h"

class Mireo_ModuleIndexConversion
{
public:
    explicit Mireo_ModuleIndexConversion( uint32_t uModulesInChunk )
    {
        const bool bConversionValid = uModulesInChunk == static_cast<uint32_t>( Mireo_Module_System::GetNumberOfModules() );
        m_uNumberOfModules = MIREO_VERIFY( bConversionValid, "Number of modules changed" ) ? uModulesInChunk : 0;
    }

    // A valid index into the level's modules, or MIREO_NO_MODULE.
    int Convert( uint32_t uIndexInChunk ) const
    {
        return uIndexInChunk < m_uNumberOfModules ? static_cast<int>( uIndexInChunk ) : MIREO_NO_MODULE;
    }

private:
    uint32_t m_uNumberOfModules;
};
