#include "Core/Mireo_Assert.h"

#include "Core/Mireo_Reports.h"
#include "Core/Mireo_String.h"

#include <cstdarg>
#include <cstdio>

namespace
{
struct Mireo_AssertContext
{
    const char* m_szFile = nullptr;
    int m_iLine = 0;
    const char* m_szExpression = nullptr;
    bool* m_pbFired = nullptr;
};

thread_local Mireo_AssertContext s_xAssertContext;
bool s_bAssertSilent = false;
}

bool Mireo_AssertFailed( const char* szFile, int iLine, const char* szExpression, const char* szMessage, bool* pbFired )
{
    Mireo_Reports::AddFailure( { szFile, iLine, szExpression, szMessage, pbFired } );
    Mireo_DebugPrintf( "Assertion failed: %s (%s) at %s:%d\n", szMessage, szExpression, szFile, iLine );
    if ( !s_bAssertSilent )
        MIREO_PENDING( "ask in a box what to do" );
    *pbFired = true;
    return false;
}

void Mireo_AssertSetContext( const char* szFile, int iLine, const char* szExpression, bool* pbFired )
{
    s_xAssertContext = { szFile, iLine, szExpression, pbFired };
}

bool Mireo_AssertPrintf( const char* szFormat, ... )
{
    const Mireo_AssertContext xContext = std::exchange( s_xAssertContext, {} ); // first: the formatter has checks too

    char szMessage[2048];
    va_list xArguments;
    va_start( xArguments, szFormat );
    VPrintfToBfr( szMessage, szFormat, sizeof( szMessage ), true, xArguments );
    va_end( xArguments );

    return Mireo_AssertFailed( xContext.m_szFile, xContext.m_iLine, xContext.m_szExpression, szMessage, xContext.m_pbFired );
}

void Mireo_AssertSetSilent( bool bSilent )
{
    s_bAssertSilent = bSilent;
}

void Mireo_DebugPrintf( const char* szFormat, ... )
{
    char szText[1024];
    va_list xArguments;
    va_start( xArguments, szFormat );
    VPrintfToBfr( szText, szFormat, sizeof( szText ), true, xArguments );
    va_end( xArguments );
    std::fputs( szText, stderr );
}

Mireo_PendingValue Mireo_PendingReached( const char* szFile, int iLine, const char* szWork, bool& bFired )
{
    if ( !std::exchange( bFired, true ) )
    {
        Mireo_Reports::AddPending( { szFile, iLine, "", szWork, &bFired } );
        Mireo_DebugPrintf( "Not built yet: %s\n", szWork );
    }
    return {};
}
