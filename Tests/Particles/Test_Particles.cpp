// Generators, explosions, their templates and their entities, in the engine with the sample game's templates.

#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_EffectTemplates.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Object/Mireo_ClientEntity_Effect.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Object/Mireo_ServerEntity_Extended_Particle_Generator.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Mireo_Particle.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Engine.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_GameTemplates.h"

namespace
{
using Particle = Mireo_Extended_Particle;
using Generator = Mireo_Extended_Particle_Generator;
using System = Mireo_Extended_Particle_System;
using Template = Mireo_Extended_Particle_Generator_Template;

// Frames per second. A frame is 0.02 s, so times in these tests that are multiples of that fall on
// whole frames.
constexpr int RATE = 50;
constexpr Mireo_Vector_3 UP = MIREO_EFFECT_UPWARDS, BEHIND = { 0, 0, -1000 }; // where nothing costs drawing
constexpr uint32_t SPARE_ID = 4150, OTHER_SPARE_ID = 4151;                    // of either kind of template
constexpr uint32_t ENTITY = 100001;

// The fixture joins templates, engine and entities with a pool of particles that is checked for
// leaks. Bases are built from left to right and torn down in reverse, so all three still stand
// while the destructor's body runs Clear.
class Particles : public testing::Test, Test_GameTemplates, protected Test_Engine, protected Test_EntityWorld
{
protected:
    Particles()
    {
        Mireo_Camera::SetNumberOfCameras( 1 );
        Mireo_Camera::SetCurrentCamera( 0 );
        Mireo_Camera::SetDefaults();
        Test_Clock::Step( RATE );
    }
    ~Particles() override { Clear(); }

    // Effects go first, so that no generator is left when the pool is reset. The count then proves
    // that every particle came back. Tests whose template is a local variable must call this
    // themselves before they return, because live particles go on reading the template through its
    // pointer.
    static void Clear()
    {
        Mireo_Particle::DestroyAllEffects();
        System::Reset();
        EXPECT_EQ( System::GetInstance().GetNumberOfFreeParticles(), System::MAX_PARTICLES );
    }

    // Plays that many seconds frame by frame: the entities move first, so an effect they start is
    // updated and drawn in the same frame. Rounding to the nearest frame matters because 0.1f * 50
    // need not be exactly 5. Less than half a frame runs nothing.
    static void Run( float fSeconds )
    {
        for ( long iFrames = std::lrint( fSeconds * RATE ); iFrames > 0; --iFrames )
        {
            RunFrames( 1, RATE );
            Mireo_Particle::UpdateEffects();
            Mireo_Particle::Render();
            System::GetInstance().Render();
        }
    }

    // The span owns nothing, so ask again after a Run or a Clear instead of keeping it.
    static std::span<Particle* const> GetLive() { return System::GetInstance().GetLiveParticles(); }

    // Goes through a real file in the data folder. The name is the same for every call, so a later
    // call replaces the earlier file.
    bool Load( std::span<const uint8_t> aucFile )
    {
        Mireo_Os::SetFolders( m_xFolders.m_xData.GetPath(), m_xFolders.m_xUser.GetPath() );
        m_xFolders.m_xData.Write( "test.ept", aucFile );
        return Mireo_Chunk_Loaders::LoadFile( "test.ept" );
    }

    // Ten particles a second for one second, from that time on.
    static Mireo_Explosion_Template& MakeExplosion( std::initializer_list<float> afStartTimes )
    {
        // This changes the entry in the template table itself, so that messages and entities can
        // reach it by SPARE_ID. A second call replaces the phases of the first.
        Mireo_Explosion_Template& xTemplate = *Mireo_Explosion::GetTemplateByID( SPARE_ID );
        xTemplate.SetPhaseCount( static_cast<int>( afStartTimes.size() ) );
        // Particles come at 0, 0.1 and so on to 0.9, which makes ten. The duration of 0.95 lies
        // halfway between the tenth and an eleventh, so rounding cannot change the count. A life
        // of 100 keeps them countable to the end of a test.
        for ( int iPhase = 0; const float fStartTime : afStartTimes )
            xTemplate.GetPhases()[iPhase++] = {
                .m_xGenerator = { .m_uFlags = 0, .m_fDuration = 0.95f, .m_fInterval = 0.1f, .m_fSpeed = 0, .m_fLife = 100 },
                .m_fStartTime = fStartTime
            };
        return xTemplate;
    }

