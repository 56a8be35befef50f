/*
 * Holds the mission table twice: a constant original, and a working copy that GetRow reads from.
 * LeaveOutAbsentLevels makes the copy anew from the original, then takes out the PC bit of
 * missions whose level file can't be found and bends the next links around them. Before that call
 * the copy equals the original, so all levels count as present. Rows are handed out by reference
 * into static storage: they stay valid, but what they say changes with that call.
 */
#include "Game/Tovak_Mission_System.h"

#include "Core/Tovak_Platform_Core.h"

#include "Core/Mireo_Os.h"

#include <algorithm>

namespace
{
// clang-format off
constexpr Tovak_Mission_Table_Row s_xNoMission =
    { nullptr,    -1,        -1,         347,      0,        352,  919,   919, 0x0000,   -1 };

// A row's position is its id, and the last column holds such ids. Inserting a row therefore shifts
// the links, LAST_CAMPAIGN_ROW, FIRST_MAP_ROW and the other row constants of the header, none of
// which the asserts below check. Flags add up: 0x0E3F is all four platforms (0xF), single player
// and co-op (0x30), lighting (0x400), follow-on (0x200) and selectable (0x800). A row of 0x0000 is
// for no platform and no mode; row 4 links past such a one, from 4 to 6. In operation 6, rows 14
// and 15 have the follow-on bit and row 16, its last, has not.
constexpr Tovak_Mission_Table_Row s_axMissions[] =
{   // level      id  operation  description  second  objectives  name  title   flags  next
    { "test",      0,        -1,         347,      0,        352,  919,   948, 0x0038,   -1 },
    { "level00",   1,        -1,           0,      0,          1,  912,   912, 0x0000,    2 },
    { "level01a",  2,         1,          41,   7160,         43,  913,   944, 0x0C3F,    4 },
    { "level02a",  3,         2,         103,   7161,        104,  915,   953, 0x093F,   -1 },
    { "level02b",  4,         3,         164,   7162,        165,  916,   947, 0x0E3F,    6 },
    { "level02c",  5,         3,         347,   7165,        352,  919,   947, 0x0000,    6 },
    { "level02d",  6,         3,         225,   7163,        226,  917,   947, 0x063F,    7 },
    { "level02e",  7,         3,         286,   7164,        287,  918,   947, 0x043F,    8 },
    { "level03a",  8,         4,         347,   7165,        352,  919,   948, 0x0A3F,    9 },
    { "level03b",  9,         4,         348,   7166,        352,  920,   948, 0x023F,   10 },
    { "level03c", 10,         4,         349,   7167,        352,  921,   948, 0x023F,   11 },
    { "level03d", 11,         4,         350,   7168,        352,  922,   948, 0x023F,   12 },
    { "level03e", 12,         4,         351,   7169,        352,  923,   948, 0x003F,   13 },
    { "level01b", 13,         5,          42,   7170,         43,  914,   945, 0x0C3F,   14 },
    { "level04a", 14,         6,         412,   7171,        413,  924,   949, 0x0E3F,   15 },
    { "level04b", 15,         6,         473,   7172,        474,  925,   949, 0x063F,   16 },
    { "level04c", 16,         6,         534,   7173,        535,  926,   949, 0x043F,   17 },
    { "level05a", 17,         7,         595,   7174,        601,  927,   950, 0x0E3F,   18 },
    { "level05b", 18,         7,         596,   7175,        601,  928,   950, 0x063F,   19 },
    { "level05c", 19,         7,         597,   7176,        601,  929,   950, 0x063F,   20 },
    { "level05d", 20,         7,         598,   7177,        601,  930,   950, 0x063F,   21 },
    { "level05e", 21,         7,         599,   7178,        601,  931,   950, 0x063F,   22 },
    { "level05f", 22,         7,         600,   7179,        601,  932,   950, 0x043F,   23 },
    { "level06a", 23,         8,         661,   7180,        666,  933,   951, 0x0A3F,   24 },
    { "level06b", 24,         8,         662,   7181,        666,  934,   951, 0x023F,   25 },
    { "level06c", 25,         8,         663,   7182,        666,  935,   951, 0x023F,   26 },
    { "level06d", 26,         8,         664,   7183,        666,  936,   951, 0x023F,   27 },
    { "level06e", 27,         8,         665,   7184,        666,  937,   951, 0x003F,   31 },
    { "level07a", 28,        -1,         347,   7165,        352,  919,   948, 0x0000,   29 },
    { "level07b", 29,        -1,         347,   7165,        352,  919,   948, 0x0000,   30 },
    { "level07c", 30,        -1,         347,   7165,        352,  919,   948, 0x0000,   31 },
    { "level08a", 31,         9,         726,   7185,        729,  938,   952, 0x0A3F,   32 },
    { "level08b", 32,         9,         727,   7186,        729,  939,   952, 0x023F,   34 },
    { "level08c", 33,         9,         347,   7165,        352,  919,   948, 0x0000,   34 },
    { "level08d", 34,         9,         728,   7187,        729,  940,   952, 0x003F,   -1 },
    { "bonus1",   35,        -1,         789,   7188,        790,  941,   953, 0x0000,   36 },
    { "bonus2",   36,        -1,         850,   7189,        851,  942,   953, 0x0000,   -1 },
    { "mptest",   37,        -1,         347,      0,        352,  943,   943, 0x00C8,   -1 },
    { "mp_00",    38,        -1,           0,      0,          1,  943,   943, 0x04C0,    2 },
    { "mp_01a",   39,        -1,          41,   7160,         43,  955,   955, 0x04CF,   13 },
    { "mp_02a",   40,        -1,         103,   7161,        104,  957,   957, 0x14CF,    4 },
    { "mp_02b",   41,        -1,         164,   7162,        165,  916,   916, 0x04C0,    5 },
    { "mp_02c",   42,        -1,         347,   7165,        352,  919,   919, 0x04C0,    6 },
    { "mp_02d",   43,        -1,         225,   7163,        226,  917,   917, 0x04C0,    7 },
    { "mp_02e",   44,        -1,         286,   7164,        287,  918,   918, 0x04C0,    8 },
    { "mp_03a",   45,        -1,         347,   7165,        352,  958,   958, 0x00CF,    9 },
    { "mp_03b",   46,        -1,         348,   7166,        352,  920,   920, 0x00C0,   10 },
    { "mp_03c",   47,        -1,         349,   7167,        352,  921,   921, 0x00C0,   11 },
    { "mp_03d",   48,        -1,         350,   7168,        352,  922,   922, 0x00C0,   12 },
    { "mp_03e",   49,        -1,         351,   7169,        352,  923,   923, 0x00C0,   14 },
    { "mp_01b",   50,        -1,          42,   7170,         43,  956,   956, 0x04CF,    3 },
    { "mp_04a",   51,        -1,         412,   7171,        413,  959,   959, 0x04CF,   15 },
    { "mp_04b",   52,        -1,         473,   7172,        474,  925,   925, 0x04C0,   16 },
    { "mp_04c",   53,        -1,         534,   7173,        535,  926,   926, 0x04C0,   17 },
    { "mp_05a",   54,        -1,         595,   7174,        601,  927,   927, 0x04C0,   18 },
    { "mp_05b",   55,        -1,         596,   7175,        601,  960,   960, 0x04CF,   19 },
    { "mp_05c",   56,        -1,         597,   7176,        601,  929,   929, 0x0400,   20 },
    { "mp_05d",   57,        -1,         598,   7177,        601,  930,   930, 0x04C0,   21 },
    { "mp_05e",   58,        -1,         599,   7178,        601,  931,   931, 0x04C0,   22 },
    { "mp_05f",   59,        -1,         600,   7179,        601,  932,   932, 0x04C0,   23 },
    { "mp_06a",   60,        -1,         661,   7180,        666,  933,   933, 0x00C0,   24 },
    { "mp_06b",   61,        -1,         662,   7181,        666,  934,   934, 0x00C0,   25 },
    { "mp_06c",   62,        -1,         663,   7182,        666,  935,   935, 0x00C0,   26 },
    { "mp_06d",   63,        -1,         664,   7183,        666,  961,   961, 0x00CF,   27 },
    { "mp_06e",   64,        -1,         665,   7184,        666,  937,   937, 0x00C0,   28 },
    { "mp_07a",   65,        -1,         347,   7165,        352,  919,   919, 0x00C0,   29 },
    { "mp_07b",   66,        -1,         347,   7165,        352,  919,   919, 0x00C0,   30 },
    { "mp_07c",   67,        -1,         347,   7165,        352,  919,   919, 0x00C0,   31 },
    { "mp_08a",   68,        -1,         726,   7185,        729,  938,   938, 0x00C0,   32 },
    { "mp_08b",   69,        -1,         727,   7186,        729,  939,   939, 0x00C0,   33 },
    { "mp_08c",   70,        -1,         347,   7165,        352,  919,   919, 0x00C0,   34 },
    { "mp_08d",   71,        -1,         728,   7187,        729,  962,   962, 0x00CF,   -1 },
};
// clang-format on

static_assert( std::size( s_axMissions ) == TOVAK_NUMBER_OF_MISSIONS );
// GetRow uses an id as an index, and SetCurrentMissionId takes the id back out of the row, so the
// two have to agree. A row in the wrong place stops the build.
static_assert( std::ranges::all_of( s_axMissions,
                                    []( const Tovak_Mission_Table_Row& xRow ) {
                                        // The row must come in by reference: its address gives its
                                        // position, and a copy would have another address.
                                        return xRow.m_eMission == &xRow - s_axMissions;
                                    } ),
               "Error in mission table!" );

// The copy is filled in at compile time, so GetRow works even from constructors that run before
// main. It is a std::array because LeaveOutAbsentLevels assigns it as a whole, which a plain array
// doesn't allow.
constinit auto s_axMissionsHere = std::to_array( s_axMissions );

// A level counts as present under either of two names: the environment file's own, or the same
// with its extension replaced by .mro. Without a dot in the name, rfind gives npos, substr keeps
// all of it and .mro is simply added.
bool IsLevelHere( const char* szLevel )
{
    const std::string xName = Tovak_Platform_Core::GetEnvironmentFileName( szLevel );
    // FindFile wants somewhere to put what it found; only its yes or no is used here.
    std::string xFound;
    return Mireo_Os::FindFile( xName.c_str(), xFound ) ||
           Mireo_Os::FindFile( ( xName.substr( 0, xName.rfind( '.' ) ) + ".mro" ).c_str(), xFound );
}
}

