// The bodies of those who sit in a vehicle ride on its model. They stay their owners'. A tank's crew is not shown.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment.h"
#include "Animation/Mireo_Hierarchy_System.h"
#include "Animation/Mireo_TweenStorage.h"
#include "Animation/Tovak_Animation_Posable.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Tovak_Message_Vehicle.h"

namespace
{
using Passenger = Tovak_ClientEntity_Human;

void Seats_Play( Passenger& xHuman, int eState )
{
    xHuman.PlayPrimaryAnim( eState, Tovak_Animation_Table::IsAnimLooped( eState ) );
}

// All who get on to a lorry's bed share one animation, which ends in its middle. The next tween leads from there to his own seat.
// Returns how far that is.
float Seats_StartFromLastPlace( const Mireo_Animation& xBody, const Mireo_BonePose& xSeat )
{
    Mireo_TweenStorage* const pxPose = Mireo_Hierarchy_System::GetTweenStorage( xBody.TweenHandle );
    if ( !pxPose )
        return 0.0f;
    Mireo_BonePose& xRoot = pxPose->m_pxPose[0];
    xRoot = xSeat.Inverse() * Mireo_BonePose{ xBody.m_xLastPosition, xBody.m_xOrientationQuat } * xRoot;
    return xRoot.m_xPosition.Horizontal().Magnitude();
}

// Within what he plays, without a tween.
void Seats_JumpTo( const Passenger& xHuman, float fTime )
{
    Mireo_Animation& xBody = *xHuman.GetBody();
    xBody.PlayPrimaryFromTime( xBody.GetPrimaryAnimationHash(), fTime, 1.0f, 0, 0.0f );
}
}

void Tovak_ClientEntity_Vehicle::SetPassengers( std::span<const uint32_t, TOVAK_MAX_SEATS> auGuids, float fTime )
{
    if ( !TakeIfNewer( m_fPassengersTime, fTime ) )
        return;

    // First all who leave: one of them may take another seat.
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
    {
        if ( auGuids[iSeat] != m_auPassengers[iSeat] )
            EmptySeat( iSeat );
    }
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
    {
        m_auPassengers[iSeat] = auGuids[iSeat];
        if ( auGuids[iSeat] == MIREO_GUID_UNREGISTERED || GetLinkedPassenger( iSeat ) )
            continue;
        const bool bEscapes = iSeat == TOVAK_DRIVERS_SEAT && ( m_xVehicleStateFlags & TOVAK_VEHICLE_ESCAPING );
        if ( !( bEscapes ? LinkEscapingDriver() : LinkPassenger( iSeat, fTime ) ) )
            m_auPassengers[iSeat] = MIREO_GUID_UNREGISTERED; // the next update tries again
    }
}

bool Tovak_ClientEntity_Vehicle::LinkPassenger( int iSeat, float fTime )
{
    Passenger* const pxHuman = Passenger::FindByGuid( m_auPassengers[iSeat] );
    if ( !m_pxPrimaryAnim || !pxHuman )
        return false;
    if ( pxHuman->GetCarriedByGuid() != GetGuid() )
        pxHuman->SetCarriedCorpse( MIREO_GUID_UNREGISTERED, GetGuid(), fTime );
    if ( IsTank() )
        return true;
    const char* const szMarker = g_axVehicleSeats[iSeat].m_szMarker;
    if ( !AttachPassenger( *pxHuman, iSeat, szMarker ) )
        return false;

    // Who is killed on his way sinks into the seat as one who has slumped there.
    const bool bDead = pxHuman->IsDead();
    float fBlendTime = Passenger::DEFAULT_BLEND_TIME;
    Mireo_Vector_3 xSeat;
    Mireo_Matrix_3x3 xOrientation;
    const bool bClimbsIn =
        Tovak_Animation_Table::IsVehicleTransferAnim( pxHuman->GetPrimaryAnim() ) && FindMarker( szMarker, xSeat, &xOrientation );
    if ( bClimbsIn )
    {
        constexpr float STOOPED_SPEED = 1.6f, FALLING_SPEED = 2.5f; // metres a second
        constexpr float SHORTEST_FALL = 0.4f;
        const float fWay = Seats_StartFromLastPlace( *pxHuman->GetBody(), { xSeat, Mireo_Quat::FromMatrix( xOrientation ) } );
        fBlendTime = bDead ? std::max( SHORTEST_FALL, fWay / FALLING_SPEED ) : std::max( fBlendTime, fWay / STOOPED_SPEED );
    }

    const int eState = ChoosePassengerAnim( *pxHuman, iSeat, false );
    pxHuman->PlayPrimaryAnim( eState, Tovak_Animation_Table::IsAnimLooped( eState ), false, fBlendTime,
                              bDead ? 1.0f : Passenger::FROM_THE_BEGINNING, !bClimbsIn );
    if ( bDead && !bClimbsIn ) // for a while already
        Seats_JumpTo( *pxHuman, 1.0f );
    return true;
}

