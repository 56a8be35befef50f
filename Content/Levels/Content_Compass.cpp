/*
 * Sets up reactions to mission events that switch an objective's marker from one place to another.
 * Lead first adds a hidden marker for each new target, then gives each leg a trigger volume, which
 * wakes on xBegins and sleeps again on the events in axEnds. ShowOnly ties each volume's firing to
 * one marker and hides the others.
 */
#include "Levels/Content_Compass.h"

#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"

#include <algorithm>

namespace Content_Compass
{
Tovak_ServerEntity_Event_Game& AddPlace( Content_Mission& x, const Tovak_ServerEntity_Event_Game& xObjective,
                                         const Content_Spot& xSpot, bool bShown )
{
    auto& xPlace = x.Add<Tovak_ServerEntity_Event_Game>( "", bShown, xObjective.m_eKind, xObjective.m_iOrder );
    xPlace.m_xPosition = x.Point( xSpot );
    return xPlace;
}

Tovak_ServerEntity_Event_Game& AddPlaceOf( Content_Mission& x, const Tovak_ServerEntity_Event_Game& xObjective,
                                           const Mireo_ServerEntity& xQuarry )
{
    auto& xPlace = x.Add<Tovak_ServerEntity_Event_Game>( "", false, xObjective.m_eKind, xObjective.m_iOrder );
    xPlace.m_xPosition = xObjective.m_xPosition;
    xPlace.m_uQuarryGuid = xQuarry.GetGuid();
    return xPlace;
}

void ShowOnly( Content_Mission& x, Event xWhen, const Places& apxPlaces, const Tovak_ServerEntity_Event_Game* pxShown )
{
    // With null nothing is activated, and the loop below hides all the places.
    if ( pxShown )
        x.When( xWhen, { x.Activate( *pxShown ) } );
    for ( const auto* const pxPlace : apxPlaces )
        if ( pxPlace != pxShown )
            x.When( xWhen, { x.Deactivate( *pxPlace ) } );
}

void Lead( Content_Mission& x, Places& apxPlaces, std::span<const Leg> axLegs, Event xBegins,
           std::initializer_list<Event> axEnds )
{
    // Places are told apart by position alone, so legs to the same spot share one.
    const auto fnFind = [&]( const Leg& xLeg ) {
        return std::ranges::find( apxPlaces, x.Point( xLeg.m_xTo ), &Tovak_ServerEntity_Event_Game::m_xPosition );
    };
    // The list must be complete before the first ShowOnly, which hides just the places it is
    // given. It must start with the objective, whose kind and order the new ones take.
    for ( const Leg& xLeg : axLegs )
        if ( fnFind( xLeg ) == apxPlaces.end() )
            apxPlaces.push_back( &AddPlace( x, *apxPlaces.front(), xLeg.m_xTo, false ) );

    for ( const Leg& xLeg : axLegs )
    {
        auto& xFrom = x.Add<Tovak_ServerEntity_VolumeTrigger>( "", CONTENT_ASLEEP );
        xFrom.m_xBox = x.Box( xLeg.m_xFrom, xLeg.m_fBottom, xLeg.m_fTop );
        xFrom.m_bStaysActive = true;
        x.When( xBegins, { x.Activate( xFrom ) } );
        ShowOnly( x, x.Triggered( xFrom ), apxPlaces, *fnFind( xLeg ) );
        for ( const Event xEnd : axEnds )
            x.When( xEnd, { x.Deactivate( xFrom ) } );
    }
}
}
