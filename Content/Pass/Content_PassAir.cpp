#include "Pass/Content_PassAir.h"

#include "Cutscenes/Content_Cutscene.h"
#include "Effects/Content_EffectTemplates.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_WindVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Object/Mireo_ServerEntity_WindSource.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassLand.h"
#include "Sounds/Content_Ambience.h"
#include "Sounds/Content_SoundBank.h"

namespace
{
constexpr float PASS_WIND_TO = 165; // degrees

void AddWind( Content_Mission& x )
{
    const Mireo_Vector_3 xDirection = x.Direction( PASS_WIND_TO );
    x.Add<Tovak_ServerEntity_Wind>( "" ).m_xSettings = { 0.15f, 0.35f, 0.6f, xDirection };

    // Bullets go by that one, and what floats by this.
    auto& xAir = x.Add<Mireo_ServerEntity_DirectionalWindSource>( "", true, 2.0f );
    xAir.m_xDirection = xDirection;
    xAir.m_fMinStrength = 2.5f;
    xAir.m_fMaxStrength = 5;

    auto& xGorge = x.Add<Tovak_ServerEntity_Event_WindVolume>( "", true );
    xGorge.m_xBox = x.Box( { 16, 48, -88, 88 }, 0, 24 );
    xGorge.m_xDirection = xDirection;
    xGorge.m_fStrength = 0.4f;
}

void AddSounds( Content_Mission& x )
{
    constexpr float THROUGH_THE_DOOR = 2;
    x.AddAmbience( CONTENT_AMBIENCE_HEIGHTS, THROUGH_THE_DOOR );
    Mireo_PhononSettings& xRavens = x.m_xSoundscape.AddPhonon( CONTENT_SOUND_CROW, x.Point( { 20, 70 }, 20 ), 12, 160 );
    xRavens.m_fMinInterval = 9;
    xRavens.m_fMaxInterval = 40;
    xRavens.m_fMinPitch = 0.88f;
    xRavens.m_fMaxPitch = 1.05f;
}
}

void Content_AddPennants( Content_Mission& x )
{
    constexpr float MAST = CONTENT_SIGNAL_MAST.y - 0.3f;
    Mireo_Cutscene& xFlying = x.Cutscene( "pennants" );
    xFlying.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART | MIREO_CUTSCENE_FLAG_LOOP | MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS;
    const int iRest = Content_NameAnimation( xFlying, "pennant_rest" );
    const auto fnAdd = [&]( const char* szName, const Mireo_Vector_3& xTop ) {
        Content_AddTrack( Content_AddCharacter( xFlying, szName, "pennant", iRest ), MIREO_CUTSCENE_TRACK_ROTATION_KEYS,
                          { { 0, xTop, PASS_WIND_TO },
                            { 0.35f, xTop, PASS_WIND_TO + 11 },
                            { 0.8f, xTop, PASS_WIND_TO - 7 },
                            { 1.2f, xTop, PASS_WIND_TO + 5 },
                            { 1.7f, xTop, PASS_WIND_TO - 12 },
                            { 2.1f, xTop, PASS_WIND_TO + 3 },
                            { 2.6f, xTop, PASS_WIND_TO } } );
    };
    for ( const auto& [szName, xPost] :
          { std::pair( "pennant1", CONTENT_PASS_FIRST_POST ), { "pennant2", CONTENT_PASS_SECOND_POST } } )
        fnAdd( szName, x.Point( { xPost.x + CONTENT_SIGNAL_MAST.x, xPost.y + CONTENT_SIGNAL_MAST.z }, MAST ) );
    fnAdd( "pennant3", x.Point( { CONTENT_PASS_TOWER.x, CONTENT_PASS_TOWER.y }, CONTENT_TOLL_TIP - 0.3f ) );
}

void Content_AddPassAir( Content_Mission& x )
{
    AddWind( x );
    AddSounds( x );
    for ( const Content_Spot& xCrest : { Content_Spot{ 16, 58 }, { 60, 52 }, { 120, 46 }, { -96, 62 }, { 20, -14 } } )
        x.Particles( CONTENT_GENERATOR_BLOWN_SNOW, x.Point( xCrest, 0.5f ) );
    x.Particles( CONTENT_GENERATOR_CHIMNEY, x.GetLand().GetMiddle().GetScene().m_axChimneys.front() );
}
