/*
 * Shows a dropped object while it falls and lies, and sounds its landing once. Create gives it a
 * first place and speed before HandleMessage takes in the same message; later updates move or hide
 * it. Process waits for the collision of its dynamic object to play the sound. GetShownPosition
 * lowers only the drawn model, and leaves the object's own position alone.
 */
#include "Entity/Dynamic/Tovak_ClientEntity_DroppedObject.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Hierarchy.h"
#include "Core/Mireo_LOS.h"
#include "Entity/Dynamic/Tovak_ServerEntity_DroppedObject.h"
#include "Entity/Static/Tovak_Message_PickupObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_Extents.h"
#include "Entity/Tovak_Message_Projectile.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>

static constexpr int DROPPED_LANDING_SOUND = 5302;
static constexpr int DROPPED_CHARGE_LANDING_SOUND = 5303;
static constexpr float DROPPED_NEAR_GROUND = 0.4f; // metres below its middle

Tovak_ClientEntity_DroppedObject::Tovak_ClientEntity_DroppedObject()
{
    m_usClassification = TovakEntityClass_Dropped_Object;
    SetRenderableFlag( RENDERABLE_NEVER_FROZEN, true ); // it falls while the bullet camera watches
}

void Tovak_ClientEntity_DroppedObject::Create( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "Null message" ) )
        return;
    MIREO_ASSERT( pxMessage->GetMsgID() == TOVAK_MSG_CLIENTCREATE, "Wrong message ID" );
    MIREO_ASSERT( pxMessage->GetSubID() == TovakEntityClass_Dropped_Object, "Wrong classification" );

    auto* const pxDropped = new Tovak_ClientEntity_DroppedObject;
    Tovak_Message_PickupObject_Create xCreate;
    // If the place is unsound no sample is added, but the message is still handled below.
    if ( pxMessage->Read( xCreate ) && xCreate.m_xObject.IsSound() )
    {
        // On a bad line it may have come down before this arrived, and would be reckoned on into the ground.
        const Mireo_Vector_3 xFall = { 0.0f, Tovak_ServerEntity_DroppedObject::DROP_SPEED, 0.0f };
        const Mireo_Vector_3& xPlace = xCreate.m_xObject.m_xPosition;
        // With its middle 0.3 m above the ground it counts as lying and gets no speed; at 0.5 m it
        // is still falling.
        const bool bLies = Mireo_LOS::FindGround( xPlace, 0.0f, DROPPED_NEAR_GROUND ).m_bHitWorld;
        pxDropped->AddInterpolationSample( xPlace, xCreate.m_xObject.m_xOrientation, bLies ? Mireo_Vector_3{} : xFall,
                                           pxMessage->m_fSentTime );
    }
    pxDropped->HandleMessage( pxMessage );

    // Where no server half is found, the landing counts as not heard yet.
    const auto* const pxServerHalf = Tovak_ServerEntity_DroppedObject::s_xDroppedList.FindObject( pxDropped->GetGuid() );
    pxDropped->m_bLandingHeard = pxServerHalf && pxServerHalf->HasSettled(); // before the game was saved
}

void Tovak_ClientEntity_DroppedObject::Process()
{
    Tovak_ClientEntity_PickupObject::Process();

    // Once the landing has been heard the block isn't asked for again, so a collision flag that
    // stays set can't repeat the sound.
    const Mireo_Dynamic_Object* const pxBlock = m_bLandingHeard ? nullptr : GetDynamicObject();
    if ( !pxBlock || !pxBlock->m_bCollided )
        return;
    m_bLandingHeard = true;
    Tovak_Sound::PlaySoundAtPosition( Tovak_Inventory::IsPlantable( GetItemType() ) ? DROPPED_CHARGE_LANDING_SOUND
                                                                                    : DROPPED_LANDING_SOUND,
                                      GetPosition(), { .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
}

bool Tovak_ClientEntity_DroppedObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Tovak_ClientEntity_PickupObject::HandleMessage( pxMessage );

    Tovak_Message_DroppedObject xUpdate;
    // A refused update changes nothing, yet the message counts as handled.
    if ( ReadUpdate( *pxMessage, xUpdate ) && MIREO_VERIFY( xUpdate.IsSound(), "Invalid place of a dropped object" ) )
    {
        SetNewPositionAndOrientation( xUpdate.m_xPosition, xUpdate.m_xOrientation, pxMessage->m_fSentTime );
        SetHidden( xUpdate.m_ucInactive, pxMessage->m_fSentTime );
    }
    return true;
}

int Tovak_ClientEntity_DroppedObject::GetExtentsIndex() const
{
    // Asks the server half's own table, so both halves use the same box for an item.
    return Tovak_ServerEntity_DroppedObject::GetExtentsIndexOfItem( GetItemType() );
}

// It lies on its collision box, which is as high as it is wide; a gun on its side is flatter, and would hover. How long it is
// doesn't matter, for it lies along a slope.
Mireo_Vector_3 Tovak_ClientEntity_DroppedObject::GetShownPosition() const
{
    const Mireo_Animation* const pxAnimation = m_xShapeInstance.GetAnimation();
    if ( !pxAnimation || !pxAnimation->Skin )
        return GetPosition();

    Mireo_AABB xModel = pxAnimation->Skin->m_xBoundingBox;
    // The length must go before the turn. On a slope of 30 degrees a gun 1 m long would otherwise
    // reach 0.25 m further down and hide the gap.
    xModel.MinZ = xModel.MaxZ = 0.0f;
    // Y grows downward, so MaxY is the underside. A box reaching 0.10 and a model reaching 0.03
    // leave a gap of 0.07 m.
    const float fGap = Tovak_Extents::GetBoxExtents( GetExtentsIndex() ).MaxY - xModel.Transformed( GetOrientation(), {} ).MaxY;
    // A model that reaches below its box is not lifted.
    return GetPosition() + Mireo_Vector_3{ 0.0f, std::max( fGap, 0.0f ), 0.0f };
}
