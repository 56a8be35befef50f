/*
 * Builds the parts that make up one actor's AI and passes the owner's calls on to them. What it
 * keeps itself is the target record and the direction of threat with its age. News of gunfire
 * comes in through NoteFireOn or NoteLineOfFire, turns the threat direction, and goes on into the
 * memory as a stimulus. The questions read that state together with the list of actors; without a
 * mind the part getters give null, and the questions about movement and cover answer no.
 */
#include "Ai/Tovak_AI_System.h"

#include "Ai/Tovak_AI_Hearing.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Game/Tovak_Difficulty_Options.h"
#include "Game/Tovak_Game_Mode.h"
#include "LoadAndSave/Tovak_SizedRecord.h"
#include "Los/Tovak_LOS.h"

namespace
{
constexpr uint32_t AI_SYSTEM_RECORD_OLDEST_VERSION = 1, AI_SYSTEM_RECORD_VERSION = 1;

// A man is an upright line, so that a shot may pass over one who lies; of one in his seat it is chest and head. A vehicle or a
// gun nest is first a ball, and then its shape.
bool AISystem_ComesNear( const Mireo_LOS_InputData& xShot, const Tovak_ServerEntity_Actor& xActor )
{
    const bool bHuman = xActor.IsHuman(), bSeated = bHuman && static_cast<const Tovak_ServerEntity_Human&>( xActor ).m_bInVehicle;
    const Mireo_AABB& xBox = xActor.GetDynamicObject()->GetWorldBox();
    Mireo_Vector_3 xNearest = bSeated ? xActor.GetTargetPosition() : xBox.GetCentre();
    // How far along the shot it passes him most closely, the direction being of unit length. With
    // a shot of 50 along z from z = 0, one at z = -5 is behind the muzzle and one at z = 60 is
    // beyond the target, so neither counts.
    const float fAlong = Mireo_Vector_3::DotProduct( xNearest - xShot.m_xStart, xShot.m_xDirection );
    if ( fAlong <= 0.0f || fAlong >= xShot.m_fMaxLength )
        return false;

    const Mireo_Vector_3 xPassing = xShot.GetPointAt( fAlong );
    if ( bHuman )
    {
        // For a man on foot the line begins half a clearance above the bottom of his box. Say the
        // clearance is 0.8 and he lies in a box 0.4 high: he is measured from 0.4, and a shot at
        // 1.6 passes 1.2 above that and misses him.
        const float fTop = bSeated ? xActor.GetHeadPosition().y : xBox.MinY + Tovak_AI_Tuning::FRIEND_CLEARANCE / 2;
        xNearest.y = std::max( std::min( xPassing.y, bSeated ? xNearest.y : xBox.MaxY ), fTop );
    }
    // Half the diagonal makes a ball that holds the whole box: one of 6 by 2 by 3 has a diagonal
    // of 7, and so a radius of 3.5.
    const float fClearance = bHuman ? Tovak_AI_Tuning::FRIEND_CLEARANCE : xBox.GetSize().Magnitude() / 2;
    if ( !xPassing.IsWithinDistanceSquared( xNearest, fClearance * fClearance ) )
        return false;
    // The test against the real shape is left for what has passed the ball, and needs the client's
    // entity of the same guid; without one a vehicle is not in the way.
    return bHuman || ( Tovak_ClientEntity_PhysicalObject::FindByGuid( xActor.GetGuid() ) &&
                       Tovak_LOS::TestEntity( xShot, xActor.GetGuid() ) );
}

bool AISystem_IsCrewOf( const Tovak_ServerEntity_Actor& xActor, const Tovak_ServerEntity_Actor& xVehicle )
{
    return xActor.IsHuman() && static_cast<const Tovak_ServerEntity_Human&>( xActor ).GetVehicle() == &xVehicle;
}
}

// ---- Life ----

Tovak_AI_System::Tovak_AI_System( uint32_t uOwnerGuid, Kind eKind )
    : m_xOwner( *Tovak_ServerEntity_Actor::FindByGuid( uOwnerGuid ) ), m_pxMemory( std::make_unique<Tovak_AI_Memory>( *this ) ),
      m_pxVision( std::make_unique<Tovak_AI_Vision>( *this ) ), m_pxHearing( std::make_unique<Tovak_AI_Hearing>( *this ) ),
      m_pxMind( eKind == ON_FOOT ? std::make_unique<Tovak_AI_Mind>( *this ) : nullptr )
{
}

