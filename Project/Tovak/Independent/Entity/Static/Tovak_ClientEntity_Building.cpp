#include "Entity/Static/Tovak_ClientEntity_Building.h"

#include "Entity/Static/Tovak_Message_Building.h"
#include "Entity/Tovak_EntityClass.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"

namespace
{
constexpr float BUILDING_FRAGMENT_SPEED = 6.0f; // metres a second
constexpr float BUILDING_HEALTH = 100.0f;       // no message tells it, and rays pass through what has none

// 0 for nothing to be seen.
uint32_t GetPartShape( int iPart, uint8_t ucState )
{
    const Mireo_Shape* const pxWhole = Mireo_Shape_System::GetShape( Mireo_CalculateHashID( g_aszTovakBuildingShapes[iPart] ) );
    if ( !pxWhole || ucState >= TOVAK_BUILDING_PART_GONE )
        return MIREO_HASH_ID_UNSET;

    const bool bRemains = ucState == TOVAK_BUILDING_PART_DAMAGED && pxWhole->GetFragmentKey() != 0;
    const uint32_t uRemains = bRemains ? Mireo_Fragment_System::GetRemainsPieceID( pxWhole->GetFragmentKey() ) : 0;
    return uRemains != MIREO_HASH_ID_UNSET ? uRemains : pxWhole->GetHashID();
}
}

Tovak_ClientEntity_Building::Tovak_ClientEntity_Building()
{
    m_usClassification = TovakEntityClass_Building;
    SetHealthIfNewer( BUILDING_HEALTH, 0.0f );
    m_xShapeInstance.SetShape( GetPartShape( 0, TOVAK_BUILDING_PART_WHOLE ) );
    SetPositionAndOrientation( {}, MIREO_IDENTITY_3X3 );
}

void Tovak_ClientEntity_Building::Render()
{
    for ( auto& xPart : m_axParts )
    {
        if ( xPart )
            xPart->Render();
    }
}

bool Tovak_ClientEntity_Building::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    if ( xInput.m_uIgnoreEntity == m_uGuid )
        return false;

    bool bHit = false;
    for ( const auto& xPart : m_axParts )
        bHit |= xPart && xPart->LOSTest( GetPosition(), GetOrientation(), xInput, xOutput );
    if ( bHit )
        xOutput.m_uHitEntity = m_uGuid;
    return bHit;
}

void Tovak_ClientEntity_Building::OnStateMessage( const Mireo_Message& xMessage )
{
    if ( xMessage.GetMsgID() == MIREO_MSG_CLIENTUPDATE )
    {
        if ( Tovak_Message_Building xUpdate; ReadUpdate( xMessage, xUpdate ) )
            SetDamageStates( xUpdate.m_aucStates, xMessage.m_fSentTime );
        return;
    }

    Tovak_Message_Building_Create xCreate;
    if ( !ReadUpdate( xMessage, xCreate ) ||
         !MIREO_VERIFY( xCreate.m_xPosition.IsFinite() && std::isfinite( xCreate.m_xOrientation.Normalise() ),
                        "Invalid building" ) )
        return;

    SetPositionAndOrientation( xCreate.m_xPosition, xCreate.m_xOrientation.ToMatrix() );
    SetDamageStates( xCreate.m_xUpdate.m_aucStates, xMessage.m_fSentTime );
}

void Tovak_ClientEntity_Building::SetDamageStates( const Tovak_BuildingStates& aucStates, float fTime )
{
    if ( !TakeIfNewer( m_fStatesTime, fTime ) )
        return;

    for ( int iPart = 0; iPart < TOVAK_NUMBER_OF_BUILDING_PARTS; ++iPart )
    {
        if ( aucStates[iPart] > m_aucStates[iPart] && m_axParts[iPart] )
            Mireo_Fragment_System::SpawnFragmentsFromShapeInstance( *m_axParts[iPart], nullptr, BUILDING_FRAGMENT_SPEED );
        m_aucStates[iPart] = aucStates[iPart];
        ShowPart( iPart );
    }
    SetVisible( std::ranges::any_of( m_axParts, []( const auto& xPart ) { return xPart.has_value(); } ) );
}

void Tovak_ClientEntity_Building::ShowPart( int iPart )
{
    const uint32_t uShapeID = GetPartShape( iPart, m_aucStates[iPart] );
    if ( uShapeID == MIREO_HASH_ID_UNSET )
        return m_axParts[iPart].reset();

    Mireo_ShapeInstance& xPart = m_axParts[iPart].emplace( uShapeID );
    xPart.SetPositionAndOrientation( GetPosition(), GetOrientation() );

    xPart.UpdateModule();
    xPart.EnableLightingRecord( true );
}
