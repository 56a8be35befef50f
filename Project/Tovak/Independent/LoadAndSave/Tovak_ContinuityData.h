#pragma once

// What the players take from one mission into its follow-on: inventory, statistics, points of fame, health and posture. It is
// captured when a mission is completed, and applied whenever the next one starts or starts again. Without players it is not
// valid, and its chunk holds only how the game is played.

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Game/Tovak_Game_Types.h"

#include <vector>

class Mireo_SaveBlock;
class Tovak_ServerEntity_Player;
struct Tovak_Game_Mode_Data;

class Tovak_ContinuityData
{
public:
    static constexpr uint32_t CHUNK_TAG = Mireo_ChunkTag( "scd1" );

    void Capture();
    void Apply(); // a record that was captured for another mission is dropped

    // With the difficulty of the game. A chunk that is refused, as one of another mode is, changes neither record.
    [[nodiscard]] bool WriteChunk( Mireo_SaveBlock& xBlock, const Tovak_Game_Mode_Data& xGame );
    bool ReadChunk( Mireo_RecordCursor& xBody, Tovak_Game_Mode_Data& xGame ); // behind the header

private:
    struct Player
    {
        void Capture( const Tovak_ServerEntity_Player& xPlayer );
        void Apply( Tovak_ServerEntity_Player& xPlayer ) const;
        void Fields( Mireo_RecordCursor& xRecord );

        uint32_t m_uGuid = 0;
        float m_fHealth = 0.0f;
        int32_t m_iPosture = 0;
        std::vector<uint8_t> m_aucInventory; // each in its owner's stored form; empty for none
        std::vector<uint8_t> m_aucStats;
        std::vector<uint8_t> m_aucFame;
    };

    bool Fields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame );

    int32_t m_eNextMission = TOVAK_MISSION_NULL;
    std::vector<Player> m_axPlayers;
};
