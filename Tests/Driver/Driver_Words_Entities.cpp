// The entities of the running program.

#include "Driver/Driver.h"

#include "Entity/Mireo_Entity_System.h"

#include <cxxabi.h>
#include <map>

namespace
{
std::string GetClassName( const Mireo_Entity& xEntity )
{
    const char* const szMangled = typeid( xEntity ).name();
    const std::unique_ptr<char, void ( * )( void* )> szName( abi::__cxa_demangle( szMangled, nullptr, nullptr, nullptr ), free );
    return szName ? szName.get() : szMangled;
}

template <class T> void PrintHalves( const char* szSide, Mireo_HashedList<T>& xList )
{
    std::map<std::pair<uint16_t, std::string>, int> xCounts;
    xList.ForEach( [&]( const T& xEntity ) { ++xCounts[{ xEntity.GetClassification(), GetClassName( xEntity ) }]; } );
    for ( const auto& [xClass, iCount] : xCounts )
        Driver::Print( "  %s 0x%04X %s: %d", szSide, xClass.first, xClass.second.c_str(), iCount );
}
}

DRIVER_WORD( "print entities", "", "how many server and client halves there are of each class" )
{
    Driver::Print( "entities: %d server, %d client", Mireo_Entity_System::s_xServerEntities.GetCount(),
                   Mireo_Entity_System::s_xClientEntities.GetCount() );
    PrintHalves( "server", Mireo_Entity_System::s_xServerEntities );
    PrintHalves( "client", Mireo_Entity_System::s_xClientEntities );
}
