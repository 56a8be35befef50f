/*
 * Works out how much shadow each player is in and whether leaves block a view. UpdateAll picks a
 * point above the player's feet by his posture, has GetAmountAt sum the active volumes around it,
 * and stores the result in the player. AreLeavesBetween searches the same list, but along a line
 * instead of at a point.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"

#include "Core/Mireo_LOS.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

namespace
{
// Metres above the ground of the point that must be in the shadow.
float GetShadowTestHeight( Tovak_Human_Posture ePosture )
{
    switch ( ePosture )
    {
    case TOVAK_HUMAN_POSTURE_CROUCH: return 1.0f;
    case TOVAK_HUMAN_POSTURE_PRONE: return 0.25f;
    default: return 1.5f;
    }
}
}

Tovak_ServerEntity_Event_ShadowVolume::Tovak_ServerEntity_Event_ShadowVolume( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event_Volume( bActive )
{
    m_usClassification = TovakEntityClass_ShadowVolume;
    s_xVolumeList.Add( this );
}

Tovak_ServerEntity_Event_ShadowVolume::~Tovak_ServerEntity_Event_ShadowVolume()
{
    s_xVolumeList.Remove( this );
}

void Tovak_ServerEntity_Event_ShadowVolume::VolumeFields( Mireo_RecordCursor& xRecord, uint32_t uVersion )
{
    Tovak_CheckedField( xRecord, m_fAmount, 0.0f, 1.0f );
    // Older records lack this flag, and m_bLeaves then keeps its default of false.
    if ( uVersion >= VERSION_WITH_LEAVES )
        xRecord.Flag( m_bLeaves );
}

void Tovak_ServerEntity_Event_ShadowVolume::UpdateAll()
{
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( []( Tovak_ServerEntity_Player& xPlayer ) {
        // The rise is negative because y grows downwards: a crouching player at y 10 is tested at
        // y 9.
        const Mireo_Vector_3 xRise = { 0.0f, -GetShadowTestHeight( xPlayer.GetPosture() ), 0.0f };
        xPlayer.m_fShadowAmount = GetAmountAt( xPlayer.GetPosition() + xRise );
    } );
}

float Tovak_ServerEntity_Event_ShadowVolume::GetAmountAt( const Mireo_Vector_3& xPoint )
{
    float fAmount = 0.0f;
    s_xVolumeList.ForEach( [&]( const auto& xVolume ) { fAmount += xVolume.IsInside( xPoint ) ? xVolume.m_fAmount : 0.0f; } );
    // Overlaps can exceed full shadow: two volumes of 0.7 make 1.4, which is cut to 1.
    return std::min( fAmount, 1.0f );
}

bool Tovak_ServerEntity_Event_ShadowVolume::AreLeavesBetween( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xPoint )
{
    Mireo_Vector_3 xDirection = xPoint - xEye;
    const float fDistance = xDirection.Normalise();
    return s_xVolumeList.FindIf( [&]( const auto& xVolume ) {
        float fToLeaves = 0.0f;
        // The leaves must begin beyond the eye and before the point. With the point at a distance
        // of 10, a hit at 4 hides it and one at 12 does not; a hit at 0, at the eye itself, does
        // not count either.
        return xVolume.m_bLeaves && xVolume.m_bActive &&
               Mireo_LOS::IntersectSegmentBox( xVolume.m_xBox, xEye, xDirection, &fToLeaves ) && fToLeaves > 0.0f &&
               fToLeaves < fDistance;
    } );
}
