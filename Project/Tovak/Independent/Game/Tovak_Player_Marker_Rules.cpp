/*
 * Decides how the markers over other players appear, from a table with one row per view and, in
 * each row, an entry for team mates and one for opponents. ChooseView picks the row; GetVisibility
 * and GetOpacity both read it through GetEntry, so a marker upgrade affects both answers alike.
 * ApplyPreset fills the table for a mask of sides, and GetPreset derives such a mask from it
 * again. Fields passes the same members through a record cursor, whether it reads or writes.
 */
#include "Game/Tovak_Player_Marker_Rules.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
constexpr uint32_t MARKERS_VERSION = 0;
constexpr uint32_t MARKERS_TRAILER = 0x4B52414D;
constexpr float MARKERS_METRES_PER_STEP = 10.0f;
constexpr uint32_t MARKERS_BITS_PER_MODE = 4;
constexpr uint32_t MARKERS_MODE_MASK = ( 1 << MARKERS_BITS_PER_MODE ) - 1;
constexpr float MARKERS_SOLID_SHARE = 0.2f; // of its distance; beyond that a marker fades

// clang-format off
constexpr std::array<Tovak_Player_Marker_Rules::Row, TOVAK_NUMBER_OF_MARKER_VIEWS> s_axMarkersOfEverybody =
{ { //  team mate                                 opponent
    { { TOVAK_MARKER_IN_SIGHT,      100.0f }, { TOVAK_MARKER_UNDER_CROSSHAIR, 60.0f } },
    { { TOVAK_MARKER_IN_SIGHT,      100.0f }, { TOVAK_MARKER_UNDER_CROSSHAIR, 60.0f } },
    { { TOVAK_MARKER_IN_SIGHT,       40.0f }, { TOVAK_MARKER_UNDER_CROSSHAIR, 30.0f } },
    { { TOVAK_MARKER_THROUGH_WALLS,  40.0f }, { TOVAK_MARKER_UNDER_CROSSHAIR, 30.0f } },
} };
// clang-format on

void Markers_DistanceField( Mireo_RecordCursor& xRecord, float& fDistance )
{
    // One byte holds whole steps, and the cast drops the rest: 400 m is stored as 40 and comes
    // back as 400, but 45 m is stored as 4 and comes back as 40. The clamp keeps large values
    // within the byte, so 3000 m becomes 255, which reads as 2550 m.
    if ( xRecord.IsReading() )
        fDistance = xRecord.Read<uint8_t>() * MARKERS_METRES_PER_STEP;
    else
        xRecord.Write( static_cast<uint8_t>( std::clamp<float>( fDistance / MARKERS_METRES_PER_STEP, 0, UINT8_MAX ) ) );
}

// Both modes of a row share a byte.
void Markers_ModesField( Mireo_RecordCursor& xRecord, Tovak_Player_Marker_Rules::Row& xRow )
{
    if ( xRecord.IsReading() )
    {
        const uint8_t ucModes = xRecord.Read<uint8_t>();
        xRow.m_xTeamMate.m_eMode = Tovak_Marker_Mode( ucModes & MARKERS_MODE_MASK );
        xRow.m_xOpponent.m_eMode = Tovak_Marker_Mode( ucModes >> MARKERS_BITS_PER_MODE );
    }
    else
    {
        // Team mates take the low four bits and opponents the high four: THROUGH_WALLS (3) with
        // IN_SIGHT (2) gives 3 | 2 << 4 = 35.
        xRecord.Write( static_cast<uint8_t>( xRow.m_xTeamMate.m_eMode | xRow.m_xOpponent.m_eMode << MARKERS_BITS_PER_MODE ) );
    }
}
}

void Tovak_Player_Marker_Rules::ApplyPreset( int iSides )
{
    *this = { .m_axRows = s_axMarkersOfEverybody };
    // The assignment above has also put both fade flags back to their defaults. A side that isn't
    // asked for loses its mode but keeps its distances.
    for ( Row& xRow : m_axRows )
    {
        if ( !( iSides & TOVAK_SIDES_TEAM_MATES ) )
            xRow.m_xTeamMate.m_eMode = TOVAK_MARKER_NEVER;
        if ( !( iSides & TOVAK_SIDES_OPPONENTS ) )
            xRow.m_xOpponent.m_eMode = TOVAK_MARKER_NEVER;
    }
}

