/*
 * Answers, on a machine that plays, who counts as a friend, where the two markers point and which
 * objective text is shown, by game mode. Get maps a mode to one long-lived object, and the mode
 * classes replace those answers of the base class that differ for them. The answers are worked out
 * at each call from the client entity lists and the game options. The one thing remembered is
 * Mode_Assassination's m_bTargetsDead, which Start clears and a network message sets, so Start has
 * to run before a new match relies on it.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Static/Tovak_ClientEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ClientEntity_PickupObject.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"

namespace
{
using Mode_Body = Tovak_ClientEntity_Player;

constexpr int MODE_TEXT_DEATHMATCH = 1165;
constexpr int MODE_TEXT_GERMANS = 1166;
constexpr int MODE_TEXT_RUSSIANS = 1167;
constexpr int MODE_TEXT_NO_TEAM = 1168;
constexpr int MODE_TEXT_HUNTED = 1169;
constexpr int MODE_TEXT_HUNTERS = 1170;
constexpr int MODE_TEXT_NO_ROLE = 1171;
constexpr int MODE_TEXT_BODYGUARDS = 1172;
constexpr int MODE_TEXT_ASSASSINS = 1173;

// The two places that are nearest to a point.
class Mode_Nearest
{
public:
    explicit Mode_Nearest( const Mireo_Vector_3& xFrom ) : m_xFrom( xFrom ) {}

    // Keeps the two nearest places sorted, nearest first; squared distances are enough to compare.
    // Squares of 9, 4 and 16 added in turn leave 4 and 9: the 4 pushes the 9 to second place, and
    // the 16 beats neither. Of equal distances the one added earlier stays ahead.
    void Add( const Mireo_Vector_3& xPosition )
    {
        const Place xPlace = { ( xPosition - m_xFrom ).MagnitudeSquared(), xPosition };
        // The braces build a whole new array first, so the old first place is copied before it is
        // overwritten.
        if ( xPlace.m_fDistanceSquared < m_axPlaces[0].m_fDistanceSquared )
            m_axPlaces = { xPlace, m_axPlaces[0] };
        else if ( xPlace.m_fDistanceSquared < m_axPlaces[1].m_fDistanceSquared )
            m_axPlaces[1] = xPlace;
    }

    // Writes both places whatever the count, so one that was not found comes out as the default
    // vector. Callers must go by the number returned.
    int Give( Mireo_Vector_3& xFirst, Mireo_Vector_3& xSecond ) const
    {
        xFirst = m_axPlaces[0].m_xPosition;
        xSecond = m_axPlaces[1].m_xPosition;
        return static_cast<int>( std::ranges::count_if( m_axPlaces, &Place::IsKnown ) );
    }

private:
    // Stands for "no place yet". Add takes only what is nearer than this, so a filled slot is
    // always below it and IsKnown needs no flag of its own.
    static constexpr float FARTHEST = 1e30f;

    struct Place
    {
        bool IsKnown() const { return m_fDistanceSquared < FARTHEST; }

        float m_fDistanceSquared = FARTHEST;
        Mireo_Vector_3 m_xPosition = {};
    };

    const Mireo_Vector_3 m_xFrom;
    std::array<Place, 2> m_axPlaces;
};

// Neutral for a guid without a client player entity, so callers can compare the team without a
// null check.
int Mode_GetTeam( uint32_t uPlayer )
{
    const Mode_Body* const pxBody = Mode_Body::FindByGuid( uPlayer );
    return pxBody ? pxBody->GetTeam() : TOVAK_TEAM_NEUTRAL;
}

int Mode_GetLocalTeam()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    return pxPlayer ? Mode_GetTeam( pxPlayer->GetGuid() ) : int{ TOVAK_TEAM_NEUTRAL };
}

// ---- The modes

class Mode_Deathmatch final : public Tovak_Game_Mode_Strategy_Client
{
    const Mireo_UnicodeChar* GetObjectiveText() const override { return Mireo_LocalisedText::GetText( MODE_TEXT_DEATHMATCH ); }
    // Compares addresses, not teams: only the player himself is a friend.
    bool IsFriendly( const Mode_Body& xLocal, const Mode_Body& xOther ) const override { return &xLocal == &xOther; }
};

class Mode_TeamDeathmatch final : public Tovak_Game_Mode_Strategy_Client
{
    const Mireo_UnicodeChar* GetObjectiveText() const override
    {
        const int eTeam = Mode_GetLocalTeam();
        return Mireo_LocalisedText::GetText( eTeam == TOVAK_TEAM_GERMAN    ? MODE_TEXT_GERMANS
                                             : eTeam == TOVAK_TEAM_RUSSIAN ? MODE_TEXT_RUSSIANS
                                                                           : MODE_TEXT_NO_TEAM );
    }
    bool IsFriendly( const Mode_Body& xLocal, const Mode_Body& xOther ) const override
    {
        return Tovak_Game_Mode::AreTeamMates( xLocal.GetTeam(), xOther.GetTeam() );
    }
};

class Mode_Manhunt final : public Tovak_Game_Mode_Strategy_Client
{
    // The role follows from the team alone: the hunted are whoever stands in the team that the
    // game options name.
    static bool IsHunted( int eTeam ) { return eTeam == Tovak_Game_Mode::GetGameOptions().m_xManhunt.m_iSecondRoleTeam; }

    const Mireo_UnicodeChar* GetObjectiveText() const override
    {
        return Mireo_LocalisedText::GetText( IsHunted( Mode_GetLocalTeam() ) ? MODE_TEXT_HUNTED : MODE_TEXT_HUNTERS );
    }
    bool IsInSecondRole( uint32_t uPlayer ) const override { return IsHunted( Mode_GetTeam( uPlayer ) ); }
    bool IsFriendly( const Mode_Body& xLocal, const Mode_Body& xOther ) const override
    {
        // Not symmetric. To a hunted local player everyone is a friend; to a hunter everyone but
        // the hunted is. So hunted looking at hunter gives true, and hunter looking at hunted
        // gives false.
        return IsHunted( xLocal.GetTeam() ) || !IsHunted( xOther.GetTeam() );
    }
};

class Mode_Assassination final : public Tovak_Game_Mode_Strategy_Client
{
    static bool IsAssassin( int eTeam ) { return eTeam == Tovak_Game_Mode::GetGameOptions().m_xAssassination.m_iSecondRoleTeam; }

    // The object outlives a match; without this the flag of the last round would still point the
    // markers at the exits.
    void Start() override { m_bTargetsDead = false; }
    void Update() override
    {
        // Where the server runs in the same program, its own mode object fills this static list.
        // The count test keeps a plain client from adding a second default zone.
        if ( !Tovak_Game_Server::IsInitialised() && Tovak_ServerEntity_MultiplayerVolume::s_xVolumeList.GetCount() == 0 )
            Tovak_ServerEntity_MultiplayerVolume::CreateDefaultGuardZone();
    }
    bool HandleMessage( const Mireo_Message& xMessage ) override
    {
        const bool bMine = xMessage.GetMsgID() == TOVAK_MSG_ALL_TARGETS_DEAD;
        // Or-ed in, so that a message of another kind leaves a flag that is already set as it is.
        m_bTargetsDead |= bMine;
        return bMine;
    }

    // The ways out once the targets are dead; until then the targets, and what has fallen from them.
    int GetMarkerPositions( const Mode_Body& xPlayer, Mireo_Vector_3& xFirst, Mireo_Vector_3& xSecond ) const override
    {
        using Target = Tovak_ClientEntity_AssassinationTarget;
        using Pickup = Tovak_ClientEntity_PickupObject;
        using Zone = Tovak_ServerEntity_MultiplayerVolume;

        Mode_Nearest xNearest( xPlayer.GetPosition() );
        if ( m_bTargetsDead )
        {
            Zone::s_xVolumeList.ForEach( [&]( const Zone& xZone ) {
                if ( xZone.m_xVolume.m_iKind == Zone::KIND_ESCAPE_ZONE )
                    xNearest.Add( xZone.m_xVolume.m_xCentre );
            } );
            return xNearest.Give( xFirst, xSecond );
        }

        Target::s_xTargetList.ForEach( [&]( const Target& xTarget ) {
            if ( xTarget.GetHealth() > 0.0f && !xTarget.IsHidden() )
                xNearest.Add( xTarget.GetPosition() );
        } );
        Pickup::s_xPickupList.ForEach( [&]( const Pickup& xPickup ) {
            // The owner must be in the target list, which leaves out the tags that players
            // dropped.
            if ( xPickup.GetItemType() == TOVAK_ITEM_DOGTAG && xPickup.GetHealth() > 0.0f && !xPickup.IsHidden() &&
                 Target::s_xTargetList.FindObject( xPickup.GetOwnerGuid() ) )
                xNearest.Add( xPickup.GetPosition() );
        } );
        return xNearest.Give( xFirst, xSecond );
    }

    // The roles are dealt when the wait for players is over; until then all stand in the bodyguards' team.
    const Mireo_UnicodeChar* GetObjectiveText() const override
    {
        const int eTeam = Mode_GetLocalTeam();
        const bool bDealt = Tovak_Game_Client::GetGameState() != TOVAK_MATCH_WAITING_FOR_PLAYERS;
        const bool bBodyguard = eTeam == Tovak_Game_Mode::GetGameOptions().m_xAssassination.m_iFirstRoleTeam;
        return Mireo_LocalisedText::GetText( bDealt && IsAssassin( eTeam ) ? MODE_TEXT_ASSASSINS
                                             : bDealt && bBodyguard        ? MODE_TEXT_BODYGUARDS
                                                                           : MODE_TEXT_NO_ROLE );
    }
    bool HasEscaped( const Mode_Body& xWatching ) const override { return m_bTargetsDead && IsAssassin( xWatching.GetTeam() ); }
    bool IsInSecondRole( uint32_t uPlayer ) const override { return IsAssassin( Mode_GetTeam( uPlayer ) ); }

    // A side on which nobody lives any more has nothing to hide.
    bool IsFriendly( const Mode_Body& xLocal, const Mode_Body& xOther ) const override
    {
        // Tells whether a side has a living player. With two bodyguards alive and no assassin, the
        // query for true finds nobody and everyone is friendly to everyone. The sides are compared
        // first, so the list is searched only for players of opposite sides.
        const auto fnDoesAnyLive = []( bool bAssassin ) {
            return Mode_Body::s_xPlayerList.FindIf(
                [=]( const Mode_Body& xBody ) { return !xBody.IsDead() && IsAssassin( xBody.GetTeam() ) == bAssassin; } );
        };
        return IsAssassin( xLocal.GetTeam() ) == IsAssassin( xOther.GetTeam() ) || !fnDoesAnyLive( true ) ||
               !fnDoesAnyLive( false );
    }

    bool m_bTargetsDead = false;
};
}

Tovak_Game_Mode_Strategy_Client& Tovak_Game_Mode_Strategy_Client::Get( Tovak_Game_Mode_Type eMode )
{
    // Built at the first call and kept until the program ends. Whatever a mode remembers therefore
    // carries over from match to match unless its Start resets it.
    static Tovak_Game_Mode_Strategy_Client s_xLocal;
    static Mode_Deathmatch s_xDeathmatch;
    static Mode_TeamDeathmatch s_xTeamDeathmatch;
    static Mode_Manhunt s_xManhunt;
    static Mode_Assassination s_xAssassination;

    switch ( eMode )
    {
    case TOVAK_GAME_MODE_SINGLE_PLAYER:
    case TOVAK_GAME_MODE_COOP_LOCAL: return s_xLocal;
    case TOVAK_GAME_MODE_DEATHMATCH: return s_xDeathmatch;
    case TOVAK_GAME_MODE_TEAM_DEATHMATCH: return s_xTeamDeathmatch;
    case TOVAK_GAME_MODE_MANHUNT: return s_xManhunt;
    case TOVAK_GAME_MODE_ASSASSINATION: return s_xAssassination;
    default: MIREO_FAIL( "Unrecognised multiplayer mode." ); return s_xLocal;
    }
}

int Tovak_Game_Mode_Strategy_Client::GetMarkerPositions( const Mode_Body& xPlayer, Mireo_Vector_3& xFirst,
                                                         Mireo_Vector_3& xSecond ) const
{
    // Returns before anything is written, so both positions keep what the caller had in them and
    // only the count tells that they mean nothing.
    if ( !Tovak_Game_Mode::IsTeamGame() )
        return 0;

    Mode_Nearest xNearest( xPlayer.GetPosition() );
    Mode_Body::s_xPlayerList.ForEach( [&]( const Mode_Body& xOther ) {
        // The player himself is left out by address; his distance of zero would otherwise take the
        // first place.
        if ( &xOther != &xPlayer && !xOther.IsDead() && !xOther.IsHidden() &&
             Tovak_Game_Mode::AreTeamMates( xPlayer.GetTeam(), xOther.GetTeam() ) )
            xNearest.Add( xOther.GetPosition() );
    } );
    return xNearest.Give( xFirst, xSecond );
}
