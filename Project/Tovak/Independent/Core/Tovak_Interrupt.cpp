#include "Core/Tovak_Interrupt.h"

#include "Core/Mireo_Assert.h"

void Tovak_Interrupt::Update()
{
    MIREO_PENDING( "poll the interrupts and show the next" );
}

bool Tovak_Interrupt::CanClearCurrent()
{
    return MIREO_PENDING( "ask the current interrupt" );
}

void Tovak_Interrupt::ClearCurrent()
{
    MIREO_PENDING( "end the current interrupt" );
}

int Tovak_Interrupt::DismissCurrent()
{
    return MIREO_PENDING( "end and disable the current interrupt" );
}
