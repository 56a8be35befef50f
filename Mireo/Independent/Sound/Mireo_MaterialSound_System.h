#pragma once

// Which two sounds belong to a material, or to a shape that breaks. One table a level, from its chunk until Reset.

#include "Core/Mireo_Maths.h"

#include <optional>
#include <vector>

class Mireo_RecordCursor;

struct Mireo_MaterialSound
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uKey = 0;
    int32_t m_iFirstSoundID = 0; // 0 for none
    int32_t m_iSecondSoundID = 0;
};

class Mireo_MaterialSound_System
{
public:
    static void Initialise() { Reset(); }
    static void Shutdown() { Reset(); }
    static void Reset() { s_axTable.reset(); }

    static bool HasTable() { return s_axTable.has_value(); }
    static void SetTable( std::vector<Mireo_MaterialSound> axEntries ) { s_axTable = std::move( axEntries ); }

    // The first entry with the key counts. Without one: null, 0, and silence.
    static const Mireo_MaterialSound* Find( uint32_t uKey );
    static int GetFirstSound( uint32_t uKey );
    static int GetSecondSound( uint32_t uKey );

    // Once, at a slightly different pitch each time.
    static void PlayFirstSound( uint32_t uKey, const Mireo_Vector_3& xPosition ) { Play( GetFirstSound( uKey ), xPosition ); }
    static void PlaySecondSound( uint32_t uKey, const Mireo_Vector_3& xPosition ) { Play( GetSecondSound( uKey ), xPosition ); }

private:
    static void Play( int iSoundID, const Mireo_Vector_3& xPosition );

    static inline std::optional<std::vector<Mireo_MaterialSound>> s_axTable;
};
