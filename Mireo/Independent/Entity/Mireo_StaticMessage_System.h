#pragma once

// The wiring of a level: numbered blocks of messages that its author prepared. An entity keeps the id of a block, and sends it
// when something happens to it. The blocks come from the level's chunks, may be edited while it runs, and go with Reset; they
// are not part of a save. A bad id or index is harmless. Main thread only.

#include <cstdint>
#include <vector>

enum Mireo_StaticMessageSet : uint32_t
{
    MIREO_STATICMESSAGE_SET_0,
    MIREO_STATICMESSAGE_SET_1,
    MIREO_STATICMESSAGE_NUMSETS
};

inline constexpr uint16_t MIREO_STATICMESSAGE_EMPTYBLOCK = 0xFFFF; // the id of no block
inline constexpr uint32_t MIREO_STATICMESSAGE_MAX_BLOCKS = 30000;  // in a set
inline constexpr uint32_t MIREO_STATICMESSAGE_MAX_MESSAGES = 255;  // in a block: files count them in a byte

// Block ids run through both sets.
inline constexpr uint16_t g_ausFirstBlockID[MIREO_STATICMESSAGE_NUMSETS] = { 0, MIREO_STATICMESSAGE_MAX_BLOCKS };
inline constexpr uint16_t g_ausLastBlockID[MIREO_STATICMESSAGE_NUMSETS] = { MIREO_STATICMESSAGE_MAX_BLOCKS - 1,
                                                                            2 * MIREO_STATICMESSAGE_MAX_BLOCKS - 1 };

struct Mireo_StaticMessage
{
    uint16_t m_usMsgID = 0;
    uint32_t m_uTo = 0; // a GUID or a destination code
    std::vector<uint8_t> m_aucData = {};

    bool operator==( const Mireo_StaticMessage& ) const = default;
};

using Mireo_StaticMessageBlock = std::vector<Mireo_StaticMessage>;

class Mireo_StaticMessage_System
{
public:
    static void Initialise() { Reset(); }
    static void Shutdown() { Reset(); }
    static void Reset();

    // For the loader: in place of all that the set holds.
    static void SetBlocks( Mireo_StaticMessageSet eSet, std::vector<Mireo_StaticMessageBlock> aaxBlocks );

    // In order, each delivered before the next is sent. A receiver may send and edit blocks, this one too.
    static void SendBlock( uint16_t usBlockID, uint32_t uSender );

    static int GetNumberOfBlocks( Mireo_StaticMessageSet eSet );
    static int GetNumberOfMessages( uint16_t usBlockID );
    static bool HasMessages( uint16_t usBlockID ) { return GetNumberOfMessages( usBlockID ) > 0; }
    static const Mireo_StaticMessage* GetMessage( uint16_t usBlockID, int iMessageIndex ); // until the next edit; may be null

    // For MIREO_STATICMESSAGE_EMPTYBLOCK the set's first block without messages is taken, or a new one, and the id is set to it.
    // A full block or set is reported, and nothing changes.
    static void AddMessage( Mireo_StaticMessageSet eSet, Mireo_StaticMessage xMessage, uint16_t& usBlockID );
    static void AddMessage( Mireo_StaticMessage xMessage, uint16_t& usBlockID ); // to set 0, with a report: name the set

    static void RemoveMessage( uint16_t& usBlockID, int iMessageIndex ); // the id goes with the last message
    static void ClearBlock( uint16_t usBlockID );

    // Both give the new id; none for a block without messages. A copy stays in its set, and those of its messages that were
    // aimed at uOldGuid go to uNewGuid, unless one of the two is MIREO_GUID_UNREGISTERED.
    [[nodiscard]] static uint16_t CopyBlock( uint16_t usBlockID, uint32_t uOldGuid, uint32_t uNewGuid );
    [[nodiscard]] static uint16_t MoveBlock( uint16_t usBlockID, Mireo_StaticMessageSet eSet );
};
