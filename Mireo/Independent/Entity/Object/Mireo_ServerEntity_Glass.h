#pragma once

// The server half of a pane of glass: a thin static body that is gone once it breaks. Its record is the pane and nothing else.

#include "Dynamics/Mireo_Collision_Object.h"
#include "Entity/Object/Mireo_GlassRecords.h"
#include "Entity/Object/Mireo_ServerEntity_StaticObject.h"

class Mireo_ServerEntity_Glass : public virtual Mireo_ServerEntity_StaticObject
{
public:
    explicit Mireo_ServerEntity_Glass( uint32_t uGuid );
    ~Mireo_ServerEntity_Glass() override;

    static inline Mireo_HashedList<Mireo_ServerEntity_Glass> s_xGlassList;

    void Process() override; // its body follows the pane
    void Update() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // only a break
    void Kill() override;

    void Break( float fStrength, float fSide ); // from its middle; see Mireo_Message_Glass_Break
    void Crack( const Mireo_Vector_3& xPoint ) const;
    void Smash( const Mireo_Vector_3& xPoint, float fSpeed, const Mireo_Vector_3& xDirection );

    Mireo_GlassPane m_xPane;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void FitBody();
    void Shatter( Mireo_Message* pxMessage );

    Mireo_Collision_Panel m_xPanel{ 1.0f, 1.0f };
    bool m_bSentCreate = false;
};
