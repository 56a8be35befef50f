#pragma once

// The meshes of rigid objects with a part for each bone, and their drawing. The table is emptied between levels.
class Mireo_Platform_RenderObjectHierarchy
{
public:
    static void Initialise();
    static void Shutdown();
};
