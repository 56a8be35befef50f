#pragma once

class Content_Output;

// The files of people for missions, network games, the menus and co-operative play: their skins, what they carry, the animations
// of both, and the textures. A level of the missions names one of these three; a network level must not.
void Content_WritePeople( Content_Output& xOutput );
void Content_WriteWinterPeople( Content_Output& xOutput );
void Content_WriteRainPeople( Content_Output& xOutput );

inline constexpr char CONTENT_PEOPLE_FILE[] = "misc\\mpchars\\people.mro";
inline constexpr char CONTENT_WINTER_PEOPLE_FILE[] = "misc\\mpchars\\winter.mro"; // the same, in thick coats
inline constexpr char CONTENT_RAIN_PEOPLE_FILE[] = "misc\\mpchars\\rain.mro";     // and with capes on
