#pragma once

class Mireo_ChunkWriter;

namespace Content_People
{
// The skins of the living rat and the dead one, and their animations. The material is that of the things.
void WriteRats( Mireo_ChunkWriter& xFile, int iMaterial );
}
