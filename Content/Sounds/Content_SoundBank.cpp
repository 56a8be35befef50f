/*
 * Builds the bank of sounds under gamesnds.mro. Most of its content comes from s_axSounds, where a
 * row covers a run of ids and names the function that synthesises their waves; speech comes ready
 * made from Content_MakeSpokenSounds, on a thread of its own. Content_WriteSoundBank turns both
 * into one resource per wave and collects two lists on the way: which ids borrow another's wave,
 * and how far and how loud each id is heard. The lists go into the file after the waves, once both
 * sources are used up.
 */
#include "Sounds/Content_SoundBank.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Sounds/Content_Noises.h"
#include "Sounds/Content_SpokenSounds.h"

#include <functional>
#include <future>

namespace
{
// Goes into the header of a resource as its first parameter and tells a reader what the bytes are:
// a wave, or one of the two lists. The numbers are part of the file's format, so they must not be
// changed on this side alone.
enum Content_SoundResource
{
    RESOURCE_SOUND = 3,
    RESOURCE_SOUND_PROPERTIES = 4,
    RESOURCE_SOUND_MAPPINGS = 5,
};

// Written as the pitch of every sound, and as the volume of those that bring none of their own.
constexpr float SOUND_KEEP_DEFAULT = -1;

// The first few ids of a run get a wave each; the others take turns with those.
struct Content_Sound
{
    // Only for the names of the resources. Two rows may share one, as the explosions do, because
    // the id is appended to it.
    const char* m_szName;
    // Both ends are included, and m_uWaves must be at least 1, as it is a divisor. No id may turn
    // up in two rows, nor in the speech, or two resources would claim it. The id is also the
    // argument of m_pfnMake, and some rows choose by it: crawl takes ( u - 6225 ) / 4 as the
    // footing, so 6225 to 6228 give 0 and 6248 gives 5. Moving a run to other ids therefore
    // changes its samples, and perhaps what is played.
    uint32_t m_uFirstID, m_uLastID, m_uWaves;
    // A share of SOUND_HEADROOM rather than of full scale, which is why it may exceed 1: the 1.35
    // of a step on stone becomes 1.35 * 0.45 = 0.6075.
    float m_fPeak;
    float m_fRange; // metres at which it is no longer heard
    Content_Wave ( *m_pfnMake )( uint32_t uSeed );
    // Last, with a default, so that a row can leave it out. Only the six kinds of step set it; the
    // crawling and the rustle of gear do not.
    float m_fVolume = SOUND_KEEP_DEFAULT;
};

// Two rifle shots, each with a peak of 0.95 * 0.45 = 0.4275, add up to 0.855 at most and stay
// below 1.
constexpr float SOUND_HEADROOM = 0.45f;         // the mixer only adds up: two shots at once must not clip
// The share counts up to a range of 80 metres, where it reaches the 8 of the next line. A splash
// with a range of 30 is at full volume up to 3 metres, a rifle with 400 up to 8 and not 40.
constexpr float SOUND_FULL_VOLUME_SHARE = 0.1f; // of the range
constexpr float SOUND_FULL_VOLUME_MOST = 8;     // metres: nearer than that, one hardly hears from which side it comes
constexpr float SOUND_STEP_VOLUME = 2;          // the game asks for a fraction by the speed: less than half, of a runner

// clang-format off
constexpr Content_Sound s_axSounds[] =
{   // name             first  last waves peak  range
    { "menu_start",      2000, 2000, 1, 0.50f,  10, []( uint32_t )   { return Content_MakeChime( 294, 587 ); } },
    { "menu_move",       2001, 2001, 1, 0.25f,  10, []( uint32_t u ) { return Content_MakeKnock( u, 300 ); } },
    { "menu_choose",     2002, 2002, 1, 0.40f,  10, []( uint32_t )   { return Content_MakeChime( 440, 587 ); } },
    { "menu_back",       2003, 2003, 1, 0.35f,  10, []( uint32_t )   { return Content_MakeChime( 440, 294 ); } },
    { "heart",           3002, 3003, 1, 0.50f,  10, []( uint32_t )   { return Content_MakeThump( 75, 35, 0.035f ); } },
    { "item_refused",    3008, 3008, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeKnock( u, 294 ); } },
    { "item_changed",    3009, 3009, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeMechanism( u, 1, 2400 ); } },
    { "message",         3012, 3012, 1, 0.35f,  10, []( uint32_t )   { return Content_MakeChime( 220, 294 ); } },

    { "explosion",       1300, 1300, 1, 1.20f, 200, Content_MakeBlast },
    { "explosion_echo",  1301, 1301, 1, 0.80f, 400, []( uint32_t u ) { return Content_MakeExplosion( u, 500 ); } },
    { "explosion",       1302, 1302, 1, 1.20f, 200, Content_MakeBlast },
    { "explosion_echo",  1303, 1303, 1, 0.80f, 400, []( uint32_t u ) { return Content_MakeExplosion( u, 420 ); } },
    { "incoming_shell",  1304, 1307, 1, 0.50f, 400, Content_MakeIncomingShell },
    { "rocket",          1308, 1308, 1, 0.60f,  60, []( uint32_t u ) { return Content_FilterLoop( Content_Wave::Noise( 3, u ), 700, 0.8f ); } },
    { "barrage",         1400, 1400, 1, 0.80f, 500, []( uint32_t u ) { return Content_MakeExplosion( u, 250 ); } },
    { "burst",           1401, 1403, 2, 0.70f,  30, []( uint32_t u ) { return Content_MakeShot( u, 0.3f ); } },
    { "blast",           6001, 6008, 2, 1.20f, 200, []( uint32_t u ) { return u % 2 ? Content_MakeBlast( u ) : Content_MakeExplosion( u, 450 ); } },
    { "fire",            6050, 6052, 1, 0.95f,  50, Content_MakeFire },
    { "wrecking",        6053, 6054, 2, 1.20f, 200, []( uint32_t u ) { return u % 2 ? Content_MakeBlast( u ) : Content_MakeExplosion( u, 500 ); } },
    { "collapse",        6060, 6061, 2, 1.20f, 200, []( uint32_t u ) { return u % 2 ? Content_MakeExplosion( u, 400 ) : Content_MakeBlast( u ); } },
    { "tyre_bursts",     6070, 6070, 1, 1.00f,  60, Content_MakeBurstTyre },
    { "rubble_falls",    8030, 8036, 1, 0.60f,  90, []( uint32_t u ) { return Content_MakeDebris( u, 1.6f ); } },
    { "rifle",           4001, 4003, 3, 0.95f, 400, []( uint32_t u ) { return Content_MakeShot( u, 1 ); } }, // the marksman of the pass fires from 290 m
    { "pistol",          4005, 4005, 1, 0.85f, 120, []( uint32_t u ) { return Content_MakeShot( u, 0.6f ); } },
    { "pistol_silenced", 4006, 4006, 1, 0.60f,  20, []( uint32_t u ) { return Content_MakeHiss( u, 1500, 0.5f, 0.006f, 0.0005f ).Add( Content_MakeMechanism( u, 1, 2400 ), 0.01f, 0.3f ); } },
    { "cannon",          4007, 4008, 1, 0.95f, 300, []( uint32_t u ) { return Content_MakeShot( u, 2 ); } },
    { "throw",           4010, 4010, 1, 0.35f,  10, []( uint32_t u ) { return Content_MakeHiss( u, 900, 0.7f, 0.05f, 0.15f ); } },
    { "launcher",        4011, 4011, 1, 0.95f, 200, []( uint32_t u ) { return Content_MakeShot( u, 1.6f ); } },
    { "bounce",          4012, 4014, 3, 0.60f,  25, []( uint32_t u ) { return Content_MakeHitOnMetal( u ).LowPass( 3500 ); } },
    { "rock_lands",      4100, 4100, 1, 0.45f,  25, []( uint32_t u ) { return Content_MakeImpact( u, 420, 2 ); } },
    { "magazine",        4020, 4020, 1, 0.50f,  15, []( uint32_t u ) { return Content_MakeMechanism( u, 3, 2400 ); } },
    { "machine_pistol",  4050, 4052, 3, 0.80f, 150, []( uint32_t u ) { return Content_MakeShotOfBurst( u, 0.45f ); } },
    { "heavy_gun",       4060, 4062, 3, 0.90f, 200, []( uint32_t u ) { return Content_MakeShotOfBurst( u, 0.7f ); } },
    { "drum_gun",        4070, 4072, 3, 0.80f, 150, []( uint32_t u ) { return Content_MakeShotOfBurst( u, 0.38f ); } },
    { "light_gun",       4080, 4082, 3, 0.85f, 200, []( uint32_t u ) { return Content_MakeShotOfBurst( u, 0.6f ); } },

    { "hit_stone",       4300, 4303, 4, 0.80f,  40, Content_MakeHitOnStone },
    { "hit_metal",       4304, 4307, 4, 1.10f, 120, Content_MakeHitOnMetal },
    { "hit_wood",        4308, 4311, 4, 0.60f,  40, []( uint32_t u ) { return Content_MakeImpact( u, 480, 5 ); } },
    { "hit_body",        4312, 4315, 2, 0.60f,  30, []( uint32_t u ) { return Content_MakeImpact( u, 210, 1.5f ); } },
    { "hit_water",       4316, 4319, 2, 0.50f,  30, Content_MakeSplash },
    { "hit_earth",       4320, 4323, 4, 0.50f,  30, Content_MakeHitOnEarth },
    { "hit_in_close_up", 4328, 4328, 1, 0.55f,  30, Content_MakeFall },
    { "whiz",            4106, 4118, 4, 0.90f,  20, Content_MakeWhiz },
    { "knife_on_stone",  4800, 4803, 4, 0.40f,  15, []( uint32_t u ) { return Content_MakeKnifeOnStone( u ); } },
    { "stab",            4810, 4810, 1, 0.60f,  15, []( uint32_t u ) { return Content_MakeImpact( u, 300, 1 ); } },
    { "knife",           4820, 4822, 1, 0.50f,  10, []( uint32_t u ) { return Content_MakeHiss( u, 1800, 1.5f, 0.03f, 0.12f ); } },
    { "glass",           6066, 6066, 1, 0.70f,  50, Content_MakeShatter },

    { "posture",         4403, 4408, 3, 0.25f,  10, []( uint32_t u ) { return Content_MakeRustle( u, 0.5f ); } },
    { "pistol_slide",    4409, 4409, 1, 0.55f,  15, []( uint32_t u ) { return Content_MakeMechanism( u, 1, 3300 ); } },
    { "automatic_bolt",  4410, 4411, 2, 0.60f,  15, []( uint32_t u ) { return Content_MakeMechanism( u, 2, u % 2 ? 1700 : 2400 ); } },
    { "rifle_bolt",      4412, 4412, 1, 0.65f,  15, Content_MakeBoltAction },
    { "pistol_reload",   4413, 4413, 1, 0.55f,  15, []( uint32_t u ) { return Content_MakeMechanism( u, 2, 3200 ); } },
    { "reload",          4414, 4417, 4, 0.70f,  15, []( uint32_t u ) { return Content_MakeMechanism( u, 4, u == 4416 ? 2800 : 2500 ); } }, // automatic, belt, rifle, launcher
    { "weapon_in_hand",  4418, 4421, 4, 0.45f,  15, []( uint32_t u ) { return Content_MakeMechanism( u, 1, u == 4418 ? 3400 : 2600 ); } },
    { "body_lifted",     4422, 4422, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeRustle( u, 0.3f ); } },
    { "rummaging",       4423, 4423, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeRustle( u, 0.5f ).Normalise( 1 ).Add( Content_MakeMechanism( u, 1, 3400 ), 0.1f, 0.3f ); } },
    { "body_falls",      4424, 4426, 3, 0.50f,  20, Content_MakeFall },
    { "planting",        4427, 4427, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeRustle( u, 0.6f ); } },
    { "knife_in_hand",   4428, 4428, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeMechanism( u, 1, 3800 ); } },
    { "pick_up",         5200, 5204, 2, 0.40f,  10, []( uint32_t u ) { return Content_MakeMechanism( u, 2, 2000 ); } },
    { "pick_up_soft",    5205, 5205, 1, 0.35f,  10, []( uint32_t u ) { return Content_MakeRustle( u, 0.3f ); } },
    { "gun_falls",       5302, 5302, 1, 0.55f,  20, Content_MakeFallingGun },
    { "charge_set",      5303, 5303, 1, 0.50f,  20, []( uint32_t u ) { return Content_MakeStep( u, CONTENT_FOOTING_EARTH ).Add( Content_MakeMechanism( u, 1, 2600 ), 0.08f, 0.4f ); } },
    { "shell_case",      5304, 5305, 1, 0.20f,   8, Content_MakeShellCase },
    { "timer_set",       5306, 5306, 1, 0.30f,  10, []( uint32_t u ) { return Content_MakeMechanism( u, 1, 3400 ); } },
    { "timer",           5307, 5307, 1, 0.30f,  12, []( uint32_t )   { return Content_MakeTicking(); } },
    { "bandage",         5308, 5308, 1, 0.50f,  10, []( uint32_t u ) { return Content_MakeRustle( u, 1.2f ); } },

    { "step_stone",      6201, 6204, 4, 1.35f,  50, []( uint32_t u ) { return Content_MakeStep( u + 200, CONTENT_FOOTING_STONE ); }, SOUND_STEP_VOLUME },
    { "step_earth",      6205, 6208, 4, 1.20f,  50, []( uint32_t u ) { return Content_MakeStep( u, CONTENT_FOOTING_EARTH ); }, SOUND_STEP_VOLUME },
    { "step_snow",       6209, 6212, 4, 1.20f,  50, []( uint32_t u ) { return Content_MakeStep( u, CONTENT_FOOTING_SNOW ); }, SOUND_STEP_VOLUME },
    { "step_metal",      6213, 6216, 4, 1.35f,  50, []( uint32_t u ) { return Content_MakeStep( u, CONTENT_FOOTING_METAL ); }, SOUND_STEP_VOLUME },
    { "step_wood",       6217, 6220, 4, 1.35f,  50, []( uint32_t u ) { return Content_MakeStep( u, CONTENT_FOOTING_WOOD ); }, SOUND_STEP_VOLUME },
    { "step_gravel",     6221, 6224, 4, 1.35f,  50, []( uint32_t u ) { return Content_MakeStep( u, CONTENT_FOOTING_GRAVEL ); }, SOUND_STEP_VOLUME },
    { "crawl",           6225, 6248, 24, 0.30f, 20, []( uint32_t u ) { return Content_MakeCrawl( u, Content_Footing( ( u - 6225 ) / 4 ) ); } },
    { "gear",            6249, 6252, 4, 0.04f,   8, []( uint32_t u ) { return Content_MakeRustle( u, 0.22f ); } },
    { "movement",        6400, 6402, 3, 0.02f,   8, Content_MakeClothInMotion },
    { "rain",            6500, 6500, 1, 0.30f,  30, []( uint32_t u ) { return Content_MakeRain( u, 10 ); } },
    { "rain_on_a_roof",  6501, 6501, 1, 0.30f,  30, []( uint32_t u ) { return Content_MakeRainOnRoof( u, 10 ); } },
    { "bell",            CONTENT_SOUND_BELL, CONTENT_SOUND_BELL, 1, 0.45f, 300, []( uint32_t u ) { return Content_MakeBell( u + 500 ); } },
    { "stream",          CONTENT_SOUND_STREAM, CONTENT_SOUND_STREAM, 1, 0.16f,  30, Content_MakeStream },
    { "crow",            CONTENT_SOUND_CROW, CONTENT_SOUND_CROW, 1, 0.22f,  90, Content_MakeCrow },
    { "dog",             CONTENT_SOUND_DOG, CONTENT_SOUND_DOG, 1, 0.40f, 120, Content_MakeBark },
    { "vane",            CONTENT_SOUND_VANE, CONTENT_SOUND_VANE, 1, 0.12f,  60, []( uint32_t u ) { return Content_MakeSqueak( u + 40 ); } },
    { "saw",             CONTENT_SOUND_SAW, CONTENT_SOUND_SAW, 1, 0.45f,  60, []( uint32_t u ) { return Content_MakeSaw( u + 101 ); } },
    { "thunder",         CONTENT_SOUND_THUNDER, CONTENT_SOUND_LAST_THUNDER, 3, 0.90f, 600, []( uint32_t u ) { return Content_MakeThunder( u + 3 ); } },

    { "tank_idle",       7000, 7001, 1, 0.50f,  70, []( uint32_t u ) { return Content_MakeEngine( u, CONTENT_ENGINE_TANK_IDLES ); } },
    { "tank_drive",      7002, 7003, 1, 0.65f, 110, []( uint32_t u ) { return Content_MakeEngine( u, CONTENT_ENGINE_TANK_DRIVES ); } },
    { "tank_tracks",     7004, 7004, 1, 0.27f,  70, []( uint32_t u ) { return Content_MakeTracks( u + 200 ); } },
    { "turret",          7005, 7005, 1, 0.25f,  25, Content_MakeTurret },
    { "lorry_idle",      7020, 7020, 1, 0.22f,  80, []( uint32_t u ) { return Content_MakeEngine( u, CONTENT_ENGINE_LORRY_IDLES ); } }, // goes on while it drives
    { "lorry",           7021, 7021, 1, 0.50f,  80, []( uint32_t u ) { return Content_MakeEngine( u, CONTENT_ENGINE_LORRY_DRIVES ); } },
    { "lorry_idle_far",  7022, 7022, 1, 0.22f,  80, []( uint32_t )   { return Content_FilterLoop( Content_MakeEngine( 7020, CONTENT_ENGINE_LORRY_IDLES ), 150, 0.5f ); } },
    { "lorry_far",       7023, 7023, 1, 0.40f,  80, []( uint32_t )   { return Content_FilterLoop( Content_MakeEngine( 7021, CONTENT_ENGINE_LORRY_DRIVES ), 250, 0.4f ); } },
    { "train",           7040, 7043, 2, 0.30f,  80, []( uint32_t u ) { return u % 2 ? Content_MakeTrain( u ) : Content_MakeSteam( u ); } },
    { "armoured_idle",   7060, 7060, 1, 0.25f,  80, []( uint32_t u ) { return Content_MakeEngine( u, CONTENT_ENGINE_ARMOURED_CAR_IDLES ); } },
    { "armoured_car",    7061, 7061, 1, 0.50f,  80, Content_MakeArmouredCar },
    { "motorcycle",      7080, 7083, 2, 0.50f,  80, []( uint32_t u ) { return Content_MakeEngine( u, u % 2 ? CONTENT_ENGINE_MOTORCYCLE_DRIVES : CONTENT_ENGINE_MOTORCYCLE_IDLES ); } },
    { "car",             7100, 7103, 2, 0.50f,  80, []( uint32_t u ) { return u % 2 ? Content_MakeEngine( u, CONTENT_ENGINE_CAR_DRIVES ) : Content_MakeEngine( 7020, CONTENT_ENGINE_LORRY_IDLES ); } },
    { "half_track",      7120, 7123, 2, 0.50f,  80, []( uint32_t u ) { return u % 2 ? Content_MakeEngine( u, CONTENT_ENGINE_HALF_TRACK_DRIVES ) : Content_MakeEngine( 7020, CONTENT_ENGINE_LORRY_IDLES ); } },
    { "aircraft",        7140, 7143, 1, 0.50f,  80, []( uint32_t u ) { return Content_MakeEngine( u + 200, CONTENT_ENGINE_AEROPLANE ); } },
    { "door",            7144, 7145, 2, 0.50f,  25, Content_MakeDoor },
};
// clang-format on
}

