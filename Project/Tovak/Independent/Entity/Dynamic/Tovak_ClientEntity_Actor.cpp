#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"

#include "Animation/Mireo_Animation.h"

struct Tovak_ClientEntity_Actor::MuzzleSmoke
{
};

Tovak_ClientEntity_Actor::Tovak_ClientEntity_Actor() : m_xFireLoop( *this )
{
    s_xActorList.Add( this );
}

Tovak_ClientEntity_Actor::~Tovak_ClientEntity_Actor()
{
    s_xActorList.Remove( this );
}

void Tovak_ClientEntity_Actor::Process()
{
    MIREO_PENDING( "process" );
}

void Tovak_ClientEntity_Actor::Render()
{
    MIREO_PENDING( "render" );
}

bool Tovak_ClientEntity_Actor::HandleMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "handle message" );
}

void Tovak_ClientEntity_Actor::SetAnimRequest( int, int, int, float )
{
    MIREO_PENDING( "set anim request" );
}

void Tovak_ClientEntity_Actor::SetAnimRequestFlag( bool, float )
{
    MIREO_PENDING( "set anim request flag" );
}

void Tovak_ClientEntity_Actor::SetPrimaryAnimSpeed( float )
{
    MIREO_PENDING( "set primary anim speed" );
}

void Tovak_ClientEntity_Actor::HandleFireMessage( const Mireo_Message& )
{
    MIREO_PENDING( "handle fire message" );
}

void Tovak_ClientEntity_Actor::PlayFireEffects( int, int, const Mireo_Vector_3&, bool, float )
{
    MIREO_PENDING( "play fire effects" );
}

void Tovak_ClientEntity_Actor::RecordWound( const Mireo_Vector_3&, const Mireo_Quat&, int, bool )
{
    MIREO_PENDING( "record wound" );
}

void Tovak_ClientEntity_Actor::RecordWoundsAlongRay( const Mireo_Vector_3&, const Mireo_Vector_3&, int )
{
    MIREO_PENDING( "record wounds along ray" );
}

Mireo_Vector_3 Tovak_ClientEntity_Actor::GetTargetPoint() const
{
    MIREO_PENDING( "get target point" );
    return {};
}

bool Tovak_ClientEntity_Actor::IsPrimaryAnimFinished() const
{
    return MIREO_PENDING( "is primary anim finished" );
}

bool Tovak_ClientEntity_Actor::GetMarkerLocal( uint32_t, Mireo_Vector_3&, Mireo_Matrix_3x3* ) const
{
    return MIREO_PENDING( "get marker local" );
}

bool Tovak_ClientEntity_Actor::GetMarkerPosition( uint32_t, Mireo_Vector_3&, Mireo_Matrix_3x3* ) const
{
    return MIREO_PENDING( "get marker position" );
}

void Tovak_ClientEntity_Actor::PlaceBody( const Mireo_Vector_3& )
{
    MIREO_PENDING( "place body" );
}