bool Tovak_ClientEntity_Vehicle::LinkEscapingDriver()
{
    Passenger* const pxHuman = Passenger::FindByGuid( m_auPassengers[TOVAK_DRIVERS_SEAT] );
    if ( !m_pxPrimaryAnim || !pxHuman ||
         !MIREO_VERIFY( AttachPassenger( *pxHuman, TOVAK_DRIVERS_SEAT, "escape" ), "failed to link passenger to vehicle" ) )
        return false;

    pxHuman->PrepareForDeath();
    Seats_Play( *pxHuman, Tovak_Animation_Vehicle::GetPassengerDeathAnim( m_iVehicleType, false ) );
    Seats_JumpTo( *pxHuman, m_bArrivedEscaping ? 1.0f : 0.0f );
    return true;
}

bool Tovak_ClientEntity_Vehicle::AttachPassenger( const Passenger& xHuman, int iSeat, const char* szMarker )
{
    Mireo_Animation* const pxBody = xHuman.GetBody();
    if ( !MIREO_VERIFY( pxBody, "Failed to create passenger" ) ||
         !m_pxPrimaryAnim->AttachChildAtMarker( pxBody, szMarker, false, TOVAK_HIT_FIRST_SEAT + iSeat ) )
        return false;
    pxBody->SetOwnerId( GetGuid() );
    return true;
}

void Tovak_ClientEntity_Vehicle::EmptySeat( int iSeat )
{
    if ( Mireo_Animation* const pxBody = GetLinkedPassenger( iSeat ) )
    {
        m_pxPrimaryAnim->DetachChildAnimation( pxBody );
        pxBody->SetOwnerId( m_auPassengers[iSeat] );
    }
    m_auPassengers[iSeat] = MIREO_GUID_UNREGISTERED;
}

void Tovak_ClientEntity_Vehicle::OnPassengerMessage( const Mireo_Message& xMessage )
{
    Tovak_Message_VehiclePassenger xBoarding;
    if ( !ReadUpdate( xMessage, xBoarding ) )
        return;
    SetStateFlags( xBoarding.m_uStateFlags, xMessage.m_fSentTime );

    const int iSeat = xBoarding.m_iSeat;
    Passenger* const pxHuman = Passenger::FindByGuid( xBoarding.m_uPassenger );
    Mireo_Vector_3 xMarker;
    Mireo_Matrix_3x3 xOrientation;
    if ( !MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat number" ) ||
         !pxHuman || // one who gets out as a saved game begins, before he is seen there
         !MIREO_VERIFY( Tovak_Animation_Table::IsHumanAnim( xBoarding.m_usAnim ), "Invalid anim" ) ||
         !FindMarker( g_axVehicleSeats[iSeat].m_szBoardingMarker, xMarker, &xOrientation ) )
        return;

    const bool bLooksAbout =
        iSeat != TOVAK_DRIVERS_SEAT && ( m_eKind == TOVAK_VEHICLE_CLASS_TRUCK || m_eKind == TOVAK_VEHICLE_CLASS_CAR ||
                                         m_eKind == TOVAK_VEHICLE_CLASS_HALFTRACK );
    pxHuman->BoardVehicleSeat( xMarker, xOrientation, xBoarding.m_usAnim, IsTank(),
                               bLooksAbout ? Mireo_Maths::RandomFloatInRange( -1.0f, 1.0f ) : 0.0f, xMessage.m_fSentTime );
    const int iLeft = FindSeatOfGuid( xBoarding.m_uPassenger ); // he may get out by another's door
    if ( Tovak_Animation_Table::IsVehicleLeaveAnim( xBoarding.m_usAnim ) && iLeft >= 0 )
        EmptySeat( iLeft );
}