    // Entities and effects are both wiped between writing and loading, so whatever plays
    // afterwards came from the file. The caller's pointer is stale after this and the entity must
    // be found again by its id. A failed ASSERT leaves only this function, not the test.
    void SaveAndLoad( Mireo_ServerEntity& xEntity, uint32_t uSize )
    {
        EXPECT_EQ( xEntity.GetChunkSize(), uSize );
        Mireo_ChunkWriter xFile;
        ASSERT_TRUE( Mireo_Chunk_Entity::Write( xEntity, xFile ) );
        Mireo_Entity_System::Reset();
        Clear();
        ASSERT_TRUE( Load( xFile.Finish() ) );
    }
};

// T has to be named when the argument is a braced list, since it cannot be deduced from one.
template <class T> std::vector<uint8_t> MakeFile( std::vector<T> axTemplates, int iVersion = Template::NEWEST_VERSION )
{
    Mireo_ChunkWriter xFile;
    Mireo_Chunk_EffectTemplates::Write( xFile, axTemplates, iVersion );
    return xFile.Finish();
}
}

// With a life of 100 nothing dies within the twelve seconds, so the number of live particles is
// the number emitted. "steady" gives 0, 0.3, 0.6 and 0.9 in the first second, which is 4, and
// three more up to 1.8 before its duration of 2 ends, which is 7.
TEST_F( Particles, GeneratorsEmitAsTheirTemplatesSay )
{
    constexpr uint32_t SLOWS = Template::FLAG_INTERVAL_OVER_DURATION;
    const struct
    {
        const char* m_szName;
        uint32_t m_uFlags;
        float m_fDuration, m_fInterval;
        size_t m_uAfterOne, m_uAfterTwelve;
        // Whether the generator itself still exists after twelve seconds. Only the looping one
        // does; the others are gone though their particles live on.
        bool m_bAlive = false;
    } axCases[] = {
        { "steady", 0, 2, 0.3f, 4, 7 },
        { "ever slower", SLOWS, 10, 1, 1, 7 },
        { "endless", Template::FLAG_LOOPS | SLOWS, 2, 0.7f, 2, 18, true },
        { "a burst", Template::FLAG_BURST, 10, 1, 5, 5 },
        { "no duration", SLOWS, 0, 1, 1, 1 },
        { "no interval", 0, 10, 0, 981, System::MAX_PARTICLES },
    };
    for ( const auto& x : axCases )
    {
        SCOPED_TRACE( x.m_szName );
        const Template xTemplate = {
            .m_uFlags = x.m_uFlags, .m_fDuration = x.m_fDuration, .m_fInterval = x.m_fInterval, .m_iBurstCount = 5, .m_fLife = 100
        };
        // The id is kept and not the pointer, because a generator that has finished is no longer
        // there to be asked.
        const uint32_t uID = Generator::Create( &xTemplate, BEHIND, UP )->m_uId;
        Run( 1 );
        // The tolerance is a whole-number division: 0 for the small counts, which must be exact,
        // and 9 for 981. With no interval that is nearly 20 particles a frame, and later the
        // pool's size is the limit.
        EXPECT_NEAR( GetLive().size(), x.m_uAfterOne, x.m_uAfterOne / 100 );
        Run( 11 );
        EXPECT_EQ( GetLive().size(), x.m_uAfterTwelve );
        EXPECT_EQ( Mireo_Particle::FindEffect( uID ) != nullptr, x.m_bAlive );
        // Must come before xTemplate goes out of scope, since the particles still point to it.
        Clear();
    }
}

