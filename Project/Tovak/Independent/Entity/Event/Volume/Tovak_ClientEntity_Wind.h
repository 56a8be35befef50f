#pragma once

// The level's wind as this machine feels it. It drifts towards the gust that the server has last chosen.

#include "Core/Mireo_Maths.h"
#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Tovak_TimeStamped.h"

class Tovak_ClientEntity_Wind : public Mireo_ClientEntity
{
public:
    Tovak_ClientEntity_Wind();
    ~Tovak_ClientEntity_Wind() override;
    static void Create( const Mireo_Message* pxMessage );

    void Process() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    static Mireo_Vector_3 GetWindVector() { return s_pxInstance ? s_pxInstance->m_xWind : Mireo_Vector_3{}; }
    static Mireo_Vector_3 GetLocalWind( const Mireo_Vector_3& xPosition ); // on the host with the wind volumes there

private:
    static inline Tovak_ClientEntity_Wind* s_pxInstance = nullptr;

    Tovak_TimeStamped<Mireo_Vector_3> m_xGust;
    Mireo_Vector_3 m_xWind = {};
};
