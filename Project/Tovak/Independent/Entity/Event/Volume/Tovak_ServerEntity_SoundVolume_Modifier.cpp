/*
 * Puts its own range scales into Tovak_Sound while it is active, and sets them back to 1
 * afterwards. The scales there are shared, so s_pxInForce remembers who applied his last: a later
 * modifier takes over from an earlier one, whose Restore then does nothing.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_SoundVolume_Modifier.h"

#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

namespace
{
void ApplyRangeScales( const Tovak_ServerEntity_SoundVolume_Modifier::ScalesByClass& axScales )
{
    for ( int iClass = 0; iClass < TOVAK_NUM_SOUND_RANGE_CLASSES; ++iClass )
        Tovak_Sound::SetRangeScales( iClass, axScales[iClass].m_fInner, axScales[iClass].m_fOuter );
}
}

Tovak_ServerEntity_SoundVolume_Modifier::Tovak_ServerEntity_SoundVolume_Modifier( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_SoundVolumeModifier;
}

Tovak_ServerEntity_SoundVolume_Modifier::~Tovak_ServerEntity_SoundVolume_Modifier()
{
    // Otherwise s_pxInForce could point to a deleted entity, and its scales would outlive it.
    Restore();
}

void Tovak_ServerEntity_SoundVolume_Modifier::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    for ( Scales& xScales : m_axScales )
    {
        Tovak_NonNegativeField( xRecord, xScales.m_fInner );
        Tovak_NonNegativeField( xRecord, xScales.m_fOuter );
    }
}

bool Tovak_ServerEntity_SoundVolume_Modifier::ResetForMultiplayer()
{
    Restore();
    return Tovak_ServerEntity_Event::ResetForMultiplayer();
}

void Tovak_ServerEntity_SoundVolume_Modifier::Update()
{
    if ( !m_bActive )
        return;

    s_pxInForce = this;
    ApplyRangeScales( m_axScales );
}

void Tovak_ServerEntity_SoundVolume_Modifier::Deactivate()
{
    Restore();
    Tovak_ServerEntity_Event::Deactivate();
}

void Tovak_ServerEntity_SoundVolume_Modifier::Restore() const
{
    if ( s_pxInForce != this )
        return;

    s_pxInForce = nullptr;
    // The empty braces build an array of default Scales, so every class goes back to 1 for both
    // ranges.
    ApplyRangeScales( {} );
}
