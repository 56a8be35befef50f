#pragma once

// The server half of something that a player can collect. A `public virtual` base. The game's class finds the collector; this one
// plays the collect animation, and then goes or comes back.

#include "Entity/Object/Mireo_ServerEntity_StaticObject.h"

class Mireo_ServerEntity_PickupObject : public virtual Mireo_ServerEntity_StaticObject
{
public:
    enum State
    {
        STATE_GONE,
        STATE_AVAILABLE,
        STATE_COLLECTED_TO_GO, // while the collect animation plays
        STATE_COLLECTED_TO_COME_BACK
    };

    // Without an animation it shows the shape.
    virtual void Setup( uint32_t uItem, uint32_t uShapeID, uint32_t uSkinID, uint32_t uAnimID, uint32_t uAnimWord,
                        uint32_t uCollectAnimID, uint32_t uCollectAnimWord );

    void Process() override;
    void Update() override;
    static void RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification );

    virtual bool Collect( const Mireo_Entity* pxCollector, bool bRemove ); // takes null; always true

    uint32_t GetItem() const { return m_uItem; }
    State GetState() const { return m_eState; }

protected:
    Mireo_ServerEntity_PickupObject();

    void Fields( Mireo_RecordCursor& xRecord ) override; // without the static object's part

    virtual void UpdateAvailable() = 0; // every frame while it can be collected

    uint32_t m_uItem = 0; // the game gives it its meaning

private:
    void Remove();

    uint32_t m_uCollectAnimID = MIREO_HASH_ID_UNSET;
    uint32_t m_uCollectAnimWord = 0;
    uint32_t m_uIdleAnimID = MIREO_HASH_ID_UNSET; // what it played before it was collected
    State m_eState = STATE_AVAILABLE;
    float m_fTimer = 0.0f; // seconds left of the collect animation
};