void Tovak_ClientEntity_Vehicle::UpdatePassengerAnims( bool bMoving )
{
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
    {
        Passenger* const pxHuman = Passenger::FindByGuid( m_auPassengers[iSeat] );
        if ( pxHuman && GetLinkedPassenger( iSeat ) )
            Seats_Play( *pxHuman, ChoosePassengerAnim( *pxHuman, iSeat, bMoving ) );
    }
}

// Once his director has given him an animation he plays that by himself, and the two must not take turns.
int Tovak_ClientEntity_Vehicle::ChoosePassengerAnim( const Passenger& xHuman, int iSeat, bool bMoving ) const
{
    using Catalogue = Tovak_Animation_Vehicle;
    const int eGiven = xHuman.GetPuppetAnim(), ePlaying = xHuman.GetPrimaryAnim();
    if ( eGiven != TOVAK_ANIM_NULL && !Tovak_Animation_Table::IsSecondaryAnim( eGiven ) )
        return eGiven;

    const bool bPassenger = iSeat != TOVAK_DRIVERS_SEAT;
    if ( !xHuman.IsDead() )
        return bMoving ? Catalogue::GetSeatMoveAnim( m_iVehicleType, bPassenger )
                       : Catalogue::GetSeatRestAnim( m_iVehicleType, iSeat );
    const bool bDying =
        ePlaying >= TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH && ePlaying <= TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH_2;
    return bDying ? ePlaying : Catalogue::GetPassengerDeathAnim( m_iVehicleType, bPassenger );
}

// ---- Questions ----

Mireo_Animation* Tovak_ClientEntity_Vehicle::GetLinkedPassenger( int iSeat ) const
{
    const Passenger* const pxHuman = Passenger::s_xHumanList.FindObject( m_auPassengers[iSeat], false );
    Mireo_Animation* const pxBody = pxHuman ? pxHuman->GetBody() : nullptr;
    return pxBody && m_pxPrimaryAnim && pxBody->m_pxParent == m_pxPrimaryAnim.get() ? pxBody : nullptr;
}

int Tovak_ClientEntity_Vehicle::FindSeatOfGuid( uint32_t uGuid ) const
{
    const auto puFound = std::ranges::find( m_auPassengers, uGuid );
    return uGuid != MIREO_GUID_UNREGISTERED && puFound != m_auPassengers.end()
               ? static_cast<int>( puFound - m_auPassengers.begin() )
               : -1;
}

bool Tovak_ClientEntity_Vehicle::HasLivingDriver() const
{
    const Passenger* const pxDriver = Passenger::FindByGuid( m_auPassengers[TOVAK_DRIVERS_SEAT] );
    return pxDriver && !pxDriver->IsDead();
}

bool Tovak_ClientEntity_Vehicle::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    if ( !Tovak_ClientEntity_Machine::LineCheck( xInput, xOutput ) )
        return false;

    // What a passenger holds or wears doesn't shield him.
    const Mireo_AnimationAttachment* const pxHit = xOutput.m_pxHitAttachment;
    const Mireo_AnimationAttachment* const pxWearer =
        pxHit ? m_pxPrimaryAnim->FindAttachmentOfChild( pxHit->m_pxParentAnimation ) : nullptr;
    if ( pxWearer && Tovak_IsSeat( pxWearer->m_iAttachmentType - TOVAK_HIT_FIRST_SEAT ) )
        xOutput.m_pxHitAttachment = pxWearer;
    return true;
}

bool Tovak_ClientEntity_Vehicle::LineCheckSeat( int iSeat, const Mireo_LOS_InputData& xInput,
                                                Mireo_LOS_OutputData& xOutput ) const
{
    const Mireo_Animation* const pxBody =
        MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat index" ) ? GetLinkedPassenger( iSeat ) : nullptr;
    Mireo_Vector_3 xSeat;
    Mireo_Matrix_3x3 xOrientation;
    if ( IsHidden() || !pxBody || !FindMarker( g_axVehicleSeats[iSeat].m_szMarker, xSeat, &xOrientation ) ||
         !Tovak_Animation_Posable::LOSTest( *pxBody, xSeat, xOrientation, xInput, xOutput ) )
        return false;
    xOutput.m_uHitEntity = m_auPassengers[iSeat];
    return true;
}
