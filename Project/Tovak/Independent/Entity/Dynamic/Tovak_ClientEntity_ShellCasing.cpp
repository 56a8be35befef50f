#include "Entity/Dynamic/Tovak_ClientEntity_ShellCasing.h"

#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Inventory.h"

static constexpr float CASING_BOUNCE = 0.3f;
static constexpr float CASING_CONE = 0.1f;        // radians
static constexpr float CASING_LEAST_SPEED = 1.5f; // metres a second
static constexpr float CASING_MOST_SPEED = 3.0f;
static constexpr float CASING_SPEED_KEPT = 0.8f; // in each frame in which it touches something
static constexpr int CASING_FIRST_SOUND = 5304;
static constexpr int CASING_LAST_SOUND = 5305;

static uint32_t GetCasingShape( Tovak_Item_Type eWeaponType )
{
    switch ( Tovak_Inventory::GetSlotGroup( eWeaponType ) )
    {
    case TOVAK_GROUP_RIFLES: return Mireo_CalculateHashID( "Objects/bullets/riflebullet.mro" );
    case TOVAK_GROUP_PISTOLS: return Mireo_CalculateHashID( "Objects/bullets/pistolbullet.mro" );
    case TOVAK_GROUP_AUTOMATIC_GUNS: return Mireo_CalculateHashID( "Objects/bullets/machbullet.mro" );
    default: return MIREO_HASH_ID_UNSET;
    }
}

Tovak_ClientEntity_ShellCasing::Tovak_ClientEntity_ShellCasing( const Mireo_Vector_3& xPosition,
                                                                const Mireo_Matrix_3x3& xOrientation, Tovak_Item_Type eWeaponType,
                                                                int iIgnoreId )
    : m_bTinkled( Tovak_Inventory::IsAutomaticGun( eWeaponType ) && Mireo_Maths::RandomIntInRange( 0, 1 ) )
{
    MIREO_ASSERT( GetGuid() == MIREO_GUID_UNREGISTERED, "Error bad guid!" );
    m_usClassification = TovakEntityClass_BulletVisual;
    m_xPosAndOriInterpolator.reset();
    SetShapeIfNewer( GetCasingShape( eWeaponType ), Mireo_Timers::GetTotalGameTime() );
    SetPositionAndOrientation( xPosition, xOrientation );
    CreateDynamics( MIREO_DYNAMIC_BLOCK_DYNAMIC );

    Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
    if ( !MIREO_VERIFY( pxBlock, "No dynamics block" ) )
        return;
    pxBlock->m_bNoDynamicCollision = true;
    pxBlock->SetBounce( CASING_BOUNCE );
    pxBlock->SetIgnoreId( iIgnoreId );
    pxBlock->SetDriveVelocity(
        ChooseRandomVectorInCone( -xOrientation.GetColumn( 0 ), CASING_CONE, 0.0f, CASING_MOST_SPEED, CASING_LEAST_SPEED ) );
}

void Tovak_ClientEntity_ShellCasing::Process()
{
    m_fLife -= Mireo_Timers::GetGameFrameTime();
    if ( m_fLife < 0.0f )
        MarkForDeletion();

    Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
    if ( !pxBlock )
        return;
    SetPositionAndOrientation( pxBlock->GetPosition(), pxBlock->GetOrientation() );
    if ( !pxBlock->m_bCollided )
        return;

    pxBlock->SetDriveVelocity( pxBlock->GetDriveVelocity() * CASING_SPEED_KEPT );
    if ( !std::exchange( m_bTinkled, true ) )
        Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( CASING_FIRST_SOUND, CASING_LAST_SOUND ), GetPosition(),
                                          { .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
}