TEST_F( Particles, AParticleFadesGrowsAndStepsThroughItsFrames )
{
    Template xTemplate = { .m_uFlags = Template::FLAG_BURST | Template::FLAG_THREE_COLOURS | Template::FLAG_SIZE_OVER_LIFE,
                           .m_iBurstCount = 1,
                           .m_fLife = 2,
                           .m_fStartSize = 1,
                           .m_fEndSize = 3,
                           .m_xStartColour = { 1, 0, 0, 1 },
                           .m_xMiddleColour = { 0, 1, 0, 1 },
                           .m_xEndColour = { 0, 0, 1, 0 },
                           .m_fFadeIn = 1,
                           .m_fFadeOut = 0.5f,
                           .m_axFrames = { {}, {}, {}, {} },
                           .m_eAnimationMode = Template::ANIMATION_ONCE,
                           .m_fFrameTime = 0.3f };
    // Calling Update directly emits the burst without running a frame, so the particle's age is
    // exactly 0.
    Generator::Create( &xTemplate, BEHIND, UP )->Update();
    Particle& xParticle = *GetLive()[0];
    EXPECT_EQ( xParticle.GetColour(), 0xFFFF0000 );
    // At 1.25 s the fade-in of 1 s is over and the fade-out, which starts at 2 - 0.5 = 1.5 s, has
    // not begun, so the middle colour shows alone. 1.25 / 0.3 is past the fourth frame, and
    // ANIMATION_ONCE stays on the last, index 3. The size is 1 + 2 * 0.625 = 2.25.
    xParticle.Advance( 1.25f );
    EXPECT_EQ( xParticle.GetColour(), 0xFF00FF00 );
    EXPECT_EQ( xParticle.m_iFrame, 3 );
    EXPECT_NEAR( xParticle.GetSize(), 2.25f, 0.01f );

    // The living particle follows this change, because it reads its template anew and holds no
    // copy.
    xTemplate.m_eAnimationMode = Template::ANIMATION_LOOP;
    xTemplate.m_fFrameTime = 0; // must not turn them for ever
    // The age is now 1.875 s, three quarters through the fade-out. A quarter of green is 0x40,
    // three quarters of blue are 0xBF, and alpha has fallen from 1 to a quarter, 0x40.
    xParticle.Advance( 0.625f );
    EXPECT_EQ( xParticle.GetColour(), 0x400040BFu );
    EXPECT_EQ( xParticle.m_iFrame, 0 );
    Clear();
}

TEST_F( Particles, AFullTableRefusesAndIsWholeAgain )
{
    const Template xTemplate = { .m_uFlags = Template::FLAG_LOOPS, .m_fInterval = 100, .m_fLife = 0.01f };
    // Made first, so that it has a place in the table before the generators fill it. Its one phase
    // is due at once but needs a slot of its own, and has to wait for one.
    Mireo_Explosion* const pxWaiting = Mireo_Explosion::Create( &MakeExplosion( { 0 } ), BEHIND, UP );
    EXPECT_EQ( pxWaiting->m_uId, 1000u );
    // Ends because Create returns null once the table is full.
    while ( Generator::Create( &xTemplate, BEHIND, UP ) )
        continue;
    EXPECT_EQ( Mireo_Particle::GetNumberOfEffects(), MIREO_MAX_NO_OF_PARTICLE_EFFECTS );
    // The looping generators have an interval of 100 s and particles that live 0.01 s, so after
    // two seconds nothing of theirs is left to be counted. The ten found later are the phase's
    // alone.
    Run( 2 );
    EXPECT_TRUE( GetLive().empty() );

    // The phase that has waited gets the slot, which is far from where its id belongs.
    Mireo_Particle::FindEffect( 1500 )->Kill();
    EXPECT_EQ( Mireo_Particle::FindEffect( 1500 ), nullptr );
    Run( 0.1f );
    // Ids run on upwards and do not come back with the slot: the newcomer in the place of 1500 is
    // 2021, and a search by id must still find it.
    EXPECT_NE( Mireo_Particle::FindEffect( 2021 ), nullptr );
    Run( 2 );
    EXPECT_EQ( GetLive().size(), 10u );
    // The two missing are the phase's generator and the explosion, both finished. The looping
    // generators remain.
    EXPECT_EQ( Mireo_Particle::GetNumberOfEffects(), MIREO_MAX_NO_OF_PARTICLE_EFFECTS - 2 );
    Clear();
}

