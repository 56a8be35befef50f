#include "Content_Game.h"

#include <cstdio>

int main( int iArguments, char** pszArguments )
{
    if ( iArguments != 3 )
    {
        std::fputs( "usage: vantar-content TEXT-FOLDER GAME-FOLDER\n", stderr );
        return 2;
    }
    return Content_WriteGame( pszArguments[1], pszArguments[2] ) ? 0 : 1;
}
