#pragma once

// What is seen of a tripwire: the grenade, the wire as a beam, and the stake once nobody carries it.

#include "Entity/Static/Tovak_ClientEntity_StaticObject.h"

#include <optional>

struct Tovak_Message_Tripwire;

class Tovak_ClientEntity_Tripwire : public Tovak_ClientEntity_StaticObject
{
public:
    Tovak_ClientEntity_Tripwire();
    ~Tovak_ClientEntity_Tripwire() override;
    static void Create( const Mireo_Message* pxMessage );

    void Render() override;

    int GetExtentsIndex() const override { return TOVAK_BOX_PICKUP; }
    uint32_t GetCarrierGuid() const { return m_uCarrierGuid; }

protected:
    void OnStateMessage( const Mireo_Message& xMessage ) override;
    void OnHide() override { RemoveWire(); }

private:
    void ApplyWire( const Tovak_Message_Tripwire& xUpdate, float fTime );
    void OnSetOff();
    void ShowWire();
    void RemoveWire();

    Mireo_ShapeInstance m_xStake;
    Mireo_Vector_3 m_xStakeEnd = {};
    Mireo_Vector_3 m_xGrenadeEnd = {};
    uint32_t m_uCarrierGuid = MIREO_GUID_UNREGISTERED;
    float m_fWireTime = 0.0f;
    bool m_bSetOff = false;

    std::optional<uint32_t> m_uBeamID; // it doesn't decay, so it stays ours
};
