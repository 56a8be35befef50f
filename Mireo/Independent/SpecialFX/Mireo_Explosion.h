#pragma once

class Mireo_Message;

// Explosions and the templates that they are made from.
class Mireo_Explosion
{
public:
    static void Initialise();
    static void Shutdown();

    static Mireo_Explosion* HandleCreateMessage( const Mireo_Message* pxMessage );
};
