/*
 * Gives a place and a facing to whoever knows the GUID. Users call FindByGuid and then ask the
 * marker; as the direction is virtual, they need not know which kind they got.
 */
#pragma once

// A named place for transports, goals and directors. Both kinds are in one list; the plain one always faces +z.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Mireo_ServerEntity_ActivatableWithPosition.h"

class Tovak_ServerEntity_PositionMarker : public Mireo_ServerEntity_ActivatableWithPosition
{
public:
    explicit Tovak_ServerEntity_PositionMarker( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_PositionMarker() override;

    // Doesn't ask whether the marker is active.
    static Tovak_ServerEntity_PositionMarker* FindByGuid( uint32_t uGuid ) { return s_xMarkerList.FindObject( uGuid ); }

    const Mireo_Vector_3& GetPosition() const { return m_xPosition; }
    virtual Mireo_Vector_3 GetDirection() const { return MIREO_IDENTITY_3X3.GetColumn( 2 ); }

private:
    static inline Mireo_HashedList<Tovak_ServerEntity_PositionMarker> s_xMarkerList;
};

class Tovak_ServerEntity_PositionOrientationMarker : public Tovak_ServerEntity_PositionMarker
{
public:
    explicit Tovak_ServerEntity_PositionOrientationMarker( uint32_t uGuid, bool bActive = true );

    // The same column that the plain kind takes from the identity matrix, so an oriented marker
    // that isn't turned faces as a plain one does.
    Mireo_Vector_3 GetDirection() const override { return m_xOrientation.GetColumn( 2 ); }
};
