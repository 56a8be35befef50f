#pragma once

// A placed object that sends one of the level's blocks each time it is used; a two-state switch sends one as it goes on and
// another as it goes off. Triggering uses it, activating enables it. Like the other kinds it does only its own share of the
// record.

#include "Entity/Object/Mireo_ServerEntity_StaticObject.h"

class Mireo_ServerEntity_Switch : public virtual Mireo_ServerEntity_StaticObject
{
public:
    // Stored in records, and sent.
    enum SwitchFlags : uint32_t
    {
        SWITCH_ENABLED = 0x1,
        SWITCH_USED_WHILE_DISABLED = Mireo_Message_Switch_Update::FLAG_USED_WHILE_DISABLED, // until the next update
        SWITCH_TWO_STATE = 0x4,
        SWITCH_ON = 0x8
    };

    explicit Mireo_ServerEntity_Switch( uint32_t uGuid = MIREO_GUID_UNREGISTERED );

    virtual void SendCreateMessage();
    static void RegisterUpdateMessage( uint16_t usMsgID, uint16_t usEntityClassification );

    void Process() override;
    void Update() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Use();

    virtual bool IsEnabled() const { return m_uSwitchFlags & SWITCH_ENABLED; }

    int32_t m_iUseSoundID = 0;
    int32_t m_iLockedSoundID = 0;
    uint16_t m_usFirstBlock = MIREO_STATICMESSAGE_EMPTYBLOCK;
    uint16_t m_usSecondBlock = MIREO_STATICMESSAGE_EMPTYBLOCK; // as a two-state switch goes off
    uint32_t m_uSwitchFlags = SWITCH_ENABLED;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    static constexpr float LONG_AGO_SECONDS = 100.0f;

    void SwitchTo( bool bOn );
    Mireo_Message_Switch_Update FillSwitchUpdate() const { return { FillClientUpdate(), m_fTimeSinceUse, m_uSwitchFlags }; }

    float m_fTimeSinceUse = LONG_AGO_SECONDS;
};
