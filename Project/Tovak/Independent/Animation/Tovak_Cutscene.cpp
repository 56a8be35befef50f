#include "Animation/Tovak_Cutscene.h"

#include "Core/Mireo_Assert.h"

void Tovak_Cutscene::Start()
{
    MIREO_PENDING( "start" );
}

void Tovak_Cutscene::Stop()
{
    MIREO_PENDING( "stop" );
}

void Tovak_Cutscene::Update( float )
{
    MIREO_PENDING( "update" );
}

bool Tovak_Cutscene::IsAlwaysSubtitled( const char* )
{
    return MIREO_PENDING( "is always subtitled" );
}

void Tovak_Cutscene::ShowSubtitle( const Mireo_UnicodeChar* )
{
    MIREO_PENDING( "show subtitle" );
}
