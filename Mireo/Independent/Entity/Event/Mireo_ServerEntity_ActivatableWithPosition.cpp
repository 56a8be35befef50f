#include "Entity/Event/Mireo_ServerEntity_ActivatableWithPosition.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t ACTIVATABLEWITHPOSITION_VERSION = 0;
}

void Mireo_ServerEntity_ActivatableWithPosition::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( ACTIVATABLEWITHPOSITION_VERSION );
    MIREO_ASSERT( uVersion <= ACTIVATABLEWITHPOSITION_VERSION,
                  "FATAL ERROR: unknown version number for Mireo_ServerEntity_ActivatableWithPosition" );
    xRecord.Field( m_xPosition, m_xOrientation );
}
