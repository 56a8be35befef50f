#include "Entity/Dynamic/Tovak_ServerEntity_BadGuy.h"

void Tovak_ServerEntity_BadGuy::EnterIdle()
{
    MIREO_PENDING( "badguy: EnterIdle" );
}

void Tovak_ServerEntity_BadGuy::EnterSuspicious()
{
    MIREO_PENDING( "badguy: EnterSuspicious" );
}

void Tovak_ServerEntity_BadGuy::EnterAlerted()
{
    MIREO_PENDING( "badguy: EnterAlerted" );
}

void Tovak_ServerEntity_BadGuy::EnterAlertedState( Tovak_BadGuyAIAlertedState )
{
    MIREO_PENDING( "badguy: EnterAlertedState" );
}

void Tovak_ServerEntity_BadGuy::EnterFollowingGoal()
{
    MIREO_PENDING( "badguy: EnterFollowingGoal" );
}

void Tovak_ServerEntity_BadGuy::EnterTakenHostage( uint32_t )
{
    MIREO_PENDING( "badguy: EnterTakenHostage" );
}

void Tovak_ServerEntity_BadGuy::EndHostage()
{
    MIREO_PENDING( "badguy: EndHostage" );
}

void Tovak_ServerEntity_BadGuy::UpdateSuspicious()
{
    MIREO_PENDING( "badguy: UpdateSuspicious" );
}

void Tovak_ServerEntity_BadGuy::UpdateAlerted()
{
    MIREO_PENDING( "badguy: UpdateAlerted" );
}

void Tovak_ServerEntity_BadGuy::UpdateFollowingGoal()
{
    MIREO_PENDING( "badguy: UpdateFollowingGoal" );
}

void Tovak_ServerEntity_BadGuy::UpdateHostage()
{
    MIREO_PENDING( "badguy: UpdateHostage" );
}

void Tovak_ServerEntity_BadGuy::OnTakenHostage()
{
    MIREO_PENDING( "badguy: OnTakenHostage" );
}

void Tovak_ServerEntity_BadGuy::SetInCover( bool )
{
    MIREO_PENDING( "badguy: SetInCover" );
}

void Tovak_ServerEntity_BadGuy::LeaveCover()
{
    MIREO_PENDING( "badguy: LeaveCover" );
}
