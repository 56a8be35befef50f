#pragma once

// Runs the current menu.

class Mireo_Menu;

class Mireo_Menu_System
{
public:
    static void SetLayerTable( Mireo_Menu* pxOwner, int iEntries );
};
