#pragma once

// The client half of a lamp: it owns a photon and perhaps a glow sprite, until the lamp is shot out. A `public virtual` base; the
// class that is built keeps it in the client process list.

#include "Core/Mireo_HashedList.h"
#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

class Mireo_Photon;
struct Mireo_GlowSprite;

class Mireo_ClientEntity_DestructibleLight : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    ~Mireo_ClientEntity_DestructibleLight() override;

    static Mireo_ClientEntity_DestructibleLight* Find( uint32_t uGuid ) { return s_xLightList.FindObject( uGuid ); }

    void Process() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override; // only its update

    const Mireo_Photon* GetPhoton() const { return m_pxPhoton; } // null while it gives no light

protected:
    Mireo_ClientEntity_DestructibleLight();

    static bool IsSoundLight( const Mireo_LampSettings& xLight ); // reports one that isn't
    static Mireo_Vector_3 ToPhotonColour( const Mireo_Vector_3& xColour, float fBrightness );

    void Shine( const Mireo_Message_DestructibleLight_Update& xState ); // makes or changes photon and glow

    Mireo_GlowSprite* GetGlowSprite() const; // null for none

    Mireo_Photon* m_pxPhoton = nullptr;

private:
    void UpdateGlow( const Mireo_Vector_3& xPosition, const Mireo_LampSettings& xLight );
    void ReleaseGlow();
    void GoOut();

    static inline Mireo_HashedList<Mireo_ClientEntity_DestructibleLight, 1> s_xLightList;

    int m_iGlowSprite = MIREO_INVALID_HANDLE;
};
