/*
 * Tests boxes for the subjects they wait for, and keeps count of the explosives still wanted.
 * UpdateAll sets the counters to zero, then has each watching trigger look for its subject, count
 * itself if it lacks a charge, and pass the outcome to Watch. Explosions come in outside that
 * round, through OnChargeExploded. TakesItem is the one place that matches items to trigger kinds.
 */
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"

#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Item_Type.h"

namespace
{
bool TakesItem( Tovak_Trigger_Kind eKind, int iItemType )
{
    // A trigger for either explosive takes both items. An item other than TNT or the bomb suits no
    // kind.
    const bool bEither = eKind == TOVAK_TRIGGER_EITHER_EXPLOSIVE;
    return ( iItemType == TOVAK_ITEM_TNT && ( bEither || eKind == TOVAK_TRIGGER_TNT ) ) ||
           ( iItemType == TOVAK_ITEM_BOMB && ( bEither || eKind == TOVAK_TRIGGER_BOMB ) );
}
}

Tovak_ServerEntity_VolumeTrigger::Tovak_ServerEntity_VolumeTrigger( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_WatchingTrigger( bActive )
{
    m_usClassification = TovakEntityClass_VolumeTrigger;
    s_xTriggerList.Add( this );
}

Tovak_ServerEntity_VolumeTrigger::~Tovak_ServerEntity_VolumeTrigger()
{
    s_xTriggerList.Remove( this );
}

void Tovak_ServerEntity_VolumeTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xSubject, m_xBox );
    FlagFields( xRecord );
}

void Tovak_ServerEntity_VolumeTrigger::UpdateAll()
{
    // Done in a network game too, where nothing is tested and the counters stay at zero.
    ClearTypeCounters();
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        s_xTriggerList.ForEach( []( Tovak_ServerEntity_VolumeTrigger& xTrigger ) { xTrigger.Test(); } );
}

void Tovak_ServerEntity_VolumeTrigger::Test()
{
    if ( !IsWatching() )
        return;

    const bool bFound = m_xSubject.Find( { m_xBox }, IsOccupied() );
    // The index counts from TOVAK_TRIGGER_TNT and has to stay below 3, so IsExplosive must hold
    // for those three kinds alone.
    if ( !bFound && m_xSubject.IsExplosive() )
        ++s_aiTypeCounters[m_xSubject.m_eKind - TOVAK_TRIGGER_TNT];
    Watch( bFound );
}

void Tovak_ServerEntity_VolumeTrigger::OnChargeExploded( int iItemType, const Mireo_Vector_3& xWhere )
{
    s_xTriggerList.ForEach( [&]( Tovak_ServerEntity_VolumeTrigger& xTrigger ) {
        // Only an occupied trigger can lose its charge; an empty one has nothing to be told.
        if ( xTrigger.IsWatching() && xTrigger.IsOccupied() && TakesItem( xTrigger.m_xSubject.m_eKind, iItemType ) &&
             Tovak_Trigger_Subject::IsPlantedIn( xWhere, xTrigger.m_xBox ) )
            xTrigger.Watch( false );
    } );
}

bool Tovak_ServerEntity_VolumeTrigger::IsTypeCounterPositive( int iItemType )
{
    // For TNT this looks at the TNT and the either-explosive counters, and one above zero is
    // enough.
    return std::ranges::any_of( std::array{ TOVAK_TRIGGER_TNT, TOVAK_TRIGGER_BOMB, TOVAK_TRIGGER_EITHER_EXPLOSIVE },
                                [=]( auto eKind ) { return TakesItem( eKind, iItemType ) && GetTypeCounter( eKind ) > 0; } );
}

bool Tovak_ServerEntity_VolumeTrigger::IsExplosiveWantedAt( int iItemType, const Mireo_Vector_3& xPoint, float fMargin )
{
    // Asks the triggers themselves, since the counters know no place and are filled only by
    // UpdateAll.
    return s_xTriggerList.FindIf( [&]( const Tovak_ServerEntity_VolumeTrigger& xTrigger ) {
        return xTrigger.IsWatching() && !xTrigger.IsOccupied() && TakesItem( xTrigger.m_xSubject.m_eKind, iItemType ) &&
               xTrigger.m_xBox.Grown( fMargin ).ContainsPoint( xPoint );
    } );
}
