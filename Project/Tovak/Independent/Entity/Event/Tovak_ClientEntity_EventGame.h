/*
 * Stores position, kind and flags of one objective, each with a time stamp of its own. Updates
 * come in through HandleMessage, which hands the sent time to the setters, and the getters read
 * what is kept.
 */
#pragma once

// What every machine knows of an objective. The first update makes it.

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Tovak_TimeStamped.h"
#include "Game/Tovak_Mission_Goal.h"

class Tovak_ClientEntity_EventGame : public Mireo_ClientEntity
{
public:
    // These share one stamp, so order and state are replaced together and never mix two updates.
    struct Flags
    {
        int32_t m_iOrder = 0;
        bool m_bVisible = false;
        bool m_bCompleted = false;
        bool m_bFailed = false;
    };

    Tovak_ClientEntity_EventGame();
    ~Tovak_ClientEntity_EventGame() override;
    static void Create( const Mireo_Message* pxMessage );

    // The constructor adds and the destructor removes, so no entry outlives its object.
    static inline Mireo_HashedList<Tovak_ClientEntity_EventGame, 1> s_xEventList;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    void SetPosition( const Mireo_Vector_3& xPosition, float fTime ) { m_xPosition.Set( xPosition, fTime ); }
    void SetValue( Tovak_Goal_Kind eKind, float fTime ) { m_xKind.Set( eKind, fTime ); }
    void SetFlags( const Flags& xFlags, float fTime ) { m_xFlags.Set( xFlags, fTime ); }

    const Mireo_Vector_3& GetPosition() const { return m_xPosition.Get(); }
    Tovak_Goal_Kind GetKind() const { return m_xKind.Get(); }
    const Flags& GetFlags() const { return m_xFlags.Get(); }

private:
    Tovak_TimeStamped<Mireo_Vector_3> m_xPosition;
    Tovak_TimeStamped<Tovak_Goal_Kind> m_xKind;
    Tovak_TimeStamped<Flags> m_xFlags;
};
