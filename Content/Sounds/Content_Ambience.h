#pragma once

class Content_Output;

inline constexpr const char* CONTENT_AMBIENCE_MORNING = "sounds\\streams\\morning.wav"; // wind in the trees, and birds
inline constexpr const char* CONTENT_AMBIENCE_ROOM = "sounds\\streams\\room.wav";       // the same through walls, and timber
inline constexpr const char* CONTENT_AMBIENCE_RAIN = "sounds\\streams\\rain.wav";       // on leaves and puddles
inline constexpr const char* CONTENT_AMBIENCE_ROOF = "sounds\\streams\\roof.wav";       // the same from below, and timber
inline constexpr const char* CONTENT_AMBIENCE_HEIGHTS = "sounds\\streams\\heights.wav"; // wind over rocks, and choughs

// The loops that levels stream as their background.
void Content_WriteAmbience( Content_Output& xOutput );