void Tovak_Mission_System::LeaveOutAbsentLevels()
{
    // Filled for the whole table before a row is changed, because a link can point to any row,
    // also to one further down. It also means that each level is looked for once, however many
    // links lead to it.
    std::array<bool, TOVAK_NUMBER_OF_MISSIONS> abHere;
    // The projection hands IsLevelHere just the level name of each row. Those names are not null,
    // as the empty row is no part of this table.
    std::ranges::transform( s_axMissions, abHere.begin(), IsLevelHere, &Tovak_Mission_Table_Row::m_szLevelFile );
    // Starts from the original again, so a second call doesn't build on the first: a level that
    // has turned up since gets its bit and its place on the road back.
    s_axMissionsHere = std::to_array( s_axMissions );
    for ( Tovak_Mission_Table_Row& xRow : s_axMissionsHere )
    {
        // Without this bit IsMissionAvailableInMode is false, and the mission can't be selected
        // either. The bits of the other platforms stay, so a search for one of those still finds
        // it.
        if ( !abHere[xRow.m_eMission] )
            xRow.m_uFlags &= ~TOVAK_MISSION_PLATFORM_PC;
        // Follows the original links until a level is present or the road ends. With level02d and
        // level02e absent, row 4 goes from 6 to 7 to 8. TOVAK_MISSION_NULL has to be tested first,
        // since it is no index into abHere. The original links must lead to an end, or this would
        // not stop.
        while ( xRow.m_eNextMission != TOVAK_MISSION_NULL && !abHere[xRow.m_eNextMission] )
            xRow.m_eNextMission = s_axMissions[xRow.m_eNextMission].m_eNextMission;
        // A follow-on needs something to follow. With level08d absent, row 32 loses its link to
        // 34, and its flags go from 0x023F to 0x003F, like those of the row that ends the
        // campaign.
        if ( xRow.m_eNextMission == TOVAK_MISSION_NULL )
            xRow.m_uFlags &= ~TOVAK_MISSION_FOLLOW_ON;
    }
}

const Tovak_Mission_Table_Row& Tovak_Mission_System::GetRow( int eMission )
{
    // Only reports. The result isn't needed, because the next line picks the row by a narrower
    // test: TOVAK_MISSION_NULL passes here without a report but still gets the empty row.
    CheckMissionOrNull( eMission );
    return IsMission( eMission ) ? s_axMissionsHere[eMission] : s_xNoMission;
}
