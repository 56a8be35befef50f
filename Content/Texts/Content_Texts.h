#pragma once

// Turns the .txt files beside this one into the program's text files. Each of their lines is a key, blanks and a text in UTF-8;
// empty lines and those that begin with # are skipped. In a text \n is a new line, \s a blank that would not be seen at its start
// or end, and \uEA0A a character by its code, for icons. The key is the text's number, or in a list of hashed texts its name;
// one that the program knows only by its hash id has that, as in 0x1234ABCD.

#include <string>

class Content_Output;

void Content_WriteTexts( Content_Output& xOutput );

// One of these texts, to be read aloud: without its icons. A missing one is a failure.
std::string Content_GetSpokenText( Content_Output& xOutput, const std::string& xFile, const std::string& xKey );
