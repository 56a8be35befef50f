#pragma once

// What the server half of any of the game's physical objects tells its client halves.

#include "Entity/Object/Mireo_PhysicalObjectRecords.h"

class Mireo_NetMsg;
class Tovak_ClientEntity_PhysicalObject;
class Tovak_ServerEntity_PhysicalObject;

// MIREO_MSG_CLIENTUPDATE and TOVAK_MSG_CLIENTCREATE. The record of a derived class has this one as its first member.
struct Tovak_Message_PhysicalObject
{
    static Tovak_Message_PhysicalObject Pack( const Tovak_ServerEntity_PhysicalObject& xObject );
    void Apply( Tovak_ClientEntity_PhysicalObject& xObject, float fTime ) const;

    static constexpr uint32_t GetNumFields() { return Mireo_Message_PhysicalObject_Update::NUM_FIELDS + 1; }
    static void RegisterFields( Mireo_NetMsg& xType ); // a longer record registers its own after these

    Mireo_Message_PhysicalObject_Update m_xObject;
    uint8_t m_ucState = 0; // inactive, director busy, wounded; then two bits of team
    uint8_t m_aucUnused[3] = {};
};
static_assert( sizeof( Tovak_Message_PhysicalObject ) == 56 );

// TOVAK_MSG_TELEPORT
struct Tovak_Message_Teleport
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_xPosition, m_xDirection ); }

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = {};
};

// TOVAK_MSG_SPEECH
struct Tovak_Message_Speech
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_iSoundID, m_fVolume ); }

    int32_t m_iSoundID = 0;
    float m_fVolume = 0.0f;
};

// TOVAK_MSG_PLAY_SOUND
struct Tovak_Message_PlaySound
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_iSoundID, m_fVolume, m_fInner, m_fOuter, m_iRangeClass ); }

    int32_t m_iSoundID = 0;
    float m_fVolume = 0.0f;
    float m_fInner = 0.0f; // metres; -1: the sound's own
    float m_fOuter = 0.0f;
    int32_t m_iRangeClass = 0;
};