TEST_F( Particles, ADyingParticleMayStartEffects )
{
    // Static, because the callback captures nothing and could not reach a local template.
    static const Template s_xSpark = { .m_uFlags = Template::FLAG_BURST, .m_iBurstCount = 3, .m_fLife = 0.3f };
    Generator::Create( &s_xSpark, BEHIND, UP, 1, []( Particle* px ) { Generator::Create( &s_xSpark, px->m_xPosition, UP ); } );
    // Taken after the first Create, so only what happens while running is measured: particles and
    // generators born there must come from memory already set aside.
    const uint64_t uAllocations = Test_CountAllocations();
    // The three die at 0.3 s and each starts a burst of three, which makes nine. Those generators
    // get no callback, so the chain ends there and the second run leaves none.
    Run( 0.4f );
    EXPECT_EQ( GetLive().size(), 9u );
    Run( 0.4f );
    EXPECT_EQ( GetLive().size(), 0u );
    EXPECT_EQ( Test_CountAllocations(), uAllocations );
}

TEST_F( Particles, ACameraDrawsWhatItSeesFromBackToFront )
{
    const Template xTemplate;
    // Builds a particle by hand, without a generator, and gives it to the system. A life of 1 s
    // outlasts the single frame that is drawn.
    const auto fnAdd = [&]( const Mireo_Vector_3& xPosition, float fSize = 0.01f ) {
        Particle* const pxParticle = Particle::CreateParticle( &xTemplate );
        pxParticle->m_xPosition = xPosition;
        pxParticle->m_fStartSize = pxParticle->m_fEndSize = fSize;
        pxParticle->m_fInitialLife = pxParticle->m_fLifeLeft = 1;
        System::GetInstance().AddParticle( pxParticle );
        return pxParticle;
    };
    Particle *const pxNear = fnAdd( { 0, 0, 10 } ), *const pxFar = fnAdd( { 0, 0, 401 } ),
                    *const pxMiddle = fnAdd( { 0, 0, 20 } );
    // Its centre is outside the view but its size reaches in. It is about 17.2 from the camera,
    // the root of 14² + 10², so it sorts between 20 and 10 although its depth equals pxNear's.
    Particle* const pxReachingIn = fnAdd( { 14, 0, 10 }, 3 );
    // None of the particles from here on may be drawn. This one has the same place as the last,
    // but is too small to reach into the view.
    fnAdd( { 14, 0, 10 } );
    // In front of the camera, but too close to it.
    fnAdd( { 0, 0, 0.15f } );
    // Behind the camera, though large enough to reach past it.
    fnAdd( { 0, 0, -10 }, 30 );
    // As far away as pxFar, which is drawn; only the flag makes the difference.
    fnAdd( { 0, 0, 401 } )->m_uFlags |= Particle::FLAG_DISTANCE_CULLED;
    // The mask 0xE lacks bit 0, which stands for camera 0, the current one.
    fnAdd( { 0, 0, 10 } )->SetCameraMask( 0xE );

    Mireo_PlatformRender::BeginFrame();
    Run( 1.0f / RATE );
    Mireo_PlatformRender::EndFrame();
    EXPECT_THAT( System::GetInstance().GetDrawnParticles(), testing::ElementsAre( pxFar, pxMiddle, pxReachingIn, pxNear ) );
    Clear();
}

// The pool holds 128 records and hands them out in turn. One that is returned goes to the back, so
// the 127 others are given out before it, and its motion is zeroed at once. Smoke that still
// refers to it therefore stands still and does not follow a new owner.
TEST_F( Particles, SmokeDoesNotFollowTheNextOwnerOfAMotionRecord )
{
    Mireo_OwnerMotionRecord* const pxFirst = Particle::TakeOwnerMotionRecord();
    pxFirst->m_xMotion = { 1, 0, 0 };
    Particle::ReturnOwnerMotionRecord( pxFirst );
    EXPECT_EQ( pxFirst->m_xMotion, Mireo_Vector_3{} );
    for ( int iOther = 0; iOther < 127; ++iOther )
        EXPECT_THAT( Particle::TakeOwnerMotionRecord(), testing::AllOf( testing::NotNull(), testing::Ne( pxFirst ) ) );
    EXPECT_EQ( Particle::TakeOwnerMotionRecord(), pxFirst );
    EXPECT_EQ( Particle::TakeOwnerMotionRecord(), nullptr );
}

