/*
 * Lists each officer for lookup by GUID from construction to destruction, takes him out of play on
 * loading in other modes, and reports his death at most once. m_bDeathTold links loading and
 * killing: a target that was read as destroyed counts as told already.
 */
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"

#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"

#include <utility>

Tovak_ServerEntity_AssassinationTarget::Tovak_ServerEntity_AssassinationTarget( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ), Tovak_ServerEntity_StaticObject( uGuid )
{
    m_usClassification = TovakEntityClass_AssassinationTarget;
    m_eTeam = TOVAK_TEAM_GERMAN;
    SetExtentsIndex( TOVAK_BOX_STANDING );
    s_xTargetList.Add( this );
}

Tovak_ServerEntity_AssassinationTarget::~Tovak_ServerEntity_AssassinationTarget()
{
    s_xTargetList.Remove( this );
}

void Tovak_ServerEntity_AssassinationTarget::Fields( Mireo_RecordCursor& xRecord )
{
    if ( Tovak_OpenRecordPart( xRecord ) )
        Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

void Tovak_ServerEntity_AssassinationTarget::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_StaticObject::ReadChunk( xRecord );
    m_bDeathTold = IsDestroyed();
    // The mode can only take him out: a target whose record has him inactive stays so in an
    // assassination game too.
    SetInactive( IsInactive() || Tovak_Game_Mode::GetGameModeType() != TOVAK_GAME_MODE_ASSASSINATION );
}

void Tovak_ServerEntity_AssassinationTarget::Kill()
{
    // The flag is set before the base's Kill runs, so a repeated call, even one made from within
    // it, ends here.
    if ( std::exchange( m_bDeathTold, true ) )
        return;

    Tovak_ServerEntity_StaticObject::Kill();
    SetInactive( IsInactive() ); // for his solidity
    if ( !IsOut() )
        Tovak_Game_Server::GetStrategy().OnTargetKilled( m_uGuid, m_uLinkedGuid );
}
