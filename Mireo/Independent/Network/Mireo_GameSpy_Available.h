#pragma once

// Asks the online service whether it is up. One question at a time: Start, then Poll every frame until there is an answer.

enum Mireo_Availability
{
    MIREO_AVAILABILITY_UNKNOWN, // no answer yet
    MIREO_AVAILABILITY_AVAILABLE,
    MIREO_AVAILABILITY_UNAVAILABLE,
    MIREO_AVAILABILITY_UNAVAILABLE_FOR_NOW
};

class Mireo_GameSpy_Available
{
public:
    static bool IsServiceConfigured();
    static bool IsServiceWithinReach(); // and there is a network that leads to it
    static void Start( const char* szGameName );
    static Mireo_Availability Poll();
    static void Cancel(); // harmless when there is no question
};