// Defined here because the header only declares the types of the parts, and unique_ptr must see
// them whole to delete them. The mind goes first and the memory last, in reverse order of
// declaration.
Tovak_AI_System::~Tovak_AI_System() = default;

void Tovak_AI_System::Fields( Mireo_RecordCursor& xRecord )
{
    const auto fnFields = [this]( Mireo_RecordCursor& xPart, uint32_t /*uVersion*/ ) {
        // The order is the layout of the record. The mind's part is there only for an owner who
        // has one, so a record must be read by a system of the same Kind as wrote it. The age of
        // the threat is not kept.
        xPart.Field( m_xTarget, m_xThreatDirection, *m_pxMemory );
        if ( m_pxMind )
            xPart.Field( *m_pxMind );
    };
    const bool bKnown = Tovak_SizedRecord( xRecord, AI_SYSTEM_RECORD_OLDEST_VERSION, AI_SYSTEM_RECORD_VERSION, fnFields );
    MIREO_ASSERT( bKnown || xRecord.HasFailed(), "Unrecognised chunk version in AI System" );
}

// ---- Frame ----

void Tovak_AI_System::UpdateMood()
{
    // Goes to the mind without asking whether there is one, as do the other frame calls except
    // Update and UpdateSenses: they are for an owner on foot.
    m_pxMind->m_xMood.Update();
}

void Tovak_AI_System::BeforeWeaponUpdate()
{
    m_pxMind->m_xFiring.PointMuzzle();
}

bool Tovak_AI_System::Investigate()
{
    // The record is taken only once it is known to be valid; otherwise the answer is false and the
    // memory is left as it is.
    return m_pxMemory->GetCurrentRecord().IsValid() && m_pxMind->m_xAlerted.Investigate( m_pxMemory->TakeCurrentRecord() );
}

void Tovak_AI_System::UpdateWeaponSelection()
{
    m_pxMind->m_xWeaponSelection.Update();
}

void Tovak_AI_System::UpdateFidget()
{
    m_pxMind->m_xFidget.UpdateSoldier();
}

void Tovak_AI_System::Update()
{
    if ( m_pxMind )
        m_pxMind->Update();
}

void Tovak_AI_System::UpdateSenses()
{
    m_pxVision->Update();
    m_pxHearing->Update();
    // After both senses, so that whatever they have noted in this pass is there when the memory is
    // updated.
    m_pxMemory->Update();
}

void Tovak_AI_System::UpdateIdle()
{
    m_pxMind->m_xIdle.Update();
}

// ---- Events ----

void Tovak_AI_System::ResetMemory()
{
    m_pxMemory->Clear();
}

void Tovak_AI_System::SetThreatDirection( const Mireo_Vector_3& xDirection )
{
    // A zero or infinite vector has no direction, so the old one stays, and m_xThreatDirection
    // keeps its unit length. The age below starts afresh even then, for there has been a threat
    // all the same.
    if ( xDirection.IsFinite() && xDirection.MagnitudeSquared() > 0.0f )
        m_xThreatDirection = xDirection.Normalised();
    m_xSinceThreat.Restart();
}

void Tovak_AI_System::NoteLineOfFire( const Mireo_Vector_3& xTowardsShooter )
{
    // Must come first, as the guess below is made from the stored direction. For (3, 5, 4) the
    // level part is (0.6, 0, 0.8), so at a range of 10 the shooter would be looked for 6 along x
    // and 8 along z from the owner, at his height.
    SetThreatDirection( xTowardsShooter );
    m_pxMemory->AddStimulus( MIREO_GUID_UNREGISTERED,
                             m_xOwner.GetPosition() +
                                 m_xThreatDirection.Horizontal().Normalised() * Tovak_AI_Tuning::THREAT_GUESS_RANGE,
                             TOVAK_AI_RECORD_LINE_OF_FIRE );
}

// The line leads from the comrade to the shooter: where those two stand side by side, a parallel one from here may lead away.
void Tovak_AI_System::NoteFireOn( const Tovak_AI_System& xComrade )
{
    const Tovak_AI_MemoryRecord xShot = xComrade.m_pxMemory->GetLastShot(); // the dead have none
    m_pxMemory->LearnOfShot( xShot );

    const auto& xSoldier = static_cast<const Tovak_ServerEntity_BadGuy&>( xComrade.m_xOwner );
    const Tovak_ServerEntity_Actor* const pxKiller =
        xSoldier.IsDestroyed() ? Tovak_ServerEntity_Actor::FindByGuid( xSoldier.GetLastAttacker() ) : nullptr;
    // From the surest knowledge to the least: where the killer is now, where the comrade's last
    // shot came from, then the comrade's own direction. With the comrade at (0, 0, 0), the shooter
    // at (10, 0, 0) and this man at (10, 0, 5), the first two give (0, 0, -5), while the last
    // would give a line along x.
    if ( pxKiller )
        NoteLineOfFire( pxKiller->GetPosition() - m_xOwner.GetPosition() );
    else if ( xShot.IsValid() )
        NoteLineOfFire( xShot.m_xPosition - m_xOwner.GetPosition() );
    else
        NoteLineOfFire( xComrade.m_xThreatDirection );
}

