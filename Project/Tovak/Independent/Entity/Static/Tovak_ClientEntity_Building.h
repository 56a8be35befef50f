#pragma once

// What is seen and hit of a building: each of its parts whole, as its remains, or not at all. A part that suffers throws
// fragments.

#include "Entity/Static/Tovak_BuildingParts.h"
#include "Entity/Static/Tovak_ClientEntity_StaticObject.h"

class Tovak_ClientEntity_Building : public Tovak_ClientEntity_StaticObject
{
public:
    Tovak_ClientEntity_Building();
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_Building )->Start( pxMessage ); }

    void Render() override;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;

    void SetDamageStates( const Tovak_BuildingStates& aucStates, float fTime );
    const Tovak_BuildingStates& GetDamageStates() const { return m_aucStates; }
    bool IsKeptWholeWhenKilled() const override { return true; }

protected:
    void OnStateMessage( const Mireo_Message& xMessage ) override;

private:
    void ShowPart( int iPart );

    // The object's own shape instance only gives its block a shape.
    std::array<std::optional<Mireo_ShapeInstance>, TOVAK_NUMBER_OF_BUILDING_PARTS> m_axParts;
    Tovak_BuildingStates m_aucStates = {};
    float m_fStatesTime = 0.0f;
};
