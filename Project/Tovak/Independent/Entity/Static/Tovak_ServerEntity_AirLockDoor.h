#pragma once

// A static object that slides open by an offset, carries what stands on it, and is stopped by what stands in its way. Triggering
// it works its air lock; without one, it opens or closes the door. Its client half is a plain static object's.

#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

#include <optional>

class Tovak_ServerEntity_AirLockDoor : public Tovak_ServerEntity_StaticObject
{
public:
    explicit Tovak_ServerEntity_AirLockDoor( uint32_t uGuid );
    static Tovak_ServerEntity_AirLockDoor* FindByGuid( uint32_t uGuid );

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    void SendCreateMessage() override;

    void Process() override;
    void Update() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Open();
    void Close();

    bool IsShut() const { return m_eState == STATE_CLOSED; }
    bool IsOpen() const { return m_eState == STATE_OPEN; }

    Mireo_Vector_3 m_xOffset = {}; // from closed to open, in the world's axes
    float m_fTravelSeconds = 1.0f;
    uint32_t m_uAirLockGuid = MIREO_GUID_UNREGISTERED;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    // They stand in records.
    enum State : int32_t
    {
        STATE_CLOSED,
        STATE_OPENING,
        STATE_OPEN,
        STATE_CLOSING
    };

    bool IsMoving() const { return m_eState == STATE_OPENING || m_eState == STATE_CLOSING; }
    float GetOpenFraction() const;
    void Slide();

    State m_eState = STATE_CLOSED;
    float m_fFractionAsRead = 0.0f;
    std::optional<Mireo_Vector_3> m_xClosedPosition; // known from its first move on
};
