/*
 * Times one frame of a level full of objects and triggers with nothing going on.
 */
#include "Bench/Bench.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Levels/Content_Objects.h"

class BenchObjects : public Test_ProvingLevel
{
};

TEST_F( BenchObjects, ThreeHundredObjectsAndAHundredTriggersAtRest )
{
    Load();
    // Three abreast in 100 rows, 2 apart.
    for ( int i = 0; i < 300; ++i )
        AddAt<Tovak_ServerEntity_StaticObject>( { 20.0f + 2.0f * float( i % 3 ), 0, 2.0f * float( i / 3 ) },
                                                CONTENT_SHAPE_CRATE );
    // One trigger around the first crate of each row, so none of them is empty.
    for ( int i = 0; i < 100; ++i )
        Add<Tovak_ServerEntity_VolumeTrigger>( true ).m_xBox =
            Mireo_AABB::FromCentre( { 20, 0, 2.0f * float( i ) }, { 1, 1, 1 } );
    // Lets everything settle before the clock starts.
    Run( 20 );

    Bench_Measure( "a frame of 300 objects and 100 triggers at rest", 600, [] { Run( 1 ); } );
}
