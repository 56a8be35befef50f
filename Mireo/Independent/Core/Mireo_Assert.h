#pragma once

// Every check of engine and game reports through one handler, once per place, and the program goes on: the code behind a check
// must cope with its failure. A message followed by arguments is a format of the engine's formatter; alone it stands as it is.
//
//     MIREO_ASSERT( iCount <= iLimit, "too many lights" );            // not evaluated any more once it has fired
//     if ( !MIREO_VERIFY( pxSkin, "unknown skin %s", szName ) )       // always evaluated, and gives the condition
//         return false;
//     MIREO_FAIL( "unknown mode %d", iMode );

#include <csignal>

// True when the caller is to stop in the debugger. Sets the flag when the place is not to report again.
[[gnu::cold]] bool Mireo_AssertFailed( const char* szFile, int iLine, const char* szExpression, const char* szMessage,
                                       bool* pbFired );

// The same in two steps, for a message that needs formatting.
[[gnu::cold]] void Mireo_AssertSetContext( const char* szFile, int iLine, const char* szExpression, bool* pbFired );
[[gnu::cold]] bool Mireo_AssertPrintf( const char* szFormat, ... );

// Silent: no box is shown, and every failed check is ignored from its first report on.
void Mireo_AssertSetSilent( bool bSilent );

// Nothing happens when there is no clipboard.
void Mireo_CopyTextToClipboard( const char* szText );

// To the error output; cut after 1,023 characters.
void Mireo_DebugPrintf( const char* szFormat, ... );

template <class... Args>
[[gnu::cold]] void Mireo_AssertReport( const char* szFile, int iLine, const char* szExpression, bool* pbFired,
                                       const char* szMessage, Args... xArgs )
{
    bool bBreak;
    if constexpr ( sizeof...( Args ) == 0 )
    {
        bBreak = Mireo_AssertFailed( szFile, iLine, szExpression, szMessage, pbFired );
    }
    else
    {
        Mireo_AssertSetContext( szFile, iLine, szExpression, pbFired );
        bBreak = Mireo_AssertPrintf( szMessage, xArgs... );
    }
    if ( bBreak )
        std::raise( SIGTRAP );
}

#define MIREO_ASSERT( bCondition, ... )                                                                                          \
    do                                                                                                                           \
    {                                                                                                                            \
        static bool s_bFired = false;                                                                                            \
        if ( !s_bFired && !( bCondition ) ) [[unlikely]]                                                                         \
            Mireo_AssertReport( __FILE__, __LINE__, #bCondition, &s_bFired, __VA_ARGS__ );                                       \
    } while ( false )

#define MIREO_VERIFY( bCondition, ... )                                                                                          \
    ( __builtin_expect( static_cast<bool>( bCondition ), true ) || __extension__( {                                              \
          static bool s_bFired = false;                                                                                          \
          if ( !s_bFired )                                                                                                       \
              Mireo_AssertReport( __FILE__, __LINE__, #bCondition, &s_bFired, __VA_ARGS__ );                                     \
          false;                                                                                                                 \
      } ) )

#define MIREO_FAIL( ... ) MIREO_ASSERT( 0, __VA_ARGS__ )
