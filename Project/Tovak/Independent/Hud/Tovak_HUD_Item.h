#pragma once

// A piece of a player's HUD, and through it all the pieces below it. Tovak_HUD builds the tree.

class Tovak_HUD_Item
{
public:
    virtual ~Tovak_HUD_Item() = default;

    virtual void Update();
    virtual void Render(); // into the current camera's viewport
};