TEST_F( Particles, AFlashRisesAndFalls )
{
    // Without phases the light alone keeps the explosion alive, so its end is the light's end.
    Mireo_Explosion_Template& xTemplate = MakeExplosion( {} );
    xTemplate.m_fLightIntensity = 2;
    xTemplate.m_fLightRange = 10;
    xTemplate.m_fLightFallTime = 0.4f;
    // A rise time of 0 must give full light at once.
    for ( const float fRise : { 0.0f, 0.1f } )
    {
        xTemplate.m_fLightRiseTime = fRise;
        const Mireo_Explosion* const pxExplosion = Mireo_Explosion::Create( &xTemplate, BEHIND, UP );
        // The extra frame is needed because the first one shows age 0. After it the light stands
        // at its peak; 0.2 s later half of the fall time of 0.4 s has passed and the range has
        // halved from 10 to 5.
        Run( fRise + 1.0f / RATE );
        EXPECT_NEAR( pxExplosion->GetLight()->m_xColour.x, 2, 0.01f );
        Run( 0.2f );
        EXPECT_NEAR( pxExplosion->GetLight()->m_fRange, 5, 0.05f );
        // Together with the 0.2 s before, this passes the end of the fall, so pxExplosion must not
        // be used any more.
        Run( 0.25f );
        EXPECT_EQ( Mireo_Particle::GetNumberOfEffects(), 0u );
    }
}

TEST_F( Particles, AnExplosionThatIsToldLateShowsOnlyItsRest )
{
    // The whole lasts 2 + 0.95 = 2.95 s. With 2.25 s left, 0.7 s are gone: the first phase still
    // owes its particles at 0.7, 0.8 and 0.9, and the second all ten, which makes 13. With 0.25 s
    // left the second phase is itself 0.7 s old and owes 3. A negative time, or one longer than
    // the whole, plays everything.
    MakeExplosion( { 0, 2 } );
    for ( const auto& [fTimeLeft, uParticles] :
          { std::pair{ -1.0f, 20u }, { 9, 20 }, { 2.25f, 13 }, { 1.5f, 10 }, { 0.25f, 3 }, { 0, 0 } } )
    {
        const Test_Bytes aucData = Test_Pack( Mireo_EffectRecord{ SPARE_ID, BEHIND, UP }, ENTITY, fTimeLeft );
        const Mireo_Message xMessage( MIREO_MSG_CREATE_EXPLOSION, 0, aucData );
        ASSERT_NE( Mireo_Explosion::HandleCreateMessage( &xMessage ), nullptr );
        Run( 3.2f );
        EXPECT_EQ( GetLive().size(), uParticles ) << fTimeLeft;
        EXPECT_EQ( Mireo_Particle::GetNumberOfEffects(), 0u );
        Clear();
    }
    const Mireo_Message xEmpty( MIREO_MSG_CREATE_EXPLOSION );
    EXPECT_EQ( Mireo_Explosion::HandleCreateMessage( &xEmpty ), nullptr );
    EXPECT_REPORT( "Invalid explosion message" );
}

