#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Static/Tovak_ServerEntity_Building.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Los/Tovak_LOS.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
using Object = Tovak_ServerEntity_PhysicalObject;

constexpr Mireo_Vector_3 AREA_UP = Tovak_Damage_System::UP;
constexpr Mireo_Vector_3 AREA_LIFT = AREA_UP * 0.5f; // blasts and flames act from above the ground that they lie on
constexpr float AREA_TICK = 0.25f;                   // seconds between the bites of fires and wheels
constexpr float BLAST_SCALE_BEHIND_COVER = 0.25f;
constexpr float BLAST_SCALE_OF_ONES_OWN = 0.66f;
constexpr float BLAST_BUILDING_REACH = 1.5f; // metres
constexpr float BLAST_SCORCH_REACH = 2.0f;
constexpr float BLAST_AUDIBLE_TIME = 1.0f; // seconds
constexpr int BLAST_LOUDNESS = 5;
constexpr int BLAST_MISSION_OF_UNHEARD_BOMBS = 34;

struct BlastRadii
{
    float m_fOuter;
    float m_fInner;
};

BlastRadii GetBlastRadii( int iBlockType )
{
    switch ( iBlockType )
    {
    case TOVAK_BLOCK_SHELL: return { 14.0f, 1.0f };
    case TOVAK_BLOCK_HEAVY_SHELL:
    case TOVAK_BLOCK_INCENDIARY: return { 20.0f, 1.0f };
    case TOVAK_BLOCK_ONESHOT_ROCKET: return { 14.0f, 0.5f };
    case TOVAK_BLOCK_TNT:
    case TOVAK_BLOCK_BOMB:
    case TOVAK_BLOCK_ROCKET: return { 20.0f, 0.5f };
    case TOVAK_BLOCK_PINEAPPLE:
    case TOVAK_BLOCK_STICK_GRENADE:
    case TOVAK_BLOCK_SMOKE_GRENADE:
    case TOVAK_BLOCK_TRIPWIRE: {
        const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
        return !pxOptions || pxOptions->m_bWideBlast ? BlastRadii{ 20.0f, 0.5f } : BlastRadii{ 8.0f, 4.0f };
    }
    case TOVAK_BLOCK_DEMOLITION:
    case TOVAK_BLOCK_LETHAL: return { 25.0f, 0.0f };
    case TOVAK_BLOCK_VEHICLE_EXPLOSION: return { 25.0f, 2.0f };
    case TOVAK_BLOCK_SMALL_VEHICLE_EXPLOSION: return { 8.0f, 1.0f };
    case TOVAK_BLOCK_SMALL_FIRE: return { 1.0f, 1.0f };
    case TOVAK_BLOCK_MEDIUM_FIRE: return { 2.0f, 2.0f };
    case TOVAK_BLOCK_LARGE_FIRE: return { 2.5f, 2.5f };
    case TOVAK_BLOCK_HUGE_FIRE: return { 3.0f, 3.0f };
    default: return { 0.0f, 0.0f };
    }
}

bool IsFiery( int iBlockType )
{
    return iBlockType == TOVAK_BLOCK_TNT || iBlockType == TOVAK_BLOCK_BOMB || iBlockType == TOVAK_BLOCK_INCENDIARY ||
           iBlockType == TOVAK_BLOCK_SMALL_VEHICLE_EXPLOSION ||
           ( iBlockType >= TOVAK_BLOCK_VEHICLE_EXPLOSION && iBlockType <= TOVAK_BLOCK_HUGE_FIRE );
}

// From one place to another; upwards where they are the same.
Mireo_LOS_InputData MakeRay( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uIgnore = MIREO_GUID_UNREGISTERED )
{
    Mireo_LOS_InputData xRay = Mireo_LOS_InputData::Between( xFrom, xTo, uIgnore );
    if ( !( xRay.m_fMaxLength > 0.0f ) )
        xRay.m_xDirection = AREA_UP;
    return xRay;
}

bool CanBeHurt( const Object& xObject )
{
    return xObject.IsSolid() && !xObject.IsInactive() && !xObject.IsMarkedForDeletion();
}

const Tovak_ServerEntity_Human* FindHuman( const Object& xObject )
{
    return xObject.HasObjectFlag( Object::OBJECT_HUMAN ) ? Tovak_ServerEntity_Human::FindByGuid( xObject.GetGuid() ) : nullptr;
}

