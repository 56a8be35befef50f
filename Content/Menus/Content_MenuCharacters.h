#pragma once

// The file of the characters that the profile pages show, which the front end reads whenever it is entered.

class Content_Output;

void Content_WriteMenuCharacters( Content_Output& xOutput );
