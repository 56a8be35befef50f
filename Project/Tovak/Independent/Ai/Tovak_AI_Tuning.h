#pragma once

// The numbers that make the soldiers what they are. Lengths are metres and times seconds; a table by difficulty begins with the
// easiest.

#include "Core/Mireo_Maths.h"

struct Tovak_AI_Range
{
    float Draw() const { return Mireo_Maths::RandomFloatInRange( m_fLeast, m_fMost ); }
    constexpr bool Holds( float fValue ) const { return fValue >= m_fLeast && fValue <= m_fMost; }

    float m_fLeast, m_fMost;
};

namespace Tovak_AI_Tuning
{
// ---- What all soldiers together may do in one frame ----

inline constexpr int ROUTE_SEARCHES_PER_FRAME = 4;
inline constexpr int COVER_SEARCHES_PER_FRAME = 3;
inline constexpr int LOOKERS_PER_PASS = 8;
inline constexpr int RAYS_PER_LOOKER = 4;
inline constexpr int HEARERS_PER_FRAME = 6;

// ---- Memory ----

inline constexpr float MEMORY_SECONDS = 60.0f;            // the music asks for records up to 45 s old
inline constexpr float SIGHT_HOLD_SECONDS = 0.7f;         // one who is hidden counts as in sight for so long
inline constexpr float SIGHT_STALE_SECONDS = 2.0f;        // and one who has not been looked for
inline constexpr float STIMULUS_SECONDS = 3.0f;           // a faint one, or a projectile, is old news after this
inline constexpr float ALARMING_STEP_RANGE = 4.0f;        // steps nearer than this leave no doubt
inline constexpr float TARGET_HOLD_SECONDS = 2.0f;        // before he turns to another enemy in sight
inline constexpr float SAME_PLACE_RANGE = 6.0f;           // news from within this of a known place is the same news
inline constexpr float SAME_SHOT_SECONDS = 0.4f;          // a burst counts as few shots
inline constexpr int SHOTS_TO_GIVE_AWAY_A_HIDE = 3;       // then it is flanked
inline constexpr int SHOTS_TO_BE_SEEN[] = { 3, 2, 2, 2 }; // from one place: they show where to look
inline constexpr float HIDE_SHOT_SECONDS = 90.0f;         // a longer pause between two shots starts the count again
inline constexpr float HIDE_FIRE_SECONDS = 10.0f;     // so long after the last shot it is fired at, whoever is there to be seen
inline constexpr float HIDE_FIRE_RANGE_FACTOR = 3.0f; // of his gun's useful range: it keeps heads down from farther
inline constexpr float HIDE_FIRE_ERROR[] = { 0.07f, 0.03f, 0.025f, 0.02f }; // metres beside it, for each that it is away
inline constexpr float HIDE_SIZE = 5.0f;                                    // what hides an enemy may stand so far before him
inline constexpr float HIDE_LARGEST_SHARE = 0.2f; // of the way to him: nobody fires at the ceiling below him

// ---- Vision ----

inline constexpr float SIGHT_RANGE = 90.0f;            // at a view range of 100, for a visibility of 1
inline constexpr float SIDE_SIGHT_SHARE = 0.5f;        // of the range, between the narrow and the wide angle
inline constexpr float LOW_SOLDIER_SHARE = 0.7f;       // of the range, for one who does not stand
inline constexpr float HEAD_ONLY_SHARE = 0.7f;         // of the range, when only the head shows
inline constexpr float TRACKED_SIGHT_FACTOR = 1.3f;    // an enemy once seen is followed farther
inline constexpr float MADE_OUT_SHARE = 0.5f;          // of the range; one who is farther off in the dark is only a shape
inline constexpr float KNOWN_HIDE_SIGHT_FACTOR = 1.3f; // of the range, whatever his visibility
inline constexpr float BUSH_SIGHT_RANGE = 5.0f;        // through leaves
inline constexpr float BUSH_HIDES_UP_TO_SPEED = 2.5f;  // metres a second
inline constexpr float BUSH_HIDES_NO_SHOT_SECONDS = 3.0f;
inline constexpr float NOTICE_SECONDS = 0.3f; // that a calm soldier needs at no distance
inline constexpr float NOTICE_SECONDS_PER_METRE = 1.0f / 40.0f;
inline constexpr float NOTICE_FACTOR[] = { 1.5f, 1.2f, 1.0f, 0.7f };
inline constexpr float ALERTED_NOTICE_FACTOR = 0.25f;
inline constexpr float GLIMPSE_SHARE = 0.3f;     // of the time to notice: then he turns his head
inline constexpr float NOTICE_DECAY_RATE = 0.5f; // against the rate at which it grew
inline constexpr float PROJECTILE_SIGHT_RANGE = 12.0f;
inline constexpr float CORPSE_SIGHT_RANGE = 15.0f;
inline constexpr float FALLING_SIGHT_RANGE = 40.0f; // a comrade is seen to fall from farther
inline constexpr float FALLING_SECONDS = 1.5f;
inline constexpr float FALL_HEARING_RANGE = 4.0f; // and heard behind his back
inline constexpr int ALERTED_TICKET = 2;          // passes between two looks
inline constexpr int IDLE_TICKET = 6;
inline constexpr int LONGEST_TICKET = 15;
inline constexpr float METRES_PER_TICKET = 20.0f; // from the nearest player

// ---- Hearing and calls ----

inline constexpr float HEARING_RANGE[] = { 0.0f, 1.0f, 8.0f, 15.0f, 200.0f, 250.0f }; // by loudness; one can creep up to a man
inline constexpr float NEAR_SHOT_RANGE = 15.0f;                                       // nothing covers one that is fired so near
inline constexpr float COMRADES_SHOT_RANGE = 80.0f;                                   // that they fire is no news from farther
inline constexpr float THROUGH_WALL_SHARE = 0.5f;                                     // but for the loudest
inline constexpr float HEARING_ERROR_PER_METRE = 0.1f;
inline constexpr float SHOT_ERROR_PER_METRE[] = { 0.3f, 0.1f, 0.05f }; // of the first from a place, the second, and all others
inline constexpr int COVERED_SHOTS[] = { 4, 2, 2, 2 };                 // by one noise, from one place
inline constexpr float COVERED_VOLLEY_SECONDS = 10.0f;                 // a longer pause between two starts the count again
inline constexpr float BULLET_STRIKE_RANGE = 8.0f;                     // nearer than this it is meant for him
inline constexpr float BULLET_PASSING_RANGE = 3.0f;
inline constexpr float OWN_SOUND_RANGE = 3.0f; // a sound farther from its source is his bullet's, or his stone's
inline constexpr float CALL_RANGE = 30.0f;
inline constexpr float CALL_DELAY_SECONDS = 1.0f; // one who is killed before has warned nobody
inline constexpr float CALL_REPEAT_SECONDS = 8.0f;
inline constexpr float CALL_UNDER_FIRE_SECONDS = 4.0f; // after a shot at him he also tells where it came from

// ---- Routes. A penalty of 1 doubles a step's length ----

inline constexpr float AVOIDED_WAYPOINT_PENALTY = 4.0f;
inline constexpr float EXPOSED_WAYPOINT_PENALTY = 0.5f;
inline constexpr float CORPSE_WAYPOINT_PENALTY = 6.0f; // in a fight: somebody has that place in his sights
inline constexpr float VEHICLE_PENALTY = 20.0f;
inline constexpr float BLOCKED_LINK_PENALTY = 10.0f;
inline constexpr float BLOCKED_LINK_SECONDS = 10.0f;
inline constexpr float OFF_WAYPOINT_RANGE = 10.0f; // how far from the waypoints a start or a goal may lie
inline constexpr float FAR_GOAL_RANGE = 60.0f;     // a goal farther out is approached as near as he can get

// ---- Walking ----

inline constexpr float GAIT_SPEED[] = { 1.5f, 3.0f, 4.6f }; // metres a second: well inside the client's bands for the motions
inline constexpr float SHUFFLE_SPEED = 1.5f;
inline constexpr float SLOWING_RANGE = 1.0f;
inline constexpr float ARRIVAL_RANGE = 0.3f;
inline constexpr float TURN_FIRST_DEGREES = 60.0f;
inline constexpr Tovak_AI_Range POSTURE_SECONDS = { 2.0f, 3.0f }; // else two under fire would rise and duck in the same instant
inline constexpr float BODY_WIDTH = 0.6f;
inline constexpr float AVOIDANCE_RANGE = 2.0f;
inline constexpr float CROWDED_GOAL_RANGE = 1.5f; // near enough, when another stands there
inline constexpr float SQUEEZE_AFTER_SECONDS = 0.25f;
inline constexpr float QUEUE_SECONDS = 4.0f; // behind one who fires from a doorway or a stair; then he looks about there
inline constexpr float STUCK_SECONDS = 0.8f;
inline constexpr float STUCK_PROGRESS = 0.3f;
inline constexpr float DETOUR_LENGTH = 1.5f;
inline constexpr int STUCK_TIMES_TO_GIVE_UP = 4; // at one place
inline constexpr int STUCK_TIMES_IN_ALL = 8;     // in one move: he may go to and fro between two dead ends
inline constexpr float RETRY_SECONDS = 1.0f;     // after a move has failed

// ---- Cover ----

inline constexpr float COVER_RANGE = 15.0f;
inline constexpr float COVER_FACING_DEGREES = 60.0f;
inline constexpr float COVER_FLANKED_DEGREES = 80.0f;
inline constexpr float COVER_LEAST_THREAT_RANGE = 4.0f;
inline constexpr int COVER_TRIES = 6;              // points that are looked at with rays
inline constexpr float COVER_SIDE_STEP = 1.2f;     // past the edge of a corner, so that a gun at either shoulder clears it
inline constexpr float COVER_LEAN_REACH = 0.2f;    // and from there, at least
inline constexpr float COVER_RETRY_SECONDS = 4.0f; // after he found none, or was driven out
inline constexpr float FIREPOINT_SECONDS = 5.0f;   // reserved for so long at a time
inline constexpr Tovak_AI_Range COVER_WAIT_SECONDS = { 1.0f, 3.0f };
inline constexpr Tovak_AI_Range COVER_ANSWER_SECONDS = { 0.3f, 1.0f }; // instead, when he knows where to fire
inline constexpr float COVER_PEEK_SECONDS = 3.0f;                      // without anybody to shoot at
inline constexpr float COVER_LOST_SECONDS = 10.0f;
inline constexpr float COVER_FAR_SECONDS = 30.0f;   // from one who is too far off to go there
inline constexpr float COVER_UNSEEN_SECONDS = 6.0f; // from one whom he has not even seen: a marksman fires more often

// ---- Firing ----

inline constexpr float FIRST_SHOT_SECONDS[] = { 0.9f, 0.6f, 0.4f, 0.25f };

// After a load: a player must see where he is before he is shot there. The soldiers' end one by one, for a volley would kill him.
inline constexpr float SHORTEST_TRUCE_SECONDS = 1.5f;
inline constexpr float LONGEST_TRUCE_SECONDS = 3.0f;

inline constexpr float AIM_TOLERANCE_DEGREES = 10.0f;
inline constexpr float FAINT_ERROR_PER_SECOND = 0.06f; // metres beside a shape in the dark, since it was made out or has fired
inline constexpr float FAINT_ERROR_SECONDS = 10.0f;    // it grows no longer
inline constexpr Tovak_AI_Range BURST_SECONDS = { 0.5f, 1.0f };
inline constexpr Tovak_AI_Range BURST_PAUSE_SECONDS = { 1.0f / 3.0f, 2.0f / 3.0f };
inline constexpr float FRIEND_CLEARANCE = 0.5f;
inline constexpr float FRIEND_IN_THE_WAY_SECONDS = 1.0f;          // then he steps aside
inline constexpr float FRIEND_IN_THE_WAY_CLOSE_BY_SECONDS = 0.3f; // instead, at point-blank range
inline constexpr float MUZZLE_CLEARANCE = 1.2f;
inline constexpr float MUZZLE_BLOCKED_SECONDS = 3.0f;
inline constexpr float RELOAD_SHARE = 1.0f / 3.0f; // of the magazine, in cover
inline constexpr float PISTOL_RANGE = 30.0f;       // from farther he closes in, if he may
inline constexpr float AUTOMATIC_RANGE = 35.0f;
inline constexpr Tovak_AI_Range GRENADE_RANGE = { 12.0f, 35.0f };
inline constexpr float GRENADE_SAFE_RANGE = 8.0f;
inline constexpr float GRENADE_WIDE_BLAST_RANGE = 17.0f; // instead, for who stands in the open: beyond it are scratches
inline constexpr float GRENADE_SHOUT_SECONDS = 3.0f;     // before he throws: so one can get out of a room
inline constexpr float GRENADE_REPEAT_SECONDS = 15.0f;   // for his whole side
inline constexpr float GRENADE_LEAST_TUNING = 3.0f;

// ---- Idle and suspicious ----

inline constexpr Tovak_AI_Range IDLE_LOOK_SECONDS = { 5.0f, 10.0f };
inline constexpr float IDLE_LOOK_DEGREES = 35.0f;
inline constexpr Tovak_AI_Range ON_GUARD_LOOK_DEGREES = { 30.0f, 110.0f };
inline constexpr float FIDGET_PERIOD_SECONDS[] = { 7.0f, 11.0f, 17.0f };
inline constexpr float FIDGET_LONGEST_SECONDS = 8.0f;
inline constexpr float WONDER_SECONDS = 2.5f;
inline constexpr float WONDER_WALK_RANGE = 8.0f;
inline constexpr Tovak_AI_Range SUSPICION_SECONDS = { 8.0f, 12.0f };
inline constexpr Tovak_AI_Range SECOND_STIMULUS_SECONDS = { 3.0f, 10.0f }; // after the first: it was no mistake

// ---- Alerted ----

inline constexpr float SURPRISE_SECONDS = 0.6f; // at the first sight of an enemy, before he does anything about him
inline constexpr Tovak_AI_Range STARTLE_SECONDS = { 0.6f, 1.4f };
inline constexpr float BLAST_STARTLING_RANGE = 12.0f;
inline constexpr float EXPECTED_STARTLE_SHARE = 0.5f; // when it isn't the first shot
inline constexpr float THREAT_FRESH_SECONDS = 2.0f;
inline constexpr float THREAT_GUESS_RANGE = 20.0f; // so far off he looks for one who has hit him from nowhere
inline constexpr float POINT_BLANK_RANGE = 8.0f;   // too near to run for cover
inline constexpr float CROUCH_RANGE = 20.0f;
inline constexpr float PRONE_RANGE = 40.0f;
inline constexpr float CHASE_END_RANGE = 4.0f;
inline constexpr float LOST_SECONDS = 2.5f; // in the open
inline constexpr float RUSH_SECONDS = 3.0f; // towards an enemy: a marksman needs as long to take aim
inline constexpr float RUSH_RANGE = 20.0f;  // to cover
inline constexpr float RUSH_LEAST_GAIN = 5.0f;
inline constexpr float FLANK_CHANCE = 0.2f;
inline constexpr Tovak_AI_Range FLANK_DEGREES = { 60.0f, 90.0f };
inline constexpr Tovak_AI_Range FLANK_RADIUS = { 10.0f, 20.0f };
inline constexpr Tovak_AI_Range FLANK_RANGE = { 12.0f, 55.0f }; // from farther he would be shot on the way
inline constexpr int MOST_FLANKERS = 2;
inline constexpr float SEARCH_WALK_RANGE = 12.0f; // from the place: he slows down, and raises his gun
inline constexpr float SEARCH_RANGE = 15.0f;
inline constexpr std::pair<int, int> SEARCH_PLACES = { 6, 9 }; // one after the other
inline constexpr std::pair<int, int> SEARCH_PLACES_FOR_NOISE = { 2, 4 };
inline constexpr float HUNTING_RANGE = 100.0f;    // he doesn't leave his place for what is farther off, but keeps his eyes on it
inline constexpr float COVER_FIRST_RANGE = 25.0f; // from a shot that came from farther he looks for cover before he goes there
inline constexpr int DEATH_TRAP_BODIES = 2;       // where so many have fallen about an enemy nobody follows them
inline constexpr float DEATH_TRAP_RANGE = 8.0f;
inline constexpr float DEATH_TRAP_SECONDS = 40.0f;  // then somebody tries again
inline constexpr float FALLEN_COMRADE_RANGE = 2.0f; // nobody chooses to stand so near to where one has just fallen
inline constexpr float FALLEN_COMRADE_SECONDS = 60.0f;
inline constexpr float GLANCE_SECONDS = 1.5f;
inline constexpr int GLANCES = 3;
inline constexpr float COWER_SECONDS = 15.0f;
inline constexpr float SCARED_SECONDS = 3.0f;
inline constexpr float SCARED_HEALTH = 30.0f;
inline constexpr float BADLY_HURT_HEALTH = 38.0f; // he keeps to his cover, and dares nothing

// ---- Goals and hostages ----

inline constexpr Tovak_AI_Range FOLLOW_RANGE = { 2.0f, 4.0f }; // he stops at the first, and sets off again at the second
inline constexpr float FOLLOW_REPLAN_RANGE = 1.5f;
inline constexpr float FOLLOW_RUN_SPEED = 7.5f; // on every difficulty: whoever leads him runs hardly faster
inline constexpr int GOAL_ATTEMPTS = 3;
inline constexpr float GOAL_LEASH = 50.0f; // from his goal a fight leads him no farther
inline constexpr float HOSTAGE_TAKING_RANGE = 1.5f;
inline constexpr float ESCORT_JOINING_RANGE = 2.5f;
inline constexpr float ESCORT_LEASH = 10.0f; // so near to the player he fights
inline constexpr float HOSTAGE_ESCAPE_RANGE = 25.0f;
inline constexpr float HOSTAGE_ESCAPE_SECONDS = 10.0f;

// ---- Teams ----

inline constexpr float TEAM_THINK_SECONDS = 0.5f;
inline constexpr float TEAM_REST_SECONDS = 4.0f; // between two manoeuvres
inline constexpr float MANOEUVRE_SECONDS = 20.0f;
inline constexpr float MANOEUVRE_TOLERANCE = 2.0f;
inline constexpr float MANOEUVRE_FIRE_RANGE = 15.0f;
inline constexpr float MANOEUVRE_ADVANCE_RANGE = 30.0f;
inline constexpr float MANOEUVRE_BOUND = 10.0f;
inline constexpr float MANOEUVRE_LOST_SECONDS = 6.0f; // a target hidden for less is in cover
}
