#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Tovak_Platform_Core.h"
#include "Game/Tovak_Game_Mode.h"

bool Tovak_PlayerEntity::IsHeld( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::IsKeyDown( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsPressed( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::IsKeyPressed( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsReleased( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::IsKeyReleased( GetKey( eAction ) );
}

float Tovak_PlayerEntity::GetAxis( Tovak_Action eAction ) const
{
    return Tovak_Platform_Core::GetAxis( GetKey( eAction ) );
}

bool Tovak_PlayerEntity::IsMapKeyHeld() const
{
    return Tovak_Platform_Core::IsKeyDown( MireoKey_F1 );
}

const Tovak_ProfileData* Tovak_PlayerEntity::GetProfile() const
{
    return Tovak_Game_Mode::GetPlayerProfile( m_iLocalIndex );
}

int Tovak_PlayerEntity::GetPostureIndex( bool bCrouchedAsStanding ) const
{
    return bCrouchedAsStanding && GetPosture() == TovakPosture_Crouched ? TovakPosture_Standing : GetPosture();
}

bool Tovak_PlayerEntity::IsInSpecialState() const
{
    switch ( m_xOptics.m_eFPMode )
    {
    case TovakFirstPerson_ScopeRaising:
    case TovakFirstPerson_Scope:
    case TovakFirstPerson_BinocularsRaising:
    case TovakFirstPerson_Binoculars: return true;
    default: return m_xFire.m_fHoldTimer > 0.0f && m_xFire.m_bPrimaryUse;
    }
}

bool Tovak_PlayerEntity::IsUsingItem18() const
{
    return m_xFire.m_fHoldTimer > 0.0f && !m_xFire.m_bPrimaryUse;
}
