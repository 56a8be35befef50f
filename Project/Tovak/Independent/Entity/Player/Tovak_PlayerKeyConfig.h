#pragma once

// Which key is bound to each of the player's actions. A profile holds one; a new one holds the default keys.

#include "Core/Mireo_Types.h"

#include <array>
#include <cstdint>
#include <optional>

class Mireo_RecordCursor;

// Profiles store keys in this order, and texts name actions by number. The spare ones keep a key, but nothing asks for it.
enum Tovak_Action : int
{
    TOVAK_ACTION_LOOK_AXIS, // these four are bound to a Mireo_InputAxis, all others to a Mireo_KeySlot
    TOVAK_ACTION_TURN_AXIS,
    TOVAK_ACTION_FORWARD_AXIS,
    TOVAK_ACTION_SIDEWAYS_AXIS,
    TOVAK_ACTION_FORWARD,
    TOVAK_ACTION_BACK,
    TOVAK_ACTION_STEP_LEFT,
    TOVAK_ACTION_STEP_RIGHT,
    TOVAK_ACTION_USE,
    TOVAK_ACTION_INVENTORY,
    TOVAK_ACTION_POSTURE,
    TOVAK_ACTION_USE_ITEM,
    TOVAK_ACTION_INVENTORY_NEXT,
    TOVAK_ACTION_INVENTORY_PREVIOUS,
    TOVAK_ACTION_AIM_HELP,
    TOVAK_ACTION_SPARE_15,
    TOVAK_ACTION_SCOPE,
    TOVAK_ACTION_BINOCULARS,
    TOVAK_ACTION_FIRE,
    TOVAK_ACTION_RELOAD,
    TOVAK_ACTION_MAP_OR_SCORES,
    TOVAK_ACTION_MENU,
    TOVAK_ACTION_ZOOM_IN,
    TOVAK_ACTION_ZOOM_OUT,
    TOVAK_ACTION_WALK,
    TOVAK_ACTION_FASTER,
    TOVAK_ACTION_SLOWER,
    TOVAK_ACTION_POSTURE_2,
    TOVAK_ACTION_SCOPE_2,
    TOVAK_ACTION_ZOOM_IN_FAST,
    TOVAK_ACTION_ZOOM_OUT_FAST,
    TOVAK_ACTION_SPARE_31,
    TOVAK_ACTION_SPARE_32,
    TOVAK_ACTION_SPARE_33,
    TOVAK_ACTION_SPARE_34,
    TOVAK_ACTION_LOWER_WEAPON,
    TOVAK_ACTION_SKIP_CUTSCENE,
    TOVAK_ACTION_TAKE_ITEM,
    TOVAK_ACTION_SPARE_38,
    TOVAK_ACTION_HOLD_BREATH,
    TOVAK_ACTION_LEAN_RIGHT,
    TOVAK_ACTION_LEAN_LEFT,
    TOVAK_ACTION_CAMERA_DISTANCE,
    TOVAK_ACTION_CHAT,
    TOVAK_ACTION_TEAM_CHAT,
    TOVAK_ACTION_THIRD_CHAT,
    TOVAK_ACTION_SELECT_KNIFE,
    TOVAK_ACTION_SELECT_PISTOL,
    TOVAK_ACTION_SELECT_RIFLE,
    TOVAK_ACTION_SELECT_AUTOMATIC_GUN,
    TOVAK_ACTION_SELECT_LAUNCHER,
    TOVAK_ACTION_SELECT_STICK_GRENADE,
    TOVAK_ACTION_SELECT_PINEAPPLE_GRENADE,
    TOVAK_ACTION_POWER_THROW,
    TOVAK_NUMBER_OF_KEY_ACTIONS
};

// A character in a text may stand for the key of an action. This is its upper byte; the lower is the action's number plus one,
// written as two decimal digits.
enum Tovak_GlyphFamily : uint8_t
{
    TOVAK_GLYPH_TAP = 0xE9,  // "press E"
    TOVAK_GLYPH_HOLD = 0xEB, // "hold E"
    TOVAK_GLYPH_BARE = 0xEC  // "E"
};

struct Tovak_PlayerKeyConfig
{
    using Table = std::array<int32_t, TOVAK_NUMBER_OF_KEY_ACTIONS>;

    static Table GetDefaultKeyTable(); // by their places: under a French layout "forward" is Z, which stands where others have W
    static Table& GetPlayerKeyTable(); // the one that is played with; there is one for the whole program

    // A key is a Mireo_KeySlot. The name lasts as long as the language; only a single character is quoted.
    static const Mireo_UnicodeChar* GetKeyName( int iKey, bool bQuoted );
    static bool IsBindableKey( int iKey );
    static int FilterBindableKey( int iKey ); // the key, or none if it can't be bound
    static std::optional<Tovak_Action> FindActionOfGlyph( Mireo_UnicodeChar wcGlyph, Tovak_GlyphFamily eFamily );
    static int GetPromptFormat( int iKey, bool bHold ); // the id of the text that wraps its name in a prompt

    // Older versions hold fewer keys. False, with a report, for one that isn't known: nothing more is read then.
    static constexpr int GetChunkSize() { return sizeof( uint32_t ) + sizeof( Table ); }
    void WriteChunk( Mireo_RecordCursor& xRecord ) const;
    bool ReadChunk( Mireo_RecordCursor& xRecord );

    // What it is played with. The mouse's right and middle buttons also raise the scope and change the posture, unless they are
    // another action's. The right one always throws; who fires with it throws with the left one.
    Table GetKeysInPlay() const;

    bool operator==( const Tovak_PlayerKeyConfig& ) const = default;

    Table m_aiKeys = GetDefaultKeyTable(); // by Tovak_Action; 0 is no key
};
