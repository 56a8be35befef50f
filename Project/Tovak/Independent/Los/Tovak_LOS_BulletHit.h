#pragma once

// One thing that a bullet has hit. It holds no pointer, so it may be kept after the query.

#include "Animation/Tovak_Attachment_Type.h"
#include "Core/Mireo_LOS_Data.h"

struct Tovak_LOS_BulletHit
{
    static constexpr float EMPTY_DISTANCE = -1.0f;
    static constexpr float MAX_MISS_DISTANCE = 1000.0f; // where a bullet ends that hits nothing
    static constexpr uint8_t NO_BONE = 255;

    Tovak_LOS_BulletHit& SetFromOutput( const Mireo_LOS_OutputData& xOutput );
    void SetAttachmentType( Tovak_Attachment_Type eType );
    void Invalidate() { m_fDistance = EMPTY_DISTANCE; }

    bool IsValid() const { return m_fDistance >= 0.0f; }
    float GetDistance() const { return m_fDistance; }
    int GetHitBoneID() const { return m_ucBone == NO_BONE ? -1 : m_ucBone; }
    Tovak_Attachment_Type GetAttachmentType() const;

    Mireo_Vector_3 m_xNormal = {};
    float m_fDistance = EMPTY_DISTANCE; // from the ray's start
    uint32_t m_uEntity = 0;             // 0: nothing; MIREO_GUID_UNREGISTERED: the level
    int16_t m_sMaterialID = 0;
    uint16_t m_usPolyFlags = 0;
    uint8_t m_ucBone = 0;
    uint8_t m_ucAttachmentType = TOVAK_MAX_ATTACHMENT_TYPE; // that stands for none
};
