#include "Scoring/Tovak_Score_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Score_System::InitialiseServer()
{
    MIREO_PENDING( "make the server's score objects" );
}

void Tovak_Score_System::ShutdownServer()
{
    MIREO_PENDING( "free the server's score objects" );
}

void Tovak_Score_System::ResetServer()
{
    MIREO_PENDING( "clear the server's scores" );
}

void Tovak_Score_System::InitialiseClient()
{
    MIREO_PENDING( "make the client's score objects" );
}

void Tovak_Score_System::ShutdownClient()
{
    MIREO_PENDING( "free the client's score objects" );
}

void Tovak_Score_System::ResetClient()
{
    MIREO_PENDING( "clear the client's scores" );
}

bool Tovak_Score_System::IsClientRunning()
{
    return MIREO_PENDING( "tell whether the client half is set up" );
}

void Tovak_Score_System::ShowResults()
{
    MIREO_PENDING( "bring the client's scores up to date" );
}

Tovak_PointsOfFame* Tovak_Score_System::GetPointsOfFame( uint32_t /*uPlayerGuid*/ )
{
    return MIREO_PENDING( "find the list in the player's slot" );
}
