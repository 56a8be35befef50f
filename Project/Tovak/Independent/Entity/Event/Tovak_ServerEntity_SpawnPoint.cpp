/*
 * Decides whether an actor may enter the game at a point, and puts him there. SpawnAt asks
 * CanSpawnAt, then lets the actor respawn, and only when both agree notes the time, from which the
 * point's rest is counted. Activity, team, rest and mode are tested before the room for his body.
 */
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"

#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Player/Tovak_Player_Types.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"

namespace
{
// Counted from the last spawn that succeeded, whoever it was; a refused one doesn't prolong it.
constexpr float SPAWN_POINT_REST_SECONDS = 5.0f;
constexpr float SPAWN_POINT_CLEARANCE = 0.1f; // metres above the ground, which he would touch otherwise
}

Tovak_ServerEntity_SpawnPoint::Tovak_ServerEntity_SpawnPoint( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive )
{
    m_usClassification = TovakEntityClass_SpawnPoint;
    s_xSpawnPointList.Add( this );
}

Tovak_ServerEntity_SpawnPoint::~Tovak_ServerEntity_SpawnPoint()
{
    s_xSpawnPointList.Remove( this );
}

void Tovak_ServerEntity_SpawnPoint::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xPosition, m_xDirection );
    Tovak_CheckedField( xRecord, m_iStance, TovakPosture_Standing, TovakPosture_Prone );
    // The time of last use isn't in the record, so a point newly built from one counts as rested.
    xRecord.Field( m_iOrder, m_uTeamMask, m_uModeMask, m_uFlags );
}

bool Tovak_ServerEntity_SpawnPoint::CanSpawnAt( const Tovak_ServerEntity_Actor& xActor ) const
{
    // A point used at 100 seconds refuses at 104 and accepts again at 105.
    if ( !m_bActive || !IsForTeam( xActor.m_eTeam ) || GetTimeSinceUse() < SPAWN_POINT_REST_SECONDS ||
         !IsForMode( Tovak_Game_Mode::GetGameModeType() ) )
        return false;

    const Mireo_Dynamic_Object* const pxBody = xActor.GetDynamicObject();
    const Mireo_Collision_Object* pxShape = pxBody ? pxBody->GetCollisionObject() : nullptr;
    // A player who has no body yet is measured by the standing box, whatever the stance of the
    // point. Any other actor without a shape is refused below.
    if ( !pxShape && xActor.HasObjectFlag( Tovak_ServerEntity_Actor::OBJECT_PLAYER ) )
        pxShape = Tovak_Extents::GetBox( TOVAK_BOX_STANDING );
    return pxShape && Mireo_Dynamics_System::CanPlaceCollisionObjectAt( GetSpawnPosition(), *pxShape,
                                                                        pxBody ? pxBody->GetId() : MIREO_NO_DYNAMIC_ID );
}

bool Tovak_ServerEntity_SpawnPoint::SpawnAt( Tovak_ServerEntity_Actor& xActor )
{
    // Respawn changes the actor, so it must come after the test. Both use GetSpawnPosition, so he
    // is put just where room was found.
    if ( !CanSpawnAt( xActor ) || !xActor.Respawn( GetSpawnPosition(), m_xDirection, m_iStance ) )
        return false;

    m_fLastUseTime = Mireo_Timers::GetTotalGameTime();
    return true;
}

bool Tovak_ServerEntity_SpawnPoint::IsForTeam( int iTeam ) const
{
    // The range is tested first, since a shift by a negative number is undefined. For team 2 a
    // mask of 4 gives 4 >> 2 & 1, which is 1.
    return iTeam >= 0 && iTeam < TOVAK_NUMBER_OF_TEAMS && ( m_uTeamMask >> iTeam & 1 );
}

bool Tovak_ServerEntity_SpawnPoint::IsInDefaultGuardZone() const
{
    // A point that is open to all teams and modes counts too.
    return IsForMode( TOVAK_GAME_MODE_ASSASSINATION ) && IsForTeam( TOVAK_TEAM_GERMAN );
}

float Tovak_ServerEntity_SpawnPoint::GetTimeSinceUse() const
{
    // The clock may have been set back since.
    const float fSeconds = Mireo_Timers::GetTotalGameTime() - m_fLastUseTime;
    // Last used at 300 with the clock now at 20 would give -280, and the point would stay shut
    // until 305. A negative time counts as long ago instead.
    return fSeconds >= 0.0f ? fSeconds : Mireo_Maths::LargeFloat;
}

Mireo_Vector_3 Tovak_ServerEntity_SpawnPoint::GetSpawnPosition() const
{
    // The y axis points down, so subtracting lifts him: ground at y = 2 gives 1.9.
    return m_xPosition - Mireo_Vector_3{ 0.0f, SPAWN_POINT_CLEARANCE, 0.0f };
}
