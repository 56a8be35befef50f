// The game's animations are named by what they show, "human_2nd_crouch_rifle_aim"; so they are told apart by their words.

#include "People/Content_Actions.h"

#include <algorithm>

namespace Content_People
{
namespace
{
// Words to look for, and what they mean.
template <class T> using Meaning = std::pair<std::string_view, T>;

// In each table the first row whose words are in the name counts.
// clang-format off
constexpr Meaning<Posture> s_axPostures[] =
{
    { "prone", PRONE }, { "crouch", CROUCHED }, { "tieshoelaces", CROUCHED }, { "inject", CROUCHED },
};

// Words are matched whole and with their case, so "MG42" must stand in capitals. Since the first
// row wins, a name with both "rifle" and "pistol" is taken for a rifle.
constexpr Meaning<Held> s_axHelds[] =
{
    { "rock", HELD_ROCK },     { "rifle", HELD_RIFLE }, { "mach", HELD_MACHINE_PISTOL }, { "MG42", HELD_MACHINE_PISTOL },
    { "pistol", HELD_PISTOL }, { "ohw", HELD_PISTOL },  { "grenade", HELD_GRENADE },     { "pan", HELD_LAUNCHER },
    { "binoc", HELD_BINOCULARS }, { "bucket", HELD_BUCKET },
};

constexpr Meaning<Pace> s_axPaces[] = { { "jog", JOG }, { "run", RUN } };

// Degrees from straight ahead, positive to the right. "l" does not match inside "lf", so the order
// of these rows is free.
constexpr Meaning<float> s_axHeadings[] =
{
    { "l", -90 }, { "r", 90 }, { "b", 180 }, { "lf", -45 }, { "rf", 45 }, { "lb", -135 }, { "rb", 135 }, { "left", -90 }, { "right", 90 },
};

// Here the order matters: longer phrases stand before the words that they contain. A name with
// "driver_death" also says "death" and "driver", and would give Die or SitStill if either of those
// rows came first. A numbered word such as "fidget2" needs its own row, because "fidget" does not
// match it.
constexpr Meaning<Action*> s_axActions[] =
{
    { "blink", Blink },             { "face", MakeFace },           { "flinch", Flinch },
    { "wounded_fall", FallWounded }, { "wounded_loop", LieWounded }, { "wounded_death", DieWounded },
    { "driver_death", SitDying },   { "passenger_death", SitDying },{ "slump", SitDying },          { "burning_death", BurnToDeath },
    { "death", Die },
    { "corpse", BeCarried },        { "carrier", Lift },            { "getup", GetUp },
    { "exit", GetUp },              { "enter", GetUp },             { "lean", Rest },               { "bunkbed", Sleep },
    { "driver", SitStill },         { "passenger", SitStill },      { "rpass1", SitStill },         { "sitting", SitStill },
    { "interrogated", SitStill },

    { "tostand", ChangePosture },   { "tocrouch", ChangePosture },  { "toprone", ChangePosture },   { "land", Land },
    { "walk", Go },                 { "jog", Go },                  { "run", Go },                  { "move", Go },
    { "sentrywalk", Go },           { "wounded", Limp },            { "pivot", Pivot },
    { "hugleft", Hug },             { "hugright", Hug },            { "hugout", Hug },              { "covertofire", LeanOut },

    { "aim", TakeAim },             { "hipaim", TakeAim },          { "highaim", TakeAim },
    { "fire", Fire },               { "hipfire", Fire },            { "highfire", Fire },           { "reload", Reload },
    { "sling", PutAway },           { "unsling", TakeOut },         { "discard", Discard },         { "throwbucket", Discard },

    { "handsup", Surrender },       { "cower", Cower },             { "victim", Cower },            { "pickup", PickUp },
    { "alarm", Beckon },            { "signal", Beckon },           { "beckontoplayer", Beckon },   { "orderposition", Beckon },
    { "plant", Work },              { "loot", Work },               { "searchbody", Work },         { "tinker", Work },
    { "morsetap", Work },           { "valveturn", Work },          { "untie", Work },              { "inject", Work },
    { "readmap", Work },            { "tieshoelaces", Work },       { "warmhands", Work },          { "warmhands2", Work },
    { "fidget", LookAbout },        { "fidget1", LookAbout },       { "fidget2", LookAbout },       { "sentryfidget", LookAbout },
    { "suspicious", Search },
    { "stand_mach_pose_1", KeepWarm }, { "stand_mach_pose_2", Smoke },
    { "stand_mach_pose_3", StretchBack },  { "stand_mach_pose_4", ScratchNeck },
};
// clang-format on

template <class T, size_t N> T Understand( const Cue& xCue, const Meaning<T> ( &axMeanings )[N], T xOtherwise )
{
    // Says is asked row by row, and the search stops at the first that fits; without one, the
    // caller's own default counts.
    const auto pxFound = std::ranges::find_if( axMeanings, [&]( const Meaning<T>& x ) { return xCue.Says( x.first ); } );
    return pxFound != std::end( axMeanings ) ? pxFound->second : xOtherwise;
}
}

Cue::Cue( std::string_view xName ) : m_xName( xName )
{
    // Understand gets this cue while it is still being built. That works because Says reads
    // nothing but m_xName, which is set before the body begins.
    m_ePosture = Understand( *this, s_axPostures, STANDING );
    m_eHeld = Understand( *this, s_axHelds, HELD_NOTHING );
    m_ePace = Understand( *this, s_axPaces, WALK );
    m_fHeading = Says( "wounded" ) ? 0 : Understand( *this, s_axHeadings, 0.0f ); // a wounded left leg is no way to go
    // Only the last character counts: "fidget2" gives 2, an ending in "12" also gives 2, and a
    // name without a digit at its end gives 0. The name must not be empty, as back() needs a
    // character.
    m_iVariant = std::isdigit( xName.back() ) ? xName.back() - '0' : 0;
}

bool Cue::Says( std::string_view xWords ) const
{
    // A hit inside a longer word does not end the search. In "grunt_run" the first "run" is at 1,
    // within "grunt", and is passed over; the one at 6 stands between an underscore and the end,
    // and counts.
    for ( size_t u = m_xName.find( xWords ); u != std::string_view::npos; u = m_xName.find( xWords, u + 1 ) )
    {
        const size_t uEnd = u + xWords.size();
        if ( ( u == 0 || m_xName[u - 1] == '_' ) && ( uEnd == m_xName.size() || m_xName[uEnd] == '_' ) )
            return true;
    }
    return false;
}

Motion ChooseMotion( std::string_view xName )
{
    const Cue xCue( xName );
    // The table holds functions, and the one found is called at once with the cue, which tells it
    // posture, weapon, pace and heading. "human_2nd_crouch_rifle_aim" comes to TakeAim, crouched
    // and with a rifle. Names without a known word get Rest.
    Motion xMotion = Understand( xCue, s_axActions, &Rest )( xCue );
    // A "2nd" motion that would move the whole body is cut down to its upper half. Motions made
    // for another layer stay as they are.
    if ( xCue.Says( "2nd" ) && xMotion.m_uBones == LAYER_BODY )
    {
        xMotion.m_uBones = LAYER_UPPER_BODY;
        // Without the legs there are no footfalls to hear. A marker goes if it has either step
        // bit, whatever other bits it carries.
        std::erase_if( xMotion.m_axMarkers,
                       []( const Mireo_AnimMarker& x ) { return x.m_uBits & ( NOISE_LEFT_STEP | NOISE_RIGHT_STEP ); } );
    }
    return xMotion;
}
}
