#pragma once

// A hot key of the tool interface: a key, and which of Shift and Ctrl must be down or up with it.

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"

class Mireo_Key_Combination
{
public:
    enum Modifier
    {
        SHIFT = 1,
        CONTROL = 2
    };

    Mireo_Key_Combination( int iKey, int iToPress, int iToCheck ) : m_iKey( iKey ), m_iToPress( iToPress ), m_iToCheck( iToCheck )
    {
        MIREO_ASSERT( ( iToPress & ~iToCheck ) == 0, "Silly combination of flags" );
    }

    bool IsHeld() const { return Mireo_Input_System::IsKeyDown( m_iKey ) && AreModifiersRight(); }
    bool IsPressed() const { return Mireo_Input_System::IsKeyPressed( m_iKey ) && AreModifiersRight(); }

private:
    bool AreModifiersRight() const
    {
        const int iDown = ( Mireo_Input_System::IsKeyDown( MireoKey_Shift ) ? SHIFT : 0 ) |
                          ( Mireo_Input_System::IsKeyDown( MireoKey_Control ) ? CONTROL : 0 );
        return ( ( iDown ^ m_iToPress ) & m_iToCheck ) == 0;
    }

    int m_iKey, m_iToPress, m_iToCheck;
};
