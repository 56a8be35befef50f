#pragma once

class Mireo_RecordCursor;

// The skinned meshes of characters, and their drawing. The table is emptied between levels.
class Mireo_PlatformRenderCharacter
{
public:
    static void Initialise();
    static void Shutdown();

    static bool LoadStrip( const char* szName, Mireo_RecordCursor& xRecord ); // from a resource; answers as a chunk loader
};
