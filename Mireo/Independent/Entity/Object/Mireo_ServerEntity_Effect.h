#pragma once

// What the server halves of the level's explosions and particle generators share: a template, a place, and whether it plays.
// Triggering starts it and untriggering stops it. One whose template doesn't exist is reported, and never starts.

#include "Core/Mireo_Maths.h"
#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

struct Mireo_Message_Effect;

class Mireo_ServerEntity_Effect : public Mireo_ServerEntity_Activatable
{
public:
    void Process() override = 0; // abstract, so that it need not name a GUID

    bool ResetForMultiplayer() override;

    void OnDestruct() override { Destroy(); } // or its client half would burn on

    bool IsPlaying() const { return m_bPlaying; }

    uint32_t m_uTemplateID = 0;
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3; // it emits forwards
    Mireo_Vector_3 m_xPosition = {};

protected:
    enum Command
    {
        COMMAND_START,
        COMMAND_STOP,
        COMMAND_CREATE_ONLY
    };

    static constexpr uint32_t STATE_PLAYING = 0x1; // in records

    explicit Mireo_ServerEntity_Effect( bool bActive ) : Mireo_ServerEntity_Activatable( bActive ) {}

    Mireo_Message_Effect Describe( Command eCommand ) const;

    bool m_bPlaying = false;
};
