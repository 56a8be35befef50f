#include "SpecialFX/Tovak_Material_System.h"

#include "Rendering/Mireo_Material_System.h"

Tovak_Material_Type Tovak_Material_System::GetMaterialType( int iMaterialID )
{
    const Mireo_Material* const pxMaterial = Mireo_Material_System::GetMaterial( iMaterialID );
    return pxMaterial ? Tovak_Material_Type{ static_cast<uint8_t>( pxMaterial->m_uGameMaterial ) } : TOVAK_MATERIAL_DEFAULT;
}
