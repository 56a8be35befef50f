/*
 * Holds the one environment in an optional: CreateEnvironment fills it, and Initialise, Shutdown
 * and Reset all empty it. Pointers to the environment are invalid after that.
 */
#include "Rendering/Mireo_Env_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"

#include <optional>

namespace
{
std::optional<Mireo_Env> s_xEnvironment;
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
    // The regions seen are only ever added to during a frame, so without this they would pile up.
    s_xEnvironment->m_uRequiredRegionsSeen = 0;
    s_xEnvironment->m_uRegionsSeen = 0;
}

Mireo_Env* Mireo_Env_System::CreateEnvironment( std::string_view xName )
{
    // A later call with the same name gets the existing environment with all its contents, not an
    // empty one.
    if ( !s_xEnvironment )
        return &s_xEnvironment.emplace( xName );

    if ( !MIREO_VERIFY( Mireo_String::EqualsIgnoreCase( s_xEnvironment->GetName(), xName ),
                        "Mireo does not support multiple environments. Is this an object, shape or hierarchy that's been "
                        "exported incorrectly?" ) )
        return nullptr;
    return &*s_xEnvironment;
}

Mireo_Env* Mireo_Env_System::GetEnvironment()
{
    return s_xEnvironment ? &*s_xEnvironment : nullptr;
}
