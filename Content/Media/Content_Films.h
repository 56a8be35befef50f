#pragma once

class Content_Output;

// The maker's mark, the opening, the lesson for a new player and the ending.
void Content_WriteFilms( Content_Output& xOutput );