// The words are numbered as they lie in the file.
TEST_F( Particles, EachVersionOfATemplateFileHasItsWords )
{
    constexpr uint32_t FLAGS = Template::FLAG_BURST | Template::FLAG_GRAVITY;
    // Versions 1 and 3 are expected to lose FLAG_BURST, though the file has it set.
    const struct
    {
        int m_iVersion, m_iLaterWords;
        uint32_t m_uFlags;
    } axCases[] = { { 1, 0, Template::FLAG_GRAVITY },
                    { 3, 1, Template::FLAG_GRAVITY },
                    { 4, 2, FLAGS },
                    { 6, 3, FLAGS },
                    { 7, 4, FLAGS },
                    { 8, 5, FLAGS } };
    for ( const auto& [iVersion, iLaterWords, uFlags] : axCases )
    {
        SCOPED_TRACE( iVersion );
        Mireo_ChunkWriter xFile;
        xFile.Begin( "AEPT", iVersion ).U32( 2 );
        // The unknown template comes first, so its words must be read past correctly or the known
        // one after it would be garbled.
        for ( const uint32_t uID : { 9999u, SPARE_ID } )
        {
            xFile.U32( uID ).U32( FLAGS ).U32( 0 ).U32( 0 ).U32( MireoBlend_Alpha );
            // Each word's value is its own number, so a field read from the wrong place shows
            // which word it got. Words 28 up to 27 + iLaterWords are those that later versions
            // added; what follows them moves by that many.
            for ( int iWord = 3; iWord <= 27 + iLaterWords + 5 + 4; ++iWord )
                xFile.Float( static_cast<float>( iWord ) );
            xFile.U32( Mireo_Chunk_EffectTemplates::GENERATOR_TRAILER );
        }
        // From version 2 on, a further block with a trailer of its own follows the last template.
        if ( iVersion >= 2 )
            xFile.Zeros( 80 ).U32( Mireo_Chunk_EffectTemplates::GENERATOR_TRAILER );
        ASSERT_TRUE( Load( xFile.End().Finish() ) );
        EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( testing::HasSubstr( "Skipping - unknown particle template" ) ) );

        const Template& x = *Particle::GetGeneratorTemplateByID( SPARE_ID );
        EXPECT_EQ( x.m_uFlags, uFlags );
        EXPECT_EQ( x.m_axFrames.size(), 1u );
        // Duration and alpha lie behind the added words, hence the subtraction. The collision
        // chance is the fifth added word, 27 + 5 = 32, which only version 8 has; older files leave
        // it at 0.1.
        EXPECT_THAT( ( std::array{ x.m_fGravity, x.m_fStartSize, x.m_fConeMax, x.m_fLife, x.m_fSpeed, x.m_fDuration - iLaterWords,
                                   x.m_xMiddleColour.m_fAlpha - iLaterWords, x.m_fCollisionChance } ),
                     testing::ElementsAre( 10, 13, 19, 21, 24, 31, 33, iVersion == 8 ? 32 : 0.1f ) );
    }
}

TEST_F( Particles, PhasesBeyondTheEighthAreDropped )
{
    Mireo_ChunkWriter xFile;
    xFile.Begin( "EXPT", 1 ).U32( 1 ).U32( SPARE_ID ).Zeros( 40 ).U32( 10 ).U32( SPARE_ID ).U32( 0 );
    // Start times 0 to 9 let a phase tell its place: a last one that starts at 7 is the eighth.
    for ( int iPhase = 0; iPhase < 10; ++iPhase )
        Mireo_Explosion_Phase{ .m_fStartTime = static_cast<float>( iPhase ) }.Fields( xFile.GetCursor(), 1 );
    ASSERT_TRUE( Load( xFile.U32( Mireo_Chunk_EffectTemplates::EXPLOSION_TRAILER ).End().Finish() ) );
    EXPECT_EQ( Mireo_Explosion::GetTemplateByID( SPARE_ID )->GetPhases().back().m_fStartTime, 7 );
}

TEST_F( Particles, AWrongTrailerKeepsTheTemplatesBeforeIt )
{
    // Version 1 has no block after the templates, so the last trailer in the file belongs to the
    // second template.
    std::vector<uint8_t> aucFile =
        MakeFile<Template>( { { .m_uID = SPARE_ID, .m_fLife = 1 }, { .m_uID = OTHER_SPARE_ID, .m_fLife = 2 } }, 1 );
    const auto aucTrailer = std::bit_cast<std::array<uint8_t, 4>>( Mireo_Chunk_EffectTemplates::GENERATOR_TRAILER );
    ++std::ranges::find_end( aucFile, aucTrailer ).front();
    Load( aucFile );
    EXPECT_REPORT( "Fatal Error - trailer check failed" );
    EXPECT_EQ( Particle::GetGeneratorTemplateByID( SPARE_ID )->m_fLife, 1 );
    // 10 is what the template had before the load; the 2 from the file must not arrive.
    EXPECT_EQ( Particle::GetGeneratorTemplateByID( OTHER_SPARE_ID )->m_fLife, 10 );
}

