#pragma once

// Writes the whole sample game into a folder; false when any file could not be written.
bool Content_WriteGame( const char* szTextFolder, const char* szGameFolder );
