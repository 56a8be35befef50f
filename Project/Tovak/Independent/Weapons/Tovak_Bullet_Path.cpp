/*
 * Finds what a bullet hits and reduces it to one line with its hits. A straight trace copies the
 * hits of a single ray test into the shot. A bent one tests up to six chords in turn and gathers
 * what they meet in m_axStops until something stops the bullet; StraightenOut then turns the
 * shot's direction to fit those stops, or traces along the new line. RecordWounds works from the
 * finished shot, so it must come after a trace.
 */
#include "Weapons/Tovak_Bullet_Path.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Mode.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Tovak_Material_System.h"

#include <ranges>

namespace
{
constexpr int PATH_STRETCHES = 6;
constexpr float PATH_STRETCH_LENGTH = 50.0f; // metres
constexpr float PATH_LAST_STRETCH_LENGTH = 1500.0f;
constexpr float PATH_LAST_SLOPE_STEPS = 5.0f;
constexpr float PATH_SLOPE_STEP_PER_VIEW = 0.0126953125f / PATH_LAST_SLOPE_STEPS; // as a share of half the view
constexpr float PATH_STEEPEST = 0.999f;       // nearer to the vertical it has no "down" to sink to
constexpr float PATH_EXIT_TEST_LENGTH = 1.0f; // metres behind a wound, from where its exit is looked for
constexpr float PATH_EXIT_MIN_DEPTH = 0.1f;
constexpr float PATH_RETEST_LEAD = 1.0f; // metres before the nearest hit

bool StopsBullet( const Tovak_ClientEntity_PhysicalObject& xObject, const Tovak_LOS_BulletHit& xHit )
{
    switch ( xObject.GetClassification() )
    {
    case TovakEntityClass_Rat:
    case MireoEntityClass_Glass: return false;
    case MireoEntityClass_StaticObject:
        return !Tovak_Material_System::LetsBulletsPass( Tovak_Material_System::GetMaterialType( xHit.m_sMaterialID ) );
    // People don't stop it, so those behind them can be hit as well.
    default: return !xObject.IsHuman();
    }
}

bool IsLongBoneOrTrunk( int iBone )
{
    constexpr int aiBones[] = { TOVAK_BONE_PELVIS,         TOVAK_BONE_MIDDLE_SPINE, TOVAK_BONE_CHEST,
                                TOVAK_BONE_LEFT_UPPER_ARM, TOVAK_BONE_LEFT_FOREARM, TOVAK_BONE_RIGHT_UPPER_ARM,
                                TOVAK_BONE_RIGHT_FOREARM,  TOVAK_BONE_LEFT_THIGH,   TOVAK_BONE_LEFT_SHIN,
                                TOVAK_BONE_RIGHT_THIGH,    TOVAK_BONE_RIGHT_SHIN };
    return std::ranges::count( aiBones, iBone ) > 0;
}

Mireo_Quat FaceAlong( const Mireo_Vector_3& xNormal )
{
    return Mireo_Quat::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( xNormal ) );
}
}

void Tovak_Bullet_Path::TraceStraightFrom( float fDistance )
{
    const Mireo_Vector_3& xDirection = m_xShot.m_xDirection;
    const bool bScoped = m_xShot.IsScoped();
    Tovak_LOS::BulletLOSTest( { m_xShot.m_xOrigin + xDirection * fDistance, xDirection, m_uShooter }, bScoped, bScoped,
                              MIREO_GUID_UNREGISTERED );

    for ( Tovak_LOS_BulletHit xHit : Tovak_LOS::s_axBulletHit )
    {
        if ( !xHit.IsValid() )
            continue;
        // The ray began fDistance along the line, but hits count from the shot's origin.
        xHit.m_fDistance += fDistance;
        m_xShot.AddHit( xHit );
    }
}

Mireo_Vector_3 Tovak_Bullet_Path::GetBend( const Mireo_Vector_3& xDirection, float fDistance, float fFieldOfView,
                                           float fCrosswind )
{
    const Mireo_Matrix_3x3 xAxes = Mireo_Platform_Maths::MatrixFromDirection( xDirection );
    // The bend grows with the square of the distance. Without wind, and with a tangent of 0.1 for
    // half the view, it is about 0.013 metres after 50 metres and 25 times that, 0.32, after 250.
    return ( xAxes.GetColumn( 1 ) + xAxes.GetColumn( 0 ) * fCrosswind ) *
           ( std::tan( fFieldOfView / 2.0f ) * PATH_SLOPE_STEP_PER_VIEW * fDistance * fDistance / PATH_STRETCH_LENGTH );
}

