#pragma once

// A time line. Activating starts it from the beginning; it sends each of its blocks at its time, and after the last it sends its
// on-triggered block and switches itself off.

#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Tovak_ServerEntity_TimeObject : public Mireo_ServerEntity_Trigger
{
public:
    struct Step
    {
        void Fields( Mireo_RecordCursor& xRecord );

        float m_fTime = 0.0f; // seconds from the start
        uint16_t m_usBlockID = MIREO_STATICMESSAGE_EMPTYBLOCK;
        bool m_bSent = false;
    };

    explicit Tovak_ServerEntity_TimeObject( uint32_t uGuid, bool bActive = false );

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // a reset starts it afresh

    std::vector<Step> m_axSteps; // those that fall due in one frame go in this order

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void OnActivated() override;
    bool IsTriggered() override;

private:
    float m_fElapsed = 0.0f;
};
