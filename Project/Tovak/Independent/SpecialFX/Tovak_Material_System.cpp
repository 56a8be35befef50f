#include "SpecialFX/Tovak_Material_System.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Material_System.h"

Tovak_Material_Type Tovak_Material_System::GetMaterialType( int iMaterialID )
{
    const Mireo_Material* const pxMaterial = Mireo_Material_System::GetMaterial( iMaterialID );
    return pxMaterial ? Tovak_Material_Type{ static_cast<uint8_t>( pxMaterial->m_uGameMaterial ) } : TOVAK_MATERIAL_DEFAULT;
}

void Tovak_Material_System::GetMaterialSound( Tovak_Material_Type, int&, int& )
{
    MIREO_PENDING( "choose the sound of an impact" );
}

void Tovak_Material_System::GetRicochetSound( Tovak_Material_Type, int&, int& )
{
    MIREO_PENDING( "choose the sound of a ricochet" );
}

void Tovak_Material_System::GetFootstepSound( Tovak_Material_Type, bool, bool, int&, int& )
{
    MIREO_PENDING( "choose the sound of a step" );
}
