/*
 * Sets the crater's entity class and, when it is shown, sets off an impact explosion at its
 * position, using the material of its own shape.
 */
#include "Entity/Static/Tovak_ClientEntity_Crater.h"

#include "Entity/Tovak_EntityClass.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

Tovak_ClientEntity_Crater::Tovak_ClientEntity_Crater()
{
    m_usClassification = TovakEntityClass_Crater;
}

void Tovak_ClientEntity_Crater::OnShow()
{
    constexpr Mireo_Vector_3 DOWN = { 0.0f, 1.0f, 0.0f };
    Tovak_SpecialFX::CreateImpactExplosion( GetPosition(), DOWN,
                                            Tovak_Material_System::GetMaterialType( m_xShapeInstance.GetMaterialID() ) );
}