// A little within its bumpers, the nearer one first.
std::array<Mireo_Vector_3, 2> GetEndsOfVehicle( const Object& xVehicle, const Mireo_Vector_3& xFrom )
{
    const Mireo_Dynamic_Object* const pxBlock = xVehicle.GetDynamicObject();
    const Mireo_Collision_Object* const pxHull = pxBlock ? pxBlock->GetCollisionObject() : nullptr;
    if ( !pxHull )
        return { xVehicle.GetTargetPosition(), xVehicle.GetTargetPosition() };

    constexpr float FROM_MIDDLE = 0.4f; // of its length
    const Mireo_Vector_3 xMiddle = xVehicle.GetPosition() + xVehicle.GetOrientation() * pxHull->m_xAABB.GetCentre();
    const Mireo_Vector_3 xAhead = xVehicle.GetOrientation().GetColumn( 2 ) * ( pxHull->m_xAABB.GetSize().z * FROM_MIDDLE );
    const Mireo_Vector_3 xNear = Mireo_Vector_3::DotProduct( xFrom - xMiddle, xAhead ) > 0.0f ? xAhead : -xAhead;
    return { xMiddle + xNear, xMiddle - xNear };
}

// From an explosion's centre to a point of its target.
struct BlastWay
{
    Mireo_LOS_InputData m_xRay;
    Mireo_LOS_OutputData m_xHit;
    bool m_bCovered;
};

// One explosion, as it reaches each object.
struct Blast
{
    void HitDirectly( const Object& xTarget ) const
    {
        Tovak_ImpactData xHit = m_xImpact;
        xHit.m_xDirection = MakeRay( m_xImpact.m_xPosition, xTarget.GetPosition() ).m_xDirection;
        xHit.m_usFlags |= TOVAK_IMPACT_KILL_OUTRIGHT;
        Tovak_Damage_System::ApplyDamage( m_xBlock, xHit, xTarget.GetGuid(), m_xImpact.m_xPosition );
    }

    void Reach( const Object& xTarget ) const
    {
        if ( MakeRay( GetCentre(), xTarget.GetTargetPosition() ).m_fMaxLength > m_xRadii.m_fOuter )
            return;

        const auto [xRay, xFirst, bCovered] = FindWayTo( xTarget );
        const float fDistance = bCovered ? xRay.m_fMaxLength : xFirst.m_fDistanceToIntersection;
        if ( bCovered ? xTarget.HasObjectFlag( Object::OBJECT_PLAYER ) : fDistance >= m_xRadii.m_fOuter )
            return;

        Tovak_ImpactData xHit = m_xImpact;
        xHit.m_xPosition = xRay.GetPointAt( fDistance );
        xHit.m_xDirection = xRay.m_xDirection;
        if ( !bCovered && xFirst.m_xHitNormal != Mireo_Vector_3{} )
            xHit.m_xNormal = xFirst.m_xHitNormal;

        float fScale = bCovered ? BLAST_SCALE_BEHIND_COVER : 1.0f;
        if ( xTarget.GetGuid() == m_xImpact.m_uAttacker && !Tovak_Game_Mode::IsGameNetworked() )
            fScale *= BLAST_SCALE_OF_ONES_OWN;
        if ( fDistance > m_xRadii.m_fInner )
            fScale *= 1.0f - ( fDistance - m_xRadii.m_fInner ) / ( m_xRadii.m_fOuter - m_xRadii.m_fInner );
        Tovak_Damage_System::ApplyDamage( m_xBlock * fScale, xHit, xTarget.GetGuid(), m_xImpact.m_xPosition );
    }

    Mireo_Vector_3 GetCentre() const { return m_xImpact.m_xPosition + AREA_LIFT; }

    // A rail before a man's chest is no cover: that hides his head, too. Nor is a pillar before a truck's middle.
    BlastWay FindWayTo( const Object& xTarget ) const
    {
        const BlastWay xStraight = FindWayTo( xTarget, xTarget.GetTargetPosition() );
        if ( !xStraight.m_bCovered )
            return xStraight;

        if ( const Tovak_ServerEntity_Human* const pxHuman = FindHuman( xTarget ) )
        {
            const BlastWay xToHead = FindWayTo( xTarget, pxHuman->GetHeadPosition() );
            return xToHead.m_bCovered ? xStraight : xToHead;
        }
        if ( xTarget.IsVehicle() )
        {
            for ( const Mireo_Vector_3& xEnd : GetEndsOfVehicle( xTarget, GetCentre() ) )
            {
                if ( const BlastWay xToEnd = FindWayTo( xTarget, xEnd ); !xToEnd.m_bCovered )
                    return xToEnd;
            }
        }
        return xStraight;
    }

