#pragma once

// The first attached game controller. One that is unplugged reads as idle, and the first that is there again takes its place.

struct Mireo_InputFrame;

class Mireo_PC_Controller
{
public:
    static void Initialise();
    static void Shutdown();
    static void Poll( Mireo_InputFrame& xFrame ); // idle while another window has the focus
    static const char* GetName();                 // empty without a controller
};
