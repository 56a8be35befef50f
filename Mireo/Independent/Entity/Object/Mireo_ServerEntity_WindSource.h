#pragma once

// The server halves of the engine's wind, which moves smoke, rain and particles. Each blows while it is active, and tells its
// client half in every pass. Strengths are miles an hour.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Mireo_ServerEntity_Activatable.h"
#include "Entity/Object/Mireo_WindRecords.h"

class Mireo_ServerEntity_WindSource : public Mireo_ServerEntity_Activatable
{
public:
    static constexpr float MAX_STRENGTH = 200.0f; // a record's are cut to it

    ~Mireo_ServerEntity_WindSource() override;

    void OnDestruct() override;

    static Mireo_Vector_3 GetTotalWind( const Mireo_Vector_3& xPoint );
    virtual Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const = 0;

    float m_fStrength = 0.0f;
    Mireo_Vector_3 m_xPosition = {};

protected:
    Mireo_ServerEntity_WindSource( bool bActive, float fStrength );

    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    static inline Mireo_HashedList<Mireo_ServerEntity_WindSource, 1> s_xSourceList;
};

// It blows everywhere, in gusts around the middle of its two strengths.
class Mireo_ServerEntity_DirectionalWindSource : public Mireo_ServerEntity_WindSource
{
public:
    explicit Mireo_ServerEntity_DirectionalWindSource( uint32_t uGuid, bool bActive = true, float fStrength = 0.0f );
    ~Mireo_ServerEntity_DirectionalWindSource() override;

    void Process() override;
    void Update() override;

    static Mireo_Vector_3 GetDirectionalWind(); // that of the one that has last blown
    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const override { return GetRecord().GetWind( xPoint ); }

    Mireo_Vector_3 m_xDirection = { 1.0f, 0.0f, 0.0f };
    float m_fMinStrength;
    float m_fMaxStrength;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    Mireo_Message_DirectionalWind GetRecord() const { return { m_fStrength, m_bActive, m_xPosition, m_xDirection }; }

private:
    static inline const Mireo_ServerEntity_DirectionalWindSource* s_pxLevelsSource = nullptr;

    uint32_t m_uSpareWord = 0; // these two are only kept
    float m_fGustiness = 0.0f;
    float m_fGustPhase = -6.0f;
};

// It blows steadily, inside its box.
class Mireo_ServerEntity_DirectionalWindVolume : public Mireo_ServerEntity_DirectionalWindSource
{
public:
    explicit Mireo_ServerEntity_DirectionalWindVolume( uint32_t uGuid, bool bActive = true, float fStrength = 0.0f );

    void Process() override { m_fStrength = ( m_fMinStrength + m_fMaxStrength ) / 2; }
    void Update() override;

    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const override;

    Mireo_AABB m_xBox = {};

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};

// It blows away from its position. No record makes one, so it is not saved.
class Mireo_ServerEntity_PointWindSource : public Mireo_ServerEntity_WindSource
{
public:
    explicit Mireo_ServerEntity_PointWindSource( uint32_t uGuid, bool bActive = true, float fStrength = 0.0f );

    uint32_t GetChunkSize() override { return 0; }
    void Update() override;

    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const override { return GetRecord().GetWind( xPoint ); }

    float m_fRadius = 0.0f;

private:
    Mireo_Message_PointWind GetRecord() const { return { m_fStrength, m_bActive, m_xPosition, m_fRadius }; }
};
