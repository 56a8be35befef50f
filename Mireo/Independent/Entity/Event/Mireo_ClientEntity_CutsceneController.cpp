#include "Entity/Event/Mireo_ClientEntity_CutsceneController.h"

#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Message.h"

Mireo_ClientEntity_CutsceneController::Mireo_ClientEntity_CutsceneController()
{
    m_usClassification = MireoEntityClass_CutsceneController;
    SetPositionAndOrientation( {}, MIREO_IDENTITY_3X3 );
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
    s_xControllers.Add( this );
}

Mireo_ClientEntity_CutsceneController::~Mireo_ClientEntity_CutsceneController()
{
    if ( m_pxCutscene )
        m_pxCutscene->Stop();
    s_xControllers.Remove( this );
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
}

bool Mireo_ClientEntity_CutsceneController::IsHeld( const Mireo_Cutscene& xCutscene )
{
    return s_xControllers.FindIf( [&]( const auto& xController ) { return xController.m_pxCutscene == &xCutscene; } );
}

void Mireo_ClientEntity_CutsceneController::Forget( const Mireo_Cutscene& xCutscene )
{
    s_xControllers.ForEach( [&]( auto& xController ) {
        if ( xController.m_pxCutscene == &xCutscene )
            xController.m_pxCutscene = nullptr;
    } );
}

void Mireo_ClientEntity_CutsceneController::Process()
{
    if ( m_pxCutscene && m_pxCutscene->IsPlaying() )
        m_pxCutscene->Update();
}

void Mireo_ClientEntity_CutsceneController::Render()
{
    if ( m_pxCutscene )
        m_pxCutscene->Render();
}

bool Mireo_ClientEntity_CutsceneController::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_CUTSCENE_START_PROFILING: {
        uint16_t usCutscene = 0;
        return pxMessage->Read( usCutscene ) && Start( usCutscene, 0.0f, true );
    }
    case MIREO_MSG_CUTSCENE_START: {
        Mireo_Message_CutsceneStart xStart;
        return pxMessage->Read( xStart ) && Start( xStart.m_usCutscene, xStart.m_fTime, false );
    }
    case MIREO_MSG_DEACTIVATE:
        if ( m_pxCutscene )
            m_pxCutscene->Stop();
        return true;
    default: return Mireo_Entity_Renderable::HandleMessage( pxMessage );
    }
}

bool Mireo_ClientEntity_CutsceneController::Start( uint16_t usCutscene, float fTime, bool bProfile )
{
    Mireo_Cutscene* const pxCutscene = Mireo_Cutscene_System::GetCutscene( usCutscene );
    if ( !pxCutscene )
    {
        MarkForDeletion();
        return false;
    }

    if ( pxCutscene == m_pxCutscene && pxCutscene->IsPlaying() ) // repeated for another machine
        return true;

    // Two would play it twice as fast. The menus start their scene themselves; that one is taken over as it is.
    if ( pxCutscene->IsPlaying() && !MIREO_VERIFY( !IsHeld( *pxCutscene ), "cutscene already playing when activated" ) )
        return true;
    m_pxCutscene = pxCutscene;
    if ( m_pxCutscene->IsPlaying() )
        return true;
    m_pxCutscene->Start();
    m_pxCutscene->SetProfiling( bProfile );
    if ( fTime > 0.0f )
        m_pxCutscene->Resume( fTime );
    return true;
}
