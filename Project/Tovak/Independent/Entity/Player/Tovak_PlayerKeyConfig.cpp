/*
 * Keeps the table that binds each action to a key, and answers what a key is called, whether it
 * may be bound and how a prompt shows it. The table is indexed by Tovak_Action everywhere: in the
 * defaults, in the stored chunk and in the characters that stand for keys in texts. GetKeysInPlay
 * derives the table for playing from the stored one without changing it. ReadChunk accepts chunks
 * with fewer keys and settles what the missing ones become.
 */
#include "Entity/Player/Tovak_PlayerKeyConfig.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Keys.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Input/Mireo_KeySlots.h"

#include <algorithm>

namespace
{
// As on a US keyboard.
// clang-format off
constexpr Tovak_PlayerKeyConfig::Table s_aiDefaultKeys =
{
    MireoAxis_MouseY,       //  0 look axis
    MireoAxis_MouseX,       //  1 turn axis
    MireoAxis_None,         //  2 forward axis
    MireoAxis_None,         //  3 sideways axis
    'w',                    //  4 forward
    's',                    //  5 back
    'a',                    //  6 step left
    'd',                    //  7 step right
    'e',                    //  8 use
    'i',                    //  9 inventory
    'z',                    // 10 posture
    'x',                    // 11 use item
    '.',                    // 12 inventory next
    ',',                    // 13 inventory previous
    'q',                    // 14 aim help
    MireoKey_None,          // 15 -
    MireoKey_Space,         // 16 scope
    'b',                    // 17 binoculars
    MireoKey_MouseLeft,     // 18 fire
    'r',                    // 19 reload
    MireoKey_Tab,           // 20 map or scores
    MireoKey_Escape,        // 21 menu
    ']',                    // 22 zoom in
    '[',                    // 23 zoom out
    MireoKey_LeftShift,     // 24 walk
    MireoKey_WheelForward,  // 25 faster
    MireoKey_WheelBackward, // 26 slower
    MireoKey_MouseMiddle,   // 27 posture 2
    MireoKey_MouseRight,    // 28 scope 2
    MireoKey_WheelForward,  // 29 zoom in fast
    MireoKey_WheelBackward, // 30 zoom out fast
    MireoKey_None,          // 31 -
    MireoKey_None,          // 32 -
    MireoKey_Shift,         // 33 -
    MireoKey_None,          // 34 -
    'c',                    // 35 lower weapon
    MireoKey_Space,         // 36 skip cutscene
    'g',                    // 37 take item
    MireoKey_None,          // 38 -
    'f',                    // 39 hold breath
    '.',                    // 40 lean right
    ',',                    // 41 lean left
    'm',                    // 42 camera distance
    't',                    // 43 chat
    'u',                    // 44 team chat
    'y',                    // 45 third chat
    MireoKey_None,          // 46 select knife
    '1',                    // 47 select pistol
    '2',                    // 48 select rifle
    '3',                    // 49 select automatic gun
    '4',                    // 50 select launcher
    '5',                    // 51 select stick grenade
    '6',                    // 52 select pineapple grenade
    MireoKey_MouseRight,    // 53 power throw
};

// Both ends belong to the range, so a single key is written with the same value twice.
struct KeyConfig_Range
{
    constexpr bool Contains( int iKey ) const { return iKey >= m_iFirst && iKey <= m_iLast; }

