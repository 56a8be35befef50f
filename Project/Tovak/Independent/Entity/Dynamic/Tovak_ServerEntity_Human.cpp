/*
 * Marks each human with OBJECT_HUMAN and keeps it in s_xHumanList until it is destroyed. The
 * remaining members hand MIREO_PENDING a label that starts with "human: " and leave their
 * parameters unnamed. Their results, which range from truth values and numbers to a vector and
 * pointers, are whatever the macro yields, converted to the declared type.
 */
#include "Entity/Dynamic/Tovak_ServerEntity_Human.h"

Tovak_ServerEntity_Human::Tovak_ServerEntity_Human()
{
    // Set before the object joins the list, so whoever finds it there finds the flag set as well.
    SetObjectFlag( OBJECT_HUMAN, true );
    s_xHumanList.Add( this );
}

Tovak_ServerEntity_Human::~Tovak_ServerEntity_Human()
{
    // Undoes the entry alone; the flag goes with the object. Without this the list would keep a
    // pointer to freed memory.
    s_xHumanList.Remove( this );
}

bool Tovak_ServerEntity_Human::Respawn( const Mireo_Vector_3&, const Mireo_Vector_3&, int )
{
    // The three arguments are not read, so their values make no difference to the result.
    return MIREO_PENDING( "human: Respawn" );
}

void Tovak_ServerEntity_Human::ResetHealth( float )
{
    MIREO_PENDING( "human: ResetHealth" );
}

void Tovak_ServerEntity_Human::SetEyeColour( int )
{
    MIREO_PENDING( "human: SetEyeColour" );
}

void Tovak_ServerEntity_Human::Process()
{
    MIREO_PENDING( "human: Process" );
}

void Tovak_ServerEntity_Human::PushPlayerClear( bool )
{
    MIREO_PENDING( "human: PushPlayerClear" );
}

void Tovak_ServerEntity_Human::SetPosture( int, bool )
{
    MIREO_PENDING( "human: SetPosture" );
}

void Tovak_ServerEntity_Human::SetFace( Tovak_BehaviourFlag )
{
    MIREO_PENDING( "human: SetFace" );
}

bool Tovak_ServerEntity_Human::StopMovement()
{
    return MIREO_PENDING( "human: StopMovement" );
}

void Tovak_ServerEntity_Human::SetPosition( const Mireo_Vector_3& )
{
    // The vector is not stored, so the call itself hands no new position on to a base class.
    MIREO_PENDING( "human: SetPosition" );
}

void Tovak_ServerEntity_Human::SetInactive( bool )
{
    MIREO_PENDING( "human: SetInactive" );
}

void Tovak_ServerEntity_Human::MoveByHand( const Mireo_Vector_3& )
{
    MIREO_PENDING( "human: MoveByHand" );
}

bool Tovak_ServerEntity_Human::RequestAttachToDirector( uint32_t, int )
{
    return MIREO_PENDING( "human: RequestAttachToDirector" );
}

bool Tovak_ServerEntity_Human::RequestDetachFromDirector( uint32_t, int )
{
    return MIREO_PENDING( "human: RequestDetachFromDirector" );
}

bool Tovak_ServerEntity_Human::UpdateGenericGotoFollowGoal( Tovak_ServerEntity_Actor* )
{
    // The actor is not looked at, so a null pointer is as good as a real one here; the same holds
    // in OnPuppetRouteEnded.
    return MIREO_PENDING( "human: UpdateGenericGotoFollowGoal" );
}

bool Tovak_ServerEntity_Human::OnPuppetRouteEnded( Tovak_ServerEntity_Actor* )
{
    return MIREO_PENDING( "human: OnPuppetRouteEnded" );
}

void Tovak_ServerEntity_Human::ApplyDamage( const Tovak_ImpactData&, uint32_t )
{
    // The impact data come by reference and belong to the caller: what is needed after the call
    // has to be copied.
    MIREO_PENDING( "human: ApplyDamage" );
}

void Tovak_ServerEntity_Human::Kill()
{
    MIREO_PENDING( "human: Kill" );
}

void Tovak_ServerEntity_Human::SetGorePoint( int )
{
    MIREO_PENDING( "human: SetGorePoint" );
}

void Tovak_ServerEntity_Human::StartFadeOut( float )
{
    MIREO_PENDING( "human: StartFadeOut" );
}

