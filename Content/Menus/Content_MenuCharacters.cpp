#include "Menus/Content_MenuCharacters.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Core/Mireo_Assert.h"

void Content_WriteMenuCharacters( Content_Output& xOutput )
{
    Mireo_ChunkWriter xFile;
    xFile.FileInfo();
    MIREO_PENDING( "add the multiplayer skins and their standing animation" );
    xOutput.Write( "misc/MpChars/FEChars.mro", xFile.Finish() );
}
