#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"

#include "Core/Mireo_Assert.h"

Tovak_Game_Mode_Strategy_Client& Tovak_Game_Mode_Strategy_Client::Get( Tovak_Game_Mode_Type eMode )
{
    static Tovak_Game_Mode_Strategy_Client s_xLocal;
    if ( TOVAK_GAME_MODES_NETWORKED & eMode )
        MIREO_PENDING( "the strategies of the network modes" );
    return s_xLocal;
}

int Tovak_Game_Mode_Strategy_Client::GetMarkerPositions( const Tovak_ClientEntity_Player&, Mireo_Vector_3&, Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "find the nearest team mates" );
}
