#pragma once

class Mireo_Message;

// Beams: tracers and other streaks of light.
class Mireo_Beam_System
{
public:
    static void HandleCreateMessage( const Mireo_Message* pxMessage );
};
