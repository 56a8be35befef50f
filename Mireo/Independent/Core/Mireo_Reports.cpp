/*
 * Collects failure reports in one list for the whole process, with a single mutex held for every
 * access.
 */
#include "Core/Mireo_Reports.h"

#include <mutex>

namespace
{
struct Mireo_ReportLists
{
    std::mutex m_xMutex;
    std::vector<Mireo_Report> m_axFailures;
};

// Never destroyed: constructors and destructors of global objects may report too.
Mireo_ReportLists& GetReportLists()
{
    static Mireo_ReportLists* const s_pxLists = new Mireo_ReportLists;
    return *s_pxLists;
}
}

void Mireo_Reports::AddFailure( Mireo_Report xReport )
{
    const std::lock_guard xLock( GetReportLists().m_xMutex );
    GetReportLists().m_axFailures.push_back( std::move( xReport ) );
}

std::vector<Mireo_Report> Mireo_Reports::GetFailures()
{
    const std::lock_guard xLock( GetReportLists().m_xMutex );
    // The copy is made under the lock, so the caller can go through it while other threads add.
    return GetReportLists().m_axFailures;
}

void Mireo_Reports::Clear()
{
    const std::lock_guard xLock( GetReportLists().m_xMutex );
    // The flags are reached only through the reports, so they are reset before the list is
    // emptied.
    for ( const Mireo_Report& xReport : GetReportLists().m_axFailures )
        *xReport.m_pbFired = false;
    GetReportLists().m_axFailures.clear();
}
