/*
 * A human is led to a dead or wounded body, lifts it, carries it about and lowers or drops it. The
 * body is the director's owner, and while it is aloft it gets its instructions here as well, so
 * that its animation matches the carrier's step. Carrier and body hold each other's GUID and the
 * body is locked; Lift sets these links and PutDown clears them. Whatever ends the carrying goes
 * through BreakOff, and OnBrokenOff then lays the body down.
 */
#include "Director/Tovak_Director_Corpse.h"

#include "Core/Mireo_LOS.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Interface/Tovak_Action.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

#include <utility>

namespace
{
constexpr float CARRY_WALKING_SPEED = 0.3f; // metres a second

// Metres. The animations have the body lie that far before the carrier's feet.
constexpr float CARRY_LIFTING_GAP = 0.6f;
constexpr float CARRY_ROOM_OF_DEAD = 1.0f;
constexpr float CARRY_ROOM_OF_WOUNDED = 1.9f; // he stretches out again
constexpr float CARRY_ROOM_BEHIND = 0.4f;
constexpr float CARRY_ROOM_ASIDE_OF_DEAD = 1.0f; // he lies across, his head to the carrier's left
constexpr float CARRY_PROBE_HEIGHT = 0.4f;

constexpr uint32_t CARRY_HANDS_FULL = TOVAK_PUPPET_HIDE_ARMED_ITEM | TOVAK_PUPPET_NO_ITEM_OFFERS | TOVAK_PUPPET_EMPTY_HANDS;

// Y points down, so the ray starts above the feet and passes over low obstacles. The result is
// capped at fMost: getting fMost back means nothing static is nearer.
float Carry_MeasureRoom( const Mireo_Vector_3& xFeet, const Mireo_Vector_3& xDirection, float fMost )
{
    const Mireo_Vector_3 xFrom = xFeet - Mireo_Vector_3{ 0.0f, CARRY_PROBE_HEIGHT, 0.0f };
    return std::min( Mireo_LOS::TestStaticLOS( { xFrom, xDirection, MIREO_GUID_UNREGISTERED, fMost } ).m_fDistanceToIntersection,
                     fMost );
}

// So far back from a wall that way that there is the room he needs, if there is any behind him.
Mireo_Vector_3 Carry_MakeRoom( const Mireo_Vector_3& xFeet, const Mireo_Vector_3& xDirection, float fNeeded, float fBehind )
{
    // With 1.0 needed and a wall at 0.7, 0.3 is lacking. If 0.4 is to stay free behind, the probe
    // goes back 0.7: open ground gives the full 0.3, a wall at 0.5 gives 0.1, and one at 0.3 gives
    // a negative value, so no move.
    const float fLacking = fNeeded - Carry_MeasureRoom( xFeet, xDirection, fNeeded );
    const float fSpare = Carry_MeasureRoom( xFeet, -xDirection, fLacking + fBehind ) - fBehind;
    return -xDirection * std::max( fSpare, 0.0f );
}

// Where the carrier stands, or so far aside that it doesn't lie in a wall that he faces or walks along.
Mireo_Vector_3 Carry_FindRestingPlace( const Tovak_ServerEntity_Human& xBody )
{
    const Mireo_Vector_3 xAhead = xBody.GetOrientation().GetColumn( 2 ), xRight = { xAhead.z, 0.0f, -xAhead.x };
    const float fNeeded = xBody.IsDestroyed() ? CARRY_ROOM_OF_DEAD : CARRY_ROOM_OF_WOUNDED;
    const Mireo_Vector_3 xPlace = xBody.GetPosition() + Carry_MakeRoom( xBody.GetPosition(), xAhead, fNeeded, CARRY_ROOM_BEHIND );
    if ( !xBody.IsDestroyed() )
        return xPlace;

    // The sides are measured from where the body will lie, 0.6 ahead, or from the wall if that is
    // nearer, so the probes don't start behind it.
    const Mireo_Vector_3 xMiddle = xPlace + xAhead * Carry_MeasureRoom( xPlace, xAhead, CARRY_LIFTING_GAP );
    Mireo_Vector_3 xAside = xPlace;
    // Each side yields only what the other can spare. A wall at 0.7 on the right with the left
    // open moves him 0.3 to the left; walls at 0.7 on both sides leave him where he is.
    for ( const Mireo_Vector_3& xSide : { xRight, -xRight } )
        xAside += Carry_MakeRoom( xMiddle, xSide, CARRY_ROOM_ASIDE_OF_DEAD, CARRY_ROOM_ASIDE_OF_DEAD );

    // Not off a gallery or a flight of stairs.
    constexpr float DEEPEST = CARRY_PROBE_HEIGHT + 0.5f;
    // The probe starts 0.4 above the feet and reaches 0.9 down, so the floor must lie less than
    // 0.5 below them. Otherwise the sideways move is given up, but the step back is kept.
    return Carry_MeasureRoom( xAside, { 0.0f, 1.0f, 0.0f }, DEEPEST ) < DEEPEST ? xAside : xPlace;
}
}

