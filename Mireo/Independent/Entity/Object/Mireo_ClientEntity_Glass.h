#pragma once

// Draws a pane of glass, answers rays, and turns into shards. It learns of the pane from the level's record, or from the server
// half on its own machine.

#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"
#include "Entity/Object/Mireo_GlassRecords.h"
#include "Rendering/Mireo_SortedRender.h"

class Mireo_ClientEntity_Glass : public virtual Mireo_ClientEntity_PhysicalObject, private Mireo_SortedGlass
{
public:
    static constexpr uint32_t SOUND_KEY = Mireo_CalculateHashID( "Glass" ); // in the level's table of material sounds

    Mireo_ClientEntity_Glass();

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    void Render() override;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // only the glass's own four

    Mireo_Vector_3 GetCentre() const override { return m_xPane.GetPoint( 0.5f, 0.5f ); }

private:
    void SetPane( const Mireo_GlassPane& xPane );
    bool IsSeenByCurrentCamera();
    void Render( uint32_t uCameraMask ) override;
    void OnBreakMessage( const Mireo_Message& xMessage );
    void OnSmashMessage( const Mireo_Message& xMessage );
    void Shatter();

    Mireo_GlassPane m_xPane;
    int m_iTextureID = MIREO_TEXTURE_NONE;
    Mireo_AABB m_xBox = MIREO_EMPTY_AABB; // until it has a pane
    int m_iLastKnownModule = 0;
};
