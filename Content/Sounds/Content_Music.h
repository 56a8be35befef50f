#pragma once

class Content_Output;

// A few pieces, under all the names that the program's table of music has.
void Content_WriteMusic( Content_Output& xOutput );
