#pragma once

// The meshes of shapes, and their drawing. The table is emptied between levels.
class Mireo_PlatformRenderObject
{
public:
    static void Initialise();
    static void Shutdown();
};