// ---- The steps ----

bool Tovak_Director_Corpse::Accepts( const Human& xActor ) const
{
    return FindLooseBody() && xActor.GetPosture() != TOVAK_HUMAN_POSTURE_PRONE;
}

void Tovak_Director_Corpse::GetPuppetInstructions( Human& xHuman, PuppetStruct& xInstructions )
{
    // Carrier and body both ask here. The body is told apart by the owner's GUID, and only while
    // it is aloft.
    if ( xHuman.GetGuid() != m_uOwnerGuid || !IsBodyAloft() )
        return Tovak_Director_Solo::GetPuppetInstructions( xHuman, xInstructions );

    xInstructions = { .m_eAnim = ChooseBodyAnim(), .m_uFlags = 0 };
    ShowBody( xHuman, xInstructions.m_eAnim );
}

PuppetStruct Tovak_Director_Corpse::GetInstructions( const Human& xActor ) const
{
    switch ( GetStep() )
    {
    case STEP_APPROACH: return FindBody() ? MakeApproachToBody( xActor, *FindBody(), CARRY_LIFTING_GAP ) : PuppetStruct{};
    case STEP_LIFT: return MakePerformance( TOVAK_ANIM_SPECIAL_CARRIER_LIFT, CARRY_HANDS_FULL );
    case STEP_LOWER: return MakePerformance( TOVAK_ANIM_SPECIAL_CARRIER_LOWER, CARRY_HANDS_FULL );
    case STEP_DROP: return MakePerformance( TOVAK_ANIM_SPECIAL_CARRIER_DROP, CARRY_HANDS_FULL );
    // While carrying, the human moves freely, but his hands stay full.
    default: return { .m_uFlags = TOVAK_PUPPET_FREE | CARRY_HANDS_FULL };
    }
}

void Tovak_Director_Corpse::OnStepDone( Human& xActor )
{
    switch ( GetStep() )
    {
    case STEP_APPROACH:
        // On his way the body may have been taken by another or have come back to life, so it is
        // looked up and tested afresh.
        if ( Human* const pxBody = FindLooseBody(); pxBody && HasReachedBody( xActor, *pxBody ) )
            return Lift( xActor, *pxBody );
        return BreakOff();
    case STEP_LIFT: return BeginStep( STEP_CARRY );
    // Reports of done instructions come in every frame, and none of them may end the carrying:
    // that takes a RequestDetach, or Watch.
    case STEP_CARRY: return;
    default: return BreakOff();
    }
}

// A dead player may be back among the living at any moment.
void Tovak_Director_Corpse::Watch( Human& xActor )
{
    const Human* const pxBody = FindBody();
    const bool bStillHis = pxBody && pxBody->IsDying() && !pxBody->IsInactive() && pxBody->m_uCarriedByGuid == xActor.GetGuid();
    // Lift marks the body as carried and locked, so from then on it no longer counts as loose. An
    // aloft body is therefore tested for still being in this actor's hands.
    if ( IsBodyAloft() ? !bStillHis : !FindLooseBody() )
        BreakOff();
}

bool Tovak_Director_Corpse::RequestDetach( uint32_t uGuid, int bDrop )
{
    if ( !IsLeading( uGuid ) || !IsBodyAloft() )
        return Tovak_Director_Solo::RequestDetach( uGuid, bDrop );
    // This only starts the putting down; he is released when that animation is done. A second
    // request while he lowers or drops the body changes nothing and still gets true.
    if ( GetStep() == STEP_CARRY )
        BeginStep( bDrop ? STEP_DROP : STEP_LOWER );
    // A request during the lift is refused and not remembered, so it has to be made again once he
    // carries.
    return GetStep() != STEP_LIFT;
}

void Tovak_Director_Corpse::OnBrokenOff()
{
    if ( IsBodyAloft() )
        PutDown();
    if ( Tovak_ServerEntity_Player* const pxPlayer = FindPlayer() )
        pxPlayer->SendDirectorActionDone( false );
}

// ---- The body ----

void Tovak_Director_Corpse::Lift( Human& xCarrier, Human& xBody )
{
    // The links are set before the step begins, because Watch breaks off as soon as an aloft body
    // doesn't name this actor as its carrier.
    xCarrier.SetPosture( TOVAK_HUMAN_POSTURE_STAND, true );
    xCarrier.m_uCarriedCorpseGuid = xBody.GetGuid();
    xBody.m_uCarriedByGuid = xCarrier.GetGuid();
    xBody.SetLockingGuid( m_uOwnerGuid );
    BeginStep( STEP_LIFT );
}

