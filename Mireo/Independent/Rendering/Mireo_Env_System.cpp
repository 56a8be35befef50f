#include "Rendering/Mireo_Env_System.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <cctype>
#include <optional>

namespace
{
std::optional<Mireo_Env> s_xEnvironment;

bool Env_IsSameName( std::string_view xA, std::string_view xB )
{
    return std::ranges::equal( xA, xB, []( uint8_t ucA, uint8_t ucB ) { return std::tolower( ucA ) == std::tolower( ucB ); } );
}
}

void Mireo_Env_System::Initialise()
{
    Reset();
}

void Mireo_Env_System::Shutdown()
{
    Reset();
}

void Mireo_Env_System::Reset()
{
    s_xEnvironment.reset();
}

void Mireo_Env_System::Update()
{
    if ( !s_xEnvironment )
        return;
    s_xEnvironment->m_uRequiredRegionsSeen = 0;
    s_xEnvironment->m_uRegionsSeen = 0;
}

Mireo_Env* Mireo_Env_System::CreateEnvironment( std::string_view xName )
{
    if ( !s_xEnvironment )
        return &s_xEnvironment.emplace( xName );

    if ( !MIREO_VERIFY( Env_IsSameName( s_xEnvironment->GetName(), xName ),
                        "Mireo does not support multiple environments. Is this an object, shape or hierarchy that's been "
                        "exported incorrectly?" ) )
        return nullptr;
    return &*s_xEnvironment;
}

Mireo_Env* Mireo_Env_System::GetEnvironment()
{
    return s_xEnvironment ? &*s_xEnvironment : nullptr;
}
