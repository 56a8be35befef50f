#pragma once

class Mireo_RecordCursor;

// The meshes of rigid objects with a part for each bone, and their drawing. The table is emptied between levels.
class Mireo_Platform_RenderObjectHierarchy
{
public:
    static void Initialise();
    static void Shutdown();

    static bool LoadHierarchy( const char* szName, Mireo_RecordCursor& xRecord ); // from a resource; answers as a chunk loader
};