    int m_iFirst, m_iLast;
};

constexpr KeyConfig_Range s_axBindableKeys[] = { { 1, 26 }, { 28, 267 }, { 269, 272 }, { 275, 346 }, { 350, 367 }, { 380, 431 } };
constexpr KeyConfig_Range s_axPrintableKeys[] = { { '!', '~' }, { 0xA1, 0xFF } };
// Ends just before the wheel, so that turning it gets the "press" text and not the "click" one.
constexpr KeyConfig_Range s_xMouseButtons = { MireoKey_MouseLeft, MireoKey_WheelForward - 1 };

constexpr int KEYS_TEXT_PRESS = 1670;
constexpr int KEYS_TEXT_HOLD = 1671;
constexpr int KEYS_TEXT_CLICK = 1673;

// Each row names a run of consecutive keys whose texts are consecutive too. The arrows need a row
// each, because their texts are numbered in another order: up, down, left, right from 925 to 928.
constexpr struct
{
    KeyConfig_Range m_xKeys;
    int m_iFirstText;
} s_axKeyNames[] =
{
    { { MireoKey_None,      MireoKey_None },          945 },
    { { MireoKey_Backspace, MireoKey_Tab },           946 },
    { { MireoKey_Enter,     MireoKey_Enter },         948 },
    { { MireoKey_Escape,    MireoKey_Escape },        949 },
    { { MireoKey_Space,     MireoKey_Space },         950 },
    { { MireoKey_Shift,     MireoKey_CapsLock },      951 },
    { { MireoKey_PageUp,    MireoKey_Home },          956 },
    { { MireoKey_Left,      MireoKey_Left },          927 },
    { { MireoKey_Up,        MireoKey_Up },            925 },
    { { MireoKey_Right,     MireoKey_Right },         928 },
    { { MireoKey_Down,      MireoKey_Down },          926 },
    { { MireoKey_Insert,    MireoKey_Delete },        960 },
    { { MireoKey_Keypad0,   MireoKey_F1 + 15 },       962 },
    { { MireoKey_NumLock,   MireoKey_ScrollLock },    994 },
    { { MireoKey_LeftShift, MireoKey_WheelBackward }, 996 },
};
// clang-format on

bool KeyConfig_IsAmong( std::span<const KeyConfig_Range> axRanges, int iKey )
{
    return std::ranges::any_of( axRanges, [iKey]( const KeyConfig_Range& xRange ) { return xRange.Contains( iKey ); } );
}

// These numbers stand in stored profiles, so the existing ones must keep their values. A further
// name belongs directly before KEYS_VERSION, which then moves up by one.
enum KeyConfig_Version : uint32_t
{
    KEYS_VERSION_EMPTY,
    KEYS_VERSION_BEFORE_WEAPON_KEYS,
    KEYS_VERSION_BEFORE_POWER_THROW,
    KEYS_VERSION
};

// Fills only the first iCount entries; what the rest hold is up to the caller, who must set them
// beforehand. A number outside the known keys becomes no key, so a damaged record can't put an
// impossible key into the table.
void KeyConfig_Read( Mireo_RecordCursor& xRecord, Tovak_PlayerKeyConfig::Table& aiKeys, int iCount )
{
    for ( int32_t& iKey : std::span( aiKeys ).first( iCount ) )
    {
        iKey = xRecord.Read<int32_t>();
        if ( iKey < 0 || iKey >= MireoKey_Count )
            iKey = MireoKey_None;
    }
}
}

Tovak_PlayerKeyConfig::Table Tovak_PlayerKeyConfig::GetDefaultKeyTable()
{
    Table aiKeys = s_aiDefaultKeys;
    // Starts after the four axes, whose numbers are a Mireo_InputAxis and would be mistaken for
    // key slots.
    for ( int32_t& iKey : std::span( aiKeys ).subspan( TOVAK_ACTION_FORWARD ) )
        iKey = Mireo_GetSlotInPlaceOf( iKey );
    return aiKeys;
}

// Filled with the defaults on the first call, by the keyboard layout of that moment. Callers get
// the table itself, so what they write to it holds for everybody.
Tovak_PlayerKeyConfig::Table& Tovak_PlayerKeyConfig::GetPlayerKeyTable()
{
    static Table s_aiKeys = GetDefaultKeyTable();
    return s_aiKeys;
}

const Mireo_UnicodeChar* Tovak_PlayerKeyConfig::GetKeyName( int iKey, bool bQuoted )
{
    // Named keys come first, and the offset within the run picks the text: the key right after
    // MireoKey_Shift gets 951 + 1 = 952.
    for ( const auto& [xKeys, iFirstText] : s_axKeyNames )
    {
        if ( xKeys.Contains( iKey ) )
            return Mireo_LocalisedText::GetText( iFirstText + iKey - xKeys.m_iFirst );
    }
    // Besides reporting unknown keys, this keeps the array index below in bounds, since the
    // printable ranges end at 0xFF.
    if ( !MIREO_VERIFY( KeyConfig_IsAmong( s_axPrintableKeys, iKey ), "Unknown key id value" ) )
        return u"'?'";

    // A place for each, for one prompt may name several keys.
    static Mireo_UnicodeChar s_aawszCharacters[UINT8_MAX + 1][2][4];
    // Four characters hold the longest form: two quotes, the key and the closing zero. Asking
    // again for the same key and form writes the same text to the same place, so pointers given
    // out earlier stay good.
    auto& wszName = s_aawszCharacters[iKey][bQuoted];
    const Mireo_UnicodeChar* const wszQuoted = iKey == '\'' ? u"\"%c\"" : u"'%c'"; // that one would be lost among its own kind
    Mireo_String::Format( wszName, bQuoted ? wszQuoted : u"%c", iKey );
    return wszName;
}

bool Tovak_PlayerKeyConfig::IsBindableKey( int iKey )
{
    // A Shift key also sets the slot for either side; with that one bound, it would do two things.
    const bool bNamed = KeyConfig_IsAmong( s_axPrintableKeys, iKey ) ||
                        std::ranges::any_of( s_axKeyNames, [iKey]( const auto& xRow ) { return xRow.m_xKeys.Contains( iKey ); } );
    // A key needs a name to be shown in a prompt, so being in a bindable range isn't enough.
    // MireoKey_None has a name but lies in none of those ranges, and is refused.
    return bNamed && iKey != MireoKey_Shift && KeyConfig_IsAmong( s_axBindableKeys, iKey );
}

