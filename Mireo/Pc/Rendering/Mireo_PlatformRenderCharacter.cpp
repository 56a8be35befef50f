#include "Rendering/Mireo_PlatformRenderCharacter.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"
#include "Rendering/Mireo_PlatformRender.h"

void Mireo_PlatformRenderCharacter::Initialise()
{
    MIREO_PENDING( "clear the character renderer's cached state and create its strip table" );
}

void Mireo_PlatformRenderCharacter::Shutdown()
{
    MIREO_PENDING( "free the character strip table and the character renderer's buffers" );
}

int Mireo_PlatformRender::GetSkinMaterial( const Mireo_Hierarchy& )
{
    MIREO_PENDING( "the material that a skin is drawn with" );
    return MIREO_MATERIAL_NONE;
}

bool Mireo_PlatformRenderCharacter::LoadStrip( const char*, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a character strip" );
}
