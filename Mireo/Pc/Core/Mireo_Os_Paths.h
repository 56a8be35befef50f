#pragma once

// What the source files of Mireo_Os share. These take paths of the machine as they stand, not the engine's names.

#include <string>

std::string Mireo_GetEnvironment( const char* szVariable ); // empty when it isn't set

// The program's folder in the place that a variable names, or else in that place's default below the home folder.
std::string Mireo_GetOwnFolder( const char* szVariable, const char* szBelowHome );
