/*
 * Sums the steady winds of the boxes around a point. Volumes are in a static list while they
 * exist, and where no active one holds the point the result is zero.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_WindVolume.h"

#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

Tovak_ServerEntity_Event_WindVolume::Tovak_ServerEntity_Event_WindVolume( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event_Volume( bActive )
{
    m_usClassification = TovakEntityClass_WindVolume;
    s_xVolumeList.Add( this );
}

Tovak_ServerEntity_Event_WindVolume::~Tovak_ServerEntity_Event_WindVolume()
{
    s_xVolumeList.Remove( this );
}

void Tovak_ServerEntity_Event_WindVolume::VolumeFields( Mireo_RecordCursor& xRecord, uint32_t /*uVersion*/ )
{
    xRecord.Field( m_xDirection );
    // The limit is for one volume; the sum in GetWindAt has none.
    Tovak_CheckedField( xRecord, m_fStrength, 0.0f, Tovak_ServerEntity_Wind::MAX_STRENGTH );
}

Mireo_Vector_3 Tovak_ServerEntity_Event_WindVolume::GetWindAt( const Mireo_Vector_3& xPoint )
{
    Mireo_Vector_3 xWind = {};
    s_xVolumeList.ForEach( [&]( const auto& xVolume ) {
        // Normalising here leaves the speed to m_fStrength alone, whatever the length of the
        // recorded direction. Two equal draughts blowing against each other cancel out.
        if ( xVolume.IsInside( xPoint ) )
            xWind += xVolume.m_xDirection.Normalised() * xVolume.m_fStrength;
    } );
    return xWind;
}