// ---- Questions ----

int Tovak_AI_System::GetDifficulty()
{
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    // The -1 is outside the table in ByDifficulty, which then takes USUAL_DIFFICULTY.
    return pxOptions ? pxOptions->m_iAILevel : -1;
}

bool Tovak_AI_System::IsEnemy( const Tovak_ServerEntity_Actor& xActor ) const
{
    // Being wounded rules out an NPC only; a wounded player is still an enemy.
    return &xActor != &m_xOwner && !xActor.IsDestroyed() && !xActor.IsInactive() && !xActor.IsMarkedForDeletion() &&
           xActor.IsHostileToTeam( m_xOwner.m_eTeam ) && !( xActor.IsNPC() && xActor.IsWounded() );
}

bool Tovak_AI_System::IsComrade( const Tovak_ServerEntity_Actor& xActor ) const
{
    // Does not ask whether he is destroyed, so a caller who means the living must ask that too, as
    // IsFriendInLineOfFire does.
    return &xActor != &m_xOwner && !xActor.IsInactive() && !xActor.IsHostileToTeam( m_xOwner.m_eTeam );
}

uint32_t Tovak_AI_System::GetTargetGuid() const
{
    if ( m_pxMind )
    {
        const auto& xSoldier = static_cast<const Tovak_ServerEntity_BadGuy&>( m_xOwner );
        // Orders come before sight: the guid is given even when that enemy can't be seen.
        if ( xSoldier.IsUnderTeamOrders() )
            return xSoldier.m_xTeamOrders.m_uTargetGuid;
    }
    return m_xTarget.IsEnemyInSight() ? m_xTarget.m_uGuid : MIREO_GUID_UNREGISTERED;
}

bool Tovak_AI_System::IsFriendInLineOfFire( const Mireo_Vector_3& xMuzzle, uint32_t uTargetGuid ) const
{
    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( uTargetGuid );
    if ( !pxTarget )
        return false;

    const Mireo_LOS_InputData xShot = Mireo_LOS_InputData::Between( xMuzzle, pxTarget->GetTargetPosition(), m_xOwner.GetGuid() );
    return Tovak_ServerEntity_Actor::s_xGameActorList.FindIf( [&]( const Tovak_ServerEntity_Actor& xActor ) {
        // The dynamic object is checked before AISystem_ComesNear, which reads its box. The shot
        // ends at the target, so friends behind him don't matter, and a vehicle's own crew never
        // holds its fire.
        return xActor.GetGuid() != uTargetGuid && xActor.GetDynamicObject() && AISystem_ComesNear( xShot, xActor ) &&
               !xActor.IsDestroyed() && IsComrade( xActor ) && !AISystem_IsCrewOf( xActor, m_xOwner );
    } );
}

bool Tovak_AI_System::IsMoving() const
{
    return m_pxMind && m_pxMind->m_xMovement.IsMoving();
}

bool Tovak_AI_System::IsSqueezing() const
{
    return m_pxMind && m_pxMind->m_xMovement.IsSqueezing();
}

bool Tovak_AI_System::WantsNoHitReaction() const
{
    return m_pxMind && ( m_pxMind->m_xCover.IsInCover() || m_pxMind->m_xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER ) );
}

Tovak_AI_Movement* Tovak_AI_System::GetMovement() const
{
    // Points into the mind, which keeps ownership; it is not to be held longer than this system.
    return m_pxMind ? &m_pxMind->m_xMovement : nullptr;
}

Tovak_AI_Cover* Tovak_AI_System::GetCover() const
{
    return m_pxMind ? &m_pxMind->m_xCover : nullptr;
}

Tovak_AI_WeaponSelection* Tovak_AI_System::GetWeaponSelection() const
{
    return m_pxMind ? &m_pxMind->m_xWeaponSelection : nullptr;
}
