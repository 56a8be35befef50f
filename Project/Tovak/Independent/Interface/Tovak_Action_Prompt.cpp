#include "Interface/Tovak_Action_Prompt.h"

#include "Core/Mireo_Assert.h"

void Tovak_Action_Prompt::Reset()
{
    MIREO_PENDING( "forget the offer" );
}

void Tovak_Action_Prompt::HudPass()
{
    MIREO_PENDING( "show the prompts" );
}

bool Tovak_Action_Prompt::HandleOffer( const Mireo_Message* )
{
    return MIREO_PENDING( "keep an offer" );
}
