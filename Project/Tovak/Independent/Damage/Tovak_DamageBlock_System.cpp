#include "Damage/Tovak_DamageBlock_System.h"

#include "Core/Mireo_Assert.h"

// clang-format off
static constexpr Tovak_DamageBlock s_axDamageBlocks[] =
{   //impact  blast   fire   armour
    { 0.0f,   0.0f,   0.0f,  0.0f   }, // none
    { 5.0f,   0.0f,   46.0f, 0.0f   }, // ai knife
    { 8.0f,   0.0f,   0.0f,  0.0f   }, // ai pistol
    { 15.0f,  0.0f,   0.0f,  0.0f   }, // ai machgun
    { 15.0f,  0.0f,   0.0f,  0.0f   }, // ai mp40
    { 16.5f,  0.0f,   0.0f,  0.0f   }, // ai mg42
    { 50.0f,  0.0f,   0.0f,  0.0f   }, // ai scoped rifle
    { 5.0f,   0.0f,   46.0f, 0.0f   }, // knife
    { 35.0f,  0.0f,   0.0f,  0.0f   }, // pistol
    { 100.0f, 0.0f,   0.0f,  0.0f   }, // machgun
    { 100.0f, 0.0f,   0.0f,  0.0f   }, // mp40
    { 100.0f, 0.0f,   0.0f,  0.0f   }, // mg42
    { 60.0f,  0.0f,   0.0f,  0.0f   }, // scoped rifle
    { 60.0f,  35.0f,  0.0f,  60.0f  }, // shell
    { 60.0f,  35.0f,  0.0f,  60.0f  }, // heavy shell
    { 20.0f,  35.0f,  0.0f,  130.0f }, // oneshot rocket
    { 50.0f,  0.0f,   0.0f,  130.0f }, // tnt
    { 50.0f,  0.0f,   0.0f,  130.0f }, // bomb
    { 65.0f,  100.0f, 0.0f,  0.0f   }, // pineapple
    { 50.0f,  130.0f, 0.0f,  0.0f   }, // stick grenade
    { 0.0f,   0.0f,   0.0f,  0.0f   }, // smoke grenade
    { 500.0f, 0.0f,   0.0f,  500.0f }, // demolition
    { 40.0f,  55.0f,  0.0f,  160.0f }, // rocket
    { 10.0f,  25.0f,  50.0f, 10.0f  }, // incendiary
    { 60.0f,  130.0f, 0.0f,  0.0f   }, // tripwire
    { 35.0f,  0.0f,   0.0f,  0.0f   }, // ai nagan
    { 50.0f,  0.0f,   0.0f,  0.0f   }, // nagan
    { 35.0f,  0.0f,   0.0f,  0.0f   }, // ai mauser
    { 50.0f,  0.0f,   0.0f,  0.0f   }, // mauser
    { 500.0f, 0.0f,   0.0f,  0.0f   }, // lethal
    { 40.0f,  70.0f,  60.0f, 25.0f  }, // vehicle explosion
    { 0.0f,   0.0f,   10.0f, 0.0f   }, // small fire
    { 0.0f,   0.0f,   20.0f, 0.0f   }, // medium fire
    { 0.0f,   0.0f,   30.0f, 0.0f   }, // large fire
    { 0.0f,   0.0f,   40.0f, 0.0f   }, // huge fire
    { 100.0f, 0.0f,   0.0f,  0.0f   }, // dp28
    { 15.0f,  0.0f,   0.0f,  0.0f   }, // ai dp28
    { 21.0f,  0.0f,   0.0f,  0.0f   }, // pistol far
    { 131.0f, 0.0f,   0.0f,  0.0f   }, // rifle point blank
    { 32.0f,  0.0f,   0.0f,  0.0f   }, // automatic networked
    { 24.0f,  0.0f,   0.0f,  0.0f   }, // automatic far
    { 40.0f,  60.0f,  20.0f, 0.0f   }, // small vehicle explosion
    { 25.0f,  0.0f,   0.0f,  0.0f   }, // first mission rifle
    { 10.0f,  0.0f,   0.0f,  0.0f   }, // crush
};

