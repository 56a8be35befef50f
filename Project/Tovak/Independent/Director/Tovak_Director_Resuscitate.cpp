/*
 * Takes a helper through three steps beside a dead player: walk up, inject, and back away. Only
 * when the last is done does OnStepDone set the patient's revive flag. FindPatient is asked anew
 * in every frame and at each step's end, so the whole is broken off once the patient is gone or no
 * longer needs help.
 */
#include "Director/Tovak_Director_Resuscitate.h"

#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Interface/Tovak_Action.h"

namespace
{
// Metres. The second is beyond the corners of the room that he needs.
constexpr float RESUSCITATE_KNEELING_GAP = 0.7f;
constexpr float RESUSCITATE_CLEAR_DISTANCE = 1.6f;
}

bool Tovak_Director_Resuscitate::Accepts( const Human& xActor ) const
{
    return FindPatient() && xActor.IsPlayer();
}

PuppetStruct Tovak_Director_Resuscitate::GetInstructions( const Human& xActor ) const
{
    const Human* const pxPatient = FindPatient();
    if ( !pxPatient )
        return {};
    if ( GetStep() == STEP_APPROACH )
        return MakeApproachToBody( xActor, *pxPatient, RESUSCITATE_KNEELING_GAP );
    if ( GetStep() == STEP_INJECT )
        return MakePerformance( TOVAK_ANIM_SPECIAL_MORPHINE_INJECT, TOVAK_PUPPET_HIDE_ARMED_ITEM );

    Mireo_Vector_3 xFacing = ( pxPatient->GetPosition() - xActor.GetPosition() ).Horizontal();
    // One who stands exactly on the patient's place has no direction to him, so his own facing
    // serves.
    if ( !std::isnormal( xFacing.Normalise() ) )
        xFacing = xActor.GetOrientation().GetColumn( 2 );
    // He backs off while he still faces the patient: from 0.7 m away, the target at 1.6 m lies 0.9
    // m behind him.
    return MakeApproach( pxPatient->GetPosition() - xFacing * RESUSCITATE_CLEAR_DISTANCE, xFacing, TOVAK_PUPPET_SLOW_APPROACH );
}

void Tovak_Director_Resuscitate::OnStepDone( Human& xActor )
{
    Tovak_ServerEntity_Player* const pxPatient = FindPatient();
    if ( !pxPatient || ( GetStep() == STEP_APPROACH && !HasReachedBody( xActor, *pxPatient ) ) )
        return BreakOff();
    // Counts on the order of the enum: approach, inject, make room.
    if ( GetStep() != STEP_MAKE_ROOM )
        return BeginStep( GetStep() + 1 );

    // From here on FindPatient returns null, so GetAction offers this patient to nobody else.
    pxPatient->SetRevive( true );
    BreakOff();
}

void Tovak_Director_Resuscitate::Watch( Human& )
{
    if ( !FindPatient() )
        BreakOff();
}

bool Tovak_Director_Resuscitate::RequestDetach( uint32_t uGuid, int iArgument )
{
    // In the last step the answer is yes, but nothing is broken off, and the revival still comes.
    return GetStep() == STEP_MAKE_ROOM || Tovak_Director_Solo::RequestDetach( uGuid, iArgument );
}

void Tovak_Director_Resuscitate::OnBrokenOff()
{
    if ( Tovak_ServerEntity_Player* const pxHelper = FindPlayer() )
        pxHelper->SendDirectorActionDone( false );
}

Tovak_Action_Type Tovak_Director_Resuscitate::GetAction( bool bAskerIsFree ) const
{
    if ( bAskerIsFree )
        return !IsBusy() && FindPatient() ? TovakAction_Resuscitate : TovakAction_None;
    return IsBusy() && GetStep() != STEP_MAKE_ROOM ? TovakAction_StopResuscitating : TovakAction_None;
}

Tovak_ServerEntity_Player* Tovak_Director_Resuscitate::FindPatient() const
{
    Tovak_ServerEntity_Player* const pxPatient = Tovak_ServerEntity_Player::FindByGuid( m_uOwnerGuid );
    return pxPatient && pxPatient->IsDestroyed() && !pxPatient->IsInactive() && !pxPatient->GetRevive() ? pxPatient : nullptr;
}
