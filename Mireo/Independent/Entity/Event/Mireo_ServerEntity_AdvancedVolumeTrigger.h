#pragma once

// A space made of turned boxes: triggered when it becomes occupied, untriggered when it is left. What occupies it is for a
// derived class to say; by itself it never fires, and no record makes one.

#include "Core/Mireo_Maths.h"
#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Mireo_ServerEntity_AdvancedVolumeTrigger : public Mireo_ServerEntity_Trigger
{
public:
    struct Volume
    {
        Mireo_AABB m_xBox = MIREO_EMPTY_AABB;
        Mireo_Quat m_xRotation = MIREO_IDENTITY_QUAT; // about the centre of the box

        bool ContainsPoint( const Mireo_Vector_3& xPoint ) const;
        void Fields( Mireo_RecordCursor& xRecord );
    };

    explicit Mireo_ServerEntity_AdvancedVolumeTrigger( uint32_t uGuid, bool bActive = false, std::vector<Volume> axVolumes = {} );

    bool ContainsPoint( const Mireo_Vector_3& xPoint ) const;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool IsTriggered() override;
    bool IsUntriggered() override;

    virtual bool IsOccupied() { return false; }

    // For derived classes; here they are only kept and saved.
    uint32_t m_uSetting = 0;
    uint32_t m_uSubjectGuid = MIREO_GUID_UNREGISTERED;

private:
    uint32_t m_uStateFlags = 0;
    std::vector<Volume> m_axVolumes;
};