    // A ray that meets nothing at all names the target too: his body is shown a moment behind where he is.
    BlastWay FindWayTo( const Object& xTarget, const Mireo_Vector_3& xPoint ) const
    {
        const Mireo_LOS_InputData xRay = MakeRay( GetCentre(), xPoint, m_uIgnore );
        const Mireo_LOS_OutputData& xHit = Tovak_LOS::TestWorldAndEntities( xRay, xTarget.GetGuid(), false );
        return { xRay, xHit, xHit.m_bHitWorld || xHit.m_uHitEntity != xTarget.GetGuid() };
    }

    const Tovak_DamageBlock& m_xBlock;
    BlastRadii m_xRadii;
    Tovak_ImpactData m_xImpact; // at its centre
    uint32_t m_uIgnore;
};

bool IsCarriedOrSeated( const Object& xObject )
{
    const Tovak_ServerEntity_Human* const pxHuman = FindHuman( xObject );
    return pxHuman && pxHuman->IsCarried();
}

void BreakBuildingParts( const Mireo_Vector_3& xPosition, Tovak_Item_Type eWeaponType, uint32_t uAttacker )
{
    Tovak_ServerEntity_Building::s_xBuildingList.ForEach( [&]( Tovak_ServerEntity_Building& xBuilding ) {
        if ( xBuilding.IsInactive() || xBuilding.IsMarkedForDeletion() ||
             ( xBuilding.GetPosition() - xPosition ).Magnitude() - xBuilding.GetBoundingRadius() > BLAST_BUILDING_REACH )
            return;

        float fDistance = Mireo_Maths::LargeFloat;
        const int iPart = xBuilding.FindNearestPart( xPosition, fDistance );
        if ( iPart == Tovak_ServerEntity_Building::NO_PART || fDistance > BLAST_BUILDING_REACH )
            return;

        Tovak_Damage_System::DeliverImpact( &xBuilding, { .m_xPosition = xPosition,
                                                          .m_xDirection = AREA_UP,
                                                          .m_xNormal = AREA_UP,
                                                          .m_uAttacker = uAttacker,
                                                          .m_usFlags = TOVAK_IMPACT_BUILDING_BLAST | TOVAK_IMPACT_AREA,
                                                          .m_sBone = static_cast<int16_t>( iPart ),
                                                          .m_ucMaterial = TOVAK_MATERIAL_STONE,
                                                          .m_eWeaponType = eWeaponType } );
    } );
}

void ScorchGround( const Mireo_Vector_3& xPosition, uint32_t uIgnore )
{
    const Mireo_LOS_InputData xDown = { xPosition + AREA_LIFT, -AREA_UP, uIgnore, BLAST_SCORCH_REACH };
    const Mireo_LOS_OutputData& xGround = Mireo_LOS::TestLOS( xDown );
    if ( xGround.m_fDistanceToIntersection < BLAST_SCORCH_REACH &&
         Tovak_Material_System::GetMaterialType( xGround.m_sMaterialID ) != TOVAK_MATERIAL_WATER )
        Tovak_Damage_System::SendDecalMessage(
            { xDown.GetPointAt( xGround.m_fDistanceToIntersection ), xGround.m_xHitNormal, TOVAK_DECAL_SCORCH } );
}

// A soldier who is at ease, or on his way to a goal, walks where the level has told him to.
bool IsFireproof( const Tovak_ServerEntity_Human& xHuman )
{
    const Tovak_ServerEntity_BadGuy* const pxSoldier = Tovak_ServerEntity_BadGuy::FindByGuid( xHuman.GetGuid() );
    return pxSoldier && ( pxSoldier->m_eAIAliveState == BADGUY_AI_ALIVE_STATE_IDLE || pxSoldier->IsFollowingGoal() );
}

