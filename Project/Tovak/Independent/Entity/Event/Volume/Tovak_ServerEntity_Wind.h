#pragma once

// The level's wind, which bends bullets; there is at most one. Every few seconds it chooses a new strength around its mean and a
// new direction near its own, and tells the client halves, which drift there. The engine's wind sources are another thing.

#include "Core/Mireo_Maths.h"
#include "Entity/Mireo_ServerEntity.h"

class Mireo_NetMsg;

// MIREO_MSG_CLIENTUPDATE
struct Tovak_Message_Wind
{
    static constexpr uint32_t GetNumFields() { return 1; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Mireo_Vector_3 m_xWind = {};
};

class Tovak_ServerEntity_Wind : public virtual Mireo_ServerEntity
{
public:
    static constexpr float MAX_STRENGTH = 100.0f;

    // At a strength of 1 a bullet drifts as far as it drops.
    struct Settings
    {
        float m_fMinimum = 0.0f;
        float m_fMean = 0.0f;
        float m_fMaximum = 0.0f;
        Mireo_Vector_3 m_xDirection = { 1.0f, 0.0f, 0.0f };
    };

    explicit Tovak_ServerEntity_Wind( uint32_t uGuid );
    ~Tovak_ServerEntity_Wind() override;
    static void Create( uint32_t uGuid, Mireo_RecordCursor xRecord ); // a second is reported, and not read

    // For a level that has no wind of its own: one that came from a record stays as it is.
    static void SetWind( float fMinimum, float fMean, float fMaximum, const Mireo_Vector_3& xDirection );

    void Process() override;
    void Update() override;

    Settings m_xSettings;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void ChooseGust();

    static inline Tovak_ServerEntity_Wind* s_pxInstance = nullptr;

    bool m_bFromRecord = false;
    Mireo_Vector_3 m_xGust = {};
    float m_fGustSecondsLeft = 0.0f;
};
