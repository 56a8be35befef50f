#pragma once

// The pieces that each kind of breakable thing falls into, from the level's fragment chunks until Reset. Shapes name their type
// by its key. A type beyond the limit is reported and left out.

#include "Core/Mireo_Maths.h"

#include <vector>

class Mireo_ClientEntity_Fragment;
class Mireo_RecordCursor;
class Mireo_ShapeInstance;

inline constexpr int MIREO_MAX_FRAGMENT_TYPES = 100;

struct Mireo_FragmentPiece
{
    // As files store them.
    enum Flags : uint32_t
    {
        FLAG_FIXED_OFFSET = 0x1,
        FLAG_REMAINS = 0x2, // it is not thrown: it is what stays behind
    };

    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uPieceID = 0; // its shape
    Mireo_Vector_3 m_xOffset = {};
    uint32_t m_uFlags = 0;
    int m_iCopies = 1;
};

struct Mireo_FragmentType
{
    uint32_t m_uKey = 0;
    std::vector<Mireo_FragmentPiece> m_axPieces = {};
    bool m_bWholeObject = false; // it plays its breaking: the key names the skin and the animation
};

class Mireo_Fragment_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    // True when it is new. Types stay where they are until Reset.
    static bool FindOrAddFragmentType( uint32_t uKey, Mireo_FragmentType*& pxType );
    static Mireo_FragmentType* FindFragmentType( uint32_t uKey );
    static Mireo_FragmentType* GetFragmentType( int iIndex );
    static uint32_t GetRemainsPieceID( uint32_t uKey ); // 0 for none

    // The box and the direction may be null.
    static void SpawnFragments( const Mireo_FragmentType& xType, const Mireo_Vector_3& xPosition,
                                const Mireo_Matrix_3x3& xOrientation, const Mireo_AABB* pxBox, const Mireo_Vector_3* pxDirection,
                                float fSpeed );
    static void SpawnFragmentsFromShapeInstance( const Mireo_ShapeInstance& xInstance, const Mireo_Vector_3* pxDirection,
                                                 float fSpeed );

    // The game's, which makes one flying piece. Either it or its answer may be null.
    static inline Mireo_ClientEntity_Fragment* ( *s_pfnCreateFragmentObject )( uint32_t uPieceID, const Mireo_Vector_3& xPosition,
                                                                               const Mireo_Matrix_3x3& xOrientation,
                                                                               const Mireo_Vector_3& xVelocity ) = nullptr;
};
