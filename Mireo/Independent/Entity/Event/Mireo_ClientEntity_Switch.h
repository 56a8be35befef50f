#pragma once

// The client half of a switch. It sounds when the switch is used, and when somebody tries it while it is disabled.

#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

class Mireo_ClientEntity_Switch : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    Mireo_ClientEntity_Switch() { m_usClassification = MireoEntityClass_SwitchObject; }

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // only its create message and its updates

private:
    void OnCreateMessage( const Mireo_Message& xMessage );
    void OnUpdateMessage( const Mireo_Message& xMessage );
    void PlaySound( int iSoundID ) const;

    int m_iUseSoundID = 0; // 0: none
    int m_iLockedSoundID = 0;
    float m_fTimeSinceUse = 100.0f; // seconds, as last reported
};