// Carrier and body are released independently, as either may have vanished.
void Tovak_Director_Corpse::PutDown()
{
    if ( Human* const pxCarrier = FindActor() )
        pxCarrier->m_uCarriedCorpseGuid = MIREO_GUID_UNREGISTERED;

    Human* const pxBody = FindBody();
    if ( !pxBody )
        return;
    pxBody->m_uCarriedByGuid = MIREO_GUID_UNREGISTERED;
    // A lock that somebody else has put on the body since is left alone.
    if ( pxBody->m_uLockingGuid == m_uOwnerGuid )
        pxBody->SetLockingGuid( MIREO_GUID_UNREGISTERED );
    pxBody->m_xCurrentPuppetInstructions = {};
    // Clearing m_eBodyAnim makes ShowBody below see a change and send its message. The carrier's
    // GUID is cleared by then, so the clients learn that nobody holds the body.
    pxBody->m_ePuppetAnim = m_eBodyAnim = TOVAK_ANIM_NULL;
    // One who is no longer dying, such as a player back among the living, is let go without being
    // moved or laid down.
    if ( !pxBody->IsDying() )
        return;

    pxBody->MoveByHand( Carry_FindRestingPlace( *pxBody ) );
    pxBody->m_eDeathAnimToPlay = TOVAK_ANIM_SPECIAL_CORPSE_DOWN;
    ShowBody( *pxBody, TOVAK_ANIM_SPECIAL_CORPSE_DOWN );
}

// At once, for his next update may be a while in coming.
void Tovak_Director_Corpse::ShowBody( const Human& xBody, int eAnim )
{
    // The new animation is stored and compared with the old one, so a message goes out only on a
    // change, not with every call. A new carrier alone doesn't cause one.
    if ( std::exchange( m_eBodyAnim, eAnim ) == eAnim )
        return;

    const Tovak_Message_CorpseCarried xCarried = { xBody.m_uCarriedByGuid, eAnim };
    xBody.SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_CORPSE_CARRIED, xCarried ), MIREO_DEST_CLIENT_ENTITY );
}

// ---- Questions ----

Tovak_Action_Type Tovak_Director_Corpse::GetAction( bool bAskerIsFree ) const
{
    const Human* const pxBody = bAskerIsFree ? FindLooseBody() : FindBody();
    // A free asker is offered the body only while no one is busy with it, an attached one only
    // during STEP_CARRY, so nothing is offered during the lift or the putting down.
    if ( !pxBody || ( bAskerIsFree ? IsBusy() : GetStep() != STEP_CARRY ) )
        return TovakAction_None;
    if ( pxBody->IsDestroyed() )
        return bAskerIsFree ? TovakAction_PickUpCorpse : TovakAction_DropCorpse;
    return bAskerIsFree ? TovakAction_PickUpWounded : TovakAction_DropWounded;
}

bool Tovak_Director_Corpse::IsInReachOf( const Human& xAsker ) const
{
    const Human* const pxBody = FindBody();
    return pxBody && WillReachBody( xAsker, *pxBody, CARRY_LIFTING_GAP );
}

Tovak_ServerEntity_Human* Tovak_Director_Corpse::FindBody() const
{
    return Human::FindByGuid( m_uOwnerGuid );
}

Tovak_ServerEntity_Human* Tovak_Director_Corpse::FindLooseBody() const
{
    Human* const pxBody = FindBody();
    // IsDying covers the dead as well as the wounded; IsDestroyed tells them apart elsewhere.
    return pxBody && pxBody->IsDying() && !pxBody->IsInactive() && !pxBody->IsCarried() && !pxBody->IsLocked() ? pxBody : nullptr;
}

int Tovak_Director_Corpse::ChooseBodyAnim() const
{
    switch ( GetStep() )
    {
    case STEP_LIFT: return TOVAK_ANIM_SPECIAL_CORPSE_LIFT;
    case STEP_LOWER: return TOVAK_ANIM_SPECIAL_CORPSE_LOWER;
    case STEP_DROP: return TOVAK_ANIM_SPECIAL_CORPSE_DROP;
    default:
        // Only horizontal speed counts, and exactly 0.3 still stands. Without a carrier the body
        // takes the standing animation.
        const Human* const pxCarrier = FindActor();
        return pxCarrier && pxCarrier->GetVelocity().Horizontal().Magnitude() > CARRY_WALKING_SPEED
                   ? TOVAK_ANIM_SPECIAL_CORPSE_WALK
                   : TOVAK_ANIM_SPECIAL_CORPSE_STAND;
    }
}