static constexpr Tovak_ResistanceBlock s_axResistanceBlocks[] =
{   //impact blast   fire  armour
    { 1.0f,  1.0f,   1.0f, 1.0f   }, // none
    { 0.0f,  0.0f,   0.0f, 0.0f   }, // tank front
    { 0.0f,  0.13f,  0.0f, 3.0f   }, // level objects, 2
    { 0.0f,  3.0f,   0.0f, 3.0f   }, // level objects, 3
    { 0.0f,  0.13f,  0.0f, 3.0f   }, // level objects, 4
    { 50.0f, 3.0f,   0.0f, 3.0f   }, // level objects, 5
    { 10.0f, 2.0f,   0.0f, 2.0f   }, // level objects, 6
    { 0.0f,  0.105f, 0.0f, 1.0f   }, // level objects, 7
    { 0.5f,  3.0f,   0.5f, 5.0f   }, // level objects, 8
    { 0.0f,  2.0f,   0.0f, 2.0f   }, // level objects, 9
    { 0.06f, 0.9f,   0.0f, 1.5f   }, // level objects, 10
    { 0.0f,  0.16f,  0.0f, 1.0f   }, // tank
    { 0.2f,  0.5f,   0.0f, 1.0f   }, // truck
    { 0.0f,  0.1f,   0.0f, 2.0f   }, // train
    { 0.4f,  1.0f,   0.0f, 1.0f   }, // motorbike
    { 0.3f,  1.0f,   0.0f, 1.0f   }, // car
    { 0.0f,  0.13f,  0.0f, 1.0f   }, // halftrack
    { 0.1f,  0.5f,   0.0f, 1.0f   }, // taxi plane
    { 0.06f, 0.33f,  0.0f, 1.0f   }, // launcher vehicle
    { 0.0f,  0.16f,  0.0f, 1.0f   }, // armoured car
    { 0.0f,  0.5f,   0.0f, 1.0f   }, // artillery
    { 3.0f,  1.0f,   1.0f, 1.0f   }, // pickup
    { 3.0f,  1.0f,   1.0f, 1.0f   }, // planted
    { 3.0f,  1.0f,   1.0f, 1.0f   }, // explosive
    { 0.8f,  0.8f,   1.0f, 1.0f   }, // pickup blast
    { 0.8f,  0.8f,   1.0f, 1.0f   }, // planted blast
    { 0.8f,  0.8f,   1.0f, 1.0f   }, // explosive blast
};
// clang-format on

static_assert( std::size( s_axDamageBlocks ) == TOVAK_NUM_DAMAGE_BLOCKS );
static_assert( std::size( s_axResistanceBlocks ) == TOVAK_RESISTANCE_EXPLOSIVE_BLAST + 1 );

const Tovak_DamageBlock& Tovak_DamageBlock_System::GetDamageBlock( int iBlockType )
{
    if ( !MIREO_VERIFY( iBlockType >= 0 && iBlockType < TOVAK_NUM_DAMAGE_BLOCKS, "Invalid damage block type" ) )
        return s_axDamageBlocks[TOVAK_BLOCK_NONE];
    return s_axDamageBlocks[iBlockType];
}

const Tovak_ResistanceBlock& Tovak_DamageBlock_System::GetResistanceBlock( int iResistanceType )
{
    if ( !MIREO_VERIFY( iResistanceType >= 0 && iResistanceType < std::ssize( s_axResistanceBlocks ),
                        "Invalid resistance block type" ) )
        return s_axResistanceBlocks[TOVAK_RESISTANCE_NONE];
    return s_axResistanceBlocks[iResistanceType];
}

bool Tovak_DamageBlock_System::IsBoneExactExplosion( int iBlockType )
{
    return iBlockType == TOVAK_BLOCK_SHELL || iBlockType == TOVAK_BLOCK_HEAVY_SHELL || iBlockType == TOVAK_BLOCK_ONESHOT_ROCKET ||
           iBlockType == TOVAK_BLOCK_ROCKET;
}
