#pragma once

class Content_Output;

// The files of people for missions, network games, the menus and co-operative play: their skins, what they carry, the animations
// of both, and the textures. A level of the missions names the first, CONTENT_PEOPLE_FILE; a network level must not.
void Content_WritePeople( Content_Output& xOutput );

inline constexpr char CONTENT_PEOPLE_FILE[] = "misc\\mpchars\\people.mro";