// Every resource of the bank passes through here, so that waves and lists have the same frame:
// type, parameter and size in the header, then the name, then the bytes. The parameter is the id
// for a wave and 0 for a list. The size is that of the bytes alone, without the name.
static void Content_SoundBank_WriteResource( Mireo_ChunkWriter& xFile, Content_SoundResource eType, uint32_t uParameter,
                                             const std::string& xName, std::span<const uint8_t> aucData )
{
    xFile.Begin( "RSCF", 0, 0, { uint32_t( eType ), uParameter, aucData.size() } ).String( xName ).Bytes( aucData ).End();
}

// Entry needs a Fields method, like the two structs below. They may be declared later than this,
// because the template is only instantiated by the calls at the end of Content_WriteSoundBank. The
// list is not const since Fields is not.
template <class Entry>
static void Content_SoundBank_WriteList( Mireo_ChunkWriter& xFile, Content_SoundResource eType, std::vector<Entry>& axEntries )
{
    // The list is put together in memory first: its size has to be known when the header of the
    // resource is written. The version comes before the entries, so a change to the Fields of
    // either struct is a change of format.
    std::vector<uint8_t> aucData;
    Mireo_RecordCursor xData = Mireo_RecordCursor::Writer( aucData );
    xData.Version( 0 );
    xData.CountedArray( axEntries );
    Content_SoundBank_WriteResource( xFile, eType, 0, "list", aucData );
}