// True once in each tick.
bool Tick( float& fTimer )
{
    fTimer += Mireo_Timers::GetGameFrameTime();
    if ( fTimer <= AREA_TICK )
        return false;
    fTimer -= AREA_TICK;
    return true;
}

struct AreaDamageState
{
    float m_fFireTimer = 0.0f;
    float m_fCrushTimer = 0.0f;
    std::array<uint32_t, 8> m_auCrushed = {};
    size_t m_uNumCrushed = 0;
};

AreaDamageState s_xAreaDamage;
}

// ---- Blasts ----

float Tovak_Damage_System::GetBlastOuterRadius( int iBlockType )
{
    return GetBlastRadii( iBlockType ).m_fOuter;
}

float Tovak_Damage_System::GetBlastInnerRadius( int iBlockType )
{
    return GetBlastRadii( iBlockType ).m_fInner;
}

void Tovak_Damage_System::Detonate( const Mireo_Vector_3& xWhere, int iBlockType, int iExplosionKind, Tovak_Item_Type eWeaponType,
                                    uint32_t uAttacker, uint32_t uIgnore, uint32_t uDirectHit )
{
    const Mireo_Vector_3 xPosition = xWhere; // it may be that of something which the blast moves
    SendExplosionMessage( xPosition, GetBlastOuterRadius( iBlockType ), iExplosionKind );
    ApplyExplosion( xPosition, iBlockType, eWeaponType, uAttacker, uIgnore, uDirectHit, true );

    if ( Tovak_DamageBlock_System::IsBoneExactExplosion( iBlockType ) )
        BreakBuildingParts( xPosition, eWeaponType, uAttacker );
    if ( iBlockType != TOVAK_BLOCK_SHELL && iBlockType != TOVAK_BLOCK_ONESHOT_ROCKET && iBlockType != TOVAK_BLOCK_ROCKET )
        ScorchGround( xPosition, uIgnore );
    if ( iBlockType != TOVAK_BLOCK_BOMB || Tovak_Mission_System::GetCurrentMission() != BLAST_MISSION_OF_UNHEARD_BOMBS )
        Tovak_Sound::ReportAudibleSound(
            { BLAST_AUDIBLE_TIME, BLAST_LOUDNESS, MIREO_GUID_UNREGISTERED, xPosition, TOVAK_SID_DETONATION } );
}

void Tovak_Damage_System::ApplyExplosion( const Mireo_Vector_3& xPosition, int iBlockType, Tovak_Item_Type eWeaponType,
                                          uint32_t uAttacker, uint32_t uIgnore, uint32_t uDirectHit, bool bIncludeNPCs )
{
    const Blast xBlast = { Tovak_DamageBlock_System::GetDamageBlock( iBlockType ),
                           GetBlastRadii( iBlockType ),
                           { .m_xPosition = xPosition,
                             .m_xNormal = UP,
                             .m_uAttacker = uAttacker,
                             .m_usFlags =
                                 static_cast<uint16_t>( TOVAK_IMPACT_AREA | ( IsFiery( iBlockType ) ? TOVAK_IMPACT_FIRE : 0 ) ),
                             .m_eWeaponType = eWeaponType },
                           uIgnore };
    MIREO_ASSERT( xBlast.m_xRadii.m_fOuter > xBlast.m_xRadii.m_fInner, "Invalid inner/outer blast radii" );

    if ( const Object* const pxDirectHit = Object::FindByGuid( uDirectHit ) )
        xBlast.HitDirectly( *pxDirectHit );

    const uint32_t uSpared = iBlockType == TOVAK_BLOCK_SHELL ? uAttacker : MIREO_GUID_UNREGISTERED; // a tank, by its own gun
    // People first: a bomb that lies there goes off at once, and would take the hits from whoever caused this blast.
    for ( const bool bPeople : { true, false } )
    {
        Object::s_xGameObjectList.ForEach( [&]( const Object& xObject ) {
            if ( xObject.HasObjectFlag( Object::OBJECT_HUMAN ) == bPeople && CanBeHurt( xObject ) &&
                 xObject.GetGuid() != uDirectHit && xObject.GetGuid() != uSpared && ( bIncludeNPCs || !xObject.IsNPC() ) &&
                 xObject.GetClassification() != TovakEntityClass_Building && !IsCarriedOrSeated( xObject ) )
                xBlast.Reach( xObject );
        } );
    }
}