void Tovak_Bullet_Path::TraceBent( float fFieldOfView, float fCrosswind )
{
    const Mireo_Vector_3 xAhead = m_xShot.m_xDirection;
    if ( std::abs( xAhead.y ) >= PATH_STEEPEST )
        return TraceStraight();

    // Set only after the steep shot has gone the straight way, because FindHeadExit chooses its
    // method by this flag.
    m_bBent = true;
    const Mireo_Vector_3 xSlopeStep = GetBend( xAhead, PATH_STRETCH_LENGTH, fFieldOfView, fCrosswind ) / PATH_STRETCH_LENGTH;

    // The stretches are chords of a parabola.
    for ( int iStretch = 0; iStretch < PATH_STRETCHES; ++iStretch )
    {
        const float fSteps = static_cast<float>( iStretch );
        const bool bLast = iStretch == PATH_STRETCHES - 1;
        // Stretch n starts with n * n times the bend of the first 50 metres, as GetBend has it.
        // Its slope has 2n + 1 steps, the difference to the next square, so each chord ends where
        // the next begins: for n = 2 the bend goes from 4 to 9, which is 5 steps.
        const Mireo_Vector_3 xStart = m_xShot.m_xOrigin + ( xAhead + xSlopeStep * fSteps ) * ( fSteps * PATH_STRETCH_LENGTH );
        // By that rule the last would have 11 steps. It gets 5, the slope of the line from the
        // origin to its own start at 250 metres, so from there on the bullet flies straight away
        // from the origin.
        Mireo_Vector_3 xDirection = xAhead + xSlopeStep * ( bLast ? PATH_LAST_SLOPE_STEPS : 2.0f * fSteps + 1.0f );
        // Normalise gives back the former length, which makes the chord just long enough to reach
        // the next start. It is needed for the last stretch too, whose direction must also be of
        // length 1.
        const float fLength = xDirection.Normalise() * PATH_STRETCH_LENGTH;
        if ( TraceStretch( { xStart, xDirection, m_uShooter, bLast ? PATH_LAST_STRETCH_LENGTH : fLength } ) )
            break;
    }
    StraightenOut();
}

bool Tovak_Bullet_Path::TraceStretch( const Mireo_LOS_InputData& xStretch )
{
    // High above the level no module says which others can be met from here.
    const bool bInLevel = Mireo_Module_System::GetModuleOfPoint( xStretch.m_xStart ) != MIREO_NO_MODULE;
    const bool bLinked = std::exchange( Mireo_Module_System::s_bUseModuleLinksForLOS, bInLevel );
    Tovak_LOS::BulletLOSTest( xStretch, true, true, MIREO_GUID_UNREGISTERED );
    Mireo_Module_System::s_bUseModuleLinksForLOS = bLinked;

    // Hits count from the start of the stretch, so the straight way from the origin to there is
    // added to them.
    const float fFlown = ( xStretch.m_xStart - m_xShot.m_xOrigin ).Magnitude();
    float fEnd = MIREO_LOS_MAX_DISTANCE;
    for ( const Tovak_LOS_BulletHit& xHit : Tovak_LOS::s_axBulletHit )
    {
        if ( !xHit.IsValid() || xHit.m_uEntity == 0 || xHit.GetDistance() > fEnd )
            continue;

        const bool bLevel = xHit.m_uEntity == MIREO_GUID_UNREGISTERED;
        const Tovak_ClientEntity_PhysicalObject* const pxObject = Tovak_ClientEntity_PhysicalObject::FindByGuid( xHit.m_uEntity );
        if ( bLevel || ( pxObject && StopsBullet( *pxObject, xHit ) ) )
            fEnd = xHit.GetDistance();
        // A full array loses the hit but not its effect, since fEnd is already set and the bullet
        // still ends there. Objects never take slot 0 from the level.
        if ( !bLevel && ( !pxObject || m_uNumStops == m_axStops.size() ) )
            continue;

        Stop& xStop = m_axStops[bLevel ? 0 : m_uNumStops++];
        // A person isn't marked as passed, though the bullet flies on, so that he counts as a mark
        // in StraightenOut.
        const bool bPassed = pxObject && !pxObject->IsHuman() && !StopsBullet( *pxObject, xHit );
        xStop = { xHit, xStretch.GetPointAt( xHit.GetDistance() ), bPassed, {} };
        xStop.m_xHit.m_fDistance += fFlown;
        // The exit is looked for now, along the chord that made the wound, for afterwards the shot
        // has only its straightened line.
        if ( pxObject && pxObject->IsHuman() && !Tovak_Game_Mode::IsGameNetworked() )
            xStop.m_xExit = FindExit( xStretch.m_xStart, xStretch.m_xDirection, xHit );
    }
    return fEnd < MIREO_LOS_MAX_DISTANCE;
}