int Tovak_PlayerKeyConfig::FilterBindableKey( int iKey )
{
    return IsBindableKey( iKey ) ? iKey : MireoKey_None;
}

std::optional<Tovak_Action> Tovak_PlayerKeyConfig::FindActionOfGlyph( Mireo_UnicodeChar wcGlyph, Tovak_GlyphFamily eFamily )
{
    const int iTens = wcGlyph >> 4 & 0xF;
    const int iUnits = wcGlyph & 0xF;
    // For 0xE921 the family is 0xE9 and the digits are 2 and 1, so the action is 21 - 1 = 20, map
    // or scores. The digits 00 give -1 and are refused.
    const int iAction = iTens * 10 + iUnits - 1;
    // Only the units need a check for being a decimal digit. Tens above 9 give 99 or more, which
    // is past the last action anyway.
    if ( wcGlyph >> 8 != eFamily || iUnits > 9 || iAction < 0 || iAction >= TOVAK_NUMBER_OF_KEY_ACTIONS )
        return std::nullopt;
    return static_cast<Tovak_Action>( iAction );
}

int Tovak_PlayerKeyConfig::GetPromptFormat( int iKey, bool bHold )
{
    // Holding goes before the kind of key, so a mouse button that must be held gets the "hold"
    // text too.
    if ( bHold )
        return KEYS_TEXT_HOLD;
    return s_xMouseButtons.Contains( iKey ) ? KEYS_TEXT_CLICK : KEYS_TEXT_PRESS;
}

Tovak_PlayerKeyConfig::Table Tovak_PlayerKeyConfig::GetKeysInPlay() const
{
    Table aiKeys = m_aiKeys;
    // With fire on the right button and the power throw there as well, the throw moves to the left
    // one and takes the second scope key along. The stored table keeps what the player chose.
    if ( aiKeys[TOVAK_ACTION_FIRE] == aiKeys[TOVAK_ACTION_POWER_THROW] )
        aiKeys[TOVAK_ACTION_POWER_THROW] = aiKeys[TOVAK_ACTION_SCOPE_2] = MireoKey_MouseLeft;

    for ( const Tovak_Action eSecond : { TOVAK_ACTION_SCOPE_2, TOVAK_ACTION_POSTURE_2 } )
    {
        // A second key gives way to any other action with the same key. If "use" is on the right
        // button, the second scope key becomes none. The power throw is left out of the comparison
        // because it shares the right button with the scope by default. The axes are skipped, as
        // their numbers aren't keys.
        for ( int iAction = TOVAK_ACTION_FORWARD; iAction < TOVAK_NUMBER_OF_KEY_ACTIONS; ++iAction )
        {
            if ( iAction != eSecond && iAction != TOVAK_ACTION_POWER_THROW && aiKeys[iAction] == aiKeys[eSecond] )
                aiKeys[eSecond] = MireoKey_None;
        }
    }
    return aiKeys;
}

// GetChunkSize counts exactly these two, the version and the whole table, and has to change along
// with them.
void Tovak_PlayerKeyConfig::WriteChunk( Mireo_RecordCursor& xRecord ) const
{
    xRecord.Write( KEYS_VERSION );
    xRecord.Write( m_aiKeys );
}

bool Tovak_PlayerKeyConfig::ReadChunk( Mireo_RecordCursor& xRecord )
{
    switch ( xRecord.Read<uint32_t>() )
    {
    case KEYS_VERSION_EMPTY: break;
    case KEYS_VERSION_BEFORE_WEAPON_KEYS:
        // Actions from the knife onwards aren't in such a chunk and stay without a key.
        m_aiKeys.fill( MireoKey_None ); // the later defaults may be taken
        KeyConfig_Read( xRecord, m_aiKeys, TOVAK_ACTION_SELECT_KNIFE );
        break;
    case KEYS_VERSION_BEFORE_POWER_THROW:
        // Here the one missing key, the power throw, keeps its default, while the 53 before it are
        // read over theirs.
        m_aiKeys = GetDefaultKeyTable();
        KeyConfig_Read( xRecord, m_aiKeys, TOVAK_ACTION_POWER_THROW );
        break;
    case KEYS_VERSION: KeyConfig_Read( xRecord, m_aiKeys, TOVAK_NUMBER_OF_KEY_ACTIONS ); break;
    default: MIREO_FAIL( "Invalid chunk version in player entity" ); return false;
    }
    // Checked only after the keys have been read into place, so on false the table may already
    // have changed.
    return !xRecord.HasFailed();
}