void Tovak_Damage_System::OnEffectExplosion( uint32_t uExplosionEntity )
{
    const Mireo_ServerEntity_Explosion* const pxExplosion =
        Mireo_ServerEntity_Explosion::s_xExplosionList.FindObject( uExplosionEntity );
    if ( !pxExplosion || Tovak_Mission_System::GetCurrentMission() == Tovak_Mission_System::TUTORIAL_MISSION )
        return;

    if ( const int iBlockType = Tovak_SpecialFX::GetExplosionDamageType( pxExplosion->m_uTemplateID ) )
        ApplyExplosion( pxExplosion->m_xPosition, iBlockType, TOVAK_ITEM_NULL, MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED,
                        MIREO_GUID_UNREGISTERED, false );
}

// ---- Fires and wheels ----

void Tovak_Damage_System::ResetAreaDamage()
{
    s_xAreaDamage = {};
}

void Tovak_Damage_System::UpdateFires()
{
    if ( !Tick( s_xAreaDamage.m_fFireTimer ) )
        return;

    Mireo_ServerEntity_Explosion::s_xExplosionList.ForEach( []( const Mireo_ServerEntity_Explosion& xExplosion ) {
        const int iBlockType = Tovak_SpecialFX::GetBurningDamageType( xExplosion.m_uTemplateID );
        if ( iBlockType != TOVAK_BLOCK_NONE && xExplosion.IsPlaying() )
            ApplyFireDamage( xExplosion.m_xPosition, iBlockType, MIREO_GUID_UNREGISTERED );
    } );
}

void Tovak_Damage_System::ApplyFireDamage( const Mireo_Vector_3& xPosition, int iBlockType, uint32_t uAttacker )
{
    const Tovak_DamageBlock xBite = Tovak_DamageBlock_System::GetDamageBlock( iBlockType ) * AREA_TICK;
    const float fRadius = GetBlastInnerRadius( iBlockType );
    Tovak_ServerEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ServerEntity_Human& xHuman ) {
        if ( !CanBeHurt( xHuman ) || IsFireproof( xHuman ) )
            return;
        const Mireo_LOS_InputData xWay = MakeRay( xPosition + AREA_LIFT, xHuman.GetTargetPosition() );
        if ( xWay.m_fMaxLength > fRadius )
            return;

        const Tovak_ImpactData xImpact = { .m_xPosition = xWay.GetPointAt( xWay.m_fMaxLength ),
                                           .m_xDirection = xWay.m_xDirection,
                                           .m_xNormal = UP,
                                           .m_uAttacker = uAttacker,
                                           .m_usFlags = TOVAK_IMPACT_FIRE,
                                           .m_ucMaterial = MATERIAL_OF_BODIES };
        ApplyDamage( xBite, xImpact, xHuman.GetGuid(), xPosition );
    } );
}

void Tovak_Damage_System::AddVehicleCrush( uint32_t uHuman )
{
    auto& [fFireTimer, fCrushTimer, auCrushed, uNumCrushed] = s_xAreaDamage;
    if ( std::ranges::count( std::span( auCrushed ).first( uNumCrushed ), uHuman ) == 0 &&
         MIREO_VERIFY( uNumCrushed < auCrushed.size(), "Vehicle damage pending array overflowed" ) )
        auCrushed[uNumCrushed++] = uHuman;
}

void Tovak_Damage_System::UpdateVehicleCrush()
{
    if ( !Tick( s_xAreaDamage.m_fCrushTimer ) )
        return;

    const Tovak_DamageBlock xBite = Tovak_DamageBlock_System::GetDamageBlock( TOVAK_BLOCK_CRUSH ) * AREA_TICK;
    for ( const uint32_t uGuid : std::span( s_xAreaDamage.m_auCrushed ).first( s_xAreaDamage.m_uNumCrushed ) )
    {
        const Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( uGuid );
        if ( !pxHuman || !CanBeHurt( *pxHuman ) )
            continue;
        const Tovak_ImpactData xImpact = { .m_xPosition = pxHuman->GetPosition() + AREA_LIFT,
                                           .m_xDirection = UP,
                                           .m_xNormal = UP,
                                           .m_ucMaterial = MATERIAL_OF_BODIES };
        ApplyDamage( xBite, xImpact, uGuid, xImpact.m_xPosition );
    }
    s_xAreaDamage.m_uNumCrushed = 0;
}
