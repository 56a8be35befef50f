// Being hit, and dying.

#include "People/Content_ActionPoses.h"

namespace Content_People
{
namespace
{
// What lets go of its weapon.
Limb FlungOpen( float fOut, float fUp, float fForward )
{
    return { { At( fOut, fUp, fForward ), Turn( 35, 15, -25 ) }, ELBOW_OUT };
}

// The knees give way and meet the ground, then the rest follows.
std::vector<KeyPose> FallForward( const Pose& xOnGround )
{
    Pose xKneeling = {
        .m_xHips = At( 0, 0.5f, 0.3f ), .m_xPelvis = Turn( 0, 26 ), .m_xChest = Turn( 8, 48 ), .m_xHead = Turn( 10, 40 )
    };
    for ( const Side eSide : BOTH_SIDES )
        xKneeling.m_axLegs[eSide] = OnSide( eSide, Limb{ Plant( At( 0.14f, 0, -0.24f ), 8, 72 ).m_xEnd, At( 0.2f, -0.6f, 1 ) } );
    const Pose xLying = Pose( xOnGround ).Move( { At( 0, 0, 0.62f ) } );
    return { { 0.42f, WithBothArms( xKneeling, { { At( 0.32f, -0.3f, 0.3f ), Turn( 0, 10, -50 ) }, ELBOW_BACK } ), EASE_IN },
             { 0.84f, xLying, EASE_IN },
             { 0.92f, Pose( xLying ).Bend( Turn( 0, -4 ) ), EASE_OUT },
             { 1, xLying } };
}

// He sits down hard, and the arms fly up as the back follows.
std::vector<KeyPose> FallBack( const Pose& xOnGround )
{
    Pose xSitting = {
        .m_xHips = At( 0, 0.17f, -0.52f ), .m_xPelvis = Turn( 0, -52 ), .m_xChest = Turn( -6, -46 ), .m_xHead = Turn( -8, -8 )
    };
    for ( const Side eSide : BOTH_SIDES )
        xSitting.m_axLegs[eSide] = OnSide( eSide, Limb{ Plant( At( 0.16f, 0, 0.12f ), 14, -30 ).m_xEnd, At( 0.3f, 1, 0.3f ) } );
    const Pose xLying = Pose( xOnGround ).Move( { At( 0, 0, -0.62f ) } );
    return { { 0.5f, WithBothArms( xSitting, { { At( 0.48f, 0.08f, 0.3f ), Turn( 30, -35, 20 ) }, ELBOW_DOWN } ), EASE_IN },
             { 0.82f, xLying, EASE_NONE },
             { 0.91f, Pose( xLying ).Bend( Turn( 0, 5 ) ), EASE_OUT },
             { 1, xLying } };
}

// Half on his back, leaning on an elbow, with the other hand on the wound and a knee up: at 150 metres, too, nobody takes him for
// dead, nor for one who still fights. His head points where he fell to.
Pose PropUp( const Mireo_Vector_3& xPlace, float fRaised )
{
    Pose xPose = { .m_xHips = At( 0, 0.13f, 0 ),
                   .m_xPelvis = Turn( 0, 0, 8 ) * Turn( 0, -68 ),
                   .m_xChest = Turn( 0, 0, 8 ) * Turn( 0, -68 + 24 * fRaised ),
                   .m_xHead = Turn( -4, -60 + 52 * fRaised ) };
    xPose.m_axLegs[LEFT] = { { At( -0.17f, 0.09f, 0.6f - 0.06f * fRaised ), Turn( -12 ) }, At( -0.3f, 1, 0.2f ) };
    xPose.m_axLegs[RIGHT] = { { At( 0.16f, 0.07f, 0.86f ), Turn( 12, -90 ) * Turn( 50, 25 ) }, At( 0.5f, 1, 0 ) };
    xPose.ReachTo( RIGHT, { { At( 0.5f, 0.05f, -0.3f ), Turn( 20, 0, 90 ) }, At( 0.1f, -0.4f, -1 ) } );
    return OnSide( LEFT, AtBelt( xPose, LEFT, 0, 0.2f ) ).Move( { xPlace.Horizontal(), Turn( 180 ) } );
}
}

Motion Flinch( const Cue& xCue )
{
    const Pose xBefore = xCue.Says( "aim" ) ? Aiming( xCue ) : xCue.Says( "motorbike1" ) ? Sit() : Armed( xCue, xCue.m_ePosture );
    const float fTwist = xCue.Says( "larm" ) ? -24 : xCue.Says( "rarm" ) ? 24 : 5, fForward = xCue.Says( "f" ) ? 1 : -1;
    const float fBow = xCue.Says( "player" )         ? 20 // only his upper body takes part
                       : xCue.m_ePosture == CROUCHED ? 30
                                                     : 13;
    Pose xStruck = Pose( xBefore ).Bend( Turn( -fTwist * fForward, fBow * fForward ) );
    xStruck.m_xHead = xStruck.m_xHead * Turn( 0, 14 );
    if ( xCue.m_ePosture == STANDING )
        xStruck.m_xHips += At( 0, xCue.Says( "lleg" ) || xCue.Says( "rleg" ) ? -0.14f : -0.04f, 0.05f * fForward );
    if ( xCue.m_ePosture == PRONE && !xCue.Says( "player" ) )
    {
        // Lying he throws himself on his side, with a knee drawn up.
        xStruck = Pose( xBefore ).Bend( Turn( 20, -22, 30 ) );
        xStruck.m_xPelvis = Turn( 0, 0, 24 ) * xStruck.m_xPelvis;
        xStruck.m_xHips += At( 0, 0.07f, 0 );
        xStruck.m_axLegs[RIGHT].m_xEnd.m_xPosition += At( 0.16f, 0.1f, 0.34f );
    }
    if ( xCue.m_ePosture != STANDING || xCue.Says( "player" ) )
        return BackAndForth( 0.55f, xBefore, xStruck, 0.2f );

    // It begins with the blow, as a death does. Whichever way the bullet has pushed him, he catches himself with one foot,
    // doubles up with a hand on the wound, and is still bent as he goes on: it must be seen 150 metres off, and from behind.
    const Side eFoot = fTwist < 0 ? RIGHT : LEFT;
    const float fLurch = 16 * Outwards( eFoot );
    xStruck = xStruck.Bend( Turn( 0, 14 * fForward, fLurch ) );
    xStruck.m_xHips += OnSide( eFoot, At( 0.1f, -0.06f, 0.1f * fForward ) );
    xStruck.m_axLegs[eFoot] = OnSide( eFoot, Plant( At( 0.3f, 0, 0.3f * fForward ), 20 ) );
    Pose xDoubledUp = AtBelt( Pose( xBefore ).Bend( Turn( -fTwist, 56, fLurch ) ), LEFT, 0.04f, 0.2f );
    xDoubledUp.m_axLegs[eFoot] = xStruck.m_axLegs[eFoot];
    xDoubledUp.m_xHips += OnSide( eFoot, At( 0.1f, -0.26f, 0.1f * fForward - 0.08f ) );
    return Motion( 0.7f, { { 0, xStruck }, { 0.4f, xDoubledUp }, { 1, Pose::Blend( xBefore, xDoubledUp, 0.6f ) } } );
}

// To either side he twists round as he falls. It begins with the blow: the game blends into that from however he was, within a
// fifth of a second.
Motion Die( const Cue& xCue )
{
    if ( xCue.m_ePosture == PRONE )
    {
        const Pose xStruck = Stance( PRONE ).Bend( Turn( 12, -14, 8 ) );
        const Pose xCollapsed = LieDead( false, xCue.m_iVariant ).Move( { xStruck.m_xHips.Horizontal(), Turn( LYING_ASKEW ) } );
        return Motion( 0.6f, { { 0, xStruck }, { 0.8f, xCollapsed, EASE_IN } } );
    }

    const bool bOnBack =
        xCue.m_fHeading == 180 || ( xCue.m_fHeading != 0 && ( xCue.m_iVariant == 1 || xCue.m_ePosture == CROUCHED ) );
    const float fSideways = xCue.m_ePosture == CROUCHED ? 0.5f : 0.8f; // his legs are in the way
    const float fYaw = std::remainder( xCue.m_fHeading + ( bOnBack ? 180 : 0 ), 360.0f ) * fSideways +
                       30 * Swing( 0.3f * float( xCue.m_iVariant ) );
    const float fPush = bOnBack ? -1 : 1, fTwist = xCue.m_iVariant % 2 ? 12 : -12;
    const bool bHead = xCue.Says( "head" );

    // The knees give, and the hips go with the push. A head that is hit goes first, else it is left behind.
    Pose xStruck = Stance( xCue.m_ePosture ).Bend( Turn( fYaw / 4 + fTwist, fPush * ( bHead ? 20 : 30 ) ) );
    xStruck.m_xHead = xStruck.m_xHead * Turn( 0, fPush * ( bHead ? 40 : -25 ) );
    xStruck.m_xHips += Turn( fYaw ).RotateVector( At( 0, xCue.m_ePosture == CROUCHED ? 0.06f : -0.12f, 0.14f * fPush ) );
    if ( xCue.m_ePosture == STANDING && bOnBack )
        xStruck.m_axLegs[RIGHT] = Plant( At( 0.16f, 0.05f, -0.22f ), 17, 10 );
    xStruck.Reach( RIGHT, FlungOpen( 0.44f, -0.2f, 0.3f ) ).Reach( LEFT, OnSide( LEFT, FlungOpen( 0.36f, -0.08f, 0.36f ) ) );

    // Who knelt lies as none does who stood.
    const int iWay = xCue.m_ePosture == CROUCHED ? 1 + std::abs( int( xCue.m_fHeading ) ) / 90 : xCue.m_iVariant;
    const Pose xLying = OnSide( xCue.m_fHeading < 0 ? LEFT : RIGHT, LieDead( bOnBack, iWay ) );
    std::vector<KeyPose> axKeys = { { 0, xStruck } };
    for ( const KeyPose& xKey : bOnBack ? FallBack( xLying ) : FallForward( xLying ) )
        axKeys.emplace_back( xKey ).m_xPose.Move( { {}, Turn( fYaw ) } );
    if ( xCue.m_ePosture == CROUCHED && !bOnBack )
        axKeys.erase( axKeys.begin() + 1 ); // he is on his knee already
    return Motion( xCue.m_ePosture == STANDING ? 0.82f : 0.66f, axKeys ).Heard( NOISE_FALL, 0.78f );
}

// His knees give, and he turns as he goes down on his side.
Motion FallWounded( const Cue& xCue )
{
    const Motion xDeath = Die( xCue );
    const Pose xStruck = xDeath.m_fnPose( 0 );
    const Mireo_Vector_3 xPlace = xDeath.m_fnPose( 1 ).m_xHips;
    if ( xCue.m_ePosture == PRONE )
        return Motion( 1.2f, { { 0, xStruck }, { 1, PropUp( xPlace, 1 ) } } );

    Pose xSinking = { .m_xHips = At( 0, 0.46f, 0.3f ),
                      .m_xPelvis = Turn( 75, 0, 12 ),
                      .m_xChest = Turn( 80, 22, 20 ),
                      .m_xHead = Turn( 80, 30, 10 ) };
    xSinking.m_axLegs[LEFT] = { Plant( At( -0.12f, 0, 0.14f ), 70, 40 ).m_xEnd, At( 1, 0, 0.5f ) };
    xSinking.m_axLegs[RIGHT] = { Plant( At( 0.06f, 0, -0.1f ), 60, 20 ).m_xEnd, At( 1, 0.3f, 0 ) };
    xSinking = AtBelt( xSinking, RIGHT, 0.04f, 0.2f ).Reach( LEFT, OnSide( LEFT, FlungOpen( 0.45f, -0.3f, 0.1f ) ) );
    return Motion( 1.2f, { { 0, xStruck },
                           { 0.35f, xSinking, EASE_IN },
                           { 0.65f, PropUp( xPlace, 0.1f ), EASE_IN },
                           { 1, PropUp( xPlace, 1 ) } } )
        .Heard( NOISE_FALL, 0.62f );
}

// He slowly sinks back, and raises himself again.
Motion LieWounded( const Cue& xCue )
{
    const Mireo_Vector_3 xPlace = Die( xCue ).m_fnPose( 1 ).m_xHips;
    return BackAndForth( 8, PropUp( xPlace, 1 ), PropUp( xPlace, 0 ) );
}

// The elbow gives way, and he lies as flat as the other dead.
Motion DieWounded( const Cue& xCue )
{
    const Mireo_Vector_3 xPlace = Die( xCue ).m_fnPose( 1 ).m_xHips;
    return Motion( 1.3f, { { 0, PropUp( xPlace, 0.5f ) },
                           { 0.3f, PropUp( xPlace, 0.8f ) },
                           { 1, LieDead( true, 2 ).Move( { xPlace.Horizontal(), Turn( 180 ) } ), EASE_IN } } );
}

// He stands in a tank's hatch at first, climbs out of it, reels, and falls.
Motion BurnToDeath( const Cue& )
{
    const Limb xOnRim = { { At( 0.4f, -0.42f, 0.12f ), Turn( 0, 70 ) }, ELBOW_BACK };
    const Limb xFlungUp = { { At( 0.3f, 0.42f, 0.2f ), Turn( 0, -80 ) }, ELBOW_OUT };
    const Limb xFlungOut = { { At( 0.58f, -0.05f, -0.05f ), Turn( 70 ) }, ELBOW_BACK };
    const Limb xBeforeFace = { { At( 0.09f, 0.16f, 0.24f ), Turn( -15, -85 ) }, At( 0.6f, -1, 0.3f ) };
    constexpr Mireo_BonePose BESIDE_HATCH = { At( 0, 0, 0.35f ) };

    const auto Screaming = []( Pose xPose ) {
        xPose.m_xExpression = { 1, -1, 0.8f };
        return xPose;
    };
    const auto InHatch = [&]( float fDepth, float fStoop ) {
        return Screaming( WithBothArms( Stance( STANDING ).Bend( Turn( 0, fStoop ) ), xOnRim ) ).Move( { At( 0, -fDepth, 0 ) } );
    };
    const auto Reeling = [&]( Side eSide, float fPitch, const Limb& xArm, const Limb& xOther ) {
        Pose xPose = Leaning( Stance( STANDING ), eSide ).Bend( Turn( 26 * Outwards( eSide ), fPitch, -10 * Outwards( eSide ) ) );
        xPose.m_xHips += At( 0.05f * Outwards( eSide ), -0.06f, 0 );
        xPose.m_axLegs[eSide] = OnSide( eSide, Plant( At( 0.2f, 0, 0.22f ), 15 ) );
        const Side eOther = eSide == LEFT ? RIGHT : LEFT;
        return Screaming( xPose.Reach( eSide, OnSide( eSide, xArm ) ).Reach( eOther, OnSide( eOther, xOther ) ) )
            .Move( BESIDE_HATCH );
    };

    std::vector<KeyPose> axKeys = { { 0, InHatch( 1.25f, 0 ) },
                                    { 0.1f, InHatch( 0.75f, 15 ), EASE_OUT },
                                    { 0.175f, InHatch( 0.3f, 40 ) },
                                    { 0.25f, Pose( Screaming( Cower( Cue( "crouch" ) ).m_fnPose( 0 ) ) ).Move( BESIDE_HATCH ) },
                                    { 0.325f, Reeling( RIGHT, -18, xFlungUp, xFlungOut ), EASE_OUT },
                                    { 0.4f, Reeling( LEFT, 20, xFlungOut, xBeforeFace ) },
                                    { 0.475f, Reeling( RIGHT, 24, xBeforeFace, xFlungOut ) },
                                    { 0.55f, Reeling( LEFT, -20, xFlungUp, xFlungUp ) },
                                    { 0.625f, Reeling( RIGHT, 16, xFlungOut, xBeforeFace ) },
                                    { 0.675f, Reeling( LEFT, 28, xBeforeFace, xBeforeFace ) } };
    constexpr float FALLS_AT = 0.6f, FALLS_FOR = 0.3f; // its own keys begin halfway
    for ( KeyPose& xKey : FallForward( LieOnFace() ) )
        axKeys.push_back( { FALLS_AT + FALLS_FOR * xKey.m_fTime, xKey.m_xPose.Move( BESIDE_HATCH ), xKey.m_eEase } );
    const Pose xLying = axKeys.back().m_xPose;
    axKeys.push_back( { 0.925f, Pose( xLying ).Bend( Turn( -6, -14 ) ) } );
    axKeys.push_back( { 1, xLying } );
    return Motion( 8, axKeys );
}

// A driver falls on to his wheel. The others fold up over their knees: above the side of a lorry a hanging head looks alive.
Motion SitDying( const Cue& xCue )
{
    const bool bFolds = xCue.Says( "passenger" );
    Pose xSlumped = Looking( Sit().Bend( Turn( 0, bFolds ? 72 : 34, xCue.m_iVariant % 2 ? 12 : -10 ) ), 15, 25 );
    xSlumped.m_xPelvis = Turn( 0, bFolds ? 25 : 0 );
    return Motion(
        1.1f, { { 0, Sit() }, { 0.2f, Sit().Bend( Turn( 0, -12 ) ), EASE_OUT }, { 0.9f, WithBothArms( xSlumped, Dangle() ) } } );
}
}
