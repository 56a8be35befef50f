#pragma once

// Whether and how strongly the HUD draws the marker over another player: by how the local player looks at the world, and by
// whether the other is a team mate or an opponent. The HUD asks GetVisibility (unless he is under the crosshair), tests the line
// of sight if that is needed, and then asks GetOpacity.

#include <array>
#include <cstdint>

class Mireo_RecordCursor;

// Whose markers are meant; a mask of two bits.
enum Tovak_Marker_Sides : int
{
    TOVAK_SIDES_NOBODY,
    TOVAK_SIDES_TEAM_MATES,
    TOVAK_SIDES_OPPONENTS,
    TOVAK_SIDES_EVERYBODY
};

enum Tovak_Marker_View : int
{
    TOVAK_MARKER_VIEW_SCOPE,
    TOVAK_MARKER_VIEW_BINOCULARS,
    TOVAK_MARKER_VIEW_THIRD_PERSON,
    TOVAK_MARKER_VIEW_DEAD,
    TOVAK_NUMBER_OF_MARKER_VIEWS
};

enum Tovak_Marker_Mode : int32_t
{
    TOVAK_MARKER_NEVER,
    TOVAK_MARKER_UNDER_CROSSHAIR,
    TOVAK_MARKER_IN_SIGHT, // or under the crosshair
    TOVAK_MARKER_THROUGH_WALLS
};

struct Tovak_Player_Marker_Rules
{
    struct Entry
    {
        Tovak_Marker_Mode m_eMode;
        float m_fDistance; // metres; stored in steps of 10
        bool operator==( const Entry& ) const = default;
    };
    struct Row
    {
        Entry m_xTeamMate;
        Entry m_xOpponent;
        bool operator==( const Row& ) const = default;
    };
    struct Visibility
    {
        bool m_bShown;
        bool m_bThroughWalls; // no line of sight needs testing
    };

    void ApplyPreset( int iSides ); // Tovak_Marker_Sides
    int GetPreset() const;

    // Dead is also a local player whose entity is hidden.
    static Tovak_Marker_View ChooseView( bool bDead, bool bFirstPerson, bool bBinoculars );

    // Both heed the running mode's marker upgrade. An opacity runs from 0, which hides the marker, to 1.
    Visibility GetVisibility( bool bOpponent, Tovak_Marker_View eView, float fDistance ) const;
    float GetOpacity( bool bOpponent, Tovak_Marker_View eView, float fDistance, bool bUnderCrosshair, bool bOutOfSight,
                      float fPlayersFade ) const;

    bool Fields( Mireo_RecordCursor& xRecord );
    bool operator==( const Tovak_Player_Marker_Rules& ) const = default;

    std::array<Row, TOVAK_NUMBER_OF_MARKER_VIEWS> m_axRows = { {
        { { TOVAK_MARKER_UNDER_CROSSHAIR, 400.0f }, { TOVAK_MARKER_NEVER, 200.0f } },
        { { TOVAK_MARKER_UNDER_CROSSHAIR, 400.0f }, { TOVAK_MARKER_NEVER, 200.0f } },
        { { TOVAK_MARKER_UNDER_CROSSHAIR, 100.0f }, { TOVAK_MARKER_NEVER, 30.0f } },
        { { TOVAK_MARKER_UNDER_CROSSHAIR, 100.0f }, { TOVAK_MARKER_NEVER, 30.0f } },
    } };
    bool m_bFadeTeamMates = false; // with distance
    bool m_bFadeOpponents = true;

private:
    Entry GetEntry( bool bOpponent, Tovak_Marker_View eView ) const;
};
