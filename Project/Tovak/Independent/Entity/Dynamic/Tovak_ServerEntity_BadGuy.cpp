/*
 * Keeps each bad guy in s_xBadGuyList from its construction to its destruction, so a walk through
 * the list does not meet one that is gone. The guid goes straight to Mireo_ServerEntity. The other
 * members leave their parameters unnamed and hand MIREO_PENDING a label made of "badguy: " and
 * their own name; where a result is declared, it is what the macro yields, converted to that type.
 */
#include "Entity/Dynamic/Tovak_ServerEntity_BadGuy.h"

Tovak_ServerEntity_BadGuy::Tovak_ServerEntity_BadGuy( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    // The bases are complete by now, but a class derived from this one would be in the list before
    // its own constructor body has run.
    s_xBadGuyList.Add( this );
}

Tovak_ServerEntity_BadGuy::~Tovak_ServerEntity_BadGuy()
{
    // A destructor's body runs before the bases are destroyed, so the entry is gone while the
    // object is still whole.
    s_xBadGuyList.Remove( this );
}

bool Tovak_ServerEntity_BadGuy::Respawn( const Mireo_Vector_3&, const Mireo_Vector_3&, int )
{
    // The macro gives a value here and stands as a statement in the void members, so what it
    // expands to has to stay an expression.
    return MIREO_PENDING( "badguy: Respawn" );
}

void Tovak_ServerEntity_BadGuy::ResetEquipment()
{
    MIREO_PENDING( "badguy: ResetEquipment" );
}

void Tovak_ServerEntity_BadGuy::SendCreateMessage()
{
    MIREO_PENDING( "badguy: SendCreateMessage" );
}

void Tovak_ServerEntity_BadGuy::Process()
{
    MIREO_PENDING( "badguy: Process" );
}

void Tovak_ServerEntity_BadGuy::Update()
{
    MIREO_PENDING( "badguy: Update" );
}

void Tovak_ServerEntity_BadGuy::Lock()
{
    MIREO_PENDING( "badguy: Lock" );
}

void Tovak_ServerEntity_BadGuy::Unlock()
{
    MIREO_PENDING( "badguy: Unlock" );
}

void Tovak_ServerEntity_BadGuy::ResetOrders()
{
    MIREO_PENDING( "badguy: ResetOrders" );
}

bool Tovak_ServerEntity_BadGuy::GotoPosition( const Mireo_Vector_3& )
{
    return MIREO_PENDING( "badguy: GotoPosition" );
}

bool Tovak_ServerEntity_BadGuy::GotoWaypoint( int )
{
    return MIREO_PENDING( "badguy: GotoWaypoint" );
}

bool Tovak_ServerEntity_BadGuy::FollowRoute( std::span<const int16_t> )
{
    // A span is a view of the caller's numbers: a route that is to outlast the call has to be
    // copied.
    return MIREO_PENDING( "badguy: FollowRoute" );
}

bool Tovak_ServerEntity_BadGuy::GotoTeamTarget()
{
    return MIREO_PENDING( "badguy: GotoTeamTarget" );
}

bool Tovak_ServerEntity_BadGuy::GotoCoverNearTarget()
{
    return MIREO_PENDING( "badguy: GotoCoverNearTarget" );
}

bool Tovak_ServerEntity_BadGuy::HoldPosition()
{
    return MIREO_PENDING( "badguy: HoldPosition" );
}

void Tovak_ServerEntity_BadGuy::ReleaseToAlerted()
{
    MIREO_PENDING( "badguy: ReleaseToAlerted" );
}

bool Tovak_ServerEntity_BadGuy::ForgetActor( uint32_t )
{
    return MIREO_PENDING( "badguy: ForgetActor" );
}

uint32_t Tovak_ServerEntity_BadGuy::ChooseTarget( int )
{
    // An unsigned number here, bool and float elsewhere: the macro's result has to convert to each
    // of them without a cast.
    return MIREO_PENDING( "badguy: ChooseTarget" );
}

bool Tovak_ServerEntity_BadGuy::IsUnavailable() const
{
    return MIREO_PENDING( "badguy: IsUnavailable" );
}

bool Tovak_ServerEntity_BadGuy::IsHostileTo( uint32_t ) const
{
    return MIREO_PENDING( "badguy: IsHostileTo" );
}

bool Tovak_ServerEntity_BadGuy::KnowsOtherActorThan( uint32_t ) const
{
    return MIREO_PENDING( "badguy: KnowsOtherActorThan" );
}

bool Tovak_ServerEntity_BadGuy::IsTargetKnown() const
{
    return MIREO_PENDING( "badguy: IsTargetKnown" );
}

float Tovak_ServerEntity_BadGuy::GetTeamTargetPosition( Mireo_Vector_3& ) const
{
    // The vector is unnamed, so the caller's copy keeps what it held before the call.
    return MIREO_PENDING( "badguy: GetTeamTargetPosition" );
}

float Tovak_ServerEntity_BadGuy::GetMaxTurnRate() const
{
    return MIREO_PENDING( "badguy: GetMaxTurnRate" );
}

bool Tovak_ServerEntity_BadGuy::ShouldFollowGoal() const
{
    return MIREO_PENDING( "badguy: ShouldFollowGoal" );
}

bool Tovak_ServerEntity_BadGuy::IsInManoeuvre() const
{
    return MIREO_PENDING( "badguy: IsInManoeuvre" );
}

bool Tovak_ServerEntity_BadGuy::HasVantarRifle() const
{
    return MIREO_PENDING( "badguy: HasVantarRifle" );
}

bool Tovak_ServerEntity_BadGuy::IsWeaponBusy() const
{
    return MIREO_PENDING( "badguy: IsWeaponBusy" );
}

bool Tovak_ServerEntity_BadGuy::IsFreeInArea() const
{
    return MIREO_PENDING( "badguy: IsFreeInArea" );
}

bool Tovak_ServerEntity_BadGuy::IsOtherBadGuyNear() const
{
    return MIREO_PENDING( "badguy: IsOtherBadGuyNear" );
}

void Tovak_ServerEntity_BadGuy::Fields( Mireo_RecordCursor& )
{
    // The cursor is not moved here, so whatever follows in the record begins where it already
    // stood.
    MIREO_PENDING( "badguy: Fields" );
}

void Tovak_ServerEntity_BadGuy::CheckPlayerNoticed()
{
    MIREO_PENDING( "badguy: CheckPlayerNoticed" );
}

void Tovak_ServerEntity_BadGuy::ReactToHit()
{
    MIREO_PENDING( "badguy: ReactToHit" );
}

void Tovak_ServerEntity_BadGuy::UpdateAIState()
{
    MIREO_PENDING( "badguy: UpdateAIState" );
}