TEST_F( Particles, DamagedTemplatesNeitherCrashNorHang )
{
    constexpr uint32_t WOUND = 514;
    // A copy, because the loads below overwrite the entry in the table with damaged values.
    Mireo_Explosion_Template xSound = *Mireo_Explosion::GetTemplateByID( WOUND );
    // WOUND must have at least two phases for this.
    xSound.GetPhases()[1].m_xGenerator = *Particle::GetGeneratorTemplateByID( 4096 );
    Test_Fuzz( MakeFile<Mireo_Explosion_Template>( { xSound } ), 600, [&]( std::span<const uint8_t> aucFile ) {
        Load( aucFile );
        // A damaged template may be refused, so the result is not looked at. Clear then checks in
        // every round that no particle was lost.
        Mireo_Explosion::Create( Mireo_Explosion::GetTemplateByID( WOUND ), BEHIND, UP );
        Run( 0.1f );
        Clear();
    } );
}

TEST_F( Particles, AnExplosionOfTheLevelStartsOnceAndGoesOnAfterALoad )
{
    // Static, because the hook captures nothing. It is set to 0 separately so that a repeated run
    // of the test starts afresh.
    static int s_iStarts;
    s_iStarts = 0;
    Mireo_ClientEntity_Explosion::s_pfnStartedHook = []( uint32_t ) { ++s_iStarts; };
    MakeExplosion( { 0, 2 } );
    auto* pxEntity = new Mireo_ServerEntity_Explosion( ENTITY );
    pxEntity->m_uTemplateID = SPARE_ID;
    pxEntity->m_xPosition = BEHIND;
    Run( 0.5f );
    EXPECT_TRUE( GetLive().empty() );

    Send( MIREO_MSG_TRIGGERED, ENTITY );
    Send( MIREO_MSG_TRIGGERED, ENTITY );
    // Long enough for all ten of the first phase, which ends at 0.95 s, and too short for the
    // second, which starts at 2 s.
    Run( 1.5f );
    EXPECT_EQ( GetLive().size(), 10u );
    EXPECT_EQ( s_iStarts, 1 );

    SaveAndLoad( *pxEntity, 72 );
    // The load made a new entity under the same id.
    pxEntity = Mireo_ServerEntity_Explosion::s_xExplosionList.FindObject( ENTITY );
    Run( 1.5f );
    EXPECT_TRUE( pxEntity->IsPlaying() );
    Run( 0.3f );
    // This is what rules out a restart: one begun at the load would be 1.8 s old, still playing,
    // and would show ten particles as well.
    EXPECT_FALSE( pxEntity->IsPlaying() );
    EXPECT_NEAR( GetLive().size(), 10, 1 ); // the second phase alone
    // The hook is static and would otherwise stay set for the tests that follow.
    Mireo_ClientEntity_Explosion::s_pfnStartedHook = nullptr;
}

TEST_F( Particles, AFireOfTheLevelBurnsUntilItIsPutOut )
{
    constexpr uint32_t FIRE = 525;
    for ( const uint16_t usMsgID : { MIREO_MSG_UNTRIGGERED, MIREO_MSG_DEACTIVATE, MIREO_MSG_DESTRUCT } )
    {
        auto* const pxEntity = new Mireo_ServerEntity_Explosion( ENTITY, true, true );
        pxEntity->m_uTemplateID = FIRE;
        pxEntity->m_xPosition = BEHIND;
        Run( 12 );
        // More than one, because the explosion and its generators count separately.
        EXPECT_GT( Mireo_Particle::GetNumberOfEffects(), 1u );
        Send( usMsgID, ENTITY );
        Run( 0.1f );
        EXPECT_EQ( Mireo_Particle::GetNumberOfEffects(), 0u ) << usMsgID;
        // Frees the id for the next round. pxEntity is not touched after the message, which may
        // have destroyed it.
        Mireo_Entity_System::Reset();
    }
}

