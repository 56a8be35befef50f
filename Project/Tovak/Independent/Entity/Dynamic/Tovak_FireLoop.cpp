/*
 * Ties a sound to the life of its owner: the destructor destroys the sound if the handle it holds
 * is still a valid one.
 */
#include "Entity/Dynamic/Tovak_FireLoop.h"

#include "Core/Mireo_Assert.h"
#include "Sound/Mireo_Sound_System.h"

Tovak_FireLoop::~Tovak_FireLoop()
{
    if ( m_iSound != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::DestroySound( m_iSound );
}

void Tovak_FireLoop::Start( int, int, const Mireo_Vector_3&, float )
{
    MIREO_PENDING( "start" );
}

void Tovak_FireLoop::Stop( float )
{
    MIREO_PENDING( "stop" );
}

void Tovak_FireLoop::Update()
{
    MIREO_PENDING( "update" );
}