// One line must serve for all hits: that to the last of up to two, or else to the nearest, and then all are traced anew. What lets
// it pass doesn't count: a line to the pane right before the muzzle would know neither drop nor wind.
void Tovak_Bullet_Path::StraightenOut()
{
    const bool bHitsLevel = m_axStops[0].m_xHit.IsValid();
    const std::span<Stop> axStops = std::span( m_axStops ).first( m_uNumStops ).subspan( bHitsLevel ? 0 : 1 );
    if ( axStops.empty() )
        return m_xShot.AddHit( { .m_fDistance = Tovak_LOS_BulletHit::MAX_MISS_DISTANCE, .m_sMaterialID = MIREO_MATERIAL_NONE } );

    const auto iMarks = std::ranges::count( axStops, false, &Stop::m_bPassed );
    const bool bTraceAnew = iMarks > 2;
    const auto GetDistance = []( const Stop& xStop ) { return xStop.m_xHit.GetDistance(); };
    const auto GetDistanceOfMark = [&]( const Stop& xStop ) {
        return xStop.m_bPassed ? Mireo_Maths::LargeFloat : GetDistance( xStop );
    };
    const float fNearest = GetDistance( *std::ranges::min_element( axStops, {}, GetDistance ) );
    // The level stands first in the array, so the search from the back takes a person or an object
    // before it. If everything was merely passed, the last of those is aimed at.
    Stop& xAimedAt = bTraceAnew ? *std::ranges::min_element( axStops, {}, GetDistanceOfMark )
                                : *std::ranges::find( axStops | std::views::reverse, iMarks == 0, &Stop::m_bPassed );

    Mireo_Vector_3 xWay = xAimedAt.m_xPosition - m_xShot.m_xOrigin;
    xAimedAt.m_xHit.m_fDistance = xWay.Normalise();
    // A stop right at the origin gives no direction, so the shot keeps its own.
    if ( GetDistance( xAimedAt ) > 0.0f )
        m_xShot.m_xDirection = xWay;

    // None of the stops has been added to the shot, so its hits come from the new ray alone. It
    // starts a metre before the nearest stop, panes included: at 79 metres for one at 80, and at 0
    // for one at 0.4.
    if ( bTraceAnew )
        return TraceStraightFrom( std::max( fNearest - PATH_RETEST_LEAD, 0.0f ) );
    for ( const Stop& xStop : axStops )
        m_xShot.AddHit( xStop.m_xHit );
}

std::optional<Tovak_Bullet_Path::Exit> Tovak_Bullet_Path::FindExit( const Mireo_Vector_3& xStart,
                                                                    const Mireo_Vector_3& xDirection,
                                                                    const Tovak_LOS_BulletHit& xHit )
{
    // The test looks back from a point 1 metre behind the entry, so its distance is taken off
    // again: an entry at 40 metres and a back hit after 0.8 put the exit at 40.2. An exit from
    // another bone than the entry's doesn't count.
    const Mireo_LOS_OutputData* pxBack = nullptr;
    if ( !Tovak_LOS::TestEntityFromPoint( xStart, xDirection, xHit.GetDistance(), PATH_EXIT_TEST_LENGTH, xHit.m_uEntity,
                                          pxBack ) ||
         pxBack->m_iHitBoneID != xHit.GetHitBoneID() || pxBack->m_fDistanceToIntersection <= PATH_EXIT_MIN_DEPTH )
        return std::nullopt;
    return Exit{ xStart + xDirection * ( xHit.GetDistance() + PATH_EXIT_TEST_LENGTH - pxBack->m_fDistanceToIntersection ),
                 pxBack->m_xHitNormal };
}

std::optional<Tovak_Bullet_Path::Exit> Tovak_Bullet_Path::FindHeadExit( const Tovak_LOS_BulletHit& xHit ) const
{
    if ( !m_bBent )
        return FindExit( m_xShot.m_xOrigin, m_xShot.m_xDirection, xHit );

    // A ray traced anew may have met someone whom the chords missed; he has no stop and so gets no
    // exit.
    const auto xStop =
        std::ranges::find( m_axStops, xHit.m_uEntity, []( const Stop& xOther ) { return xOther.m_xHit.m_uEntity; } );
    return xStop != m_axStops.end() ? xStop->m_xExit : std::nullopt;
}

void Tovak_Bullet_Path::RecordWounds() const
{
    for ( const Tovak_LOS_BulletHit& xHit : m_xShot.GetHits() )
    {
        Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( xHit.m_uEntity );
        if ( !pxHuman || xHit.GetAttachmentType() != TOVAK_ATTACHMENT_NULL )
            continue;

        const int iBone = xHit.GetHitBoneID();
        // The head isn't among these bones, so a hit goes one of the two ways at most. Any other
        // bone gets no wound here.
        if ( IsLongBoneOrTrunk( iBone ) )
            pxHuman->RecordWoundsAlongRay( m_xShot.m_xOrigin, m_xShot.m_xDirection, iBone );
        if ( iBone != TOVAK_BONE_HEAD )
            continue;

        pxHuman->RecordWound( m_xShot.m_xOrigin + m_xShot.m_xDirection * xHit.GetDistance(), FaceAlong( xHit.m_xNormal ), iBone,
                              true );
        pxHuman->ClearWoundPending( false );
        if ( const std::optional<Exit> xExit = FindHeadExit( xHit ) )
            pxHuman->RecordWound( xExit->m_xPosition, FaceAlong( xExit->m_xNormal ), iBone, false );
    }
}