namespace
{
// Lets an id without a wave play that of another. m_uExistingID is always an id of the same row
// that has a wave itself, so a mapping never leads to a second mapping.
struct Content_SoundMapping
{
    uint32_t m_uID, m_uExistingID;

    // The order here is the order in the file, whatever the order of the members.
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uID, m_uExistingID ); }
};

// There is one for each id, mapped or not, so ids that share a wave still have their own entry.
// The ranges are in metres, and the inner one is never more than a tenth of the outer.
struct Content_SoundProperties
{
    uint32_t m_uID;
    float m_fPitch, m_fVolume, m_fInnerRange, m_fOuterRange;

    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uID, m_fPitch, m_fVolume, m_fInnerRange, m_fOuterRange ); }
};
}

// The speech is made on another thread while this one works through the table. That thread uses
// xOutput, so nothing here may touch it before get has returned; the only use is the Write at the
// end. std::ref is needed because std::async would otherwise copy its arguments. Should something
// throw in between, the destructor of the future waits for the thread, so that xOutput outlives
// its use there.
void Content_WriteSoundBank( Content_Output& xOutput )
{
    // It takes longer than all others together.
    std::future xSpoken = std::async( std::launch::async, Content_MakeSpokenSounds, std::ref( xOutput ) );

    Mireo_ChunkWriter xFile;
    std::vector<Content_SoundMapping> axMappings;
    std::vector<Content_SoundProperties> axProperties;
    // The wave is taken by value because normalising changes it, and those of the speech are
    // const.
    const auto fnAddWave = [&]( const char* szName, uint32_t uID, float fPeak, Content_Wave xWave, int iRate ) {
        // The inner brackets matter: szName + '_' would move the pointer instead of joining text.
        // A rifle shot becomes "rifle_4001.wav".
        const std::string xName = szName + ( '_' + std::to_string( uID ) ) + ".wav";
        Content_SoundBank_WriteResource( xFile, RESOURCE_SOUND, uID, xName,
                                         xWave.Normalise( SOUND_HEADROOM * fPeak ).Encode( iRate ) );
    };
    // Derives the inner range from the outer one, so that a row needs a single distance. The order
    // of the braces is that of the members: id, pitch, volume, inner range, outer range.
    const auto fnAddProperties = [&]( uint32_t uID, float fRange, float fVolume ) {
        const float fInnerRange = std::min( fRange * SOUND_FULL_VOLUME_SHARE, SOUND_FULL_VOLUME_MOST );
        axProperties.push_back( { uID, SOUND_KEEP_DEFAULT, fVolume, fInnerRange, fRange } );
    };
    for ( const Content_Sound& xSound : s_axSounds )
    {
        // Goes upwards, so the ids that get a wave come before those that borrow it.
        for ( uint32_t uID = xSound.m_uFirstID; uID <= xSound.m_uLastID; ++uID )
        {
            // Counts round within the first m_uWaves ids of the run. For hit_body, from 4312 to
            // 4315 with two waves, 4312 and 4313 yield themselves, 4314 yields 4312 and 4315
            // yields 4313. If there are as many waves as ids, each yields itself and no mapping
            // arises.
            const uint32_t uWaveID = xSound.m_uFirstID + ( uID - xSound.m_uFirstID ) % xSound.m_uWaves;
            // Only here is a sound synthesised, so a borrowed wave costs neither time nor space,
            // just an entry in the list.
            if ( uWaveID == uID )
                fnAddWave( xSound.m_szName, uID, xSound.m_fPeak, xSound.m_pfnMake( uID ), Content_Wave::RATE );
            else
                axMappings.push_back( { uID, uWaveID } );
            // Outside the condition on purpose: a mapped id needs its ranges and volume too.
            fnAddProperties( uID, xSound.m_fRange, xSound.m_fVolume );
        }
    }
    // Waits until the speech is finished, and passes on an exception if making it threw one. A
    // future gives up its result only once, so the vector is kept for the whole loop.
    for ( const std::vector<Content_SpokenSound> axSpoken = xSpoken.get(); const Content_SpokenSound& xSound : axSpoken )
    {
        // Speech brings its own sample rate, where the table's sounds all use Content_Wave::RATE.
        // Each of these ids has a wave of its own, so there is nothing to map.
        fnAddWave( xSound.m_szName, xSound.m_uID, xSound.m_fPeak, xSound.m_xWave, xSound.m_iRate );
        fnAddProperties( xSound.m_uID, xSound.m_fRange, SOUND_KEEP_DEFAULT );
    }
    // Both lists are complete only now, after the table and the speech. The mappings come from the
    // table alone, the properties from both.
    Content_SoundBank_WriteList( xFile, RESOURCE_SOUND_MAPPINGS, axMappings );
    Content_SoundBank_WriteList( xFile, RESOURCE_SOUND_PROPERTIES, axProperties );
    xOutput.Write( "sounds/gamesnds.mro", xFile.Finish() );
}