int Tovak_Player_Marker_Rules::GetPreset() const
{
    int iSides = TOVAK_SIDES_NOBODY;
    // The row for the dead is left out, so a mode set only there doesn't count. Distances don't
    // matter either.
    for ( const Row& xRow : std::span( m_axRows ).first<TOVAK_MARKER_VIEW_DEAD>() )
    {
        if ( xRow.m_xTeamMate.m_eMode != TOVAK_MARKER_NEVER )
            iSides |= TOVAK_SIDES_TEAM_MATES;
        if ( xRow.m_xOpponent.m_eMode != TOVAK_MARKER_NEVER )
            iSides |= TOVAK_SIDES_OPPONENTS;
    }
    return iSides;
}

Tovak_Marker_View Tovak_Player_Marker_Rules::ChooseView( bool bDead, bool bFirstPerson, bool bBinoculars )
{
    if ( bDead )
        return TOVAK_MARKER_VIEW_DEAD;
    if ( !bFirstPerson )
        return TOVAK_MARKER_VIEW_THIRD_PERSON;
    return bBinoculars ? TOVAK_MARKER_VIEW_BINOCULARS : TOVAK_MARKER_VIEW_SCOPE;
}

Tovak_Player_Marker_Rules::Entry Tovak_Player_Marker_Rules::GetEntry( bool bOpponent, Tovak_Marker_View eView ) const
{
    Entry xEntry = bOpponent ? m_axRows[eView].m_xOpponent : m_axRows[eView].m_xTeamMate;
    // The entry is a copy, so the upgrade never reaches the table or what Fields stores. NEVER
    // stays NEVER, and the distance isn't extended.
    if ( eView == TOVAK_MARKER_VIEW_BINOCULARS && xEntry.m_eMode == TOVAK_MARKER_UNDER_CROSSHAIR &&
         Tovak_Game_Mode::GetModeOptions().GetRulesInForce().m_bMarkerUpgrade )
        xEntry.m_eMode = TOVAK_MARKER_IN_SIGHT;
    return xEntry;
}

Tovak_Player_Marker_Rules::Visibility Tovak_Player_Marker_Rules::GetVisibility( bool bOpponent, Tovak_Marker_View eView,
                                                                                float fDistance ) const
{
    const Entry xEntry = GetEntry( bOpponent, eView );
    const bool bThroughWalls = xEntry.m_eMode == TOVAK_MARKER_THROUGH_WALLS;
    // Through walls, the distance is ignored here; GetOpacity still applies it.
    return { bThroughWalls || ( xEntry.m_eMode == TOVAK_MARKER_IN_SIGHT && fDistance < xEntry.m_fDistance ), bThroughWalls };
}

float Tovak_Player_Marker_Rules::GetOpacity( bool bOpponent, Tovak_Marker_View eView, float fDistance, bool bUnderCrosshair,
                                             bool bOutOfSight, float fPlayersFade ) const
{
    const auto [eMode, fRange] = GetEntry( bOpponent, eView );
    const bool bSeen = eMode == TOVAK_MARKER_THROUGH_WALLS ||
                       ( eMode == TOVAK_MARKER_IN_SIGHT && ( !bOutOfSight || bUnderCrosshair ) ) ||
                       ( eMode == TOVAK_MARKER_UNDER_CROSSHAIR && bUnderCrosshair );
    // This also guards the division below: past this point the range is greater than the distance,
    // so it can't be zero for a distance of 0 or more.
    if ( !bSeen || fDistance >= fRange )
        return 0.0f;
    if ( !( bOpponent ? m_bFadeOpponents : m_bFadeTeamMates ) )
        return 1.0f;
    // With a range of 100 m the marker is solid up to 20 m; at 60 m it has ( 100 - 60 ) / ( 100 -
    // 20 ) = 0.5, and a player's fade of 0.5 halves that to 0.25.
    return std::min( ( fRange - fDistance ) / ( fRange - MARKERS_SOLID_SHARE * fRange ), 1.0f ) * ( 1.0f - fPlayersFade );
}

bool Tovak_Player_Marker_Rules::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( MARKERS_VERSION ) <= MARKERS_VERSION, "Unrecognised Chunk Version" ) )
        return false;

    // The order is the stored layout: all distances, then the flags, then all modes. A failed
    // trailer check comes after the members have been read, so they aren't restored.
    for ( Row& xRow : m_axRows )
    {
        Markers_DistanceField( xRecord, xRow.m_xTeamMate.m_fDistance );
        Markers_DistanceField( xRecord, xRow.m_xOpponent.m_fDistance );
    }
    Tovak_FlagWord( xRecord, { &m_bFadeOpponents, &m_bFadeTeamMates } );
    for ( Row& xRow : m_axRows )
        Markers_ModesField( xRecord, xRow );
    return MIREO_VERIFY( xRecord.Marker( MARKERS_TRAILER ), "Trailer check failed" );
}
