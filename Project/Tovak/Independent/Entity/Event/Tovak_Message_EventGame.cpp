/*
 * Packs a server objective into a message and unpacks it into the client's copy. Kind and three
 * flags share one word, so Pack and Apply must agree on its bits.
 */
#include "Entity/Event/Tovak_Message_EventGame.h"

#include "Entity/Event/Tovak_ClientEntity_EventGame.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Network/Mireo_NetMsg.h"

namespace
{
constexpr uint32_t GAME_EVENT_VISIBLE = 1u << 29;
constexpr uint32_t GAME_EVENT_COMPLETED = 1u << 30;
constexpr uint32_t GAME_EVENT_FAILED = 1u << 31;
// All 29 bits below the lowest flag.
constexpr uint32_t GAME_EVENT_KIND_MASK = GAME_EVENT_VISIBLE - 1;

constexpr float GAME_EVENT_MOVE_THRESHOLD = 0.01f;
}

Tovak_Message_EventGame Tovak_Message_EventGame::Pack( const Tovak_ServerEntity_Event_Game& xEvent )
{
    // The kind must fit in those 29 bits, or it would set flags. Kind 2, visible and completed,
    // gives 0x60000002.
    return { xEvent.m_xPosition, xEvent.m_iOrder,
             xEvent.m_eKind | ( xEvent.IsVisible() ? GAME_EVENT_VISIBLE : 0 ) |
                 ( xEvent.m_bCompleted ? GAME_EVENT_COMPLETED : 0 ) | ( xEvent.m_bFailed ? GAME_EVENT_FAILED : 0 ) };
}

void Tovak_Message_EventGame::Apply( Tovak_ClientEntity_EventGame& xEvent, float fTime ) const
{
    const int32_t iKind = m_uKindAndFlags & GAME_EVENT_KIND_MASK;
    xEvent.SetPosition( m_xPosition, fTime );
    // The mask leaves no negative number, so one upper limit is enough; a kind beyond it becomes
    // none instead of an enum value nobody knows.
    xEvent.SetValue( iKind <= TOVAK_GOAL_OBJECTIVE_GROUP ? Tovak_Goal_Kind{ iKind } : TOVAK_GOAL_NONE, fTime );
    xEvent.SetFlags( { .m_iOrder = m_iOrder,
                       .m_bVisible = ( m_uKindAndFlags & GAME_EVENT_VISIBLE ) != 0,
                       .m_bCompleted = ( m_uKindAndFlags & GAME_EVENT_COMPLETED ) != 0,
                       .m_bFailed = ( m_uKindAndFlags & GAME_EVENT_FAILED ) != 0 },
                     fTime );
}

void Tovak_Message_EventGame::RegisterFields( Mireo_NetMsg& xType )
{
    xType.Register( &Tovak_Message_EventGame::m_xPosition, Mireo_Threshold_Magnitude, GAME_EVENT_MOVE_THRESHOLD );
    xType.Register( &Tovak_Message_EventGame::m_iOrder, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_EventGame::m_uKindAndFlags, Mireo_Threshold_AnyChange );
}
