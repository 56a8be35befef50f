#pragma once

// The containers into which the rows of the human animation table are sorted once, so that choosing an animation is a few array
// reads. A block has a cell for each posture and kind of weapon; the other containers are a block for each direction.
// They are filled by Insert, completed by FillGaps, and only read afterwards. An empty cell gives TOVAK_ANIM_NULL.

#include "Animation/Tovak_AnimFlags.h"
#include "Animation/Tovak_AnimStates.h"

#include <array>
#include <cstdint>

struct Tovak_Animation_Table_Entry;

inline constexpr int TOVAK_NUM_WEAPON_FLAGS = 11;
inline constexpr int16_t TOVAK_ANIMINDEX_NULL = -1;

// A state for each posture.
using Tovak_PostureStates = std::array<int, TOVAK_NUM_HUMAN_POSTURES>;

// Opposite directions differ in their lowest bit.
enum Tovak_AnimDirection : int32_t
{
    TOVAK_ANIMDIRECTION_NONE = -1,
    TOVAK_ANIMDIRECTION_LEFT,
    TOVAK_ANIMDIRECTION_RIGHT,
    TOVAK_ANIMDIRECTION_FORWARD,
    TOVAK_ANIMDIRECTION_BACK,
    TOVAK_ANIMDIRECTION_LEFT_FORWARD,
    TOVAK_ANIMDIRECTION_RIGHT_BACK,
    TOVAK_ANIMDIRECTION_RIGHT_FORWARD,
    TOVAK_ANIMDIRECTION_LEFT_BACK,
    TOVAK_NUM_ANIMDIRECTIONS
};

class Tovak_Anim_LookupTable
{
public:
    static uint32_t GetWeaponFlag( int iItemType ); // what can't be held is reported, and counts as empty hands
    static int ConvertToIndex( uint32_t uWeaponFlag );
    static Tovak_AnimDirection ConvertDirectionToIndex( uint32_t uFlags );

    Tovak_Anim_LookupTable() { m_aiCells.fill( TOVAK_ANIMINDEX_NULL ); }

    // A row takes the cells of its own weapons. A machine-pistol row also stands in for every weapon that has no row, and a
    // grenade row for empty hands.
    void Insert( const Tovak_Animation_Table_Entry& xRow );
    void InsertForPosture( int iPostureIndex, const Tovak_Animation_Table_Entry& xRow );
    int Set( int iPostureIndex, int iWeaponIndex, int iState );

    void FillGaps( const Tovak_PostureStates& aiDefaults );
    // Every cell that holds iGap takes the other's.
    void FillGapsFrom( const Tovak_Anim_LookupTable& xOther, int iGap = TOVAK_ANIM_NULL );

    int Get( int iPostureIndex, int iWeaponIndex ) const;
    int Lookup( int iPosture, int iItemType ) const;
    bool HasGaps() const;

private:
    std::array<int16_t, TOVAK_NUM_HUMAN_POSTURES * TOVAK_NUM_WEAPON_FLAGS> m_aiCells;
};

// What the containers by direction share.
template <int BLOCKS> class Tovak_Anim_LookupTable_Set
{
public:
    void FillGaps( const Tovak_PostureStates& aiDefaults )
    {
        for ( Tovak_Anim_LookupTable& xBlock : m_axBlocks )
            xBlock.FillGaps( aiDefaults );
    }

    std::array<Tovak_Anim_LookupTable, BLOCKS> m_axBlocks;
};

// The first four directions. A request with several gets the first of them.
class Tovak_Anim_LookupTable_LRFB : public Tovak_Anim_LookupTable_Set<TOVAK_ANIMDIRECTION_BACK + 1>
{
public:
    void Insert( const Tovak_Animation_Table_Entry& xRow );
    int Lookup( int iPosture, int iItemType, uint32_t uFlags ) const;
};

class Tovak_Anim_LookupTable_Diagonal : public Tovak_Anim_LookupTable_Set<TOVAK_NUM_ANIMDIRECTIONS>
{
public:
    void Insert( const Tovak_Animation_Table_Entry& xRow );
    void FillGaps( const Tovak_PostureStates& aiDefaults ); // a diagonal first takes what forward or back has
    int Lookup( int iPosture, int iItemType, uint32_t uFlags ) const;
};

class Tovak_Anim_LookupTable_LeftRight : public Tovak_Anim_LookupTable_Set<TOVAK_ANIMDIRECTION_RIGHT + 1>
{
public:
    void Insert( const Tovak_Animation_Table_Entry& xRow );
    int Lookup( int iPosture, int iItemType, uint32_t uFlags ) const;
};

// Two opposite directions, and a block for those who name neither.
template <uint32_t FIRST, uint32_t SECOND> class Tovak_Anim_LookupTable_PairRest : public Tovak_Anim_LookupTable_Set<3>
{
public:
    void Insert( const Tovak_Animation_Table_Entry& xRow );
    int Lookup( int iPosture, int iItemType, uint32_t uFlags ) const;

private:
    enum Block
    {
        Block_First,
        Block_Second,
        Block_Rest
    };
};
using Tovak_Anim_LookupTable_LeftRightRest = Tovak_Anim_LookupTable_PairRest<TOVAK_ANIMFLAG_LEFT, TOVAK_ANIMFLAG_RIGHT>;
using Tovak_Anim_LookupTable_ForwardBackRest = Tovak_Anim_LookupTable_PairRest<TOVAK_ANIMFLAG_FORWARD, TOVAK_ANIMFLAG_BACK>;

// Leaning out of cover, staying out, and going back in, on either side.
class Tovak_Anim_LookupTable_InOut
{
public:
    void Insert( const Tovak_Animation_Table_Entry& xRow );
    void FillGaps( const Tovak_PostureStates& aiDefaults ); // the other phases first take what "out" has
    int Lookup( int iPosture, int iItemType, uint32_t uFlags ) const;

private:
    Tovak_Anim_LookupTable_LeftRight m_xOut, m_xRest, m_xIn;
};
