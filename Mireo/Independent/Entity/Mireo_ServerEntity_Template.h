#pragma once

// Turns keyed events into the level's blocks. MIREO_MSG_TEMPLATE_INPUT and _OUTPUT begin with a key; the first entry with that
// key in the table of the same name says which block to send.

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_ServerEntity.h"

class Mireo_ServerEntity_Template : public virtual Mireo_ServerEntity
{
public:
    struct Entry
    {
        void Fields( Mireo_RecordCursor& xRecord );

        uint32_t m_uKey = 0;
        uint32_t m_uBlockID = 0;
    };

    explicit Mireo_ServerEntity_Template( uint32_t uGuid );
    ~Mireo_ServerEntity_Template() override;

    static inline Mireo_HashedList<Mireo_ServerEntity_Template> s_xTemplateList;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    std::vector<Entry> m_axInputs;
    std::vector<Entry> m_axOutputs;
    bool m_bFlag = false; // only kept

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void SendBlockOfKey( const std::vector<Entry>& axTable, const Mireo_Message& xMessage ) const;
};
