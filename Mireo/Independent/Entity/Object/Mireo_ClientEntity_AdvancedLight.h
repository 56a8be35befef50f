#pragma once

// The client half of a lamp that flickers, cycles its colour and its range, and follows another client half. Its create message
// says how. A `public virtual` base; the class that is built keeps it in the client process list.

#include "Entity/Object/Mireo_ClientEntity_DestructibleLight.h"
#include "Entity/Object/Mireo_LightRecords.h"

class Mireo_ClientEntity_AdvancedLight : public virtual Mireo_ClientEntity_DestructibleLight
{
public:
    ~Mireo_ClientEntity_AdvancedLight() override;

    static Mireo_ClientEntity_AdvancedLight* Find( uint32_t uGuid ) { return s_xAdvancedLightList.FindObject( uGuid ); }

    void Process() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override; // only its create message and its update

    // For cutscenes.
    void SetOn( bool bOn );
    void SetLit( bool bLit );
    void SetPlacement( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );
    bool m_bIgnoresServer = false; // while one holds it: updates neither place nor switch it

protected:
    Mireo_ClientEntity_AdvancedLight();

private:
    class Cycle
    {
    public:
        // While it fades: how far it is from its start, 0, to its end, 1.
        std::optional<float> Advance( const Mireo_LightCycleTimes& xTimes, bool bRepeats );
        bool IsIdle() const { return m_eState == IDLE; }

    private:
        enum State
        {
            IDLE,
            AT_START,
            FADING_DOWN,
            AT_END,
            FADING_UP
        };

        void MoveOn( const Mireo_LightCycleTimes& xTimes, bool bRepeats );
        void Enter( State eState, float fMinSeconds, float fMaxSeconds );

        State m_eState = IDLE;
        float m_fTimer = 0.0f;
        float m_fDuration = 0.0f;
    };

    void OnCreateMessage( const Mireo_Message& xMessage );
    void OnUpdateMessage( const Mireo_Message& xMessage );
    void Flicker();
    void RunCycles();
    void Follow();

    static inline Mireo_HashedList<Mireo_ClientEntity_AdvancedLight, 1> s_xAdvancedLightList;

    Mireo_AdvancedLightSettings m_xSettings; // its colours are the photon's
    bool m_bOn = true;
    float m_fFlickerTimer = 0.0f;
    float m_fFlickerPeriod = MIREO_LIGHT_NEVER;
    Cycle m_xColourCycle;
    Cycle m_xRangeCycle;
};