TEST_F( Particles, AChimneySmokesOnAfterALoad )
{
    auto* const pxEntity = new Mireo_ServerEntity_Extended_Particle_Generator( ENTITY, false );
    pxEntity->m_uTemplateID = 4096;
    pxEntity->m_xPosition = BEHIND;
    // The trigger alone does not start it; the smoke begins with MIREO_MSG_ACTIVATE.
    Send( MIREO_MSG_TRIGGERED, ENTITY );
    Run( 1 );
    EXPECT_TRUE( GetLive().empty() );

    Send( MIREO_MSG_ACTIVATE, ENTITY );
    Run( 1 );
    SaveAndLoad( *pxEntity, 68 );
    Run( 1 );
    // Exactly one generator, so the load has not started a second. The old smoke was cleared, so
    // live particles show that it emits again.
    EXPECT_EQ( Mireo_Particle::GetNumberOfEffects(), 1u );
    EXPECT_FALSE( GetLive().empty() );
}

TEST_F( Particles, AnEntityWithAnUnknownTemplateNeverStarts )
{
    auto* const pxEntity = new Mireo_ServerEntity_Explosion( ENTITY );
    pxEntity->m_uTemplateID = 9999;
    Send( MIREO_MSG_TRIGGERED, ENTITY );
    EXPECT_FALSE( pxEntity->IsPlaying() );
    EXPECT_REPORT( "There is no explosion template 9999" );
}

// A template that the file leaves out has particles without a size.
TEST_F( Particles, TheSampleGameHasEveryTemplateThatTheGameNames )
{
    const auto fnShows = []( const Mireo_Explosion_Template* px ) {
        return px && px->GetPhases()[0].m_xGenerator.m_fStartSize > 0;
    };
    // An id counts as named if it has a sound, a shake or a damage type. Unnamed ids, the spare
    // ones among them, pass unseen.
    for ( int iID = 1; iID < 4200; ++iID )
    {
        const bool bNamed = Tovak_SpecialFX::GetSoundEntryIndex( iID ) >= 0 || Tovak_SpecialFX::GetShakeClass( iID ) ||
                            Tovak_SpecialFX::GetExplosionDamageType( iID );
        EXPECT_TRUE( !bNamed || fnShows( Mireo_Explosion::GetTemplateByID( iID ) ) ) << iID;
    }
    for ( int iItem = 0; iItem <= TOVAK_ITEM_DOGTAG; ++iItem )
    {
        for ( const bool bBack : { false, true } )
            EXPECT_TRUE( fnShows( Mireo_Explosion::GetTemplateByID(
                Tovak_SpecialFX::GetMuzzleFlashTemplate( Tovak_Item_Type{ iItem }, bBack ) ) ) );
    }
    // The range starts at -1 so that an unknown material is covered too. The explosions made here
    // are left for the fixture's destructor to clear.
    for ( int iMaterial = -1; iMaterial <= 14; ++iMaterial )
        EXPECT_TRUE( fnShows( Mireo_Explosion::GetTemplateByID(
            Tovak_SpecialFX::CreateImpactExplosion( BEHIND, UP, iMaterial )->GetTemplateID() ) ) );
}

TEST_F( Particles, ATracerEndsWhereItsBulletDoes )
{
    for ( const float fLength : { 30.0f, 300.0f } )
    {
        // Update emits the tracer's particle without running a frame. Velocity times life is the
        // way it covers before it dies, which must equal the length whichever of the two was
        // adapted to it. The path lies along x, so that component is enough.
        Tovak_SpecialFX::CreateTracer( BEHIND, BEHIND + Mireo_Vector_3{ fLength, 0, 0 } )->Update();
        ASSERT_EQ( GetLive().size(), 1u );
        EXPECT_NEAR( GetLive()[0]->m_xVelocity.x * GetLive()[0]->m_fInitialLife, fLength, 0.01f );
        Clear();
    }
}
