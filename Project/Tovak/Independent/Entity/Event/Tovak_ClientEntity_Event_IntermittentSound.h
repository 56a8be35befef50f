#pragma once

// Plays what an intermittent or a masking sound sends; its first update makes it. A plain sound keeps its own ranges, a masking
// one carries far, and a loud one is heard everywhere.

#include "Core/Mireo_Maths.h"
#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Tovak_TimeStamped.h"

class Tovak_ClientEntity_Event_IntermittentSound : public Mireo_ClientEntity
{
public:
    static void Create( const Mireo_Message* pxMessage );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    bool IsMasking() const;
    bool IsLoud() const { return m_bLoud; }

private:
    void Play( int iSoundID, float fVolume ) const;

    Tovak_TimeStamped<Mireo_Vector_3> m_xPosition;
    bool m_bLoud = false;
};