bool Tovak_ServerEntity_Human::RemoveDogtag()
{
    return MIREO_PENDING( "human: RemoveDogtag" );
}

void Tovak_ServerEntity_Human::DropDogtag()
{
    MIREO_PENDING( "human: DropDogtag" );
}

bool Tovak_ServerEntity_Human::IsWounded() const
{
    return MIREO_PENDING( "human: IsWounded" );
}

bool Tovak_ServerEntity_Human::IsNonSolid() const
{
    return MIREO_PENDING( "human: IsNonSolid" );
}

float Tovak_ServerEntity_Human::GetMaxTurnRate() const
{
    return MIREO_PENDING( "human: GetMaxTurnRate" );
}

Mireo_Vector_3 Tovak_ServerEntity_Human::GetTargetPosition() const
{
    // The macro's result has to become a whole vector here, so its type must convert to more than
    // numbers.
    return MIREO_PENDING( "human: GetTargetPosition" );
}

int Tovak_ServerEntity_Human::GetNavigationNode() const
{
    return MIREO_PENDING( "human: GetNavigationNode" );
}

Tovak_Body_Region Tovak_ServerEntity_Human::GetHitRegion( int ) const
{
    return MIREO_PENDING( "human: GetHitRegion" );
}

float Tovak_ServerEntity_Human::GetLocationDamageScale( int ) const
{
    return MIREO_PENDING( "human: GetLocationDamageScale" );
}

float Tovak_ServerEntity_Human::GetWeaponDamageScale( Tovak_Attachment_Type ) const
{
    return MIREO_PENDING( "human: GetWeaponDamageScale" );
}

Tovak_Attachment* Tovak_ServerEntity_Human::GetAttachment()
{
    // A pointer is wanted here, and an ordinary int or bool does not turn into one: keep that in
    // mind before changing what the macro yields.
    return MIREO_PENDING( "human: GetAttachment" );
}

const Tovak_Attachment* Tovak_ServerEntity_Human::GetAttachment() const
{
    // The same label as in the overload that is not const, so the text alone does not tell which
    // of the two was called.
    return MIREO_PENDING( "human: GetAttachment" );
}

Tovak_ClientEntity_Human* Tovak_ServerEntity_Human::GetClientHuman() const
{
    return MIREO_PENDING( "human: GetClientHuman" );
}

Tovak_Director* Tovak_ServerEntity_Human::GetLeadingDirector() const
{
    return MIREO_PENDING( "human: GetLeadingDirector" );
}

Tovak_Item_Type Tovak_ServerEntity_Human::GetEquippedItemType() const
{
    // An item type is wanted here, so the macro's result must convert to that as well.
    return MIREO_PENDING( "human: GetEquippedItemType" );
}

int Tovak_ServerEntity_Human::GetHumanAnim( int, uint32_t ) const
{
    return MIREO_PENDING( "human: GetHumanAnim" );
}

uint32_t Tovak_ServerEntity_Human::ConvertAnimToHash( int ) const
{
    return MIREO_PENDING( "human: ConvertAnimToHash" );
}

int Tovak_ServerEntity_Human::ConvertHashToAnim( uint32_t ) const
{
    return MIREO_PENDING( "human: ConvertHashToAnim" );
}

void Tovak_ServerEntity_Human::Fields( Mireo_RecordCursor& )
{
    // Moves no cursor and so adds nothing to the record; a field added here changes the layout for
    // all that comes after it.
    MIREO_PENDING( "human: Fields" );
}

void Tovak_ServerEntity_Human::ForcePosture( Tovak_Human_Posture )
{
    MIREO_PENDING( "human: ForcePosture" );
}

void Tovak_ServerEntity_Human::ApplyRootMotion()
{
    MIREO_PENDING( "human: ApplyRootMotion" );
}

void Tovak_ServerEntity_Human::SubmitPuppetInstructions()
{
    MIREO_PENDING( "human: SubmitPuppetInstructions" );
}

void Tovak_ServerEntity_Human::UpdatePuppet()
{
    MIREO_PENDING( "human: UpdatePuppet" );
}

void Tovak_ServerEntity_Human::NotifyPuppetProgress()
{
    MIREO_PENDING( "human: NotifyPuppetProgress" );
}

void Tovak_ServerEntity_Human::UpdateFalling()
{
    MIREO_PENDING( "human: UpdateFalling" );
}
