/*
 * Declares an abstract wind source and three kinds that differ in the record they hold. The base
 * class takes the messages and keeps the list of sources; a kind supplies ApplyUpdate to store its
 * record and GetWind to work out the wind at a point from it. Callers ask for the total of the
 * list, or for the directional wind alone.
 */
#pragma once

// The client halves of the engine's wind: each holds what its server half has last sent. The effects ask them.

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Object/Mireo_WindRecords.h"

class Mireo_ClientEntity_WindSource : public Mireo_ClientEntity
{
public:
    ~Mireo_ClientEntity_WindSource() override;
    static void Create( const Mireo_Message* pxMessage ); // of the kind that the update names

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    static Mireo_Vector_3 GetTotalWind( const Mireo_Vector_3& xPoint );
    // Runs once per source for each call of GetTotalWind, so its cost grows with the number of
    // sources.
    virtual Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const = 0;

protected:
    explicit Mireo_ClientEntity_WindSource( uint16_t usClassification );

    // Called from HandleMessage for a client update alone, so an override needn't check the
    // message ID.
    virtual void ApplyUpdate( const Mireo_Message& xMessage ) = 0;

private:
    // Holds plain pointers to the sources; the constructor and destructor of this class keep it in
    // step with their lifetimes.
    static inline Mireo_HashedList<Mireo_ClientEntity_WindSource, 1> s_xSourceList;
};

class Mireo_ClientEntity_DirectionalWindSource : public Mireo_ClientEntity_WindSource
{
public:
    Mireo_ClientEntity_DirectionalWindSource() : Mireo_ClientEntity_WindSource( MireoEntityClass_DirectionalWindSource ) {}
    ~Mireo_ClientEntity_DirectionalWindSource() override;

    static Mireo_Vector_3 GetDirectionalWind(); // that of the one that was last told something
    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const override { return m_xRecord.GetWind( xPoint ); }

private:
    void ApplyUpdate( const Mireo_Message& xMessage ) override;

    // Set by ApplyUpdate and cleared by the destructor of the source that it points to, so it
    // never outlives that source.
    static inline const Mireo_ClientEntity_DirectionalWindSource* s_pxLevelsSource = nullptr;

    Mireo_Message_DirectionalWind m_xRecord;
};

// Unlike the plain directional source, a volume counts in GetTotalWind but never becomes the
// answer of GetDirectionalWind.
class Mireo_ClientEntity_DirectionalWindVolume : public Mireo_ClientEntity_WindSource
{
public:
    Mireo_ClientEntity_DirectionalWindVolume() : Mireo_ClientEntity_WindSource( MireoEntityClass_DirectionalWindVolume ) {}

    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const override { return m_xRecord.GetWind( xPoint ); }

private:
    void ApplyUpdate( const Mireo_Message& xMessage ) override;

    Mireo_Message_WindVolume m_xRecord;
};

class Mireo_ClientEntity_PointWindSource : public Mireo_ClientEntity_WindSource
{
public:
    Mireo_ClientEntity_PointWindSource() : Mireo_ClientEntity_WindSource( MireoEntityClass_PointWindSource ) {}

    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const override { return m_xRecord.GetWind( xPoint ); }

private:
    void ApplyUpdate( const Mireo_Message& xMessage ) override;

    Mireo_Message_PointWind m_xRecord;
};
