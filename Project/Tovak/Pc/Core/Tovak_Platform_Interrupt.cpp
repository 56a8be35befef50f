/*
 * Reports each interrupt condition on this platform as not met, so a call to Activate counts as a
 * failure.
 */
#include "Core/Tovak_Platform_Interrupt.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Platform_Interrupt::IsConditionMet( Tovak_Interrupt_Id eKind )
{
    MIREO_ASSERT( eKind >= TOVAK_INTERRUPT_CHAT_LOST && eKind <= TOVAK_INTERRUPT_START_UP_CHECK, "unhandled interrupt" );
    return false;
}

void Tovak_Platform_Interrupt::Activate( Tovak_Interrupt_Id /*eKind*/ )
{
    MIREO_FAIL( "Unrecognised case" );
}
