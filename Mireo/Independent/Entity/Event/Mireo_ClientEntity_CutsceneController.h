#pragma once

// Plays the cutscene that its server half names: it updates and draws it. The first start makes it.

#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Mireo_Entity_Renderable.h"

class Mireo_Cutscene;

// MIREO_MSG_CUTSCENE_START
struct Mireo_Message_CutsceneStart
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_usCutscene, m_usWithLevel, m_fTime ); }

    uint16_t m_usCutscene = 0;  // in the order of loading
    uint16_t m_usWithLevel = 0; // 1: it starts by itself
    float m_fTime = 0.0f;       // after a load: where it was
};

class Mireo_ClientEntity_CutsceneController : public Mireo_Entity_Renderable
{
public:
    Mireo_ClientEntity_CutsceneController();
    ~Mireo_ClientEntity_CutsceneController() override; // stops it

    static bool IsHeld( const Mireo_Cutscene& xCutscene ); // one of them updates and draws it
    static void Forget( const Mireo_Cutscene& xCutscene ); // it is about to be deleted

    void Process() override;
    void Render() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

private:
    bool Start( uint16_t usCutscene, float fTime, bool bProfile );

    static inline Mireo_HashedList<Mireo_ClientEntity_CutsceneController, 1> s_xControllers;

    Mireo_Cutscene* m_pxCutscene = nullptr;
};
