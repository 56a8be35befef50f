/*
 * Runs the firing show of a towed gun from its recoil animation, without any fire message. While a
 * living driver is seated, the recoil loops and its marker flags decide which muzzles flash in a
 * frame. Once he is gone or the gun is dead, CeaseFire ends the loop and the sounds and readies
 * the state for the next gunner.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Artillery.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
constexpr const char* s_aszArtilleryMuzzles[] = { "muz", "muz1", "muz2", "muz3" };
constexpr int ARTILLERY_FIRST_MUZZLE_BIT = 2; // of the firing animation's markers
constexpr int ARTILLERY_SOUNDING_MUZZLE = 1;

// Any type but these two yields 0 after the failed check.
int Artillery_Choose( int iType, int iOfFieldGun, int iOfAntiAircraftGun )
{
    const int iLiveType = Tovak_Animation_Vehicle::GetLiveVehicleType( iType );
    if ( !MIREO_VERIFY( iLiveType == TOVAK_VEHICLE_ARTILLERY || iLiveType == TOVAK_VEHICLE_AAGUN, "Unknown type of artillery" ) )
        return 0;
    return iLiveType == TOVAK_VEHICLE_ARTILLERY ? iOfFieldGun : iOfAntiAircraftGun;
}
}

void Tovak_ClientEntity_Artillery::UpdateWeaponAnims()
{
    if ( IsDead() || !HasLivingDriver() )
        return CeaseFire();

    m_bFiring = true;
    // Recoil starts only from rest, so another animation is not cut short.
    if ( m_ePrimaryAnim == TOVAK_ANIM_VEHICLE_REST )
        PlayVehicleAnim( TOVAK_ANIM_VEHICLE_RECOIL_FRONT, true );

    // After the shift, bit 0 stands for the first muzzle. Flags of binary 1000 become 10, so only
    // muzzle 1 fires.
    const uint32_t uMuzzles = m_pxPrimaryAnim->GetMarkerFlags() >> ARTILLERY_FIRST_MUZZLE_BIT;
    for ( int iMuzzle = 0; iMuzzle < std::ssize( s_aszArtilleryMuzzles ); ++iMuzzle )
    {
        Mireo_Vector_3 xMuzzle;
        Mireo_Matrix_3x3 xOrientation;
        if ( !( uMuzzles >> iMuzzle & 1 ) || !GetMuzzlePoint( xMuzzle, &xOrientation, iMuzzle ) )
            continue;
        // The exchange runs only for the sounding muzzle, so the other muzzles do not disturb the
        // alternation. Its shots go loud, silent, loud.
        const bool bSounds = iMuzzle == ARTILLERY_SOUNDING_MUZZLE && std::exchange( m_bNextShotSounds, !m_bNextShotSounds );
        Tovak_SpecialFX::CreateArtilleryExplosion( xMuzzle, xOrientation.GetColumn( 2 ), m_iVehicleType, bSounds );
    }
}

// Once: the sounds are those of all guns of its type.
void Tovak_ClientEntity_Artillery::CeaseFire()
{
    if ( !std::exchange( m_bFiring, false ) )
        return;
    if ( m_ePrimaryAnim == TOVAK_ANIM_VEHICLE_RECOIL_FRONT )
        PlayVehicleAnim( TOVAK_ANIM_VEHICLE_FORWARD, true ); // standing would wait for the loop to end
    Tovak_SpecialFX::StopArtillerySounds( Tovak_Animation_Vehicle::GetLiveVehicleType( m_iVehicleType ) );
    // The next gunner's first sounding shot is heard, wherever the alternation stopped.
    m_bNextShotSounds = true;
}

bool Tovak_ClientEntity_Artillery::GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const
{
    if ( iMuzzle == 0 )
        return Tovak_ClientEntity_Vehicle::GetMuzzlePoint( xPosition, pxOrientation, iMuzzle );
    // The field gun has just the first muzzle, so a higher index fails for it even if its flags
    // ask for one.
    return MIREO_VERIFY( iMuzzle > 0 && iMuzzle < std::ssize( s_aszArtilleryMuzzles ), "Invalid muzzle index" ) &&
           m_iVehicleType != TOVAK_VEHICLE_ARTILLERY && FindMarker( s_aszArtilleryMuzzles[iMuzzle], xPosition, pxOrientation );
}

int Tovak_ClientEntity_Artillery::GetDeathExplosionId() const
{
    constexpr int FIELD_GUN_BLAST = 306, ANTI_AIRCRAFT_GUN_BLAST = 302;
    return Artillery_Choose( m_iVehicleType, FIELD_GUN_BLAST, ANTI_AIRCRAFT_GUN_BLAST );
}

int Tovak_ClientEntity_Artillery::GetBurningExplosionId() const
{
    constexpr int FIELD_GUN_FIRE = 307, ANTI_AIRCRAFT_GUN_FIRE = 303;
    return Artillery_Choose( m_iVehicleType, FIELD_GUN_FIRE, ANTI_AIRCRAFT_GUN_FIRE );
}
