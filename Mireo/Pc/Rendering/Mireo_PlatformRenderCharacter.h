#pragma once

// The skinned meshes of characters, and their drawing. The table is emptied between levels.
class Mireo_PlatformRenderCharacter
{
public:
    static void Initialise();
    static void Shutdown();
};
