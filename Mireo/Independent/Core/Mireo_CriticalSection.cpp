/*
 * Wraps one recursive mutex for the whole process; each Enter needs its own Leave on the same
 * thread.
 */
#include "Core/Mireo_CriticalSection.h"

#include <mutex>
#include <type_traits>

namespace
{
constinit std::recursive_mutex s_xProcessLock;
static_assert( std::is_trivially_destructible_v<std::recursive_mutex>, "destructors of global objects may still lock" );
}

void Mireo_CriticalSection::Enter()
{
    s_xProcessLock.lock();
}

void Mireo_CriticalSection::Leave()
{
    s_xProcessLock.unlock();
}
