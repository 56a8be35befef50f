#pragma once

// Passes a trigger on to all of its outputs that are enabled, or to one of them by chance. Messages enable and disable outputs.

#include "Entity/Event/Mireo_ServerEntity_Activatable.h"
#include "Entity/Mireo_StaticMessage_System.h"

class Mireo_ServerEntity_SplitterBlock : public Mireo_ServerEntity_Activatable
{
public:
    // Bits, as records hold them.
    static constexpr uint32_t MODE_RANDOM = 0x1;
    static constexpr uint32_t MODE_ONE_SHOT = 0x2; // an output that has been used is disabled
    static constexpr uint16_t OUTPUT_ENABLED = 0x1;

    struct Output
    {
        uint16_t m_usBlockID = MIREO_STATICMESSAGE_EMPTYBLOCK;
        uint16_t m_usFlags = OUTPUT_ENABLED;
        uint32_t m_uWeight = 1; // its share of the chances

        bool IsEnabled() const { return ( m_usFlags & OUTPUT_ENABLED ) != 0; }
        void SetEnabled( bool bEnabled );
        void Fields( Mireo_RecordCursor& xRecord );
    };

    explicit Mireo_ServerEntity_SplitterBlock( uint32_t uGuid, bool bActive = false, uint32_t uMode = 0,
                                               std::vector<Output> axOutputs = {} );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void OnTriggered() override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    Output* DrawOutput();
    void Fire( Output& xOutput );

    uint32_t m_uMode;
    std::vector<Output> m_axOutputs;
};
