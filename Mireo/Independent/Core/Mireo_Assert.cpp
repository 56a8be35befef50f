/*
 * Turns a failed check into a report entry, a line on the error output and, where allowed, a box
 * whose verdict tells the caller whether to stop. A plain message goes straight to
 * Mireo_AssertFailed. One with arguments takes two calls: Mireo_AssertSetContext stores the place
 * of the check, then Mireo_AssertPrintf takes it out, formats the text and hands both on. The two
 * must follow each other on the same thread.
 */
#include "Core/Mireo_Assert.h"

#include "Core/Mireo_Os.h"
#include "Core/Mireo_Reports.h"
#include "Core/Mireo_String.h"
#include "Debugging/Mireo_AssertBox.h"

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

// One for each thread, so that checks failing at the same time don't get each other's file and
// line.
thread_local Mireo_AssertContext s_xAssertContext;
// A box that is open on one thread doesn't keep the other threads from asking; the silent flag
// below holds for all of them.
thread_local bool s_bAssertAsking = false;
bool s_bAssertSilent = false;

constexpr char BUILD_TIMESTAMP[] = __TIME__ ", " __DATE__ ".";
constexpr int MAX_REPORT_SIZE = 1000;

Mireo_AssertBox::Verdict AskAboutFailure( const char* szFile, int iLine, const char* szExpression, const char* szMessage )
{
    char szReport[MAX_REPORT_SIZE];
    // MIREO_FAIL arrives with the expression "0", which tells the reader nothing, so the report
    // leaves it blank.
    Mireo_String::Format( szReport,
                          "Assertion failed: %s\r\n\r\n%s\r\n\r\nIn file: \"%s\"\r\nAt line: %d\r\n\r\n"
                          "Build timestamp: %s\r\nError timestamp: %s, %s.\r\n",
                          std::strcmp( szExpression, "0" ) == 0 ? "" : szExpression, szMessage, szFile, iLine, BUILD_TIMESTAMP,
                          Mireo_Os::GetTimeText(), Mireo_Os::GetDateText() );

    s_bAssertAsking = true;
    const Mireo_AssertBox::Verdict eVerdict = Mireo_AssertBox::Ask( szReport );
    s_bAssertAsking = false;
    return eVerdict;
}
}

bool Mireo_AssertFailed( const char* szFile, int iLine, const char* szExpression, const char* szMessage, bool* pbFired )
{
    // Silent and nested failures are reported and printed too; they only go without the box.
    Mireo_Reports::AddFailure( { szFile, iLine, szExpression, szMessage, pbFired } );
    Mireo_DebugPrintf( "Assertion failed: %s (%s) at %s:%d\n", szMessage, szExpression, szFile, iLine );

    // What fails while the way is made for a box gets no box of its own.
    const Mireo_AssertBox::Verdict eVerdict = s_bAssertSilent || s_bAssertAsking
                                                  ? Mireo_AssertBox::VERDICT_IGNORE
                                                  : AskAboutFailure( szFile, iLine, szExpression, szMessage );
    // Only an ignored place is silenced. After any other verdict the flag stays as it was, so the
    // same check can report again.
    if ( eVerdict == Mireo_AssertBox::VERDICT_IGNORE )
        *pbFired = true;
    return eVerdict == Mireo_AssertBox::VERDICT_BREAK;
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

void Mireo_CopyTextToClipboard( const char* szText )
{
    Mireo_Os::CopyToClipboard( szText );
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
