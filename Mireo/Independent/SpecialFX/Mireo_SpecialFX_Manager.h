#pragma once

// Starts, resets, updates and draws every effect system in one fixed order.
class Mireo_SpecialFX_Manager
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    static void Update();
    static void RenderDecals(); // after the world, before the entities
    static void Render();       // after the world and the entities
    static void WarmUp();       // for Mireo_PlatformRender::WarmUp
};
