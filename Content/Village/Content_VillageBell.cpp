#include "Village/Content_VillageBell.h"

#include "Core/Mireo_HashID.h"
#include "Cutscenes/Content_Cutscene.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Mission.h"
#include "Levels/Content_Objects.h"
#include "Sounds/Content_SoundBank.h"

namespace
{
constexpr Content_Spot BELL = { 2, 18, CONTENT_TOWER_BELL };
constexpr float PERIOD = 25; // seconds from peal to peal
constexpr float MASKS = 8;   // and for so long it covers a shot: whoever sees the bell swing may fire
constexpr float STROKE = 1.1f;
}

void Content_AddSwingingBell( const Content_Mission& x, Mireo_Cutscene& xScene )
{
    Mireo_Cutscene_HierarchyActor& xPivot =
        Content_AddCharacter( xScene, "pivot", "pivot", Content_NameAnimation( xScene, "pivot_rest" ) );
    Content_AddAttachment<Mireo_Cutscene_ShapeAttachment>( xPivot, MIREO_CUTSCENE_ATTACHMENT_SHAPE, "muz", "bell" )
        .m_uShapeHashID = Mireo_CalculateHashID( CONTENT_SHAPE_BELL );

    // Its clapper strikes where it turns back, as often as the sound has strokes; then it swings itself to rest.
    constexpr float FURTHEST = 40, LOSS = 0.35f;
    constexpr int STROKES = 4, SWINGS = 10;
    std::vector<Content_Step> axSteps = { { 0, x.Point( BELL ) } };
    const auto fnSwing = [&]( float fTime, float fLean ) { axSteps.push_back( { fTime, x.Point( BELL ), 0, fLean } ); };
    float fLean = FURTHEST, fTime = STROKE / 2;
    for ( int i = 0; i < SWINGS; ++i )
    {
        fnSwing( fTime, fLean );
        const float fNext = i + 1 < STROKES ? -fLean : -LOSS * fLean;
        fnSwing( fTime + STROKE / 3, fLean / 2 );
        fnSwing( fTime + STROKE * 2 / 3, fNext / 2 );
        fLean = fNext;
        fTime += STROKE;
    }
    fnSwing( fTime, 0 );
    fnSwing( PERIOD, 0 );
    Content_AddTrack( xPivot, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, axSteps );
}

Mireo_ServerEntity_Trigger& Content_AddRingingBell( Content_Mission& x )
{
    const auto fnAdd = [&]( const char* szName, float fLength ) -> auto& {
        auto& xSound = x.Add<Tovak_ServerEntity_Event_MaskingSound>( szName );
        xSound.m_xPosition = x.Point( BELL );
        xSound.m_fMinPause = xSound.m_fMaxPause = Mireo_Maths::LargeFloat; // it rings when the bell that is seen swings
        xSound.m_fLength = fLength;
        xSound.m_fRange = 110;
        return xSound;
    };
    auto& xSound = fnAdd( "bell", MASKS );
    xSound.m_aiSoundIDs = { CONTENT_SOUND_BELL };
    x.Name( "bell", xSound.m_xPosition );
    auto& xBeforeFirstStroke = fnAdd( "", STROKE ); // silent: the quickest fire as soon as it moves

    Mireo_Cutscene& xSwinging = x.Cutscene( "bell_swings" );
    xSwinging.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART | MIREO_CUTSCENE_FLAG_LOOP | MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS;
    Content_AddSwingingBell( x, xSwinging );
    const auto fnAt = [&]( float fTime, const Tovak_ServerEntity_Event& xEvent ) {
        Content_AddEvent<Mireo_Cutscene_StaticMessageEvent>( xSwinging, MCET_StaticMessage, fTime ).m_usBlock =
            x.Sends( { x.Trigger( xEvent ) } );
    };
    fnAt( 0, xBeforeFirstStroke );
    fnAt( STROKE / 2, xSound );
    return xSound;
}

void Content_AddSilentBell( Content_Mission& x )
{
    auto& xBell = x.Add<Tovak_ServerEntity_StaticObject>( "" );
    xBell.SetShape( Mireo_CalculateHashID( CONTENT_SHAPE_BELL ) );
    x.Place( xBell, x.Point( BELL ) );
}
