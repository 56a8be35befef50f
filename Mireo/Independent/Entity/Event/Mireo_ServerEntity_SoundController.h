#pragma once

// Lets a level's messages switch a phonon. This half only passes them on to the client half, which is made from the same record.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

class Mireo_ServerEntity_SoundController : public Mireo_ServerEntity_Activatable
{
public:
    explicit Mireo_ServerEntity_SoundController( uint32_t uGuid, uint32_t uPhononID = MIREO_GUID_UNREGISTERED,
                                                 bool bActive = false );
    ~Mireo_ServerEntity_SoundController() override;

    static Mireo_ServerEntity_SoundController* FindByPhonon( uint32_t uPhononID );
    static void PhononFields( Mireo_RecordCursor& xRecord, uint32_t& uPhononID ); // what follows the activatable's part

    bool ResetForMultiplayer() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // a trigger also switches it on
    void Activate() override;
    void Deactivate() override;
    void OnTriggered() override;
    void RepeatToClients() override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void Relay( uint16_t usMsgID );

    static inline Mireo_HashedList<Mireo_ServerEntity_SoundController, 1> s_xSoundControllerList;

    uint32_t m_uPhononID;
    bool m_bSwitched = false;
};
