#pragma once

// Draws what Mireo_Skybox holds.
class Mireo_Platform_Skybox
{
public:
    static void LoadTextures(); // a face or dome whose texture can't be had is drawn without
    static void DrawForCurrentCamera();
};
