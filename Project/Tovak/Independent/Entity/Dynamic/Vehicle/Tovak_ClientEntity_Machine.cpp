/*
 * Gives vehicles and gun nests their body, ray test and muzzle lookup. SetBodySkin must have made
 * the body before SkipToEndOfAnim is called. The muzzle found after one Render is reused until the
 * next Render drops it, so callers in between share one lookup.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Machine.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_LOS.h"
#include "Network/Tovak_MsgID.h"

namespace
{
class MachineBody final : public Mireo_TrackedAnimation
{
public:
    explicit MachineBody( const char* szSkin ) : Mireo_TrackedAnimation( szSkin ) { m_bPosable = false; }
};
}

void Tovak_ClientEntity_Machine::SetBodySkin( const char* szSkin )
{
    // A later skin goes onto the existing body, which keeps its owner id.
    if ( m_pxPrimaryAnim )
        return m_pxPrimaryAnim->SetSkinByName( szSkin );
    m_pxPrimaryAnim = std::make_unique<MachineBody>( szSkin );
    m_pxPrimaryAnim->SetOwnerId( GetGuid() );
}

void Tovak_ClientEntity_Machine::SkipToEndOfAnim()
{
    m_pxPrimaryAnim->PlayPrimaryFromTime( m_pxPrimaryAnim->GetPrimaryAnimationHash(), 1.0f, 1.0f, 0, 0.0f );
}

void Tovak_ClientEntity_Machine::Render()
{
    if ( !IsHidden() )
        Tovak_ClientEntity_Actor::Render();
    // Dropped even when hidden, or a machine that moves unseen would keep an old muzzle.
    m_xMuzzle.m_bKnown = false;
}

bool Tovak_ClientEntity_Machine::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage ||
         ( pxMessage->GetMsgID() != TOVAK_MSG_FIRE_NOTIFY && pxMessage->GetMsgID() != TOVAK_MSG_FIRE_NOTIFY_TRACER ) )
        return Tovak_ClientEntity_Actor::HandleMessage( pxMessage );
    HandleFireMessage( *pxMessage );
    return true;
}

void Tovak_ClientEntity_Machine::OnDestroyed()
{
    if ( !IsNotYetUpdated() )
        OnKilled();
}

bool Tovak_ClientEntity_Machine::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    const Mireo_Matrix_3x3& xOrientation = GetOrientation();
    // Kept because the body test below may overwrite the distance in xOutput.
    const float fNearest = xOutput.m_fDistanceToIntersection;
    float fToBox;
    Mireo_Vector_3 xNormal;
    // The ray is turned into the machine's own space, where the box is aligned with the axes. A
    // box no nearer than the hit already found ends the test before the costlier body test.
    if ( IsHidden() || xInput.m_uIgnoreEntity == GetGuid() || GetExtentsIndex() == TOVAK_BOX_NONE ||
         !Mireo_LOS::IntersectSegmentBox(
             Tovak_Extents::GetBoxExtents( GetExtentsIndex() ), xOrientation.InverseRotate( xInput.m_xStart - GetPosition() ),
             xOrientation.InverseRotate( xInput.m_xDirection ), &fToBox, nullptr, nullptr, &xNormal ) ||
         fToBox >= fNearest )
        return false;

    if ( xInput.m_bBoundingBoxOnly )
        xOutput = { .m_fDistanceToIntersection = fToBox, .m_xHitNormal = xOrientation * xNormal };
    else if ( !m_pxPrimaryAnim || !m_pxPrimaryAnim->LOSTest( GetPosition(), xOrientation, xInput, xOutput ) )
        return false;

    // The body test can report a hit yet leave the distance alone. With an earlier hit at 100 and
    // the box at 12, the result is then 12 rather than 100.
    if ( xOutput.m_fDistanceToIntersection == fNearest )
        xOutput.m_fDistanceToIntersection = fToBox;
    xOutput.m_uHitEntity = GetGuid();
    return true;
}

bool Tovak_ClientEntity_Machine::GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const
{
    // A failed search is remembered too, so a body without the marker is not searched again before
    // the next Render.
    if ( !std::exchange( m_xMuzzle.m_bKnown, true ) )
        m_xMuzzle.m_bFound = FindMarker( "muz", m_xMuzzle.m_xPosition, &m_xMuzzle.m_xOrientation );
    // The index matters only in this fallback; the marker above serves for any muzzle.
    if ( !m_xMuzzle.m_bFound )
        return Tovak_ClientEntity_Actor::GetMuzzlePoint( xPosition, pxOrientation, iMuzzle );

    xPosition = m_xMuzzle.m_xPosition;
    if ( pxOrientation )
        *pxOrientation = m_xMuzzle.m_xOrientation;
    return true;
}

bool Tovak_ClientEntity_Machine::FindMarker( const char* szName, Mireo_Vector_3& xPosition,
                                             Mireo_Matrix_3x3* pxOrientation ) const
{
    return GetMarkerPosition( Mireo_CalculateHashID( szName ), xPosition, pxOrientation );
}
