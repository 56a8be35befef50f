/*
 * Leads a player to a body, plays a search animation chosen by his posture, and ends with
 * SearchBody on it. The good end and the bad one both run through BreakOff, whose hook marks the
 * owning object for deletion. Watch gives up as soon as FindBody no longer accepts the body.
 */
#include "Director/Tovak_Director_CorpseSearch.h"

#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Interface/Tovak_Action.h"

namespace
{
// Metres. One who lies has his head well before his place.
constexpr float SEARCH_KNEELING_GAP = 0.7f;
constexpr float SEARCH_LYING_GAP = 1.1f;

float Search_GetGap( const Tovak_ServerEntity_Human& xActor )
{
    return xActor.GetPosture() == TOVAK_HUMAN_POSTURE_PRONE ? SEARCH_LYING_GAP : SEARCH_KNEELING_GAP;
}
}

bool Tovak_Director_CorpseSearch::Accepts( const Human& xActor ) const
{
    return xActor.IsPlayer();
}

PuppetStruct Tovak_Director_CorpseSearch::GetInstructions( const Human& xActor ) const
{
    const bool bLying = xActor.GetPosture() == TOVAK_HUMAN_POSTURE_PRONE;
    if ( GetStep() == STEP_SEARCH )
        return MakePerformance( bLying ? TOVAK_ANIM_SPECIAL_PRONE_SEARCHBODY : TOVAK_ANIM_SPECIAL_CROUCH_SEARCHBODY,
                                TOVAK_PUPPET_HIDE_ARMED_ITEM );
    return FindBody() ? MakeApproachToBody( xActor, *FindBody(), Search_GetGap( xActor ) ) : PuppetStruct{};
}

void Tovak_Director_CorpseSearch::OnStepDone( Human& xActor )
{
    Human* const pxBody = FindBody();
    if ( pxBody && GetStep() == STEP_APPROACH && HasReachedBody( xActor, *pxBody ) )
        return BeginStep( STEP_SEARCH );

    if ( GetStep() == STEP_SEARCH )
        FindPlayer()->SearchBody( pxBody, TOVAK_ITEM_NULL, true );
    // Arriving too far from the body, or with something in between, ends here as well. Release
    // would leave the object standing, since only BreakOff calls OnBrokenOff.
    BreakOff();
}

void Tovak_Director_CorpseSearch::Watch( Human& )
{
    if ( !FindBody() )
        BreakOff();
}

void Tovak_Director_CorpseSearch::OnBrokenOff()
{
    if ( auto* const pxObject = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uOwnerGuid ) )
        pxObject->MarkForDeletion();
}

Tovak_Action_Type Tovak_Director_CorpseSearch::GetAction( bool bAskerIsFree ) const
{
    return IsBusy() && !bAskerIsFree ? TovakAction_StopSearching : TovakAction_None;
}

bool Tovak_Director_CorpseSearch::CanBegin( const Human& xActor, const Human& xBody )
{
    // The gap is the one that GetInstructions will use, so the check and the walk aim at the same
    // place.
    return WillReachBody( xActor, xBody, Search_GetGap( xActor ) );
}

Tovak_ServerEntity_Human* Tovak_Director_CorpseSearch::FindBody() const
{
    Human* const pxBody = Human::FindByGuid( m_uBodyGuid );
    // A body that somebody carries is refused, but one in a vehicle counts as carried too and may
    // be searched.
    return pxBody && pxBody->IsDying() && !pxBody->IsInactive() && ( !pxBody->IsCarried() || pxBody->m_bInVehicle ) ? pxBody
                                                                                                                    : nullptr;
}
